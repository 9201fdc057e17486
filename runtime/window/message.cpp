#include "runtime/window/message.h"

MessageObject Message;

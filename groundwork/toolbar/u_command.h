#pragma once

#include "runtime/window/commandbutton.h"

using u_command = CommandButton;

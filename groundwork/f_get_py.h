#pragma once

#include "runtime/values/values.h"

// The capital initials of the pinyin: 刹车片 gives SCP. What isn't a Chinese character stays as it is.
String f_get_py(const String& text);

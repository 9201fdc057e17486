#pragma once

#include "runtime/values/values.h"

class DataWindow;

// The capital initials of the pinyin: 刹车片 gives SCP. What isn't a Chinese character stays as it is.
String f_get_py(const String& text);
void preparePinyin(); // the readings take a moment to load: meanwhile everything else goes on
// Those of a name stand in the column `pycode` of its row, from the first letter typed.
void followWithPinyin(DataWindow& dw, const QString& name);

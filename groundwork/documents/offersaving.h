#pragma once

#include "runtime/values/values.h"

#include <functional>

class DataWindow;

// For closequery, when something isn't saved yet: asks, and saves if wanted. 1: the window stays open.
long offerSaving(const std::function<bool()>& save, int defaultButton = 1, const String& caption = "正在关闭...",
                 const String& question = "保存所做的改变吗?");

// For whatever saves or confirms. False: what is being typed there was refused, and the cursor, which a button may have
// taken away, is back in it.
bool acceptTyped(DataWindow& dw);

// Paper shows what is stored. False: it waits.
bool saveForPaper(const std::function<bool()>& save, const String& what = "单据");

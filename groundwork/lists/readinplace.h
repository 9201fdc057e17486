#pragma once

#include "runtime/view/datawindow.h"

// For whoever comes back from another window: shows the rows as stored now, while their order and filter, the current
// one and what is in sight stay. False: nothing could be read, or something there is being typed, changed or added.
bool readInPlace(DataWindow& list);
// For other arguments than it was asked for. As long as they are stored, `staying` ones stay where they don't fit.
bool readInPlace(DataWindow& list, const std::vector<Any>& arguments, std::vector<Record> staying = {});

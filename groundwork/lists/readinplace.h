#pragma once

#include "runtime/view/datawindow.h"

// For whoever comes back from another window: shows the rows as stored now, while their order and filter, the current
// one and what is in sight stay. False: nothing could be read, or something there is being typed, changed or added.
bool readInPlace(DataWindow& list);
bool readInPlace(DataWindow& list, const std::vector<Any>& arguments); // for others than it was asked for

#pragma once

#include "groundwork/grids/u_dw.h"

// The grid becomes a list to choose from: nothing can be typed, rows are striped, a click on a heading sorts,
// its menu filters, a double-click on a row or Enter chooses. Once it has its DataWindow object.
void offerChoice(u_dw& grid, const std::function<void()>& choose);

#pragma once

#include "groundwork/grids/u_dw.h"
#include "runtime/window/controls.h"

// The grid becomes a list to choose from: nothing can be typed, rows are striped, a click on a heading sorts,
// its menu filters, a double-click on a row or Enter chooses. Once it has its DataWindow object.
void offerChoice(u_dw& grid, const std::function<void()>& choose);

// Enter in one of the fields searches, where elsewhere it chooses, and goes on to what was found.
void searchFrom(std::initializer_list<Control*> fields, u_dw& grid, const std::function<void()>& search);

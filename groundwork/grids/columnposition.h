#pragma once

#include "runtime/view/datawindow.h"

// Where something of the given size opens under a field of the current row: in units of the window, kept
// inside its workspace.
long uf_get_x(const DataWindow& dw, const String& column, long width, const Window& within);
long uf_get_y(const DataWindow& dw, const String& column, long height, const Window& within);

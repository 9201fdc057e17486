#pragma once

#include "common/structures.h"
#include "groundwork/grids/datawin_base.h"

// Where something of the given size opens under a field of the current row: in units of the window, kept
// inside its workspace.
long uf_get_x(const DataWindow& dw, const String& column, long width, const Window& within);
long uf_get_y(const DataWindow& dw, const String& column, long height, const Window& within);

// The date in a field, also one that is being typed there; without a place the current field's.
DateTime dateAtHand(const DataWindow& dw);
DateTime dateAtHand(const DataWindow& dw, long row, const QString& column);

// Where the current field stands, for the windows that help to fill it. The grid must be on screen.
st_position_for_help_window currentField(datawin_base& dw);

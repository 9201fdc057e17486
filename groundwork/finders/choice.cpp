/*
 * Sets a grid up as a read-only pick list and routes double-click and Enter to one callback.
 */
#include "groundwork/finders/choice.h"

void offerChoice(u_dw& grid, const std::function<void()>& choose) {
    grid.set_edit_protect(true);
    grid.set_white_yellow("RGB(255,255,255)", "RGB(255,243,228)");
    grid.of_setfilter(true);
    grid.searched();
    grid.of_set_sortbycolumn(true);
    grid.rowpicked += choose;
    grid.keyenter += [&grid, choose] {
        // An empty list has no current row, and Enter then chooses nothing.
        if (grid.GetRow() > 0)
            choose();
        return 1;
    };
}

#include "groundwork/finders/choice.h"

#include "runtime/window/keyboard.h"

void offerChoice(u_dw& grid, const std::function<void()>& choose) {
    grid.set_edit_protect(true);
    grid.set_white_yellow("RGB(255,255,255)", "RGB(255,243,228)");
    grid.of_setfilter(true);
    grid.searched();
    grid.of_set_sortbycolumn(true);
    grid.rowpicked += choose;
    grid.keyenter += [&grid, choose] {
        if (grid.GetRow() > 0)
            choose();
        return 1;
    };
}

void searchFrom(std::initializer_list<Control*> fields, u_dw& grid, const std::function<void()>& search) {
    for (Control* field : fields)
        field->keydown += [&grid, field, search](long code, long) {
            if (code != Keyboard::Enter)
                return 0;
            search();
            (grid.RowCount() > 0 ? &grid : field)->SetFocus();
            return 1;
        };
}

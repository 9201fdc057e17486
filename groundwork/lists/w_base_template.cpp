/*
 * Gives a list window its size and keeps its grid up to date and fitted to the window. Coming back
 * from another window reads the rows in place, which does nothing while the user is working on
 * them.
 */
#include "groundwork/lists/w_base_template.h"

#include "groundwork/lists/readinplace.h"

w_base_template::w_base_template() {
    Title("基础资料");
    Resize(3022, 1668);
}

// Somebody may have added, changed or deleted something meanwhile.
void w_base_template::activate() {
    if (wasLeftForAnother())
        readInPlace(dw_main);
}

// The toolbar keeps its height. The grid keeps its corner and reaches to the window's edges: with
// its top at 196, a window 2000 high gives it 1804.
void w_base_template::resize(long, long width, long height) {
    dw_toolbar.of_resize(int(width), dw_toolbar.Height());
    dw_main.Resize(int(width) - dw_main.X(), int(height) - dw_main.Y());
}

/*
 * Divides the frame anew at each resize: the status bar keeps its height at the bottom and the
 * sheets get what is left above.
 */
#include "workshop/framework/win_mdi_base.h"

win_mdi_base::win_mdi_base() : Window(Frame) {
    Title("Untitled");
    Move(256, 336);
    Resize(3173, 1796);
}

void win_mdi_base::resize(long, long, long) {
    const int x = WorkSpaceX(), y = WorkSpaceY(), width = WorkSpaceWidth(), height = WorkSpaceHeight();
    mdi_1.Move(x, y);
    mdi_1.Resize(width, height - microhelp.Height());
    microhelp.Move(x, mdi_1.Y() + mdi_1.Height());
    microhelp.Resize(width, microhelp.Height());
    microhelp.arrange_item();
}

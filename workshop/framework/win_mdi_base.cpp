#include "workshop/framework/win_mdi_base.h"

win_mdi_base::win_mdi_base() : Window(Frame) {
    Title("Untitled");
    Move(256, 336);
    Resize(3173, 1796);
}

void win_mdi_base::showToolbar(datawin_toolbar* other) {
    if (toolbar && toolbar != other)
        toolbar->Visible(false);
    toolbar = other;
    if (toolbar)
        toolbar->Visible(!toolbar->dataObject().isEmpty());
    resize(0, 0, 0);
}

void win_mdi_base::resize(long, long, long) {
    const int x = WorkSpaceX(), y = WorkSpaceY(), width = WorkSpaceWidth(), height = WorkSpaceHeight();
    int barHeight = 0;
    if (toolbar && toolbar->Visible()) {
        barHeight = toolbar->Height();
        toolbar->Move(x, y);
        toolbar->Resize(width, barHeight);
    }
    mdi_1.Move(x, y + barHeight);
    mdi_1.Resize(width, height - barHeight - microhelp.Height());
    microhelp.Move(x, mdi_1.Y() + mdi_1.Height());
    microhelp.Resize(width, microhelp.Height());
    microhelp.arrange_item();
}

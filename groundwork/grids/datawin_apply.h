#pragma once

#include "runtime/view/datawindow.h"

// Any DataWindow that a window can register.
class datawin_apply : public DataWindow {
    Q_OBJECT

public:
    using DataWindow::DataWindow;

    int dwtype = 0; // 1 main, 2 browse
};

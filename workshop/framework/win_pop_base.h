#pragma once

#include "workshop/framework/win_base.h"

// The same for a window that isn't modal.
class win_pop_base : public win_base {
    Q_OBJECT

public:
    win_pop_base() : win_base(Popup) { Title(""); }

public slots:
    void open() override {
        win_base::open();
        centre();
    }
};

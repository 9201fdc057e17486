#pragma once

#include "workshop/framework/win_base.h"

// A modal dialog in the middle of the screen, before its own opening work runs.
class win_respones_base : public win_base {
    Q_OBJECT

public:
    win_respones_base() : win_base(Response) {}

public slots:
    void open() override {
        win_base::open();
        centre();
    }
};

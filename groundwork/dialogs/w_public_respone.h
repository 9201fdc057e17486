#pragma once

#include "runtime/window/window.h"

// A modal dialog in the middle of the screen. `ue_preopen` still finds the parameter in Message and may
// close the dialog before it shows.
class w_public_respone : public Window {
    Q_OBJECT

public:
    w_public_respone() : Window(Response) {}

public slots:
    void open() override {
        centre();
        ue_preopen(0, 0);
    }
    virtual long ue_preopen(long /*wparam*/, long /*lparam*/) { return 0; }
};

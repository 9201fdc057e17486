#pragma once

#include "runtime/window/keyboard.h"
#include "runtime/window/window.h"

// A modal dialog in the middle of the screen that Esc closes.
class w_response : public Window {
    Q_OBJECT

public:
    w_response() : Window(Response) {}

public slots:
    void open() override { centre(); }
    void key(long code, long) override {
        if (code == Keyboard::Esc)
            Close(*this);
    }
};

#pragma once

#include "runtime/window/window.h"

// A modal dialog in the middle of the screen.
class w_response : public Window {
    Q_OBJECT

public:
    w_response() : Window(Response) {}

public slots:
    void open() override { centre(); }
};

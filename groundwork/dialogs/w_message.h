#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/window.h"

// A strip that says what the program is busy with. Whoever opens it closes it.
class w_message : public Window {
    Q_OBJECT

public:
    w_message();

    StaticText st_1{this, "", {0, 0, 1600, 200}};

public slots:
    void open() override;
};

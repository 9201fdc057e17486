#pragma once

#include "runtime/window/control.h"

#include <QPointer>

// Moves and stretches controls with their window, always reckoned from the size they were designed for.
class n_cst_resize {
public:
    void of_setorigsize(int width, int height) { original = {width, height}; }
    // FixedToRight, FixedToBottom, FixedToRight&Bottom, ScaleToRight, ScaleToBottom, ScaleToRight&Bottom
    void of_register(Control& control, const String& rule);
    void pfc_resize(long type, int width, int height);

private:
    struct Registered {
        QPointer<QWidget> widget; // gone with its control
        Control* control;
        QRect place;
        bool moves; // or grows
        bool right, bottom;
    };

    QSize original;
    std::vector<Registered> controls;
};

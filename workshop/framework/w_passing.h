#pragma once

#include "runtime/window/window.h"
#include "runtime/window/windowlife.h"

// A window that closes as soon as another one is used, but for the dialogs that it opens itself.
class w_passing : public Window {
    Q_OBJECT

public:
    using Window::Window;

public slots:
    void deactivate() override {
        const Window* const used = WindowLife::active();
        if (!used || used->ParentWindow() != this)
            Close(*this);
    }
};

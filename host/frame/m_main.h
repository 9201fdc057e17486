#pragma once

#include "host/frame/menus.h"
#include "runtime/window/window.h"

#include <QMenuBar>
#include <QPointer>

class u_dw;

// The menus of the frame, as far as the windows exist and this user may open them.
class m_main : public QMenuBar {
    Q_OBJECT

public:
    explicit m_main(Window& frame);

    void follow(Window* sheet); // offers what can be done in the window in front

protected:
    bool event(QEvent* event) override;

private:
    QMenu* build(const MainMenu& menu, Rights& rights); // null when nothing is left
    void fill();
    void giveBackKeys(); // to the window in front
    u_dw* grid() const;  // in use, if it offers tools, otherwise the first that does; null: none

    Window& frame;
    QPointer<Window> sheet;
    QMenu* current; // of the window in front
};

void openEntry(const MenuEntry& entry, Window& frame);

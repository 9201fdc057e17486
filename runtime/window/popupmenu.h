#pragma once

#include "runtime/window/window.h"

// A menu at the mouse pointer. Its items trigger events by name on the window that shows it.
class PopupMenu {
public:
    explicit PopupMenu(Window& parent) : ParentWindow(parent) {}

    void add(const QString& caption, const QString& event, bool enabled = true);
    void addSeparator();
    // Returns when the menu has closed and the chosen event has run. x and y in units of the frame, or of the
    // window itself when it is in none.
    void PopMenu(int x, int y);

private:
    struct Item {
        QString caption, event;
        bool enabled = true;
    };
    Window& ParentWindow;
    QList<Item> items;
};

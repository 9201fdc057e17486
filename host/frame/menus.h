#pragma once

#include "workshop/framework/gf_rz_right.h"

#include <QStringList>
#include <vector>

// What the frame's menus offer, ordered by the work people do. Each entry opens a window of the system.
struct MenuEntry {
    QString caption;
    QString window;         // "": ends the program
    QString right = window; // its name in the table of withheld rights
};
struct MenuGroup {
    QString caption; // of a submenu; "": stands in the menu itself, between lines
    std::vector<MenuEntry> entries;
};
struct MainMenu {
    QString caption;
    QString right; // withholds the whole menu; "": can't be withheld
    std::vector<MenuGroup> groups;
};
const std::vector<MainMenu>& mainMenus();

// What the user may do in the window in front that has no button of its own.
struct WindowAction {
    QString window, event, caption;
    QString right = event; // the event or dialog that may be withheld
};
const std::vector<WindowAction>& windowActions();

// What may be withheld wherever a button or a menu raises one of the events, or opens one of the dialogs.
struct GuardedAction {
    QString right, caption;
    QStringList events;
};
const std::vector<GuardedAction>& guardedActions();

bool isOffered(const MainMenu& menu, Rights& rights);
bool isOffered(const MenuEntry& entry, Rights& rights); // the user may open it
bool mayRaise(const QString& event, Rights& rights);    // or open a window, by its name
bool mayRaise(const QString& event);

/*
 * Collects items, shows them as a menu and, once it has closed, triggers the chosen item's event
 * on the window.
 */
#include "runtime/window/popupmenu.h"

#include "runtime/window/hooks.h"

#include <QMenu>

void PopupMenu::add(const QString& caption, const QString& event, bool enabled) {
    items.append({caption, event, enabled});
}

void PopupMenu::addSeparator() { items.append(Item()); }

void PopupMenu::PopMenu(int x, int y) {
    QMenu menu;
    QString chosen;
    for (const Item& item : items) {
        // An empty caption marks a separator.
        if (item.caption.isEmpty()) {
            menu.addSeparator();
            continue;
        }
        QAction* action = menu.addAction(item.caption);
        action->setEnabled(item.enabled);
        // Only noted here; the event runs after the menu is gone.
        QObject::connect(action, &QAction::triggered, &menu, [&chosen, &item] { chosen = item.event; });
    }
    const QPoint at(Units::pixelsX(x), Units::pixelsY(y));
    if (Hooks::menu)
        Hooks::menu(menu);
    else
        menu.exec(ParentWindow.QWidget::window()->mapToGlobal(at));
    // Nothing was chosen, or the window was closed while the menu was open: no event then.
    if (!chosen.isEmpty() && !ParentWindow.isClosed())
        ParentWindow.TriggerEvent(chosen);
}

/*
 * Builds the menu bar of the frame once, from the table of menus and the rights of the user, and
 * keeps one further menu for the window in front. follow() is told which window that is; it fills
 * that menu and hides it when nothing is on offer. The menu is filled again whenever it opens,
 * since the grid in use may have changed. Much of the rest returns the keyboard focus from the bar
 * to the window.
 */
#include "host/frame/m_main.h"

#include "groundwork/grids/u_dw.h"
#include "runtime/window/script.h"
#include "runtime/window/windowlife.h"

#include <QShortcut>

namespace {
// An access key by the place in the menu, which stays the same whatever is left out.
QString keyed(const QString& caption, int place) {
    // Place 0 gives 1, place 9 gives 0 and place 10 gives A; there are 36 keys, and a place beyond
    // them gets none.
    static const QString keys = "1234567890ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    return QString("%1(&%2)").arg(caption, keys.mid(place, 1));
}
} // namespace

void openEntry(const MenuEntry& entry, Window& frame) {
    Script::run([&] {
        if (entry.window.isEmpty())
            return Close(frame);
        SetPointer(Qt::WaitCursor);
        OpenWithParm(entry.window, Parameter(), &frame);
    });
}

m_main::m_main(Window& frame) : frame(frame), current(new QMenu("操作(&A)", this)) {
    connect(addAction("首页(&H)"), &QAction::triggered, &frame,
            [&frame] { Script::run([&] { OpenSheet("w_start", frame); }); });
    Rights rights;
    for (const MainMenu& menu : mainMenus())
        if (QMenu* built = build(menu, rights))
            addMenu(built);
    addMenu(current);
    connect(current, &QMenu::aboutToShow, this, &m_main::fill);
    // The focus goes back first, so that the search starts from the window and not from the bar.
    connect(new QShortcut(QKeySequence::Find, &frame), &QShortcut::activated, this, [this] {
        giveBackKeys();
        if (u_dw* const searched = grid())
            Script::run([&] { searched->lookUp(); });
    });
    follow(nullptr);
}

QMenu* m_main::build(const MainMenu& menu, Rights& rights) {
    // Owned here until it proves useful: a menu that is withheld or empty is deleted on return,
    // together with its submenus.
    auto built = std::make_unique<QMenu>(menu.caption, this);
    int place = 0;
    for (const MenuGroup& group : menu.groups) {
        const bool isSubmenu = !group.caption.isEmpty();
        QMenu* parent = isSubmenu ? new QMenu(keyed(group.caption, place++), built.get()) : built.get();
        int placeInside = 0;
        for (const MenuEntry& entry : group.entries) {
            // The place advances before the rights are asked, so a withheld entry leaves a gap in
            // the keys. With the second of three withheld, the others keep 1 and 3.
            const QString caption = keyed(entry.caption, isSubmenu ? placeInside++ : place++);
            // The action keeps a reference to the entry, which holds because mainMenus() returns a
            // static list.
            if (isOffered(entry, rights))
                connect(parent->addAction(caption), &QAction::triggered, this, [&] { openEntry(entry, frame); });
        }
        if (isSubmenu && !parent->isEmpty())
            built->addMenu(parent);
        else if (!isSubmenu)
            built->addSeparator();
    }
    // Separators don't count for isEmpty, so a menu with nothing else left is dropped.
    return isOffered(menu, rights) && !built->isEmpty() ? built.release() : nullptr;
}

void m_main::follow(Window* inFront) {
    sheet = inFront;
    fill();
    current->menuAction()->setVisible(!current->isEmpty());
}

void m_main::fill() {
    current->clear();
    int place = 0;
    Rights rights;
    // The sheet is the receiver of the connection, so an action does nothing once its window is
    // gone.
    for (const WindowAction& action : windowActions())
        if (sheet && sheet->ClassName() == action.window && mayRaise(action.right, rights))
            connect(current->addAction(keyed(action.caption, place++)), &QAction::triggered, sheet,
                    [sheet = sheet, &action] { Script::run([&] { sheet->TriggerEvent(action.event); }); });
    if (u_dw* const tools = grid()) {
        current->addSeparator();
        tools->addTools(*current);
    }
}

bool m_main::event(QEvent* event) {
    // Closed by the mouse, a menu may leave the keys to the bar, which would swallow the first one.
    const bool isForSheet = event->type() == QEvent::ShortcutOverride && !activeAction();
    if (isForSheet || event->type() == QEvent::Shortcut || event->type() == QEvent::WindowActivate)
        giveBackKeys();
    // The result is kept, as handing back the focus afterwards must not change what the caller
    // learns about the event.
    const bool isUsed = QMenuBar::event(event);
    // Left for good, the bar gives them to the cell's editor, which has gone meanwhile.
    if ((event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease) && !activeAction())
        giveBackKeys();
    return isUsed;
}

// A menu that was left by Esc leaves the keys to the bar. What begins from there would end there, too.
void m_main::giveBackKeys() {
    // Does nothing unless the bar itself holds the focus, so event() may call it freely.
    if (sheet && frame.focusWidget() == this)
        WindowLife::focusAgain(*sheet);
}

u_dw* m_main::grid() const {
    if (!sheet)
        return nullptr;
    // The focus may be in an editor inside the grid, so the search climbs from there up to the
    // window.
    for (QWidget* inUse = sheet->focusWidget(); inUse && inUse != sheet; inUse = inUse->parentWidget())
        if (auto* const grid = qobject_cast<u_dw*>(inUse); grid && grid->hasTools())
            return grid;
    for (u_dw* const grid : sheet->findChildren<u_dw*>())
        if (grid->hasTools())
            return grid;
    return nullptr;
}

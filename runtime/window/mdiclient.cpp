/*
 * Shows sheets as tabs and reports the one that Qt activates to WindowLife, so that it becomes the
 * active window.
 */
#include "runtime/window/mdiclient.h"

#include "runtime/look/look.h"
#include "runtime/window/windowlife.h"

#include <QTabBar>

MdiClient::MdiClient(QWidget* parent, const QRect& place) : QMdiArea(parent), Control(this, parent, place) {
    setViewMode(TabbedView);
    setTabsClosable(true);
    setDocumentMode(true);
    setBackground(Look::window);
    findChild<QTabBar*>()->setExpanding(false);
    connect(this, &QMdiArea::subWindowActivated, this, [](const QMdiSubWindow* sub) {
        // Qt passes null when no sub-window is active any more; then, or while the sheet isn't
        // open, nothing is reported.
        auto* sheet = sub ? qobject_cast<Window*>(sub->widget()) : nullptr;
        if (sheet && sheet->isOpen())
            WindowLife::setActive(sheet);
    });
}

QMdiSubWindow* MdiClient::addSheet(Window& sheet) {
    QWidget* const focus = sheet.focusWidget(); // which the sheet chose while opening
    QMdiSubWindow* sub = addSubWindow(&sheet);
    // Closing the sub-window must not delete it, for the sheet is its child and would go with it.
    sub->setAttribute(Qt::WA_DeleteOnClose, false);
    sub->showMaximized();
    (focus ? focus : &sheet)->setFocus(); // else no control has it until the user enters one
    return sub;
}

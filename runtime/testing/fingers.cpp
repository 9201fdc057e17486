/*
 * Sends Qt events straight to widgets, so that a test sets off the same handlers as a person's
 * mouse and keyboard. The pointer gestures ask hit which widget lies at the point, translate the
 * point into that widget's coordinates and send press, move and release there, while keys go to
 * what has the focus inside the given widget. An obstacle is reported through Desk::fail and ends
 * the gesture before an event is sent. Delivery is synchronous and a handler may destroy its
 * widget, hence the QPointers that are checked between events.
 */
#include "runtime/testing/fingers.h"

#include "runtime/testing/desk.h"
#include "runtime/window/windowlife.h"

#include <QApplication>
#include <QDropEvent>
#include <QKeyEvent>
#include <QMimeData>
#include <QPointer>

// The function comes from QtGui itself, so its signature and namespace have to match what that
// library exports, or linking fails.
QT_BEGIN_NAMESPACE
// Access keys and other shortcuts are found by Qt before a widget sees the key.
Q_GUI_EXPORT bool qt_sendShortcutOverrideEvent(QObject* receiver, ulong timestamp, int key,
                                               Qt::KeyboardModifiers modifiers, const QString& text = QString(),
                                               bool autorepeat = false, ushort count = 1);
QT_END_NAMESPACE

namespace {
QString nameOf(const QWidget& widget) {
    const auto* control = dynamic_cast<const Control*>(&widget);
    return control ? control->ClassName() : QString::fromUtf8(widget.metaObject()->className());
}

// What has the focus inside the widget, otherwise the widget itself, which then gets it.
QWidget* target(QWidget& widget) {
    // Asked anew each time, because setFocus runs focus handlers that may move the focus to
    // another child.
    const auto inner = [&] { return widget.focusWidget() ? widget.focusWidget() : &widget; };
    if (!inner()->hasFocus())
        inner()->setFocus();
    return inner();
}

void mouse(QWidget& receiver, QEvent::Type type, const QPoint& point, Qt::MouseButton button) {
    // A release no longer counts its own button as held: pressing the left one reports LeftButton,
    // letting go reports NoButton.
    const Qt::MouseButtons down = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::MouseButtons(button);
    QMouseEvent event(type, point, receiver.mapTo(receiver.window(), point), receiver.mapToGlobal(point), button, down,
                      Qt::NoModifier);
    QCoreApplication::sendEvent(&receiver, &event);
}

// The widget below the mouse, or null when it isn't the one that was meant.
QWidget* hit(QWidget& widget, const QPoint& point) {
    if (!Fingers::canReach(widget))
        return nullptr;
    QWidget* window = widget.window();
    const QPoint at = widget.mapTo(window, point);
    QWidget* found = window->childAt(at);
    // childAt answers null where only the window's own background lies, so the window itself is
    // taken there.
    if (!found && window->rect().contains(at))
        found = window;
    if (!found) {
        Desk::fail(QStringLiteral("%1 lies outside its window").arg(nameOf(widget)));
        return nullptr;
    }
    // A descendant counts as a hit too, such as the viewport of a scroll area, and it is the one
    // that gets the events.
    if (found != &widget && !widget.isAncestorOf(found)) {
        Desk::fail(QStringLiteral("%1 is covered by %2").arg(nameOf(widget), nameOf(*found)));
        return nullptr;
    }
    return found;
}
} // namespace

bool Fingers::canReach(const QWidget& widget) {
    if (!widget.isVisible()) {
        Desk::fail(QStringLiteral("%1 is not visible").arg(nameOf(widget)));
        return false;
    }
    const QWidget* modal = QApplication::activeModalWidget();
    if (!modal || modal == widget.window() || modal->isAncestorOf(&widget))
        return true;
    // Follows the parent windows upwards: if C has the parent B and B the modal A, C is reached in
    // two steps.
    for (const Window* window = WindowLife::windowOf(&widget); window; window = window->ParentWindow())
        if (window == modal)
            return true; // opened by the modal one
    Desk::fail(QStringLiteral("%1 lies behind “%2”").arg(nameOf(widget), modal->windowTitle()));
    return false;
}

void Fingers::key(QWidget& widget, int key, Qt::KeyboardModifiers modifiers, const QString& text) {
    if (!canReach(widget))
        return;
    // True means that a shortcut has used up the key, so no press may follow.
    if (qt_sendShortcutOverrideEvent(target(widget), 0, key, modifiers, text))
        return;
    const QPointer<QWidget> receiver = target(widget); // it may be another one now
    QKeyEvent press(QEvent::KeyPress, key, modifiers, text);
    QCoreApplication::sendEvent(receiver, &press);
    // The press may have destroyed its receiver, for instance by closing the window.
    if (!receiver)
        return;
    QKeyEvent release(QEvent::KeyRelease, key, modifiers, text);
    QCoreApplication::sendEvent(receiver, &release);
}

void Fingers::text(QWidget& widget, const QString& text) {
    // Each key can destroy the widget, so the reference is used only after this pointer was
    // checked.
    QPointer<QWidget> remains = &widget;
    for (const QChar character : text) {
        if (!remains)
            return Desk::fail("the field is gone, the rest can't be typed: " + text);
        // Qt's codes for Latin letters are those of the capitals: “a” gives 65, which is
        // Qt::Key_A. Characters from 128 on have the code 0 and are told apart by their text
        // alone.
        const int code = character.unicode() < 128 ? character.toUpper().unicode() : 0;
        const bool isShifted = character.isUpper() || QStringLiteral("~!@#$%^&*()_+{}|:\"<>?").contains(character);
        key(widget, code, isShifted ? Qt::ShiftModifier : Qt::NoModifier, character);
    }
}

void Fingers::click(QWidget& widget, const QPoint& point, Qt::MouseButton button) {
    const QPointer<QWidget> receiver = hit(widget, point);
    if (!receiver || !receiver->isEnabled())
        return;
    // The point is relative to the given widget, but the event needs it relative to the receiver,
    // so it goes by way of the window they share.
    const QPoint at = receiver->mapFrom(widget.window(), widget.mapTo(widget.window(), point));
    // The focus moves before the press, to the nearest widget from the receiver upwards that
    // accepts it by click.
    for (QWidget* focus = receiver; focus; focus = focus->parentWidget())
        if (focus->focusPolicy() & Qt::ClickFocus) {
            focus->setFocus(Qt::MouseFocusReason);
            break;
        }
    // Moving the focus runs handlers as well, which may already have destroyed the receiver.
    if (receiver)
        mouse(*receiver, QEvent::MouseButtonPress, at, button);
    if (receiver)
        mouse(*receiver, QEvent::MouseButtonRelease, at, button);
}

void Fingers::doubleClick(QWidget& widget, const QPoint& point) {
    const QPointer<QWidget> remains = &widget;
    click(widget, point);
    // The first click may have closed or hidden the widget. The pointer has to be checked before
    // the reference is used.
    if (!remains || !widget.isVisible())
        return;
    // Looked up again, since the first click may have changed what lies at the point.
    const QPointer<QWidget> receiver = hit(widget, point);
    if (!receiver || !receiver->isEnabled())
        return;
    const QPoint at = receiver->mapFrom(widget.window(), widget.mapTo(widget.window(), point));
    mouse(*receiver, QEvent::MouseButtonDblClick, at, Qt::LeftButton);
    if (receiver)
        mouse(*receiver, QEvent::MouseButtonRelease, at, Qt::LeftButton);
}

void Fingers::pull(QWidget& widget, const QPoint& point) {
    const QPointer<QWidget> receiver = hit(widget, point);
    if (!receiver || !receiver->isEnabled())
        return;
    const QPoint at = receiver->mapFrom(widget.window(), widget.mapTo(widget.window(), point));
    mouse(*receiver, QEvent::MouseButtonPress, at, Qt::LeftButton);
    // Moves 5, 10, 15 and 20 pixels to the left with the button held, which goes beyond Qt's
    // default drag distance of 10. It stops early if a move destroys the receiver.
    for (int way = 5; receiver && way <= 20; way += 5)
        mouse(*receiver, QEvent::MouseMove, at - QPoint(way, 0), Qt::LeftButton);
    if (receiver)
        mouse(*receiver, QEvent::MouseButtonRelease, at - QPoint(20, 0), Qt::LeftButton);
}

void Fingers::drop(TreeView& tree, long handle) {
    // The events keep only a pointer to the data, so it has to outlive all three of them.
    const QMimeData data;
    // A handle of 0 or less aims at the bottom right corner of the viewport instead of an item.
    const QPoint at = handle > 0 ? tree.itemRect(handle).center() : tree.viewport()->rect().bottomRight();
    QDragEnterEvent enter(at, Qt::MoveAction, &data, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(tree.viewport(), &enter);
    QDragMoveEvent move(at, Qt::MoveAction, &data, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(tree.viewport(), &move);
    QDropEvent drop(at, Qt::MoveAction, &data, Qt::LeftButton, Qt::NoModifier);
    QCoreApplication::sendEvent(tree.viewport(), &drop);
}

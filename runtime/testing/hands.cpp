/*
 * Lets a test act on controls, cells and items instead of pixels. The methods work out a point or
 * the text of a key, let Fingers send the events and then call settle before the test goes on.
 * Places in a DataWindow come from pointOf, which scrolls if needed and reports what can't be
 * seen. Larger actions, such as enter, are put together from the smaller ones.
 */
#include "runtime/testing/desk.h"
#include "runtime/testing/fingers.h"
#include "runtime/window/script.h"
#include "runtime/window/windowlife.h"

#include <QPixmap>

// The part of the desk that a person's hands do.

namespace {
QString textOf(int key, Qt::KeyboardModifiers modifiers) {
    // With Ctrl held there is no text, so Ctrl+A is a command and doesn't type an “a”.
    if (modifiers & Qt::ControlModifier)
        return {};
    switch (key) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return "\r";
    case Qt::Key_Tab:
        return "\t";
    case Qt::Key_Backspace:
        return "\b";
    case Qt::Key_Escape:
        return "\x1b";
    case Qt::Key_Delete:
        return "\x7f";
    default:
        break;
    }
    // Keys beyond printable ASCII, such as the arrows, send no text.
    if (key < Qt::Key_Space || key > Qt::Key_AsciiTilde)
        return {};
    // Qt's code for a letter is that of the capital: Key_A gives “a” without Shift and “A” with
    // it.
    const QChar character(key);
    return modifiers & Qt::ShiftModifier ? character : character.toLower();
}

// The middle of an object of a DataWindow, brought into view first.
std::optional<QPoint> pointOf(DataWindow& dw, long row, const ColumnName& object) {
    // The visible part has to be at least 5 pixels wide and high, since 2 are taken off each side
    // and something must remain.
    const auto inside = [&](const QRect& place) {
        return (place & dw.viewport()->geometry()).adjusted(2, 2, -2, -2).isValid();
    };
    QRect place = dw.cellRect(row, object);
    // Row 0 stands for objects outside the detail band, which aren't scrolled to. After scrolling,
    // the old rectangle no longer holds and is measured again.
    if (row > 0 && !inside(place)) {
        dw.bringIntoView(row, object);
        place = dw.cellRect(row, object);
    }
    if (!inside(place)) {
        Desk::fail(QStringLiteral("%1: %2 of row %3 is not to be seen")
                       .arg(dw.ClassName(), object.number ? QString::number(object.number) : object.name)
                       .arg(row));
        return {};
    }
    // The middle of the visible part, not of the whole cell, so a cell that is half hidden is hit
    // where it shows.
    return (place & dw.viewport()->geometry()).center();
}
} // namespace

void Desk::type(QWidget& widget, const QString& text) {
    Fingers::text(widget, text);
    settle();
}

void Desk::press(QWidget& widget, int key, Qt::KeyboardModifiers modifiers) {
    Fingers::key(widget, key, modifiers, textOf(key, modifiers));
    settle();
}

void Desk::click(Control& control) {
    Fingers::click(*control.widget(), control.widget()->rect().center());
    settle();
}

void Desk::clickCell(DataWindow& dw, long row, const ColumnName& column, Qt::MouseButton button) {
    if (const auto point = pointOf(dw, row, column))
        Fingers::click(dw, *point, button);
    settle();
}

void Desk::doubleClickCell(DataWindow& dw, long row, const ColumnName& column) {
    if (const auto point = pointOf(dw, row, column))
        Fingers::doubleClick(dw, *point);
    settle();
}

void Desk::pullCell(DataWindow& dw, long row, const ColumnName& column) {
    if (const auto point = pointOf(dw, row, column))
        Fingers::pull(dw, *point);
    settle();
}

void Desk::clickHeading(DataWindow& dw, const ColumnName& column) {
    // A column given by number is looked up as “#3” to learn its name, because the heading is
    // found by name: the column plus “_t”.
    const LayoutObject* cell = dw.layout().find(column.number ? '#' + QString::number(column.number) : column.name);
    clickObject(dw, cell ? cell->name + "_t" : column.name + "_t");
}

void Desk::clickObject(DataWindow& dw, const QString& object) {
    const LayoutObject* found = dw.layout().find(object);
    if (!found)
        return fail(QStringLiteral("%1 has no object %2").arg(dw.ClassName(), object));
    // An object in the detail band exists once per row, so the current row is taken, or row 1 when
    // there is none.
    const long row = found->band == Band::Detail ? std::max(1L, dw.GetRow()) : 0;
    if (const auto point = pointOf(dw, row, object))
        Fingers::click(dw, *point);
    settle();
}

// Replaces what the field holds: the click gives it the focus, Ctrl+A selects the old text, typing
// overwrites it and Tab leaves the field.
void Desk::enter(DataWindow& dw, long row, const ColumnName& column, const QString& text) {
    clickCell(dw, row, column);
    press(dw, Qt::Key_A, Qt::ControlModifier);
    // An empty text types nothing that could overwrite the selection, so it has to be deleted.
    if (text.isEmpty())
        press(dw, Qt::Key_Delete);
    type(dw, text);
    press(dw, Qt::Key_Tab);
}

void Desk::clickItem(TreeView& tree, long handle, Qt::MouseButton button) {
    // Has to come first, as an item in a closed branch has no valid rectangle.
    tree.reveal(handle);
    if (const QRect place = tree.itemRect(handle); place.isValid())
        Fingers::click(*tree.viewport(), place.center(), button);
    else
        fail(QStringLiteral("the tree shows no item %1").arg(handle));
    settle();
}

void Desk::choose(DropDownListBox& list, long index) {
    if (!Fingers::canReach(list) || !list.isEnabled())
        return;
    list.SetFocus();
    list.SelectItem(index);
    // Sent by hand, so that what is connected to the signal runs as after a choice by a person. It
    // counts from 0, the index from 1: item 3 is sent as 2.
    emit list.activated(static_cast<int>(index) - 1);
    settle();
}

void Desk::activate(Window* window) {
    WindowLife::setActive(window);
    settle();
}

void Desk::closeBox(Window& window) {
    // The qualified call goes straight to QWidget's own close, even if Window has one of the same
    // name.
    if (Fingers::canReach(window))
        window.QWidget::close();
    settle();
}

QImage Desk::picture(QWidget& widget) {
    settle();
    // Renders the widget itself, so windows that lie over it don't get into the picture.
    return widget.grab().toImage();
}

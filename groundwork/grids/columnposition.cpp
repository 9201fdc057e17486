/*
 * Finds where a field stands and which date it holds, for windows that open next to it. uf_get_x()
 * and uf_get_y() add the control's corner to what Describe() tells of column, bands and scrolling,
 * and pull the result back inside the window. currentField() goes by the cell's rectangle on
 * screen instead.
 */
#include "groundwork/grids/columnposition.h"

#include "runtime/values/format.h"
#include "runtime/values/functions.h"
#include "runtime/window/window.h"

namespace {
long number(const DataWindow& dw, const String& property) { return long(Integer(dw.Describe(property)).toInt()); }

// The corner of the control in its window, which may hold it inside other controls.
QPoint corner(const DataWindow& dw) {
    QPoint result(dw.Control::X(), dw.Control::Y());
    for (const QWidget* around = dw.parentWidget(); around && !qobject_cast<const Window*>(around);
         around = around->parentWidget())
        result += {Units::x(around->x()), Units::y(around->y())};
    return result;
}

long inside(long position, long size, long room) {
    // In a room of 1000, something 300 wide stays at 600 but moves from 800 to 696. If it is wider
    // than the room, it starts at 1.
    return room - position < size ? std::max(room - size - 4, 1L) : position;
}
} // namespace

long uf_get_x(const DataWindow& dw, const String& column, long width, const Window& within) {
    const long x = corner(dw).x() + number(dw, column + ".x") - number(dw, "DataWindow.HorizontalScrollPosition");
    return inside(x, width, within.WorkSpaceWidth());
}

long uf_get_y(const DataWindow& dw, const String& column, long height, const Window& within) {
    const String band = dw.Describe(column + ".band");
    const long bottom = number(dw, column + ".y") + number(dw, column + ".height");
    long y = corner(dw).y();
    // Header 100, detail 80, first visible row 5, current row 7, field at y 8 and 64 high: 100 + 2
    // * 80 + 72 = 332 below the control's top.
    if (band == "detail")
        y += number(dw, "DataWindow.Header.Height") +
             (dw.GetRow() - number(dw, "DataWindow.FirstRowOnPage")) * number(dw, "DataWindow.Detail.Height") + bottom;
    else if (band == "header")
        y += bottom + 16;
    return inside(y, height, within.WorkSpaceHeight());
}

DateTime dateAtHand(const DataWindow& dw) { return dateAtHand(dw, dw.GetRow(), dw.GetColumnName()); }

DateTime dateAtHand(const DataWindow& dw, long row, const QString& column) {
    const bool isCurrent = row == dw.GetRow() && column.compare(dw.GetColumnName(), Qt::CaseInsensitive) == 0;
    // Typed text counts only in the cell being edited. If it can't be read as a date, the stored
    // value answers, and Null when that is no date either.
    if (isCurrent && dw.isEditing())
        if (const auto typed = Format::parseDateTime(dw.GetText().text()))
            return *typed;
    const Any stored = dw.at(row, column);
    return Any::isDate(stored.type()) ? stored.toDateTime() : DateTime(Null);
}

st_position_for_help_window currentField(datawin_base& dw) {
    st_position_for_help_window field;
    field.dw = &dw;
    field.row = dw.GetRow();
    field.fie_name = dw.GetColumnName();
    const QRect place = dw.cellRect(field.row, field.fie_name);
    const QPoint corner = dw.mapToGlobal(place.topLeft());
    field.posx = Units::x(corner.x() + 0.5); // so that the way back ends at the same pixel
    field.hight_posy = Units::y(corner.y());
    field.lower_posy = Units::y(corner.y() + place.height());
    return field;
}

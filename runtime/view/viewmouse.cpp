#include "runtime/view/choices.h"
#include "runtime/view/view.h"

#include <QMouseEvent>
#include <QScrollBar>

namespace {
constexpr int edgeWidth = 4; // of a heading's edge that can be dragged
constexpr int narrowest = 100;

bool isButton(const LayoutObject* object) {
    return object && (object->kind == LayoutObject::Button || object->border == 6);
}
} // namespace

void DataWindow::View::mouse(QMouseEvent& event) {
    switch (event.type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
        isClicking = true;
        event.type() == QEvent::MouseButtonPress ? press(event) : doubleClick(event);
        isClicking = false;
        return;
    case QEvent::MouseButtonRelease:
        return release(event);
    default:
        return move(event);
    }
}

void DataWindow::View::press(QMouseEvent& event) {
    letters.drop(); // meant where the cursor was
    arrange();
    const auto point = event.position().toPoint();
    const auto hit = at(point);
    const auto object = describe(hit.object);
    const long x = Units::x(point.x()), y = Units::y(point.y());
    if (event.button() == Qt::RightButton) {
        dw.fire(dw.rbuttondown, x, y, hit.row, object);
        return;
    }
    if (event.button() != Qt::LeftButton)
        return;

    if (const auto* edge = edgeAt(point)) {
        held = {Hold::Edge, edge->name};
        held.offset = objectPlace(firstRow(), *edge).right() - point.x();
        return;
    }
    held = {Hold::Place};
    wasOpen = list;
    closeList();
    const QPointer before = editor;
    const bool wasCurrent = hit.row > 0 && hit.row == dw.GetRow() && hit.object && hit.object == currentCell();
    const Record pressed = pressedRecord = dw.record(hit.row);
    dw.fire(dw.lbuttondown, x, y, hit.row, object);
    if (dw.fire(dw.clicked, x, y, hit.row, object) == 1)
        return;
    // The scripts may have changed what stands here, and where the record stands that was hit: it is still meant.
    arrange();
    const auto now = at(point);
    const long row = hit.row > 0 ? dw.rowOf(pressed) : 0;
    if (now.object && now.row == row && now.object->name == object.name)
        click(now, point, wasCurrent);
    else if (row > 0)
        run([&] { return dw.SetRow(row); });
    sync();
    if (editor && editor != before && editor->geometry().contains(point)) {
        editor->clicked(point);
        held.selectionStart = point;
    }
}

void DataWindow::View::click(const Hit& hit, const QPoint& point, bool wasCurrent) {
    const long row = hit.row;
    const auto cell = *hit.object; // scripts may change the layout
    if (isButton(&cell)) {
        held.name = cell.name;
        dw.viewport()->update();
    }
    if (row == 0)
        return;
    if (row != dw.GetRow()) {
        run([&] { return dw.SetRow(row); });
        if (dw.GetRow() != row || dw.rowOf(pressedRecord) != row)
            return;
    }
    if (cell.kind != LayoutObject::Column || !dw.isEnterable(row, cell.column))
        return;
    if (dw.GetColumn() != cell.column) {
        run([&] { return dw.SetColumn(cell.column); });
        if (dw.GetColumn() != cell.column || dw.GetRow() != row)
            return;
    }
    const auto stored = [&] { return dw.item(row, cell.column).toString().text(); };
    if (cell.edit.kind == EditStyle::CheckBox) {
        choose(stored() == cell.edit.on ? cell.edit.off : cell.edit.on);
    } else if (cell.edit.kind == EditStyle::Radio) {
        const auto places = Choices::places(cell, hit.place);
        for (int n = 0; n < places.size(); ++n)
            if (places[n].contains(point) && cell.edit.codes[static_cast<size_t>(n)].stored != stored())
                return choose(cell.edit.codes[static_cast<size_t>(n)].stored);
    } else if (Painter::hasCalendar(context(), cell)) {
        if (point.x() > hit.place.right() - Painter::arrowWidth) {
            sync();
            openList();
        }
    } else if (isList(cell) && !(wasOpen && wasCurrent)) {
        // In a grid the first click only goes there.
        const bool onArrow = point.x() > hit.place.right() - Painter::arrowWidth;
        if (dw.layout().style != Layout::Grid || wasCurrent || onArrow) {
            sync();
            openList();
        }
    }
}

void DataWindow::View::release(QMouseEvent& event) {
    const auto point = event.position().toPoint();
    arrange();
    const auto hit = at(point);
    const auto object = describe(hit.object);
    const long x = Units::x(point.x()), y = Units::y(point.y());
    if (event.button() == Qt::RightButton) {
        dw.fire(dw.rbuttonup, x, y, hit.row, object);
        return;
    }
    const auto ended = std::exchange(held, {});
    if (ended.what == Hold::Edge)
        return;
    dw.viewport()->update();
    dw.fire(dw.lbuttonup, x, y, hit.row, object);
    const bool isReleased = event.type() == QEvent::MouseButtonRelease; // not by a question
    if (isReleased && object.type == QLatin1String("button") && object.name == ended.name)
        if (const long row = dw.rowOf(pressedRecord); row == hit.row)
            dw.fire(dw.buttonclicked, row, 0, object);
}

void DataWindow::View::doubleClick(QMouseEvent& event) {
    arrange();
    const auto point = event.position().toPoint();
    if (event.button() != Qt::LeftButton || edgeAt(point))
        return;
    const auto hit = at(point);
    // Quick clicks on a button all count, and so does one on another record that has moved here since the first.
    if (isButton(hit.object) || (hit.row > 0 && dw.rowOf(pressedRecord) != hit.row))
        return press(event);
    const auto x = Units::x(point.x()), y = Units::y(point.y());
    const bool isUsed = dw.fire(dw.doubleclicked, x, y, hit.row, describe(hit.object)) == 1;
    sync();
    // In a grid the first click only went there.
    const auto now = at(point);
    const auto* cell = now.row > 0 && now.row == dw.GetRow() && hasFocus() ? currentCell() : nullptr;
    if (!isUsed && !list && dw.layout().style == Layout::Grid && cell && cell == now.object && isList(*cell))
        openList();
}

void DataWindow::View::move(QMouseEvent& event) {
    arrange();
    const auto point = event.position().toPoint();
    if (held.what != Hold::Nothing && !(event.buttons() & Qt::LeftButton))
        held.what == Hold::Bar ? holdBar(false) : release(event);
    if (held.what == Hold::Edge) {
        if (auto* column = dw.changeLayout().find(held.name)) {
            column->grows = false; // the user knows how wide
            column->grown = 0;
            const int left = objectPlace(firstRow(), *column).left();
            dw.changeLayout().setColumnWidth(*column, std::max(narrowest, Units::x(point.x() + held.offset - left)));
            arrangeLater();
        }
        return;
    }
    // The press that brought the editor may go on selecting its text.
    if (held.selectionStart && editor) {
        if ((point - *held.selectionStart).manhattanLength() >= QApplication::startDragDistance())
            editor->select(*held.selectionStart, point);
        return;
    }
    dw.viewport()->setCursor(edgeAt(point) ? Qt::SplitHCursor : Qt::ArrowCursor);
    // A finger that swipes over a list means to drag no record.
    if (!dw.mousemove.isScripted() || event.pointingDevice()->type() == QInputDevice::DeviceType::TouchScreen)
        return;
    const auto hit = at(point);
    dw.fire(dw.mousemove, Units::x(point.x()), Units::y(point.y()), hit.row, describe(hit.object));
}

// The column whose right edge can be dragged here, in the headings of a grid.
const LayoutObject* DataWindow::View::edgeAt(const QPoint& point) const {
    if (dw.layout().style != Layout::Grid || point.y() >= body().top())
        return nullptr;
    const auto values = context();
    for (const auto& object : dw.layout().objects) {
        if (object.band != Band::Detail || !Painter::isVisible(values, object, 0) ||
            (object.kind != LayoutObject::Column && object.kind != LayoutObject::Compute))
            continue;
        const int right = Painter::place(object).right() - dw.horizontalScrollBar()->value();
        if (std::abs(right - point.x()) <= edgeWidth)
            return &object;
    }
    return nullptr;
}

// What a cell has no room for is told by a bubble.
bool DataWindow::View::showTip(const QHelpEvent& event) {
    arrange();
    const auto hit = at(event.pos());
    const bool isCurrent = editor && editor->geometry().contains(event.pos());
    // Nothing covers a list that is open, what is being typed, or lines that can be scrolled.
    if (!hit.object || list || (isCurrent && (dw.isEditing() || hit.object->edit.lines > 1)))
        return false;
    const long row = hit.row > 0 ? hit.row : hit.band == Band::Header ? firstRow() : dw.RowCount();
    const auto text = Painter::hiddenText(context(), *hit.object, row);
    if (text.isEmpty())
        return false;
    // As rich text it is wrapped.
    QToolTip::showText(event.globalPos(), "<p style='white-space:pre-wrap'>" + text.toHtmlEscaped() + "</p>",
                       dw.viewport(), hit.place);
    return true;
}

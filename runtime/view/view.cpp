/*
 * Works out where the rows, bands and objects of a DataWindow stand in its viewport, scrolls them
 * and paints them. Changes mark the arrangement stale; arrange() then rebuilds the strips and the
 * ranges of both scroll bars, and showRow(), scrollPage() and paint() call it before they use a
 * position. Vertical positions go through top(), which snaps the bar's value to the start of a
 * strip unless that strip is taller than the body, so that painting and hit testing agree. In a
 * form whose row fills the control, the current row follows the bar through followBar().
 */
#include "runtime/view/view.h"

#include "runtime/look/field.h"
#include "runtime/print/preview.h"
#include "runtime/window/script.h"

#include <QPainter>
#include <QScopedValueRollback>
#include <QScrollBar>

DataWindow::View::View(DataWindow& dw)
    : dw(dw), letters(
                  [this](const QString& text) {
                      if (this->dw.QWidget::hasFocus())
                          search(text);
                      sync(); // with the input method again
                  },
                  [this] { sync(); }) {}

DataWindow::View::~View() = default;

// Where things stand ----------------------------------------------------------------------------------

Layout& DataWindow::View::places(const DataStore& rows) { return const_cast<Layout&>(rows.layout()); }

void DataWindow::View::arrangeLater() {
    // Marked on each call, even while one is queued: arrange() may have run in between and cleared
    // the flag. The queued call is bound to dw, so Qt drops it if the control is destroyed first.
    isStale = true;
    dw.viewport()->update();
    if (isWaiting)
        return;
    isWaiting = true;
    QMetaObject::invokeMethod(
        &dw,
        [this] {
            isWaiting = false;
            arrange();
            sync();
        },
        Qt::QueuedConnection);
}

void DataWindow::View::arrange() {
    if (!isStale)
        return;
    isStale = false;
    // New ranges can move the bars; scrolled() returns at once while this is set, so nothing is
    // synced against a half-finished arrangement.
    const QScopedValueRollback arranging(isArranging, true);
    strips.arrange(dw);
    if (dw.layout().style == Layout::Grid && dw.layout().across <= 1) {
        const int bar = strips.height() > body().height() ? dw.verticalScrollBar()->sizeHint().width() : 0;
        places(dw).fillWidth(dw.layout().preview.on ? 0 : Units::x(dw.maximumViewportSize().width() - bar - 1));
    }

    const int height = strips.height();
    const int room = body().height();
    const int width = rowWidth() * std::max(1, dw.layout().across);
    // One scroll bar must not be there only because of the other, and a preview has its own, which these would cover.
    const QSize most = dw.maximumViewportSize();
    // Viewport height less room is what header and footer take; with them the rows are measured
    // against the control without any bars.
    const bool fits =
        dw.layout().preview.on || (width <= most.width() && height + dw.viewport()->height() - room <= most.height());
    const int step = std::max(1, Units::pixelsY(dw.layout().detail.height));
    int last = fits ? 0 : std::max(0, height - room);
    // The last rows end above the footer, and a whole row stands at the top.
    if (last > 0 && step <= room) {
        // With strips of 20, a height of 200 and a room of 90, last is 110; the strip there starts
        // at 100, so the end moves to 120.
        const auto strip = strips.strip(strips.indexAt(last));
        if (strip.top < last)
            last = strip.bottom();
    }
    auto* down = dw.verticalScrollBar();
    down->setRange(0, last);
    // The wheel turns by a page at most: where a row fills the control, to the next one.
    down->setPageStep(std::max(1, rowFills() ? std::min(step, room) : room));
    // Half the body at most, so that a tall form moves through its row in parts.
    down->setSingleStep(std::min(step, std::max(1, room / 2)));

    auto* across = dw.horizontalScrollBar();
    across->setRange(0, fits ? 0 : std::max(0, width - dw.viewport()->width()));
    across->setPageStep(std::max(1, dw.viewport()->width()));
    across->setSingleStep(40);
}

QRect DataWindow::View::body() const {
    const auto& layout = dw.layout();
    auto inside = dw.viewport()->rect();
    // The limits keep top from passing bottom: however tall header and footer are, the body has at
    // least one pixel, and its height is never 0.
    inside.setTop(std::min(inside.bottom(), Units::pixelsY(layout.header.height)));
    inside.setBottom(std::max(inside.top(), inside.bottom() - Units::pixelsY(layout.footer.height)));
    return inside;
}

int DataWindow::View::top() const {
    const int value = dw.verticalScrollBar()->value();
    if (strips.count() == 0)
        return 0;
    // The bar may stand in the middle of a strip: a value of 47 with strips of 20 counts as 40.
    // Positions are taken from here, not from the bar.
    const auto strip = strips.strip(strips.indexAt(value));
    return strip.height <= body().height() ? strip.top : value; // a tall form scrolls within its row
}

long DataWindow::View::firstRow() const {
    if (dw.RowCount() == 0 || strips.count() == 0)
        return 0;
    return strips.strip(strips.indexAt(top())).row;
}

int DataWindow::View::rowWidth() const { return Units::pixelsX(dw.layout().width()); }

QRect DataWindow::View::rowPlace(long row) const {
    const auto index = strips.indexOf(row);
    if (row < 1 || row > dw.RowCount() || index >= strips.count())
        return {};
    const auto strip = strips.strip(index);
    // Several rows can share a strip: with 3 across, row 5 lies in the strip that starts at row 4,
    // one row width to the right.
    const int x = static_cast<int>(row - strip.row) * rowWidth() - dw.horizontalScrollBar()->value();
    return {x, body().top() + strip.top - top(), rowWidth(), strip.height};
}

QRect DataWindow::View::objectPlace(long row, const LayoutObject& object) const {
    QPoint origin(-dw.horizontalScrollBar()->value(), 0);
    switch (object.band) {
    case Band::Header:
        break;
    case Band::Footer:
        origin.setY(body().bottom() + 1);
        break;
    case Band::Summary:
        origin.setY(body().top() + strips.strip(strips.count() - 1).top - top());
        break;
    default: {
        const auto place = rowPlace(row);
        if (place.isNull())
            return {};
        origin = place.topLeft();
    }
    }
    return Painter::place(object).translated(origin);
}

DataWindow::View::Hit DataWindow::View::at(const QPoint& point) const {
    Hit hit;
    const auto inside = body();
    QPoint origin(-dw.horizontalScrollBar()->value(), 0);
    int group = 0;
    long row = 0; // whose expressions count
    if (point.y() < inside.top()) {
        hit.band = Band::Header;
        // The header's expressions count for the first row that shows and the footer's for the
        // last row, as in paint().
        row = firstRow();
    } else if (point.y() > inside.bottom()) {
        hit.band = Band::Footer;
        origin.setY(inside.bottom() + 1);
        row = dw.RowCount();
    } else {
        const int y = point.y() - inside.top() + top();
        if (strips.count() == 0 || y >= strips.height())
            return hit;
        const auto strip = strips.strip(strips.indexAt(y));
        hit.band = strip.band;
        group = strip.group;
        row = strip.row;
        origin.setY(inside.top() + strip.top - top());
        if (strip.band == Band::Detail) {
            const int across = std::max(1, dw.layout().across);
            // With one row across, the place stays 0 and a click beside the row's objects still
            // finds the row. With 3 across, rows of 200 pixels and nothing scrolled, x = 450 gives
            // place 2.
            const int place = rowWidth() > 0 && across > 1 ? (point.x() - origin.x()) / rowWidth() : 0;
            if (place < 0 || place >= across || strip.row + place > dw.RowCount())
                return hit;
            row = strip.row + place;
            hit.row = row;
            origin.rx() += place * rowWidth();
        }
    }
    const auto values = context();
    // No early exit: where objects overlap, the later one in the layout wins.
    for (const auto& object : dw.layout().objects) {
        if (object.band != hit.band || object.group != group)
            continue;
        const auto place = Painter::place(object).translated(origin);
        // Pictures and frames laid over a field let clicks through to it.
        const bool isSolid = object.kind != LayoutObject::Rectangle && object.kind != LayoutObject::Line;
        if (isSolid && place.contains(point) && Painter::isVisible(values, object, row)) {
            hit.object = &object;
            hit.place = place;
        }
    }
    return hit;
}

DwObject DataWindow::View::describe(const LayoutObject* object) const {
    if (!object)
        return {QStringLiteral("datawindow"), QStringLiteral("datawindow"), {}, {}};
    return {object->name, object->kindName(), object->text.value, object->bandName()};
}

void DataWindow::View::showRow(long row) {
    arrange();
    const auto index = strips.indexOf(row);
    if (row < 1 || row > dw.RowCount() || index >= strips.count())
        return;
    const auto strip = strips.strip(index);
    auto* bar = dw.verticalScrollBar();
    const int room = body().height();
    if (strip.height > room && strip.top < top() + room && strip.bottom() > top())
        return; // a tall form: its fields bring themselves into view
    if (strip.top < top()) {
        bar->setValue(strip.top);
    } else if (strip.bottom() > top() + room) {
        // Rounded up to a strip's start, because top() rounds down and would cut the row again: a
        // bottom of 140 in a room of 90 wants 50, the strip there starts at 40, so it becomes 60.
        int wanted = strip.bottom() - room;
        if (strip.height <= room) // the next whole row at the top
            if (const auto first = strips.strip(strips.indexAt(wanted)); first.top < wanted)
                wanted = first.bottom();
        bar->setValue(std::min(wanted, strip.top));
    }
}

void DataWindow::View::showAround(long row) {
    showRow(row);
    const auto index = strips.indexOf(row);
    if (row < 1 || row > dw.RowCount() || index >= strips.count())
        return;
    // Takes in whatever stands up to the next row on either side, so also the trailer of the group
    // before.
    const auto isBeside = [&](long n) { return n >= 0 && n < strips.count() && strips.strip(n).band != Band::Detail; };
    long first = index, last = index;
    while (isBeside(first - 1))
        --first;
    while (isBeside(last + 1))
        ++last;
    auto* bar = dw.verticalScrollBar();
    const int room = body().height(), above = strips.strip(first).top, below = strips.strip(last).bottom();
    if (strips.strip(index).bottom() - above > room)
        return;
    // The strip after the one at below - room - 1 is the first that starts at or after below -
    // room: for 200, a room of 100 and strips of 20, index 4 plus 1 starts at 100. The heading
    // above still takes precedence.
    if (below > top() + room)
        bar->setValue(std::min(strips.strip(strips.indexAt(below - room - 1) + 1).top, above));
    if (above < top())
        bar->setValue(above);
}

void DataWindow::View::showObject(const LayoutObject& object) {
    const auto place = objectPlace(std::max(1L, dw.GetRow()), object);
    // An object wider than the viewport is brought to its left edge: from 100 to 449 in a viewport
    // of 300 it scrolls by 100, not 150.
    auto* across = dw.horizontalScrollBar();
    if (place.left() < 0)
        across->setValue(across->value() + place.left());
    else if (place.right() >= dw.viewport()->width())
        across->setValue(across->value() + std::min(place.left(), place.right() - dw.viewport()->width() + 1));
    // A form taller than its control
    const auto inside = body();
    // A shorter row is left to showRow(). Here top() is the bar's bare value, so pixels can be
    // added to it one for one.
    if (rowPlace(dw.GetRow()).height() > inside.height()) {
        auto* down = dw.verticalScrollBar();
        if (place.top() < inside.top())
            down->setValue(down->value() + place.top() - inside.top() - Words::padding);
        else if (place.bottom() > inside.bottom())
            down->setValue(down->value() + place.bottom() - inside.bottom() + Words::padding);
    }
}

long DataWindow::View::scrollPage(int direction) {
    arrange();
    if (dw.RowCount() == 0)
        return -1;
    const int room = body().height();
    const auto first = strips.strip(strips.indexAt(top()));
    int wanted = direction < 0 ? top() - room : top() + room;
    if (first.height <= room) {
        // Rows that were cut at the lower edge come first on the next page.
        auto at = strips.strip(strips.indexAt(std::max(0, wanted)));
        // Going back rounds up: with strips of 20, from 200 and a room of 90 the target is 110,
        // the strip there starts at 100, so the page begins at 120 and the strips before 200 show
        // whole.
        if (direction < 0 && at.top < wanted)
            at = strips.strip(std::min(strips.indexAt(wanted) + 1, strips.count() - 1));
        // Moves on by at least the height of the first strip; going back, a strip above that is
        // taller than the room would otherwise round up to the present one.
        wanted = direction > 0 ? std::max(at.top, first.bottom()) : std::min(at.top, first.top - first.height);
    }
    dw.verticalScrollBar()->setValue(wanted);
    followBar();
    // Asked again after followBar(), which may have scrolled back to the current row.
    return firstRow();
}

bool DataWindow::View::rowFills() const {
    // True when two rows don't fit whole: a detail of 160 pixels in a body of 300 does it, one of
    // 150 doesn't.
    return dw.layout().style == Layout::Form && 2 * Units::pixelsY(dw.layout().detail.height) > body().height();
}

void DataWindow::View::scrolled() {
    if (isArranging)
        return;
    closeList();
    if (rowFills())
        Script::post(&dw, [this] { followBar(); });
    sync();
}

// Not before the mouse lets go of the bar: behind a question it would scroll on and on.
void DataWindow::View::followBar() {
    // Read before showRow() below, which scrolls back to the old row; SetRow() then goes to the
    // row that the bar had reached. Once both are equal, the round of scrolling and following
    // ends.
    const long row = firstRow();
    if (held.what == Hold::Bar || !rowFills() || row < 1 || dw.GetRow() < 1 || row == dw.GetRow())
        return;
    showRow(dw.GetRow()); // whoever is asked about it sees it
    dw.SetRow(row);
}

void DataWindow::View::holdBar(bool isPressed) {
    // While Bar is held followBar() does nothing, so letting go has to catch up on it.
    held = {isPressed ? Hold::Bar : Hold::Nothing};
    if (!isPressed)
        Script::post(&dw, [this] { followBar(); });
}

bool DataWindow::View::isUnderHand(long row) {
    arrange();
    return isClicking && !rowFills() && rowPlace(row).intersects(body());
}

// Painting --------------------------------------------------------------------------------------------

Painter::Context DataWindow::View::context() const {
    Painter::Context context{dw, dw.context()};
    context.enabled = dw.isEnabled();
    context.calendars = dw.layout().style == Layout::Form && dw.dropdown.isScripted();
    const bool isPrint = dw.definition() && dw.definition()->kind == Definition::Print;
    if (dw.layout().style != Layout::Grid && !isPrint)
        context.behind = Look::window;
    return context;
}

void DataWindow::View::paint(QPainter& painter, const QRegion& region) {
    arrange();
    const auto shown = context();
    const auto all = dw.viewport()->rect();
    const auto inside = body();
    auto ground = shown.behind;
    // Outside grids a fixed detail colour covers the ground past the rows, too. One from an
    // expression can't, as the ground belongs to no row, and a fully transparent one is passed
    // over.
    if (const auto& color = dw.layout().detail.color;
        dw.layout().style != Layout::Grid && color.isSet() && color.expression.isEmpty())
        if (const auto value = parseColor(color.value); value && colorOf(*value).alpha())
            ground = colorOf(*value);
    painter.fillRect(all, ground);
    if (!dw.definition())
        return;

    painter.save();
    // Rows cut at the edges must not run into header and footer.
    painter.setClipRect(inside, Qt::IntersectClip);
    if (region.intersects(inside))
        for (long n = strips.indexAt(top()); n < strips.count(); ++n) {
            const auto strip = strips.strip(n);
            if (strip.top - top() >= inside.height())
                break;
            paintStrip(painter, shown, strip);
        }
    paintCurrentCell(painter, shown);
    painter.restore();

    const int x = -dw.horizontalScrollBar()->value();
    // Wide enough to reach the right edge when scrolled: by 40 in a viewport of 300, x is -40 and
    // the width at least 340.
    const int width = std::max(rowWidth() * std::max(1, dw.layout().across), all.width() - x);
    const auto fixed = [&](Band band, const QRect& place, long row) {
        if (place.isEmpty() || !region.intersects(place))
            return;
        painter.save();
        painter.setClipRect(place, Qt::IntersectClip);
        const bool isTotals = band == Band::Footer && dw.layout().style == Layout::Grid;
        if (isTotals) // apart from the row that is cut above them
            painter.fillRect(place, Look::window);
        Painter::band(painter, shown, band, 0, row, QRect(x, place.top(), width, place.height()));
        if (isTotals) {
            const QPointF half(0, 0.5);
            painter.setPen(Look::hairline(painter, Look::line.darker(112)));
            painter.drawLine(place.topLeft() + half, place.topRight() + half);
        }
        painter.restore();
    };
    fixed(Band::Header, {0, 0, all.width(), inside.top()}, firstRow());
    fixed(Band::Footer, {0, inside.bottom() + 1, all.width(), all.bottom() - inside.bottom()}, dw.RowCount());
}

void DataWindow::View::paintStrip(QPainter& painter, const Painter::Context& context, const Strips::Strip& strip) {
    const int y = body().top() + strip.top - top();
    const int across = std::max(1, dw.layout().across);
    const int left = -dw.horizontalScrollBar()->value();
    if (strip.band != Band::Detail) {
        Painter::band(painter, context, strip.band, strip.group, strip.row,
                      QRect(left, y, std::max(rowWidth() * across, dw.viewport()->width() - left), strip.height));
        return;
    }
    for (int n = 0; n < across && strip.row + n <= dw.RowCount(); ++n) {
        const long row = strip.row + n;
        QRect place(left + n * rowWidth(), y, rowWidth(), strip.height);
        if (across == 1 && dw.layout().style != Layout::Grid)
            place.setRight(std::max(place.right(), dw.viewport()->width() - 1));
        auto within = context;
        if (held.what == Hold::Place && !held.name.isEmpty() && row == dw.rowOf(pressedRecord))
            within.pressed = dw.layout().find(held.name);
        within.selected = dw.IsSelected(row);
        const bool isFaded = dw.layout().style == Layout::Grid && !hasFocus() && !rowIndicator;
        within.faded = isFaded && row == dw.GetRow();
        // Selection comes before the alternating colours: row 1 takes rowColors[0], row 2
        // rowColors[1]. An invalid colour leaves the ground as painted.
        const auto color = !within.selected ? rowColors[(row - 1) % 2] : isFaded ? Look::faded(selection) : selection;
        if (color.isValid()) {
            painter.fillRect(place, color);
            within.behind = color;
        }
        Painter::band(painter, within, Band::Detail, 0, row, place);
        if (rowIndicator && row == dw.GetRow())
            painter.fillRect(QRect(place.left(), place.top(), 3, place.height() - 1), Look::accent);
    }
}

// Where the keys go when no editor shows it: a quiet ring, in a grid on paper as an editor has it.
void DataWindow::View::paintCurrentCell(QPainter& painter, const Painter::Context& context) {
    const auto* cell = editor || !hasFocus() ? nullptr : currentCell();
    if (!cell)
        return;
    const long row = dw.GetRow();
    const auto place = objectPlace(row, *cell);
    if (dw.layout().style == Layout::Grid) {
        // A copy on white, drawn over the cell: the selection or row colour would otherwise stay
        // beneath the ring.
        auto plain = *cell;
        plain.background = {"rgb(255,255,255)", {}};
        Painter::object(painter, context, plain, row, rowPlace(row).topLeft());
    }
    // Letters still being composed cover the value on paper; without any, the fill is transparent
    // and the value stays readable.
    Look::field(painter, place, composed.isEmpty() ? Qt::transparent : Look::paper, Look::accent);
    painter.setPen(Look::text);
    Words{composed, Painter::font(*cell), place}.paint(painter);
    if (cell->edit.kind == EditStyle::Codes || cell->edit.kind == EditStyle::List) {
        // Cleared first, because a long text may run under the arrow.
        painter.fillRect(place.adjusted(place.width() - Painter::arrowWidth, 1, -1, -1), Look::paper);
        Painter::arrow(painter, place, Look::accent);
    }
}

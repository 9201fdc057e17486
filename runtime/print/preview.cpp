/*
 * Shows a DataStore's pages as a column of sheets that can be scrolled, laid over its DataWindow
 * control. Changes come in through Preview::follow, which creates or deletes the preview, moves it
 * to a row, or drops the laid-out pages. They are built again by arrange() the next time something
 * needs them, so many changes between two paints cost one layout. sheet() turns a page number into
 * a place on the viewport, and painting, turning pages and the rulers all rest on it. It reads
 * `pages` directly, so arrange() has to run first.
 */
#include "runtime/print/preview.h"

#include "runtime/look/look.h"

#include <QKeyEvent>
#include <QPainter>
#include <QScrollBar>

namespace {
constexpr int gap = 24; // around each sheet
constexpr int ruler = 20;

void shadow(QPainter& painter, const QRectF& sheet) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(31, 41, 51, 10));
    // The faint rectangles lie on top of each other, so the shadow darkens towards the sheet. All
    // are shifted down by 2: the widest reaches 4 pixels above the sheet and 8 below.
    for (int n = 6; n >= 1; --n)
        painter.drawRoundedRect(sheet.adjusted(-n, -n + 2, n, n + 2), n, n);
    painter.restore();
    painter.fillRect(sheet, Look::paper);
}
} // namespace

Preview::Preview(DataWindow& control) : QAbstractScrollArea(&control), control(control), store(control) {
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::NoFocus);
    viewport()->setFocusPolicy(Qt::NoFocus);
    setGeometry(control.contentsRect());
    control.installEventFilter(this);
    // Qt leaves a child hidden when it is added to a parent that is already visible.
    show();
}

// Looked up among the control's children each time, so no pointer is left behind when the preview
// is deleted.
Preview* Preview::of(const DataWindow& control) {
    for (auto* child : control.children())
        if (auto* preview = dynamic_cast<Preview*>(child))
            return preview;
    return nullptr;
}

void Preview::follow(DataWindow& control, DataStore::Change change, long row) {
    const bool isOn = static_cast<DataStore&>(control).layout().preview.on;
    if (!isOn && change == DataStore::Change::Items)
        return; // many values in a row, and nothing to look at
    auto* preview = of(control);
    if (!isOn) {
        // May be null when the preview was off already, which delete accepts.
        delete preview;
        return;
    }
    if (!preview)
        preview = new Preview(control);
    if (change == DataStore::Change::Current)
        preview->showRow(row);
    else if (change != DataStore::Change::Selection && change != DataStore::Change::Edit) {
        // What page() remembers must go together with the pages, since the same number may now
        // mean other rows.
        preview->pages.reset();
        preview->turned = {};
        preview->viewport()->update();
    }
}

// The limits also keep the scale above zero: a zoom of 0 gives 0.1.
double Preview::scale() const { return std::clamp(store.layout().preview.zoom, 10, 500) / 100.0; }

// Const, with `pages` mutable, because mere questions such as page() and count() may be the first
// to need the layout.
void Preview::arrange() const {
    const bool laidOut = pages != nullptr;
    if (!laidOut)
        pages = std::make_unique<Pages>(store);
    const auto size = pages->size() * scale();
    const int edge = store.layout().preview.rulers ? ruler : 0;
    const auto set = [](QScrollBar& bar, double whole, int seen, int step) {
        // The bar covers what doesn't fit: 1200.4 pixels seen through 800 give a range of 0 to
        // 401, and anything that fits gives 0 to 0.
        bar.setRange(0, std::max(0, qCeil(whole) - seen));
        bar.setPageStep(seen);
        bar.setSingleStep(step);
    };
    set(*horizontalScrollBar(), size.width() + 2 * gap + edge, viewport()->width(), 40);
    set(*verticalScrollBar(), pages->count() * (size.height() + gap) + gap + edge, viewport()->height(), 60);
}

// Pages count from 1. At a height of 1000, page 3 begins at 24 + 2 * 1024 = 2072 before the ruler
// is added and the scroll position taken off. Across, the sheet is centred in the room beside the
// ruler but keeps at least the gap at its left. Rounding comes before the whole-numbered scroll
// offset, so sheets don't shift by fractions while scrolling.
QRectF Preview::sheet(int page) const {
    const auto size = pages->size() * scale();
    const int edge = store.layout().preview.rulers ? ruler : 0;
    const double left = std::max<double>(gap, (viewport()->width() - edge - size.width()) / 2);
    return {QPointF(std::round(left) + edge - horizontalScrollBar()->value(),
                    std::round(gap + (page - 1) * (size.height() + gap)) + edge - verticalScrollBar()->value()),
            size};
}

int Preview::count() const {
    arrange();
    return pages->count();
}

int Preview::page() const {
    arrange();
    const auto* bar = verticalScrollBar();
    if (turned.page && turned.scrolled == bar->value())
        return turned.page;
    // At the very bottom the last page counts, even if a taller piece of the one before it is
    // still in view.
    if (bar->maximum() > 0 && bar->value() == bar->maximum())
        return pages->count();
    // The first page that still reaches far enough down: with sheets of 1000 pixels in a viewport
    // of 800, page 1 counts until its lower edge is less than 400 from the top.
    for (int page = 1; page <= pages->count(); ++page)
        if (sheet(page).bottom() >= std::min(sheet(page).height(), viewport()->height() * 1.0) / 2)
            return page;
    return pages->count();
}

void Preview::showPage(int page) {
    arrange();
    page = std::clamp(page, 1, std::max(1, pages->count()));
    // sheet() answers relative to the present scroll position, so that is added back. Half a gap
    // stays visible above: page 2 at a height of 1000, without rulers, scrolls to 1048 - 12 =
    // 1036.
    verticalScrollBar()->setValue(verticalScrollBar()->value() + qFloor(sheet(page).top()) - gap / 2 -
                                  (store.layout().preview.rulers ? ruler : 0));
    // Read back from the bar, which may have stopped short at its end; page() compares with this
    // value.
    turned = {page, verticalScrollBar()->value()};
}

void Preview::showRow(long row) {
    arrange();
    showPage(row <= 1 ? 1 : pages->pageOfRow(row));
}

long Preview::scrollPages(int distance) {
    // The distance may be negative. A target outside the pages moves nothing.
    const int next = page() + distance;
    if (next < 1 || next > pages->count())
        return -1;
    showPage(next);
    return pages->rows(next).first;
}

bool Preview::key(const QKeyEvent& event) {
    arrange();
    // A key may leave the bar where it is, for instance at its end, and page() would then go on
    // naming the page turned to earlier.
    turned = {};
    const auto move = [](QScrollBar* bar, QAbstractSlider::SliderAction action) {
        bar->triggerAction(action);
        return true;
    };
    switch (event.key()) {
    case Qt::Key_Up:
        return move(verticalScrollBar(), QAbstractSlider::SliderSingleStepSub);
    case Qt::Key_Down:
        return move(verticalScrollBar(), QAbstractSlider::SliderSingleStepAdd);
    case Qt::Key_Left:
        return move(horizontalScrollBar(), QAbstractSlider::SliderSingleStepSub);
    case Qt::Key_Right:
        return move(horizontalScrollBar(), QAbstractSlider::SliderSingleStepAdd);
    case Qt::Key_PageUp:
        return move(verticalScrollBar(), QAbstractSlider::SliderPageStepSub);
    case Qt::Key_PageDown:
        return move(verticalScrollBar(), QAbstractSlider::SliderPageStepAdd);
    case Qt::Key_Home:
        return move(verticalScrollBar(), QAbstractSlider::SliderToMinimum);
    case Qt::Key_End:
        return move(verticalScrollBar(), QAbstractSlider::SliderToMaximum);
    default:
        return false;
    }
}

bool Preview::eventFilter(QObject* object, QEvent* event) {
    if (object == &control && event->type() == QEvent::Resize)
        setGeometry(control.contentsRect());
    // The resize is watched and not used up, so the control still handles it itself.
    return QAbstractScrollArea::eventFilter(object, event);
}

void Preview::resizeEvent(QResizeEvent*) {
    // Without pages there is nothing to measure yet; whoever needs them arranges the bars as well.
    if (pages)
        arrange();
}

void Preview::paintEvent(QPaintEvent*) {
    arrange();
    QPainter painter(viewport());
    painter.fillRect(viewport()->rect(), Look::line.lighter(106));
    for (int page = 1; page <= pages->count(); ++page) {
        const auto place = sheet(page);
        // Widened by the gap, so that a sheet just out of view still gets the shadow that reaches
        // into it.
        if (!place.adjusted(-gap, -gap, gap, gap).intersects(viewport()->rect()))
            continue;
        shadow(painter, place);
        painter.save();
        painter.setClipRect(place);
        painter.setRenderHint(QPainter::TextAntialiasing);
        painter.translate(place.topLeft());
        painter.scale(scale(), scale());
        pages->paint(painter, page);
        painter.restore();
    }
    if (store.layout().preview.rulers && pages->count() > 0)
        paintRulers(painter);
}

// Centimetres from the corner of the page in view.
void Preview::paintRulers(QPainter& painter) const {
    const auto place = sheet(page());
    const double millimetre = 96 / 25.4 * scale();
    auto font = Look::font();
    font.setPixelSize(9);
    painter.setFont(font);
    const auto draw = [&](bool across) {
        const QRectF bar =
            across ? QRectF(0, 0, viewport()->width(), ruler) : QRectF(0, ruler, ruler, viewport()->height());
        painter.save();
        painter.setClipRect(bar);
        painter.fillRect(bar, Look::window);
        const double begin = across ? place.left() : place.top();
        const double length = across ? place.width() : place.height();
        painter.fillRect(across ? QRectF(begin, 0, length, ruler - 1) : QRectF(0, begin, ruler - 1, length),
                         Look::paper);
        painter.setPen(Look::faint);
        // One tick for every 5 millimetres, a longer one at whole centimetres. Each is rounded
        // from the start by itself, so errors don't add up.
        for (int n = 0; n * millimetre <= length; n += 5) {
            const int at = qRound(begin + n * millimetre);
            const int tick = n % 10 == 0 ? 8 : 4;
            if (across)
                painter.drawLine(at, ruler - tick, at, ruler);
            else
                painter.drawLine(ruler - tick, at, ruler, at);
            // At full size a millimetre is about 3.8 pixels. From 40 % zoom up every centimetre
            // gets its number, below that every fifth, as they would run into each other.
            if (n % 10 == 0 && n > 0 && (millimetre > 1.5 || n % 50 == 0)) {
                const auto number = QString::number(n / 10);
                if (across)
                    painter.drawText(QRect(at - 12, 1, 24, 11), Qt::AlignCenter, number);
                else
                    painter.drawText(QRect(0, at - 6, 12, 12), Qt::AlignCenter, number);
            }
        }
        painter.setPen(Look::line);
        if (across)
            painter.drawLine(0, ruler - 1, viewport()->width(), ruler - 1);
        else
            painter.drawLine(ruler - 1, ruler, ruler - 1, viewport()->height());
        painter.restore();
    };
    draw(false);
    draw(true);
}

/*
 * Serves as a scroll bar or, when too short for a thumb, as a pair of arrows. As a scroll bar it
 * leaves mouse and drawing to Qt and turns Qt's signals into events; as a spinner it raises the
 * events itself, and press and wheel leave the position alone. The shape is measured at each use,
 * so resizing can switch between the two.
 */
#include "runtime/window/scrollbar.h"

#include "runtime/look/look.h"

#include <QMouseEvent>
#include <QPainter>

// Nearly square still counts as upright: 16 wide and 14 high gives 112 >= 112, while 20 wide and
// 14 high gives 112 < 140 and lies flat.
ScrollBar::ScrollBar(QWidget* parent, const QRect& place)
    : QScrollBar(place.height() * 8 >= place.width() * 7 ? Qt::Vertical : Qt::Horizontal, parent),
      Control(this, parent, place) {
    declare("lineup", lineup);
    declare("linedown", linedown);
    connect(this, &QScrollBar::actionTriggered, this, [this](int action) {
        if (action == SliderSingleStepSub)
            fire(lineup);
        else if (action == SliderSingleStepAdd)
            fire(linedown);
    });
    connect(this, &QScrollBar::sliderMoved, this, [this](int position) { fire(moved, static_cast<long>(position)); });
}

long ScrollBar::Position() const { return value(); }
// setValue emits neither actionTriggered nor sliderMoved, so a script that moves the thumb raises
// no event.
void ScrollBar::Position(long position) { setValue(static_cast<int>(position)); }
void ScrollBar::Range(long lowest, long highest) { setRange(static_cast<int>(lowest), static_cast<int>(highest)); }

bool ScrollBar::isSpinner() const {
    // An upright bar 16 wide is a spinner at 47 high and a scroll bar at 48.
    const QSize place = size();
    return orientation() == Qt::Vertical ? place.height() < 3 * place.width() : place.width() < 3 * place.height();
}

void ScrollBar::mousePressEvent(QMouseEvent* event) {
    if (!isSpinner())
        return QScrollBar::mousePressEvent(event);
    const QPointF at = event->position();
    const bool first = orientation() == Qt::Vertical ? at.y() < height() / 2.0 : at.x() < width() / 2.0;
    fire(first ? lineup : linedown);
}

void ScrollBar::wheelEvent(QWheelEvent* event) {
    if (!isSpinner())
        return QScrollBar::wheelEvent(event);
    fire(event->angleDelta().y() > 0 ? lineup : linedown);
    event->accept();
}

void ScrollBar::paintEvent(QPaintEvent* event) {
    if (!isSpinner())
        return QScrollBar::paintEvent(event);
    QPainter painter(this);
    painter.fillRect(rect(), Look::paper);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(isEnabled() ? Look::text : Look::faint, 1.2));
    if (orientation() == Qt::Horizontal) { // the same drawing, on its side
        // A point (x, y) now lands on (y, height - x), so the upper arrow points left, where a
        // press raises lineup.
        painter.translate(0, height());
        painter.rotate(-90);
    }
    const QSizeF place = orientation() == Qt::Vertical ? QSizeF(size()) : QSizeF(size()).transposed();
    const QPointF middle(place.width() / 2, place.height() / 2);
    for (const double up : {-1.0, 1.0}) {
        const QPointF tip = middle + QPointF(0, up * (place.height() / 4 + 1.5));
        painter.drawPolyline(QPolygonF{tip + QPointF(-3, -3 * up), tip, tip + QPointF(3, -3 * up)});
    }
}

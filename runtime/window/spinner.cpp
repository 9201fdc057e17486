/*
 * Draws two arrows and raises lineup or linedown for a press in the upper or lower half and for
 * the wheel, holding no value of its own.
 */
#include "runtime/window/spinner.h"

#include "runtime/look/look.h"

#include <QMouseEvent>
#include <QPainter>

Spinner::Spinner(QWidget* parent, const QRect& place) : QWidget(parent), Control(this, parent, place) {
    declare("lineup", lineup);
    declare("linedown", linedown);
}

void Spinner::mousePressEvent(QMouseEvent* event) { fire(event->position().y() < height() / 2.0 ? lineup : linedown); }

void Spinner::wheelEvent(QWheelEvent* event) {
    fire(event->angleDelta().y() > 0 ? lineup : linedown);
    event->accept();
}

void Spinner::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), Look::paper);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(isEnabled() ? Look::text : Look::faint, 1.2));
    const QPointF middle(width() / 2.0, height() / 2.0);
    // With a height of 20 the tips lie at 10 - 6.5 = 3.5 and at 16.5, the feet 3 closer to the
    // middle.
    for (const double up : {-1.0, 1.0}) {
        const QPointF tip = middle + QPointF(0, up * (height() / 4.0 + 1.5));
        painter.drawPolyline(QPolygonF{tip + QPointF(-3, -3 * up), tip, tip + QPointF(3, -3 * up)});
    }
}

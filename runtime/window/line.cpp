/*
 * Paints a control as one filled rectangle in its foreground colour and lets the mouse through to
 * what lies beneath.
 */
#include "runtime/window/line.h"

#include "runtime/look/look.h"

#include <QPainter>

Line::Line(QWidget* parent, const QRect& place) : QWidget(parent), Control(this, parent, place) {
    setAttribute(Qt::WA_TransparentForMouseEvents);
    setMinimumSize(1, 1);
    TextColor(Look::line);
}

void Line::paintEvent(QPaintEvent*) { QPainter(this).fillRect(rect(), palette().color(foregroundRole())); }

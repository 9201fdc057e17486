#pragma once

#include "runtime/window/control.h"

// Two arrows, one above the other, that step something; so does the mouse wheel.
class Spinner : public QWidget, public Control {
    Q_OBJECT

public:
    Spinner(QWidget* parent, const QRect& place);
    using Control::window;

    Event<> lineup; // the upper arrow
    Event<> linedown;

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void paintEvent(QPaintEvent*) override;
};

#pragma once

#include "runtime/window/control.h"

#include <QScrollBar>

// A scroll bar by itself: upright when it is higher than wide. Its arrows also serve as a spinner.
class ScrollBar : public QScrollBar, public Control {
    Q_OBJECT

public:
    ScrollBar(QWidget* parent, const QRect& place);
    using Control::window;

    long Position() const;
    void Position(long position);
    void Range(long lowest, long highest);

    Event<> lineup; // the arrow up or to the left
    Event<> linedown;
    Event<long> moved; // the user drags the thumb

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    bool isSpinner() const; // no room for a thumb
};

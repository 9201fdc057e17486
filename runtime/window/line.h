#pragma once

#include "runtime/window/control.h"

// A rule between controls. Its place may be flat: it is drawn at least one pixel thick.
class Line : public QWidget, public Control {
    Q_OBJECT

public:
    Line(QWidget* parent, const QRect& place);
    using Control::window;

protected:
    void paintEvent(QPaintEvent* event) override;
};

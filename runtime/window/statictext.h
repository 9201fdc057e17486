#pragma once

#include "runtime/window/control.h"

#include <QLabel>

// A label; also a stamp over a form or a bar to drag.
class StaticText : public QLabel, public Control {
    Q_OBJECT

public:
    StaticText(QWidget* parent, const String& text, const QRect& place);
    using Control::window;

    String Text() const;
    void Text(const String& text);
    void Align(Qt::Alignment alignment); // left at first
    void Border(bool shown);

    Event<> clicked;
    Event<> doubleclicked;
    // flags, x and y in units of this control
    Event<long, long, long> lbuttondown;
    Event<long, long, long> lbuttonup;
    Event<long, long, long> mousemove;

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;

private:
    void pass(const Event<long, long, long>& to, const QMouseEvent& event);
};

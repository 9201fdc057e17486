#pragma once

#include <QScrollBar>

class Window;

// Scroll bars for a dialog that is larger than the screen. They follow the focus.
class Overflow : public QObject {
    Q_OBJECT

public:
    Overflow(Window& window, const QSize& room); // in pixels

private:
    void show(const QWidget* part);
    void scrollTo(const QPoint& point);

    Window& window;
    QScrollBar across, down;
    QPoint shown; // the point of the content in the upper left corner
};

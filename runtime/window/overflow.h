#pragma once

#include <QScrollBar>

class Window;

// Scroll bars for a dialog that is larger than the screen. They follow the keyboard.
class Overflow : public QObject {
    Q_OBJECT

public:
    Overflow(Window& window, const QSize& room); // in pixels

protected:
    bool eventFilter(QObject*, QEvent* event) override; // keys lead, not the mouse, which moves the cursor, too

private:
    void follow();
    void show(const QWidget* part);
    void scrollTo(const QPoint& point);

    Window& window;
    QScrollBar across, down;
    QPoint shown; // the point of the content in the upper left corner
};

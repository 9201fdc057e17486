#pragma once

#include "host/frame/menus.h"

#include <QScrollBar>

class Window;

// What the frame shows while no sheet is open: whose day it is, and the windows of daily work to click on.
class StartPage : public QWidget {
    Q_OBJECT

public:
    StartPage(QWidget* parent, Window& frame);

protected:
    bool eventFilter(QObject* watched, QEvent* event) override; // fills its parent
    void resizeEvent(QResizeEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;

private:
    struct Card {
        QString heading;
        std::vector<const MenuEntry*> entries;
        QRect place;
    };
    static QRect lineOf(const Card& card, int line);
    const MenuEntry* entryAt(const QPoint& point) const;
    void pointAt(const MenuEntry* entry);

    Window& frame;
    std::vector<Card> cards;
    QScrollBar down{Qt::Vertical, this}; // where the cards don't fit
    const MenuEntry* pointed = nullptr;
};

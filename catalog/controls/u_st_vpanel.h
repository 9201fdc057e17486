#pragma once

#include "groundwork/grids/u_splitbar.h"

#include <QPointer>

// The bar between two controls side by side. It fills the gap between them. It is black while it is dragged, and
// their common border follows when it is let go; a double-click puts it in the middle.
class u_st_vpanel : public u_splitbar {
    Q_OBJECT

public:
    u_st_vpanel(QWidget* parent, const QRect& place);

    // The gap is in pixels; `offset` lies between the bar's edge and the pointer, which is measured in the parent.
    // -1: they stand the wrong way round
    int uf_register(QWidget& parent, Control& left, Control& right, int gap, int offset);
    void uf_resize(); // after the bar was moved
    void uf_resize(int x);
    void uf_resize(int width, int height); // of both together; the left one keeps its width

protected:
    void mouseMoveEvent(QMouseEvent* event) override { StaticText::mouseMoveEvent(event); }
    void paintEvent(QPaintEvent* event) override;

private:
    int end() const { return right->X() + right->Width(); }
    void arrange(int x);
    void drag(long x);

    QPointer<QWidget> parent;
    Control* left = nullptr;
    Control* right = nullptr;
    int gap = 0; // in units
    int offset = 0;
    bool isDragged = false;
};

/*
 * A vertical bar that shares a width between the controls on its left and right. Dragging moves
 * just the bar; on release uf_resize limits its place and arrange fits both controls to it.
 * uf_register has to come first, as the mouse handlers do nothing without a left control.
 */
#include "catalog/controls/u_st_vpanel.h"

#include <QPainter>

u_st_vpanel::u_st_vpanel(QWidget* parent, const QRect& place) : u_splitbar(parent, place) {
    lbuttondown += [this] {
        isDragged = left;
        update();
    };
    mousemove += [this](long buttons, long x, long) {
        if (isDragged && (buttons & Qt::LeftButton))
            drag(x);
    };
    lbuttonup += [this] { uf_resize(); };
    doubleclicked += [this] {
        if (left)
            uf_resize((left->X() + end() - gap) / 2);
    };
}

int u_st_vpanel::uf_register(QWidget& newParent, Control& newLeft, Control& newRight, int pixels, int newOffset) {
    if (newRight.X() < newLeft.X())
        return -1;
    parent = &newParent;
    left = &newLeft;
    right = &newRight;
    offset = newOffset;
    gap = Units::x(std::max(pixels, 1)) + 1;
    // A left control ending at 100, a right one starting at 120 and a gap of 10 put the bar at
    // 105.
    uf_resize((left->X() + left->Width() + right->X() - gap) / 2); // what is too much or missing is shared
    return 0;
}

void u_st_vpanel::uf_resize() { uf_resize(X()); }

void u_st_vpanel::uf_resize(int x) {
    isDragged = false;
    update();
    // The inner max keeps the upper limit from falling below the lower one, which std::clamp
    // doesn't allow.
    if (left)
        arrange(std::clamp(x, left->X(), std::max(left->X(), end() - gap)));
}

// Where there is no room for the right one, it comes back when there is.
void u_st_vpanel::uf_resize(int width, int height) {
    if (!left)
        return;
    left->Resize(left->Width(), height);
    right->Resize(left->X() + width - right->X(), height);
    arrange(X());
}

void u_st_vpanel::arrange(int x) {
    // Read before the right control moves, which is then stretched to this edge again.
    const int edge = end();
    left->Resize(x - left->X(), left->Height());
    right->Move(x + gap, right->Y());
    right->Resize(edge - right->X(), right->Height());
    const int top = std::max(left->Y(), right->Y());
    Move(x, top);
    Resize(gap, std::min(left->Y() + left->Height(), right->Y() + right->Height()) - top);
    BringToTop();
}

// Beyond the two it stays where it is.
void u_st_vpanel::drag(long x) {
    // The bar moves under the pointer, so x is converted to the parent's coordinates, which stay
    // put.
    const QPoint pointer = mapToGlobal(QPoint(Units::pixelsX(int(x)), 0));
    const int to = Units::x(parent->mapFromGlobal(pointer).x()) - offset;
    if (to >= left->X() && to <= end())
        Move(to, Y());
}

void u_st_vpanel::paintEvent(QPaintEvent* event) {
    if (isDragged)
        QPainter(this).fillRect(rect(), Qt::black);
    else
        u_splitbar::paintEvent(event);
}

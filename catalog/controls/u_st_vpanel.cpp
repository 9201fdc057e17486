#include "catalog/controls/u_st_vpanel.h"

#include <QMouseEvent>

u_st_vpanel::u_st_vpanel(QWidget* parent, const QRect& place) : u_splitbar(parent, place) {
    doubleclicked += [this] {
        if (left)
            uf_resize((left->X() + end() - gap) / 2);
    };
}

int u_st_vpanel::uf_register(Control& newLeft, Control& newRight, int pixels) {
    if (newRight.X() < newLeft.X())
        return -1;
    left = &newLeft;
    right = &newRight;
    gap = Units::x(std::max(pixels, 1)) + 1;
    uf_resize((left->X() + left->Width() + right->X() - gap) / 2); // what is too much or missing is shared
    return 0;
}

void u_st_vpanel::uf_resize() { uf_resize(X()); }

void u_st_vpanel::uf_resize(int x) {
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
    const int edge = end();
    left->Resize(x - left->X(), left->Height());
    right->Move(x + gap, right->Y());
    right->Resize(edge - right->X(), right->Height());
    const int top = std::max(left->Y(), right->Y());
    Move(x, top);
    Resize(gap, std::min(left->Y() + left->Height(), right->Y() + right->Height()) - top);
    BringToTop();
}

void u_st_vpanel::mouseMoveEvent(QMouseEvent* event) {
    if (event->buttons() & Qt::LeftButton)
        uf_resize(X() + Units::x(event->position().x()) - gap / 2);
}

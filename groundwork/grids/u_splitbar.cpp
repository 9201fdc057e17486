/*
 * Draws a bar and lets the left mouse button drag it, resizing the controls registered beside it.
 * A drag is turned into one distance, cut down to what the neighbours allow, and then applied to
 * the bar and to each of them. Whether the bar is upright follows from its present size, which
 * decides along which axis it works. Sizes are in the window's units, while the mouse and the
 * painter use pixels.
 */
#include "groundwork/grids/u_splitbar.h"

#include "runtime/datawindow/layout.h"
#include "runtime/look/look.h"

#include <QMouseEvent>
#include <QPainter>

namespace {
constexpr int narrowest = 400; // of a neighbour
}

u_splitbar::u_splitbar(QWidget* parent, const QRect& place) : StaticText(parent, "", place) {
    setCursor(isUpright() ? Qt::SplitHCursor : Qt::SplitVCursor);
}

bool u_splitbar::isUpright() const { return Height() > Width(); }

// Right and Below both count as behind the bar. The control's address is kept, so the control must
// still exist whenever the bar is dragged.
void u_splitbar::of_register(Control& control, int side) {
    neighbours.push_back({&control, side == Left || side == Above});
}

void u_splitbar::of_setbarcolor(long color) {
    this->color = colorOf(color);
    update();
}

void u_splitbar::mouseMoveEvent(QMouseEvent* event) {
    if (!(event->buttons() & Qt::LeftButton))
        return;
    // The pointer's position is relative to the bar. Less half the bar's thickness, it is the
    // distance that brings the middle of the bar under the pointer.
    const bool upright = isUpright();
    const auto room = [&](const Control& control) {
        return (upright ? control.Width() : control.Height()) - narrowest;
    };
    int moved =
        upright ? Units::x(event->position().x()) - Width() / 2 : Units::y(event->position().y()) - Height() / 2;
    // A neighbour 1000 wide before the bar allows 600 towards it, so moved is at least -600. One
    // that is only 300 wide has a room of -100, and the limit becomes 0: it can grow but not
    // shrink further. Lower limits never exceed 0 and upper ones never fall below it, so they
    // can't contradict each other, whatever the order of the neighbours.
    for (const Neighbour& each : neighbours)
        moved = each.isBefore ? std::max(moved, std::min(0, -room(*each.control)))
                              : std::min(moved, std::max(0, room(*each.control)));
    const QPoint way = upright ? QPoint(moved, 0) : QPoint(0, moved);
    Move(X() + way.x(), Y() + way.y());
    for (const auto& [control, isBefore] : neighbours) {
        // What lies before the bar grows by the distance. What lies behind moves by it and shrinks
        // by as much, so that its far edge stays where it was.
        const int sign = isBefore ? 1 : -1;
        if (!isBefore)
            control->Move(control->X() + way.x(), control->Y() + way.y());
        control->Resize(control->Width() + sign * way.x(), control->Height() + sign * way.y());
    }
}

void u_splitbar::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    // Until a colour is set, it is invalid and the background isn't filled.
    if (color.isValid())
        painter.fillRect(rect(), color);
    const QPoint middle = rect().center();
    painter.setPen(Look::line);
    if (isUpright()) {
        painter.drawLine(middle.x(), 0, middle.x(), height());
        painter.fillRect(middle.x() - 1, middle.y() - 12, 3, 24, Look::faint);
    } else {
        painter.drawLine(0, middle.y(), width(), middle.y());
        painter.fillRect(middle.x() - 12, middle.y() - 1, 24, 3, Look::faint);
    }
}

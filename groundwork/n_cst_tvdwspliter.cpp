/*
 * Lets a bar be dragged so that the tree gains what the data window loses, which keeps their outer
 * edges in place. Until of_setleftright has named both, dragging does nothing.
 */
#include "groundwork/n_cst_tvdwspliter.h"

#include "runtime/view/look.h"

#include <QMouseEvent>
#include <QPainter>

namespace {
constexpr int narrowest = 400;
}

n_cst_tvdwspliter::n_cst_tvdwspliter(QWidget* parent, const QRect& place) : StaticText(parent, "", place) {
    setCursor(Qt::SplitHCursor);
}

void n_cst_tvdwspliter::of_setleftright(TreeView& left, DataWindow& right) {
    this->left = &left;
    this->right = &right;
}

void n_cst_tvdwspliter::mouseMoveEvent(QMouseEvent* event) {
    if (!left || !(event->buttons() & Qt::LeftButton))
        return;
    // The position is relative to the bar, so this is the shift that brings its middle under the
    // mouse.
    const int wanted = Units::x(event->position().x()) - Width() / 2;
    // Widths of 600 and 1000 allow shifts from -200 to 600. Below 800 together the range is empty,
    // and std::clamp needs its lower bound not to exceed the upper.
    const int least = narrowest - left->Control::Width();
    const int most = right->Control::Width() - narrowest;
    if (least > most)
        return;
    const int moved = std::clamp(wanted, least, most);
    left->Resize(left->Control::Width() + moved, left->Control::Height());
    Move(X() + moved, Y());
    right->Move(right->Control::X() + moved, right->Control::Y());
    right->Resize(right->Control::Width() - moved, right->Control::Height());
}

void n_cst_tvdwspliter::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setPen(Look::line);
    painter.drawLine(width() / 2, 0, width() / 2, height());
    painter.fillRect(width() / 2 - 1, height() / 2 - 12, 3, 24, Look::faint);
}

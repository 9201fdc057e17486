/*
 * Draws a status bar of six panes from two copies of one record. The setters for single panes
 * change the shown copy alone; set_default_status puts the usual copy back, and
 * change_default_status replaces both, so what was set for single panes is lost with either call.
 * Callers count panes from 1, the table microhelpPanes from 0.
 */
#include "groundwork/toolbar/u_microhelp.h"

#include "runtime/datawindow/layout.h"
#include "runtime/look/look.h"

#include <QPainter>

namespace {
st_microhelp_status atFirst() {
    st_microhelp_status status;
    status.text_1 = "就绪";
    // The first pane gets no width, since paintEvent starts it at 0 and doesn't read one.
    for (int pane = 1; pane < 6; ++pane)
        status.*microhelpPanes[pane].width = 400;
    return status;
}

bool isPane(int pane) { return pane >= 1 && pane <= 6; }
} // namespace

u_microhelp::u_microhelp(QWidget* parent, const QRect& place)
    : QWidget(parent), Control(this, parent, place), usual(atFirst()), shown(usual) {}

void u_microhelp::read_default_status(st_microhelp_status& status) const { status = usual; }

void u_microhelp::set_default_status() {
    shown = usual;
    update();
}

void u_microhelp::change_default_status(const st_microhelp_status& status) {
    usual = status;
    set_default_status();
}

void u_microhelp::set_item_text(int pane, const String& text) {
    if (isPane(pane))
        shown.*microhelpPanes[pane - 1].text = text;
    update();
}

void u_microhelp::set_item_color(int pane, int color) {
    if (isPane(pane))
        shown.*microhelpPanes[pane - 1].color = short(color);
    update();
}

void u_microhelp::set_item_width(int pane, int width) {
    if (isPane(pane))
        shown.*microhelpPanes[pane - 1].width = width;
    update();
}

// Empty panes at the right take no room from the first.
void u_microhelp::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), Look::window);
    painter.setPen(Look::line);
    painter.drawLine(0, 0, width(), 0);
    int right = width();
    for (int pane = 5; pane >= 0; --pane) {
        const String& text = shown.*microhelpPanes[pane].text;
        const short color = shown.*microhelpPanes[pane].color;
        if (pane > 0 && text.isEmpty())
            continue;
        // Works inward from the right: in a bar of 800 pixels, a last pane of 100 gets left = 700,
        // which is the right edge for the next one drawn.
        const int left = pane == 0 ? 0 : right - Units::pixelsX(int(shown.*microhelpPanes[pane].width));
        painter.setPen(Look::line);
        if (pane > 0)
            painter.drawLine(left, 5, left, height() - 5);
        // 0 stands for the usual text colour. The cast undoes the sign of short: 40000 is stored
        // as -25536 and comes back as 40000.
        painter.setPen(color ? colorOf(quint16(color)) : Look::text);
        painter.drawText(QRect(left + 8, 0, right - left - 14, height()), Qt::AlignVCenter, text.text());
        right = left;
    }
}

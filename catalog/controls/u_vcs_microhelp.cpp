/*
 * Lays out a strip of panes and keeps it fitting its window. The constructor puts the clock at the
 * right end and registers the bar between help text and clock; ue_resize later moves that bar in
 * proportion, and a one-second timer repaints the clock.
 */
#include "catalog/controls/u_vcs_microhelp.h"

u_vcs_microhelp::u_vcs_microhelp(QWidget* parent, const QRect& place) : QWidget(parent), Control(this, parent, place) {
    for (StaticText* const pane : {&st_rowcount, &st_current, &st_help}) {
        pane->Border(true);
        pane->setIndent(6);
    }
    st_rowcount.Align(Qt::AlignCenter);
    st_current.Align(Qt::AlignCenter);
    dw_time.TabOrder(0);
    // The clock keeps its width at the right end, the help text has the rest.
    dw_time.Move(Width() - dw_time.Width(), 0);
    st_help.Resize(dw_time.X() - st_vpanel.Width() - st_help.X(), st_help.Height());
    // Comes after Move and Resize, as the bar answers -1 for panes that stand the wrong way round.
    ue_open();
    startTimer(1000);
}

void u_vcs_microhelp::timerEvent(QTimerEvent*) { dw_time.viewport()->update(); }

void u_vcs_microhelp::ue_open() { st_vpanel.uf_register(*this, st_help, dw_time, 5, 0); }

void u_vcs_microhelp::uf_setmicrohelp(const String& help) { st_help.Text(help); }

void u_vcs_microhelp::uf_setrowcount(long rows, long current) {
    st_rowcount.Text(String(rows));
    st_current.Text(String(current));
}

void u_vcs_microhelp::ue_resize(int newwidth) {
    constexpr int least = 300; // less, and nothing would be left of the border's place
    const int start = st_help.X();
    if (const int room = newwidth - start; room >= least) {
        const int before = dw_time.X() + dw_time.Width() - start;
        // Start 468, old end 2000, bar at 1468: a new width of 3532 doubles the room from 1532 to
        // 3064, so the bar goes to 2468.
        const int x = start + qRound(double(st_vpanel.X() - start) * room / before);
        dw_time.Resize(newwidth - dw_time.X(), dw_time.Height());
        st_vpanel.uf_resize(x);
    }
    Resize(newwidth, Height());
}

#pragma once

#include "catalog/controls/u_st_vpanel.h"
#include "runtime/view/datawindow.h"

// The strip along the lower edge of a window: number of rows and current row of a grid, a help text and a clock.
class u_vcs_microhelp : public QWidget, public Control {
    Q_OBJECT

public:
    u_vcs_microhelp(QWidget* parent, const QRect& place);
    using Control::window;

    StaticText st_rowcount{this, "", {0, 0, 230, 104}};
    StaticText st_current{this, "", {234, 0, 230, 104}};
    StaticText st_help{this, "", {468, 0, 1000, 104}};
    DataWindow dw_time{this, "d_time_dynamic", {1491, 0, 509, 104}};
    u_st_vpanel st_vpanel{this, {1468, 0, 23, 104}};

    void uf_setmicrohelp(const String& help);
    void uf_setrowcount(long rows, long current);

public slots:
    void ue_open();               // the border between help and clock can be moved
    void ue_resize(int newwidth); // the border between help and clock keeps its relative place

protected:
    void timerEvent(QTimerEvent*) override; // the clock goes on
};

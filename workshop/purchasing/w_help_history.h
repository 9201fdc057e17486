/*
 * Declares a window with two dates and a grid, whose layout is chosen by the kind of document on
 * opening.
 */
#pragma once

#include "groundwork/finders/search.h"
#include "groundwork/grids/u_dw.h"
#include "runtime/window/controls.h"
#include "workshop/framework/win_respones_base.h"

// The documents of one kind in which a part occurs. Opened with a str_kccx.
class w_help_history : public win_respones_base {
    Q_OBJECT

public:
    w_help_history();

    // Each value is a place in the table of layouts in the source file; a new kind needs its entry
    // there, and the range checks end at kcdb.
    enum History { jhd = 1, jhthd, xkj, dj, ptsp, kcdb };
    int ii_history = 0;

    StaticText st_1{this, "交易日期：", {18, 56, 330, 64}};
    uo_comctl_datetime uo_1{this, {330, 44, 660, 88}};
    StaticText st_2{this, "至：", {1000, 56, 104, 64}};
    uo_comctl_datetime uo_2{this, {1100, 44, 660, 88}};
    CommandButton cb_2{this, "筛选", {1776, 40, 240, 96}};
    CommandButton cb_3{this, "打印", {2055, 40, 270, 96}};
    CommandButton cb_1{this, "退出", {2345, 40, 270, 96}};
    u_dw dw_1{this, "r_xkj_history", {18, 168, 2606, 1396}};

public slots:
    void open() override;
    void ue_open() override;
    void resize(long type, long width, long height) override;

private:
    void print();

    // Declared after dw_1, so that the grid exists before it.
    SearchFields fields{dw_1};
};

#pragma once

#include "groundwork/dates/uo_comctl_datetime.h"
#include "runtime/view/datawindow.h"
#include "runtime/window/controls.h"
#include "workshop/framework/win_respones_base.h"

// Prints the wages of the repair staff for a range of completion dates: by team, or each piece of work, then also of
// one team alone.
class w_gzb_choose : public win_respones_base {
    Q_OBJECT

public:
    w_gzb_choose();

    RadioButton rb_1{this, "工资汇总表", {110, 124, 480, 72}};
    RadioButton rb_2{this, "工资明细表", {110, 236, 480, 72}};
    CommandButton cb_1{this, "确定(&O)", {902, 556, 320, 100}};
    CommandButton cb_2{this, "取消", {1246, 556, 320, 100}};
    StaticText st_1{this, "从:", {680, 128, 100, 64}};
    StaticText st_2{this, "至:", {680, 240, 100, 64}};
    DataWindow dw_1{this, "d_gz_xlz_select", {790, 348, 704, 92}};
    StaticText st_3{this, "工资明细时，修理组:", {110, 360, 660, 64}};
    uo_comctl_datetime uo_2{this, {790, 228, 704, 88}};
    uo_comctl_datetime uo_1{this, {790, 116, 704, 88}};
    GroupBox gb_1{this, "选择完工日期", {46, 40, 1520, 460}};

public slots:
    void open() override;

private:
    void print();
};

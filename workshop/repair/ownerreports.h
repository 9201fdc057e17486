#pragma once

#include "groundwork/documents/w_report_class.h"

// A printed sheet's width of rows, in the middle of the window.
class w_owner_report : public w_report_class {
    Q_OBJECT

public slots:
    void resize(long type, long width, long height) override;
};

// Work orders by car owner, opened in a period.
class w_repair_car_chezhu_huizong_search : public w_owner_report {
    Q_OBJECT

public:
    w_repair_car_chezhu_huizong_search();

    StaticText st_3{this, "说明：按照维修开单时间查询车主档案表", {2030, 240, 1600, 64}};
};

// Work orders by state and car owner, of vehicles that came in a period.
class w_repair_car_jiesuan_case_report : public w_owner_report {
    Q_OBJECT

public:
    w_repair_car_jiesuan_case_report();

    StaticText st_6{this, "状态:", {46, 240, 160, 64}};
    DropDownListBox ddlb_djzt{
        this, {"待修", "未结算", "未完工未结算", "完工未结算", "完工已结算", "所有状态"}, {210, 228, 480, 88}};
    StaticText st_3{this, "车主", {740, 240, 150, 64}};
    SingleLineEdit sle_1{this, "", {890, 228, 480, 88}};
    StaticText st_5{this, "车牌", {1420, 240, 150, 64}};
    SingleLineEdit sle_2{this, "", {1570, 228, 400, 88}};
    StaticText st_7{this, "进厂时间从", {2020, 240, 350, 64}};
    uo_comctl_datetime uo_3{this, {2370, 228, 700, 88}};
    StaticText st_8{this, "至", {3090, 240, 80, 64}};
    uo_comctl_datetime uo_4{this, {3170, 228, 700, 88}};
    CommandButton cb_2{this, "查询", {3910, 222, 340, 100}};

private:
    void search();
};

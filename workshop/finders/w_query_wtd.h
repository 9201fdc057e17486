#pragma once

#include "common/structures.h"
#include "groundwork/dialogs/w_response.h"
#include "groundwork/finders/choice.h"
#include "groundwork/finders/search.h"

// Locates a repair work order. It is opened with a str_query and always reads all orders afresh. Answers the number of
// the chosen order, on which the caller's grid stands.
class w_query_wtd : public w_response {
    Q_OBJECT

public:
    w_query_wtd();

    u_dw dw_1{this, "", {37, 32, 4260, 1176}};
    Line ln_1{this, {37, 1236, 4260, 4}};
    StaticText st_2{this, "单号：", {37, 1280, 210, 64}};
    SingleLineEdit sle_1{this, "", {480, 1268, 640, 88}};
    StaticText st_3{this, "单据状态：", {1240, 1280, 340, 64}};
    DropDownListBox ddlb_1{
        this, {"未结算", "完工未结算", "完工已结算", "未结算和完工未结算", "所有状态"}, {1590, 1268, 780, 88}};
    StaticText st_4{this, "付款状态：", {2490, 1280, 340, 64}};
    DropDownListBox ddlb_2{
        this, {"未付款", "未结算", "已付部分款", "已付清", "已付款", "所有状态"}, {2840, 1268, 480, 88}};
    CommandButton cb_5{this, "检索", {3440, 1264, 343, 96}};
    StaticText st_1{this, "过滤车牌号码：", {37, 1416, 440, 64}};
    SingleLineEdit sle_cp{this, "", {480, 1404, 640, 88}};
    CheckBox cbx_1{this, "只显报价单", {1240, 1408, 500, 80}};
    CommandButton cb_2{this, "确  定", {3570, 1400, 343, 96}};
    CommandButton cb_3{this, " 取  消", {3954, 1400, 343, 96}};

public slots:
    void open() override;
    void close() override;

private:
    void choose();

    CallersList callers;
    SearchFields fields{dw_1};
};

/*
 * A ledger window with a choice of two reports and a range of dates. The toolbar and the grid come
 * from w_ledger.
 */
#pragma once

#include "ledger/ledgers/w_ledger.h"

// The cash journal: what has been received and paid on the items of each day.
class w_car_cw_sz : public w_ledger {
    Q_OBJECT

public:
    w_car_cw_sz();

    StaticText st_4{this, "报表", {46, 240, 130, 64}};
    // The handler in the constructor compares the first text literally, so rewording it here means
    // changing it there as well.
    DropDownListBox ddlb_1{this, {"日记账汇总表", "日记账明细表"}, {196, 228, 640, 88}};
    StaticText st_1{this, "日期从", {856, 240, 260, 64}};
    uo_comctl_datetime uo_1{this, {1136, 228, 570, 88}};
    StaticText st_2{this, "到", {1716, 240, 90, 64}};
    uo_comctl_datetime uo_2{this, {1816, 228, 480, 88}};
    CommandButton cb_1{this, "检索", {2356, 222, 340, 100}};
    StaticText st_3{this,
                    "说明：按单据日期统计。此表记录的是客户结算和供货商结算的数据，凭证登记的由于是记录凭证的作用并不一"
                    "定是当时发生的，所以此处不统计！付款单上的金额也不统计。",
                    {46, 344, 4500, 64}};

protected:
    uo_comctl_datetime* lastDay() override { return &uo_2; }
};

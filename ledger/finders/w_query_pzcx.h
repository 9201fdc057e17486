/*
 * A modal picker: a grid, a field that narrows it by number, and buttons to search, choose or
 * cancel. Opening fills the grid, and choosing closes the dialog with its answer.
 */
#pragma once

#include "groundwork/dialogs/w_public_respone.h"
#include "groundwork/finders/search.h"
#include "groundwork/grids/u_dw.h"

// Chooses a stored voucher and answers its number, "" when there is none.
class w_query_pzcx : public w_public_respone {
    Q_OBJECT

public:
    w_query_pzcx();

    u_dw dw_1{this, "dw_car_repair_cw_find_kjkm", {37, 32, 2935, 1096}};
    Line ln_1{this, {37, 1156, 2935, 4}};
    StaticText st_1{this, "单号：", {37, 1204, 210, 64}};
    SingleLineEdit sle_1{this, "", {251, 1192, 1100, 88}};
    CommandButton cb_5{this, "检索", {1390, 1188, 343, 96}};
    CommandButton cb_2{this, "确 定", {2244, 1188, 343, 96}};
    CommandButton cb_3{this, "取  消", {2629, 1188, 343, 96}};

public slots:
    void open() override;

private:
    void choose();

    // Has to stay below dw_1: members are constructed in the order of declaration, and this one is
    // given the grid.
    SearchFields fields{dw_1};
};

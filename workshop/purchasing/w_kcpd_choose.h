#pragma once

#include "groundwork/grids/u_dw.h"
#include "runtime/window/controls.h"
#include "workshop/framework/win_respones_base.h"

// Which warehouses to take stock of. Answers a condition on their stock, ck = 'A' or ck = 'B'; "" when none is chosen.
class w_kcpd_choose : public win_respones_base {
    Q_OBJECT

public:
    w_kcpd_choose();

    StaticText st_1{this, "选择盘点仓库：", {46, 32, 900, 64}};
    u_dw dw_1{this, "d_kcpd_cklist", {46, 108, 1100, 800}};
    CommandButton cb_1{this, "确定", {456, 944, 329, 104}};
    CommandButton cb_2{this, "取消", {817, 944, 329, 104}};

public slots:
    void open() override;
    void close() override;

private:
    void chooseCurrent();

    String chosen;
};

#pragma once

#include "groundwork/dialogs/w_response.h"
#include "groundwork/grids/u_dw.h"
#include "runtime/window/controls.h"

// Chooses which columns the grid it is opened with shows, and in which order; of a form, which fields.
class w_set_dwcolumn : public w_response {
    Q_OBJECT

public:
    w_set_dwcolumn();

    u_dw dw_1{this, "d_set_dwcolumn", {37, 40, 1000, 1180}};
    CommandButton cb_up{this, "上移(&U)", {1070, 40, 320, 100}};
    CommandButton cb_down{this, "下移(&D)", {1070, 160, 320, 100}};
    CommandButton cb_ok{this, "确定(&O)", {1070, 1000, 320, 100}};
    CommandButton cb_cancel{this, "取消", {1070, 1120, 320, 100}};

public slots:
    void open() override;

private:
    void move(long rows);
    void apply();

    DataWindow* grid = nullptr;
};

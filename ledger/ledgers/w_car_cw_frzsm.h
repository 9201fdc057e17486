#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/window.h"

// Asks why an item is taken off the books: one of the stored reasons, or another. Answers it, "" when cancelled.
class w_car_cw_frzsm : public Window {
    Q_OBJECT

public:
    w_car_cw_frzsm();

    StaticText st_1{this, "反入账说明：", {60, 56, 603, 72}};
    DropDownListBox ddlb_1{this, {}, {60, 140, 1220, 96}};
    PictureButton pb_1{this, "", ".\\bmp\\search.gif", {1296, 140, 110, 96}};
    CommandButton cb_1{this, "确定", {742, 320, 320, 104}};
    CommandButton cb_2{this, "取消", {1086, 320, 320, 104}};

private:
    void confirm();
};

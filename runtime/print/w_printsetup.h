#pragma once

#include "runtime/view/datawindow.h"
#include "runtime/window/controls.h"
#include "runtime/window/window.h"

// Chooses the printer, and the paper for the DataWindow it is opened with.
class w_printsetup : public Window {
    Q_OBJECT

public:
    w_printsetup();

    StaticText st_printer{this, "打印机", {46, 52, 260, 64}};
    DropDownListBox ddlb_printer{this, {}, {320, 40, 1000, 88}};
    StaticText st_paper{this, "纸张", {46, 164, 260, 64}};
    DropDownListBox ddlb_paper{this, {}, {320, 152, 1000, 88}};
    StaticText st_direction{this, "方向", {46, 276, 260, 64}};
    DropDownListBox ddlb_direction{this, {"纵向", "横向"}, {320, 264, 460, 88}};
    CommandButton cb_ok{this, "确定(&O)", {656, 420, 320, 100}};
    CommandButton cb_cancel{this, "取消", {1000, 420, 320, 100}};

public slots:
    void open() override;

private:
    void confirm();

    DataWindow* report = nullptr;
    long direction = 0; // before the user chose
};

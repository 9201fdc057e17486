#pragma once

#include "groundwork/dialogs/w_response.h"
#include "runtime/window/controls.h"

// Chooses how large a preview is shown: percent in and out as text, "" when cancelled.
class win_report_zoom : public w_response {
    Q_OBJECT

public:
    win_report_zoom();

    StaticText st_1{this, "显示比例", {46, 52, 300, 64}};
    DropDownListBox ddlb_1{this, {"50", "75", "100", "125", "150", "200"}, {360, 40, 340, 88}};
    StaticText st_2{this, "%", {716, 52, 60, 64}};
    CommandButton cb_ok{this, "确定(&O)", {118, 196, 320, 100}};
    CommandButton cb_cancel{this, "取消", {462, 196, 320, 100}};

public slots:
    void open() override;

private:
    void answer();
};

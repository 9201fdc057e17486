#pragma once

#include "runtime/window/controls.h"
#include "workshop/framework/win_respones_base.h"

// Chooses how far a repair document is: opened with its present state, answers 1 to 3, or 0 when cancelled.
class w_jsd_sh : public win_respones_base {
    Q_OBJECT

public:
    w_jsd_sh();

    RadioButton rb_1{this, "未结算", {110, 120, 480, 72}};
    RadioButton rb_2{this, "完工未结算", {110, 212, 480, 72}};
    RadioButton rb_3{this, "完工已结算", {110, 304, 480, 72}};
    GroupBox gb_1{this, "审核状态选择", {46, 40, 1200, 372}};
    StaticText st_1{this, "选择完工已结算标志后,请调整结算单中的结算日期。", {46, 436, 1200, 128}};
    CommandButton cb_1{this, "确定(&O)", {582, 596, 320, 100}};
    CommandButton cb_2{this, "取消", {926, 596, 320, 100}};

    int ii_choose = 1;

public slots:
    void open() override;

private:
    const std::array<RadioButton*, 3> states{&rb_1, &rb_2, &rb_3};
};

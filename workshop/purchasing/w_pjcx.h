#pragma once

#include "runtime/window/controls.h"
#include "runtime/window/window.h"

// What to look for among the parts; "": anything.
struct st_pjcx {
    String pjbm, cx, pjmc, zdy, ck, pycode;
};

// Asks for it. Answers a st_pjcx, or nothing when it is cancelled.
class w_pjcx : public Window {
    Q_OBJECT

public:
    w_pjcx();

    GroupBox gb_1{this, "", {37, 24, 1180, 480}};
    StaticText st_1{this, "编码：", {82, 92, 330, 64}};
    SingleLineEdit sle_1{this, "", {421, 80, 740, 88}};
    StaticText st_2{this, "车型：", {82, 192, 330, 64}};
    SingleLineEdit sle_2{this, "", {421, 180, 740, 88}};
    StaticText st_3{this, "产品名称：", {82, 292, 330, 64}};
    SingleLineEdit sle_3{this, "", {421, 280, 740, 88}};
    StaticText st_6{this, "简拼码：", {82, 392, 330, 64}};
    SingleLineEdit sle_6{this, "", {421, 380, 740, 88}};
    CommandButton cb_1{this, "确定", {526, 552, 329, 104}};
    CommandButton cb_2{this, "取消", {887, 552, 329, 104}};

public slots:
    void key(long code, long flags) override; // Pause, which opens it, closes it, too
};

#pragma once

#include "groundwork/dialogs/w_public_respone.h"
#include "groundwork/grids/u_dw.h"
#include "runtime/window/controls.h"

// What one user, whose code is the parameter, may use. A tick taken away withholds a menu, a window or an action.
class w_user_rights : public w_public_respone {
    Q_OBJECT

public:
    w_user_rights();

    StaticText st_1{this, "", {60, 40, 2000, 72}};
    u_dw dw_1{this, "d_user_rights", {60, 128, 1960, 1560}};
    CheckBox cbx_override{this, "可以修改和删除已入账的进货单（只能有一个人）", {60, 1712, 1960, 80}};
    CommandButton cb_ok{this, "保存(&S)", {1140, 1820, 420, 108}};
    CommandButton cb_cancel{this, "取消", {1600, 1820, 420, 108}};

public slots:
    void open() override;
    long closequery() override; // offers to save

private:
    void add(const QString& right, const QString& area, const QString& caption);
    bool save();

    QString user;
    bool overrode = false;
};

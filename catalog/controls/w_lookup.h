#pragma once

#include "groundwork/dialogs/w_public_respone.h"
#include "runtime/view/datawindow.h"
#include "runtime/window/controls.h"

#include <QPointer>

// Finds rows of the grid it is opened with, one after the other, while the user goes on working there.
class w_lookup : public w_public_respone {
    Q_OBJECT

public:
    w_lookup();

    StaticText st_1{this, "指定列名", {46, 52, 270, 64}};
    DropDownListBox ddlb_1{this, {}, {330, 40, 860, 88}};
    StaticText st_2{this, "查找内容", {46, 168, 270, 64}};
    SingleLineEdit sle_1{this, "", {330, 156, 860, 88}};
    GroupBox gb_1{this, "方向", {46, 276, 1144, 176}};
    RadioButton rb_all{this, "全部", {100, 344, 300, 72}};
    RadioButton rb_up{this, "向上", {450, 344, 300, 72}};
    RadioButton rb_down{this, "向下", {800, 344, 300, 72}};
    CommandButton cb_1{this, "查找下一个", {446, 500, 360, 100}};
    CommandButton cb_3{this, "取消(&C)", {830, 500, 360, 100}};

public slots:
    long ue_preopen(long wparam, long lparam) override;
    void close() override;
    void ue_findnext();

private:
    String condition() const; // "": nothing can match

    QPointer<DataWindow> idw_parm;
    QStringList is_objs; // the columns that ddlb_1 offers
    bool unmarks = false; // the row that it has found, when it closes
};

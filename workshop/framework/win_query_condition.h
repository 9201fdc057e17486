#pragma once

#include "groundwork/dialogs/u_query_and_sort.h"
#include "runtime/window/controls.h"
#include "workshop/framework/win_respones_base.h"

// Edits the user's conditions of a u_query_and_sort*, which it is opened with. Those of the system are
// neither shown nor changed. Message.StringParm is "ok" when they were confirmed, else "cancel".
class win_query_condition : public win_respones_base {
    Q_OBJECT

public:
    win_query_condition();

    CommandButton cb_add{this, "    增加", {96, 1036, 334, 108}};
    CommandButton cb_insert{this, "    插入", {443, 1036, 334, 108}};
    CommandButton cb_delete{this, "    删除", {791, 1036, 334, 108}};
    CommandButton cb_ok{this, "    确认", {1682, 1036, 334, 108}};
    CommandButton cb_cancel{this, "    取消", {2057, 1036, 334, 108}};
    datawin_base dw_1{this, "dw_query_condition", {37, 44, 2423, 920}};
    GroupBox gb_1{this, "", {23, 0, 2464, 988}};
    Picture p_1{this, "f:\\export\\bmp\\u_ok.bmp", {1733, 1056, 78, 68}};
    Picture p_2{this, "f:\\export\\bmp\\u_cancel.bmp", {2112, 1056, 78, 68}};
    Picture p_3{this, "f:\\export\\bmp\\u_insert.bmp", {485, 1056, 82, 68}};
    Picture p_4{this, "f:\\export\\bmp\\u_plus.bmp", {142, 1056, 82, 68}};
    Picture p_5{this, "f:\\export\\bmp\\u_delete_2.bmp", {827, 1056, 78, 64}};

public slots:
    void open() override;
    void close() override;

private:
    void addRow(long before);
    void deleteRow();
    void confirm();
    bool readDays(); // false, with a message, when a text is no day
    void fieldChosen(long row, const String& code);
    void setHelp(const String& text, Long dataType);

    String ret = "cancel";
    DataStore* dt_query = nullptr;           // the fields to choose from
    DataStore* dt_query_condition = nullptr; // changed only when the user confirms
};

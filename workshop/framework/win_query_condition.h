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

    CommandButton cb_add{this, "增加", {46, 980, 320, 100}};
    CommandButton cb_insert{this, "插入", {390, 980, 320, 100}};
    CommandButton cb_delete{this, "删除", {734, 980, 320, 100}};
    CommandButton cb_ok{this, "确认", {1809, 980, 320, 100}};
    CommandButton cb_cancel{this, "取消", {2153, 980, 320, 100}};
    datawin_base dw_1{this, "dw_query_condition", {46, 40, 2427, 900}};

public slots:
    void open() override;
    void close() override;

private:
    void addRow(long before);
    void deleteRow();
    void confirm();
    bool haveValues(); // false, with the cursor there, when one is missing
    void goTo(long row, const QString& column);
    bool readDays(); // false, with a message, when a text is no day
    void fieldChosen(long row, const String& code);
    void setHelp(const String& text, Long dataType);

    String ret = "cancel";
    DataStore* dt_query = nullptr;           // the fields to choose from
    DataStore* dt_query_condition = nullptr; // changed only when the user confirms
};

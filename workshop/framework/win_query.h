#pragma once

#include "groundwork/dialogs/u_query_and_sort.h"
#include "runtime/window/controls.h"
#include "workshop/framework/win_respones_base.h"

// Finds a row of the caller's grid: by typing the beginning of its first column, or after reading the grid
// anew under conditions. Opened with a u_query_and_sort*; Message.StringParm is "ok" when a row was chosen,
// which is then the grid's current one, else "cancel".
class win_query : public win_respones_base {
    Q_OBJECT

public:
    win_query();

    CommandButton cb_ok{this, "    确认", {1696, 1104, 334, 108}};
    CommandButton cb_cancel{this, "    取消", {2153, 1104, 334, 108}};
    Picture p_1{this, ".\\bmp\\u_ok.bmp", {1733, 1124, 73, 60}};
    Picture p_2{this, ".\\bmp\\u_cancel.bmp", {2190, 1124, 59, 60}};
    Picture p_3{this, ".\\bmp\\u_query.bmp", {215, 1124, 73, 64}};
    CommandButton cb_query{this, "    过滤", {187, 1104, 334, 108}};
    Line ln_1{this, {0, 1040, 2642, 4}};
    Line ln_2{this, {0, 1044, 2642, 4}};
    StaticText st_search{this, "", {681, 1120, 800, 76}};
    datawin_base dw_1{this, "", {23, 0, 2555, 1020}};
    StaticText st_cnt{this, "", {183, 1220, 910, 60}};

    long locate(); // the first row that matches what was typed; 0: none

public slots:
    void open() override;
    void close() override;

private:
    void shareRows();
    void arrangeRows();
    String match() const;
    void search(const String& text);
    long press(long key, long flags);
    void narrow(const String& text, const String& typed);
    void showNext();
    void confirm(long row);
    void requery();

    u_query_and_sort* uo = nullptr;
    String ret = "cancel";
    String search_str;
    String col_name; // in which the typed text is looked for
};

#pragma once

#include "groundwork/dialogs/u_query_and_sort.h"
#include "groundwork/finders/search.h"
#include "runtime/window/controls.h"
#include "workshop/framework/win_respones_base.h"

// Finds a row of the caller's grid: by typing the beginning of its first column, or after reading the grid
// anew under conditions. What is typed and not there chooses nothing. Opened with a u_query_and_sort*;
// Message.StringParm is "ok" when a row was chosen, which is then the grid's current one, else "cancel"; conditions
// once confirmed stay.
class win_query : public win_respones_base {
    Q_OBJECT

public:
    win_query();

    CommandButton cb_ok{this, "确认", {1901, 1080, 320, 100}};
    CommandButton cb_cancel{this, "取消", {2245, 1080, 320, 100}};
    CommandButton cb_query{this, "过滤", {46, 1080, 320, 100}};
    StaticText st_search{this, "", {1000, 1096, 860, 68}};
    datawin_base dw_1{this, "", {46, 40, 2519, 1000}};
    StaticText st_cnt{this, "", {400, 1096, 580, 68}};

    long locate(); // the first row that matches what was typed; 0: none

public slots:
    void open() override;
    void close() override;

private:
    void shareRows();
    void arrangeRows();
    String match() const;
    void search(const String& text);
    void endSearch();
    long press(long key, long flags);
    void showNext();
    void confirm();
    void requery();

    u_query_and_sort* uo = nullptr; // set once it is known to have a grid
    std::optional<Search> looking;
    String ret = "cancel";
    String search_str;
    Record began; // where the search did
    bool isFound = true;
    String col_name; // in which the typed text is looked for
};

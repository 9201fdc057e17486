#pragma once

#include "common/structures.h"
#include "groundwork/dates/uo_comctl_datetime.h"
#include "groundwork/dialogs/w_public_respone.h"
#include "groundwork/grids/u_dw.h"
#include "runtime/window/controls.h"

// The grid becomes a list to choose from: nothing can be typed, rows are striped, a click on a heading sorts,
// its menu filters, a double-click or Enter chooses. Once it has its DataWindow object.
void offerChoice(u_dw& grid, const std::function<void()>& choose);

// Locates a document. It is opened with a str_query: the grid to show, and the caller's DataWindow, whose rows it
// shares when they are of the same layout and otherwise reads itself. The user narrows the list by number, dates
// and state; each way replaces the one before. Answers the number of the chosen document, "" when there is none.
class w_finder : public w_public_respone {
    Q_OBJECT

public:
    // What one of the finders has of its own.
    struct Kind {
        QString number = "po_no"; // columns of its grid
        QString date = "po_date";
        QString choose = "确 定";
        bool boldState = true;
    };
    explicit w_finder(const Kind& kind);

private:
    const Kind kind;

public:
    StaticText st_6{this,
                    "使用说明 : 此处默认打开最近30天的数据，如果要查询全部，请选择时间进行查询，"
                    "如果还不能满足可以点万能条件过滤或者输入单号进行过滤，找出您要的记录。",
                    {37, 1536, 4260, 120}};
    u_dw dw_1{this, "", {37, 32, 4260, 1176}};
    Line ln_1{this, {37, 1236, 4260, 4}};
    StaticText st_3{this, "单据日期从:", {37, 1280, 366, 64}};
    uo_comctl_datetime uo_1{this, QPoint(407, 1268)};
    StaticText st_4{this, "至:", {923, 1280, 110, 64}};
    uo_comctl_datetime uo_2{this, QPoint(1033, 1268)};
    StaticText st_1{this, "单号：", {1659, 1280, 210, 64}};
    SingleLineEdit sle_1{this, "", {1874, 1268, 900, 88}};
    CommandButton cb_5{this, "检索", {2811, 1264, 343, 96}};
    CommandButton cb_1{this, "万能条件过滤", {37, 1400, 594, 96}};
    StaticText st_2{this, "单据状况：", {1513, 1416, 352, 64}};
    DropDownListBox ddlb_1{this, {"所有状态", "已审核", "未审核"}, {1874, 1404, 594, 88}};
    CommandButton cb_2{this, kind.choose, {3570, 1400, 343, 96}};
    CommandButton cb_3{this, "取  消", {3954, 1400, 343, 96}};

public slots:
    void open() override;

private:
    void filter(const String& expression);
    void filterByState();
    void search();
    void choose();

    DataWindow* idt_query = nullptr; // the caller's
};

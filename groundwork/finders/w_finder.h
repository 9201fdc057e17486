#pragma once

#include "common/structures.h"
#include "groundwork/dialogs/w_public_respone.h"
#include "groundwork/finders/choice.h"
#include "groundwork/finders/search.h"

// Locates a document. It is opened with a str_query: the grid to show, and the caller's DataWindow, whose rows it
// shares when they are of the same layout and otherwise reads itself. Answers the number of the chosen document, ""
// when there is none.
class w_finder : public w_public_respone {
    Q_OBJECT

public:
    static constexpr auto usualNote = "使用说明 : 此处默认打开最近30天的数据，如果要查询全部，请选择时间进行查询，"
                                      "如果还不能满足可以点万能条件过滤或者输入单号进行过滤，找出您要的记录。";

    // A status to search for, and what it looks like in the column.
    struct Status {
        QString text, pattern;
    };
    // What one of the finders has of its own.
    struct Kind {
        QString object; // its usual grid
        QString title = "记录定位";
        QString number = "yw_code"; // columns of the grid; without a date the number and the status have to do
        QString date = "rq";
        QString from = "日期从：", to = "至：";
        bool opensRecent = true;  // on the last 30 days; otherwise on all rows, read afresh when there is only one
        QString status = {};      // column
        QString statusLabel = {}; // of the list
        std::vector<Status> statuses = {};
        QString audited = "sh"; // column; "": no choice
        QString auditLabel = "审核：";
        QString allAudits = "全部";
        QString choose = "选中返回";
        QString note = usualNote;
    };
    explicit w_finder(const Kind& kind);
    static bool add(const std::map<QString, Kind>& finders); // to the windows, by class name

    const Kind kind;

    u_dw dw_1{this, kind.object, {37, 32, 4260, 1176}};
    Line ln_1{this, {37, 1236, 4260, 4}};
    // Two lines; what a finder lacks leaves no gap.
    StaticText st_3{this, kind.from, {0, 1280, 0, 64}};
    uo_comctl_datetime uo_1{this, QRect(0, 1268, 700, 88)};
    StaticText st_4{this, kind.to, {0, 1280, 0, 64}};
    uo_comctl_datetime uo_2{this, QRect(0, 1268, 700, 88)};
    StaticText st_1{this, "单号：", {0, 1280, 0, 64}};
    SingleLineEdit sle_1{this, "", {0, 1268, 640, 88}};
    StaticText st_2{this, kind.statusLabel, {0, 1280, 0, 64}};
    DropDownListBox ddlb_1{this, {}, {0, 1268, 480, 88}};
    CommandButton cb_5{this, "检索", {0, 1264, 343, 96}};
    CommandButton cb_1{this, "万能条件过滤", {0, 1400, 594, 96}};
    StaticText st_5{this, kind.auditLabel, {0, 1416, 0, 64}};
    DropDownListBox ddlb_2{this, {kind.allAudits, "已审核", "未审核"}, {0, 1404, 480, 88}};
    CommandButton cb_2{this, kind.choose, {3570, 1400, 343, 96}};
    CommandButton cb_3{this, "取  消", {3954, 1400, 343, 96}};
    StaticText st_6{this, kind.note, {37, 1536, 4260, 160}};

public slots:
    void open() override;
    void close() override;

private:
    void arrange();
    void choose();

    CallersList callers;
    SearchFields fields{dw_1};
};

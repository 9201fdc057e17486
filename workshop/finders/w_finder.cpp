/*
 * Lets the user pick one document from a grid and hands its number to the opener. open() gives the
 * grid the layout from the str_query, takes over the caller's rows or reads its own, and then
 * wires choose() to it. The state list and the search button both end in filter(), which replaces
 * the whole expression set before. choose() closes the window with the number of the current row.
 */
#include "workshop/finders/w_finder.h"

#include "runtime/database/u_transaction.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"

void offerChoice(u_dw& grid, const std::function<void()>& choose) {
    grid.set_edit_protect(true);
    grid.set_white_yellow("RGB(255,255,255)", "RGB(255,243,228)");
    grid.of_setfilter(true);
    grid.of_set_sortbycolumn(true);
    grid.doubleclicked += choose;
    // The handler keeps its own copy of choose, as the parameter is only a reference and may be
    // gone when Enter is pressed.
    grid.keyenter += [choose] {
        choose();
        return 1;
    };
}

w_finder::w_finder(const Kind& kind) : kind(kind) {
    Title("记录定位");
    Resize(4361, 1800);
    ControlMenu(false);
    st_6.TextColor(Look::danger);
    st_6.setWordWrap(true);
    st_3.TextColor(Look::faint);
    st_4.TextColor(Look::faint);
    ddlb_1.Font("宋体", 9, kind.boldState);
    cb_3.Cancel(true);

    ddlb_1.selectionchanged += [this] { filterByState(); };
    cb_5.clicked += [this] { search(); };
    cb_1.clicked += [this] { OpenWithParm("w_set_dwfilter", &dw_1); };
    cb_2.clicked += [this] { choose(); };
    cb_3.clicked += [this] { Close(*this); };
}

void w_finder::open() {
    const auto query = Message.parm<str_query>();
    w_public_respone::open();
    idt_query = query.dw;
    dw_1.setDataObject(query.dw_object.text());
    dw_1.SetTransObject(sqlca);
    if (idt_query)
        idt_query->ShareData(dw_1);
    if (dw_1.RowCount() > 0) {
        // The range reaches 30 days back from the first date and one day beyond the second, so
        // that times during the last day still fall inside. With both pickers on 10 May it runs
        // from 10 April to 11 May.
        const String from(RelativeDate(uo_1.date(), -30)), to(RelativeDate(uo_2.date(), 1));
        filter(kind.date + " >= " + from + " and " + kind.date + " <= " + to);
    } else {
        dw_1.SetFilter("");
        dw_1.Retrieve();
    }
    offerChoice(dw_1, [this] { choose(); });
    dw_1.SetFocus();
}

void w_finder::filter(const String& expression) {
    dw_1.SetFilter(expression);
    dw_1.Filter();
}

// A document without a mark isn't audited.
void w_finder::filterByState() {
    const String state = ddlb_1.Text();
    // A comparison with null is not true, so the unaudited branch has to ask for isnull(by_5) as
    // well.
    if (state == "已审核")
        filter("by_5 = 1");
    else if (state == "未审核")
        filter("isnull(by_5) or by_5 <> 1");
    else
        filter("");
}

void w_finder::search() {
    const auto day = [](const uo_comctl_datetime& picker) { return String(Date(gf_getdate(picker)), "yyyymmdd"); };
    const String date = "string(" + kind.date + ",'yyyymmdd')";
    // Both sides are compared as eight-digit text, which sorts like the dates and drops the time
    // of day: 10 May 2024 17:30 becomes 20240510 and still meets an end date of that day.
    filter("(" + kind.number + " like '%" + Escape(Trim(sle_1.Text())) + "%') and (" + date + " >= '" + day(uo_1) +
           "') and (" + date + " <= '" + day(uo_2) + "')");
}

void w_finder::choose() {
    const long row = dw_1.GetRow();
    String number;
    // Without a current row the window still closes, and the caller's DataWindow stays on its row.
    if (row > 0) {
        number = dw_1.GetItemString(row, kind.number);
        if (idt_query)
            idt_query->ScrollToRow(row);
    }
    CloseWithReturn(*this, number);
}

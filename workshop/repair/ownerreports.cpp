/*
 * Two owner reports share a resize that centres the sheet. Each constructor picks the DataWindow
 * object and wires its buttons; a query turns the period and any typed filters into retrieval
 * arguments, then passes the same criteria in words to askedFor. The static WindowClass objects
 * register both windows by name.
 */
#include "workshop/repair/ownerreports.h"

#include "runtime/values/functions.h"
#include "runtime/values/width.h"

static WindowClass<w_repair_car_chezhu_huizong_search> opened("w_repair_car_chezhu_huizong_search");
static WindowClass<w_repair_car_jiesuan_case_report> byState("w_repair_car_jiesuan_case_report");

void w_owner_report::resize(long type, long width, long height) {
    // The scroll bar counts as part of the sheet. With a layout of 2936 the sheet is 3000, so a
    // window of 4000 puts it at 500; a narrower window puts it at 0 and limits its width.
    const int scrollBar = 64, sheet = std::as_const(dw_report).layout().width() + scrollBar;
    dw_report.Move(std::max(0, (int(width) - sheet) / 2), dw_report.Y());
    w_report_class::resize(type, width, height);
    dw_report.Resize(std::min(int(width), sheet), dw_report.Height());
}

w_repair_car_chezhu_huizong_search::w_repair_car_chezhu_huizong_search() {
    Title("车主汇总表");
    st_1.Text("开单时间从：");
    dw_report.setDataObject("dw_repair_search_chezhu_case_list_report");
    dw_report.of_setsort(true);
    dw_report.of_setfind(true);
    dw_report.of_setfilter(true);
    cb_1.clicked = [this] {
        SetPointer(Qt::WaitCursor);
        const Period period = this->period();
        dw_report.Retrieve(period.first, period.next);
        dw_report.askedFor({{"开单日期", period.words}});
    };
}

w_repair_car_jiesuan_case_report::w_repair_car_jiesuan_case_report() {
    Title("结算状态车主汇总表");
    for (Control* const unused : std::initializer_list<Control*>{&st_1, &uo_1, &st_2, &uo_2, &cb_1})
        unused->Visible(false);
    cb_1.Default(false);
    cb_2.Default(true);
    ddlb_djzt.Sorted(true);
    for (uo_comctl_datetime* const day : {&uo_3, &uo_4})
        day->style(uo_comctl_datetime::ShowNone | uo_comctl_datetime::LongFormat);
    uo_3.date(firstOfMonth());
    dw_report.setDataObject("dw_car_repair_chezhujiesuan_case_search");
    cb_2.clicked += [this] { search(); };
    cb_1.clicked = [this] { // for callers: a report that was generated before
        // The argument is a single string, both days as eight digits each, one after the other.
        dw_report.Retrieve(String(uo_1.date(), "yyyymmdd") + String(uo_2.date(), "yyyymmdd"));
        if (dw_report.RowCount() < 1)
            MessageBox("注意",
                       "要生成按结算状态的车主汇总表，请先生成不按结算状态的车主汇总表。请注意日期范围是否一至！");
    };
}

void w_repair_car_jiesuan_case_report::search() {
    SetPointer(Qt::WaitCursor);
    const auto containing = [](const String& typed) {
        const String text = Trim(typed);
        // The result is a LIKE pattern: blank input gives % and matches any text, while abc gives
        // %abc% and matches it anywhere.
        return text.isEmpty() ? text + "%" : "%" + text + "%";
    };
    const String state = ddlb_djzt.Text();
    const Period period(uo_3, uo_4);
    // A filter left from the last query would otherwise hide rows of the new one.
    dw_report.SetFilter("");
    dw_report.Retrieve(period.first, period.next, containing(sle_1.Text()), containing(halfWidth(sle_2.Text().text())),
                       state.isEmpty() || state == "所有状态" ? String("%") : state);
    dw_report.askedFor({{"进厂日期", period.words}, {"状态", state}, {"车主", sle_1.Text()}, {"车牌", sle_2.Text()}});
}

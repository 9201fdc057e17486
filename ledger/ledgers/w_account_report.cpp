/*
 * One window class serves both the supplier and the customer reports; a Kind lists the reports and
 * says how their data objects take arguments. Choosing a report swaps the data object and its
 * note, and the query button then retrieves it for the period and name in the fields. The window
 * keeps a reference to its Kind, so a Kind must live as long as the program, as the two constants
 * here do.
 */
#include "ledger/ledgers/w_account_report.h"

#include "groundwork/dialogs/gf_dw_printpreview_popup.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"

w_account_report::w_account_report(const Kind& kind) : kind(kind) {
    Title(kind.title);
    st_1.Text("审核日期从:");
    st_1.Move(776, st_1.Y());
    uo_1.Move(1196, uo_1.Y());
    st_2.Text("至:");
    uo_1.Resize(570, uo_1.Height());
    uo_1.style(uo_comctl_datetime::ShowNone);
    st_2.Move(1786, st_2.Y());
    uo_2.Move(1916, uo_2.Y());
    st_3.Align(Qt::AlignRight);
    cb_1.Text("查询");
    cb_1.Move(3430, cb_1.Y());
    st_5.TextColor(Look::faint);
    for (const Kind::Report& report : kind.reports) {
        const long item = ddlb_1.AddItem(report.name);
        // Selects the entry that belongs to the object shown first, so that list and grid agree
        // from the start.
        if (report.object == kind.first)
            ddlb_1.SelectItem(item);
    }
    dw_report.setDataObject(kind.first);
    ddlb_1.SetFocus();

    // Connected after the first selection, so the constructor doesn't run choose(). Nothing is
    // lost, as the first report of both kinds has no note.
    ddlb_1.selectionchanged += [this](long) { choose(); };
    cb_1.clicked += [this] { retrieve(); };
}

void w_account_report::choose() {
    for (const Kind::Report& report : kind.reports)
        if (ddlb_1.Text() == report.name) {
            dw_report.setDataObject(report.object);
            st_5.Text(report.note);
            // The note in st_5 takes up 344 to 408, so a report with one starts at 424. Without a
            // note the grid moves up to 352.
            dw_report.Move(dw_report.X(), report.note.isEmpty() ? 352 : 424);
        }
    // Lays the window out again, since the grid may have just moved.
    resize(0, WorkSpaceWidth(), WorkSpaceHeight());
    dw_report.SetTransObject(sqlca);
}

void w_account_report::ue_print() {
    // Finds the report by the object in the grid, not by the text of the list.
    for (const Kind::Report& report : kind.reports)
        if (report.object == dw_report.dataObject())
            printReport(dw_report, report.name);
}

void w_account_report::retrieve() {
    const Period period = this->period();
    // An empty field gives "%%", a pattern that any name matches.
    const String name = "%" + Trim(sle_1.Text()) + "%";
    // The data objects take their arguments by position, so nameFirst must match the order
    // declared in all the reports of a Kind.
    if (kind.nameFirst)
        dw_report.Retrieve(name, period.first, period.next);
    else
        dw_report.Retrieve(period.first, period.next, name);
    dw_report.askedFor({{"日期", period.words}, {kind.party, sle_1.Text()}});
}

namespace {
const w_account_report::Kind suppliers{
    .title = "供应商来往账款",
    .party = "供应商",
    .reports = {{"应付账款明细", "dw_car_repair_cw_yfzk"},
                {"实付账款明细", "dw_car_repair_cw_yf_fukuanshishou",
                 "说明：只列供应商结算单上的付款。用“付款”或“入账”直接付的款，以及新付的预付款，不在此表。"},
                {"预付款明细", "dw_car_cw_business_yfk_report"}},
    .first = "dw_car_repair_cw_yfzk",
    .nameFirst = true,
};

const w_account_report::Kind customers{
    .title = "客户来往账款",
    .party = "客户",
    .reports = {{"实收款明细", "dw_car_repair_cw_ys_fukuanshishou",
                 "说明：只列客户结算单上的收款。在委托单和销售单上直接收的款，以及新收的预收款，不在此表。"},
                {"预收款明细", "dw_car_cw_custom_ysk_report"},
                {"应收账款明细", "dw_car_repair_cw_yszk"}},
    .first = "dw_car_repair_cw_yszk",
    .nameFirst = false,
};

const WindowFactory w_car_cw_bus_yf_report("w_car_cw_bus_yf_report", [] { return new w_account_report(suppliers); });
const WindowFactory w_car_cw_bus_ys_report("w_car_cw_bus_ys_report", [] { return new w_account_report(customers); });
} // namespace

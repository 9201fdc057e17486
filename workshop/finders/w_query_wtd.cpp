#include "workshop/finders/w_query_wtd.h"

#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

static WindowClass<w_query_wtd> registered("w_query_wtd");

w_query_wtd::w_query_wtd() {
    Title("记录定位");
    Resize(4361, 1632);
    ControlMenu(false);
    cbx_1.Visible(false);
    cb_2.Default(true);
    cb_3.Cancel(true);

    searchFrom({&sle_1, &ddlb_1, &ddlb_2}, dw_1, [this] { search(); });
    searchFrom({&sle_cp}, dw_1, [this] { filterByPlate(); });
    cb_5.clicked += [this] { search(); };
    sle_cp.modified += [this] { filterByPlate(); };
    cbx_1.clicked += [this] { filter(cbx_1.Checked() ? "xllb = '报价'" : ""); };
    cb_2.clicked += [this] { choose(); };
    cb_3.clicked += [this] { Close(*this); };
}

void w_query_wtd::open() {
    const auto query = Message.parm<str_query>();
    w_response::open();
    idt_query = query.dw;
    dw_1.setDataObject(query.dw_object.text());
    dw_1.SetTransObject(sqlca);
    if (idt_query)
        idt_query->ShareData(dw_1);
    cbx_1.Visible(query.dw_object == "d_jsd_main_grid" || query.dw_object == "dw_car_repair_wtd_main_grid_find");
    offerChoice(dw_1, [this] { choose(); });
    sle_cp.SetFocus();
    search();
}

void w_query_wtd::search() {
    static const QStringList states = {"未结算", "完工未结算", "完工已结算", "%未结算", "%"};
    static const QStringList payments = {"未付款", "未结算", "已付部分款", "%已付清", "已付款%", "%"};
    const auto pattern = [](const DropDownListBox& list, const QStringList& patterns) {
        return list.Selected() > 0 ? patterns[list.Selected() - 1] : "%";
    };
    dw_1.SetFilter("");
    dw_1.Retrieve("%" + Trim(sle_1.Text()) + "%", pattern(ddlb_2, payments), pattern(ddlb_1, states));
}

void w_query_wtd::filter(const String& expression) {
    dw_1.SetFilter(expression);
    dw_1.Filter();
}

void w_query_wtd::filterByPlate() {
    const String plate = sle_cp.Text();
    filter(Trim(plate).isEmpty() || plate == "%" ? "" : "cp like '%" + Escape(plate) + "%'");
}

void w_query_wtd::choose() {
    const long row = dw_1.GetRow();
    if (row < 1)
        return;
    if (idt_query)
        idt_query->ScrollToRow(row);
    Close(*this);
}

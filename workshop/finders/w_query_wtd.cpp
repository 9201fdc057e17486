/*
 * Offers all repair orders for choosing and answers the yw_code of the chosen one. open() sets the
 * layout first, because the search fields are tied to its columns, and retrieves last. The search
 * button runs the fields' search, while choose() passes the row to the callers list before it
 * closes the window.
 */
#include "workshop/finders/w_query_wtd.h"

#include "runtime/database/u_transaction.h"

static WindowClass<w_query_wtd> registered("w_query_wtd");

w_query_wtd::w_query_wtd() {
    Title("记录定位");
    Resize(4361, 1632);
    ControlMenu(false);
    cbx_1.Visible(false);
    cb_2.Default(true);
    cb_3.Cancel(true);

    cb_5.clicked += [this] { fields.search(); };
    cb_2.clicked += [this] { choose(); };
    cb_3.clicked += [this] { Close(*this); };
}

void w_query_wtd::open() {
    const auto query = Message.parm<str_query>();
    w_response::open();
    dw_1.setDataObject(query.dw_object.text());
    dw_1.SetTransObject(sqlca);
    callers.show(query.dw, dw_1);
    // Some show the settlement's number in place of the order's: people may know either.
    const LayoutObject* const settlement = std::as_const(dw_1).layout().find("jsd_id");
    const bool isShown = settlement && settlement->isShown();
    fields.number(sle_1, isShown ? QStringList{"jsd_id", "yw_code"} : QStringList{"yw_code"});
    // The patterns stand in the order of the entries of ddlb_1. The fourth, %未结算, covers both 未结算
    // and 完工未结算, and a lone % lets every text through.
    fields.choice(ddlb_1, "djzt", {"未结算", "完工未结算", "完工已结算", "%未结算", "%"});
    fields.choice(ddlb_2, "jsfs", {"未付款", "未结算", "已付部分款", "%已付清", "已付款%", "%"});
    fields.text(sle_cp, {"cp"});
    fields.tick(cbx_1, "xllb = '报价'");
    cbx_1.Visible(query.dw_object == "d_jsd_main_grid" || query.dw_object == "dw_car_repair_wtd_main_grid_find");
    offerChoice(dw_1, [this] { choose(); });
    sle_cp.SetFocus();
    dw_1.SetFilter("");
    dw_1.Retrieve("%", "%", "%");
}

void w_query_wtd::close() { callers.leave(); }

void w_query_wtd::choose() {
    const long row = dw_1.GetRow();
    // With no current row, or when the grid reports it as unseen, the window stays open and
    // nothing is answered.
    if (row < 1 || dw_1.isUnseen())
        return;
    callers.choose(row);
    CloseWithReturn(*this, dw_1.GetItemString(row, "yw_code"));
}

/*
 * Lists the sales and answers the chosen one, with a filter dialog and a printout on the way.
 * open() reads the rows before it turns the grid into a list to choose from; the confirm button, a
 * double-click and Enter all lead to choose().
 */
#include "workshop/finders/w_query_xs_select.h"

#include "groundwork/dialogs/gf_dw_printpreview_popup.h"
#include "runtime/database/u_transaction.h"

static WindowClass<w_query_xs_select> registered("w_query_xs_select");

w_query_xs_select::w_query_xs_select() {
    Title("记录定位");
    Resize(3514, 1500);
    ControlMenu(false);
    cb_2.Default(true);
    cb_3.Cancel(true);

    cb_1.clicked += [this] {
        dw_1.TriggerEvent("pfc_filterdlg");
        dw_1.SetFocus(); // Enter chooses
    };
    cb_2.clicked += [this] { choose(); };
    cb_3.clicked += [this] { Close(*this); };
    cb_4.clicked += [this] { printReport(dw_1, "配件销售单"); };
}

void w_query_xs_select::open() {
    win_respones_base::open();
    dw_1.SetTransObject(sqlca);
    dw_1.Retrieve();
    offerChoice(dw_1, [this] { choose(); });
    dw_1.SetFocus();
}

void w_query_xs_select::choose() {
    const long row = dw_1.GetRow();
    // An empty list has no current row, so confirming does nothing and the window stays open.
    if (row > 0)
        CloseWithReturn(*this, dw_1.GetItemString(row, "yw_code") + dw_1.GetItemString(row, "khmc").text());
}

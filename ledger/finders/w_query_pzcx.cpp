/*
 * Lists the vouchers on opening and closes with the number of the chosen row. The OK button and
 * the grid's own choice both end in choose(), so they answer alike.
 */
#include "ledger/finders/w_query_pzcx.h"

#include "groundwork/finders/choice.h"
#include "runtime/database/u_transaction.h"

static WindowClass<w_query_pzcx> registered("w_query_pzcx");

w_query_pzcx::w_query_pzcx() {
    Title("选择单号");
    Resize(3013, 1500);
    ControlMenu(false);
    cb_2.Default(true);
    cb_3.Cancel(true);

    fields.number(sle_1, {"pz_code"});
    cb_5.clicked += [this] { fields.search(); };
    cb_2.clicked += [this] { choose(); };
    cb_3.clicked += [this] { Close(*this); };
}

void w_query_pzcx::open() {
    w_public_respone::open();
    dw_1.SetTransObject(sqlca);
    dw_1.Retrieve("%");
    offerChoice(dw_1, [this] { choose(); });
    dw_1.SetFocus();
}

void w_query_pzcx::choose() {
    // Rows count from 1, so a smaller number means that no row is current. The dialog then beeps
    // and stays open.
    const long row = dw_1.GetRow();
    if (row < 1 || dw_1.isUnseen())
        return Beep(1);
    CloseWithReturn(*this, dw_1.GetItemString(row, "pz_code"));
}

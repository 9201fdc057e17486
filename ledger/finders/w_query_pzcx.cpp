#include "ledger/finders/w_query_pzcx.h"

#include "groundwork/finders/choice.h"
#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

static WindowClass<w_query_pzcx> registered("w_query_pzcx");

w_query_pzcx::w_query_pzcx() {
    Title("选择单号");
    Resize(3013, 1500);
    ControlMenu(false);
    cb_2.Default(true);
    cb_3.Cancel(true);

    searchFrom({&sle_1}, dw_1, [this] { search(); });
    cb_5.clicked += [this] { search(); };
    cb_2.clicked += [this] { choose(); };
    cb_3.clicked += [this] { Close(*this); };
}

void w_query_pzcx::open() {
    w_public_respone::open();
    dw_1.SetTransObject(sqlca);
    search();
    offerChoice(dw_1, [this] { choose(); });
    dw_1.SetFocus();
}

// In the database; "%" and "_" in the text are wildcards.
void w_query_pzcx::search() {
    dw_1.SetFilter("");
    dw_1.Retrieve("%" + Trim(sle_1.Text()) + "%");
}

void w_query_pzcx::choose() {
    const long row = dw_1.GetRow();
    CloseWithReturn(*this, row > 0 ? dw_1.GetItemString(row, "pz_code") : String());
}

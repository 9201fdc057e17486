/*
 * Accepts the pending entry, saves the DataWindow given as parameter, and closes either way.
 */
#include "groundwork/dialogs/w_dw_export.h"

#include "runtime/view/datawindow.h"

static WindowClass<w_dw_export> w_dw_export_("w_dw_export");

void w_dw_export::open() {
    auto& dw = existing(Message.parm<DataWindow*>());
    if (dw.AcceptText() == 1)
        dw.SaveAs();
    Close(*this);
}

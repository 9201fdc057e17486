/*
 * Shows the caller's rows by sharing them instead of retrieving, and stops early when the layout
 * or the caller's DataWindow is absent.
 */
#include "workshop/printing/win_report_bz.h"

#include "groundwork/dialogs/coverage.h"

static WindowClass<win_report_bz> win_report_bz_("win_report_bz");

void win_report_bz::load() {
    if (!showLayout(istr_print.dw_object) || !istr_print.dw)
        return;
    istr_print.dw->ShareData(dw_report);
    sayCoverage(dw_report, *istr_print.dw);
    if (istr_print.filter == "peijian")
        retitlePartColumns(dw_report);
    hidePurchasePrices(dw_report);
}

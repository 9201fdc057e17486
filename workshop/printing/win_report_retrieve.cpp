/*
 * Shows a report by one or two values and, when retrieve5 is given, keeps in its nested gzmx the
 * rows of that xlz alone.
 */
#include "workshop/printing/win_report_retrieve.h"

#include "runtime/values/functions.h"

static WindowClass<win_report_retrieve> win_report_retrieve_("win_report_retrieve");

void win_report_retrieve::load() {
    if (!showLayout(istr_print.dw_object))
        return;
    retrieveByBoth();
    const String& ls_xlz = istr_print.retrieve5;
    if (DataStore* const gzmx = ls_xlz.isEmpty() ? nullptr : dw_report.child("gzmx")) {
        // Behind the retrieval, whose rows it filters; outer blanks and case don't matter.
        gzmx->SetFilter("upper(trim(xlz)) = '" + Escape(Upper(Trim(ls_xlz))) + "'");
        gzmx->Filter();
    }
    if (istr_print.filter == "peijian")
        retitlePartColumns(dw_report);
    preview(); // with what has changed
}

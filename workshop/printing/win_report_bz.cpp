#include "workshop/printing/win_report_bz.h"

#include "common/globals.h"

#include <algorithm>

static WindowClass<win_report_bz> win_report_bz_("win_report_bz");

void win_report_bz::load() {
    if (!showLayout(istr_print.dw_object) || !istr_print.dw)
        return;
    istr_print.dw->ShareData(dw_report);
    if (istr_print.filter == "peijian")
        retitlePartColumns();
    if (!pjjj_right)
        hidePurchasePrices();
}

// The prices, their headings and whatever is calculated from them.
void win_report_bz::hidePurchasePrices() {
    const Definition& definition = *dw_report.definition();
    std::vector<int> columns;
    QStringList hidden;
    for (const char* const name : {"pjjj", "zxjj", "je"})
        if (const int column = definition.column(name)) {
            columns.push_back(column);
            hidden << name << QString(name) + "_t";
        }
    for (const LayoutObject& object : definition.layout.objects)
        if (std::ranges::find_first_of(object.text.expression.columns(), columns) !=
            object.text.expression.columns().end())
            hidden << object.name;
    for (const QString& object : hidden)
        dw_report.Modify(object + ".visible='0'");
}

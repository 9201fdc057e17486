/*
 * Adapts the headings and visible columns of a DataWindow to the captions in the database and to
 * the user's rights. Both functions work on the layout by object name and leave the rows alone.
 */
#include "groundwork/grids/partcolumns.h"

#include "common/globals.h"
#include "runtime/values/functions.h"

#include <QRegularExpression>
#include <algorithm>

void retitlePartColumns(DataWindow& dw) {
    DataStore captions("dw_sys_column");
    captions.SetTransObject(sqlca);
    captions.Retrieve();
    // The name is pasted into Modify syntax, so anything but letters, digits and underscores is
    // passed over; the Unicode option lets Chinese names through.
    static const QRegularExpression plainName("^\\w+$", QRegularExpression::UseUnicodePropertiesOption);
    for (long row = 1; row <= captions.RowCount(); ++row) {
        const String object = captions.GetItemString(row, "column_c");
        if (plainName.match(object.text()).hasMatch())
            dw.Modify(object + ".text='" + Escape(captions.GetItemString(row, "newname")) + "'");
    }
}

void hidePurchasePrices(DataWindow& dw, const QStringList& more) {
    if (pjjj_right || !dw.definition())
        return;
    const Definition& definition = *dw.definition();
    std::vector<int> columns;
    QStringList hidden;
    for (const QString& name : QStringList{"pjjj", "zxjj", "je", "进价"} + more)
        if (const int column = definition.column(name)) {
            columns.push_back(column);
            hidden << name << name + "_t";
        }
    // Whatever has one of these columns in its expression would give the price away, so it goes
    // too, whatever its own name is.
    for (const LayoutObject& object : definition.layout.objects)
        if (std::ranges::find_first_of(object.text.expression.columns(), columns) !=
            object.text.expression.columns().end())
            hidden << object.name;
    // Modify has to come before the objects are erased below, while it can still find them by
    // name.
    for (const QString& object : hidden)
        dw.Modify(object + ".visible='0'");
    // Without a heading nobody can choose them to be shown again.
    std::erase_if(dw.changeLayout().objects, [&](const LayoutObject& object) { return hidden.contains(object.name); });
}

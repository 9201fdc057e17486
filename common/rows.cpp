/*
 * Copies, finds and changes rows of a DataStore by column name. put writes only what differs, and
 * showOnly and trimNames go through it, so that equal values leave no change behind.
 * uf_transfer_rows and put pass over columns that the target doesn't have.
 */
#include "common/rows.h"

#include "runtime/values/functions.h"

#include <QScopeGuard>

Long uf_transfer_rows(const DataStore& a_dwprimary, Long a_lprimarystart, Long a_lprimaryend, DataWindow& a_dwsecondary,
                      long a_lsecondarystart, Boolean a_bcreatenewrows) {
    if (a_lprimarystart.isNull() || a_lprimaryend.isNull())
        return Null;
    const long first = long(a_lprimarystart.toInt()), count = long(a_lprimaryend.toInt()) - first + 1;

    if (!a_dwprimary.definition() || !a_dwsecondary.definition())
        throw Fault("null object reference", 20502);

    a_dwsecondary.SetRedraw(false);
    // Drawing is switched on again even when a Fault leaves the function halfway.
    const auto redraw = qScopeGuard([&] { a_dwsecondary.SetRedraw(true); });

    if (a_bcreatenewrows) {
        const long present = a_dwsecondary.RowCount();
        // With 3 source rows, 4 rows present and a start at row 5 this appends 3 - 4 + 5 = 4 rows,
        // of which 5 to 7 are filled. A result of 0 or less appends nothing.
        for (long missing = present == 0 ? count : count - present + a_lsecondarystart; missing > 0; --missing)
            a_dwsecondary.InsertRow(0);
    }

    std::vector<std::pair<int, int>> columns; // source and target
    // Columns count from 1, which leaves 0 to say that the target has none of this name.
    int number = 0;
    for (const auto& column : a_dwprimary.definition()->columns) {
        ++number;
        if (const int target = a_dwsecondary.definition()->column(column.name))
            columns.emplace_back(number, target);
    }
    for (long row = 0; row < count; ++row)
        for (const auto& [source, target] : columns)
            a_dwsecondary.set(a_lsecondarystart + row, target, a_dwprimary.at(first + row, source));
    return count;
}

long findRow(const DataStore& dw, const QString& column, const String& text) {
    return dw.Find(column + " = '" + Escape(text) + "'", 1, dw.RowCount());
}

void put(DataStore& dw, long row, const QString& column, const Any& value) {
    if (row < 1 || row > dw.RowCount() || !gf_exist_column(dw, column))
        return;
    const Any present = dw.at(row, column);
    // Null is compared apart from the text, so that a change between null and an empty text isn't
    // lost.
    if (present.isNull() != value.isNull() || present.toString() != value.toString())
        dw.SetItem(row, column, value);
}

void showOnly(DataStore& dw, long row, const QString& column, const Any& value) {
    // Has to be asked before put, which may itself mark the row as modified.
    const bool isChanged = isModified(dw.GetItemStatus(row, 0));
    put(dw, row, column, value);
    // If the row had changes already, only this column is reset and the others still wait to be
    // saved. Otherwise column 0, the row as a whole, is reset.
    dw.SetItemStatus(row, isChanged ? ColumnName(column) : ColumnName(0), Buffer::Primary, NotModified);
}

void trimNames(DataStore& dw) {
    for (long row = 1; row <= dw.RowCount(); ++row) {
        if (!isModified(dw.GetItemStatus(row, 0)))
            continue;
        // Only columns that were changed are trimmed; a stored text with blanks stays as it is and
        // causes no update.
        for (const Definition::Column& column : dw.definition()->columns)
            if (column.type == Schema::Text && isModified(dw.GetItemStatus(row, column.name)))
                put(dw, row, column.name, Trim(dw.GetItemString(row, column.name)));
    }
}

bool gf_exist_column(const DataStore& dw_parm, const String& col_name) {
    return dw_parm.definition() && dw_parm.definition()->column(col_name.text()) != 0;
}

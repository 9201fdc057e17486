/*
 * Helps lists whose records are edited elsewhere: one function reads a list again and finds its
 * place, the other tells which record was added by comparing the newest code before and after.
 */
#include "catalog/controls/listrows.h"

#include "common/rows.h"
#include "runtime/database/u_transaction.h"

void readAnew(DataWindow& list, const QString& column, const String& code) {
    const long before = list.GetRow();
    list.SetRedraw(false);
    list.Retrieve();
    const long row = findRow(list, column, code);
    // If the code is gone, the old row number serves, cut to the new count: row 9 becomes 8 when 8
    // rows are left.
    list.ScrollToRow(row > 0 ? row : std::min(before, list.RowCount()));
    list.SetRedraw(true);
}

String addedBy(const std::function<void()>& steps, const QString& table, const QString& column, const QString& number) {
    const auto newest = [&] {
        String code;
        sqlca.Read("新增的资料",
                   QStringLiteral("select %2 from %1 where %3 = (select max(%3) from %1)").arg(table, column, number),
                   {}, code);
        return code;
    };
    const String before = newest();
    steps();
    const String after = newest();
    return after.text() == before.text() ? String(Null) : after;
}

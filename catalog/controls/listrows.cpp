#include "catalog/controls/listrows.h"

#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

void readAnew(DataWindow& list, const QString& column, const String& code) {
    const long before = list.GetRow();
    list.SetRedraw(false);
    list.Retrieve();
    const long row = list.Find(column + " = '" + Escape(code) + "'", 1, list.RowCount());
    list.ScrollToRow(row > 0 ? row : std::min(before, list.RowCount()));
    list.SetRedraw(true);
}

String addedBy(const std::function<void()>& steps, const QString& table, const QString& column, const QString& number) {
    const auto newest = [&] {
        String code;
        sqlca.Select(QStringLiteral("select %2 from %1 where %3 = (select max(%3) from %1)").arg(table, column, number),
                     {}, code);
        return code;
    };
    const String before = newest();
    steps();
    const String after = newest();
    return after.text() == before.text() ? String(Null) : after;
}

#include "catalog/controls/nextcode.h"

#include "common/numbers.h"

String nextCode(const DataStore& rows, const QString& table, const QString& column, const QString& mask) {
    constexpr qint64 longest = 999'999'999; // the codes after it still fit into ten characters
    qint64 number = 0;
    for (long row = 1; row <= rows.RowCount(); ++row) {
        const qint64 used = rows.GetItemString(row, column).text().toLongLong(); // 0: no number
        if (used <= longest)
            number = std::max(number, used);
    }
    String code;
    do
        code = String(++number, mask);
    while (isTaken(table, column, code)); // by somebody else, or by one that waits for its deletion
    return code;
}

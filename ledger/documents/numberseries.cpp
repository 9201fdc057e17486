#include "ledger/documents/numberseries.h"

#include "common/globals.h"
#include "common/numbers.h"
#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

String NumberSeries::next(const DateTime& date) const {
    String highest;
    sqlca.Select(QStringLiteral("select max(%1) from %2 where czr = ?").arg(column, table), {gs_operid}, highest);
    return nextNumber(table, column, prefix + String(date, "yymmdd") + gs_operid, highest);
}

bool NumberSeries::isTaken(const String& number) const { return ::isTaken(table, column, number); }

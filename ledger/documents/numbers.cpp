/*
 * Draws a document number by counting on from the last four digits of the operator's highest
 * stored one until the table holds none like it.
 */
#include "ledger/documents/numbers.h"

#include "common/globals.h"
#include "runtime/database/transaction.h"
#include "runtime/values/functions.h"

String NumberSeries::next(const DateTime& date) const {
    String highest;
    sqlca.Select(QStringLiteral("select max(%1) from %2 where czr = ?").arg(column, table), {gs_operid}, highest);
    // A highest number ending in 0041 gives 41, so 0042 is tried first, even on a later day.
    const Long last = Integer(Right(highest, 4));
    Long serial = last > 0 ? last : Long(0); // there may be none, or one that somebody typed
    String number;
    do {
        serial += 1;
        number = prefix + String(date, "yymmdd") + gs_operid + String(serial, "0000");
    } while (isTaken(number));
    return number;
}

bool NumberSeries::isTaken(const String& number) const {
    Long found;
    sqlca.Select(QStringLiteral("select count(*) from %1 where %2 = ?").arg(table, column), {number}, found);
    return bool(found > 0);
}

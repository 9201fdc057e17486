/*
 * Draws the next free number in a column. nextNumber counts on from the last four characters of
 * the one it is given and asks isTaken until no row has the result: after 0041 comes 0042, or 0043
 * if 0042 is taken.
 */
#include "common/numbers.h"

#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

String nextNumber(const QString& table, const QString& column, const String& beginning, const String& last) {
    const Long highest = Integer(Right(last, 4));
    Long serial = highest > 0 ? highest : Long(0); // there may be none, or one that somebody typed
    String number;
    do {
        serial += 1;
        number = beginning + String(serial, "0000");
    } while (isTaken(table, column, number));
    return number;
}

bool isTaken(const QString& table, const QString& column, const String& number) {
    Long found;
    sqlca.Read("已用单号", QStringLiteral("select count(*) from %1 where %2 = ? and %2 <> ''").arg(table, column),
               {number}, found);
    return bool(found > 0);
}

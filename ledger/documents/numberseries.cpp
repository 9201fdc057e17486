/*
 * Draws numbers in one of two ways: as a serial that follows the operator's highest stored number,
 * or from the server's clock, moved on until the number is free.
 */
#include "ledger/documents/numberseries.h"

#include "common/numbers.h"
#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

String NumberSeries::next(const DateTime& documentDate, const String& direction) const {
    String beginning = prefix;
    for (const auto& [word, itsPrefix] : prefixes)
        if (direction.text() == word)
            beginning = itsPrefix;
    if (rule == ServerClock)
        return nextByClock(beginning, sqlca.ServerNow());

    // A document without a date is numbered under the server's day, as with ServerDay.
    const bool isDated = rule == DocumentDay && !documentDate.isNull();
    const DateTime date = isDated ? documentDate : sqlca.ServerNow();
    String highest;
    sqlca.Read("已用单号", QStringLiteral("select max(%1) from %2 where %3 = ?").arg(column, table, maker),
               {*operatorName}, highest);
    return nextNumber(table, column, beginning + String(date, "yymmdd") + gs_operid, highest);
}

String NumberSeries::nextByClock(const String& beginning, const DateTime& now) const {
    QDateTime moment(now.date(), now.time());
    // A taken number moves the moment on by a millisecond, so its last four digits rise by ten,
    // from 1230 to 1240.
    for (;; moment = moment.addMSecs(1)) {
        const String number = beginning + String(DateTime(moment), "ddhhmmssffff");
        if (!isTaken(number))
            return number;
    }
}

bool NumberSeries::isTaken(const String& number) const { return ::isTaken(table, column, number); }

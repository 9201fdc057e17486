/*
 * Draws partner codes such as QXKH-240305-01-0001 from prefix, server day, operator and counter,
 * and looks up whether one is taken.
 */
#include "catalog/partners/partners.h"

#include "common/globals.h"
#include "common/numbers.h"
#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

const Partners Partners::repairCustomers{"QXKH", "BA_qxqp_repair_repaircustomer_info", "customer_id", "录入人"};
const Partners Partners::retailCustomers{"LSKH", "BA_qxqp_repair_salecustomer_info", "customer_id", "录入人"};
const Partners Partners::suppliers{"GYSH", "BA_qxqp_repair_gonghuoshang_info", "gys_type", "ywy"};

String Partners::nextCode() const {
    const String day = prefix + "-" + String(sqlca.ServerNow(), "yymmdd");
    if (day.isNull())
        return Null;
    String last;
    // The 11 is the length of day: four letters of prefix, a hyphen and six digits. A prefix of
    // another length would match no stored code.
    sqlca.Select(QStringLiteral("select max(%1) from %2 where left(%1, 11) = ? and %3 = ?").arg(code, table, enteredBy),
                 {day, gs_opername}, last);
    return nextNumber(table, code, day + "-" + gs_operid + "-", last);
}

bool Partners::isTaken(const String& wanted) const { return ::isTaken(table, code, wanted); }

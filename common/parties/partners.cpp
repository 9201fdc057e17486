#include "common/parties/partners.h"

#include "common/globals.h"
#include "common/numbers.h"
#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

const Partners Partners::repairCustomers{.prefix = "QXKH",
                                         .table = "BA_qxqp_repair_repaircustomer_info",
                                         .code = "customer_id",
                                         .name = "cz",
                                         .address = "address",
                                         .enteredBy = "录入人"};
const Partners Partners::retailCustomers{.prefix = "LSKH",
                                         .table = "BA_qxqp_repair_salecustomer_info",
                                         .code = "customer_id",
                                         .name = "cz",
                                         .address = "address",
                                         .enteredBy = "录入人"};
const Partners Partners::vehicleCustomers{
    .prefix = "YXKH", .table = "HY_qxqp_repair_zhengche_kh", .code = "kh_bh", .name = "kh_name", .address = "dz"};
const Partners Partners::suppliers{.prefix = "GYSH",
                                   .table = "BA_qxqp_repair_gonghuoshang_info",
                                   .code = "gys_type",
                                   .name = "gys_name",
                                   .address = "dz",
                                   .enteredBy = "ywy",
                                   .taxNumber = "sh",
                                   .bank = "khh"};

String Partners::nextCode() const {
    const String day = prefix + "-" + String(sqlca.ServerNow(), "yymmdd");
    if (day.isNull())
        return Null;
    String last;
    sqlca.Select(QStringLiteral("select max(%1) from %2 where left(%1, 11) = ? and %3 = ?").arg(code, table, enteredBy),
                 {day, gs_opername}, last);
    return nextNumber(table, code, day + "-" + gs_operid + "-", last);
}

bool Partners::isTaken(const String& wanted) const { return ::isTaken(table, code, wanted); }

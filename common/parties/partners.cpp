#include "common/parties/partners.h"

#include "common/globals.h"
#include "common/numbers.h"
#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

namespace {
const QString unaudited = "isnull(by_5, 0) = 0", unbooked = "zt = '未入账'";

const std::vector<Partners::Document> ofCustomers = {
    {"HY_qxqp_repair_jiesuan_main", "khcode"},
    {"HY_qxqp_cw_ys_jsd", "kh_code", "未审核的结算单", unaudited},
    {"HY_qxqp_cw_custom_ys", "kh_code", "未审核的预收款单", unaudited},
    {"HY_qxqp_cw_custom_fy", "kh_code", "未审核的费用单", unaudited},
    {"Car_daiban_baoxian_info_list", "客户编码", "未审核的代办保险单", "是否审核 <> '1'"},
    {"HY_qxqp_qipei_XS_outstore_main", "khcode", "未入账的销售单", unbooked},
    {"HY_qxqp_qipei_XS_tuihuo_main", "khcode", "未入账的销售退货单", unbooked},
};

const std::vector<Partners::Document> ofSuppliers = {
    {"HY_qxqp_repair_ruzhang_main", "gys_code"},
    {"HY_qxqp_cw_yf_jsd", "gys_code", "未审核的结算单", unaudited},
    {"HY_qxqp_cw_business_yf", "gys_code", "未审核的预付款单", unaudited},
    {"HY_qxqp_cw_business_fy", "gys_code", "未审核的费用单", unaudited},
    {"HY_qxqp_qipei_JH_Stock_main", "gys_code", "未入账的采购入库单", unbooked},
    {"HY_qxqp_qipei_JH_Cancel_main", "gys_code", "未入账的采购退货单", unbooked},
};
} // namespace

const Partners Partners::repairCustomers{.prefix = "QXKH",
                                         .table = "BA_qxqp_repair_repaircustomer_info",
                                         .code = "customer_id",
                                         .name = "cz",
                                         .address = "address",
                                         .enteredBy = "录入人",
                                         .documents = ofCustomers};
const Partners Partners::retailCustomers{.prefix = "LSKH",
                                         .table = "BA_qxqp_repair_salecustomer_info",
                                         .code = "customer_id",
                                         .name = "cz",
                                         .address = "address",
                                         .enteredBy = "录入人",
                                         .documents = ofCustomers};
const Partners Partners::vehicleCustomers{
    .prefix = "YXKH", .table = "HY_qxqp_repair_zhengche_kh", .code = "kh_bh", .name = "kh_name", .address = "dz"};
const Partners Partners::suppliers{.prefix = "GYSH",
                                   .table = "BA_qxqp_repair_gonghuoshang_info",
                                   .code = "gys_type",
                                   .name = "gys_name",
                                   .address = "dz",
                                   .enteredBy = "ywy",
                                   .taxNumber = "sh",
                                   .bank = "khh",
                                   .documents = ofSuppliers};

bool Partners::owns(const String& code) const { return bool(Left(code, prefix.size()) == prefix); }

String Partners::nextCode() const {
    const String day = prefix + "-" + String(sqlca.ServerNow(), "yymmdd");
    if (day.isNull())
        return Null;
    String last;
    sqlca.Read("已用编号",
               QStringLiteral("select max(%1) from %2 where left(%1, 11) = ? and %3 = ?").arg(code, table, enteredBy),
               {day, gs_opername}, last);
    do
        last = nextNumber(table, code, day + "-" + gs_operid + "-", last);
    while (isTaken(last));
    return last;
}

bool Partners::isTaken(const String& wanted) const {
    return ::isTaken(table, code, wanted) || std::any_of(documents.begin(), documents.end(), [&](const Document& each) {
               return ::isTaken(each.table, each.code, wanted);
           });
}

#include "common/books/books.h"

namespace {
Books::Source workOrder(const QString& kind, const QString& table, const QString& number) {
    return {.kinds = {kind},
            .table = table,
            .number = number,
            .column = "jsfs",
            .unposted = "未结算",
            .unpaid = "未付款",
            .partlyPaid = "已付部分款",
            .paid = "已入账已付清",
            .paidAtOnce = "已付清",
            .isWorkOrder = true};
}

Books::Source trade(const QStringList& kinds, const QString& table, bool marksPartRefunds = false) {
    return {.kinds = kinds,
            .table = table,
            .number = "yw_code",
            .column = "zt",
            .unposted = "未入账",
            .unpaid = "已入账未付清",
            .partlyPaid = "已入账未付清",
            .paid = "已入账已付清",
            .marksPartRefunds = marksPartRefunds};
}

// Of the purchase window
const Books::Source ownReceipt{.kinds = {"进货单"},
                               .table = "qp_jhdmain",
                               .number = "jhd_id",
                               .column = "zt",
                               .unposted = "未入账",
                               .unpaid = "挂账",
                               .partlyPaid = "挂账",
                               .paid = "付讫"};
} // namespace

const Books Books::customers{
    .items = {.table = "HY_qxqp_repair_jiesuan_main",
              .code = "khcode",
              .party = "kh",
              .plate = "cp",
              .document = "yw_code",
              .kind = "zt",
              .status = "by_1",
              .due = "ysje",
              .received = "bcsk",
              .discounted = "by_3",
              .open = "bcye",
              .incurred = "bcfse"},
    .balances = {.table = "HY_qxqp_CW_YS_list",
                 .identity = "xh",
                 .party = "cz",
                 .plate = "cp",
                 .incurred = "bcfse",
                 .settled = "bcsk",
                 .left = "bcye",
                 .before = "qc",
                 .after = "qm",
                 .first = "zjys"},
    .masters = {.table = "fb_cz", .party = "mc", .opening = "qc"},
    .sources = {workOrder("jsd", "HY_qxqp_wtd_repair_main", "yw_code"),
                workOrder("bx", "HY_qxqp_wtd_repair_main_bx", "lp_code"),
                workOrder("sp", "HY_qxqp_wtd_repair_main_sp", "sp_code"),
                trade({"xs", "xsd", "配件销售出库单"}, "HY_qxqp_qipei_XS_outstore_main"),
                trade({"xsth", "配件销售退货单"}, "HY_qxqp_qipei_XS_tuihuo_main")},
};

const Books Books::suppliers{
    .items = {.table = "HY_qxqp_repair_ruzhang_main",
              .code = "gys_code",
              .party = "gys_name",
              .document = "yw_code",
              .kind = "by_1",
              .status = "zt",
              .due = "yfje",
              .received = "bcje",
              .discounted = "yfyh",
              .open = "bcye"},
    .balances = {.table = "HY_qxqp_CW_YF_list",
                 .identity = "id",
                 .code = "gys_code",
                 .party = "gys_name",
                 .incurred = "zjyf",
                 .settled = "jsyf",
                 .left = "yfye",
                 .before = "qcye",
                 .after = "qmye"},
    .masters = {.table = "BA_qxqp_repair_gonghuoshang_info", .code = "gys_type", .party = "gys_name", .opening = "qc"},
    .sources = {trade({"进货单"}, "HY_qxqp_qipei_JH_Stock_main"), ownReceipt,
                trade({"退货单"}, "HY_qxqp_qipei_JH_Cancel_main"),
                trade({"配件采购入库单"}, "HY_qxqp_qipei_JH_Stock_main", true),
                trade({"配件采购退货单"}, "HY_qxqp_qipei_JH_Cancel_main", true),
                trade({"精品采购入库单"}, "HY_jingpin_qipei_JH_Stock_main", true),
                trade({"精品采购退货单"}, "hy_jingpin_qipei_jh_cancel_main", true)},
};

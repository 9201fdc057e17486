/*
 * Describes the two ledgers as data, so that the same methods of Books can work on the tables of
 * customers and of suppliers. Each object names the columns, the status words and the documents,
 * and the methods build their SQL from these names. A name left out stays empty or null, and that
 * also steers the code: masters.vehicles chooses how a party's items are found, and items.incurred
 * whether that column is written. The helpers and constants stand above both objects because
 * objects of one source file are initialized in the order of their definition.
 */
#include "common/books/books.h"

namespace {
// What it comes to. Other programs may leave out the amount of a line. It is worked out, but not for what an insurance
// or the maker pays.
const QString workLines =
    "nullif(isnull((select sum(isnull(b.ssje, case when b.wxnature in ('保险', '三包', '索赔') then null "
    "else round(b.xlf * isnull(b.zk, 1), 2) end)) from HY_qxqp_wtd_repair_xiangmu b "
    "where b.yw_code = a.yw_code and b.xszt = 1 and isnull(b.zt, '') <> '多次派工'), 0) + "
    "isnull((select sum(isnull(b.je, round(b.sl * b.ssj, 2))) from hy_qxqp_car_repair_part b "
    "where b.yw_code = a.yw_code and b.xszt = 1), 0) + "
    "isnull((select sum(isnull(b.ssje, round(b.je * isnull(b.zk, 1), 2))) from HY_qxqp_wtd_repair_otherfree b "
    "where b.yw_code = a.yw_code and b.xszt = 1), 0), 0)";

// The amount of a document's lines, as a subselect for a query in which the document is called a.
// A line without an amount counts as quantity times price, rounded to cents: 3 at 2.333 give 7.00.
// The default condition holds for every line, for tables that needn't be told apart by kind. Both
// arguments become part of the SQL text, so they have to be constants of the program.
QString partLines(const QString& table, const QString& kind = "1 = 1") {
    // A sum of 0 becomes null, just as when there are no lines, so a document whose lines cancel
    // out counts as one without an amount.
    return QString("nullif((select sum(isnull(b.je, round(b.sl * b.dj, 2))) from %1 b where b.yw_code = a.yw_code and "
                   "%2), 0)")
        .arg(table, kind);
}

// The number is the column that the items refer to, and it differs between the three tables. The
// lines are still found by yw_code: an insurance order is looked up by lp_code, but its work and
// parts hang on its yw_code.
Books::Source workOrder(const QStringList& kinds, const QString& table, const QString& number,
                        const QString& party = "") {
    // Here paidAtOnce is given apart, so an order that is paid in full when it is booked gets
    // another word than one that is paid off later. Code that looks for paid orders has to know
    // both.
    return {.kinds = kinds,
            .table = table,
            .number = number,
            .column = "jsfs",
            .unposted = "未结算",
            .unpaid = "未付款",
            .partlyPaid = "已付部分款",
            .paid = "已入账已付清",
            .paidAtOnce = "已付清",
            .isWorkOrder = true,
            .party = party,
            .lines = workLines};
}

// The lines of these documents share the table qp_danju_mx, and lb tells whose they are, so equal
// numbers of a sale and a return don't mix. An empty kind asks for lines whose lb is empty; those
// with null in it are not found. An empty party and code mean that the document keeps neither.
Books::Source trade(const QStringList& kinds, const QString& table, const QString& party, const QString& code,
                    const QString& lines, bool marksPartRefunds = false) {
    // Nothing paid and partly paid have the same word, so how much is paid can be learned from the
    // item but not from the document. As paidAtOnce isn't given, it takes the value of paid, which
    // is declared before it and therefore already set.
    return {.kinds = kinds,
            .table = table,
            .number = "yw_code",
            .column = "zt",
            .unposted = "未入账",
            .unpaid = "已入账未付清",
            .partlyPaid = "已入账未付清",
            .paid = "已入账已付清",
            .marksPartRefunds = marksPartRefunds,
            .party = party,
            .code = code,
            .lines = partLines("qp_danju_mx", "b.lb = '" + lines + "'")};
}

// Of the purchase window
const Books::Source ownReceipt{.kinds = {"进货单"},
                               .table = "qp_jhdmain",
                               .number = "jhd_id",
                               .column = "zt",
                               .unposted = "未入账",
                               .unpaid = "挂账",
                               .partlyPaid = "挂账",
                               .paid = "付讫",
                               .party = "gys",
                               .lines = partLines("qp_jhdmx")};
} // namespace

// Mind the columns: by_1 is the status and zt the kind, while for suppliers it is the other way
// round. The amount due and the total of the document share ysje, so writing one changes the
// other. The balances and the masters have no column for a code, so there a customer is found by
// name, in the balances with the plate. A blank kind belongs to the first source and counts as a
// repair. The item of a 维修保险代办单 isn't the document's own line, so taking it back deletes it.
const Books Books::customers{
    .ledger = "应收总账",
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
              .total = "ysje",
              .incurred = "bcfse",
              .date = "yw_date",
              .method = "rzfangshi",
              .before = "qc",
              .after = "qm",
              .advance = "CHYFK"},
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
    .masters = {.table = "fb_cz", .party = "mc", .opening = "qc", .vehicles = &Partners::repairCustomers},
    .sources =
        {// Repairs may be booked without a kind.
         workOrder({"jsd", ""}, "HY_qxqp_wtd_repair_main", "yw_code", "cz"),
         workOrder({"bx"}, "HY_qxqp_wtd_repair_main_bx", "lp_code"),
         workOrder({"sp"}, "HY_qxqp_wtd_repair_main_sp", "sp_code"),
         trade({"xs", "xsd", "配件销售出库单"}, "HY_qxqp_qipei_XS_outstore_main", "khmc", "khcode", "xs"),
         trade({"xsth", "配件销售退货单"}, "HY_qxqp_qipei_XS_tuihuo_main", "khmc", "khcode", "xsth")},
    .statements = {.name = "客户结算单",
                   .table = "HY_qxqp_cw_ys_jsd",
                   .lines = "HY_qxqp_repair_ysjsd_detail",
                   .number = "po_no",
                   .party = "kh_name",
                   .fee = "客户费用",
                   .credit = "客户还有余款（如预收款）",
                   .debt = "客户还欠 "},
    .audited = {{.kinds = {"KHYSK", "KHYFK"}, .table = "HY_qxqp_cw_custom_fy", .number = "yw_code"},
                {.kinds = {"CHYFK"}, .table = "HY_qxqp_cw_custom_ys", .number = "po_no"},
                {.kinds = {"维修保险代办单"},
                 .table = "Car_daiban_baoxian_info_list",
                 .number = "业务编号",
                 .flag = "是否审核",
                 .auditor = "审核人",
                 .date = "审核时间",
                 .isLine = false}},
};

// There are no plates here, so conditions on items.plate are for customers only. With no vehicles
// set, parties are searched by shareOfSupplier. The total in zje is kept apart from the amount due
// in yfje. The kind 进货单 belongs to two sources, so it alone doesn't tell in which table a document
// is. None of the sources is a work order, and taking back an item therefore changes no order
// state. Both audited groups keep isLine, so their items are cleared and stay.
const Books Books::suppliers{
    .ledger = "应付总账",
    .items = {.table = "HY_qxqp_repair_ruzhang_main",
              .code = "gys_code",
              .party = "gys_name",
              .document = "yw_code",
              .kind = "by_1",
              .status = "zt",
              .due = "yfje",
              .received = "bcje",
              .discounted = "yfyh",
              .open = "bcye",
              .total = "zje",
              .date = "yw_date",
              .method = "rzfs",
              .before = "qcye",
              .after = "qmye",
              .advance = "供货商预付款"},
    .balances = {.table = "HY_qxqp_CW_YF_list",
                 .identity = "id",
                 .code = "gys_code",
                 .party = "gys_name",
                 .incurred = "zjyf",
                 .settled = "jsyf",
                 .left = "yfye",
                 .before = "qcye",
                 .after = "qmye"},
    .masters = {.table = "BA_qxqp_repair_gonghuoshang_info",
                .code = "gys_type",
                .party = "gys_name",
                .opening = "qc",
                .keeper = &Partners::suppliers},
    .sources = {trade({"进货单"}, "HY_qxqp_qipei_JH_Stock_main", "gys_name", "gys_code", ""), ownReceipt,
                trade({"退货单"}, "HY_qxqp_qipei_JH_Cancel_main", "gys_name", "gys_code", "jhth"),
                trade({"配件采购入库单"}, "HY_qxqp_qipei_JH_Stock_main", "gys_name", "gys_code", "", true),
                trade({"配件采购退货单"}, "HY_qxqp_qipei_JH_Cancel_main", "gys_name", "gys_code", "jhth", true),
                trade({"精品采购入库单"}, "HY_jingpin_qipei_JH_Stock_main", "", "", "", true),
                trade({"精品采购退货单"}, "hy_jingpin_qipei_jh_cancel_main", "", "", "", true)},
    .statements = {.name = "供应商结算单",
                   .table = "HY_qxqp_cw_yf_jsd",
                   .lines = "HY_qxqp_repair_yfjsd_detail",
                   .number = "by_2",
                   .party = "gys_name",
                   .fee = "供应商费用",
                   .credit = "供应商处还有余款（如预付款）",
                   .debt = "还欠供应商 "},
    .audited = {{.kinds = {"供货商应付款", "供货商应收款"}, .table = "HY_qxqp_cw_business_fy", .number = "yw_code"},
                {.kinds = {"供货商预付款", "预付款"}, .table = "HY_qxqp_cw_business_yf", .number = "po_no"}},
};

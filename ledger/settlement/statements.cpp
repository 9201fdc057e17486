/*
 * Builds the constant descriptions behind the statement windows of customers and suppliers, and
 * registers a factory for three window names. A factory pairs a SettlementKind (tables, columns,
 * wording) with a StatementFace (layout, buttons, messages) and hands both to the same w_statement
 * class. Variants are copies of a finished description with a few members replaced, so a change to
 * the base reaches them too. The copies are made at start-up in the order of the definitions, so a
 * base must stay above what is derived from it.
 */
#include "ledger/settlement/w_statement.h"

namespace {
void withoutLines(DataStore&, DataStore& lines) { lines.Reset(); } // until somebody is chosen

// Takes the kind by value, so the one it is derived from stays as it is. The change is a plain
// function pointer, which a lambda can become only without captures.
SettlementKind changed(SettlementKind kind, void (*change)(SettlementKind&)) {
    change(kind);
    return kind;
}
} // namespace

// Members left out keep the defaults of SettlementKind, such as whenChanged here. The names must
// follow the order in which the struct declares them, or this doesn't compile.
const SettlementKind customerSettlement{
    .document = {.title = "客户结算单",
                 .numbers = {.prefix = "A", .table = "HY_qxqp_cw_ys_jsd", .column = "po_no"},
                 .date = "po_date",
                 .party = "kh_name",
                 .total = "bcje",
                 .lineTable = "HY_qxqp_repair_ysjsd_detail",
                 .lineNumber = "po_no",
                 .finder = "w_query_cw_ysjsd_find",
                 .choices = "d_car_repair_cw_ysjsd_find",
                 .print = {"dw_car_repair_cw_ysjsd_print", "khjsd", "客户结算单"},
                 .fill = withoutLines},
    .party = {.picker = "w_sale_sel_4s",
              .word = "客户",
              .field = "客户名称",
              .header = {.code = "kh_code", .name = "kh_name", .address = "kh_dz"},
              .line = {.code = "kh_code"},
              .renumbers = true},
    .books = Books::customers,
    .openItems = "d_open_customer_items",
    .whenReversed = "本单要付给客户 %1 元。现在付吗?",
    .method = "rzfangshi",
    .name = "kh_name",
    .kind = "zt",
    .due = "zje",
    .received = "ysje",
    .discounted = "by_3",
    .open = "bcye",
    .status = "by_1",
    .receipt = "bcsk",
    .discount = "yhje",
};

// The same statements, made at the counter
const SettlementKind counterSettlement = changed(customerSettlement, [](SettlementKind& kind) {
    // Replaces the layout alone; the other print settings remain those of the customer statement.
    kind.document.print.layout = "dw_car_repair_cw_ysjsd_customer_print";
    kind.party.picker = "w_sale_sel";
    kind.whenChanged = "关闭本窗口，重新打开后再结算";
    kind.restarts = true;
});

namespace {
// Column names can't be carried over from the customers: by_1 and zt have swapped roles as kind
// and status, and bcje, there just the total of the head, is here also the payment on a line. The
// lines refer to their statement by by_2, while the head has its number in po_no.
const SettlementKind supplierSettlement{
    .document = {.title = "供应商结算单",
                 .numbers = {.prefix = "P", .table = "HY_qxqp_cw_yf_jsd", .column = "po_no"},
                 .date = "po_date",
                 .party = "gys_name",
                 .total = "bcje",
                 .lineTable = "HY_qxqp_repair_yfjsd_detail",
                 .lineNumber = "by_2",
                 .finder = "w_query_cw_yfjsd_find",
                 .choices = "d_car_repair_cw_yfjsd_find",
                 .print = {"dw_car_repair_cw_yfjsd_print", "gysjsd", "供应商结算单"},
                 .fill = withoutLines},
    .party = {.picker = "w_business_sel",
              .word = "供货商",
              .field = "供应商",
              .keeper = &Partners::suppliers,
              .header = {.code = "gys_code",
                         .name = "gys_name",
                         .address = "gys_dz",
                         .bank = "bank",
                         .taxNumber = "gys_sh",
                         .account = "ban_zh"},
              .line = {.code = "gys_code"}},
    .books = Books::suppliers,
    .openItems = "d_open_supplier_items",
    .whenReversed = "本单要向供应商收回 %1 元。现在收吗?",
    .method = "rzfs",
    .name = "gys_name",
    .kind = "by_1",
    .due = "zje",
    .received = "yfje",
    .discounted = "yfyh",
    .open = "bcye",
    .status = "zt",
    .receipt = "bcje",
    .discount = "yhje",
};
const SettlementKind publicSupplierSettlement =
    changed(supplierSettlement, [](SettlementKind& kind) { kind.allowsDrafts = true; });

// Two places for buttons, one above the other: 612 - 460 = 152, which leaves a gap of 40 below a
// height of 112.
const QRect upper{4210, 460, 343, 112}, lower{4210, 612, 343, 112};

const StatementFace customerFace{
    .document = {.size = {4983, 2628},
                 .form = {"dw_car_repair_cw_ys_jsd", {0, 212, 4919, 636}},
                 .lines = {"dw_car_repair_cw_ys_jsd_detail", {0, 876, 4937, 1620}},
                 .stamp = {3899, 272, 654, 116},
                 .buttons = DocumentFace::usualButtons("ue_saveall")},
    .first = {"全选", upper, true},
    .second = {"反选", lower, false},
    .choose = {1417, 372, 137, 96},
    .moneyWord = "收",
    .audited = {"系统提示", "单据审核成功。"},
    .unsaved = {"错误", "数据保存失败："},
};

StatementFace supplierFace(bool isPublic) {
    StatementFace face = customerFace;
    // The form is 84 higher than that of the customers, so the lines begin 84 lower and lose as
    // much height. Their bottom edge stays where it was: 876 + 1620 = 960 + 1536 = 2496.
    face.document.form = {"dw_car_repair_cw_yf_jsd", {0, 212, 4919, 720}};
    face.document.lines = {"dw_car_repair_cw_yf_jsd_detail", {0, 960, 4937, 1536}};
    // Both buttons keep their places on the window; what changes is which of them is the first.
    face.first = {"反选", lower, false};
    face.second = {"全选", upper, true};
    face.choose = {};
    face.moneyWord = "付";
    face.audited = {"提示", "数据审核成功"};
    face.unsaved = {"存盘失败...", ""};
    face.keepsAudited = true;
    face.isPublic = isPublic;
    return face;
}
const StatementFace ofSuppliers = supplierFace(false), ofSuppliersPublic = supplierFace(true);

const WindowFactory w_car_cw_ysjsd("w_car_cw_ysjsd", [] { return new w_statement(customerSettlement, customerFace); });
const WindowFactory w_car_cw_yfjsd("w_car_cw_yfjsd", [] { return new w_statement(supplierSettlement, ofSuppliers); });
const WindowFactory w_car_cw_yfjsd_provider_public("w_car_cw_yfjsd_provider_public", [] {
    return new w_statement(publicSupplierSettlement, ofSuppliersPublic);
});
} // namespace

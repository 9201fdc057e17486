/*
 * Describes four documents, fees and prepayments of customers and of suppliers, as constants for
 * one window class. ofCustomers and ofSuppliers fill in what both documents of a side share, with
 * lineOf tying the lines to the item table of the books and face laying out the window. Each
 * constant then adds its numbering, its queries and the directions in which money may go. The
 * factories at the end hand these constants to the windows by reference.
 */
#include "ledger/prepayments/w_prepayment.h"

namespace {
DocumentFace face(const QString& object, const QSize& size) {
    return {.size = size,
            .form = {object, {0, 200, size.width() - 64, 604}},
            .lines = {object + "_detail", {0, 824, size.width() - 64, size.height() - 944}},
            .stamp = {1595, 216, 736, 108},
            .stampsDrafts = true,
            .buttons = DocumentFace::usualButtons("ue_save")};
}

// The line is an item of the books.
DocumentKind lineOf(const Books::Items& items, DocumentKind document) {
    // The lines are stored in the item table itself, so their number and status columns are named
    // by the books. The document comes in by value, and only this copy is changed.
    document.lineTable = items.table;
    document.lineNumber = items.document;
    document.lineStatus = items.status;
    return document;
}

PrepaymentKind ofCustomers(DocumentKind document, const QString& object, int height) {
    const Books::Items& items = Books::customers.items;
    document.party = "kh_name";
    // The signed amount goes into all three columns of due, so a new item starts with its whole
    // amount open. The item's kind holds the code and by_2 the word.
    return {.document = lineOf(items, document),
            .party = {.picker = "w_sale_sel_4s",
                      .word = "客户",
                      .field = "客户",
                      .header = {.code = "kh_code", .name = "kh_name", .address = "kh_dz"},
                      .line = {.code = items.code, .name = items.party},
                      .renumbers = true},
            .books = Books::customers,
            .amount = "customerfree",
            .code = items.kind,
            .word = "by_2",
            .due = {items.due, items.incurred, items.open},
            .dates = {items.date},
            .face = face(object, {4059, height})};
}

PrepaymentKind ofSuppliers(DocumentKind document, const QString& object, const QSize& size) {
    const Books::Items& items = Books::suppliers.items;
    document.party = "gys_name";
    // Code and word change places against the customers: here the kind of the item holds the word
    // and by_2 the code. Whoever looks up supplier items by kind has to compare words such as 应付款.
    return {.document = lineOf(items, document),
            .party = {.picker = "w_business_sel",
                      .word = "供货商",
                      .field = "供应商",
                      .keeper = &Partners::suppliers,
                      .header = {.code = "gys_code", .name = "gys_name", .address = "gys_dz"},
                      .line = {.code = items.code, .name = items.party}},
            .books = Books::suppliers,
            .amount = "suppyfree",
            .code = "by_2",
            .word = items.kind,
            .due = {"zje", items.due, items.open},
            .dates = {items.date, "js_date"},
            .maker = "lrr",
            .face = face(object, size),
            .audited = "已审核成功！"};
}

const PrepaymentKind customerFee = [] {
    // The key in prefixes is the same word as a direction in money below, and its prefix is the
    // same as that direction's code. Keep them alike when one changes.
    PrepaymentKind kind = ofCustomers({.title = "客户费用",
                                       .numbers = {.prefix = "KHYSK",
                                                   .table = "HY_qxqp_cw_custom_fy",
                                                   .column = "yw_code",
                                                   .prefixes = {{"应付款", "KHYFK"}},
                                                   .rule = NumberSeries::ServerDay},
                                       .date = "yw_date",
                                       .finder = "w_query_cw_custom_fy_find",
                                       .choices = "d_car_repair_cw_custom_fy_find",
                                       .print = {"dw_car_repair_cw_custom_fy_print", "khfyk", "客户费用单"}},
                                      "dw_car_cw_custom_fy", 2312);
    // Two entries make this a fee, for which the clerk has to choose a direction. Its sign turns
    // the typed amount into the debt: 80 with 应付款 is written as -80, with 应收款 as 80.
    kind.money = {{"应收款", "KHYSK", "客户应收款", 1}, {"应付款", "KHYFK", "客户应付款", -1}};
    kind.audited = "审核成功！";
    return kind;
}();

const PrepaymentKind customerPrepayment = [] {
    PrepaymentKind kind =
        ofCustomers({.title = "客户预收款",
                     .numbers = {.prefix = "CHYFK", .table = "HY_qxqp_cw_custom_ys", .column = "po_no"},
                     .date = "po_date",
                     .finder = "w_query_cw_custom_ys_find",
                     .choices = "d_car_repair_cw_custom_ys_find",
                     .print = {"dw_car_cw_cus_ys_print", "khyfk", "客户预收款"}},
                    "dw_car_cw_custom_ys", 2128);
    // A single entry makes this an advance, so no direction is asked for. The sign -1 makes it a
    // credit of the customer: 500 typed is an item of -500.
    kind.money = {{"客户预收款", "CHYFK", "客户预收款", -1}};
    kind.party.dates = true;
    kind.audited = "已审核成功！";
    return kind;
}();

const PrepaymentKind supplierFee = [] {
    PrepaymentKind kind = ofSuppliers({.title = "供应商费用",
                                       .numbers = {.prefix = "GHSFY",
                                                   .table = "HY_qxqp_cw_business_fy",
                                                   .column = "yw_code",
                                                   .prefixes = {{"应付款", "GHSYFK"}, {"应收款", "GHSYSK"}},
                                                   .rule = NumberSeries::ServerClock},
                                       .date = "yw_date",
                                       .finder = "w_query_cw_business_fy_find",
                                       .choices = "d_car_repair_cw_business_fy_find",
                                       .print = {"dw_car_repair_cw_business_fy_print", "gysfy", "供应商费用"}},
                                      "dw_car_cw_business_fy", {4133, 2504});
    // The signs are the reverse of the customers' fee, because the supplier books count what is
    // owed to the supplier as positive: 80 with 应付款 is 80 here.
    kind.money = {{"应付款", "GHSYFK", "供货商应付款", 1}, {"应收款", "GHSYSK", "供货商应收款", -1}};
    return kind;
}();

const PrepaymentKind supplierPrepayment = [] {
    PrepaymentKind kind =
        ofSuppliers({.title = "供应商预付款",
                     .numbers = {.prefix = "GYF", .table = "HY_qxqp_cw_business_yf", .column = "po_no"},
                     .date = "po_date",
                     .finder = "w_query_cw_business_yf_find",
                     .choices = "d_car_repair_cw_business_yf_find",
                     .print = {"dw_car_cw_bus_yf_print", "gysyfk", "供应商预付款"}},
                    "dw_car_cw_business_yf", {4032, 2484});
    kind.party.renumbers = true;
    kind.party.dates = true;
    // The code CHSYFK is written into by_2 of the item, while the document's own number begins
    // with GYF. For the customers' prepayment both are CHYFK.
    kind.money = {{"供货商预付款", "CHSYFK", "供货商预付款", -1}};
    return kind;
}();

// The window keeps only a reference to its kind, so what is passed here must outlive every window.
// A kind built inside the lambda would be gone when the window first uses it.
const WindowFactory w_car_cw_cus_fy("w_car_cw_cus_fy", [] { return new w_prepayment(customerFee); });
const WindowFactory w_car_cw_cus_ys("w_car_cw_cus_ys", [] { return new w_prepayment(customerPrepayment); });
const WindowFactory w_car_cw_bus_fy("w_car_cw_bus_fy", [] { return new w_prepayment(supplierFee); });
const WindowFactory w_car_cw_bus_yf("w_car_cw_bus_yf", [] { return new w_prepayment(supplierPrepayment); });
} // namespace

#include "ledger/settlement/w_statement.h"

namespace {
const w_statement::Kind customerStatement{
    .document = {.title = "客户结算单",
                 .numbers = {"A", "HY_qxqp_cw_ys_jsd", "po_no"},
                 .date = "po_date",
                 .lineTable = "HY_qxqp_repair_ysjsd_detail",
                 .lineNumber = "po_no",
                 .finder = "w_query_cw_ysjsd_find",
                 .choices = "d_car_repair_cw_ysjsd_find",
                 .layout = "dw_car_repair_cw_ysjsd_print",
                 .printKind = "khjsd",
                 .saveEvent = "ue_saveall",
                 .size = {4983, 2628},
                 .form = {"dw_car_repair_cw_ys_jsd", {0, 212, 4919, 636}},
                 .lines = {"dw_car_repair_cw_ys_jsd_detail", {0, 876, 4937, 1620}},
                 .stamp = {3899, 316, 654, 116}},
    .books = Books::customers,
    .openItems = "d_open_customer_items",
    .partyWord = "客户",
    .moneyWord = "收",
    .party = "kh_code",
    .partyName = "kh_name",
    .address = "kh_dz",
    .method = "rzfangshi",
    .kind = "zt",
    .due = "zje",
    .received = "ysje",
    .discounted = "by_3",
    .open = "bcye",
    .receipt = "bcsk",
    .discount = "yhje",
};

WindowFactory w_car_cw_ysjsd("w_car_cw_ysjsd", [] { return new w_statement(customerStatement); });
} // namespace

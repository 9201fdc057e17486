#include "ledger/settlement/w_statement.h"

const SettlementKind customerSettlement{
    .document = {.title = "客户结算单",
                 .numbers = {.prefix = "A", .table = "HY_qxqp_cw_ys_jsd", .column = "po_no"},
                 .date = "po_date",
                 .lineTable = "HY_qxqp_repair_ysjsd_detail",
                 .lineNumber = "po_no",
                 .finder = "w_query_cw_ysjsd_find",
                 .choices = "d_car_repair_cw_ysjsd_find",
                 .print = {"dw_car_repair_cw_ysjsd_print", "khjsd", "客户结算单"},
                 .fill = [](DataStore&, DataStore& lines) { lines.Reset(); }}, // until a customer is chosen
    .party = {.picker = "w_sale_sel_4s",
              .word = "客户",
              .field = "客户名称",
              .header = {.code = "kh_code", .name = "kh_name", .address = "kh_dz"},
              .line = {.code = "kh_code"},
              .renumbers = true},
    .books = Books::customers,
    .openItems = "d_open_customer_items",
    .method = "rzfangshi",
    .kind = "zt",
    .due = "zje",
    .received = "ysje",
    .discounted = "by_3",
    .open = "bcye",
    .receipt = "bcsk",
    .discount = "yhje",
};

namespace {
const StatementFace customerFace{
    .document = {.size = {4983, 2628},
                 .form = {"dw_car_repair_cw_ys_jsd", {0, 212, 4919, 636}},
                 .lines = {"dw_car_repair_cw_ys_jsd_detail", {0, 876, 4937, 1620}},
                 .stamp = {3899, 316, 654, 116},
                 .buttons = DocumentFace::usualButtons("ue_saveall")},
    .first = {"全选", {4210, 460, 343, 112}, true},
    .second = {"反选", {4210, 612, 343, 112}, false},
    .choose = {1417, 372, 137, 96},
    .moneyWord = "收",
};

const WindowFactory w_car_cw_ysjsd("w_car_cw_ysjsd", [] { return new w_statement(customerSettlement, customerFace); });
} // namespace

/*
 * Describes the search windows to the common w_finder: each window name is paired with the list to
 * show, its captions, the date column and the states to choose from. The entries are handed over
 * once, while the program's static objects are set up, so no other code has to call anything here.
 * A field that an entry leaves out keeps the default declared in w_finder.
 */
#include "groundwork/finders/w_finder.h"

// One for each kind of document that other windows list
namespace {
// Pairs the caption with the pattern for the column, where "%" stands for any text: "%2" fits
// values that end in 2, "%3%" those that contain a 3. Has to stay above the table, which copies it
// while static objects are set up in the order of their definition.
const std::vector<w_finder::Status> toolUses = {
    {"所有状态", "%"}, {"生产领料", "1"}, {"质检领料", "%2"}, {"销售领料", "%3%"}, {"其他领料", "%4%"}};

// The variable exists only so that its initializer makes the call; nothing reads it. Within an
// entry the fields must keep the order of their declaration, as the language demands of designated
// initializers, so .opensRecent comes before .status and .audited after .statuses.
[[maybe_unused]] const bool added = w_finder::add({
    {"w_query", {.from = "领用日期从：", .audited = "", .choose = "确 定"}},

    // Stock and tools
    {"w_query_gjly_find",
     {.object = "d_gj_lyd_main_grid_gjly",
      .title = "工具领用查询",
      .status = "lllx",
      .statusLabel = "领用类型：",
      .statuses = toolUses}},
    {"w_query_gjtl_find",
     {.object = "d_gj_tld_main_grid_gjty",
      .from = "从：",
      .status = "tllx",
      .statusLabel = "退料类型：",
      .statuses = toolUses}},
    {"w_query_cksy_find",
     {.object = "d_ck_sunyi_main_grid",
      .title = "库存损益查询",
      .date = "yw_date",
      .from = "从：",
      .status = "lx",
      .statusLabel = "损益类型：",
      .statuses = {{"所有状态", "%"}, {"仓库报损", "%1"}, {"盘点损益", "%2%"}}}},
    {"w_query_kucun_diaobo_find",
     {.object = "d_kc_kcdbmain_grid",
      .title = "库存调拨查询",
      .date = "yw_date",
      .from = "业务日期从：",
      .choose = "确 定"}},

    // Bought
    {"w_query_cgjh_find",
     {.object = "d_jh_jhd_main_grid_gjjh", .date = "zd_date", .from = "制单日期从：", .choose = "确 定"}},
    {"w_query_cgth_find",
     {.object = "d_jh_jhthd_main_grid",
      .title = "采购退货查找",
      .date = "zd_date",
      .from = "制单日期从：",
      .status = "zt",
      .choose = "确 定"}},
    {"w_query_order", {.object = "dw_car_buy_part_order_main_grid", .date = "zd_date", .from = "制单日期从："}},

    // Sold
    {"w_query_xs_find", {.object = "d_xs_main_grid", .from = "从：", .status = "zt"}},
    {"w_query_xsth_find", {.object = "d_xsth_main_grid", .status = "zt"}},
    {"w_query_xth_ls_find", {.object = "d_xsth_main_grid", .status = "zt"}},
    {"w_query_lsdd_find",
     {.object = "d_xsbj_main_grid",
      .from = "从：",
      .status = "zt",
      .statusLabel = "单据状况：",
      .statuses = {{"所有状态", "%"},
                   {"已进货", "%已进货"},
                   {"未进货", "%未进货"},
                   {"未入账", "%未入账%"},
                   {"已入账", "%已入账%"}}}},
    {"w_query_xsdd_find",
     {.object = "d_xsdd_main_grid",
      .from = "单据日期从：",
      .status = "zt",
      .statusLabel = "单据状况：",
      .statuses = {{"所有状态", "%"}, {"已出部分货", "%已出部分%"}, {"未出货", "%未出货%"}},
      .audited = ""}},
    {"w_query_dd_find",
     {.object = "d_dd_main_grid",
      .date = "",
      .opensRecent = false,
      .status = "zt",
      .statusLabel = "单据状况：",
      .statuses = {{"所有状态", "%"}, {"已零售", "%已零售"}, {"未零售", "%未零售%"}},
      .audited = "",
      .choose = "确 定"}},

    // Appointments, also those to come
    {"w_query_yyxc_find",
     {.object = "d_repair_bjd_find",
      .title = "预约记录查询",
      .date = "jc_date",
      .from = "预约时间: 从：",
      .opensRecent = false,
      .audited = "xszt",
      .note = "使用说明：首先根据时间选择出您需要的记录，如果还不能满足可以点万能条件过滤或者输入单号进行过滤，"
              "找出您要的记录。"}},
});
} // namespace

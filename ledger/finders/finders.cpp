/*
 * Registers six finder windows by name during static initialization, each described by a record
 * instead of a class of its own. finance() fills in the captions and columns they share, so an
 * entry states just its data object and where it departs from the defaults.
 */
#include "groundwork/finders/w_finder.h"

// One for each kind of finance document
namespace {
// The arguments after the object are positional: to change a later one, the earlier ones must be
// given too, as w_query_cw_custom_fy_find does.
w_finder::Kind finance(const QString& object, const QString& number = "po_no", const QString& date = "po_date",
                       const QString& choose = "确 定") {
    return {.object = object,
            .number = number,
            .date = date,
            .from = "单据日期从:",
            .to = "至:",
            .audited = "by_5",
            .auditLabel = "单据状况：",
            .allAudits = "所有状态",
            .choose = choose,
            .note = "使用说明：此处列出全部单据，可以选择日期、输入单号进行检索，或者点万能条件过滤，找出您要的记录。"};
}

[[maybe_unused]] const bool added = w_finder::add({
    {"w_query_cw_ysjsd_find", finance("d_car_repair_cw_ysjsd_find")},
    {"w_query_cw_yfjsd_find", finance("d_car_repair_cw_yfjsd_find")},
    {"w_query_cw_custom_ys_find", finance("d_car_repair_cw_custom_ys_find")},
    {"w_query_cw_business_yf_find", finance("d_car_repair_cw_business_yf_find")},
    {"w_query_cw_business_fy_find", finance("d_car_repair_cw_business_fy_find", "yw_code", "yw_date")},
    {"w_query_cw_custom_fy_find",
     finance("d_car_repair_cw_custom_fy_find", "hy_qxqp_cw_custom_fy_yw_code", "yw_date", "选中返回")},
});
} // namespace

#include "workshop/finders/w_finder.h"

// One for each kind of finance document
namespace {
const w_finder::Kind document;
const w_finder::Kind supplierStatement{.boldState = false};
const w_finder::Kind supplierFee{.number = "yw_code", .date = "yw_date"};
const w_finder::Kind customerFee{.number = "hy_qxqp_cw_custom_fy_yw_code", .date = "yw_date", .choose = "选中返回"};

WindowFactory w_query_cw_ysjsd_find("w_query_cw_ysjsd_find", [] { return new w_finder(document); });
WindowFactory w_query_cw_yfjsd_find("w_query_cw_yfjsd_find", [] { return new w_finder(supplierStatement); });
WindowFactory w_query_cw_custom_ys_find("w_query_cw_custom_ys_find", [] { return new w_finder(document); });
WindowFactory w_query_cw_business_yf_find("w_query_cw_business_yf_find", [] { return new w_finder(document); });
WindowFactory w_query_cw_business_fy_find("w_query_cw_business_fy_find", [] { return new w_finder(supplierFee); });
WindowFactory w_query_cw_custom_fy_find("w_query_cw_custom_fy_find", [] { return new w_finder(customerFee); });
} // namespace

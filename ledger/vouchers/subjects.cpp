/*
 * Registers the list window for account subjects, whose code is needed and unique.
 */
#include "groundwork/lists/w_code_list.h"

static const WindowFactory w_basic_kjkm_info_list("w_basic_kjkm_info_list", [] {
    return new w_code_list("会计科目设置", "dw_car_repair_cw_kjkm", {.unique = "code", .needed = "code"});
});

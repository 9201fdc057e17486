/*
 * Sets up the code list windows from one table, in which a line joins a window name to a title, a
 * grid definition and options. Opening a window by its name builds a w_code_list, or the class
 * given as template argument where a list has rules of its own, such as areas that must not be
 * deleted while needed. Nothing here calls the entries: they are built at program start, and
 * constructing them is what makes the names known.
 */
#include "catalog/codes/w_customer_areas.h"
#include "catalog/codes/w_owner_types.h"
#include "catalog/codes/w_repair_items.h"
#include "catalog/codes/w_repair_natures.h"
#include "groundwork/lists/w_code_chooser.h"

// All code lists. A new one is a line here and a definition of its grid.
namespace {
// List can be any class with the constructor (title, object, options). The default serves lists
// without behaviour of their own; the others name theirs, as in list<w_owner_types>(...).
template <class List = w_code_list>
WindowFactory list(const char* name, const char* title, const char* object, const CodeListOptions& options = {}) {
    // The lambda runs long after this call, so it captures by value: options is often a temporary
    // that ends with the call. Of title and object only the pointers are copied, so the texts
    // themselves have to outlive the table, as string literals do.
    return {name, [=] { return new List(title, object, options); }};
}

// Shortens the lines below that set .save to it.
constexpr auto Reading = CodeListOptions::Reading;

// Options are designated initializers, so they have to follow the order in which CodeListOptions
// declares them, as in .unique, .needed, .home, .size, .modal; those left out keep their defaults.
// Some grid definitions serve two windows: dw_basic_repair_baoxian_weihu is behind both the list
// of insurers and its chooser, so a change to it reaches both. The chooser answers the column mc,
// which its grid therefore must keep.
const WindowFactory lists[] = {
    // Vehicles and their owners
    list("w_basic_cartype_list_wh", "车辆类型设置", "dw_basic_car_type_weihu",
         {.save = CodeListOptions::WithWarning, .size = {3022, 1668}}),
    list<w_owner_types>("w_basic_carzhutype_list_wh", "车主类型维护", "dw_basic_carzhu_type_weihu",
                        {.size = {0, 1640}}),

    // Repairs
    list("w_basic_car_repair_gongzhong_list_wh", "维修工艺设置", "dw_basic_repair_gongzhong_weihu", {.unique = "mc"}),
    list("w_basic_car_repair_leibei_list", "修理类别维护", "dw_basic_repair_leibei_weihu", {.unique = "mc"}),
    list<w_repair_items>("w_basic_car_repair_xiangmu_list_wh", "修理项目设置", "dw_basic_car_repair_xiangmu_weihu",
                         {.save = Reading}),
    list("w_basic_car_otherfree_info_list", "其它费用设置", "dw_basic_other_free_weihu",
         {.unique = "fymc", .size = {3904, 1672}}),
    list("w_basic_car_repair_banzhu_info_list", "维修班组设置", "dw_basic_repair_banzhu_weihu", {.unique = "mc"}),
    list<w_repair_natures>("w_basic_car_repair_xinzhi_wh", "维修性质维护", "dw_basic_car-repair_xinzhi_weihu",
                           {.size = {0, 1640}}),
    list("w_basic_car_jiesuanfangshi_info_list", "结算方式", "dw_car_flower_info_list"),
    list("w_basic_car_flower_info_list", "备用名称", "dw_car_flower_info_list"),

    // Staff and departments
    list("w_basic_car_repair_renyuan_info_list", "修理人员信息设置", "dw_basic_repair_renyuan_info_list3"),
    list("w_basic_xiuligong_info_list", "修理工设置", "dw_baisc_car_xiuligong_weihu",
         {.needed = "修理人", .size = {2994, 1536}}),
    list("w_basic_car_repair_depart_info_wh", "部门信息维护", "ddw_basic_depart_info_ddr",
         {.needed = "bm_mc", .size = {2999, 1544}}),
    list("w_basic_lingliaoyuan_info_list", "领料员信息设置", "dw_basic_lingliaoyuan_info_weihu", {.unique = "mc"}),
    list("w_basic_jiecheren_info_list", "接车人信息设置", "dw_baisc_car_jiecheren_weihu", {.unique = "jcr"}),

    // Insurance and claims
    list("w_basic_car_repair_baoxian_list_wh", "保险公司设置", "dw_basic_repair_baoxian_weihu",
         {.needed = "mc", .size = {0, 1636}, .modal = true}),
    list<w_insurance_chooser>("w_basic_car_repair_baoxian_list_ddw", "保险公司设置", "dw_basic_repair_baoxian_weihu",
                              {.unique = "mc",
                               .needed = "mc",
                               .home = "w_basic_car_repair_baoxian_list_wh",
                               .size = {0, 1636},
                               .modal = true}),
    list("w_basic_car_repair_suopei_list_wh", "索赔公司设置", "dw_basic_repair_suopei_weihu",
         {.needed = "mc", .size = {2981, 1536}, .modal = true}),
    list<w_code_chooser>("w_basic_car_repair_suopei_list_ddw", "索赔公司设置", "dw_basic_repair_suopei_weihu",
                         {.unique = "mc",
                          .needed = "mc",
                          .home = "w_basic_car_repair_suopei_list_wh",
                          .size = {2981, 1536},
                          .modal = true}),
    list("w_basic_car_repair_xianzhong_list_wh", "保险种类", "dw_basic_repair_xianzhong_weihu",
         {.save = Reading, .needed = "xz"}),

    // Customers
    list("w_basic_customer_laiyuan_info_list", "客户来源设置", "dw_baisc_customer_laiyuan_weihu", {.save = Reading}),
    list("w_basic_customer_type_info", "客户类型设置", "dw_basic_customer_type_info", {.needed = "客户类型"}),
    list<w_customer_areas>("w_basic_customer_info_list_qy", "客户区域列表", "dw_basic_customer_qy",
                           {.save = Reading, .needed = "qy_name"}),

    // Money, units, warehouses
    list("w_basic_fukuanfangshi_info_list", "付款方式设置", "dw_basic_fukuanfangshi_weihu", {.save = Reading}),
    list("w_basic_zffs_info_list_wh", "支付方式", "dw_basic_repair_zffs_info", {.size = {1545, 1512}}),
    list("w_money_type_list_wh", "国别币种维护", "dw_money_type_weihu"),
    list("w_customer_info_list_wh", "国别币种维护", "dw_money_type_weihu"),
    list("w_basic_danwei_info_list", "系统单位设置", "dw_baisc_danwei_info_weihu"),
    list("w_basic_cangku_info_list_wh", "仓库信息维护", "dw_basic_cangku_type_weihu",
         {.needed = "mc", .size = {3017, 1668}, .scrolls = false}),
};
} // namespace

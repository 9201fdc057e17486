/*
 * Shows parts beside a category tree and opens one card window for looking, adding and changing.
 * The card's mode, the part or category code and the list itself travel in str_bw_open, which
 * openCard fills anew each time. After looking or changing, the current row is read again; after
 * adding, the list keeps its new filter only if a part was added.
 */
#include "catalog/items/w_basic_car_partinfo_list_new.h"

#include "catalog/controls/needs.h"
#include "common/globals.h"
#include "groundwork/grids/partcolumns.h"
#include "groundwork/lists/readcurrent.h"
#include "groundwork/lists/readinplace.h"

static WindowClass<w_basic_car_partinfo_list_new> w_basic_car_partinfo_list_new_("w_basic_car_partinfo_list_new");

w_basic_car_partinfo_list_new::w_basic_car_partinfo_list_new()
    : w_tree_window("配件信息设置", "dw_bais_car_part_info_list") {
    dw_toolbar.of_add("增加配件信息", "us_add", "增加配件信息");
    dw_toolbar.of_add("修改配件信息", "ue_modify", "修改配件信息");
    dw_toolbar.of_add("删除配件信息", "us_del", "删除配件信息");
    dw_toolbar.of_add();
    dw_toolbar.of_add("展开分类", "ue_tv_list", "展开分类");
    dw_toolbar.of_add();
    dw_toolbar.of_add("设置", "ue_set_dwcolumn", "提示文字：设置记录");
    dw_toolbar.of_add("导出", "ue_daochu", "导出");
    dw_toolbar.of_add("排序", "ue_sort", "排序");
    dw_toolbar.of_add("查询", "ue_query", "查询");
    dw_toolbar.of_add();
    dw_toolbar.of_add("关闭", "ue_close", "关闭");
    dw_1.rowpicked += [this] {
        const String part = current();
        if (part.isEmpty())
            return;
        openCard("BROW", part);
        readCurrent(dw_1);
    };
}

void w_basic_car_partinfo_list_new::open() {
    w_tree_window::open();
    // Comes before Retrieve, so that the prices are hidden by the time rows appear.
    hidePurchasePrices(dw_1);
    dw_1.Retrieve();
    readCategories();
    tv_1.SetFocus();
}

// Parts and categories may have been changed elsewhere.
void w_basic_car_partinfo_list_new::activate() {
    w_tree_window::activate();
    if (!wasLeftForAnother())
        return;
    readInPlace(dw_1);
    readCategories();
}

void w_basic_car_partinfo_list_new::readCategories() {
    tv_1.follow(dw_1, "商品类别", "所有分类", "dw_bais_car_part_type_info_list", "type", "name");
}

bool w_basic_car_partinfo_list_new::showCategory() {
    // Nothing here can refuse the change of category, so the answer is always true.
    tv_1.filter(dw_1, "商品类别");
    return true;
}

void w_basic_car_partinfo_list_new::us_add() {
    // Read again first, so that the card gets a category from the tree as it is stored now.
    readCategories();
    const String category = tv_1.code(tv_1.current());
    // This category takes no parts itself; the message asks for a particular brand.
    if (category == "86") {
        MessageBox("提示", "请选择具体品牌再添加车辆信息！");
        return;
    }
    const auto shown = dw_1.arrangement();
    showCategory(); // in place of the user's own filter
    const String before = current();
    openCard("NEW", category);             // shows in the list what it adds
    // The card makes an added part the current one. Going from "P1" to "P2" therefore keeps the
    // category's filter, while "P1" before and after brings back the user's own arrangement.
    if (current().text() == before.text()) // nothing was added
        dw_1.comeBack(*shown);
    ue_insert_row();
}

void w_basic_car_partinfo_list_new::ue_modify() {
    const String part = current();
    if (!dw_1.requireRow() || part.isEmpty())
        return;
    openCard("MODI", part);
    readCurrent(dw_1);
    ue_insert_row();
}

void w_basic_car_partinfo_list_new::us_del() {
    const String part = current();
    if (dw_1.GetRow() < 1)
        MessageBox("温馨提示", "你没有选择任何行，请选择一行配件信息后再点删除");
    if (part.isEmpty())
        return;
    // Each count is made with the part's code. Stock in either table forbids the deletion, with
    // the text beside that query.
    static const Needs needs = {{"select count(*) from HY_qxqp_qipei_KC_kucun_main where pjbm = ?", "提示",
                                 "该配件已经在配件库存中使用 ,不能删除"},
                                {"select count(*) from hy_jingpin_qipei_kc_kucun_main where pjbm = ?", "提示",
                                 "该配件已经在精品库存中使用 ,不能删除"}};
    deleteCurrent(dw_1, needs, part, {"配件编码", "配件名称"});
}

String w_basic_car_partinfo_list_new::current() const {
    const long row = dw_1.GetRow();
    return row < 1 ? String(Null) : dw_1.GetItemString(row, "配件编码");
}

void w_basic_car_partinfo_list_new::openCard(const String& model, const String& code) {
    // A member rather than a local, so that it outlives this call. The card works on dw_1 through
    // the pointer.
    str_bw_open = {model, code, gs_organ, &dw_1};
    OpenWithParm("w_basic_cars_part_info_add", str_bw_open, this);
}

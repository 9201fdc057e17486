#include "catalog/codes/w_repair_items.h"

#include "groundwork/f_get_py.h"

w_repair_items::w_repair_items(const String& title, const QString& object, const CodeListOptions& options)
    : w_code_list(title, object, options) {
    dw_toolbar.of_add();
    dw_toolbar.of_add("选择类别", "ue_category", "显示另一类别的修理项目");
    followWithPinyin(dw_main, "mc");
}

void w_repair_items::ue_category() {
    if (closequery() != 0)
        return;
    dw_main.Retrieve();
    if (dw_main.RowCount() == 0 && !dw_main.arguments().empty()) // not wanted after all, perhaps
        ue_retrieve();
}

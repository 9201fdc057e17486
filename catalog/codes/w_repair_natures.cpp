/*
 * Keeps three reserved names out of a code list and saves it by its own steps, without the base
 * class's ue_save. A save takes in the text still being typed, checks the rows, trims the names
 * and stores them; a failed check ends it before anything is stored.
 */
#include "catalog/codes/w_repair_natures.h"

#include "common/rows.h"
#include "groundwork/documents/offersaving.h"
#include "runtime/values/functions.h"

namespace {
bool isReserved(const String& nature) { // whatever blanks stand around it, wide ones too
    return !nature.isNull() && QStringList{"保险", "三包", "索赔"}.contains(nature.text().trimmed());
}
} // namespace

// A reserved nature can only be one that was typed just now, below the deleted row; the save refuses it, too.
void w_repair_natures::ue_del() {
    w_code_list::ue_del();
    if (dw_main.GetRow() == 0)
        return;
    const String nature = dw_main.GetItemString(dw_main.GetRow(), "维修性质");
    if (isReserved(nature))
        MessageBox("温馨提示", nature + "是系统默认预留的，不能删除");
}

long w_repair_natures::ue_save() {
    if (!acceptTyped(dw_main) || !isComplete())
        return -1;
    // Nothing to store counts as success, without a message.
    if (!dw_main.hasChanges())
        return 1;
    trimNames(dw_main);
    const bool saved = store();
    tellWithWarning(saved);
    return saved ? 1 : -1;
}

bool w_repair_natures::isComplete() {
    for (long row = 1; row <= dw_main.RowCount(); ++row) {
        // A new row left blank must not block the save, so it is passed over before the checks for
        // empty fields.
        if (isUntouched(row))
            continue;
        const String nature = dw_main.GetItemString(row, "维修性质");
        // Answers false so that the caller can report and leave in one statement; row 3 without a
        // number gives “第3行,'编号' 字段不能为空!”.
        const auto refuse = [row](const char* column) {
            MessageBox("温馨提示", QStringLiteral("第%1行,'%2' 字段不能为空!").arg(row).arg(column), Icon::StopSign);
            return false;
        };
        if (dw_main.GetItemNumber(row, "编号").isNull())
            return refuse("编号");
        if (nature.isNull() || Trim(nature) == "")
            return refuse("维修性质");
        if (isReserved(nature)) {
            MessageBox("温馨提示", "保险，三包，索赔是系统默认预留的，不能再添加");
            return false;
        }
    }
    return true;
}

/*
 * Adds a choice of category to a code list of repair items. ue_category asks for one and reads its
 * rows; the list's retrieval arguments then hold it, and ue_add copies the first of them into lb
 * of the new row. Saving stops at the first row for which lostChoice reports a field.
 */
#include "catalog/codes/w_repair_items.h"

#include "common/numbers.h"
#include "groundwork/cards/requiredfields.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/f_get_py.h"
#include "runtime/view/argumentbox.h"

w_repair_items::w_repair_items(const String& title, const QString& object, const CodeListOptions& options)
    : w_code_list(title, object, options) {
    dw_toolbar.of_add();
    dw_toolbar.of_add("选择类别", "ue_category", "显示另一类别的修理项目");
    followWithPinyin(dw_main, "mc");
}

void w_repair_items::ue_category() {
    std::vector<Any> category;
    // The order matters: a cancelled choice leaves the list alone, and closequery deals with
    // unsaved changes before the new rows replace them.
    if (askForArguments(*dw_main.definition(), category) && closequery() == 0)
        dw_main.retrieve(category);
}

// Else it would be gone once it is saved.
void w_repair_items::ue_add() {
    w_code_list::ue_add();
    const String category = dw_main.arguments().empty() ? String() : dw_main.arguments().front().toString();
    const long row = dw_main.GetRow();
    if (!isUntouched(row) || !isTaken("BA_qxqp_repair_xiangmudalei_info", "bh", category))
        return;
    dw_main.SetItem(row, "lb", category);
    // SetItem counts as a change; back at New, a row that nobody fills in still passes for
    // untouched.
    dw_main.SetItemStatus(row, 0, Buffer::Primary, New); // until something is typed
    dw_main.SetColumn("xmbh");
}

// No item goes into a category that somebody has deleted.
long w_repair_items::ue_save() {
    if (!acceptTyped(dw_main))
        return -1;
    // Rows hidden by a filter are checked as well, but the cursor can't be put on them, so for
    // those only the message appears.
    for (const Buffer buffer : {Buffer::Primary, Buffer::Filter}) {
        const long rows = buffer == Buffer::Primary ? dw_main.RowCount() : dw_main.FilteredCount();
        for (long row = 1; row <= rows; ++row) {
            const RequiredField* const lost = lostChoice(dw_main, row, buffer);
            if (!lost)
                continue;
            MessageBox("提示", lost->missing, Icon::StopSign);
            if (buffer == Buffer::Primary) {
                dw_main.ScrollToRow(row);
                dw_main.SetColumn(lost->column);
            }
            dw_main.SetFocus();
            return -1;
        }
    }
    return w_code_list::ue_save();
}

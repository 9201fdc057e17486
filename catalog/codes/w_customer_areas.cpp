/*
 * Keeps areas that are still needed from being deleted, and the codes of stored ones from being
 * changed. ue_del() checks the current row before it goes, and ue_save() checks all rows waiting
 * for deletion once more.
 */
#include "catalog/codes/w_customer_areas.h"

#include "catalog/controls/needs.h"

// Whether nothing but what waits for its deletion needs them.
static bool isFree(const std::vector<String>& areas, const std::vector<String>& deleted) {
    if (release(needsOfAreas, areas) != Released::Yes)
        return false;
    for (const String& area : areas) {
        auto below = sqlca.Open("select qy_code from fb_qy where fatherid = ?", {area});
        sqlca.requireRead("客户区域");
        // An area below that is itself waiting for deletion is no obstacle, so a parent can go
        // once its children were deleted in the list.
        for (String code; below.Fetch(code);)
            if (std::none_of(deleted.begin(), deleted.end(), [&](const String& each) { return bool(each == code); })) {
                MessageBox("提示", "该区域下面还有其它区域，不能删除");
                return false;
            }
    }
    return true;
}

w_customer_areas::w_customer_areas(const String& title, const QString& object, const CodeListOptions& options)
    : w_code_list(title, object, options) {
    // Protection applies to the whole column, so it is set anew whenever the current row changes.
    const auto protectCode = [this] {
        const long row = dw_main.GetRow();
        const bool isAdded = row > 0 && dw_main.isNewRow(row);
        dw_main.Modify(isAdded ? "qy_code.protect=0" : "qy_code.protect=1");
    };
    dw_main.rowfocuschanged += protectCode;
    dw_main.retrieveend += protectCode;
}

std::vector<String> w_customer_areas::deletedAreas() const {
    std::vector<String> deleted;
    for (long row = 1; row <= dw_main.DeletedCount(); ++row)
        deleted.push_back(dw_main.GetItemString(row, "qy_code", Buffer::Delete));
    return deleted;
}

void w_customer_areas::ue_del() {
    const long row = dw_main.GetRow();
    if (row > 0 && !dw_main.isNewRow(row) && !isFree({dw_main.GetItemString(row, "qy_code")}, deletedAreas()))
        return;
    w_code_list::ue_del();
}

// Somebody may need one that waits for its deletion by now.
long w_customer_areas::ue_save() {
    const std::vector<String> deleted = deletedAreas();
    if (!deleted.empty() && !isFree(deleted, deleted)) {
        // Puts the refused rows back at the end of the list; otherwise they would stay marked for
        // deletion.
        dw_main.RowsMove(1, dw_main.DeletedCount(), Buffer::Delete, dw_main, dw_main.RowCount() + 1, Buffer::Primary);
        return -1;
    }
    return w_code_list::ue_save();
}

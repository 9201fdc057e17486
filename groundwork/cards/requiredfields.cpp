/*
 * Checks a form before it is saved: required fields first, in the order of their list, then
 * choices that must still exist in their tables. The first field that fails is reported and gets
 * the cursor, and the rest isn't looked at.
 */
#include "groundwork/cards/requiredfields.h"

#include "common/numbers.h"
#include "common/rows.h"
#include "runtime/values/functions.h"
#include "runtime/window/messagebox.h"

namespace {
struct Choice {
    RequiredField field;
    QString table, key;
};
// Each entry pairs a column and its message with the table and key in which the chosen value must
// be found. lostChoice hands out pointers into this list, which lasts as long as the program.
const Choice choices[] = {
    {{"custarea", "所选区域已不存在，请重新选择！"}, "fb_qy", "qy_code"},
    {{"商品类别", "所选商品类别已不存在，请重新选择！"}, "sys_sp_type", "sptype"},
    {{"lb", "所选修理类别已不存在，请重新选择！"}, "BA_qxqp_repair_xiangmudalei_info", "bh"},
    {{"供应商", "所选供应商已不存在，可能已改名，请重新选择！"}, "BA_qxqp_repair_gonghuoshang_info", "gys_name"},
};
} // namespace

const RequiredField* lostChoice(const DataStore& records, long row, Buffer buffer) {
    for (const auto& [field, table, key] : choices) {
        // The list serves all forms; a column that this one lacks is skipped.
        if (records.definition()->column(field.column) == 0)
            continue;
        const String wanted = records.GetItemString(row, field.column, buffer);
        // A new row has nothing stored, so each filled choice in it is looked up. In others an
        // unchanged value passes, even if its record is gone.
        const String stored =
            records.isNewRow(row, buffer) ? String() : records.GetItemString(row, field.column, buffer, true);
        if (!wanted.isEmpty() && wanted.text() != stored.text() && !isTaken(table, key, wanted))
            return &field;
    }
    return nullptr;
}

bool mayAddRetailCustomers() {
    Long found;
    sqlca.Read("接车人", "select count(*) from BA_qxqp_receive_psn_info where jcr <> '' and tybz < 2", {}, found);
    if (found == 0)
        MessageBox("提示", "还没有可选的业务员，请先在“设置 - 接车人”中增加。");
    return bool(found > 0);
}

bool isComplete(DataWindow& form, const RequiredFields& fields) {
    const auto refuse = [&](const RequiredField& field) {
        MessageBox("信息提示", field.missing);
        form.SetFocus();
        form.SetColumn(field.column);
        return false;
    };
    for (const RequiredField& field : fields) {
        const String text = Trim(form.GetItemString(form.GetRow(), field.column));
        if (text.isEmpty())
            return refuse(field);
        // A text that nobody touched isn't written back, so the check itself doesn't turn an
        // unchanged record into a changed one.
        if (isModified(form.GetItemStatus(form.GetRow(), field.column))) // others find the record by it
            put(form, form.GetRow(), field.column, text);
    }
    // Comes after the loop, so it sees the required fields already trimmed.
    const RequiredField* const lost = lostChoice(form, form.GetRow());
    return !lost || refuse(*lost);
}

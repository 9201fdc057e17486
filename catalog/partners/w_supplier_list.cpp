/*
 * Saves the changed and deleted supplier rows of the grid, after checks for an empty name in the
 * current row, repeated codes and guards that keep a supplier from deletion.
 */
#include "catalog/partners/w_supplier_list.h"

#include "groundwork/documents/offersaving.h"

void w_supplier_list::ue_save() {
    if (!acceptTyped(dw_main) || dw_main.ModifiedCount() + dw_main.DeletedCount() == 0)
        return;
    const long row = dw_main.GetRow();
    if (row > 0 && dw_main.GetItemString(row, "gys_name").isEmpty()) {
        MessageBox("提示", "供应商名称不允许为空！");
        return;
    }
    dw_main.SetSort("gys_type A");
    dw_main.Sort();
    // Sorting has put equal codes side by side, so a row needs comparing only with the one before
    // it.
    if (dw_main.Find("gys_type = gys_type[-1]", 1, dw_main.RowCount()) > 0) {
        MessageBox("注意", "有重复数据.", Icon::StopSign);
    } else if (mayBeDeleted()) {
        if (dw_main.commitChanges())
            MessageBox("提示", "数据保存成功!");
        else
            MessageBox("警告!", "数据保存失败！\r\n有可能是输入的记录重复，请检查！", Icon::StopSign);
    }
    // Also done after a refusal, which brings back the rows that weren't deleted.
    dw_main.Retrieve();
}

bool w_supplier_list::mayBeDeleted() {
    if (dw_main.DeletedCount() == 0)
        return true;
    if (refuseWithheld("ue_del"))
        return false;
    std::vector<String> codes;
    for (long row = 1; row <= dw_main.DeletedCount(); ++row)
        codes.push_back(dw_main.GetItemString(row, list.partners.code, Buffer::Delete));
    return release(list.guards, codes) == Released::Yes;
}

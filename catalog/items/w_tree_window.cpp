/*
 * Lays a category tree and a grid side by side with a splitter between them. Each new selection is
 * put to the subclass through showCategory(), and a refusal brings the former item back. open()
 * connects dw_1 to the database, so a subclass calls it before retrieving there.
 */
#include "catalog/items/w_tree_window.h"

w_tree_window::w_tree_window(const String& title, const QString& object) : dw_1(this, object, {736, 196, 2231, 1492}) {
    Title(title);
    Resize(3022, 1900);
    st_1.of_setleftright(tv_1, dw_1);
    tv_1.selectionchanged += [this](long before, long) {
        if (!showCategory() && before > 0) // a click marks its item only after this
            QMetaObject::invokeMethod(
                &tv_1,
                [this, before] {
                    // Going back is a change of selection too; unblocked, it would ask
                    // showCategory() again.
                    const QSignalBlocker quiet(tv_1);
                    tv_1.SelectItem(before);
                },
                Qt::QueuedConnection);
    };
    tv_1.rightclicked += [this](long handle) { tv_1.SelectItem(handle); };
}

void w_tree_window::open() {
    sides.keepShares(Width());
    dw_1.SetTransObject(sqlca);
}

void w_tree_window::resize(long type, long width, long height) {
    w_toolbar::resize(type, width, height);
    sides.arrange(int(width) - 20, int(height) - 30);
}

void w_tree_window::ue_tv_list() { tv_1.ExpandAll(tv_1.current()); }

void w_tree_window::ue_daochu() { exportRows(dw_1); }

void w_tree_window::exportRows(DataWindow& rows) {
    if (rows.RowCount() > 0)
        OpenWithParm("w_dw_export", &rows, this);
    else
        MessageBox("提示", "无数据，不能导出");
}

void w_tree_window::ue_set_dwcolumn() { OpenWithParm("w_set_dwcolumn", &dw_1, this); }

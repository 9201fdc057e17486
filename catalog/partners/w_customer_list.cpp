/*
 * Lets the user narrow the customers to one area and move a customer to another area by dragging.
 * Selecting a tree item leads to showArea, which keeps the handle and filters the grid. A drag
 * starts in the grid's mouse events, which note the customer's code, and ends in moveCustomer,
 * which writes the new area and reads the list again.
 */
#include "catalog/partners/w_customer_list.h"

#include "common/numbers.h"
#include "common/rows.h"
#include "runtime/datawindow/posting.h"

w_customer_list::w_customer_list(const PartnerList& list) : w_partner_list(list) {
    dw_main.Move(736, 196);
    st_1.of_setleftright(tv_1, dw_main);
    tv_1.selectionchanged += [this](long, long handle) { showArea(handle); };
    tv_1.rightclicked += [this](long handle) { tv_1.SelectItem(std::max(handle, CategoryTree::root)); };
    tv_1.dragwithin += [this](Control*, long handle) { tv_1.SelectItem(handle); };
    tv_1.dragdrop += [this](Control*, long handle) { moveCustomer(handle); };
    // Conditions take the place of the area that was chosen.
    dw_main.on("pfc_filterdlg") = [this] {
        // Selecting the root can run showArea and overwrite l_tvi_handle, so the old area is kept
        // here first. It is selected again when the dialog returns an empty string.
        const long area = l_tvi_handle;
        tv_1.SelectItem(CategoryTree::root);
        OpenWithParm("w_set_dwfilter", &dw_main, this);
        if (Message.StringParm.isEmpty())
            tv_1.SelectItem(area);
    };
    letRowsBeDragged();
}

void w_customer_list::open() {
    w_partner_list::open();
    sides.keepShares(Width());
    readAreas();
    tv_1.SetFocus();
}

// They may have been changed in their own window.
void w_customer_list::activate() {
    w_partner_list::activate();
    if (wasLeftForAnother())
        readAreas();
}

void w_customer_list::readAreas() {
    tv_1.follow(dw_main, "custarea", "所有区域", "dw_bais_car_part_type_info_list_qy", "qy_code", "qy_name");
}

void w_customer_list::resize(long type, long width, long height) {
    w_partner_list::resize(type, width, height);
    sides.arrange(int(width) - 20, int(height) - 30);
}

void w_customer_list::showArea(long handle) {
    l_tvi_handle = handle;
    tv_1.filter(dw_main, "custarea");
}

void w_customer_list::ue_add() {
    readAreas();
    if (l_tvi_handle > CategoryTree::root)
        add(tv_1.code(l_tvi_handle));
    else if (tv_1.FindItem(TreeView::ChildTreeItem, CategoryTree::root) > 0)
        MessageBox("提示", "请选择具客户区域后再添加客户基本资料！");
    else
        MessageBox("提示", "还没有客户区域，请先在“资料 - 客户区域”中增加。");
}

void w_customer_list::letRowsBeDragged() {
    constexpr int far = 40;
    dw_main.lbuttondown += [this](long x, long y, long row, const DwObject&) {
        pressed.reset();
        if (row > 0) {
            pressed = QPoint(int(x), int(y));
            s_clientid = codeOf(row);
        }
    };
    dw_main.lbuttonup += [this] { pressed.reset(); };
    dw_main.mousemove += [this](long x, long y, long, const DwObject&) {
        // A shaky click shouldn't start a drag: 25 across and 10 down make 35 and are ignored, 30
        // and 15 make 45 and start it.
        if (pressed && (QPoint(int(x), int(y)) - *pressed).manhattanLength() > far) {
            pressed.reset();
            dw_main.Drag();
        }
    };
}

void w_customer_list::moveCustomer(long handle) {
    if (handle <= CategoryTree::root)
        return;
    const Posted done = post(sqlca, [&](Posting& posting) {
        // isTaken asks whether the code exists in the table, so here true is what is wanted: an
        // area deleted meanwhile stops the move.
        posting.require(isTaken("fb_qy", "qy_code", tv_1.code(handle)), "该区域已不存在。");
        posting.execute(
            QStringLiteral("update %1 set custarea = ? where %2 = ?").arg(list.partners.table, list.partners.code),
            {tv_1.code(handle), s_clientid});
    });
    if (!done)
        MessageBox("错误", "数据保存失败\r\n" + done.why);
    // Read again after a failure too, so that the grid shows what is stored. The customer is then
    // looked up by code, as his row number may have changed.
    dw_main.Retrieve();
    dw_main.ScrollToRow(findRow(dw_main, list.partners.code, s_clientid));
    tv_1.SetFocus();
}

/*
 * Copies an order's supplier, warehouse and lines into the receipt on screen and keeps the order's
 * status in step with the stored receipts. importOrder works on the screen and enters the order's
 * number in ddh; receiveOrder marks the order in the database, within the posting that stores the
 * receipt. receivedAgain links the two: it holds the one order that the clerk agreed to receive
 * once more. reopenOrder takes the mark back, and forgetOrder drops a number that isn't stored
 * yet.
 */
#include "common/books/books.h"
#include "common/rows.h"
#include "common/texts.h"
#include "groundwork/documents/offersaving.h"
#include "runtime/values/functions.h"
#include "workshop/purchasing/w_jhd_main.h"

// The purchase order that a receipt takes over: chosen, received when the receipt is stored, open again when it is
// deleted.

namespace {
const char* const received = "已进货";
const std::pair<const char*, const char*> supplierAndWarehouse[] = {{"gys", "供应商"}, {"ck", "仓库"}};
} // namespace

void w_jhd_main::importOrder() {
    const long row = dw_1.GetRow();
    if (row < 1)
        return;
    if (const String status = header("zt"); !isBlank(status) && status != "未入账") {
        MessageBox("", "已经入账不能再导入。");
        return;
    }
    if (!isBlank(header("ddh"))) {
        MessageBox("提示", "这张进货单已导入订单 " + header("ddh") + "。\n其它订单请点“新单”再导入。");
        return;
    }
    dw_jhdd.SetFilter("");
    dw_jhdd.Retrieve();
    OpenWithParm("w_query", str_query{"d_jh_jhdd_main_grid", &dw_jhdd}, this);
    const String order = Message.StringParm;
    const long chosen = dw_jhdd.GetRow();
    if (order.isEmpty() || chosen < 1)
        return;
    // The list may be old by the time a row is chosen. Read anew, the row also gives the current
    // status for the question below.
    if (dw_jhdd.rereadRow(chosen) == 0) {
        MessageBox("提示", "订单 " + order + " 已被删除，不能导入。");
        return;
    }
    if (!acceptTyped(dw_1) || !acceptTyped(dw_2) || !fitsLines(chosen))
        return;
    // Consent given for an earlier order mustn't count for this one when the receipt is stored.
    receivedAgain = "";
    if (dw_jhdd.GetItemString(chosen, "zt") == received && !receivesAgain(order, "要再导入一次吗?"))
        return;
    firstEntry.begin();
    for (const auto& [column, name] : supplierAndWarehouse)
        if (const String value = dw_jhdd.GetItemString(chosen, column); !isBlank(value))
            put(dw_1, row, column, value);
    if (!isBlank(dw_jhdd.GetItemString(chosen, "gys")))
        supplier = Books::suppliers.codeOf(header("gys"));
    dw_1.SetItem(row, "ddh", order);
    dw_1.SetItem(row, "zt", "未入账");
    long typed = dw_2.RowCount();
    while (typed > 0 && dw_2.GetItemStatus(typed, 0) == New)
        --typed;
    dw_jhddmx.Retrieve(order);
    uf_transfer_rows(dw_jhddmx, 1, dw_jhddmx.RowCount(), dw_2, typed + 1, true);
    if (dw_2.GetRow() > typed) // the next line, not the first of the order
        startLine(dw_2.RowCount());
    ue_presave(); // they belong to the receipt
    ue_sum();
}

// A receipt with lines is one delivery already.
bool w_jhd_main::fitsLines(long order) {
    if (!entry.haveParts())
        return true;
    for (const auto& [column, name] : supplierAndWarehouse) {
        const String present = Trim(header(column)), other = Trim(dw_jhdd.GetItemString(order, column));
        if (isBlank(present) || isBlank(other) || present.text() == other.text())
            continue;
        MessageBox("提示", "这张进货单的" + QString(name) + "是“" + present + "”，订单的是“" + other +
                               "”。\n请点“新单”再导入这个订单。");
        return false;
    }
    return true;
}

bool w_jhd_main::receivesAgain(const String& order, const QString& question) {
    if (!isYes("提示", "订单 " + order + " 已经进过货。" + question))
        return false;
    receivedAgain = order;
    return true;
}

// In the posting that stores it with its receipt. False: somebody else has received it since.
bool w_jhd_main::receiveOrder(Posting& posting) {
    const String order = header("ddh");
    // Only a newly entered order is marked. The update passes over one that is already received,
    // so the second of two clerks changes no row; isnull lets an order without a status count as
    // open.
    if (isBlank(order) || isAsStored("ddh") ||
        posting.tryExecute("update qp_jhddmain set zt = ? where yw_code = ? and isnull(zt, '') <> ?",
                           {received, order, received}))
        return true;
    // No row was changed: either the order is gone, which doesn't stop the receipt, or it is
    // received already, which needs the clerk's consent.
    Long found;
    posting.select("select count(*) from qp_jhddmain where yw_code = ?", {order}, found);
    return found == 0 || order.text() == receivedAgain.text();
}

void w_jhd_main::reopenOrder(Posting& posting) {
    // ddh is read from the stored receipt, so this must run while its row is still there. An order
    // that another receipt names, too, stays received.
    posting.tryExecute(
        "update qp_jhddmain set zt = '未进货' where yw_code in (select ddh from qp_jhdmain where yw_code = ?) "
        "and not exists (select 1 from qp_jhdmain where ddh = qp_jhddmain.yw_code and yw_code <> ?)",
        {header("yw_code"), header("yw_code")});
}

// Without lines it can be another delivery.
void w_jhd_main::forgetOrder() {
    if (!isBlank(header("ddh")) && !isAsStored("ddh") && !entry.haveParts())
        dw_1.SetItem(dw_1.GetRow(), "ddh", Null);
}

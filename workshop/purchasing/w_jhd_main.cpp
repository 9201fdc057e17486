/*
 * Enters, saves, deletes, prints and passes on for payment the receipts of purchased parts. The
 * header row in dw_1 owns the lines in dw_2, and entry links those lines with the stock list in
 * dw_6 below them. Changes to the lines go through showTotal, which keeps the header's total in
 * step without marking the header as changed. Saving computes amounts first, then the total, then
 * checks them, and writes header, lines and purchase order in one posting. What the supplier books
 * hold under the receipt's number decides what may still be changed, deleted or paid.
 */
#include "workshop/purchasing/w_jhd_main.h"

#include "common/books/books.h"
#include "common/globals.h"
#include "common/numbers.h"
#include "common/parties/party.h"
#include "common/rows.h"
#include "common/texts.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/grids/partcolumns.h"
#include "runtime/values/clock.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"
#include "workshop/purchasing/w_pjcx.h"

static WindowClass<w_jhd_main> w_jhd_main_("w_jhd_main");

namespace {
const QString receipts = "qp_jhdmain", itemKind = "进货单";
// Down to the second, so two receipts begun within one second draw the same key; drawNumbers
// settles that when saving.
const QString moment = "yyyyMMddHHmmss"; // of keys

// Columns that a changed line can't be saved without, each with the name that isComplete puts into
// its message. The constructor's layout is searched for the same columns to mark their headings.
const std::pair<const char*, const char*> neededOfLines[] = {
    {"pjbm", "'配件编码'"}, {"pjmc", "'配件名称'"}, {"cd", "'自定义'"}, {"sl", "'数量'"}};

QString whyKept(const QString& refused) {
    return "这张进货单已经入账，不能" + refused + "。" + Books::suppliers.takeBackFirst() + "。";
}
} // namespace

w_jhd_main::w_jhd_main() {
    Title("进货单");
    Maximized(true); // for deliveries of many lines
    dw_1.setDataObject("d_jh_jhd_main");
    dw_2.setDataObject("d_jh_jhd_mx");
    dw_jhdd.Visible(false);
    dw_jhddmx.Visible(false);
    st_1111.of_setbarcolor(15726847);
    st_1111.of_register(dw_2, u_splitbar::Above);
    st_1111.of_register(dw_6, u_splitbar::Below);
    dw_6.of_set_sortbycolumn(true);
    dw_6.set_edit_protect(true);
    dw_6.set_white_yellow("RGB(255,255,255)", "RGB(255,243,228)");

    dw_1.rowfocuschanged = [this](long) { followReceipt(); };
    dw_1.emptied += [this] { followReceipt(); };
    // Receipts store the supplier by name only, so the code is caught here, at the moment of
    // choosing. A name that isn't in the list empties it, and followSupplier then has nothing to
    // compare.
    dw_1.itemchanged += [this](long, const DwObject& column, const String& name) {
        if (column.name == "gys") {
            const DataStore& suppliers = existing(dw_1.child("gys"));
            const long chosen = findRow(suppliers, "gys_name", name);
            supplier = chosen > 0 ? suppliers.GetItemString(chosen, "gys_type") : String();
        }
    };
    dw_1.popup_help_window = [this] { importOrder(); };
    // Another part no longer matches what was ordered, so the link to the order goes. A new
    // quantity or price leaves it and changes only the total.
    dw_2.postmodify_user += [this](long, const DwObject& column, const String&) {
        if (column.name == "pjbm" || column.name == "pjmc")
            forgetOrder();
        showTotal();
    };
    dw_2.dwnkey = [this](long key, long) {
        if (key != Keyboard::Enter)
            return false;
        // The name has to be taken over before goOn moves the cursor, since takeName works only
        // while the cursor is in that field.
        entry.takeName();
        return goOn(dw_2);
    };
    dw_2.dberror = [this](long code, const String&, const String&, Buffer, long row) {
        // Any other error sets it back to 0, and ue_save then gives the general message with the
        // database's reason.
        refusedLine = code == -267 ? row : 0; // told after the rollback
    };

    dw_6.sayWhenEmpty("还没有配件库存，它由别的程序录入。配件请直接填在上面的明细中。");
    dw_6.getfocus += [this] { ii_win = 3; };
}

void w_jhd_main::open() {
    w_jh_class::open();
    centre();
    retitlePartColumns(dw_2);
    retitlePartColumns(dw_6);
    for (const auto& [column, heading] : neededOfLines) // also when the business calls it otherwise
        if (LayoutObject* const title = dw_2.changeLayout().find(QString(column) + "_t"))
            title->text.value += " *";
    hidePurchasePrices(dw_6);
}

void w_jhd_main::ue_open() {
    w_jh_class::ue_open();
    for (u_dw* const dw : {&dw_jhdd, &dw_jhddmx, &dw_6})
        dw->SetTransObject(sqlca);
    dw_6.Retrieve();
}

// The lines and the stock share the room below the header, as the user has divided it.
void w_jhd_main::resize(long type, long width, long height) {
    w_jh_class::resize(type, width, height);
    const int across = int(width) - 2 * dw_2.X(), room = int(height) - dw_2.Y() - st_1111.Height() - 16;
    if (room <= 0) // behind another tab
        return;
    // Read before either grid gets its new height. With 600 and 400 now and a room of 1500, the
    // share is 0.6: the lines get 900 and the stock the remaining 600.
    const double share = double(dw_2.Height()) / (dw_2.Height() + dw_6.Height());
    // Only the widths change here; the heights of the two grids follow below, once the room is
    // divided.
    for (Control* const control : std::initializer_list<Control*>{&dw_1, &dw_2, &st_1111, &dw_6})
        control->Resize(across, control->Height());
    const int lines = int(room * share + 0.5);
    dw_2.Resize(across, lines);
    st_1111.Move(dw_2.X(), dw_2.Y() + lines);
    dw_6.Move(dw_2.X(), st_1111.Y() + st_1111.Height());
    dw_6.Resize(across, room - lines);
}

void w_jhd_main::key(long code, long flags) {
    if (code == Keyboard::Pause)
        wf_stock_lookup();
    else
        w_jh_class::key(code, flags);
}

// The current receipt -------------------------------------------------------------------------------------

String w_jhd_main::header(const QString& column) const { return dw_1.GetItemString(dw_1.GetRow(), column); }

bool w_jhd_main::isAsStored(const QString& column) const {
    // The last argument asks for the value as it was read. Both are compared as text, and a
    // receipt that isn't stored yet never counts as unchanged.
    const Any stored = dw_1.at(dw_1.GetRow(), column, Buffer::Primary, true);
    return isStored() && stored.toString().text() == dw_1.at(dw_1.GetRow(), column).toString().text();
}

bool w_jhd_main::isLocked(const String& status) const {
    // Only this status locks. The one user whose code stands in the setting may still edit;
    // without such a setting nobody is exempt.
    if (status.text() != "已入帐")
        return false;
    String exempt;
    sqlca.Select("select value from sys_setting where name = 'override_user'", {}, exempt);
    return exempt.isEmpty() || exempt.text() != g_ry_code.text();
}

void w_jhd_main::wf_protect(bool abswitch) {
    dw_1.set_edit_protect(!abswitch);
    dw_2.set_edit_protect(!abswitch);
}

void w_jhd_main::ue_zbs() { wf_dataobject(); }

void w_jhd_main::wf_dataobject() {
    // Kept from the first call on. The condition is always added to this text and not to the
    // current one, so repeated calls don't pile it up.
    if (is_select.isEmpty())
        is_select = dw_1.select();
    // The double negation leaves the receipts whose bz is 是: those where it is null or something
    // else are the excluded ones.
    const String is_filter = " ( qp_jhdmain.yw_code  not in  (SELECT qp_jhdmain.yw_code  FROM qp_jhdmain  WHERE ( "
                             "qp_jhdmain.bz is null or qp_jhdmain.bz <> '是' )) )";
    dw_1.setSelect(flagsReceipts(g_ry_code) ? is_select + " and " + is_filter : is_select);
    for (const char* const flag : {"l_kp1", "l_kp2", "t_kp", "bz"})
        dw_1.Modify(QString(flag) + ".visible=" + (flagsReceipts(g_ry_code) ? "0" : "1"));
}

void w_jhd_main::ue_prefind() {
    idw = &dw_1;
    istr_query = {"d_jh_jhd_main_grid", idw, true};
}

// A new one -----------------------------------------------------------------------------------------------

void w_jhd_main::ue_gettime() { is_yw_code = Clock::workstation().toString(moment); }

long w_jhd_main::ue_insertdw1() {
    if (isChanged()) {
        Beep(5);
        MessageBox("提示", "这张进货单还没有保存。请先保存，再开新单。"); // else the next delivery is typed into it
        return -1;
    }
    dw_6.Retrieve();
    ue_f_insert(true);
    dw_1.SetFocus();
    dw_1.SetColumn("gys");
    return 1;
}

void w_jhd_main::ue_f_insert(bool) {
    const long row = dw_1.InsertRow(0);
    // draw writes into the current row, so the new one must be current before it is called.
    dw_1.ScrollToRow(row);
    draw("");
    dw_1.SetItemStatus(row, 0, Buffer::Primary, NotModified); // until something is typed
}

void w_jhd_main::draw(const QString& typed) {
    // Sets is_yw_code, which the next line stores.
    ue_gettime();
    dw_1.SetItem(dw_1.GetRow(), "yw_code", is_yw_code);
    // typed names the column in which the user began the new receipt. A date entered there stays;
    // otherwise it becomes the present moment.
    if (typed != "zd_date")
        dw_1.SetItem(dw_1.GetRow(), "zd_date", DateTime(Today(), Now()));
}

// Parts ---------------------------------------------------------------------------------------------------

void w_jhd_main::ue_kucun() {
    dw_6.SetFocus();
    dw_6.SetRow(1);
}

void w_jhd_main::wf_stock_lookup() {
    Open("w_pjcx", this);
    // Nothing was asked for, so the stock list stays as it is.
    if (!Message.has<st_pjcx>())
        return;
    entry.showStock(Message.parm<st_pjcx>());
    ue_kucun();
}

void w_jhd_main::ue_deletedw2() {
    const long line = dw_2.GetRow();
    const bool isStored = line > 0 && !dw_2.isNewRow(line);
    // The amount as stored counts, not the one on screen: setting a line to 0 first doesn't make
    // it deletable. New lines, and stored ones worth 0, may go even when the receipt is booked.
    if (isStored && entry.due(line, true) != 0 && Books::suppliers.itemOf(header("jhd_id"), itemKind)) {
        MessageBox("提示", whyKept("删除明细"));
        return;
    }
    w_jh_class::ue_deletedw2();
    forgetOrder();
    showTotal();
}

// Saving --------------------------------------------------------------------------------------------------

void w_jhd_main::ue_presave() {
    w_jh_class::ue_presave();
    // Unchanged lines are passed over, so their stored amounts stay as they are.
    for (long line = 1; line <= dw_2.RowCount(); ++line)
        if (isModified(dw_2.GetItemStatus(line, 0)))
            entry.bill(line);
}

// Other programs store totals that the lines don't tell. They stay until an amount in the lines is another one.
void w_jhd_main::ue_sum() {
    const long row = dw_1.GetRow();
    // Say 500 is stored while the lines come to 480. The 500 stays, and comes back when a changed
    // amount is put back as it was; any lasting change brings the total of the lines.
    if (dw_1.isNewRow(row) || entry.isOtherTotal())
        dw_1.SetItem(row, "zje", entry.total());
    else
        put(dw_1, row, "zje", dw_1.GetItemDecimal(row, "zje", Buffer::Primary, true));
}

// On screen. It is the lines that have changed: once they are as before, nothing waits to be saved.
void w_jhd_main::showTotal() {
    // Must be asked before ue_sum, which itself writes to the header. A header that the user had
    // already changed keeps its status.
    const bool isChanged = isModified(dw_1.GetItemStatus(dw_1.GetRow(), 0));
    ue_sum();
    if (!isChanged)
        dw_1.SetItemStatus(dw_1.GetRow(), 0, Buffer::Primary, NotModified);
}

long w_jhd_main::ue_save(long abswitch) {
    const long row = dw_1.GetRow();
    if (row < 1)
        return -1;
    if (!acceptTyped(dw_1) || !acceptTyped(dw_2)) {
        Beep(5);
        return -1;
    }
    if (!isChanged()) {
        Beep(5);
        return 0;
    }
    // Amounts first, then the total made of them, then the checks, which have to see the final
    // figures.
    ue_presave();
    ue_sum();
    if (!isComplete() || !isSupplierMeant())
        return -1;
    if (flagsReceipts(g_ry_code))
        dw_1.SetItem(row, "bz", "是");
    dw_1.SetItem(row, "ismodify", 0);

    refusedLine = 0;
    // Must be found out before posting, because it compares with the values as last read and
    // saving makes the present ones the stored ones.
    const long line = dw_2.GetRow(); // still being entered, until it is saved with its price
    const bool isEntering =
        isModified(dw_2.GetItemStatus(line, 0)) && dw_2.GetItemDecimal(line, "dj", Buffer::Primary, true).isNull();
    bool isReceivedByOther = false;
    const Posted saved = post(sqlca, [&](Posting& posting) {
        // Comes first: the lookups in the books and both saves below need the final key and
        // number.
        drawNumbers(posting);
        followSupplier(posting);
        if (isStored())
            posting.requireAsRead(dw_2, "yw_code", header("yw_code")); // the total is theirs
        if (Books::suppliers.itemOf(header("jhd_id"), itemKind))
            posting.require(!isOtherDebt(), whyKept("更改日期、供应商和金额"));
        posting.save(dw_1);
        posting.save(dw_2);
        // Last in the posting, so that an order already received undoes the whole of it. The empty
        // reason shows no text; the question is asked after the posting has ended, and a yes
        // starts the save anew.
        isReceivedByOther = !receiveOrder(posting);
        posting.require(!isReceivedByOther, "");
    });
    if (isReceivedByOther)
        return receivesAgain(header("ddh"), "仍要保存这张进货单吗?") ? ue_save(abswitch) : -1;
    if (!saved) {
        if (refusedLine > 0) {
            dw_2.SetRow(refusedLine);
            MessageBox("", "您输入的数据会造成平均进价小于等于零。不能保存！");
        }
        MessageBox("存盘失败...", "请检查输入是否正确!" + (refusedLine > 0 ? "" : "\n" + saved.why), Icon::StopSign);
        // Not for a line refused for its average price: the cursor has just been put on it, so
        // that it can be corrected.
        if (refusedLine == 0)
            readStored();
        return -1;
    }
    shown = dw_1.record(row);
    awaitLine();
    // Typing would replace what stands in the field. But a line without a price waits for it.
    const bool hasPrice = !dw_2.GetItemDecimal(dw_2.GetRow(), "dj").isNull();
    // Goes on to a new line only when the line just entered has got its price; otherwise the
    // cursor stays where the price is awaited.
    if (isEntering && hasPrice && !isBlank(dw_2.GetText()))
        startLine(dw_2.RowCount());
    PostEvent("ue_aftersave");
    // Runs later, after the events already waiting. The state is therefore asked again at that
    // time, so that reading doesn't wipe out a new entry.
    Script::post(this, [this] {
        if (!dw_1.isEditing() && !dw_2.isEditing() && !isChanged()) // the next keys may have come first
            ue_retrievedw1();
    });
    return 1;
}

// Somebody may have renamed or deleted him since he was chosen.
void w_jhd_main::followSupplier(Posting& posting) {
    // No supplier was chosen since the code was last emptied, so the name in the receipt stands
    // unexamined.
    if (supplier.isEmpty())
        return;
    const auto now = Party::read(supplier, &Partners::suppliers);
    // The next line uses what was read, so it relies on require leaving this function when the
    // supplier is gone.
    posting.require(bool(now), "供应商 " + header("gys").text() + " 的资料已被删除，请重新选择供应商。");
    put(dw_1, dw_1.GetRow(), "gys", now->name);
}

// Another supplier, day or total than the stored one
bool w_jhd_main::isOtherDebt() const {
    const long row = dw_1.GetRow();
    // Only the day matters; another time on the same day is no change of the debt. Totals are
    // compared with null as 0, so filling in a 0 isn't one either.
    const auto day = [&](bool original) {
        return String(dw_1.GetItemDate(row, "zd_date", Buffer::Primary, original)).text();
    };
    return !isAsStored("gys") || day(false) != day(true) ||
           orZero(dw_1.GetItemDecimal(row, "zje")) != orZero(dw_1.GetItemDecimal(row, "zje", Buffer::Primary, true));
}

// The window opens on the latest receipt, where somebody may have entered the next delivery.
bool w_jhd_main::isSupplierMeant() const {
    const String before = dw_1.GetItemString(dw_1.GetRow(), "gys", Buffer::Primary, true);
    // Nothing to ask for a new receipt, for one stored without a supplier, or when the supplier is
    // the stored one.
    if (!isStored() || isBlank(before) || isAsStored("gys"))
        return true;
    const QString receipt = "这张 " + before.text() + " 的进货单已经",
                  next = "要另开新单，请点“刷新”，不保存修改，再点“新单”。";
    if (!Books::suppliers.itemOf(header("jhd_id"), itemKind))
        return isYes("提示",
                     receipt + "保存过。要把它改成 " + header("gys").text() + " 的吗?\n选择<否>--不保存。" + next);
    MessageBox("提示", receipt + "入账，不能改成 " + header("gys").text() + " 的。\n" + next);
    return false;
}

bool w_jhd_main::isComplete() {
    // Puts the cursor on the field at fault and returns false, so each check can return its result
    // directly. The first fault found ends the checks.
    const auto refuse = [](u_dw& dw, long row, const char* column, const QString& why) {
        MessageBox("正在存盘...", why, Icon::StopSign);
        dw.SetFocus();
        dw.SetRow(row);
        dw.SetColumn(column);
        return false;
    };
    const QString isEmpty = " 字段不能为空!";
    const long row = dw_1.GetRow();
    if (isBlank(header("gys")))
        return refuse(dw_1, row, "gys", "'供应商'" + isEmpty);
    if (isBlank(header("ck")))
        return refuse(dw_1, row, "ck", "'仓库'" + isEmpty);
    // Looked up only when it differs from the stored one, so an old receipt can still be saved
    // after its warehouse was renamed.
    if (!isAsStored("ck") && !isTaken("BA_qxqp_cangku_info", "mc", header("ck")))
        return refuse(dw_1, row, "ck", "仓库“" + header("ck").text() + "”已不存在，可能已改名，请重新选择。");
    const DateTime date = dw_1.GetItemDateTime(row, "zd_date");
    if (date.isNull() && !isAsStored("zd_date"))
        return refuse(dw_1, row, "zd_date", "'日期'" + isEmpty);
    // The first day is allowed, the last one isn't.
    if (date < firstDay || date >= lastDay)
        return refuse(dw_1, row, "zd_date", "日期应在 1901 年到 2049 年之间，请检查。");
    for (long line = 1; line <= dw_2.RowCount(); ++line) {
        if (!isModified(dw_2.GetItemStatus(line, 0)))
            continue;
        const QString place = QString("第%1行,").arg(line);
        for (const auto& [column, heading] : neededOfLines) {
            const Any value = dw_2.at(line, column);
            // A quantity of 0 counts as missing. The test for a number keeps texts, such as a part
            // code of 0, from being refused.
            if (isBlank(value.toString()) || (Any::isNumber(value.type()) && value.toDecimal() == 0))
                return refuse(dw_2, line, column, place + heading + isEmpty);
        }
        if (ReceiptLines::isTooLarge(entry.due(line)))
            return refuse(dw_2, line, "sl", place + ReceiptLines::tooLarge);
    }
    // Lines that each keep the limit can exceed it together: two of 600,000,000 make
    // 1,200,000,000.
    if (ReceiptLines::isTooLarge(dw_1.GetItemDecimal(row, "zje")))
        return refuse(dw_2, dw_2.GetRow(), "sl", "合计" + ReceiptLines::tooLarge);
    return true;
}

// Key and number of a receipt that isn't stored yet. Somebody may have taken them since they were drawn. Other programs
// store some without a number.
void w_jhd_main::drawNumbers(Posting& posting) {
    const long row = dw_1.GetRow();
    QString code = header("yw_code").text();
    // Tries one second later until a key is free. Going through a date carries correctly: after a
    // key ending in 5959 comes the next hour, where adding 1 to the digits would give 5960.
    while (!isStored() && isTaken(receipts, "yw_code", code))
        code = QDateTime::fromString(code, moment).addSecs(1).toString(moment);
    if (code != header("yw_code").text()) {
        dw_1.SetItem(row, "yw_code", code);
        // The base class prepared the rows under the old key, so that is repeated. Its own version
        // is called, as the amounts don't depend on the key.
        w_jh_class::ue_presave();
    }
    const String number = header("jhd_id");
    // A number drawn earlier is kept if the receipt is stored with it or nobody has used it
    // meanwhile.
    if (!isBlank(number) && (isStored() || !isTaken(receipts, "jhd_id", number)))
        return;
    if (isStored()) // somebody else may give it one first
        posting.keep(dw_1);
    // The first six digits of the key are year and month, so the search for the highest number
    // covers one month and counting starts afresh in the next.
    const String prefix = "JH" + code.left(6);
    String highest;
    posting.select("select max(jhd_id) from qp_jhdmain where jhd_id like ?", {prefix + "%"}, highest);
    dw_1.SetItem(row, "jhd_id", nextNumber(receipts, "jhd_id", prefix, highest));
}

// Deleting ------------------------------------------------------------------------------------------------

void w_jhd_main::ue_delete() {
    if (dw_1.GetRow() > 0 && !isLocked(header("zt")))
        ue_deletedw1();
}

QString w_jhd_main::documentName() const {
    const QString number = header("jhd_id").text(), supplier = header("gys").text();
    // By number if it has one, else by whether it is stored; the supplier follows in brackets
    // where known.
    return (!number.isEmpty() ? "进货单 " + number
            : isStored()      ? "这张进货单"
                              : "这张还没有保存的进货单") +
           (supplier.isEmpty() ? "" : "（" + supplier + "）");
}

void w_jhd_main::requireDeletable(Posting& posting) {
    posting.require(!Books::suppliers.itemOf(header("jhd_id"), itemKind), whyKept("删除"));
    // In the same posting as the deletion, so the order isn't reopened when the receipt stays.
    reopenOrder(posting);
}

// Paying and printing -------------------------------------------------------------------------------------

// A payment finds its receipt by the number, and is made on the total. Other programs may have left both out.
bool w_jhd_main::readyToPay() {
    // A total left empty matters only when the lines come to something; otherwise it stays empty.
    const bool lacksTotal = dw_1.GetItemDecimal(dw_1.GetRow(), "zje").isNull() && entry.total() != 0;
    if (!lacksTotal && !isBlank(header("jhd_id")))
        return true;
    const Posted completed = post(sqlca, [&](Posting& posting) {
        posting.keep(dw_1);
        drawNumbers(posting);
        posting.requireAsRead(dw_2, "yw_code", header("yw_code"));
        if (lacksTotal) // 0 would stay when its lines are entered later
            dw_1.SetItem(dw_1.GetRow(), "zje", entry.total());
        posting.save(dw_1);
    });
    if (!completed)
        MessageBox("存盘失败...", completed.why, Icon::StopSign);
    return bool(completed);
}

// The price often comes after the delivery. A gift has one of 0.
bool w_jhd_main::confirmPrices() {
    QStringList lacking;
    // Lists lines with a quantity but neither price nor amount. A price of 0 is a price, and an
    // amount entered without one is enough.
    for (long line = 1; line <= dw_2.RowCount(); ++line)
        if (orZero(dw_2.GetItemDecimal(line, "sl")) != 0 && dw_2.GetItemDecimal(line, "dj").isNull() &&
            entry.due(line) == 0)
            lacking << QString::number(line);
    if (lacking.isEmpty() || isYes("请核对", "第 " + lacking.join("、") + " 行没有进价，按 0 元入账吗?"))
        return true;
    dw_2.SetFocus();
    dw_2.SetRow(lacking.first().toLong());
    dw_2.SetColumn("dj");
    return false;
}

void w_jhd_main::ue_fk() {
    if (dw_1.GetRow() < 1)
        return;
    if (isChanged() || !isStored()) {
        MessageBox("提示", "请先保存进货单，再付款。");
        return;
    }
    // The books and the status are judged below, so they must be looked at as they are now, not as
    // they were when the receipt came on screen.
    if (!readAgain())
        return;
    const auto booked = Books::suppliers.itemOf(header("jhd_id"), itemKind);
    const QString status = header("zt").text();
    const QString outdated = booked ? Books::suppliers.whyOutdated(*booked) : "";
    if (!outdated.isEmpty())
        MessageBox("提示", outdated);
    // Once booked, only the books tell whether it is paid. Without a booking the status must be
    // one of the two spellings of unposted.
    if (booked ? booked->isPaid() : status != "未入账" && status != "未入帐")
        return Beep(5);
    if (!booked && !readyToPay())
        return;
    // Filled after readyToPay, which may just have given the receipt its number and total.
    st_fk payment{.khmc = header("gys"),
                  .yw_code = header("jhd_id"),
                  .zje = dw_1.GetItemDecimal(dw_1.GetRow(), "zje"),
                  .zd_date = dw_1.GetItemDateTime(dw_1.GetRow(), "zd_date")};
    if (payment.zje < 0) {
        MessageBox("提示", "金额为负的进货单不能入账。\n退货款 " + yuan(-payment.zje) +
                               " 元请另开一张供应商费用，收支方式选“应收款”，审核后由供应商结算单抵扣。\n"
                               "费用的备注请写明 " +
                               header("jhd_id") + "，已经开过的不要再开。");
        return;
    }
    if (!booked && !confirmPrices())
        return;
    if (booked) { // the rest of it
        payment.zt = itemKind;
        payment.item = booked->identity;
        // Replaces the total set above: of 1000 with 400 already paid, 600 is passed on.
        payment.zje = booked->open();
    }
    OpenWithParm(booked ? "w_cw_fk" : "w_jsjh_fk", payment, this);
    readAgain(); // with its new word
}

void w_jhd_main::ue_print() {
    if (dw_1.GetRow() < 1)
        return;
    if (!isStored() && !isChanged()) {
        MessageBox("提示", "没有数据不能打印");
        return;
    }
    // An unchanged receipt is read afresh, any other is saved first. Only a result of 1 counts as
    // saved.
    if (isStored() && !isChanged() ? !readAgain() : !saveForPaper([this] { return ue_save(1) == 1; }))
        return;
    istr_print.name = Title();
    istr_print.dw_object = "r_jhd_mx";
    // The report fetches its rows by this key, so it prints what is stored and not what is on
    // screen.
    istr_print.retrieve1 = header("yw_code");
    istr_print.filter = "peijian";
    OpenWithParm("win_report_retrieve", istr_print, this);
}

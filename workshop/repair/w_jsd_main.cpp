/*
 * Keeps a list of payment notes above the payments of the current one. Moving to another row first
 * passes leaveNote(), which settles unsaved payments, then showPayments(), which reads the new
 * ones and has ue_sum() work out the balances. ue_save() asks about doubtful amounts, then checks
 * and stores everything in one posting and has the lists read again. ii_win tells which list the
 * toolbar and the delete events mean, and id_jsje holds the amount that the balances start from.
 */
#include "workshop/repair/w_jsd_main.h"

#include "common/rows.h"
#include "common/texts.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/lists/readinplace.h"
#include "runtime/values/functions.h"
#include "workshop/receipts/w_fk.h"
#include "workshop/repair/paymentnote.h"

#include <QScrollBar>

static WindowClass<w_jsd_main> w_jsd_main_("w_jsd_main");

w_jsd_main::w_jsd_main() {
    Title("付款单");
    dw_time.Visible(false);
    for (u_dw* const dw : {&dw_1, &dw_2}) {
        dw->SetTransObject(sqlca);
        dw->of_setdropdownsearch(true);
    }
    dw_1.getfocus += [this] { ii_win = 1; };
    dw_2.getfocus += [this] { ii_win = 2; };
    // A result of 1 keeps the cursor on the note, so its payments are not replaced while they
    // still wait for a decision.
    dw_1.rowfocuschanging += [this](long, long) { return leaveNote(); };
    dw_1.sayWhenEmpty("还没有付款单。请在“维修委托单”中选中委托单，再点“付款单”。");
    dw_1.rowfocuschanged += [this] { showPayments(); };
    dw_1.emptied += [this] { showPayments(); };
    // An untouched line at the end is used first, so going down repeatedly doesn't pile up empty
    // ones.
    dw_2.belowlast += [this] { return !awaitsAnother() && ue_insert() == 1; };
    dw_2.postmodify_user += [this](long, const DwObject& column, const String&) {
        if (column.name == "bcje")
            ue_sum();
    };
}

void w_jsd_main::open() {
    SetPointer(Qt::WaitCursor);
    win_main_base::open();
    set_toolbar("d_kcdb_button", Title(), 48);
    dw_1.Retrieve();
    dw_1.SetFocus();
    ue_open();
}

void w_jsd_main::activate() {
    // Reading again would throw away what is typed, so it waits until no payment is changed,
    // deleted or being edited.
    if (wasLeftForAnother() && dw_2.ModifiedCount() + dw_2.DeletedCount() == 0 && !dw_2.isEditing())
        readInPlace(dw_1); // and the payments with the current note
}

void w_jsd_main::resize(long type, long width, long height) {
    win_main_base::resize(type, width, height);
    // The notes get three fifths of what the toolbar leaves. With a height of 1000 and a toolbar
    // of 100 they get 540, and the payments start at 656 and are 344 high.
    const int top = toolbarHeight(), notes = (int(height) - top) * 3 / 5;
    dw_1.Move(0, top);
    dw_1.Resize(int(width), notes);
    dw_2.Move(0, top + notes + 16);
    dw_2.Resize(int(width), int(height) - dw_2.Y());
}

long w_jsd_main::toolbar_buttonpressed(const String& pressed_who) {
    if (pressed_who == "button_delete" && ii_win == 2 && dw_2.isNewRow(dw_2.GetRow()))
        ue_deletedw2(); // a payment not stored yet: no right is needed
    else if (!raiseOf(pressed_who))
        press_who(&dw_1, pressed_who);
    return 1;
}

// The current note ----------------------------------------------------------------------------------------

String w_jsd_main::number() const {
    return dw_1.GetRow() > 0 ? dw_1.GetItemString(dw_1.GetRow(), "yw_code") : String();
}

// sum_fk is read from the first row but covers the whole list, with amounts not saved yet. Without
// rows there is nothing to read, hence 0.
Decimal w_jsd_main::paid() const { return dw_2.RowCount() > 0 ? orZero(dw_2.at(1, "sum_fk").toDecimal()) : Decimal(0); }

// Adds up the original values, deleted rows included and new ones left out. If 100 and 50 are
// stored, the 100 is changed to 120, the 50 deleted and 30 added, this still gives 150. ue_save()
// compares it with the database to notice payments made by others.
Decimal w_jsd_main::storedPaid() const {
    Decimal stored;
    for (const Buffer buffer : {Buffer::Primary, Buffer::Delete}) {
        const long rows = buffer == Buffer::Primary ? dw_2.RowCount() : dw_2.DeletedCount();
        for (long row = 1; row <= rows; ++row)
            if (!dw_2.isNewRow(row, buffer))
                stored += orZero(dw_2.GetItemDecimal(row, "bcje", buffer, true));
    }
    return stored;
}

// An untouched line holds null, not 0, so only a 0 that was really entered counts.
bool w_jsd_main::paysNothing() const { return paid() == 0 && dw_2.Find("bcje = 0", 1, dw_2.RowCount()) > 0; }

void w_jsd_main::showPayments() {
    const String shown = number();
    // Remembered before reading, as row numbers may mean other payments afterwards.
    const Record payment = dw_2.record(dw_2.GetRow());
    if (dw_1.GetRow() > 0)
        id_jsje = dw_1.GetItemDecimal(dw_1.GetRow(), "jsje"); // until the order's own has been read
    if (Trim(shown).isEmpty())
        dw_2.Reset();
    else if (dw_2.Retrieve(shown) < 0)
        return;
    if (dw_1.GetRow() > 0) {
        id_jsje = totalOfNote(shown);
        // This marks the note as modified; ue_sum() right after it takes the mark back, or merely
        // looking at a note would count as a change.
        dw_1.SetItem(dw_1.GetRow(), "jsje", id_jsje);
        ue_sum();
    }
    if (ii_win == 2 && dw_2.rowOf(payment) == 0)
        ue_insert(); // or the cursor would stand on another payment
}

// ue_save() beeps and fails when there is nothing to save, so it is called only if a change is
// left once the typed text is accepted.
bool w_jsd_main::keep() { return acceptTyped(dw_2) && (!isChanged() || ue_save(0) == 1); }

long w_jsd_main::keepChanges(bool changed, const String& caption) {
    return changed ? offerSaving([this] { return keep(); }, 3, caption) : 0;
}

long w_jsd_main::leaveNote() {
    if (keepChanges(dw_2.hasChanges()))
        return 1;
    // After a successful save no changes are left, so this is reached only when the user declined
    // to save.
    if (dw_2.hasChanges()) // not wanted: the note's balance is again that of the stored payments
        showPayments();
    return 0;
}

bool w_jsd_main::showNote(const String& order, bool hasRead) {
    if (keepChanges(isChanged()))
        return false;
    if (!hasRead) {
        // A filter left from a search could hide the wanted order.
        dw_1.SetFilter("");
        dw_1.Retrieve();
    }
    return dw_1.ScrollToRow(findRow(dw_1, "yw_code", order)) == 1;
}

// Payments ------------------------------------------------------------------------------------------------

bool w_jsd_main::awaitsAnother() const {
    // ue_insert() sets its line back to NotModified, which leaves an inserted row as New. Typing
    // turns it into NewModified, and the next call then adds another line.
    const long last = dw_2.RowCount();
    return last > 0 && dw_2.GetItemStatus(last, 0) == New;
}

long w_jsd_main::ue_insert() {
    if (!acceptTyped(dw_2))
        return 1;
    if (dw_1.GetRow() < 1)
        return -1;
    const long line = awaitsAnother() ? dw_2.RowCount() : dw_2.InsertRow(0);
    dw_2.SetItem(line, "yw_code", number());
    dw_2.SetItemStatus(line, 0, Buffer::Primary, NotModified); // until something is typed
    dw_2.enterRow(line);
    return 1;
}

// Runs down the payments with what is still open. For 300 owed and payments of 100 and 50, ye
// becomes 200 and 150, and djye on the note 150. A new line without an amount shows no balance.
long w_jsd_main::ue_sum() {
    if (dw_1.GetRow() < 1)
        return 1;
    Decimal open = id_jsje;
    for (long line = 1; line <= dw_2.RowCount(); ++line) {
        const Decimal amount = dw_2.GetItemDecimal(line, "bcje");
        const Decimal stored = dw_2.GetItemDecimal(line, "bcje", Buffer::Primary, true); // null on a new line
        const bool isEmpty = amount.isNull() && dw_2.isNewRow(line);
        open -= orZero(amount);
        put(dw_2, line, "ye", isEmpty ? Decimal(Null) : open);
        // Compared as text, so that null equals null and an untouched new line stays untouched. An
        // amount typed back to its stored value is no change either.
        if (amount.toText() == stored.toText() && !sqlca.isUndecided()) // nothing to save; else nobody knows yet
            dw_2.SetItemStatus(line, 0, Buffer::Primary, NotModified);
    }
    dw_1.SetItem(dw_1.GetRow(), "djye", open);
    dw_1.SetItemStatus(dw_1.GetRow(), 0, Buffer::Primary, NotModified); // only shown: the save computes it
    return 1;
}

long w_jsd_main::ue_delete() {
    // Posted, so the question and the deletion come after the current event has ended.
    if (ii_win > 0)
        PostEvent(ii_win == 1 ? "ue_deletedw1" : "ue_deletedw2");
    return 1;
}

static bool mayGo(const QString& what) { return isYes("删除确认...", "真的要删除" + what + "吗?"); }

void w_jsd_main::ue_deletedw1() {
    if (dw_1.GetRow() < 1)
        return;
    const Record note = dw_1.record(dw_1.GetRow()); // it may stand elsewhere after the question
    const QString order = number().text(), owner = dw_1.GetItemString(dw_1.GetRow(), "cz").text();
    if (!mayGo("付款单 " + order + (owner.isEmpty() ? "" : "（" + owner + "）")))
        return;
    // The row only moves to the delete buffer; the table is changed by ue_save().
    if (const long row = dw_1.rowOf(note); row > 0)
        dw_1.DeleteRow(row);
}

void w_jsd_main::ue_deletedw2() {
    if (dw_2.GetRow() < 1)
        return;
    const Record payment = dw_2.record(dw_2.GetRow());
    const Decimal amount = dw_2.GetItemDecimal(dw_2.GetRow(), "bcje");
    const QString named = "付款单 " + number().text() + " 的付款 " + yuan(amount) + " 元";
    if (!mayGo(amount.isNull() ? "这一行" : named))
        return;
    if (const long row = dw_2.rowOf(payment); row > 0) {
        // ue_insert() moves to the last line, which may scroll the list away from where the user
        // was deleting.
        const int top = dw_2.verticalScrollBar()->value();
        dw_2.DeleteRow(row);
        ue_insert(); // or what is typed next would change another payment
        dw_2.verticalScrollBar()->setValue(top);
    }
    ue_sum();
}

// Storing -------------------------------------------------------------------------------------------------

long w_jsd_main::ue_save(int) {
    // An unchanged note may still be saved when its order lacks the mark as paid; otherwise there
    // is nothing to do.
    if (!acceptTyped(dw_1) || !acceptTyped(dw_2) || !(isChanged() || awaitsMark(number(), paysNothing()))) {
        Beep(5);
        return -1;
    }
    const bool isPaying = dw_1.GetRow() > 0 && dw_2.hasChanges();
    if ((isPaying || awaitsMark(number(), paysNothing())) && !confirmAmounts())
        return -1;
    if (isPaying && refuseWithheld("w_jsjsd_fk")) // who may take no money for the order takes none on its note
        return -1;
    const Posted saved = post(sqlca, [&](Posting& posting) {
        if (isPaying) {
            // Only additional money has to be owed: with 150 stored and 180 on screen, 30 is
            // checked. A correction down to 120 needs no debt, but the order must not be booked.
            if (paid() > storedPaid() || paysNothing())
                requireCollectable(posting, number(), paid() - storedPaid());
            else
                requireUnbooked(posting, number());
            // Has to come before the payments are saved, since afterwards the database would hold
            // the changes made here, too.
            posting.require(bool(paidOnNote(number()) == storedPaid()),
                            "这张付款单的收款已被他人更改，请刷新后再收款。");
            dateFirstPayment(posting, number());
        }
        for (long row = 1; row <= dw_1.DeletedCount(); ++row) // somebody else may have deleted it, too
            posting.tryExecute("delete from qx_jsd_fk where yw_code = ?",
                               {dw_1.GetItemString(row, "yw_code", Buffer::Delete)});
        // The balance and the mark below are worked out from stored payments, so these go first.
        posting.save(dw_2);
        if (isPaying)
            posting.require(balanceNote(posting, number()), "这张付款单已被他人删除，请从委托单重新打开后再收款。");
        markPaid(posting, number(), paysNothing()); // which was asked about
    });
    if (!saved) {
        MessageBox("正在存盘...", "存盘失败，请稍后再存!\n" + saved.why, Icon::Exclamation);
        return -1;
    }
    // Clears the deleted notes from the buffer, or the reading posted below would ask whether to
    // save them again.
    dw_1.ResetUpdate();
    if (ii_win == 2)
        ue_insert(); // what is typed next changes no stored payment
    const QString missing = whatIsMissing(number());
    MessageBox("正在存盘...", "存盘成功!" + (missing.isEmpty() ? "" : "\n" + missing));
    PostEvent("ue_retrieve");
    return 1;
}

// An amount typed over a stored one may be a slip, which is taken back, and so may more than is due.
bool w_jsd_main::confirmAmounts() {
    for (long line = 1; line <= dw_2.RowCount(); ++line) {
        const Decimal stored = dw_2.GetItemDecimal(line, "bcje", Buffer::Primary, true);
        const Decimal typed = orZero(dw_2.GetItemDecimal(line, "bcje"));
        // New lines are not asked about, as they replace nothing. After a "no" the stored amount
        // returns and the save ends, so the user can enter the payment on a line of its own.
        if (!dw_2.isNewRow(line) && typed != orZero(stored) &&
            !isYes("请核对", "要把已经保存的付款 " + yuan(orZero(stored)) + " 元改成 " + yuan(typed) + " 元" +
                                 "吗?\n再收一笔请用“增加”。")) {
            dw_2.SetItem(line, "bcje", stored);
            ue_sum();
            ue_insert(); // where the other payment is typed
            return false;
        }
    }
    const Decimal total = totalOfNote(number());
    if (const QString zero = paysNothing() ? whatZeroMeans(Books::customers.document(number(), "jsd")) : "";
        !zero.isEmpty() && !isYes("请核对", zero + "\n仍要保存吗?"))
        return false;
    // Paying exactly the total passes without a question; 350 on a total of 300 asks.
    return paid() <= total ||
           isYes("请核对", "付款合计 " + yuan(paid()) + " 元，超过应付金额 " + yuan(total) + " 元。仍要保存吗?");
}

long w_jsd_main::ue_retrieve() {
    // Taken first, because reading the list may move the cursor.
    const String current = number();
    dw_1.SetRedraw(false);
    dw_2.SetRedraw(false);
    showNote(current);
    dw_1.SetRedraw(true);
    dw_2.SetRedraw(true);
    return !current.isEmpty() && number() == current ? 1 : -1;
}

void w_jsd_main::ue_cancel() { dw_1.Retrieve(); }

// A result of 1 keeps the window open.
long w_jsd_main::closequery() { return keepChanges(isChanged(), "正在关闭..."); }

void w_jsd_main::ue_gettime() {
    dw_time.SetTransObject(sqlca);
    dw_time.Retrieve();
    is_yw_code = String(dw_time.GetItemDateTime(1, "data"), "yyyymmddhhmmss");
}

// Finding and printing ------------------------------------------------------------------------------------

long w_jsd_main::ue_find() {
    if (dw_2.hasChanges()) { // the finder moves through the notes; a save reads them before
        // Once leaveNote() gives 0 the payments are saved or read again, so the posted second run
        // goes straight to the finder.
        if (leaveNote() == 0)
            PostEvent("ue_find");
        return 1;
    }
    istr_query = {"d_jsmain_grid", &dw_1};
    OpenWithParm("w_query", istr_query);
    return 1;
}

long w_jsd_main::ue_print() {
    // The paper is read from the database, so unsaved payments would be missing on it.
    if (dw_1.GetRow() < 1 || (dw_2.hasChanges() && !saveForPaper([this] { return keep(); })))
        return -1;
    post(sqlca, [this](Posting& posting) { balanceNote(posting, number()); }); // other programs may leave its total out
    DataStore paper("r_jsdfk");
    paper.SetTransObject(sqlca);
    if (paper.Retrieve(number()) == 0) {
        MessageBox("提示", "这张付款单没有付款，委托单已经入账或已被删除。");
        ue_retrieve();
        return -1;
    }
    str_print print;
    print.name = Title();
    print.dw_object = paper.dataObject();
    print.retrieve1 = number();
    OpenWithParm("win_report_retrieve", print);
    return 1;
}

void openPaymentNote(const String& order) {
    // The note must exist before the window reads its list, or showNote() couldn't find it.
    if (const Posted prepared = preparePaymentNote(order); !prepared) {
        MessageBox("提示", prepared.why, Icon::Exclamation);
        return;
    }
    // Asked before Open(): a window opened just now has read its notes, while one already open may
    // lack the new note and has to read again.
    const bool hasRead = !openWindow("w_jsd_main");
    Open("w_jsd_main");
    if (auto* const notes = dynamic_cast<w_jsd_main*>(openWindow("w_jsd_main"));
        notes && notes->showNote(order, hasRead))
        notes->ue_insert();
}

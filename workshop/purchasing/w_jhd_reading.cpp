#include "common/texts.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/lists/readinplace.h"
#include "groundwork/lists/unsaved.h"
#include "workshop/purchasing/w_jhd_main.h"

#include <QScopedValueRollback>
#include <QScrollBar>

// What is read, when, and where the user then stands.
//
// The headers: when the window opens, with F5, on return from another window, after each save, and when something was
// given up. The receipt on screen stays there; a new one waits again, still empty.
//
// The lines: with each receipt that comes on screen, and anew with its header. They end in an empty line, where the
// cursor waits unless the user went to another.
//
// Given up is all that isn't saved, also what was still being typed: it is gone before anything is read, and nobody is
// asked about it again.

// Headers -------------------------------------------------------------------------------------------------

// A search stays, unless the receipt on screen has come to be outside of it.
void w_jhd_main::readHeaders(const std::function<void()>& read) {
    const QScopedValueRollback staying(followsReceipt, false);
    const bool isThere = dw_1.GetRow() > 0 && isStored();
    const Record receipt = isThere ? dw_1.record(dw_1.GetRow()) : shown;
    const QString search = dw_1.filterCriteria();
    dw_1.SetFilter("");
    read();
    dw_1.ScrollToRow(dw_1.rowOf(receipt));
    if (dw_1.Find(search, dw_1.GetRow(), dw_1.GetRow()) > 0) {
        dw_1.SetFilter(search);
        dw_1.Filter();
    }
}

void w_jhd_main::ue_retrievedw1() {
    const bool isBegun = dw_1.isNewRow(dw_1.GetRow());
    readHeaders([this] { w_jh_class::ue_retrievedw1(); });
    if (isBegun)
        ue_f_insert(true);
    else
        followReceipt();
}

void w_jhd_main::ue_refresh() {
    dw_6.Retrieve();
    w_jh_class::ue_refresh();
}

// Somebody may have changed, paid or posted the receipt meanwhile.
void w_jhd_main::activate() {
    if (!wasLeftForAnother())
        return;
    readInPlace(dw_6);
    if (dw_1.isEditing())
        return;
    if (dw_2.isEditing() || isChanged()) {
        if (isChangedElsewhere())
            readUnderEntries();
    } else if (isStored()) {
        ue_retrievedw1();
    }
}

// What was booked since is told to whoever saves.
bool w_jhd_main::isChangedElsewhere() {
    const auto seen = [this](Posting& posting) { posting.requireAsRead(dw_1, dw_1.GetRow()); };
    String status;
    return isStored() && post(sqlca, seen).isRefused &&
           sqlca.Select("select zt from qp_jhdmain where yw_code = ?", {header("yw_code")}, status) &&
           !isLocked(status);
}

// False: it isn't there any more, or can't be read.
bool w_jhd_main::readAgain() {
    const long found = dw_1.rereadRow(dw_1.GetRow());
    if (found == 1)
        followReceipt();
    if (found == 0) {
        ue_retrievedw1();
        MessageBox("提示", "这张进货单已被其他用户删除。");
    }
    return found == 1;
}

// Lines ---------------------------------------------------------------------------------------------------

void w_jhd_main::followReceipt() {
    if (!followsReceipt)
        return;
    supplier = "";
    const long row = dw_1.GetRow();
    if (row < 1)
        return void(dw_2.Reset());
    firstEntry.wait(dw_1.GetItemStatus(row, 0) == New);
    const bool isOther = dw_1.rowOf(shown) != row;
    const int top = dw_2.verticalScrollBar()->value();
    readLines([&] {
        if (isStored()) {
            shown = dw_1.record(row);
            dw_2.Retrieve(header("yw_code"));
        } else {
            dw_2.Reset(); // somebody may have stored its key since
        }
        wf_protect(!isLocked(header("zt")));
    });
    if (isOther)
        startLine(dw_2.GetRow());
    else
        dw_2.verticalScrollBar()->setValue(top);
}

// Nobody goes to a line of a locked receipt to change it.
void w_jhd_main::readLines(const std::function<void()>& read) {
    const bool isWaiting = dw_2.GetItemStatus(dw_2.GetRow(), 0) == New;
    const Record line = dw_2.isEditProtected() ? Record() : dw_2.record(dw_2.GetRow());
    read();
    awaitLine();
    if (dw_2.isEditProtected())
        return;
    if (isWaiting)
        dw_2.SetRow(dw_2.RowCount());
    else if (dw_2.rowOf(line) < 1 && !dw_2.isNewRow(dw_2.GetRow()))
        dw_2.startRow(dw_2.RowCount());
}

// Until the keys go there, a long receipt shows its top.
void w_jhd_main::startLine(long line) {
    dw_2.startRow(line);
    if (ii_win != 2)
        dw_2.verticalScrollBar()->setValue(0);
}

// Under what isn't saved yet ------------------------------------------------------------------------------

void w_jhd_main::readStored() {
    if (!isStored())
        return;
    if (!isChanged())
        return ue_retrievedw1();
    String status;
    if (!sqlca.Read("进货单", "select zt from qp_jhdmain where yw_code = ?", {header("yw_code")}, status)) {
        storeAnew(dw_2);
        dw_1.SetItemStatus(dw_1.GetRow(), 0, Buffer::Primary, NewModified);
        MessageBox("提示", "这张进货单已被其他用户删除。您的内容还在屏幕上，再次保存会存为新的进货单。");
        return;
    }
    if (isLocked(status)) {
        ue_retrievedw1();
        MessageBox("提示", "这张进货单已经入帐，您的修改没有保存。现在显示的是已入帐的内容。");
        return;
    }
    acceptTyped(dw_2); // while something is typed there, the lines aren't read
    readUnderEntries();
}

// So that the next save keeps what both clerks have entered. Amounts follow from that.
void w_jhd_main::readUnderEntries() {
    const auto markAmounts = [this](ItemStatus status) {
        dw_1.SetItemStatus(dw_1.GetRow(), "zje", Buffer::Primary, status);
        for (long line = 1; line <= dw_2.RowCount(); ++line)
            if (isModified(dw_2.GetItemStatus(line, 0)))
                dw_2.SetItemStatus(line, "je", Buffer::Primary, status);
    };
    markAmounts(NotModified);
    std::optional<QStringList> outdone, lines;
    readHeaders([&] { outdone = readUnderChanges(dw_1); });
    if (!dw_2.isEditing())
        readLines([&] { lines = readUnderChanges(dw_2, {header("yw_code")}); });
    if (outdone && lines)
        *outdone += *lines;
    else // those on screen aren't the stored ones
        markAmounts(DataModified);
    if (dw_1.GetItemStatus(dw_1.GetRow(), "gys") != DataModified) // the other one's supplier is shown
        supplier = "";
    ue_presave();
    ue_sum();
    tellOutdone(outdone);
}

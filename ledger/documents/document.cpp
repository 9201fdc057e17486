/*
 * Carries a document of a header and its lines through its life on screen: beginning, finding,
 * saving, auditing, deleting and printing. What differs between sorts of document, such as tables,
 * columns and number prefixes, comes from `kind`. Changes to the database go through write, which
 * on failure finds out whether another user was the cause and lets follow bring the screen up to
 * date. store, confirm and remove build on write, and audit builds on store. The stored number,
 * not the one typed, identifies the document until it has been saved.
 */
#include "ledger/documents/document.h"

#include "common/books/books.h"
#include "common/rows.h"
#include "common/structures.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/lists/readinplace.h"
#include "groundwork/lists/unsaved.h"
#include "runtime/values/functions.h"
#include "runtime/window/message.h"
#include "runtime/window/messagebox.h"
#include "runtime/window/window.h"

// Beginning and finding ----------------------------------------------------------------------------------

void Document::begin() {
    protect(false);
    for (DataWindow* const part : {&header, &lines}) {
        part->SetTransObject(sqlca);
        part->Reset();
        part->InsertRow(0);
        part->startRow(1);
    }
    draw();
    if (kind.fill)
        kind.fill(header, lines);
    for (DataWindow* const part : {&header, &lines})
        if (part->RowCount() > 0)
            part->SetItemStatus(1, 0, Buffer::Primary, NotModified); // nothing to be saved yet
    firstEntry.wait();
}

// Renews the proposed date and number, where `typed` names the column the user has just changed. A
// date still equal to `drawn` was proposed here and moves on to the present; one the user set
// stays. With isNumberedBySave no number is proposed, and store draws it.
void Document::draw(const QString& typed) {
    const long row = header.GetRow();
    const DateTime date = header.GetItemDateTime(row, kind.date);
    if (typed != kind.date && (date.isNull() || bool(date == drawn))) // the user hasn't set another
        header.SetItem(row, kind.date, drawn = sqlca.ServerNow());
    header.SetItem(row, kind.numbers.maker, *kind.numbers.operatorName);
    if (!kind.isNumberedBySave && typed != kind.numbers.column)
        renumber();
}

bool Document::open(const String& number) {
    // Has to be compared before Retrieve, which replaces the header that storedNumber reads.
    // Reading the same document again leaves the current rows alone.
    const bool isAnother = storedNumber().text() != number.text();
    if (!exists(number) || header.Retrieve(number) < 1)
        return false;
    firstEntry.wait(false);
    if (lines.Retrieve(number) < 0)
        lines.Reset(); // those of the last reading would be added to again
    protect(isAudited());
    for (DataWindow* const part : {&header, &lines})
        if (isAnother)
            part->startRow(1);
    showing();
    return true;
}

bool Document::find() {
    OpenWithParm(kind.finder, str_query{kind.choices, &header});
    // Taken at once, because the message object is shared and another window could overwrite it.
    const String number = Message.StringParm;
    if (number.isEmpty())
        return false;
    const bool isThere = open(number);
    if (!isThere && !exists(number)) // else it only couldn't be read
        MessageBox("提示", "单据 " + number + " 已不存在，可能已被其他用户删除。");
    return isThere;
}

// Refreshes what is shown without disturbing the user, and so does nothing during editing or with
// unsaved changes. The header is read aside and taken over only after the lines have been read, so
// a failure there leaves it as it was.
void Document::readInPlace() {
    if (!isStored() || header.isEditing() || lines.isEditing() || hasChanges())
        return;
    const std::vector<Any> number{storedNumber()};
    const auto stored = header.readAside(number);
    if (!stored || stored->RowCount() < 1 || !::readInPlace(lines, number))
        return;
    header.takeRowsInPlace(*stored);
    protect(isAudited());
    showing();
}

String Document::nextNumber() const {
    const String direction = kind.numbers.prefixes.empty() ? String() : text("szfs");
    return kind.numbers.next(header.GetItemDateTime(header.GetRow(), kind.date), direction);
}

void Document::renumber() {
    firstEntry.wait(false);
    const long row = header.GetRow();
    // A number counts as typed only if the document is unsaved and the number differs from the one
    // last proposed. If A was proposed and the user wrote B, B stays; if A still stands, it is
    // replaced by a fresh number.
    const bool isTyped = !isStored() && !number().isEmpty() && number().text() != drawnNumber.text();
    if (!isTyped)
        header.SetItem(row, kind.numbers.column, drawnNumber = nextNumber());
    header.SetItem(row, kind.numbers.maker, *kind.numbers.operatorName);
}

// State --------------------------------------------------------------------------------------------------

bool Document::isAudited() const {
    // Some kinds have a flag column that is 1 once audited; for the others a filled auditor is the
    // sign.
    const AuditMark& mark = kind.audit;
    if (mark.flag.isEmpty())
        return !text(mark.auditor).isEmpty();
    return bool(header.GetItemNumber(header.GetRow(), mark.flag) == 1);
}

void Document::protect(bool protect) {
    header.setEditProtected(protect);
    lines.setEditProtected(protect);
}

bool Document::mayBeDropped(const std::function<bool()>& save, const String& caption) {
    return !hasChanges() || offerSaving(save, 1, caption) == 0;
}

bool Document::accept() { return acceptTyped(header) && acceptTyped(lines); }

bool Document::isFilled(const QString& column, const QString& name) {
    if (!Trim(text(column)).isEmpty())
        return true;
    MessageBox("正在存盘...", "'" + name + "' 字段不能为空!", Icon::StopSign);
    header.SetFocus();
    header.SetColumn(column);
    return false;
}

String Document::storedNumber() const {
    const long row = header.GetRow();
    const bool isStored = row > 0 && !header.isNewRow(row);
    // The last argument asks for the value as it was read, so overtyping the number doesn't change
    // which record is meant. A new row has no stored number and gives an empty one.
    return isStored ? header.GetItemString(row, kind.numbers.column, Buffer::Primary, true) : String();
}

String Document::stored(const QString& column) const {
    return header.GetItemString(header.GetRow(), column, Buffer::Primary, isStored());
}

QString Document::named() const {
    const String party = kind.party.isEmpty() ? String() : stored(kind.party);
    return kind.print.name + " " + stored(kind.numbers.column).text() +
           (party.isEmpty() ? " " : "（" + party.text() + "）");
}

bool Document::exists(const String& number) const {
    Long found;
    sqlca.Read("单据",
               QStringLiteral("select count(*) from %1 where %2 = ?").arg(kind.numbers.table, kind.numbers.column),
               {number}, found);
    return bool(found > 0);
}

void Document::refuseAudited(Posting& posting) const {
    // Asks the database and not the screen, since somebody may have audited the document after it
    // was read here. One that was never saved can't have been.
    const String stored = storedNumber();
    if (stored.isEmpty())
        return;
    const auto refuseIf = [&](const QString& table, const QString& column, const QString& condition,
                              const QString& why) {
        Long found;
        posting.select(QStringLiteral("select count(*) from %1 where %2 = ? and %3").arg(table, column, condition),
                       {stored}, found);
        if (found > 0)
            posting.refuse(why);
    };
    const AuditMark& mark = kind.audit;
    // Without a flag, an auditor that is NULL isn't counted either, because in SQL a comparison
    // with NULL isn't true.
    refuseIf(kind.numbers.table, kind.numbers.column,
             mark.flag.isEmpty() ? mark.auditor + " <> ''" : mark.flag + " = 1", "该单据已经审核，不能再修改或删除。");
    if (kind.lineStatus.isEmpty())
        return;
    const Books& books = kind.lineTable == Books::suppliers.items.table ? Books::suppliers : Books::customers;
    refuseIf(kind.lineTable, kind.lineNumber, kind.lineStatus + " <> ''", // by another program
             "该单据没有审核，但款项已经入账。" + books.takeBackFirst() + "，再修改、审核或删除。");
}

// Saving -------------------------------------------------------------------------------------------------

void Document::refuseUnseen(Posting& posting) const {
    if (!isStored())
        return;
    posting.requireAsRead(header, header.GetRow());
    posting.requireAsRead(lines, kind.lineNumber, storedNumber());
}

Posted Document::write(const std::function<void(Posting&)>& steps) {
    Posted done = post(sqlca, [&](Posting& posting) {
        posting.keep(header);
        posting.keep(lines);
        steps(posting);
    });
    const auto refuseOthers = [this](Posting& posting) {
        refuseAudited(posting);
        refuseUnseen(posting);
    };
    // After a failure the checks run once more by themselves. If they refuse, another user's
    // change is the cause and follow deals with it; if they pass, the reason lies elsewhere and
    // the screen is left alone.
    isOutdone = !done && post(sqlca, refuseOthers).isRefused;
    if (isOutdone)
        done.why += follow();
    return done;
}

QString Document::whyUnsaved(const Posted& failed, const QString& beginning) const {
    // The advice to check the input would mislead when another user's change was the cause, so it
    // is left out then.
    const bool isAdvised = beginning.isEmpty() && !isOutdone;
    return (isAdvised ? "请检查输入是否正确!\n" : beginning) + failed.why;
}

void Document::becomeNew() {
    const long row = header.GetRow();
    // Must come before storeAnew, while the header still has a stored number. Keeping it as the
    // drawn one lets renumber replace it.
    drawnNumber = storedNumber();         // nobody has typed it
    put(header, row, kind.audit.flag, 0); // nobody has approved it
    put(header, row, kind.audit.auditor, Null);
    put(header, row, kind.audit.date, Null);
    storeAnew(header);
    storeAnew(lines);
    protect(false);
    showing();
}

String Document::otherParty() const {
    if (kind.party.isEmpty())
        return "";
    String now;
    sqlca.Read("单据",
               QStringLiteral("select isnull(%1, '') from %2 where %3 = ?")
                   .arg(kind.party, kind.numbers.table, kind.numbers.column),
               {storedNumber()}, now);
    // Empty means that the number still belongs to the party on the screen. Otherwise it is now
    // used for the party returned.
    return now.text() == text(kind.party).text() ? String() : now;
}

// Goes from the gravest case to the mildest. If the document is gone, or its number belongs to
// another party while there are changes, the screen becomes a new document. If it is audited or
// booked, it is opened again and the changes are lost. Otherwise the latest content is read
// beneath the changes, and values that both users altered are listed. Returns the text to add to
// the reason.
QString Document::follow() {
    const String stored = storedNumber();
    const QString storesAnew = "如仍需要，再次保存会把屏幕上的内容存为新单据。";
    if (!exists(stored)) {
        becomeNew();
        return "\n这张单据已被其他用户删除。" + storesAnew;
    }
    const String other = otherParty();
    if (!other.isEmpty() && hasChanges()) { // what was typed doesn't belong there
        becomeNew();
        return "\n单号 " + stored.text() + " 现在是 " + other.text() + " 的单据。" + storesAnew;
    }
    const QString latest = "\n现在显示的是最新的内容，请核对后再操作。";
    if (post(sqlca, [this](Posting& posting) { refuseAudited(posting); }).isRefused) {
        // Must be asked before open, which replaces the changed rows.
        const bool wasChanged = hasChanges();
        open(stored);
        const QString shown = isAudited() ? "已审核" : "已入账";
        return wasChanged ? "\n您没有保存的改动未能保留，现在显示的是" + shown + "的内容。" : "";
    }
    if (!kind.total.isEmpty())
        header.SetItemStatus(header.GetRow(), kind.total, Buffer::Primary, NotModified); // the lines say it
    QStringList outdone;
    for (DataWindow* const part : {&header, &lines}) {
        const auto names = readUnderChanges(*part, {stored});
        if (!names)
            return "";
        outdone += *names;
    }
    protect(isAudited());
    showing();
    return latest + (outdone.isEmpty() ? "" : "\n以下内容其他用户也改过，请核对：\n" + outdone.join('\n'));
}

void Document::save(Posting& posting) {
    refuseUnseen(posting);
    completing();
    // The lines take the header's number only now, so store has to settle that number before it
    // calls save.
    for (long line = 1; line <= lines.RowCount(); ++line)
        put(lines, line, kind.lineNumber, number());
    for (DataWindow* const part : {&header, &lines}) {
        for (long row = 1; row <= part->RowCount(); ++row)
            if (part->GetItemStatus(row, 0) == New)
                part->SetItemStatus(row, 0, Buffer::Primary, NewModified); // though nothing was typed
        posting.save(*part);
    }
}

Posted Document::store(const std::function<void(Posting&)>& further) {
    const String drawn = number();
    const Posted done = write([&](Posting& posting) {
        refuseAudited(posting);
        // An unchanged number isn't tested, since the document itself occupies it. A typed or
        // proposed one is replaced only if it has been taken meanwhile.
        if (drawn.isEmpty() || (drawn.text() != storedNumber().text() && kind.numbers.isTaken(drawn)))
            header.SetItem(header.GetRow(), kind.numbers.column, nextNumber());
        save(posting);
        if (further)
            further(posting);
    });
    if (done && !drawn.isEmpty() && number().text() != drawn.text())
        MessageBox("提示", "单号 " + drawn + " 已被占用，本单改用新单号 " + number() + "。");
    return done;
}

Posted Document::confirm(const std::function<void(Posting&)>& further) {
    // The check compares the database with what was read, so it says nothing about content that is
    // still unsaved.
    if (!isStored() || hasChanges())
        return {false, "屏幕上的内容还没有保存，请先保存或重新打开单据。"};
    return write([&](Posting& posting) {
        refuseUnseen(posting);
        if (further)
            further(posting);
    });
}

Posted Document::audit(const std::function<void(Posting&)>& further) {
    const AuditMark& mark = kind.audit;
    DateTime now;
    // Saving and marking share one posting, so a document isn't marked unless its content was
    // saved. `further` is called without a test and must be given, unlike in store and confirm.
    // The update uses number(), because a new document has no stored number yet.
    const Posted done = store([&](Posting& posting) {
        further(posting);
        now = sqlca.ServerNow();
        posting.execute(QStringLiteral("update %1 set %2%3 = ?, %4 = ? where %5 = ?")
                            .arg(kind.numbers.table, mark.flag.isEmpty() ? "" : mark.flag + " = 1, ", mark.auditor,
                                 mark.date, kind.numbers.column),
                        {gs_opername, now, number()});
    });
    if (!done)
        return done;
    const long row = header.GetRow();
    if (!mark.flag.isEmpty())
        header.SetItem(row, mark.flag, 1);
    header.SetItem(row, mark.auditor, gs_opername);
    header.SetItem(row, mark.date, now);
    // The marks are already in the database. Without this they would count as unsaved changes on
    // the screen.
    header.ResetUpdate();
    protect(true);
    return done;
}

// Deleting and printing ----------------------------------------------------------------------------------

bool Document::remove() {
    if (header.RowCount() < 1)
        return false;
    if (number().isEmpty()) {
        MessageBox("提示", "单号为空不能删除");
        return false;
    }
    const QString all = kind.removesLine.isEmpty() ? "吗?" : "和它的全部明细吗?\n" + kind.removesLine;
    if (!isYes("删除确认...", "真的要删除" + named() + all))
        return false;
    const Posted done = write([&](Posting& posting) {
        const String stored = storedNumber();
        // Ends without a refusal, so the screen is cleared as after a real deletion.
        if (stored.isEmpty() || !exists(stored))
            return; // it was never saved, or somebody else has deleted it
        refuseAudited(posting);
        refuseUnseen(posting);
        const auto remove = [&](const QString& table, const QString& column) {
            posting.tryExecute("delete from " + table + " where " + column + " = ?", {stored});
        };
        remove(kind.numbers.table, kind.numbers.column);
        remove(kind.lineTable, kind.lineNumber);
    });
    if (!done) {
        MessageBox("错误", "数据删除失败：" + done.why, Icon::StopSign);
        return false;
    }
    header.Reset();
    lines.Reset();
    MessageBox("提示", "数据删除成功");
    return true;
}

void Document::print(const std::function<bool()>& save, const std::function<void(Posting&)>& further) {
    // A row that is neither stored nor changed is just the blank one that begin puts there.
    if (header.RowCount() < 1 || (!isStored() && !hasChanges())) {
        MessageBox("提示", "没有数据不能打印");
        return;
    }
    if (!isStored() || hasChanges()) {
        // Paper should show what is stored, so changes are saved first. A stored document that
        // isn't audited is compared with the database instead, and an audited one is printed
        // directly.
        if (!saveForPaper(save))
            return;
    } else if (!isAudited()) { // somebody else may have changed or deleted it
        if (const Posted seen = confirm(further); !seen) {
            MessageBox("提示", seen.why);
            return;
        }
    }
    str_print print;
    print.retrieve1 = number();
    print.retrieve5 = kind.print.kind;
    print.dw_object = kind.print.layout;
    print.name = kind.print.name;
    // Counts 3 plus one for each line that isn't new: five lines, one of them new, give 7.
    gi_rowcount = 3;
    for (long line = 1; line <= lines.RowCount(); ++line)
        gi_rowcount += !lines.isNewRow(line); // which only the screen shows
    OpenWithParm("win_report_choose_ckdj", print);
}

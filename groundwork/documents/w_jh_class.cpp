/*
 * Runs the life of a document window: reading headers and lines, moving between them by key,
 * finding, saving and deleting. Keys and toolbar buttons raise the same ue_ events, which
 * descendants can override. isChanged() guards the ways out: closing, finding, refreshing and
 * changing the header row go through offerSaving() while something is unsaved. Below the lines
 * waits an empty one of status New, which awaitLine() adds and which is no change until something
 * is entered in it.
 */
#include "groundwork/documents/w_jh_class.h"

#include "groundwork/documents/offersaving.h"
#include "groundwork/finders/search.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"

#include <QScrollBar>

namespace {
// Of the row, for somebody who types.
bool isLastField(const DataStore& dw) {
    const long row = dw.GetRow();
    const auto& objects = dw.layout().objects;
    const auto current = std::ranges::find_if(objects, [&](const LayoutObject& field) {
        return field.kind == LayoutObject::Column && field.column == dw.GetColumn();
    });
    // Columns that can't be entered in this row are passed over: with tabs 10, 20 and 30, the last
    // of them closed, the column at 20 is the last field.
    return current != objects.end() && std::ranges::none_of(objects, [&](const LayoutObject& field) {
               return field.kind == LayoutObject::Column && field.tab > current->tab &&
                      dw.isEnterable(row, field.column);
           });
}
} // namespace

w_jh_class::w_jh_class() {
    Title("单据");
    Resize(3653, 2020);
    for (u_dw* const hidden : {&dw_3, &dw_4, &dw_5, &dw_time})
        hidden->Visible(false);

    dw_button.of_add("新单", "ue_insertdw1", "Insert");
    dw_button.of_add("增加明细", "ue_insertdw2", "在最后一行按向下键");
    dw_button.of_add("选配件", "ue_kucun", "F7；Pause 按条件查找");
    dw_button.of_add("删除明细", "ue_removeline", "删除当前明细");
    dw_button.of_add("删除", "ue_delete", "Delete");
    dw_button.of_add();
    dw_button.of_add("保存", "ue_save", "F12");
    dw_button.of_add("入账", "ue_fk", "F4");
    dw_button.of_add("打印", "ue_print", "F8");
    dw_button.of_add();
    dw_button.of_add("导入订单", "ue_import", "F1");
    dw_button.of_add("查找", "ue_find", "F3");
    dw_button.of_add("刷新", "ue_refresh", "F5");
    dw_button.of_add();
    dw_button.of_add("关闭", "ue_close", "Esc");

    dw_1.getfocus += [this] { ii_win = 1; };
    dw_2.getfocus += [this] { ii_win = 2; };
    dw_2.belowlast += [this] { return beginLine(); };
    dw_2.dwnkey += [this](long code, long) { return code == Keyboard::Enter && goOn(dw_2); };
    dw_1.dwnkey += [this](long code, long flags) {
        const LayoutObject* const field = std::as_const(dw_1).layout().find(dw_1.GetColumnName());
        if (code == Keyboard::Delete && field && field->edit.kind == EditStyle::List) {
            TriggerEvent("ue_delete"); // the list would empty its field
            return true;
        }
        return code == Keyboard::Tab && flags == 0 && isLastField(dw_1) && goOn(dw_1);
    };
    dw_1.keyenter += [this] { return goOn(dw_1); }; // also with what an open list offers
    dw_1.rowfocuschanging += [this](long, long) { return leaveDocument(); };
}

void w_jh_class::open() {
    // Runs after open() has returned. ue_open() must come first, since it gives the DataWindows
    // the transaction with which ue_retrievedw1() reads.
    Script::post(this, [this] {
        ue_open();
        TriggerEvent("ue_zbs");
        ue_retrievedw1();
    });
}

void w_jh_class::ue_open() {
    for (u_dw* const dw : {&dw_1, &dw_2, &dw_time})
        dw->SetTransObject(sqlca);
}

void w_jh_class::ue_retrievedw1() { dw_1.Retrieve(firstDay, lastDay); }

long w_jh_class::closequery() {
    if (!isChanged())
        return 0;
    return offerSaving([this] { return ue_save(1) == 1; });
}

// What no control has used: while a cell is edited, Insert and Delete belong to its text.
void w_jh_class::key(long code, long) {
    // Delete means a line in the lines and a document in the headers; with neither in use it
    // beeps, so a stray key deletes no document.
    if (code == Keyboard::Delete && ii_win != 1)
        return ii_win == 2 ? ue_removeline() : Beep(5);
    static const std::map<long, const char*> commands = {
        {Keyboard::Esc, "ue_close"},  {Keyboard::Insert, "ue_insertdw1"}, {Keyboard::Delete, "ue_delete"},
        {Keyboard::F1, "ue_import"},  {Keyboard::F3, "ue_find"},          {Keyboard::F4, "ue_fk"},
        {Keyboard::F5, "ue_refresh"}, {Keyboard::F7, "ue_kucun"},         {Keyboard::F8, "ue_print"},
        {Keyboard::F12, "ue_save"},
    };
    if (const auto found = commands.find(code); found != commands.end())
        TriggerEvent(found->second);
}

// Whatever isn't saved yet is asked for first; then the event comes again.
void w_jh_class::ue_find() {
    // Saved or given up, the event is posted again and then finds nothing changed; when the user
    // stays, it ends here.
    if (isChanged()) {
        if (leaveDocument() == 0)
            PostEvent("ue_find");
        return;
    }
    // Remembered now, because backToStored() throws the new row away and isStored() would then
    // answer for another document.
    const bool isBegun = !isStored();
    if (isBegun) // nobody looks for an empty one
        backToStored();
    {
        Search search(&dw_1); // given up, the documents found before stay alone
        dw_1.SetFilter("");
        ue_retrievedw1();
        ue_prefind();
        OpenWithParm("w_query", istr_query, this);
        // An answer keeps the result and leaves; without one, search ends with its block before
        // ue_f_insert() starts a new document.
        if (!Message.StringParm.isEmpty())
            return search.keep();
    }
    if (isBegun) // it waits again
        ue_f_insert(true);
}

void w_jh_class::ue_refresh() {
    if (isChanged())
        leaveDocument(); // reads them, too
    else
        TriggerEvent("ue_retrievedw1");
}

long w_jh_class::leaveDocument() {
    if (!isChanged())
        return 0;
    if (offerSaving([this] { return ue_save(1) == 1; }, 1, "提示") == 1)
        return 1;
    // After a save that worked nothing is changed any more, so this is the answer No. Unfinished
    // typing is dropped first, then the marks of modification, so that isChanged() turns false.
    if (isChanged()) { // given up; a new one stays new
        dw_1.undoTyping();
        dw_2.undoTyping();
        dw_1.SetItemStatus(dw_1.GetRow(), 0, Buffer::Primary, NotModified);
        dw_2.ResetUpdate();
        // Posted, because this may run inside rowfocuschanging, where reading would replace the
        // rows under the move.
        PostEvent("ue_retrievedw1");
    }
    return 0;
}

// Lines -------------------------------------------------------------------------------------------------

bool w_jh_class::awaitLine() {
    // Needs a document, lines open to entry and a last line that is no longer empty, so a second
    // call adds no second empty line.
    const bool isMissing =
        dw_1.GetRow() > 0 && !dw_2.isEditProtected() && dw_2.GetItemStatus(dw_2.RowCount(), 0) != New;
    return isMissing && dw_2.InsertRow(0) > 0;
}

void w_jh_class::ue_insertdw2(bool) {
    if (!acceptTyped(dw_2)) // it may make the last line one of its own
        return;
    awaitLine();
    if (!dw_2.isEditProtected())
        dw_2.enterRow(dw_2.RowCount());
}

bool w_jh_class::beginLine() {
    const bool isBegun = awaitLine();
    if (isBegun)
        dw_2.enterRow(dw_2.RowCount());
    return isBegun;
}

bool w_jh_class::goOn(u_dw& dw) {
    if (&dw == &dw_1 && isLastField(dw)) {
        if (dw.AcceptText() != 1) // what an open list offers, too
            return true;
        dw_2.SetFocus();
        dw_2.bringIntoView(dw_2.GetRow(), dw_2.GetColumnName());
    } else {
        // For dw_1 this is reached only outside the last field, so its dwnkey script doesn't take
        // this Tab for a step to the lines.
        Send(Handle(dw), 256, Keyboard::Tab); // before the next key
    }
    return true;
}

// Saving ------------------------------------------------------------------------------------------------

void w_jh_class::ue_presave() {
    const String code = dw_1.GetItemString(dw_1.GetRow(), "yw_code");
    // Setting the code in the empty last line would mark it as modified, so lines without changes
    // are left alone.
    for (long row = 1; row <= dw_2.RowCount(); ++row)
        if (isModified(dw_2.GetItemStatus(row, 0)))
            dw_2.SetItem(row, "yw_code", code);
}

void w_jh_class::ue_sum() {
    Decimal total;
    // A line without sl or dj counts as zero: 2 × 15 and 3 × null make 30.
    for (long row = 1; row <= dw_2.RowCount(); ++row)
        total += orZero(dw_2.GetItemDecimal(row, "sl") * dw_2.GetItemDecimal(row, "dj"));
    dw_1.SetItem(dw_1.GetRow(), "zje", total);
}

// Deleting ----------------------------------------------------------------------------------------------

void w_jh_class::ue_deletedw1() {
    const long row = dw_1.GetRow();
    if (row < 1 || !isYes("提示", "真的要删除" + documentName() + "和它的全部明细吗?"))
        return;
    const String code = dw_1.GetItemString(row, "yw_code");
    const auto from = [](const DataStore& dw) {
        return "delete from " + dw.definition()->updateTable + " where yw_code = ?";
    };
    bool wasStored = false;
    const Posted deleted = post(sqlca, [&](Posting& posting) {
        wasStored = isStored(); // which is known by now, whatever became of the answer to its save
        if (!wasStored)
            return;
        // The checks come before the deletes, and the lines go before their header; all of it is
        // one posting, whose failure is told below.
        posting.requireAsRead(dw_1, row);
        posting.requireAsRead(dw_2, "yw_code", code);
        requireDeletable(posting);
        posting.tryExecute(from(dw_2), {code});
        posting.execute(from(dw_1), {code});
    });
    if (!deleted) {
        MessageBox("提示", "数据删除失败: " + deleted.why, Icon::StopSign);
        readStored();
        return;
    }
    // The lines are emptied before the header row goes, since changes left in them would make
    // rowfocuschanging ask about saving.
    dw_2.Reset();
    if (!wasStored)
        return backToStored();
    dw_1.DeleteRow(row); // which brings the lines of the next one
    // The row is gone from the database already; without this a later update would try to delete
    // it again, and isChanged() would stay true.
    dw_1.ResetUpdate();
}

void w_jh_class::backToStored() {
    dw_1.Reset();
    ue_retrievedw1();
}

void w_jh_class::ue_removeline() {
    if (dw_2.isNewRow(dw_2.GetRow()))
        ue_deletedw2();
    else
        TriggerEvent("ue_deletedw2");
}

void w_jh_class::ue_deletedw2() {
    if (dw_2.GetRow() < 1 || dw_2.isEditProtected())
        return;
    if (dw_2.GetItemStatus(dw_2.GetRow(), 0) == New && !dw_2.isEditing()) { // it waits below the one just entered
        MessageBox("提示", "这是空行，不会保存。要删除其它行，请先选中它。");
        return;
    }
    const String part = dw_2.GetItemString(dw_2.GetRow(), "pjmc");
    const QString which = part.isEmpty() ? "" : "\n" + part.text();
    if (!isYes("提示", "真的要删除这一行吗?" + which))
        return;
    dw_2.undoTyping(); // it goes with the line, right or wrong
    // Asked after the line's typing is dropped and before DeleteRow(), which is a change itself:
    // the test below must know of other changes.
    const bool waits = isChanged();
    const int top = dw_2.verticalScrollBar()->value();
    dw_2.DeleteRow(0);
    awaitLine();
    dw_2.startRow(dw_2.RowCount()); // what is typed next replaces none of the others
    dw_2.verticalScrollBar()->setValue(top);
    if (!waits && dw_2.DeletedCount() > 0)
        ue_save(1); // refused, it waits with what comes next
}

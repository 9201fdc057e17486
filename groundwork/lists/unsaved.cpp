/*
 * Brings unsaved changes together with what is stored now. The changes are collected with the
 * values they were made on, the rows are replaced by the stored ones, and each change is put back
 * where nobody else has touched the same value. Names of the records where that failed go back to
 * the caller, and from there into a message. For forms, a record that no longer exists is told
 * apart from one that couldn't be read.
 */
#include "groundwork/lists/unsaved.h"

#include "runtime/window/messagebox.h"

#include <algorithm>

// Its code and name: the first two texts that aren't chosen from a list. Only rows that are shown elsewhere are named
// by what isn't on screen.
QString nameOf(const DataStore& rows, long row) {
    const auto& columns = rows.definition()->columns;
    QStringList shown, all;
    for (int column = 1; column <= int(columns.size()); ++column) {
        const LayoutObject* const field = rows.layout().find('#' + QString::number(column));
        const bool isChosen = field && field->edit.kind == EditStyle::List && !field->edit.typing;
        if (columns[size_t(column) - 1].valueType() != Any::StringType || isChosen ||
            rows.GetItemString(row, column).isEmpty())
            continue;
        all << rows.GetItemString(row, column).text();
        if (field && field->visible.isTrue(rows.context(), row))
            shown << all.last();
    }
    // With "A01", "Red" and "large" on screen, the name is "A01 Red". Texts that aren't on screen
    // count only if none is. The answer is empty if the row has no such text.
    return (shown.isEmpty() ? all : shown).mid(0, 2).join(' ');
}

namespace {
struct Value {
    int column;
    bool isChanged;
    Any before, now;
};
struct Change {
    Record record; // of a stored row
    QString name;
    bool isDeleted, isCurrent;
    std::vector<Value> values;
};

// Values are compared by their text, so a number and a string that read alike are the same.
bool isSame(const Any& one, const Any& other) { return one.toString().text() == other.toString().text(); }

// Expects that no filter hides rows, since it goes through the primary buffer only. It leaves the
// deleted rows standing there, so the caller has to replace all rows afterwards.
std::vector<Change> changesOf(DataStore& rows) {
    const long shown = rows.RowCount();
    // Deleted rows are moved behind the others, where the same calls can read them. With 5 rows
    // shown and 2 deleted, rows 6 and 7 are the deleted ones.
    rows.RowsMove(1, rows.DeletedCount(), Buffer::Delete, rows, shown + 1, Buffer::Primary);
    std::vector<Change> changes;
    for (long row = 1; row <= rows.RowCount(); ++row) {
        const bool isDeleted = row > shown;
        if (!isDeleted && !isModified(rows.GetItemStatus(row, 0)))
            continue;
        Change change{rows.record(row), nameOf(rows, row), isDeleted, row == rows.GetRow(), {}};
        // The values are copied with their originals, because the rows they come from are about to
        // be replaced.
        for (int column = 1; column <= int(rows.definition()->columns.size()); ++column)
            change.values.push_back({column, rows.GetItemStatus(row, column) == DataModified,
                                     rows.at(row, column, Buffer::Primary, true), rows.at(row, column)});
        changes.push_back(change);
    }
    return changes;
}

void insert(DataStore& rows, const Change& change) {
    const long row = rows.InsertRow();
    for (const Value& value : change.values)
        rows.SetItem(row, value.column, value.now);
    if (change.isCurrent)
        rows.ScrollToRow(row);
}

// What to tell when somebody else was quicker; not every record has a name.
std::optional<QString> putBack(DataStore& rows, const Change& change) {
    // Without a key the record was never stored, so there is nothing to compare it with.
    if (change.record.key.empty()) {
        insert(rows, change);
        return {};
    }
    // A card's record is the one it asked for, also where its key names all columns and somebody has changed one.
    const bool isAskedFor =
        rows.definition()->kind == Definition::Form && !rows.arguments().empty() && rows.RowCount() == 1;
    const long row = isAskedFor ? 1 : rows.rowOf(change.record);
    if (row == 0) {
        // Somebody else has deleted it too, which is what was wanted.
        if (change.isDeleted)
            return {};
        insert(rows, change);
        return change.name + "（已被删除，再次保存会重新存入）";
    }
    bool isFirst = true;
    for (const auto& [column, isChanged, before, now] : change.values) {
        const bool isStored = rows.definition()->columns[size_t(column) - 1].written;
        if (change.isDeleted ? !isStored : !isChanged) // what is only shown may have been filled in here
            continue;
        // If 10 was changed to 12 here, a stored 10 becomes 12 and a stored 12 is left alone. A
        // stored 15 stays, and the record is named. Other columns of the same row are still put
        // back.
        const Any stored = rows.at(row, column);
        if (!isSame(stored, before) && !isSame(stored, now))
            isFirst = false;
        else if (!change.isDeleted && !isSame(stored, now))
            rows.SetItem(row, column, now);
    }
    // A deletion is repeated only if no written column holds a foreign value; otherwise the row
    // stays and is named.
    if (change.isDeleted && isFirst)
        rows.DeleteRow(row);
    return isFirst ? std::nullopt : std::optional(change.name);
}
} // namespace

std::optional<QStringList> readUnderChanges(DataStore& rows, const std::vector<Any>& arguments) {
    // This comes before any change to the rows, so that giving up here leaves them as they were.
    const auto stored = rows.readAside(arguments);
    const bool isForm = rows.definition()->kind == Definition::Form;
    if (!stored || (isForm && stored->RowCount() < 1))
        return std::nullopt;
    // The current record is noted before the filter is lifted, as row numbers change from then on.
    // Lifting it also brings changed rows into view that it was hiding.
    const Record current = rows.record(rows.GetRow());
    const QString filter = rows.filterCriteria();
    rows.SetFilter("");
    rows.Filter();
    const std::vector<Change> changes = changesOf(rows);
    rows.takeRows(*stored);
    QStringList outdone;
    for (const Change& change : changes)
        if (const auto name = putBack(rows, change))
            outdone << *name;
    // The filter comes back only after the changes, since it has to judge the values as they are
    // now.
    if (!filter.isEmpty()) {
        rows.SetFilter(filter);
        rows.Filter();
    }
    if (const long row = rows.rowOf(current); row != rows.GetRow())
        rows.SetRow(row);
    return outdone;
}

// The reset keeps the next save from deleting again what is gone. Marked as NewModified, a row is
// then inserted rather than updated.
void storeAnew(DataStore& rows) {
    rows.ResetUpdate(); // with what was deleted
    for (long row = 1; row <= rows.RowCount(); ++row)
        if (rows.GetItemStatus(row, 0) != New) // untouched ones stay out
            rows.SetItemStatus(row, 0, Buffer::Primary, NewModified);
}

void tellOutdone(const std::optional<QStringList>& names) {
    if (!names || names->isEmpty())
        return;
    // Whether there is anything to tell was decided before the nameless records are taken out. If
    // only such records are concerned, the general text appears.
    QStringList named = *names;
    named.removeAll("");
    MessageBox("提示", named.isEmpty() ? "资料已在别处修改，请核对。"
                                       : "以下资料已在别处修改或删除，请核对：\n" + named.join("\n"));
}

// Reads once more to find the reason: a reading that succeeds without a row means the record is
// gone, while a failed one gives no answer about that.
void tellMissing(const DataStore& form) {
    const auto stored = form.readAside(form.arguments());
    const bool isGone = stored && stored->RowCount() == 0;
    MessageBox("提示", isGone ? "这条记录已不存在，可能已被其他用户删除。" : "这条记录没有读出来，请再打开一次。");
}

void followStored(DataStore& form) {
    // For a form whose record is gone this changes and tells nothing, so the content is still
    // there for the steps below. A new record was never stored and can't have been deleted, hence
    // the way out before the second reading.
    tellOutdone(readUnderChanges(form));
    if (form.isNewRow(form.GetRow()))
        return;
    if (const auto stored = form.readAside(form.arguments()); !stored || stored->RowCount() > 0)
        return;
    storeAnew(form);
    MessageBox("提示", "这条记录已被其他用户删除。您的内容还在屏幕上，如仍需要，请再次保存。");
}

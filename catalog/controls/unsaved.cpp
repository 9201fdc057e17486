/*
 * Reads a DataStore again without losing edits that aren't saved. A trial copy is read first; then
 * the edits are gathered with their old and new values, the rows are retrieved afresh, and putBack
 * applies each edit to them. Gathering must come before the retrieve, which replaces the rows the
 * edits stand in.
 */
#include "catalog/controls/unsaved.h"

#include "runtime/window/messagebox.h"

namespace {
struct Value {
    int column;
    Any before, now;
};
struct Change {
    Record record; // of a stored row
    QString name;
    bool isDeleted;
    std::vector<Value> values;
};

// Values of different types count as the same when their texts are alike.
bool isSame(const Any& one, const Any& other) { return one.toString().text() == other.toString().text(); }

// The value before the edit, which the last argument asks for. Columns count from 1, the vector
// from 0.
Any original(const DataStore& rows, long row, int column) {
    switch (rows.definition()->columns[size_t(column) - 1].valueType()) {
    case Any::StringType:
        return rows.GetItemString(row, column, Buffer::Primary, true);
    case Any::LongType:
        return rows.GetItemNumber(row, column, Buffer::Primary, true);
    case Any::DateType:
        return rows.GetItemDate(row, column, Buffer::Primary, true);
    case Any::DateTimeType:
        return rows.GetItemDateTime(row, column, Buffer::Primary, true);
    default:
        return rows.GetItemDecimal(row, column, Buffer::Primary, true);
    }
}

std::vector<Change> changesOf(DataStore& rows, const QString& name) {
    const long shown = rows.RowCount();
    // Deleted rows go behind the shown ones, so that one loop reaches both: with 10 shown and 2
    // deleted, rows 11 and 12 are deletions.
    rows.RowsMove(1, rows.DeletedCount(), Buffer::Delete, rows, shown + 1, Buffer::Primary);
    std::vector<Change> changes;
    for (long row = 1; row <= rows.RowCount(); ++row) {
        const bool isDeleted = row > shown;
        if (!isDeleted && !isModified(rows.GetItemStatus(row, 0)))
            continue;
        Change change{rows.record(row), rows.GetItemString(row, name).text(), isDeleted, {}};
        // A deletion takes every column along, so that putBack notices a change elsewhere in any
        // of them.
        for (int column = 1; column <= int(rows.definition()->columns.size()); ++column)
            if (isDeleted || rows.GetItemStatus(row, column) == DataModified)
                change.values.push_back({column, original(rows, row, column), rows.at(row, column)});
        changes.push_back(change);
    }
    return changes;
}

// False when somebody else was quicker.
bool putBack(DataStore& rows, const Change& change) {
    if (change.record.key.empty()) {
        const long row = rows.InsertRow();
        for (const Value& value : change.values)
            rows.SetItem(row, value.column, value.now);
        return true;
    }
    const long row = rows.rowOf(change.record);
    // The row is gone: a deletion has what it wanted, an edit is outdone.
    if (row == 0)
        return change.isDeleted;
    bool isFirst = true;
    for (const auto& [column, before, now] : change.values) {
        const Any stored = rows.at(row, column);
        // After an edit from 5 to 7, a stored 5 takes the 7, a stored 7 needs nothing, and a
        // stored 6 stays and gets the record reported. The loop goes on, so the row's other
        // columns still get their edits.
        if (!isSame(stored, before) && !isSame(stored, now))
            isFirst = false;
        else if (!change.isDeleted && !isSame(stored, now))
            rows.SetItem(row, column, now);
    }
    if (change.isDeleted && isFirst)
        rows.DeleteRow(row);
    return isFirst;
}
} // namespace

std::optional<QStringList> readUnderChanges(DataStore& rows, const QString& name) {
    DataStore stored(rows.dataObject());
    stored.SetTransObject(sqlca);
    if (stored.retrieve(rows.arguments()) < 0) // rather nothing new than what isn't saved yet lost
        return std::nullopt;
    const std::vector<Change> changes = changesOf(rows, name);
    rows.retrieve(rows.arguments());
    QStringList outdone;
    for (const Change& change : changes)
        if (!putBack(rows, change))
            outdone << change.name;
    return outdone;
}

void tellOutdone(const std::optional<QStringList>& names) {
    if (names && !names->isEmpty())
        MessageBox("提示", "以下资料已在别处修改或删除，现在显示的是那里保存的内容，请核对：\n" + names->join("\n"));
}

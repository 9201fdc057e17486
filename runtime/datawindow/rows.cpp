/*
 * Keeps the current row and column of each store right while the rows it may share change. Such a
 * change goes through changeRows: it alters the row set, lets every sharing store find its record
 * again, tells them of the change and then raises the focus events. Moves are gathered in rowMoved
 * and cellMoved, so several steps of one change end in one event. Positions are remembered as
 * slots, because row numbers shift.
 */
#include "runtime/datawindow/state.h"
#include "runtime/values/clock.h"

#include <algorithm>

// The flags are only added to here, never cleared, so a pending move stays pending even if a later
// step leads back to the first row.
void DataStore::State::standOn(long row, int newColumn) {
    const Slot now = rows->slot(row, Buffer::Primary);
    rowMoved |= now != record;
    cellMoved |= now != record || newColumn != column;
    record = now;
    current = now == RowSet::none ? 0 : row;
    isAstray = isAstray && current == 0;
    column = newColumn;
}

void DataStore::State::changeRows(const std::function<void(RowSet&)>& change, Change kind) {
    const auto common = rows;
    change(*common);
    const auto stores = common->stores;
    // All stores find their record before the first is told, so none is notified while another
    // still has an old position.
    for (DataStore* sharing : stores)
        sharing->state->findRecord();
    for (DataStore* sharing : stores)
        sharing->changed(kind);
    raiseMoves();
}

// A hidden record gives way to the next shown one behind it, or to the last row; a removed one to
// whatever now has its number. Of 5 rows, deleting row 3 leaves the focus on 3, deleting row 5
// moves it to 4. Without rows the result is 0.
void DataStore::State::findRecord() {
    if (edit.pending && !rows->isAlive(edit.record))
        endEdit();
    if (isAstray)
        return standOn(0, column);
    const long count = static_cast<long>(rows->rows(Buffer::Primary).size());
    long row = rows->rowOf(record, current);
    if (row == 0 && record != RowSet::none && rows->isAlive(record))
        row = rows->placeOfHidden(record);
    else if (row == 0)
        row = std::max(current, 1L);
    if (row == 0 || row > count)
        row = count;
    standOn(row, column);
}

// Slot numbers start again at 0 after a clear, so an edit, selection or record kept from before
// would point at an unrelated row. That is why every sharing store forgets them here.
void DataStore::State::dropRows() {
    for (DataStore* sharing : rows->stores) {
        State& state = *sharing->state;
        state.endEdit();
        state.selected.clear();
        // Noted here because, if no rows follow, standOn compares none with none and would miss
        // the move.
        state.rowMoved |= state.record != RowSet::none;
        state.record = RowSet::none;
        state.current = 0;
        state.isAstray = false;
    }
    rows->clear();
}

// Scripts may move on, take rows away or end a share while others still wait for their event.
void DataStore::State::raiseMoves() {
    const auto common = rows;
    auto stores = common->stores;
    std::stable_partition(stores.begin(), stores.end(), [&](DataStore* sharing) { return sharing == &store; });
    for (const auto raise : {&State::raiseRowMove, &State::raiseCellMove}) {
        for (DataStore* sharing : stores) {
            if (std::find(common->stores.begin(), common->stores.end(), sharing) != common->stores.end())
                (*sharing->state.*raise)();
        }
    }
}

void DataStore::State::raiseRowMove() {
    // Cleared before the event, so that a script which moves on from within it doesn't get the
    // same move twice.
    if (!std::exchange(rowMoved, false))
        return;
    if (current > 0)
        store.rowfocuschanged(current);
    else
        store.emptied();
}

void DataStore::State::raiseCellMove() {
    if (std::exchange(cellMoved, false) && current > 0 && column > 0)
        store.itemfocuschanged(current, describe(column));
}

long DataStore::RowCount() const { return static_cast<long>(state->rows->rows(Buffer::Primary).size()); }
long DataStore::FilteredCount() const { return static_cast<long>(state->rows->rows(Buffer::Filter).size()); }
long DataStore::DeletedCount() const { return static_cast<long>(state->rows->rows(Buffer::Delete).size()); }
long DataStore::ModifiedCount() const { return state->rows->modifiedCount(); }
long DataStore::GetRow() const { return state->current; }

// The row is looked up again after scripts have run; -1 means that it has left the primary buffer,
// or that rowfocuschanging returned 1. Setting the present row again gives 1 without that event.
long DataStore::SetRow(long row) {
    if (row < 1 || row > RowCount())
        return -1;
    const Record wanted = record(row); // scripts may sort, or read anew
    if (AcceptText() != 1)
        return -1;
    row = rowOf(wanted);
    if (row > 0 && row != GetRow()) {
        if (rowfocuschanging(GetRow(), row) == 1)
            return -1;
        row = rowOf(wanted);
    }
    if (row == 0)
        return -1;
    state->standOn(row, state->column);
    changed(Change::Current, row);
    state->raiseMoves();
    return 1;
}

long DataStore::ScrollToRow(long row) { return SetRow(row); }
long DataStore::ScrollNextRow() { return SetRow(std::min(GetRow() + 1, RowCount())); }
long DataStore::ScrollPriorRow() { return SetRow(std::max(GetRow() - 1, 1L)); }

long DataStore::InsertRow(long before) {
    if (!definition() || before < 0 || before > RowCount() + 1 || AcceptText() != 1)
        return -1;
    state->filledByScript = true;
    if (before == 0 || before > RowCount())
        before = RowCount() + 1;
    state->changeRows([&](RowSet& rows) {
        const Slot slot = rows.append();
        for (int column = 1; column <= static_cast<int>(rows.columns.size()); ++column) {
            const Definition::Column& wanted = definition()->columns[column - 1];
            const bool isClock = wanted.initialKind != Definition::Column::Value;
            const Any value = isClock ? Any(DateTime(Clock::workstation())) : wanted.initial;
            // Set directly and not through write, so the row stays New instead of becoming
            // NewModified. A value that can't be converted becomes null.
            if (!value.isNull())
                rows.columns[column - 1].set(slot, convert(wanted, value).value_or(Any()));
        }
        rows.insert(slot, before);
    });
    return before;
}

long DataStore::DeleteRow(long row) {
    if (row == 0)
        row = GetRow();
    const Slot slot = state->rows->slot(row, Buffer::Primary);
    if (slot == RowSet::none)
        return -1;
    state->changeRows([&](RowSet& rows) { rows.discard(slot); });
    return 1;
}

long DataStore::Reset() {
    state->filledByScript = true;
    state->changeRows([&](RowSet&) { state->dropRows(); });
    return 1;
}

namespace {
// Slots are collected up front because row numbers shift once rows move. The bounds are lenient:
// from 0 to 9 in 3 rows gives rows 1 to 3.
std::vector<Slot> slotsBetween(const RowSet& rows, long from, long to, Buffer buffer) {
    std::vector<Slot> records;
    for (long row = std::max(from, 1L); row <= to && rows.slot(row, buffer) != RowSet::none; ++row)
        records.push_back(rows.slot(row, buffer));
    return records;
}
} // namespace

long DataStore::RowsCopy(long from, long to, Buffer source, DataStore& target, long before, Buffer targetBuffer) {
    const auto records = slotsBetween(*state->rows, from, to, source);
    if (records.empty() || !state->rows->isLike(*target.state->rows))
        return -1;
    target.state->filledByScript = true;
    target.state->changeRows([&](RowSet& rows) {
        for (const Slot original : records) {
            const Slot copy = rows.append();
            for (int column = 1; column <= static_cast<int>(rows.columns.size()); ++column)
                rows.columns[column - 1].set(copy, state->rows->value(original, column));
            rows.setStatus(copy, NewModified);
            // Counting up keeps the order: two rows copied before row 2 land on 2 and 3. With 0
            // each goes to the end.
            rows.insert(copy, before > 0 ? before++ : 0, targetBuffer);
        }
    });
    return 1;
}

long DataStore::RowsMove(long from, long to, Buffer source, DataStore& target, long before, Buffer targetBuffer) {
    if (!state->acceptAll())
        return -1;
    const auto records = slotsBetween(*state->rows, from, to, source);
    if (records.empty())
        return -1;
    if (!sharesRowsWith(target)) {
        if (RowsCopy(from, to, source, target, before, targetBuffer) != 1)
            return -1;
        // Taken out with remove and not discard, so the moved rows don't land in the source's
        // delete buffer.
        state->changeRows([&](RowSet& rows) {
            for (const Slot slot : records)
                rows.remove(slot);
        });
        return 1;
    }
    state->changeRows([&](RowSet& rows) {
        // The row that they come to stand before, itself not on the move.
        while (std::find(records.begin(), records.end(), rows.slot(before, targetBuffer)) != records.end())
            ++before;
        // The target is held as a slot and its row number worked out anew for each row, since
        // every removal shifts it. Moving rows 1 and 2 of a b c d before row 4 gives b c a d, then
        // c a b d, with d at row 3 both times.
        const Slot next = rows.slot(before, targetBuffer);
        const auto& there = rows.rows(targetBuffer);
        const auto place = [&] {
            return next == RowSet::none ? 0 : std::find(there.begin(), there.end(), next) - there.begin() + 1;
        };
        for (const Slot slot : records) {
            if (targetBuffer == Buffer::Delete) {
                rows.discard(slot);
            } else if (source == Buffer::Primary && targetBuffer == Buffer::Filter) {
                // Unlike remove and insert, hide leaves the row's place in the overall order as it
                // was.
                rows.hide(slot, place());
            } else {
                rows.remove(slot);
                rows.insert(slot, place(), targetBuffer);
            }
        }
    });
    return 1;
}

long DataStore::SelectRow(long row, bool selected) {
    if (row < 0 || row > RowCount())
        return -1;
    const auto& shown = state->rows->rows(Buffer::Primary);
    // Marks go by slot, so they follow a row through sorting. The vector grows only as far as
    // needed, hence the bounds check in IsSelected.
    auto& marks = state->selected;
    for (long i = row == 0 ? 1 : row; i <= (row == 0 ? RowCount() : row); ++i) {
        if (marks.size() <= shown[i - 1])
            marks.resize(shown[i - 1] + 1);
        marks[shown[i - 1]] = selected;
    }
    changed(Change::Selection, row);
    return 1;
}

bool DataStore::IsSelected(long row) const {
    const Slot slot = state->rows->slot(row, Buffer::Primary);
    return slot != RowSet::none && slot < state->selected.size() && state->selected[slot];
}

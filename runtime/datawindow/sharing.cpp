/*
 * Lets several stores show one RowSet, whose first store is its owner. A store that leaves goes on
 * with empty rows of its own or joins those of another store; when the owner leaves, the others
 * get empty rows, too. Slots have a meaning only within one RowSet, so typed text and selection
 * are dropped with each switch.
 */
#include "runtime/datawindow/state.h"

#include <algorithm>

void DataStore::State::beginOwnRows() {
    rows = std::make_shared<RowSet>(definition ? definition->columns : std::vector<Definition::Column>());
    rows->stores.push_back(&store);
    endEdit();
    selected.clear();
    if (definition)
        store.SetSort(definition->sort);
    standOn(0, column);
}

void DataStore::State::leaveRows() {
    if (!rows)
        return;
    const auto left = std::exchange(rows, nullptr);
    const bool areOwn = left->stores.front() == &store;
    std::erase(left->stores, &store);
    if (!areOwn)
        return;
    for (DataStore* other : std::exchange(left->stores, {})) {
        other->state->beginOwnRows();
        other->changed(Change::Rows);
    }
}

void DataStore::State::notify(Change change, long row) {
    // A copy, since a handler may change who shares the rows while the loop runs.
    const auto stores = rows->stores;
    for (DataStore* sharing : stores)
        sharing->changed(change, row);
}

long DataStore::ShareData(DataStore& secondary) {
    if (sharesRowsWith(secondary))
        return 1;
    if (!state->rows->isLike(*secondary.state->rows))
        return -1;
    secondary.state->filledByScript = true;
    secondary.state->leaveRows();
    secondary.state->rows = state->rows;
    if (secondary.state->definition == state->definition)
        secondary.state->arguments = state->arguments; // headings tell what the rows were asked for
    // Added at the end, so the owner stays first even when this store is itself a sharing one.
    state->rows->stores.push_back(&secondary);
    secondary.state->endEdit();
    secondary.state->selected.clear();
    secondary.state->standOn(RowCount() > 0 ? 1 : 0, secondary.state->column);
    secondary.changed(Change::Rows);
    secondary.state->raiseMoves();
    return 1;
}

long DataStore::ShareDataOff() {
    const auto rows = state->rows;
    if (rows->stores.front() != this) {
        state->leaveRows();
        state->beginOwnRows();
        changed(Change::Rows);
        return 1;
    }
    // Copied because each call takes its store out of the common list.
    const std::vector<DataStore*> others(rows->stores.begin() + 1, rows->stores.end());
    for (DataStore* other : others)
        other->ShareDataOff();
    return 1;
}

bool DataStore::sharesRowsWith(const DataStore& other) const { return state->rows == other.state->rows; }

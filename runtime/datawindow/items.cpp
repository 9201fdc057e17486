/*
 * Reads and writes single items of a DataStore, addressed by row, column and buffer. The typed
 * getters fetch through State::itemOf, which also answers for computed fields, and check the type
 * with require; writes go through State::write, which converts, stores, ends competing edits and
 * notifies. The functions with PowerBuilder names report a missing row by null, NotModified or -1,
 * whereas at and set throw a Fault. Rows and columns count from 1, and column 0 means that none
 * was found.
 */
#include "runtime/datawindow/state.h"

#include <algorithm>

namespace {
// Null passes whatever the type, so a getter can hand on a null item. The result refers to the
// argument, which has to outlive its use; the getters keep it in a local variable.
const Any& require(bool rightType, const Any& value, const ColumnName& column) {
    if (!value.isNull() && !rightType)
        throw Fault("the type of column '" + (column.number ? QString::number(column.number) : column.name) +
                    "' doesn't match the way it is read");
    return value;
}
} // namespace

int DataStore::State::columnOf(const ColumnName& name) const {
    if (!definition)
        return 0;
    // "#3" is resolved like the number 3, including the range check. A name takes precedence over
    // a number.
    if (name.name.startsWith(u'#'))
        return columnOf(name.name.mid(1).toInt());
    if (!name.name.isEmpty())
        return definition->column(name.name);
    return name.number >= 1 && name.number <= static_cast<int>(definition->columns.size()) ? name.number : 0;
}

int DataStore::State::columnOrFault(const ColumnName& name) const {
    if (!definition)
        throw Fault("the control has no DataWindow object");
    const int column = columnOf(name);
    if (column == 0)
        throw Fault("there is no column '" + (name.number ? QString::number(name.number) : name.name) + "' in " +
                    definition->name);
    return column;
}

Any DataStore::State::itemOf(long row, const ColumnName& name, Buffer buffer, bool original) const {
    const int column = columnOf(name);
    // No column has this name, so it may be a computed field. If it isn't one either,
    // columnOrFault throws the fitting message. Computed values exist just for rows of the primary
    // buffer, and `original` makes no difference to them.
    if (column == 0) {
        const LayoutObject* object = layout.find(name.name);
        if (!object || object->kind != LayoutObject::Compute)
            columnOrFault(name);
        return buffer == Buffer::Primary && row >= 1 && row <= store.RowCount() ? store.computed(row, name.name)
                                                                                : Any();
    }
    const Slot slot = rows->slot(row, buffer);
    // A missing row yields null, which require lets through; callers that must tell it from a null
    // item use at().
    if (slot == RowSet::none)
        return Null;
    return original ? rows->original(slot, column) : rows->value(slot, column);
}

String DataStore::GetItemString(long row, const ColumnName& column, Buffer buffer, bool original) const {
    const Any value = state->itemOf(row, column, buffer, original);
    return require(value.type() == Any::StringType, value, column).toString();
}

Long DataStore::GetItemNumber(long row, const ColumnName& column, Buffer buffer, bool original) const {
    const Any value = state->itemOf(row, column, buffer, original);
    // An amount would lose its decimals here; only whole results of computed fields may pass.
    const bool isWhole =
        value.type() == Any::LongType ||
        (Any::isNumber(value.type()) && state->columnOf(column) == 0 && value.toDecimal() == Int(value.toDecimal()));
    return require(isWhole, value, column).toLong();
}

Decimal DataStore::GetItemDecimal(long row, const ColumnName& column, Buffer buffer, bool original) const {
    const Any value = state->itemOf(row, column, buffer, original);
    return require(Any::isNumber(value.type()), value, column).toDecimal();
}

Date DataStore::GetItemDate(long row, const ColumnName& column, Buffer buffer, bool original) const {
    const Any value = state->itemOf(row, column, buffer, original);
    return require(Any::isDate(value.type()), value, column).toDate();
}

DateTime DataStore::GetItemDateTime(long row, const ColumnName& column, Buffer buffer, bool original) const {
    const Any value = state->itemOf(row, column, buffer, original);
    return require(Any::isDate(value.type()), value, column).toDateTime();
}

Any DataStore::at(long row, const ColumnName& column, Buffer buffer, bool original) const {
    // The row is checked first because itemOf would return null for a missing one.
    if (state->rows->slot(row, buffer) == RowSet::none)
        throw Fault(QString("there is no row %1 in %2").arg(row).arg(dataObject()));
    return state->itemOf(row, column, buffer, original);
}

// Returns 1, or -1 with nothing changed if the row or column is missing or the value can't be
// converted. The slot decides which record is written; `row` is just passed on to the
// notification.
long DataStore::State::write(Slot slot, int column, const Any& value, long row) {
    if (slot == RowSet::none || column == 0)
        return -1;
    const auto converted = convert(definition->columns[column - 1], value);
    if (!converted)
        return -1;
    rows->write(slot, column, *converted);
    // Stores that share these rows may each have an edit pending on this very cell. It is ended so
    // that the older input doesn't compete with the value just written.
    for (DataStore* sharing : rows->stores) {
        const Edit& typed = sharing->state->edit;
        if (typed.pending && typed.record == slot && typed.column == column)
            sharing->state->endEdit();
    }
    notify(Change::Items, row);
    return 1;
}

long DataStore::SetItem(long row, const ColumnName& column, const Any& value) {
    return state->write(state->rows->slot(row, Buffer::Primary), state->columnOf(column), value, row);
}

void DataStore::set(long row, const ColumnName& column, const Any& value) {
    // The column is resolved once, and the number is used from there on. With row and column
    // checked beforehand, a failing SetItem comes down to the value, as the message says.
    const int number = state->columnOrFault(column);
    if (row < 1 || row > RowCount())
        throw Fault(QString("there is no row %1 in %2").arg(row).arg(dataObject()));
    if (SetItem(row, number, value) != 1)
        throw Fault("'" + value.toString().text() + "' is no value for column '" +
                    definition()->columns[number - 1].name + "'");
}

// Goes through at and set, so a missing row throws. Columns copied before a fault keep their new
// values.
void DataStore::copyRow(long from, long to) {
    for (int column = 1; column <= static_cast<int>(state->rows->columns.size()); ++column)
        set(to, column, at(from, column));
}

ItemStatus DataStore::GetItemStatus(long row, const ColumnName& column, Buffer buffer) const {
    const Slot slot = state->rows->slot(row, buffer);
    if (slot == RowSet::none)
        return NotModified;
    const int number = state->columnOf(column);
    // Column 0, or a name that leads to no column, addresses the status of the row as a whole;
    // SetItemStatus follows the same rule.
    return number == 0 ? state->rows->status(slot) : state->rows->status(slot, number);
}

long DataStore::SetItemStatus(long row, const ColumnName& column, Buffer buffer, ItemStatus status) {
    const Slot slot = state->rows->slot(row, buffer);
    if (slot == RowSet::none)
        return -1;
    if (const int number = state->columnOf(column))
        state->rows->setStatus(slot, number, status);
    else
        state->rows->setStatus(slot, status);
    state->notify(Change::Items, row);
    return 1;
}

// Skips the lookup by name and the type check of the getters above, so the caller must pass a
// valid column number, as for the three functions below.
Any DataStore::item(long row, int column) const {
    const Slot slot = state->rows->slot(row, Buffer::Primary);
    return slot == RowSet::none ? Any() : state->rows->value(slot, column);
}

Decimal DataStore::itemNumber(long row, int column) const {
    const Slot slot = state->rows->slot(row, Buffer::Primary);
    // Reads straight from the column's storage, where indexes start at 0; column 0 would reach
    // outside the vector.
    return slot == RowSet::none ? Decimal(Null) : state->rows->columns[column - 1].number(slot);
}

DateTime DataStore::itemMoment(long row, int column) const {
    const Slot slot = state->rows->slot(row, Buffer::Primary);
    return slot == RowSet::none ? DateTime(Null) : state->rows->columns[column - 1].moment(slot);
}

// Missing rows give nullopt. `room` is handed to the column as a buffer for the text, so keep it
// alive and unchanged while the view is in use.
std::optional<std::string_view> DataStore::itemText(long row, int column, std::string& room) const {
    const Slot slot = state->rows->slot(row, Buffer::Primary);
    return slot == RowSet::none ? std::nullopt : state->rows->columns[column - 1].utf8(slot, room);
}

// The counter belongs to the rows, so stores sharing them see the same one.
quint64 DataStore::version() const { return state->rows->version; }

/*
 * Carries an edit from the keyboard, a list or a script to the stored cell. type, propose, choose
 * and seek all end in State::wait, which keeps one pending edit with its record, column and text;
 * the row set isn't touched yet. AcceptText then has State::accept convert and check it, ask the
 * scripts and write it. SetColumn accepts before it moves, and acceptAll does so for the stores
 * that share the rows. endEdit drops a pending edit and reports that.
 */
#include "runtime/datawindow/state.h"
#include "runtime/values/format.h"
#include "runtime/values/functions.h"

#include <QScopedValueRollback>
#include <algorithm>

namespace {
// A number with more digits is a slip, such as a scanned barcode; sums of it would soon fit into no column.
bool isBeyondMost(const Definition::Column& column, const Any& value) {
    // The limit itself passes, 1000000000 doesn't, and the same holds below zero.
    static const Decimal most("999999999.99");
    return column.type == Schema::Amount && !value.isNull() && (value.toDecimal() > most || value.toDecimal() < -most);
}
} // namespace

// The smallest positive tab wins; of equal ones the first in the layout, as the comparison is
// strict. 0 means that no column field has a tab.
int DataStore::State::firstColumn() const {
    const LayoutObject* first = nullptr;
    for (const LayoutObject& object : layout.objects) {
        if (object.kind == LayoutObject::Column && object.tab > 0 && (!first || object.tab < first->tab))
            first = &object;
    }
    return first ? first->column : 0;
}

const LayoutObject* DataStore::State::fieldOf(int column) const {
    const auto field = std::find_if(layout.objects.begin(), layout.objects.end(), [&](const LayoutObject& object) {
        return object.kind == LayoutObject::Column && object.column == column;
    });
    return field == layout.objects.end() ? nullptr : &*field;
}

DwObject DataStore::State::describe(int column) const {
    return {definition->columns[column - 1].name, QStringLiteral("column"), {}, QStringLiteral("detail")};
}

long DataStore::SetColumn(const ColumnName& name) {
    const int column = state->columnOf(name);
    const LayoutObject* field = state->fieldOf(column);
    // AcceptText comes last, so a call that fails for another reason leaves the edit alone, and a
    // refused edit keeps the current column where it is.
    if (column == 0 || !field || field->tab <= 0 || AcceptText() != 1)
        return -1;
    state->standOn(GetRow(), column);
    changed(Change::Current, GetRow());
    state->raiseMoves();
    return 1;
}

int DataStore::GetColumn() const { return state->column; }
QString DataStore::GetColumnName() const {
    return state->column ? definition()->columns[state->column - 1].name : QString();
}

bool DataStore::isEnterable(long row, int column) const {
    const LayoutObject* field = state->fieldOf(column);
    // The protect expression needs a row to be calculated for, so it counts only from row 1 on;
    // the other conditions hold for the whole field.
    return field && field->tab > 0 && !field->edit.displayOnly && !layout().readOnly && !isEditProtected() &&
           !(row > 0 && field->protect.isSet() && field->protect.isTrue(*this, row));
}

void DataStore::setEditProtected(bool protect) {
    state->editProtected = protect;
    changed(Change::Layout);
}

bool DataStore::isEditProtected() const { return state->editProtected; }

void DataStore::State::endEdit() {
    // The edit is cleared before the change is reported, so whoever is told already finds none
    // pending.
    if (std::exchange(edit, {}).pending)
        store.changed(Change::Edit, current);
}

bool DataStore::isEditing() const { return state->edit.pending; }

QString DataStore::State::editText(Slot slot, int column) const {
    if (slot == RowSet::none || column == 0)
        return {};
    const Any value = rows->value(slot, column);
    const LayoutObject* field = fieldOf(column);
    if (field && (field->edit.kind == EditStyle::List || !field->edit.codes.empty()))
        return store.shownText(*field, value);
    if (field && field->edit.kind == EditStyle::Mask && value.type() != Any::StringType)
        return String(value, field->edit.mask).text();
    if (value.type() == Any::DateTimeType && value.toTime().time() == QTime(0, 0))
        return value.toDate().isNull() ? QString() : String(value.toDate()).text();
    return value.toString().text();
}

String DataStore::GetText() const {
    return isEditing() ? state->edit.text : state->editText(state->record, state->column);
}

void DataStore::State::wait(decltype(Edit::how) how, const QString& text, bool quietly) {
    if (record == RowSet::none || column == 0)
        return;
    // The record is kept instead of the row number, so the edit stays with its record when the row
    // moves.
    edit = {true, how, record, column, text};
    store.changed(Change::Edit, current);
    if (!quietly)
        store.editchanged(current, describe(column), text);
}

void DataStore::type(const QString& text) {
    const LayoutObject* field = state->fieldOf(state->column);
    state->wait(State::Edit::Typed, field && field->edit.upper ? Upper(text).text() : text);
}

void DataStore::propose(const QString& data, bool quietly) { state->wait(State::Edit::Chosen, data, quietly); }
void DataStore::seek(const QString& letters) { state->wait(State::Edit::Sought, letters); }

long DataStore::SetText(const String& text) {
    if (state->record == RowSet::none || state->column == 0)
        return -1;
    type(text.text());
    return 1;
}

void DataStore::choose(const QString& data) {
    propose(data);
    AcceptText();
}

void DataStore::undoTyping() {
    if (!isEditing())
        return;
    // A copy, because endEdit clears the state's own.
    const State::Edit undone = state->edit;
    // What was typed goes back to the text as the editor shows it, what was chosen to the stored
    // data itself, such as a code rather than its name.
    const QString stored = undone.how == State::Edit::Typed
                               ? state->editText(undone.record, undone.column)
                               : state->rows->value(undone.record, undone.column).toString().text();
    state->endEdit();
    editchanged(GetRow(), state->describe(undone.column), stored);
}

long DataStore::AcceptText() {
    // A script run by the acceptance may call AcceptText again; it gets 1 at once instead of
    // starting a second round.
    if (!isEditing() || state->accepting)
        return 1;
    const QScopedValueRollback accepting(state->accepting, true);
    const State::Edit typed = state->edit;
    if (state->accept(typed))
        return 1;
    // Comparing with the copy tells whether a script has put in another edit meanwhile, which must
    // neither be dropped nor reported as refused.
    if (typed.how != State::Edit::Typed && state->edit == typed) // it is no text that could be mended
        state->endEdit();
    else if (state->edit == typed)
        changed(Change::Refused, GetRow());
    return -1;
}

QString DataStore::State::dataOf(const Edit& typed) const {
    const LayoutObject* field = fieldOf(typed.column);
    return field && typed.how == Edit::Typed ? store.storedText(*field, typed.text) : typed.text;
}

std::optional<Any> DataStore::State::meant(const Edit& typed) const {
    const Definition::Column& column = definition->columns[typed.column - 1];
    const QString data = dataOf(typed);
    auto value = convert(column, data);
    const bool isWhole = column.type == Schema::Integer;
    // For an integer column 2.5 converts to a whole number, which differs from 2.5, so the input
    // counts as not understood.
    if (isWhole && value && value->toDecimal() != Decimal(data)) // a script may round, the user is asked
        value.reset();
    if (value && Any::isDate(value->type()) && !value->isNull() && !Format::isUsual(value->toDate().date()))
        value.reset();
    return value;
}

bool DataStore::State::isAsStored(const Edit& typed) const {
    if (typed.how == Edit::Sought)
        return false;
    const auto value = meant(typed);
    // The second test catches text that shows less than is stored, as a mask may do: accepting it
    // untouched must not store the shorter form.
    return (value && value->toString().text() == rows->value(typed.record, typed.column).toString().text()) ||
           (typed.how == Edit::Typed && typed.text == editText(typed.record, typed.column));
}

bool DataStore::State::accept(const Edit& typed) {
    const DwObject object = describe(typed.column);
    const auto row = [&] { return rows->rowOf(typed.record, current); }; // wherever a script has moved it
    const Definition::Column& column = definition->columns[typed.column - 1];
    if (isAsStored(typed)) {
        endEdit();
        return true;
    }
    const QString data = dataOf(typed);
    const auto value = meant(typed);
    if (value && isBeyondMost(column, *value)) {
        store.showError(QStringLiteral("输入错误"), QStringLiteral("输入的数不能超过 999,999,999.99。"));
        return false;
    }
    if (!value || typed.how == Edit::Sought) {
        const auto why = typed.how == Edit::Sought ? QStringLiteral("列表中没有“%1”，内容没有改变。")
                         : Any::isDate(column.valueType()) ? QStringLiteral("“%1”不是有效的日期。")
                                                           : QStringLiteral("“%1”不是有效的值。");
        constexpr int quoted = 40; // characters of what may be a whole page
        const auto said = typed.text.size() > quoted ? typed.text.left(quoted) + QStringLiteral("…") : typed.text;
        // A script that returns 1 from itemerror has dealt with the error, so no message follows;
        // the edit is refused either way.
        if (store.itemerror(row(), object, data) != 1)
            store.showError(QStringLiteral("输入错误"), why.arg(said) + store.advice(typed.column, data));
        return false;
    }
    // The scripts see the old value. They may store or type another one or take the row away: then there
    // is nothing left to accept.
    const auto isStillWanted = [&] { return edit == typed; };
    // Either event refuses with 1. itemchanged isn't raised once itemChanging has replaced or
    // ended the edit.
    if (store.itemChanging(row(), object, data) == 1 ||
        (isStillWanted() && store.itemchanged(row(), object, data) == 1))
        return false;
    if (isStillWanted()) {
        write(typed.record, typed.column, *value, row());
        store.itemStored(row(), object, data);
    }
    return true;
}

bool DataStore::State::acceptAll() {
    const auto common = rows;
    // A copy, since the shared list may change while it is walked through; the first refusal stops
    // the walk.
    const auto stores = common->stores;
    return std::all_of(stores.begin(), stores.end(), [&](DataStore* sharing) {
        const auto& still = common->stores; // scripts may have ended a share
        return std::find(still.begin(), still.end(), sharing) == still.end() || sharing->AcceptText() == 1;
    });
}

long DataStore::FindRequired(Buffer buffer, long& row, int& column, QString& name, bool updateOnly) {
    const RowSet& rows = *state->rows;
    if (!definition() || row < 1 || column < 1)
        return -1;
    // The search goes on from the given cell: from row 2, column 3 it tests the rest of row 2,
    // then row 3 from column 1. To find the next gap, call again with the column after the one
    // found.
    for (; rows.slot(row, buffer) != RowSet::none; ++row, column = 1) {
        const Slot slot = rows.slot(row, buffer);
        for (; column <= static_cast<int>(rows.columns.size()) && (!updateOnly || rows.isModified(slot)); ++column) {
            const Definition::Column& wanted = definition()->columns[column - 1];
            if (wanted.required && rows.columns[column - 1].isNull(slot)) {
                name = wanted.name;
                return 1;
            }
        }
    }
    // Finding nothing returns 1 as well, so callers must tell it by row 0.
    row = 0;
    column = 0;
    name.clear();
    return 1;
}

/*
 * Turns the values of rows into the text a reader sees, and shown text back into stored data.
 * displayText goes by the kind of layout object; for a column it takes the pending edit or the
 * stored item and hands the value to shownText, which applies code tables, lists, check boxes,
 * masks and formats. storedText goes the other way for lists, codes and percentages. The rest
 * finds the child stores behind lists and nested reports and words the advice that is added to an
 * error message.
 */
#include "runtime/datawindow/state.h"
#include "runtime/values/format.h"

#include <algorithm>

Any DataStore::evaluate(const Expression& expression, long row) const { return expression.value(*this, row); }

QString DataStore::displayText(long row, const LayoutObject& object) const {
    switch (object.kind) {
    case LayoutObject::Column: {
        const auto& edit = state->edit;
        // A typed edit isn't shown here: the field keeps its stored value until the text is
        // accepted. The edit is matched by record, since a row number may come to mean another
        // record.
        if (!edit.pending || edit.how == State::Edit::Typed || edit.column != object.column ||
            edit.record != state->rows->slot(row, Buffer::Primary))
            return shownText(object, item(row, object.column));
        if (edit.how == State::Edit::Sought)
            return edit.text;
        // A chosen value is data such as a code, so it is shown the way the cell will show it once
        // accepted; what doesn't convert is shown as null.
        return shownText(object, convert(definition()->columns[object.column - 1], edit.text).value_or(Any()));
    }
    case LayoutObject::Compute:
        return String(computed(row, object.name), object.format).text();
    case LayoutObject::Text:
    case LayoutObject::Button:
        return object.text.text(*this, row);
    default:
        return {};
    }
}

QString DataStore::shownText(const LayoutObject& field, const Any& value) const {
    const QString stored = value.toString().text();
    const auto& codes = field.edit.codes;
    switch (field.edit.kind) {
    case EditStyle::Codes:
    case EditStyle::Radio:
        for (const EditStyle::Code& code : codes) {
            if (code.stored == stored)
                return code.shown;
        }
        // A stored value that has no code is still shown, by the field's format or as it is.
        break;
    case EditStyle::List:
        if (const auto shown = state->children.shownFor(field, stored))
            return *shown;
        break;
    case EditStyle::CheckBox:
        return stored == field.edit.on ? QStringLiteral("√") : QString();
    case EditStyle::Mask:
        if (field.format.isEmpty() && value.type() != Any::StringType)
            return String(value, field.edit.mask).text();
        break;
    case EditStyle::Edit:
        break;
    }
    return field.format.isEmpty() ? stored : String(value, field.format).text();
}

QString DataStore::storedText(const LayoutObject& field, const QString& shown) const {
    if (field.edit.kind == EditStyle::List)
        return state->children.storedFor(field, shown).value_or(shown);
    if (field.edit.kind == EditStyle::Codes) {
        for (const EditStyle::Code& code : field.edit.codes) {
            if (code.shown == shown)
                return code.stored;
        }
    }
    // With a percent format 15% is stored as 0.15: the sign is cut off and 15 divided by 100. Text
    // without the sign is passed on as typed.
    if (field.format.endsWith('%') && shown.endsWith('%') && Decimal::isNumber(shown.chopped(1)))
        return (Decimal(shown.chopped(1)) / Decimal(100)).toText();
    return shown;
}

long DataStore::GetChild(const ColumnName& column, DataStore*& child) {
    DataStore* found = this->child(column);
    // The caller's pointer keeps its old value.
    if (!found)
        return -1;
    child = found;
    return 1;
}

DataStore* DataStore::child(const ColumnName& column) {
    if (DataStore* list = state->children.list(state->columnOf(column)))
        return state->children.handOut(list);
    const LayoutObject* object = layout().find(column.name);
    return object && object->kind == LayoutObject::Report ? state->children.report(*object) : nullptr;
}

DataStore* DataStore::nestedReport(long row, const QString& name) {
    const LayoutObject* object = layout().find(name);
    return object && object->kind == LayoutObject::Report ? state->children.reportOf(row, *object) : nullptr;
}

void DataStore::refreshList(const ColumnName& column) { state->children.readAgain(state->columnOf(column)); }

QString DataStore::advice(const ColumnName& column, const QString& typed) const {
    const int number = state->columnOf(column);
    if (number > 0 && Any::isDate(definition()->columns[size_t(number) - 1].valueType()))
        return Format::dayAdvice(typed);
    const DataStore* const list = state->children.list(number);
    if (!list)
        return {};
    const QString& name = state->fieldOf(number)->edit.show;
    // Empty typing would match every name, so it skips the search; one hit is enough to suggest
    // typing more.
    for (long row = 1; !typed.isEmpty() && row <= list->RowCount(); ++row)
        if (list->at(row, name).toString().text().contains(typed, Qt::CaseInsensitive))
            return QStringLiteral("\n有些名称包含“%1”，请多输入几个字，或从列表中选择。").arg(typed);
    return list->definition()->empty.isEmpty() ? QString() : "\n" + list->definition()->empty + "。";
}

/*
 * Lets the user edit the conditions of a query on a copy, so that Cancel leaves the caller's as
 * they were. open puts the possible fields into the drop-down list and the conditions into dw_1,
 * without those of the system. Choosing a field fills in its database name, help text and data
 * type, and the type decides which column holds the value. confirm checks the rows and then puts
 * them in place of the user's earlier ones in dt_query_condition, where the system's stay.
 */
#include "workshop/framework/win_query_condition.h"

#include "common/rows.h"
#include "common/texts.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/grids/fields.h"
#include "runtime/values/format.h"
#include "runtime/values/functions.h"

namespace {
WindowClass<win_query_condition> registered("win_query_condition");

bool isOfSystem(const DataStore& conditions, long row) {
    return bool(conditions.GetItemNumber(row, "csys_condition") >= 1);
}

// In which the value of a condition on a field of this type stands.
QString valueField(Long dataType) { return dataType == 2 ? "cdec" : dataType == 3 ? "cint" : "cstr"; }

// The rows go in before row 1, ahead of those already there. An empty source is left out, as it
// has no range to copy.
void copyRows(DataStore& from, DataStore& to) {
    if (from.RowCount() > 0)
        from.RowsCopy(1, from.RowCount(), Buffer::Primary, to, 1, Buffer::Primary);
}
} // namespace

win_query_condition::win_query_condition() {
    Title("条件输入");
    Resize(2537, 1244);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);

    // 0 adds the row at the end; cb_insert puts it before the current one, or at the end too when
    // there is none.
    cb_add.clicked += [this] { addRow(0); };
    cb_insert.clicked += [this] { addRow(dw_1.GetRow()); };
    cb_delete.clicked += [this] { deleteRow(); };
    cb_ok.clicked += [this] { confirm(); };
    cb_cancel.clicked += [this] { Close(*this); };
    dw_1.postmodify_user += [this](long row, const DwObject& column, const String& data) {
        if (column.name.compare("ctqu_condition_code", Qt::CaseInsensitive) == 0)
            fieldChosen(row, data);
    };
    dw_1.rowfocuschanging += [this](long, long row) {
        // The new row may be none at all, for example when the last one is deleted.
        if (row >= 1 && row <= dw_1.RowCount())
            setHelp(dw_1.GetItemString(row, "ctqu_help_context"), dw_1.GetItemNumber(row, "ctqu_data_type"));
    };
}

void win_query_condition::open() {
    win_respones_base::open();
    auto& query = existing(Message.parm<u_query_and_sort*>());
    // Both point into the caller's object, which has to outlive this window.
    dt_query = &query.dt_query;
    dt_query_condition = &query.dt_query_condition;

    DataStore& fields = *dw_1.child("ctqu_condition_code");
    fields.Reset();
    copyRows(*dt_query, fields);
    copyRows(*dt_query_condition, dw_1);
    // Backwards, so that a deletion doesn't shift the rows still to be looked at.
    for (long row = dw_1.RowCount(); row >= 1; --row)
        if (isOfSystem(dw_1, row))
            dw_1.DeleteRow(row);

    dw_1.SetRowFocusIndicator(true);
    dw_1.SetRow(1);
    cb_delete.Enabled(dw_1.RowCount() > 0);
    cb_add.SetFocus();
}

void win_query_condition::close() {
    win_respones_base::close();
    Message.StringParm = ret;
}

void win_query_condition::addRow(long before) {
    const long row = dw_1.InsertRow(before);
    if (row < 1)
        return;
    goTo(row, "ctqu_condition_code");
    cb_delete.Enabled(true);
}

void win_query_condition::deleteRow() {
    if (dw_1.GetRow() >= 1)
        dw_1.DeleteRow(0);
    cb_delete.Enabled(dw_1.RowCount() > 0);
}

void win_query_condition::confirm() {
    // The order counts: what is still being typed must be in the row before the values are
    // checked, and a value must be there before it is read as a day. The first check that fails
    // ends it with nothing handed over.
    if (!acceptTyped(dw_1) || !haveValues() || !readDays())
        return;
    // A row without a field is dropped silently; haveValues has let it pass for that reason.
    for (long row = dw_1.RowCount(); row >= 1; --row)
        if (isBlank(dw_1.GetItemString(row, "ctqu_condition_code")))
            dw_1.DeleteRow(row);
    for (long row = existing(dt_query_condition).RowCount(); row >= 1; --row)
        if (!isOfSystem(*dt_query_condition, row))
            dt_query_condition->DeleteRow(row);
    // The user's conditions end up ahead of the system's that were kept.
    copyRows(dw_1, *dt_query_condition);
    ret = "ok";
    Close(*this);
}

bool win_query_condition::haveValues() {
    for (long row = 1; row <= dw_1.RowCount(); ++row) {
        // Type 2 is looked up in cdec, 3 in cint and any other in cstr, so a value left in another
        // column doesn't count.
        const QString value = valueField(dw_1.GetItemNumber(row, "ctqu_data_type"));
        if (isBlank(dw_1.GetItemString(row, "ctqu_condition_code")) || !isBlank(dw_1.at(row, value).toString()))
            continue;
        goTo(row, value);
        return false;
    }
    return true;
}

void win_query_condition::goTo(long row, const QString& column) {
    dw_1.SetRow(row);
    dw_1.SetColumn(column);
    dw_1.SetFocus();
}

// Puts them as the conditions need them.
bool win_query_condition::readDays() {
    constexpr int dated = 1;
    for (long row = 1; row <= dw_1.RowCount(); ++row) {
        const String text = dw_1.GetItemString(row, "cstr");
        if (!(dw_1.GetItemNumber(row, "ctqu_data_type") == dated) || isBlank(text))
            continue;
        const bool isPart = bool(dw_1.GetItemString(row, "ctqu_operator") == "like");
        // With "like" a part of a date will do, otherwise it must be a whole day. Both ways give
        // null for text they can't read, which brings the message.
        const String day = isPart ? Field::partOfDate(text) : String(Format::parseDay(text.text()).value_or(Null));
        if (day.isNull()) {
            MessageBox("提示", "“" + text + "”不是日期。" + Format::dayAdvice(text.text()));
            goTo(row, "cstr");
            return false;
        }
        // Rows are rewritten one by one: if row 3 fails, rows 1 and 2 already hold their new text,
        // which the next confirm reads again.
        dw_1.SetItem(row, "cstr", day);
    }
    return true;
}

void win_query_condition::fieldChosen(long row, const String& code) {
    const long field = findRow(existing(dt_query), "condition_code", code);
    // A code that isn't in the list clears the help, but the row keeps the name and type it had.
    if (field < 1)
        return setHelp("", 0);
    const String help = Trim(dt_query->GetItemString(field, "help_context"));
    const Long type = dt_query->GetItemNumber(field, "data_type");
    // The row gets its own copy, since haveValues, readDays and the change of rows go by the row
    // and not by dt_query.
    dw_1.SetItem(row, "ctqu_db_fie_name", Trim(dt_query->GetItemString(field, "db_fie_name")));
    dw_1.SetItem(row, "ctqu_help_context", help);
    dw_1.SetItem(row, "ctqu_data_type", type);
    setHelp(help, type);
}

// The field for values of this type knows what is asked for.
void win_query_condition::setHelp(const String& text, Long dataType) {
    // The tag belongs to the whole column, not to a row, so it is set again whenever another row
    // is entered. For type 2 it goes to cdec; dates, type 1, get none.
    if (!(dataType == 1))
        dw_1.Modify(valueField(dataType) + ".tag='" + Escape(text) + "'");
}

#include "groundwork/dialogs/u_query_and_sort.h"

#include "common/rows.h"
#include "groundwork/grids/fields.h"
#include "runtime/datawindow/query.h"
#include "runtime/values/functions.h"

namespace {
const QStringList operators = {"=", "<>", "like", ">", ">=", "<", "<="};
const QStringList words = {"等于", "不等于", "包含", "大于", "大于等于", "小于", "小于等于"};
enum DataType { Text = 0, Dated = 1, Amount = 2, Whole = 3 };

DataType dataType(Any::Type type) {
    switch (type) {
    case Any::DateType:
    case Any::DateTimeType:
        return Dated;
    case Any::DecimalType:
    case Any::DoubleType:
        return Amount;
    case Any::LongType:
        return Whole;
    default:
        return Text;
    }
}

// A day stands for all its hours.
QString dayTest(const QString& name, const QString& comparison, const Date& day,
                const std::function<QString(const Any&)>& bind) {
    const Date next = RelativeDate(day, 1);
    const auto from = [&](const Date& first) { return name + " >=" + bind(first); };
    const auto before = [&](const Date& end) { return name + " <" + bind(end); };
    if (comparison == "=")
        return from(day) + " and " + before(next);
    if (comparison == "<>")
        return "(" + before(day) + " or " + from(next) + ")";
    if (comparison.startsWith('<'))
        return before(comparison == "<" ? day : next);
    return from(comparison == ">" ? next : day);
}
} // namespace

void u_query_and_sort::offer(datawin_base& grid) {
    dw = &grid;
    dt_query.Reset();
    dt_query_condition.Reset();
    for (const Field& field : Field::of(grid)) {
        const QString source = grid.definition()->columns[size_t(grid.definition()->column(field.name) - 1)].source;
        if (source.isEmpty())
            continue;
        const long row = dt_query.InsertRow(0);
        dt_query.SetItem(row, "condition_code", field.name);
        dt_query.SetItem(row, "db_fie_name", source);
        dt_query.SetItem(row, "help_context", field.heading);
        dt_query.SetItem(row, "data_type", int(field.choices.isEmpty() ? dataType(field.type) : Text));
    }
}

// Names of fields come from the field list only and values are bound, so a condition can't be more than one.
void u_query_and_sort::set_sql() {
    const Restriction ofSystem = restriction(true), all = restriction(false);
    const auto apply = [grid = dw](const Restriction& wanted) { grid->setSelect(wanted.select, wanted.values); };
    apply(all);
    dw->tellFiltered(all.words.join("，"), [grid = dw, apply, ofSystem] {
        apply(ofSystem);
        grid->how_retrieve();
    });
}

u_query_and_sort::Restriction u_query_and_sort::restriction(bool ofSystemOnly) {
    Restriction result;
    QStringList tests;
    const auto bind = [&](const Any& value) {
        result.values.push_back(value);
        return " :value_" + QString::number(result.values.size());
    };
    for (long row = 1; row <= dt_query_condition.RowCount(); ++row) {
        const String code = dt_query_condition.GetItemString(row, "ctqu_condition_code");
        const String comparison = dt_query_condition.GetItemString(row, "ctqu_operator");
        const long field = findRow(dt_query, "condition_code", code);
        const bool isOfSystem = bool(dt_query_condition.GetItemNumber(row, "csys_condition") >= 1);
        if (field < 1 || !operators.contains(comparison.text()) || (ofSystemOnly && !isOfSystem))
            continue;
        const qint64 type = dt_query.GetItemNumber(field, "data_type").toInt();
        Any value = dt_query_condition.at(row, type == Amount ? "cdec" : type == Whole ? "cint" : "cstr");
        if (value.toString().isEmpty())
            continue;
        if (!isOfSystem)
            result.words << dt_query.GetItemString(field, "help_context").text() + ' ' +
                                words[operators.indexOf(comparison.text())] + ' ' + value.toString().text();
        if (type == Text) // of a list, its user knows what it shows
            value = Field::stored(*dw, {code.text(), {}, {}, {}}, value.toString());
        const QString name = dt_query.GetItemString(field, "db_fie_name").text();
        if (comparison == "like")
            tests << (type == Dated ? "convert(varchar(10), " + name + ", 120)" : name) + " like" +
                         bind("%" + value.toString() + "%");
        else if (type == Dated)
            tests << dayTest(name, comparison.text(), value.toDate(), bind);
        else
            tests << name + " " + comparison.text() + bind(value);
    }
    result.select = narrowed(dw->definition()->select, tests.join(" and "));
    return result;
}

/*
 * Turns the rows of conditions that a user edits into the limits under which a grid retrieves.
 * offer() has to come first: it keeps the grid, lists its fields and empties the conditions.
 * set_sql() then reads both stores back through conditions(), which builds the tests, the bound
 * values and the words in one pass.
 */
#include "groundwork/dialogs/u_query_and_sort.h"

#include "common/rows.h"
#include "groundwork/grids/fields.h"
#include "runtime/values/functions.h"

#include <algorithm>

namespace {
const std::map<QString, Comparison> comparisons = {
    {"like", Comparison::Contains}, {"=", Comparison::Equal}, {"<>", Comparison::Unequal},   {">", Comparison::Greater},
    {">=", Comparison::NotLess},    {"<", Comparison::Less},  {"<=", Comparison::NotGreater}};
enum DataType { Text = 0, Dated = 1, Amount = 2, Whole = 3 };
// Indexed by DataType, so the order has to match: Amount is 2 and finds DecimalType.
constexpr Any::Type valueTypes[] = {Any::StringType, Any::DateTimeType, Any::DecimalType, Any::LongType};

DataType dataType(Any::Type type) {
    switch (type) {
    case Any::DateType:
    case Any::DateTimeType:
        return Dated;
    case Any::DecimalType:
        return Amount;
    case Any::LongType:
        return Whole;
    default:
        return Text;
    }
}
} // namespace

void u_query_and_sort::offer(datawin_base& grid) {
    dw = &grid;
    dt_query.Reset();
    dt_query_condition.Reset();
    for (const Field& field : Field::of(grid)) {
        // column() counts from 1, the vector from 0.
        const QString source = grid.definition()->columns[size_t(grid.definition()->column(field.name) - 1)].source;
        if (source.isEmpty())
            continue;
        const long row = dt_query.InsertRow(0);
        dt_query.SetItem(row, "condition_code", field.name);
        dt_query.SetItem(row, "db_fie_name", source);
        dt_query.SetItem(row, "help_context", field.heading);
        // A field with choices goes as Text whatever its type is, so that its value is read from
        // "cstr".
        dt_query.SetItem(row, "data_type", int(field.choices.isEmpty() ? dataType(field.type) : Text));
    }
}

// Names of fields come from the field list only and values are bound, so a condition can't be more than one.
void u_query_and_sort::set_sql() {
    // The second limit holds the conditions of the system alone. It stays empty when the first has
    // no words, that is, when no condition of the user took effect.
    const Limit all = conditions(false);
    dw->limitReading(all, all.words.isEmpty() ? Limit() : conditions(true));
}

Limit u_query_and_sort::conditions(bool ofSystemOnly) {
    Limit result;
    QStringList tests, words;
    // The number is the size after adding, so the first value is :value_1, and the names stay in
    // step with result.values.
    const auto bind = [&](const Any& value) {
        result.values.push_back(value);
        return " :value_" + QString::number(result.values.size());
    };
    const std::vector<Field> fields = Field::of(*dw);
    for (long row = 1; row <= dt_query_condition.RowCount(); ++row) {
        const String code = dt_query_condition.GetItemString(row, "ctqu_condition_code");
        const auto comparison = comparisons.find(dt_query_condition.GetItemString(row, "ctqu_operator").text());
        const long offered = findRow(dt_query, "condition_code", code);
        const bool isOfSystem = bool(dt_query_condition.GetItemNumber(row, "csys_condition") >= 1);
        if (offered < 1 || comparison == comparisons.end() || (ofSystemOnly && !isOfSystem))
            continue;
        const qint64 said = dt_query.GetItemNumber(offered, "data_type").toInt();
        const DataType type = said >= Text && said <= Whole ? DataType(said) : Text;
        // The grid may no longer show a field that was offered. Its test is then built from the
        // offered row, with the column's source as its name.
        const auto shown = std::ranges::find(fields, code.text(), &Field::name);
        const Field field = shown != fields.end()
                                ? *shown
                                : Field{.name = dt_query.GetItemString(offered, "db_fie_name").text(),
                                        .heading = dt_query.GetItemString(offered, "help_context").text(),
                                        .type = valueTypes[size_t(type)]};
        const String value = dt_query_condition.at(row, type == Amount  ? "cdec"
                                                        : type == Whole ? "cint"
                                                                        : "cstr")
                                 .toString();
        const String test = value.isEmpty() ? value : field.test(*dw, comparison->second, Trim(value), bind);
        // A condition without a value, or whose test comes out empty, is dropped without a
        // message.
        if (test.isEmpty())
            continue;
        tests << test.text();
        // Conditions of the system narrow the rows but aren't told to the user.
        if (!isOfSystem)
            words << field.words(comparison->second, value);
    }
    result.condition = tests.join(" and ");
    result.words = words.join("，");
    return result;
}

#include "groundwork/u_query_and_sort.h"

#include "runtime/values/functions.h"

namespace {
const QStringList operators = {"=", "<>", "like", ">", ">=", "<", "<="};
enum DataType { Text = 0, Amount = 2, Whole = 3 };
} // namespace

// Names of fields come from the field list only and values are bound, so a condition can't be more than one.
void u_query_and_sort::set_sql() {
    QStringList tests;
    std::vector<Any> values;
    for (long row = 1; row <= dt_query_condition.RowCount(); ++row) {
        const String code = dt_query_condition.GetItemString(row, "ctqu_condition_code");
        const String comparison = dt_query_condition.GetItemString(row, "ctqu_operator");
        const long field = dt_query.Find("condition_code='" + Escape(code) + "'", 1, dt_query.RowCount());
        if (field < 1 || !operators.contains(comparison.text()))
            continue;
        const qint64 type = dt_query.GetItemNumber(field, "data_type").toInt();
        Any value = dt_query_condition.at(row, type == Amount ? "cdec" : type == Whole ? "cint" : "cstr");
        if (value.isNull())
            continue;
        if (comparison == "like")
            value = "%" + value.toString() + "%";
        tests << dt_query.GetItemString(field, "db_fie_name").text() + " " + comparison.text();
        values.push_back(value);
    }
    dw->setConditions(tests, values);
}

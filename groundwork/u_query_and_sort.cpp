/*
 * Turns the rows of a condition list into a further condition on the SELECT of dw. set_sql makes
 * one test for each usable row and collects its value; narrowed then puts the tests, joined by
 * "and", into the statement. With no usable row the SELECT goes on unchanged and without values.
 */
#include "groundwork/u_query_and_sort.h"

#include "runtime/database/tokenizer.h"
#include "runtime/values/functions.h"

namespace {
const QStringList operators = {"=", "<>", "like", ">", ">=", "<", "<="};
enum DataType { Text = 0, Amount = 2, Whole = 3 };

// A SELECT with a further condition.
QString narrowed(const QString& select, const QString& condition) {
    if (condition.isEmpty())
        return select;
    qsizetype where = -1, end = select.size();
    int depth = 0;
    for (const Token& token : tokenize(select)) {
        depth += token.is("(") ? 1 : token.is(")") ? -1 : 0;
        // Words inside brackets don't count, so the where or order of a subselect is passed over.
        if (depth == 0 && token.is("where"))
            where = token.position + token.text.size();
        if (depth == 0 && (token.is("order") || token.is("group")))
            end = std::min(end, token.position);
    }
    if (where < 0)
        return select.left(end) + " where " + condition + " " + select.mid(end);
    // The brackets keep an "or" in the old condition from bypassing the new one: "where a=1 or b=2
    // order by c" becomes "where ( a=1 or b=2 ) and d = :value_1 order by c".
    return select.left(where) + " (" + select.mid(where, end - where) + ") and " + condition + " " + select.mid(end);
}
} // namespace

// Names of fields come from the field list only and values are bound, so a condition can't be more than one.
void u_query_and_sort::set_sql() {
    QStringList tests;
    std::vector<Any> values;
    for (long row = 1; row <= dt_query_condition.RowCount(); ++row) {
        const String code = dt_query_condition.GetItemString(row, "ctqu_condition_code");
        const String comparison = dt_query_condition.GetItemString(row, "ctqu_operator");
        const long field = dt_query.Find("condition_code='" + Escape(code) + "'", 1, dt_query.RowCount());
        // The operator enters the statement as text, so it must be in the list.
        if (field < 1 || !operators.contains(comparison.text()))
            continue;
        const qint64 type = dt_query.GetItemNumber(field, "data_type").toInt();
        Any value = dt_query_condition.at(row, type == Amount ? "cdec" : type == Whole ? "cint" : "cstr");
        if (value.isNull())
            continue;
        if (comparison == "like")
            value = "%" + value.toString() + "%";
        values.push_back(value);
        // Numbered after the push, so the names run from value_1 without gaps even when rows are
        // skipped.
        tests << dt_query.GetItemString(field, "db_fie_name").text() + " " + comparison.text() + " :value_" +
                     QString::number(values.size());
    }
    dw->setSelect(narrowed(dw->definition()->select, tests.join(" and ")), values);
}

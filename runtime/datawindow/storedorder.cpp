/*
 * Decides in the constructor whether a select is run with its order or without it, and in the
 * second case sorts the rows after they are read. The terms of the order are looked up among the
 * result columns, and the query plan tells whether cutting the order off saves a sort. Statement
 * and keys belong together: either the statement is the whole select and there are no keys, or the
 * order is cut off and the keys hold it.
 */
#include "runtime/datawindow/storedorder.h"

#include "runtime/database/collation.h"
#include "runtime/database/tokenizer.h"
#include "runtime/database/translation.h"

#include <algorithm>

namespace {
bool mustSort(Connection& connection, const QString& select) {
    const auto plan = connection.prepare("explain query plan " + select);
    // Only a step with exactly this text counts; a plan that sorts just the last terms is worded
    // otherwise and passes for one without a sort.
    while (plan->step())
        if (plan->utf8(3) == "USE TEMP B-TREE FOR ORDER BY")
            return true;
    return false;
}

// As the database compares them
int compare(const Cells& cells, Slot a, Slot b) {
    if (!cells.isText())
        return cells.compare(a, b);
    std::string room;
    const auto left = cells.utf8(a, room), right = cells.utf8(b, room);
    // A null comes before every text: with only b set this gives 0 - 1 = -1, and two nulls are
    // equal.
    return left && right ? compareTexts(*left, *right) : int(left.has_value()) - int(right.has_value());
}
} // namespace

StoredOrder::StoredOrder(Connection& connection, const QString& select,
                         const std::vector<Definition::Column>& delivered)
    : statement(select) {
    // read() has to stand before the last check, which asks whether the statement it has shortened
    // still sorts.
    if (connection.isServer() || !read(select, delivered) || !mustSort(connection, select) ||
        mustSort(connection, statement)) {
        // A failed read() may leave some keys behind, so both are set back.
        statement = select;
        keys.clear();
    }
}

// Fills `keys`, and takes the order off the statement, when every column of the order is delivered.
bool StoredOrder::read(const QString& select, const std::vector<Definition::Column>& delivered) {
    // A column or a term of the order, between two commas
    struct Part {
        QString whole; // "a.name"
        QString name;  // that the result column has, "" when it is computed and has none
        bool isColumn = true, descending = false;
    };
    std::vector<Part> columns(1), order;
    std::vector<Part>* parts = &columns;
    qsizetype end = -1;
    int depth = 0;
    const auto tokens = tokenize(select);
    for (size_t i = 1; i + 1 < tokens.size(); ++i) {
        const Token& token = tokens[i];
        // A star for all columns hides how many there are, so places can't be counted; the one in
        // count(*) is at depth 1 and passes.
        const bool isAll = depth == 0 && token.is("*") && (tokens[i + 1].is(",") || tokens[i + 1].is("from"));
        if (isAll || token.is("top") || token.is("union") || token.is("distinct") || token.is(";"))
            return false;
        depth += token.is("(") ? 1 : token.is(")") ? -1 : 0;
        if (depth == 0 && token.is("from")) {
            parts = nullptr;
        } else if (depth == 0 && token.is("order")) {
            end = token.position;
            order.resize(1);
            parts = &order;
            ++i; // by
        } else if (parts && depth == 0 && token.is(",")) {
            parts->emplace_back();
        } else if (parts) {
            Part& part = parts->back();
            const Token& before = tokens[i - 1];
            // In "b.name as client" the whole stays "b.name", while the name turns from "name"
            // into "client". A term of the order may use either.
            const bool isAlias = depth == 0 && !part.whole.isEmpty() && token.isName() &&
                                 (before.is("as") || before.is(")") || before.isName());
            if (token.is("desc") || token.is("asc")) {
                part.descending = token.is("desc");
            } else if (isAlias) {
                part.name = token.text.toLower();
            } else if (!token.is("as")) {
                part.isColumn = part.isColumn && (token.isName() || token.is("."));
                part.whole += token.text.toLower();
                part.name = part.isColumn ? token.text.toLower() : QString();
            }
        }
    }
    const auto types = Translation::of(select, Schema::current()).columns;
    for (const Part& wanted : order) {
        const auto hasName = [&](const Part& column) { return column.name == wanted.whole; };
        const auto isSame = [&](const Part& column) { return column.whole == wanted.whole; };
        auto found = std::find_if(columns.begin(), columns.end(), hasName);
        if (found == columns.end())
            found = std::find_if(columns.begin(), columns.end(), isSame);
        const auto column = size_t(found - columns.begin());
        if (!wanted.isColumn || column >= delivered.size() || types[column] != delivered[column].type)
            return false;
        keys.push_back({int(column), wanted.descending});
    }
    // Without an order, end is still -1, for which left() gives the whole text, and the missing
    // keys make the answer false.
    statement = select.left(end);
    return !keys.empty();
}

void StoredOrder::arrange(RowSet& rows) const {
    if (keys.empty())
        return;
    std::vector<Slot> sequence = rows.everything();
    std::stable_sort(sequence.begin(), sequence.end(), [&](Slot a, Slot b) {
        // The first key that differs decides. Equal rows give false both ways, as the sort
        // demands, and stay as they were delivered.
        for (const Key& key : keys)
            if (const int order = compare(rows.columns[size_t(key.column)], a, b))
                return (order < 0) != key.descending;
        return false;
    });
    rows.arrange(std::move(sequence));
}

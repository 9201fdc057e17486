/*
 * Rewrites SELECT statements by walking their tokens and copying the text between them unchanged.
 * Query turns named arguments into `?` and, where the result allows it, adds a column that
 * identifies the stored row. narrowed() adds a condition and isOrdered() looks for an ordering.
 * They count parentheses to tell the outer statement from what is nested in it, so a subselect's
 * clauses are left alone.
 */
#include "runtime/datawindow/query.h"

#include "runtime/database/tokenizer.h"

#include <algorithm>

namespace {
struct Insertion {
    qsizetype position = -1;
    QString table; // as the statement calls it
};

// Behind the last result column, when each row of the result is one row of `table`.
Insertion placeOfIdentity(const std::vector<Token>& tokens, const QString& table) {
    Insertion result;
    int depth = 0;
    bool inTables = false;
    for (size_t i = 0; i + 1 < tokens.size(); ++i) {
        const Token& token = tokens[i];
        depth += token.is("(") ? 1 : token.is(")") ? -1 : 0;
        if (depth > 0)
            continue;
        // These merge rows, so a row of the result no longer stands for one stored row.
        if (token.is("distinct") || token.is("union") || token.is("group"))
            return {};
        if (token.is("from")) {
            inTables = true;
            result.position = token.position;
        }
        if (token.is("where") || token.is("order"))
            inTables = false;
        if (!inTables || !result.table.isEmpty() || token.text.compare(table, Qt::CaseInsensitive) != 0)
            continue;
        size_t next = i + 1;
        if (tokens[next].is("as"))
            ++next;
        // An alias replaces the table's name from then on: `from orders as o` gives `o`.
        result.table = tokens[next].isName() ? tokens[next].output : token.output;
    }
    return result.table.isEmpty() ? Insertion() : result;
}
} // namespace

Query::Query(const QString& select, const std::vector<Definition::Argument>& declared, const QString& table) {
    const auto tokens = tokenize(select);
    Insertion identity;
    const Schema::Table* stored = Schema::current().table(table);
    const QString rowIdentity = stored ? stored->identity() : QString();
    if (!rowIdentity.isEmpty())
        identity = placeOfIdentity(tokens, table);
    identifiesRows = identity.position >= 0;

    qsizetype copied = 0;
    const auto copyTo = [&](qsizetype position) {
        sql += QStringView(select).mid(copied, position - copied);
        copied = position;
    };
    for (size_t i = 0; i + 1 < tokens.size(); ++i) {
        // Without an identity the position is -1, which matches no token. With the identity `rid`,
        // `select a from t where b = :x` becomes `select a , t.rid as row_identity from t where b
        // = ?`.
        if (tokens[i].position == identity.position) {
            copyTo(identity.position);
            sql += ", " + identity.table + "." + rowIdentity + " as row_identity ";
        }
        const Token& name = tokens[i + 1];
        if (!tokens[i].is(":") || name.kind != Token::Word)
            continue;
        const auto argument = std::find_if(declared.begin(), declared.end(), [&](const auto& candidate) {
            return candidate.name.compare(name.text, Qt::CaseInsensitive) == 0;
        });
        if (argument == declared.end())
            throw Fault("the SELECT uses :" + name.text + ", which is no argument of the object");
        // An argument used twice gets two `?` and two entries, so the list follows the marks and
        // not the declaration.
        arguments.push_back(static_cast<int>(argument - declared.begin()));
        copyTo(tokens[i].position);
        sql += '?';
        copied = name.position + name.output.size();
    }
    copyTo(select.size());
}

bool isOrdered(const QString& select) {
    int depth = 0;
    return std::ranges::any_of(tokenize(select), [&](const Token& token) {
        depth += token.is("(") ? 1 : token.is(")") ? -1 : 0;
        // An order within parentheses, as in a subselect, doesn't order the result.
        return depth == 0 && token.is("order");
    });
}

QString narrowed(const QString& select, const QString& condition) {
    if (condition.isEmpty())
        return select;
    qsizetype where = -1, end = select.size();
    int depth = 0;
    for (const Token& token : tokenize(select)) {
        depth += token.is("(") ? 1 : token.is(")") ? -1 : 0;
        if (depth == 0 && token.is("where"))
            where = token.position + token.text.size();
        if (depth == 0 && (token.is("order") || token.is("group")))
            end = std::min(end, token.position);
    }
    if (where < 0)
        return select.left(end) + " where " + condition + " " + select.mid(end);
    // The old condition goes into parentheses, or its `or` would let rows past the new one: `where
    // b = 1 or c = 2` with `k = 5` becomes `where k = 5 and ( b = 1 or c = 2)`.
    return select.left(where) + " " + condition + " and (" + select.mid(where, end - where) + ") " + select.mid(end);
}

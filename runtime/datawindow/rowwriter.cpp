/*
 * Turns one changed row at a time into an insert, update or delete, and finds stored rows by the
 * values they had when last read or saved. A Shape lists the columns that a statement names; the
 * kind of statement and two Shapes select a prepared statement to reuse. The same test Shape goes
 * to condition, which writes the terms, and to bindTest, which fills their placeholders, so both
 * must agree on which terms have one. Each write ends in run, which demands that exactly one row
 * was hit.
 */
#include "runtime/datawindow/rowwriter.h"

#include <algorithm>

// The current schema must know the update table. Both vectors get one entry for each column of the
// definition, so column n is at n - 1.
RowWriter::RowWriter(u_transaction& transaction, const Definition& definition, RowSet& rows)
    : transaction(transaction), connection(transaction.forWriting()), definition(definition), rows(rows) {
    const Schema::Table& table = *Schema::current().table(definition.updateTable);
    rowIdentity = table.identity();
    for (const auto& column : definition.columns) {
        // Only the part behind the last dot counts: "a.xh" is looked up as "xh".
        const Schema::Column* stored = table.column(column.source.section('.', -1));
        names.push_back(stored ? stored->name : QString());
        filledByDatabase.push_back(stored && (stored->identity || !stored->defaultValue.isEmpty()));
    }
}

// Finds the row as it was last read or saved, so that nobody overwrites what he has not seen.
RowWriter::Shape RowWriter::rowTest(Slot slot, bool testsAll) const {
    const bool onlyDeletes = std::ranges::none_of(definition.columns, &Definition::Column::written);
    Shape test;
    for (int column = 1; column <= static_cast<int>(names.size()); ++column) {
        const auto& wanted = definition.columns[column - 1];
        const bool isTested =
            wanted.key || ((wanted.written || onlyDeletes) && (testsAll || rows.status(slot, column) == DataModified));
        // The sign records a null, because "= ?" never matches null in SQL. Key 1, a changed
        // column 3 that was null and a known identity give {1, -3, 0}.
        if (isTested && !name(column).isEmpty())
            test.push_back(rows.original(slot, column).isNull() ? -column : column);
    }
    // The row's own identity keeps equal rows apart.
    if (!rowIdentity.isEmpty() && rows.identity(slot) != 0)
        test.push_back(0);
    if (test.empty())
        throw DatabaseError(definition.name + ": no key identifies the row");
    return test;
}

// With columns k and c and the row identity id, {1, -3, 0} becomes "k = ? and c is null and id =
// ?": three terms, but two placeholders.
QString RowWriter::condition(const Shape& test) const {
    QStringList terms;
    for (const int column : test)
        terms << (column == 0 ? rowIdentity + " = ?" : name(column) + (column < 0 ? " is null" : " = ?"));
    return " where " + terms.join(" and ");
}

// Negative entries have no placeholder and are skipped. Originals are bound, so a row whose key
// was edited is still found by its old key. Returns the next free index.
int RowWriter::bindTest(Statement& statement, const Shape& test, Slot slot, int index) const {
    for (const int column : test) {
        if (column >= 0)
            statement.bind(index++, column == 0 ? Any(rows.identity(slot)) : rows.original(slot, column));
    }
    return index;
}

RowWriter::Prepared& RowWriter::prepare(char kind, const Shape& values, const Shape& test) {
    // Nulls are part of the map's key because they change the text. References to entries stay
    // valid while others are added.
    Prepared& prepared = statements[{kind, {values, test}}];
    if (prepared.sql.isEmpty()) {
        QStringList columns;
        for (const int column : values)
            columns << name(column);
        const QString& table = definition.updateTable;
        if (kind == 'i')
            prepared.sql = "insert into " + table + " (" + columns.join(", ") + ") values (" +
                           QStringList(columns.size(), "?").join(", ") + ")";
        else if (kind == 'u')
            prepared.sql = "update " + table + " set " + columns.join(" = ?, ") + " = ?" + condition(test);
        else if (kind == 'd')
            prepared.sql = "delete from " + table + condition(test);
        else
            prepared.sql = "select " + (values.empty() ? "1" : columns.join(", ")) + " from " + table + condition(test);
    }
    // Set before the statement is prepared, so that a failure there can be reported with its text,
    // too.
    sql = prepared.sql;
    if (!prepared.statement)
        prepared.statement = connection.prepare(sql);
    return prepared;
}

// No hit means that the row was changed or deleted since it was read, several that the condition
// can't tell rows apart. The reset comes before the throw, and undoing the write is left to the
// caller.
void RowWriter::run(Prepared& prepared) {
    prepared.statement->step();
    const qint64 hit = prepared.statement->rowsHit();
    prepared.statement->reset();
    if (hit != 1)
        throw DatabaseError(hit == 0 ? QStringLiteral("该行已被其他用户修改或删除，请核对最新内容后再保存。")
                                     : QStringLiteral("多行数据无法区分，不能保存。"));
}

void RowWriter::insert(Slot slot) {
    Shape values;
    int fallback = 0; // a row of nulls only still needs a column
    for (int column = 1; column <= static_cast<int>(names.size()); ++column) {
        if (!definition.columns[column - 1].written)
            continue;
        // Nulls are left out so that defaults of the database apply; an explicit null would
        // override them.
        if (!rows.columns[column - 1].isNull(slot))
            values.push_back(column);
        else if (fallback == 0)
            fallback = column;
    }
    if (values.empty() && fallback != 0)
        values.push_back(fallback);
    if (values.empty())
        throw DatabaseError(definition.name + ": no column is written");
    Prepared& prepared = prepare('i', values, {});
    int index = 1;
    for (const int column : values)
        prepared.statement->bind(index++, rows.value(slot, column));
    run(prepared);
    readBack(slot);
}

void RowWriter::readBack(Slot slot) {
    const qint64 identity = connection.lastIdentity();
    if (!rowIdentity.isEmpty())
        rows.setIdentity(slot, identity);
    Shape missing, keys, test;
    for (int column = 1; column <= static_cast<int>(names.size()); ++column) {
        Cells& cells = rows.columns[column - 1];
        if (definition.columns[column - 1].identity) {
            // Goes straight into the cells, past RowSet::write, which would mark the value as
            // changed.
            cells.set(slot, identity);
            test = {column};
        } else if (filledByDatabase[column - 1] && cells.isNull(slot)) {
            missing.push_back(column);
        } else if (definition.columns[column - 1].key) {
            keys.push_back(cells.isNull(slot) ? -column : column);
        }
    }
    // The row's own identity is preferred, then an identity column of the definition, then the
    // keys.
    if (!rowIdentity.isEmpty())
        test = {0};
    else if (test.empty())
        test = keys;
    if (missing.empty() || test.empty())
        return;
    Statement& statement = *prepare('s', missing, test).statement;
    int index = 1;
    // bindTest would bind originals, but the row has just been stored with its current values.
    for (const int column : test) {
        if (column >= 0)
            statement.bind(index++, column == 0 ? Any(identity) : rows.value(slot, column));
    }
    if (statement.step()) {
        for (size_t i = 0; i < missing.size(); ++i)
            rows.columns[missing[i] - 1].read(slot, statement, static_cast<int>(i));
    }
    statement.reset();
}

void RowWriter::update(Slot slot) {
    Shape values;
    for (int column = 1; column <= static_cast<int>(names.size()); ++column) {
        if (definition.columns[column - 1].written && rows.status(slot, column) == DataModified)
            values.push_back(column);
    }
    // A row may count as changed through a column that isn't written; then no statement runs.
    if (values.empty())
        return;
    const Shape test = rowTest(slot, definition.testsAll);
    Prepared& prepared = prepare('u', values, test);
    // Placeholders are numbered through: values {2, 5} take 1 and 2, and the test goes on at 3.
    int index = 1;
    for (const int column : values)
        prepared.statement->bind(index++, rows.value(slot, column));
    bindTest(*prepared.statement, test, slot, index);
    run(prepared);
}

void RowWriter::remove(Slot slot) {
    const Shape test = rowTest(slot, true); // all of it goes
    Prepared& prepared = prepare('d', {}, test);
    bindTest(*prepared.statement, test, slot, 1);
    run(prepared);
}

// Runs "select 1" under the same test as a delete, but answers false where run would throw.
bool RowWriter::isAsRead(Slot slot) {
    const Shape test = rowTest(slot, true);
    Statement& statement = *prepare('s', {}, test).statement;
    bindTest(statement, test, slot, 1);
    const bool found = statement.step();
    statement.reset();
    return found;
}

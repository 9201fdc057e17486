/*
 * Writes the script that creates a schema's tables, indexes and rules, in the form of the embedded
 * database or of the server. Both forms go through tablesOf, which walks the tables in the
 * schema's order and asks a Dialect for whatever the two write differently. The rules are added
 * behind all tables and indexes.
 */
#include "runtime/database/tablesql.h"

#include "runtime/values/values.h"

namespace {

using Column = Schema::Column;

// What the two kinds of database write differently.
struct Dialect {
    QString (*type)(const Column&);
    QString (*defaultValue)(const Column&);
    QString afterTable;
    QString separator;
};

QString embeddedType(const Column& column) {
    if (column.identity)
        return "integer primary key autoincrement"; // a number never comes back after its row is deleted
    // A strict table takes only a few type names, integer, text and blob among them, so dates are
    // kept as text.
    switch (column.type) {
    case Schema::Text:
        return "text collate server";
    case Schema::Integer:
        return "integer";
    case Schema::Amount:
        return "integer"; // millionths
    case Schema::Date:
    case Schema::DateTime:
        return "text";
    case Schema::Blob:
        return "blob";
    }
    return {};
}

// An amount's default has to be in millionths like the stored values: 1.5 becomes 1500000.
QString embeddedDefault(const Column& column) {
    return column.type == Schema::Amount ? QString::number(Decimal(column.defaultValue).toMillionths())
                                         : column.defaultValue;
}

// column.size is the length of a text but the number of decimal places of an amount: size 2 gives
// decimal(19, 2).
QString serverType(const Column& column) {
    if (column.identity)
        return "bigint identity primary key";
    switch (column.type) {
    case Schema::Text:
        return QString("nvarchar(%1)").arg(column.size);
    case Schema::Integer:
        return "bigint";
    case Schema::Amount:
        return QString("decimal(19, %1)").arg(column.size);
    case Schema::Date:
        return "date";
    case Schema::DateTime:
        return "datetime2(0)";
    case Schema::Blob:
        return "nvarchar(max)"; // holds long texts
    }
    return {};
}

// The prefix N makes the server read a quoted text as Unicode: 'x' becomes N'x'. Numbers and
// function calls stay as they are.
QString serverDefault(const Column& column) {
    return column.defaultValue.startsWith('\'') ? 'N' + column.defaultValue : column.defaultValue;
}

QString tablesOf(const Schema& schema, const Dialect& dialect) {
    QStringList statements;
    for (const Schema::Table& table : schema.tables()) {
        QStringList columns;
        for (const Column& column : table.columns) {
            QString line = column.name + ' ' + dialect.type(column);
            // An identity column is the primary key by its type already and needs no `not null`.
            if (column.notNull && !column.identity)
                line += " not null";
            if (!column.defaultValue.isEmpty())
                line += " default " + dialect.defaultValue(column);
            columns += line;
        }
        if (!table.key.isEmpty())
            columns += "primary key (" + table.key.join(", ") + ')';
        // Has to come before the table's indexes, which refer to it.
        statements += QString("create table %1 (%2)%3").arg(table.name, columns.join(", "), dialect.afterTable);

        for (const Schema::Index& index : table.indexes) {
            QString statement =
                QString("create %1index %2 on %3 (%4)")
                    .arg(index.unique ? "unique " : "", table.nameOf(index), table.name, index.columns.join(", "));
            // Rows whose first column is empty or null stay out of the index, so even a unique one
            // allows many of them.
            if (index.whereFilled)
                statement += QString(" where %1 <> ''").arg(index.columns.front());
            statements += statement;
        }
    }
    return statements.join(dialect.separator) + dialect.separator;
}

} // namespace

QString embeddedTables(const Schema& schema) {
    QString script = tablesOf(schema, {embeddedType, embeddedDefault, " strict", ";\n"});
    // Only a line break follows a rule, so its text has to bring its own semicolon.
    for (const Schema::Rule& rule : schema.rules())
        script += rule.embedded + '\n';
    return script;
}

QString serverTables(const Schema& schema) {
    QString script = "create table schema_version (version int not null)\ngo\n"
                     "insert into schema_version values (0)\ngo\n"
                     // the latest commit of each program that was started
                     "create table last_commit (token bigint primary key)\ngo\n";
    script += tablesOf(schema, {serverType, serverDefault, "", "\ngo\n"});
    for (const Schema::Rule& rule : schema.rules())
        script += rule.server + "\ngo\n";
    return script;
}

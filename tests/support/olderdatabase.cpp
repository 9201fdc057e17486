/*
 * Rebuilds a database file in an older layout by filling a fresh file from a stored SQL script and
 * copying the rows over, and reads the structure of a file as sorted lines, so that two files can
 * be compared. Both jobs read the schema through one helper that gives rows of text.
 */
#include "tests/support/olderdatabase.h"

#include "runtime/database/sqliteconnection.h"
#include "runtime/values/textfile.h"

#include <QFile>
#include <QStringList>

namespace {
// Rows of texts; "with" keeps the statement as it is.
QList<QStringList> answers(SqliteConnection& database, const QString& sql) {
    QList<QStringList> rows;
    for (const auto statement = database.prepare("with x as (select 1) " + sql); statement->step();) {
        rows.emplaceBack();
        for (int column = 0; column < statement->columnCount(); ++column)
            rows.back() += statement->value(column).toString().text();
    }
    return rows;
}
} // namespace

void makeVersion1(const QString& file) {
    const QString older = file + ".older";
    {
        SqliteConnection database(older);
        database.run("pragma synchronous = off; begin;" + readTextFile(":/support/version-1.sql") + "commit; attach '" +
                     file + "' as now");
        QString copying = "begin;";
        // The column lists come from the older tables, so columns that only the newer file has are
        // left behind.
        for (const QStringList& table :
             answers(database, "select name, (select group_concat(name) from "
                               "pragma_table_info(t.name)) from sqlite_master t where type = "
                               "'table' and name not like 'sqlite_%'"))
            copying += QString("insert into main.%1 (%2) select %2 from now.%1;").arg(table[0], table[1]);
        database.run(copying + "commit");
    }
    // The block above has closed its connection by now. The old file must go first, as
    // QFile::rename does not overwrite.
    QFile::remove(file);
    QFile::rename(older, file);
}

QStringList structureOf(const QString& file) {
    SqliteConnection database(file);
    QStringList parts;
    for (const QStringList& each :
         answers(database, "select type, name, sql from sqlite_master where sql <> '' and name not like 'sqlite_%'")) {
        const QString sql = each[2].simplified().toLower(), name = each[0] + ' ' + each[1].toLower() + ": ";
        if (each[0] != "table") {
            parts += name + sql;
            continue;
        }
        // For "create table t (b int, a text)" this cuts out "b int, a text", and sorting puts a
        // before b.
        const qsizetype first = sql.indexOf('(') + 1, last = sql.lastIndexOf(')');
        for (const QString& column : sql.mid(first, last - first).split(','))
            parts += name + column.trimmed();
    }
    parts.sort();
    return parts;
}

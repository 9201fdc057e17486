/*
 * Brings the connected database to the version of schema.yaml, in one transaction. prepare() loads
 * the schema, compares the two versions and then calls create() for an empty database or upgrade()
 * for an older one; the new version number is written last, before the commit. When something
 * fails on the way, the transaction is rolled back and the copy removed. The schema must be set as
 * current first, since the tables, the seed rows and the final check are all taken from it.
 */
#include "runtime/database/installation.h"

#include "runtime/database/tablesql.h"
#include "runtime/database/yamlnode.h"
#include "runtime/values/textfile.h"

#include <QFile>
#include <QScopeGuard>

namespace {

void take(const Installation::Steps& steps, int version, u_transaction& transaction) {
    if (const auto step = steps.find(version); step != steps.end())
        step->second(transaction);
}

// The order counts: seed rows need the tables, and step 0 may build on the seed rows.
void create(u_transaction& transaction, const QString& folder, const Installation::Steps& steps) {
    Connection& connection = transaction.forWriting();
    const Schema& schema = Schema::current();
    connection.run(connection.isServer() ? serverTables(schema) : embeddedTables(schema));
    Installation::insertRows(transaction, folder + "/seed.yaml");
    take(steps, 0, transaction);
}

void upgrade(u_transaction& transaction, const QString& folder, int from, const Installation::Steps& steps) {
    Connection& connection = transaction.forWriting();
    // From 3 to 5 this runs upgrade-4.sql, step 4, upgrade-5.sql and step 5, so a step finds the
    // tables as its own script left them, not yet as the last version has them.
    for (int version = from + 1; version <= Schema::current().version(); ++version) {
        connection.run(readTextFile(
            QString("%1/upgrade-%2%3.sql").arg(folder).arg(version).arg(connection.isServer() ? "-server" : "")));
        take(steps, version, transaction);
    }
    for (const Schema::Table& table : Schema::current().tables()) {
        QStringList columns;
        for (const Schema::Column& column : table.columns)
            columns += column.name;
        try {
            // No row can match, but the database must still resolve the table and each column
            // name, so a script that forgot one fails here, before the commit. step() is needed
            // because preparing alone may not reach the server.
            connection.prepare("select " + columns.join(", ") + " from " + table.name + " where 1 = 0")->step();
        } catch (const DatabaseError& error) {
            throw Fault("数据库升级不完整：" + table.name + '\n' + error.text());
        }
    }
}

} // namespace

Installation Installation::prepare(u_transaction& transaction, const QString& folder, const Steps& steps) {
    Schema::setCurrent(Schema::load(folder + "/schema.yaml"));
    const int wanted = Schema::current().version();
    Connection& connection = transaction.forReading();

    connection.removeAbandonedCopies();
    // Asked the other way round, version 0 could be followed by tables just made, and the database
    // would be taken for a foreign one.
    const bool isEmpty = connection.isEmpty(); // asked first: another program may be creating it at this moment
    const int found = connection.version();
    if (found == wanted)
        return {};
    if (found > wanted)
        throw Fault(
            QString("数据库是由更新的程序建立的（版本 %1，本程序为 %2）。请先升级本程序。").arg(found).arg(wanted));
    if (found == 0 && !isEmpty)
        throw Fault("这个数据库不是本程序的数据库。");

    connection.limitWaiting(false); // large tables take their time
    const auto limitAgain = qScopeGuard([&] { connection.limitWaiting(true); });
    Installation result;
    result.created = found == 0;
    if (!result.created)
        result.copy = connection.backUp();
    const auto undo = [&] { // all is as it was, so nobody needs the copy
        if (transaction.Rollback() && !result.copy.isEmpty())
            QFile::remove(result.copy);
    };
    try {
        transaction.Begin();
        if (connection.version() != found) { // another program was quicker
            undo();
            // Starts over, since the version that the other program left decides anew what is to
            // be done.
            return prepare(transaction, folder, steps);
        }
        if (result.created)
            create(transaction, folder, steps);
        else
            upgrade(transaction, folder, found, steps);
        if (!result.copy.isEmpty()) // once nothing but the commit is left, so that a killed upgrade leaves no copy
            result.copy = connection.keep(result.copy);
        connection.setVersion(wanted);
    } catch (...) {
        undo();
        throw;
    }
    if (!transaction.Commit()) {
        // Read before undo(), whose rollback works on the same transaction object.
        const QString why = transaction.SQLErrText;
        undo();
        throw Fault(why);
    }
    return result;
}

void Installation::insertRows(u_transaction& transaction, const QString& path) {
    for (const auto& [name, rows] : YamlNode::parse(readTextFile(path), path).entries()) {
        const Schema::Table* table = Schema::current().table(name);
        if (!table)
            rows.fail("the schema has no table '" + name + "'");
        for (const YamlNode& row : rows.items()) {
            QStringList columns, marks;
            u_transaction::Values values;
            for (const auto& [column, value] : row.entries()) {
                if (!table->column(column))
                    value.fail(QString("table '%1' has no column '%2'").arg(name, column));
                columns += column;
                marks += "?";
                values.push_back(value.isNull() ? Any() : Any(value.text()));
            }
            // A row {a: 1, b: null} of table t becomes insert into t (a, b) values (?, ?) with the
            // text 1 and a NULL.
            transaction.Execute(
                QString("insert into %1 (%2) values (%3)").arg(name, columns.join(", "), marks.join(", ")), values);
            if (transaction.SQLCode != 0)
                row.fail(transaction.SQLErrText);
        }
    }
}

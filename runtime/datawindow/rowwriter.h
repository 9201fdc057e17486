#pragma once

#include "runtime/datawindow/rowset.h"

#include <map>

// Writes changed rows into the update table of an object, with one prepared statement for each kind of
// change. Failures are thrown as DatabaseError, also when the row is no longer as it was read.
class RowWriter {
public:
    RowWriter(u_transaction& transaction, const Definition& definition, RowSet& rows);

    void insert(Slot slot); // then reads back what the database filled in
    void update(Slot slot);
    void remove(Slot slot);
    bool isAsRead(Slot slot); // in every column that is written

    QString sql; // of the latest statement

private:
    struct Prepared {
        QString sql;
        std::unique_ptr<Statement> statement;
    };
    // Columns that a statement names, by number; negative: compared with null.
    using Shape = std::vector<int>;

    Shape rowTest(Slot slot, bool testsAll) const;
    QString condition(const Shape& test) const;
    int bindTest(Statement& statement, const Shape& test, Slot slot, int index) const;
    Prepared& prepare(char kind, const Shape& values, const Shape& test);
    void run(Prepared& prepared);
    void readBack(Slot slot);
    const QString& name(int column) const { return names[std::abs(column) - 1]; }

    u_transaction& transaction;
    Connection& connection;
    const Definition& definition;
    RowSet& rows;
    std::vector<QString> names; // in the update table, "" for columns that aren't there
    std::vector<bool> filledByDatabase;
    QString rowIdentity; // column of the update table, "" when its key tells equal rows apart
    std::map<std::pair<char, std::pair<Shape, Shape>>, Prepared> statements;
};

#pragma once

#include "runtime/datawindow/definition.h"

// The SELECT of an object as the database takes it: `?` in place of the named arguments, and behind its
// columns what identifies the stored row of `table`, where the statement delivers single rows of it.
struct Query {
    Query(const QString& select, const std::vector<Definition::Argument>& declared, const QString& table);

    QString sql;
    std::vector<int> arguments; // the declared one that each `?` stands for, from 0
    bool identifiesRows = false;
};

QString narrowed(const QString& select, const QString& condition); // a SELECT with a further condition
bool isOrdered(const QString& select);
// For the list of a SELECT: the column, or the empty text where a table has no such one.
inline QString orNone(const QString& column) { return column.isEmpty() ? QStringLiteral("''") : column; }

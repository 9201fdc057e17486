#pragma once

#include <QString>

// Turns a database of now, which nobody has open, into one of version 1 with the same business in it.
void makeVersion1(const QString& file);

// What the tables, indexes and rules of a database are made of, a line for each part, in any order of the columns.
QStringList structureOf(const QString& file);

#pragma once

#include "runtime/datawindow/datastore.h"

// What a DataWindow shows, as files for other programs, and rows from such files.
namespace Exchange {
// Shown columns in their order on screen, shown rows in theirs. Numbers stand as they are stored, without
// grouping; codes as they are shown. A text that a spreadsheet would take for a formula gets an
// apostrophe in front, and a text that it would take for a number and shorten stands as ="0012"; `read`
// takes both away again. Reports inside follow as tables of their own.
QByteArray table(const DataStore& store, QChar separator, bool headings);
QString htmlTable(const DataStore& store); // as shown, every text escaped
QByteArray htmlPage(const DataStore& store, const QString& title);

// Appends the rows of a file: the columns by their headings or names when the first line holds such,
// otherwise in the order on screen. All of them or none: a Fault tells line and column of what doesn't fit.
long read(DataStore& store, const QByteArray& file);

// Written whole or not at all; otherwise why.
QString write(const QString& path, const QByteArray& content);
} // namespace Exchange

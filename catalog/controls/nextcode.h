#pragma once

#include "runtime/datawindow/datastore.h"

// The code for another row of a table whose rows were read: the next free number after the highest, with as many
// digits as the mask has zeros. Codes that are no number don't count.
String nextCode(const DataStore& rows, const QString& table, const QString& column, const QString& mask);

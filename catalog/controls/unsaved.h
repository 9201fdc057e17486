#pragma once

#include "runtime/datawindow/datastore.h"

// Reads the rows anew under what isn't saved yet: new rows stay, and each change is put back on the value it was made
// on. Where somebody else has changed or deleted the same, what he stored counts; the records' names are answered
// then, for tellOutdone. Nothing is answered, and no row touched, when they can't be read. No row may be filtered out.
std::optional<QStringList> readUnderChanges(DataStore& rows, const QString& name);

void tellOutdone(const std::optional<QStringList>& names);

#pragma once

#include "runtime/datawindow/datastore.h"

// Reads the rows anew under what isn't saved yet: new rows stay, and each change is put back on the value it was made
// on. Where somebody else has changed the same, what he stored counts; a changed row that he has deleted comes back as
// a new one. These records are named in the answer, for tellOutdone. Nothing is answered, and no row touched, when
// nothing can be read, or a form's only record is gone. For lists whose saves would fail for ever otherwise.
std::optional<QStringList> readUnderChanges(DataStore& rows, const std::vector<Any>& arguments);
inline std::optional<QStringList> readUnderChanges(DataStore& rows) { return readUnderChanges(rows, rows.arguments()); }

// What was stored is gone: the next save stores the rows as they are on screen as new ones.
void storeAnew(DataStore& rows);

QString nameOf(const DataStore& rows, long row); // for a message: its first texts that are on screen

void tellOutdone(const std::optional<QStringList>& names);

// Why a form shows no record: it is gone, or only couldn't be read.
void tellMissing(const DataStore& form);

// After a form couldn't be saved: reads it anew under what was typed, and tells what somebody else has changed. What
// he has deleted stays on screen, for the next save to store it anew.
void followStored(DataStore& form);

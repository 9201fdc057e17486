#pragma once

#include <QString>

// Connects to the business's database and makes sure that one can work with it: a new one is set up, with the sample
// business unless `empty`, an older one is upgraded. Throws Fault, says why in the user's words, and leaves a database
// alone that it can't use. True: there is no business in it yet.
bool openDatabase(const QString& source, bool empty);

// What tells users which database is meant: never the password of a connection.
QString databaseName(const QString& source);

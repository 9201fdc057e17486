#pragma once

#include "runtime/database/u_transaction.h"

// Makes sure that the connected database fits the program. The folder holds schema.yaml, which becomes the
// current schema, seed.yaml and upgrade-N.sql (upgrade-N-server.sql for a server).
struct Installation {
    bool created = false; // the database was empty
    QString copy;         // of the database as it was before an upgrade

    // What a version needs beside its script, run behind it in the same transaction; 0: what a new database gets.
    using Steps = std::map<int, std::function<void(u_transaction&)>>;

    // An empty database gets its tables and first rows, an older one is upgraded after a copy was made
    // beside it, all or nothing. Throws Fault and leaves alone what is newer, foreign or can't be upgraded.
    static Installation prepare(u_transaction& transaction, const QString& folder, const Steps& steps = {});

    // Inserts the rows of a file: table: [{column: value, …}, …]. Throws Fault with file and line.
    static void insertRows(u_transaction& transaction, const QString& path);
};

#pragma once

#include <sqlite3.h>

// Makes the embedded database answer as the server does: its way of comparing texts, its clock, and
// exact arithmetic with amounts, which are whole millionths.
void addServerFunctions(sqlite3* database);

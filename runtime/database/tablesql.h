#pragma once

#include "runtime/database/schema.h"

// The statements that create the tables, indexes and rules of a schema.
QString embeddedTables(const Schema& schema);
QString serverTables(const Schema& schema); // parts between lines `go`

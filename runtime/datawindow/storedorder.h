#pragma once

#include "runtime/datawindow/rowset.h"

// The order that a select of the embedded database asks for. Where no index gives it, the rows are read as
// they come and put in order here, which takes a fraction of the time.
class StoredOrder {
public:
    StoredOrder(Connection& connection, const QString& select, const std::vector<Definition::Column>& delivered);

    const QString& sql() const { return statement; } // to be run
    void arrange(RowSet& rows) const;                // what it has delivered

private:
    struct Key {
        int column; // from 0
        bool descending;
    };
    bool read(const QString& select, const std::vector<Definition::Column>& delivered);

    QString statement;
    std::vector<Key> keys; // none: the database orders the rows itself
};

#pragma once

#include "runtime/database/schema.h"

// The tables that a SELECT reads, and what its columns are in the schema.
class Sources {
public:
    Sources() = default;
    // What stands behind FROM: "fb_hhj a join fb_pjsx b on a.pjbm = b.pjbm". Throws Fault for an unknown table.
    explicit Sources(const QString& from, bool mayBeUnknown = false);
    // Of a complete SELECT, of its first part when it is a union. It may read tables of the server itself.
    static Sources ofSelect(const QString& select);
    static QStringList columnsOfSelect(const QString& select); // without their result names

    struct Column {
        const Schema::Table* table = nullptr;
        const Schema::Column* column = nullptr; // null: not a plain column
        QString written;                        // with the table's short name where that is needed
    };
    // `name` is "xh", "a.xh" or, of a result column, "<table>_xh". Throws Fault when several tables have it.
    Column find(const QString& name) const;
    QStringList identities() const; // as written, for the order of entry
    QStringList columnNames() const;

private:
    struct Table {
        const Schema::Table* table;
        QString name; // as the statement calls it
    };
    Column column(const Table& table, const QString& name) const;

    std::vector<Table> tables;
};

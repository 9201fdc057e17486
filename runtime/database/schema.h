#pragma once

#include <QHash>
#include <QString>
#include <QStringList>
#include <vector>

// The tables of a database, read from a schema file (see database/README.md).
// Lookups disregard letter case.
class Schema {
public:
    enum Type { Text, Integer, Amount, Date, DateTime, Blob };

    struct Column {
        QString name;
        Type type = Text;
        int size = 0; // GBK bytes of a text, places of an amount
        bool identity = false;
        bool notNull = false;
        QString defaultValue; // as SQL, "" for none
    };
    struct Index {
        QStringList columns;
        bool unique = false;
        bool whereFilled = false; // rows with '' stay out
    };
    struct Table {
        QString name;
        std::vector<Column> columns;
        QStringList key; // without an identity column
        std::vector<Index> indexes;

        const Column* column(const QString& name) const;
        bool isUnique(const QString& column) const; // by itself; blanks may repeat
        QString identity() const;                   // the column that tells equal rows apart, "" when the key does
        QString nameOf(const Index& index) const { return name + '_' + index.columns.join('_'); }
    };

    // What the database itself refuses, as triggers of either kind of database. A message that begins
    // with a number becomes SQLDBCode.
    struct Rule {
        QString name;
        QString embedded;
        QString server;
    };

    // Throws Fault with file, line and remedy.
    static Schema load(const QString& path);

    const Table* table(const QString& name) const;
    const std::vector<Table>& tables() const { return all; }
    const std::vector<Rule>& rules() const { return refusals; }
    int version() const { return number; }

    // The schema that DataWindow definitions take their column types from.
    static const Schema& current();
    static void setCurrent(Schema schema);

private:
    std::vector<Table> all;
    QHash<QString, int> byName;
    std::vector<Rule> refusals;
    int number = 0;
};

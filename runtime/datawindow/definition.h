#pragma once

#include "runtime/database/schema.h"
#include "runtime/datawindow/layout.h"

#include <memory>

// A DataWindow object: what it reads, how it writes, how it looks. Loaded once and never changed.
struct Definition {
    enum Kind { Grid, List, Store, Form, Print, Tabular, Panel, Composite };

    struct Column {
        QString name;
        Schema::Type type = Schema::Text;
        int size = 0;   // bytes of a text, places of an amount; 0: unlimited
        QString source; // database column as written in statements, "" for a computed one
        bool written = false;
        bool key = false;
        bool identity = false;
        bool unique = false; // no two rows of its table have the same, but for blanks
        bool noCase = false;
        bool required = false;
        Any initial;
        enum { Value, Today, Now } initialKind = Value;

        Any::Type valueType() const;
    };
    // Expressions may name an argument; its value is asked for like that of a computed field.
    struct Argument {
        QString name;
        Any::Type type = Any::StringType;
        QString label;   // where the user is asked for it …
        QString offered; // … and the answer that stands there
    };

    QString name;
    QString yaml; // what its file says
    Kind kind = Grid;
    std::vector<Column> columns;
    QString select; // "" for rows in memory only; arguments as :name
    std::vector<Argument> arguments;
    QString updateTable;   // "" : Update fails
    bool testsAll = false; // whether a row is written only while no updatable column has changed
    QString sort;
    QString empty; // what a drop-down list says while it has no rows
    std::vector<std::vector<Any>> rows;
    Layout layout;

    int column(const QString& name) const; // number from 1, 0: none; any letter case
    QStringList columnNames() const;
    std::vector<int> key() const; // columns that tell a record from the others; without a key the first one

    // The object of this name, any letter case, null when there is none. Throws Fault when its file is
    // wrong, with file, line and remedy.
    static std::shared_ptr<const Definition> find(const QString& name);
    static std::shared_ptr<const Definition> load(const QString& yaml, const QString& name);
    static void add(std::shared_ptr<const Definition> definition); // one that no library brings, before any other
    static QStringList all();                                      // names
};

// The names that expressions over an object may use: its columns, computed fields and arguments.
class DefinitionScope : public ExpressionScope {
public:
    explicit DefinitionScope(const Definition& definition, bool globalFunctions = true);

    const Name* find(const QString& name) const override;
    bool allowsGlobalFunctions() const override { return globalFunctions; }
    void add(const QString& name, const Name& what); // keeps an earlier one

private:
    QHash<QString, Name> names;
    bool globalFunctions;
};

#pragma once

#include "runtime/datawindow/cells.h"
#include "runtime/datawindow/datastore.h"

#include <map>

// The stores inside a store: the lists of drop-down columns and nested reports. A list reads itself when
// it is first needed and again after its parent was read, until a script fills it.
class Children {
public:
    explicit Children(DataStore& parent) : parent(parent) {}

    void clear();
    void refresh(); // the parent has been read or bound to a database

    DataStore* list(int column); // null: the column has none
    DataStore* report(const LayoutObject& object);
    DataStore* reportOf(long row, const LayoutObject& object); // with the row's own arguments
    // What scripts hold is always up to date.
    DataStore* handOut(DataStore* child);
    void readAgain(int column); // the list drops down

    // Between what is stored and what the list shows for it; the first entry counts.
    std::optional<QString> shownFor(const LayoutObject& field, const QString& stored);
    std::optional<QString> storedFor(const LayoutObject& field, const QString& shown);

private:
    struct List {
        std::unique_ptr<DataStore> store;
        bool isStale = true;
        bool isHandedOut = false;
        quint64 indexed = 0; // version of the rows below
        QHash<QString, QString> shown, stored;
    };
    struct Report {
        std::unique_ptr<DataStore> first; // which scripts change; the others follow it
        std::vector<Any> arguments;
        std::map<Slot, std::unique_ptr<DataStore>> others;
    };
    List* listOf(const LayoutObject& field);
    void read(List& list);
    std::vector<Any> argumentsOf(long row, const LayoutObject& object) const;
    void read(DataStore& report, const std::vector<Any>& arguments) const;

    DataStore& parent;
    std::map<int, List> lists;
    std::map<QString, Report> reports;
};

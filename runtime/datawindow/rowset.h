#pragma once

#include "runtime/datawindow/cells.h"
#include "runtime/datawindow/datastore.h"

#include <functional>
#include <unordered_map>

// The rows that one or several stores show: values, statuses and the three buffers. It raises no event.
class RowSet {
public:
    static constexpr Slot none = ~Slot(0);

    explicit RowSet(const std::vector<Definition::Column>& columns);

    bool isLike(const RowSet& other) const; // as many columns of the same types in the same order

    std::vector<DataStore*> stores; // that show these rows, their owner first

    // A new number with every change of a value, a status or the order; no two sets ever have the same.
    quint64 version = newVersion();
    void touch();
    quint64 lastWrite = 0; // the version that the latest changed value made
    static quint64 newVersion();
    quint64 reading = newVersion(); // another one when all rows were dropped: slots begin anew
    QString question;               // that was asked last: the SELECT with its values
    quint64 answer = 0;             // the reading that answered it

    // What applies to the rows whoever shows them
    Expression filter;
    struct SortKey {
        int column; // 0: a computed field
        QString computed;
        bool descending;
        bool operator==(const SortKey&) const = default;
    };
    std::vector<SortKey> sort;
    std::vector<SortKey> sortedBy; // `sort`, then what rows that it leaves equal were sorted by before

    // Buffers
    const std::vector<Slot>& rows(Buffer buffer) const;
    Slot slot(long row, Buffer buffer) const;    // `none` outside
    long rowOf(Slot slot, long guess = 1) const; // among the shown rows, 0: not there
    long placeOfHidden(Slot slot) const;         // the shown row behind it, 0: none
    const std::vector<Slot>& everything() const { return hidden.empty() ? shown : order; } // shown and hidden
    bool isAlive(Slot slot) const;                                                         // shown or hidden

    // Rows
    Slot append();                                                        // in no buffer yet, all null
    Slot append(const Statement& stored);                                 // as just read
    void appendCopy(const RowSet& other, Slot slot);                      // of a stored row, which it stays
    void reread(Slot slot, const Statement& stored);                      // its values, nothing waits to be saved
    void insert(Slot slot, long before, Buffer buffer = Buffer::Primary); // 0: at the end
    void hide(Slot slot, long before); // into the filter buffer; it keeps its place among all rows
    void remove(Slot slot);            // out of its buffer
    void discard(Slot slot);           // as a deletion by the user: a stored row waits in the delete buffer
    void clear();
    void exchange(RowSet& other); // all rows of two sets that are alike
    void squeeze();
    // In the order of `everything()`
    void show(const std::vector<bool>& passes);
    void showToo(Slot wanted); // it may have changed since the rows were filtered, and was still there
    void arrange(std::vector<Slot> sequence);

    // Values and statuses
    std::vector<Cells> columns;
    Any value(Slot slot, int column) const { return columns[column - 1].value(slot); }
    Any original(Slot slot, int column) const;           // as last read or saved
    void write(Slot slot, int column, const Any& value); // converted; marks it
    ItemStatus status(Slot slot) const { return static_cast<ItemStatus>(info[slot].status); }
    ItemStatus status(Slot slot, int column) const;
    void setStatus(Slot slot, ItemStatus status);
    void setStatus(Slot slot, int column, ItemStatus status);
    bool isNew(Slot slot) const { return ::isNew(status(slot)); }
    bool isModified(Slot slot) const { return ::isModified(status(slot)); }
    long modifiedCount() const;
    void resetFlags();                     // everything is saved
    void resetFlags(const RowSet& stored); // these rows as they stood then; what has changed since waits

    // What identifies the stored row in the database, 0: unknown
    qint64 identity(Slot slot) const { return identities[slot]; }
    void setIdentity(Slot slot, qint64 identity) { identities[slot] = identity; }
    void setStored(Slot slot) { info[slot].status = NotModified; }

    Slot slotCount() const { return static_cast<Slot>(info.size()); }

private:
    enum Place : quint8 { Nowhere, Shown, Hidden, Deleted };
    struct Info {
        quint8 status;
        Place place;
    };
    // A changed item keeps what the database has.
    struct Original {
        int column;
        bool modified;
        Any value;
    };
    Original& keepOriginal(Slot slot, int column);
    const Original* findOriginal(Slot slot, int column) const;

    std::vector<Info> info;
    std::vector<qint64> identities;
    std::unordered_map<Slot, std::vector<Original>> originals;
    std::vector<Slot> shown, hidden, deleted;
    std::vector<Slot> order; // of shown and hidden rows together, while any is hidden
};

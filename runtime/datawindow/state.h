#pragma once

#include "runtime/datawindow/children.h"
#include "runtime/datawindow/rowset.h"

class Succession;

inline const QString databaseErrorCaption = QStringLiteral("数据库错误");

// The inside of a store. Its members are spread over the files of this folder by what they do.
struct DataStore::State {
    explicit State(DataStore& store);

    DataStore& store;
    std::shared_ptr<const Definition> definition;
    Layout layout;
    QString select;
    std::vector<Any> selectValues; // that a script gave it; :current is the key of the record the store stands on
    u_transaction* transaction = nullptr;
    std::vector<Any> arguments; // of the last Retrieve, for expressions that name them

    // The common rows, and where this store stands on them
    std::shared_ptr<RowSet> rows;
    long current = 0;
    Slot record = RowSet::none; // of the current row
    bool isAstray = false;      // its record has vanished, and the user hasn't gone to another one
    int column = 0;
    std::vector<bool> selected; // by slot

    // Changes the common rows. Every store that shows them then stands on its record again, or on the row
    // that took its place, and raises its events.
    void changeRows(const std::function<void(RowSet&)>& change, Change kind = Change::Rows);
    // Inside such a change: nobody's record, selection or typed text outlives it.
    void dropRows();
    void standOn(long row, int column);
    void raiseMoves();
    void beginOwnRows();                      // empty ones
    void leaveRows();                         // the others lose them, too, when they are this store's own
    void notify(Change change, long row = 0); // to all sharing stores
    long write(Slot slot, int column, const Any& value, long row); // -1: impossible

    int columnOf(const ColumnName& name) const; // 0: none
    int columnOrFault(const ColumnName& name) const;
    Any itemOf(long row, const ColumnName& name, Buffer buffer, bool original) const; // computed fields, too
    const LayoutObject* fieldOf(int column) const;
    DwObject describe(int column) const;
    int firstColumn() const; // in tab order
    // A sharing store may have set the filter or the order that asks.
    const LayoutObject* computedField(const QString& name) const;
    Any computed(const QString& name, const ExpressionContext& context, long row) const;

    // Sorting, filtering, grouping
    void sortRows(RowSet& rows, bool areRead = false) const; // then also by the earlier sorts
    std::vector<RowSet::SortKey> sortKeys(std::vector<RowSet::SortKey> wanted) const;
    Cells computedCells(const RowSet& rows, const QString& name) const;
    void filterRows(RowSet& rows) const;
    struct Groups {
        quint64 version = 0;
        std::vector<std::vector<long>> starts; // first rows, by level
    };
    mutable Groups groups;

    // Records
    Record recordOf(Slot slot) const;
    Slot slotOf(const Record& record) const; // none: gone
    // Where a store stands that goes back there after reading.
    struct Stand {
        State* state;
        long row;
        std::vector<Record> records; // the current one, then its neighbours; none: it stands nowhere
    };
    std::vector<Record> recordsAround(long row) const;
    std::vector<Stand> stands() const;
    void goBackTo(const Stand& stand, bool isAskedAgain);
    void follow(const Succession& succession, Stand& stand) const;
    QString question() const; // the SELECT with its values

    // Reading. `quiet` leaves the transaction's SQLCode alone.
    long read(const std::vector<Any>& given, bool quiet) { return read(given, quiet, recordOf(record)); }
    // `known` has been read already, and is taken over; with `staying` in place, and these show in any case.
    long read(const std::vector<Any>& given, bool quiet, const Record& standing, RowSet* known = nullptr,
              const std::vector<Record>* staying = nullptr);
    QString withHeadings(QString text) const; // where a message names columns of the table
    bool reportError(const DatabaseError& error, const QString& sql, Buffer buffer, long row); // true: show it

    // Writing: what went wrong, "" when all is saved
    struct Outcome {
        bool saved;
        QString why;
        bool silent = false; // a script or the editor has said it already
    };
    Outcome save(bool accept, bool resetFlags);
    // After a save whose commit is undecided: once it is known to be stored, the rows count as saved.
    void awaitNews();

    // The value being typed
    struct Edit {
        bool pending = false;
        enum { Typed, Chosen, Sought } how = Typed; // Chosen: `text` is the value, not what is shown
        Slot record = RowSet::none;
        int column = 0;
        QString text;
        bool operator==(const Edit&) const = default;
    } edit;
    bool accepting = false;
    bool editProtected = false;
    void wait(decltype(Edit::how) how, const QString& text, bool quietly = false);
    void endEdit();
    QString dataOf(const Edit& typed) const;           // of a list, what stands for the text
    std::optional<Any> meant(const Edit& typed) const; // none: its column can't hold it
    bool isAsStored(const Edit& typed) const;
    bool accept(const Edit& typed); // false: refused
    bool acceptAll();               // what is typed in any store that shows the common rows; false: refused
    QString editText(Slot record, int column) const;

    Children children;
    bool filledByScript = false; // as a child: its parent no longer does
    bool isReport = false;       // nested: shows nothing rather than too much

private:
    void findRecord();
    void raiseRowMove();
    void raiseCellMove();
    bool rowMoved = false, cellMoved = false;
};

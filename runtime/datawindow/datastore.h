#pragma once

#include "runtime/database/u_transaction.h"
#include "runtime/datawindow/definition.h"
#include "runtime/values/event.h"

#include <memory>

enum class Buffer { Primary, Filter, Delete };
enum ItemStatus { NotModified, DataModified, New, NewModified };
constexpr bool isNew(ItemStatus status) { return status == New || status == NewModified; } // not stored yet
constexpr bool isModified(ItemStatus status) { return status == DataModified || status == NewModified; }

// A column name or number, as scripts write either.
struct ColumnName {
    ColumnName(const char* name) : name(QString::fromUtf8(name)) {}
    ColumnName(const QString& name) : name(name) {}
    ColumnName(const String& name) : name(name.text()) {}
    ColumnName(int number) : number(number) {}

    QString name;
    int number = 0;
};

// The object that an event concerns.
struct DwObject {
    QString name; // "datawindow" for the empty area
    QString type; // column, text, compute, button …
    QString text;
    QString band;
};

class RowSet;

// A record, wherever its row stands once the rows have been sorted, filtered or read anew.
struct Record {
    quint64 reading = 0; // that brought it: what was read later has other slots
    quint32 slot = ~quint32(0);
    std::vector<Any> key; // as Definition::key says; empty for a row that isn't stored
    qint64 identity = 0;  // in the table that is written, which stays when the key is changed; 0: unknown
};

// How the rows of a store stand: to come back to it after something else was shown.
struct Arrangement;

// The DataWindow engine: rows in three buffers, their statuses, reading and writing them, and the value
// being typed. It draws nothing; the control DataWindow does, on top of it, and drop-down lists and nested
// reports are such stores too. Rows and columns count from 1. No call throws for an ordinary failure;
// the dot accesses `at` and `set` do.
class DataStore : protected ExpressionContext {
public:
    DataStore();
    explicit DataStore(const QString& dataObject);
    DataStore(const DataStore&) = delete;
    DataStore& operator=(const DataStore&) = delete;
    ~DataStore() override;

    // The object. Setting it, even to the same name, starts afresh; an unknown name leaves none.
    virtual void setDataObject(const QString& name);
    QString dataObject() const;
    void setDefinition(std::shared_ptr<const Definition> definition);
    const Definition* definition() const;
    const Layout& layout() const; // this control's own
    Layout& changeLayout();

    long SetTransObject(u_transaction& transaction);

    // Reading. Surplus arguments are ignored; -1 when it failed.
    template <class... Arguments>
    long Retrieve(const Arguments&... arguments) {
        return retrieve({Any(arguments)...});
    }
    virtual long retrieve(const std::vector<Any>& arguments);
    // What a Retrieve would bring, in a store of its own, for whoever needs his rows until then; null when it failed.
    std::unique_ptr<DataStore> readAside(const std::vector<Any>& arguments) const;
    void takeRows(DataStore& aside); // shows what that one has read, as a Retrieve does
    // The same, but no record that was there changes its place, and `staying` ones stay though they no longer fit.
    void takeRowsInPlace(DataStore& aside, const std::vector<Record>& staying = {});
    const std::vector<Any>& arguments() const; // of the last Retrieve

    // Writing. Never commits; a failure rolls back the whole transaction before `dberror` and the message box.
    long Update(bool accept = true, bool resetFlags = true);
    void ResetUpdate();
    // Update as a transaction of its own: committed, or rolled back with all changes still waiting.
    bool commitChanges(bool accept = true, bool resetFlags = true);
    long ModifiedCount() const;
    long DeletedCount() const;
    bool hasChanges() const; // to save: rows, or what is being typed and isn't what is stored, right or wrong

    // Rows
    long RowCount() const;
    long FilteredCount() const;
    long GetRow() const;
    long SetRow(long row);
    long ScrollToRow(long row);
    long ScrollNextRow();
    long ScrollPriorRow();
    long InsertRow(long before = 0);
    long DeleteRow(long row = 0);
    long Reset();
    Record record(long row) const;
    long rowOf(const Record& record) const; // 0: gone, or not shown
    // As stored now, in its place, whatever a script has added to the SELECT; nothing waits to be saved in it.
    // 0: it isn't stored any more, -1: failed.
    long rereadRow(long row);
    long RowsCopy(long from, long to, Buffer source, DataStore& target, long before, Buffer targetBuffer);
    long RowsMove(long from, long to, Buffer source, DataStore& target, long before, Buffer targetBuffer);
    long SelectRow(long row, bool selected); // row 0: all
    bool IsSelected(long row) const;

    // Items. Reading a column as another type is a Fault, an amount as a number too: it would lose its places.
    String GetItemString(long row, const ColumnName& column, Buffer buffer = Buffer::Primary,
                         bool original = false) const;
    Long GetItemNumber(long row, const ColumnName& column, Buffer buffer = Buffer::Primary,
                       bool original = false) const;
    Decimal GetItemDecimal(long row, const ColumnName& column, Buffer buffer = Buffer::Primary,
                           bool original = false) const;
    Date GetItemDate(long row, const ColumnName& column, Buffer buffer = Buffer::Primary, bool original = false) const;
    DateTime GetItemDateTime(long row, const ColumnName& column, Buffer buffer = Buffer::Primary,
                             bool original = false) const;
    long SetItem(long row, const ColumnName& column, const Any& value);
    // Dot access: any type; a missing row or column is a Fault.
    Any at(long row, const ColumnName& column, Buffer buffer = Buffer::Primary, bool original = false) const;
    void set(long row, const ColumnName& column, const Any& value);
    void copyRow(long from, long to); // all values of a row over another

    ItemStatus GetItemStatus(long row, const ColumnName& column,
                             Buffer buffer = Buffer::Primary) const; // column 0: the row
    long SetItemStatus(long row, const ColumnName& column, Buffer buffer, ItemStatus status);
    bool isNewRow(long row, Buffer buffer = Buffer::Primary) const { return isNew(GetItemStatus(row, 0, buffer)); }

    // Order and selection of rows
    long SetFilter(const String& expression);
    QString filterCriteria() const; // "": none
    long Filter();
    long SetSort(const String& criteria);
    QString sortCriteria() const; // "a A, b D"
    long Sort();
    long Find(const String& expression, long from, long to) const;
    // Filter, order and current record, and what the rows were asked for. Coming back reads again only when
    // something else was read since.
    std::shared_ptr<const Arrangement> arrangement() const;
    void comeBack(const Arrangement& arrangement);

    // The value being typed
    long SetColumn(const ColumnName& column);
    int GetColumn() const;
    QString GetColumnName() const;
    long SetText(const String& text);
    String GetText() const;
    long AcceptText();
    // 1, with row 0 when nothing is missing; -1 failed
    long FindRequired(Buffer buffer, long& row, int& column, QString& name, bool updateOnly);
    // The control passes on what the user types; check boxes and lists accept at once.
    void type(const QString& text);
    void choose(const QString& data);
    // What the keys lead to in an open list waits like typed text; refused, it is gone. `quietly`: no editchanged.
    void propose(const QString& data, bool quietly = false);
    void seek(const QString& letters); // fit no entry of the list: refused when they are accepted
    void undoTyping();                 // back to the stored value; editchanged hears it once nothing waits
    bool isEditing() const;            // text waits to be accepted
    // The user may type into the cell: tab order, protection, read-only and the protect expression agree.
    bool isEnterable(long row, int column) const;
    void setEditProtected(bool protect);
    bool isEditProtected() const;

    // Sharing and children
    long ShareData(DataStore& secondary);
    long ShareDataOff();
    bool sharesRowsWith(const DataStore& other) const;
    long GetChild(const ColumnName& column, DataStore*& child);
    DataStore* child(const ColumnName& column); // null when there is none
    void refreshList(const ColumnName& column); // reads a drop-down list anew, unless a script fills it
    // For a message about what can't be accepted: how the day is written, or in a further line that some names of the
    // list contain it, or else where its entries are made; or nothing.
    QString advice(const ColumnName& column, const QString& typed) const;
    DataStore* nestedReport(long row, const QString& name);

    // Describing and changing
    String Describe(const String& names) const;
    virtual String Modify(const String& changes);
    String select() const;
    void setSelect(const String& sql);
    // With values of its own, named :value_1, :value_2 … in it.
    void setSelect(const String& sql, const std::vector<Any>& values);

    // What only a control on screen knows, such as "firstrowonpage"; "" elsewhere.
    virtual QString screenProperty(const QString& /*name*/) const { return {}; }

    // What the cell shows, after code table, list and format.
    QString displayText(long row, const LayoutObject& object) const;
    Any evaluate(const Expression& expression, long row) const;
    const ExpressionContext& context() const { return *this; }
    Any item(long row, int column) const override;

    Event<long, DwObject, String> editchanged; // row, object, text
    Event<long, DwObject, String> itemchanged; // row, object, data; 1 refuses
    Event<long, DwObject, String> itemerror;   // 1: no message box
    Event<long, DwObject> itemfocuschanged;
    Event<long, long> rowfocuschanging; // current, new; 1 refuses
    Event<long> rowfocuschanged;
    Event<> emptied;         // no current row is left
    Event<long> retrieveend; // rows
    Event<> surveyed;        // all rows are about to be sorted, filtered or looked through
    Event<> updatestart;
    Event<long, String, String, Buffer, long> dberror; // code, text, SQL, buffer, row; 1: no message box

    // What the control does on top, empty here.
    // Order: the rows stand otherwise, by reading, sorting or filtering. Refused: what was typed, which stays.
    enum class Change { Object, Rows, Order, Items, Current, Selection, Edit, Refused, Layout };

protected:
    virtual void changed(Change, long /*row*/ = 0) {}
    virtual void showError(const QString& caption, const QString& text); // database and value errors
    // Asks the user for retrieval arguments; false: cancelled.
    virtual bool askArguments(std::vector<Any>&) { return false; }
    // Reading goes back to the record that was current. Where it has vanished from what was asked for, no row is
    // current until the user chooses one; otherwise the first is.
    virtual bool staysOnRecord() const { return false; }
    // Before the class's and the window's scripts of itemchanged; 1 refuses.
    virtual long itemChanging(long /*row*/, const DwObject&, const String&) { return 0; }
    // After a value that the user changed has been stored.
    virtual void itemStored(long /*row*/, const DwObject&, const String&) {}

    Any computed(long row, const QString& name) const override;
    long rowCount() const override;
    long currentRow() const override;
    bool isRowModified(long row) const override;
    std::pair<long, long> rowsOfPage(long row) const override;
    std::pair<long, long> rowsOfGroup(long row, int level) const override;
    Decimal itemNumber(long row, int column) const override;
    DateTime itemMoment(long row, int column) const override;
    std::optional<std::string_view> itemText(long row, int column, std::string& room) const override;
    quint64 version() const override;

private:
    QString shownText(const LayoutObject& field, const Any& value) const;
    QString storedText(const LayoutObject& field, const QString& shown) const;

    struct State;
    std::unique_ptr<State> state;
    friend class Children;
    friend class Posting;
};

// Tells the user of an error in a store without a screen.
extern std::function<void(const QString& caption, const QString& text)> reportDataError;
// For tests: a store was given an object that doesn't exist.
extern std::function<void(const QString& name)> dataObjectMissing;

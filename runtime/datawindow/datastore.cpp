/*
 * Turns a Definition into the working state of one store. Both constructors and setDataObject end
 * in setDefinition, which drops whatever the former object left and starts with rows, layout and
 * SELECT taken from the new one. Layout and SELECT are held per store, so Modify, changeLayout and
 * setSelect work on this store's state while the Definition stays const.
 */
#include "runtime/datawindow/properties.h"
#include "runtime/datawindow/state.h"

std::function<void(const QString&, const QString&)> reportDataError;
std::function<void(const QString&)> dataObjectMissing;

DataStore::State::State(DataStore& store) : store(store), children(store) {}

DataStore::DataStore() : state(std::make_unique<State>(*this)) { setDefinition(nullptr); }

// Delegates first, so the state exists before the object is set; should the lookup throw a Fault,
// the destructor still runs. The qualified call shows that no override of a derived class is
// reached from here.
DataStore::DataStore(const QString& dataObject) : DataStore() { DataStore::setDataObject(dataObject); }

DataStore::~DataStore() { state->leaveRows(); }

void DataStore::setDataObject(const QString& name) {
    const auto found = Definition::find(name);
    // An empty name takes the object away on purpose, so it isn't reported as missing.
    if (!found && !name.isEmpty() && dataObjectMissing)
        dataObjectMissing(name);
    setDefinition(found);
}

void DataStore::setDefinition(std::shared_ptr<const Definition> definition) {
    state->leaveRows();
    state->definition = std::move(definition);
    const Definition* object = state->definition.get();
    state->layout = object ? object->layout : Layout();
    state->select = object ? object->select : QString();
    state->selectValues.clear();
    // Forgotten with the former object: SetTransObject has to be called again after each change of
    // object.
    state->transaction = nullptr;
    state->arguments.clear();
    state->editProtected = false;
    state->children.clear();
    state->beginOwnRows();
    if (object) {
        for (const auto& values : object->rows) {
            const Slot slot = state->rows->append();
            // A value that doesn't convert to its column's type becomes an empty Any, and surplus
            // values are dropped.
            for (size_t i = 0; i < values.size() && i < object->columns.size(); ++i)
                state->rows->columns[i].set(slot, convert(object->columns[i], values[i]).value_or(Any()));
            state->rows->setStored(slot);
            state->rows->insert(slot, 0);
        }
    }
    state->standOn(RowCount() > 0 ? 1 : 0, state->firstColumn());
    changed(Change::Object);
    state->raiseMoves();
}

QString DataStore::dataObject() const { return state->definition ? state->definition->name : QString(); }
const Definition* DataStore::definition() const { return state->definition.get(); }
const Layout& DataStore::layout() const { return state->layout; }

Layout& DataStore::changeLayout() {
    state->rows->touch(); // totals over computed fields and groups may change
    changed(Change::Layout);
    return state->layout;
}

long DataStore::SetTransObject(u_transaction& transaction) {
    // Only the address is kept, so the transaction must outlive its use by this store.
    state->transaction = &transaction;
    state->children.refresh();
    return 1;
}

String DataStore::Describe(const String& names) const {
    return names.isNull() ? names : String(Properties::describe(*this, names.text()));
}

String DataStore::Modify(const String& changes) {
    const QString answer = Properties::modify(*this, changes.text());
    changed(Change::Layout);
    return answer;
}

String DataStore::select() const { return state->select; }
// Also drops the values that an earlier setSelect brought along.
void DataStore::setSelect(const String& sql) { setSelect(sql, {}); }
void DataStore::setSelect(const String& sql, const std::vector<Any>& values) {
    state->select = sql.text();
    state->selectValues = values;
}

void DataStore::showError(const QString& caption, const QString& text) {
    if (reportDataError)
        reportDataError(caption, text);
}

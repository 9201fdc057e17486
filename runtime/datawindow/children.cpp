/*
 * Keeps the data stores that depend on a parent: choice lists by column and nested reports by
 * object name. They are made when first asked for, take over the parent's transaction if they have
 * none, and are filled by one of the two read() methods. A report has a first store, which serves
 * row 1 and is the model for the stores of other rows. A list also has an index between stored and
 * shown texts, rebuilt when the version of its rows changes.
 */
#include "runtime/datawindow/children.h"

#include "runtime/datawindow/state.h"

#include <algorithm>

namespace {

// The report that scripts change: its parent shows the change.
class FirstReport : public DataStore {
public:
    std::function<void()> whenChanged;

protected:
    // Silent until whenChanged is set, which report() does after the first reading.
    void changed(Change, long) override {
        if (whenChanged)
            whenChanged();
    }
};

} // namespace

// Destroys the stores, so pointers got from list(), report() or reportOf() are no longer valid.
void Children::clear() {
    lists.clear();
    reports.clear();
}

void Children::refresh() {
    for (auto& [column, list] : lists) {
        // A stale list is read when listOf() next meets it. One that was handed out is read at
        // once, because its holder uses the pointer without coming through listOf().
        list.isStale = true;
        if (list.isHandedOut)
            read(list);
    }
    for (auto& [name, report] : reports) {
        // The stores of other rows are made again by reportOf() on demand. The first one is read
        // anew in place, so pointers to it stay valid.
        report.others.clear();
        const LayoutObject* object = parent.layout().find(name);
        if (object && !report.first->state->filledByScript) {
            report.arguments = argumentsOf(1, *object);
            read(*report.first, report.arguments);
        }
    }
}

void Children::read(List& list) {
    DataStore::State& child = *list.store->state;
    if (!child.transaction)
        child.transaction = parent.state->transaction;
    // The list stays stale, and the next listOf() tries again.
    if (!child.transaction)
        return; // once there is one
    list.isStale = false;
    // A list that is filled by script or wants arguments isn't read here, but no longer counts as
    // stale either.
    if (!child.filledByScript && child.definition->arguments.empty())
        child.read({}, true);
}

Children::List* Children::listOf(const LayoutObject& field) {
    if (field.edit.kind != EditStyle::List)
        return nullptr;
    auto found = lists.find(field.column);
    if (found == lists.end()) {
        // An unknown definition leaves no entry behind, so it is looked up again next time.
        const auto definition = Definition::find(field.edit.list);
        if (!definition)
            return nullptr;
        found = lists.try_emplace(field.column).first;
        found->second.store = std::make_unique<DataStore>();
        found->second.store->setDefinition(definition);
        found->second.store->state->filledByScript = field.edit.filledByScript;
    }
    if (found->second.isStale)
        read(found->second);
    return &found->second;
}

DataStore* Children::list(int column) {
    const LayoutObject* field = parent.state->fieldOf(column);
    List* list = field ? listOf(*field) : nullptr;
    return list ? list->store.get() : nullptr;
}

DataStore* Children::handOut(DataStore* child) {
    // Once set, the mark stays. A store that isn't among the lists is passed through unmarked.
    for (auto& [column, list] : lists)
        list.isHandedOut |= list.store.get() == child;
    return child;
}

void Children::readAgain(int column) {
    // list() has made the entry if there was none, so at() finds it.
    if (list(column))
        read(lists.at(column));
}

std::optional<QString> Children::shownFor(const LayoutObject& field, const QString& stored) {
    List* list = listOf(field);
    if (!list)
        return {};
    const RowSet& rows = *list->store->state->rows;
    if (list->indexed != rows.version) {
        list->indexed = rows.version;
        list->shown.clear();
        list->stored.clear();
        const int show = list->store->state->columnOf(field.edit.show);
        const int store = list->store->state->columnOf(field.edit.store);
        for (const Slot slot : rows.everything()) { // a filter narrows the choice, not what cells show
            // Without both columns the index stays empty, and no text is found until the version
            // changes.
            if (show == 0 || store == 0)
                break;
            const QString from = rows.value(slot, store).toString().text();
            const QString to = rows.value(slot, show).toString().text();
            // The first row wins in both directions: with 1 = Red and 2 = Red, both are shown as
            // Red, but Red is stored as 1.
            if (!list->shown.contains(from))
                list->shown.insert(from, to);
            if (!list->stored.contains(to))
                list->stored.insert(to, from);
        }
    }
    const auto found = list->shown.constFind(stored);
    return found == list->shown.constEnd() ? std::nullopt : std::optional(*found);
}

std::optional<QString> Children::storedFor(const LayoutObject& field, const QString& shown) {
    shownFor(field, {}); // brings the index up to date
    const List* list = listOf(field);
    if (!list || !list->stored.contains(shown))
        return {};
    return list->stored.value(shown);
}

std::vector<Any> Children::argumentsOf(long row, const LayoutObject& object) const {
    std::vector<Any> arguments;
    for (const Expression& argument : object.reportArguments)
        arguments.push_back(parent.evaluate(argument, row));
    return arguments;
}

void Children::read(DataStore& report, const std::vector<Any>& arguments) const {
    if (!report.state->transaction)
        report.state->transaction = parent.state->transaction;
    // With too few arguments nothing is read. Surplus ones are passed on.
    if (arguments.size() >= report.state->definition->arguments.size())
        report.state->read(arguments, true);
}

DataStore* Children::report(const LayoutObject& object) {
    Report& report = reports[object.name];
    if (!report.first) {
        const auto definition = Definition::find(object.report);
        if (!definition) {
            // The lookup above has made this entry. It must not stay without a store, since
            // refresh() follows `first` unasked.
            reports.erase(object.name);
            return nullptr;
        }
        auto first = std::make_unique<FirstReport>();
        // The reference outlasts the move below, which passes on the pointer and leaves the object
        // where it is.
        auto& whenChanged = first->whenChanged;
        report.first = std::move(first);
        report.first->setDefinition(definition);
        report.first->state->isReport = true;
        report.arguments = argumentsOf(1, object);
        read(*report.first, report.arguments);
        // Set last, so that the first reading doesn't notify the parent. The entry is captured by
        // reference and has to keep its address in `reports`.
        whenChanged = [this, &report] {
            report.others.clear(); // they take over its filter and looks
            parent.changed(DataStore::Change::Rows);
        };
    }
    return report.first.get();
}

DataStore* Children::reportOf(long row, const LayoutObject& object) {
    DataStore* first = report(object);
    const Slot slot = parent.state->rows->slot(row, Buffer::Primary);
    // The first report also serves rows without a slot, and every row when it is filled by script.
    if (!first || slot == RowSet::none || row == 1 || first->state->filledByScript)
        return first;
    Report& report = reports[object.name];
    // Kept by slot, so a row finds its report again after the rows have changed their order.
    auto& own = report.others[slot];
    if (!own) {
        own = std::make_unique<DataStore>();
        own->setDefinition(first->state->definition);
        // Looks, filter and sort are taken from the first report as it is now. When that one
        // announces a change, this store is dropped and made again.
        own->state->layout = first->state->layout;
        own->state->rows->filter = first->state->rows->filter;
        own->state->rows->sort = first->state->rows->sort;
        own->state->isReport = true;
        read(*own, argumentsOf(row, object));
        own->Filter(); // stored rows weren't read
    }
    return own.get();
}

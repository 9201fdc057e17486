/*
 * Filters, sorts and searches the rows of a DataStore and answers what expressions ask about rows,
 * groups and computed fields. Setting criteria only stores them in the row set; Filter and Sort
 * accept pending input and then apply them through changeRows. Both work on slots: a filter
 * decides which slots show, a sort arranges them all, hidden ones included. While that happens,
 * expressions see the rows through a Sequence, whose row numbers are positions in a list of slots;
 * Find uses the DataStore itself. Group limits are worked out once for each version of the rows.
 */
#include "runtime/datawindow/state.h"

#include <algorithm>
#include <list>

namespace {
// Expressions over all rows in this order, hidden ones included.
class Sequence : public ExpressionContext {
public:
    // Rows and sequence are held by reference and must outlive this object.
    Sequence(const RowSet& rows, const std::vector<Slot>& sequence,
             const std::function<Any(const QString&, const ExpressionContext&, long)>& compute)
        : rows(rows), sequence(sequence), compute(compute) {}

    // Rows count from 1, the sequence from 0. A row outside gives null, which lets expressions
    // look at the row before the first or after the last.
    Any item(long row, int column) const override {
        return row >= 1 && row <= rowCount() ? rows.value(sequence[row - 1], column) : Any();
    }
    Any computed(long row, const QString& name) const override { return compute(name, *this, row); }
    long rowCount() const override { return static_cast<long>(sequence.size()); }
    long currentRow() const override { return 0; }
    // Does not check the range, unlike the item functions: the row must be between 1 and rowCount.
    bool isRowModified(long row) const override { return rows.isModified(sequence[row - 1]); }
    std::pair<long, long> rowsOfPage(long) const override { return {1, rowCount()}; }
    // There are no groups here: a total for a group runs over all rows, hidden ones included.
    std::pair<long, long> rowsOfGroup(long, int) const override { return {1, rowCount()}; }

    Decimal itemNumber(long row, int column) const override {
        return row >= 1 && row <= rowCount() ? rows.columns[column - 1].number(sequence[row - 1]) : Decimal(Null);
    }
    DateTime itemMoment(long row, int column) const override {
        return row >= 1 && row <= rowCount() ? rows.columns[column - 1].moment(sequence[row - 1]) : DateTime(Null);
    }
    std::optional<std::string_view> itemText(long row, int column, std::string& room) const override {
        return row >= 1 && row <= rowCount() ? rows.columns[column - 1].utf8(sequence[row - 1], room) : std::nullopt;
    }
    // Taken once for each Sequence, so it stays the same as long as this view of the rows lives.
    quint64 version() const override { return number; }

private:
    const quint64 number = RowSet::newVersion();
    const RowSet& rows;
    const std::vector<Slot>& sequence;
    std::function<Any(const QString&, const ExpressionContext&, long)> compute;
};
} // namespace

// Takes effect with the next Filter. Blank text removes the filter, while null is refused with -1.
long DataStore::SetFilter(const String& text) {
    if (!definition() || text.isNull())
        return -1;
    try {
        const bool isEmpty = text.text().trimmed().isEmpty();
        state->rows->filter = isEmpty ? Expression() : Expression(text.text(), DefinitionScope(*definition(), false));
        return 1;
    } catch (const Fault&) {
        // A report with a filter that cannot be read shows no rows rather than too many: "1 = 2"
        // holds for none. Elsewhere the old filter stays, because the new expression is built
        // before it is assigned.
        if (state->isReport)
            state->rows->filter = Expression("1 = 2", DefinitionScope(*definition(), false));
        return -1;
    }
}

QString DataStore::filterCriteria() const { return state->rows->filter.text(); }

void DataStore::State::filterRows(RowSet& common) const {
    // Without a filter there is still work if rows are hidden: they all pass and come back.
    if (common.filter.isEmpty() && common.rows(Buffer::Filter).empty())
        return;
    // One entry for each position in everything(), in the same order; position i is row i + 1 for
    // the expression.
    std::vector<bool> passes(common.everything().size(), true);
    if (!common.filter.isEmpty()) {
        const Sequence sequence(common, common.everything(),
                                [&](const QString& name, const ExpressionContext& context, long row) {
                                    return computed(name, context, row);
                                });
        for (size_t i = 0; i < passes.size(); ++i)
            passes[i] = common.filter.holds(sequence, static_cast<long>(i + 1));
    }
    common.show(passes);
}

long DataStore::Filter() {
    // Typed text that is still pending has to reach the rows first, or the filter would judge old
    // values. If it is refused, nothing changes.
    if (!definition() || !state->acceptAll())
        return -1;
    // The same condition under which filterRows has something to do.
    if (!state->rows->filter.isEmpty() || FilteredCount() > 0)
        surveyed();
    state->changeRows([&](RowSet& rows) { state->filterRows(rows); }, Change::Order);
    return 1;
}

// Reads "city D, amount" as city descending, then amount ascending; A and D may be in either case.
// Empty text clears the sort. Any bad criterion returns -1 before the stored keys are touched.
long DataStore::SetSort(const String& text) {
    if (!definition() || text.isNull())
        return -1;
    std::vector<RowSet::SortKey> keys;
    for (const QString& criterion : text.text().split(u',', Qt::SkipEmptyParts)) {
        const QStringList words = criterion.simplified().split(u' ', Qt::SkipEmptyParts);
        if (words.isEmpty())
            continue;
        const QString direction = words.value(1, QStringLiteral("A")).toUpper();
        const LayoutObject* object = state->layout.find(words[0]);
        const int column = state->columnOf(words[0]);
        if (words.size() > 2 || (direction != u"A" && direction != u"D") ||
            (column == 0 && !(object && object->kind == LayoutObject::Compute)))
            return -1;
        // A key is either a column number from 1, or 0 and the name of a computed field.
        keys.push_back({column, column ? QString() : object->name, direction == u"D"});
    }
    surveyed(); // while they stand as before: so do new ones that the keys leave equal
    state->rows->sort = std::move(keys);
    return 1;
}

// A computed field as if it were a column. The rows are numbered as they were read: another sort by their numbers would
// turn them round.
Cells DataStore::State::computedCells(const RowSet& common, const QString& name) const {
    std::vector<Slot> asRead = common.everything();
    // By slot number the rows are in the order they were read, whatever sort is in force now.
    std::ranges::sort(asRead);
    const Sequence sequence(common, asRead, [&](const QString& inner, const ExpressionContext& context, long row) {
        return computed(inner, context, row);
    });
    const LayoutObject* object = computedField(name);
    const Any::Type type = object ? object->text.expression.type() : Any::StringType;
    Definition::Column like;
    // Just three kinds are told apart: text, dates and times, and everything else as an amount. A
    // name that is no computed field counts as text.
    like.type = type == Any::StringType ? Schema::Text : Any::isDate(type) ? Schema::DateTime : Schema::Amount;
    Cells cells(like);
    // Cells are addressed by slot as in a real column, so there must be one for every slot, not
    // just for those in the sequence.
    for (Slot slot = 0; slot < common.slotCount(); ++slot)
        cells.grow();
    // A value that does not convert to the chosen type becomes null.
    for (size_t i = 0; i < asRead.size(); ++i)
        cells.set(asRead[i], convert(like, computed(name, sequence, static_cast<long>(i + 1))).value_or(Any()));
    return cells;
}

// Gives the form that SetSort reads, with the direction always written out: "city D, amount A".
// Group columns appear only if they were asked for.
QString DataStore::sortCriteria() const {
    QStringList criteria;
    for (const RowSet::SortKey& key : state->rows->sort)
        criteria << (key.column ? definition()->columns[key.column - 1].name : key.computed) +
                        (key.descending ? " D" : " A");
    return criteria.join(", ");
}

// Groups stay together: their columns come first, in the wanted direction.
std::vector<RowSet::SortKey> DataStore::State::sortKeys(std::vector<RowSet::SortKey> wanted) const {
    std::vector<RowSet::SortKey> keys;
    // Groups alone do not cause a sort; without wanted keys the order is left as it is.
    if (wanted.empty())
        return {};
    for (const Layout::Group& group : layout.groups) {
        for (const int column : group.by) {
            // Grouped by region and asked for "amount D, region D", the keys become region D,
            // amount D. A group column nobody asked for goes ascending. Erasing the found key
            // keeps it from coming a second time at the end.
            const auto found = std::ranges::find(wanted, column, &RowSet::SortKey::column);
            keys.push_back(found == wanted.end() ? RowSet::SortKey{column, {}, false} : *found);
            if (found != wanted.end())
                wanted.erase(found);
        }
    }
    keys.insert(keys.end(), wanted.begin(), wanted.end());
    return keys;
}

void DataStore::State::sortRows(RowSet& common, bool areRead) const {
    // Remembers earlier sorts behind the present one: city first and amount later gives amount,
    // city. A column sorted again moves to the front with its new direction, and an empty sort
    // forgets them all.
    std::vector<RowSet::SortKey> sortedBy = common.sort;
    for (const RowSet::SortKey& earlier : common.sortedBy)
        if (!sortedBy.empty() && std::ranges::none_of(sortedBy, [&](const RowSet::SortKey& key) {
                return key.column == earlier.column && key.computed == earlier.computed;
            }))
            sortedBy.push_back(earlier);
    common.sortedBy = sortedBy;

    struct Key {
        const Cells* cells;
        bool descending;
    };
    std::vector<Key> keys;
    // A list, because the keys point to its elements, which must not move when another is added.
    std::list<Cells> computedKeys;
    const std::vector<Slot>& everything = common.everything();
    // With areRead the whole history decides. Otherwise the present keys are enough, since the
    // stable sort keeps what earlier sorts left among equal rows.
    for (const RowSet::SortKey& key : sortKeys(areRead ? sortedBy : common.sort)) {
        if (key.column == 0)
            computedKeys.push_back(computedCells(common, key.computed));
        keys.push_back({key.column ? &common.columns[key.column - 1] : &computedKeys.back(), key.descending});
    }
    if (keys.empty())
        return;

    // What decides between most rows lies side by side.
    struct Entry {
        // The beginnings of the first two keys as numbers, so that most comparisons need not touch
        // the cells.
        quint64 first, second;
        Slot slot;
    };
    // Inverting all bits turns the order round: 3 is less than 5, but ~3 is greater than ~5.
    const auto begin = [](const Key& key, Slot slot) {
        const quint64 begins = key.cells->sortKey(slot);
        return key.descending ? ~begins : begins;
    };
    // With a single key both numbers are the same, so the second never decides anything.
    const size_t second = keys.size() > 1 ? 1 : 0;
    // True as long as the number holds the whole value of the first key in every row. If two long
    // values merely begin alike, the second key must not decide before the first is compared in
    // full. One such row switches the shortcut off for all, so that every pair is judged by the
    // same rule.
    bool firstIsWhole = true;
    std::vector<Entry> entries;
    entries.reserve(everything.size());
    for (const Slot slot : everything) {
        entries.push_back({begin(keys[0], slot), begin(keys[second], slot), slot});
        firstIsWhole = firstIsWhole && keys[0].cells->isWholeInKey(slot);
    }
    std::stable_sort(entries.begin(), entries.end(), [&](const Entry& a, const Entry& b) {
        if (a.first != b.first)
            return a.first < b.first;
        if (firstIsWhole && a.second != b.second)
            return a.second < b.second;
        // Starts again from the first key, as equal numbers need not mean equal values.
        for (const Key& key : keys) {
            // If a is smaller, order is negative: ascending gives true and a goes first,
            // descending gives false.
            if (const int order = key.cells->compare(a.slot, b.slot))
                return (order < 0) != key.descending;
        }
        // Equal in every key: the stable sort leaves the two rows in their present order.
        return false;
    });
    std::vector<Slot> sequence;
    sequence.reserve(entries.size());
    for (const Entry& entry : entries)
        sequence.push_back(entry.slot);
    // The same slots as in everything(), none lost or added, only in another order.
    common.arrange(std::move(sequence));
}

long DataStore::Sort() {
    // Pending input is accepted first, so that the sort sees the value just typed.
    if (!definition() || AcceptText() != 1)
        return -1;
    state->changeRows([&](RowSet& rows) { state->sortRows(rows); }, Change::Order);
    return 1;
}

// Returns the first matching row, 0 if there is none and -1 for null text or a Fault in the
// expression. The limits are cut to the existing rows, and the search runs forwards only: from 5
// to 3 finds nothing.
long DataStore::Find(const String& text, long from, long to) const {
    if (!definition() || text.isNull())
        return -1;
    try {
        const Expression wanted(text.text(), DefinitionScope(*definition(), false));
        for (long row = std::max(from, 1L); row <= std::min(to, RowCount()); ++row) {
            if (wanted.holds(*this, row))
                return row;
        }
        return 0;
    } catch (const Fault&) {
        return -1;
    }
}

const LayoutObject* DataStore::State::computedField(const QString& name) const {
    // The own layout goes first, then those of the stores that share the rows. The first object
    // with the name decides: if it is not a computed field, the result is null and the search does
    // not go on.
    const LayoutObject* object = layout.find(name);
    for (size_t i = 0; !object && i < rows->stores.size(); ++i)
        object = rows->stores[i]->layout().find(name);
    return object && object->kind == LayoutObject::Compute ? object : nullptr;
}

// Computed fields and arguments, by name.
Any DataStore::State::computed(const QString& name, const ExpressionContext& context, long row) const {
    // Arguments win over computed fields of the same name. Definition and values may differ in
    // number, so the shorter list ends the loop.
    for (size_t i = 0; definition && i < definition->arguments.size() && i < arguments.size(); ++i) {
        if (definition->arguments[i].name.compare(name, Qt::CaseInsensitive) == 0)
            return arguments[i];
    }
    const LayoutObject* object = computedField(name);
    if (!object)
        return Null;
    // A field without an expression gives its fixed text. Otherwise the caller's context is passed
    // on, so computed fields inside it are worked out over the same rows.
    return object->text.expression.isEmpty() ? Any(object->text.value) : object->text.expression.value(context, row);
}

Any DataStore::computed(long row, const QString& name) const { return state->computed(name, *this, row); }
long DataStore::rowCount() const { return RowCount(); }
long DataStore::currentRow() const { return GetRow(); }

bool DataStore::isRowModified(long row) const {
    const Slot slot = state->rows->slot(row, Buffer::Primary);
    // A row that does not exist has no slot and counts as unmodified.
    return slot != RowSet::none && state->rows->isModified(slot);
}

// Without pages all rows are one.
std::pair<long, long> DataStore::rowsOfPage(long) const { return {1, RowCount()}; }

std::pair<long, long> DataStore::rowsOfGroup(long row, int level) const {
    const RowSet& rows = *state->rows;
    State::Groups& groups = state->groups;
    const auto& levels = state->layout.groups;
    // The starts of all groups are found in one pass and kept until the version of the rows
    // changes.
    if (groups.version != rows.version) {
        groups.version = rows.version;
        groups.starts.assign(levels.size(), {});
        for (long i = 1; i <= RowCount(); ++i) {
            bool begins = i == 1; // with an outer group every inner one begins
            for (size_t depth = 0; depth < levels.size(); ++depth) {
                // Compares each row with the one before it. For row 1 begins is already true, so
                // row 0 is never asked for. Equal values that do not stand together form separate
                // groups, which is why sortKeys puts group columns first.
                begins = begins || std::any_of(levels[depth].by.begin(), levels[depth].by.end(), [&](int column) {
                             return rows.columns[column - 1].compare(rows.slot(i - 1, Buffer::Primary),
                                                                     rows.slot(i, Buffer::Primary)) != 0;
                         });
                if (begins)
                    groups.starts[depth].push_back(i);
            }
        }
    }
    // Level 0 and levels that do not exist mean all rows.
    if (level < 1 || level > static_cast<int>(levels.size()))
        return {1, RowCount()};
    const auto& starts = groups.starts[level - 1];
    // The first start after the row ends its group. With starts 1, 4, 9 and 12 rows, row 5 gives 4
    // to 8 and row 10 gives 9 to 12. Without rows the result is 1 to 0, an empty range.
    const auto next = std::upper_bound(starts.begin(), starts.end(), row);
    return {next == starts.begin() ? 1 : next[-1], next == starts.end() ? RowCount() : *next - 1};
}

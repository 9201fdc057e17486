/*
 * Finds rows again after they were read anew or put into another order. A Record holds the
 * reading, slot, identity and stored key of a row, and slotOf() turns it back into a slot,
 * directly within the same reading and by comparison after another. stands() notes where the
 * stores that share rows stand, and goBackTo() puts a store back there. arrangement() and
 * comeBack() do so for a whole order of rows, and rereadRow() fetches a single row by its key.
 */
#include "runtime/datawindow/query.h"
#include "runtime/datawindow/state.h"
#include "runtime/datawindow/succession.h"

#include <algorithm>

// The sequence is of use only while the rows are of the same reading. After another one the sort
// keys and the records around the current row take its place.
struct Arrangement {
    QString question;
    quint64 reading;
    std::vector<Slot> sequence; // of all rows
    Expression filter;
    std::vector<RowSet::SortKey> sort, sortedBy;
    long row; // the current one
    std::vector<Record> around;
};

// Finding one again --------------------------------------------------------------------------------------

// As it is stored: what has been typed over the key isn't in the database.
Record DataStore::State::recordOf(Slot slot) const {
    Record record{rows->reading, slot, {}};
    // A new row has no key in the database, so its record can be found only by its slot, within
    // this reading.
    if (slot == RowSet::none || rows->isNew(slot))
        return record;
    record.identity = rows->identity(slot);
    for (const int column : definition->key())
        record.key.push_back(rows->original(slot, column));
    return record;
}

Slot DataStore::State::slotOf(const Record& record) const {
    if (record.reading == rows->reading)
        return rows->isAlive(record.slot) ? record.slot : RowSet::none;
    const std::vector<int> key = definition ? definition->key() : std::vector<int>();
    // A record without a key, or one made with another number of key columns, can't be compared.
    if (record.key.empty() || record.key.size() != key.size())
        return RowSet::none;
    std::vector<std::string> wanted;
    for (const Any& value : record.key)
        wanted.push_back(value.toString().text().toStdString());
    std::string room;
    const auto holds = [&](Slot slot, size_t i) {
        // A touched row is compared by its original value. An untouched one is read straight from
        // the column where that is possible, with `room` as space to be used again.
        if (rows->status(slot) != NotModified)
            return rows->original(slot, key[i]).toString().text().toStdString() == wanted[i];
        const auto text = rows->columns[key[i] - 1].utf8(slot, room);
        return text ? *text == wanted[i] : rows->value(slot, key[i]).toString().text().toStdString() == wanted[i];
    };
    const auto holdsKey = [&](Slot slot) {
        size_t i = 0;
        while (i < key.size() && holds(slot, i))
            ++i;
        return i == key.size();
    };
    const auto isSame = [&](Slot slot) { return record.identity != 0 && rows->identity(slot) == record.identity; };
    const auto find = [&](const auto& fits) {
        const auto& all = rows->everything();
        const auto found = std::ranges::find_if(all, [&](Slot slot) { return !rows->isNew(slot) && fits(slot); });
        return found == all.end() ? RowSet::none : *found;
    };
    // The searches go from strict to loose, and each runs only when those before found nothing:
    // identity and key, identity alone, key alone where one side has no identity, and last a
    // single unique key column that isn't empty.
    Slot found = find([&](Slot slot) { return isSame(slot) && holdsKey(slot); });
    if (found == RowSet::none && record.identity != 0) // its key has been changed
        found = find(isSame);
    if (found == RowSet::none) // not one that only looks alike
        found = find([&](Slot slot) { return (record.identity == 0 || rows->identity(slot) == 0) && holdsKey(slot); });
    for (size_t i = 0; i < key.size() && found == RowSet::none; ++i)
        if (definition->columns[key[i] - 1].unique && !wanted[i].empty())
            found = find([&](Slot slot) { return holds(slot, i); });
    return found;
}

Record DataStore::record(long row) const { return state->recordOf(state->rows->slot(row, Buffer::Primary)); }
long DataStore::rowOf(const Record& record) const { return state->rows->rowOf(state->slotOf(record), state->current); }

// Reading anew -------------------------------------------------------------------------------------------

QString DataStore::State::question() const {
    QStringList parts{select};
    for (const auto* values : {&arguments, &selectValues})
        for (const Any& value : *values)
            parts << value.toString().text();
    // The separator keeps the values apart: without it "1", "23" and "12", "3" would make the same
    // question.
    return parts.join(QChar(0));
}

// Itself first; none around nowhere.
std::vector<Record> DataStore::State::recordsAround(long row) const {
    std::vector<Record> records;
    if (row < 1)
        return records;
    // For row 5 this tries 5, 6 and 4, so the row that moves up comes before the one above.
    for (const long near : {row, row + 1, row - 1})
        if (const Slot slot = rows->slot(near, Buffer::Primary); slot != RowSet::none)
            records.push_back(recordOf(slot));
    return records;
}

std::vector<DataStore::State::Stand> DataStore::State::stands() const {
    std::vector<Stand> result;
    for (DataStore* const sharing : rows->stores) {
        State& state = *sharing->state;
        // A store on no row is left out, unless it is there because its record vanished: that one
        // may still come back.
        if (!sharing->staysOnRecord() || (state.current == 0 && !state.isAstray))
            continue;
        result.push_back({&state, state.current, recordsAround(state.current)});
    }
    return result;
}

// Asked for something else, the rows begin with the first. Where the record has vanished, nobody has chosen another for
// the next command; only a row that was never stored leaves its place to its neighbour, and a form always shows one.
void DataStore::State::goBackTo(const Stand& stand, bool isAskedAgain) {
    const bool isForm = layout.style == Layout::Form;
    // recordOf() gives a key only to rows that were stored, so an empty one marks a new row.
    const bool wasStored = !stand.records.empty() && !stand.records.front().key.empty();
    for (const Record& record : stand.records) {
        if (const long row = rows->rowOf(slotOf(record), current); row > 0)
            return standOn(row, column);
        // The neighbours get a turn only when the same question was asked again, and then for a
        // form or for a row that was never stored.
        if (!isAskedAgain || (wasStored && !isForm))
            break;
    }
    isAstray = isAskedAgain && !isForm && store.RowCount() > 0 && (wasStored || stand.records.empty());
    // If no neighbour is found either, the old row number is cut to what is there: row 7 of now 6
    // rows gives 6.
    if (isAskedAgain)
        standOn(isAstray ? 0 : std::min(stand.row, store.RowCount()), column);
}

// Records that are gone may still be found by a key that nobody else has.
void DataStore::State::follow(const Succession& succession, Stand& stand) const {
    for (Record& record : stand.records)
        if (const Slot heir = succession.heirOf(record.slot); heir != RowSet::none) {
            // With the new reading in it, slotOf() takes the slot directly and compares no keys.
            record.reading = rows->reading;
            record.slot = heir;
        }
}

// Gives 1 when the row was read, 0 when it is no longer stored, and -1 when it couldn't be asked
// for or the database failed.
long DataStore::rereadRow(long row) {
    const Slot slot = state->rows->slot(row, Buffer::Primary);
    if (slot == RowSet::none || !definition() || !state->transaction)
        return -1;
    std::vector<Definition::Argument> declared = definition()->arguments;
    std::vector<Any> values = state->arguments;
    QStringList tests;
    for (const int column : definition()->key()) {
        const QString name = "key_" + QString::number(column);
        const Any value = state->rows->original(slot, column);
        // An equals sign never matches null, so null needs a test of its own. Its argument is
        // still added below, to keep `declared` and `values` in step, but no `?` refers to it.
        tests << definition()->columns[column - 1].source + (value.isNull() ? " is null" : " = :" + name);
        declared.push_back({name, value.type()});
        values.push_back(value);
    }
    try {
        const Query query(narrowed(definition()->select, tests.join(" and ")), declared, definition()->updateTable);
        const auto statement = state->transaction->forReading().prepare(query.sql);
        for (size_t i = 0; i < query.arguments.size(); ++i)
            statement->bind(int(i + 1), values[query.arguments[i]]);
        const auto isOther = [&] { // with the same key
            return query.identifiesRows && state->rows->identity(slot) != 0 &&
                   statement->integer(statement->columnCount() - 1) != state->rows->identity(slot);
        };
        do {
            if (!statement->step())
                return 0;
        } while (isOther());
        // The edit ends only once the stored row is found, so a failed attempt leaves what is
        // being typed.
        state->endEdit();
        state->rows->reread(slot, *statement);
    } catch (const DatabaseError& failure) {
        if (state->reportError(failure, definition()->select, Buffer::Primary, row))
            showError(databaseErrorCaption, failure.text());
        return -1;
    }
    state->notify(Change::Items, row);
    return 1;
}

// Coming back --------------------------------------------------------------------------------------------

std::shared_ptr<const Arrangement> DataStore::arrangement() const {
    const RowSet& rows = *state->rows;
    return std::make_shared<Arrangement>(rows.question, rows.reading, rows.everything(), rows.filter, rows.sort,
                                         rows.sortedBy, GetRow(), state->recordsAround(GetRow()));
}

void DataStore::comeBack(const Arrangement& before) {
    // What can't be accepted is dropped, as an open edit must not stay on a row that is about to
    // move.
    if (AcceptText() != 1)
        state->endEdit();
    state->rows->filter = before.filter;
    state->rows->sort = before.sort;
    const bool isOtherwiseSorted = state->rows->sortedBy != before.sortedBy; // equal rows stand as they are read
    state->rows->sortedBy = before.sortedBy;
    // Nothing is read again when the rows are still of that reading, or when a newer one asked the
    // same question and was sorted alike.
    if (state->rows->reading != before.reading && (state->rows->question != before.question || isOtherwiseSorted))
        state->read(state->arguments, false, before.around.empty() ? Record() : before.around.front());
    state->changeRows(
        [&](RowSet& rows) {
            // The old sequence fits only the very same set of rows: with 5 rows then and 6 now the
            // sizes differ, and the rows are sorted instead.
            const bool areSame = rows.reading == before.reading && rows.everything().size() == before.sequence.size() &&
                                 std::ranges::all_of(before.sequence, [&](Slot slot) { return rows.isAlive(slot); });
            if (areSame)
                rows.arrange(before.sequence);
            else
                state->sortRows(rows, true);
            state->filterRows(rows);
            // Comes after the filter, which might have hidden the record to return to. Going back
            // comes last, when the row numbers are settled.
            if (!before.around.empty())
                rows.showToo(state->slotOf(before.around.front()));
            state->goBackTo({state.get(), before.row, before.around}, rows.question == before.question);
        },
        Change::Order);
}

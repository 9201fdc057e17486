/*
 * Runs a store's SELECT and puts the result into a row set that stores may share. A read settles
 * the arguments, fills a separate row set and only then swaps it in, so the old rows stand until
 * the database has answered. Rows can also be read into a second store and handed over later,
 * through the same swap but without asking the database again. Sorting, filtering and the return
 * to former positions follow the swap.
 */
#include "runtime/datawindow/query.h"
#include "runtime/datawindow/state.h"
#include "runtime/datawindow/succession.h"

#include <algorithm>

namespace {
Any asArgument(const Any& value, Any::Type type) {
    switch (type) {
    case Any::StringType:
        return value.toString();
    case Any::LongType:
        return value.toLong();
    case Any::DecimalType:
        return value.toDecimal();
    case Any::DateType:
        return value.toDate();
    case Any::DateTimeType:
        return value.toDateTime();
    default:
        return value;
    }
}

void fill(RowSet& rows, Statement& statement, bool identifiesRows) {
    const int columns = static_cast<int>(rows.columns.size());
    while (statement.step()) {
        const int read = statement.columnCount();
        // Surplus columns are tolerated, missing ones are not: 3 columns and an identity need at
        // least 4 in the SELECT. The check runs per row, so an empty result passes.
        if (read < columns + identifiesRows)
            throw DatabaseError(
                QString("the SELECT has %1 columns, the object %2").arg(read - identifiesRows).arg(columns));
        const Slot slot = rows.append(statement);
        if (identifiesRows)
            rows.setIdentity(slot, statement.integer(read - 1));
        rows.insert(slot, 0);
    }
    rows.squeeze();
}
} // namespace

long DataStore::retrieve(const std::vector<Any>& given) { return state->read(given, false); }

const std::vector<Any>& DataStore::arguments() const { return state->arguments; }

// Reads into a store of its own, so the rows here stay as they are. The current record goes along
// for its key. A failed read gives null.
std::unique_ptr<DataStore> DataStore::readAside(const std::vector<Any>& given) const {
    auto aside = std::make_unique<DataStore>();
    aside->setDefinition(state->definition);
    aside->SetTransObject(*state->transaction);
    aside->setSelect(state->select, state->selectValues);
    aside->SetSort(""); // as they are stored
    const bool isRead = aside->state->read(given, false, state->recordOf(state->record)) >= 0;
    return isRead ? std::move(aside) : nullptr;
}

// The rows go over by a swap after this store's own were cleared, which leaves the other store
// with an empty row set.
void DataStore::takeRows(DataStore& aside) { state->read(aside.arguments(), false, {}, aside.state->rows.get()); }

void DataStore::takeRowsInPlace(DataStore& aside, const std::vector<Record>& staying) {
    RowSet& fresh = *aside.state->rows;
    // Copied are only records that still exist here and that the new rows lack, or they would
    // appear twice.
    for (const Record& record : staying)
        if (const Slot slot = state->slotOf(record); slot != RowSet::none && aside.rowOf(record) == 0)
            fresh.appendCopy(*state->rows, slot);
    state->read(aside.arguments(), false, {}, &fresh, &staying);
}

// Gives the number of rows read, including those the filter then hides, or -1 on failure.
// Cancelling the question for arguments is no failure: the rows are dropped, retrieveend gets 0
// and 0 is returned.
long DataStore::State::read(const std::vector<Any>& given, bool quiet, const Record& standing, RowSet* known,
                            const std::vector<Record>* staying) {
    if (!definition || select.isEmpty() || !transaction)
        return -1;
    const auto& declared = definition->arguments;
    std::vector<Any> values = given;
    bool cancelled = false;
    if (given.empty() && !declared.empty())
        cancelled = !store.askArguments(values);
    // Too few values end the read before the old arguments or rows are touched; surplus ones are
    // ignored.
    if (!cancelled && values.size() < declared.size())
        return -1;
    if (!cancelled) {
        arguments.clear();
        for (size_t i = 0; i < declared.size(); ++i)
            arguments.push_back(asArgument(values[i], declared[i].type));
    }

    long found = 0;
    QString sql = select;
    std::optional<DatabaseError> error;
    u_transaction& database = *transaction; // scripts may take the object away
    const auto ask = [&](RowSet& fresh) {
        Connection& connection = database.forReading();
        auto named = declared;
        auto values = arguments;
        for (const Any& value : selectValues) {
            values.push_back(value);
            // The size is taken after the push: with 2 arguments the first select value makes it
            // 3, hence value_1.
            named.push_back({"value_" + QString::number(values.size() - arguments.size()), value.type()});
        }
        // Only a key of one column can be passed as current; otherwise it is null.
        values.push_back(standing.key.size() == 1 ? standing.key.front() : Any());
        named.push_back({"current", values.back().type()});
        const Query query(select, named, definition->updateTable);
        // Set before prepare, which may throw, so that the error is reported with this text and
        // not the plain select.
        sql = query.sql;
        const auto statement = connection.prepare(sql);
        for (size_t i = 0; i < query.arguments.size(); ++i)
            statement->bind(static_cast<int>(i + 1), values[query.arguments[i]]);
        fill(fresh, *statement, query.identifiesRows);
    };
    const auto unlessFailed = [&](const auto& step) {
        try {
            step();
        } catch (const DatabaseError& failure) {
            error = failure;
        } catch (const Fault& failure) {
            error = DatabaseError(failure.text(), failure.code);
        }
    };
    RowSet fresh(definition->columns);
    if (!known && !cancelled)
        unlessFailed([&] { ask(fresh); });
    const auto showRows = [&](RowSet& common) {
        // The positions and the succession need the old rows, so both are taken before dropRows
        // clears them.
        auto before = stands();
        const QString asked = std::exchange(common.question, question());
        std::optional<Succession> succession;
        if (staying)
            succession.emplace(common, *known, definition->key());
        dropRows();
        if (cancelled)
            return;
        if (!error)
            unlessFailed([&] {
                common.exchange(known ? *known : fresh);
                found = static_cast<long>(common.everything().size());
                sortRows(common, true);
                if (succession)
                    succession->arrange(common, !common.sort.empty() || isOrdered(select));
                filterRows(common);
                for (const Record& record : staying ? *staying : std::vector<Record>())
                    common.showToo(slotOf(record));
                // Reached only when the steps above worked. A clear starts a new reading, so equal
                // numbers mean that the rows are a whole answer, which a later failed read for the
                // same question may keep.
                common.answer = common.reading;
            });
        if (error)
            dropRows();
        else
            children.refresh();
        for (Stand& stand : before) {
            if (succession)
                follow(*succession, stand);
            stand.state->goBackTo(stand, asked == common.question);
        }
    };
    const bool areAnswer = rows->answer == rows->reading && rows->question == question();
    if (error && areAnswer) // what was read before for the same stays, but for what is left out now
        changeRows([&](RowSet& common) { filterRows(common); }, Change::Order);
    else
        changeRows(showRows, Change::Order);
    if (error) {
        if (!quiet && reportError(*error, sql, Buffer::Primary, 0))
            store.showError(databaseErrorCaption, error->text());
        return -1;
    }
    store.retrieveend(found);
    if (!quiet)
        database.report(0); // whatever the scripts have run
    return found;
}

// Gives false when the dberror event returned 1, which suppresses the message.
bool DataStore::State::reportError(const DatabaseError& error, const QString& sql, Buffer buffer, long row) {
    u_transaction& database = *transaction;
    database.report(-1, &error);
    const bool isShown = store.dberror(error.code, error.text(), sql, buffer, row) != 1;
    database.report(-1, &error); // whatever the script has run
    return isShown;
}

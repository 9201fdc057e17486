/*
 * Runs a caller's steps inside one database transaction and either commits them together or rolls
 * them back. post() owns the course: begin, the steps, the closing steps by name, a last look at
 * the saved stores, then the commit. Steps leave early by throwing, a Refusal for a condition that
 * isn't met and a Fault for an error, and post() turns both into the Posted it returns. Saved
 * stores keep their update flags until the commit has succeeded.
 */
#include "runtime/datawindow/posting.h"

#include "runtime/datawindow/rowwriter.h"
#include "runtime/datawindow/state.h"

#include <algorithm>

namespace {
// Ends a posting on purpose.
struct Refusal {
    // Not derived from Fault, so post() can tell the two apart and set isRefused for this one
    // alone.
    QString why;
};
} // namespace

void Posting::refuse(const QString& why) { throw Refusal{why}; }

void Posting::require(bool condition, const QString& why) {
    if (!condition)
        refuse(why);
}

void Posting::test() {
    // Only a negative code ends the posting; a statement that hits no row passes here and shows in
    // the caller's bool.
    if (transaction.SQLCode < 0)
        throw Fault(transaction.SQLErrText);
}

void Posting::requireSaved() {
    // A write after save() isn't in the database, yet ResetUpdate() would clear its flag after the
    // commit.
    for (const Saved& each : saved)
        require(each.store->state->rows->lastWrite == each.lastWrite,
                each.store->dataObject() + " was changed after it had been saved");
}

void Posting::save(DataStore& store) {
    // The flags stay until the commit, so a second save would write the same rows again.
    for (const Saved& earlier : saved) {
        if (earlier.store->sharesRowsWith(store))
            throw Fault(store.dataObject() + " is saved twice in one posting");
    }
    const DataStore::State::Outcome outcome = store.state->save(true, false);
    if (!outcome.saved)
        throw Fault(outcome.why);
    // The counter is taken after the save, so what the save itself writes into the rows doesn't
    // count as a later change.
    saved.push_back({&store, store.state->rows->lastWrite});
}

bool Posting::tryExecute(const QString& sql, const u_transaction::Values& arguments) {
    const bool hit = transaction.Execute(sql, arguments);
    test();
    return hit;
}

void Posting::execute(const QString& sql, const u_transaction::Values& arguments) {
    require(tryExecute(sql, arguments), QStringLiteral("要修改的数据已不存在，可能已被其他用户修改。"));
}

// The first step given under a name stays and later ones are dropped.
void Posting::atEnd(const QString& name, std::function<void()> step) { ending.try_emplace(name, std::move(step)); }

void Posting::keep(DataStore& store) {
    kept.push_back({&store, std::make_shared<RowSet>(*store.state->rows), store.GetRow()});
}

void Posting::undo() {
    for (const Kept& each : kept)
        each.store->state->changeRows([&](RowSet& rows) {
            rows = *each.rows;
            rows.touch();
            each.store->state->standOn(each.current, each.store->GetColumn());
        });
}

// The rows stay as they were sent: that is what they are compared with then.
void Posting::awaitNews() {
    for (const Saved& each : saved)
        each.store->state->awaitNews();
}

// Seeing -------------------------------------------------------------------------------------------------

namespace {
const QString isChanged = QStringLiteral("其他用户刚刚修改或删除了这里的内容。"),
              isLonger = QStringLiteral("其他用户刚刚增加了明细。");
}

void Posting::requireAsRead(const DataStore& store, long row) {
    const Slot slot = store.state->rows->slot(row, Buffer::Primary);
    require(RowWriter(transaction, *store.definition(), *store.state->rows).isAsRead(slot), isChanged);
}

void Posting::requireAsRead(const DataStore& store, const QString& column, const Any& value) {
    RowSet& rows = *store.state->rows;
    RowWriter writer(transaction, *store.definition(), rows);
    // Counts the rows that were read, including filtered and deleted ones, as those are still
    // stored. With three lines read, one of them deleted and a new one typed, known is 3, so a
    // stored count of 4 refuses.
    qint64 known = 0;
    for (const Buffer buffer : {Buffer::Primary, Buffer::Filter, Buffer::Delete})
        for (const Slot slot : rows.rows(buffer))
            if (!rows.isNew(slot)) {
                require(writer.isAsRead(slot), isChanged);
                ++known;
            }
    Long stored;
    select("select count(*) from " + store.definition()->updateTable + " where " + column + " = ?", {value}, stored);
    require(bool(stored <= known), isLonger);
}

void Posting::remove(const DataStore& store, const Record& shown) {
    RowSet& rows = *store.state->rows;
    RowWriter writer(transaction, *store.definition(), rows);
    // A slot means something only within its own reading, so the readings are compared before the
    // slot is used.
    require(shown.reading == rows.reading && rows.isAlive(shown.slot) && writer.isAsRead(shown.slot), isChanged);
    writer.remove(shown.slot);
}

Posted post(u_transaction& transaction, const std::function<void(Posting&)>& steps) {
    static std::vector<u_transaction*> running;
    if (std::find(running.begin(), running.end(), &transaction) != running.end())
        throw Fault(QStringLiteral("a posting inside a posting would commit half of it"));
    running.push_back(&transaction);
    const auto end = qScopeGuard([&] { std::erase(running, &transaction); });

    Posting posting(transaction);
    Posted failed;
    try {
        transaction.Begin();
        steps(posting);
        // These run before requireSaved(), so a store they change behind its save is noticed too.
        for (const auto& [name, step] : posting.ending)
            step();
        posting.requireSaved();
        if (transaction.Commit()) {
            for (const Posting::Saved& each : posting.saved)
                each.store->ResetUpdate();
            return {true, {}};
        }
        failed.why = transaction.SQLErrText;
        // Neither rollback nor undo here: the commit may have succeeded, so the rows must not go
        // back to older values.
        if (transaction.isUndecided()) {
            posting.awaitNews();
            return failed;
        }
    } catch (const Refusal& refusal) {
        failed = {false, refusal.why, true};
    } catch (const Fault& fault) {
        failed.why = fault.text();
    } catch (...) {
        transaction.Rollback();
        posting.undo();
        throw;
    }
    transaction.Rollback();
    posting.undo();
    return failed;
}

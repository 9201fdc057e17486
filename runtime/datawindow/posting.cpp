#include "runtime/datawindow/posting.h"

#include "runtime/datawindow/state.h"

#include <algorithm>

namespace {
// Ends a posting on purpose.
struct Refusal {
    QString why;
};
} // namespace

void Posting::refuse(const QString& why) { throw Refusal{why}; }

void Posting::require(bool condition, const QString& why) {
    if (!condition)
        refuse(why);
}

void Posting::test() {
    if (transaction.SQLCode < 0)
        refuse(transaction.SQLErrText);
}

void Posting::requireSaved() {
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
        refuse(outcome.why);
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

Posted post(u_transaction& transaction, const std::function<void(Posting&)>& steps) {
    static std::vector<u_transaction*> running;
    if (std::find(running.begin(), running.end(), &transaction) != running.end())
        throw Fault(QStringLiteral("a posting inside a posting would commit half of it"));
    running.push_back(&transaction);
    const auto end = qScopeGuard([&] { std::erase(running, &transaction); });

    Posting posting(transaction);
    QString why;
    try {
        transaction.Begin();
        steps(posting);
        posting.requireSaved();
        if (transaction.Commit()) {
            for (const Posting::Saved& each : posting.saved)
                each.store->ResetUpdate();
            return {true, {}};
        }
        why = transaction.SQLErrText;
    } catch (const Refusal& refusal) {
        why = refusal.why;
    } catch (const Fault& fault) {
        why = fault.text();
    } catch (...) {
        transaction.Rollback();
        throw;
    }
    transaction.Rollback();
    return {false, why};
}

/*
 * Carries the changes of a store into the database and decides when its rows count as saved.
 * State::save takes over typed text, lists the writes and runs them through one RowWriter; a
 * failure rolls the transaction back and skips the reset of the statuses. commitChanges has the
 * statuses kept until the commit has succeeded, so that a failed one can be tried again. When the
 * outcome of a commit is undecided, a copy of the rows waits with the transaction to settle the
 * statuses later.
 */
#include "runtime/datawindow/rowwriter.h"
#include "runtime/datawindow/state.h"

#include <QRegularExpression>

long DataStore::Update(bool accept, bool resetFlags) {
    const State::Outcome outcome = state->save(accept, resetFlags);
    if (!outcome.saved && !outcome.silent)
        showError(databaseErrorCaption, outcome.why);
    return outcome.saved ? 1 : -1;
}

DataStore::State::Outcome DataStore::State::save(bool accept, bool resetFlags) {
    if (accept && !acceptAll())
        return {false, QStringLiteral("正在输入的内容未被接受。"), true};
    const auto canSave = [&] { return definition && !definition->updateTable.isEmpty() && transaction; };
    // The event may run a script that changes the object or the transaction, so the same
    // conditions are tested again behind it.
    if (canSave())
        store.updatestart();
    if (!canSave())
        return {false, store.dataObject() + ": nothing to save into", true};

    struct Step {
        void (RowWriter::*write)(Slot);
        Buffer buffer;
        size_t index;
    };
    std::vector<Step> steps;
    // Notes positions before anything is written; a position also gives the row number for an
    // error, index 0 being row 1. Rows of the delete buffer are taken whatever their status, so
    // the status passed for them has no effect.
    const auto collect = [&](Buffer buffer, ItemStatus status, void (RowWriter::*write)(Slot)) {
        const auto& records = rows->rows(buffer);
        for (size_t i = 0; i < records.size(); ++i) {
            if (buffer == Buffer::Delete || rows->status(records[i]) == status)
                steps.push_back({write, buffer, i});
        }
    };

    std::optional<RowWriter> writer;
    Step current{nullptr, Buffer::Primary, 0};
    try {
        // Must come before the rows are collected: the callback that awaitNews leaves resets
        // statuses, and steps listed earlier would write those rows again.
        if (transaction->isUndecided()) // it may have been these rows
            transaction->forReading();
        // Deletes go first, then updates, then inserts, so that a new row can take a key that a
        // deleted one held.
        collect(Buffer::Delete, NotModified, &RowWriter::remove);
        for (const ItemStatus status : {DataModified, NewModified}) {
            for (const Buffer buffer : {Buffer::Primary, Buffer::Filter})
                collect(buffer, status, status == DataModified ? &RowWriter::update : &RowWriter::insert);
        }
        if (!steps.empty()) {
            transaction->forWriting();
            writer.emplace(*transaction, *definition, *rows);
            for (const Step& step : steps) {
                current = step;
                ((*writer).*step.write)(rows->rows(step.buffer)[step.index]);
            }
        }
    } catch (const Fault& failure) {
        const DatabaseError error(failure.text(), failure.code);
        // The text is copied before the writer goes, and the writer goes with its prepared
        // statements before the rollback.
        const QString sql = writer ? writer->sql : QString();
        writer.reset();
        transaction->Rollback(); // before anybody speaks of it
        return {false, withHeadings(error.text()),
                !reportError(error, sql, current.buffer, static_cast<long>(current.index + 1))};
    }
    if (!steps.empty()) {
        rows->touch(); // identities and defaults came back
        if (resetFlags)
            rows->resetFlags();
        notify(Change::Items);
    }
    transaction->report(0);
    return {true, {}};
}

QString DataStore::State::withHeadings(QString text) const {
    for (const LayoutObject& field : layout.objects) {
        if (field.kind != LayoutObject::Column || field.tag.isEmpty())
            continue;
        const QString column = definition->updateTable + '.' + definition->columns[field.column - 1].source;
        // The word boundaries keep "t.xh" from matching inside "t.xhm", and the escape makes the
        // dot a plain character.
        text.replace(QRegularExpression("\\b" + QRegularExpression::escape(column) + "\\b",
                                        QRegularExpression::CaseInsensitiveOption |
                                            QRegularExpression::UseUnicodePropertiesOption),
                     field.tag);
    }
    return text;
}

bool DataStore::hasChanges() const {
    return ModifiedCount() + DeletedCount() > 0 || (isEditing() && !state->isAsStored(state->edit));
}

bool DataStore::commitChanges(bool accept, bool resetFlags) {
    if (Update(accept, false) != 1) {
        // Update rolls back only when writing failed. After refused input, for example, the
        // transaction is still as it was, so it is ended here.
        if (state->transaction)
            state->transaction->Rollback();
        return false;
    }
    if (state->transaction->Commit()) {
        if (resetFlags)
            ResetUpdate();
        return true;
    }
    // Copied first, as the rollback may set these fields anew.
    const DatabaseError error(state->transaction->SQLErrText, state->transaction->SQLDBCode);
    if (state->transaction->isUndecided())
        state->awaitNews();
    state->transaction->Rollback();
    if (state->reportError(error, "commit", Buffer::Primary, 0))
        showError(databaseErrorCaption, error.text());
    return false;
}

void DataStore::State::awaitNews() {
    // The copy holds the values that were sent, so edits made afterwards still wait to be saved
    // when the news comes. The weak pointer doesn't keep the rows alive once no store shows them.
    const auto sent = std::make_shared<const RowSet>(*rows);
    transaction->whenStored.push_back([sent, common = std::weak_ptr(rows)] {
        const auto rows = common.lock();
        if (!rows || rows->stores.empty())
            return;
        rows->resetFlags(*sent);
        rows->stores.front()->state->notify(Change::Items);
    });
}

void DataStore::ResetUpdate() {
    state->rows->resetFlags();
    state->notify(Change::Items);
}

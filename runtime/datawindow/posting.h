#pragma once

#include "runtime/datawindow/datastore.h"

// A posting that touches several tables is one transaction, its reading included: every statement is tested,
// all is committed at once, and on any failure everything is rolled back, the windows keep their values and
// their flags, and `why` says what happened.
//
//   const auto done = post(sqlca, [&](Posting& posting) {
//       posting.save(dw_1);
//       posting.execute("update … where xh = ?", {xh});
//       posting.require(balance >= 0, "…");
//   });
//   if (!done) MessageBox("存盘失败...", done.why);
class Posting {
public:
    // All of them end the posting when they fail.
    void save(DataStore& store); // accept what is typed before: nobody can write while a message box waits
    void execute(const QString& sql, const u_transaction::Values& arguments = {});    // must hit a row
    bool tryExecute(const QString& sql, const u_transaction::Values& arguments = {}); // false: no row hit
    template <class... Variables>
    bool select(const QString& sql, const u_transaction::Values& arguments, Variables&... variables) {
        const bool found = transaction.Select(sql, arguments, variables...);
        test();
        return found;
    }
    void require(bool condition, const QString& why);
    [[noreturn]] void refuse(const QString& why);

    // Once before the commit, however often it is said: what goes by all that the posting has changed. Steps run in the
    // order of their names.
    void atEnd(const QString& name, std::function<void()> step);

    // What the posting changes on these rows from here on is undone when it fails.
    void keep(DataStore& store);
    // Nobody acts on what he hasn't seen: the row must be stored as it was read. What waits to be saved doesn't count.
    void requireAsRead(const DataStore& store, long row);
    // All of a document's lines, say: the stored rows with this value in a column must be those of the store, as read.
    void requireAsRead(const DataStore& store, const QString& column, const Any& value);
    // Deletes what the user was asked about, if it is still stored as he saw it. The row itself stays.
    void remove(const DataStore& store, const Record& shown);

    u_transaction& transaction;

private:
    explicit Posting(u_transaction& transaction) : transaction(transaction) {}
    void test();         // ends it after an error
    void requireSaved(); // refuses when a store was changed behind its save
    struct Saved {
        DataStore* store;
        quint64 lastWrite; // into its rows
    };
    std::vector<Saved> saved;
    struct Kept {
        DataStore* store;
        std::shared_ptr<const RowSet> rows;
        long current;
    };
    std::vector<Kept> kept;
    std::map<QString, std::function<void()>> ending;
    void undo();
    void awaitNews(); // nobody knows yet whether it is stored

    friend struct Posted post(u_transaction&, const std::function<void(Posting&)>&);
};

struct Posted {
    bool done = false;
    QString why;
    bool isRefused = false; // by a condition of its steps; otherwise a statement or the commit has failed
    explicit operator bool() const { return done; }
};

Posted post(u_transaction& transaction, const std::function<void(Posting&)>& steps);

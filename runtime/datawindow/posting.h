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

    u_transaction& transaction;

private:
    explicit Posting(u_transaction& transaction) : transaction(transaction) {}
    void test();         // refuses after an error
    void requireSaved(); // refuses when a store was changed behind its save
    struct Saved {
        DataStore* store;
        quint64 lastWrite; // into its rows
    };
    std::vector<Saved> saved;

    friend struct Posted post(u_transaction&, const std::function<void(Posting&)>&);
};

struct Posted {
    bool done = false;
    QString why;
    explicit operator bool() const { return done; }
};

Posted post(u_transaction& transaction, const std::function<void(Posting&)>& steps);

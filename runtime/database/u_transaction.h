#pragma once

#include "runtime/database/connection.h"

#include <QStringList>
#include <functional>
#include <tuple>

// One connection with one implicit transaction: it begins at the first writing statement and ends with
// Commit or Rollback. No call throws for an ordinary failure; test SQLCode.
class u_transaction {
public:
    using Values = std::vector<Any>;

    ~u_transaction();

    // "file:/path/to/file.db", "memory:" or "odbc:<connection string>". False: see SQLErrText.
    bool Connect(const QString& source);
    void Disconnect();
    bool isConnected() const { return connection != nullptr; }

    // Runs a writing statement. SQLCode: 0 done, 100 no row hit, -1 error. True for 0.
    bool Execute(const QString& sql, const Values& arguments = {});

    // Delivers the first row into the variables, which keep their values when there is none.
    //   sqlca.Select("select mc, qc from fb_cz where xh = ?", {xh}, mc, qc);
    template <class... Variables>
    bool Select(const QString& sql, const Values& arguments, Variables&... variables) {
        Cursor cursor = Open(sql, arguments);
        return SQLCode == 0 && cursor.Fetch(variables...);
    }

    // The same, but a failure is a Fault that says what couldn't be read: it never passes for "there is none".
    //   if (sqlca.Read("客户资料", "select cz from … where xh = ?", {xh}, name)) …
    template <class... Variables>
    bool Read(const QString& what, const QString& sql, const Values& arguments, Variables&... variables) {
        const bool found = Select(sql, arguments, variables...);
        requireRead(what);
        return found;
    }
    void requireRead(const QString& what) const; // after an Open

    // The whole result is read at once; other statements may run while it is fetched.
    class Cursor {
    public:
        template <class... Variables>
        bool Fetch(Variables&... variables) {
            if (!next(sizeof...(Variables)))
                return false;
            int column = 0;
            (assign(variables, column++), ...);
            return true;
        }

    private:
        friend class u_transaction;
        bool next(size_t columns); // sets SQLCode 0 or 100
        const Any& item(int column) const;
        void assign(String& v, int c) { v = item(c).toString(); }
        void assign(Long& v, int c) { v = item(c).toLong(); }
        void assign(Decimal& v, int c) { v = item(c).toDecimal(); }
        void assign(Date& v, int c) { v = item(c).toDate(); }
        void assign(DateTime& v, int c) { v = item(c).toDateTime(); }
        void assign(Any& v, int c) { v = item(c); }

        u_transaction* owner = nullptr;
        std::vector<std::vector<Any>> rows;
        size_t position = 0; // rows fetched
    };
    Cursor Open(const QString& sql, const Values& arguments = {});

    // When the connection drops in the middle, the server is asked what became of it before this answers.
    bool Commit();
    bool Rollback();
    bool inTransaction() const { return writing; }
    // The answer to the latest commit was lost; the next access to the database asks first what became of it.
    bool isUndecided() const { return undecided; }
    std::vector<std::function<void()>> whenStored; // run once it is known that it was done
    // Begins the transaction before the first writing statement: what is read in it can't change before its
    // end. Throws DatabaseError.
    void Begin();

    DateTime ServerNow(); // getdate() of the database

    int SQLCode = 0;
    int SQLDBCode = 0;
    QString SQLErrText;     // survives the Rollback that follows an error
    bool duplicate = false; // the error was a value that a unique column has already: draw a new number

    // For the DataWindow engine: begins the transaction when it hasn't begun. Throws DatabaseError.
    Connection& forReading();
    Connection& forWriting();
    // Notes the outcome of an engine's Update, last of all. A transaction in which nothing is written yet ends
    // when a statement fails or hits no row, so that nobody waits for it. A Retrieve reports its errors alike.
    void report(int code, const DatabaseError* error = nullptr);

    // Test hooks: each statement that writes, and the commit, calls `beforeWrite` with its SQL; an exception there
    // fails it.
    std::function<void(const QString& sql)> beforeWrite;
    QStringList* log = nullptr; // gets the SQL of every statement

private:
    std::unique_ptr<Statement> prepare(Connection& connection, const QString& sql, const Values& arguments);
    void note(int code, const DatabaseError* error = nullptr);
    void decide(); // asks what became of the latest commit; throws while nobody can tell
    bool end(void (Connection::*ending)());

    std::unique_ptr<Connection> connection;
    bool writing = false;   // a transaction is open
    bool needed = false;    // … and only Commit or Rollback may end it
    bool undecided = false; // nobody knows yet whether the latest commit was done
    bool wasStored = false; // it was, as became known later
};

// Tells the user that a commit is undecided while the server can't be reached. The server is asked again in any case;
// true: as often as needed.
extern std::function<bool(const QString& why)> waitForServer;
// Tells who didn't wait, once it is known, that the commit was done. Called in the middle of whatever asked the server.
extern std::function<void(const QString& news)> tellNews;

extern u_transaction sqlca;

#pragma once

#include "runtime/database/schema.h"
#include "runtime/values/values.h"

#include <functional>
#include <memory>
#include <string_view>

// What a transaction talks to: the embedded database or a server. All SQL is in the server's dialect,
// with `?` for each bound value. Failures are thrown as DatabaseError.
struct DatabaseError : Fault {
    using Fault::Fault; // code: the database's own number
    // What a rule of the schema says begins with its number: "-267 …".
    static DatabaseError ofDatabase(const QString& text, int code);

    bool duplicate = false; // the value of a unique column is there already
    bool undecided = false; // nobody knows yet whether the commit was done
};

class Statement {
public:
    virtual ~Statement() = default;

    virtual void bind(int index, const Any& value) = 0; // from 1
    virtual bool step() = 0;                            // the next row; false at the end
    virtual void reset() = 0;                           // ready to be bound and run again
    virtual qint64 rowsHit() const = 0;                 // after a writing statement

    // Each reading function converts what the column holds: an amount read as integer() is cut.
    virtual int columnCount() const = 0; // once a row is there; columns count from 0
    virtual bool isNull(int column) const = 0;
    virtual qint64 integer(int column) const = 0;
    virtual qint64 millionths(int column) const = 0; // an amount
    // Valid until the next call; moments as yyyy-mm-dd hh:mm:ss, getdate() with .zzz behind it.
    virtual std::string_view utf8(int column) const = 0;
    virtual Any value(int column) const = 0; // of the type that the column has

protected:
    Any value(int column, Schema::Type type) const;
};

class Connection {
public:
    // "file:/path/to/file.db", "memory:" or "odbc:<connection string>"
    static std::unique_ptr<Connection> open(const QString& source);
    virtual ~Connection() = default;

    virtual std::unique_ptr<Statement> prepare(const QString& sql) = 0;
    virtual void begin() = 0; // may wait for other writers; throws when it takes too long
    virtual void commit() = 0;
    // After an undecided commit; throws while the database can't be asked.
    virtual bool wasCommitted() { return false; }
    virtual void rollback() = 0;
    virtual qint64 lastIdentity() = 0;

    // For installing and upgrading: SQL of the database's own dialect, several statements at once.
    virtual void run(const QString& script) = 0;
    virtual void limitWaiting(bool /*limited*/) {} // whether a server that says nothing for a minute counts as lost
    virtual bool isServer() const = 0;
    virtual int version() = 0; // of the schema inside, 0 without one
    virtual void setVersion(int version) = 0;
    virtual bool isEmpty() = 0;
    // A copy beside the database, before it is changed; its path, "" when the server's keeper makes copies. It counts
    // as unfinished until it is kept, which gives it its final path; those of programs that have ended are removed.
    virtual QString backUp() { return {}; }
    virtual QString keep(const QString& copy) { return copy; }
    virtual void removeAbandonedCopies() {}

    // Called before a statement runs; what it throws fails the statement.
    std::function<void(const QString& sql, bool writes)> starting;
};

#pragma once

#include "runtime/database/schema.h"
#include "runtime/values/values.h"

#include <memory>
#include <string_view>

// What a transaction talks to: the embedded database or a server. All SQL is in the server's dialect,
// with `?` for each bound value. Failures are thrown as DatabaseError.
struct DatabaseError : Fault {
    using Fault::Fault; // code: the database's own number
};

class Statement {
public:
    virtual ~Statement() = default;

    virtual void bind(int index, const Any& value) = 0; // from 1
    virtual bool step() = 0;                            // the next row; false at the end
    virtual void reset() = 0;                           // ready to be bound and run again
    virtual qint64 rowsHit() const = 0;                 // after a writing statement

    virtual int columnCount() const = 0;
    virtual QString columnName(int column) const = 0; // from 0
    virtual bool isNull(int column) const = 0;
    virtual qint64 integer(int column) const = 0;
    virtual qint64 millionths(int column) const = 0;  // an amount
    virtual double real(int column) const = 0;
    virtual std::string_view utf8(int column) const = 0; // valid until the next call; dates as yyyy-mm-dd hh:mm:ss
    virtual Any value(int column, Schema::Type type) const = 0;
};

class Connection {
public:
    virtual ~Connection() = default;

    virtual std::unique_ptr<Statement> prepare(const QString& sql) = 0;
    virtual void begin() = 0; // may wait for other writers; throws when it takes too long
    virtual void commit() = 0;
    virtual void rollback() = 0;
    virtual void savepoint() = 0;           // one level
    virtual void rollbackToSavepoint() = 0; // also forgets it
    virtual void releaseSavepoint() = 0;
    virtual qint64 lastIdentity() = 0;
    // The expression that identifies a stored row whatever its key, "" when the database has none.
    virtual QString rowIdentity() const = 0;
};

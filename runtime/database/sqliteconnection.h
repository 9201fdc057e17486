#pragma once

#include "runtime/database/connection.h"

struct SqliteSession;

// The embedded database: one file, written by one transaction at a time.
class SqliteConnection : public Connection {
public:
    explicit SqliteConnection(const QString& path); // ":memory:" for one that vanishes
    ~SqliteConnection() override;

    std::unique_ptr<Statement> prepare(const QString& sql) override;
    void begin() override;
    void commit() override;
    void rollback() override;
    qint64 lastIdentity() override;

    void run(const QString& script) override;
    bool isServer() const override { return false; }
    int version() override;
    void setVersion(int version) override;
    bool isEmpty() override;
    QString backUp() override;
    QString keep(const QString& copy) override;
    void removeAbandonedCopies() override;

    // How long a statement waits for other programs, in milliseconds.
    static inline int patience = 5000;

private:
    int number(const char* sql);
    QString path() const; // "" in memory

    std::shared_ptr<SqliteSession> session;
};

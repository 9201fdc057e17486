#pragma once

#include "runtime/database/connection.h"

struct OdbcSession;

// A database server, shared by several workstations.
class OdbcConnection : public Connection {
public:
    // "Driver=…;Server=…;Database=…;UID=…;PWD=…". Neither name nor password shows up in any message.
    explicit OdbcConnection(const QString& source);
    ~OdbcConnection() override;

    std::unique_ptr<Statement> prepare(const QString& sql) override;
    void begin() override;
    void commit() override;
    bool wasCommitted() override;
    void rollback() override;
    qint64 lastIdentity() override;

    void run(const QString& script) override; // parts between lines `go`
    void limitWaiting(bool limited) override;
    bool isServer() const override { return true; }
    int version() override;
    void setVersion(int version) override;
    bool isEmpty() override;

private:
    std::shared_ptr<OdbcSession> session;
};

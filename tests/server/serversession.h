#pragma once

#include "runtime/database/sqliteconnection.h"
#include "tests/server/tds.h"
#include "tests/server/testserver.h"

// What the server does for one client: runs his statements and keeps his transaction.
class ServerSession {
public:
    explicit ServerSession(const TestServer& server);

    // The whole answer to a message. Throws Dropped when it breaks off.
    QByteArray answer(Tds::Message kind, const QByteArray& message);
    struct Dropped {
        QByteArray begun;
    };
    static inline std::atomic<int> roundTrips = 0; // of all clients

private:
    using Values = std::vector<Any>;
    struct Refusal {
        int number;
        QString text;
        bool endsTransaction = false;
    };

    void logIn(Tds::Reader& login);
    void batch(const QString& sql);
    void call(Tds::Reader& message);
    // One statement with its results, or the error in their place. False: what follows isn't run.
    bool run(const QString& sql, const Values& values, Tds::Writer::Scope scope, bool isLast);
    void execute(const QString& sql, const Values& values, Tds::Result& result);
    bool control(const QString& sql, Tds::Result& result); // transactions and what is known about the server
    void lock();                                           // until the transaction ends
    void end(void (Connection::*how)());

    const TestServer& server;
    SqliteConnection database;
    bool inTransaction = false, isLocked = false;
    Tds::Writer out;
};

#pragma once

#include <QString>
#include <QTemporaryDir>
#include <atomic>
#include <functional>
#include <list>
#include <mutex>
#include <thread>

// A server that the program's real driver talks to, on a port of this machine. It keeps an embedded database and
// has a server's habits: ambiguous and reserved names are refused, some errors end the whole transaction, a batch has
// several results, and connections drop.
class TestServer {
public:
    // The folder describes the tables, as for Installation.
    explicit TestServer(const QString& definitions = ":/database");
    ~TestServer();

    QString source(const QString& password = "geheim") const; // to connect with
    QString file() const { return folder.filePath("server.db"); }

    void dropConnections(); // as a router does over lunch

    struct Mishap {
        enum { None, Before, After } when = None; // the statement is done
        int number = 0;                           // of the error; 0: the connection drops
        QString text;
        bool endsTransaction = false;
    };
    static Mishap deadlock();

    // Asked for each statement, on the server's own threads. To be set while nothing runs.
    std::function<Mishap(const QString& sql)> mishap;
    // What it answers about itself and its database.
    int version = 16;
    QString collation = "Chinese_PRC_90_CI_AS";
    bool readsWait = false;
    std::atomic<bool> refuses = false; // new connections

private:
    void listen();
    void serve(int socket);

    QTemporaryDir folder;
    int listener = -1, port = 0;
    std::thread acceptor;
    std::mutex guard; // of the connections
    struct Client {
        int socket;
        std::thread thread;
    };
    std::list<Client> clients;
};

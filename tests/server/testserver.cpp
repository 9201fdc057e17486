/*
 * Accepts connections on the loopback address and answers each client on a thread of its own, with
 * its own ServerSession. A message is put together from packets, handed to the session, and its
 * answer is cut into packets again. The exception Dropped ends a conversation, whichever side
 * breaks it off. The list of clients is shared between the accepting thread and dropConnections,
 * so both hold the guard while they use it.
 */
#include "tests/server/testserver.h"

#include "runtime/database/installation.h"
#include "tests/server/serversession.h"

#include <QtEndian>
#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {
constexpr qsizetype headerSize = 8, packetSize = 4096;

QByteArray receive(int socket, qsizetype size) {
    QByteArray bytes(size, '\0');
    for (qsizetype done = 0; done < size;) {
        // recv may deliver less than asked for, so the loop goes on until all is there; 0 means
        // that the other side has closed.
        const ssize_t part = recv(socket, bytes.data() + done, size_t(size - done), 0);
        if (part <= 0)
            throw ServerSession::Dropped();
        done += part;
    }
    return bytes;
}

// A message comes in packets; the last one is marked.
QByteArray receiveMessage(int socket, Tds::Message& kind) {
    QByteArray message;
    bool isLast = false;
    while (!isLast) {
        const QByteArray header = receive(socket, headerSize);
        kind = Tds::Message(header[0]);
        isLast = header[1] & 1;
        // The size in the header is big-endian and includes the header: 4096 leaves 4088 bytes to
        // read.
        message += receive(socket, qFromBigEndian<quint16>(header.constData() + 2) - headerSize);
    }
    return message;
}

void send(int socket, const QByteArray& message, bool isWhole = true) {
    QByteArray packets;
    // The test for start == 0 gives even an empty message one packet. 5000 bytes become packets
    // with 4088 and 912; if the message isn't whole, none is marked as the last.
    for (qsizetype start = 0; start == 0 || start < message.size(); start += packetSize - headerSize) {
        const QByteArray part = message.mid(start, packetSize - headerSize);
        const bool isLast = isWhole && start + part.size() >= message.size();
        const auto size = qToBigEndian(quint16(part.size() + headerSize));
        packets += char(Tds::Answer);
        packets += char(isLast);
        packets.append(reinterpret_cast<const char*>(&size), sizeof size).append(4, '\0') += part;
    }
    for (qsizetype done = 0; done < packets.size();) {
        // Without MSG_NOSIGNAL, writing to a closed connection could end the whole test process by
        // SIGPIPE.
        const ssize_t part = ::send(socket, packets.constData() + done, size_t(packets.size() - done), MSG_NOSIGNAL);
        if (part <= 0)
            throw ServerSession::Dropped();
        done += part;
    }
}
} // namespace

TestServer::TestServer(const QString& definitions) {
    u_transaction database;
    if (!database.Connect("file:" + file()))
        throw Fault(database.SQLErrText);
    database.forReading().run("pragma synchronous = off");
    Installation::prepare(database, definitions);
    // What a server has besides
    database.forReading().run(QString("create table schema_version (version integer);"
                                      "insert into schema_version values (%1);"
                                      "create table last_commit (token integer)")
                                  .arg(Schema::current().version()));

    // The port stays 0 in the address, so the system picks a free one, which getsockname then
    // tells. The thread starts last, when the tables and the listener are ready.
    listener = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || ::listen(listener, 8) != 0)
        throw Fault("the test server gets no port");
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
    acceptor = std::thread([this] { listen(); });
}

TestServer::~TestServer() {
    // The shutdown wakes the waiting accept, so that the thread can be joined. Only then are the
    // connections dropped, as no new client can be added any more.
    shutdown(listener, SHUT_RDWR);
    acceptor.join();
    close(listener);
    dropConnections();
}

QString TestServer::source(const QString& password) const {
    return QString("odbc:Driver=FreeTDS;Server=127.0.0.1;Port=%1;Database=garage;UID=office;PWD=%2;TDS_Version=7.4")
        .arg(port)
        .arg(password);
}

TestServer::Mishap TestServer::deadlock() {
    return {Mishap::Before, 1205,
            "Transaction (Process ID 52) was deadlocked on lock resources with another process and has been chosen as "
            "the deadlock victim. Rerun the transaction.",
            true};
}

void TestServer::listen() {
    for (int socket; (socket = accept(listener, nullptr, nullptr)) >= 0;) {
        if (refuses) {
            close(socket);
            continue;
        }
        // Held until the thread is in the list, so that dropConnections can't miss a client that
        // is just starting.
        const std::lock_guard lock(guard);
        clients.push_back({socket, std::thread([this, socket] { serve(socket); })});
    }
}

void TestServer::serve(int socket) {
    try {
        ServerSession session(*this);
        while (true) {
            Tds::Message kind;
            const QByteArray message = receiveMessage(socket, kind);
            try {
                send(socket, session.answer(kind, message));
            } catch (const ServerSession::Dropped& dropped) {
                // The beginning of the answer goes out without a last packet, so the client is
                // still waiting for the rest when the connection ends.
                if (!dropped.begun.isEmpty())
                    send(socket, dropped.begun, false);
                throw;
            }
        }
    } catch (const ServerSession::Dropped&) {
    } catch (const std::exception& error) {
        qCritical("test server: %s", error.what());
    }
    // Only shut down, not closed: dropConnections still uses this descriptor, and its number could
    // otherwise already belong to another connection.
    shutdown(socket, SHUT_RDWR);
}

void TestServer::dropConnections() {
    const std::lock_guard lock(guard);
    for (Client& client : clients) {
        shutdown(client.socket, SHUT_RDWR);
        // Joining under the guard can't block forever on it, since serve doesn't take it; the
        // shutdown before wakes a thread that waits in recv.
        client.thread.join();
        close(client.socket);
    }
    clients.clear();
}

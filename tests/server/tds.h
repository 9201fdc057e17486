#pragma once

#include "runtime/database/schema.h"
#include "runtime/values/values.h"

#include <QByteArray>

// The bytes of the protocol that database servers speak (TDS 7.4), as far as the program's driver uses it.
namespace Tds {

enum Message : quint8 { Batch = 1, Call = 3, Answer = 4, Cancel = 6, Login = 16, Greeting = 18 };
constexpr quint16 ExecuteSql = 10; // the procedure that takes a statement, the types of its values, and these

// Reads what a client has sent.
class Reader {
public:
    explicit Reader(const QByteArray& bytes) : bytes(bytes) {}

    template <class Number>
    Number number() {
        Number value{};
        const QByteArray part = take(sizeof value);
        memcpy(&value, part.constData(), sizeof value);
        return value;
    }
    QByteArray take(qsizetype size); // throws Fault behind the end
    QString text(qsizetype characters);
    void skipHeaders() { take(number<quint32>() - 4); }
    Any parameter();
    bool atEnd() const { return position >= bytes.size(); }

    qsizetype position = 0;

private:
    const QByteArray bytes;
};

struct Result {
    std::vector<Schema::Type> columns;
    std::vector<std::vector<Any>> rows;
    qint64 hit = 0;
};

// Writes an answer.
class Writer {
public:
    template <class Number>
    Writer& number(Number value) {
        bytes.append(reinterpret_cast<const char*>(&value), sizeof value);
        return *this;
    }
    Writer& characters(const QString& text);

    void welcome(const QString& database, int version);
    void error(int number, const QString& text, quint8 severity = 16); // 0: a remark
    void rows(const Result& result);
    void status(int returned); // by a procedure
    enum Scope : quint8 { OfBatch = 0xFD, OfCall = 0xFE, InCall = 0xFF };
    enum Status : quint16 { Last = 0, More = 1, Failed = 2, Counted = 16, Cancelled = 32 };
    void done(Scope scope, int status, qint64 hit = 0);

    QByteArray bytes;

private:
    void column(const Result& result, size_t column);
    void value(const Any& value, Schema::Type type);
};

} // namespace Tds

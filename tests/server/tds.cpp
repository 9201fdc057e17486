/*
 * Turns the bytes of a message into values and results into bytes. Reader moves one position
 * forward with each take, so the fields must be read in the order in which they lie; Writer's
 * methods append, so an answer is built in the order of sending. What column announces for a type
 * fixes the layout that value has to write for it. Numbers are copied as they lie in memory, which
 * matches the protocol on a little-endian machine.
 */
#include "tests/server/tds.h"

#include "runtime/values/functions.h"

namespace {
enum Type : quint8 {
    DateN = 0x28,
    IntegerN = 0x26,
    Moment2N = 0x2A,
    LongText = 0x63,
    DecimalN = 0x6A,
    NumericN = 0x6C,
    MomentN = 0x6F,
    Characters = 0xE7
};
constexpr char collation[] = {0x04, 0x08, char(0xD0), 0, 0}; // Chinese_PRC_CI_AS
constexpr quint16 unlimited = 0xFFFF;
constexpr int places = 6;
const QDate firstDay(1, 1, 1);

// Missing high bytes stay zero and bytes after the eighth are ignored. No sign is extended: FE FF
// gives 65534, and the caller must make -2 of it.
qint64 little(const QByteArray& bytes) {
    qint64 value = 0;
    memcpy(&value, bytes.constData(), std::min<size_t>(bytes.size(), sizeof value));
    return value;
}
} // namespace

namespace Tds {

QByteArray Reader::take(qsizetype size) {
    // Checked before the position moves. Lengths come from the message, and a caller's subtraction
    // may make them negative: a moment of 2 bytes asks for 2 - 3 = -1.
    if (size < 0 || position + size > bytes.size())
        throw Fault("the message ends too early");
    position += size;
    return bytes.mid(position - size, size);
}

QString Reader::text(qsizetype characters) {
    const QByteArray part = take(characters * 2);
    return QString(reinterpret_cast<const QChar*>(part.constData()), characters);
}

// A value with its type before it.
Any Reader::parameter() {
    text(number<quint8>()); // its name
    take(1);
    const auto type = number<quint8>();
    switch (type) {
    case IntegerN: {
        take(1);
        const auto size = number<quint8>();
        const qint64 value = little(take(size));
        // Shifting up and back down copies the sign bit into the unused bytes: for size 2 the
        // shift is 48, and 65534 becomes -2. Size 0 means null and must skip the shift, which
        // would be 64 wide.
        const int unused = 64 - 8 * size;
        return size == 0 ? Any() : Any(value << unused >> unused);
    }
    case DecimalN:
    case NumericN: {
        take(2);
        const auto scale = number<quint8>();
        const auto size = number<quint8>();
        if (size == 0)
            return {};
        const bool positive = number<quint8>() != 0;
        // The padding leaves a digit before the point: 5 with scale 2 becomes "005", then "0.05".
        QString digits = QString::number(little(take(size - 1))).rightJustified(scale + 1, '0');
        digits.insert(digits.size() - scale, '.');
        return Decimal((positive ? "" : "-") + digits);
    }
    case Moment2N: {
        const auto scale = number<quint8>();
        const auto size = number<quint8>();
        if (size == 0)
            return {};
        // The last three bytes are the day, those before it the time in units of 10^-scale
        // seconds. Both loops lead to milliseconds: scale 7 is divided by 10 four times, scale 0
        // multiplied three times.
        qint64 time = little(take(size - 3));
        for (int i = scale; i > 3; --i)
            time /= 10;
        for (int i = scale; i < 3; ++i)
            time *= 10;
        return DateTime(Date(firstDay.addDays(little(take(3)))), Time(QTime::fromMSecsSinceStartOfDay(int(time))));
    }
    case MomentN: {
        take(1);
        if (number<quint8>() == 0)
            return {};
        const auto days = number<qint32>();
        const auto ticks = number<quint32>(); // 300 a second
        // Fractions of a millisecond are cut off: 450 ticks are 1500 ms, 1 tick is 3 ms.
        return DateTime(Date(QDate(1900, 1, 1).addDays(days)),
                        Time(QTime::fromMSecsSinceStartOfDay(int(ticks * 10LL / 3))));
    }
    case LongText: {
        take(4 + sizeof collation);
        const auto size = number<qint32>();
        return size < 0 ? Any() : Any(text(size / 2));
    }
    case Characters: {
        const auto limit = number<quint16>();
        take(sizeof collation);
        if (limit != unlimited) {
            const auto size = number<quint16>();
            return size == unlimited ? Any() : Any(text(size / 2));
        }
        // Unlimited text has a total length first, used here only to recognize null, then chunks
        // with their own byte counts. A count of 0 ends them, so an immediate 0 is an empty text,
        // not null.
        if (number<qint64>() == -1)
            return {};
        QString whole;
        while (const auto size = number<quint32>())
            whole += text(size / 2);
        return whole;
    }
    default:
        throw Fault(QString("a parameter has the unknown type 0x%1").arg(type, 0, 16));
    }
}

Writer& Writer::characters(const QString& text) {
    bytes.append(reinterpret_cast<const char*>(text.utf16()), text.size() * 2);
    return *this;
}

void Writer::welcome(const QString& database, int version) {
    const auto change = [this](quint8 what, const QByteArray& content) {
        // The length covers the byte for what has changed as well as the content, hence the 1.
        number<quint8>(0xE3).number<quint16>(quint16(content.size() + 1)).number(what);
        bytes += content;
    };
    Writer name;
    name.number(quint8(database.size())).characters(database).number<quint8>(0);
    change(1, name.bytes);
    change(7, QByteArray(1, sizeof collation) + QByteArray(collation, sizeof collation) + '\0');
    const QString program = "Microsoft SQL Server";
    // The 10 are the fixed bytes around the name: 1 + 4 before it, 1 for its length, and 1 + 1 + 2
    // after it.
    number<quint8>(0xAD).number(quint16(10 + program.size() * 2)).number<quint8>(1).number<quint32>(0x04000074);
    number(quint8(program.size())).characters(program);
    number(quint8(version)).number<quint8>(0).number<quint16>(0);
    done(OfBatch, Last);
}

void Writer::error(int code, const QString& text, quint8 severity) {
    const QString server = "test";
    // The length must match what the next lines write, or the client loses its place in the
    // answer. A text of 10 characters gives 4 + 2 + 2 + 20 + 1 + 8 + 1 + 4 = 42.
    number<quint8>(severity > 0 ? 0xAA : 0xAB)
        .number(quint16(4 + 2 + 2 + text.size() * 2 + 1 + server.size() * 2 + 1 + 4));
    number(code).number<quint8>(1).number(severity);
    number(quint16(text.size())).characters(text);
    number(quint8(server.size())).characters(server);
    number<quint8>(0).number<quint32>(1);
}

void Writer::rows(const Result& result) {
    number<quint8>(0x81).number(quint16(result.columns.size()));
    for (size_t i = 0; i < result.columns.size(); ++i)
        column(result, i);
    for (const auto& row : result.rows) {
        number<quint8>(0xD1);
        for (size_t i = 0; i < row.size(); ++i)
            value(row[i], result.columns[i]);
    }
}

void Writer::column(const Result& result, size_t column) {
    number<quint32>(0).number<quint16>(1); // may be null
    switch (result.columns[column]) {
    case Schema::Integer:
        number(IntegerN).number<quint8>(8);
        break;
    case Schema::Amount:
        number(DecimalN).number<quint8>(17).number<quint8>(25).number<quint8>(places);
        break;
    case Schema::Date:
        number(DateN);
        break;
    case Schema::DateTime:
        number(Moment2N).number<quint8>(3);
        break;
    default:
        number(Characters).number(unlimited);
        bytes.append(collation, sizeof collation);
    }
    number<quint8>(0); // no name
}

void Writer::value(const Any& value, Schema::Type type) {
    const bool isText = type == Schema::Text || type == Schema::Blob;
    if (value.isNull()) {
        // Null has to fit the announced type: a total of -1 for unlimited text, a size byte of 0
        // for the others.
        isText ? number<qint64>(-1) : number<quint8>(0);
        return;
    }
    const auto day = [&](const QDate& date) {
        const auto days = quint32(firstDay.daysTo(date));
        bytes.append(reinterpret_cast<const char*>(&days), 3);
    };
    switch (type) {
    case Schema::Integer:
        number<quint8>(8).number(qint64(value.toLong().toInt()));
        break;
    case Schema::Amount: {
        const qint64 millionths = value.toDecimal().toMillionths();
        // One sign byte and 16 bytes of magnitude make the 17. For -1.5 these are 0, then 1500000
        // in eight bytes, then eight zero bytes; the scale in column must stay at millionths.
        number<quint8>(17).number(quint8(millionths >= 0)).number(qint64(std::abs(millionths))).number<quint64>(0);
        break;
    }
    case Schema::Date:
        number<quint8>(3);
        day(value.toDate().date());
        break;
    case Schema::DateTime: {
        const DateTime moment = value.toDateTime();
        number<quint8>(7).number(quint32(moment.time().msecsSinceStartOfDay()));
        day(moment.date());
        break;
    }
    default: {
        const QString text = value.toString().text();
        const auto size = quint32(text.size() * 2);
        number(qint64(size));
        // An empty text gets no chunk, because a chunk size of 0 already is the end mark written
        // below.
        if (size > 0)
            number(size).characters(text);
        number<quint32>(0);
    }
    }
}

void Writer::status(int returned) { number<quint8>(0x79).number(returned); }

void Writer::done(Scope scope, int status, qint64 hit) {
    number(quint8(scope)).number(quint16(status)).number<quint16>(0).number(hit);
}

} // namespace Tds

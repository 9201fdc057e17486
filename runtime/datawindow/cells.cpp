/*
 * Packs the values of one result column into a vector that a slot indexes: `numbers` for integers,
 * amounts and moments, `places` for texts, whose bytes lie in `store`. The kind is fixed on
 * construction and decides which of the two is in use. Values come in from a statement through
 * read(), or through set(), which expects what convert() has made of them; value() and its more
 * direct siblings give them back. For sorting, keys can be compared first, and compare() settles
 * equal keys unless both rows are whole in theirs.
 */
#include "runtime/datawindow/cells.h"

#include "runtime/values/format.h"
#include "runtime/values/textorder.h"

#include <algorithm>
#include <limits>

namespace {
// Stands for null among the numbers. As the smallest value it also sorts before the others.
constexpr qint64 missing = std::numeric_limits<qint64>::min();
constexpr qint64 dayLength = 24 * 60 * 60 * 1000;

// Later moments give larger numbers, so they can be compared without unpacking. moment() is the
// way back.
qint64 packed(QDate date, QTime time) { return date.toJulianDay() * dayLength + time.msecsSinceStartOfDay(); }

// "yyyy-mm-dd hh:mm:ss" as the database keeps it, or only its beginning.
qint64 packed(std::string_view text) {
    const auto number = [&](size_t from, size_t length) {
        int result = 0;
        for (size_t i = from; i < from + length; ++i) {
            // Where the text ends too early the number is 0, even after a first digit. Another
            // character gives -1, which makes the date or time invalid.
            if (i >= text.size() || text[i] < '0' || text[i] > '9')
                return i < text.size() ? -1 : 0;
            result = 10 * result + (text[i] - '0');
        }
        return result;
    };
    if (text.size() < 10)
        return missing;
    const QDate date(number(0, 4), number(5, 2), number(8, 2));
    // 2024-05-17 08:30 has no seconds and becomes 08:30:00. An invalid time counts as midnight,
    // but an invalid date makes the whole value null.
    const QTime time(number(11, 2), number(14, 2), number(17, 2));
    return date.isValid() ? packed(date, time.isValid() ? time : QTime(0, 0)) : missing;
}
} // namespace

Cells::Cells(const Definition::Column& column) : kind(kindOf(column)) { clear(); }

Cells::Kind Cells::kindOf(const Definition::Column& column) {
    switch (column.type) {
    case Schema::Text:
    case Schema::Blob:
        return Text;
    case Schema::Integer:
        return Integer;
    case Schema::Amount:
        return Amount;
    case Schema::Date:
        return Date;
    case Schema::DateTime:
        return DateTime;
    }
    return Text;
}

void Cells::grow() {
    if (kind == Text)
        places.push_back(0);
    else
        numbers.push_back(missing);
}

void Cells::clear() {
    numbers.clear();
    places.clear();
    garbage = 0;
    store.fill('\0', kind == Text ? 2 : 0); // nobody's place, and the empty text
}

void Cells::squeeze() {
    numbers.shrink_to_fit();
    places.shrink_to_fit();
    store.squeeze();
}

bool Cells::isNull(Slot slot) const { return kind == Text ? places[slot] == 0 : numbers[slot] == missing; }

// The length comes first, seven bits to a byte, lowest first, with the high bit set while more
// follow: 300 is stored as AC 02. Null and empty texts both lead to a length of 0. The view is
// good until the store changes.
std::string_view Cells::text(Slot slot) const {
    const char* at = store.constData() + places[slot];
    size_t length = 0;
    int shift = 0;
    for (; *at & 0x80; ++at, shift += 7)
        length |= size_t(*at & 0x7F) << shift;
    length |= size_t(*at++) << shift;
    return {at, length};
}

// Appends the text and leaves the old one behind as garbage. `text` must not lie in this store,
// which may move while it grows.
void Cells::setText(Slot slot, std::string_view text) {
    // Places 0 and 1 are shared by many slots and leave nothing behind.
    if (places[slot] > 1)
        garbage += this->text(slot).size() + 1;
    if (text.empty()) {
        places[slot] = 1;
        return;
    }
    // Texts are copied together once more than half of the store is garbage, but not for less than
    // 100,000 bytes.
    if (garbage > size_t(store.size()) / 2 && garbage > 100'000)
        collectGarbage();
    // Places have 32 bits, and a length below that limit takes up to 5 bytes.
    if (size_t(store.size()) + text.size() + 5 > std::numeric_limits<quint32>::max())
        throw Fault(QStringLiteral("too much text in one column"));
    places[slot] = static_cast<quint32>(store.size());
    size_t length = text.size();
    for (; length > 0x7F; length >>= 7)
        store.push_back(static_cast<char>(0x80 | (length & 0x7F)));
    store.push_back(static_cast<char>(length));
    store.append(text.data(), qsizetype(text.size()));
}

void Cells::collectGarbage() {
    // The copy brings along places 0 and 1, which mean the same in both stores. The other texts
    // are written anew, one behind the other.
    Cells fresh = *this;
    fresh.store.fill('\0', 2);
    // With no garbage counted, setText() on the copy can't start another collection.
    fresh.garbage = 0;
    for (Slot slot = 0; slot < places.size(); ++slot) {
        if (places[slot] > 1) {
            // Without this, setText() would look up the old place in the new store and count what
            // it finds there as garbage.
            fresh.places[slot] = 0;
            fresh.setText(slot, text(slot));
        }
    }
    *this = std::move(fresh);
}

Any Cells::value(Slot slot) const {
    if (isNull(slot))
        return Null;
    if (kind == Text) {
        const std::string_view utf8 = text(slot);
        return QString::fromUtf8(utf8.data(), static_cast<qsizetype>(utf8.size()));
    }
    switch (kind) {
    case Integer:
        return numbers[slot];
    case Amount:
        return number(slot);
    case Date:
        return ::Date(moment(slot));
    default:
        return moment(slot);
    }
}

// value() calls this for amounts and moment() for dates, while these two call value() just for the
// kinds they don't unpack themselves. That keeps the calls from going in circles.
Decimal Cells::number(Slot slot) const {
    if (isNull(slot))
        return Null;
    if (kind == Integer)
        return numbers[slot];
    return kind == Amount ? Decimal::fromMillionths(numbers[slot]) : value(slot).toDecimal();
}

::DateTime Cells::moment(Slot slot) const {
    if (isNull(slot))
        return Null;
    if (kind != Date && kind != DateTime)
        return value(slot).toDateTime();
    return ::DateTime(QDate::fromJulianDay(numbers[slot] / dayLength),
                      QTime::fromMSecsSinceStartOfDay(static_cast<int>(numbers[slot] % dayLength)));
}

// The view of a text points into the store, that of another kind into `room`, which the caller has
// to keep as long as the view.
std::optional<std::string_view> Cells::utf8(Slot slot, std::string& room) const {
    if (isNull(slot))
        return {};
    if (kind == Text)
        return text(slot);
    room = value(slot).toString().text().toStdString();
    return room;
}

void Cells::set(Slot slot, const Any& value) {
    if (kind == Text) {
        if (value.isNull()) {
            // Counts the old text as garbage before the slot becomes null.
            setText(slot, {});
            places[slot] = 0;
        } else {
            const QByteArray utf8 = value.toString().text().toUtf8();
            setText(slot, {utf8.constData(), static_cast<size_t>(utf8.size())});
        }
        return;
    }
    qint64& number = numbers[slot];
    if (value.isNull())
        number = missing;
    else if (kind == Integer)
        number = value.toLong().toInt();
    else if (kind == Amount)
        number = value.toDecimal().toMillionths();
    else
        number = packed(value.toDateTime().date(), value.toDateTime().time());
}

// Only what looks empty is asked whether it is null: that is the quickest way through many rows.
void Cells::read(Slot slot, const Statement& row, int column) {
    // Rows can be read one after another without calling grow() first, but no slot may be skipped.
    if (slot == (kind == Text ? places.size() : numbers.size()))
        grow();
    if (kind == Text || kind == Date || kind == DateTime) {
        const std::string_view text = row.utf8(column);
        // A null leaves the slot as it is, so it must have been null before.
        if (text.empty() && row.isNull(column))
            return;
        if (kind == Text)
            setText(slot, text);
        else
            numbers[slot] = packed(text);
        return;
    }
    const qint64 number = kind == Integer ? row.integer(column) : row.millionths(column);
    if (number != 0 || !row.isNull(column))
        numbers[slot] = number;
}

int Cells::compare(Slot a, Slot b) const {
    if (kind == Text) {
        // Equal places mean both null, both empty or the same slot.
        if (places[a] == places[b])
            return 0;
        if (places[a] == 0 || places[b] == 0)
            return places[a] == 0 ? -1 : 1;
        return TextOrder::compare(text(a), text(b));
    }
    const quint64 keyA = sortKey(a), keyB = sortKey(b);
    return keyA == keyB ? 0 : keyA < keyB ? -1 : 1;
}

quint64 Cells::sortKey(Slot slot) const {
    constexpr quint64 sign = quint64(1) << 63;
    if (kind == Text)
        return places[slot] == 0 ? 0 : TextOrder::key(text(slot));
    // Flipping the sign bit turns signed order into unsigned: -1 becomes 2^63 - 1, 0 becomes 2^63,
    // and `missing` becomes 0, ahead of the rest.
    return static_cast<quint64>(numbers[slot]) ^ sign;
}

bool Cells::isWholeInKey(Slot slot) const {
    if (kind != Text)
        return true;
    // Null and empty texts don't count as whole, nor do those with more than 8 bytes, a zero byte
    // or one beyond ASCII. When their keys are equal, compare() has to decide.
    const std::string_view value = places[slot] == 0 ? std::string_view() : text(slot);
    return !value.empty() && value.size() <= 8 &&
           std::all_of(value.begin(), value.end(), [](char c) { return static_cast<signed char>(c) > 0; });
}

// Two results look alike but differ: Any() is a null that can be stored, {} says that the value
// doesn't fit the column.
std::optional<Any> convert(const Definition::Column& column, const Any& value) try {
    const bool isText = column.type == Schema::Text || column.type == Schema::Blob;
    const Any::Type type = value.type();
    if (value.isNull())
        return value;
    if (isText)
        return type == Any::StringType ? value : Any(value.toString());

    const QString text = type == Any::StringType ? value.toString().text().trimmed() : QString();
    if (type == Any::StringType && text.isEmpty())
        return Any();

    // Takes texts, dates and moments; numbers and plain times are refused.
    if (column.type == Schema::Date || column.type == Schema::DateTime) {
        DateTime moment = value.toDateTime();
        if (type == Any::StringType) {
            const auto parsed = Format::parseDateTime(text);
            if (!parsed)
                return {};
            moment = *parsed;
        } else if (type != Any::DateType && type != Any::DateTimeType) {
            return {};
        }
        return column.type == Schema::Date ? Any(Date(moment)) : Any(moment);
    }

    if (type == Any::DateType || type == Any::TimeType || type == Any::DateTimeType)
        return {};
    if (type == Any::StringType && !Decimal::isNumber(text))
        return {};
    const Decimal number = type == Any::StringType ? Decimal(text) : value.toDecimal();
    // 12.6 becomes 13.
    if (column.type == Schema::Integer)
        return Any(Long(Round(number, 0).toInt()));
    // Amounts are stored in millionths, hence six places when the column names none. With a size
    // of 2, 3.14159 becomes 3.14 and is stored as 3140000.
    return Any(Decimal::fromMillionths(Round(number, column.size > 0 ? column.size : 6).toMillionths()));
} catch (const Fault&) { // too large
    return {};
}

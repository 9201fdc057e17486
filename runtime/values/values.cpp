/*
 * Implements arithmetic, comparison and conversion for the script values. A three-way `order`
 * function per type feeds the six operators that COMPARISONS writes out, and `calculated` carries
 * the integer arithmetic. Null is tested before any value is read, because the getters answer 0 or
 * an empty text for it.
 */
#include "runtime/values/values.h"

#include "runtime/values/format.h"
#include "runtime/values/gbk.h"

// Comparisons answer null when a side is null.
#define COMPARISONS(Type, order)                                                                                       \
    Boolean operator==(Type a, Type b) { return a.isNull() || b.isNull() ? Boolean::null() : order(a, b) == 0; }       \
    Boolean operator!=(Type a, Type b) { return a.isNull() || b.isNull() ? Boolean::null() : order(a, b) != 0; }       \
    Boolean operator<(Type a, Type b) { return a.isNull() || b.isNull() ? Boolean::null() : order(a, b) < 0; }         \
    Boolean operator<=(Type a, Type b) { return a.isNull() || b.isNull() ? Boolean::null() : order(a, b) <= 0; }       \
    Boolean operator>(Type a, Type b) { return a.isNull() || b.isNull() ? Boolean::null() : order(a, b) > 0; }         \
    Boolean operator>=(Type a, Type b) { return a.isNull() || b.isNull() ? Boolean::null() : order(a, b) >= 0; }

namespace {
template <class T>
int order(const T& a, const T& b) {
    // The second comparison turns into 1 or 0, so a type needs only < to get all three answers.
    return a < b ? -1 : b < a;
}
int orderLongs(Long a, Long b) { return order(a.toInt(), b.toInt()); }
int orderTexts(const String& a, const String& b) { return Gbk::compare(a.text(), b.text()); }
int orderTimes(const Time& a, const Time& b) { return order(a.time(), b.time()); }
int orderMoments(const DateTime& a, const DateTime& b) {
    const int days = order(a.date(), b.date());
    // The time decides only between moments of the same day.
    return days ? days : order(a.time(), b.time());
}

// `overflows` stores the result and returns true when it doesn't fit: the largest qint64 plus 1
// throws instead of wrapping around.
template <class Operation>
Long calculated(Long a, Long b, Operation overflows) {
    // Without this, null + 5 would be 5, as toInt() gives 0 for null.
    if (a.isNull() || b.isNull())
        return Null;
    qint64 result = 0;
    if (overflows(a.toInt(), b.toInt(), &result))
        throw Objection(QStringLiteral("数字太大，无法计算。"));
    return result;
}
} // namespace

// Date has no line of its own; it converts to DateTime implicitly and is compared there.
COMPARISONS(Long, orderLongs)
COMPARISONS(const String&, orderTexts)
COMPARISONS(const Time&, orderTimes)
COMPARISONS(const DateTime&, orderMoments)

Long& Long::operator+=(Long other) { return *this = *this + other; }
// If the calculation throws, the left side keeps its old value.
Long& Long::operator-=(Long other) { return *this = *this - other; }
Long operator+(Long a, Long b) {
    return calculated(a, b, [](qint64 a, qint64 b, qint64* sum) { return __builtin_add_overflow(a, b, sum); });
}
Long operator-(Long a, Long b) {
    return calculated(a, b, [](qint64 a, qint64 b, qint64* rest) { return __builtin_sub_overflow(a, b, rest); });
}
Long operator*(Long a, Long b) {
    return calculated(a, b, [](qint64 a, qint64 b, qint64* product) { return __builtin_mul_overflow(a, b, product); });
}
// Null stays null, and the smallest qint64, which has no positive counterpart, throws.
Long operator-(Long number) { return Long(0) - number; }
// Converted before dividing, so that 1 / 4 isn't cut to 0.
Decimal operator/(Long a, Long b) { return Decimal(a) / Decimal(b); }

String::String(Long number) : value(QString::number(number.toInt())), null(number.isNull()) {
    // A null number has just been written as "0"; text() must be "" for null.
    if (null)
        value.clear();
}
String::String(const Decimal& number) : value(number.toText()), null(number.isNull()) {}
String::String(const QDate& date) : String(Date(date)) {}
String::String(const Date& date) : value(Format::text(date.date())), null(date.isNull()) {}
String::String(const Time& time) : value(Format::text(time.time())), null(time.isNull()) {}
String::String(const DateTime& moment) : null(moment.isNull()) {
    // A null moment would otherwise leave the blank between date and time as its text.
    if (!null)
        value = Format::text(moment.date()) + u' ' + Format::text(moment.time());
}
String::String(const Any& any) : String(any.toString()) {}
String::String(const Any& any, const QString& format) : value(Format::text(any, format)), null(any.isNull()) {}

// Once null, a text stays null whatever is appended.
String& String::operator+=(const String& other) {
    null = null || other.null;
    if (null)
        value.clear();
    else
        value += other.value;
    return *this;
}
String operator+(const String& a, const String& b) {
    if (a.isNull() || b.isNull())
        return Null;
    return a.text() + b.text();
}

// Goes through DateTime, so a text with a time is accepted as well and loses the time.
Date::Date(const String& text) : Date(DateTime(text)) {}
Date::Date(const DateTime& moment) : value(moment.date()) {}
// Starts at midnight, which stays when neither parser understands the text. A text that is no
// plain time is tried as a whole moment, of which the time is kept.
Time::Time(const String& text) : value(0, 0) {
    if (text.isNull())
        value = {};
    else if (const auto time = Format::parseTime(text.text()))
        value = *time;
    else if (const auto moment = Format::parseDateTime(text.text()))
        value = moment->time();
}
Time::Time(const DateTime& moment) : value(moment.time()) {}
// The default 1900-01-01 00:00 is set first and remains when parsing fails; only a null text gives
// null.
DateTime::DateTime(const String& text) : DateTime() {
    if (text.isNull())
        *this = Null;
    else if (const auto moment = Format::parseDateTime(text.text()))
        *this = *moment;
}

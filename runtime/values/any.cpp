/*
 * Holds a value of one of several types in a variant and converts it when asked. The constructors
 * turn a null of each nullable type into the same untyped null. Conversions to numbers and truth
 * lean on toDecimal, those to dates on toDateTime, so a change in either reaches the others.
 */
#include "runtime/values/values.h"

Any::Any(bool truth) : value(truth) {}
// A null leaves the variant in its initial state, so afterwards a null Boolean can't be told from
// a null Date.
Any::Any(Boolean truth) {
    if (!truth.isNull())
        value = static_cast<bool>(truth);
}
Any::Any(Long number) {
    if (!number.isNull())
        value = number.toInt();
}
Any::Any(const Decimal& number) {
    if (!number.isNull())
        value = number;
}
// Without this overload a literal would become a bool, since C++ prefers that conversion of a
// pointer to making a QString.
Any::Any(const char* utf8) : value(QString::fromUtf8(utf8)) {}
Any::Any(const QString& text) : value(text) {}
Any::Any(const String& text) {
    if (!text.isNull())
        value = text.text();
}
Any::Any(const Date& date) {
    if (!date.isNull())
        value = date;
}
Any::Any(const Time& time) {
    if (!time.isNull())
        value = time;
}
Any::Any(const DateTime& moment) {
    if (!moment.isNull())
        value = moment;
}

// The enum has to list its types in the order of the variant's alternatives.
Any::Type Any::type() const { return static_cast<Type>(value.index()); }

String Any::toString() const {
    switch (type()) {
    case NullType:
        return Null;
    case BooleanType:
        return std::get<bool>(value) ? "true" : "false";
    case LongType:
        return String(std::get<qint64>(value));
    case DecimalType:
        return String(std::get<Decimal>(value));
    case StringType:
        return std::get<QString>(value);
    case DateType:
        return String(std::get<Date>(value));
    case TimeType:
        return String(std::get<Time>(value));
    case DateTimeType:
        return String(std::get<DateTime>(value));
    }
    return Null;
}

// True counts as 1. Text that is no number gives 0, and so do dates and times; only null stays
// null.
Decimal Any::toDecimal() const {
    switch (type()) {
    case NullType:
        return Null;
    case BooleanType:
        return static_cast<int>(std::get<bool>(value));
    case LongType:
        return std::get<qint64>(value);
    case DecimalType:
        return std::get<Decimal>(value);
    case StringType:
        return Decimal(std::get<QString>(value));
    default:
        return 0;
    }
}

Long Any::toLong() const {
    if (type() == LongType)
        return std::get<qint64>(value);
    // Places are cut off, not rounded: the text “3.9” gives 3.
    const Decimal number = toDecimal();
    return number.isNull() ? Long(Null) : Long(number.toInt());
}

Boolean Any::toBoolean() const {
    switch (type()) {
    case NullType:
        return Boolean::null();
    case BooleanType:
        return std::get<bool>(value);
    case StringType: {
        const QString text = std::get<QString>(value).toLower();
        // “Yes” and “TRUE” count, as does a number other than zero: “2” is true, while “no” reads
        // as 0 and is false.
        return text == QLatin1String("true") || text == QLatin1String("yes") || toDecimal() != 0;
    }
    default:
        return toDecimal() != 0;
    }
}

// Goes through toDateTime, so text is read as a moment first and then loses its time.
Date Any::toDate() const { return Date(toDateTime()); }

Time Any::toTime() const {
    switch (type()) {
    case TimeType:
        return std::get<Time>(value);
    case StringType:
        return Time(String(std::get<QString>(value)));
    // Other types become a moment first, of which the time is taken.
    default:
        return Time(toDateTime());
    }
}

DateTime Any::toDateTime() const {
    switch (type()) {
    case NullType:
        return Null;
    case StringType:
        return DateTime(String(std::get<QString>(value)));
    case DateType:
        return std::get<Date>(value);
    case TimeType:
        // A time alone has no day, so it is joined to a default Date.
        return DateTime(Date(), std::get<Time>(value));
    case DateTimeType:
        return std::get<DateTime>(value);
    default:
        return DateTime();
    }
}

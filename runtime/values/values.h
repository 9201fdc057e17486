#pragma once

#include "runtime/values/boolean.h"
#include "runtime/values/decimal.h"
#include "runtime/values/fault.h"

#include <QDate>
#include <QDateTime>
#include <QString>
#include <QTime>

#include <memory>
#include <variant>

// The values that scripts work with. Each may be null; null spreads through arithmetic and joining,
// and a comparison with null is not true.

// A value that is missing, whatever its type: `String s = Null;`
struct NullValue {};
inline constexpr NullValue Null{};

class Any;

class Long {
public:
    constexpr Long() = default;
    constexpr Long(NullValue) : null(true) {}
    template <class T, class = std::enable_if_t<std::is_integral_v<T> && !std::is_same_v<T, bool>>>
    constexpr Long(T value) : value(static_cast<qint64>(value)) {}

    constexpr bool isNull() const { return null; }
    // 0 when null
    constexpr qint64 toInt() const { return null ? 0 : value; }

    Long& operator+=(Long other);
    Long& operator-=(Long other);

private:
    qint64 value = 0;
    bool null = false;
};

Long operator+(Long, Long);
Long operator-(Long, Long);
Long operator*(Long, Long);
Long operator-(Long);
Decimal operator/(Long, Long); // exact; Fault on division by zero
Boolean operator==(Long, Long);
Boolean operator!=(Long, Long);
Boolean operator<(Long, Long);
Boolean operator<=(Long, Long);
Boolean operator>(Long, Long);
Boolean operator>=(Long, Long);

class String {
public:
    String() = default; // "", not null
    String(NullValue) : null(true) {}
    String(const char* utf8) : value(QString::fromUtf8(utf8)) {}
    String(const QString& text) : value(text) {}
    explicit String(Long);
    template <class T, class = std::enable_if_t<std::is_integral_v<T> && !std::is_same_v<T, bool>>>
    explicit String(T value) : String(Long(value)) {}
    explicit String(const Decimal&);
    explicit String(const QDate&);
    explicit String(const class Date&);
    explicit String(const class Time&);
    explicit String(const class DateTime&);
    explicit String(const Any&);
    // with a display format such as "#,##0.00" or "yymmdd"
    String(const Any&, const QString& format);

    bool isNull() const { return null; }
    // "" when null
    const QString& text() const { return value; }
    // null or ""
    bool isEmpty() const { return value.isEmpty(); }

    String& operator+=(const String& other);

private:
    QString value;
    bool null = false;
};

String operator+(const String&, const String&);
Boolean operator==(const String&, const String&);
Boolean operator!=(const String&, const String&);
Boolean operator<(const String&, const String&); // by GBK bytes
Boolean operator<=(const String&, const String&);
Boolean operator>(const String&, const String&);
Boolean operator>=(const String&, const String&);

class Date {
public:
    Date() : value(1900, 1, 1) {}
    Date(NullValue) {}
    Date(const QDate& date) : value(date) {} // an invalid date is null
    Date(int year, int month, int day) : value(year, month, day) {}
    explicit Date(const String& text); // 1900-01-01 when the text is no date
    explicit Date(const class DateTime&);

    bool isNull() const { return !value.isValid(); }
    QDate date() const { return value; }

private:
    QDate value;
};

class Time {
public:
    Time() : value(0, 0) {}
    Time(NullValue) {}
    Time(const QTime& time) : value(time) {}
    explicit Time(const String& text);
    explicit Time(const class DateTime&);

    bool isNull() const { return !value.isValid(); }
    QTime time() const { return value; }

private:
    QTime value;
};

class DateTime {
public:
    DateTime() : date_(1900, 1, 1), time_(0, 0) {}
    DateTime(NullValue) {}
    DateTime(const QDateTime& moment) : date_(moment.date()), time_(moment.time()) {}
    DateTime(const Date& date) : date_(date.date()), time_(0, 0) {}
    DateTime(const Date& date, const Time& time) : date_(date.date()), time_(time.time()) {}
    explicit DateTime(const String& text);

    bool isNull() const { return !date_.isValid() || !time_.isValid(); }
    QDate date() const { return isNull() ? QDate() : date_; }
    QTime time() const { return isNull() ? QTime() : time_; }

private:
    QDate date_;
    QTime time_;
};

Boolean operator==(const Time&, const Time&);
Boolean operator!=(const Time&, const Time&);
Boolean operator<(const Time&, const Time&);
Boolean operator<=(const Time&, const Time&);
Boolean operator>(const Time&, const Time&);
Boolean operator>=(const Time&, const Time&);

// A date compares with a moment as its midnight.
Boolean operator==(const DateTime&, const DateTime&);
Boolean operator!=(const DateTime&, const DateTime&);
Boolean operator<(const DateTime&, const DateTime&);
Boolean operator<=(const DateTime&, const DateTime&);
Boolean operator>(const DateTime&, const DateTime&);
Boolean operator>=(const DateTime&, const DateTime&);

// Any one of the values above, or null; what items and arguments carry.
class Any {
public:
    enum Type { NullType, BooleanType, LongType, DecimalType, StringType, DateType, TimeType, DateTimeType };
    static constexpr bool isNumber(Type type) { return type == LongType || type == DecimalType; }
    static constexpr bool isDate(Type type) { return type == DateType || type == DateTimeType; }

    Any() = default; // null
    Any(NullValue) {}
    Any(bool);
    Any(Boolean);
    template <class T, class = std::enable_if_t<std::is_integral_v<T> && !std::is_same_v<T, bool>>>
    Any(T value) : Any(Long(value)) {}
    Any(Long);
    Any(double) = delete; // write Decimal("0.10")
    Any(const Decimal&);
    Any(const char*);
    Any(const QString&);
    Any(const String&);
    Any(const Date&);
    Any(const Time&);
    Any(const DateTime&);
    Any(const QDate& date) : Any(Date(date)) {}
    Any(const QTime& time) : Any(Time(time)) {}
    Any(const QDateTime& moment) : Any(DateTime(moment)) {}

    Type type() const;
    bool isNull() const { return type() == NullType; }

    // Conversions as the script functions of the same name make them; null stays null.
    String toString() const;   // default text
    Decimal toDecimal() const; // 0 for a text that is no number
    Long toLong() const;
    Boolean toBoolean() const;
    Date toDate() const;
    Time toTime() const;
    DateTime toDateTime() const;

private:
    std::variant<std::monostate, bool, qint64, Decimal, QString, Date, Time, DateTime> value;
};

// Qt asks whether it can compare the arguments of a slot; an answer that may be null is none to it.
template <class T>
requires std::is_same_v<decltype(std::declval<const T&>() == std::declval<const T&>()), Boolean>
struct QTypeTraits::has_operator_equal<T> : std::false_type {
};
template <class T>
requires std::is_same_v<decltype(std::declval<const T&>() < std::declval<const T&>()), Boolean>
struct QTypeTraits::has_operator_less_than<T> : std::false_type {
};

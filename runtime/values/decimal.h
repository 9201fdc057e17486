#pragma once

#include "runtime/values/boolean.h"

#include <QString>
#include <type_traits>

class Long;
struct NullValue;

// An exact decimal number of up to 37 digits, or null. Never binary. Places that don't fit are rounded,
// a whole part that doesn't fit is a Fault.
class Decimal {
public:
    constexpr Decimal() = default; // 0
    Decimal(NullValue);
    template <class T, class = std::enable_if_t<std::is_integral_v<T> && !std::is_same_v<T, bool>>>
    constexpr Decimal(T value) : digits(value) {}
    Decimal(Long);
    Decimal(double) = delete; // write Decimal("0.10")
    // the number in plain form; 0 when the text is no number, as `Dec` of a script
    explicit Decimal(const char* text);
    explicit Decimal(const QString& text);

    // digits / 10^scale
    static constexpr Decimal scaled(__int128 digits, int scale) {
        Decimal result;
        result.digits = digits;
        result.scale = static_cast<signed char>(scale);
        return result;
    }
    // The database keeps amounts as whole millionths.
    static constexpr Decimal fromMillionths(qint64 millionths) { return scaled(millionths, 6); }
    qint64 toMillionths() const;             // half away from zero; Fault when it doesn't fit
    static Decimal fromDouble(double value); // its first 15 digits
    static bool isNumber(QStringView text);  // what the constructor reads as one: 12, -1,234.50

    constexpr bool isNull() const { return null; }
    double toDouble() const;
    qint64 toInt() const;   // cut toward zero, 0 when null
    QString toText() const; // without trailing zeros, "" when null

    Decimal& operator+=(const Decimal&);
    Decimal& operator-=(const Decimal&);

    friend Decimal operator+(const Decimal&, const Decimal&);
    friend Decimal operator-(const Decimal&, const Decimal&);
    friend Decimal operator*(const Decimal&, const Decimal&);
    friend Decimal operator/(const Decimal&, const Decimal&); // to 28 digits; Fault on division by zero
    friend Decimal operator-(const Decimal&);
    friend Boolean operator==(const Decimal&, const Decimal&);
    friend Boolean operator!=(const Decimal&, const Decimal&);
    friend Boolean operator<(const Decimal&, const Decimal&);
    friend Boolean operator<=(const Decimal&, const Decimal&);
    friend Boolean operator>(const Decimal&, const Decimal&);
    friend Boolean operator>=(const Decimal&, const Decimal&);

private:
    friend Decimal Round(const Decimal&, int places);
    friend Decimal Int(const Decimal&);

    __int128 digits = 0;
    signed char scale = 0;
    bool null = false;
};

Decimal Round(const Decimal&, int places); // half away from zero
Decimal Int(const Decimal&);               // greatest whole number not above
Decimal orZero(const Decimal&);            // 0 when null

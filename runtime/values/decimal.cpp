/*
 * Calculates with decimal numbers kept as a 128-bit integer of digits and a count of places: 12.50
 * is 1250 with scale 2. The binary operators answer null if either side is null, then bring both
 * sides to a common scale or multiply them in a wider type, and cut the result back to the limit.
 * The helpers above the members know nothing of null, so it has to be dealt with before they are
 * called. Halves are rounded away from zero.
 */
#include "runtime/values/decimal.h"

#include "runtime/values/fault.h"
#include "runtime/values/values.h"

#include <array>

// Every number has at most 37 digits and 37 places. Sums and products are exact within that;
// places that don't fit are rounded, a whole part that doesn't fit is a Fault.
namespace {
using Int128 = __int128;

// A signed 128-bit integer reaches about 1.7 * 10^38. With 37 digits, the sum of two numbers or
// one more digit still fits, so the limit can be checked afterwards.
constexpr int MaxDigits = 37;
// A division that doesn't come out even stops here: 1 / 3 gives 28 threes.
constexpr int QuotientDigits = 28;

// Entry n is 10^n for n from 0 to 37, so an index has to be checked against MaxDigits before it is
// used.
constexpr auto powersOfTen = [] {
    std::array<Int128, MaxDigits + 1> powers{};
    Int128 power = 1;
    for (auto& each : powers) {
        each = power;
        power *= 10;
    }
    return powers;
}();
constexpr Int128 Limit = powersOfTen[MaxDigits];

Int128 magnitude(Int128 number) { return number < 0 ? -number : number; }
bool fits(Int128 number) { return number < Limit && number > -Limit; }
// Two numbers that fit into 64 bits can be multiplied in 128 bits without overflow.
bool isSmall(Int128 number) { return number == static_cast<qint64>(number); }

[[noreturn]] void overflow() { throw Objection(QStringLiteral("数字太大，无法计算。")); }

// 999 has 3 digits, 1000 has 4 and 0 has none. The answer stops at 38, which stands for too many.
int countDigits(Int128 number) {
    number = magnitude(number);
    int count = 0;
    while (count <= MaxDigits && number >= powersOfTen[count])
        ++count;
    return count;
}

// The divisor has to be positive. 25 / 10 gives 3 and -25 / 10 gives -3.
Int128 divideRounded(Int128 number, Int128 divisor) {
    const Int128 quotient = number / divisor, rest = magnitude(number % divisor);
    // Compares with what is missing to the divisor, as doubling the rest could overflow.
    if (rest < divisor - rest)
        return quotient;
    // The sign comes from the number, because the quotient may be 0: -7 / 10 has to become -1.
    return number < 0 ? quotient - 1 : quotient + 1;
}

// Adding places isn't checked, so the caller has to make sure there is room. Dropping more than 37
// places leaves nothing.
Int128 rescaled(Int128 digits, int from, int to) {
    if (to >= from)
        return digits * powersOfTen[to - from];
    return from - to > MaxDigits ? 0 : divideRounded(digits, powersOfTen[from - to]);
}

// digits / 10^scale with as many of its places as fit
Decimal fitted(Int128 digits, int scale) {
    // Callers pass at most a sum of two fitting numbers, below 2 * 10^37, so dropping one place is
    // enough.
    if (!fits(digits)) {
        if (scale == 0)
            overflow();
        digits = divideRounded(digits, 10);
        --scale;
    }
    return Decimal::scaled(digits, scale);
}

// The product of two numbers of which one at least is long, lowest word first.
struct LongProduct {
    using Unsigned128 = unsigned __int128;

    LongProduct(Unsigned128 a, Unsigned128 b) {
        const quint64 left[] = {static_cast<quint64>(a), static_cast<quint64>(a >> 64)};
        const quint64 right[] = {static_cast<quint64>(b), static_cast<quint64>(b >> 64)};
        for (int i = 0; i < 2; ++i) {
            quint64 carry = 0;
            for (int j = 0; j < 2; ++j) {
                // Can't overflow: the largest product of two words plus two more words is exactly
                // 2^128 - 1.
                const Unsigned128 sum = static_cast<Unsigned128>(left[i]) * right[j] + words[i + j] + carry;
                words[i + j] = static_cast<quint64>(sum);
                carry = static_cast<quint64>(sum >> 64);
            }
            words[i + 2] = carry;
        }
    }
    // Divides by ten in place, from the highest word down, and answers the digit that fell off,
    // which the caller needs for rounding.
    int dropLastDigit() {
        quint64 rest = 0;
        for (int i = 3; i >= 0; --i) {
            const Unsigned128 part = (static_cast<Unsigned128>(rest) << 64) | words[i];
            words[i] = static_cast<quint64>(part / 10);
            rest = static_cast<quint64>(part % 10);
        }
        return static_cast<int>(rest);
    }
    Int128 low() const { return static_cast<Int128>((static_cast<Unsigned128>(words[1]) << 64) | words[0]); }
    // The top bit of the second word has to be checked before low is used, since it would turn the
    // number negative.
    bool isLong() const { return words[2] || words[3] || words[1] >> 63 || !fits(low()); }

    quint64 words[4] = {};
};

Int128 withoutTrailingZeros(Int128 digits, int& scale) {
    // Tries 32, 16, 8, 4, 2 and 1 zeros, which covers every count up to 37. 1500 with scale 3
    // loses two and becomes 15 with scale 1. Zeros before the point stay, as the scale may not
    // fall below 0.
    for (int zeros = 32; zeros && digits; zeros /= 2) {
        if (scale >= zeros && digits % powersOfTen[zeros] == 0) {
            digits /= powersOfTen[zeros];
            scale -= zeros;
        }
    }
    return digits;
}

// TooLarge is kept apart from NoNumber: isNumber accepts such a text, while the constructor
// throws.
enum Parsed { NoNumber, Number, TooLarge };

// Reads spaces around the number, a sign, commas between thousands and one point: “-1,234.50”
// gives -123450 with scale 2. Both results may hold leftovers when the answer isn't Number.
template <class Text>
Parsed parse(const Text& text, Int128& digits, int& scale) {
    auto at = text.begin(), end = text.end();
    while (at != end && *at == u' ')
        ++at;
    while (at != end && *(end - 1) == u' ')
        --end;
    bool negative = false, point = false, any = false, roundUp = false, full = false, tooLarge = false;
    if (at != end && (*at == u'-' || *at == u'+'))
        negative = *at++ == u'-';
    digits = scale = 0;
    int group = 0; // digits before the point since the latest comma
    bool isParted = false;
    for (; at != end; ++at) {
        if (*at == u'.' && !point) {
            point = true;
        } else if (*at >= u'0' && *at <= u'9') {
            const int digit = (*at).unicode() - u'0';
            any = true;
            group += !point;
            // Once a digit finds no room, none after it is taken, or digits would be missing in
            // between. The first one left out decides the rounding, and if it stands before the
            // point the number is too large.
            const bool room = !full && digits * 10 + digit < Limit && scale < MaxDigits;
            if (room) {
                digits = digits * 10 + digit;
                scale += point;
            } else {
                tooLarge |= !point;
                if (!full)
                    roundUp = digit >= 5;
                full = true;
            }
        } else if (*at == u',' && !point && digits != 0 && (isParted ? group == 3 : group <= 3)) {
            // The first group has one to three digits and the later ones exactly three:
            // “1,234,567” is a number, but “1234,567”, “12,34” and “0,5” are not.
            isParted = true;
            group = 0;
        } else {
            return NoNumber;
        }
    }
    if (isParted && group != 3) // commas only part thousands: one that is meant as the point would be dropped
        return NoNumber;
    digits += roundUp;
    if (negative)
        digits = -digits;
    return !any ? NoNumber : tooLarge ? TooLarge : Number;
}

// -1, 0 or 1
int compare(Int128 a, int scaleA, Int128 b, int scaleB) {
    // Swaps the sides so that a has at least as many places; only b then has to be widened.
    if (scaleA < scaleB)
        return -compare(b, scaleB, a, scaleA);
    const int difference = scaleA - scaleB;
    if (difference) {
        // The first test saves counting digits in the usual case: a 64-bit number times 10^18
        // stays below 10^37.
        if (!(isSmall(b) && difference <= 18) && countDigits(b) + difference > MaxDigits)
            return b < 0 ? 1 : -1; // b is longer than any a of this scale
        b *= powersOfTen[difference];
    }
    return a < b ? -1 : a > b;
}
} // namespace

Decimal::Decimal(NullValue) : null(true) {}
Decimal::Decimal(Long value) : digits(value.toInt()), null(value.isNull()) {}
Decimal::Decimal(const char* text) : Decimal(QString::fromUtf8(text)) {}

Decimal::Decimal(const QString& text) {
    int places = 0;
    const Parsed parsed = parse(text, digits, places);
    if (parsed == TooLarge)
        overflow();
    // “12x” leaves 12 behind when parse gives up, so the digits are cleared: text that is no
    // number becomes 0, not null.
    if (parsed == Number)
        scale = static_cast<signed char>(places);
    else
        digits = 0;
}

bool Decimal::isNumber(QStringView text) {
    Int128 digits = 0;
    int scale = 0;
    return parse(text, digits, scale) != NoNumber;
}

Decimal Decimal::fromDouble(double value) {
    // Rounding to 15 significant digits removes the noise of binary fractions: 0.1 + 0.2 becomes
    // 0.3. The text is then made without an exponent, which parse wouldn't read.
    const double rounded = QByteArray::number(value, 'g', 15).toDouble();
    return Decimal(QString::number(rounded, 'f', QLocale::FloatingPointShortest));
}

qint64 Decimal::toMillionths() const {
    constexpr int places = 6;
    // Checked before widening, because rescaled doesn't do it. 1.5 becomes 1500000, and places
    // beyond the sixth are rounded.
    if (scale < places && countDigits(digits) + places - scale > MaxDigits)
        overflow();
    const Int128 millionths = rescaled(digits, scale, places);
    if (!isSmall(millionths))
        overflow();
    return static_cast<qint64>(millionths);
}

double Decimal::toDouble() const {
    constexpr qint64 exact = 1LL << 53;
    // Integers below 2^53 and powers of ten up to 10^22 are exact as double, so a single division
    // rounds only once. Other numbers go through their text.
    if (digits < exact && digits > -exact && scale <= 22)
        return static_cast<double>(static_cast<qint64>(digits)) / static_cast<double>(powersOfTen[scale]);
    return toText().toDouble();
}

qint64 Decimal::toInt() const {
    // Cuts towards zero, so -2.7 gives -2, whereas Int goes down to -3.
    const Int128 whole = digits / powersOfTen[scale];
    if (!isSmall(whole))
        overflow();
    return static_cast<qint64>(whole);
}

QString Decimal::toText() const {
    if (null)
        return {};
    int places = scale;
    Int128 rest = magnitude(withoutTrailingZeros(digits, places));
    if (rest == 0)
        return QStringLiteral("0");
    char16_t buffer[2 * MaxDigits + 4];
    char16_t* const end = std::end(buffer);
    char16_t* at = end;
    // Writes from the end, and goes on until a digit stands before the point: 5 with 2 places
    // writes 5, 0, the point and 0, which reads “0.05”.
    for (int place = 0; rest || place <= places; ++place) {
        if (place == places && places)
            *--at = u'.';
        *--at = static_cast<char16_t>(u'0' + static_cast<int>(rest % 10));
        rest /= 10;
    }
    if (digits < 0)
        *--at = u'-';
    return QString::fromUtf16(at, end - at);
}

Decimal& Decimal::operator+=(const Decimal& other) { return *this = *this + other; }
Decimal& Decimal::operator-=(const Decimal& other) { return *this = *this - other; }

Decimal operator+(const Decimal& a, const Decimal& b) {
    if (a.null || b.null)
        return Null;
    if (a.scale == b.scale)
        return fitted(a.digits + b.digits, a.scale);
    int scale = std::max(a.scale, b.scale);
    if (!isSmall(a.digits) || !isSmall(b.digits) || scale > 18) {
        // The most places a number can have within 37 digits: a whole number of 30 digits allows
        // 7, and the other side is then rounded to 7 places.
        auto finest = [](const Decimal& number) { return number.scale + MaxDigits - countDigits(number.digits); };
        scale = std::min({scale, finest(a), finest(b)});
    }
    return fitted(rescaled(a.digits, a.scale, scale) + rescaled(b.digits, b.scale, scale), scale);
}

Decimal operator-(const Decimal& a, const Decimal& b) { return a + -b; }

Decimal operator*(const Decimal& a, const Decimal& b) {
    if (a.null || b.null)
        return Null;
    int scale = a.scale + b.scale;
    if (isSmall(a.digits) && isSmall(b.digits) && scale <= MaxDigits) {
        const Int128 product = a.digits * b.digits;
        if (fits(product))
            return Decimal::scaled(product, scale);
    }
    // Works without signs; the sign is put back at the end.
    LongProduct product(static_cast<unsigned __int128>(magnitude(a.digits)),
                        static_cast<unsigned __int128>(magnitude(b.digits)));
    int dropped = 0;
    // Gives up places until the product fits. With none left, the whole part itself is too long.
    for (; product.isLong() || scale > MaxDigits; --scale) {
        if (scale == 0)
            overflow();
        dropped = product.dropLastDigit();
    }
    // Rounds once, by the last digit dropped. Cutting 649 to 6 drops 9 and then 4, which rounds
    // down; rounding at each step would give 65 and then 7.
    const Int128 digits = product.low() + (dropped >= 5);
    return fitted((a.digits < 0) != (b.digits < 0) ? -digits : digits, scale);
}

Decimal operator/(const Decimal& a, const Decimal& b) {
    if (a.null || b.null)
        return Null;
    if (b.digits == 0)
        throw Fault(QStringLiteral("division by zero"));
    const Int128 divisor = magnitude(b.digits);
    Int128 quotient = magnitude(a.digits) / divisor, rest = magnitude(a.digits) % divisor;
    // May be negative: 100 / 0.01 divides 100 by 1 with scale -2, and the digits are widened to
    // 10000 below.
    int scale = a.scale - b.scale;
    while (rest && scale < MaxDigits && countDigits(quotient) < QuotientDigits) {
        // The limits keep the widened rest within 128 bits, the quotient within 28 digits and the
        // scale within 37 places.
        const int step =
            std::min({MaxDigits + 1 - countDigits(rest), QuotientDigits - countDigits(quotient), MaxDigits - scale});
        rest *= powersOfTen[step];
        quotient = quotient * powersOfTen[step] + rest / divisor;
        rest %= divisor;
        scale += step;
    }
    if (rest >= divisor - rest)
        ++quotient;
    if (scale < 0) {
        if (countDigits(quotient) - scale > MaxDigits)
            overflow();
        quotient *= powersOfTen[-scale];
        scale = 0;
    }
    // An even division is filled up with zeros by the loop: 1 / 8 comes out with 28 places and is
    // brought back to 0.125.
    quotient = withoutTrailingZeros(quotient, scale);
    return Decimal::scaled((a.digits < 0) != (b.digits < 0) ? -quotient : quotient, scale);
}

Decimal operator-(const Decimal& number) {
    Decimal result = number;
    // The limit is the same on both sides of zero, so this can't overflow. Null is copied along
    // and stays null.
    result.digits = -result.digits;
    return result;
}

// A null on either side makes the answer null, even for two nulls, and a condition doesn't take
// that for true.
#define COMPARISON(sign)                                                                                               \
    Boolean operator sign(const Decimal& a, const Decimal& b) {                                                        \
        return a.null || b.null ? Boolean::null() : Boolean(compare(a.digits, a.scale, b.digits, b.scale) sign 0);     \
    }
COMPARISON(==)
COMPARISON(!=)
COMPARISON(<)
COMPARISON(<=)
COMPARISON(>)
COMPARISON(>=)
#undef COMPARISON

Decimal Round(const Decimal& number, int places) {
    if (number.null || places >= number.scale)
        return number;
    if (places >= 0)
        return Decimal::scaled(rescaled(number.digits, number.scale, places), places);
    // Negative places round before the point: 1250 to -2 places gives 13, which is multiplied by
    // 100 to 1300. The multiplication also catches a result that has grown too long.
    const Int128 rounded = rescaled(number.digits, number.scale, places);
    return Decimal::scaled(rounded, 0) * Decimal::scaled(-places <= MaxDigits ? powersOfTen[-places] : 0, 0);
}

Decimal Int(const Decimal& number) {
    if (number.null)
        return number;
    const Int128 unit = powersOfTen[number.scale];
    Int128 whole = number.digits / unit;
    // Division cuts towards zero, so a negative number with a rest goes one further down: -2.5
    // gives -3.
    if (number.digits % unit < 0)
        --whole;
    return Decimal::scaled(whole, 0);
}

// Keeps a single null from turning a whole sum into null.
Decimal orZero(const Decimal& number) { return number.isNull() ? Decimal(0) : number; }

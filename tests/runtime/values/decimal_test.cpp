/*
 * Checks Decimal through its written form: each case builds values from text, calculates, and
 * compares what plain() writes, so a wrong digit or a leftover zero shows up. Values that can be
 * rounded to fit must be rounded, while those whose whole part is too large must throw Fault.
 * Comparisons can themselves be null, which is why they are turned into bool explicitly or asked
 * isNull().
 */
#include "runtime/values/values.h"

#include <gtest/gtest.h>

namespace {
// Writes null as a word, so that it cannot pass for the 0 that unreadable text becomes.
std::string plain(const Decimal& number) { return number.isNull() ? "null" : number.toText().toStdString(); }
} // namespace

TEST(Decimal, AddsExactly) {
    Decimal sum;
    for (int i = 0; i < 1000; ++i)
        sum += Decimal("0.10");
    EXPECT_TRUE(bool(sum == 100));
    EXPECT_EQ("100", plain(sum));
}

TEST(Decimal, Calculates) {
    struct {
        const char *a, *b, *sum, *difference, *product, *quotient;
    } const cases[] = {
        {"0.1", "0.2", "0.3", "-0.1", "0.02", "0.5"},
        {"1", "3", "4", "-2", "3", "0.3333333333333333333333333333"},
        {"-2", "3", "1", "-5", "-6", "-0.6666666666666666666666666667"},
        {"1234567890123456789012345678", "0.01", "1234567890123456789012345678.01", "1234567890123456789012345677.99",
         "12345678901234567890123456.78", "123456789012345678901234567800"},
        {"12.30", "-0.5", "11.8", "12.8", "-6.15", "-24.6"},
        {"100000000000000000001", "100000000000000000001", "200000000000000000002", "0", nullptr, "1"},
        {"0.0000000001", "3", "3.0000000001", "-2.9999999999", "0.0000000003",
         "0.0000000000333333333333333333333333333"},
    };
    // How far a quotient runs depends on its operands: 0.0000000001 / 3 goes on past the place
    // where 1 / 3 ends.
    for (const auto& [a, b, sum, difference, product, quotient] : cases) {
        SCOPED_TRACE(std::string(a) + " and " + b);
        EXPECT_EQ(sum, plain(Decimal(a) + Decimal(b)));
        EXPECT_EQ(difference, plain(Decimal(a) - Decimal(b)));
        EXPECT_EQ(quotient, plain(Decimal(a) / Decimal(b)));
        // A null product marks an overflow: the square of 100000000000000000001 has some forty
        // digits, all of them whole, so nothing can be rounded away.
        if (product)
            EXPECT_EQ(product, plain(Decimal(a) * Decimal(b)));
        else
            EXPECT_THROW(Decimal(a) * Decimal(b), Fault);
    }
    EXPECT_EQ("10001", plain(Decimal(100) / Decimal("0.01") + 1));
}

TEST(Decimal, RoundsPlacesThatDoNotFitAndRefusesTheRest) {
    const Decimal third = Decimal(1) / 3;
    EXPECT_EQ("0.1111111111111111111111111111", plain(Round(third * third, 28)));
    // The thirteen whole digits need room, so the sum keeps fewer threes than the third itself
    // has.
    EXPECT_EQ("1234567890123.333333333333333333333333", plain(Decimal("1234567890123") + third));
    const Decimal largest("9999999999999999999999999999999999999");
    EXPECT_THROW(largest + 1, Fault);
    EXPECT_THROW(Decimal("99999999999999999999999999999999999999"), Fault);
    EXPECT_THROW(Decimal(1) / Decimal("0.00"), Fault);
    // Ten million millions are 10^19 millionths, more than a signed 64-bit number holds (about 9.2
    // * 10^18).
    EXPECT_THROW(Decimal("10000000000000").toMillionths(), Fault);
}

TEST(Decimal, Compares) {
    EXPECT_TRUE(bool(Decimal("1.50") == Decimal("1.5")));
    EXPECT_TRUE(bool(Decimal("-1.5") < Decimal("-1.49")));
    // Bringing both to the same number of places would overflow, so the comparison has to manage
    // without that.
    EXPECT_TRUE(bool(Decimal("1234567890123456789012345678901234567") > Decimal("0.0000000000000000000000001")));
    EXPECT_TRUE(bool(Decimal("-1234567890123456789012345678901234567") < Decimal("0.0000000000000000000000001")));
    EXPECT_TRUE((Decimal(Null) == Decimal(Null)).isNull());
    EXPECT_TRUE((Decimal(Null) != 1).isNull());
}

TEST(Decimal, Rounds) {
    // Halves go away from zero on both sides.
    EXPECT_EQ("58", plain(Round(Decimal("57.5"), 0)));
    EXPECT_EQ("-58", plain(Round(Decimal("-57.5"), 0)));
    EXPECT_EQ("50", plain(Round(Decimal("49.9995"), 2)));
    EXPECT_EQ("1200", plain(Round(Decimal("1249.99"), -2)));
    // Int goes down to the next lower whole number, giving -13, while toInt below cuts the
    // fraction off, giving -12.
    EXPECT_EQ("-13", plain(Int(Decimal("-12.30"))));
    EXPECT_EQ("12", plain(Int(Decimal("12.30"))));
    EXPECT_EQ(-12, Decimal("-12.30").toInt());
    EXPECT_EQ(1234568, Decimal("1.2345675").toMillionths());
}

TEST(Decimal, ReadsTexts) {
    EXPECT_EQ("1234.5", plain(Decimal("1,234.50")));
    EXPECT_EQ("-0.5", plain(Decimal(" -.5 ")));
    // Text that is not wholly a number counts as 0 and does not throw; "12a" is not read as 12.
    for (const char* text : {"", "-", ".", ",", "1 2", "1.2.3", "12a", "1e5", "--1"})
        EXPECT_EQ("0", plain(Decimal(text))) << text;
    EXPECT_EQ("0.3", plain(Decimal::fromDouble(0.1 + 0.2)));
    EXPECT_EQ("100000000000000000000", plain(Decimal::fromDouble(1e20)));
    EXPECT_EQ(0.3, Decimal("0.3").toDouble());
}

/*
 * Checks how amounts are written out in Chinese capital numerals, with a table of pairs and the
 * inputs that must throw.
 */
#include "common/f_amount_upper.h"

#include <gtest/gtest.h>

// From 1 upwards the words begin with a space, which follows the minus word too. That and the sign
// are settled before rounding: 0.999 becomes one yuan without the space, and -0.001 keeps its
// minus although it rounds to zero.
TEST(AmountInWords, ReadsAsWrittenOnAnInvoice) {
    const struct {
        const char *amount, *words;
    } cases[] = {
        {"0", "零元整"},
        {"-0.00", "零元整"},
        {"0.001", "零元整"},
        {"-0.001", "负零元整"},
        {"0.05", "零元零伍分"},
        {"0.5", "零元伍角"},
        {"0.999", "零壹元整"},
        {"1", " 壹元整"},
        {"10.5", " 壹拾元伍角"},
        {"20.05", " 贰拾元零伍分"},
        {"1001", " 壹仟零壹元整"},
        {"1010", " 壹仟零壹拾元整"},
        {"10000", " 壹万整"},
        {"10000.5", " 壹万伍角"},
        {"12000.3", " 壹万贰仟元叁角"},
        {"20005", " 贰万零伍元整"},
        {"120000", " 壹拾贰万整"},
        {"1234567.89", " 壹佰贰拾叁万肆仟伍佰陆拾柒元捌角玖分"},
        {"100000000", " 壹亿元整"},
        {"100000001", " 壹亿零壹元整"},
        {"100010000", " 壹亿零壹万整"},
        {"100100100", " 壹亿零壹拾万零壹佰元整"},
        {"1200000000", " 壹拾贰亿元整"},
        {"1000000000000", " 壹万亿元整"},
        {"1000100000000", " 壹万零壹亿元整"},
        {"9999999999999.99", " 玖万玖仟玖佰玖拾玖亿玖仟玖佰玖拾玖万玖仟玖佰玖拾玖元玖角玖分"},
        {"-0.5", "负零元伍角"},
        {"-1234.5", "负 壹仟贰佰叁拾肆元伍角"},
        {"-10000", "负 壹万整"},
    };
    for (const auto& [amount, words] : cases)
        EXPECT_EQ(f_amount_upper(Decimal(amount)).text().toStdString(), words) << amount;
}

TEST(AmountInWords, RefusesWhatItCannotSay) {
    // This is 0.01 more than the largest amount in the table above.
    EXPECT_THROW(f_amount_upper(Decimal("10000000000000")), Fault);
    EXPECT_THROW(f_amount_upper(Null), Fault);
}

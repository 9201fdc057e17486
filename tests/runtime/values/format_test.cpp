/*
 * Checks how numbers, dates and times become text, both under a format pattern and by the default
 * of their type. Each table row pairs an input with the text expected; String applies the pattern,
 * and the last test also calls Format::text directly. The two differ for null: String stays null,
 * while Format::text answers an empty text.
 */
#include "runtime/values/format.h"

#include <gtest/gtest.h>

TEST(Format, ShowsNumbers) {
    // Zeros in a pattern are a minimum, not a limit: 7 under "0000" is padded, 10000 is kept
    // whole. One comma groups all thousands wherever it stands, and a fraction below one gets its
    // leading 0 even from "###,###.00". A value rounded to zero loses its sign, as -0.001 does.
    const struct {
        const char *number, *format, *shown;
    } cases[] = {
        {"0.999", "#0.00", "1.00"},
        {"10000", "0000", "10000"},
        {"7", "0000", "0007"},
        {"-7", "00", "-07"},
        {"1234567.5", "#,##0", "1,234,568"},
        {"1234.5", "#,##0.00", "1,234.50"},
        {"0", "#,##0.00", "0.00"},
        {"0.5", "###,###.00", "0.50"},
        {"0", "###,###.00", "0.00"},
        {"0.5", "###,###0.00", "0.50"},
        {"1234567", "####,###.00", "1,234,567.00"},
        {"123456789012.345", "###,###,###,###,##0.00", "123,456,789,012.35"},
        {"1.25", "0%", "125%"},
        {"-0.001", "0.00", "0.00"},
        {"-1234.5", "#,##0.0", "-1,234.5"},
        {"12.50", "[general]", "12.5"},
        {"12.50", "General", "12.5"},
        {"12.50", "", "12.5"},
        {"2.5", "0.0", "2.5"},
        {"2.0005", "0.000", "2.001"},
    };
    for (const auto& [number, format, shown] : cases)
        EXPECT_EQ(shown, String(Decimal(number), format).text().toStdString()) << number << " as " << format;
}

TEST(Format, ShowsDatesAndTimes) {
    // The 70 milliseconds test the fraction: "ffff" shows ten-thousandths, hence 0700.
    const DateTime moment(Date(2017, 1, 5), Time(QTime(18, 4, 9, 70)));
    // The letters mm mean the month, except next to hours or seconds, where they mean minutes:
    // "mm:ss" gives 04:09, not 01:09. Letter case does not matter, and other characters are copied
    // as they stand.
    const struct {
        const char *format, *shown;
    } cases[] = {
        {"yyyy-mm-dd", "2017-01-05"},
        {"yyyy/mm/dd", "2017/01/05"},
        {"YYYYMMDD", "20170105"},
        {"yymmdd", "170105"},
        {"yyyymm", "201701"},
        {"yyyymmddhhmmss", "20170105180409"},
        {"ddhhmmssffff", "051804090700"},
        {"yyyy-mm-dd hh:mm", "2017-01-05 18:04"},
        {"mm:ss", "04:09"},
        {"[shortdate] [time]", "2017-01-05 18:04:09"},
        {"[shortdate]", "2017-01-05"},
        {"[time]", "18:04:09"},
        {"[general]", "2017-01-05 18:04:09"},
        {"yyyy年m月d日", "2017年1月5日"},
    };
    for (const auto& [format, shown] : cases)
        EXPECT_EQ(shown, String(moment, format).text().toStdString()) << format;
}

TEST(Format, ShowsDefaultTexts) {
    const struct {
        Any value;
        const char* shown;
    } cases[] = {
        {12, "12"},
        {Decimal("12.500"), "12.5"},
        {Date(2017, 1, 5), "2017-01-05"},
        {DateTime("2017-1-5 8:30"), "2017-01-05 08:30:00"},
        {Time(QTime(8, 30)), "08:30:00"},
        {"刹车", "刹车"},
    };
    for (const auto& [value, shown] : cases)
        EXPECT_EQ(shown, String(value).text().toStdString());
    // Null wins over the pattern, so it is not shown as "0.00".
    EXPECT_TRUE(String(Any(Null), "0.00").isNull());
    EXPECT_EQ("", Format::text(Null, "0.00").toStdString());
}

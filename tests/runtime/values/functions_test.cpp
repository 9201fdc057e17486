/*
 * Checks the script functions on texts, numbers, dates and settings files, along with the GBK
 * encoding they rest on. Texts are measured, cut, searched and ordered by their GBK bytes, so a
 * Chinese character counts as two and is dropped when a cut would split it. Null given to a
 * function mostly comes back as null, which shown() makes visible. Tests that depend on today's
 * date set Clock first and reset it at the end, because that setting is shared and would otherwise
 * reach later tests.
 */
#include "runtime/values/functions.h"

#include "runtime/values/clock.h"
#include "runtime/values/format.h"
#include "runtime/values/gbk.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {
std::string shown(const Any& value) { return value.isNull() ? "null" : value.toString().text().toStdString(); }
} // namespace

TEST(Functions, CountBytes) {
    const String text = "刹车片A1"; // 3 characters of two bytes, 2 of one
    EXPECT_EQ("8", shown(Len(text)));
    // Three bytes would end in the middle of 车, so only 刹 is left; Right below likewise drops the
    // half of 片.
    EXPECT_EQ("刹", shown(Left(text, 3)));
    EXPECT_EQ("A1", shown(Right(text, 3)));
    EXPECT_EQ("车", shown(Mid(text, 3, 2)));
    EXPECT_EQ("片A", shown(Mid(text, 4, 4))); // begins within 车
    EXPECT_EQ("A1", shown(Mid(text, 7)));
    EXPECT_EQ("", shown(Mid(text, 9)));
    EXPECT_EQ("", shown(Mid(text, 1, 1)));
    // Positions are bytes counted from 1: 刹 takes 1 and 2, 车 3 and 4, so 片 begins at 5.
    EXPECT_EQ("5", shown(Pos(text, "片")));
    EXPECT_EQ("0", shown(Pos(text, "a")));
    // The answer counts from the start of the text, not from where the search began.
    EXPECT_EQ("4", shown(Pos("abcabc", "a", 2)));
}

TEST(Functions, KeepOrAnswerNull) {
    const String missing = Null;
    for (const Any& answer :
         std::vector<Any>{Len(missing), Mid(missing, 1), Left("a", Null), Mid("a", 1, Null), Right(missing, 1),
                          Pos(missing, "a"), Trim(missing), Upper(missing), Dec(missing), Escape(missing),
                          Integer(missing), missing + "a", Long(Null) + 1, Decimal(Null) * 2, RelativeDate(Null, 1),
                          Year(Null), Date(missing), Time(missing), DateTime(missing)})
        EXPECT_TRUE(answer.isNull());
    // A comparison with null is neither true nor false, and its negation is null too, so all three
    // turn into false.
    EXPECT_FALSE(bool(missing == ""));
    EXPECT_FALSE(bool(missing != ""));
    EXPECT_FALSE(bool(!(missing == "")));
    // Null gives way only where the other side decides alone: "or true" is true, but "and true"
    // stays null.
    EXPECT_TRUE(bool((missing == "") | true));
    EXPECT_TRUE(((missing == "") & true).isNull());
    EXPECT_EQ("", String(missing).text());
}

TEST(Functions, ChangeLatinLettersOnly) {
    EXPECT_EQ("ABÄä刹", shown(Upper("abÄä刹")));
    EXPECT_EQ("abÄä刹", shown(Lower("ABÄä刹")));
    // Only spaces are trimmed; the tab stays.
    EXPECT_EQ("a b\t", shown(Trim("  a b\t ")));
}

TEST(Functions, TellNumbers) {
    for (const char* text : {"0", "-1.5", "+2", ".5", "5.", "1,234.50", " 12 "})
        EXPECT_TRUE(bool(IsNumber(text))) << text;
    EXPECT_TRUE(bool(IsNumber(QString(50, '1')))); // longer than any amount
    for (const char* text : {"", " ", "!", "?", "-", ".", "1.2.3", "12a", "0x1", "１２"})
        EXPECT_FALSE(bool(IsNumber(text))) << text;
    // The fraction is cut off, not rounded, and below zero too: -12.9 gives -12.
    EXPECT_EQ("12", shown(Integer("12.9")));
    EXPECT_EQ("-12", shown(Any(Decimal("-12.9")).toLong()));
    EXPECT_EQ("0", shown(Integer("A12")));
}

TEST(Functions, TellDates) {
    for (const char* text : {"2017-1-5", "2017/01/05", "2017-01-05 8:30", "2016-2-29 23:59:59", "2017/1/5 1:2:3.5"})
        EXPECT_TRUE(bool(IsDate(text))) << text;
    // Accepted are a four-digit year first and the same separator twice, then at most a time of
    // day. The day must exist, so 2017-02-29 is refused, and so is the hour 24.
    for (const char* text : {"", "20170105", "A1701050001", "2017-02-29", "17-1-5", "5-1-2017", "2017-1", "2017-1/5",
                             "2017-01-05 24:00", "2017-01-05 x", "2017-01-05-06", "-2017-1-5"})
        EXPECT_FALSE(bool(IsDate(text))) << text;
    EXPECT_FALSE(bool(IsDate(Null)));
    // Unreadable text gives the first of January 1900, not null; null is kept for missing values.
    EXPECT_EQ("1900-01-01", shown(Date("soon")));
    EXPECT_EQ("2017-01-05", shown(Date("2017/1/5 8:30")));
    EXPECT_EQ("08:30:00", shown(Time("2017/1/5 8:30")));
    EXPECT_EQ("1900-01-01 00:00:00", shown(DateTime()));
}

TEST(Functions, CalculateDates) {
    Clock::setWorkstation(QDateTime(QDate(2016, 2, 28), QTime(12, 0)));
    EXPECT_EQ("2016-02-29", shown(RelativeDate(Today(), 1)));
    EXPECT_EQ("12:00:00", shown(Now()));
    Clock::setWorkstation({});
    // Days are numbered from Sunday as 1 to Saturday as 7.
    EXPECT_EQ("1", shown(DayNumber(Date(2017, 1, 15)))); // a Sunday
    EXPECT_EQ("7", shown(DayNumber(Date(2017, 1, 14))));
}

TEST(Functions, UnderstandDaysAsPeopleWriteThem) {
    Clock::setWorkstation(QDateTime(QDate(2017, 1, 1), QTime(12, 0)));
    // A day without a year goes to the nearest one. Seen from 2017-01-01, 12月1日 was 31 days ago
    // but is 334 days ahead, so it falls in 2016; 3.5 is 63 days ahead and falls in 2017. 2-29
    // falls in 2016, as 2017 has no such day.
    const std::pair<const char*, const char*> cases[] = {
        {"2026-12-1", "2026-12-01"},      {"2026/12/01", "2026-12-01"},
        {"2026.12.1", "2026-12-01"},      {"20261201", "2026-12-01"},
        {" 2026年12月1日", "2026-12-01"}, {"２０２６．１２．１", "2026-12-01"},
        {"12月1日", "2016-12-01"},        {"3.5", "2017-03-05"},
        {"昨天", "2016-12-31"},           {"2026-12-1 8:30", "2026-12-01"},
        {"2-29", "2016-02-29"},
    };
    // An unread text becomes "null" here and fails the comparison, where taking the value of an
    // empty optional would not be allowed.
    for (const auto& [text, day] : cases)
        EXPECT_EQ(day, shown(Format::parseDay(text).value_or(Null))) << text;
    for (const char* text :
         {"", "soon", "2026-02-30", "2-30", "2017-2-29", "2026.13.1", "2026", "12", "去年", "1-2-3", "2026120"})
        EXPECT_FALSE(Format::parseDay(text)) << text;
    Clock::setWorkstation({});
}

TEST(Functions, SayHowADayIsWrittenThatWasMeant) {
    Clock::setWorkstation(QDateTime(QDate(2026, 12, 28), QTime(12, 0)));
    // Advice names the day that was probably meant: "2612-05" splits into 26, 12 and 05. Where no
    // guess fits, today serves as the example, and a text already in the right form gets no
    // advice, even if its day does not exist.
    const std::pair<const char*, const char*> cases[] = {
        {"12-5", "请写成 2026-12-05。"},
        {"1205", "请写成 2026-12-05。"},
        {"26/1/5", "请写成 2026-01-05。"},
        {"2612-05", "请写成 2026-12-05。"},
        {"1-1-1", "请写成 2026-12-28 这样的日期。"},
        {"2026-02-30", ""},
        {"1850-01-01", ""},
    };
    for (const auto& [typed, advice] : cases)
        EXPECT_EQ(Format::dayAdvice(typed), advice) << typed;
    Clock::setWorkstation({});
}

TEST(Functions, CompareTextsByTheirBytes) {
    EXPECT_TRUE(bool(String("a") != "A"));
    EXPECT_TRUE(bool(String("a ") != "a"));
    EXPECT_TRUE(bool(String("a") < "a "));
    EXPECT_TRUE(bool(String("刹") < "上")); // C9B2, C9CF; Unicode has them the other way round
    EXPECT_TRUE(bool(String("z") < "啊"));
    // GBK lacks the emoji and encode() puts "?" for it, which would sort before 齄 and make the two
    // faces below equal. The order must not rest on that substitute.
    EXPECT_TRUE(bool(String("齄") < "😀"));
    EXPECT_TRUE(bool(String("😀") != "😁"));
}

TEST(Gbk, ConvertsBothWays) {
    EXPECT_EQ(QByteArray("A\xC9\xB2\xB3\xB5"), Gbk::encode("A刹车"));
    EXPECT_EQ("A刹车", Gbk::decode("A\xC9\xB2\xB3\xB5").toStdString());
    EXPECT_EQ(QByteArray("?!"), Gbk::encode("😀!"));
    EXPECT_EQ("a\uFFFD", Gbk::decode("a\xC9").toStdString());
    // A first byte without its second is replaced alone; the line break after it survives, so the
    // following line is not joined on.
    EXPECT_EQ("\uFFFD\nb", Gbk::decode("\xC9\nb").toStdString());
    // The emoji counts as two although encode() writes a single "?" for it, so length() is not
    // always the size of the encoded text.
    EXPECT_EQ(4, Gbk::length(QStringLiteral("刹😀")));
    EXPECT_EQ("刹", Gbk::cut("刹😀", 3).toStdString());
}

TEST(ProfileString, ReadsGbkOrAnswersTheDefault) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("app.ini");
    QFile file(path);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    // Section and key are found whatever their case, and blanks around both key and value are
    // dropped. Only the first "=" separates, so the value is 粤=B. An empty value is an answer of
    // its own, while a key in another section gets the default.
    file.write(
        Gbk::encode("[other]\r\nname=x\r\n[Enterprise]\r\n;name=y\r\n Name = 粤=B \r\nempty=\r\n[last]\r\nfoo=1"));
    // Closing writes out what is still buffered, before ProfileString opens the same path.
    file.close();
    const auto read = [&](const char* section, const char* key) {
        return shown(ProfileString(path, section, key, "粤"));
    };
    EXPECT_EQ("粤=B", read("enterprise", "name"));
    EXPECT_EQ("", read("enterprise", "empty"));
    EXPECT_EQ("粤", read("enterprise", "foo"));
    EXPECT_EQ("粤", read("nowhere", "name"));
    EXPECT_EQ("粤", shown(ProfileString(folder.filePath("none.ini"), "enterprise", "name", "粤")));

    // The same text as UTF-8, as UTF-8 with a byte order mark, and as GBK: the encoding has to be
    // recognised from the contents.
    for (const QByteArray& written :
         {QByteArray("[a]\nb=骏达汽车"), QByteArray("\xEF\xBB\xBF[a]\nb=骏达汽车"), Gbk::encode("[a]\nb=骏达汽车")}) {
        ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write(written) > 0);
        file.close();
        EXPECT_EQ("骏达汽车", read("a", "b"));
    }
}

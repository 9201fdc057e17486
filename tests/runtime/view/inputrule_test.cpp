/*
 * Tests the rule that shapes text while it is typed, without a window. InputRule::shape() gets the
 * text before a change and, by reference, the text after it and the cursor, and corrects these two
 * in place. The helper typed() plays an editor: it applies one stroke after another and hands each
 * result on as the text before the next. The later tests call shape() directly, where the cursor
 * or a change in the middle matters.
 */
#include "runtime/look/inputrule.h"

#include <gtest/gtest.h>

namespace {
InputRule ruleOf(Schema::Type type, int size, const char* mask = "", bool capitals = false) {
    Definition::Column column;
    column.type = type;
    column.size = size;
    EditStyle style;
    style.mask = mask;
    style.upper = capitals;
    return InputRule(column, style);
}

// Types character by character at the end, but for what stands between "|": that is pasted. "<" is the backspace key.
std::string typed(const InputRule& rule, const char* keys, const QString& start = {}) {
    QString text = start;
    // The order of the alternatives counts: a stretch between bars is taken whole as one paste,
    // and only otherwise a single character. Group 1 is set for a paste alone, which is how the
    // loop tells them apart.
    static const QRegularExpression strokes("\\|([^|]+)\\||.");
    for (const auto& stroke : strokes.globalMatch(QString::fromUtf8(keys))) {
        const QString key = stroke.hasCaptured(1) ? stroke.captured(1) : stroke.captured();
        QString next = key == "<" ? text.chopped(1) : text + key;
        int cursor = static_cast<int>(next.size());
        rule.shape(text, next, cursor);
        text = next;
    }
    return text.toStdString();
}

TEST(InputRule, ShapesWhatIsTyped) {
    const auto text = ruleOf(Schema::Text, 6);
    const auto capitals = ruleOf(Schema::Text, 20, "", true);
    const auto amount = ruleOf(Schema::Amount, 2, "###,###,##0.00");
    const auto whole = ruleOf(Schema::Integer, 0, "#,##0");
    const auto plain = ruleOf(Schema::Amount, 2);
    const auto date = ruleOf(Schema::Date, 0, "yyyy-mm-dd");
    const auto moment = ruleOf(Schema::DateTime, 0, "yyyy/mm/dd hh:mm");
    // Sizes of text count bytes, two for a Chinese character, so three of them fill a size of 6.
    // Typing stops at the second decimal, 1,234,567.89, while a pasted 239.336666666667 is rounded
    // to 239.34. A whole number drops the point, and 1234.5 becomes 12,345. In a date a separator
    // completes the part before it: 2017-1-5 gets its month as 01, but the day stays 5 because
    // nothing follows it yet.
    const struct {
        const InputRule& rule;
        const char *keys, *shown;
    } cases[]{
        {text, "abcdefgh", "abcdef"},
        {text, "刹车片刹", "刹车片"},
        {text, "刹车片<a", "刹车a"},
        {capitals, "ab12刹z", "AB12刹Z"},
        {capitals, "a\u200Bb\u00A0c\uFEFF", "AB C"},
        {capitals, "|⼴州汽⻋、橡㬵|", "广州汽车、橡胶"},
        {capitals, "|⻄⻁⾓⻆⾻|", "西虎角角骨"},
        {amount, "1234567.895", "1,234,567.89"},
        {amount, "12.5", "12.5"},
        {amount, "|239.336666666667|", "239.34"},
        {amount, "x-12x.", "-12x."}, // … and accepting it tells what is wrong
        {amount, "12.3.4", "12.3.4"},
        {amount, "88,5", "88,5"},
        {amount, "0,500", "0,500"},
        {amount, "88,<.5", "88.5"},
        {amount, "12,345,6", "12,345,6"},
        {amount, "1,234.50", "1,234.50"},
        {amount, "71/8", "71/8"},
        {amount, "2026-12", "2026-12"},
        {amount, "88 5", "88 5"},
        {amount, "￥1234.5元", "1,234.5"},
        {amount, "１２。５", "12.5"},
        {amount, "1234<<", "12"},
        {whole, "1234.5", "12,345"},
        {plain, "12x", "12x"}, // accepting it tells what is wrong
        {date, "20170105", "2017-01-05"},
        {date, "201701059", "2017-01-05"},
        {date, "2017-1-5", "2017-01-5"},
        {date, "2017/1/5", "2017-01-5"},
        {date, "2017年1月5日", "2017-01-05"},
        {date, "2017-01-05 ", "2017-01-05"},
        {date, "20170<<<8", "2018"},
        {moment, "201701051330", "2017/01/05 13:30"},
    };
    for (const auto& [rule, keys, shown] : cases)
        EXPECT_EQ(typed(rule, keys), shown) << keys;
}

TEST(InputRule, SeveralCellsAreNoNumber) {
    // Two values with a line break or tab between them must not run together into 1213; the old
    // text stays. White space around a single value is merely cut off.
    for (const auto& rule : {ruleOf(Schema::Amount, 2, "#,##0.00"), ruleOf(Schema::Amount, 2), InputRule("###"),
                             ruleOf(Schema::DateTime, 0)})
        for (const auto& [copied, taken] : {std::pair("12\r\n13", "7"), {"12\t13", "7"}, {"\t12\r\n", "12"}}) {
            QString text = copied;
            int cursor = int(text.size());
            rule.shape("7", text, cursor);
            EXPECT_EQ(text, taken) << copied;
        }
}

TEST(InputRule, KeepsLongTextsOfScripts) {
    const auto rule = ruleOf(Schema::Text, 4);
    // The old text is already longer than the size of 4, as a script may set it. The X is refused
    // and the cursor steps back from 4 to 3, but the rest is not cut down to size.
    QString text = "abcXdef";
    int cursor = 4;
    rule.shape("abcdef", text, cursor); // typing into it has no effect
    EXPECT_EQ(text, "abcdef");
    EXPECT_EQ(cursor, 3);
    text = "abcde"; // shortening it has
    cursor = 5;
    rule.shape("abcdef", text, cursor);
    EXPECT_EQ(text, "abcde");
}

TEST(InputRule, KeepsTheCursorBehindItsDigit) {
    const auto rule = ruleOf(Schema::Amount, 2, "#,##0.00");
    // The cursor is at 2, behind the 9. The comma moves from behind the 1 to behind the 9, so the
    // cursor must stay at 2 and not count the comma.
    QString text = "19234.50"; // the 9 was typed into 1,234.50
    int cursor = 2;
    rule.shape("1,234.50", text, cursor);
    EXPECT_EQ(text, "19,234.50");
    EXPECT_EQ(cursor, 2);
}

TEST(InputRule, ADateIsBegunAnewInFrontOfTheOldOne) {
    const auto rule = ruleOf(Schema::Date, 0, "yyyy-mm-dd");
    // The 2 was typed in front of a complete date, which has no room for a ninth digit. The old
    // date goes and the new digit begins the next one.
    QString text = "22026-12-24";
    int cursor = 1;
    rule.shape("2026-12-24", text, cursor);
    EXPECT_EQ(text, "2");
}
} // namespace

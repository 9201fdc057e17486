/*
 * Tests whether the next key replaces what stands in a cell or goes on behind it. That depends on
 * how the cell was reached and what happened since: a click, an accepted value, a refusal,
 * scrolling or a word given up. The tests bring a cell into such a state, type a little more and
 * read the editor's text or the stored value. Numbers, dates, words and remarks of several lines
 * have different rules, so most tests run through several columns.
 */
#include "runtime/testing/fingers.h"
#include "tests/runtime/view/screentest.h"

#include <QScrollBar>

namespace {
// What the next key does, however the cursor came to its cell.
class NextKey : public ScreenTest {
protected:
    void SetUp() override {
        ScreenTest::SetUp();
        show(lines, 3);
        for (const long row : {1, 2, 3}) {
            // Filled cells are needed to tell replacing from appending; in an empty one both look
            // alike.
            dw().SetItem(row, "sum", 1234);
            dw().SetItem(row, "day", QDate(2017, 1, 5));
        }
    }
    // In a cell, at a part of its width.
    void clickAt(const char* column, double part) {
        const QRect place = dw().cellRect(1, column);
        Fingers::click(dw(), {place.left() + int(place.width() * part), place.center().y()});
        Desk::settle();
    }
};

TEST_F(NextKey, AfterATypedFieldReachesAListAndACheckBox) {
    Desk::clickCell(dw(), 1, "code");
    type("7");
    Desk::clickCell(dw(), 1, "pay");
    type("转");
    press(Qt::Key_Tab);
    EXPECT_EQ(at(1, "pay"), "2");
    Desk::clickCell(dw(), 1, "code");
    type("8");
    Desk::clickCell(dw(), 1, "done");
    press(Qt::Key_Tab);
    EXPECT_EQ(place(), "1 code");
}

TEST_F(NextKey, AfterAcceptingInPlaceBeginsAnew) {
    // Three ways to accept without leaving the cell: Return, a call from a script, and a call
    // followed by a box that takes the focus away and gives it back.
    const std::function<void()> accepts[]{[&] { press(Qt::Key_Return); }, [&] { dw().AcceptText(), Desk::settle(); },
                                          [&] {
                                              dw().AcceptText();
                                              Desk::answer(1);
                                              MessageBox("提示", "数据保存失败！");
                                              Desk::settle();
                                          }};
    for (const auto& accept : accepts)
        for (const auto& [column, first, second, stored] :
             {std::tuple("code", "0005", "B", "B"), {"sum", "11", "12", "12"}, {"day", "20170203", "2018", "2018"}}) {
            // The last of the three rows, so that Return has no row to move to and stays in the
            // cell.
            Desk::clickCell(dw(), 3, column);
            type(first);
            accept();
            // Has to replace the accepted text: B after 0005 gives B, not 0005B.
            type(second);
            EXPECT_EQ(dw().GetText().text().toStdString(), stored) << column;
            press(Qt::Key_Escape);
        }
}

TEST_F(NextKey, AfterARefusalReplacesNumbersAndMendsWords) {
    // Refuses 13 and 13x. The date needs no script, since there is no 31st of February; it brings
    // up a box instead, which needs its answer.
    dw().itemchanged += [](long, const DwObject&, const String& data) { return data == "13" || data == "13x"; };
    for (const auto& [column, wrong, next, shown] :
         {std::tuple("code", "13x", "y", "13xy"), {"sum", "13", "5", "5"}, {"day", "20170231", "2018", "2018"}}) {
        Desk::clickCell(dw(), 1, column);
        type(wrong);
        if (column == std::string("day"))
            Desk::answer(1);
        press(Qt::Key_Tab);
        // A refused number or date is typed anew, 5 instead of 135, while a word is continued, 13x
        // to 13xy.
        type(next);
        EXPECT_EQ(dw().GetText().text().toStdString(), shown);
        press(Qt::Key_Escape);
    }
}

TEST_F(NextKey, AfterScrollingFollowsTheOnesBefore) {
    show(lines, 100);
    for (const char* column : {"code", "sum"}) {
        Desk::clickCell(dw(), 1, column);
        type("9");
        // Moves the cell out of sight with its 9 not yet accepted. The digits that follow must
        // join it as 978 and not start over.
        dw().verticalScrollBar()->setValue(dw().verticalScrollBar()->maximum());
        Desk::settle();
        type("78");
        press(Qt::Key_Tab);
        EXPECT_EQ(at(1, column), "978");
        press(Qt::Key_Home, Qt::ControlModifier);
    }
}

TEST_F(NextKey, EmptiesNothingByAccident) {
    for (const auto& [column, stored] : {std::pair("sum", "1234"), {"day", "2017-01-05"}}) {
        Desk::clickCell(dw(), 1, column);
        // Letters that end in no word must not wipe the marked value, and neither must the space
        // below. Delete is the one key here that means to empty the cell.
        compose("s", "");
        press(Qt::Key_Tab);
        EXPECT_EQ(at(1, column), stored);
        Desk::clickCell(dw(), 1, column);
        press(Qt::Key_Space);
        press(Qt::Key_Tab);
        EXPECT_EQ(at(1, column), stored);
        Desk::clickCell(dw(), 1, column);
        press(Qt::Key_Delete);
        press(Qt::Key_Tab);
        EXPECT_EQ(at(1, column), "");
    }
    Desk::clickCell(dw(), 1, "code");
    press(Qt::Key_Space);
    compose("z", ""); // and given up
    press(Qt::Key_Tab);
    EXPECT_EQ(at(1, "code"), "A1");
}

TEST_F(NextKey, InAnOpenListBeginsAnewAfterAccepting) {
    Desk::clickCell(dw(), 1, "pay");
    type("转");
    dw().AcceptText(); // saved, say
    // The search must start again with this character; joined to the one before the acceptance it
    // would find no entry.
    type("现");
    press(Qt::Key_Tab);
    EXPECT_EQ(at(1, "pay"), "1");
}

TEST_F(NextKey, AfterClicksStandsWhereTheyFell) {
    // A number or date stays marked as a whole when clicked beside its digits, also the second
    // time, so a 7 replaces it. In a word the second click sets the cursor, and the 7 lands behind
    // A1.
    const struct {
        const char* column;
        bool isThere; // already, by Tab
        std::vector<double> clicks;
        const char *key, *text;
    } cases[]{
        {"sum", false, {0.5}, "7", "7"},         {"sum", true, {0.9}, "7", "7"},
        {"sum", false, {0.5, 0.1}, "7", "7"}, // left of the digits
        {"sum", false, {0.5, 0.99}, "7", "7"},   {"day", false, {0.5, 0.3, 0.3}, "2", "2"},
        {"code", false, {0.5, 0.9}, "7", "A17"},
    };
    for (const auto& [column, isThere, clicks, key, text] : cases) {
        Desk::clickCell(dw(), 2, "code");
        // The cell is current before the first click, so that click already falls into an open
        // editor.
        if (isThere) {
            dw().SetRow(1);
            dw().SetColumn(column);
            Desk::settle();
        }
        for (const double part : clicks)
            clickAt(column, part);
        type(key);
        EXPECT_EQ(dw().GetText().text().toStdString(), text) << column << ' ' << clicks.size();
        press(Qt::Key_Escape);
    }
    clickAt("sum", 0.5);
    type("5");
    // Once something has been typed, a click beside it must not mark it again: the 0 joins the 5.
    clickAt("sum", 0.1); // beside what was typed, which goes on
    type("0");
    EXPECT_EQ(dw().GetText().text(), "50");
    press(Qt::Key_Escape);
    Desk::clickCell(dw(), 2, "code");
    clickAt("sum", 0.5);
    auto* field = qobject_cast<QLineEdit*>(sheet->focusWidget());
    ASSERT_TRUE(field);
    const QFontMetrics metrics(field->font());
    const QRect place = dw().cellRect(1, "sum");
    // Measures from the right edge, where the number ends: the width of 4.00 and six pixels of
    // margin. The 9 then falls between 3 and 4 of 1,234.00, and the commas are set anew,
    // 12,394.00.
    clickAt("sum", 1 - (metrics.horizontalAdvance("4.00") + 6.0) / place.width()); // between 3 and 4
    type("9");
    EXPECT_EQ(dw().GetText().text(), "12,394.00");
}

TEST_F(NextKey, KeepsARemarkOfSeveralLines) {
    for (const char* kind : {"kind: grid", "kind: form"}) {
        const QString yaml = QString(kind) + "\ncolumns:\n  code: {heading: 编码, type: text(10)}\n"
                                             "  note: {heading: 备注, type: text(200), lines: 3}\n";
        show(yaml.toUtf8().constData(), 1);
        dw().SetItem(1, "note", "一");
        Desk::clickCell(dw(), 1, "code");
        press(Qt::Key_Tab);
        // Breaks the line behind the first character instead of replacing it, as Tab into such a
        // field does not mark its text.
        press(Qt::Key_Return);
        type("二");
        EXPECT_EQ(dw().AcceptText(), 1);
        Desk::settle();
        // After accepting, too, the text goes on, unlike in the fields of one line.
        type("三");
        EXPECT_EQ(dw().AcceptText(), 1);
        EXPECT_EQ(at(1, "note"), "一\n二三");
        Desk::clickCell(dw(), 1, "code");
        Desk::clickCell(dw(), 1, "note");
        press(Qt::Key_Return);
        // The four characters stored, line break included, and the new break make five.
        EXPECT_EQ(dw().GetText().text().size(), 5);
    }
}
} // namespace

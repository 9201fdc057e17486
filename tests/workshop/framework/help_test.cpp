/*
 * Tests the calendar and the calculator that open beside a grid field and write their result into
 * it. The fixture opens a small window with a grid of two empty rows, clicks a cell and hands the
 * position of that field to the help window. The tests then work the help by mouse, keys or direct
 * calls and read the cell afterwards. Text that is typed but not yet accepted differs from the
 * stored value, so some tests call AcceptText first.
 */
#include "common/globals.h"
#include "runtime/values/functions.h"
#include "tests/support/testdesk.h"
#include "workshop/framework/win_help_calculator.h"
#include "workshop/framework/win_help_date.h"

namespace {
constexpr const char* bills = R"(
kind: grid
columns:
  day:   {heading: 日期, type: date, mask: yyyy-mm-dd}
  made:  {heading: 制单, type: datetime}
  price: {heading: 单价, type: amount(6)}
)";

// The grid is defined from the text above, so the tests need no database.
struct Bills : win_base {
    datawin_base dw_1{this, "", {0, 0, 1900, 1000}};
    void open() override {
        win_base::open();
        dw_1.setDefinition(Definition::load(bills, "d_bills"));
        dw_1.InsertRow(0);
        dw_1.InsertRow(0);
    }
};
WindowClass<Bills> registered("test_bills");

class FieldHelp : public TestDesk {
protected:
    void SetUp() override {
        TestDesk::SetUp();
        // Fixes the day that the calendar starts from in an empty field. It is a global and is
        // therefore emptied again in TearDown.
        g_dqrq = Date(2017, 1, 6);
        Open("test_bills");
        window = static_cast<Bills*>(openWindow("test_bills"));
    }
    void TearDown() override {
        g_dqrq = Null;
        TestDesk::TearDown();
    }
    template <class Help>
    Help& help(const char* name, const char* column) {
        // The click comes first because currentField describes the field that the grid stands on.
        // The reference returned is valid until the help window closes.
        Desk::clickCell(window->dw_1, 1, column);
        OpenWithParm(name, currentField(window->dw_1));
        Desk::settle();
        return static_cast<Help&>(*openWindow(name));
    }
    win_help_date& calendar(const char* column = "day") { return help<win_help_date>("win_help_date", column); }
    win_help_calculator& calculator() { return help<win_help_calculator>("win_help_calculator", "price"); }

    std::string value(const char* column) { return window->dw_1.at(1, column).toString().text().toStdString(); }
    // Passes each key, separated by blanks, straight to the calculator as the name of a button,
    // without mouse or keyboard.
    static void press(win_help_calculator& help, const QString& keys) {
        for (const QString& key : keys.split(' '))
            help.of_buttonclicked(key);
    }

    Bills* window = nullptr;
};

TEST_F(FieldHelp, OpensUnderTheField) {
    win_help_date& help = calendar();
    const QRect cell = window->dw_1.cellRect(1, "day");
    EXPECT_EQ(help.pos(), window->dw_1.mapToGlobal(cell.topLeft() + QPoint(0, cell.height())));
    Desk::press(help.dw_1, Qt::Key_Escape);
    EXPECT_FALSE(openWindow("win_help_date"));
    EXPECT_EQ(value("day"), "");
}

TEST_F(FieldHelp, OpensAboveTheFieldAtTheEdgeOfTheScreen) {
    // Leaves too little room below and to the right, so the help has to open upwards and be pushed
    // back from the right edge.
    window->Move(Units::screenAt({}).width() - 400, Units::screenAt({}).height() - 400);
    for (const char* const name : {"win_help_date", "win_help_calculator"}) {
        const auto& opened = help<win_help_base>(name, "day");
        const QRect place(opened.pos(), opened.size());
        // QRect::bottom() is the last line inside the rectangle, hence the 1 to reach the top of
        // the cell.
        EXPECT_EQ(place.bottom() + 1, window->dw_1.mapToGlobal(window->dw_1.cellRect(1, "day").topLeft()).y()) << name;
        EXPECT_EQ(opened.X() + opened.Width(), Units::screenAt({}).width()) << name;
        Close(*openWindow(name));
    }
}

TEST_F(FieldHelp, FillsADateByMouse) {
    win_help_date& help = calendar();
    EXPECT_EQ(help.dw_1.GetItemString(1, "w0").text(), "1"); // 2017 began on a Sunday
    EXPECT_EQ(help.dw_1.GetItemString(1, "w30").text(), "31");
    EXPECT_EQ(help.dw_1.GetItemString(1, "w31").text(), "");

    // February 2017 began on a Wednesday, so w0 is empty, the 1st stands in w3 and the 7th in w9.
    Desk::choose(help.ddlb_1, 2);
    Desk::clickCell(help.dw_1, 1, "w0"); // no day there
    Desk::doubleClickCell(help.dw_1, 1, "w0");
    ASSERT_TRUE(openWindow("win_help_date"));
    window->setFocus();
    window->dw_1.SetRow(2); // the field counts, not where the grid stands now
    Desk::doubleClickCell(help.dw_1, 1, "w9");
    EXPECT_FALSE(openWindow("win_help_date"));
    EXPECT_EQ(value("day"), "2017-02-07");
    EXPECT_TRUE(window->dw_1.at(2, "day").isNull());
    EXPECT_TRUE(window->dw_1.isAncestorOf(window->focusWidget())) << "typing goes on there";
}

TEST_F(FieldHelp, FillsADateByKeys) {
    // The calendar starts on the 6th. A week up would fall before the month and stops at the 1st;
    // a week down from the 29th stops at the 31st. The arrows do not leave the month.
    const struct {
        int key;
        const char* day;
    } steps[] = {
        {Qt::Key_Up, "1"},    {Qt::Key_Left, "1"},  {Qt::Key_Down, "8"},   {Qt::Key_Down, "15"}, {Qt::Key_Down, "22"},
        {Qt::Key_Down, "29"}, {Qt::Key_Down, "31"}, {Qt::Key_Right, "31"}, {Qt::Key_Left, "30"}, {Qt::Key_Right, "31"},
    };
    win_help_date& help = calendar("made");
    // The chosen day is recognised by its border style; the 42 cells are six weeks.
    const auto highlighted = [&] {
        for (int cell = 0; cell < 42; ++cell)
            if (help.dw_1.Describe("w" + String(cell) + ".border") == "5")
                return help.dw_1.GetItemString(1, "w" + String(cell)).text();
        return QString();
    };
    for (const auto& step : steps) {
        Desk::press(help.dw_1, step.key);
        EXPECT_EQ(highlighted(), step.day);
    }
    // February has no 31st, so the choice drops to the 28th. With Ctrl the same keys move by a
    // year.
    Desk::press(help.dw_1, Qt::Key_PageDown);
    EXPECT_EQ(highlighted(), "28");
    Desk::press(help.dw_1, Qt::Key_PageUp, Qt::ControlModifier);
    EXPECT_EQ(help.em_1.Text().text(), "2016");
    Desk::press(help.dw_1, Qt::Key_PageDown, Qt::ControlModifier);
    Desk::press(help.dw_1, Qt::Key_Return);
    EXPECT_FALSE(openWindow("win_help_date"));
    EXPECT_EQ(value("made"), "2017-02-28 00:00:00");
}

TEST_F(FieldHelp, StepsTheYear) {
    // A leap day moved on by one year becomes the 28th.
    window->dw_1.SetItem(1, "day", Date(2000, 2, 29));
    win_help_date& help = calendar();
    help.vsb_1.lineup();
    Desk::press(help.dw_1, Qt::Key_Return);
    EXPECT_EQ(value("day"), "2001-02-28");

    window->dw_1.SetItem(1, "day", Date(2100, 5, 1));
    win_help_date& again = calendar();
    // Past 2100 the years start again at 1900, and backwards from 1900 comes 2100. A field may
    // still hold a later year, as 2150 below: one step down gives 2149, one step up goes to 1900.
    again.vsb_1.lineup();
    EXPECT_EQ(again.em_1.Text().text(), "1900");
    again.vsb_1.linedown();
    EXPECT_EQ(again.em_1.Text().text(), "2100");
    Close(again);

    window->dw_1.SetItem(1, "day", Date(2150, 5, 1));
    win_help_date& late = calendar();
    late.vsb_1.linedown();
    EXPECT_EQ(late.em_1.Text().text(), "2149");
    Desk::choose(late.ddlb_1, 7);
    late.vsb_1.lineup();
    Desk::press(late.dw_1, Qt::Key_Return);
    EXPECT_EQ(value("day"), "1900-07-01");
}

TEST_F(FieldHelp, ReadsTheFieldThatItIsOpenedFor) {
    window->dw_1.SetItem(1, "day", Date(2017, 3, 8));
    window->dw_1.SetItem(2, "day", Date(2016, 2, 29));
    Desk::clickCell(window->dw_1, 2, "day");
    // The position is taken while the grid stands on row 2. The click that follows moves it away,
    // and the calendar must still read and fill row 2.
    st_position_for_help_window field = currentField(window->dw_1);
    Desk::clickCell(window->dw_1, 1, "made");
    OpenWithParm("win_help_date", field);
    Desk::press(*openWindow("win_help_date"), Qt::Key_Return);
    EXPECT_EQ(String(window->dw_1.GetItemDate(2, "day")).text(), "2016-02-29");
}

TEST_F(FieldHelp, Calculates) {
    // Works from left to right without precedence: 2 + 3 * 4 is 5 * 4, so 20. A missing second
    // number is taken from the first, as in 6 / = giving 1. The field keeps six decimals, which
    // cuts 10 / 3 to 3.333333.
    const struct {
        const char* keys;
        const char* field;
    } sums[] = {
        {"1 2 + 3 =", "15"},   {"2 + =", "4"},        {"7 =", "7"},           {"=", "0"},
        {"2 + 3 * 4 =", "20"}, {"2 + - 3 =", "-1"},   {"2 + - =", "4"},       {"2 + 3 ce =", "2"},
        {"9 CE", "0"},         {"1 . 5 . 2", "1.52"}, {". 5", "0.5"},         {"1 , 5 * 2 =", "3"},
        {"0 0 7 +", "7"},      {"6 / =", "1"},        {". 1 + . 2 =", "0.3"}, {"1 0 / 3 =", "3.333333"},
        {"5 c", "0"},          {"4 % + 1 =", "5"},
    };
    for (const auto& sum : sums) {
        press(calculator(), sum.keys);
        Close(*openWindow("win_help_calculator"));
        // Moves text that still stands in the edit of the field, as after "9 CE", into the row
        // before it is read.
        EXPECT_EQ(window->dw_1.AcceptText(), 1);
        EXPECT_EQ(value("price"), sum.field) << sum.keys;
    }
}

TEST_F(FieldHelp, RefusesNumbersThatAreTooLong) {
    win_help_calculator& help = calculator();
    // Two boxes are expected, one while the digits are typed and one for the product. After "c"
    // the calculator works again.
    for (int i = 0; i < 2; ++i)
        Desk::answer(1);
    Desk::type(help.dw_1, QString(38, '9'));
    EXPECT_EQ(Desk::lastBox().text, "数字太大，无法计算。");
    Desk::type(help.dw_1, "*99=");
    EXPECT_EQ(Desk::boxes().size(), 2);
    EXPECT_EQ(Desk::lastBox().text, "数字太大，无法计算。");
    Desk::type(help.dw_1, "c5*2=");
    EXPECT_EQ(value("price"), "10");
}

TEST_F(FieldHelp, AsksTheFieldToTakeTheResultOnly) {
    // The field refuses amounts over 100. The 500 typed as a first number must not reach this
    // check; only the result 50 may.
    window->dw_1.itemchanged += [](long, const DwObject&, const String& data) -> long {
        if (Dec(data) <= 100)
            return 0;
        MessageBox("提示", "不能超过100");
        return 1;
    };
    win_help_calculator& help = calculator();
    Desk::type(help.dw_1, "500/10");
    EXPECT_EQ(value("price"), "");
    Desk::press(help.dw_1, Qt::Key_Return);
    EXPECT_EQ(value("price"), "50");

    win_help_calculator& again = calculator();
    Desk::answer(1);
    Desk::type(again.dw_1, "500=");
    ASSERT_TRUE(openWindow("win_help_calculator"));
    EXPECT_EQ(value("price"), "50");
    // After the refusal the calculator still holds 500, so dividing by 5 gives 100, which the
    // field accepts.
    Desk::type(again.dw_1, "/5=");
    EXPECT_FALSE(openWindow("win_help_calculator"));
    EXPECT_EQ(value("price"), "100");
}

TEST_F(FieldHelp, ForgetsACalculationThatIsLeft) {
    window->dw_1.SetItem(1, "price", 8);
    Desk::type(calculator().dw_1, "5*");
    Desk::press(*openWindow("win_help_calculator"), Qt::Key_Escape);
    EXPECT_FALSE(openWindow("win_help_calculator"));
    EXPECT_EQ(window->dw_1.AcceptText(), 1);
    EXPECT_EQ(value("price"), "8");

    Desk::type(window->dw_1, "9"); // and the calculator opened on second thoughts
    // The 9 is typed but not accepted when the calculator opens. Leaving it must bring back that
    // 9, not the 8 stored before.
    Desk::type(calculator().dw_1, "5*");
    Desk::press(*openWindow("win_help_calculator"), Qt::Key_Escape);
    EXPECT_EQ(window->dw_1.AcceptText(), 1);
    EXPECT_EQ(value("price"), "9");
}

TEST_F(FieldHelp, EnterLeavesTheAmountWhereNothingWasCalculated) {
    window->dw_1.SetItem(1, "price", 8);
    // Enter without any input must not write the zero of an unused calculator over the 8.
    Desk::press(calculator().dw_1, Qt::Key_Return);
    EXPECT_FALSE(openWindow("win_help_calculator"));
    EXPECT_EQ(window->dw_1.AcceptText(), 1);
    EXPECT_EQ(value("price"), "8");
}

TEST_F(FieldHelp, FinishesACalculationThatIsLeftByAClickElsewhere) {
    Desk::type(calculator().dw_1, "12*305");
    // Takes the last digit, leaving 12*30. The click on another field then finishes the sum and
    // stores 360.
    Desk::press(*openWindow("win_help_calculator"), Qt::Key_Backspace);
    Desk::clickCell(window->dw_1, 1, "day");
    EXPECT_FALSE(openWindow("win_help_calculator"));
    EXPECT_EQ(value("price"), "360");
    Desk::answer(1);
    // This sum cannot be finished, so its box appears and the field keeps the 360.
    Desk::type(calculator().dw_1, "5/0");
    Desk::clickCell(window->dw_1, 1, "day");
    EXPECT_EQ(value("price"), "360");
}

TEST_F(FieldHelp, CountsQuickClicks) {
    win_help_calculator& help = calculator();
    Desk::clickObject(help.dw_1, "b_1");
    // The second click of a quick pair arrives as a double click and has to count as well: a 1 and
    // four zeros make 10000.
    for (int pair = 0; pair < 2; ++pair)
        Desk::doubleClickCell(help.dw_1, 1, "b_0");
    Desk::clickObject(help.dw_1, "b_equals");
    EXPECT_EQ(value("price"), "10000");
}

TEST_F(FieldHelp, KeepsTheCalculatorOpenAfterADivisionByZero) {
    win_help_calculator& help = calculator();
    for (const char* key : {"b_6", "b_divide", "b_0"})
        Desk::clickObject(help.dw_1, key);
    Desk::answer(1);
    Desk::clickObject(help.dw_1, "b_equals");
    EXPECT_EQ(Desk::lastBox().text, "不能被零除!");
    ASSERT_TRUE(openWindow("win_help_calculator"));
    EXPECT_EQ(window->dw_1.GetText().text(), "0");
    // Clears only the zero; the 6 and the division are still waiting, so 6 / 2 gives 3.
    Desk::clickObject(help.dw_1, "b_ce");
    Desk::clickObject(help.dw_1, "b_2");
    Desk::clickObject(help.dw_1, "b_equals");
    EXPECT_FALSE(openWindow("win_help_calculator"));
    EXPECT_EQ(value("price"), "3");
}

TEST_F(FieldHelp, CalculatesByKeys) {
    win_help_calculator& help = calculator();
    Desk::type(help.dw_1, "12.5*4");
    // The plus finishes 12.5*4 first, and Enter then acts as the equals sign: 50 + 3.
    Desk::press(help.dw_1, Qt::Key_Plus, Qt::KeypadModifier);
    Desk::type(help.dw_1, "3");
    Desk::press(help.dw_1, Qt::Key_Return);
    EXPECT_FALSE(openWindow("win_help_calculator"));
    EXPECT_EQ(value("price"), "53");
}

TEST_F(FieldHelp, CalculatesForOthers) {
    win_help_calculator& help = calculator();
    const struct {
        const char* sign;
        const char* result; // of 6 and 4
    } operations[] = {{"/", "1.5"}, {"*", "24"}, {"+", "10"}, {"-", "2"}, {"=", ""}, {"", ""}, {"+-", ""}};
    for (const auto& [sign, result] : operations) {
        // of_performmath changes this value in place. It must keep its 6 when the sign is no
        // operator, which the table marks by an empty result.
        Decimal value = 6;
        const bool isOperator = *result;
        EXPECT_EQ(help.of_isoperator(sign), isOperator) << sign;
        EXPECT_EQ(help.of_performmath(value, sign, 4), isOperator ? 1 : -1) << sign;
        EXPECT_EQ(value, isOperator ? Decimal(result) : Decimal(6)) << sign;
    }
    EXPECT_FALSE(help.of_isoperator(Null));
    Decimal value = 6;
    Desk::answer(1);
    EXPECT_EQ(help.of_performmath(value, "/", 0), -1);
    EXPECT_EQ(value, 6);

    EXPECT_EQ(help.of_setvalue(Null, true), -1);
    EXPECT_EQ(help.of_setvalue(7, true), 1);
    EXPECT_EQ(this->value("price"), "7");
    // With false the number is taken into the calculator but not written to the field, which keeps
    // 7. The next sum shows that it arrived: 8 + 1 gives 9.
    EXPECT_EQ(help.of_setvalue(8, false), 1);
    EXPECT_EQ(this->value("price"), "7");
    press(help, "+ 1 =");
    EXPECT_EQ(window->dw_1.GetText().text(), "9");
    EXPECT_EQ(help.of_setvalueonrequestor("12.5"), 1);
    EXPECT_EQ(this->value("price"), "12.5");
    Close(help);

    Open("win_help_calculator"); // for no field
    auto& alone = static_cast<win_help_calculator&>(*openWindow("win_help_calculator"));
    // Without a field there is nothing to write to, so this call fails, while of_setvalue still
    // succeeds.
    EXPECT_EQ(alone.of_setvalueonrequestor("1"), -1);
    EXPECT_EQ(alone.of_setvalue(1, true), 1);
}
} // namespace

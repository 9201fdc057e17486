/*
 * Sets up a grid whose columns cover text, number, amount, date, time and coded values, opens the
 * lookup dialog on it and searches. SetUp goes through the context menu on row 5 and leaves the
 * dialog open; a test that begins another way closes it first. Some tests hand a grid over with
 * OpenWithParm instead, and check that the dialog goes when its tab is left or its grid is
 * deleted.
 */
#include "tests/support/office.h"

#include "catalog/controls/w_lookup.h"
#include "groundwork/grids/u_dw.h"

class LookupTest : public Office {
protected:
    struct Sheet : Window {
        Sheet() { Resize(3000, 1600); }
        u_dw dw{this, "", {40, 40, 2800, 1300}};
    };

    void SetUp() override {
        Office::SetUp();
        static const WindowClass<Sheet> registered("w_lookup_sheet");
        Open("w_lookup_sheet");
        sheet = static_cast<Sheet*>(openWindow("w_lookup_sheet"));
        // Rows 2 and 8 are the ones to find; the rest fill the space round them. Row 8 has a
        // longer name and another time of day, so text has to match by a part of it, and a time by
        // its day.
        sheet->dw.setDefinition(Definition::load(R"(
columns:
  mc: {type: text(40), heading: 名称}
  sl: {type: number, heading: 数量}
  je: {type: amount(2), heading: 金额}
  rq: {type: date, heading: 日期}
  sj: {type: datetime, heading: 时间}
  fs: {type: text(1), heading: 方式, codes: {"1": 现金, "2": 支票}}
  xh: {type: number}
rows:
  - [机油, 1, 10, 2017-01-01, "2017-01-01 08:00:00", "1"]
  - [O'Neil, 2, 1012.5, 2017-01-02, "2017-01-02 08:00:00", "2"]
  - [机油, 3, 10, 2017-01-03, "2017-01-03 08:00:00", "1"]
  - [机油, 4, 10, 2017-01-04, "2017-01-04 08:00:00", "1"]
  - [机油, 5, 10, 2017-01-05, "2017-01-05 08:00:00", "1"]
  - [机油, 6, 10, 2017-01-06, "2017-01-06 08:00:00", "1"]
  - [机油, 7, 10, 2017-01-07, "2017-01-07 08:00:00", "1"]
  - [O'Neil 滤芯, 2, 1012.5, 2017-01-02, "2017-01-02 23:59:00", "2"]
  - [机油, 9, 10, 2017-01-09, "2017-01-09 08:00:00", "1"]
)",
                                                 "d_test_lookup"));
        sheet->dw.of_setfind(true);
        // The choice is laid ready before the right click that opens the menu.
        Desk::chooseFromMenu("查找");
        Desk::clickCell(sheet->dw, 5, "mc", Qt::RightButton);
        dialog = static_cast<w_lookup*>(openWindow("w_lookup"));
    }

    Sheet* sheet = nullptr;
    QPointer<w_lookup> dialog;
};

TEST_F(LookupTest, FindsValuesOfEveryType) {
    ASSERT_TRUE(dialog);
    // There are seven columns, but xh has no heading and is not offered.
    EXPECT_EQ(dialog->ddlb_1.TotalItems(), 6);
    // One per column in order, written as people type: blanks round the 2, a thousands comma for
    // 1012.5, a day with dots for the time, and the shown text 支票 for the code 2.
    const char* const values[] = {"O'Neil", " 2 ", "1,012.50", "2017-01-02", "2017.1.2", "支票"};
    for (int column = 1; column <= 6; ++column) {
        SCOPED_TRACE(values[column - 1]);
        // From row 5 the search goes down to 8, then wraps to 2; upwards from 2 there is nothing,
        // which clears the selection too.
        sheet->dw.SetRow(5);
        Desk::choose(dialog->ddlb_1, column);
        dialog->sle_1.Text(values[column - 1]);
        Desk::click(dialog->rb_all);
        Desk::click(dialog->cb_1);
        EXPECT_EQ(sheet->dw.GetRow(), 8);
        EXPECT_TRUE(sheet->dw.IsSelected(8));
        Desk::press(dialog->sle_1, Qt::Key_Return);
        EXPECT_EQ(sheet->dw.GetRow(), 2) << "on from the top";
        Desk::click(dialog->rb_up);
        Desk::answer(1);
        Desk::click(dialog->cb_1);
        EXPECT_EQ(Desk::lastBox().text, "没有找到符合条件的数据！");
        EXPECT_FALSE(sheet->dw.IsSelected(8));
    }
}

TEST_F(LookupTest, BeginsWithTheColumnThatWasClicked) {
    for (const auto& [column, heading] : {std::pair("je", "金额"), {"rq", "日期"}}) {
        Close(*dialog);
        Desk::chooseFromMenu("查找");
        Desk::clickCell(sheet->dw, 2, column, Qt::RightButton);
        dialog = static_cast<w_lookup*>(openWindow("w_lookup"));
        ASSERT_TRUE(dialog);
        EXPECT_EQ(dialog->ddlb_1.Text(), heading);
    }
}

TEST_F(LookupTest, PassesTheNumbersOfTheRows) {
    Close(*dialog);
    sheet->dw.setDefinition(Definition::load("columns:\n  xh: {type: number, heading: 序号}\n"
                                             "  mc: {type: text(9), heading: 客户}\nrows: [[1, 张三]]\n",
                                             "d_test_numbered"));
    Desk::clickCell(sheet->dw, 1, "xh");
    OpenWithParm("w_lookup", static_cast<DataWindow*>(&sheet->dw), sheet);
    // xh was clicked and stands first, yet the dialog starts with the other column.
    EXPECT_EQ(static_cast<w_lookup*>(openWindow("w_lookup"))->ddlb_1.Text(), "客户");
}

TEST_F(LookupTest, ClosesWhenItsTabIsLeft) {
    Close(*dialog);
    Close(*sheet);
    Open("w_main");
    Open("w_lookup_sheet");
    auto& grid = static_cast<Sheet*>(openWindow("w_lookup_sheet"))->dw;
    grid.setDefinition(Definition::load("columns:\n  a: {type: number, heading: A}\nrows: [[1]]\n", "d_test_one"));
    OpenWithParm("w_lookup", static_cast<DataWindow*>(&grid), grid.window());
    Desk::settle();
    ASSERT_TRUE(openWindow("w_lookup"));
    Desk::clickCell(grid, 1, "a");
    EXPECT_TRUE(openWindow("w_lookup")) << "one works there beside it";
    // Another tab comes to the front here, while the click above stayed within the same one.
    Open("w_list_xs");
    Desk::settle();
    EXPECT_FALSE(openWindow("w_lookup"));
}

TEST_F(LookupTest, NeedsRowsAndGoesWithItsGrid) {
    // Without rows the lookup answers with a box, and the dialog that SetUp left open must be gone
    // as well.
    sheet->dw.Reset();
    Desk::answer(1);
    Desk::chooseFromMenu("查找");
    Desk::clickHeading(sheet->dw, "mc");
    sheet->dw.rbuttonup(0, 0, 0, {});
    Desk::settle();
    EXPECT_EQ(Desk::lastBox().text, "表格无数据，不能执行查找功能！");
    EXPECT_FALSE(openWindow("w_lookup"));

    auto* other = new DataWindow(sheet, "", {0, 0, 100, 100});
    other->setDefinition(Definition::load("columns:\n  a: {type: number, heading: A}\nrows: [[1]]\n", "d_test_one"));
    OpenWithParm("w_lookup", other);
    EXPECT_TRUE(openWindow("w_lookup"));
    // Deleted while the dialog still refers to it; the dialog has to close along with the grid.
    delete other;
    Desk::settle();
    EXPECT_FALSE(openWindow("w_lookup"));
}

TEST_F(LookupTest, WithoutAGridItIsAFault) {
    Close(*dialog);
    // One answer is for the box at opening, the later one for the box at the search: the window
    // does open without a grid, and both steps report the null.
    Desk::answer(1);
    OpenWithParm("w_lookup", static_cast<DataWindow*>(nullptr));
    dialog = static_cast<w_lookup*>(openWindow("w_lookup"));
    ASSERT_TRUE(dialog);
    Desk::answer(1);
    Desk::click(dialog->cb_1);
    for (const Desk::Box& box : Desk::boxes())
        EXPECT_EQ(box.text, "null object reference");
}

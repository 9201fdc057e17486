/*
 * Builds a small receipt window on w_jh_class, with document heads in one grid and the lines of
 * the current head in the other, and checks adding, summing, saving and deleting. Moving to a head
 * row retrieves its lines by yw_code, which keeps the grids in step. The fixture adds both
 * definitions before it opens the window, whose constructor refers to them by name.
 */
#include "tests/support/office.h"

#include "groundwork/documents/w_jh_class.h"

namespace {
// The period is half open: a document dated exactly :datee is left out.
const auto headers = R"(
table: qp_jhdmain
key: yw_code
columns:
  yw_code: {heading: 单号, width: 500}
  zje: {heading: 金额, width: 300}
where: zd_date >= :dates and zd_date < :datee
arguments: {dates: date, datee: date}
)";
const auto lines = R"(
table: qp_jhdmx
arguments: {code: text}
where: yw_code = :code
columns:
  yw_code:
  pjbm: {heading: 编码, width: 400}
  sl: {heading: 数量, width: 300}
  dj: {heading: 单价, width: 300}
)";

class w_receipt : public w_jh_class {
public:
    w_receipt() {
        dw_1.setDataObject("d_test_receipt");
        dw_2.setDataObject("d_test_receipt_lines");
        dw_1.rowfocuschanged += [this](long row) { dw_2.Retrieve(dw_1.GetItemString(row, "yw_code")); };
    }
    long ue_save(long) override {
        ue_presave();
        ue_sum();
        // The order matters: lines are written only if the heads were, and the commit runs only if
        // both succeeded. Any failure gives -1.
        return dw_1.Update() == 1 && dw_2.Update() == 1 && sqlca.Commit() ? 1 : -1;
    }
};
const WindowClass<w_receipt> registered("w_receipt");
} // namespace

class DocumentTest : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        Definition::add(Definition::load(headers, "d_test_receipt"));
        Definition::add(Definition::load(lines, "d_test_receipt_lines"));
        execute("insert into qp_jhdmain (yw_code, zd_date, zje) values ('A', '2017-01-05', 10)");
        for (const char* const part : {"p1", "p2"})
            execute("insert into qp_jhdmx (yw_code, pjbm, sl, dj) values ('A', ?, 1, 5)", {part});
        Open("w_receipt");
        Desk::settle();
        window = static_cast<w_receipt*>(openWindow("w_receipt"));
    }

    w_receipt* window = nullptr;
};

TEST_F(DocumentTest, ALineIsAddedSummedAndSaved) {
    ASSERT_EQ(window->dw_2.RowCount(), 2);
    Desk::clickCell(window->dw_2, 2, "pjbm");
    EXPECT_EQ(window->ii_win, 2);
    // Going down from the last row adds a third, which doesn't count as modified while it is
    // untouched.
    Desk::press(window->dw_2, Qt::Key_Down);
    ASSERT_EQ(window->dw_2.GetRow(), 3);
    EXPECT_EQ(window->dw_2.ModifiedCount(), 0);
    Desk::enter(window->dw_2, 3, "sl", "3");
    Desk::enter(window->dw_2, 3, "dj", "0.35");
    Desk::press(window->dw_2, Qt::Key_F12);
    // 1 × 5 + 1 × 5 + 3 × 0.35 = 11.05, in place of the 10 stored at the start.
    EXPECT_EQ(String(value("select zje from qp_jhdmain")).text(), "11.05");
    EXPECT_EQ(count("qp_jhdmx where yw_code = 'A'"), 3);
}

TEST_F(DocumentTest, ADocumentGoesWithItsLinesOrNotAtAll) {
    // The head can't be deleted, so both lines must still be stored afterwards. The two answers
    // serve the question and the failure message.
    Desk::failWrite("qp_jhdmain");
    Desk::answer(1);
    Desk::answer(1);
    window->ue_deletedw1();
    EXPECT_TRUE(Desk::lastBox().text.startsWith("数据删除失败"));
    EXPECT_EQ(count("qp_jhdmx"), 2);
    window->dw_1.Retrieve(Date(1901, 1, 1), Date(2050, 1, 1));
    Desk::answer(1);
    window->ue_deletedw1();
    EXPECT_EQ(count("qp_jhdmx"), 0);
    EXPECT_EQ(count("qp_jhdmain"), 0);
}

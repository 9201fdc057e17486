/*
 * Checks how ledger documents are numbered and how one passes from begun to saved, audited and
 * reopened. SetUp fixes the clock and the operator, so expected numbers can be written out in
 * full. The next number also depends on rows already in the series' table, which the first test
 * inserts between calls.
 */
#include "ledger/settlement/settlement.h"

#include "runtime/values/clock.h"
#include "runtime/window/window.h"
#include "tests/support/office.h"

namespace {
class FinanceDocument : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        Clock::setServer(QDateTime({2025, 1, 2}, {9, 15, 30, 123}));
        gs_operid = "07";
        gs_opername = "王芳";
    }
    static std::string next(const NumberSeries& series, const char* direction = "", const DateTime& date = Null) {
        return series.next(date, direction).text().toStdString();
    }
};

TEST_F(FinanceDocument, NumbersFollowTheKindOfDocument) {
    const DateTime newYearsEve(Date(2024, 12, 31));
    NumberSeries series{.prefix = "S",
                        .table = "HY_qxqp_cw_custom_fy",
                        .column = "yw_code",
                        .prefixes = {{"应付款", "F"}},
                        .rule = NumberSeries::ServerDay};
    // S, the server's day 250102, operator 07 and counter 0001; the date of the document, New
    // Year's Eve, has no say under ServerDay.
    EXPECT_EQ(next(series, "应收款", newYearsEve), "S250102070001");
    EXPECT_EQ(next(series, "应付款", newYearsEve), "F250102070001");
    series.rule = NumberSeries::DocumentDay;
    execute("insert into HY_qxqp_cw_custom_fy (yw_code, czr) values ('S241230070023', '07')");
    // The day now comes from the document, and the counter goes on from the stored 0023, though
    // that number has another prefix and day.
    EXPECT_EQ(next(series, "应付款", newYearsEve), "F241231070024");
    EXPECT_EQ(next(series), "S250102070024") << "undated";
    series.rule = NumberSeries::ServerClock;
    // Day 02, time 091530, milliseconds 123 and a 0; once that is taken, 124 takes the place of
    // 123.
    EXPECT_EQ(next(series), "S020915301230");
    execute("insert into HY_qxqp_cw_custom_fy (yw_code, czr) values ('S020915301230', '08')");
    EXPECT_EQ(next(series), "S020915301240") << "taken in the same moment";
}

// Its operator and its auditor are names, and it has no number before it is saved.
TEST_F(FinanceDocument, MayBeNumberedBySavingAndSignedByName) {
    // A copy, so the changes below don't reach customerSettlement.
    DocumentKind kind = customerSettlement.document;
    kind.isNumberedBySave = true;
    kind.numbers.operatorName = &gs_opername;
    kind.audit.flag = "";
    kind.fill = [](DataStore& header, DataStore& lines) {
        header.SetItem(1, "fkfs", "现金");
        lines.SetItem(1, "yw_code", "X");
    };
    Window window;
    DataWindow header(&window, "dw_car_repair_cw_ys_jsd", {0, 0, 100, 100});
    DataWindow lines(&window, "dw_car_repair_cw_ys_jsd_detail", {0, 100, 100, 100});
    Document document(kind, header, lines);
    document.begin();
    EXPECT_TRUE(document.number().isEmpty());
    EXPECT_FALSE(document.hasChanges());
    header.SetItem(1, "kh_code", "QXKH-1");
    ASSERT_TRUE(document.store());
    EXPECT_EQ(row("HY_qxqp_cw_ys_jsd", "po_no czr fkfs", "1 = 1"), "A250102070001 王芳 现金");
    EXPECT_EQ(row("HY_qxqp_repair_ysjsd_detail", "po_no yw_code", "1 = 1"), "A250102070001 X");

    ASSERT_TRUE(document.audit([](Posting&) {}));
    EXPECT_TRUE(document.isAudited());
    EXPECT_EQ(document.store().why, "该单据已经审核，不能再修改或删除。");
    // begin lifts the protection that came with the audit; opening the audited document brings it
    // back.
    document.begin();
    EXPECT_FALSE(document.isAudited() || header.isEditProtected());
    ASSERT_TRUE(document.open("A250102070001"));
    EXPECT_TRUE(document.isAudited() && lines.isEditProtected());
    EXPECT_FALSE(document.open("gone"));
}
} // namespace

/*
 * Checks copying rows between two DataWindows by column name, either over existing rows or as
 * inserted ones. The source holds the rows a1, b2 and c3; the target is filled per test, and
 * codes() turns its bm column into one string to compare.
 */
#include "common/rows.h"
#include "tests/support/testdesk.h"

// Rows between two grids whose columns stand in different places.
class TransferRows : public TestDesk {
protected:
    static void SetUpTestSuite() {
        // The shared columns bm and sl stand at different positions, and own and bz exist on one
        // side only, so copying by position would show.
        Definition::add(
            Definition::load("columns: {bm: {type: text(9)}, sl: {type: number}, own: {type: text(9)}}", "d_from"));
        Definition::add(
            Definition::load("columns: {sl: {type: number}, bz: {type: text(9)}, bm: {type: text(9)}}", "d_to"));
    }
    void SetUp() override {
        TestDesk::SetUp();
        for (int n = 1; n <= 3; ++n) {
            from.InsertRow(0);
            from.SetItem(n, "bm", QString(QChar('a' + n - 1)));
            from.SetItem(n, "sl", n);
        }
    }
    // Tops the target up to the given number of rows. bm stays null in them, which codes() shows
    // as "-", and "old" reveals whether bz was touched.
    void give(int rows) {
        while (to.RowCount() < rows)
            to.SetItem(to.InsertRow(0), "bz", "old");
    }
    QString codes() const {
        QString all;
        for (long row = 1; row <= to.RowCount(); ++row)
            all += to.at(row, "bm").isNull() ? "-" : to.at(row, "bm").toString().text();
        return all;
    }

    DataWindow from{nullptr, "d_from", {}}, to{nullptr, "d_to", {}};
};

TEST_F(TransferRows, CopiesColumnsOfEqualName) {
    give(3);
    // Source rows 2 and 3 land on target rows 1 and 2. A null flag overwrites like false, so the
    // third row remains.
    EXPECT_EQ(uf_transfer_rows(from, 2, 3, to, 1, Boolean::null()).toInt(), 2);
    EXPECT_EQ(codes(), "bc-");
    EXPECT_EQ(to.at(2, "sl").toLong().toInt(), 3);
    EXPECT_EQ(to.at(2, "bz").toString().text(), "old");
}

TEST_F(TransferRows, AppendsRowsWhereAsked) {
    // With 3 rows present and at = 3, rows a and b go in before the third: "--ab-". A last row
    // before the first one copies nothing and returns 1 - 2 + 1 = 0.
    const struct {
        int present, first, last, at;
        const char* codes;
    } cases[] = {
        {0, 1, 3, 1, "abc"}, {3, 1, 2, 3, "--ab-"}, {2, 1, 2, 1, "ab-"}, {5, 1, 2, 1, "ab---"}, {0, 2, 1, 1, ""}};
    for (const auto& [present, first, last, at, expected] : cases) {
        to.Reset();
        give(present);
        EXPECT_EQ(uf_transfer_rows(from, first, last, to, at, true).toInt(), last - first + 1);
        EXPECT_EQ(codes(), expected);
    }
    EXPECT_TRUE(uf_transfer_rows(from, Null, 3, to, 1, true).isNull());
}

TEST_F(TransferRows, MissingRowsAreAFaultThatLeavesDrawingOn) {
    // Two rows are to go onto one, so the second has no target.
    give(1);
    EXPECT_THROW(uf_transfer_rows(from, 1, 2, to, 1, false), Fault);
    EXPECT_TRUE(to.viewport()->updatesEnabled());
}

TEST_F(TransferRows, ColumnsAreKnownByName) {
    // Case doesn't matter in column names.
    EXPECT_TRUE(gf_exist_column(from, "BM"));
    EXPECT_FALSE(gf_exist_column(from, "bz"));
}

/*
 * Drives the dialogs in which a user narrows a list of documents by date, audit mark or number and
 * picks one. The steps run inside the open dialog, and the chosen number comes back in
 * Message.StringParm, empty if nothing was chosen. The rows come from the database, or from the
 * calling DataWindow in the test where that shows the same grid as the finder. Expected lists are
 * strings of numbers, so they check the order as well as the selection.
 */
#include "groundwork/finders/w_finder.h"
#include "ledger/finders/w_query_pzcx.h"
#include "runtime/values/functions.h"

#include "tests/support/office.h"

namespace {
class Finders : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        form.setDataObject("dw_car_repair_cw_ys_jsd");
        // Ten minutes before midnight and midnight itself tell whether a range ends with its last
        // day; the quote in the third number tries the filter and the SQL.
        statement("A1701060010001", "2017-01-06 23:50:00", 0);
        statement("A1701070010002", "2017-01-07 00:00:00", 1);
        statement("B'1", "2016-11-20 00:00:00", 1);
    }
    static void statement(const char* number, const char* date, int audited) {
        execute("insert into HY_qxqp_cw_ys_jsd (po_no, kh_code, po_date, by_5) values (?, 'K', ?, ?)",
                {number, DateTime(String(date)), audited});
    }

    static std::string find(const std::function<void(w_finder&)>& steps, DataWindow* caller) {
        // Registered first, because the dialog has run and closed by the time OpenWithParm
        // returns.
        Desk::inNextWindow([&](Window& window) { steps(static_cast<w_finder&>(window)); });
        OpenWithParm("w_query_cw_ysjsd_find", str_query{"d_car_repair_cw_ysjsd_find", caller});
        return Message.StringParm.text().toStdString();
    }
    static std::string shown(const DataWindow& grid, const char* column = "po_no") {
        QStringList numbers;
        for (long row = 1; row <= grid.RowCount(); ++row)
            numbers << grid.GetItemString(row, column).text();
        return numbers.join(' ').toStdString();
    }

    DataWindow form{nullptr, "", {0, 0, 1000, 1000}};
};

TEST_F(Finders, NarrowTheListAndAnswerANumber) {
    const auto answer = find(
        [](w_finder& w) {
            EXPECT_EQ(shown(w.dw_1), "A1701070010002 A1701060010001 B'1") << "newest first, without a limit";
            EXPECT_TRUE(w.uo_1.date().isNull() && w.uo_2.date().isNull());
            Desk::click(w.cb_5);
            EXPECT_EQ(w.dw_1.RowCount(), 3);
            // Both ends are the same day: 23:50 on it is in, 00:00 of the next is out.
            w.uo_1.date(Today());
            w.uo_2.date(Today());
            Desk::click(w.cb_5);
            EXPECT_EQ(shown(w.dw_1), "A1701060010001") << "the whole day, not the next one";
            Desk::choose(w.ddlb_2, 2);
            EXPECT_EQ(shown(w.dw_1), "") << "of that day";
            // From here the range reaches back to 2016 but still ends today, so the audited
            // statement of 2017-01-07 appears only once the end is cleared.
            w.uo_1.date(Date(2016, 1, 1));
            EXPECT_EQ(shown(w.dw_1), "B'1");
            w.uo_2.date(Null);
            EXPECT_EQ(shown(w.dw_1), "A1701070010002 B'1");
            // The blank in front is dropped, and b finds B.
            Desk::type(w.sle_1, " b'");
            Desk::click(w.cb_5);
            EXPECT_EQ(shown(w.dw_1), "B'1") << "a quote is a letter like others, and their case doesn't matter";
            Desk::doubleClickCell(w.dw_1, 1, "po_no");
        },
        &form);
    EXPECT_EQ(answer, "B'1");
}

// A date that could still go on narrows the list when its field is left, but not under the click that leaves it.
TEST_F(Finders, ChooseTheRowThatWasSeen) {
    const auto answer = find(
        [](w_finder& w) {
            for (const bool isFirst : {true, false}) {
                w.uo_2.date(Date(2017, 1, 31));
                w.uo_2.SetFocus();
                Desk::type(w, "2016-12-2");
                EXPECT_EQ(shown(w.dw_1), "A1701070010002 A1701060010001 B'1");
                // Leaving the field by focus narrows the list to B'1; leaving it by a click on
                // cb_2 must answer from the list as it was seen, whose first row is
                // A1701070010002.
                if (isFirst)
                    w.dw_1.SetFocus();
                else
                    Desk::click(w.cb_2);
                Desk::settle();
                EXPECT_TRUE(w.isClosed() || shown(w.dw_1) == "B'1");
            }
        },
        &form);
    EXPECT_EQ(answer, "A1701070010002");
}

TEST_F(Finders, CountDocumentsWithoutAMarkAsNotAudited) {
    // C1 is only in the database; that it isn't listed below shows that the rows are the caller's.
    execute("insert into HY_qxqp_cw_custom_ys (po_no, po_date, by_5) values ('C1', '2017-01-05', 1)");
    DataWindow caller(nullptr, "d_car_repair_cw_custom_ys_find", {0, 0, 1000, 1000});
    for (const char* const number : {"C2", "C3"}) {
        const long row = caller.InsertRow(0);
        caller.SetItem(row, "po_no", number);
        caller.SetItem(row, "po_date", DateTime(Date(2017, 1, 5)));
    }
    // Puts C3 outside the 30 days that the dialog starts with, until uo_1 is cleared.
    caller.SetItem(2, "po_date", DateTime(Date(2016, 11, 1)));
    Desk::inNextWindow([](Window& window) {
        auto& w = static_cast<w_finder&>(window);
        EXPECT_EQ(shown(w.dw_1), "C2") << "the caller's rows of the last 30 days";
        w.uo_1.date(Null);
        // Neither row has by_5 set, so both appear under choice 3, not audited, and none under
        // choice 2.
        Desk::choose(w.ddlb_2, 3);
        EXPECT_EQ(shown(w.dw_1), "C2 C3");
        Desk::choose(w.ddlb_2, 2);
        EXPECT_EQ(shown(w.dw_1), "");
        Desk::choose(w.ddlb_2, 1);
        Desk::clickCell(w.dw_1, 2, "po_no");
        Desk::click(w.cb_2);
    });
    OpenWithParm("w_query_cw_custom_ys_find", str_query{"d_car_repair_cw_custom_ys_find", &caller});
    EXPECT_EQ(Message.StringParm.text(), "C3");
    EXPECT_EQ(caller.GetRow(), 2);
}

TEST_F(Finders, AnswerNothingWhenCancelledOrEmpty) {
    EXPECT_EQ(find([](w_finder& w) { Desk::press(w, Qt::Key_Escape); }, &form), "");
    execute("delete from HY_qxqp_cw_ys_jsd");
    EXPECT_EQ(find(
                  [](w_finder& w) {
                      // Without a row to choose, cb_2 leaves the dialog open.
                      Desk::click(w.cb_2);
                      EXPECT_FALSE(w.isClosed());
                  },
                  &form),
              "");
}

TEST_F(Finders, KnowEachKindOfDocument) {
    // insert names the table with its columns for number and date, which differ between the kinds.
    const struct {
        const char *window, *grid, *insert;
    } kinds[] = {
        {"w_query_cw_yfjsd_find", "d_car_repair_cw_yfjsd_find", "HY_qxqp_cw_yf_jsd (po_no, po_date)"},
        {"w_query_cw_custom_ys_find", "d_car_repair_cw_custom_ys_find", "HY_qxqp_cw_custom_ys (po_no, po_date)"},
        {"w_query_cw_business_yf_find", "d_car_repair_cw_business_yf_find", "HY_qxqp_cw_business_yf (po_no, po_date)"},
        {"w_query_cw_business_fy_find", "d_car_repair_cw_business_fy_find",
         "HY_qxqp_cw_business_fy (yw_code, yw_date)"},
        {"w_query_cw_custom_fy_find", "d_car_repair_cw_custom_fy_find", "HY_qxqp_cw_custom_fy (yw_code, yw_date)"},
    };
    for (const auto& [window, grid, insert] : kinds) {
        SCOPED_TRACE(window);
        execute(QStringLiteral("insert into %1 values ('D7', '2017-01-06 12:00:00')").arg(insert));
        Desk::inNextWindow([](Window& window) {
            auto& w = static_cast<w_finder&>(window);
            ASSERT_EQ(w.dw_1.RowCount(), 1);
            // The 7 stands at the end of D7, so the filter has to look further than the start of a
            // number.
            Desk::type(w.sle_1, "7");
            Desk::click(w.cb_5);
            // The insert left out by_5, so the row has to pass for not audited.
            Desk::choose(w.ddlb_2, 3);
            Desk::click(w.cb_2);
        });
        OpenWithParm(window, str_query{grid, &form});
        EXPECT_EQ(Message.StringParm.text(), "D7");
    }
}

TEST_F(Finders, ChooseAVoucher) {
    for (const char* const number : {"PZ1701060010001", "PZ1701060010002"})
        execute("insert into hy_qxqp_pzgl_main (pz_code, pz_date) values (?, '2017-01-06')", {number});
    Desk::inNextWindow([](Window& window) {
        auto& w = static_cast<w_query_pzcx&>(window);
        EXPECT_EQ(shown(w.dw_1, "pz_code"), "PZ1701060010002 PZ1701060010001") << "the newest first";
        // No number contains a 9, so the list is empty and cb_2 has nothing to answer.
        Desk::type(w.sle_1, "9");
        Desk::click(w.cb_2);
        ASSERT_FALSE(w.isClosed()) << "nobody is found";
        w.sle_1.Text("");
        w.dw_1.SetFocus();
        // Typed with the focus on the grid, the letters still narrow the list, without a click and
        // in lower case.
        Desk::type(w, "pz1701060010001");
        EXPECT_EQ(shown(w.dw_1, "pz_code"), "PZ1701060010001");
        Desk::press(w, Qt::Key_Return);
        ASSERT_TRUE(w.isOpen() && w.dw_1.hasFocus());
        w.sle_1.Text("");
        Desk::type(w.sle_1, " pz1701060010002 ");
        EXPECT_EQ(shown(w.dw_1, "pz_code"), "PZ1701060010002");
        Desk::click(w.cb_2);
    });
    OpenWithParm("w_query_pzcx", str_query());
    EXPECT_EQ(Message.StringParm.text(), "PZ1701060010002");
}
} // namespace

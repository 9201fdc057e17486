/*
 * Drives the search windows of the document lists as a user would, and checks which rows they
 * show, what they answer and what they leave behind in the calling grid. A test first registers
 * its steps for the next window, then opens the finder by a button of a list or by OpenWithParm
 * with a grid of its own; the steps run while the finder is open. Afterwards the answer stands in
 * Message.StringParm and the found record is the current row of the caller. Rows are compared as
 * one string of codes, so their order counts too.
 */
#include "groundwork/finders/w_finder.h"
#include "groundwork/grids/filternotice.h"
#include "host/lists/w_document_list.h"
#include "host/sample/sample.h"
#include "runtime/values/functions.h"
#include "tests/support/office.h"
#include "workshop/finders/w_query_wtd.h"
#include "workshop/finders/w_query_xs_select.h"

#include <QAbstractButton>
#include <QLabel>

namespace {
class DocumentFinders : public Office {
protected:
    // Joins one column of the rows that pass the filter, in their present order, with a blank
    // between them. Rows count from 1. A grid without rows gives an empty string, which is how the
    // tests recognise that nothing was found.
    static std::string shown(const DataStore& grid, const QString& column = "yw_code") {
        QStringList values;
        for (long row = 1; row <= grid.RowCount(); ++row)
            values << grid.GetItemString(row, column).text();
        return values.join(' ').toStdString();
    }
    // The cast is unchecked, so the name must belong to a w_document_list. The reference holds
    // only as long as that window is open.
    static w_document_list& list(const char* name) {
        Open(name);
        return *static_cast<w_document_list*>(openWindow(name));
    }
    // A missing button ends only this helper, as ASSERT_TRUE returns from the function it stands
    // in; the test itself goes on with the failure noted.
    static void press(w_document_list& list, const char* command) {
        ASSERT_TRUE(list.dw_toolbar.button(command)) << command;
        list.dw_toolbar.button(command)->click();
        Desk::settle();
    }
    // The limit of 40 makes a widget that Tab cannot reach a failure instead of an endless loop.
    static void tabTo(Window& window, const QWidget& widget) {
        for (int i = 0; i < 40 && !widget.hasFocus(); ++i)
            Desk::press(window, Qt::Key_Tab);
        EXPECT_TRUE(widget.hasFocus());
    }
    // Puts in a sale of the given number of days before today, with the same customer each time,
    // so that only number and date tell sales apart.
    static void sale(const char* number, int daysAgo) {
        execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, rq, khmc) values (?, ?, '宋佳')",
                {number, DateTime(RelativeDate(Today(), -daysAgo))});
    }
    // Has to be called before the action that opens the finder. The cast is unchecked, so Finder
    // must be the type of the window that opens next. The steps are copied, but what they capture
    // by reference must outlive the opening.
    template <class Finder>
    static void in(const std::function<void(Finder&)>& steps) {
        Desk::inNextWindow([=](Window& window) { steps(static_cast<Finder&>(window)); });
    }
};

// The three sales lie on both sides of the 30 days that a finder starts with: 0 and 20 days are
// inside, 60 is outside. Each search below moves one of the limits and looks at whether XS003
// comes or goes.
TEST_F(DocumentFinders, NarrowTheListAndStandOnTheChosenRow) {
    sale("XS001", 0);
    sale("XS002", 20);
    sale("XS003", 60);
    w_document_list& sales = list("w_list_xs");
    in<w_finder>([](w_finder& w) {
        EXPECT_EQ(shown(w.dw_1), "XS001 XS002");
        Desk::press(w, Qt::Key_Tab);
        EXPECT_TRUE(w.uo_1.focusProxy()->hasFocus()) << "the fields as they stand";
        Desk::type(w.sle_1, "3");
        Desk::click(w.cb_5);
        EXPECT_EQ(shown(w.dw_1), "XS003") << "by number alone, whatever its date";
        w.sle_1.Text("");
        Desk::click(w.cb_5);
        EXPECT_EQ(shown(w.dw_1), "XS001 XS002") << "of 30 days, as the fields say";
        // A start date of null lifts the lower limit altogether, so the sale of 60 days ago
        // appears without any number typed.
        w.uo_1.date(Null);
        Desk::click(w.cb_5);
        EXPECT_EQ(shown(w.dw_1), "XS001 XS002 XS003");
        w.uo_1.date(RelativeDate(Today(), -90));
        Desk::click(w.cb_5);
        EXPECT_EQ(shown(w.dw_1), "XS001 XS002 XS003");
        Desk::type(w.sle_1, "0'3");
        Desk::click(w.cb_5);
        EXPECT_EQ(shown(w.dw_1), "") << "a quote is a letter like others";
        w.sle_1.Text("");
        // The blanks around the text are dropped and the underscore stands for any one character:
        // "0_3" fits the "003" in XS003, but nothing in XS001 or XS002.
        Desk::type(w.sle_1, " 0_3 ");
        Desk::click(w.cb_5);
        EXPECT_EQ(shown(w.dw_1), "XS003");
        Desk::press(w, Qt::Key_Return);
    });
    press(sales, "查找");
    EXPECT_EQ(Message.StringParm.text(), "XS003");
    EXPECT_EQ(sales.item("yw_code").text(), "XS003");

    // A second finder starts afresh with its 30 days and without the number of the last search.
    // Leaving it by Escape answers an empty string.
    in<w_finder>([](w_finder& w) {
        EXPECT_EQ(shown(w.dw_1), "XS001 XS002");
        Desk::press(w, Qt::Key_Escape);
    });
    press(sales, "查找");
    EXPECT_EQ(Message.StringParm.text(), "");
    EXPECT_EQ(shown(sales.dw_main), "XS003") << "what was chosen before stays";
    // The notice still tells the conditions of the first search. Its date is the start set there,
    // 90 days back, so the text depends on the day that the tests take for today.
    EXPECT_EQ(sales.dw_main.findChild<FilterNotice*>()->findChild<QLabel*>()->text(),
              "已过滤：单号 包含 0_3，日期 2016-10-08 起");
    // Refreshing lifts the filter that the finder left on the list, and the three sales are back.
    press(sales, "刷新");
    EXPECT_EQ(sales.dw_main.RowCount(), 3);
}

// What the fields say is what the list shows, whatever was done before.
TEST_F(DocumentFinders, ChooseWhatWasTypedWithoutASearch) {
    sale("XS001", 0);
    sale("XS002", 60);
    sale("XS003", 90);
    // Marks XS003 as audited, so that the third choice of ddlb_2, the unaudited ones, has
    // something to leave out.
    execute("update HY_qxqp_qipei_XS_outstore_main set sh = 1 where yw_code = 'XS003'");
    w_document_list& sales = list("w_list_xs");
    in<w_finder>([](w_finder& w) {
        // No search button is clicked from here on: typing and choosing filter at once. A typed
        // number also empties both date fields, which is why the sales of 60 and 90 days ago are
        // shown.
        Desk::type(w.sle_1, "XS00");
        EXPECT_EQ(shown(w.dw_1), "XS001 XS002 XS003");
        EXPECT_TRUE(w.uo_1.date().isNull() && w.uo_2.date().isNull());
        Desk::choose(w.ddlb_2, 3);
        EXPECT_EQ(shown(w.dw_1), "XS001 XS002");
        // Four strokes take "XS00" away again. With the number gone the dates return, and XS002
        // with its 60 days drops out; XS003 is held back by its audit as well.
        for (int i = 0; i < 4; ++i)
            Desk::press(w.sle_1, Qt::Key_Backspace);
        EXPECT_EQ(shown(w.dw_1), "XS001") << "of 30 days again";
        EXPECT_EQ(w.uo_2.date(), Today());

        // The button in the notice lifts all conditions and must empty the fields with them, or
        // they would promise a narrower list than the one shown.
        w.dw_1.findChild<FilterNotice*>()->findChild<QPushButton*>()->click();
        Desk::settle();
        EXPECT_EQ(shown(w.dw_1), "XS001 XS002 XS003");
        EXPECT_TRUE(w.uo_1.date().isNull() && w.ddlb_2.Selected() == 0);

        // The clicked row is XS003, but the number typed afterwards leaves only XS002. Choosing
        // must answer the row that fits the fields, not the one clicked earlier.
        Desk::clickCell(w.dw_1, 3, "yw_code");
        Desk::type(w.sle_1, "2");
        Desk::click(w.cb_2);
    });
    press(sales, "查找");
    EXPECT_EQ(sales.item("yw_code").text(), "XS002");
}

// Who goes on hears it once, and types his date; who leaves, hears nothing.
TEST_F(DocumentFinders, KeepAHalfTypedDate) {
    sale("XS001", 0);
    sale("XS002", 60);
    w_document_list& sales = list("w_list_xs");
    // Five ways of going on from the date field: searching, choosing, picking from the audit list,
    // clicking into the number field and pressing Enter. Each must notice that the date is
    // incomplete.
    const std::function<void(w_finder&)> ways[] = {
        [](w_finder& w) { Desk::click(w.cb_5); },
        [](w_finder& w) { Desk::click(w.cb_2); },
        [](w_finder& w) { Desk::choose(w.ddlb_2, 3); },
        [](w_finder& w) { Desk::click(w.sle_1); },
        [](w_finder& w) { Desk::press(w, Qt::Key_Return); },
    };
    // Counts the message boxes over all ten rounds. It rises once in each of the five rounds that
    // go on and stays the same in the five that leave at once.
    int said = 0;
    for (const auto& goOn : ways)
        for (const bool finishes : {true, false}) {
            in<w_finder>([&](w_finder& w) {
                w.uo_1.SetFocus();
                Desk::type(w, "201611");
                EXPECT_EQ(Desk::boxes().size(), said);
                if (finishes) {
                    // The answer is prepared first because the box appears inside the action that
                    // follows.
                    Desk::answer(1);
                    goOn(w);
                    EXPECT_EQ(Desk::boxes().size(), ++said);
                    ASSERT_TRUE(w.isOpen());
                    // The digits go to the window, not to a field, so they land in the date only
                    // if the focus has stayed there. The completed date reaches back far enough
                    // for both sales, without a search.
                    Desk::type(w, "20161101");
                    EXPECT_EQ(shown(w.dw_1), "XS001 XS002");
                }
                // In the rounds that do not go on the date is still half typed here, and the
                // window has to close without a message.
                Desk::press(w, Qt::Key_Escape);
                EXPECT_FALSE(w.isOpen());
            });
            press(sales, "查找");
            EXPECT_EQ(Desk::boxes().size(), said);
        }
}

TEST_F(DocumentFinders, FindInAllRowsOfAPlainGridAgain) {
    sale("XS001", 0);
    sale("XS002", 60);
    sale("XS003", 90);
    // A plain DataWindow that the test connects and fills itself, so the finder has to work
    // without a list window around it.
    DataWindow caller(nullptr, "d_xs_main_grid", {0, 0, 1000, 1000});
    caller.SetTransObject(sqlca);
    caller.Retrieve();
    // Each round asks for a sale that the filter of the round before has hidden. The finder must
    // therefore start from all rows of the grid, not from those still visible.
    for (const QString number : {"XS002", "XS003", "XS001"}) {
        in<w_finder>([&](w_finder& w) {
            EXPECT_EQ(shown(w.dw_1), "XS001") << "of 30 days";
            Desk::type(w.sle_1, number);
            Desk::click(w.cb_2);
        });
        // Comes back only when the finder is closed, so the answer and the narrowed grid can be
        // read right after it.
        OpenWithParm("w_query_xs_find", str_query{"d_xs_main_grid", &caller});
        EXPECT_EQ(Message.StringParm.text(), number);
        EXPECT_EQ(shown(caller), number.toStdString());
    }
}

// Walks through the lists with Tab, Enter and typing. Each round picks the document in the last
// row of a list and has to get back to it through the finder.
TEST_F(DocumentFinders, AreUsedByKeyboardAlone) {
    addSample(sqlca);
    ASSERT_TRUE(sqlca.Commit());
    // An entry without a second value uses the ordinary search button. One list appears twice
    // because it has a second button that opens a finder.
    const struct {
        const char *list, *command = "查找";
    } commands[] = {{"w_list_yyxc"}, {"w_list_xs"},   {"w_list_xsth"}, {"w_list_xsth", "零售退货"},
                    {"w_list_cgjh"}, {"w_list_cgth"}, {"w_list_xsbj"}, {"w_list_dd"},
                    {"w_list_xsdd"}, {"w_list_jhdd"}, {"w_list_kcdb"}, {"w_list_cksy"},
                    {"w_list_gjly"}, {"w_list_gjtl"}};
    for (const auto& [name, command] : commands) {
        SCOPED_TRACE(std::string(name) + command);
        w_document_list& documents = list(name);
        const String number = documents.dw_main.GetItemString(documents.dw_main.RowCount(), "yw_code");
        // Without this a number left over from the list before could pass for the answer of this
        // one.
        Message.reset();
        in<w_finder>([&](w_finder& w) {
            // Some finders hide their date field, and then Tab has no such stop. Where there is
            // one, an early date is typed so that old documents are within the range.
            if (w.uo_1.Visible()) {
                tabTo(w, *w.uo_1.focusProxy());
                Desk::type(w, "20160101");
            }
            tabTo(w, w.sle_1);
            Desk::type(w, number.text());
            // The first Enter searches and moves the focus to the grid, the second chooses the row
            // there. One Enter alone must not close the finder.
            Desk::press(w, Qt::Key_Return);
            EXPECT_EQ(shown(w.dw_1), number.text().toStdString());
            EXPECT_TRUE(w.dw_1.hasFocus());
            Desk::press(w, Qt::Key_Return);
        });
        tabTo(documents, *documents.dw_toolbar.button(command));
        Desk::press(documents, Qt::Key_Return);
        EXPECT_EQ(Message.StringParm, number);
        EXPECT_EQ(documents.item("yw_code"), number);
    }

    w_document_list& repairs = list("w_list_wtd");
    const String plate = repairs.dw_main.GetItemString(repairs.dw_main.RowCount(), "cp");
    // No Tab is needed here: the plate field has the focus from the start, so the typing goes
    // straight into it.
    in<w_query_wtd>([&](w_query_wtd& w) {
        Desk::type(w, plate.text());
        Desk::press(w, Qt::Key_Return);
        Desk::press(w, Qt::Key_Return);
    });
    tabTo(repairs, *repairs.dw_toolbar.button("查找"));
    Desk::press(repairs, Qt::Key_Return);
    EXPECT_EQ(repairs.item("cp"), plate);

    w_document_list& sales = list("w_list_xs");
    String second;
    in<w_query_xs_select>([&](w_query_xs_select& w) {
        // The answer of this window is number and customer in one string. The second row is taken
        // so that the Down key has to move the selection from the first row before Enter chooses.
        second = w.dw_1.GetItemString(2, "yw_code") + w.dw_1.GetItemString(2, "khmc");
        Desk::press(w, Qt::Key_Down);
        Desk::press(w, Qt::Key_Return);
    });
    tabTo(sales, *sales.dw_toolbar.button("选单"));
    Desk::press(sales, Qt::Key_Return);
    EXPECT_EQ(Message.StringParm, second);
}

// Finds the finders by their type rather than from a list of names, so a new one is tested as soon
// as its window is known. The grid and its columns come from the description that each finder
// carries.
TEST_F(DocumentFinders, AllOfThemFindByEachChoice) {
    int finders = 0;
    for (const QString& name : windowNames()) {
        // Created but not opened, only to see its type and description. Windows whose names begin
        // alike but that are no w_finder are passed over.
        const auto unopened = name.startsWith("w_query") ? createWindow(name) : nullptr;
        const auto* finder = dynamic_cast<w_finder*>(unopened.get());
        if (!finder)
            continue;
        SCOPED_TRACE(name.toStdString());
        ++finders;
        // Refers into the unopened window, which must live until the end of this round. The finder
        // opened below is another object of the same kind.
        const w_finder::Kind& kind = finder->kind;
        DataWindow caller(nullptr, kind.object.isEmpty() ? "d_xs_main_grid" : kind.object, {0, 0, 1000, 1000});
        // An empty name means that the finder has no such column. A name that is given must exist
        // in the grid, or the filter built from it could not work.
        for (const QString& column : {kind.number, kind.date, kind.status, kind.audited})
            ASSERT_TRUE(column.isEmpty() || caller.definition()->column(column)) << column.toStdString();
        // Row A is unaudited and row B audited. Both are dated today, to lie within the range the
        // finder starts with, and both have an empty status.
        for (const int audited : {0, 1}) {
            const long row = caller.InsertRow(0);
            caller.SetItem(row, kind.number, audited ? "B" : "A");
            if (!kind.date.isEmpty())
                caller.SetItem(row, kind.date, DateTime(Today()));
            if (!kind.audited.isEmpty())
                caller.SetItem(row, kind.audited, audited);
            if (!kind.status.isEmpty())
                caller.SetItem(row, kind.status, "");
        }
        in<w_finder>([&](w_finder& w) {
            EXPECT_EQ(shown(w.dw_1, kind.number), "A B");
            for (size_t i = 1; i <= kind.statuses.size(); ++i) {
                // Without its percent signs a pattern is itself a value that it matches: "ab%"
                // gives "ab". Only row A gets that value, so B with its empty status must vanish,
                // unless the pattern is empty and lets both through.
                const QString value = QString(kind.statuses[i - 1].pattern).remove('%');
                w.dw_1.SetItem(1, kind.status, value);
                Desk::choose(w.ddlb_1, long(i));
                Desk::click(w.cb_5);
                EXPECT_EQ(shown(w.dw_1, kind.number), value.isEmpty() ? "A B" : "A") << value.toStdString();
            }
            // Takes the last status back, since it would go on narrowing the rows while the audit
            // choices are tried.
            w.ddlb_1.SelectItem(0);
            const char* const audits[] = {"A B", "B", "A"};
            // The choices are all, audited and unaudited, in this order. A finder that hides
            // ddlb_2 skips the loop.
            for (long i = 1; i <= 3 && w.ddlb_2.Visible(); ++i) {
                Desk::choose(w.ddlb_2, i);
                EXPECT_EQ(shown(w.dw_1, kind.number), audits[i - 1]);
            }
            w.ddlb_2.SelectItem(0);
            // A letter typed on the grid moves on to the number field, and the small "b" finds B.
            // Enter leads back to the grid.
            w.dw_1.SetFocus();
            Desk::type(w, "b");
            EXPECT_TRUE(w.sle_1.hasFocus());
            Desk::press(w, Qt::Key_Return);
            // A blank is no start of a number: it neither takes the focus from the grid nor
            // chooses the row.
            Desk::type(w, " ");
            ASSERT_TRUE(w.isOpen() && w.dw_1.hasFocus());
            Desk::press(w, Qt::Key_Return);
        });
        OpenWithParm(name, str_query{caller.dataObject(), &caller});
        EXPECT_EQ(Message.StringParm.text(), "B");
        EXPECT_EQ(caller.GetRow(), 1) << "the only one left";
    }
    // Keeps the test from passing when the loop has met no finder at all.
    EXPECT_GT(finders, 0);
}

TEST_F(DocumentFinders, WithoutAGridAreAFault) {
    for (const char* const name : {"w_query_lsdd_find", "w_query_dd_find", "w_query_gjly_find"}) {
        // The empty str_query brings no grid. Searching then ends in a message box, answered here
        // beforehand, and the finder must still close by Escape.
        Desk::answer(1);
        in<w_finder>([](w_finder& w) {
            Desk::click(w.cb_5);
            Desk::press(w, Qt::Key_Escape);
        });
        OpenWithParm(name, str_query{});
        EXPECT_EQ(Desk::lastBox().text, "null object reference") << name;
    }
}

TEST_F(DocumentFinders, ConnectAGridThatItsWindowLeftUnconnected) {
    sale("XS001", 60);
    // Neither connected nor filled by the test, so the row that the finder shows can only come
    // from its own retrieval. The sale is 60 days old and is shown all the same.
    u_dw caller(nullptr, "d_xs_main_grid", {0, 0, 1000, 1000});
    in<w_finder>([](w_finder& w) {
        EXPECT_EQ(shown(w.dw_1), "XS001");
        Desk::press(w, Qt::Key_Return);
    });
    OpenWithParm("w_query_xs_find", str_query{"d_xs_main_grid", &caller});
    EXPECT_EQ(Message.StringParm.text(), "XS001");
    EXPECT_EQ(caller.GetItemString(caller.GetRow(), "yw_code").text(), "XS001");
}

// What a status means is told apart by where it stands.
TEST_F(DocumentFinders, KnowTheStatusesOfTheirDocuments) {
    // The first entry of "found" belongs to the choice of all. The statuses contain one another:
    // in the first kind, "1" must not bring 11 or 12, and the fourth choice takes 23 and 34 but
    // not 12, though 12 has a 2 as well.
    const struct {
        const char *finder, *object, *column, *values;
        std::vector<std::string> found; // by each choice
    } kinds[] = {
        {"w_query_gjly_find",
         "d_gj_lyd_main_grid_gjly",
         "lllx",
         "1 11 12 23 34",
         {"1 11 12 23 34", "1", "12", "23 34", "34"}},
        {"w_query_cksy_find", "d_ck_sunyi_main_grid", "lx", "1 2", {"1 2", "1", "2"}},
        {"w_query_lsdd_find",
         "d_xsbj_main_grid",
         "zt",
         "未入账已进货 已进货未入账 已入账未进货",
         {"未入账已进货 已进货未入账 已入账未进货", "未入账已进货", "已入账未进货", "未入账已进货 已进货未入账",
          "已入账未进货"}},
        {"w_query_dd_find",
         "d_dd_main_grid",
         "zt",
         "已零售 未零售 未零售完 已零售退",
         {"已零售 未零售 未零售完 已零售退", "已零售", "未零售 未零售完"}},
        {"w_query_xsdd_find",
         "d_xsdd_main_grid",
         "zt",
         "已出部分货 未出货 已出货",
         {"已出部分货 未出货 已出货", "已出部分货", "未出货"}},
    };
    for (const auto& [finder, object, column, values, found] : kinds) {
        SCOPED_TRACE(finder);
        DataWindow caller(nullptr, object, {0, 0, 1000, 1000});
        in<w_finder>([&](w_finder& w) {
            // Has to stop here on a difference, as the loop would otherwise choose entries that
            // are not in the list.
            ASSERT_EQ(size_t(w.ddlb_1.TotalItems()), found.size());
            for (size_t i = 0; i < found.size(); ++i) {
                Desk::choose(w.ddlb_1, long(i + 1));
                Desk::click(w.cb_5);
                EXPECT_EQ(shown(w.dw_1, column), found[i]);
            }
        });
        // The rows go in after the steps are registered but before the finder opens. They share
        // the number "A", so only the status column tells them apart.
        for (const QString& value : QString(values).split(' ')) {
            const long row = caller.InsertRow(0);
            caller.SetItem(row, "yw_code", "A");
            // Set by position, since the table above gives no name for the date column. Today
            // keeps the rows within the range of the finder.
            caller.SetItem(row, 2, DateTime(Today()));
            caller.SetItem(row, column, value);
        }
        OpenWithParm(finder, str_query{object, &caller});
    }
}

TEST_F(DocumentFinders, ADoubleClickChoosesARowOnly) {
    sale("XS001", 0);
    sale("XS002", 1);
    in<w_finder>([](w_finder& w) {
        // Row 0 stands for a place without a row, and such a double click must leave the finder
        // open.
        w.dw_1.doubleclicked(100, 10, 0, {}); // on a heading or below the rows
        ASSERT_TRUE(w.isOpen());
        Desk::doubleClickCell(w.dw_1, 2, "yw_code");
        EXPECT_FALSE(w.isOpen());
    });
    press(list("w_list_xs"), "查找");
    EXPECT_FALSE(Message.StringParm.isEmpty());
    QString current;
    in<w_finder>([&](w_finder& w) {
        // An event triggered by name brings no row with it, so the finder has to take the current
        // one, which is set to 2 here.
        w.dw_1.SetRow(2);
        current = w.dw_1.GetItemString(2, "yw_code").text();
        w.dw_1.TriggerEvent("doubleclicked");
    });
    press(list("w_list_xs"), "查找");
    EXPECT_EQ(Message.StringParm.text(), current);
}

TEST_F(DocumentFinders, WorkOrdersAreReadByStatusAndPayment) {
    // Some texts end with a blank and some do not, and the choices have to find both. The plates
    // share their first character, so that a search by "A" or "B" splits the orders into two and
    // three.
    const struct {
        const char *number, *plate, *state, *payment, *kind;
    } orders[] = {{"W1", "粤A1", "未结算 ", "未付款 ", "报价"},
                  {"W2", "粤A2", "完工未结算", "已付部分款", "小修"},
                  {"W3", "粤B1", "完工已结算", "已付款 ", "小修"},
                  {"W4", "粤B2", "未完工未结算", "未结算", "小修"},
                  {"W5", "粤B3", "完工已结算", "已入账已付清 ", "小修"}};
    for (const auto& [number, plate, state, payment, kind] : orders)
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, cp, djzt, jsfs, xllb) values (?, ?, ?, ?, ?)",
                {number, plate, state, payment, kind});

    // One job with a group assigned makes W2 a dispatched order; the others have no jobs.
    execute("insert into HY_qxqp_wtd_repair_xiangmu (yw_code, xlz) values ('W2', '机修组')");

    for (const char* const object : {"d_jsd_main_grid", "dw_car_repair_wtd_main_grid_find"}) {
        SCOPED_TRACE(object);
        DataWindow caller(nullptr, object, {0, 0, 1000, 1000});
        in<w_query_wtd>([](w_query_wtd& w) {
            EXPECT_TRUE(w.sle_cp.hasFocus());
            // Only one part of the grids has this column. The orders stand from W5 down to W1, so
            // row 4 is W2 and row 1 is W5.
            if (w.dw_1.definition()->column("pgzt")) {
                EXPECT_EQ(w.dw_1.GetItemNumber(1, "pgzt"), 0);
                EXPECT_EQ(w.dw_1.GetItemNumber(4, "pgzt"), 1) << "dispatched";
            }
            // The whole text counts: the state of W4 ends with the full state of W2, yet the
            // second choice finds W2 alone. The fourth choice gathers the three that are not
            // settled.
            const char* const states[] = {"W1", "W2", "W5 W3", "W4 W2 W1", "W5 W4 W3 W2 W1"};
            for (long i = 1; i <= 5; ++i) {
                Desk::choose(w.ddlb_1, i);
                Desk::click(w.cb_5);
                EXPECT_EQ(shown(w.dw_1), states[i - 1]);
            }
            // The loop above ended on the choice of all states, so payment alone narrows the rows
            // here. This loop ends on all as well and leaves the way free for the next steps.
            const char* const payments[] = {"W1", "W4", "W2", "W5", "W3", "W5 W4 W3 W2 W1"};
            for (long i = 1; i <= 6; ++i) {
                Desk::choose(w.ddlb_2, i);
                Desk::click(w.cb_5);
                EXPECT_EQ(shown(w.dw_1), payments[i - 1]);
            }
            // Ticked, the box keeps quotations only, and W1 is the one order of that kind.
            Desk::click(w.cbx_1);
            EXPECT_EQ(shown(w.dw_1), "W1");
            // The conditions add up: the plates with B belong to W3, W4 and W5, none of them a
            // quotation. Once the tick is gone, those three appear.
            Desk::type(w.sle_cp, "b");
            EXPECT_EQ(shown(w.dw_1), "") << "no quotation";
            Desk::click(w.cbx_1);
            EXPECT_EQ(shown(w.dw_1), "W5 W4 W3");
            // The field now holds "b'". The quote is searched for like any character and must not
            // break the filter expression.
            Desk::type(w.sle_cp, "'");
            Desk::press(w.sle_cp, Qt::Key_Return);
            EXPECT_EQ(shown(w.dw_1), "");
            Desk::click(w.cb_2);
            EXPECT_TRUE(w.isOpen()) << "nothing to choose";
            w.sle_cp.Text("");
            Desk::type(w.sle_cp, "粤A");
            Desk::press(w.sle_cp, Qt::Key_Return);
            EXPECT_EQ(shown(w.dw_1), "W2 W1");
            // The newest order comes first, so one step down leads from W2 to W1.
            Desk::press(w.dw_1, Qt::Key_Down);
            Desk::press(w.dw_1, Qt::Key_Return);
            EXPECT_FALSE(w.isOpen());
        });
        OpenWithParm("w_query_wtd", str_query{object, &caller});
        EXPECT_EQ(Message.StringParm.text(), "W1");
        EXPECT_EQ(caller.GetItemString(caller.GetRow(), "yw_code").text(), "W1");
    }
}

TEST_F(DocumentFinders, AWorkOrderIsFoundByTheNumberOnItsForm) {
    // Gives each order two numbers, such as W1 and S1, to see which of them a grid is searched by.
    for (const char* const number : {"1", "2"})
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, jsd_id, djzt, jsfs) "
                "values (?, ?, '未结算', '未付款')",
                {"W" + QString(number), "S" + QString(number)});
    // Both numbers are typed in small letters. One grid stands here twice, because it must find
    // the order by either number.
    const std::pair<const char*, const char*> searches[] = {{"d_jsd_main_grid", "w1"},
                                                            {"dw_car_recevice_repair_main", "s1"},
                                                            {"dw_car_repair_wtd_main_grid_find", "s1"},
                                                            {"dw_car_repair_wtd_main_grid_find", "w1"},
                                                            {"d_pgd_main", "s1"}};
    for (const auto& [object, typed] : searches) {
        DataWindow caller(nullptr, object, {0, 0, 1000, 1000});
        in<w_query_wtd>([&](w_query_wtd& w) {
            Desk::type(w.sle_1, typed);
            EXPECT_EQ(shown(w.dw_1), "W1");
            Desk::click(w.cb_2);
        });
        OpenWithParm("w_query_wtd", str_query{object, &caller});
        EXPECT_EQ(caller.GetItemString(caller.GetRow(), "yw_code").text(), "W1") << object;
    }
}

// Cancelling must undo nothing and pass nothing on. The finder gets a sort and a filter of its
// own, opposite to those of the list, and the list is then expected exactly as it was.
TEST_F(DocumentFinders, CancelledLeaveRecordOrderAndFilter) {
    for (const char* const number : {"1", "2", "3", "4"}) {
        sale(number, 0);
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, cp, yw_date) values (?, ?, getdate())",
                {number, "粤a" + QString(number)});
    }
    for (const auto& [name, command] :
         {std::pair("w_list_wtd", "查找"), {"w_list_wtd", "定位"}, {"w_list_xs", "查找"}, {"w_list_xs", "定位"}}) {
        SCOPED_TRACE(std::string(name) + command);
        w_document_list& documents = list(name);
        documents.dw_main.SetSort("yw_code A");
        documents.dw_main.Sort();
        // Hides record 2, which leaves 1, 3 and 4. The second visible row, clicked next, is
        // therefore record 3.
        documents.dw_main.limitRows({"没有 2", "yw_code <> '2'"});
        Desk::clickCell(documents.dw_main, 2, "yw_code");
        in<Window>([](Window& w) {
            // Looked up by type, since the same steps serve finders of different classes.
            auto& grid = *w.findChild<datawin_base*>();
            grid.SetSort("yw_code D");
            grid.Sort();
            if (auto* const orders = dynamic_cast<w_query_wtd*>(&w)) {
                // The plates were stored with a small "a", so this also shows that the case of the
                // letters does not matter.
                Desk::type(orders->sle_cp, "A4");
                EXPECT_EQ(shown(grid), "4") << "while it is typed, in any letters";
            }
            // Hides the very record that is current in the list. If the two grids shared their
            // filter, the list would lose it.
            grid.limitRows({"", "yw_code <> '3'"});
            Desk::press(w, Qt::Key_Escape);
        });
        press(documents, command);
        EXPECT_EQ(shown(documents.dw_main), "1 3 4");
        EXPECT_EQ(documents.item("yw_code").text(), "3");
        EXPECT_TRUE(documents.dw_main.findChild<FilterNotice*>());
        // The next round needs a list opened anew, without the sort and filter of this one.
        documents.ue_close();
    }
}

TEST_F(DocumentFinders, ASaleIsAnsweredWithItsCustomer) {
    sale("XS001", 0);
    sale("XS002", 400);
    in<w_query_xs_select>([](w_query_xs_select& w) {
        EXPECT_EQ(w.dw_1.RowCount(), 2) << "however old";
        // Registered inside the steps of the finder, for the window that its print button opens
        // next.
        Desk::inNextWindow([](Window& preview) { EXPECT_EQ(preview.ClassName(), "w_printtool"); });
        Desk::click(w.cb_4);
        // No sale has an empty number, so the grid becomes empty. Choosing must then leave the
        // window open instead of answering nothing.
        w.dw_1.SetFilter("yw_code = ''");
        w.dw_1.Filter();
        Desk::click(w.cb_2);
        ASSERT_TRUE(w.isOpen());
        w.dw_1.SetFilter("");
        w.dw_1.Filter();
        Desk::clickCell(w.dw_1, 2, "yw_code");
        Desk::press(w.dw_1, Qt::Key_Return);
    });
    press(list("w_list_xs"), "选单");
    // Number and customer come as one string with nothing between them. The list itself stands on
    // the sale by its number alone.
    EXPECT_EQ(Message.StringParm.text(), "XS002宋佳");
    EXPECT_EQ(list("w_list_xs").item("yw_code").text(), "XS002");
}
} // namespace

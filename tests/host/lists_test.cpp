/*
 * Drives the office's windows as a user would and checks what the grids, message boxes and
 * database tables hold afterwards. A test writes rows by SQL, opens a list, presses a toolbar
 * caption and compares the result. Answers to boxes and handlers for modal windows have to be
 * queued before the click that raises them, since that click does not return until the dialog is
 * done. The fixtures share the global connection sqlca, and the expected dates rest on a test day
 * of 2017-01-06. The later tests turn to user accounts, rights, the letterhead and two connections
 * on one database file.
 */
#include "common/books/books.h"
#include "common/globals.h"
#include "groundwork/cards/w_base_parent_input.h"
#include "groundwork/grids/filternotice.h"
#include "host/lists/w_document_list.h"
#include "host/office/w_user_rights.h"
#include "host/office/w_users.h"
#include "host/sample/sample.h"
#include "ledger/ledgers/w_detail_ledger.h"
#include "ledger/ledgers/w_general_ledger.h"
#include "runtime/database/installation.h"
#include "runtime/values/textfile.h"
#include "tests/support/books.h"
#include "tests/support/office.h"
#include "workshop/framework/win_query.h"
#include "workshop/framework/win_query_condition.h"
#include "workshop/receipts/w_fk.h"
#include "workshop/repair/w_jsd_main.h"
#include "workshop/repair/w_jsd_sh.h"

#include <QAbstractButton>
#include <QLabel>
#include <QScrollBar>
#include <QTemporaryDir>

// Adds to Office the few steps that nearly all list tests share: open a list, press a toolbar
// button, pay in the dialog, write a sale and read its state. The helpers are static and keep
// nothing between calls, so what a test builds up is in the database and in the open windows.
class DocumentLists : public Office {
protected:
    // The cast is unchecked, so name has to be a window derived from w_document_list; w_users, for
    // one, is fetched with its own cast instead. For a list that is already open, Open brings the
    // present window back, so a test that wants a fresh one calls ue_close first.
    static w_document_list& open(const char* name) {
        Open(name);
        return *static_cast<w_document_list*>(openWindow(name));
    }
    // ASSERT_TRUE leaves just this function when the button is missing; the test itself goes on
    // and fails at its next expectation. The caption in the message tells which press it was.
    // settle lets pending events run, so that callers can look at the grid at once.
    static void press(w_base_template& list, const char* caption) {
        ASSERT_TRUE(list.dw_toolbar.button(caption)) << caption;
        list.dw_toolbar.button(caption)->click();
        Desk::settle();
    }
    // Call it before the press that opens the payment dialog: it merely registers what is to
    // happen there. The lambda copies the pointer, not the text, so amount must still exist when
    // the dialog opens, as string literals do. The answer is queued before 确定 is clicked, because
    // the box appears during that click.
    static void takeMoney(const char* amount) {
        Desk::inNextWindow([=](Window& dialog) {
            auto& form = *dialog.findChild<u_dw*>();
            Desk::enter(form, 1, "bcsk", amount);
            Desk::enter(form, 1, "rzfangshi", "现金");
            Desk::answer(1);
            for (auto* button : dialog.findChildren<QPushButton*>())
                if (button->text().contains("确定"))
                    button->click();
        });
    }
    // The state zt is left out, as for a sale nobody has paid yet, and the date is the present
    // moment, which keeps the sale among the recent ones that a list shows on opening.
    static void sale(const char* number, const Decimal& total) {
        execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, rq, khmc, cp, zje) "
                "values (?, getdate(), '宋佳', '粤A1', ?)",
                {number, total});
    }
    // Reads the stored state past the list, so that a test can tell a change in the database from
    // one that is merely shown in the grid.
    static QString state(const char* number) {
        return value("select zt from HY_qxqp_qipei_XS_outstore_main where yw_code = ?", {number}).toString().text();
    }
};

TEST_F(DocumentLists, RefreshingBringsBackWhatAFinderLeftOut) {
    sale("XS1", 10);
    sale("XS2", 20);
    w_document_list& list = open("w_list_xs");
    Desk::clickCell(list.dw_main, 1, "yw_code");
    // With this filter one row of two is left. XS3 then arrives, and reload reads it but keeps the
    // filter, so the count stays 1. 刷新 lifts the filter too: 3 rows, with XS2 still current. F5
    // has to do the same as the button, which the fourth sale shows.
    list.dw_main.SetFilter("yw_code = 'XS2'");
    list.dw_main.Filter();
    sale("XS3", 30);
    list.reload();
    EXPECT_EQ(list.dw_main.RowCount(), 1);
    press(list, "刷新");
    EXPECT_EQ(list.dw_main.RowCount(), 3);
    EXPECT_EQ(list.item("yw_code").text(), "XS2");
    sale("XS4", 40);
    Desk::press(list, Qt::Key_F5);
    EXPECT_EQ(list.dw_main.RowCount(), 4);
}

// Another program leaves the states empty, and a window that is withheld from the menu opens from no button either.
TEST_F(DocumentLists, ShowEveryWorkOrderAndOnlyWhatIsAllowed) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code) values ('WX1')");
    // A row in safe_menu_right takes a right away; it does not grant one. With w_jsd_main withheld
    // from wf, the button 付款单 that would open that window is missing, while 收款 remains. The order
    // above has no state at all and must still be listed.
    execute("insert into safe_menu_right (menu_id, user_id) values ('w_jsd_main', 'wf')");
    w_document_list& list = open("w_list_wtd");
    EXPECT_EQ(list.dw_main.RowCount(), 1);
    EXPECT_TRUE(list.dw_toolbar.button("收款"));
    EXPECT_FALSE(list.dw_toolbar.button("付款单"));
}

TEST_F(DocumentLists, AConditionForADayMeansAllItsHours) {
    sale("XS1", 10);
    // There is no where clause, so this must run before XS2 is written. XS1 then lies one second
    // before midnight of the day before, and XS2 lies at some hour of today. A comparison with
    // bare midnight would miss XS2, and one that is too wide would take in XS1.
    execute("update HY_qxqp_qipei_XS_outstore_main set rq = '2017-01-05 23:59:59'");
    sale("XS2", 20);
    w_document_list& list = open("w_list_xs");
    // The handlers are nested in the order in which the windows open: the outer one runs in the
    // query window and registers the inner one before cb_query opens the window for conditions.
    // Registered side by side, they would not be tied to the window that each casts to.
    Desk::inNextWindow([](Window& dialog) {
        Desk::inNextWindow([](Window& window) {
            auto& conditions = static_cast<win_query_condition&>(window);
            Desk::click(conditions.cb_add);
            // Picks the field of the condition by keyboard: Space opens the choice, two steps down
            // reach 日期 and Return takes it. The expectation below stops a changed order of fields
            // from going unnoticed.
            for (const int key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Down, Qt::Key_Return})
                Desk::press(conditions.dw_1, key);
            EXPECT_EQ(conditions.dw_1.GetItemString(1, "ctqu_help_context").text(), "日期");
            // Month 13 does not exist, so the first OK is refused with a box, and the window must
            // stay open for the second attempt. 今天 is accepted in place of a date and is turned
            // into 2017-01-06, as the notice on the list shows later.
            Desk::enter(conditions.dw_1, 1, "cstr", "2017.13.6");
            Desk::answer(1);
            Desk::click(conditions.cb_ok);
            EXPECT_TRUE(Desk::lastBox().text.contains("不是日期"));
            Desk::enter(conditions.dw_1, 1, "cstr", "今天");
            Desk::click(conditions.cb_ok);
        });
        Desk::click(static_cast<win_query&>(dialog).cb_query);
    });
    press(list, "定位");
    ASSERT_EQ(list.dw_main.RowCount(), 1);
    EXPECT_EQ(list.item("yw_code").text(), "XS2");

    // The list says what it leaves out, and brings it back, also for who looks among all documents.
    const auto notice = [&] { return list.dw_main.findChild<FilterNotice*>(); };
    // The lambda searches the grid anew at each call, since the notice is gone once the conditions
    // are lifted and comes back as soon as there are conditions again. A pointer kept from an
    // earlier call could not be relied on after that.
    ASSERT_TRUE(notice());
    EXPECT_EQ(notice()->findChild<QLabel*>()->text(), "已过滤：日期 等于 2017-01-06");
    notice()->findChild<QPushButton*>()->click();
    Desk::settle();
    EXPECT_EQ(list.dw_main.RowCount(), 2);
    EXPECT_FALSE(notice());

    // Nothing is entered this time: the window for conditions still holds the one for today, so OK
    // alone brings the list back to one row.
    Desk::inNextWindow([](Window& dialog) { // the same condition again
        Desk::inNextWindow([](Window& window) { Desk::click(static_cast<win_query_condition&>(window).cb_ok); });
        Desk::click(static_cast<win_query&>(dialog).cb_query);
    });
    press(list, "定位");
    EXPECT_EQ(list.dw_main.RowCount(), 1);
    ASSERT_TRUE(notice());
    // While the finder is open the list offers both documents, so that one outside the condition
    // can be found as well. Escape gives the search up, and the count has to fall back from 2 to
    // 1.
    Desk::inNextWindow([&](Window& finder) {
        EXPECT_EQ(list.dw_main.RowCount(), 2);
        Desk::press(finder, Qt::Key_Escape);
    });
    press(list, "查找");
    EXPECT_EQ(list.dw_main.RowCount(), 1) << "given up, the conditions are in force again";
    EXPECT_TRUE(notice());

    // A second condition, on the rows, is named beside the first; one click lifts both.
    list.dw_main.limitRows({"单号 等于 XS2", "yw_code = 'XS2'"});
    EXPECT_EQ(notice()->findChild<QLabel*>()->text(), "已过滤：日期 等于 2017-01-06，单号 等于 XS2");
    // The notice has to begin below the last pixel of the viewport. If it lay over the grid, it
    // would cover the bottom row.
    EXPECT_GT(notice()->y(), list.dw_main.viewport()->geometry().bottom());
    notice()->findChild<QPushButton*>()->click();
    Desk::settle();
    EXPECT_EQ(list.dw_main.RowCount(), 2);
    EXPECT_FALSE(notice());
}

TEST_F(DocumentLists, ServicesAroundInsurancesAreFoundAgain) {
    // The second record has a null 代办编号, so a list that finds its records again by that number
    // alone would lose it. The steps below edit such a record and look for it afterwards.
    for (const Any& number : {Any("DB-1"), Any()}) // other programs may leave it out
        execute("insert into Car_daiban_baoxian_info (代办编号, 客户名称, 保险单号) values (?, '张三', 'P1')",
                {number});
    w_document_list& list = open("w_list_dxbx");
    // Queues the steps for the card and then presses the command that opens it. Both lambdas that
    // pass steps on by copy are needed, as the handler runs inside press, and the cast expects
    // that the command opens a card derived from w_base_parent_input.
    const auto onCard = [&](const char* command, const std::function<void(w_base_parent_input&)>& steps) {
        Desk::inNextWindow([=](Window& card) { steps(static_cast<w_base_parent_input&>(card)); });
        press(list, command);
    };
    const auto save = [](w_base_parent_input& card) {
        Desk::answer(2); // not printed
        Desk::click(card.cb_save);
    };
    onCard("新增", [&](w_base_parent_input& card) {
        card.dw_1.SetItem(1, "客户名称", "李四");
        card.dw_1.SetItem(1, "保险单号", "P3");
        save(card);
        Desk::click(card.cb_exit);
    });
    // After the card is closed the new record must be current in the list, so that a following
    // command applies to what was just entered.
    EXPECT_EQ(list.item("客户名称").text(), "李四");
    Desk::clickCell(list.dw_main, 2, "客户名称");
    onCard("修改", [&](w_base_parent_input& card) {
        Desk::enter(card.dw_1, 1, "备注", "年审");
        save(card);
    });
    // The remark must have reached the record without a number: the query asks for the 代办编号 of the
    // row marked 年审 and gets nothing. Had the save gone to the other record, DB-1 would stand
    // here.
    EXPECT_EQ(row("Car_daiban_baoxian_info", "代办编号", "备注 = '年审'"), "");
    EXPECT_EQ(list.item("备注").text(), "年审");
    onCard("查看", [](w_base_parent_input& card) { EXPECT_FALSE(card.cb_save.Visible()); });
    Desk::inNextWindow([](Window& preview) { EXPECT_EQ(preview.ClassName(), "w_printtool"); });
    press(list, "打印");
}

// What is old and paid stays out of a list until somebody looks for it.
TEST_F(DocumentLists, LongListsOpenOnWhatHasItsWayToGo) {
    // Both lists run through the same steps, with the names of their table and columns as data.
    // The two paid words differ, and the blank at the end of 已付款 belongs to the stored value;
    // without it the text would be another one.
    const struct {
        const char *name, *table, *party, *date, *state, *paid, *command;
    } lists[] = {{"w_list_wtd", "HY_qxqp_wtd_repair_main", "cz", "yw_date", "jsfs", "已付款 ", "收款"},
                 {"w_list_xs", "HY_qxqp_qipei_XS_outstore_main", "khmc", "rq", "zt", "付讫", "收款"}};
    for (const auto& [name, table, party, date, state, paid, command] : lists) {
        SCOPED_TRACE(name);
        // Table and column names cannot be bound as parameters and are put into the text, while
        // the values are bound. An empty day is stored as null, not as an empty text, to get a
        // document without a date.
        const auto write = [&](const char* number, const char* day, const Any& word) {
            execute(QString("insert into %1 (yw_code, %2, %3, %4, zje) values (?, '宋佳', ?, ?, 80)")
                        .arg(table, party, date, state),
                    {number, *day ? Any(DateTime(String(day))) : Any(), word});
        };
        // A paid document of December 2016 is less than a year old on the test day. Nothing is
        // held back, so there must be no notice either. The list is closed afterwards because the
        // rows below have to be there when it opens.
        write("new", "2016-12-01 10:00:00", paid);
        EXPECT_FALSE(open(name).dw_main.findChild<FilterNotice*>()) << "nothing is old";
        open(name).ue_close();
        write("owed", "2014-01-01 10:00:00", "未付款");
        write("blank", "2014-01-02 10:00:00", Null);
        write("dateless", "", paid);
        write("old", "2014-01-03 10:00:00", paid);

        w_document_list& list = open(name);
        const auto notice = [&] { return list.dw_main.findChild<FilterNotice*>(); };
        ASSERT_TRUE(notice());
        EXPECT_EQ(notice()->findChild<QLabel*>()->text(), "已过滤：最近一年和未付清的");
        // Of five documents four are shown: new is recent, owed is unpaid, blank has no state and
        // dateless has no date. Just old is left out, since it is paid and more than a year old.
        // What cannot be judged for lack of a value stays visible.
        EXPECT_EQ(list.dw_main.RowCount(), 4);

        list.dw_main.ScrollToRow(list.dw_main.Find("yw_code = 'owed'", 1, 4));
        // A repair order is brought into the state in which it can be collected. In the pass for
        // sales this touches nothing but the orders left by the first pass.
        execute(QString("update %1 set djzt = '完工未结算'").arg("HY_qxqp_wtd_repair_main"));
        takeMoney("80");
        press(list, command);
        // By now owed is old and paid, so the rule for opening would drop it. Reading again must
        // keep it, as the user is still standing on it; hence the count stays at 4.
        list.ue_retrieve();
        EXPECT_EQ(list.item("yw_code").text(), "owed") << "stays, though it is paid now";
        EXPECT_EQ(list.dw_main.RowCount(), 4);

        for (const char* const search : {"查找", "定位"}) {
            Desk::inNextWindow([&](Window& finder) {
                // While a finder is open, the fifth document has to be read as well. The sum
                // includes rows that a filter holds back, so it does not matter whether a row is
                // shown or merely loaded. Giving up leads back to 4 rows and to the same document.
                EXPECT_EQ(list.dw_main.RowCount() + list.dw_main.FilteredCount(), 5) << search;
                Desk::press(finder, Qt::Key_Escape);
            });
            press(list, search);
            EXPECT_EQ(list.dw_main.RowCount(), 4) << search;
            EXPECT_EQ(list.item("yw_code").text(), "owed");
        }
        // One click on the notice shows the fifth document for good: the reading after it must not
        // bring the limit of one year back.
        notice()->findChild<QPushButton*>()->click();
        Desk::settle();
        EXPECT_EQ(list.dw_main.RowCount(), 5);
        list.ue_retrieve();
        EXPECT_EQ(list.dw_main.RowCount(), 5) << "the choice stays";
        EXPECT_FALSE(notice());
    }
}

// Other programs may leave out what it comes to, and what a line of it does.
TEST_F(DocumentLists, ADocumentWithoutATotalIsBilledAndPaidAtItsLines) {
    // The field lines is the head of an insert statement, cut off where the two numbers belong. A
    // minus at its end turns the first number negative, as returned goods are stored in
    // qp_danju_mx. An empty paper means that no printed bill is compared.
    const struct {
        const char *name, *command, *table, *lines, *paper;
    } documents[] = {{"w_list_wtd", "收款", "HY_qxqp_wtd_repair_main",
                      "hy_qxqp_car_repair_part (yw_code, sl, ssj) values ('D1', ", "dw_repair_check_jsd_print5"},
                     {"w_list_wtd", "收款", "HY_qxqp_wtd_repair_main",
                      "HY_qxqp_wtd_repair_xiangmu (yw_code, xlf, zk) values ('D1', ", "dw_repair_check_jsd_print5"},
                     {"w_list_wtd", "收款", "HY_qxqp_wtd_repair_main",
                      "HY_qxqp_wtd_repair_otherfree (yw_code, je, zk) values ('D1', ", "dw_repair_check_jsd_print5"},
                     {"w_list_xs", "收款", "HY_qxqp_qipei_XS_outstore_main",
                      "qp_danju_mx (yw_code, lb, sl, dj) values ('D1', 'xs', ", "r_xs_mx"},
                     {"w_list_xsth", "退款", "HY_qxqp_qipei_XS_tuihuo_main",
                      "qp_danju_mx (yw_code, lb, sl, dj) values ('D1', 'xsth', -", ""},
                     {"w_list_cgth", "收款", "HY_qxqp_qipei_JH_Cancel_main",
                      "qp_danju_mx (yw_code, lb, sl, dj) values ('D1', 'jhth', -", ""}};
    for (const auto& [name, command, table, lines, paper] : documents) {
        SCOPED_TRACE(lines);
        execute(QString("insert into %1 (yw_code) values ('D1')").arg(table));
        // The insurance pays this.
        execute("insert into HY_qxqp_wtd_repair_xiangmu (yw_code, xlf, wxnature) values ('D1', 200, '保险')");
        w_document_list& list = open(name);
        // At this point the document has no lines but the one of 200 that the insurance pays. That
        // one must not count as an amount due from the customer, so the command has to answer that
        // there is no amount yet.
        Desk::answer(1);
        press(list, command);
        EXPECT_TRUE(Desk::lastBox().text.contains("还没有金额"));

        for (const char* const quantity : {"3, 10.25)", "1, 5)"})
            execute(QString("insert into %1%2").arg(lines, quantity));
        Decimal due = 0;
        // The dialog is opened just to read the total it offers. It is copied out while the window
        // exists, and Escape leaves the document unpaid for the comparison with the bill.
        Desk::inNextWindow([&](Window& window) {
            auto& dialog = static_cast<w_fk&>(window);
            due = dialog.dw_1.GetItemDecimal(1, dialog.form.total);
            Desk::press(dialog, Qt::Key_Escape);
        });
        press(list, command);
        // The two lines come to 3 × 10.25 + 1 × 5 = 35.75. For a return the first factor is
        // negative in both lines, which gives -35.75. For labour and other fees the second factor
        // is zk. If the insurance's 200 were counted, the sum would be 235.75.
        EXPECT_EQ(due, Decimal(QString(lines).endsWith('-') ? "-35.75" : "35.75"));
        if (*paper) {
            DataStore bill(paper);
            bill.SetTransObject(sqlca);
            bill.Retrieve("D1");
            EXPECT_EQ(bill.at(1, "total").toDecimal(), due);
            execute(QString("update %1 set zje = 30").arg(table));
            bill.Retrieve("D1");
            EXPECT_EQ(bill.at(1, "total").toDecimal(), 30) << "what is paid, though the lines come to more";
        }
        // The next document is called D1 as well, so header and lines have to go. The part of
        // lines before its first blank is the table name, for example qp_danju_mx.
        execute(QString("delete from ") + table);
        execute("delete from " + QString(lines).section(' ', 0, 0));
    }
}

// Nothing would tell that it is paid.
TEST_F(DocumentLists, ADocumentWithoutANumberIsntPaid) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, zje) values (' ', 100)");
    Desk::answer(1);
    press(open("w_list_wtd"), "收款");
    EXPECT_TRUE(Desk::lastBox().text.contains("没有单号"));
}

// Both sales are paid and from 2014, so the list opens with no row. A search that looked through
// the shown rows alone could not find anything here.
TEST_F(DocumentLists, AListWithoutRecentDocumentsIsSearchedToo) {
    for (const char* const number : {"XS1", "XS2"})
        execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, rq, zt) values (?, '2014-01-01', '付讫')",
                {number});
    Open("w_main");
    w_document_list& list = open("w_list_xs");
    Desk::settle();
    EXPECT_EQ(list.dw_main.RowCount(), 0);
    Desk::press(list.dw_main, Qt::Key_F, Qt::ControlModifier);
    Window* const search = openWindow("w_lookup");
    ASSERT_TRUE(search);
    // XS3 does not exist: the box is answered and the list must stay as empty as before, without
    // revealing the old documents. Backspace and 2 then turn the text into XS2, which brings both
    // documents in, with the found one current.
    Desk::type(*search, "XS3");
    Desk::answer(1);
    Desk::press(*search, Qt::Key_Return);
    EXPECT_EQ(list.dw_main.RowCount(), 0) << "nothing was found";
    Desk::press(*search, Qt::Key_Backspace);
    Desk::type(*search, "2");
    Desk::press(*search, Qt::Key_Return); // the first row
    EXPECT_EQ(list.item("yw_code").text(), "XS2");
    EXPECT_EQ(list.dw_main.RowCount(), 2);
}

// The next command is for the same document, or for none when it is gone.
TEST_F(DocumentLists, AColleagueDoesNotMoveWhoStandsInALongList) {
    // The empty text stands for the button 刷新; the other two open a finder, which reads the list
    // anew as well. In all three cases the current document has to survive the reading.
    for (const char* const search : {"", "查找", "定位"}) {
        SCOPED_TRACE(search);
        execute("delete from HY_qxqp_wtd_repair_main where 1 = 1");
        for (const char* const number : {"1", "2", "3", "4", "5"})
            execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, jsfs) values (?, '2014-01-01', '未付款')",
                    {number});
        w_document_list& list = open("w_list_wtd");
        // In a finder the last row is chosen before it is given up with Escape. If that choice
        // leaked into the list, the current order would be 1 instead of 3.
        const auto readAnew = [&] {
            if (*search)
                Desk::inNextWindow([](Window& finder) {
                    Desk::press(*finder.findChild<datawin_base*>(), Qt::Key_End, Qt::ControlModifier);
                    Desk::press(finder, Qt::Key_Escape);
                });
            press(list, *search ? search : "刷新");
        };
        Desk::clickCell(list.dw_main, 3, "yw_code"); // of 5 4 3 2 1
        execute("update HY_qxqp_wtd_repair_main set jsfs = '已付清' where yw_code = '3'");
        readAnew();
        EXPECT_EQ(list.item("yw_code").text(), "3") << "paid";
        execute("delete from HY_qxqp_wtd_repair_main where yw_code = '3'");
        // With order 3 deleted, four rows are left, and none may be current. A neighbour that
        // slipped into its place would be collected by the next 收款 without anybody having chosen
        // it; instead the user is asked to select a row.
        readAnew();
        EXPECT_EQ(list.dw_main.RowCount(), 4);
        Desk::answer(1);
        press(list, "收款");
        EXPECT_EQ(Desk::lastBox().text, "请先选择一行。") << "deleted";
        list.ue_close();
    }
}

// For a document that needs it; whatever opens is left again, but for the company that a chooser answers.
TEST_F(DocumentLists, EveryCommandRuns) {
    // The sample supplies rows for the lists, but the test still needs a record for the insurance
    // services, as the loop insists on at least one row in each list whose commands it runs.
    addSample(sqlca);
    execute("insert into Car_daiban_baoxian_info (代办编号, 客户名称) values ('DB-1', '张三')");
    Open("w_main");
    // Some commands first open a popup menu instead of a window. The key is the list's title
    // followed by the caption, and the value is the entry to choose.
    const std::map<QString, QString> menus = {{"维修委托单打印", "领料单"}, {"配件库存交易历史", "进货历史"}};
    std::vector<QString> names;
    std::ranges::copy_if(windowNames(), std::back_inserter(names),
                         [](const QString& name) { return name.startsWith("w_list_"); });
    // The lists are found by the prefix of their window name, so a new one is tested without a
    // change here. The lower bound keeps the loop from passing because it found hardly any names.
    EXPECT_GT(names.size(), 10u);
    for (const QString& name : names) {
        w_document_list& list = open(name.toUtf8());
        for (const auto& command : list.kind.commands) {
            SCOPED_TRACE((name + command.caption).toStdString());
            ASSERT_TRUE(list.dw_toolbar.button(command.caption));
            ASSERT_GT(list.dw_main.RowCount(), 0);
            // Inside this loop the name hides the fixture's open: it looks for the first row whose
            // state contains neither 付 nor 入账已. Null is turned into an empty text first, as it
            // would spoil the comparison. A list without that column takes its first row.
            const auto open = [&](const char* state) {
                const QString paid = list.dw_main.definition()->column(state)
                                         ? QString("pos(if(isnull(%1), '', %1), '付') + pos(if(isnull(%1), '', %1), "
                                                   "'入账已') = 0")
                                               .arg(state)
                                         : "1 = 1";
                return list.dw_main.Find(paid, 1, list.dw_main.RowCount());
            };
            list.dw_main.ScrollToRow(open(name == "w_list_wtd" ? "jsfs" : "zt"));
            const bool isCompany = command.caption.endsWith("公司");
            // The command asks with a menu, for choosing or clearing, when the document already
            // has a company. Without one it opens the chooser at once, so a queued choice would
            // have no menu to answer.
            if (isCompany && !list.item("dw").isEmpty())
                Desk::chooseFromMenu("选择");
            // The kind must be known before the command runs, so a window is created without being
            // opened. A modal one needs its handler beforehand, because press does not return
            // until it closes; another kind stays open after press and is closed there.
            const bool isModal = createWindow(command.window)->kind() == Window::Response;
            if (const auto menu = menus.find(list.kind.title + command.caption); menu != menus.end())
                Desk::chooseFromMenu(menu->second);
            QString opened;
            String company;
            if (isModal)
                Desk::inNextWindow([&](Window& window) {
                    opened = window.ClassName();
                    if (!isCompany)
                        return Desk::press(window, Qt::Key_Escape);
                    // The chooser for companies is the one dialog that is answered instead of
                    // given up. The name in its last row is noted before Return closes the window,
                    // to be compared with dw in the list afterwards.
                    u_dw& companies = *window.findChild<u_dw*>();
                    company = companies.GetItemString(companies.RowCount(), "mc");
                    Desk::clickCell(companies, companies.RowCount(), "mc");
                    Desk::press(companies, Qt::Key_Return);
                });
            press(list, command.caption.toUtf8());
            if (!isModal && openWindow(command.window)) {
                opened = command.window;
                Close(*openWindow(command.window));
            }
            // An empty name means that the command opened nothing, or a window other than the one
            // it announces.
            EXPECT_FALSE(opened.isEmpty());
            EXPECT_TRUE(!isCompany || list.item("dw") == company) << list.item("dw").text().toStdString();
        }
        list.ue_close();
    }
}

// Another part, another price, also while the strip with the last one is still there.
TEST_F(DocumentLists, HelpShowsWhatItIsAskedForNow) {
    for (const char* const part : {"0001", "0002"})
        execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, pjmc, ck) values (?, ?, '主仓库')", {part, part});
    w_document_list& stock = open("w_list_kc");
    // The strip with the price stays open between the two passes. In the second one it must start
    // with 0002, so an open window has to take over the new text instead of merely being brought
    // to the front.
    for (const char* const part : {"0001", "0002"}) {
        Desk::clickCell(stock.dw_main, stock.dw_main.Find(QString("pjbm = '%1'").arg(part), 1, 2), "pjbm");
        press(stock, "看价格");
        EXPECT_TRUE(openWindow("w_message_free")->findChild<StaticText*>()->Text().text().startsWith(part));
    }
    // The empty label goes with a condition that is in force nonetheless: one row is left. Escape
    // in the choice of warehouses must neither lift nor replace it.
    stock.dw_main.limitRows({"", "pjbm = '0001'"});
    Desk::inNextWindow([](Window& dialog) { Desk::press(dialog, Qt::Key_Escape); });
    press(stock, "选仓库");
    EXPECT_EQ(stock.dw_main.RowCount(), 1) << "given up, it changes nothing";
}

TEST_F(DocumentLists, EachPrintHasItsOwnLines) {
    sale("XS1", 10);
    for (const char* part : {"P1", "P2"})
        execute("insert into qp_danju_mx (lb, yw_code, pjbm, sl, dj) values ('xs', 'XS1', ?, 1, 5)", {part});
    // gi_rowcount is a global that the printing shares. It is set to a wrong number on purpose:
    // when the print window opens it must have been set to the 2 lines of XS1, otherwise the paper
    // would be laid out for 30.
    gi_rowcount = 30; // of another document
    w_document_list& list = open("w_list_xs");
    Desk::inNextWindow([](Window&) { EXPECT_EQ(gi_rowcount, 2); });
    press(list, "打印");
}

TEST_F(DocumentLists, NothingIsDoneToADocumentThatAColleagueDeleted) {
    sale("XS1", 10);
    w_document_list& list = open("w_list_xs");
    // The list was read before the deletion and still shows XS1. The first command has to notice
    // it and say so, which is why the first box is checked and not the last. The row then leaves
    // the grid, and the second command finds no document.
    execute("delete from HY_qxqp_qipei_XS_outstore_main where yw_code = 'XS1'");
    for (const char* command : {"收款", "打印"}) {
        Desk::answer(1);
        press(list, command);
    }
    EXPECT_TRUE(Desk::boxes().front().text.contains("已不存在"));
    EXPECT_EQ(list.dw_main.RowCount(), 0);
}

TEST_F(DocumentLists, MoneyForASaleIsTakenOnce) {
    sale("XS1", Decimal("80.00"));
    w_document_list& list = open("w_list_xs");
    takeMoney("80");
    press(list, "收款");
    // The state is compared twice, in the table and in the grid, because the list has to show the
    // payment without being refreshed by the user.
    EXPECT_EQ(state("XS1"), "已入账已付清");
    EXPECT_EQ(list.item("zt").text(), "已入账已付清");

    // The second attempt must end in a box and not in the payment dialog. The count of 1 in
    // HY_qxqp_repair_jiesuan_main shows that the sale was booked a single time.
    Desk::answer(1);
    press(list, "收款");
    EXPECT_EQ(Desk::lastBox().text, isPaidOff(Books::customers));
    EXPECT_EQ(count("HY_qxqp_repair_jiesuan_main where yw_code = 'XS1'"), 1);
}

TEST_F(DocumentLists, SayWhyNothingIsPaidWithoutTheDatabase) {
    sale("XS1", 80);
    w_document_list& list = open("w_list_xs");
    // The connection is cut after the list was read, so the row is still on screen and the failure
    // falls into the command itself. It must be reported as a database error and not, say, as a
    // document that no longer exists.
    sqlca.Disconnect();
    Desk::answer(1);
    press(list, "收款");
    EXPECT_EQ(Desk::lastBox().caption, "数据库错误");
}

TEST_F(DocumentLists, EachDocumentIsPaidByKeyboardAlone) {
    // One row for each kind of document that moves money. Repair orders keep their state in jsfs
    // with a paid word of their own, the other four in zt; the party is a customer or, for
    // purchases, a supplier.
    const struct {
        const char *list, *command, *table, *party, *state, *paid;
    } documents[] = {
        {"w_list_wtd", "收款", "HY_qxqp_wtd_repair_main", "cz", "jsfs", "已付清"},
        {"w_list_xs", "收款", "HY_qxqp_qipei_XS_outstore_main", "khmc", "zt", "已入账已付清"},
        {"w_list_xsth", "退款", "HY_qxqp_qipei_XS_tuihuo_main", "khmc", "zt", "已入账已付清"},
        {"w_list_cgjh", "付款", "HY_qxqp_qipei_JH_Stock_main", "gys_name", "zt", "已入账已付清"},
        {"w_list_cgth", "收款", "HY_qxqp_qipei_JH_Cancel_main", "gys_name", "zt", "已入账已付清"},
    };
    for (const auto& [name, command, table, party, state, paid] : documents) {
        SCOPED_TRACE(name);
        execute(QString("insert into %1 (yw_code, %2, zje) values (?, '宋佳', 80)").arg(table, party), {name});
        if (QString(state) == "jsfs")
            execute(QString("update %1 set jsfs = '未付款', djzt = '完工未结算'").arg(table));
        w_document_list& list = open(name);
        // Tab is pressed until the button has the focus. The limit of 30 ends the loop when the
        // button cannot be reached by keyboard, and the Return below then fails to open the
        // dialog.
        for (int i = 0; i < 30 && !list.dw_toolbar.button(command)->hasFocus(); ++i)
            Desk::press(list, Qt::Key_Tab);
        Desk::inNextWindow([](Window& dialog) {
            typePayment(dialog, "80");
            Desk::answer(1);
            Desk::press(dialog, Qt::Key_Return);
        });
        Desk::press(list, Qt::Key_Return);
        // Checked in the grid and again in the table. The select needs no condition, because this
        // document is the sole one in its table.
        EXPECT_EQ(list.item(state).text(), paid);
        EXPECT_EQ(value(QString("select %1 from %2").arg(state, table)).toString().text(), paid);
    }
}

TEST_F(DocumentLists, TheRestOfARepairIsLeftToItsCustomer) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, cp, jsfs, djzt, zje) "
            "values ('WX1', getdate(), '宋佳', '粤A1', '未付款', '完工未结算', 100)");
    for (const char* const plate : {"粤A2", "粤A1"}) // a namesake first
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, mc) values (?, '宋佳', ?)",
                {plate, plate});
    w_document_list& list = open("w_list_wtd");
    // 30 of 100 leaves a rest of 70, which is owed by a customer on file. Two customers are called
    // 宋佳, so the plate on the order has to decide: 粤A1 is right although 粤A2 was written first.
    takeMoney("30");
    press(list, "收款");
    EXPECT_EQ(list.item("jsfs").text(), "已付部分款");
    EXPECT_EQ(value("select khcode from HY_qxqp_repair_jiesuan_main").toString().text(), "粤A1");
}

// The journal of an earlier month may be printed already. A sale stands on its own day.
TEST_F(DocumentLists, MoneyForARepairStandsOnTheDayItIsTaken) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, cp, jsfs, djzt, zje) "
            "values ('WX1', '2016-11-28', '宋佳', '粤A1', '未付款', '完工未结算', 100)");
    execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, rq, khmc, zje) "
            "values ('XS1', '2016-11-28', '宋佳', 100)");
    for (const char* const documents : {"w_list_wtd", "w_list_xs"}) {
        w_document_list& list = open(documents);
        list.ue_retrieve();
        takeMoney("30");
        press(list, "收款");
    }
    // Formats a single date without its time. A null date comes out as empty text, which the
    // checks of js_date below use to tell an open order from a settled one.
    const auto day = [](const QString& sql) { return String(value(sql), "yyyy-mm-dd").text(); };
    const auto booked = [&](const char* number) {
        return day(QString("select yw_date from HY_qxqp_repair_jiesuan_main where yw_code = '%1'").arg(number));
    };
    const auto settled = [&] { return day("select js_date from HY_qxqp_wtd_repair_main"); };
    // Both documents are of 2016-11-28. The payment of the repair is booked on the test day, that
    // of the sale on the day of the sale itself.
    EXPECT_EQ(booked("WX1"), "2017-01-06");
    EXPECT_EQ(booked("XS1"), "2016-11-28");
    EXPECT_EQ(settled(), "") << "a rest is open";

    const Books& books = Books::customers;
    // The remaining 70 are settled straight in the books, past the windows. js_date has to follow
    // from there too: it is set when nothing is open any longer and emptied when the settlement is
    // taken back.
    EXPECT_TRUE(post(sqlca, [&](Posting& posting) { books.settle(posting, *books.itemOf("WX1", "jsd"), 70, 0); }));
    EXPECT_EQ(settled(), "2017-01-06");
    EXPECT_TRUE(post(sqlca, [&](Posting& posting) { books.takeBack(posting, *books.itemOf("WX1", "jsd")); }));
    EXPECT_EQ(settled(), "");
}

// Owner or plate may have been corrected since the order was written.
TEST_F(DocumentLists, ARepairIsBookedOnItsCustomer) {
    // The three customers are made to be mixed up: two share the name 宋佳, and plate 粤A1 belongs to
    // 王武, though some orders below give it to 宋佳 or 王五.
    for (const auto& [code, owner, plate] : {std::tuple("QXKH-1", "王武", "粤A1"), std::tuple("QXKH-2", "宋佳", "粤A2"),
                                             std::tuple("QXKH-3", "宋佳", "粤A3")})
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, mc) values (?, ?, ?)",
                {code, owner, plate});
    const char *const isNow = "车牌粤A1的车主现在是王武，委托单上是王五。是同一位客户吗?",
                      *const isUnknown = "委托单上的车牌粤A9没有资料。车主是资料中的宋佳（粤A2）吗?";
    // For each order, code is the customer it must be booked on, and answers holds the replies in
    // the order of the questions, 1 for yes and 2 for no. An empty code means that it is booked
    // without a customer on file. No question is expected where question is null.
    const struct {
        const char *owner, *plate, *code;
        std::vector<int> answers = {};
        const char* question = nullptr; // the last
        const char* name = nullptr;     // that he has now
    } orders[] = {{"宋佳", "粤A3", "QXKH-3"},
                  {"宋佳", "粤A9", "QXKH-2", {1}, isUnknown},
                  {"宋佳", "粤A9", "", {2}, isUnknown},
                  {"宋佳", "粤A1", "QXKH-2", {2, 1}, "车主是资料中的宋佳（粤A2）吗?"}, // 王武 has his old plate
                  {"王五", "粤A1", "QXKH-1", {1}, isNow, "王武"},
                  {"王五", "粤A1", "", {2}, isNow},
                  {"王五", "粤A9", ""}};
    for (const auto& [owner, plate, code, answers, question, name] : orders) {
        SCOPED_TRACE(std::string(owner) + plate);
        execute("delete from HY_qxqp_wtd_repair_main where 1 = 1");
        execute("delete from HY_qxqp_repair_jiesuan_main where 1 = 1");
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, cp, jsfs, djzt, zje) "
                "values ('WX1', getdate(), ?, ?, '未付款', '完工未结算', 100)",
                {owner, plate});
        w_document_list& list = open("w_list_wtd");
        list.ue_retrieve();
        for (const int answer : answers)
            Desk::answer(answer);
        takeMoney("30");
        press(list, "收款");
        if (question) {
            // The last box belongs to the payment that takeMoney confirms, so the question about
            // the customer is the one before it. In the case with two questions this is the
            // second.
            EXPECT_EQ(Desk::boxes()[Desk::boxes().size() - 2].text, question);
        }
        // row joins the two columns with a blank, so a booking without a customer reads as a blank
        // followed by the name. The name is that of the order, unless the plate's present owner
        // was confirmed: 王五 then becomes 王武.
        EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "khcode kh"), std::string(code) + " " + (name ? name : owner));
        // No answer is queued here. The rest of 70 opens its dialog directly, since the customer
        // was settled with the first payment.
        Desk::inNextWindow([](Window& dialog) { Desk::press(dialog, Qt::Key_Escape); });
        press(list, "收款"); // the rest, and nobody asks again
    }
}

// Whoever bought it needs no card.
TEST_F(DocumentLists, TheRestIsTakenAtTheCounter) {
    sale("XS1", 80);
    w_document_list& list = open("w_list_xs");
    takeMoney("30");
    press(list, "收款");
    // 30 of 80 are paid, which leaves 50. The second 收款 opens another window than the first, the
    // one for open items, as the class name shows.
    EXPECT_EQ(state("XS1"), "已入账未付清");
    Desk::inNextWindow([](Window& dialog) {
        ASSERT_EQ(dialog.ClassName(), "w_car_cw_ysjsd_customer_public");
        Desk::type(dialog, "50");
        // Two boxes follow one after the other, and their answers are used up in this order;
        // exchanging the two lines would exchange the replies.
        Desk::answer(2);
        Desk::answer(1);
        for (int step = 0; step < 4; ++step) // by way of the other fields to the button
            Desk::press(dialog, Qt::Key_Return);
    });
    press(list, "收款");
    EXPECT_EQ(list.item("zt").text(), "已入账已付清");
    expectBooksAgree();
}

TEST_F(DocumentLists, MoneyForAnotherTotalIsNoticed) {
    sale("XS1", 80);
    w_document_list& list = open("w_list_xs");
    takeMoney("80");
    press(list, "收款");
    // The sale was booked with 80.00, and its total is then changed behind the books. The message
    // must name both amounts, rounded to cents and grouped: 1500.004 becomes 1,500.00.
    execute("update HY_qxqp_qipei_XS_outstore_main set zje = 1500.004");
    Desk::answer(1);
    press(list, "收款");
    EXPECT_EQ(Desk::lastBox().text, "这张单据是按 80.00 元入账的，现在的金额是 1,500.00 元。"
                                    "要按新金额结算，请先在“财务 - 应收总账 - 明细账”中右击这张单据，选“反入账”，"
                                    "再到原单据重新入账（未收付的填 0）。");
}

// The list follows what is paid in the other window.
TEST_F(DocumentLists, ARepairPaidOnItsNoteIsPaid) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, cp, jsfs, djzt, zje) "
            "values ('WX1', getdate(), '宋佳', '粤A1', '未付款', '完工未结算', 100.004)");
    Open("w_main");
    w_document_list& list = open("w_list_wtd");
    press(list, "付款单");
    auto& notes = static_cast<w_jsd_main&>(*openWindow("w_jsd_main"));
    notes.ue_insert();
    // The order comes to 100.004 and 100 is received. The remaining 0.004 is less than a cent, so
    // the order has to count as paid in full.
    Desk::enter(notes.dw_2, 1, "bcje", "100");
    Desk::answer(1);
    notes.ue_save(0);
    // This order is written while the list is in the background. On return the state of WX1 is
    // read anew, but WX2 must not appear yet, as rows that shift would put another order under the
    // mouse.
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date) values ('WX2', getdate())");
    Open("w_list_wtd"); // back to the front
    Desk::settle();
    EXPECT_EQ(list.item("jsfs").text(), "已付款 ");
    EXPECT_EQ(list.dw_main.RowCount(), 1) << "nothing moves under the click that comes now";
    Desk::answer(1);
    press(list, "收款");
    EXPECT_EQ(Desk::lastBox().text, "这张单据已在付款单上付清。");
}

// Nothing else changes on screen, also when nothing can be read, or the rows are sorted by what has changed.
TEST_F(DocumentLists, WhatWasDoneElsewhereShowsOnReturn) {
    // Ninety rows are more than a page holds, so each grid can be scrolled. The amounts run from 1
    // to 90 without repetition, which makes the sorted order unambiguous.
    for (int i = 1; i <= 90; ++i) {
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, zje) values (?, getdate(), ?)",
                {QString("WX%1").arg(i), i});
        execute("insert into HY_qxqp_CW_YS_list (cz, cp, bcye) values (?, '粤A1', ?)", {QString("客户%1").arg(i), i});
        execute(
            "insert into HY_qxqp_repair_jiesuan_main (yw_code, yw_date, by_1, ysje) values (?, getdate(), '挂账', ?)",
            {QString("XS%1").arg(i), i});
    }
    Open("w_main");
    w_document_list& orders = open("w_list_wtd");
    Open("w_car_cw_ys_main");
    auto& ledger = static_cast<w_general_ledger&>(*openWindow("w_car_cw_ys_main"));
    Desk::click(ledger.cb_1);
    Open("w_car_cw_ys_detail");
    auto& items = static_cast<w_detail_ledger&>(*openWindow("w_car_cw_ys_detail"));

    // Joins a window and its grid with the table behind it, the column that names a row and the
    // amount that will change. Window and grid are references, so the three windows must stay open
    // throughout the loop.
    struct List {
        Window& window;
        DataWindow& dw;
        QString table, key, amount;
    };
    for (const auto& [window, dw, table, key, amount] :
         {List{orders, orders.dw_main, "HY_qxqp_wtd_repair_main", "yw_code", "zje"},
          List{ledger, ledger.dw_1, "HY_qxqp_CW_YS_list", "cz", "bcye"},
          List{items, items.dw_1, "HY_qxqp_repair_jiesuan_main", "yw_code", "ysje"}})
        for (const bool isReadable : {true, false}) {
            SCOPED_TRACE(table.toStdString());
            Desk::activate(&window);
            dw.SetSort(amount + " D");
            dw.Sort();
            // The current row is 3, while the page is scrolled to the middle. The assertion below
            // makes sure that row 3 is out of sight, so that a return that scrolls to the current
            // row would be noticed.
            dw.SetRow(3);
            dw.horizontalScrollBar()->setValue(dw.horizontalScrollBar()->maximum());
            dw.verticalScrollBar()->setValue(dw.verticalScrollBar()->maximum() / 2);
            const long first = dw.firstRowOnPage();
            ASSERT_GT(first, 3);
            const auto rows = [&] {
                QStringList all;
                for (long row = 1; row <= dw.RowCount(); ++row)
                    all << dw.GetItemString(row, key).text();
                return all.join(' ');
            };
            const QString before = rows();
            const QPoint place = dw.cellRect(first, 1).topLeft();
            const Decimal seen = dw.GetItemDecimal(first, amount);

            // Leaves the whole program and comes back. That alone must not read anything: the
            // amount raised by 1 in the table is not shown, and the next update takes it back.
            Desk::activate(nullptr);
            execute(QString("update %1 set %2 = %2 + 1").arg(table, amount));
            Desk::activate(&window);
            EXPECT_EQ(dw.GetItemDecimal(first, amount), seen) << "back from another program";
            execute(QString("update %1 set %2 = %2 - 1").arg(table, amount));

            Open("w_list_xs");
            // The factor -2 turns the order round: 90 and 89 become -180 and -178. If the grid
            // sorted again on return, the rows would change places; their text, the page and the
            // current row must stay as they were while the new amounts appear.
            execute(QString("update %1 set %2 = -2 * %2").arg(table, amount));
            if (!isReadable)
                execute(QString("alter table %1 rename to away").arg(table));
            Desk::activate(&window);
            // The table gets its name back before anything else is checked, as the following
            // passes read it again. While it was away, the reading had to fail without emptying
            // the grid, so the old amount is still shown.
            if (!isReadable)
                execute(QString("alter table away rename to %1").arg(table));
            EXPECT_EQ(dw.GetItemDecimal(first, amount), isReadable ? seen * -2 : seen);
            EXPECT_EQ(rows(), before);
            EXPECT_EQ(dw.GetRow(), 3);
            EXPECT_EQ(dw.firstRowOnPage(), first);
            EXPECT_EQ(dw.cellRect(first, 1).topLeft(), place);
        }
}

// Whatever brings other orders into sight than those that were there on return. The one just paid stays.
TEST_F(DocumentLists, NoOrderPaidElsewhereIsSaidToBeOwed) {
    Open("w_main");
    const std::pair<const char*, std::function<void(w_document_list&)>> ways[] = {
        {"wheel",
         [](w_document_list& list) {
             list.dw_main.verticalScrollBar()->triggerAction(QAbstractSlider::SliderSingleStepAdd);
         }},
        {"keys", [](w_document_list& list) { Desk::press(list.dw_main, Qt::Key_End, Qt::ControlModifier); }},
        {"larger window", [](w_document_list& list) { openWindow("w_main")->resize(list.size() * 1.5); }},
        {"heading", [](w_document_list& list) { Desk::clickHeading(list.dw_main, "cz"); }},
        {"显示全部", [](w_document_list& list) { list.dw_main.showAll(); }}};
    const QString unpaid = "jsfs = '未付款'";
    for (const auto& [name, use] : ways)
        for (const bool isRead : {false, true}) {
            SCOPED_TRACE(name);
            // Two heights, so that the last visible row is cut differently in the two passes.
            openWindow("w_main")->resize(1800, isRead ? 600 : 611); // on return, a scroll bar may still hide a row
            execute("delete from HY_qxqp_wtd_repair_main where 1 = 1");
            for (int i = 100; i < 180; ++i)
                execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, jsfs) "
                        "values (?, getdate(), ?, '未付款')",
                        {QString::number(i), i % 2 ? "甲" : "乙"});
            w_document_list& list = open("w_list_wtd");
            // The same condition is applied in two ways: limitReading restricts what is read from
            // the database, limitRows filters rows already there. The cast to void gives both arms
            // of the conditional the same type.
            isRead ? list.dw_main.limitReading({"未付款", unpaid}) : void(list.dw_main.limitRows({"未付款", unpaid}));
            list.reload();
            Desk::clickCell(list.dw_main, 2, "yw_code"); // of 179 178 177 …
            Open("w_list_xs");
            // Pays 21 of the 80 orders, 100 to 119 and 178. The comparison of texts agrees with
            // that of numbers because they all have three digits. 178 is the current row, clicked
            // before, and is therefore meant to stay.
            execute("update HY_qxqp_wtd_repair_main set jsfs = '已付款 ' where yw_code < '120' or yw_code = '178'");
            execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, jsfs) "
                    "values ('180', getdate(), '乙', '未付款')");
            Desk::activate(&list);
            Open("w_list_xs");
            Desk::activate(&list);
            EXPECT_EQ(list.dw_main.RowCount(), 80) << "nothing moves under the click";
            use(list);
            Desk::settle();
            long owed = 0;
            for (long row = 1; row <= list.dw_main.RowCount(); ++row)
                owed += list.dw_main.GetItemString(row, "jsfs").text() == "未付款";
            // 80 orders less 21 paid ones and plus the new 180 make 60 that are owed. A paid order
            // still marked 未付款 in the grid would raise the number.
            EXPECT_EQ(owed, 60);
            const long paid = list.dw_main.Find("yw_code = '178'", 1, 80);
            EXPECT_GT(paid, 0);
            // Both orders belong to 乙, as their numbers are even, so 180 has to stand before 178
            // even when the heading has sorted the list by customer. The search ends at the row of
            // 178 for that reason.
            EXPECT_GT(list.dw_main.Find("yw_code = '180'", 1, paid), 0) << "the newest of each customer comes first";
            list.ue_close();
        }
}

TEST_F(DocumentLists, AnUnpaidNoteGoesWhenItsOrderIsPaidElsewhere) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, jsfs, zje) "
            "values ('WX1', getdate(), '宋佳', '未付款', 100)");
    Open("w_main");
    w_document_list& list = open("w_list_wtd");
    press(list, "付款单");
    // Opening 付款单 already stores an empty note for the order. As no money was received on it, the
    // payment in the list must remove the note and its lines, or it would go on asking for 100.
    EXPECT_EQ(count("qx_jsd_fk"), 1);
    execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX1', null), ('WX1', 0)"); // without an amount
    Open("w_list_wtd");
    takeMoney("100");
    press(list, "收款");
    EXPECT_EQ(count("qx_jsd_fk") + count("qx_jsd_fkmx"), 0);
    Open("w_jsd_main");
    Desk::settle();
    EXPECT_EQ(static_cast<w_jsd_main*>(openWindow("w_jsd_main"))->dw_1.RowCount(), 0);
}

// Its customer pays nothing, but its mechanic has worked.
TEST_F(DocumentLists, WorkOnWarrantyIsSettledAt0IfThatIsMeant) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, jsfs, djzt, zje) "
            "values ('WX1', getdate(), '宋佳', '未付款', '未结算', 0)");
    execute("insert into HY_qxqp_wtd_repair_xiangmu (yw_code, ssje) values ('WX1', 350)");
    execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX1', 0)"); // typed when there still was an amount
    Desk::inNextWindow([](Window& window) {
        auto& dialog = static_cast<w_fk&>(window);
        typePayment(dialog, "50");
        // An amount of 50 for an order of 0 is refused, and the dialog stays open, so the attempts
        // below go on in the same window.
        Desk::answer(1);
        Desk::click(dialog.cb_1);
        EXPECT_EQ(Desk::lastBox().text, "这张单据的金额是 0 元，不能收付款，请先录入金额!");
        Desk::enter(dialog.dw_1, 1, "bcsk", "0");
        // The first reply declines, and nothing may be booked. The default button is the second
        // one, so that a hasty Return does not settle the order. The box also names the 350.00 of
        // the labour line, in case the total was simply forgotten.
        Desk::answer(2);
        Desk::click(dialog.cb_1);
        EXPECT_TRUE(Desk::lastBox().text.startsWith("这张单据的金额是 0 元，入账后即为结清。\n明细合计是 350.00 元"));
        EXPECT_EQ(Desk::lastBox().defaultButton, 2);
        EXPECT_EQ(count("HY_qxqp_repair_jiesuan_main"), 0);
        Desk::answer(1);
        Desk::answer(1);
        Desk::click(dialog.cb_1);
    });
    press(open("w_list_wtd"), "收款");
    // A settlement at 0 has the full effect: the order is paid and closed and gets the day it was
    // finished, and the books receive an entry of 0 that is marked as paid.
    EXPECT_EQ(row("HY_qxqp_wtd_repair_main", "jsfs djzt gjwg_date"), "已付清 完工已结算 2017-01-06 10:01:00");
    EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "ysje by_1"), "0 付讫");
}

TEST_F(DocumentLists, AQuotationIsNotCollected) {
    // It is xllb that makes this order a quotation. Both ways to money have to refuse it, and 付款单
    // must do so before it stores a note, hence the count of 0.
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, xllb, zje) values ('WX1', getdate(), '报价', 100)");
    w_document_list& list = open("w_list_wtd");
    for (const char* const command : {"收款", "付款单"}) {
        Desk::answer(1);
        press(list, command);
        EXPECT_EQ(Desk::lastBox().text, "委托单 WX1 是报价单，不能收款。");
    }
    EXPECT_EQ(count("qx_jsd_fk"), 0);
}

TEST_F(DocumentLists, AWrongPayerIsTakenBack) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, dw) values ('WX1', getdate(), '平安')");
    w_document_list& list = open("w_list_wtd");
    // The order already has a company, so the command offers a menu, and 清除 empties the field
    // without opening the chooser.
    Desk::chooseFromMenu("清除");
    press(list, "保险公司");
    EXPECT_EQ(list.item("dw").text(), "");
}

TEST_F(DocumentLists, TheStockGoesToTheSubstitute) {
    for (const char* const part : {"1", "2", "3"}) {
        execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, ck) values (?, '主仓库')", {part});
        execute("insert into fb_pjsx (pjbm) values (?)", {part});
        // Part 3 is the substitute of all three, itself included. From part 1 the window for
        // substitutes therefore has something to return.
        execute("insert into fb_hhj (pjbm, hhjbm) values (?, '3')", {part});
    }
    w_document_list& stock = open("w_list_kc");
    for (const char* const left : {"", "pjbm < '3'"}) {
        Desk::clickCell(stock.dw_main, 1, "pjbm");
        // In the second pass the condition hides part 3 itself. Choosing it as the substitute must
        // make it visible and current, although the condition was set by the user.
        stock.dw_main.limitRows({left, left});
        Desk::inNextWindow([](Window& substitutes) { Desk::press(substitutes, Qt::Key_Return); });
        press(stock, "互换件");
        EXPECT_EQ(stock.item("pjbm").text(), "3");
    }
}

TEST_F(DocumentLists, AnOrderLoweredToWhatItsNoteReceivedIsPaid) {
    execute(
        "insert into HY_qxqp_wtd_repair_main (yw_code, zje, jsfs, yw_date) values ('WX1', 300, '未付款', getdate())");
    // The note was written for 500, but the order now comes to 300, which is just what the note
    // received. What counts is the present total of the order, so it is paid, and 收款 stores that
    // state instead of opening a dialog.
    execute("insert into qx_jsd_fk (yw_code, jsje) values ('WX1', 500)");
    execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX1', 300)");
    w_document_list& list = open("w_list_wtd");
    Desk::answer(1);
    press(list, "收款");
    EXPECT_TRUE(Desk::lastBox().text.contains("已在付款单上付清"));
    EXPECT_EQ(value("select jsfs from HY_qxqp_wtd_repair_main").toString(), "已付款 ");
    EXPECT_EQ(list.item("jsfs"), "已付款 ");
}

// The day it was finished stays when it lies in a month whose wages may be paid.
TEST_F(DocumentLists, AnOrderThatWasNotFinishedLosesItsDay) {
    // The argument is the state to choose, 1 for unfinished and 2 for finished. The order must be
    // in the other one beforehand, as the focus is expected on the button of the present state.
    const auto choose = [](w_document_list& list, int state) {
        Desk::inNextWindow([=](Window& window) {
            auto& chooser = static_cast<w_jsd_sh&>(window);
            EXPECT_TRUE((state == 1 ? chooser.rb_2 : chooser.rb_1).hasFocus()) << "on the present state";
            Desk::click(state == 1 ? chooser.rb_1 : chooser.rb_2);
            Desk::click(chooser.cb_1);
        });
        press(list, "单据状态");
    };
    const auto day = [] { return String(value("select gjwg_date from HY_qxqp_wtd_repair_main"), "yyyy-mm-dd").text(); };
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, djzt, yw_date) values ('WX1', '未结算', getdate())");
    w_document_list& list = open("w_list_wtd");
    // Finishing the order writes the test day, and reopening it in the same month empties it. The
    // third change finishes it again, which the update below builds on.
    choose(list, 2);
    EXPECT_EQ(day(), "2017-01-06");
    choose(list, 1);
    EXPECT_EQ(day(), "");
    choose(list, 2);
    // On the right side gjwg_date still has its old value, so js_date gets the test day and is
    // certainly not null. Reopening must then clear js_date but keep the finishing day in December
    // 2016.
    execute("update HY_qxqp_wtd_repair_main set gjwg_date = '2016-12-31 10:00:00', js_date = gjwg_date");
    choose(list, 1);
    EXPECT_EQ(day(), "2016-12-31");
    EXPECT_EQ(count("HY_qxqp_wtd_repair_main where js_date is null"), 1);
}

TEST_F(DocumentLists, AnOrderIsntClosedUnpaidUnasked) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, djzt, jsfs, zje, yw_date) "
            "values ('WX1', '完工未结算', '未付款', 500, getdate())");
    w_document_list& list = open("w_list_wtd");
    // Chooses the closed state in the chooser and returns what the list shows afterwards. Any
    // answer to the question about the unpaid amount has to be queued before the call.
    const auto close = [&] {
        Desk::inNextWindow([](Window& window) {
            auto& chooser = static_cast<w_jsd_sh&>(window);
            Desk::click(chooser.rb_3);
            Desk::click(chooser.cb_1);
        });
        press(list, "单据状态");
        return list.item("djzt").text();
    };
    for (const char* const state : {"完工未结算", ""}) { // other programs leave it empty
        // nullif turns the empty text into null, as the state is found when it was not filled in.
        // The change goes past the list, so the current row has to be read again before the
        // command.
        execute("update HY_qxqp_wtd_repair_main set djzt = nullif(?, '')", {state});
        list.rereadCurrent();
        Desk::answer(2);
        EXPECT_EQ(close(), state);
    }
    Desk::answer(1);
    EXPECT_EQ(close(), "完工已结算");
    execute("update HY_qxqp_wtd_repair_main set djzt = '完工未结算', zje = 0"); // under guarantee
    list.rereadCurrent();
    // With a total of 0 nothing is owed, so the order is closed without a question; no answer is
    // queued for one.
    EXPECT_EQ(close(), "完工已结算");
}

TEST_F(DocumentLists, ARepairPaidOnItsNoteStaysAmongTheUnpaid) {
    for (const char* const number : {"WX1", "WX2", "WX3"})
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, jsfs, zje) "
                "values (?, getdate(), '宋佳', '未付款', 100)",
                {number});
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, jsfs) values ('WX4', getdate(), '已付清')");
    Open("w_main");
    const QString unpaid = "jsfs = '未付款'";
    for (const bool isRead : {false, true}) {
        // The first pass marks WX2 as paid, so the second needs another order that still meets the
        // condition.
        const char* const order = isRead ? "WX1" : "WX2";
        w_document_list& list = open("w_list_wtd");
        isRead ? list.dw_main.limitReading({"未付款", unpaid}) : void(list.dw_main.limitRows({"未付款", unpaid}));
        list.reload();
        Desk::clickCell(list.dw_main, list.dw_main.Find("yw_code = '" + QString(order) + "'", 1, 3), "yw_code");
        press(list, "付款单");
        // From here on the order no longer meets the condition of the list. It must stay, and stay
        // current, on return, or the user would find another order selected than the one just
        // paid.
        execute("update HY_qxqp_wtd_repair_main set jsfs = '已付款 ' where yw_code = ?", {order});
        Open("w_list_wtd");
        Desk::settle();
        EXPECT_EQ(list.item("yw_code").text(), order);
        EXPECT_EQ(list.item("jsfs").text(), "已付款 ");
        list.ue_close();
    }
}

TEST_F(DocumentLists, ARepairPaidOnItsNoteIsNotBooked) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, cp, jsfs, djzt, zje) "
            "values ('WX1', getdate(), '宋佳', '粤A1', '未付款', '完工未结算', 100)");
    // 30 were already received on the note. Booking the order as well would count that money
    // twice, so 收款 has to point to the note and write nothing.
    execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX1', 30)");
    Desk::answer(1);
    press(open("w_list_wtd"), "收款");
    EXPECT_TRUE(Desk::lastBox().text.contains("付款单"));
    EXPECT_EQ(count("HY_qxqp_repair_jiesuan_main"), 0);
}

TEST_F(DocumentLists, NothingIsDoneToNoDocument) {
    Desk::answer(1);
    press(open("w_list_wtd"), "收款");
    EXPECT_EQ(Desk::lastBox().text, "请先选择一行。");
}

TEST_F(DocumentLists, TheExemptionStaysWithWhomAColleagueHasGivenIt) {
    execute("insert into qx_user (user_code, operid, fopername) values ('lim', '02', '李明')");
    execute("update sys_setting set value = 'lim' where name = 'override_user'");
    Desk::inNextWindow([](Window& opened) {
        // The window was opened while lim held the exemption. A colleague then gives it to zhang,
        // and the click on the box takes it from lim. The save must not empty the setting on the
        // strength of what the window saw earlier.
        auto& rights = static_cast<w_user_rights&>(opened);
        execute("update sys_setting set value = 'zhang' where name = 'override_user'");
        Desk::click(rights.cbx_override);
        Desk::click(rights.cb_ok);
    });
    OpenWithParm("w_user_rights", "lim");
    EXPECT_EQ(row("sys_setting", "value", "name = 'override_user'"), "zhang");
}

TEST_F(DocumentLists, WhoeverLeftHasNoRightsToPassOn) {
    execute("insert into qx_user (user_code, operid, fopername) values ('lim', '02', '李明')");
    execute("update sys_setting set value = 'lim' where name = 'override_user'");
    Desk::inNextWindow([](Window& opened) {
        auto& rights = static_cast<w_user_rights&>(opened);
        // The user disappears while his rights are being edited. Without this refusal, rows in
        // safe_menu_right would be left under lim and would apply to the next person with that
        // login name.
        execute("delete from qx_user");
        Desk::clickCell(rights.dw_1, 1, "allowed");
        Desk::answer(1);
        Desk::click(rights.cb_ok);
        EXPECT_EQ(Desk::lastBox().text, "数据保存失败：用户 lim 已被其他用户删除。");
        Desk::answer(2);
    });
    OpenWithParm("w_user_rights", "lim");
    EXPECT_EQ(count("safe_menu_right"), 0);

    Open("w_users");
    auto& users = *static_cast<w_users*>(openWindow("w_users"));
    press(users, "增加");
    Desk::enter(users.dw_main, 1, "fopername", "李梅");
    Desk::enter(users.dw_main, 1, "user_code", "lim");
    Desk::answer(1);
    press(users, "保存");
    // The new user has the same login name as the one who left, while the setting still names lim.
    // Saving her has to empty it, or she would inherit the exemption.
    EXPECT_EQ(row("sys_setting", "value", "name = 'override_user'"), "");
}

TEST_F(DocumentLists, NewColleaguesCannotManageTheOthers) {
    Open("w_users");
    auto& users = *static_cast<w_users*>(openWindow("w_users"));
    press(users, "增加");
    Desk::enter(users.dw_main, 1, "fopername", " 李明 "); // copied with blanks
    Desk::enter(users.dw_main, 1, "user_code", " lim");
    Desk::answer(1);
    press(users, "保存");
    EXPECT_EQ(row("qx_user", "fopername user_code"), "李明 lim");
    // A new user is stored together with one withheld right, w_users, so he cannot change the
    // rights of others. The state 未设置 shows that his rights have not been chosen yet.
    EXPECT_EQ(value("select menu_id from safe_menu_right where user_id = 'lim'").toString().text(), "w_users");
    EXPECT_EQ(users.dw_main.GetItemString(1, "state").text(), "未设置");
    Desk::inNextWindow([](Window& rights) { EXPECT_EQ(rights.Title(), "权限 - lim"); });
    press(users, "选择权限");

    Desk::enter(users.dw_main, 1, "user_code", "free"); // would leave what was withheld behind
    // The rights are stored under the login name, so renaming lim to free would leave the withheld
    // w_users behind. The refusal describes the way round it, and the following steps take exactly
    // that way.
    Desk::answer(1);
    press(users, "保存");
    EXPECT_EQ(value("select user_code from qx_user").toString().text(), "lim");
    EXPECT_TRUE(
        Desk::lastBox().text.endsWith("请改回 lim，把姓名改为“李明（旧）”并停用，再增加新用户，并为他选择权限。"));
    Desk::enter(users.dw_main, 1, "user_code", "lim");
    Desk::enter(users.dw_main, 1, "fopername", "李明（旧）");
    Desk::clickCell(users.dw_main, 1, "tybz");
    press(users, "增加");
    Desk::enter(users.dw_main, 2, "fopername", "李明");
    Desk::enter(users.dw_main, 2, "user_code", "free");
    Desk::answer(1);
    press(users, "保存");
    EXPECT_EQ(Desk::lastBox().text, "数据保存成功！");
    EXPECT_EQ(row("qx_user", "user_code", "fopername = '李明' and tybz = 0"), "free");
    EXPECT_EQ(row("qx_user", "user_code", "fopername = '李明（旧）' and tybz = 1"), "lim");

    // g_ry_code is the login name of whoever is at work. For him the message must not advise
    // disabling the old account, so it is shorter than the one for lim.
    g_ry_code = "free"; // nobody can disable himself
    Desk::enter(users.dw_main, users.dw_main.Find("user_code = 'free'", 1, 2), "user_code", "freed");
    Desk::answer(1);
    press(users, "保存");
    EXPECT_EQ(Desk::lastBox().text, "登录名不能修改，请改回 free。");
}

// Also when somebody has lost the right since he logged in, or nobody else can log in.
TEST_F(DocumentLists, SomebodyCanAlwaysManageTheUsers) {
    // Of the four just lim qualifies: wang has the right withheld, old is disabled and new has no
    // password. The refusal has to take all three reasons into account.
    execute("insert into qx_user (user_code, operid, fopername, password, tybz) values ('lim', '01', '李明', 'x', 0), "
            "('wang', '02', '王芳', 'x', 0), ('old', '03', '老张', 'x', 1), ('new', '04', '小陈', '', 0)");
    execute("insert into safe_menu_right (menu_id, user_id) values ('w_users', 'wang')");
    const QString refusal = "至少要有一个能登录的用户可以使用“用户与权限”。";
    Desk::inNextWindow([&](Window& opened) {
        auto& rights = static_cast<w_user_rights&>(opened);
        Desk::clickCell(rights.dw_1, rights.dw_1.Find("menu_id = 'w_users'", 1, rights.dw_1.RowCount()), "allowed");
        Desk::answer(1);
        Desk::click(rights.cb_ok);
        EXPECT_EQ(Desk::lastBox().text, "数据保存失败：" + refusal);
        Desk::answer(2);
    });
    OpenWithParm("w_user_rights", "lim");

    Open("w_users");
    auto& users = *static_cast<w_users*>(openWindow("w_users"));
    // Marks a user for deletion, saves and returns the last message. Find starts at the first row,
    // so where two rows have the same login name the stored one is hit and not the one added
    // later.
    const auto remove = [&](const char* code) {
        Desk::clickCell(users.dw_main, users.dw_main.Find(QString("user_code = '%1'").arg(code), 1, 4), "fopername");
        press(users, "删除");
        Desk::answer(1);
        press(users, "保存");
        return Desk::lastBox().text;
    };
    EXPECT_EQ(remove("lim"), "数据保存失败！\n" + refusal);
    Desk::answer(1);
    press(users, "撤销");
    EXPECT_EQ(remove("wang"), "数据保存成功！");
    EXPECT_EQ(count("qx_user"), 3);

    // The old lim is deleted and a new one added in the same save. The name alone would suggest
    // that a manager is left, but the new user has no right to manage, so the save must be refused
    // as a whole.
    press(users, "增加"); // under the same login name, in one save
    Desk::enter(users.dw_main, 4, "fopername", "李明");
    Desk::enter(users.dw_main, 4, "user_code", "lim");
    EXPECT_EQ(remove("lim"), "数据保存失败！\n" + refusal);
    Desk::answer(1);
    press(users, "撤销");
}

TEST_F(DocumentLists, NobodyGetsTheIdOfAColleagueWhoLeft) {
    execute("insert into qx_user (user_code, operid, fopername) values ('lim', '02', '李明')");
    execute("insert into qx_user (user_code, operid, fopername) values ('old', 'X9', '老张')");
    Open("w_users");
    auto& users = *static_cast<w_users*>(openWindow("w_users"));
    const auto added = [&] {
        press(users, "增加");
        return users.dw_main.GetItemString(users.dw_main.GetRow(), "operid").text();
    };
    // The highest numeric id is 02, so 03 follows; X9 is not a number and must not disturb the
    // count. The second new row gets 04, because the unsaved 03 in the grid counts as taken.
    EXPECT_EQ(added(), "03");
    EXPECT_EQ(added(), "04") << "two before saving";

    // Every column of the schema that holds such ids
    QString table;
    // Starts above the ids given so far, so that each inserted one is the highest. A column found
    // raises it by 2: 11 is written to the table, the next user gets 12, and the following column
    // starts with 13.
    int highest = 10;
    for (const QString& line : readTextFile(":/database/schema.yaml").split('\n')) {
        if (const QString name = line.trimmed().section(':', 0, 0);
            line.startsWith("  ") && line[2] != ' ' && line[2] != '#')
            table = name;
        else if (line.endsWith("# operator's id")) {
            // The columns are marked in the schema by a comment at the end of their line. The
            // table is the one from the last heading with two blanks before it, so the order of
            // lines in the schema matters.
            const Schema::Table& documents = *Schema::current().table(table);
            QStringList columns(name), values(QString("'%1'").arg(++highest));
            // A row has to be accepted by the table, so the required columns that have neither an
            // identity nor a default get a 1. The value has no meaning beyond that.
            for (const auto& column : documents.columns)
                if (column.notNull && !column.identity && column.defaultValue.isEmpty()) {
                    columns << column.name;
                    values << "'1'";
                }
            execute(QString("insert into %1 (%2) values (%3)").arg(table, columns.join(", "), values.join(", ")));
            EXPECT_EQ(added(), QString::number(highest + 1)) << table.toStdString() << '.' << name.toStdString();
            ++highest; // it stands in the grid now
        }
    }
    // Above 20 means that at least six columns were found. If the marks or the layout of the
    // schema changed, the loop would do nothing and the test would pass without this line.
    EXPECT_GT(highest, 20);
    Desk::answer(2);
    Close(users);
}

TEST_F(DocumentLists, ALoginNameThatHidesReceiptsIsTheOwnersChoice) {
    Open("w_users");
    auto& users = *static_cast<w_users*>(openWindow("w_users"));
    press(users, "增加");
    Desk::enter(users.dw_main, 1, "fopername", "安娜");
    Desk::enter(users.dw_main, 1, "user_code", "anna");
    // The first save is declined at the warning about this login name, and nothing may be stored.
    // The second one is confirmed and then goes through.
    Desk::answer(2);
    press(users, "保存");
    EXPECT_TRUE(Desk::lastBox().text.contains("只看得到自己标记的进货单"));
    EXPECT_EQ(count("qx_user"), 0);
    Desk::answer(1);
    Desk::answer(1);
    press(users, "保存");
    EXPECT_EQ(count("qx_user"), 1);
}

TEST_F(DocumentLists, AUserIsStoredWithHisRightsOrNotAtAll) {
    execute("insert into qx_user (user_code, operid, fopername) values ('lim', '01', '李明')");
    Open("w_users");
    auto& users = *static_cast<w_users*>(openWindow("w_users"));
    press(users, "增加");
    Desk::enter(users.dw_main, 2, "fopername", "李梅");
    // A refused save must leave neither an open transaction nor half a user: the sum of both
    // tables stays at 1, which is lim alone.
    const auto refused = [&](const char* code) {
        Desk::enter(users.dw_main, 2, "user_code", code);
        Desk::answer(1);
        press(users, "保存");
        EXPECT_FALSE(sqlca.inTransaction());
        EXPECT_EQ(count("qx_user") + count("safe_menu_right"), 1);
        return Desk::lastBox().text;
    };
    EXPECT_EQ(refused("lim"), "数据保存失败！\n已有相同的记录：登录名");
    // Lets the writing of the right fail after the user's own data were acceptable. The user must
    // then be rolled back too, or there would be someone without the withheld w_users. The next
    // save succeeds with 2 users and 1 right.
    Desk::failWrite("safe_menu_right");
    EXPECT_TRUE(refused("limei").startsWith("数据保存失败！\n"));
    Desk::answer(1);
    press(users, "保存");
    EXPECT_EQ(count("qx_user") + count("safe_menu_right"), 3);
}

TEST_F(DocumentLists, ASaveThatFailsLeadsToTheUserWhoWasRefused) {
    execute("insert into qx_user (user_code, operid, fopername) values ('lim', '01', '李明')");
    Open("w_users");
    auto& users = *static_cast<w_users*>(openWindow("w_users"));
    // The new users stand in rows 2 to 4, and the one in the middle repeats the login name of row
    // 1. After the refusal row 3 must be current, not row 4, where the typing ended.
    for (const char* const code : {"limei", "lim", "liming"}) {
        press(users, "增加");
        for (const QString& text : {"李" + QString(code), QString(code)}) {
            Desk::type(users, text);
            Desk::press(users, Qt::Key_Return);
        }
    }
    Desk::answer(1);
    press(users, "保存");
    EXPECT_EQ(Desk::lastBox().text, "数据保存失败！\n已有相同的记录：登录名");
    EXPECT_EQ(users.dw_main.GetRow(), 3);
}

TEST_F(DocumentLists, WithheldRightsAreStoredOneByOne) {
    execute("insert into qx_user (user_code, operid, fopername) values ('lim', '02', '李明')");
    execute("insert into safe_menu_right (menu_id, user_id) values ('w_list_xs', 'lim')");
    Desk::inNextWindow([](Window& opened) {
        auto& rights = static_cast<w_user_rights&>(opened);
        const auto row = [&](const char* right) {
            return rights.dw_1.Find(QString("menu_id = '%1'").arg(right), 1, rights.dw_1.RowCount());
        };
        // A withheld right is shown as allowed = 0. The list opens at its top, so the rows clicked
        // below are searched by name and not taken from a position.
        EXPECT_EQ(rights.dw_1.GetItemNumber(row("w_list_xs"), "allowed").toInt(), 0);
        EXPECT_EQ(rights.dw_1.firstRowOnPage(), 1);
        // Meanwhile somebody else takes another right away.
        execute("insert into safe_menu_right (menu_id, user_id) values ('menu_stock', 'lim')");
        // Gives w_list_xs back and withholds w_list_wtd. Just these two changes may be written:
        // replacing the user's whole set would lose menu_stock, which was added after the window
        // had read its rows.
        Desk::clickCell(rights.dw_1, row("w_list_xs"), "allowed");
        Desk::clickCell(rights.dw_1, row("w_list_wtd"), "allowed");
        rights.cb_ok.click();
    });
    OpenWithParm("w_user_rights", "lim");
    String withheld;
    auto cursor = sqlca.Open("select menu_id from safe_menu_right where user_id = 'lim' order by menu_id");
    for (String right; cursor.Fetch(right);)
        withheld += right + " ";
    EXPECT_EQ(withheld.text(), "menu_stock w_list_wtd ");
}

TEST_F(DocumentLists, TheLetterheadIsOfferedForSavingWhenItsWindowCloses) {
    Desk::inNextWindow([](Window& letterhead) {
        Desk::type(letterhead, "新名字");
        Desk::answer(1);
        Desk::press(letterhead, Qt::Key_Escape);
        EXPECT_TRUE(letterhead.isClosed());
    });
    Open("w_enterprise");
    EXPECT_EQ(value("select gs from fb_khzl where tybz = '0'").toString(), "新名字");
}

TEST_F(DocumentLists, TheLetterheadIsSavedThoughAColleagueChangedAnotherLine) {
    Desk::inNextWindow([](Window& letterhead) {
        Desk::type(letterhead, "新名字");
        execute("update fb_khzl set lxdh = '020-1' where tybz = '0'");
        Desk::answer(1);
        // The save is pressed twice with one answer queued, as the record has changed in between.
        // In the end the window is closed, and the table holds the typed name next to the
        // colleague's telephone number.
        for (int i = 0; i < 2; ++i)
            Desk::press(letterhead, Qt::Key_S, Qt::AltModifier);
        EXPECT_TRUE(letterhead.isClosed());
    });
    Open("w_enterprise");
    EXPECT_EQ(row("fb_khzl", "gs lxdh", "tybz = '0'"), "新名字 020-1");
}

// Two programs work on one file.
class TwoPrograms : public DocumentLists {
protected:
    // Replaces the fixture's database by one in a file, since two connections have to see the same
    // data. The tables are prepared before the second connection is opened, and the user is there
    // from the start, so both begin with the same record.
    void SetUp() override {
        DocumentLists::SetUp();
        sqlca.Disconnect();
        const QString source = "file:" + folder.filePath("business.db");
        ASSERT_TRUE(sqlca.Connect(source));
        Installation::prepare(sqlca, ":/database");
        execute("insert into qx_user (user_code, operid, fopername) values ('lim', '02', '李明')");
        ASSERT_TRUE(other.Connect(source));
    }
    // Writes and commits at once. Without the commit the other side would not see the change, and
    // the file would stay locked for its own save.
    void otherWrites(const QString& sql) {
        ASSERT_TRUE(other.Execute(sql) && other.Commit()) << other.SQLErrText.toStdString();
    }

    // Declared before the connection and therefore destroyed after it, so that the file is closed
    // when its folder is removed.
    QTemporaryDir folder;
    u_transaction other;
};

TEST_F(TwoPrograms, ASaveNeverOverwritesAnothersUnseen) {
    Open("w_users");
    auto& users = *static_cast<w_users*>(openWindow("w_users"));
    // Both sides change the same column. The save must not win silently: the stored 财务部 stays, the
    // grid shows it in place of 配件部, and the message asks the user to check.
    Desk::enter(users.dw_main, 1, "organ", "配件部");
    otherWrites("update qx_user set organ = '财务部' where user_code = 'lim'"); // nothing is locked meanwhile
    Desk::answer(1);
    Desk::answer(1);
    press(users, "保存");
    EXPECT_EQ(value("select organ from qx_user").toString().text(), "财务部");
    EXPECT_TRUE(Desk::lastBox().text.contains("核对"));
    EXPECT_EQ(users.dw_main.GetItemString(1, "organ").text(), "财务部");

    Desk::enter(users.dw_main, 1, "organ", "配件部");
    otherWrites("update qx_user set pjjj_right = 1 where user_code = 'lim'"); // nor afterwards
    // This time the other side changed another column. After at most two saves both values must be
    // there, so the user's entry may not write back the old pjjj_right.
    for (int save = 0; save < 2; ++save) {
        Desk::answer(1);
        press(users, "保存");
    }
    EXPECT_EQ(row("qx_user", "organ pjjj_right"), "配件部 1") << "the work of both";
}

TEST_F(DocumentLists, APartIsLookedUpFromSaleAndStock) {
    sale("XS1", 80);
    execute("insert into qp_danju_mx (lb, yw_code, pjbm, pjmc, sl) values ('xs', 'XS1', '0001', '刹车片', 1)");
    execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, pjmc, ck, xsj) values ('0001', '刹车片', '主仓库', 20)");
    execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, pjmc, ck) values ('0002', '机油', '前台')");
    execute("insert into BA_qxqp_cangku_info (mc) values ('主仓库')");
    // An empty shown means that opening the window is enough. Otherwise one of its texts has to
    // begin with it; the wholesale price is blank in the last row because the stock record has
    // none.
    const struct {
        const char *list, *command, *window, *shown;
    } lookUps[] = {{"w_list_xs", "交易历史", "w_xs_jyls", "宋佳"},
                   {"w_list_xs", "进货历史", "w_xs_jhls", ""},
                   {"w_list_kc", "交易历史", "w_help_history", ""},
                   {"w_list_kc", "看价格", "w_message_free", "刹车片   零售 20.00   批发 "}};
    for (const auto& [list, command, window, shown] : lookUps) {
        SCOPED_TRACE(window);
        if (QString(window) == "w_help_history")
            Desk::chooseFromMenu("进货历史");
        press(open(list), command);
        ASSERT_TRUE(openWindow(window));
        const auto texts = openWindow(window)->findChildren<StaticText*>();
        EXPECT_TRUE(QString(shown).isEmpty() ||
                    std::ranges::any_of(texts, [&](auto* text) { return text->Text().text().startsWith(shown); }));
        Close(*openWindow(window));
    }
    // Space ticks the first warehouse, 主仓库, and Return confirms. Part 0002 lies in 前台, so one of
    // the two rows remains.
    Desk::inNextWindow([](Window& dialog) {
        Desk::press(dialog, Qt::Key_Space);
        Desk::press(dialog, Qt::Key_Return);
    });
    w_document_list& stock = open("w_list_kc");
    press(stock, "选仓库");
    EXPECT_EQ(stock.dw_main.RowCount(), 1);
}

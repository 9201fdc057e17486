/*
 * Drives the customer statement window from picking a customer to auditing and checks the screen
 * and the tables after the steps. A statement lists a customer's open items; ticking or typing
 * sets what is paid, saving stores a draft of one header and its lines, and auditing books the
 * amounts to the items and their repair orders. Most tests run openStatement(), fill() and save()
 * on the data from business(). Clocks, clerk and database connection are global. Replies to
 * message boxes are queued before the action that asks, in the order of the questions.
 */
#include "ledger/settlement/w_sale_sel_4s.h"
#include "tests/ledger/settlement/statementdesk.h"
#include "tests/support/answers.h"

#include "common/globals.h"
#include "runtime/values/clock.h"
#include "runtime/values/functions.h"

#include <QScrollBar>

// Qt exports this function from its Gui library without a public header, hence the declaration by
// hand. It must match Qt's own signature exactly, or the test doesn't link. The namespace macros
// matter where Qt is built inside a namespace.
QT_BEGIN_NAMESPACE
Q_GUI_EXPORT void qt_handleMouseEvent(QWindow* window, const QPointF& local, const QPointF& global,
                                      Qt::MouseButtons down, Qt::MouseButton button, QEvent::Type type,
                                      Qt::KeyboardModifiers modifiers, int timestamp);
QT_END_NAMESPACE

namespace {
// 李明 owes for two repairs; his clerk has the number 007.
class CustomerStatement : public StatementDesk {
protected:
    // Builds the whole starting position from open() on. Tests that loop call it again in every
    // round and expect the same document number each time, so nothing may carry over from the
    // round before.
    static void business() {
        open();
        // The two clocks differ by a minute so that a test can tell which one a time was taken
        // from; the expected 09:01 is the server's.
        Clock::setWorkstation(QDateTime({2017, 1, 15}, {9, 0}));
        Clock::setServer(QDateTime({2017, 1, 15}, {9, 1}));
        gs_operid = "007";
        // An audited statement of the day before. The next number counts on from its 0041, and it
        // adds one to the header counts: one stored draft makes two.
        execute("insert into HY_qxqp_cw_ys_jsd (po_no, kh_code, czr, by_5) values ('A1701140070041', 'X', '007', 1)");
        customer("QXKH-1", "李明");
        // WX001 has 60 left of its 100, WX002 the full 100.
        item("WX001", "jsd", "100", "40");
        item("WX002", "jsd", "100", "0");
        for (const char* const order : {"WX001", "WX002"})
            execute("insert into HY_qxqp_wtd_repair_main (yw_code, jsfs, djzt) values (?, '未结算', '完工未结算')",
                    {order});
    }
    static void customer(const char* code, const char* name) {
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, address) values (?, ?, '天河路1号')",
                {code, name});
    }
    // Name and cp are the same whoever the party is, so an item of 张华 differs from one of 李明 just
    // by its code. by_1 '挂账' marks it as open.
    static void item(const char* document, const char* kind, const char* due, const char* received = "0",
                     const char* party = "QXKH-1") {
        execute("insert into HY_qxqp_repair_jiesuan_main (yw_code, zt, ysje, bcsk, khcode, kh, cp, by_1, yw_date) "
                "values (?, ?, ?, ?, ?, '李明', '粤A1', '挂账', '2017-01-10')",
                {document, kind, Decimal(due), Decimal(received), party});
    }
    void SetUp() override {
        Office::SetUp();
        business();
    }

    // The handler has to be queued before the click, which opens the chooser. It switches to the
    // repair customers first, and row counts within the names found, so 2 is the second customer
    // of that name.
    static void pick(w_statement& w, const char* name = "李明", long row = 1) {
        Desk::inNextWindow([=](Window& window) {
            auto& chooser = static_cast<w_sale_sel_4s&>(window);
            Desk::click(chooser.rb_1);
            Desk::type(chooser.dw_3, name);
            Desk::doubleClickCell(chooser.dw_grid, row, "cz");
        });
        Desk::click(w.cb_select);
    }

    // WX001 ticked; of WX002 50 received and 10 granted
    static void fill(w_statement& w) {
        // Ticking WX001 pays its remaining 60, and WX002 gets 50, so the statement comes to 110.
        // Lines are looked up by document because they aren't listed in the order of insertion.
        pick(w);
        Desk::clickCell(w.dw_2, rowOf(w, "WX001"), "xz");
        Desk::enter(w.dw_2, rowOf(w, "WX002"), "yhje", "10");
        Desk::enter(w.dw_2, rowOf(w, "WX002"), "bcsk", "50");
        w.dw_1.SetItem(1, "fkfs", "现金");
    }
    static void save(w_statement& w, bool audit) {
        // The first question is whether to audit as well; the second reply closes the box with the
        // result. Tests that expect a further question queue its reply themselves.
        Desk::answer(audit ? 1 : 2);
        Desk::answer(1);
        press(w, "保存");
    }

    // 李明's statement is stored, and 张华 owes, too.
    w_statement& draftBesideAnother() {
        customer("QXKH-2", "张华");
        item("FY1", "KHYSK", "80", "0", "QXKH-2");
        w_statement& w = openStatement();
        fill(w);
        save(w, false);
        return w;
    }

    // Gives discount, received, rest and state. An item not yet booked has no rest, which explains
    // the two blanks in "0 40  挂账".
    static std::string itemOf(const char* document) {
        return row("HY_qxqp_repair_jiesuan_main", "by_3 bcsk bcye by_1",
                   QStringLiteral("yw_code = '%1'").arg(document));
    }
    static std::string orderOf(const char* document) {
        return row("HY_qxqp_wtd_repair_main", "jsfs djzt", QStringLiteral("yw_code = '%1'").arg(document));
    }
};

const QString headers = "HY_qxqp_cw_ys_jsd", lines = "HY_qxqp_repair_ysjsd_detail";
// Made up of A, the day 170115, the clerk 007 and the running number 0042, one above the header
// that business() inserts.
const char* const number = "A1701150070042";

TEST_F(CustomerStatement, SettlesWhatWasTickedAndTyped) {
    execute("update HY_qxqp_repair_jiesuan_main set rzfangshi = '0' where yw_code = 'WX001'"); // 40 by cheque
    w_statement& w = openStatement();
    EXPECT_EQ(w.dw_1.GetItemString(1, "po_no").text(), number);
    EXPECT_EQ(String(w.dw_1.at(1, "po_date")).text(), "2017-01-15 09:01:00");
    // A statement can be audited once it is stored, so the button is off on a new one.
    EXPECT_FALSE(isEnabled(w, "审核"));
    pick(w);
    ASSERT_EQ(w.dw_2.RowCount(), 2);
    // Both items have the same date, and the one entered later comes first.
    EXPECT_EQ(w.dw_2.GetItemString(1, "yw_code").text(), "WX002") << "the latest first";
    EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcye").toText(), "100");
    EXPECT_EQ(w.dw_2.GetItemDecimal(2, "bcye").toText(), "60");
    EXPECT_EQ(w.dw_2.GetItemString(2, "cp").text(), "粤A1");

    fill(w);
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "110");
    save(w, true);
    EXPECT_EQ(Desk::lastBox().text, "单据审核成功。");
    EXPECT_EQ(row(headers, "by_5 bcje shr sh_date fkfs", "po_no = 'A1701150070042'"),
              "1 110 王芳 2017-01-15 09:01:00 现金");
    // 40 received before and 60 now cover the 100. WX002 got 50 and a discount of 10, which leaves
    // 40 open, so it keeps 挂账.
    EXPECT_EQ(itemOf("WX001"), "0 100 0 已付清");
    EXPECT_EQ(orderOf("WX001"), "已入账已付清 完工已结算");
    EXPECT_EQ(itemOf("WX002"), "10 50 40 挂账");
    EXPECT_EQ(orderOf("WX002"), "已付部分款 完工已结算");
    // In the stored line ysje is what had been received before, 40, and bcye what was open then,
    // 60; in the item ysje is the amount due. The method is the statement's 现金 and not that of the
    // earlier payment.
    EXPECT_EQ(row(lines, "ysje bcye rzfangshi", "yw_code = 'WX001'"), "40 60 现金") << "as it was taken";

    EXPECT_EQ(w.dw_2.GetItemDecimal(rowOf(w, "WX001"), "bcye").toText(), "0");
    EXPECT_EQ(w.dw_2.GetItemString(rowOf(w, "WX001"), "by_1").text(), "已付清");
    // The report has to show both payments of the day, the one that left a rest as well as the one
    // that settled its item.
    EXPECT_EQ(answers("dw_car_repair_cw_ys_fukuanshishou", {Date(2017, 1, 15), Date(2017, 1, 16), "%"}, "by_1"),
              "挂账 已付清");
    EXPECT_TRUE(w.st_sh.isVisible());
    EXPECT_FALSE(isEnabled(w, "保存") || isEnabled(w, "删单") || isEnabled(w, "审核"));
}

// Nothing that was typed is typed over where there is no next line.
TEST_F(CustomerStatement, EnterGoesOnInTheLastLine) {
    w_statement& w = openStatement();
    pick(w);
    Desk::clickCell(w.dw_2, 1, "yhje");
    for (const char* const text : {"10", "5", "50"}) {
        Desk::type(w, text);
        Desk::press(w, Qt::Key_Return);
    }
    EXPECT_TRUE(w.dw_button.button("保存")->hasFocus());
    w.dw_1.SetItem(1, "fkfs", "现金");
    save(w, false);
    EXPECT_EQ(row(lines, "yhje bcsk", "yw_code = 'WX002'"), "10 0");
    EXPECT_EQ(row(lines, "yhje bcsk", "yw_code = 'WX001'"), "5 50");
}

TEST_F(CustomerStatement, IsNotClosedWithWhatWasTicked) {
    // No reply is queued, since an untouched statement must close without asking.
    Close(openStatement()); // nothing was done in it
    w_statement& w = openStatement();
    fill(w);
    // 3 keeps the window open. The next three replies save, decline the audit and close the result
    // box.
    Desk::answer(3);
    Close(w);
    ASSERT_FALSE(w.isClosed());
    Desk::answer(1);
    Desk::answer(2); // not audited yet
    Desk::answer(1);
    Close(w);
    EXPECT_EQ(count(lines), 2);
}

TEST_F(CustomerStatement, IsKeptUntilItIsAudited) {
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    EXPECT_TRUE(isEnabled(w, "审核"));
    // Storing a draft books nothing: the item stays as it was until the audit.
    EXPECT_EQ(itemOf("WX001"), "0 40  挂账");

    press(w, "新单");
    EXPECT_EQ(w.dw_1.GetItemString(1, "po_no").text(), "A1701150070043");
    Desk::answer(1);
    // A customer with an unaudited statement can't get a second one, as the same items would be
    // settled twice. The message names the draft to be finished.
    pick(w);
    EXPECT_EQ(Desk::lastBox().text, "该客户还有没有审核的结算单 A1701150070042，请审核后再做结算操作！\n"
                                    "审核会把单上的金额记为已收付。没有收付的，请先改掉，或者删单。");

    find(w, number);
    EXPECT_EQ(w.dw_2.RowCount(), 2);
    Desk::inNextWindow([](Window& window) { EXPECT_EQ(window.ClassName(), "win_report_choose_ckdj"); });
    press(w, "打印");
    EXPECT_EQ(gi_rowcount, 5);

    // One reply confirms the deletion, the other closes the result.
    Desk::answer(1);
    Desk::answer(1);
    press(w, "删单");
    EXPECT_EQ(count(headers), 1);
    EXPECT_EQ(count(lines), 0);
    EXPECT_EQ(itemOf("WX001"), "0 40  挂账");
    // With the draft gone 0042 is the next free number again, so the new statement has the same
    // one.
    EXPECT_EQ(w.dw_1.GetItemString(1, "po_no").text(), number) << "a new one has begun";
}

// Three windows show the draft before a fourth audits it. Whichever command they then use, it has
// to look at the stored state and not at the screen, or the amounts would be booked again or
// deleted after booking.
TEST_F(CustomerStatement, IsAuditedOnce) {
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    std::vector<std::unique_ptr<w_statement>> others;
    for (int i = 0; i < 3; ++i) {
        others.push_back(anotherWindow());
        find(*others.back(), number);
    }
    Desk::answer(1);
    press(w, "审核");
    const QString refused = "：该单据已经审核，不能再修改或删除。";
    for (const auto& [event, caption] :
         {std::pair("ue_sh", "单据审核失败"), {"ue_saveall", "数据保存失败"}, {"ue_delete", "数据删除失败"}}) {
        Desk::answer(1);
        // Deleting asks for confirmation before it is refused, so it takes one reply more.
        if (QLatin1String(event) == "ue_delete")
            Desk::answer(1);
        others.back()->TriggerEvent(event);
        EXPECT_EQ(Desk::lastBox().text, caption + refused);
        EXPECT_TRUE(others.back()->st_sh.Text() == "已 审 核" && others.back()->dw_2.isEditProtected())
            << "shown as it is";
        // Each command gets a window that hasn't yet noticed the audit; the one just used already
        // shows it.
        others.pop_back();
    }
    EXPECT_EQ(itemOf("WX002"), "10 50 40 挂账");

    // A customer picked now begins another statement.
    customer("QXKH-2", "张华");
    // A negative amount, so this statement pays money to the customer.
    item("XS9", "xs", "-30", "0", "QXKH-2");
    pick(w, "张华");
    EXPECT_TRUE(isEnabled(w, "保存"));
    EXPECT_FALSE(w.st_sh.isVisible());
    w.dw_1.SetItem(1, "fkfs", "现金");
    Desk::click(w.cb_1);
    // Auditing a payout asks one question more than save() provides for. All three replies are 1,
    // so their order makes no difference.
    Desk::answer(1);
    save(w, true);
    EXPECT_EQ(row(headers, "kh_name", "po_no = 'A1701150070042'"), "李明");
    EXPECT_EQ(row(headers, "kh_name bcje by_5", "po_no = 'A1701150070043'"), "张华 -30 1");
}

// Whatever a colleague has changed is refused once, by each command, and then stands under one's own changes.
TEST_F(CustomerStatement, ActsOnlyOnWhatWasSeen) {
    struct Change {
        const char* sql;
        const char* lines; // on screen afterwards, with the own amount of 30 on WX001
    };
    const Change changes[] = {
        {"update HY_qxqp_repair_ysjsd_detail set bcsk = 1 where yw_code = 'WX002'", "WX001 30 WX002 1"},
        {"update HY_qxqp_cw_ys_jsd set bz = '改' where kh_name = '李明'", "WX001 30 WX002 50"},
        {"delete from HY_qxqp_repair_ysjsd_detail where yw_code = 'WX002'", "WX001 30"},
        {"insert into HY_qxqp_repair_ysjsd_detail (po_no, yw_code, kh_code, zt, zje, bcsk) "
         "values ('A1701150070042', 'WX003', 'QXKH-1', 'jsd', 900, 900)",
         "WX001 30 WX002 50 WX003 900"}};
    for (const auto& [sql, expected] : changes)
        for (const char* const command : {"保存", "审核", "删单"}) {
            SCOPED_TRACE(QString("%1 %2").arg(command, sql).toStdString());
            business();
            w_statement& w = openStatement();
            fill(w);
            save(w, false);
            Desk::enter(w.dw_2, rowOf(w, "WX001"), "bcsk", "30");
            // The item exists before the change runs, so that the line for WX003 in the last case
            // refers to something real.
            item("WX003", "jsd", "900");
            execute(sql);
            Desk::answer(1);
            if (QString(command) == "删单")
                Desk::answer(1);
            press(w, command);
            EXPECT_TRUE(Desk::lastBox().text.contains("其他用户刚刚")) << Desk::lastBox().text.toStdString();
            // The seeded header and the draft: a refused deletion must leave the draft in place.
            EXPECT_EQ(count(headers), 2);
            EXPECT_EQ(itemOf("WX001"), "0 40  挂账");
            QStringList shown;
            Decimal total;
            for (const char* const document : {"WX001", "WX002", "WX003"})
                if (const long line = rowOf(w, document)) {
                    shown << document << w.dw_2.GetItemDecimal(line, "bcsk").toText();
                    total += w.dw_2.GetItemDecimal(line, "bcsk");
                }
            EXPECT_EQ(shown.join(' '), expected);
            // The head has to add up the merged lines, not the old ones: 30 and 1 make 31 in the
            // first case, and 30, 50 and 900 make 980 in the last.
            EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje"), total);
            save(w, false);
            EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
            EXPECT_EQ(row(lines, "bcsk", "yw_code = 'WX001'"), "30");
        }
}

TEST_F(CustomerStatement, IsPrintedOnlyAsItWasSeen) {
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    // Changed behind the window's back. Printing has to stop and load the new amount, since the
    // paper would otherwise differ from what the user has just read.
    execute("update HY_qxqp_repair_ysjsd_detail set bcsk = 1 where yw_code = 'WX002'");
    Desk::answer(1);
    press(w, "打印");
    EXPECT_TRUE(Desk::lastBox().text.contains("其他用户刚刚")) << Desk::lastBox().text.toStdString();
    EXPECT_EQ(w.dw_2.GetItemDecimal(rowOf(w, "WX002"), "bcsk").toText(), "1") << "to be looked at first";
}

TEST_F(CustomerStatement, IsStoredAnewOnceAColleagueHasDeletedIt) {
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    execute("delete from HY_qxqp_cw_ys_jsd where kh_name = '李明'");
    execute("delete from HY_qxqp_repair_ysjsd_detail");
    Desk::answer(1);
    press(w, "审核");
    EXPECT_TRUE(Desk::lastBox().text.contains("已被其他用户删除"));
    // The lines are still on screen, so the statement can be stored again as a new one. It gets
    // its old number, which is free.
    save(w, true);
    EXPECT_EQ(Desk::lastBox().text, "单据审核成功。");
    EXPECT_EQ(row(headers, "bcje", "po_no = 'A1701150070042'"), "110");
    EXPECT_EQ(itemOf("WX002"), "10 50 40 挂账");
}

// Twice in a row; what was typed for one customer never lands on another's statement.
TEST_F(CustomerStatement, IsKeptWhenItsNumberIsAnothersByNow) {
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    for (const char* const its : {"A1701150070042", "A1701150070043"}) {
        Desk::enter(w.dw_2, rowOf(w, "WX001"), "bcsk", its == QLatin1String(number) ? "30" : "20");
        execute("update HY_qxqp_cw_ys_jsd set kh_code = 'QXKH-2', kh_name = '张华' where po_no = ?", {its});
        execute("update HY_qxqp_repair_ysjsd_detail set kh_code = 'QXKH-2', yw_code = 'FY1' where po_no = ?", {its});
        Desk::answer(1);
        press(w, "保存");
        EXPECT_TRUE(Desk::lastBox().text.contains("现在是 张华 的单据")) << Desk::lastBox().text.toStdString();
        // Queued ahead of the two replies in save(), because the box about the new number comes
        // first.
        Desk::answer(1); // the new number
        save(w, false);
        EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
    }
    // 20 on WX001 and 50 on WX002, as typed last. 李明 has one pair of lines, and the two pairs
    // given to 张华 make four.
    EXPECT_EQ(row(headers, "kh_name bcje", "po_no = 'A1701150070044'"), "李明 70");
    EXPECT_EQ(count(lines + " where kh_code = 'QXKH-1'"), 2);
    EXPECT_EQ(count(lines + " where kh_code = 'QXKH-2'"), 4);
}

TEST_F(CustomerStatement, ForAnotherCustomerLeavesWhatAColleagueHasChanged) {
    w_statement& w = draftBesideAnother();
    Desk::answer(1); // it becomes his
    pick(w, "张华");
    Desk::click(w.cb_1);
    // The draft is still 李明's in the database while the screen already shows 张华. Saving would
    // overwrite the colleague's change, so it is refused and 张华 gets a number of his own.
    execute("update HY_qxqp_repair_ysjsd_detail set bcsk = 1 where yw_code = 'WX002'");
    Desk::answer(1);
    press(w, "保存");
    EXPECT_TRUE(Desk::lastBox().text.contains("现在是 李明 的单据")) << Desk::lastBox().text.toStdString();
    save(w, false);
    EXPECT_EQ(count(lines + " where kh_code = 'QXKH-1' and po_no = 'A1701150070042'"), 2);
    EXPECT_EQ(row(lines, "yw_code po_no", "kh_code = 'QXKH-2'"), "FY1 A1701150070043");
}

// Though the amount was still being typed
TEST_F(CustomerStatement, CountsAsUnchangedOnceItIsStored) {
    for (const bool audits : {false, true}) {
        business();
        w_statement& w = openStatement();
        fill(w);
        // Selects the old amount and types over it without leaving the cell, so the save itself
        // has to take the text in. 60 and 70 make 130.
        Desk::clickCell(w.dw_2, rowOf(w, "WX002"), "bcsk");
        Desk::press(w.dw_2, Qt::Key_A, Qt::ControlModifier);
        Desk::type(w.dw_2, "70");
        save(w, audits);
        EXPECT_EQ(row(headers, "bcje", "po_no = 'A1701150070042'"), "130");
        // No reply is queued: if the save left anything marked as changed, closing would ask.
        Close(w);
        EXPECT_TRUE(w.isClosed());
    }
}

TEST_F(CustomerStatement, DrawsATakenNumberAnew) {
    w_statement& w = openStatement();
    fill(w);
    // The number is taken between opening and saving. The window must draw another one and put it
    // on the lines as well, or they would belong to the stranger's header.
    execute("insert into HY_qxqp_cw_ys_jsd (po_no, kh_code, czr) values (?, 'X', '007')", {number});
    Desk::answer(1); // the new number
    save(w, false);
    EXPECT_EQ(Desk::boxes().first().text, "单号 A1701150070042 已被占用，本单改用新单号 A1701150070043。");
    EXPECT_EQ(w.dw_1.GetItemString(1, "po_no").text(), "A1701150070043");
    EXPECT_EQ(count(lines + " where po_no = 'A1701150070043'"), 2);
}

// Without any statement the count starts at 0001. A typed number counts if it ends in four digits:
// JS-0012 leads to 0013, while JS-012 has three and leaves the count at 0001.
TEST_F(CustomerStatement, CountsOnFromTheHighestNumber) {
    execute("delete from HY_qxqp_cw_ys_jsd where 1 = 1");
    EXPECT_EQ(openStatement().dw_1.GetItemString(1, "po_no").text(), "A1701150070001");
    for (const auto& [typed, next] : {std::pair("JS-0012", "A1701150070013"), {"JS-012", "A1701150070001"}}) {
        execute("delete from HY_qxqp_cw_ys_jsd where 1 = 1");
        execute("insert into HY_qxqp_cw_ys_jsd (po_no, kh_code, czr) values (?, 'X', '007')", {typed});
        EXPECT_EQ(openStatement().dw_1.GetItemString(1, "po_no").text(), next);
    }
}

TEST_F(CustomerStatement, ReplacesTheLinesOfAnotherCustomer) {
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    customer("QXKH-2", "张华");
    item("FY1", "KHYSK", "80", "0", "QXKH-2");
    // 1 turns the stored statement into one for the new customer, 2 would leave it as it is and
    // begin another.
    Desk::answer(1); // the first one was a mistake
    pick(w, "张华");
    Desk::click(w.cb_1);
    save(w, false);
    // The seeded header and this one. The statement moves to number 0043 and its old header and
    // lines go, so 李明 can be given a new one.
    EXPECT_EQ(count(headers), 2) << "it is the same statement";
    EXPECT_EQ(row(lines, "count(*) max(yw_code) max(po_no) max(kh_code)", "1 = 1"), "1 FY1 A1701150070043 QXKH-2");
}

TEST_F(CustomerStatement, StaysStoredWhenItsChangesAreDroppedForAnotherCustomer) {
    w_statement& w = draftBesideAnother();
    // Changes amount and method of the stored draft without saving. After 3 everything stays on
    // screen; after 2 the database still has 110 and 现金, and the chosen method 支票 goes over to the
    // statement for 张华.
    Desk::enter(w.dw_2, rowOf(w, "WX001"), "bcsk", "30");
    w.dw_1.SetItem(1, "fkfs", "支票");
    Desk::answer(3);
    pick(w, "张华");
    EXPECT_TRUE(Desk::lastBox().text.startsWith("客户结算单 A1701150070042（李明）有改动还没有保存。"));
    EXPECT_EQ(w.dw_2.GetItemDecimal(rowOf(w, "WX001"), "bcsk").toText(), "30");
    Desk::answer(2);
    pick(w, "张华");
    Desk::click(w.cb_1);
    save(w, false);
    EXPECT_EQ(row(headers, "kh_name bcje fkfs", "po_no = 'A1701150070042'"), "李明 110 现金");
    EXPECT_EQ(row(headers, "kh_name bcje fkfs", "po_no = 'A1701150070043'"), "张华 80 支票");
}

// Chosen right after one was saved, or in place of one that isn't to be
TEST_F(CustomerStatement, OfTheNextCustomerTakesNothingOfTheOneBefore) {
    w_statement& w = draftBesideAnother();
    Desk::enter(w.dw_1, 1, "bz", "李明的欠条");
    save(w, false);
    Desk::answer(2);
    pick(w, "张华");
    EXPECT_TRUE(Desk::lastBox().text.startsWith("客户结算单 A1701150070042（李明）已经保存。"));
    Desk::click(w.cb_1);
    w.dw_1.SetItem(1, "fkfs", "现金");
    save(w, false);
    EXPECT_EQ(row(headers, "kh_name bcje bz", "po_no = 'A1701150070042'"), "李明 110 李明的欠条");
    EXPECT_EQ(row(headers, "kh_name bcje bz", "po_no = 'A1701150070043'"), "张华 80 ");

    // 李明 has to be without a draft before fill() can pick him again. The draft of 张华 goes further
    // down for the same reason.
    execute("delete from " + headers + " where kh_name = '李明'");
    press(w, "新单");
    fill(w);
    Desk::enter(w.dw_1, 1, "bz", "李明的欠条");
    execute("delete from " + headers + " where kh_name = '张华'");
    Desk::answer(2); // not to be saved
    pick(w, "张华");
    EXPECT_TRUE(w.dw_1.GetItemString(1, "bz").isEmpty());
}

// The checks come in the order customer, method, amounts. A refused save leaves the open items on
// screen so that they can be filled in.
TEST_F(CustomerStatement, SaysWhatIsMissing) {
    w_statement& w = openStatement();
    const auto saving = [&](const char* text) {
        Desk::answer(1);
        press(w, "保存");
        EXPECT_EQ(Desk::lastBox().text, text);
    };
    saving("'客户名称' 字段不能为空!");
    pick(w);
    saving("'付款方式' 字段不能为空!");
    w.dw_1.SetItem(1, "fkfs", "现金");
    saving("无账款信息无法保存");
    EXPECT_EQ(w.dw_2.RowCount(), 2) << "to be filled now";

    Desk::answer(1);
    // With every item settled, picking the customer again leaves an empty list, and auditing that
    // is refused, too.
    execute("update HY_qxqp_repair_jiesuan_main set by_1 = '已付清'");
    pick(w);
    EXPECT_EQ(Desk::lastBox().text, "您和此客户没有账款信息，或你们往来帐已平衡！");
    Desk::answer(1);
    w.ue_sh();
    EXPECT_EQ(Desk::lastBox().text, "没有明细数据，不能审核");
}

TEST_F(CustomerStatement, KeepsItsCustomerWhenTheNextCantBeRead) {
    customer("QXKH-2", "张华");
    w_statement& w = openStatement();
    fill(w);
    Desk::inNextWindow([](Window& window) {
        auto& chooser = static_cast<w_sale_sel_4s&>(window);
        Desk::click(chooser.rb_1);
        // The customer disappears after the chooser has listed him, so it still answers his code.
        // The statement must read his record before it gives up the customer it has.
        execute("delete from BA_qxqp_repair_repaircustomer_info");
        Desk::click(chooser.cb_select);
    });
    Desk::answer(1);
    Desk::click(w.cb_select);
    EXPECT_EQ(Desk::lastBox().text, "读取不到该客户的资料，请重新选择！");
    EXPECT_EQ(w.dw_1.GetItemString(1, "kh_name").text(), "李明");
    EXPECT_EQ(w.dw_2.RowCount(), 2);
}

TEST_F(CustomerStatement, TakesAFailedReadForNoAnswer) {
    w_statement& w = openStatement();
    // Makes the search for unaudited statements fail. Taking the error for "none found" would
    // allow a second statement on the same items, so the failure is reported and nothing is
    // listed.
    execute("alter table HY_qxqp_cw_ys_jsd rename to gone");
    Desk::answer(1);
    pick(w);
    EXPECT_TRUE(Desk::lastBox().text.startsWith("读取未审核的结算单失败"));
    EXPECT_EQ(w.dw_2.RowCount(), 0);
    execute("alter table gone rename to HY_qxqp_cw_ys_jsd");
}

TEST_F(CustomerStatement, ChecksWhatIsTyped) {
    w_statement& w = openStatement();
    pick(w);
    const long line = rowOf(w, "WX002");
    // Enters an amount that is to be refused and checks that the cell falls back to 0. It
    // therefore fits cells that held 0 before.
    const auto typing = [&](const char* column, const char* amount, const char* why) {
        Desk::answer(1);
        Desk::enter(w.dw_2, line, column, amount);
        EXPECT_EQ(Desk::lastBox().text, why);
        EXPECT_EQ(w.dw_2.GetItemDecimal(line, column).toText(), "0");
    };
    // The limits for a line with 100 open: one cent more is too much, and the sign has to be that
    // of the debt.
    typing("bcsk", "100.01", "实收金额大于未收金额，请输入正确实收金额！");
    typing("bcsk", "-1", "本张单据总额应向客户收款（这时输入金额应该为正数），请输入正确金额！");
    typing("yhje", "101", "优惠金额大于未收金额，请输入正确优惠金额！");
    Desk::enter(w.dw_2, line, "bcsk", "90");
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "90");
    // Either amount alone would do, but 90 and 20 make 110 of 100.
    typing("yhje", "20", "实收金额加优惠金额大于未收金额，请确认输入！");
    Desk::enter(w.dw_2, line, "yhje", "5.50");

    Desk::clickCell(w.dw_2, line, "xz");
    // The tick pays what the discount leaves: 100 less 5.50 is 94.5. With the 60 of WX001 the
    // button for all lines makes 154.5.
    EXPECT_EQ(w.dw_2.GetItemDecimal(line, "bcsk").toText(), "94.5");
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "94.5");
    Desk::clickCell(w.dw_2, line, "xz");
    EXPECT_EQ(w.dw_2.GetItemDecimal(line, "bcsk").toText(), "0");
    Desk::click(w.cb_1);
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "154.5");
    Desk::click(w.cb_2);
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "0");
    // Clearing the ticks takes back the payments but not the discount.
    EXPECT_EQ(w.dw_2.GetItemDecimal(line, "yhje").toText(), "5.5");
}

// What was received isn't given away.
TEST_F(CustomerStatement, LeadsFromTheHeadToThePayments) {
    w_statement& w = openStatement();
    const auto place = [&] { return QString("%1 %2").arg(w.dw_2.GetRow()).arg(w.dw_2.GetColumnName()); };
    pick(w);
    // Three times Enter passes the head and ends in the payment of the first line, not in its
    // discount, so an amount typed without looking counts as received.
    for (int fields = 0; fields < 3; ++fields) // address, method, remark
        Desk::press(w, Qt::Key_Return);
    for (const int key : {Qt::Key_Tab, Qt::Key_Return}) {
        Desk::type(w, "30");
        Desk::press(w, key);
    }
    EXPECT_TRUE(w.dw_button.button("保存")->hasFocus());
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "60");
    for (const int key : {Qt::Key_Tab, Qt::Key_Return}) {
        Desk::clickCell(w.dw_2, 1, "xz");
        Desk::press(w, key);
        EXPECT_EQ(place(), "1 bcsk");
    }
    Desk::press(w, Qt::Key_Backtab, Qt::ShiftModifier);
    EXPECT_EQ(place(), "1 yhje");
    Desk::clickCell(w.dw_1, 1, "bz");
    Desk::press(w, Qt::Key_Return);
    EXPECT_EQ(place(), "1 bcsk");
    Desk::clickCell(w.dw_1, 1, "bz");
    // A click into a certain cell counts as it is; the lead to the first payment applies to keys.
    Desk::clickCell(w.dw_2, 2, "yhje");
    EXPECT_EQ(place(), "2 yhje");
    w.dw_1.SetItem(1, "fkfs", "现金");
    save(w, false);
    press(w, "新单");
    find(w, number);
    EXPECT_EQ(place(), "1 bcsk");
}

// Also behind the header, which brings the current line back into view when keys lead on from it.
TEST_F(CustomerStatement, TicksTheLineUnderTheMouse) {
    // Thirty more items make the list longer than the window, so the last line is out of view
    // until the list is scrolled.
    for (int repair = 10; repair < 40; ++repair)
        item(qPrintable(QString("WX0%1").arg(repair)), "jsd", "100");
    w_statement& w = openStatement();
    pick(w);
    Desk::clickCell(w.dw_2, 1, "xz");
    Desk::clickCell(w.dw_1, 1, "bz");
    w.dw_2.verticalScrollBar()->setValue(w.dw_2.verticalScrollBar()->maximum());
    const long last = w.dw_2.RowCount();
    const QPointF place = w.dw_2.mapTo(&w, w.dw_2.cellRect(last, "xz").center());
    // Goes through Qt's handling of window system events, which moves the focus the way a real
    // click does. The press reports the left button as held, the release none.
    for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) { // as the window system tells it
        qt_handleMouseEvent(w.windowHandle(), place, w.mapToGlobal(place),
                            type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton, Qt::LeftButton, type,
                            Qt::NoModifier, 1000);
        Desk::settle();
    }
    EXPECT_EQ(w.dw_2.GetRow(), last);
    EXPECT_EQ(w.dw_2.GetItemNumber(last, "xz"), 1);
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "160");
}

TEST_F(CustomerStatement, LeftOpenOvernightIsOfTheDayItIsMade) {
    w_statement& w = openStatement();
    // Midnight passes while the statement is open. Number and date have to be taken at saving, so
    // both are those of the 16th.
    Clock::setServer(QDateTime({2017, 1, 16}, {8, 0}));
    fill(w);
    save(w, false);
    EXPECT_EQ(row(headers, "po_no po_date", "kh_name = '李明'"), "A1701160070042 2017-01-16 08:00:00");
}

TEST_F(CustomerStatement, KeepsTheNumberThatWasTyped) {
    w_statement& w = openStatement();
    Desk::enter(w.dw_1, 1, "po_no", "JS-0100");
    EXPECT_EQ(w.dw_1.GetItemString(1, "po_no").text(), "JS-0100");
    pick(w);
    EXPECT_EQ(w.dw_1.GetItemString(1, "po_no").text(), "JS-0100");
}

// Nothing is asked: there would be nothing to save.
TEST_F(CustomerStatement, IsUnchangedWhileOneOnlyLooks) {
    w_statement& w = openStatement();
    // The button for all lines has nothing to tick yet and must not mark the empty statement as
    // changed. No replies are queued anywhere in this test.
    Desk::click(w.cb_1);
    pick(w);
    press(w, " 新单");
    EXPECT_EQ(w.dw_2.RowCount(), 0);
    pick(w);
    Close(w);
    EXPECT_TRUE(w.isClosed());
}

// Equal but for what was typed on them
TEST_F(CustomerStatement, TellsItsLinesApartUnderAColleaguesChanges) {
    // Same number and same amounts as the repair WX001, so zt is what tells the two apart. Merging
    // by number alone would swap 11 and 12.
    item("WX001", "xs", "100", "40");
    w_statement& w = openStatement();
    pick(w);
    Desk::click(w.cb_1);
    w.dw_1.SetItem(1, "fkfs", "现金");
    save(w, false);
    const auto lineOf = [&](const char* kind) {
        return w.dw_2.Find("yw_code = 'WX001' and zt = '" + String(kind) + "'", 1, w.dw_2.RowCount());
    };
    Desk::enter(w.dw_2, lineOf("jsd"), "bcsk", "11");
    Desk::enter(w.dw_2, lineOf("xs"), "bcsk", "12");
    Desk::enter(w.dw_1, 1, "bz", "月底付");
    execute("update HY_qxqp_cw_ys_jsd set bz = '改' where kh_name = '李明'");
    Desk::answer(1);
    press(w, "保存");
    EXPECT_EQ(w.dw_2.GetItemDecimal(lineOf("jsd"), "bcsk").toText(), "11");
    EXPECT_EQ(w.dw_2.GetItemDecimal(lineOf("xs"), "bcsk").toText(), "12");
    // Both sides changed the remark. The stored one wins, and the message names the statement so
    // that the user can compare.
    EXPECT_EQ(w.dw_1.GetItemString(1, "bz").text(), "改");
    EXPECT_TRUE(Desk::lastBox().text.contains(QString("以下内容其他用户也改过，请核对：\n") + number));
}

// A payment set by the tick is worked out again whenever the discount changes, here 100, 90 and
// 100 again. One typed by hand stays as it is.
TEST_F(CustomerStatement, PaymentsOfTheTickFollowTheDiscount) {
    w_statement& w = openStatement();
    pick(w);
    const long line = rowOf(w, "WX002");
    const auto payment = [&] { return w.dw_2.GetItemDecimal(line, "bcsk").toText(); };
    Desk::clickCell(w.dw_2, line, "xz");
    Desk::enter(w.dw_2, line, "yhje", "10");
    EXPECT_EQ(payment(), "90");
    Desk::answer(1);
    Desk::enter(w.dw_2, line, "yhje", "101");
    // The refused 101 leaves a discount of 0, not the earlier 10, so the tick pays the full 100.
    EXPECT_EQ(payment(), "100") << "the discount was refused";
    Desk::enter(w.dw_2, line, "yhje", "30");
    Desk::enter(w.dw_2, line, "yhje", "");
    EXPECT_EQ(payment(), "100");
    Desk::enter(w.dw_2, line, "bcsk", "40");
    Desk::enter(w.dw_2, line, "yhje", "10");
    EXPECT_EQ(payment(), "40") << "it was typed";
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "40");
    Desk::click(w.cb_1);
    Desk::enter(w.dw_2, rowOf(w, "WX001"), "yhje", "10");
    // WX001 has 60 open, which a discount of 10 brings to 50.
    EXPECT_EQ(w.dw_2.GetItemDecimal(rowOf(w, "WX001"), "bcsk").toText(), "50") << "ticked with all others";
}

TEST_F(CustomerStatement, KeepsWhatWasTypedWhenItsCustomerIsChosenAgain) {
    item("WX003", "jsd", "80");
    w_statement& w = openStatement();
    fill(w);
    Desk::enter(w.dw_2, rowOf(w, "WX003"), "bcsk", "80");
    // Somebody pays 30 on WX003 meanwhile, so the 80 typed for it no longer fits what is open.
    execute("update HY_qxqp_repair_jiesuan_main set bcsk = 30 where yw_code = 'WX003'");
    item("WX004", "jsd", "5");
    Desk::clickCell(w.dw_2, rowOf(w, "WX002"), "bcsk");
    Desk::press(w.dw_2, Qt::Key_A, Qt::ControlModifier);
    Desk::type(w.dw_2, "45"); // and not left
    // Reads the open items again and puts the typed amounts back where an item is unchanged. WX004
    // appears as new, and 60 and 45 make 105.
    pick(w);
    EXPECT_EQ(w.dw_2.RowCount(), 4);
    const auto typed = [&](const char* document) {
        const long line = rowOf(w, document);
        return w.dw_2.GetItemDecimal(line, "yhje").toText() + " " + w.dw_2.GetItemDecimal(line, "bcsk").toText();
    };
    EXPECT_EQ(typed("WX001"), "0 60");
    EXPECT_EQ(typed("WX002"), "10 45");
    EXPECT_EQ(typed("WX003"), "0 0") << "it isn't what it was";
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "105");
}

// Also after another one was chosen by mistake
TEST_F(CustomerStatement, OfACustomerChosenAgainTakesHisOtherItemsToWhatIsStored) {
    w_statement& w = draftBesideAnother();
    item("WX003", "jsd", "80");
    // The rest of WX001 falls from 60 to 50, so its stored payment no longer fits and is dropped,
    // while WX002 keeps its 10 and 50.
    execute("update HY_qxqp_repair_jiesuan_main set bcsk = 50 where yw_code = 'WX001'");
    // The first round goes to 张华 and back, the second picks 李明 directly. Both must end with the
    // same list.
    for (const bool wasAnothers : {true, false}) {
        if (wasAnothers) {
            Desk::answer(1);
            pick(w, "张华");
            EXPECT_EQ(w.dw_2.RowCount(), 1);
        }
        pick(w);
        QStringList shown;
        for (long line = 1; line <= w.dw_2.RowCount(); ++line)
            for (const char* const column : {"yw_code", "bcye", "yhje", "bcsk"})
                shown << String(w.dw_2.at(line, column)).text();
        EXPECT_EQ(shown.join(' '), "WX003 80 0 0 WX002 100 10 50 WX001 50 0 0") << "WX001 isn't what it was";
        EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "50");
    }
    Desk::clickCell(w.dw_2, rowOf(w, "WX001"), "xz");
    save(w, true);
    EXPECT_EQ(row(headers, "po_no kh_name bcje", "kh_code = 'QXKH-1'"), std::string(number) + " 李明 100");
    EXPECT_EQ(itemOf("WX001"), "0 100 0 已付清");
    EXPECT_EQ(itemOf("WX002"), "10 50 40 挂账");
    // WX003 was listed but nothing was entered for it, so it isn't stored with the statement.
    EXPECT_EQ(count(lines), 2);
}

// The question says whose the statement becomes. Somebody else has audited it meanwhile, so the next one begins.
TEST_F(CustomerStatement, ChangedToAnotherCustomerAndBackAfterItsAuditBeginsAnother) {
    w_statement& w = draftBesideAnother();
    Desk::answer(1);
    pick(w, "张华");
    Desk::click(w.cb_1);
    execute("update HY_qxqp_cw_ys_jsd set by_5 = 1");
    // 2 declines the save for 张华. Going back to 李明 finds his statement audited, so it can't be
    // continued, and a new one begins with the next number.
    Desk::answer(2);
    pick(w);
    EXPECT_TRUE(Desk::lastBox().text.startsWith("客户结算单 A1701150070042（李明）已改成 张华 的，还没有保存。"));
    EXPECT_EQ(w.dw_1.GetItemString(1, "po_no").text(), "A1701150070043");
    EXPECT_FALSE(w.st_sh.isVisible());
    EXPECT_TRUE(isEnabled(w, "保存"));
    // Clears the change marks on the lines, so that nothing is left waiting to be saved when the
    // test ends.
    w.dw_2.ResetUpdate();
}

TEST_F(CustomerStatement, KeepsItsOpenItemsWhenItIsRefused) {
    // A third item to which nothing is paid. It must stay listed after a failed save and go from
    // the list after a successful one.
    item("WX003", "jsd", "80");
    w_statement& w = openStatement();
    fill(w);
    for (const char* const event : {"ue_saveall", "ue_sh"}) {
        // The failure hits the lines; the count of 0 shows that no part of them is kept. Saving
        // and auditing are both tried, as either one writes them.
        Desk::failWrite(lines);
        Desk::answer(1);
        w.TriggerEvent(event);
        EXPECT_EQ(w.dw_2.RowCount(), 3);
        EXPECT_EQ(count(lines), 0);
    }
    save(w, true);
    EXPECT_EQ(w.dw_2.RowCount(), 2);
}

TEST_F(CustomerStatement, OpenedAgainShowsWhatItSettled) {
    w_statement& w = openStatement();
    fill(w);
    save(w, true);
    const auto shown = [&] {
        QStringList cells;
        for (const char* const document : {"WX001", "WX002"})
            for (const char* const column : {"xz", "ysje", "by_3", "bcye", "yhje", "bcsk"})
                cells << String(w.dw_2.at(rowOf(w, document), column)).text();
        return cells.join(' ');
    };
    const QString settled = shown();
    // Six cells for each document. On screen ysje is what has been received in total, 40 and 60
    // for WX001, and bcye what is still open.
    EXPECT_EQ(settled, "1 100 0 0 0 60 0 50 10 40 10 50");
    press(w, "新单");
    find(w, number);
    EXPECT_EQ(shown(), settled);
    Close(w); // nothing to be saved
    EXPECT_TRUE(w.isClosed());
    // The stored line still has the amounts from before the payment. The totals on screen are
    // worked out on reading and must not be written back.
    EXPECT_EQ(row(lines, "ysje bcye", "yw_code = 'WX001'"), "40 60");
}

// What the tick has paid still follows the discount, and nothing waits to be saved.
TEST_F(CustomerStatement, OpenedAgainAsADraftKeepsItsTicks) {
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    press(w, "新单");
    find(w, number);
    // Opened, left and opened again without a queued reply: working out the ticks and totals on
    // reading must not count as a change.
    press(w, "新单");
    find(w, number);
    Desk::enter(w.dw_2, rowOf(w, "WX001"), "yhje", "10");
    // The payment follows the discount from 60 to 50, so the tick was recognised. WX002 was typed
    // and has none.
    EXPECT_EQ(w.dw_2.GetItemDecimal(rowOf(w, "WX001"), "bcsk").toText(), "50");
    EXPECT_TRUE(w.dw_2.GetItemNumber(rowOf(w, "WX002"), "xz").isNull());
}

// Items may say nothing of a discount, and statements of other programs another total than their lines.
TEST_F(CustomerStatement, AddsUpWhateverIsLeftOut) {
    execute("update HY_qxqp_repair_jiesuan_main set by_3 = null");
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    // A header whose total disagrees with its lines. Paper and screen have to add up the lines and
    // show 110, and the next save corrects the stored 5.
    execute("update " + headers + " set bcje = 5 where po_no = ?", {number});

    DataStore paper("dw_car_repair_cw_ysjsd_print");
    paper.SetTransObject(sqlca);
    ASSERT_EQ(paper.Retrieve(number), 2);
    // Nothing is left of WX001 and 40 of WX002; the empty by_3 has to count as 0 here, or the sum
    // would be empty as well.
    EXPECT_EQ(paper.at(1, "rest").toDecimal() + paper.at(2, "rest").toDecimal(), 40);
    EXPECT_EQ(paper.displayText(1, *paper.layout().find("paid")), "110.00  未审核，款项尚未收付");

    press(w, "新单");
    find(w, number);
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje"), 110);
    press(w, "新单"); // nothing to ask
    find(w, number);
    save(w, false);
    EXPECT_EQ(row(headers, "bcje", "by_5 = 0"), "110");
}

TEST_F(CustomerStatement, OfARenamedCustomerIsStillHis) {
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    // The statement still has the old name. The unaudited draft is found by the customer's code,
    // so the rename doesn't open a way to a second one.
    execute("update BA_qxqp_repair_repaircustomer_info set cz = '李明明'");
    press(w, "新单");
    Desk::answer(1);
    pick(w, "李明明");
    EXPECT_TRUE(Desk::lastBox().text.contains(number)) << Desk::lastBox().text.toStdString();
}

// Whoever else was chosen meanwhile
TEST_F(CustomerStatement, DeletingNamesWhatIsStored) {
    w_statement& w = draftBesideAnother();
    Desk::answer(1); // it becomes his
    pick(w, "张华");
    // 2 declines, so the question itself can be read. It names 李明, whose draft would be deleted,
    // although the screen shows 张华.
    Desk::answer(2);
    press(w, "删单");
    EXPECT_EQ(Desk::lastBox().text, "真的要删除客户结算单 A1701150070042（李明）吗?");
}

TEST_F(CustomerStatement, SaysThatTheChosenOneIsGone) {
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    Desk::inNextWindow([](Window& window) {
        // The statement disappears between the finder's listing it and the choice, so opening has
        // to cope with a number that no longer exists.
        execute("delete from HY_qxqp_cw_ys_jsd where kh_name = '李明'");
        Desk::click(static_cast<w_finder&>(window).cb_2);
    });
    Desk::answer(1);
    press(w, "打开");
    EXPECT_TRUE(Desk::lastBox().text.contains("已不存在"));
    EXPECT_EQ(w.dw_2.RowCount(), 2) << "still on screen";
}

TEST_F(CustomerStatement, KnowsItsItems) {
    // These items share numbers with others or are alike in kind and amount, so a line has to
    // remember which item it came from and not just the document number.
    item("WX001", "xs", "7");
    item("WX002", "jsd", "5");
    item("WX002", "jsd", "5");
    w_statement& w = openStatement();
    pick(w);
    Desk::click(w.cb_1);
    w.dw_1.SetItem(1, "fkfs", "现金");
    save(w, false);
    const auto auditing = [&](const char* text) {
        Desk::answer(1);
        press(w, "审核");
        EXPECT_EQ(Desk::lastBox().text, text);
    };
    // Another payment came in between.
    execute("update HY_qxqp_repair_jiesuan_main set bcsk = 41 where yw_code = 'WX001' and zt = 'jsd'");
    // 41 received instead of 40 means that the 60 on the statement is no longer what is open.
    // Auditing must refuse instead of booking too much.
    auditing("单据审核失败：单据 WX001 的账款已变动，请删除本单后重新结算。");
    execute("update HY_qxqp_repair_jiesuan_main set bcsk = 40 where yw_code = 'WX001' and zt = 'jsd'");

    // Read back, repairs have one number, and some of them are alike in everything, or but for their day.
    find(w, number);
    item("WX002", "jsd", "5");
    item("WX002", "jsd", "5");
    execute("update HY_qxqp_repair_jiesuan_main set yw_date = '2017-01-12' where xh = 7");
    // Picking the customer again adds the two new items to the stored draft; the one with the
    // later date moves to the top.
    pick(w);
    EXPECT_EQ(String(w.dw_2.GetItemDate(1, "yw_date")).text(), "2017-01-12");
    Desk::click(w.cb_1);
    auditing("单据审核成功。");
    EXPECT_EQ(count("HY_qxqp_repair_jiesuan_main where by_1 = '已付清'"), 7);
    // Seven different items behind seven lines: none was booked twice in place of its twin.
    EXPECT_EQ(value("select count(distinct item_xh) from HY_qxqp_repair_ysjsd_detail").toLong(), 7);
}

TEST_F(CustomerStatement, CountsEmptiedAmountsAsNothing) {
    // With nothing recorded as received the full 100 of WX001 is open, and the tick pays that. An
    // empty amount must not make the sums empty.
    execute("update HY_qxqp_repair_jiesuan_main set bcsk = null, by_3 = null where yw_code = 'WX001'");
    w_statement& w = openStatement();
    fill(w);
    Desk::enter(w.dw_2, rowOf(w, "WX002"), "bcsk", "");
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "100");
    save(w, true);
    EXPECT_EQ(itemOf("WX002"), "10 0 90 挂账") << "the discount alone is kept";
    EXPECT_EQ(itemOf("WX001"), "0 100 0 已付清");
}

TEST_F(CustomerStatement, IsKeptUntilTheUserLetsItGo) {
    w_statement& w = openStatement();
    fill(w);
    // 3 calls off either command, so the statement is still there for the next one.
    for (const char* const command : {" 新单", "打开"}) {
        Desk::answer(3);
        press(w, command);
        EXPECT_EQ(Desk::lastBox().text, "保存所做的改变吗?");
    }
    // The changes may be dropped, but Escape leaves the finder without a choice, so nothing
    // replaces the statement and it stays on screen.
    Desk::answer(2);
    Desk::inNextWindow([](Window& window) { Desk::press(window, Qt::Key_Escape); });
    press(w, "打开");
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "110");
    EXPECT_EQ(w.dw_2.RowCount(), 2);
}

// Whatever changes the lines, the head shows what they add up to.
TEST_F(CustomerStatement, AddsUpItsLinesAtOnce) {
    const auto total = [](w_statement& w) { return w.dw_1.GetItemDecimal(1, "bcje").toText(); };
    w_statement& w = openStatement();
    fill(w);
    Desk::answer(1);
    // 200 is more than the 100 open. The cell falls back to 0, not to the 50 from before, so the
    // total is the 60 of WX001.
    Desk::enter(w.dw_2, rowOf(w, "WX002"), "bcsk", "200");
    EXPECT_EQ(total(w), "60") << "a refused amount leaves nothing";
    EXPECT_FALSE(w.dw_1.isEnterable(1, w.dw_1.definition()->column("bcje"))) << "nor can it be typed over";
    customer("QXKH-2", "张华");
    item("FY1", "KHYSK", "80", "0", "QXKH-2");
    Desk::answer(3);
    pick(w, "张华");
    EXPECT_EQ(total(w), "60");
    Desk::answer(2);
    pick(w, "张华");
    EXPECT_EQ(total(w), "0");
    Desk::clickCell(w.dw_2, 1, "yhje");
    Desk::press(w.dw_2, Qt::Key_A, Qt::ControlModifier);
    // Left unfinished in the cell. The button has to take the 5 in before it ticks, so that 75 is
    // paid of the 80.
    Desk::type(w.dw_2, "5");
    Desk::click(w.cb_1); // without leaving the field
    EXPECT_EQ(total(w), "75");
}

// A refused audit must leave the window usable: once the item fits again, the same window audits
// it without reading the draft anew.
TEST_F(CustomerStatement, CanBeAuditedAgainAfterAFailure) {
    w_statement& w = openStatement();
    fill(w);
    save(w, false);
    execute("update HY_qxqp_repair_jiesuan_main set bcsk = 41 where yw_code = 'WX001'");
    Desk::answer(1);
    press(w, "审核");
    EXPECT_EQ(Desk::lastBox().text, "单据审核失败：单据 WX001 的账款已变动，请删除本单后重新结算。");
    execute("update HY_qxqp_repair_jiesuan_main set bcsk = 40 where yw_code = 'WX001'");
    Desk::answer(1);
    press(w, "审核");
    EXPECT_EQ(itemOf("WX001"), "0 100 0 已付清");
}

// With a negative amount the checks and states work the other way round: 20 of the 50 are paid
// back, 30 stay open and the item isn't settled.
TEST_F(CustomerStatement, RefundsAPart) {
    execute("update HY_qxqp_repair_jiesuan_main set ysje = -50, zt = 'xsth' where yw_code = 'WX002'");
    w_statement& w = openStatement();
    pick(w);
    Desk::enter(w.dw_2, rowOf(w, "WX002"), "bcsk", "-20");
    w.dw_1.SetItem(1, "fkfs", "现金");
    Desk::answer(1);
    // Stores without asking about the audit, so one reply for the result box is enough. The audit
    // below asks before paying out and needs two.
    EXPECT_EQ(w.ue_save(0), 1);
    EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
    Desk::answer(1);
    Desk::answer(1);
    w.ue_sh();
    EXPECT_EQ(itemOf("WX002"), "0 -20 -30 挂账");
}

TEST_F(CustomerStatement, AsksBeforeAnOrderIsSettledAtItsOldAmount) {
    // The order now says 1200 while its item was booked at 100. The statement settles the item, so
    // the user has to be asked first.
    execute("update HY_qxqp_wtd_repair_main set zje = 1200 where yw_code = 'WX002'");
    const QString outdated = "单据 WX002 是按 100.00 元入账的，现在的金额是 1,200.00 元。"
                             "要按新金额结算，请先在“财务 - 应收总账 - "
                             "明细账”中右击这张单据，选“反入账”，再到原单据重新入账（未收付的填 0）。";
    w_statement& w = openStatement();
    fill(w);
    Desk::answer(1);
    // The first reply agrees to the audit, this one declines to go on with the old amount. The
    // statement is stored all the same, as by_5 0 below shows.
    Desk::answer(2);
    press(w, "保存");
    EXPECT_EQ(Desk::lastBox().text, outdated + "\n仍按入账金额结算吗?");
    EXPECT_EQ(itemOf("WX001"), "0 40  挂账");
    EXPECT_EQ(row(headers, "by_5 bcje", "po_no = 'A1701150070042'"), "0 110");
    Desk::answer(1);
    Desk::answer(1);
    press(w, "审核");
    EXPECT_EQ(itemOf("WX002"), "10 50 40 挂账");
}

// Of all his cards, in both lists
TEST_F(CustomerStatement, TellsWhatElseThereIsOfItsCustomer) {
    const QString nothing = "您和此客户没有账款信息，或你们往来帐已平衡！\n";
    // A second card with the same name. The two have different mc, by which the messages tell them
    // apart.
    customer("QXKH-2", "李明");
    execute("update BA_qxqp_repair_repaircustomer_info set mc = case customer_id when 'QXKH-1' then '粤A1' else '粤A2' "
            "end");
    w_statement& w = openStatement();
    // vehicle is the row in the chooser, so 1 is the card QXKH-1 and 2 is QXKH-2.
    const auto expect = [&](long vehicle, const QString& says) {
        Desk::answer(1);
        pick(w, "李明", vehicle);
        EXPECT_EQ(Desk::lastBox().text, says);
    };
    pick(w);
    expect(2, nothing + "同名的 汽修客户 粤A1 还有未结的账款，请另行选择。");

    // A debt is listed: only what he might pay twice, and what else he owes
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, cz, cp, djzt) values ('WX3', '李明', '粤A3', '完工未结算')");
    execute("insert into HY_qxqp_cw_custom_ys (po_no, kh_code, by_5) values ('YS1', 'QXKH-1', 0)");
    execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('LSKH-1', '李明')");
    item("YS2", "CHYFK", "-400", "0", "QXKH-2");
    item("XS1", "xs", "30", "0", "LSKH-1");
    // The first card has debts to list. The message therefore leaves out the unsettled order and
    // keeps to advances that would lower the payment and to other debts.
    expect(1, "该客户还有未审核的预收款单，审核后才会列出。\n"
              "同名的 配件客户 还有未结的账款，请另行选择。\n"
              "同名的 汽修客户 粤A2 "
              "还有余款。要抵扣，请先为那位客户开结算单，只退还要抵扣的金额，再在本单收款；已退还的不用再退。");

    // An advance alone would be paid back.
    expect(2, "该客户还有没结清的维修委托单，入账（未收付的填 0）或审核后才会列出。\n"
              "同名的 汽修客户 粤A1、配件客户 还有未结的账款，请另行选择。");

    // With all items settled the other cards have nothing more to mention; what remains are the
    // documents that haven't become items yet.
    execute("update HY_qxqp_repair_jiesuan_main set by_1 = '已付清'");
    expect(1, nothing + "该客户还有未审核的预收款单、没结清的维修委托单，入账（未收付的填 0）或审核后才会列出。");
}

// 散客 is a name that many strangers share. A record under it says nothing about another, so neither
// the debt of the other card nor the order may be mentioned, as they would be for 李明.
TEST_F(CustomerStatement, TellsAWalkInNothingOfOthers) {
    customer("QXKH-2", "散客");
    customer("QXKH-3", "散客");
    item("WX3", "jsd", "100", "0", "QXKH-2");
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, cz, cp, djzt) values ('WX4', '散客', '粤A3', '完工未结算')");
    w_statement& w = openStatement();
    pick(w, "散客", 1);
    EXPECT_EQ(w.dw_2.RowCount(), 1);
    Desk::answer(1);
    pick(w, "散客", 2);
    EXPECT_EQ(Desk::lastBox().text, "您和此客户没有账款信息，或你们往来帐已平衡！");
}

TEST_F(CustomerStatement, LeavesTheRestOfAnAdvance) {
    item("YS1", "CHYFK", "-5000");
    w_statement& w = openStatement();
    pick(w);
    Desk::click(w.cb_1);
    w.dw_1.SetItem(1, "fkfs", "现金");
    // Agrees to the audit; the next reply declines paying out. The total is -5000 and 60 and 100,
    // which makes -4840.
    Desk::answer(1);
    Desk::answer(2);
    press(w, "保存");
    EXPECT_EQ(Desk::lastBox().text, "本单要付给客户 4,840.00 元。现在付吗?\n"
                                    "选择<否>--只抵扣的，请先把负数行的本次金额合计改为 -160.00。");
    EXPECT_EQ(itemOf("YS1"), "0 0  挂账");
    // Uses just as much of the advance as the two repairs need. The total is then 0, nobody is
    // paid, and save() gets by with its two replies.
    Desk::enter(w.dw_2, rowOf(w, "YS1"), "bcsk", "-160.00");
    save(w, true);
    EXPECT_EQ(itemOf("YS1"), "0 -160 -4840 挂账");
    EXPECT_EQ(itemOf("WX001"), "0 100 0 已付清");
}

TEST_F(CustomerStatement, IsSavedByClosingWithARefundOfWhatWasOverpaid) {
    // 130 received of 100 due leaves -30 open, so an item with a positive amount here takes a
    // negative payment.
    execute("update HY_qxqp_repair_jiesuan_main set bcsk = 130 where yw_code = 'WX002'");
    w_statement& w = openStatement();
    pick(w);
    Desk::enter(w.dw_2, rowOf(w, "WX002"), "bcsk", "-20");
    w.dw_1.SetItem(1, "fkfs", "现金");
    // The same three replies as for closing any filled statement: save, don't audit, close the
    // result box.
    Desk::answer(1);
    Desk::answer(2); // not audited yet
    Desk::answer(1);
    Close(w);
    EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
    EXPECT_FALSE(openWindow("w_car_cw_ysjsd"));
    EXPECT_EQ(row(lines, "yw_code bcsk", "1 = 1"), "WX002 -20");
}

TEST_F(CustomerStatement, HandlesThousandsOfItems) {
    // Inserted through sqlca and committed once at the end, so the 2000 rows form a single
    // transaction.
    for (int i = 0; i < 2000; ++i)
        sqlca.Execute("insert into HY_qxqp_repair_jiesuan_main (yw_code, zt, ysje, khcode, by_1) "
                      "values (?, 'jsd', 1, 'QXKH-1', '挂账')",
                      {"W" + QString::number(i)});
    ASSERT_TRUE(sqlca.Commit());
    w_statement& w = openStatement();
    pick(w);
    Desk::click(w.cb_1);
    w.dw_1.SetItem(1, "fkfs", "现金");
    save(w, true);
    // The 2000 items and the two from business().
    EXPECT_EQ(count("HY_qxqp_repair_jiesuan_main where by_1 = '已付清'"), 2002);
}

TEST_F(CustomerStatement, BooksAllOrNothing) {
    bool audited = false;
    // A pointer, because the preparation opens a new window in every round and the later steps
    // have to use that one.
    w_statement* w = nullptr;
    Desk::sweepFailures(
        [&] {
            business();
            w = &openStatement();
            fill(*w);
            audited = false;
        },
        [&] {
            Desk::answer(1);
            Desk::answer(1);
            w->ue_sh();
            audited = w->st_sh.isVisible();
        },
        [&] { return audited && itemOf("WX001") == "0 100 0 已付清"; });
}
// What was booked without a code is the owner's, unless somebody else has the vehicle.
TEST_F(CustomerStatement, FindsWhatWasBookedWithoutACode) {
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, mc) values ('QXKH-2', '张华', '粤B1')");
    execute("update BA_qxqp_repair_repaircustomer_info set mc = '粤A1' where customer_id = 'QXKH-1'");
    // Neither item has a code, and both have the name 李明. What decides is cp: 粤A1 belongs to his
    // record, while 粤B1 belongs to 张华, so WX004 isn't listed for him.
    item("WX003", "jsd", "7", "0", "");
    item("WX004", "jsd", "7", "0", "");
    execute("update HY_qxqp_repair_jiesuan_main set cp = '粤B1' where yw_code = 'WX004'");
    w_statement& w = openStatement();
    pick(w);
    EXPECT_EQ(w.dw_2.RowCount(), 3);
    EXPECT_EQ(rowOf(w, "WX004"), 0);
    Desk::click(w.cb_1);
    w.dw_1.SetItem(1, "fkfs", "现金");
    save(w, false);
    // Opened again from the database, the line still has to lead to its item, although that has no
    // code to search by. The audit then enters QXKH-1 there.
    press(w, "新单");
    find(w, number);
    Desk::answer(1);
    press(w, "审核");
    EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "khcode bcsk by_1", "yw_code = 'WX003'"), "QXKH-1 7 已付清");
}

TEST_F(CustomerStatement, IsMadeForRetailCustomersWhoStillOwe) {
    for (const char* const code : {"LSKH-1", "LSKH-2"})
        execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz, tybz) values (?, '李明', 1)", {code});
    // LSKH-2 gets a debt and LSKH-1 none, so the chooser opened from a statement lists one of the
    // two.
    item("XS1", "xs", "7", "0", "LSKH-2");
    w_statement& w = openStatement();
    Desk::inNextWindow([](Window& window) {
        auto& chooser = static_cast<w_sale_sel_4s&>(window);
        EXPECT_EQ(chooser.dw_grid.RowCount(), 1);
        Desk::doubleClickCell(chooser.dw_grid, 1, "cz");
    });
    Desk::answer(1);
    Desk::click(w.cb_select);
    // The message points to the repair customer of that name, whose WX001 and WX002 are open.
    EXPECT_EQ(Desk::lastBox().text, "同名的 汽修客户 还有未结的账款，请另行选择。") << "for his car";
    EXPECT_EQ(rowOf(w, "XS1"), 1);
}
} // namespace

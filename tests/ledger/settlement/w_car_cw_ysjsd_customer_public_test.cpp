/*
 * Opens the dialog that settles a customer's document at the counter, works it by keyboard and
 * mouse, and checks what was booked. settle() hands it a document and a customer, and the given
 * steps run inside the open dialog. Unlike a supplier's statement, which is saved and audited
 * separately, the button for saving here stores the statement and books it at once. Later checks
 * read the receivable, the repair order and the stored statement. Boxes are answered in the order
 * in which the answers were queued, before the action that brings them up.
 */
#include "ledger/settlement/w_car_cw_ysjsd_customer_public.h"

#include "common/globals.h"
#include "groundwork/dialogs/w_select.h"
#include "runtime/values/clock.h"
#include "tests/support/books.h"
#include "tests/support/office.h"

namespace {
using Dialog = w_car_cw_ysjsd_customer_public;
const QString headers = "HY_qxqp_cw_ys_jsd", lines = "HY_qxqp_repair_ysjsd_detail";
const char* const printed = "存盘成功!是否立即打印?";

// 李明's repair cost 500; 200 were received and 50 granted.
class CounterSettlement : public Office {
protected:
    static void business() {
        open();
        Clock::setServer(QDateTime({2025, 3, 5}, {9, 1}));
        gs_operid = "007";
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz) values ('QXKH-1', '李明')");
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, jsfs) values ('WX1', '已付部分款')");
        item("WX1", "jsd", "500", "200", "50");
    }
    // by_3 holds what was granted, bcfse what is due without it, and bcye the rest. For WX1 that
    // is 500 - 50 = 450 and 450 - 200 = 250. A negative due stands for money the customer has to
    // get.
    static void item(const char* document, const char* kind, const char* due, const char* received = "0",
                     const char* discounted = "0") {
        const Decimal open = Decimal(due) - Decimal(discounted);
        execute("insert into HY_qxqp_repair_jiesuan_main (yw_code, zt, ysje, bcsk, by_3, bcfse, bcye, khcode, kh, cp, "
                "by_1, rzfangshi) values (?, ?, ?, ?, ?, ?, ?, 'QXKH-1', '李明', '粤A1', '已付部分款', '1')",
                {document, kind, Decimal(due), Decimal(received), Decimal(discounted), open, open - Decimal(received)});
        balanceBooks();
    }
    void SetUp() override {
        Office::SetUp();
        business();
    }
    void TearDown() override {
        expectBooksAgree();
        Office::TearDown();
    }
    // The steps must be registered before the dialog opens, because they run within
    // OpenWithParm(). They are held by reference, which is enough for that time.
    static void settle(const st_fk& fk, const std::function<void(Dialog&)>& steps) {
        Desk::inNextWindow([&](Window& window) { steps(static_cast<Dialog&>(window)); });
        OpenWithParm("w_car_cw_ysjsd_customer_public", fk);
    }
    static inline const st_fk repair{.yw_code = "WX1", .khcode = "QXKH-1"};
    // Its own answer is for the last box. Answers to questions that come earlier, such as the one
    // about printing, must be queued before the call.
    static void save(Dialog& w, const char* says) {
        Desk::answer(1);
        Desk::click(w.cb_1);
        EXPECT_EQ(Desk::lastBox().text, says);
    }
    // Fits documents with one row. Tests that give WX1 a second one select by zt as well.
    static std::string itemOf(const char* document) {
        return row("HY_qxqp_repair_jiesuan_main", "bcsk by_3 bcye by_1", QString("yw_code = '%1'").arg(document));
    }
    static std::string order() { return row("HY_qxqp_wtd_repair_main", "jsfs djzt"); }
};

TEST_F(CounterSettlement, TakesTheRestByKeyboardAndPrints) {
    settle(repair, [](Dialog& w) {
        EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcye").toText(), "250");
        Desk::clickCell(w.dw_2, 1, "yhje");
        Desk::type(w, "50");
        // As long as no payment was typed, it follows the discount: 250 - 50 = 200.
        EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcsk").toText(), "200");
        EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "200");
        // Four times Return leads from the discount to the button, and the fifth presses it.
        for (int field = 0; field < 4; ++field)
            Desk::press(w, Qt::Key_Return);
        // Yes to printing, which opens the window awaited below.
        Desk::answer(1);
        Desk::inNextWindow([](Window& paper) { EXPECT_EQ(paper.ClassName(), "win_report_choose_ckdj"); });
        Desk::press(w, Qt::Key_Return); // 保存
        EXPECT_TRUE(Desk::lastBox().text.startsWith(printed));
        EXPECT_FALSE(w.cb_1.isEnabled());
        EXPECT_TRUE(w.st_sh.isVisible());
    });
    EXPECT_EQ(itemOf("WX1"), "400 100 0 已付清");
    EXPECT_EQ(order(), "已入账已付清 完工已结算");
    EXPECT_EQ(row(headers, "po_no kh_code fkfs bcje by_5 shr"), "A2503050070001 QXKH-1 现金 200 1 王芳");
    // The line keeps the state before the payment, 200 received, 50 granted and 250 open, beside
    // the 50 and 200 that it adds.
    EXPECT_EQ(row(lines, "po_no ysje by_3 bcye yhje bcsk rzfangshi"), "A2503050070001 200 50 250 50 200 现金");

    Desk::answer(1);
    OpenWithParm("w_car_cw_ysjsd_customer_public", repair);
    EXPECT_EQ(Desk::lastBox().text, "您和此客户没有账款信息，或你们往来帐已平衡！");
}

// The amount is typed at once, and what was typed stays, whatever is granted afterwards.
TEST_F(CounterSettlement, BeginsWithThePayment) {
    settle(repair, [](Dialog& w) {
        Desk::type(w, "120.004");
        Desk::press(w, Qt::Key_Return);
        Desk::enter(w.dw_2, 1, "yhje", "30");
        // Had the payment not been typed, the discount would have made it 250 - 30 = 220.
        EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcsk").toText(), "120");
        Desk::enter(w.dw_2, 1, "bz", "月底付清");
        Desk::answer(2);
        save(w, "存盘成功!");
        EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcye").toText(), "100") << "what is left";
    });
    EXPECT_EQ(row(headers, "bz"), "月底付清");
    EXPECT_EQ(itemOf("WX1"), "320 80 100 已付部分款");
}

TEST_F(CounterSettlement, ForgetsAnAmountThatWasEmptied) {
    settle(repair, [](Dialog& w) {
        Desk::enter(w.dw_2, 1, "bcsk", "120");
        Desk::enter(w.dw_2, 1, "bcsk", "");
        Desk::press(w, Qt::Key_Escape);
        // No answer is queued: with the amount emptied there is nothing to ask about, and Escape
        // closes the dialog at once.
        EXPECT_TRUE(w.isClosed()) << "nothing typed is lost";
    });
    settle(repair, [](Dialog& w) {
        Desk::enter(w.dw_2, 1, "bcsk", "120");
        Desk::enter(w.dw_2, 1, "bcsk", "");
        Desk::enter(w.dw_2, 1, "yhje", "30");
        // An emptied payment counts as not typed, so it follows the discount again. Emptied after
        // the discount, it returns to the same 220.
        EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcsk").toText(), "220");
        Desk::enter(w.dw_2, 1, "bcsk", "120");
        Desk::enter(w.dw_2, 1, "bcsk", "");
        EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcsk").toText(), "220") << "whichever was typed first";
        EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "220");
        Desk::answer(2);
        Desk::press(w, Qt::Key_Escape);
        // The usual button is the one that stays, so a hasty Return loses nothing.
        EXPECT_EQ(Desk::lastBox().defaultButton, 2);
        EXPECT_FALSE(w.isClosed());
        Desk::answer(1);
        Desk::click(w.cb_2);
        EXPECT_TRUE(w.isClosed());
    });
    EXPECT_EQ(itemOf("WX1"), "200 50 250 已付部分款");
}

// The 0 stood there already; typed, it means that nothing is paid.
TEST_F(CounterSettlement, GrantsADiscountToWhoPaysLater) {
    settle(repair, [](Dialog& w) {
        // Unlike an emptied field, a typed 0 is kept when the discount comes, otherwise 220 would
        // be booked as received.
        Desk::type(w, "0");
        Desk::press(w, Qt::Key_Return);
        Desk::enter(w.dw_2, 1, "yhje", "30");
        Desk::answer(2);
        save(w, "存盘成功!");
    });
    EXPECT_EQ(itemOf("WX1"), "200 80 220 已付部分款");
}

TEST_F(CounterSettlement, AsksBeforeItTakesWhatCouldBeSetOff) {
    // The customer has 100 to his credit. Taking the full 250 in cash brings up the question, and
    // the answer 2 books nothing.
    item("YS1", "CHYFK", "-100");
    settle(repair, [](Dialog& w) {
        Desk::type(w, "250");
        Desk::press(w, Qt::Key_Return);
        Desk::answer(2);
        Desk::click(w.cb_1);
        EXPECT_EQ(Desk::lastBox().text, "客户还有余款（如预收款）100.00 元。\n要抵扣的，请选<否>并取消，用“财务 - "
                                        "客户结算单”。\n要这样入账吗?");
        EXPECT_EQ(itemOf("WX1"), "200 50 250 已付部分款");
        // This leaves 100 open, just as much as the credit, so the question does not come and two
        // answers are enough.
        Desk::enter(w.dw_2, 1, "bcsk", "150"); // the rest will be set off
        Desk::answer(2);
        save(w, "存盘成功!");
    });
    EXPECT_EQ(itemOf("WX1"), "350 50 100 已付部分款");
}

TEST_F(CounterSettlement, PaysARefundBackWithoutAMinus) {
    item("TH1", "xsth", "-80");
    settle({.yw_code = "TH1", .khcode = "QXKH-1"}, [](Dialog& w) {
        // Typed without a sign, the amounts are booked with that of the document: -50 and -10 on
        // -80 leave -20.
        Desk::type(w, "50");
        Desk::press(w, Qt::Key_Return);
        Desk::enter(w.dw_2, 1, "yhje", "10");
        // The first attempt is declined at the question. The second answers it with yes, then no
        // to printing, then the message.
        Desk::answer(2);
        Desk::click(w.cb_1);
        EXPECT_EQ(Desk::lastBox().text, "本单要付给客户 50.00 元。现在付吗?");
        Desk::answer(1);
        Desk::answer(2);
        save(w, "存盘成功!");
    });
    EXPECT_EQ(itemOf("TH1"), "-50 -10 -20 已付部分款");
}

TEST_F(CounterSettlement, SettlesAllLinesOrNone) {
    // A second receivable of the same document, listed first. WX2 belongs to the same customer but
    // to another document, and is not listed.
    item("WX1", "KHYSK", "80");
    item("WX2", "jsd", "10");
    settle(repair, [](Dialog& w) {
        ASSERT_EQ(w.dw_2.RowCount(), 2);
        w.dw_2.SetItem(1, "bcsk", 80);
        // One more than the 250 that are open. The line with 80 would fit but must not be booked
        // either.
        w.dw_2.SetItem(2, "bcsk", 251);
        save(w, "收款金额大于欠款金额，不能保存。");
        EXPECT_EQ(count(headers), 0);
        EXPECT_EQ(count("HY_qxqp_repair_jiesuan_main where by_1 = '已付清'"), 0);
        // 249 + 80 = 329 for the statement, and 1 stays open, so the order is not paid in full.
        Desk::type(w, "249"); // the cursor is back in that amount
        Desk::answer(2);
        save(w, "存盘成功!");
    });
    EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "bcsk bcye", "yw_code = 'WX1' and zt = 'jsd'"), "449 1");
    EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "bcsk bcye", "zt = 'KHYSK'"), "80 0");
    EXPECT_EQ(row(headers, "bcje"), "329");
    EXPECT_EQ(order(), "已付部分款 完工已结算");
}

// A line that was paid in no way yet is paid like the statement.
TEST_F(CounterSettlement, BooksEachLineWithAMethod) {
    item("WX1", "KHYSK", "80");
    // With '2' the lines bring no method along, while the '1' from item() shows as 现金 without
    // being typed.
    execute("update HY_qxqp_repair_jiesuan_main set rzfangshi = '2'");
    settle(repair, [](Dialog& w) {
        Desk::enter(w.dw_2, 1, "bcsk", "80");
        Desk::enter(w.dw_2, 1, "rzfangshi", "现金");
        Desk::enter(w.dw_2, 2, "bcsk", "250");
        Desk::answer(2);
        save(w, "存盘成功!");
    });
    EXPECT_EQ(count("HY_qxqp_repair_jiesuan_main where rzfangshi = '现金'"), 2);
}

TEST_F(CounterSettlement, IsRefusedWhenTheItemWasPaidElsewhere) {
    // Queues 2 and 1 for two boxes, or just 1 when a refusal is the only box to come.
    const auto take = [](Dialog& w, const char* amount, int boxes) {
        Desk::enter(w.dw_2, 1, "bcsk", amount);
        for (int i = 0; i < boxes; ++i)
            Desk::answer(boxes - i); // no to printing
        Desk::click(w.cb_1);
    };
    settle(repair, [&](Dialog& w) {
        // A second dialog on the same document books 30 while the first still shows 250 as open.
        // The first must then refuse, although 250 was right when it was opened.
        settle(repair, [&](Dialog& other) { take(other, "30", 2); });
        take(w, "250", 1);
        EXPECT_EQ(Desk::lastBox().text, "数据保存失败：单据 WX1 的账款已变动，请关闭本窗口，重新打开后再结算。");
        EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcsk").toText(), "250");
        Desk::answer(1); // given up
    });
    EXPECT_EQ(itemOf("WX1"), "230 50 220 已付部分款");
    EXPECT_EQ(count(headers), 1);
}

TEST_F(CounterSettlement, SaysWhatIsMissing) {
    execute("update HY_qxqp_repair_jiesuan_main set rzfangshi = '2'"); // it was left open
    settle(repair, [](Dialog& w) {
        save(w, "'付款方式' 字段不能为空!");
        // The cursor is put into the field that is missing.
        EXPECT_EQ(w.dw_2.GetColumnName(), "rzfangshi");
        Desk::enter(w.dw_2, 1, "rzfangshi", "现金");
        // With a method given, the next complaint is that no amount was entered. The line stays
        // for another attempt.
        save(w, "无账款信息无法保存");
        EXPECT_EQ(w.dw_2.RowCount(), 1);
    });
    Desk::answer(1);
    OpenWithParm("w_car_cw_ysjsd_customer_public", st_fk{.khcode = "QXKH-1"});
    EXPECT_EQ(Desk::lastBox().text, "您和此客户没有账款信息，或你们往来帐已平衡！") << "of no document";
    // Never audited, this statement keeps the dialog from opening for the same customer, even for
    // another document.
    execute("insert into HY_qxqp_cw_ys_jsd (po_no, kh_code, kh_name) values ('A1', 'QXKH-1', '李明')");
    Desk::answer(1);
    OpenWithParm("w_car_cw_ysjsd_customer_public", repair); // nothing opens
    EXPECT_EQ(Desk::lastBox().text, "该客户还有没有审核的结算单 A1，请审核后再做结算操作！\n"
                                    "审核会把单上的金额记为已收付。没有收付的，请先改掉，或者删单。");
}

// Nobody says his name but his code and what he owes.
TEST_F(CounterSettlement, NamesACustomerOfAnyCode) {
    for (const char* const code : {"0815", "LSKH-9"}) {
        business();
        execute("update HY_qxqp_repair_jiesuan_main set khcode = ?", {code});
        // In the second round no card has the code LSKH-9, so the name has to come from the
        // receivable.
        execute("update BA_qxqp_repair_repaircustomer_info set customer_id = '0815'");
        settle({.yw_code = "WX1", .khcode = code}, [](Dialog& w) {
            Desk::enter(w.dw_2, 1, "bcsk", "250");
            Desk::answer(2);
            save(w, "存盘成功!");
        });
        EXPECT_EQ(row(headers, "kh_code kh_name"), std::string(code) + " 李明");
    }
}

// Who bought over the counter has no card; what he owes is known.
TEST_F(CounterSettlement, KnowsAnItemWithoutACustomer) {
    execute("update HY_qxqp_repair_jiesuan_main set khcode = null");
    // Without a customer's code, the number of the receivable itself tells which one is meant.
    const Long item = value("select xh from HY_qxqp_repair_jiesuan_main").toLong();
    settle({.khmc = "李明", .yw_code = "WX1", .item = item}, [](Dialog& w) {
        Desk::enter(w.dw_2, 1, "bcsk", "250");
        Desk::answer(2);
        save(w, "存盘成功!");
    });
    EXPECT_EQ(itemOf("WX1"), "450 50 0 已付清");
}

TEST_F(CounterSettlement, AnotherCustomerBeginsAnotherStatement) {
    execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('LSKH-1', '张华')");
    settle(repair, [](Dialog& w) {
        Desk::enter(w.dw_2, 1, "bcsk", "10");
        Desk::answer(1);
        // Stores the statement without booking it. The 10 are booked further down, by ue_sh().
        w.ue_save();
        EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
        const auto pick = [&] {
            Desk::inNextWindow([](Window& window) {
                auto& chooser = static_cast<w_select&>(window);
                // The second choice lists the customers of the other table, where 张华 was entered.
                Desk::click(*chooser.choices[1]);
                Desk::doubleClickCell(chooser.dw_1, 1, "cz");
            });
            Desk::answer(1);
            w.cb_select.clicked();
        };
        pick();
        EXPECT_EQ(Desk::lastBox().text, "您和此客户没有账款信息，或你们往来帐已平衡！");
        // The first number was used up by the saved statement, so the other customer gets the next
        // one.
        EXPECT_EQ(w.dw_1.GetItemString(1, "po_no").text(), "A2503050070002");
        // Makes reading the receivables fail. That must not be told as having no debts, which is
        // the message before. The table gets its name back at once, as the later steps need it.
        execute("alter table HY_qxqp_repair_jiesuan_main rename to gone");
        pick();
        EXPECT_EQ(Desk::lastBox().text, "读取不到该客户的资料，请重新选择！");
        execute("alter table gone rename to HY_qxqp_repair_jiesuan_main");

        Desk::inNextWindow([](Window& window) { Desk::press(window, Qt::Key_Return); });
        w.ue_find();
        EXPECT_EQ(w.dw_1.GetItemString(1, "kh_name").text(), "李明");
        Desk::answer(1);
        w.ue_sh();
        EXPECT_EQ(Desk::lastBox().text, "审核成功，数据不能再调整");
        // 250 - 10, the rest after the audit.
        EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcye").toText(), "240");
        Desk::answer(1);
        w.ue_saveall();
        EXPECT_EQ(Desk::lastBox().text, "数据保存失败：该单据已经审核，不能再修改或删除。");
    });
    EXPECT_EQ(itemOf("WX1"), "210 50 240 已付部分款");
}

TEST_F(CounterSettlement, BooksAllOrNothing) {
    bool settled = false;
    Desk::sweepFailures(
        [&] {
            business();
            settled = false;
        },
        [&] {
            settle(repair, [&](Dialog& w) {
                Desk::enter(w.dw_2, 1, "bcsk", "250");
                Desk::answer(1);
                w.ue_sh();
                // Set inside the steps, so it stays false when a run fails before the dialog shows
                // the audit.
                settled = w.st_sh.isVisible();
            });
        },
        [&] { return settled && itemOf("WX1") == "450 50 0 已付清"; });
}
} // namespace

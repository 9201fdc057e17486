/*
 * Works the payment window w_jsd_main through its toolbar and keyboard and compares what the
 * screen, the tables, the printed report and the message boxes say. Each test starts with two
 * unpaid orders of 1000, WX001 and WX002, and with the note of WX001 as the current one. What is
 * open is the order's total less the payments so far, and an order is marked as paid when a save
 * finds exactly 0 open. Answers to message boxes and handlers for coming windows have to be laid
 * in before the action that brings them up.
 */
#include "workshop/repair/w_jsd_main.h"

#include "common/globals.h"
#include "groundwork/finders/w_finder.h"
#include "runtime/values/clock.h"
#include "tests/support/office.h"
#include "workshop/printing/win_report.h"
#include "workshop/repair/paymentnote.h"

namespace {
// The helpers read the database rather than the screen and mean WX001 unless another order is
// given. The window pointer has to be fetched again once the window was closed and reopened.
class PaymentNotes : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        for (const char* const order : {"WX001", "WX002"})
            execute("insert into HY_qxqp_wtd_repair_main (yw_code, cz, cp, zje, jsfs) values (?, '宋佳', '粤A1', 1000, "
                    "'未付款')",
                    {order});
        // The orders have to be stored by now, since no note is made for an order that does not
        // exist.
        show();
    }
    void TearDown() override {
        w_main = nullptr;
        Office::TearDown();
    }
    void show() {
        Open("w_main");
        openPaymentNote("WX002");
        // Opened last, so this is the note that add() and save() work on in the tests.
        openPaymentNote("WX001");
        Desk::settle();
        window = static_cast<w_jsd_main*>(openWindow("w_jsd_main"));
    }

    void press(const char* button) {
        auto* const bar = window->findChild<datawin_toolbar*>();
        // The toolbar's objects carry the prefix, so tests name a button without it, as in
        // press("save").
        Desk::clickObject(*bar, QString("button_") + button);
    }
    void add(const char* amount) { // the cursor stays in the field
        press("new");
        // The text is not yet accepted by the field, so whatever comes next, be it a save, a print
        // or an exit, has to take it up by itself.
        Desk::type(window->dw_2, amount);
    }
    void save() {
        // Answers are used up in the order they were given. A test that expects a question first
        // calls Desk::answer() before save(), which leaves this one for the box that reports the
        // outcome. Tests that refuse a question press the button directly instead.
        Desk::answer(1);
        press("save");
    }
    // Gives amount/open for each stored payment: 300 and then 700 on an order of 1000 read
    // "300.00/700.00 700.00/0.00". An order without payments gives an empty string.
    static std::string payments(const char* order = "WX001") {
        QStringList lines;
        // The balances run from one payment to the next, so they make sense only in the order of
        // xh.
        auto cursor = sqlca.Open("select bcje, ye from qx_jsd_fkmx where yw_code = ? order by xh", {order});
        for (Decimal paid, open; cursor.Fetch(paid, open);)
            lines << String(paid, "0.00").text() + "/" + String(open, "0.00").text();
        return lines.join(" ").toStdString();
    }
    // The note keeps its own open amount, djye, which must agree with the balance beside the last
    // payment.
    static std::string note(const char* order = "WX001") {
        return String(value("select djye from qx_jsd_fk where yw_code = ?", {order}), "0.00").text().toStdString();
    }
    // The mark for a paid order is stored with a trailing blank, "已付款 ", and the tests compare it
    // with that blank.
    static std::string word(const char* order = "WX001") {
        return value("select jsfs from HY_qxqp_wtd_repair_main where yw_code = ?", {order})
            .toString()
            .text()
            .toStdString();
    }

    w_jsd_main* window = nullptr;
};

// The open amount goes from 1000 to 700, to 0.01 and to 0.00. A single cent is enough to keep the
// order unpaid, and the other order must not be touched.
TEST_F(PaymentNotes, MarkTheOrderOnceItIsPaid) {
    add("300");
    save();
    EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
    EXPECT_EQ(word(), "未付款");
    add("699.99");
    save();
    EXPECT_EQ(note(), "0.01");
    EXPECT_EQ(word(), "未付款");
    // Turns the stored 699.99 into 700, so that 300 + 700 meets the total exactly.
    Desk::enter(window->dw_2, 2, "bcje", "700");
    Desk::answer(1); // the correction is meant
    save();
    EXPECT_EQ(payments(), "300.00/700.00 700.00/0.00");
    EXPECT_EQ(note(), "0.00");
    EXPECT_EQ(word(), "已付款 ");
    EXPECT_EQ(word("WX002"), "未付款");

    Desk::clickCell(window->dw_2, 2, "bcje");
    Desk::answer(1);
    press("delete");
    save();
    // Deleting the 700 opens the amount again, but the mark on the order stays. The message has to
    // say so, because the order by itself no longer shows that money is missing.
    EXPECT_EQ(Desk::lastBox().text, "存盘成功!\n委托单 WX001 还差 700.00 元，但仍记为已付款。请在这张付款单上收取。");
    EXPECT_EQ(payments(), "300.00/700.00");
    EXPECT_EQ(note(), "700.00");
    EXPECT_EQ(word(), "已付款 ");
    EXPECT_EQ(window->dw_1.GetItemString(window->dw_1.GetRow(), "yw_code").text(), "WX001");
}

// They may have been opened long before, only to look.
TEST_F(PaymentNotes, AreOfTheDayOfTheirFirstPayment) {
    execute("update qx_jsd_fk set rq = '2016-12-01' where yw_code = 'WX001'");
    // The payment of the 6th moves rq from 2016 to that day; the one of the 7th finds an earlier
    // payment and must leave rq alone.
    for (const int day : {6, 7}) {
        Clock::setServer(QDateTime({2017, 1, day}, {10, 1}));
        add("300");
        save();
        EXPECT_EQ(row("qx_jsd_fk", "rq", "yw_code = 'WX001'"), "2017-01-06 10:01:00");
    }
}

// On screen, in the table and on paper, whatever is corrected
TEST_F(PaymentNotes, EachPaymentShowsWhatIsOpenAfterIt) {
    // Compares the balances on screen before and after the save, then those on paper and in the
    // table. A balance that is only right after a reload, or only on screen, fails here.
    const auto expect = [this](const char* balances) {
        const auto listed = [](DataStore& store, const char* column) {
            QStringList all;
            for (long line = 1; line <= store.RowCount(); ++line)
                if (store.GetItemStatus(line, 0) != New) // the next payment's
                    all << store.GetItemDecimal(line, column).toText();
            return all.join(' ').toStdString();
        };
        EXPECT_EQ(listed(window->dw_2, "ye"), balances);
        save();
        EXPECT_EQ(listed(window->dw_2, "ye"), balances);
        DataStore paper("r_jsdfk");
        paper.SetTransObject(sqlca);
        paper.Retrieve("WX001");
        EXPECT_EQ(listed(paper, "ye"), balances);
        QStringList table;
        // payments() writes two decimals; going through Decimal turns "700.00" into "700", as the
        // other lists have it.
        for (const QString& payment : QString::fromStdString(payments()).split(' '))
            table << Decimal(payment.section('/', 1)).toText();
        EXPECT_EQ(table.join(' ').toStdString(), balances);
    };
    add("300");
    Desk::press(window->dw_2, Qt::Key_Return); // the next one
    Desk::type(window->dw_2, "200");
    Desk::press(window->dw_2, Qt::Key_Return);
    Desk::type(window->dw_2, "100");
    Desk::press(window->dw_2, Qt::Key_Return);
    Desk::press(window->dw_2, Qt::Key_Return); // one untouched line is enough
    // Three payments and the line for the next: the last Return stood on an empty line and added
    // none.
    EXPECT_EQ(window->dw_2.RowCount(), 4);
    Desk::press(window->dw_2, Qt::Key_Up);
    // 1000 - 300 - 200 - 100, already shown before anything is saved.
    EXPECT_EQ(window->dw_1.GetItemDecimal(window->dw_1.GetRow(), "djye"), 400);
    window->dw_2.DeleteRow(4);
    expect("700 500 400");
    // Correcting the first payment moves each balance after it by the same 50: 700 500 400 becomes
    // 750 550 450.
    Desk::enter(window->dw_2, 1, "bcje", "250");
    Desk::answer(1); // the correction is meant
    expect("750 550 450");
    Desk::clickCell(window->dw_2, 2, "bcje");
    Desk::answer(1);
    // Without the 200 the last payment follows the first directly: 750 - 100 = 650.
    press("delete");
    EXPECT_EQ(window->dw_1.GetItemDecimal(window->dw_1.GetRow(), "djye"), 650);
    expect("750 650");
    // The balances follow a new total as well: 900 - 250 = 650, and 650 - 100 = 550.
    execute("update HY_qxqp_wtd_repair_main set zje = 900 where yw_code = 'WX001'");
    press("retrieve");
    EXPECT_EQ(window->dw_2.GetItemDecimal(2, "ye"), 550);
    add("50");
    Desk::press(window->dw_2, Qt::Key_Tab);
    expect("650 550 500");
}

// Whichever way leads to the next note
TEST_F(PaymentNotes, WhatIsTypedAfterASaveChangesNoPayment) {
    // These return functions instead of acting at once, so that the table below can hold a way as
    // data and the loop can go it later.
    const auto button = [this](const char* name) { return [=, this] { press(name); }; };
    const auto fromOrder = [](const char* order) { return [=] { openPaymentNote(order); }; };
    const auto find = [this] {
        // The handler has to wait before the button is pressed, because the finder opens during
        // that press.
        Desk::inNextWindow([](Window& opened) {
            auto& finder = static_cast<w_finder&>(opened);
            Desk::type(finder.sle_1, "002");
            Desk::click(finder.cb_2);
        });
        press("locate");
    };
    // The order of the rows matters, since each way starts on the note where the one before it
    // ended. The last field is the note that must then receive the payment.
    const struct {
        const char* name;
        std::function<void()> go;
        const char* order;
    } ways[] = {{"staying", [] {}, "WX001"},
                {"Enter", [this] { Desk::press(*window, Qt::Key_Return); }, "WX001"},
                {"the same order", fromOrder("WX001"), "WX001"},
                {"another order", fromOrder("WX002"), "WX002"},
                {"next", button("next"), "WX001"},
                {"previous", button("prev"), "WX002"},
                {"cancel", button("cancel"), "WX002"},
                {"refresh", button("retrieve"), "WX002"},
                {"last", button("last"), "WX001"},
                {"first", button("first"), "WX002"},
                {"last again", button("last"), "WX001"},
                {"finder", find, "WX002"}};
    // WX002 gets a stored payment too, so that on either note there is one that could be
    // overwritten by mistake.
    execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX002', 611)");
    add("300");
    save();
    std::map<std::string, Decimal> meant{{"WX001", 300}, {"WX002", 611}};
    for (const auto& [name, go, order] : ways) {
        go();
        Desk::settle();
        // Typed into the window and not into dw_2, which shows that the cursor already waits in
        // the right field.
        Desk::type(*window, "5");
        save();
        meant[order] += 5;
        ASSERT_EQ(Desk::lastBox().text, "存盘成功!") << name;
        // Both notes are checked each time. Had the 5 replaced the stored 300, the sum would be 5
        // and not 305.
        for (const auto& [each, sum] : meant)
            ASSERT_EQ(paidOnNote(each.c_str()).toText(), sum.toText()) << name;
    }
}

// A correction stays one, and another payment another, unless the one under the cursor is gone.
TEST_F(PaymentNotes, AfterADetourTheCursorIsWhereItWas) {
    const auto look = [] {
        Open("w_list_wtd");
        Open("w_jsd_main");
    };
    // The first detour goes to another window and back, the second reloads the notes. The body
    // starts from a fresh payment of 611 for each.
    for (const std::function<void()>& detour : {std::function<void()>(look), {[this] { press("retrieve"); }}}) {
        execute("delete from qx_jsd_fkmx where 1 = 1");
        execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX001', 611)");
        openPaymentNote("WX001");
        // Clicks nothing between the detour and the typing, so the amount lands wherever the
        // detour left the cursor.
        const auto pay = [&](const char* amount) {
            detour();
            Desk::settle();
            Desk::type(*window, amount);
            save();
            return payments();
        };
        // The cursor stood on the line for the next payment, so the 20 is added: 1000 - 611 = 389,
        // and 389 - 20 = 369.
        EXPECT_EQ(pay("20"), "611.00/389.00 20.00/369.00");
        Desk::clickCell(window->dw_2, 1, "bcje");
        Desk::answer(1); // the correction is meant
        // Here the cursor stood on the stored 611, so the same steps correct it.
        EXPECT_EQ(pay("600"), "600.00/400.00 20.00/380.00");
        Desk::clickCell(window->dw_2, 1, "bcje");
        execute("delete from qx_jsd_fkmx where bcje = 600"); // by a colleague
        // The line under the cursor no longer exists, so the 30 becomes a payment of its own and
        // does not fall on the 20 that moved up.
        EXPECT_EQ(pay("30"), "20.00/980.00 30.00/950.00");
    }
}

// Whether the window was open or not, and wherever its cursor stood
TEST_F(PaymentNotes, OpenedFromAnOrderTheyWaitForItsPayment) {
    // The order of the rounds counts: the second finds the 500 of the first stored and brings the
    // sum to 1000.
    for (const bool wasOpen : {true, false}) {
        if (wasOpen)
            Desk::clickCell(window->dw_1, window->dw_1.GetRow(), "yw_code");
        else
            press("exit"); // which asks for nothing
        openPaymentNote("WX002");
        Desk::settle();
        // In the second round the former window has been closed, and the old pointer must not be
        // used any more.
        window = static_cast<w_jsd_main*>(openWindow("w_jsd_main"));
        for (const char* const amount : {"300", "200"}) {
            Desk::type(*window, amount);
            // Return accepts the amount and leads to the line for the next one, so the 200 does
            // not overwrite the 300.
            Desk::press(*window, Qt::Key_Return);
        }
        save();
        EXPECT_EQ(paidOnNote("WX002"), wasOpen ? 500 : 1000);
    }
}

// Other programs write it with what is to be paid.
TEST_F(PaymentNotes, ANoteStandsForAnOrderWithoutATotal) {
    // With no total on the order, the 500 in the note's jsje takes its place, and a payment of 500
    // settles it.
    execute("update HY_qxqp_wtd_repair_main set zje = null where yw_code = 'WX001'");
    execute("update qx_jsd_fk set jsje = 500, djye = 500 where yw_code = 'WX001'");
    press("retrieve");
    add("500");
    save();
    EXPECT_EQ(payments(), "500.00/0.00");
    EXPECT_EQ(word(), "已付款 ");
}

// Each changed payment has its own question, asked from the top of the list and not in the order
// of typing. One refusal stops the whole save, including changes that were already agreed to.
TEST_F(PaymentNotes, ChangingAStoredPaymentIsAskedFor) {
    add("611");
    add("20");
    save();
    Desk::clickCell(window->dw_2, 2, "bcje");
    Desk::type(*window, "30");
    Desk::enter(window->dw_2, 1, "bcje", "500");
    Desk::answer(2);
    press("save");
    EXPECT_EQ(Desk::lastBox().text, "要把已经保存的付款 611.00 元改成 500.00 元吗?\n再收一笔请用“增加”。");
    EXPECT_EQ(Desk::lastBox().defaultButton, 2);
    // Has to be typed again, because the refusal has put the stored 611 back.
    Desk::enter(window->dw_2, 1, "bcje", "500");
    Desk::answer(1);
    // Agrees to the first change and refuses the second, after which neither may be stored.
    Desk::answer(2);
    press("save");
    EXPECT_TRUE(Desk::lastBox().text.contains("20.00 元改成 30.00 元"));
    EXPECT_EQ(payments(), "611.00/389.00 20.00/369.00");

    Desk::answer(1); // the one that was meant is asked for again, the other stands as it is stored
    save();
    EXPECT_EQ(payments(), "500.00/500.00 20.00/480.00");
}

// Though the cursor can't be seen there in a long list, which shows what was beside the deleted one
TEST_F(PaymentNotes, AfterADeletionAnotherPaymentIsTyped) {
    for (int payment = 0; payment < 20; ++payment)
        execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX001', 10)");
    openPaymentNote("WX001");
    Desk::clickCell(window->dw_2, 3, "bcje");
    const long first = window->dw_2.firstRowOnPage();
    Desk::answer(1);
    press("delete");
    EXPECT_EQ(window->dw_2.firstRowOnPage(), first);
    Desk::type(*window, "50");
    save();
    // Had the 50 fallen on a neighbour of the deleted payment, the sum would be 18 * 10 + 50 = 230
    // instead of 240.
    EXPECT_EQ(paidOnNote("WX001"), 19 * 10 + 50);
}

// Typed over the last one by mistake
TEST_F(PaymentNotes, AfterANoTheNextPaymentIsTyped) {
    execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX001', 611)");
    openPaymentNote("WX001");
    Desk::settle();
    // Leaves the line for the next payment and goes up to the stored one, which the typing then
    // overwrites.
    Desk::press(*window, Qt::Key_Up);
    Desk::type(*window, "300");
    Desk::answer(2);
    press("save");
    EXPECT_TRUE(Desk::lastBox().text.contains("611.00 元改成 300.00 元"));
    EXPECT_EQ(window->dw_2.GetItemDecimal(1, "bcje"), 611);
    // After the refusal nothing may be left to save, or a later save would ask about the same
    // change again.
    EXPECT_FALSE(window->dw_2.hasChanges());

    press("new"); // as the question advises, though the cursor is there already
    Desk::type(*window, "300");
    save();
    EXPECT_EQ(payments(), "611.00/389.00 300.00/89.00");
}

// One cent above the total is enough for the question. Refusing stores nothing but keeps the
// amount in its field, so the second save needs no typing.
TEST_F(PaymentNotes, MoreThanIsDueIsAskedFor) {
    add("1000.01");
    Desk::answer(2);
    press("save");
    EXPECT_TRUE(Desk::lastBox().text.contains("1,000.01"));
    EXPECT_EQ(Desk::lastBox().defaultButton, 2);
    EXPECT_EQ(payments(), "");
    Desk::answer(1);
    save();
    EXPECT_EQ(payments(), "1000.01/-0.01");
    // The open amount is -0.01 and not 0, so the order does not count as paid.
    EXPECT_EQ(word(), "未付款");
}

TEST_F(PaymentNotes, AnOrderLoweredToWhatWasReceivedIsPaid) {
    add("300");
    save();
    execute("update HY_qxqp_wtd_repair_main set zje = 300 where yw_code = 'WX001'");
    // Nothing was typed, yet this save has work to do: the 300 received now meet the total, and
    // the order gets its mark.
    save();
    EXPECT_EQ(word(), "已付款 ");
    press("save");
    // A single idle save gives the same 5 in NothingToSaveOnlyBeeps, so the save that set the mark
    // did not beep.
    EXPECT_EQ(Desk::beeps(), 5) << "once";
}

// Work on warranty
TEST_F(PaymentNotes, AnOrderLoweredTo0IsPaidOnlyIfThatIsMeant) {
    add("0");
    save();
    execute("update HY_qxqp_wtd_repair_main set zje = 0 where yw_code = 'WX001'");
    // A total of 0 leaves nothing open from the start, which would settle the order unasked; the
    // refusal must leave it unpaid.
    Desk::answer(2);
    press("save");
    EXPECT_TRUE(Desk::lastBox().text.startsWith("这张单据的金额是 0 元，入账后即为结清。"));
    EXPECT_EQ(word(), "未付款");
    Desk::answer(1);
    save();
    EXPECT_EQ(word(), "已付款 ");
}

TEST_F(PaymentNotes, AreKeptInCents) {
    execute("update HY_qxqp_wtd_repair_main set zje = 1000.004 where yw_code = 'WX001'");
    openPaymentNote("WX001");
    // Both amounts round to 1000.00, which leaves 0. Unrounded, 1000.004 - 999.999 would leave
    // 0.005 and the order would stay unpaid.
    add("999.999");
    save();
    EXPECT_EQ(value("select bcje from qx_jsd_fkmx").toDecimal(), 1000);
    EXPECT_EQ(value("select djye from qx_jsd_fk where yw_code = 'WX001'").toDecimal(), 0);
    EXPECT_EQ(word(), "已付款 ");
}

// Also when it is changed while a payment is being typed
TEST_F(PaymentNotes, FollowTheOrdersTotal) {
    const auto change = [](const char* total) {
        execute("update HY_qxqp_wtd_repair_main set zje = ? where yw_code = 'WX001'", {Decimal(total)});
    };
    const auto shown = [&](const char* column) {
        return window->dw_1.GetItemDecimal(window->dw_1.GetRow(), column).toText().toStdString();
    };
    change("1500.004");
    press("retrieve");
    EXPECT_EQ(shown("jsje") + " " + shown("djye"), "1500 1500");
    add("1500");
    // The 1500 were typed against a total of 1500, but the save has to work with the 1600 stored
    // by then, which leaves 100 open and the order unpaid.
    change("1600");
    save();
    EXPECT_EQ(payments(), "1500.00/100.00");
    EXPECT_EQ(note(), "100.00");
    EXPECT_EQ(word(), "未付款");
    EXPECT_EQ(shown("jsje") + " " + shown("djye"), "1600 100");
    add("100");
    save();
    EXPECT_EQ(word(), "已付款 ");

    // The report works out total and open amount from the order as it is now: 1700 - 1600 = 100,
    // though the note was last saved with nothing open.
    change("1700");
    DataStore paper("r_jsdfk");
    paper.SetTransObject(sqlca);
    ASSERT_EQ(paper.Retrieve("WX001"), 2);
    EXPECT_EQ(paper.GetItemDecimal(1, "total").toText(), "1700");
    EXPECT_EQ(paper.GetItemDecimal(1, "open").toText(), "100");
    // Without its order the note falls back on the amounts of its last save, 1600 and 0.
    execute("delete from HY_qxqp_wtd_repair_main where yw_code = 'WX001'");
    press("retrieve");
    EXPECT_EQ(shown("jsje") + " " + shown("djye"), "1600 0") << "its own";
}

// The 700 would settle the order by what the screen shows, 300 + 700. In truth the 300 are gone,
// or another 200 have come in, so the save must refuse and leave the order unpaid.
TEST_F(PaymentNotes, NothingIsPaidOnWhatAColleagueHasChanged) {
    for (const char* const change :
         {"delete from qx_jsd_fkmx", "insert into qx_jsd_fkmx (yw_code, bcje) values ('WX001', 200)"}) {
        add("300");
        save();
        execute(change);
        add("700");
        save();
        EXPECT_TRUE(Desk::lastBox().text.contains("已被他人更改")) << change;
        EXPECT_EQ(count("qx_jsd_fkmx where bcje = 700"), 0);
        EXPECT_EQ(word(), "未付款");
        // The refused 700 is still on screen, and the reload asks about it. It has to go before
        // the next round can start.
        Desk::answer(2); // given up
        press("retrieve");
    }
}

TEST_F(PaymentNotes, ANoteThatTwoClerksDeleteHoldsUpNoPayment) {
    Desk::clickCell(window->dw_1, window->dw_1.GetRow(), "yw_code");
    Desk::answer(1);
    press("delete");
    // The deletion on screen is still waiting for its save, which then finds no such note. That
    // must not stop the payment saved along with it.
    execute("delete from qx_jsd_fk where yw_code = 'WX001'");
    add("300"); // on the other
    save();
    EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
    EXPECT_EQ(payments("WX002"), "300.00/700.00");
}

// The refused payment stays on screen. Opening the note again makes a new one, on which the
// payment is then stored.
TEST_F(PaymentNotes, APaymentWaitsUntilItsDeletedNoteIsOpenedAgain) {
    add("300");
    execute("delete from qx_jsd_fk where yw_code = 'WX001'");
    save();
    EXPECT_TRUE(Desk::lastBox().text.contains("已被他人删除"));
    EXPECT_EQ(payments(), "");

    Desk::answer(1); // keep it
    Desk::answer(1);
    openPaymentNote("WX001");
    Desk::settle();
    EXPECT_EQ(payments(), "300.00/700.00");
    EXPECT_EQ(note(), "700.00");
    EXPECT_EQ(window->dw_1.GetItemString(window->dw_1.GetRow(), "yw_code").text(), "WX001");
}

TEST_F(PaymentNotes, SeveralPaymentsAreStoredTogether) {
    add("300");
    add("700");
    // Moves away from the line typed last, as a save must store every new line and not only the
    // one under the cursor.
    Desk::clickCell(window->dw_2, 1, "bcje");
    save();
    EXPECT_EQ(payments(), "300.00/700.00 700.00/0.00");
    EXPECT_EQ(word(), "已付款 ");
}

TEST_F(PaymentNotes, TakeNoMoneyFromWhoMayTakeNone) {
    // Denies the one event that the save needs.
    ScriptObject::mayRaise = [](const QString& event) { return event != "w_jsjsd_fk"; };
    add("300");
    save();
    // Reset before the checks, so that the denial reaches neither the next save nor another test.
    ScriptObject::mayRaise = nullptr;
    EXPECT_EQ(Desk::lastBox().text, "您没有使用这项功能的权限。");
    EXPECT_EQ(payments(), "");
    // The typed 300 outlasted the refusal and is stored without being typed again.
    save(); // somebody else
    EXPECT_EQ(payments(), "300.00/700.00");
}

TEST_F(PaymentNotes, NothingToSaveOnlyBeeps) {
    press("new"); // untouched
    press("save");
    EXPECT_EQ(Desk::beeps(), 5);
    press("exit");
    // The untouched new line is no change, so the window closes without a question.
    EXPECT_FALSE(openWindow("w_jsd_main"));
}

TEST_F(PaymentNotes, LeavingANoteAsksForItsPayments) {
    // There are just two rows, 1 and 2, so 3 minus the one gives the other.
    const long other = window->dw_1.Find("yw_code = 'WX002'", 1, 2), here = 3 - other;
    const auto go = [&](long row, int answer) {
        Desk::answer(answer);
        Desk::clickCell(window->dw_1, row, "yw_code");
    };
    add("300");
    go(other, 3); // stay
    EXPECT_EQ(window->dw_1.GetRow(), here);
    EXPECT_EQ(window->dw_2.RowCount(), 1);
    go(other, 2); // without them
    EXPECT_EQ(window->dw_1.GetRow(), other);
    EXPECT_EQ(window->dw_2.RowCount(), 0);
    // The typed 300 had already lowered the amount in the list to 700; leaving without them must
    // bring back 1000 and leave no change behind.
    EXPECT_EQ(window->dw_1.GetItemDecimal(here, "djye"), 1000);
    EXPECT_FALSE(window->dw_1.hasChanges());

    add("1000");
    // Two answers are needed here: one for the question about leaving, and the one in go() for the
    // box after the save.
    Desk::answer(1);
    go(here, 1); // with them
    EXPECT_EQ(payments("WX002"), "1000.00/0.00");
    EXPECT_EQ(word("WX002"), "已付款 ");
    EXPECT_EQ(window->dw_1.GetRow(), here);

    add("5");
    press("cancel");
    EXPECT_FALSE(window->dw_1.hasChanges() || window->dw_2.hasChanges());
    add("6");
    Desk::answer(3);
    press("exit");
    EXPECT_EQ(window->dw_2.GetText(), "6");
    Desk::answer(2);
    press("exit");
    EXPECT_EQ(payments(), "");
}

TEST_F(PaymentNotes, AFailedSaveUndoesAllAndKeepsWhatWasTyped) {
    // The three functions give a fresh start with 1000 typed in, the save itself, and the sign
    // that it went through. As 1000 is the whole total, a complete save also marks the order.
    Desk::sweepFailures(
        [this] {
            Desk::finish();
            Desk::start();
            // Stores the orders anew and fetches the new window, since the old one went with the
            // desk.
            SetUp();
            add("1000");
        },
        [this] { save(); }, [] { return word() == "已付款 "; });
}

TEST_F(PaymentNotes, RefreshShowsAllNotesAfterASearch) {
    add("300");
    save();
    window->dw_1.SetFilter("yw_code = 'nothing'");
    window->dw_1.Filter();
    EXPECT_EQ(window->dw_2.RowCount(), 0);
    // A refresh lifts the filter too; otherwise the list would stay empty, as it was after the
    // search.
    press("retrieve");
    EXPECT_EQ(window->dw_1.RowCount(), 2);
}

TEST_F(PaymentNotes, AreFound) {
    execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX002', 5)");
    Desk::inNextWindow([](Window& opened) {
        auto& finder = static_cast<w_finder&>(opened);
        Desk::type(finder.sle_1, "002");
        Desk::click(finder.cb_5);
        Desk::click(finder.cb_2);
    });
    add("9");
    Desk::answer(2); // not wanted
    press("locate");
    EXPECT_FALSE(window->dw_1.hasChanges());
    EXPECT_EQ(window->dw_1.GetItemString(window->dw_1.GetRow(), "yw_code").text(), "WX002");
    EXPECT_EQ(window->dw_2.RowCount(), 2) << "its payment, and the line for the next";

    // Puts WX001 far outside the 30 days, so that only WX002 may be listed.
    execute("update qx_jsd_fk set rq = '2010-01-01' where yw_code = 'WX001'");
    Desk::inNextWindow([](Window& finder) {
        Desk::settle();
        EXPECT_EQ(static_cast<w_finder&>(finder).dw_1.RowCount(), 1) << "of 30 days, also after a save";
    });
    add("9");
    Desk::answer(1);
    Desk::answer(1);
    press("locate");
}

TEST_F(PaymentNotes, ADeletionNamesWhatGoes) {
    // Refuses each deletion, so one test can read several questions. The default has to be No, so
    // that a hasty Return deletes nothing.
    const auto asked = [&](DataWindow& list, const char* column) {
        Desk::clickCell(list, list.GetRow(), column);
        Desk::answer(2);
        press("delete");
        EXPECT_EQ(Desk::lastBox().defaultButton, 2);
        return Desk::lastBox().text.toStdString();
    };
    add("300");
    save();
    Desk::clickCell(window->dw_2, 1, "bcje");
    EXPECT_EQ(asked(window->dw_2, "bcje"), "真的要删除付款单 WX001 的付款 300.00 元吗?");
    EXPECT_EQ(asked(window->dw_1, "yw_code"), "真的要删除付款单 WX001（宋佳）吗?");

    Desk::answer(1);
    press("delete");
    execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX001', 200)"); // by a colleague
    save();
    // The note left is that of WX002. Deleting a note leaves its payments in their table.
    EXPECT_EQ(count("qx_jsd_fk"), 1);
    openPaymentNote("WX001");
    Desk::settle();
    // Counts both payments, the 300 from before the deletion and the colleague's 200: 1000 - 500.
    EXPECT_EQ(note(), "500.00") << "the payments bring it back";
}

// Nobody can pay on them any more.
TEST_F(PaymentNotes, UnpaidNotesGoWithTheirOrders) {
    const QString order = "HY_qxqp_wtd_repair_main", item = "HY_qxqp_repair_jiesuan_main";
    // Checks each time that screen and paper agree on whether WX002 has a note, and tells what
    // they agreed on.
    const auto isShown = [&] {
        press("retrieve");
        DataStore paper("r_jsdfk");
        paper.SetTransObject(sqlca);
        const bool isListed = window->dw_1.Find("yw_code = 'WX002'", 1, window->dw_1.RowCount()) > 0;
        EXPECT_EQ(paper.Retrieve("WX002") > 0, isListed);
        return isListed;
    };
    EXPECT_TRUE(isShown());
    execute("update " + order + " set xllb = '报价' where yw_code = 'WX001'");
    add("5");
    save();
    EXPECT_TRUE(Desk::lastBox().text.contains("是报价单")) << "though the note is still on screen";
    Desk::answer(2);
    press("retrieve");
    // Each pair holds a change that takes the order out of collection and the statement that
    // undoes it, so the next pair starts from the same state.
    for (const auto& [change, back] :
         {std::pair("insert into " + item + " (yw_code, zt, by_1) values ('WX002', 'jsd', '挂账')",
                    "delete from " + item + " where 1 = 1"),
          {"update " + order + " set xszt = 0", "update " + order + " set xszt = 1"},
          {"update " + order + " set xllb = '报价'", "update " + order + " set xllb = null"},
          {"update " + order + " set yw_code = 'gone' where yw_code = 'WX002'",
           "update " + order + " set yw_code = 'WX002' where yw_code = 'gone'"}}) {
        execute(change);
        EXPECT_FALSE(isShown()) << change.toStdString();
        Desk::answer(1);
        openPaymentNote("WX002"); // which is refused
        // A note with money on it has to stay visible whatever became of its order, so one payment
        // brings it back.
        execute("insert into qx_jsd_fkmx (yw_code, bcje) values ('WX002', 5)");
        EXPECT_TRUE(isShown()) << change.toStdString();
        openPaymentNote("WX002");
        // Taken away before the change is undone, or the payment would keep the note listed in the
        // next round.
        execute("delete from qx_jsd_fkmx where 1 = 1");
        execute(back);
    }
    EXPECT_TRUE(isShown());
}

TEST_F(PaymentNotes, ADeletedNoteComesBackWithItsPayments) {
    add("300");
    save();
    Desk::clickCell(window->dw_1, window->dw_1.GetRow(), "yw_code");
    Desk::answer(1);
    press("delete");
    save();
    EXPECT_EQ(count("qx_jsd_fk"), 1);
    openPaymentNote("WX001");
    EXPECT_EQ(note(), "700.00");
    // The stored 300 and the empty line after it.
    EXPECT_EQ(window->dw_2.RowCount(), 2) << "its payment, and the line for the next";
}

TEST_F(PaymentNotes, PrintWhatIsStored) {
    add("300");
    Desk::answer(2); // no paper without it
    press("print");
    // Refusing to save prevents the print but leaves the amount in its field.
    EXPECT_EQ(window->dw_2.GetText(), "300");
    Desk::answer(1);
    Desk::answer(1);
    Desk::inNextWindow([](Window& preview) { EXPECT_EQ(preview.Title(), "打印-[付款单]"); });
    press("print");
    EXPECT_EQ(payments(), "300.00/700.00");

    execute("update HY_qxqp_wtd_repair_main set zje = null where yw_code = 'WX001'");
    execute("insert into hy_qxqp_car_repair_part (yw_code, sl, ssj) values ('WX001', 2, 400)");
    Desk::inNextWindow([](Window& preview) {
        // Without a total the order's parts count: 2 * 400 = 800, less the 300 paid.
        EXPECT_EQ(static_cast<win_report&>(preview).dw_report.at(1, "open").toDecimal(), 500) << "as on screen";
    });
    press("print");
}

TEST_F(PaymentNotes, AreMadeForOrdersThatExist) {
    Desk::answer(1);
    openPaymentNote("WX009");
    EXPECT_TRUE(Desk::lastBox().text.contains("已不存在"));
    EXPECT_EQ(count("qx_jsd_fk where yw_code = 'WX009'"), 0);
}

// An order that is already booked for settlement takes no payments here, whether its note was open
// before the booking or is asked for afterwards.
TEST_F(PaymentNotes, AnOrderIsCollectedInOnePlace) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, zje) values ('WX003', 50)");
    for (const char* const order : {"WX001", "WX003"})
        execute("insert into HY_qxqp_repair_jiesuan_main (yw_code, zt, by_1) values (?, 'jsd', '挂账')", {order});
    add("300"); // meanwhile it was booked
    save();
    EXPECT_TRUE(Desk::lastBox().text.contains("已经入账"));
    EXPECT_EQ(payments(), "");
    // The refused amount stays on its line, so the clerk does not lose it.
    EXPECT_EQ(window->dw_2.GetItemDecimal(1, "bcje"), 300);

    Desk::answer(1);
    openPaymentNote("WX003");
    EXPECT_EQ(count("qx_jsd_fk where yw_code = 'WX003'"), 0);
    // Gives up the 300, which the exit asks about.
    Desk::answer(2);
    press("exit");
}
} // namespace

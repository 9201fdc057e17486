/*
 * Checks that a debt stays with the right customer card when two cards carry the same owner's
 * name. The fixture stores the two cards; a test then writes orders or sales by SQL, takes a part
 * payment through the document list and its payment dialog, and changes cards through the card
 * window. Afterwards it compares what the books and several DataWindow objects say is owed.
 * Answers to message boxes and actions in a dialog are queued before the click that opens it, so
 * their order matters. TearDown compares the books as a whole.
 */
#include "common/books/books.h"
#include "common/globals.h"
#include "common/rows.h"
#include "host/lists/w_document_list.h"
#include "runtime/datawindow/datastore.h"
#include "tests/support/books.h"
#include "tests/support/office.h"

#include "catalog/partners/w_customer_list.h"
#include "catalog/partners/w_partner_card.h"

// Two people are called 王伟. Each owes for a repair, whatever is corrected on their cards before it is booked or
// after.
class Debtors : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        execute("insert into fb_qy (qy_code, qy_name, fatherid) values ('0001', '广州市', '0000')");
        // The name is the same on both cards; only code and plate tell them apart.
        for (const auto& [code, plate] : {std::pair("QXKH-1", "粤A1"), {"QXKH-2", "粤B2"}})
            execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, mc, custarea) "
                    "values (?, '王伟', ?, '0001')",
                    {code, plate});
    }
    void TearDown() override {
        // Runs before the base class tears down, so that it still finds what the test has booked.
        expectBooksAgree();
        Office::TearDown();
    }

    static void write(const char* order, const char* owner, const char* plate, const Decimal& total) {
        // Stores only the owner's name and the plate, no customer code, so the booking has to find
        // the card from these two. The order is finished and unpaid, which lets it be booked.
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date, cz, cp, jsfs, djzt, zje) "
                "values (?, getdate(), ?, ?, '未付款', '完工未结算', ?)",
                {order, owner, plate, total});
    }
    // Takes 1 yuan, so that the rest is owed. `answer` to the question whose the order is; 0: it isn't asked.
    static void book(
        const char* order, int answer, const std::function<void()>& meanwhile = [] {},
        const char* documents = "w_list_wtd") {
        Open(documents);
        auto& list = static_cast<w_document_list&>(*openWindow(documents));
        list.ue_retrieve();
        list.dw_main.ScrollToRow(findRow(list.dw_main, "yw_code", order));
        // Queued before the click on 收款, because the question comes up while that click is still
        // being handled. Zero queues nothing.
        if (answer)
            Desk::answer(answer);
        // The callback works on the payment dialog once it opens, so it has to be registered
        // before the click. Its own answer is for the box that follows Return.
        Desk::inNextWindow([=](Window& dialog) {
            Desk::answer(1);
            typePayment(dialog, "1");
            // Runs after the amount is typed and before Return, so a test can change the stored
            // document while the dialog still shows what it read before.
            meanwhile();
            Desk::press(dialog, Qt::Key_Return);
        });
        list.dw_toolbar.button("收款")->click();
        Desk::settle();
    }
    // On the card of 粤A1
    static void correct(const char* column, const char* value, int answer) {
        Desk::inNextWindow([=](Window& window) {
            auto& card = static_cast<w_partner_card&>(window);
            Desk::enter(card.dw_1, 1, column, value);
            // Answers are used up in the order they are queued: first the question about existing
            // documents, if one is expected, then the one about printing.
            if (answer)
                Desk::answer(answer);
            Desk::answer(2); // not printed
            Desk::click(card.cb_save);
        });
        OpenWithParm("w_basic_customer_info_list_weihu_add", str_bw_open{"MODI", "QXKH-1", "", nullptr});
    }
    // Adds up one column over the rows that a DataWindow object retrieves for these arguments. A
    // null counts as zero, and no rows give zero. Rows are numbered from 1.
    static Decimal sum(const char* object, const char* column, const std::vector<Any>& arguments) {
        DataStore rows(object);
        rows.SetTransObject(sqlca);
        rows.retrieve(arguments);
        Decimal sum;
        for (long row = 1; row <= rows.RowCount(); ++row)
            sum += orZero(rows.GetItemDecimal(row, column));
        return sum;
    }
    // Every reader says that this customer owes so much.
    static void expectOwed(const char* code, const char* name, const Decimal& owed) {
        SCOPED_TRACE(code);
        const auto expect = [&](const Decimal& says) { EXPECT_EQ(says.toText(), owed.toText()); };
        // The period is wide enough to take in documents dated with getdate().
        const Date first(2000, 1, 1), next(2100, 1, 1);
        expect(sum("d_open_customer_items", "bcye", {code, "", 0}));
        expect(Books::customers.owed({code, name, {}}));
        // With nothing owed, only the readings by code above are made. If the first customer is
        // now 王玮 and a debt still stands under 王伟, a search by that name would find it although
        // the second customer owes nothing.
        if (owed > 0) { // a namesake's items may be found by the name, too
            expect(sum("dw_car_repair_cw_ys_main", "qm", {"%", name}));
            expect(sum("dw_car_repair_cw_ys_detail", "wfje", {first, next, name, "%"}));
            // Read from the card as it is now, since a scenario may have changed 粤A1 to 粤A7. The
            // debt has to be found under the new plate.
            const Any plate = value("select mc from BA_qxqp_repair_repaircustomer_info where customer_id = ?", {code});
            expect(sum("dw_car_repair_cw_ys_main", "qm", {plate, "%"}));
            expect(sum("dw_car_repair_cw_ys_detail", "wfje", {first, next, "%", plate}));
            expect(sum("dw_car_repair_cw_yszk", "wfje", {first, next, name}));
        }
        const Partners& cards = Partners::repairCustomers;
        Long open;
        // The card's own check for open documents must agree with the sum: some are open exactly
        // when something is owed.
        sqlca.Select(cards.countOf(cards.documents.front(), true), {code}, open);
        EXPECT_EQ(bool(open > 0), bool(owed > 0));
    }
};

TEST_F(Debtors, StayWhoTheyAre) {
    constexpr int yes = 1, no = 2, unasked = 0;
    const auto isWritten = [] { write("WX1", "王伟", "粤A1", 300); };
    // Returns a step that keeps its answer, so that the table below can book with different
    // answers.
    const auto isBooked = [](int answer) { return [=] { book("WX1", answer); }; };
    const auto norNamesake = [] { Desk::answer(no); }; // who is asked for, too
    const auto isRenamed = [] { correct("cz", "王玮", yes); };
    // The same renaming as above, but for use before an order exists, when there is nothing to ask
    // about.
    const auto isUnasked = [] { correct("cz", "王玮", unasked); };
    const auto hasOtherPlate = [] { correct("mc", "粤A7", yes); };
    const auto hasOtherCar = [=] {
        Desk::inNextWindow([=](Window& window) {
            auto& card = static_cast<w_partner_card&>(window);
            Desk::enter(card.dw_1, 1, "mc", "粤A7");
            // The answers are used in this order. The first box must also have "no" as its default
            // button, which is checked after the click.
            for (const int answer : {no, 1, no}) // nothing is stored
                Desk::answer(answer);
            Desk::click(card.cb_save);
            EXPECT_EQ(Desk::boxes().front().defaultButton, no);
            Desk::click(card.cb_exit);
        });
        OpenWithParm("w_basic_customer_info_list_weihu_add", str_bw_open{"MODI", "QXKH-1", "", nullptr});
    };
    const auto isTakenBack = [] {
        // Needs WX1 to be booked already, because the item found for it is dereferenced without a
        // test.
        const Posted done = post(sqlca, [](Posting& posting) {
            Books::customers.takeBack(posting, *Books::customers.itemOf("WX1", "jsd"));
        });
        EXPECT_TRUE(done) << done.why.toStdString();
    };
    const auto isPaidAhead = [] { // which is under no plate
        // The 100 paid ahead reduces the debt from 299 to 199. The row has a customer code but no
        // plate, yet expectOwed expects 199 from the readings by plate as well.
        execute("insert into HY_qxqp_repair_jiesuan_main (yw_code, zt, khcode, kh, yw_date, ysje, by_3, bcfse, bcsk, "
                "bcye, by_1) values ('YSK1', 'CHYFK', 'QXKH-1', '王伟', getdate(), -100, 0, -100, 0, -100, '挂账')");
        // The row was inserted past the posting code, so the balances are brought into line before
        // TearDown compares them.
        balanceBooks();
    };
    const auto isNobodys = [] { // and a newer card of the vehicle is nobody's, too
        // With no name on the order, the plate alone has to lead to a card. Two cards now have
        // 粤A1, and the debt must go to QXKH-1, which has an owner, not to the newer QXKH-3.
        execute("update HY_qxqp_wtd_repair_main set cz = null");
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc) values ('QXKH-3', '粤A1')");
    };
    // Leaves the settlement with name and plate only, so a later change to the card has to find it
    // without a code.
    const auto hadNoCode = [] { execute("update HY_qxqp_repair_jiesuan_main set khcode = ''"); };
    const struct {
        const char* what;
        std::vector<std::function<void()>> steps;
        const char* name; // of the first one in the end
        // The order of 300 less the 1 that book() takes. A case gives its own amount where this
        // doesn't hold, such as 0 when both customers are denied.
        Decimal owed = 299;
    } cases[] = {
        {"renamed before the booking", {isWritten, isRenamed, isBooked(unasked)}, "王玮"},
        {"written under the old name", {isUnasked, isWritten, isBooked(yes)}, "王玮"},
        {"written for somebody else", {isUnasked, isWritten, norNamesake, isBooked(no)}, "王玮", 0},
        {"renamed after the booking", {isWritten, isBooked(unasked), isRenamed}, "王玮"},
        {"renamed, and booked again",
         {isWritten, isBooked(unasked), isRenamed, isTakenBack, isBooked(unasked)},
         "王玮"},
        {"renamed after an old booking", {isWritten, isBooked(unasked), hadNoCode, isRenamed}, "王玮"},
        {"a new plate after an old booking", {isWritten, isBooked(unasked), hadNoCode, hasOtherPlate}, "王伟"},
        {"a new plate before the booking, then renamed",
         {isWritten, hasOtherPlate, isRenamed, isBooked(unasked)},
         "王玮"},
        {"a new plate after the booking, then renamed, and booked again",
         {isWritten, isBooked(unasked), hasOtherPlate, isRenamed, isTakenBack, isBooked(unasked)},
         "王玮"},
        {"written without an owner", {isWritten, isNobodys, isBooked(unasked)}, "王伟"},
        {"another car", {isWritten, hasOtherCar, isBooked(unasked)}, "王伟"},
        {"money paid in advance", {isWritten, isBooked(unasked), isPaidAhead}, "王伟", 199},
    };
    for (const auto& [what, steps, name, owed] : cases) {
        SCOPED_TRACE(what);
        for (const auto& step : steps)
            step();
        expectOwed("QXKH-1", name, owed);
        // While both are called 王伟, a reading that also takes the name could not separate them, so
        // the second customer is checked only after the first was renamed.
        if (QString(name) != "王伟")
            expectOwed("QXKH-2", "王伟", 0);
        // Gives each case fresh data and its own comparison of the books. The framework's SetUp
        // serves the first case, and its TearDown closes the SetUp made after the last.
        TearDown();
        SetUp();
    }
}

// Nobody asks about a new plate for what is paid or was only offered, and it stays as it was printed.
TEST_F(Debtors, OweNothingForWhatIsPaid) {
    for (const char* const order : {"WX1", "WX2", "WX3"})
        write(order, "王伟", "粤A1", 300);
    execute("update HY_qxqp_wtd_repair_main set xllb = '报价' where yw_code = 'WX1'");
    // The value ends in a blank and has to count as paid all the same.
    execute("update HY_qxqp_wtd_repair_main set jsfs = '已付款 ' where yw_code = 'WX2'");
    execute("update HY_qxqp_wtd_repair_main set jsfs = '已付清' where yw_code = 'WX3'");
    // Queues only the answer about printing, since no question about the orders is expected.
    correct("mc", "粤A7", 0);
    EXPECT_EQ(count("HY_qxqp_wtd_repair_main where cp = '粤A1'"), 3);
}

// The other 王伟 brought his car, as a colleague notices while the money is counted.
TEST_F(Debtors, AreThoseOfTheVehicle) {
    write("WX1", "王伟", "粤A1", 300);
    book("WX1", 0, [] {
        execute("update HY_qxqp_wtd_repair_main set cp = '粤B2'");
        Window& dialog = *openWindow("w_jsjsd_fk");
        // This Return meets the changed plate and uses up the answer that book() queued. Another
        // answer is therefore queued below and the amount typed again, for the Return that book()
        // still presses.
        Desk::press(dialog, Qt::Key_Return);
        EXPECT_TRUE(Desk::lastBox().text.contains("粤B2")) << Desk::lastBox().text.toStdString();
        Desk::answer(1);
        typePayment(dialog, "1");
    });
    EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "khcode cp bcye"), "QXKH-2 粤B2 299");
}

// A sale says itself whose it is, whoever owns the vehicle.
TEST_F(Debtors, AreThoseWhoBought) {
    execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, rq, khmc, khcode, cp, zje) "
            "values ('XS1', getdate(), '王伟', 'QXKH-1', '粤A1', 300)");
    const auto isCorrected = [] {
        // The plate 粤A1 still belongs to the card QXKH-1, so a booking that went by the vehicle
        // would give the debt to the wrong person.
        execute("update HY_qxqp_qipei_XS_outstore_main set khmc = '李四', khcode = ''");
        Window& dialog = *openWindow("w_jsxs_fk");
        Desk::press(dialog, Qt::Key_Return);
        EXPECT_TRUE(Desk::lastBox().text.contains("李四")) << Desk::lastBox().text.toStdString();
        Desk::answer(1);
        typePayment(dialog, "1");
    };
    book("XS1", 0, isCorrected, "w_list_xs");
    // The text begins with a blank because khcode is empty: the debt is kept under the name alone.
    EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "khcode kh bcye"), " 李四 299");
}

// He had paid for all and was deleted; then a sale was taken off the books.
TEST_F(Debtors, OweNothingForWhoIsGone) {
    // No card has the code QXKH-9, but two others have the same name. The debt of 299 must stay
    // under the name and not pass to either of them.
    execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, rq, khmc, khcode, zje) "
            "values ('XS1', getdate(), '王伟', 'QXKH-9', 300)");
    book(
        "XS1", 0, [] {}, "w_list_xs");
    EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "kh bcye"), "王伟 299");
    for (const char* const code : {"QXKH-1", "QXKH-2"})
        EXPECT_EQ(sum("d_open_customer_items", "bcye", {code, "", 0}), 0) << code;
}

TEST_F(Debtors, StayWhileTheyOwe) {
    write("WX1", "王伟", "粤A1", 300);
    Open("w_basic_customer_info_list_weihu");
    auto& list = static_cast<w_customer_list&>(*openWindow("w_basic_customer_info_list_weihu"));
    write("WX2", "王伟", "粤B2", 300);
    execute("update HY_qxqp_wtd_repair_main set xszt = 0 where yw_code = 'WX2'"); // deleted
    // WX1 is unpaid and keeps the first card from being deleted. WX2 no longer counts, so the
    // second card goes. The count is 1 or 0 and is compared with the flag directly.
    for (const auto& [code, isKept] : {std::pair("QXKH-1", true), {"QXKH-2", false}}) {
        list.dw_main.ScrollToRow(findRow(list.dw_main, "customer_id", code));
        Desk::answer(1);
        list.dw_toolbar.button("删除")->click();
        EXPECT_EQ(count("BA_qxqp_repair_repaircustomer_info where customer_id = ?", {code}), isKept) << code;
    }
}

/*
 * Drives the payment dialogs as a clerk would, by keys, clicks and answers to message boxes, and
 * then reads what was booked from the database. Each test builds an st_fk, hands it to pay with
 * the steps to take, and compares the dialog's answer and the stored rows. A booking writes an
 * item for the document and carries the running balance of the customer or supplier along. After
 * each test the fixture checks that the books agree, so a test that passes its own expectations
 * can still fail there.
 */
#include "workshop/receipts/w_fk.h"

#include "tests/support/books.h"
#include "tests/support/office.h"
#include "workshop/framework/win_help_base.h"

namespace {
// The dialogs that book a document for the first time; w_cw_fk, which pays the rest of a booked
// item, is tested apart. A name with "th_" marks a refund: tests that loop over this list tell by
// it that the total has to be negative.
const QStringList dialogs = {"w_jsjsd_fk", "w_jsxs_fk", "w_jsxsth_fk", "w_qpgl_cw_fukuan", "w_jsjh_fk", "w_jsjhth_fk"};

// The fixture behind all tests here. It makes up documents, opens dialogs and closes with a check
// of the books; tests that insert items with amounts by hand therefore call balanceBooks
// afterwards.
class PaymentDialogs : public Office {
protected:
    // The books are compared before the base class tears down what it has set up.
    void TearDown() override {
        expectBooksAgree();
        Office::TearDown();
    }

    // Fills in only what an opener hands over and stores nothing, so to the dialog it is a
    // document that is kept elsewhere. Tests that need a stored one insert it with the same
    // yw_code.
    st_fk document(const String& party, const char* total, const String& plate = "京A12345") {
        st_fk fk;
        fk.khmc = party;
        fk.yw_code = "D170106" + String(++documents, "0000");
        fk.zje = Decimal(total);
        fk.cp = plate;
        fk.zd_date = DateTime(Date(2017, 1, 5));
        return fk;
    }
    // Counts up within one test. GoogleTest makes a new fixture for each test, so the first number
    // is always D1701060001, which some expectations rely on.
    int documents = 0;

    // Purchases are paid as they are stored.
    st_fk purchase(const String& party, const char* total) {
        // The table has two columns for the number, and both get the same one.
        const st_fk fk = document(party, total, "");
        execute("insert into qp_jhdmain (yw_code, jhd_id, gys, zje) values (?, ?, ?, ?)",
                {fk.yw_code, fk.yw_code, party, fk.zje});
        return fk;
    }

    // Opens a dialog, lets `steps` use it and tells its answer.
    static std::string pay(const QString& dialog, const st_fk& fk, const std::function<void(w_fk&)>& steps) {
        // The steps have to be registered first, because OpenWithParm returns only when the dialog
        // is closed. The cast requires that the dialog named is a w_fk.
        Desk::inNextWindow([&](Window& window) { steps(static_cast<w_fk&>(window)); });
        OpenWithParm(dialog, fk);
        // "1" means that nothing is left open, "-1" that a part is, "0" that nothing was paid; it
        // stays empty when the clerk gives up.
        return Message.StringParm.text().toStdString();
    }

    // Without the amounts that were typed
    static void giveUp(w_fk& w) {
        // The answer is queued before the key is pressed, since the box comes up and wants it
        // while the key is still being handled.
        Desk::answer(1);
        Desk::press(w, Qt::Key_Escape);
        EXPECT_TRUE(w.isClosed());
    }

    static void confirm(w_fk& w) {
        Desk::answer(1);
        Desk::press(w, Qt::Key_Return);
    }

    static void supplier(const char* owed) {
        // G1 is the code that later expectations look for in gys_code; the amount owed goes in as
        // the opening balance.
        execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, qc) values ('G1', '宏达配件', ?)",
                {Decimal(owed)});
    }
};

// For customers and for suppliers alike, the first table has a row for each booking and the second
// the running balance that these add up to.
const QString items = "HY_qxqp_repair_jiesuan_main", running = "HY_qxqp_CW_YS_list";
const QString supplierItems = "HY_qxqp_repair_ruzhang_main", supplierRunning = "HY_qxqp_CW_YF_list";

TEST_F(PaymentDialogs, SettleARepair) {
    execute("insert into fb_cz (mc, qc) values ('王五', ?)", {Decimal(120)});
    const auto answer = pay("w_jsjsd_fk", document("王五", "356.78"), [](w_fk& w) {
        typePayment(w, "356");
        confirm(w);
    });
    EXPECT_EQ(answer, "1");
    EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
    // The typed 356 leaves the 0.78 of the total, which becomes the discount: 356.78 - 0.78 = 356
    // due, 0 open, and the balance stays at 120.
    EXPECT_EQ(row(items, "qc ysje by_3 bcfse bcsk bcye qm by_1 rzfangshi zt cp", "yw_code = 'D1701060001'"),
              "120 356.78 0.78 356 356 0 120 付讫 1 jsd 京A12345");
    // The booking bears the date of the document, not the 170106 in its number.
    EXPECT_EQ(String(value("select max(yw_date) from " + items)).text(), "2017-01-05 00:00:00");
}

// The waived cents come back when the payment is corrected.
TEST_F(PaymentDialogs, TakeTheExactTotal) {
    const auto answer = pay("w_jsjsd_fk", document("王五", "356.78"), [](w_fk& w) {
        typePayment(w, "356.78");
        // The first attempt is made to fail, so that the dialog has to show its amounts again and
        // book the same payment a second time.
        Desk::failWrite(items);
        confirm(w);
        // The discount is back to the cents after the failure, although 356.78 was typed; it is
        // the second attempt that has to book it as 0 again.
        EXPECT_EQ(w.dw_1.GetItemDecimal(1, "by_3").toText(), "0.78");
        confirm(w);
    });
    EXPECT_EQ(answer, "1");
    EXPECT_EQ(row(items, "ysje by_3 bcfse bcsk bcye by_1"), "356.78 0 356.78 356.78 0 付讫");
}

// Typed as they stood: nothing is paid now.
TEST_F(PaymentDialogs, GrantADiscountToWhoPaysLater) {
    const auto answer = pay("w_jsjsd_fk", document("王五", "391"), [](w_fk& w) {
        typePayment(w, "0");
        // More than the document is worth, so it is refused and the dialog stays open for the
        // correction to 20.
        Desk::enter(w.dw_1, 1, "by_3", "500");
        Desk::answer(1);
        Desk::click(w.cb_1);
        EXPECT_EQ(Desk::lastBox().text, "优惠金额应在 0 和单据金额之间，请重新输入!");
        Desk::enter(w.dw_1, 1, "by_3", "20");
        Desk::answer(1);
        Desk::click(w.cb_1);
    });
    EXPECT_EQ(answer, "0");
    EXPECT_EQ(row(items, "ysje by_3 bcsk bcye"), "391 20 0 371");
}

// A click into the field where the cursor stands already
TEST_F(PaymentDialogs, TakeAnAmountThatIsClickedFirst) {
    // The plus turns each lambda into a plain function pointer; without it the two would have
    // different types and couldn't stand in one list.
    for (const auto click : {+[](w_fk& w) { Desk::clickCell(w.dw_1, 1, "bcsk"); },
                             +[](w_fk& w) { Desk::doubleClickCell(w.dw_1, 1, "bcsk"); }})
        pay("w_jsjsd_fk", document("王五", "391"), [&](w_fk& w) {
            click(w);
            typePayment(w, "391");
            confirm(w);
        });
    EXPECT_EQ(count(items + " where bcsk = 391 and bcye = 0"), 2);
}

TEST_F(PaymentDialogs, BookInCents) {
    supplier("0");
    pay("w_jsjh_fk", document("宏达配件", "250.336"), [](w_fk& w) {
        Desk::enter(w.dw_1, 1, "yhje", "33.335");
        Desk::enter(w.dw_1, 1, "bcje", "83.3333");
        Desk::enter(w.dw_1, 1, "rzfs", "现金");
        Desk::answer(1);
        Desk::click(w.cb_1);
    });
    // The booked cents must still add up: 33.33 + 217.01 = 250.34 and 83.33 + 133.68 = 217.01.
    EXPECT_EQ(row(supplierItems, "zje yhje yfje bcje bcye"), "250.34 33.33 217.01 83.33 133.68");
}

TEST_F(PaymentDialogs, TakeMoneyInOneDirection) {
    for (const QString& dialog : dialogs) {
        // Refunds are left out, because there a minus is the direction in which the money is meant
        // to go.
        if (dialog.contains("th_"))
            continue;
        pay(dialog, document("周九", "100"), [](w_fk& w) {
            typePayment(w, "-5");
            confirm(w);
            EXPECT_EQ(Desk::lastBox().text, "付款金额不能为负数，请重新输入!");
            Desk::answer(1); // a scanned barcode
            Desk::enter(w.dw_1, 1, w.books.items.received, "6901234567890");
            EXPECT_EQ(Desk::lastBox().text, "输入的数不能超过 999,999,999.99。");
            // The refused figure is still in the field and is taken back, so that the dialog can
            // be left.
            w.dw_1.undoTyping();
            giveUp(w);
        });
    }
    EXPECT_EQ(count(items) + count(supplierItems), 0);
    st_fk advance = document("周九", "0");
    // Without a number there is no document whose total gives the direction, so a negative payment
    // is accepted.
    advance.yw_code = "";
    EXPECT_EQ(pay("w_qpgl_cw_fukuan", advance,
                  [](w_fk& w) {
                      typePayment(w, "-5");
                      confirm(w);
                  }),
              "-1")
        << "money comes back";
}

// Of documents that are kept elsewhere
TEST_F(PaymentDialogs, AwaitTheAmount) {
    for (const QString& dialog : dialogs) {
        // The message comes up while the dialog opens, so its answer is queued and no steps are
        // registered for a window.
        Desk::answer(1);
        OpenWithParm(dialog, document("周九", "0"));
        EXPECT_EQ(Desk::lastBox().text, "这张单据还没有金额，录入后才能结算。") << dialog.toStdString();
    }
}

// Whatever the list has shown; and a colleague may change the document while the dialog is open.
TEST_F(PaymentDialogs, BookADocumentAsItIsStored) {
    const struct {
        const char *dialog, *table, *party, *kind;
    } cases[] = {{"w_jsjsd_fk", "HY_qxqp_wtd_repair_main", "cz", ""},
                 {"w_jsxs_fk", "HY_qxqp_qipei_XS_outstore_main", "khmc", ""},
                 {"w_jsxsth_fk", "HY_qxqp_qipei_XS_tuihuo_main", "khmc", ""},
                 {"w_qpgl_cw_fukuan", "HY_qxqp_qipei_JH_Stock_main", "gys_name", "配件采购入库单"},
                 {"w_jsjhth_fk", "HY_qxqp_qipei_JH_Cancel_main", "gys_name", ""}};
    for (const auto& [dialog, table, party, kind] : cases) {
        SCOPED_TRACE(dialog);
        const bool isRefund = QString(dialog).contains("th_");
        // One set of figures serves both directions: the stored total is 1500 for a sale and -1500
        // for a refund.
        const auto total = [&](int yuan) { return Decimal(isRefund ? -yuan : yuan); };
        st_fk fk = document("周九", isRefund ? "-100" : "100");
        fk.zt = kind;
        // The opener says 100 and the database 1500; the dialog has to go by the database.
        execute(QString("insert into %1 (yw_code, %2, zje) values (?, '周九', ?)").arg(table, party),
                {fk.yw_code, total(1500)});
        // For the message about the changed total, which appears before the steps are run.
        Desk::answer(1);
        const auto answer = pay(dialog, fk, [&](w_fk& w) {
            EXPECT_TRUE(Desk::lastBox().text.contains(isRefund ? "-1,500.00" : "1,500.00"));
            EXPECT_EQ(w.dw_1.GetItemDecimal(1, w.form.total), total(1500));
            typePayment(w, "1500");
            // The total changes a second time behind the open dialog. The confirmation that
            // follows must book nothing, but show 1600 and leave the payment as it was typed.
            execute(QString("update %1 set zje = ? where yw_code = ?").arg(table), {total(1600), fk.yw_code});
            confirm(w);
            EXPECT_TRUE(Desk::lastBox().text.contains("1,600.00"));
            EXPECT_EQ(w.dw_1.GetItemDecimal(1, w.form.total), total(1600));
            EXPECT_EQ(w.dw_1.GetItemDecimal(1, w.books.items.received), total(1500)) << "as it was typed";
            // Typed without going to a field first, so the cursor has to stand in the payment,
            // ready to be overwritten.
            Desk::type(w, "1600");
            Desk::answer(1);
            Desk::click(w.cb_1);
        });
        EXPECT_EQ(answer, "1");
    }
    // Three of the dialogs book for customers and two for suppliers; refunds are stored with a
    // minus, hence both signs.
    EXPECT_EQ(count(items + " where (ysje = 1600 or ysje = -1600) and bcye = 0"), 3);
    EXPECT_EQ(count(supplierItems + " where (yfje = 1600 or yfje = -1600) and bcye = 0"), 2);
}

// Openers say who pays by name and plate, and where the document doesn't, it is as they say.
TEST_F(PaymentDialogs, KnowWhoPaysWithoutHisCode) {
    // The columns in names differ from table to table; code is the one that the dialog should
    // find, and is empty where none is expected.
    const struct {
        const char *dialog, *table, *names, *kind;
        const char* code = "";
    } cases[] = {{"w_jsjsd_fk", "HY_qxqp_wtd_repair_main", "cz, cp", ""},
                 {"w_jsxs_fk", "HY_qxqp_qipei_XS_outstore_main", "khmc, cp, khcode", "", "0815"},
                 {"w_jsxsth_fk", "HY_qxqp_qipei_XS_tuihuo_main", "khmc, cp, khcode", "", "0815"},
                 {"w_qpgl_cw_fukuan", "HY_qxqp_qipei_JH_Stock_main", "gys_name, gys_code", "配件采购入库单", "0815"},
                 {"w_jsjh_fk", "qp_jhdmain", "gys", "", "0815"},
                 {"w_jsjhth_fk", "HY_qxqp_qipei_JH_Cancel_main", "gys_name, gys_code", "", "0815"}};
    // The same name and code are entered as a customer and as a supplier, so that each dialog
    // finds its own party.
    execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('0815', '李四')");
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('0815', '李四')");
    for (const auto& [dialog, table, names, kind, code] : cases)
        for (const bool isNamed : {true, false}) {
            SCOPED_TRACE(std::string(dialog) + (isNamed ? " named" : " nameless"));
            const char* const total = QString(dialog).contains("th_") ? "-100" : "100";
            st_fk fk = document("李四", total);
            fk.zt = kind;
            // This table needs the number twice, so the list of values starts with one or two
            // copies of it to match.
            const QString number = QString(table) == "qp_jhdmain" ? "yw_code, jhd_id" : "yw_code";
            std::vector<Any> values(number.contains(',') ? 2 : 1, fk.yw_code);
            values.push_back(fk.zje);
            // The values must follow the order of the columns in names. A nameless document gets
            // empty strings in all of them, and then the opener's word counts.
            for (const QString& each : QString(names).split(", "))
                values.push_back(!isNamed                ? String()
                                 : each == "cp"          ? fk.cp
                                 : each.endsWith("code") ? String(code)
                                                         : fk.khmc);
            // One "?, " for each value, less the last comma and blank: three values give "?, ?,
            // ?".
            execute("insert into " + QString(table) + " (" + number + ", zje, " + names + ") values (" +
                        QString("?, ").repeated(int(values.size())).chopped(2) + ")",
                    values);
            if (isNamed)
                fk.khmc = fk.khmc + " "; // the same to the database
            std::string party;
            pay(dialog, fk, [&](w_fk& w) { // a message would have no answer
                typePayment(w, "100");
                confirm(w);
                const Books::Items& items = w.books.items;
                // Supplier items have no plate, so the column is read only where the table has
                // one.
                party = row(items.table, items.party + " " + items.code + (items.plate.isEmpty() ? "" : " cp"),
                            "yw_code = '" + fk.yw_code.text() + "'");
            });
            // Suppliers are found by name in any case. A customer's code is expected only when the
            // stored document carries it; a nameless sale is booked without one.
            const bool isCoded = *code && (isNamed || QString(dialog).contains("jh") || *kind);
            // The plate is expected for sales, their refunds and repairs, the last being the case
            // without a code.
            EXPECT_EQ(party, std::string("李四 ") + (isCoded ? code : "") +
                                 (QString(dialog).startsWith("w_jsxs") || !*code ? " 京A12345" : ""));
        }
}

TEST_F(PaymentDialogs, LeaveAnotherCustomersPlate) {
    const st_fk fk = document("李四", "100");
    // The stored sale belongs to somebody other than the opener says. The opener's plate goes with
    // the wrong customer, so it must not be booked for the right one.
    execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, khmc, zje) values (?, '王五', 100)", {fk.yw_code});
    Desk::answer(1);
    pay("w_jsxs_fk", fk, [](w_fk& w) {
        EXPECT_EQ(Desk::lastBox().text, "这张单据已被他人更改，现在是 王五，100.00 元，请核对。");
        typePayment(w, "100");
        confirm(w);
    });
    EXPECT_EQ(row(items, "kh cp"), "王五 ");
}

// Other windows know the document, not its item.
TEST_F(PaymentDialogs, FindTheItemWhoseRestIsPaid) {
    // Two items that differ only in their number, so that paying the wrong one would show.
    for (const char* const document : {"JH1", "JH2"})
        execute("insert into HY_qxqp_repair_ruzhang_main (yw_code, by_1, gys_name, yfje, bcje, bcye, zt, bz) "
                "values (?, '进货单', '宏达', 500, 300, 200, '挂账', '发票未到')",
                {document});
    balanceBooks();
    // No item is given, so it has to be found by number and kind.
    const st_fk fk{.khmc = "宏达", .yw_code = "JH1", .zt = "进货单"};
    EXPECT_EQ(pay("w_cw_fk", fk,
                  [](w_fk& w) {
                      EXPECT_EQ(w.dw_1.GetItemDecimal(1, "qcye"), 200) << "for the other one";
                      typePayment(w, "200");
                      confirm(w);
                  }),
              "1");
    // The status changes with the payment, while the remark stays.
    EXPECT_EQ(row(supplierItems, "zt bz", "yw_code = 'JH1'"), "已付清 发票未到");
    // The item is paid off now, so opening it again brings a message instead of the dialog.
    Desk::answer(1);
    OpenWithParm("w_cw_fk", fk);
    EXPECT_EQ(Desk::lastBox().text, isPaidOff(Books::suppliers));
    EXPECT_EQ(row(supplierItems, "bcje", "yw_code = 'JH2'"), "300");
}

// Whatever his code begins with, and whatever he was called when the document was written
TEST_F(PaymentDialogs, CountTheOpeningAmountOfEveryCustomer) {
    // The opening amount is kept under the name alone, and the dialog has to get from the code to
    // this name. Each document is paid in full, so all four customers start from 120.
    execute("insert into fb_cz (mc, qc) values ('王五', 120)");
    for (const char* const code : {"QXKH-1", "0815", "YXKH-9", "老-7"}) {
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, mc) values (?, '王五', '京A12345')",
                {code});
        // Not the name on file; the item must bear the latter.
        st_fk fk = document("王五修理", "100");
        fk.khcode = code;
        pay("w_jsjsd_fk", fk, [](w_fk& w) {
            typePayment(w, "100");
            confirm(w);
        });
        EXPECT_EQ(row(items, "qc kh khcode", "yw_code = '" + fk.yw_code.text() + "'"), std::string("120 王五 ") + code);
    }
}

TEST_F(PaymentDialogs, SellToANewCustomer) {
    execute("insert into fb_cz (mc, qc) values ('赵六', ?)", {Decimal(50)});
    st_fk sale = document("赵六", "100");
    sale.khcode = "LSKH-1";
    const auto answer = pay("w_jsxs_fk", sale, [](w_fk& w) {
        // Goes straight into the payment, the field in which the dialog starts.
        Desk::type(w, "60");
        Desk::answer(1);
        Desk::click(w.cb_1);
        EXPECT_EQ(Desk::lastBox().text, "请选择入账方式！");
        // Without a method of payment the dialog must refuse before it writes anything.
        EXPECT_EQ(count(items) + count(running), 0);
        chooseCash(w);
        confirm(w);
    });
    EXPECT_EQ(answer, "-1");
    // The opening 50 and the unpaid 40 make 90.
    EXPECT_EQ(row(items, "qc bcfse bcsk bcye qm by_1 khcode zt"), "50 100 60 40 90 已付部分款 LSKH-1 xs");
    EXPECT_EQ(row(running, "cz cp qc bcfse bcsk bcye qm zjys czr"), "赵六 京A12345 50 100 60 40 90 100 王芳");

    EXPECT_EQ(pay("w_jsxs_fk", document("赵六", "20.50"),
                  [](w_fk& w) {
                      typePayment(w, "0");
                      confirm(w);
                  }),
              "0");
    // The cents of 20.50 are waived, so 20 are added: 120 owed, 60 paid, 60 open, and with the
    // opening 50 a balance of 110.
    EXPECT_EQ(row(running, "qc bcfse bcsk bcye qm zjys"), "50 120 60 60 110 100") << "the waived 0.50 counts once";

    // Another car of the owner, its plate typed in two ways, and another owner without a car
    for (const auto& [party, plate] : {std::pair("赵六", "京B1"), std::pair("赵六", "京b1 "), std::pair("钱七", "")})
        pay("w_jsxs_fk", document(party, "10", plate), [](w_fk& w) {
            typePayment(w, "10");
            confirm(w);
        });
    // Both spellings of the plate end up in one row, 10 + 10 = 20. The owner's opening 50 isn't
    // counted a second time for this car.
    EXPECT_EQ(row(running, "bcfse qc qm", "cp = '京B1'"), "20 0 0");
    EXPECT_EQ(row(running, "cz bcfse", "cp = ''"), "钱七 10");
}

TEST_F(PaymentDialogs, BookWhatStandsInTheFieldsInTheEnd) {
    // The name of the dialog serves as the customer's name too, which keeps the two rounds apart
    // in the same tables.
    for (const QString dialog : {"w_jsjsd_fk", "w_jsxs_fk"}) {
        SCOPED_TRACE(dialog.toStdString());
        const auto answer = pay(dialog, document(dialog, "356.78"), [](w_fk& w) {
            // The later entries win: a net of 300 makes the discount 56.78, and the rest of 0
            // makes the payment 300, as the 200 was emptied.
            const std::pair<const char*, const char*> typed[] = {{"bcsk", "100"}, {"by_3", "50"}, {"bcsk", "200"},
                                                                 {"bcye", "0"},   {"bcsk", ""},   {"bcfse", "300"}};
            for (const auto& [column, amount] : typed)
                Desk::enter(w.dw_1, 1, column, amount);
            EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcye"), 0) << "what was emptied isn't typed";
            w.dw_1.SetColumn("rzfangshi");
            chooseCash(w);
            Desk::clickCell(w.dw_1, 1, "bcsk");
            Desk::type(w, "299.50"); // and not left
            EXPECT_EQ(w.TriggerEvent("ue_add"), 1) << "filled in anew, it keeps what was entered";
            // Meanwhile somebody else books for the same customer.
            execute("insert into HY_qxqp_repair_jiesuan_main (kh, cp, ysje, bcfse, bcye, by_1) "
                    "values (?, '京B2', 80, 80, 80, '挂账')",
                    {w.dw_1.GetItemString(1, "kh")});
            // Puts the other booking into the balance, so the dialog has to start from 80 instead
            // of what it read when it was opened.
            balanceBooks();
            Desk::answer(1); // the discount of 50 and the rest of 0 stand no longer
            Desk::answer(1);
            Desk::click(w.cb_1);
        });
        EXPECT_EQ(answer, "-1");
        // The last figure typed decides: 300 - 299.5 leaves 0.5, and the 80 booked meanwhile make
        // it 80.5.
        EXPECT_EQ(row(items, "qc ysje by_3 bcfse bcsk bcye qm", "cp <> '京B2' and kh = '" + dialog + "'"),
                  "80 356.78 56.78 300 299.5 0.5 80.5");
        EXPECT_EQ(row(running, "bcfse bcsk bcye zjys", "cp <> '京B2' and cz = '" + dialog + "'"),
                  "300 299.5 0.5 356.78");
    }
}

TEST_F(PaymentDialogs, LeaveOnlyUnpaidItemsToStatements) {
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz) values (?, ?)", {"QXKH-1", "王五"});
    // Reads what a customer statement would offer, as the open amounts in the order of its rows;
    // these count from 1.
    const auto open = [] {
        DataStore statement("d_open_customer_items");
        statement.SetTransObject(sqlca);
        QStringList rests;
        for (long row = 1, rows = statement.Retrieve("QXKH-1", "", 0); row <= rows; ++row)
            rests << statement.GetItemDecimal(row, "bcye").toText();
        return rests.join(' ').toStdString();
    };
    for (const QString dialog : {"w_jsjsd_fk", "w_jsxs_fk", "w_jsxsth_fk"})
        for (const char* const paid : {"100", "30"}) {
            st_fk fk = document("王五", dialog == "w_jsxsth_fk" ? "-100" : "100");
            fk.khcode = "QXKH-1";
            pay(dialog, fk, [&](w_fk& w) {
                typePayment(w, paid);
                // The sales booked before leave a debt, so the dialog asks first, which takes one
                // answer more.
                if (fk.zje < 0) // though he owes for what he bought
                    Desk::answer(1);
                confirm(w);
            });
        }
    // The three documents paid in full must be missing; of the others 100 - 30 = 70 is left, with
    // a minus for the refund.
    EXPECT_EQ(open(), "-70 70 70");
}

TEST_F(PaymentDialogs, PayOutARefund) {
    // He has a single vehicle, so a refund that names none can still be booked under its plate.
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz) values ('K1', '京C3', '孙八')");
    const auto part = pay("w_jsxsth_fk", document("孙八", "-100", ""), [](w_fk& w) {
        typePayment(w, "30");
        confirm(w);
    });
    EXPECT_EQ(part, "-1");
    EXPECT_EQ(row(items, "bcfse bcsk bcye qm by_1 zt cp"), "-100 -30 -70 -70 已付部分款 xsth 京C3");
    EXPECT_EQ(row(running, "bcfse bcsk bcye"), "-100 -30 -70");

    const auto all = pay("w_jsxsth_fk", document("孙八", "-50", "京C3"), [](w_fk& w) {
        typePayment(w, "-50");
        confirm(w);
    });
    EXPECT_EQ(all, "1");
    // The first refund left -70, from which the second starts; paid in full, it changes nothing
    // about that.
    EXPECT_EQ(row(items, "qc bcye qm by_1", "ysje < 0 and bcye = 0"), "-70 0 -70 已付清");
}

// A refund without a plate is for a vehicle only when nothing else tells.
TEST_F(PaymentDialogs, GuessNoVehicleForWhoIsKnown) {
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz) values ('K1', '京C3', '孙八')");
    const auto plateFor = [&](const char* code) {
        st_fk refund = document("孙八", "-100", "");
        // Told by a code or by an earlier balance, the customer is known and the plate on file
        // must not be filled in.
        refund.khcode = code;
        QString plate;
        pay("w_jsxsth_fk", refund, [&](w_fk& w) {
            plate = w.dw_1.GetItemString(1, "cp").text();
            typePayment(w, "30");
            confirm(w);
        });
        return plate;
    };
    // The order of the two calls matters: this one leaves the balance by which the second, without
    // a code, knows him.
    EXPECT_EQ(plateFor("LSKH-1"), "");
    EXPECT_EQ(plateFor(""), "") << "he has a balance already";
}

TEST_F(PaymentDialogs, PayASupplierOnceAfterAFailure) {
    supplier("1000");
    const auto answer = pay("w_jsjh_fk", purchase("宏达配件", "250.60"), [](w_fk& w) {
        // The letter is dropped, and 100 remain as the payment.
        typePayment(w, "y100"); // beside the right key at first
        Desk::failWrite(supplierItems);
        confirm(w);
        EXPECT_TRUE(Desk::lastBox().text.startsWith("存盘失败,请稍候再试!\n"));
        // Neither table may keep anything of the failed attempt, or the second one would book the
        // payment twice.
        EXPECT_EQ(count(supplierItems) + count(supplierRunning), 0);
        EXPECT_TRUE(w.dw_1.GetItemString(1, "zt").isEmpty()) << "the dialog is as it was";
        confirm(w);
    });
    EXPECT_EQ(answer, "-1");
    // The 0.60 is not waived here: the whole 250.6 is owed, 150.6 stay open, and 1000 + 150.6 =
    // 1150.6.
    EXPECT_EQ(row(supplierItems, "gys_code qcye zje yhje yfje bcje bcye qmye zt by_1 lrr rzfs"),
              "G1 1000 250.6 0 250.6 100 150.6 1150.6 已付部分款 进货单 王芳 1");
    EXPECT_EQ(row(supplierRunning, "gys_code gys_name qcye zjyf jsyf yfye qmye"),
              "G1 宏达配件 1000 250.6 100 150.6 1150.6");

    // Returned goods lower the same balance, a payment without a document too.
    pay("w_jsjhth_fk", document("宏达配件", "-50"), [](w_fk& w) {
        typePayment(w, "0");
        confirm(w);
    });
    // The returned goods take 50 off what is owed and off what is open: 250.6 - 50 = 200.6 and
    // 150.6 - 50 = 100.6.
    EXPECT_EQ(row(supplierRunning, "qcye zjyf jsyf yfye qmye"), "1000 200.6 100 100.6 1100.6");
    st_fk advance = document("宏达配件", "0");
    advance.yw_code = "";
    advance.zt = "配件采购入库单";
    pay("w_qpgl_cw_fukuan", advance, [](w_fk& w) {
        typePayment(w, "100.60");
        confirm(w);
    });
    // The payment brings the open amount to 0, although no single purchase was settled by it.
    EXPECT_EQ(row(supplierRunning, "qcye zjyf jsyf yfye qmye"), "1000 200.6 200.6 0 1000");
    // Its own item stands at -100.6, which evens out the other items.
    EXPECT_EQ(row(supplierItems, "bcye", "by_1 = '配件采购入库单'"), "-100.6");
}

// Money paid in advance keeps the way it came; of others the latest counts.
TEST_F(PaymentDialogs, TakeTheRestOfARefund) {
    supplier("0");
    // The method is set to "0" by hand before the rest is paid. Afterwards returned goods show
    // "1", the way of the last payment, and an advance payment still "0".
    for (const auto& [kind, method] : {std::pair("退货单", "1"), {"供货商预付款", "0"}}) {
        const st_fk returned = document("宏达配件", "-50");
        pay("w_jsjhth_fk", returned, [](w_fk& w) {
            typePayment(w, "20");
            confirm(w);
        });
        st_fk rest = returned;
        // The item just booked has the highest number, so the rest is looked for by item and not
        // by document.
        rest.item = value("select max(xh) from " + supplierItems).toLong();
        execute("update " + supplierItems + " set by_1 = ?, rzfs = '0' where xh = ?", {kind, rest.item});
        const auto answer = pay("w_cw_fk", rest, [](w_fk& w) {
            // What the supplier pays back is money received, so title and label have to change
            // with the direction.
            EXPECT_EQ(w.Title(), "供应商退款");
            EXPECT_EQ(w.dw_1.Describe("bcje_t.text"), "本次收款");
            typePayment(w, "30");
            confirm(w);
        });
        EXPECT_EQ(answer, "1");
        EXPECT_EQ(row(supplierItems, "yfje bcje bcye zt rzfs", QString("by_1 = '%1'").arg(kind)),
                  std::string("-50 -50 0 已付清 ") + method);
    }
}

TEST_F(PaymentDialogs, RefuseToOverpayAPurchase) {
    supplier("0");
    const auto answer = pay("w_jsjh_fk", document("宏达配件", "250.60"), [](w_fk& w) {
        typePayment(w, "300");
        confirm(w);
        EXPECT_EQ(Desk::lastBox().text, "收款金额大于应收金额，请重新输入!");
        EXPECT_EQ(count(supplierItems), 0);
        // Refused, the dialog stays open and has to be left by hand, or pay would never return.
        giveUp(w);
    });
    EXPECT_EQ(answer, "");
}

TEST_F(PaymentDialogs, BookADocumentOnceThoughTwoClerksHaveItOpen) {
    for (const QString& dialog : dialogs) {
        SCOPED_TRACE(dialog.toStdString());
        // The row in the purchase table is written for all dialogs alike, though only one of them
        // is for purchases.
        const st_fk fk = purchase("周九", dialog.contains("th_") ? "-100" : "100");
        const auto answer = pay(dialog, fk, [&](w_fk& w) {
            typePayment(w, "100");
            const Books::Items& items = w.books.items;
            // The item is inserted after the payment was typed, so only a check made while booking
            // can notice it. Number and kind together tell that it is the same document.
            execute(QString("insert into %1 (%2, %3, %4) values (?, ?, '挂账')")
                        .arg(items.table, items.document, items.kind, items.status), // the other clerk
                    {fk.yw_code, w.dw_1.GetItemString(1, items.kind)});
            confirm(w);
            EXPECT_TRUE(Desk::lastBox().text.contains("已经入账"));
            giveUp(w);
        });
        EXPECT_EQ(answer, "");
    }
    // One item for each dialog, all from the other clerk.
    EXPECT_EQ(count(items) + count(supplierItems), dialogs.size());
    EXPECT_EQ(count(running) + count(supplierRunning), 0);
}

TEST_F(PaymentDialogs, BookNoRepairThatIsPaidOnItsNoteMeanwhile) {
    const st_fk fk = document("周九", "100");
    pay("w_jsjsd_fk", fk, [&](w_fk& w) {
        typePayment(w, "100");
        // The repair was paid in another table while the dialog was open; no item exists that
        // would tell.
        execute("insert into qx_jsd_fkmx (yw_code, bcje) values (?, 100)", {fk.yw_code});
        confirm(w);
        EXPECT_TRUE(Desk::lastBox().text.contains("付款单"));
        giveUp(w);
    });
    EXPECT_EQ(count(items) + count(running), 0);
}

TEST_F(PaymentDialogs, NeverConfirmFromAField) {
    for (const QString& dialog : dialogs)
        pay(dialog, document("周九", "100"), [&](w_fk& w) {
            // Return leads from field to field. The limit of 12 ends the loop should the button
            // never be reached, and the check after it then fails.
            for (int i = 0; i < 12 && !w.cb_1.hasFocus(); ++i)
                Desk::press(w, Qt::Key_Return);
            EXPECT_TRUE(w.cb_1.hasFocus()) << dialog.toStdString();
            EXPECT_TRUE(Desk::boxes().isEmpty());
        });
    EXPECT_EQ(count(items) + count(supplierItems), 0);
}

// Enter leads past the amounts that follow from others; a click leads there, too.
TEST_F(PaymentDialogs, LeadFromTheDiscountToThePayment) {
    // By keys, one Return after the discount must reach the payment. By mouse, the cursor is first
    // put on the derived net amount, from where Return leads on to the same field.
    for (const bool byClick : {false, true}) {
        pay("w_jsxs_fk", document("周九", "4268"), [&](w_fk& w) {
            Desk::enter(w.dw_1, 1, "by_3", "268");
            if (byClick) {
                Desk::clickCell(w.dw_1, 1, "bcfse");
                Desk::press(w, Qt::Key_Return);
            }
            Desk::type(w, "2000");
            Desk::press(w, Qt::Key_Return);
            EXPECT_EQ(w.dw_1.GetColumnName(), "rzfangshi");
            Desk::type(w, "现金");
            Desk::press(w, Qt::Key_Return);
            EXPECT_TRUE(w.cb_1.hasFocus());
            confirm(w);
        });
        // The same result is expected both ways: 4268 - 268 = 4000, of which 2000 are paid.
        EXPECT_EQ(row(items, "by_3 bcfse bcsk bcye", "xh = (select max(xh) from " + items + ")"), "268 4000 2000 2000");
    }
}

// What the clerk can't have meant is asked once, and stands in the question as it would be booked.
TEST_F(PaymentDialogs, AskWhetherItIsMeant) {
    // Amounts that aren't typed follow the method: with a discount of 10 on 100, a method that
    // pays at once books 90 as paid, and one that doesn't leaves 90 open. The last column is the
    // discount, payment and rest in the stored item.
    const struct {
        const char *dialog, *total;
        std::vector<std::pair<const char*, const char*>> typed;
        const char *method, *question, *booked; // "": nothing is asked
    } cases[] = {
        {"w_jsxs_fk", "356.78", {{"bcsk", "357"}}, "现金", "本次收款大于本次应收", "0.78 357 -1"},
        {"w_jsxs_fk", "356.78", {{"bcsk", "356.78"}}, "现金", "", "0 356.78 0"},
        {"w_jsxs_fk", "100", {{"bcsk", "100"}}, "挂账", "按入账方式没有付款，本次收款却是 100.00", "0 100 0"},
        {"w_jsxs_fk", "100", {{"by_3", "10"}}, "挂账", "", "10 0 90"},
        {"w_jsxs_fk", "100", {{"by_3", "10"}}, "支票", "", "10 90 0"},
        {"w_jsxs_fk", "100", {{"bcsk", "40"}, {"bcye", "0"}}, "现金", "本次收款 40.00 已变为 100.00", "0 100 0"},
        {"w_jsxs_fk",
         "4268",
         {{"by_3", "268"}, {"bcfse", "2000"}},
         "现金",
         "优惠金额 268.00 已变为 2,268.00",
         "2268 2000 0"},
        {"w_jsxs_fk", "100", {{"bcsk", "40"}, {"bcye", "0"}, {"bcye", ""}}, "现金", "", "0 40 60"},
        {"w_jsxsth_fk", "-12.30", {}, "现金", "", "-0.3 -12 0"},
        {"w_jsxsth_fk", "-12.30", {{"bcsk", "12.30"}}, "现金", "", "0 -12.3 0"},
        {"w_jsxsth_fk", "-12.30", {{"bcsk", "13"}}, "现金", "本次付款大于本次应退", "-0.3 -13 1"},
    };
    // Gives each case a customer of its own, so that no debt from an earlier one brings up a
    // further question.
    int customers = 0;
    for (const auto& [dialog, total, typed, method, question, booked] : cases) {
        SCOPED_TRACE(std::string(total) + " " + method + " " + booked);
        const int before = count(items);
        pay(dialog, document("周" + String(++customers), total), [&](w_fk& w) { // each without a balance
            for (const auto& [column, amount] : typed)
                Desk::enter(w.dw_1, 1, column, amount);
            Desk::enter(w.dw_1, 1, "rzfangshi", method);
            if (*question) {
                // Declined at first: nothing may be booked, and the cursor has to return to the
                // payment.
                Desk::answer(2);
                Desk::click(w.cb_1);
                EXPECT_TRUE(Desk::lastBox().text.contains(question)) << Desk::lastBox().text.toStdString();
                // The button that books nothing is the default, so a hasty Return does no harm.
                EXPECT_EQ(Desk::lastBox().defaultButton, 2);
                EXPECT_EQ(count(items), before);
                EXPECT_EQ(w.dw_1.GetColumnName(), "bcsk");
                const QString stood = w.dw_1.GetText().text();
                Desk::type(w, "7");
                EXPECT_EQ(w.dw_1.GetText(), "7") << "over the selected amount";
                w.dw_1.undoTyping();
                EXPECT_EQ(w.dw_1.GetText().text(), stood);
                // Entered once more in the same order, since the order decides which amount gives
                // way.
                for (const auto& [column, amount] : typed)
                    Desk::enter(w.dw_1, 1, column, amount);
                // One answer for the question and, below, one for the message after booking; cases
                // without a question need only the latter.
                Desk::answer(1);
            }
            Desk::answer(1);
            Desk::click(w.cb_1);
        });
        EXPECT_EQ(row(items, "by_3 bcsk bcye", "xh = (select max(xh) from " + items + ")"), booked);
    }
}

// Money paid in advance, or a debt, is set off first. What follows the advice isn't asked about.
TEST_F(PaymentDialogs, AskBeforeMoneyMovesThatCouldBeSetOff) {
    // The advised amount is what remains after setting off, and never less than 0: 1762 against a
    // credit of 500 leaves 1262, 500 against 5000 leaves 0. A debt from earlier purchases doesn't
    // lead to a question when more is bought.
    const struct {
        const char *dialog, *total, *before, *opening, *advised; // "": nothing is asked
        const char* question = "";
    } cases[] = {
        {"w_jsjsd_fk", "500", "-5000", "0", "0",
         "客户还有余款（如预收款）5,000.00 元。\n要抵扣的，请把本次收款改为 0.00，入账后再开“财务 - 客户结算单”。"},
        {"w_jsxs_fk", "1762", "-500", "0", "1262",
         "客户还有余款（如预收款）500.00 元。\n要抵扣的，请把本次收款改为 1,262.00，"},
        {"w_jsxsth_fk", "-300", "300", "0", "0", "客户还欠 300.00 元。\n要抵扣的，请把本次付款改为 0.00，"},
        {"w_jsjh_fk", "500", "-3000", "0", "0", "供应商处还有余款（如预付款）3,000.00 元。"},
        {"w_jsjhth_fk", "-300", "100", "0", "200", "还欠供应商 100.00 元。\n要抵扣的，请把本次收款改为 200.00，"},
        {"w_jsjsd_fk", "500", "800", "0", ""},
        {"w_jsjsd_fk", "500", "0", "-800", ""}, // which no statement settles
        {"w_jsjhth_fk", "-300", "0", "800", ""},
    };
    int parties = 0;
    for (const auto& [dialog, total, before, opening, advised, question] : cases) {
        SCOPED_TRACE(std::string(dialog) + " " + before);
        const String party = "周" + String(++parties);
        const bool isSupplier = QString(dialog).startsWith("w_jsjh");
        // Suppliers go by their name as the code, and the same value is stored as gys_type below;
        // customers get a numbered code.
        const String code = isSupplier ? party : "QXKH-" + String(parties);
        if (!isSupplier)
            execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, mc) values (?, ?, ?)",
                    {code, party, "京A" + String(parties)});
        execute(isSupplier ? "insert into BA_qxqp_repair_gonghuoshang_info (gys_name, qc, gys_type) values (?, ?, ?)"
                           : "insert into fb_cz (mc, qc, lb) values (?, ?, ?)",
                {party, Decimal(opening), party});
        // The earlier item is what could be set off. An opening amount alone is no item, so those
        // cases come without one.
        if (Decimal(before) != 0)
            execute(isSupplier ? "insert into " + supplierItems +
                                     " (gys_code, gys_name, yfje, bcye, zt) values (?, ?, ?, ?, '挂账')"
                               : "insert into " + items + " (khcode, kh, ysje, bcye, by_1) values (?, ?, ?, ?, '挂账')",
                    {code, party, Decimal(before), Decimal(before)});
        balanceBooks();
        const QString& table = isSupplier ? supplierItems : items;
        const int stored = count(table);
        st_fk payment = document(party, total);
        payment.khcode = code;
        pay(dialog, payment, [&](w_fk& w) {
            Desk::enter(w.dw_1, 1, w.form.method, "现金");
            if (*advised) {
                Desk::answer(2);
                Desk::click(w.cb_1);
                EXPECT_TRUE(Desk::lastBox().text.contains(question)) << Desk::lastBox().text.toStdString();
                EXPECT_EQ(count(table), stored);
                // Follows the advice. The single answer below is then enough, because no second
                // question may come up.
                Desk::type(w, advised);
            }
            Desk::answer(1);
            Desk::click(w.cb_1);
            EXPECT_TRUE(w.isClosed());
        });
        EXPECT_EQ(count(table), stored + 1);
    }
}

// The rest of a receipt is asked about as the receipt was when it was booked.
TEST_F(PaymentDialogs, AskBeforeARestIsPaidThatCouldBeSetOff) {
    supplier("0");
    // A purchase of 800 and a credit of 500 for the same supplier, who stands at 300 in all.
    for (const auto& [document, due] : {std::pair("JH1", 800), {"YF1", -500}})
        execute("insert into " + supplierItems +
                    " (yw_code, by_1, gys_code, gys_name, yfje, bcye, zt) values (?, '进货单', 'G1', '宏达配件', ?, ?, "
                    "'挂账')",
                {document, due, due});
    balanceBooks();
    pay("w_cw_fk", {.khmc = "宏达配件", .yw_code = "JH1", .zt = "进货单", .khcode = "G1"}, [](w_fk& w) {
        Desk::enter(w.dw_1, 1, "rzfs", "现金");
        // Declined first, to read the advice: the item being paid doesn't count against the
        // credit, so 500 can be set off and 800 - 500 = 300 remain.
        Desk::answer(2);
        Desk::click(w.cb_1);
        EXPECT_TRUE(Desk::lastBox().text.startsWith(
            "供应商处还有余款（如预付款）500.00 元。\n要抵扣的，请把本次付款改为 300.00，"))
            << Desk::lastBox().text.toStdString();
        Desk::type(w, "300");
        Desk::answer(1);
        Desk::click(w.cb_1);
    });
    EXPECT_EQ(row(supplierItems, "bcje", "yw_code = 'JH1'"), "300");
}

// Also where other typing had made the payment 30 in the other direction
TEST_F(PaymentDialogs, TakeTheSameFigureForARefund) {
    // The amount has to get its sign whether the field is left first or the button is clicked with
    // the text still in it.
    for (const bool isLeft : {true, false}) {
        pay("w_jsjhth_fk", document("宏达配件", "-100"), [&](w_fk& w) {
            Desk::enter(w.dw_1, 1, "rzfs", "现金");
            // The rest is read as -130, which takes a payment of 30 to get there from -100: the
            // direction opposite to a refund.
            Desk::enter(w.dw_1, 1, "bcye", "130");
            EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje"), 30);
            Desk::clickCell(w.dw_1, 1, "bcje");
            // Selects the 30 that stands there, so the same figure is typed over it and counts as
            // an entry.
            Desk::press(w, Qt::Key_A, Qt::ControlModifier);
            Desk::type(w, "30");
            if (isLeft) {
                Desk::press(w, Qt::Key_Tab, Qt::ShiftModifier);
                EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje"), -30);
                EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcye"), -70);
            }
            Desk::answer(1); // the rest of 130 stands no longer
            Desk::answer(1);
            Desk::click(w.cb_1);
        });
        EXPECT_EQ(row(supplierItems, "bcje bcye", "xh = (select max(xh) from " + supplierItems + ")"), "-30 -70");
    }
}

// The payment follows the method again, or is what was typed before.
TEST_F(PaymentDialogs, ForgetACalculationThatIsTakenBack) {
    // With nothing typed before, cash settles the whole 100; otherwise the 40 must be back.
    for (const char* const before : {"", "40"}) {
        pay("w_jsxs_fk", document("周九", "100"), [&](w_fk& w) {
            if (*before)
                Desk::enter(w.dw_1, 1, "bcsk", before);
            Desk::clickCell(w.dw_1, 1, "bcsk");
            // Returns while the calculator is open, unlike the dialogs in pay, so the test can go
            // on to use it.
            OpenWithParm("win_help_calculator", currentField(w.dw_1), &w);
            Desk::settle();
            Window& calculator = *openWindow("win_help_calculator");
            // An unfinished calculation that Escape gives up; neither the 5 nor an empty field may
            // remain as the payment.
            Desk::type(calculator, "5*");
            Desk::press(calculator, Qt::Key_Escape);
            Desk::enter(w.dw_1, 1, "rzfangshi", "现金");
            Desk::answer(1);
            Desk::click(w.cb_1);
        });
        EXPECT_EQ(row(items, "bcsk", "xh = (select max(xh) from " + items + ")"), *before ? before : "100");
    }
}

TEST_F(PaymentDialogs, NoteADebtWithoutADocument) {
    supplier("0");
    st_fk advance = document("宏达配件", "0");
    advance.yw_code = "";
    // Enters one amount without a document, on account, and checks the message. A refusal leaves
    // the dialog open, so it is given up; a booking has closed it by then.
    const auto book = [&](const char* column, const char* amount, const char* says) {
        pay("w_qpgl_cw_fukuan", advance, [&](w_fk& w) {
            Desk::enter(w.dw_1, 1, column, amount);
            Desk::enter(w.dw_1, 1, "rzfs", "挂账");
            Desk::answer(1);
            Desk::click(w.cb_1);
            EXPECT_TRUE(Desk::lastBox().text.contains(says)) << Desk::lastBox().text.toStdString();
            if (!w.isClosed())
                giveUp(w);
        });
    };
    book("yhje", "50", "不能优惠");
    book("bcje", "0", "没有入账");
    EXPECT_EQ(count(supplierItems), 0);
    // The amount owed is typed, and the total of 500 follows from it, as there is no document to
    // take it from.
    book("yfje", "500", "存盘成功");
    EXPECT_EQ(row(supplierItems, "zje yhje yfje bcje bcye"), "500 0 500 0 500");
}

TEST_F(PaymentDialogs, AskBeforeTypedAmountsAreDropped) {
    const auto leave = [this](const std::function<void(w_fk&)>& steps) {
        pay("w_jsjsd_fk", document("周九", "100"), steps);
    };
    leave([](w_fk& w) { // the window's own amounts
        Desk::enter(w.dw_1, 1, "rzfangshi", "现金");
        Desk::press(w, Qt::Key_Escape);
        EXPECT_TRUE(w.isClosed());
    });
    leave([](w_fk& w) {
        Desk::type(w, "40"); // and not left
        // All three ways out have to ask, even while the 40 is still being typed. Answered with 2,
        // each leaves the dialog open for the next.
        for (const auto& out : std::vector<std::function<void()>>{
                 [&] { Desk::press(w, Qt::Key_Escape); }, [&] { Desk::click(w.cb_2); }, [&] { Desk::closeBox(w); }}) {
            Desk::answer(2);
            out();
            EXPECT_EQ(Desk::lastBox().defaultButton, 2);
            EXPECT_FALSE(w.isClosed());
        }
        // The unfinished entry has survived all three attempts.
        EXPECT_EQ(w.dw_1.GetText(), "40");
        giveUp(w);
    });
    EXPECT_EQ(count(items), 0);
}

TEST_F(PaymentDialogs, BeepWithoutAnItem) {
    pay("w_jsxs_fk", document("周九", "100"), [](w_fk& w) {
        // Takes the only row away, so the button has nothing to book and must not go on.
        w.dw_1.Reset();
        Desk::click(w.cb_1);
        EXPECT_EQ(Desk::beeps(), 5);
    });
}

TEST_F(PaymentDialogs, TakeAFailedLookUpForNoNewParty) {
    // Without the table the look-up fails, which must not pass for a customer who has no opening
    // amount yet.
    execute("drop table fb_cz");
    Desk::answer(1);
    OpenWithParm("w_jsxs_fk", document("周九", "100"));
    EXPECT_TRUE(Desk::lastBox().text.startsWith("读取往来账款失败"));
}

TEST_F(PaymentDialogs, BookAllOrNothing) {
    for (const QString& dialog : dialogs) {
        SCOPED_TRACE(dialog.toStdString());
        std::string answer;
        st_fk fk;
        // Takes three functions: one to set up the books, one to make the payment, one to tell
        // whether it went through.
        Desk::sweepFailures(
            [&] {
                open();
                // The same supplier is inserted each time, so the books have to be opened anew
                // before it.
                supplier("10");
                fk = purchase("宏达配件", dialog.contains("th_") ? "-100" : "100");
                // Cleared, or a failed round would be judged by the "-1" of the round before.
                answer.clear();
            },
            [&] {
                answer = pay(dialog, fk, [](w_fk& w) {
                    typePayment(w, "40");
                    // 40 of 100 are paid, so a booking that went through answers "-1".
                    confirm(w);
                });
            },
            [&] { return answer == "-1"; });
    }
}
} // namespace

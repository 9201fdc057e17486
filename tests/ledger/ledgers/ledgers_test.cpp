/*
 * Drives the customer and supplier ledger windows as a clerk would, then checks the rows on
 * screen, the message boxes and the tables underneath. A test books items through the ledger
 * kind's own books, opens a general or detail window and works it by clicks, typed text and menu
 * choices. Answers to message boxes and handlers for coming windows are queued first, because the
 * click that follows runs straight into them. The two kinds, receivables and payables, carry
 * table, column and window names, so one test body can serve both. After each test the books are
 * checked for agreement.
 */
#include "ledger/ledgers/w_detail_ledger.h"
#include "ledger/ledgers/w_general_ledger.h"

#include "groundwork/grids/fields.h"
#include "groundwork/lists/w_base_template.h"
#include "host/sample/sample.h"
#include "ledger/ledgers/w_account_report.h"
#include "ledger/ledgers/w_car_cw_frzsm.h"
#include "ledger/ledgers/w_car_cw_sz.h"
#include "tests/support/books.h"
#include "tests/support/office.h"
#include "workshop/receipts/w_fk.h"

#include "common/rows.h"
#include "runtime/values/clock.h"
#include "runtime/values/functions.h"
#include "runtime/window/hooks.h"

namespace {
// The item tables are named by the books themselves, so the checks read the same tables that
// book() writes.
const QString customerItems = Books::customers.items.table, supplierItems = Books::suppliers.items.table;
// A customer item that is taken back leaves a row here with its old figures and the reason. The
// tests count the rows to show that a refused or abandoned reversal logs nothing.
const QString logged = "HY_qxqp_repair_fanruzhang_rizhi";

class Ledgers : public Office {
protected:
    // The agreement check runs before the base class ends the test, so a test that leaves balances
    // and items apart fails here even if its own expectations hold.
    void TearDown() override {
        expectBooksAgree();
        Office::TearDown();
    }

    // Filled by position, so the order of the fields matters to the callers. Amounts are text that
    // book() turns into Decimal, which keeps values such as 100.50 exact. The default party and
    // mark are those that detail() opens by default, so an item given with three values shows up
    // there.
    struct Item {
        const char *document, *kind, *due;
        const char* discounted = "0";
        const char* received = "0";
        const char* party = "李明";
        const char* mark = "粤A1"; // plate or code
        const char* date = "2017-01-05 10:00:00";
    };
    // Writes the item as a bare row first and then posts it, which sets its status and carries it
    // into the party's balance. A row that is inserted without the second step counts as not
    // booked. Returns the xh of the item for later settling or taking back.
    static Long book(const LedgerKind& kind, const Item& item) {
        const Books::Items& items = kind.books.items;
        // The column names come from the ledger kind. A kind without a plate column gets the mark
        // in its code column instead, so the same Item fits customers and suppliers.
        execute(QString("insert into %1 (%2, %3, %4, %5, %6, %7, %8, yw_date) values (?, ?, ?, ?, ?, ?, ?, ?)")
                    .arg(items.table, items.document, items.kind, items.due, items.discounted, items.received,
                         items.party, items.plate.isEmpty() ? items.code : items.plate),
                {item.document, item.kind, Decimal(item.due), Decimal(item.discounted), Decimal(item.received),
                 item.party, item.mark, item.date});
        // The highest xh is the row just inserted, provided that nothing else writes to the table
        // in between.
        const Long identity = value("select max(xh) from " + items.table).toLong();
        // A posting that fails is reported, but the test goes on and still gets the number.
        EXPECT_TRUE(post(sqlca, [&](Posting& posting) { kind.books.book(posting, identity, "挂账"); }));
        return identity;
    }
    // A work order of 500 with a discount of 20, on which 300 have been received
    static void bookOrder() {
        // The document has to exist beside the item, because taking the item back also sets the
        // state of the document. The balance that follows is 500 - 20 = 480 due, 300 received and
        // 180 left.
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, jsfs, djzt) values ('WX1', '未结算', '完工未结算')");
        book(receivables, {"WX1", "jsd", "500", "20", "300"});
    }
    // An unpaid receipt of 800 from 宏达 with the code G1. suppliersDetail() opens the window for
    // exactly this party.
    static void bookReceipt() {
        execute("insert into HY_qxqp_qipei_JH_Stock_main (yw_code) values ('CG1')");
        book(payables, {"CG1", "配件采购入库单", "800", "0", "0", "宏达", "G1"});
    }

    // Closes an open window of this kind first, so the test gets a new one without the dates,
    // filters or typed text of the last. A reference from an earlier call for the same kind must
    // not be used afterwards.
    static w_detail_ledger& detail(const LedgerKind& kind, const LedgerParty& party = {"李明", "粤A1"}) {
        if (Window* const before = openWindow(kind.detail.window))
            Close(*before);
        OpenWithParm(kind.detail.window, party);
        // The rows must be there before the reference is handed out, since callers count them at
        // once.
        Desk::settle();
        return static_cast<w_detail_ledger&>(*openWindow(kind.detail.window));
    }
    static w_detail_ledger& suppliersDetail() { return detail(payables, {"宏达", "G1"}); }

    // Prepares the reason dialog before it opens. An empty reason leaves it by the other button,
    // which gives the reversal up. The handler runs after this function has returned and holds
    // just the pointer, so the text must outlive the call, as a literal does.
    static void explain(const char* reason) {
        Desk::inNextWindow([=](Window& window) {
            auto& dialog = static_cast<w_car_cw_frzsm&>(window);
            Desk::type(dialog.ddlb_1, reason);
            Desk::click(QByteArray(reason).isEmpty() ? dialog.cb_2 : dialog.cb_1);
        });
    }
    // From the menu of the current item
    static void choose(w_detail_ledger& w, const char* caption) {
        // The caption is queued before the right click, because the menu opens and is answered
        // within that click. The row clicked is the current one, so a list without a current row
        // can't be used with this.
        Desk::chooseFromMenu(caption);
        Desk::clickCell(w.dw_1, w.dw_1.GetRow(), "yw_date", Qt::RightButton);
    }
    // The steps run inside the payment dialog, while choose() is still waiting for it. They are
    // therefore queued first, and an expectation placed after pay() sees the state after the
    // dialog is gone.
    static void pay(w_detail_ledger& w, const std::function<void(w_fk&)>& steps) {
        Desk::inNextWindow([=](Window& window) { steps(static_cast<w_fk&>(window)); });
        choose(w, "付款");
    }
    // Confirms the dialog too, so other fields have to be entered before this call. The answer is
    // for the box that the button raises, be it a question or a refusal.
    static void payCash(w_fk& w, const char* amount) {
        Desk::enter(w.dw_1, 1, "bcje", amount);
        Desk::enter(w.dw_1, 1, "rzfs", "现金");
        Desk::answer(1);
        Desk::click(w.cb_1);
    }
};

TEST_F(Ledgers, TakeAWorkOrderOffTheBooks) {
    bookOrder();
    w_detail_ledger& w = detail(receivables);
    ASSERT_EQ(w.dw_1.RowCount(), 1);
    // Answer 2 declines. The item stays, and the text of the question can still be read from the
    // last box. It names the 300 already received, as that is cancelled along with the entry.
    Desk::answer(2);
    choose(w, "反入账");
    EXPECT_EQ(Desk::lastBox().text,
              "确实要取消原业务单为WX1的入账吗?\n已支付的 300.00 也一并取消，重新入账后要再录入。");
    Desk::answer(1);
    // Here the question is accepted but the reason dialog is left without a reason. Nothing may
    // have changed by then, so item, log and balance are checked as they were booked.
    explain("");
    choose(w, "反入账");
    EXPECT_EQ(count(customerItems), 1);
    EXPECT_EQ(count(logged), 0);
    EXPECT_EQ(row("HY_qxqp_CW_YS_list", "bcfse bcsk bcye"), "480 300 180");

    // Three boxes follow in this order: the question, the demand for a reason after the first
    // click, and the message of success.
    Desk::answer(1);
    Desk::answer(1);
    Desk::answer(1);
    Desk::inNextWindow([](Window& window) {
        auto& dialog = static_cast<w_car_cw_frzsm&>(window);
        Desk::click(dialog.cb_1);
        EXPECT_TRUE(Desk::lastBox().text.contains("反入账说明"));
        // The list of reasons opens from within the dialog, so its handler is queued inside the
        // outer one. It is closed without a choice.
        Desk::inNextWindow([](Window& reasons) { Close(reasons); });
        Desk::click(dialog.pb_1);
        // Typed into the window and not into a named field, so the text arrives as the reason only
        // if the focus has returned there. The log below proves that it did.
        Desk::type(dialog, "录入错误"); // the cursor is back
        Desk::click(dialog.cb_1);
    });
    choose(w, "反入账");
    EXPECT_EQ(Desk::lastBox().text, "操作成功");
    EXPECT_EQ(w.dw_1.RowCount(), 0);
    EXPECT_EQ(count(customerItems), 0);
    // The balance row stays with zeros once its last item is gone.
    EXPECT_EQ(row("HY_qxqp_CW_YS_list", "bcfse bcsk bcye"), "0 0 0");
    EXPECT_EQ(row("HY_qxqp_wtd_repair_main", "jsfs djzt"), "未结算 完工未结算");
    // The log holds the figures from before the reversal: 500 - 20 = 480 due, and 480 - 300 = 180
    // left, though the balance itself is now zero.
    EXPECT_EQ(row(logged, "yw_code kh cp ysje by_3 bcfse bcsk bcye zt scr yysm sc_date"),
              "WX1 李明 粤A1 500 20 480 300 180 jsd 王芳 录入错误 2017-01-06 00:00:00");
}

// A statement counts for an item if its by_5 is 1 and its line bears the number of the item. So A1
// with 300 and A2 with 400 make 700, while the 5 of A3 and the 6 on item number 0 are left out.
TEST_F(Ledgers, SayWhatStatementsReceivedOnAnItem) {
    const Long item = book(receivables, {"XS1", "xs", "1000", "0", "900"});
    execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code) values ('XS1')");
    execute("insert into HY_qxqp_cw_ys_jsd (po_no, by_5) values ('A1', 1), ('A2', 1), ('A3', 0)");
    execute("insert into HY_qxqp_repair_ysjsd_detail (po_no, yw_code, bcsk, item_xh) values "
            "('A1', 'XS1', 300, ?), ('A2', 'XS1', 400, ?), ('A3', 'XS1', 5, ?), ('A1', 'XS1', 6, 0)",
            {item, item, item});
    Desk::answer(2);
    choose(detail(receivables), "反入账");
    EXPECT_EQ(Desk::lastBox().text,
              "确实要取消原业务单为XS1的入账吗?\n已支付的 900.00 也一并取消，重新入账后要再录入。\n"
              "其中 700.00 已由结算单收取。");

    // Without a document number the item is cancelled by deleting and not by reversing. The
    // question must mention the statements on this way as well.
    execute("update " + customerItems + " set yw_code = ''");
    Desk::answer(2);
    choose(detail(receivables), "删除");
    EXPECT_EQ(Desk::lastBox().text, "是否确定删除数据？\n其中 700.00 已由结算单收取。");

    // Statement A2 now also uses 400 of an advance payment. Both commands are then refused with
    // the number of that statement, and the item must still be there at the end.
    execute("insert into HY_qxqp_repair_ysjsd_detail (po_no, yw_code, bcsk) values ('A2', 'CHYFK1', -400)");
    for (const auto& [document, command] : {std::pair("", "删除"), {"XS1", "反入账"}}) {
        execute("update " + customerItems + " set yw_code = ?", {document});
        Desk::answer(1);
        choose(detail(receivables), command);
        EXPECT_TRUE(Desk::lastBox().text.contains("结算单 A2 ")) << command;
    }
    EXPECT_EQ(count(customerItems), 1);
}

// Follows one item of 800 through a given up payment, a part of 300 and the remaining 500. The
// payments add up on the same item, and the state of the receipt changes with them.
TEST_F(Ledgers, PayASupplierInParts) {
    bookReceipt();
    w_detail_ledger& w = suppliersDetail();
    pay(w, [](w_fk& dialog) {
        Desk::enter(dialog.dw_1, 1, "bcje", "300");
        // An amount has been entered, so Escape asks before it throws it away. Where nothing was
        // entered, as in KeepTheListWhilePaying, no answer is queued.
        Desk::answer(1);
        Desk::press(dialog, Qt::Key_Escape);
    });
    EXPECT_EQ(row(supplierItems, "bcje bcye"), "0 800");

    pay(w, [](w_fk& dialog) { payCash(dialog, "300"); });
    EXPECT_EQ(row(supplierItems, "yfje bcje bcye zt rzfs"), "800 300 500 挂账 1") << "no second item";
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "zjyf jsyf yfye"), "800 300 500");
    EXPECT_EQ(row("HY_qxqp_qipei_JH_Stock_main", "zt"), "已入账未付清");
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "wfje"), 500) << "the list is read anew";

    pay(w, [](w_fk& dialog) {
        EXPECT_EQ(dialog.dw_1.GetItemDecimal(1, "qcye"), 0) << "what is owed besides";
        payCash(dialog, "500");
    });
    EXPECT_EQ(row(supplierItems, "bcje bcye zt"), "800 0 已付清");
    EXPECT_EQ(row("HY_qxqp_qipei_JH_Stock_main", "zt"), "已入账已付清");
    // The refusal comes before a payment dialog opens, so choose() is used here without a handler
    // for one.
    Desk::answer(1);
    choose(w, "付款");
    EXPECT_EQ(Desk::lastBox().text, "这张单据已付清。要更正，请用“反入账”。");
}

// Neither a cancelled payment nor a booked one takes the others' items from the list.
TEST_F(Ledgers, KeepTheListWhilePaying) {
    bookReceipt();
    book(payables, {"CG2", "配件采购入库单", "50", "0", "0", "永盛", "G2"});
    book(payables, {"CG3", "配件采购入库单", "70", "0", "0", "永盛", "G2"});
    w_detail_ledger& w = suppliersDetail();
    // With both fields empty the search finds the items of both suppliers. Reading the list again
    // for the paid supplier alone would drop two of the three rows.
    w.sle_1.Text("");
    w.sle_2.Text("");
    Desk::click(w.cb_1);
    ASSERT_EQ(w.dw_1.RowCount(), 3);
    w.dw_1.SetRow(w.dw_1.Find("yw_code = 'CG1'", 1, 3));
    // Used after the cancelled and after the booked payment. The number of rows, the current
    // document and the empty name field must be the same both times.
    const auto expectTheSame = [&] {
        EXPECT_EQ(w.dw_1.RowCount(), 3);
        EXPECT_EQ(w.dw_1.GetItemString(w.dw_1.GetRow(), "yw_code"), "CG1");
        EXPECT_EQ(w.sle_2.Text(), "");
    };
    pay(w, [](w_fk& dialog) { Desk::press(dialog, Qt::Key_Escape); });
    expectTheSame();
    pay(w, [](w_fk& dialog) { payCash(dialog, "300"); });
    expectTheSame();
    EXPECT_EQ(w.dw_1.GetItemDecimal(w.dw_1.GetRow(), "wfje"), 500);
}

// The limit is the open amount as the dialog read it, and it is checked again against the table
// when the payment is booked. Both checks refuse without closing the dialog.
TEST_F(Ledgers, PayNoMoreThanIsOpen) {
    bookReceipt();
    w_detail_ledger& w = suppliersDetail();
    // One cent above the open 800, and a negative amount. Both get the same message.
    for (const char* const amount : {"800.01", "-1"})
        pay(w, [=](w_fk& dialog) {
            payCash(dialog, amount);
            EXPECT_EQ(Desk::lastBox().text, "付款金额加优惠金额不能超过未付金额，请重新输入!");
            // payCash() has used its own answer for the refusal. The dialog still holds an entered
            // amount, so leaving it needs another one.
            Desk::answer(1); // given up
        });
    // The dialog has read 800 as open. The 100 settled behind its back leave 700, so the 800 typed
    // in belong to a state that is gone and must not be booked.
    pay(w, [](w_fk& dialog) { // while somebody else pays, too
        post(sqlca, [&](Posting& posting) {
            Books::suppliers.settle(posting, *Books::suppliers.itemOf("CG1", "配件采购入库单"), 100, 0);
        });
        payCash(dialog, "800");
        EXPECT_TRUE(Desk::lastBox().text.contains("已被其他人更改"));
        EXPECT_FALSE(dialog.isClosed());
        Desk::answer(1);
    });
    EXPECT_EQ(row(supplierItems, "bcje bcye"), "100 700");

    pay(w, [](w_fk& dialog) {
        // The discount counts towards the open amount. With the 100 from before, 700 are paid, and
        // 800 - 700 - 20.50 leaves 79.50. In the balance the discount lowers what is due: 800 -
        // 20.50 = 779.50.
        Desk::enter(dialog.dw_1, 1, "yhje", "20.50");
        Desk::enter(dialog.dw_1, 1, "bz", "季度返点");
        payCash(dialog, "600");
    });
    EXPECT_EQ(row(supplierItems, "yfje yhje yfyh bcje bcye bz"), "800 0 20.5 700 79.5 季度返点");
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "zjyf jsyf yfye"), "779.5 700 79.5");
}

TEST_F(Ledgers, AddMoneyWithoutADocumentAndDeleteIt) {
    // The supplier needs a card here, as the money is booked to him and not to a document of his.
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G1', '宏达')");
    bookReceipt();
    w_detail_ledger& w = suppliersDetail();
    // The dialog for new money is the same as for paying an item, but it is reached through
    // another command, so pay() can't be used.
    Desk::inNextWindow([](Window& window) { payCash(static_cast<w_fk&>(window), "100.50"); });
    choose(w, "新增");
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "zjyf jsyf yfye"), "800 100.5 699.5");
    ASSERT_EQ(w.dw_1.RowCount(), 2);

    // The two kinds of items are cancelled by different commands. A booked document can't be
    // deleted, and money without a document can't be reversed; each refusal names the other way.
    w.dw_1.SetRow(w.dw_1.Find("yw_code = 'CG1'", 1, 2));
    Desk::answer(1);
    choose(w, "删除");
    EXPECT_EQ(Desk::lastBox().text, "已入账数据不允许删除,如需调整，请进行反入账!");
    w.dw_1.SetRow(w.dw_1.Find("yw_code <> 'CG1'", 1, 2));
    Desk::answer(1);
    choose(w, "反入账"); // there is no document
    EXPECT_EQ(Desk::lastBox().text, "这笔款项没有单据，请用“删除”取消。");
    // The answer doubles as the expected count. Answer 2 declines and leaves both items, answer 1
    // deletes the money and leaves the receipt.
    for (const int answer : {2, 1}) {
        Desk::answer(answer);
        choose(w, "删除");
        EXPECT_EQ(count(supplierItems), answer);
    }
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "zjyf jsyf yfye"), "800 0 800");
}

// From the row of a fee, in a list that ends before today
TEST_F(Ledgers, ShowTheMoneyThatWasJustAdded) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G1', '宏达')");
    book(payables, {"GHSYFK1", "供货商应付款", "80", "0", "0", "宏达", "G1"});
    w_detail_ledger& w = suppliersDetail();
    // The new money is dated today and would fall outside this period. The window has to move its
    // last day to today, or the clerk wouldn't see what he has just entered.
    w.uo_2.date(Date(2017, 1, 5));
    Desk::click(w.cb_1);
    // The row filter would hide the new item as well, so it has to give way too.
    w.dw_1.limitRows({"", "yw_code = 'GHSYFK1'"});
    Desk::inNextWindow([](Window& window) { payCash(static_cast<w_fk&>(window), "100.50"); });
    choose(w, "新增");
    EXPECT_EQ(w.dw_1.GetItemDecimal(w.dw_1.GetRow(), "bcje").toText(), "100.5");
    EXPECT_EQ(w.uo_2.date(), Today());
    // The new item is the current row, so this deletes it and leaves the fee from which the
    // command was started.
    Desk::answer(1);
    choose(w, "删除");
    EXPECT_EQ(row(supplierItems, "yw_code"), "GHSYFK1");
}

// They are unpaid again in their own tables.
TEST_F(Ledgers, DocumentsOfOtherProgramsNeedNoFeeOnceTakenBack) {
    book(receivables, {"BX1", "bx", "800", "0", "400"});
    // The item is declined and stays booked. What matters is that the question ends after the
    // sentence on the 400 received, with no further advice.
    Desk::answer(2);
    choose(detail(receivables), "反入账");
    EXPECT_EQ(Desk::lastBox().text,
              "确实要取消原业务单为BX1的入账吗?\n已支付的 400.00 也一并取消，重新入账后要再录入。");
}

TEST_F(Ledgers, AskBeforeADocumentIsPaidAtItsOldAmount) {
    bookReceipt();
    // The receipt now says 900 while its item was booked at 800. Paying compares the two and asks
    // first.
    execute("update HY_qxqp_qipei_JH_Stock_main set zje = 900");
    w_detail_ledger& w = suppliersDetail();
    Desk::answer(2);
    choose(w, "付款");
    EXPECT_EQ(Desk::lastBox().text, "这张单据是按 800.00 元入账的，现在的金额是 900.00 元。要按新金额结算，"
                                    "请先在“财务 - 应付总账 - 明细账”中右击这张单据，选“反入账”，"
                                    "再到原单据重新入账（未收付的填 0）。\n仍按入账金额结算吗?");
    // This answer is for the question about the amounts. payCash() queues its own later, when the
    // dialog has opened. Paying 800 then settles the item in full, since the booked amount counts.
    Desk::answer(1);
    pay(w, [](w_fk& dialog) { payCash(dialog, "800"); });
    EXPECT_EQ(row(supplierItems, "bcje zt"), "800 已付清");
}

TEST_F(Ledgers, NobodyIsCurrentWhereAnItemWasPaidOff) {
    bookReceipt();
    book(payables, {"CG2", "配件采购入库单", "50", "0", "0", "宏达", "G1"});
    w_detail_ledger& w = suppliersDetail();
    // Once paid off, CG2 no longer meets this filter and leaves the list. CG1 remains, but it must
    // not become current by itself, or a second payment might go to the wrong document.
    w.dw_1.limitRows({"", "wfje > 0"});
    w.dw_1.SetRow(w.dw_1.Find("yw_code = 'CG2'", 1, 2));
    pay(w, [](w_fk& dialog) { payCash(dialog, "50"); });
    ASSERT_EQ(w.dw_1.RowCount(), 1);
    Desk::answer(1);
    // Raised directly, as choose() would need a current row to click on.
    w.ue_fukuan();
    EXPECT_EQ(Desk::lastBox().text, "请先选择一行。");
}

TEST_F(Ledgers, WarnThatThereIsNothingToDelete) {
    for (const LedgerKind* const kind : {&receivables, &payables})
        for (const char* const event : {"ue_frz", "ue_delete"}) {
            // An empty list has no row to right-click, so the events behind the two commands are
            // triggered by name.
            Desk::answer(1);
            detail(*kind).TriggerEvent(event);
            EXPECT_EQ(Desk::lastBox().caption, "警告");
            EXPECT_EQ(Desk::lastBox().text, "没有数据不能删除!");
        }
}

// Three cases in one list: XS1 is a document and must stay, DZ1 is money received by hand, and the
// last has no document number. Removing the latter two leaves a balance of 100 due and nothing
// received.
TEST_F(Ledgers, DeleteOnlyWhatCustomersPaidByHand) {
    book(receivables, {"DZ1", "dz", "0", "5", "70"});
    book(receivables, {"XS1", "", "100"});
    book(receivables, {"", "xs", "30"}); // nothing else takes it back
    w_detail_ledger& w = detail(receivables);
    for (const char* const document : {"XS1", "DZ1", ""}) {
        Desk::answer(1);
        // Not done with choose(), which clicks the current row. Here the right click itself has to
        // make another row current before the command runs.
        Desk::chooseFromMenu("删除");
        Desk::clickCell(w.dw_1, w.dw_1.Find("yw_code = '" + String(document) + "'", 1, 3), "yw_date", Qt::RightButton);
    }
    // The first box belongs to XS1. The later ones are the questions for the two items that may be
    // deleted.
    EXPECT_EQ(Desk::boxes().first().text, "已入账数据不允许删除!\n如需调整，请进行反入账。");
    EXPECT_EQ(row(customerItems, "yw_code"), "XS1");
    EXPECT_EQ(row("HY_qxqp_CW_YS_list", "bcfse bcsk bcye"), "100 0 100");
}

TEST_F(Ledgers, RefuseWhatSomebodyElseHasChanged) {
    bookOrder();
    w_detail_ledger& w = detail(receivables);
    // Goes through the whole reversal each time. The first answer is for the question, the second
    // for the refusal, which comes only after the reason has been given.
    const auto reverse = [&] {
        Desk::answer(1);
        Desk::answer(1);
        explain("录入错误");
        choose(w, "反入账");
    };
    const Long item = w.dw_1.GetItemNumber(1, "xh");
    // Changes the item after the window has read it. The reversal must notice this, log nothing
    // and show the new figure, 300 + 50 = 350.
    post(sqlca, [&](Posting& posting) { Books::customers.settle(posting, *Books::customers.item(item), 50, 0); });
    reverse();
    EXPECT_TRUE(Desk::lastBox().text.contains("已被其他人更改"));
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcsk"), 350) << "read anew";
    EXPECT_EQ(count(logged), 0);

    // Now the row itself is gone, which calls for another message than a changed one.
    post(sqlca, [&](Posting& posting) { Books::customers.takeBack(posting, *Books::customers.item(item)); });
    reverse();
    EXPECT_TRUE(Desk::lastBox().text.contains("已不存在"));
    EXPECT_EQ(w.dw_1.RowCount(), 0);

    // An advance payment keeps its row when it is taken back. The refusal therefore speaks of a
    // change and not of a missing item, and the row leaves the list because it is no longer
    // booked.
    const Long advance = book(receivables, {"YF1", "CHYFK", "-100"}); // stays, off the books
    w.showAll({"李明", "粤A1"});
    ASSERT_EQ(w.dw_1.RowCount(), 1);
    post(sqlca, [&](Posting& posting) { Books::customers.takeBack(posting, *Books::customers.item(advance)); });
    reverse();
    EXPECT_TRUE(Desk::lastBox().text.contains("已被其他人更改"));
    EXPECT_EQ(w.dw_1.RowCount(), 0);
}

TEST_F(Ledgers, OfferWhatTheClerkMayDo) {
    bookOrder();
    w_detail_ledger& w = detail(receivables);
    QStringList offered;
    // Replaces the hook that handles menus with one that merely collects the captions. It refers
    // to a local list, so the former hook has to be back before the test ends.
    const auto usual = std::exchange(Hooks::menu, [&](QMenu& menu) {
        for (const QAction* const action : menu.actions())
            offered << action->text();
    });
    // Denies the event behind 反入账. The command is then missing from the menu instead of failing
    // when it is chosen. The setting is global and is taken back right after the click.
    ScriptObject::mayRaise = [](const QString& event) { return event != "ue_frz"; };
    Desk::clickCell(w.dw_1, 1, "yw_date", Qt::RightButton);
    ScriptObject::mayRaise = nullptr;
    Hooks::menu = usual;
    EXPECT_EQ(offered.join(' '), "收款 只看这辆车 删除");
}

// The general ledger, the items of each of its lines, and what the parties owe are three views of the same money.
TEST_F(Ledgers, AgreeOverAWholeBusiness) {
    addSample(sqlca);
    ASSERT_TRUE(sqlca.Commit());
    // For each party the items opened from its line must add up to the line, in what was received
    // and in what is left. The lines together must add up to the sum over the item table. An
    // ASSERT in here ends the lambda, not the test.
    const auto compare = [](const LedgerKind& kind, w_general_ledger& general) {
        Desk::click(general.cb_1);
        ASSERT_GT(general.dw_1.RowCount(), 5);
        Decimal total;
        for (long row = 1; row <= general.dw_1.RowCount(); ++row) {
            general.dw_1.SetRow(row);
            general.ue_find(); // into the same window
            Desk::settle();
            const auto& items = static_cast<w_detail_ledger&>(*openWindow(kind.detail.window)).dw_1;
            const Books::Balances& balances = kind.books.balances;
            // Pairs a column of the items with the balance column it has to sum up to. The first
            // pair gives the type that the braced one after it takes.
            for (const auto& [column, sum] :
                 {std::pair(kind.books.items.received, balances.settled), {"wfje", balances.left}}) {
                Decimal ofItems;
                for (long item = 1; item <= items.RowCount(); ++item)
                    ofItems += items.GetItemDecimal(item, column);
                EXPECT_EQ(ofItems, general.dw_1.GetItemDecimal(row, sum))
                    << general.dw_1.GetItemString(row, kind.general.party).text().toStdString();
            }
            total += general.dw_1.GetItemDecimal(row, balances.left);
        }
        const Books::Items& items = kind.books.items;
        // Left is due less received less discount. Items without a status aren't booked and don't
        // count; a null status fails the comparison as well.
        EXPECT_EQ(total, value(QString("select sum(%1 - %2 - %3) from %4 where %5 <> ''")
                                   .arg(items.due, items.received, items.discounted, items.table, items.status))
                             .toDecimal());
    };
    for (const LedgerKind* const kind : {&receivables, &payables}) {
        Open(kind->general.window);
        auto& general = static_cast<w_general_ledger&>(*openWindow(kind->general.window));
        compare(*kind, general);
        general.dw_1.SetRow(1);
        general.ue_find();
        // Takes one item off the books and compares again, so that the reversal is shown to change
        // all three views alike.
        const int before = count(kind->books.items.table);
        Desk::answer(1);
        // Customers' items need a reason and end with a message, so there are two answers and a
        // dialog. Suppliers' items have just the question.
        if (kind == &receivables) {
            Desk::answer(1);
            explain("录入错误");
        }
        choose(static_cast<w_detail_ledger&>(*openWindow(kind->detail.window)), "反入账");
        EXPECT_EQ(count(kind->books.items.table), before - 1);
        compare(*kind, general);
    }
}

TEST_F(Ledgers, ExplainTheirHeadings) {
    // The same three balance columns bear different headings on the two sides. The explanation on
    // the window has to begin with the first of them, so the two texts can't drift apart.
    for (const auto& [kind, headings] :
         {std::pair(&receivables, "本次实收 本次收款 本次余额"), {&payables, "增加预付 减少预付 应付余额"}}) {
        Open(kind->general.window);
        const auto& general = static_cast<w_general_ledger&>(*openWindow(kind->general.window));
        const Books::Balances& balances = kind->books.balances;
        QStringList shown;
        for (const QString& column : {balances.incurred, balances.settled, balances.left})
            shown << Field::headingOf(general.dw_1, column);
        EXPECT_EQ(shown.join(' ').toStdString(), headings);
        EXPECT_TRUE(general.st_3.Text().text().startsWith("说明：“" + shown.first() + "”是优惠后应"));
    }
}

// Owners who owe only an opening amount, and debts without a name
TEST_F(Ledgers, ShowEverybodyWhoOwes) {
    // Of two cards of the same name the first amount counts, so 老赵 has 500 and not 507. A card
    // with zero makes no line, and neither does the 9 without a name.
    execute("insert into fb_cz (mc, qc) values ('老赵', 500), ('老赵', 7), ('李明', 20), ('无账', 0), ('', 9)");
    book(receivables, {"XS0", "xs", "100"});
    // Items without a customer are gathered by plate. 粤A9 gets 30 + 30 due and 10 + 10 received,
    // which leaves 40. XS3 and XS4 have no plate either and share a line: 30 + 1 = 31 due, 10
    // received, 21 left.
    for (const auto& [document, plate] : {std::pair("XS1", "粤A9"), {"XS2", "粤A9"}, {"XS3", ""}})
        book(receivables, {document, "xs", "30", "0", "10", "", plate});
    book(receivables, {"XS4", "xs", "1", "0", "0", "", ""});
    Open("w_car_cw_ys_main");
    auto& general = static_cast<w_general_ledger&>(*openWindow("w_car_cw_ys_main"));
    Desk::click(general.cb_1);
    QStringList rows;
    for (long row = 1; row <= general.dw_1.RowCount(); ++row) {
        QStringList cells;
        // The last column is the opening amount plus what is left, for instance 20 + 100 = 120 for
        // 李明.
        for (const char* const column : {"cp", "cz", "qc", "bcfse", "bcsk", "bcye", "qm"})
            cells << String(general.dw_1.at(row, column)).text();
        rows << cells.join(' ');
    }
    EXPECT_EQ(rows.join('\n').toStdString(), "粤A1 李明 20 100 0 100 120\n"
                                             " 老赵 500 0 0 0 500\n"
                                             "  0 31 10 21 21\n"
                                             "粤A9  0 60 20 40 40");
    // ue_find() reuses the open detail window. The reference kept as w below therefore goes on
    // showing whatever line was opened last.
    const auto items = [&](long row) -> w_detail_ledger& {
        general.dw_1.SetRow(row);
        general.ue_find();
        Desk::settle();
        return static_cast<w_detail_ledger&>(*openWindow("w_car_cw_ys_detail"));
    };
    EXPECT_EQ(items(2).dw_1.RowCount(), 0);
    EXPECT_EQ(items(3).dw_1.RowCount(), 2);
    w_detail_ledger& w = items(4);
    EXPECT_EQ(w.dw_1.RowCount(), 2);
    EXPECT_EQ(w.sle_1.Text(), "粤A9");
    // The name field shows words for the missing name. They must work as a search too: with the
    // plate they find 2 items, and once the plate is cleared all 4 items without a name. With both
    // fields empty there are 5.
    EXPECT_EQ(w.sle_2.Text(), "无客户名");
    Desk::click(w.cb_1);
    EXPECT_EQ(w.dw_1.RowCount(), 2);
    w.sle_1.Text("");
    Desk::click(w.cb_1);
    EXPECT_EQ(w.dw_1.RowCount(), 4);
    w.sle_2.Text("");
    Desk::click(w.cb_1);
    EXPECT_EQ(w.dw_1.RowCount(), 5);
    // The items are dated the 5th, so this first day would hide them. Opening another line has to
    // drop the day again.
    items(4).uo_1.date(Date(2017, 1, 6));
    EXPECT_EQ(items(1).sle_2.Text(), "李明");
    EXPECT_EQ(w.dw_1.RowCount(), 1) << "the days were those of another one";

    Desk::type(general.sle_2, "赵");
    Desk::click(general.cb_1);
    EXPECT_EQ(general.dw_1.RowCount(), 1);

    // G1 has 800 to begin with and the receipt of 800, which makes 1600. G2 has a line for his
    // opening amount alone, and G3 with zero has none.
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, qc) values ('G1', '宏达', 800), "
            "('G2', '东方', 300), ('G3', '无账', 0)");
    bookReceipt();
    Open("w_car_cw_yf_main");
    auto& suppliers = static_cast<w_general_ledger&>(*openWindow("w_car_cw_yf_main"));
    Desk::click(suppliers.cb_1);
    ASSERT_EQ(suppliers.dw_1.RowCount(), 2);
    EXPECT_EQ(suppliers.dw_1.GetItemDecimal(1, "qmye"), 1600);
    EXPECT_EQ(suppliers.dw_1.GetItemString(2, "gys_name").text(), "东方");
    EXPECT_EQ(suppliers.dw_1.GetItemDecimal(2, "qcye"), 300);
}

// Whoever the clerk stands on when he asks again or sorts is on screen, and his are the items that open. Where he has
// chosen nobody, and where more are found, it is the first.
TEST_F(Ledgers, StayWithTheCurrentParty) {
    // Enough lines that the 70th isn't on the first page, so that it matters whether the list
    // scrolls to him.
    for (int i = 1; i <= 90; ++i)
        execute("insert into HY_qxqp_CW_YS_list (cz, cp) values (?, '粤A1')", {QString("客户%1").arg(i)});
    book(receivables, {"XS1", "xs", "100", "0", "0", "客户70"});
    Open("w_car_cw_ys_main");
    auto& general = static_cast<w_general_ledger&>(*openWindow("w_car_cw_ys_main"));
    // Checks that he is current, that his cell lies within the visible part, and that the detail
    // window opens with his one item.
    const auto expectHim = [&] {
        const long row = general.dw_1.GetRow();
        EXPECT_EQ(general.dw_1.GetItemString(row, "cz").text(), "客户70");
        EXPECT_TRUE(general.dw_1.rect().contains(general.dw_1.cellRect(row, "cz")));
        general.ue_find();
        Desk::settle();
        EXPECT_EQ(static_cast<w_detail_ledger&>(*openWindow("w_car_cw_ys_detail")).dw_1.RowCount(), 1);
    };
    Desk::click(general.cb_1);
    general.dw_1.ScrollToRow(70);
    expectHim();
    Desk::click(general.cb_1);
    expectHim();
    // The sort dialog is replaced by its return value, so the handler is queued before the button
    // is clicked.
    const auto sort = [&](const char* criteria) {
        Desk::inNextWindow([=](Window& window) { CloseWithReturn(window, criteria); });
        general.dw_button.button("排序")->click();
    };
    sort("cz D");
    expectHim();
    // 客户70 contains this text, so he is still found and has to stay current although his row
    // number changes.
    Desk::type(general.sle_2, "客户7");
    Desk::click(general.cb_1);
    expectHim();
    Desk::type(general.sle_2, "2"); // 客户72
    Desk::click(general.cb_1);
    EXPECT_EQ(general.dw_1.GetRow(), 1);
    // Both the current row and the first row on the page are checked, since a list could name the
    // first as current and still be scrolled elsewhere.
    const auto expectTheFirst = [&] {
        EXPECT_EQ(general.dw_1.GetRow(), 1);
        EXPECT_EQ(general.dw_1.firstRowOnPage(), 1);
    };
    general.sle_2.Text("");
    Desk::click(general.cb_1);
    expectTheFirst();
    sort("cz A");
    expectTheFirst();
}

// Also when his first bill brings his plate, or his name has changed.
TEST_F(Ledgers, FindTheCurrentPartyOnReturn) {
    // An empty change stands for the customers' case, where new items are booked instead of
    // renaming. The party's name also serves as his code on the supplier side, and the renaming
    // leaves that code as it was.
    const struct {
        const LedgerKind& kind;
        const char *party, *change, *now;
    } ledgers[] = {{receivables, "insert into fb_cz (mc, pycode, qc) values (?, ?, 10)", "", "乙"},
                   {payables, "insert into BA_qxqp_repair_gonghuoshang_info (gys_name, gys_type, qc) values (?, ?, 10)",
                    "update BA_qxqp_repair_gonghuoshang_info set gys_name = '新乙' where gys_name = '乙'", "新乙"}};
    for (const auto& [kind, party, change, now] : ledgers) {
        SCOPED_TRACE(now);
        for (const char* const name : {"甲", "乙", "丙"})
            execute(party, {name, name});
        Open(kind.general.window);
        auto& general = static_cast<w_general_ledger&>(*openWindow(kind.general.window));
        Desk::click(general.cb_1);
        ASSERT_EQ(general.dw_1.RowCount(), 3);
        general.dw_1.SetRow(2);

        // Another window must come to the front first, so that activating the ledger counts as a
        // return and reads the list again.
        Open("w_car_cw_sz");
        if (*change)
            execute(change);
        else
            for (const char* const plate : {"粤A1", "粤A2"})
                book(kind, {plate, "jsd", "100", "0", "0", "乙", plate});
        Desk::activate(&general);
        EXPECT_EQ(general.dw_1.GetRow(), 2);
        // The row has to be 乙 in his new shape. The check of the third row shows that 丙 still
        // follows him.
        EXPECT_EQ(general.dw_1.GetItemString(2, kind.general.party).text(), now);
        EXPECT_EQ(general.dw_1.GetItemString(3, kind.general.party).text(), "丙");
    }
}

// Another program has written the balance twice, and deleted it.
TEST_F(Ledgers, NobodyIsCurrentWhereAPartyIsGone) {
    // The balances are written without a posting, as two rows of the same party. The current row
    // is the first of them.
    for (const char* const name : {"甲", "甲", "乙"})
        execute("insert into HY_qxqp_CW_YS_list (cz, cp) values (?, '')", {name});
    Open("w_car_cw_ys_main");
    auto& general = static_cast<w_general_ledger&>(*openWindow("w_car_cw_ys_main"));
    Desk::click(general.cb_1);
    ASSERT_EQ(general.dw_1.RowCount(), 3);
    Open("w_car_cw_sz");
    execute("delete from HY_qxqp_CW_YS_list where cz = '甲'");
    Desk::activate(&general);
    EXPECT_EQ(general.dw_1.RowCount(), 1);
    // 乙 is left, but he was not chosen, so no row may be current in his place.
    EXPECT_EQ(general.dw_1.GetRow(), 0);
}

// What is being typed stays.
TEST_F(Ledgers, ShowTheSameItemsOnReturn) {
    book(payables, {"CG1", "配件采购入库单", "100", "0", "0", "宏达", "G1"});
    w_detail_ledger& w = suppliersDetail();
    // Typed but not searched for. The list read on return has to go by the last search, or it
    // would look for the unfinished name and find neither item.
    Desk::type(w.sle_2, "新");
    const String typed = w.sle_2.Text();
    Open("w_car_cw_sz");
    book(payables, {"CG2", "配件采购入库单", "100", "0", "0", "宏达", "G1"});
    Desk::activate(&w);
    EXPECT_EQ(w.dw_1.RowCount(), 2);
    EXPECT_EQ(w.sle_2.Text(), typed);
}

TEST_F(Ledgers, ListWhatWasPaidInAdvanceAlone) {
    execute("insert into HY_qxqp_cw_custom_ys (po_no, sh_date) values ('YF1', '2017-01-05')");
    book(receivables, {"YF1", "CHYFK", "-100"});
    book(receivables, {"XS1", "xs", "100"});
    Open("w_car_cw_bus_ys_report");
    auto& report = static_cast<w_account_report&>(*openWindow("w_car_cw_bus_ys_report"));
    // The choice has to leave XS1 out, which is open in the same way but isn't an advance payment.
    Desk::choose(report.ddlb_1, 2); // 预收款明细
    Desk::click(report.cb_1);
    EXPECT_EQ(report.dw_report.RowCount(), 1);
}

TEST_F(Ledgers, SayAboveTheRowsWhatTheyLeaveOut) {
    Open("w_car_cw_bus_ys_report");
    auto& report = static_cast<w_account_report&>(*openWindow("w_car_cw_bus_ys_report"));
    // The place of the rows before a choice is made is the measure for the choice without a note.
    const int top = report.dw_report.Y(), bottom = top + report.dw_report.Height();
    for (const auto& [item, note] : {std::pair(1, "只列客户结算单上的收款"), {2, ""}}) {
        Desk::choose(report.ddlb_1, item);
        // An empty note is contained in any text, so the second half decides there: the label must
        // be empty exactly when no note is expected.
        EXPECT_TRUE(report.st_5.Text().text().contains(note) && report.st_5.Text().isEmpty() == !*note);
        // The rows start 16 below the note and end where they did before, so they lose height
        // instead of being pushed out of the window.
        EXPECT_EQ(report.dw_report.Y(), *note ? report.st_5.Y() + report.st_5.Height() + 16 : top);
        EXPECT_EQ(report.dw_report.Y() + report.dw_report.Height(), bottom);
    }
}

TEST_F(Ledgers, KnowARenamedSupplier) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G1', '新宏达')");
    bookReceipt();
    Open("w_car_cw_yf_main");
    auto& general = static_cast<w_general_ledger&>(*openWindow("w_car_cw_yf_main"));
    Desk::type(general.sle_2, "新宏");
    Desk::click(general.cb_1);
    ASSERT_EQ(general.dw_1.RowCount(), 1);
    general.ue_find();
    Desk::settle();
    auto& items = static_cast<w_detail_ledger&>(*openWindow("w_car_cw_yf_detail")).dw_1;
    EXPECT_EQ(items.RowCount(), 1);
    // The filter on the new name hides the item, whose own name is the old one. Opening the line
    // again must lift the filter, or the item would stay hidden.
    items.SetFilter("gys_name = '新宏达'"); // a document keeps the old name
    items.Filter();
    EXPECT_EQ(items.RowCount(), 0);
    general.ue_find();
    EXPECT_EQ(items.RowCount(), 1);

    // What was booked before is found by either name.
    execute("update HY_qxqp_repair_ruzhang_main set js_date = yw_date");
    Open("w_car_cw_bus_yf_report");
    auto& report = static_cast<w_account_report&>(*openWindow("w_car_cw_bus_yf_report"));
    report.uo_1.date(Date(2017, 1, 1));
    // The new name comes from the card and the old one from the item. For either the comparison
    // expects exactly one row, and for 别人 none.
    for (const char* const name : {"新宏达", "宏达", "别人"}) {
        items.Retrieve(Date(2017, 1, 1), Date(2018, 1, 1), "%", String(name));
        report.sle_1.Text(name);
        Desk::click(report.cb_1);
        for (const DataWindow* const found :
             {static_cast<DataWindow*>(&items), static_cast<DataWindow*>(&report.dw_report)})
            EXPECT_EQ(found->RowCount(), QString(name) != "别人") << name;
    }
    // A second supplier gives the list a row that could wrongly become current. The renamed one
    // has to be recognised by his code, as his name no longer matches.
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, qc) values ('G0', '东方', 300)");
    general.sle_2.Text("");
    Desk::click(general.cb_1);
    ASSERT_EQ(general.dw_1.RowCount(), 2);
    general.dw_1.SetRow(findRow(general.dw_1, "gys_code", "G1"));
    execute("update BA_qxqp_repair_gonghuoshang_info set gys_name = '宏达集团' where gys_type = 'G1'");
    Desk::click(general.cb_1);
    EXPECT_EQ(general.dw_1.GetItemString(general.dw_1.GetRow(), "gys_name").text(), "宏达集团") << "not a neighbour";
}

TEST_F(Ledgers, DebtsWithoutASupplierHaveARow) {
    // The items are written directly, without a posting, so no balance row exists for them. J1 has
    // neither code nor name and makes the line of 70. J2 has no status and isn't booked. J3 has a
    // code and so isn't a debt without a supplier, though its name is missing.
    execute(
        "insert into HY_qxqp_repair_ruzhang_main (yw_code, yw_date, gys_code, gys_name, yfje, bcje, yfyh, bcye, zt) "
        "values ('J1', '2017-01-05', null, '', 100, 30, 0, 70, '挂账'), "
        "('J2', '2017-01-05', '', '', 5, 0, 0, 5, ''), ('J3', '2017-01-05', 'G1', null, 9, 0, 0, 9, '挂账')");
    Open("w_car_cw_yf_main");
    auto& general = static_cast<w_general_ledger&>(*openWindow("w_car_cw_yf_main"));
    Desk::click(general.cb_1);
    ASSERT_EQ(general.dw_1.RowCount(), 1);
    EXPECT_EQ(general.dw_1.GetItemDecimal(1, "qmye"), 70);
    general.ue_find();
    Desk::settle();
    auto& items = static_cast<w_detail_ledger&>(*openWindow("w_car_cw_yf_detail"));
    ASSERT_EQ(items.dw_1.RowCount(), 1);
    EXPECT_EQ(items.dw_1.GetItemString(1, "yw_code").text(), "J1");
    EXPECT_EQ(detail(payables, {"宏达", "G1"}).dw_1.GetItemString(1, "yw_code").text(), "J3") << "his by the code";
}

// One supplier is stored without a code, and his opening amount is his alone.
TEST_F(Ledgers, BalancesWithoutACodeAreDifferentSuppliers) {
    // 甲 shares the empty code with the balances that are stripped of theirs below. Matched by code
    // alone, his 5 would be counted for the others too; the sum has to stay 5, beside 100 + 200 +
    // 300 = 600 owed.
    execute(
        "insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, qc) values ('', '甲', 5), ('G2', '乙', 0)");
    for (const auto& [name, due] : {std::pair("乙", "100"), {"丙", "200"}, {"丁", "300"}})
        book(payables, {name, "配件采购入库单", due, "0", "0", name, ""});
    execute("update HY_qxqp_CW_YF_list set gys_code = ''");
    execute("update " + supplierItems + " set gys_code = ''");
    Open("w_car_cw_yf_main");
    auto& general = static_cast<w_general_ledger&>(*openWindow("w_car_cw_yf_main"));
    Desk::click(general.cb_1);
    EXPECT_EQ(general.dw_1.RowCount(), 4);
    EXPECT_EQ(general.dw_1.GetItemDecimal(1, "sum_yfye"), 600);
    EXPECT_EQ(general.dw_1.GetItemDecimal(1, "sum_qcye"), 5);
}

// An item without a date is shown where the period has no first day.
TEST_F(Ledgers, ShowItemsWithoutADate) {
    for (const LedgerKind* const kind : {&receivables, &payables}) {
        for (const char* const document : {"A", "B"})
            book(*kind, {document, "xs", "100"});
        // B has no day that could be compared. It counts as long as no first day is set, both on
        // opening and on searching, and drops out as soon as there is one.
        execute("update " + kind->books.items.table + " set yw_date = null where yw_code = 'B'");
        w_detail_ledger& w = detail(*kind);
        EXPECT_EQ(w.dw_1.RowCount(), 2);
        Desk::click(w.cb_1);
        EXPECT_EQ(w.dw_1.RowCount(), 2);
        w.uo_1.date(Date(2017, 1, 1));
        Desk::click(w.cb_1);
        EXPECT_EQ(w.dw_1.RowCount(), 1);
    }
}

// As other programs open them
TEST_F(Ledgers, OpenWithAPlateOrACode) {
    for (const LedgerKind* const kind : {&receivables, &payables}) {
        for (const auto& [document, name, mark] :
             {std::tuple("A", "李明", "K1"), {"B", "张华", "K1"}, {"C", "李明", "K12"}})
            book(*kind, {document, "xs", "100", "0", "0", name, mark, "2016-05-01"});
        // The parameter is a bare text here and not a party. It is compared as a whole with the
        // plate or code, so K12 isn't found, and it brings both names that share K1. The items
        // from 2016 show that no first day is set.
        OpenWithParm(kind->detail.window, "K1");
        Desk::settle();
        auto& w = static_cast<w_detail_ledger&>(*openWindow(kind->detail.window));
        EXPECT_EQ(w.dw_1.RowCount(), 2);
        // Searching from the fields has to give what the opening gave.
        Desk::click(w.cb_1);
        EXPECT_EQ(w.dw_1.RowCount(), 2);
    }
}

// Money without a document goes to whom the item belongs, whatever he is called.
// Any payment does, so that his statements find all that is open.
TEST_F(Ledgers, GiveASupplierHisCodeWithAPaymentOnAnItem) {
    // The items are booked before the supplier has a card, so they start without a code. The first
    // payment on one of them has to write the new code into all three and into the balance.
    for (const char* const document : {"CG1", "CG2", "CG3"})
        book(payables, {document, "配件采购入库单", "100", "0", "0", "宏达", ""});
    w_detail_ledger& w = detail(payables, {"宏达", ""});
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('GYSH-1', '宏达')");
    // What is left of 300 after the first and the second payment of 10.
    for (const char* const left : {"290", "280"}) {
        pay(w, [](w_fk& dialog) { payCash(dialog, "10"); });
        EXPECT_EQ(w.dw_1.RowCount(), 3);
        EXPECT_EQ(count(supplierItems + " where gys_code = 'GYSH-1'"), 3);
        EXPECT_EQ(row("HY_qxqp_CW_YF_list", "gys_code yfye"), std::string("GYSH-1 ") + left);
    }
}

TEST_F(Ledgers, FollowASupplierToHisCode) {
    // Adds money without a document from the current row. The supplier is taken from that row,
    // which is what the test is about.
    const auto payMore = [](w_detail_ledger& w) {
        Desk::inNextWindow([](Window& window) { payCash(static_cast<w_fk&>(window), "10"); });
        choose(w, "新增");
    };
    book(payables, {"CG1", "配件采购入库单", "800", "0", "0", "宏达", ""}); // he has no card yet
    w_detail_ledger& w = detail(payables, {"宏达", ""});
    ASSERT_EQ(w.dw_1.RowCount(), 1);
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('GYSH-1', '宏达')");
    payMore(w);
    EXPECT_EQ(w.dw_1.RowCount(), 2);
    // The old name now belongs to another card. Booked by name, the next 10 would go to GYSH-2. By
    // the code that the first payment set they go to GYSH-1, whose balance then shows 800 due and
    // 20 paid, and the new item bears his new name.
    execute("update BA_qxqp_repair_gonghuoshang_info set gys_name = '新宏达'");
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('GYSH-2', '宏达')");
    payMore(w);
    EXPECT_EQ(w.dw_1.RowCount(), 3);
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "gys_code zjyf jsyf"), "GYSH-1 800 20");
    EXPECT_EQ(count(supplierItems + " where gys_name = '新宏达'"), 1);
}

TEST_F(Ledgers, ShowAVehicleWhoeverHadIt) {
    book(receivables, {"WX1", "jsd", "100"});
    book(receivables, {"WX2", "jsd", "100", "0", "0", "张华"});
    book(receivables, {"XS1", "xs", "100", "0", "0", "李明", ""});
    book(receivables, {"XS2", "xs", "100", "0", "0", "张华", ""});
    // With a plate the command drops the name and finds both owners' items. Without one there is
    // no vehicle to show, so the list stays with 李明 and his single item.
    for (const auto& [plate, items, name] : {std::tuple("粤A1", 2, ""), {"", 1, "李明"}}) {
        w_detail_ledger& w = detail(receivables, {"李明", plate});
        EXPECT_EQ(w.dw_1.RowCount(), 1);
        choose(w, "只看这辆车");
        EXPECT_EQ(w.dw_1.RowCount(), items);
        EXPECT_EQ(w.sle_1.Text(), plate);
        EXPECT_EQ(w.sle_2.Text(), name);
    }
}

// Until a field is changed: 李明 isn't 李明华, nor 粤A1 粤A12.
TEST_F(Ledgers, SearchAgainForExactlyThePartyOnScreen) {
    // Each party has an item from 2016 and one from 2017, so the first day decides between one and
    // two rows for him.
    const struct {
        const char *before, *now, *name, *plate;
    } parties[] = {{"WX1", "WX2", "李明", "粤A1"}, {"WX3", "WX4", "李明华", "粤A12"}, {"WX5", "WX6", "张华", "粤A1"}};
    for (const auto& [before, now, name, plate] : parties) {
        book(receivables, {before, "jsd", "100", "0", "0", name, plate, "2016-05-01"});
        book(receivables, {now, "jsd", "100", "0", "0", name, plate});
    }
    w_detail_ledger& w = detail(receivables);
    EXPECT_TRUE(w.dw_1.coverage().startsWith("日期 至 2017-01-06")) << "on paper";
    const auto found = [&](const Date& from) {
        w.uo_1.date(from);
        Desk::click(w.cb_1);
        return w.dw_1.RowCount();
    };
    // The party that the window was opened with is matched exactly: one item, then two. For the
    // vehicle 粤A1 the items of 李明 and 张华 are found, two and then four, but not those of 粤A12.
    EXPECT_EQ(found(Date(2017, 1, 1)), 1);
    EXPECT_EQ(found(Date(2016, 1, 1)), 2);
    EXPECT_TRUE(w.dw_1.coverage().startsWith("日期 2016-01-01 至 2017-01-06"));
    choose(w, "只看这辆车");
    EXPECT_EQ(found(Date(2017, 1, 1)), 2);
    EXPECT_EQ(found(Date(2016, 1, 1)), 4);
    // Once the name has been typed the search goes by likeness. 李明 also finds 李明华, and 粤A1 also
    // finds 粤A12, which gives four again but of other parties.
    Desk::type(w.sle_2, "李明");
    EXPECT_EQ(found(Date(2016, 1, 1)), 4) << "whoever is called like it";
}

// Typed over a field that came with the other one, the other one is the last party's.
TEST_F(Ledgers, SearchForWhoIsTypedOverTheParty) {
    for (const LedgerKind* const kind : {&receivables, &payables}) {
        book(*kind, {"A", "xs", "100"});
        book(*kind, {"B", "xs", "100", "0", "0", "张华", "粤A2"});
        for (const bool isMark : {true, false}) {
            w_detail_ledger& w = detail(*kind);
            // Only one field is changed, and the other still shows the opened party. It must not
            // narrow the search, or B would not be found. The plate is typed in full-width
            // characters and has to match all the same.
            isMark ? w.sle_1.Text("粤Ａ２") : w.sle_2.Text("张华");
            Desk::click(w.cb_1);
            ASSERT_EQ(w.dw_1.RowCount(), 1);
            EXPECT_EQ(w.dw_1.GetItemString(1, "yw_code").text(), "B");
        }
    }
    w_detail_ledger& w = detail(receivables);
    choose(w, "只看这辆车");
    // Here the plate stands alone after the command and was not brought along by a name. It
    // therefore keeps its effect, and the two together find nothing.
    w.sle_2.Text("张华");
    Desk::click(w.cb_1);
    EXPECT_EQ(w.dw_1.RowCount(), 0) << "he never had it";
}

TEST_F(Ledgers, BeginWithTheOpeningAmountOfNow) {
    execute("insert into fb_cz (mc, qc) values ('李明', 1000)");
    book(receivables, {"WX1", "jsd", "100"});
    book(receivables, {"WX2", "jsd", "20", "0", "0", "李明", "粤A2"});
    // The opening amount changes after the items were booked. The ledger has to read it from the
    // card, so the 1000 of that time must not appear.
    execute("update fb_cz set qc = 500");
    Open("w_car_cw_ys_main");
    auto& w = static_cast<w_general_ledger&>(*openWindow("w_car_cw_ys_main"));
    Desk::click(w.cb_1);
    ASSERT_EQ(w.dw_1.RowCount(), 2);
    // The opening amount belongs to the customer and not to the vehicle, so it is shown on one of
    // his two lines: 500 + 100 = 600 and 0 + 20 = 20. The total of 620 would be too high if it
    // stood on both.
    for (const auto& [plate, opening, closing] : {std::tuple("粤A1", 500, 600), std::tuple("粤A2", 0, 20)}) {
        const long line = findRow(w.dw_1, "cp", plate);
        EXPECT_EQ(w.dw_1.GetItemDecimal(line, "qc"), opening);
        EXPECT_EQ(w.dw_1.GetItemDecimal(line, "qm"), closing);
    }
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "sum_qm"), 620);
}

// A period ends with its last day, and what isn't booked shows nowhere.
TEST_F(Ledgers, ShowThePeriodAlone) {
    for (const LedgerKind* const kind : {&receivables, &payables}) {
        // The last second of the 5th and the first moment of the 6th. A period that ends on the
        // 5th has to hold the one and not the other.
        book(*kind, {"A", "xs", "100", "0", "40", "李明", "粤A1", "2017-01-05 23:59:59"});
        book(*kind, {"B", "xs", "100", "0", "7", "李明", "粤A1", "2017-01-06 00:00:00"});
        // C is inserted without being posted, so it has no status and must not appear even though
        // its date is within the period.
        execute(QString("insert into %1 (%2, %3, %4, yw_date) values ('C', '李明', 100, '2017-01-05')")
                    .arg(kind->books.items.table, kind->books.items.document, kind->books.items.party,
                         kind->books.items.due));
    }
    // book() fills the business date alone. The suppliers' items get the same moment as their
    // js_date before the reports are asked.
    execute("update " + supplierItems + " set js_date = yw_date");
    const Date day(2017, 1, 5);
    // Works for the detail windows and the reports alike, which have the same names for the dates
    // and the button. Returns an empty text instead of reading from a list without rows.
    const auto only = [&](auto& w, DataWindow& dw) {
        w.uo_1.date(day);
        w.uo_2.date(day);
        Desk::click(w.cb_1);
        EXPECT_EQ(dw.RowCount(), 1) << w.ClassName().toStdString();
        return dw.RowCount() > 0 ? dw.GetItemString(1, "yw_code").text() : QString();
    };
    for (const LedgerKind* const kind : {&receivables, &payables}) {
        w_detail_ledger& w = detail(*kind);
        EXPECT_EQ(w.dw_1.RowCount(), 2);
        EXPECT_EQ(only(w, w.dw_1), "A");
    }
    for (const char* const report : {"w_car_cw_bus_ys_report", "w_car_cw_bus_yf_report"}) {
        Open(report);
        auto& w = static_cast<w_account_report&>(*openWindow(report));
        EXPECT_EQ(only(w, w.dw_report), "A");
    }

    Open("w_car_cw_sz");
    auto& journal = static_cast<w_car_cw_sz&>(*openWindow("w_car_cw_sz"));
    for (const long layout : {1, 2}) {
        Desk::choose(journal.ddlb_1, layout);
        journal.uo_1.date(day);
        journal.uo_2.date(day);
        Desk::click(journal.cb_1);
        ASSERT_EQ(journal.dw_1.RowCount(), 2);
        // The journal has one row for the customer's item and one for the supplier's. The columns
        // are added over both rows, so the order of the rows doesn't matter.
        EXPECT_EQ(journal.dw_1.GetItemDecimal(1, "bcsk") + journal.dw_1.GetItemDecimal(2, "bcsk"), 40);
        EXPECT_EQ(journal.dw_1.GetItemDecimal(1, "compute_0007") + journal.dw_1.GetItemDecimal(2, "compute_0007"), 40);
    }
}

// Left open overnight, they show what was sold this morning.
TEST_F(Ledgers, EndTodayAgainWhereTheyDid) {
    Open("w_car_cw_sz");
    auto& journal = static_cast<w_car_cw_sz&>(*openWindow("w_car_cw_sz"));
    Desk::click(journal.cb_1);
    w_detail_ledger& items = detail(receivables);
    // The clock moves on while both windows stay open. Their last day was today and not a chosen
    // date, so it has to move along, in the one on searching and in the other on return.
    Clock::setWorkstation(QDateTime({2017, 1, 7}, {8, 0}));
    book(receivables, {"XS1", "xs", "100", "0", "0", "李明", "粤A1", "2017-01-07 07:30:00"});
    Desk::click(items.cb_1);
    EXPECT_EQ(items.dw_1.RowCount(), 1);
    Desk::activate(&journal);
    EXPECT_EQ(journal.dw_1.RowCount(), 1);
    EXPECT_EQ(journal.dw_1.coverage().toStdString(), "日期 2017-01-01 至 2017-01-07");
    // A day that was set by hand stays, even if it is yesterday, and the item of this morning
    // isn't found.
    journal.uo_2.date(Date(2017, 1, 6)); // that day is meant
    Desk::click(journal.cb_1);
    EXPECT_EQ(journal.dw_1.RowCount(), 0);
}

TEST_F(Ledgers, BeginWithTheFirstItem) {
    for (const LedgerKind* const kind : {&receivables, &payables}) {
        // An item from an earlier year. It shows that the window opens without a first day and
        // that an empty search reaches back to it.
        book(*kind, {"A", "xs", "100", "0", "0", "张华", "粤A2", "2016-05-01"});
        book(*kind, {"B", "xs", "100"});
        w_detail_ledger& w = detail(*kind);
        EXPECT_TRUE(w.uo_1.date().isNull());
        w.sle_1.Text("");
        w.sle_2.Text("");
        Desk::click(w.cb_1);
        EXPECT_EQ(w.dw_1.RowCount(), 2);
        w.uo_1.date(Date(2017, 1, 1));
        Desk::type(w.sle_2, "张华");
        Desk::click(w.cb_1);
        EXPECT_EQ(w.dw_1.RowCount(), 0) << "the clerk's own first day stays";
        Close(w);
        // The parameter % stands for everybody, so both parties' items are listed.
        OpenWithParm(kind->detail.window, "%");
        Desk::settle();
        EXPECT_EQ(static_cast<w_detail_ledger&>(*openWindow(kind->detail.window)).dw_1.RowCount(), 2);
    }
}

// Money paid in advance came in on its own day. Once it pays a document, it counts on the day of that one.
TEST_F(Ledgers, JournalCountsPrepayments) {
    Open("w_car_cw_sz");
    auto& journal = static_cast<w_car_cw_sz&>(*openWindow("w_car_cw_sz"));
    // Searches anew on each call and skips zeros. Rows of the other side, which have nothing in
    // this column, therefore don't disturb the result.
    const auto amounts = [&](const char* column) {
        Desk::click(journal.cb_1);
        QStringList found;
        for (long row = 1; row <= journal.dw_1.RowCount(); ++row)
            if (const Decimal amount = journal.dw_1.GetItemDecimal(row, column); amount != 0)
                found << amount.toText();
        return found.join(' ').toStdString();
    };
    const struct {
        const LedgerKind& kind;
        const char *word, *code, *typed, *column;
    } sides[] = {{receivables, "CHYFK", "", "CustomerFree", "bcsk"},
                 {payables, "供货商预付款", "CHSYFK", "suppyfree", "compute_0007"}};
    journal.uo_1.date(Date(2017, 1, 1));
    for (const auto& [kind, word, code, typed, column] : sides) {
        const Books::Items& items = kind.books.items;
        const Long paid = book(kind, {"YF1", word, "-1000"});
        const Long sold = book(kind, {"XS1", "xs", "700", "0", "0", "李明", "粤A1", "2017-01-06"});
        // Records the 1000 as the original payment on the item. The amount due of an advance is
        // negative, and the part already used has to be told from the part still free.
        execute(QString("update %1 set %2 = 1000, by_2 = ? where xh = ?").arg(items.table, typed), {code, paid});
        for (const long layout : {1, 2}) {
            Desk::choose(journal.ddlb_1, layout);
            EXPECT_EQ(amounts(column), "1000");
        }
        post(sqlca, [&](Posting& posting) {
            // Uses 700 of the advance for the sale. The two settlements cancel out, so the money
            // isn't counted twice: 1000 - 700 = 300 stay on the day of the payment and 700 move to
            // that of the sale.
            kind.books.settle(posting, *kind.books.item(paid), -700, 0);
            kind.books.settle(posting, *kind.books.item(sold), 700, 0);
        });
        EXPECT_EQ(amounts(column), "300 700");
    }
}

TEST_F(Ledgers, SortAndPrint) {
    w_detail_ledger& w = detail(receivables);
    Desk::answer(1);
    w.dw_button.button("自定义打印")->click();
    EXPECT_EQ(Desk::lastBox().text, "无打印数据");

    book(receivables, {"A", "xs", "100"});
    book(receivables, {"B", "xs", "300", "0", "0", "张华", "粤A2"});
    w.uo_1.date(Date(2017, 1, 1));
    w.sle_1.Text("");
    w.sle_2.Text("");
    Desk::click(w.cb_1);
    // The first criterion puts the higher amount on top, which is B. A blank one must leave this
    // order alone.
    for (const char* const criteria : {"ysje D", " "}) {
        Desk::inNextWindow([=](Window& window) { CloseWithReturn(window, criteria); });
        w.dw_button.button("排序")->click();
        EXPECT_EQ(w.dw_1.GetItemString(1, "yw_code").text(), "B");
    }
    // A is still the current row although B is above it, so the list narrows to the vehicle of A.
    // The items added below belong to that vehicle as well.
    choose(w, "只看这辆车");
    EXPECT_EQ(w.dw_1.RowCount(), 1);
    long items = 1;
    for (const char* const caption : {"自定义打印", "打印单据", "导出"}) {
        // An item is booked behind the window's back before each command. The count must grow by
        // one every time, as the list is read again before it is printed or exported.
        book(receivables, {caption, "xs", "100"}); // by a colleague
        // The export asks for a file and not for a window. The empty answer gives it up, and the
        // list has been read again all the same.
        if (QString(caption) == "导出")
            Desk::answerFile("");
        else
            Desk::inNextWindow([](Window& window) { EXPECT_EQ(window.ClassName(), "w_printtool"); });
        w.dw_button.button(caption)->click();
        EXPECT_EQ(w.dw_1.RowCount(), ++items) << caption;
    }
}

TEST_F(Ledgers, ChooseTheReasonFromTheList) {
    // A reason of 100 characters must come back from the list and the dialog without being cut.
    execute("insert into BA_qxqp_repair_frzyy_info (frzyy) values (?)", {QString(100, u'错')});
    Desk::inNextWindow([](Window& window) {
        auto& dialog = static_cast<w_car_cw_frzsm&>(window);
        Desk::inNextWindow(
            [](Window& list) { Desk::doubleClickCell(static_cast<w_base_template&>(list).dw_main, 1, "frzyy"); });
        Desk::click(dialog.pb_1);
        Desk::click(dialog.cb_1);
    });
    Open("w_car_cw_frzsm");
    EXPECT_EQ(Message.StringParm.text(), QString(100, u'错'));
}

TEST_F(Ledgers, TakeBackAndPayAllOrNothing) {
    // Takes the preparation, the action and a test of whether the action took effect. The window
    // is looked up through a pointer that each preparation sets again, so the action works on the
    // current one.
    const auto sweep = [](const std::function<w_detail_ledger&()>& prepare,
                          const std::function<void(w_detail_ledger&)>& act, const std::function<bool()>& succeeded) {
        w_detail_ledger* w = nullptr;
        Desk::sweepFailures(
            [&] {
                open();
                w = &prepare();
            },
            [&] { act(*w); }, succeeded);
    };
    // The inner function copies the table name, since it is called after this one has returned.
    // The same holds for the caption in the next helper.
    const auto isGone = [](const QString& table) { return [=] { return count(table) == 0; }; };
    const auto yes = [](const char* caption) {
        return [=](w_detail_ledger& w) {
            Desk::answer(1);
            choose(w, caption);
        };
    };
    // The return type is spelled out because a lambda would otherwise return the window by value.
    // The comma books first and then opens the window on what was booked.
    sweep([]() -> w_detail_ledger& { return bookOrder(), detail(receivables); },
          [](w_detail_ledger& w) {
              Desk::answer(1);
              Desk::answer(1);
              explain("录入错误");
              choose(w, "反入账");
          },
          isGone(customerItems));
    sweep(
        []() -> w_detail_ledger& {
            return book(receivables, {"DZ1", "dz", "0", "0", "70"}), detail(receivables);
        },
        yes("删除"), isGone(customerItems));
    // Taking back a supplier's item needs just the answer to the question, so the simple helper
    // will do. The customer's item above needs a reason and a second answer.
    sweep([]() -> w_detail_ledger& { return bookReceipt(), suppliersDetail(); }, yes("反入账"), isGone(supplierItems));
    // The payment has gone through when 800 - 300 = 500 are left. The item remains, so its absence
    // can't be the sign here.
    sweep([]() -> w_detail_ledger& { return bookReceipt(), suppliersDetail(); },
          [](w_detail_ledger& w) { pay(w, [](w_fk& dialog) { payCash(dialog, "300"); }); },
          [] { return row(supplierItems, "bcye") == "500"; });
}

TEST_F(Ledgers, FindTheirWayThroughAYear) {
    // Writes 200000 items of 500 customers, which makes 400 for each, spread over 365 days from
    // 2016-01-07 to 2017-01-05. The rows bypass the posting, so the balances have to be built
    // afterwards.
    execute(
        "with n(i) as (select 0 union all select i + 1 from n where i < 199999) "
        "insert into HY_qxqp_repair_jiesuan_main (yw_code, zt, kh, cp, ysje, bcsk, by_3, bcye, bcfse, by_1, yw_date) "
        "select 'WX' || i, 'jsd', '客户' || (i % 500), '粤A' || (i % 500), 1000000, 0, 0, 1000000, 1000000, '挂账', "
        "datetime('2016-01-07', '+' || (i % 365) || ' days') from n");
    balanceBooks();
    w_detail_ledger& w = detail(receivables, {"客户7", "粤A7"});
    // 客户7 is matched exactly here. A search by likeness would bring 客户70 and others as well.
    EXPECT_EQ(w.dw_1.RowCount(), 400);
    // These searches, the sorting and the filter have no expected figures. They have to get
    // through a large table with narrow, wide and open conditions.
    w.uo_1.date(Date(2016, 5, 1));
    w.uo_2.date(Date(2016, 5, 31));
    Desk::type(w.sle_2, "客户7");
    Desk::click(w.cb_1);
    w.uo_1.date(Date(2016, 1, 1));
    w.uo_2.date(Date(2016, 12, 31));
    Desk::click(w.cb_1);
    w.sle_2.Text("");
    Desk::click(w.cb_1);
    w.dw_1.SetSort("ysje A, kh D");
    w.dw_1.Sort();
    w.dw_1.SetFilter("kh = '客户7'");
    w.dw_1.Filter();

    DataStore balances("dw_car_repair_cw_ys_main");
    balances.SetTransObject(sqlca);
    // Among the 500 balances the name again finds its own one and none that merely begins with it.
    EXPECT_EQ(balances.Retrieve("%", "客户7"), 1);
}
} // namespace

/*
 * Runs the two windows that settle what is owed to suppliers, as a user would, and then compares
 * the database with what must have been booked. business() lays down two suppliers and one
 * payable, item() adds more, and pick(), enter(), save() and audit() carry a statement from the
 * choice of a supplier to the booking. Saving stores header and lines, while the payable itself
 * changes with the audit. Answers to message boxes and steps for the next window are queued before
 * the action that brings them up, in the order in which they are used. TearDown() then checks that
 * the books agree.
 */
#include "common/globals.h"
#include "groundwork/dialogs/w_select.h"
#include "runtime/values/clock.h"
#include "runtime/window/hooks.h"
#include "tests/ledger/settlement/statementdesk.h"
#include "tests/support/answers.h"
#include "tests/support/books.h"

namespace {
const QString headers = "HY_qxqp_cw_yf_jsd", lines = "HY_qxqp_repair_yfjsd_detail";
// The first number of the day, which follows from business(): P, the server's date 250305, the
// operator 007 and the counter 0001. Changing the clock or gs_operid there changes it.
const char* const number = "P2503050070001";
// The first refuses an overpayment while it is typed and offers the audit after saving. The second
// leaves the amounts to the audit and also audits what was not saved yet.
const std::string checked = "w_car_cw_yfjsd", open = "w_car_cw_yfjsd_provider_public";

// 500 are owed to 东方配件 for JH1, of which 100 were paid.
class SupplierStatement : public StatementDesk, public testing::WithParamInterface<std::string> {
protected:
    SupplierStatement() : StatementDesk(QString::fromStdString(GetParam())) {}
    void SetUp() override {
        Office::SetUp();
        business();
    }
    void TearDown() override {
        expectBooksAgree();
        Office::TearDown();
    }
    // Tests that loop call this again, so that each round starts from the same books and gets the
    // same statement number.
    static void business() {
        Office::open();
        Clock::setServer(QDateTime({2025, 3, 5}, {9, 1}));
        gs_operid = "007";
        for (const auto& [code, name] : {std::pair("GYSH-1", "东方配件"), {"GYSH-2", "南海轮胎"}})
            execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, dz, khh) "
                    "values (?, ?, '广州大道8号', '工商银行')",
                    {code, name});
        execute("insert into HY_qxqp_qipei_JH_Stock_main (yw_code) values ('JH1')");
        item("JH1", "配件采购入库单", "500", "100");
    }
    // Adds a payable whose rest is due less paid: 500 - 100 = 400 for JH1. Name and code are read
    // from the supplier's card, so a code without a card would insert nothing. A negative due
    // makes a return.
    static void item(const QString& document, const QString& kind, const char* due, const char* paid = "0",
                     const char* supplier = "GYSH-1") {
        execute("insert into HY_qxqp_repair_ruzhang_main (yw_code, by_1, yfje, bcje, bcye, gys_code, gys_name, zt) "
                "select ?, ?, ?, ?, ?, gys_type, gys_name, '挂账' from BA_qxqp_repair_gonghuoshang_info "
                "where gys_type = ?",
                {document, kind, Decimal(due), Decimal(paid), Decimal(due) - Decimal(paid), supplier});
        // The row was written past the program's own posting, so the books have to be brought in
        // line with it before TearDown() compares them.
        balanceBooks();
    }

    static bool isChecked() { return GetParam() == checked; }
    // The steps are registered first because the chooser opens, and is worked through, within the
    // click on b_select.
    static void pick(w_statement& w, const char* name = "东方") {
        Desk::inNextWindow([=](Window& window) {
            auto& chooser = static_cast<w_select&>(window);
            Desk::type(chooser.sle_1, name);
            Desk::press(chooser.sle_1, Qt::Key_Return);
        });
        Desk::clickObject(w.dw_1, "b_select");
    }
    // The line is looked up by its document, since the statement may list several. The payment is
    // typed after the discount, so the amount given here is the one that stands.
    static void enter(w_statement& w, const char* document, const char* discount, const char* payment) {
        Desk::enter(w.dw_2, rowOf(w, document), "yhje", discount);
        Desk::enter(w.dw_2, rowOf(w, document), "bcje", payment);
        // Without a method of payment the audit stops at '付款方式' 字段不能为空!, whatever the amounts are.
        w.dw_1.SetItem(1, "fkfs", "现金");
    }
    // Expects a save that succeeds. Only the window that checks asks about the audit first, so it
    // needs one more answer, queued ahead of the one for the message.
    static void save(w_statement& w) {
        if (isChecked())
            Desk::answer(2); // no audit yet
        Desk::answer(1);
        press(w, "保存");
        EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
    }
    // Takes the message to expect, so that refusals go the same way as successes. A question that
    // comes before the result needs its own answer queued by the caller.
    static void audit(w_statement& w, const char* says = "数据审核成功") {
        Desk::answer(1);
        press(w, "审核");
        EXPECT_EQ(Desk::lastBox().text, says);
    }
    // Gives discount, paid, rest and state of a payable. The first three add up to what was due:
    // "20 200 280" for the 500 of JH1.
    static std::string itemOf(const char* document) {
        return row("HY_qxqp_repair_ruzhang_main", "yfyh bcje bcye zt", QString("yw_code = '%1'").arg(document));
    }
    static std::string receipt() { return row("HY_qxqp_qipei_JH_Stock_main", "zt"); }
    static QString total(w_statement& w) { return w.dw_1.GetItemDecimal(1, "bcje").toText(); }
};
INSTANTIATE_TEST_SUITE_P(, SupplierStatement, testing::Values(checked, open),
                         [](const auto& info) { return info.param == checked ? "Checked" : "Public"; });

// Pays JH1 in two statements: 400 - 20 - 100 leaves 280, and the second one pays these 280. The
// paid sum goes from 100 to 200 and then to 480, with the discount of 20 making up the 500.
TEST_P(SupplierStatement, SettlesAReceiptInTwoSteps) {
    w_statement& w = openStatement();
    EXPECT_EQ(w.dw_1.GetItemString(1, "po_no").text(), number);
    pick(w);
    EXPECT_EQ(w.dw_1.GetItemString(1, "bank").text(), "工商银行");
    EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcye").toText(), "400");
    enter(w, "JH1", "20", "100.004"); // shown and booked as 100.00
    EXPECT_EQ(total(w), "100");
    Desk::enter(w.dw_1, 1, "gys_sh", "S1");
    // The card changes after the supplier was picked. Saving takes the new bank from it, but must
    // not replace the S1 that was typed with S2.
    execute("update BA_qxqp_repair_gonghuoshang_info set khh = '农业银行', sh = 'S2'");
    save(w);
    EXPECT_EQ(row(headers, "bank gys_sh"), "农业银行 S1") << "from his card, but for what was typed";
    audit(w);
    EXPECT_EQ(itemOf("JH1"), "20 200 280 挂账");
    EXPECT_EQ(receipt(), "已入账未付清");
    EXPECT_EQ(row(headers, "by_5 bcje shr sh_date"), "1 100 王芳 2025-03-05 09:01:00");
    // The line keeps the figures as they were before this settlement, 100 paid and 400 open, next
    // to the 20 and 100 that it adds itself.
    EXPECT_EQ(row(lines, "by_2 yfje yfyh bcye yhje bcje rzfs"), std::string(number) + " 100 0 400 20 100 现金");
    EXPECT_TRUE(w.st_sh.isVisible());

    press(w, "新单");
    pick(w);
    EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcye").toText(), "280") << "the earlier discount counts";
    // A tick in xz pays the whole rest of the line, here 280.
    Desk::clickCell(w.dw_2, 1, "xz");
    EXPECT_EQ(total(w), "280");
    w.dw_1.SetItem(1, "fkfs", "现金");
    save(w);
    audit(w);
    EXPECT_EQ(itemOf("JH1"), "20 480 0 已付清");
    EXPECT_EQ(receipt(), "已入账已付清");
    // Both rows read 已付清, although the first settlement left 280 open.
    EXPECT_EQ(answers("dw_car_repair_cw_yf_fukuanshishou", {"%", Date(2025, 3, 5), Date(2025, 3, 6)}, "zt"),
              "已付清 已付清");

    press(w, "新单");
    Desk::answer(1);
    pick(w);
    EXPECT_EQ(Desk::lastBox().text, "您和此供货商没有账款信息，或你们往来帐已平衡！");
}

// By its paper he would be paid twice.
TEST_P(SupplierStatement, AsksForNothingThatWasPaidMeanwhile) {
    item("JH2", "配件采购入库单", "92");
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH2", "0", "92");
    enter(w, "JH1", "0", "300");
    save(w);
    // Pays JH2 behind the back of the window, whose saved statement still asks for its 92.
    ASSERT_TRUE(post(sqlca, [](Posting& posting) {
        const Long item = value("select xh from HY_qxqp_repair_ruzhang_main where yw_code = 'JH2'").toLong();
        Books::suppliers.settle(posting, *Books::suppliers.item(item), 92, 0);
    }));
    const auto expectRefusal = [&](const char* caption) {
        Desk::answer(1);
        press(w, caption);
        EXPECT_TRUE(Desk::lastBox().text.endsWith("单据 JH2 的账款已变动，请重新选择供货商。")) << caption;
    };
    expectRefusal("打印");
    // A note changes no amount, yet saving has to look at the payables again and refuse.
    Desk::enter(w.dw_1, 1, "bz", "月底付");
    expectRefusal("保存");
    // Choosing the supplier again drops JH2, which has nothing open any more, and keeps the 300
    // typed for JH1. The total falls from 392 to 300.
    pick(w);
    EXPECT_EQ(total(w), "300") << "the others stay as they were";
    save(w);
    Desk::inNextWindow([](Window&) {});
    press(w, "打印");
    audit(w);
    EXPECT_EQ(itemOf("JH1"), "0 400 100 挂账");
}

// With ue_sh barred, nobody is asked whether to audit at once. One answer is therefore enough in
// both windows, where save() would queue two for the one that checks.
TEST_P(SupplierStatement, TellsWhoCannotAuditItThatSomebodyHasTo) {
    ScriptObject::mayRaise = [](const QString& event) { return event != "ue_sh"; };
    w_statement& w = openStatement();
    pick(w);
    const char* const word = "存盘成功!\n该单据审核后才会生效，请有审核权限的人审核。";
    enter(w, "JH1", "0", "50");
    Desk::answer(1);
    press(w, "保存");
    EXPECT_EQ(Desk::lastBox().text, word);
    enter(w, "JH1", "0", "60");
    // Closing with a changed amount first asks whether to save, then shows the same word about the
    // audit.
    Desk::answer(1);
    Desk::answer(1);
    Close(w);
    EXPECT_EQ(Desk::lastBox().text, word);
    // The hook is static and would bar the audit in the tests that follow.
    ScriptObject::mayRaise = nullptr;
}

// Four ways to leave a statement that is not saved, each with three outcomes of the audit, make
// twelve rounds. The statement is saved in all of them. If the audit fails, the window must stay
// on it instead of going on.
TEST_P(SupplierStatement, OffersItsAuditBeforeTheNextTakesItsPlace) {
    enum Answer { Yes, No, YesButItFails };
    for (const QString way : {"新单", "打开", "关闭", "南海"})
        for (const Answer answer : {Yes, No, YesButItFails}) {
            SCOPED_TRACE(way.toStdString() + std::to_string(answer));
            business();
            item("LT1", "进货单", "80", "0", "GYSH-2");
            w_statement& w = openStatement();
            pick(w);
            enter(w, "JH1", "0", "400");
            // Lets the write to the payables fail, so the audit breaks down after the statement
            // was stored. It must then remain with by_5 at 0 and the payable untouched.
            if (answer == YesButItFails)
                Desk::failWrite("HY_qxqp_repair_ruzhang_main");
            const bool goesOn = answer != YesButItFails;
            const qsizetype before = Desk::boxes().size();
            // The three boxes are whether to save, whether to audit now, and the outcome.
            Desk::answer(1);
            Desk::answer(answer == No ? 2 : 1);
            Desk::answer(1);
            if (way == "南海") {
                pick(w, "南海");
            } else {
                // The finder opens only when the window goes on. After a failed audit there is no
                // window for which steps could be registered.
                if (goesOn && way == "打开")
                    Desk::inNextWindow([](Window&) {});
                press(w, way.toUtf8());
            }
            EXPECT_EQ(Desk::boxes().size() - before, 3);
            EXPECT_EQ(Desk::lastBox().text.startsWith("单据审核失败"), !goesOn);
            EXPECT_EQ(itemOf("JH1"), answer == Yes ? "0 500 0 已付清" : "0 100 400 挂账");
            EXPECT_EQ(row(headers, "gys_name bcje by_5"), answer == Yes ? "东方配件 400 1" : "东方配件 400 0");
            EXPECT_EQ(!openWindow(name), goesOn && way == "关闭");
            if (openWindow(name)) {
                // After 打开 the finder is left without a choice, so the old supplier is still
                // shown. 新单 leaves the name empty.
                const char* const next = way == "南海" ? "南海轮胎" : way == "新单" ? "" : "东方配件";
                EXPECT_EQ(w.dw_1.GetItemString(1, "gys_name").text(), goesOn ? next : "东方配件");
            }
        }
}

// Perhaps with other amounts
TEST_P(SupplierStatement, StaysOnScreenWhenAColleagueWasQuickerToAuditIt) {
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH1", "0", "50");
    const auto box = Hooks::messageBox;
    // Wraps the message box so that the colleague's audit falls between the question and the
    // answer, after the window has read the statement as not audited.
    Hooks::messageBox = [&](const QString& caption, const QString& text, Icon icon, Buttons buttons, int usual) {
        if (text.contains("是否立即审核"))
            execute("update " + headers + " set by_5 = 1");
        return box(caption, text, icon, buttons, usual);
    };
    for (int answers = 0; answers < 3; ++answers)
        Desk::answer(1);
    press(w, "新单");
    // The wrapper refers to locals of this test, so it must be gone before they are.
    Hooks::messageBox = box;
    // The window keeps its statement and the 50, although 新单 was asked for.
    EXPECT_TRUE(Desk::lastBox().text.endsWith("该单据已经审核，不能再修改或删除。"));
    EXPECT_EQ(total(w), "50");
}

// What was booked by name alone is his who has the name now.
TEST_P(SupplierStatement, FindsWhatWasBookedWithoutACode) {
    item("JH2", "进货单", "70");
    execute("update HY_qxqp_repair_ruzhang_main set gys_code = '' where yw_code = 'JH2'");
    // The code was changed by hand after item() had balanced the books.
    balanceBooks();
    w_statement& w = openStatement();
    // 南海轮胎 has nothing open: a payable without a code goes by its name and must not turn up with
    // another supplier.
    Desk::answer(1); // nothing is owed to another one
    pick(w, "南海");
    pick(w);
    EXPECT_EQ(w.dw_2.RowCount(), 2);
    Desk::click(w.cb_2);
    w.dw_1.SetItem(1, "fkfs", "现金");
    save(w);
    audit(w);
    // The audit also writes the missing code into the payable.
    EXPECT_EQ(row("HY_qxqp_repair_ruzhang_main", "gys_code bcje zt", "yw_code = 'JH2'"), "GYSH-1 70 已付清");
}

// None of these codes begins like those of business(), and a customer called 李明 has the same one.
// The statement must still bear the supplier's name.
TEST_P(SupplierStatement, IsForSuppliersOfAnyCode) {
    for (const char* const code : {"0815", "老-7", "QXKH-1"}) {
        business();
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz) values (?, '李明')", {code});
        // Card, payable and list take the new code together, otherwise they would no longer belong
        // to each other.
        execute("update BA_qxqp_repair_gonghuoshang_info set gys_type = ? where gys_type = 'GYSH-1'", {code});
        execute("update HY_qxqp_repair_ruzhang_main set gys_code = ?", {code});
        execute("update HY_qxqp_CW_YF_list set gys_code = ?", {code});
        w_statement& w = openStatement();
        pick(w);
        enter(w, "JH1", "0", "400");
        save(w);
        audit(w);
        EXPECT_EQ(row(headers, "gys_code gys_name by_5"), std::string(code) + " 东方配件 1");
        EXPECT_EQ(itemOf("JH1"), "0 500 0 已付清");
    }
}

TEST_P(SupplierStatement, BeginsWithTheSupplierByKeyboard) {
    w_statement& w = openStatement();
    Desk::inNextWindow([](Window& window) { Desk::press(window, Qt::Key_Return); });
    Desk::press(w, Qt::Key_Down, Qt::AltModifier);
    EXPECT_EQ(w.dw_1.GetItemString(1, "gys_name").text(), "东方配件");
    EXPECT_EQ(w.dw_2.RowCount(), 1);
}

// A return has a negative rest, so ticking all lines gives 400 - 150 = 250, and cb_1 takes all
// ticks away.
TEST_P(SupplierStatement, TakesReturnsOffThePayment) {
    item("TH1", "退货单", "-150");
    w_statement& w = openStatement();
    pick(w);
    Desk::click(w.cb_2);
    EXPECT_EQ(total(w), "250");
    Desk::click(w.cb_1);
    EXPECT_EQ(total(w), "0");
    enter(w, "TH1", "0", "-150"); // alone it is paid out
    save(w);
    // For the question about the refund, which comes before the result of the audit. That is why
    // it is looked up as the last box but one.
    Desk::answer(1);
    audit(w);
    EXPECT_EQ(Desk::boxes().end()[-2].text, "本单要向供应商收回 150.00 元。现在收吗?");
    EXPECT_EQ(itemOf("TH1"), "0 -150 0 已付清");
    EXPECT_EQ(row(headers, "bcje"), "-150");
    EXPECT_EQ(itemOf("JH1"), "0 100 400 挂账");
}

// The one that checks refuses at once, the other by the audit.
// Items may have more places than money.
TEST_P(SupplierStatement, ShowsAsSettledWhatIsPaidInCents) {
    // The payable is 33.3333 but only 33.33 can be paid. The remaining 0.0033 is less than a cent,
    // so the audit books the whole 33.3333 rather than leave a rest nobody could pay.
    item("JH3", "配件采购入库单", "33.3333");
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH3", "0", "33.33");
    save(w);
    audit(w);
    EXPECT_EQ(itemOf("JH3"), "0 33.3333 0 已付清");
    EXPECT_EQ(w.dw_2.GetItemNumber(1, "xz"), 1);
    EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcye").toText(), "0");
}

// Drafts of other programs say it in cents.
TEST_P(SupplierStatement, SettlesInFullWhatADraftHoldsRounded) {
    // The open rest is 100.336 - 33.333 = 67.003, while the draft, worked out from rounded
    // figures, says 100.34 - 33.33 = 67.01. These 0.007 too much must not count as an overpayment,
    // and the payable ends at exactly 100.336.
    item("JH3", "配件采购入库单", "100.336", "33.333");
    execute("insert into HY_qxqp_cw_yf_jsd (po_no, gys_code, gys_name, fkfs, bcje, by_5) "
            "values ('P1', 'GYSH-1', '东方配件', '现金', 67.01, 0)");
    execute(
        "insert into HY_qxqp_repair_yfjsd_detail (by_2, gys_code, gys_name, yw_code, by_1, zje, yfje, yfyh, bcye, "
        "yhje, bcje) values ('P1', 'GYSH-1', '东方配件', 'JH3', '配件采购入库单', 100.34, 33.33, 0, 67.01, 0, 67.01)");
    w_statement& w = openStatement();
    find(w, "P1");
    audit(w);
    EXPECT_EQ(itemOf("JH3"), "0 100.336 0 已付清");
}

TEST_P(SupplierStatement, KeepsItsNumberAndWhatWasAddedUpOnItsLines) {
    w_statement& w = openStatement();
    pick(w);
    EXPECT_EQ(w.dw_2.GetItemString(1, "by_2").text(), number);
    enter(w, "JH1", "20", "50");
    save(w);
    // After this event the line shows the rest that the statement leaves, 400 - 20 - 50 = 330, and
    // counts as changed.
    w.TriggerEvent("ue_other");
    EXPECT_TRUE(w.dw_2.hasChanges());
    EXPECT_EQ(w.dw_2.GetItemDecimal(1, "bcye").toText(), "330");
    w.dw_2.ResetUpdate();
}

TEST_P(SupplierStatement, NeverBooksMoreThanIsOpen) {
    w_statement& w = openStatement();
    pick(w);
    // The refusal comes up while the amount is typed, so its answer must be queued before enter().
    if (isChecked())
        Desk::answer(1);
    enter(w, "JH1", "0", "400.01");
    if (isChecked()) {
        EXPECT_EQ(Desk::lastBox().text, "实付金额大于未付金额，请输入正确实付金额！");
        EXPECT_EQ(total(w), "0");
        return;
    }
    const char* const misfit = "单据审核失败：单据 JH1 的本次金额和优惠金额合计应在 0 与未结金额之间，请修改后再审核。";
    // Such a statement can be stored. It is the audit that refuses to book 400.01 against 400.
    save(w);
    audit(w, misfit);
    // Together these make 400, which would fit, but a discount of 410 set off by a payment of -10
    // is refused all the same.
    enter(w, "JH1", "410", "-10");
    audit(w, misfit);
    // A discount without a payment leaves the statement's amount at zero.
    enter(w, "JH1", "5", "0");
    audit(w, "单据金额为零，不允许审核！");
    EXPECT_EQ(itemOf("JH1"), "0 100 400 挂账");
    EXPECT_FALSE(w.st_sh.isVisible());
}

TEST_P(SupplierStatement, IsAuditedBeforeItIsSavedWithoutWhatIsNotPaid) {
    if (isChecked())
        return; // it is saved first
    item("JH2", "配件采购入库单", "80");
    w_statement& w = openStatement();
    pick(w);
    // The method is checked before the amount: with both missing, the first complaint is about the
    // method.
    audit(w, "'付款方式' 字段不能为空!");
    w.dw_1.SetItem(1, "fkfs", "现金");
    audit(w, "单据金额为零，不允许审核！");
    Desk::clickCell(w.dw_2, rowOf(w, "JH1"), "xz");
    audit(w);
    EXPECT_EQ(itemOf("JH1"), "0 500 0 已付清");
    // The line without a payment is passed over, and its payable stays as it was.
    EXPECT_EQ(itemOf("JH2"), "0 0 80 挂账");
}

TEST_P(SupplierStatement, OfOneSupplierMayBeOneOrSeveral) {
    item("LT1", "进货单", "80", "0", "GYSH-2");
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH1", "0", "50");
    save(w);
    press(w, "新单");
    if (isChecked()) {
        Desk::answer(1);
        pick(w);
        EXPECT_EQ(Desk::lastBox().text, "该供货商还有没有审核的结算单 P2503050070001，请审核后再做结算操作！\n"
                                        "审核会把单上的金额记为已收付。没有收付的，请先改掉，或者删单。");
    } else {
        pick(w);
        // The first statement is not audited, so it has taken nothing off JH1, which is offered
        // again.
        EXPECT_EQ(w.dw_2.RowCount(), 1);
        w.ue_open();
    }

    // Another supplier takes over a stored statement.
    find(w, number);
    execute("update BA_qxqp_repair_gonghuoshang_info set sh = 'S2' where gys_type = 'GYSH-2'");
    Desk::enter(w.dw_1, 1, "gys_sh", "S1");
    Desk::enter(w.dw_1, 1, "ban_zh", "6222");
    Desk::answer(1);
    pick(w, "南海");
    // Read together, the two fields show that neither S1 nor 6222 went over to the new supplier:
    // one is S2 from his card, the other is empty.
    EXPECT_EQ(w.dw_1.GetItemString(1, "gys_sh").text() + w.dw_1.GetItemString(1, "ban_zh").text(), "S2");
    Desk::click(w.cb_2);
    save(w);
    // The statement keeps its number, while its line for JH1 gives way to the one for LT1.
    EXPECT_EQ(row(headers, "po_no gys_code bcje"), std::string(number) + " GYSH-2 80");
    EXPECT_EQ(row(lines, "yw_code gys_code"), "LT1 GYSH-2");
}

// Another program may have written it so.
TEST_P(SupplierStatement, KeepsTheAccountOfASupplierWhoseCodeIsWrittenOtherwise) {
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH1", "0", "50");
    Desk::enter(w.dw_1, 1, "ban_zh", "6222");
    save(w);
    // Small letters and a trailing blank must not make him another supplier, or saving would lose
    // the 6222 that was typed for him.
    execute("update " + headers + " set gys_code = 'gysh-1 '");
    w.ue_open();
    find(w, number);
    Desk::enter(w.dw_1, 1, "bz", "改");
    save(w);
    EXPECT_EQ(row(headers, "ban_zh bz"), "6222 改");
}

// The lines that were stored are replaced, whatever a colleague changes meanwhile.
TEST_P(SupplierStatement, OfASupplierChosenAgainSettlesEachItemOnce) {
    if (isChecked()) // he isn't chosen again before the audit
        return;
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH1", "0", "50");
    save(w);
    // Loads the lines anew although one for JH1 is already stored. Saving must end with one line
    // of 60, not with 50 and 60 side by side.
    pick(w);
    Desk::enter(w.dw_2, 1, "bcje", "60");
    // The stored header no longer matches what the window read, so the first attempt to save is
    // refused. The second succeeds and keeps the colleague's note.
    execute("update " + headers + " set bz = '改'");
    Desk::answer(1);
    press(w, "保存");
    EXPECT_TRUE(Desk::lastBox().text.contains("其他用户")) << Desk::lastBox().text.toStdString();
    save(w);
    EXPECT_EQ(row(headers, "bcje bz"), "60 改");
    EXPECT_EQ(row(lines, "yw_code bcje"), "JH1 60");
}

// What is typed next would change a payment otherwise.
TEST_P(SupplierStatement, LeadsToItsPaymentsOnlyOnceItWasChosen) {
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH1", "0", "50");
    save(w);
    Desk::clickCell(w.dw_2, 1, "bz");
    // Leaving the finder without a choice must leave the cursor where it was, in bz.
    Desk::inNextWindow([](Window& finder) { Desk::press(finder, Qt::Key_Escape); });
    press(w, "打开");
    EXPECT_EQ(w.dw_2.GetColumnName(), "bz");
    Desk::clickCell(w.dw_1, 1, "bz");
    find(w, number);
    // Typed to the window, not to a field, so it lands wherever the cursor is. That the line then
    // holds 60 shows that opening the statement led to bcje.
    Desk::type(w, "60");
    save(w);
    EXPECT_EQ(row(lines, "bcje"), "60");
}

// Its tick is only shown.
TEST_P(SupplierStatement, PaidInFullByTypingIsAuditedOnceItWasOpenedAgain) {
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH1", "0", "400");
    save(w);
    find(w, number);
    // Nothing was typed since the statement was opened again, yet this must end in 存盘成功! and not
    // hinder the audit.
    save(w);
    audit(w);
    EXPECT_EQ(itemOf("JH1"), "0 500 0 已付清");
}

TEST_P(SupplierStatement, StaysAsItWasAudited) {
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH1", "0", "50");
    save(w);
    DataStore paper("dw_car_repair_cw_yfjsd_print");
    paper.SetTransObject(sqlca);
    // Reads the amount as printed. The paper has to be retrieved again after the audit, since it
    // shows what was read last.
    const auto paid = [&] { return paper.displayText(1, *paper.layout().find("paid")); };
    ASSERT_EQ(paper.Retrieve(number), 1);
    EXPECT_EQ(paid(), "50.00  未审核，款项尚未收付");
    audit(w);
    // Neither choosing a supplier nor the two buttons for the ticks may touch an audited
    // statement.
    Desk::clickObject(w.dw_1, "b_select"); // nothing opens
    Desk::click(w.cb_1);
    Desk::click(w.cb_2);
    EXPECT_EQ(total(w), "50");
    Desk::inNextWindow([](Window& window) { EXPECT_EQ(window.ClassName(), "win_report_choose_ckdj"); });
    press(w, "打印");
    EXPECT_EQ(Desk::lastBox().text, "数据审核成功") << "nothing was saved";

    ASSERT_EQ(paper.Retrieve(number), 1);
    EXPECT_EQ(paid(), "50.00");
    EXPECT_EQ(paper.GetItemDecimal(1, "total").toText(), "50");
    // The rest on paper is the one after the payment: 400 - 50.
    EXPECT_EQ(paper.GetItemDecimal(1, "rest").toText(), "350");
}

TEST_P(SupplierStatement, IsAuditedOnceFromTwoWorkstations) {
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH1", "0", "50");
    save(w);
    const auto other = anotherWindow();
    // The second window reads the statement before the audit, so it still takes it for open. Audit
    // and saving must both look at the stored state, or the 50 would be booked twice.
    other->dw_1.Retrieve(number);
    other->dw_2.Retrieve(number);
    audit(w);
    for (const char* const event : {"ue_sh", "ue_saveall"}) {
        Desk::answer(1);
        other->TriggerEvent(event);
        EXPECT_TRUE(Desk::lastBox().text.endsWith("该单据已经审核，不能再修改或删除。")) << event;
    }
    EXPECT_EQ(itemOf("JH1"), "0 150 350 挂账");
}

TEST_P(SupplierStatement, WithoutLinesCanBeDeleted) {
    // A header alone, as find() can still open it. Deleting takes one answer for the question and
    // one for the message.
    execute("insert into HY_qxqp_cw_yf_jsd (po_no, gys_code, czr) values (?, 'GYSH-1', '007')", {number});
    w_statement& w = openStatement();
    find(w, number);
    Desk::answer(1);
    Desk::answer(1);
    press(w, "删单");
    EXPECT_EQ(Desk::lastBox().text, "数据删除成功");
    EXPECT_EQ(count(headers), 0);
}

TEST_P(SupplierStatement, BooksAllOrNothing) {
    bool audited = false;
    // A pointer, because each preparation opens a window of its own.
    w_statement* w = nullptr;
    Desk::sweepFailures(
        [&] {
            business();
            w = &openStatement();
            pick(*w);
            enter(*w, "JH1", "20", "380");
            audited = false;
        },
        [&] {
            Desk::answer(1);
            w->ue_sh();
            audited = w->st_sh.isVisible();
        },
        [&] { return audited && itemOf("JH1") == "20 480 0 已付清"; });
}

// The values are tied to the fixture, so tests for one window alone need a fixture of their own.
class PublicSupplierStatement : public SupplierStatement {};
INSTANTIATE_TEST_SUITE_P(, PublicSupplierStatement, testing::Values(open));

TEST_P(PublicSupplierStatement, KeepsWhatWasTyped) {
    w_statement& w = openStatement();
    pick(w);
    enter(w, "JH1", "0", "50");
    // The third button calls the new statement off, and the 50 stay on screen.
    Desk::answer(3);
    press(w, "新单");
    EXPECT_EQ(total(w), "50");
    Desk::answer(1);
    Desk::inNextWindow([](Window&) {});
    press(w, "打印");
    EXPECT_EQ(row(lines, "bcje"), "50") << "saved to be printed";
}
} // namespace

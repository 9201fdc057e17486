/*
 * Drives the windows for fees and prepayments of customers and suppliers as a clerk would, and
 * compares the tables, messages and previews that result. A document has its header in dw_1 and
 * its amounts in dw_2; saving stores a header and an item, and the audit puts the item on the
 * party's account, where Books settles it or takes it back. Answers to boxes and handlers for the
 * next window are queued before the action that needs them, in the order of their use. The fixed
 * clock and clerk make the numbers predictable.
 */
#include "ledger/prepayments/w_prepayment.h"

#include "groundwork/dates/uo_comctl_month_fordw.h"
#include "groundwork/dialogs/w_select.h"
#include "groundwork/finders/w_finder.h"
#include "ledger/settlement/w_sale_sel_4s.h"
#include "ledger/settlement/w_statement.h"
#include "runtime/print/pages.h"
#include "runtime/values/clock.h"
#include "tests/support/books.h"
#include "tests/support/office.h"
#include "workshop/printing/win_report.h"

#include <QAbstractButton>

namespace {
// The sign tells the direction. A positive bcye in customerItems means that the customer owes the
// company, in supplierItems that the company owes the supplier. Prepayments are negative in both:
// 100.5 paid in advance is stored as -100.5.
const QString customerItems = "HY_qxqp_repair_jiesuan_main", supplierItems = "HY_qxqp_repair_ruzhang_main";
// The helpers and loops read the kind from these names: the ending fy is a fee, whose direction
// must be chosen in szfs, and the beginning w_car_cw_bus stands for a supplier.
const char *const customerFee = "w_car_cw_cus_fy", *const customerPrepayment = "w_car_cw_cus_ys",
                  *const supplierFee = "w_car_cw_bus_fy", *const supplierPrepayment = "w_car_cw_bus_yf";
const char* const isAudited = "该单据已经审核，不能再修改或删除。";

// The clerk 07 on 2 January 2025, a retail customer and a supplier
class Prepayment : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        business();
    }
    // The books are compared while the fixture still stands. Tests that write booked items
    // straight into the tables therefore call balanceBooks() first, or items and balances would
    // disagree here.
    void TearDown() override {
        expectBooksAgree();
        Office::TearDown();
    }
    // Loops call this again at the head of a pass, so that numbers start from 0001 and count()
    // sees the documents of that pass alone. The clock has milliseconds because the number of a
    // supplier's fee contains them.
    static void business() {
        open();
        Clock::setServer(QDateTime({2025, 1, 2}, {9, 15, 30, 123}));
        gs_operid = "07";
        execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz, address) "
                "values ('LSKH-1', '李明', '天河路1号')");
        execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, dz) "
                "values ('GYSH-1', '东方配件', '广州大道8号')");
    }

    template <class W = w_prepayment>
    static W& openDocument(const QString& name) {
        // A window left from an earlier step gets a new document through ue_open() instead of
        // being opened twice, so a loop may ask for the same name again. W has to be the window's
        // real class, as the cast isn't checked.
        if (Window* const before = openWindow(name))
            static_cast<w_finance_document*>(before)->ue_open();
        else
            Open(name);
        Desk::settle();
        return static_cast<W&>(*openWindow(name));
    }
    // The assertion ends this helper, not the test that called it: with a disabled button the
    // failure is recorded and the test runs on without the click.
    static void press(w_finance_document& w, const char* caption) {
        QAbstractButton* const button = w.dw_button.button(caption);
        ASSERT_TRUE(button && button->isEnabled()) << caption;
        button->click();
        Desk::settle();
    }
    static bool isOfSupplier(const w_finance_document& w) { return w.ClassName().startsWith("w_car_cw_bus"); }
    // Must run before the click or key that opens the chooser. The supplier's chooser takes its
    // current row on Enter, while the customer's needs a double click, here in row 1, so the
    // customer meant has to be the first one listed.
    static void expectParty(bool ofSupplier) {
        Desk::inNextWindow([=](Window& window) {
            if (ofSupplier)
                Desk::press(window, Qt::Key_Return);
            else
                Desk::doubleClickCell(static_cast<w_sale_sel_4s&>(window).dw_grid, 1, "cz");
        });
    }
    static void pick(w_prepayment& w) {
        expectParty(isOfSupplier(w));
        Desk::clickObject(w.dw_1, "b_1");
    }
    // Sets the day directly, past typing and calendar. Without it, saving and auditing are refused
    // with 请填写付款时间！.
    static void pay(w_prepayment& w) { w.dw_1.SetItem(1, "fk_date", DateTime(Date(2025, 1, 2))); }
    static void direct(w_prepayment& w, const char* direction) {
        Desk::clickCell(w.dw_1, 1, "szfs");
        Desk::type(w.dw_1, direction);
        Desk::press(w.dw_1, Qt::Key_Return);
        ASSERT_EQ(w.dw_1.GetItemString(1, "szfs").text(), direction);
    }
    static void type(w_prepayment& w, const char* amount) {
        Desk::enter(w.dw_2, 1, isOfSupplier(w) ? "suppyfree" : "customerfree", amount);
    }
    // A prepayment skips the direction because its szfs can't be entered. For a fee the direction
    // comes before the party, and the number then begins with the chosen kind: a customer's 应付款
    // becomes KHYFK250102070001.
    static void fill(w_prepayment& w, const char* amount, const char* direction = "应付款") {
        if (w.dw_1.isEnterable(1, w.dw_1.definition()->column("szfs")))
            direct(w, direction);
        pick(w);
        pay(w);
        type(w, amount);
    }
    // The first answer meets the question whether to audit at once, 1 for yes and 2 for no; the
    // second closes the report on the result. Where the boxes differ, as without the right to
    // audit, a test has to queue its own answers.
    static void save(w_prepayment& w, bool audit) {
        Desk::answer(audit ? 1 : 2);
        Desk::answer(1);
        press(w, "保存");
    }
    static w_prepayment& openDraft(const char* window) { // of 80, stored but not audited
        auto& w = openDocument(window);
        fill(w, "80");
        save(w, false);
        return w;
    }
    // The finder supplies the name of its number column, so one search serves the four kinds of
    // document. The row is made current first, because cb_2 then opens the current one.
    static void find(w_prepayment& w, const char* number) {
        Desk::inNextWindow([=](Window& window) {
            auto& finder = static_cast<w_finder&>(window);
            finder.dw_1.ScrollToRow(
                finder.dw_1.Find(finder.kind.number + " = '" + number + "'", 1, finder.dw_1.RowCount()));
            Desk::click(finder.cb_2);
        });
        press(w, "打开");
    }
    // Empty if the item was taken back, otherwise the reason for the refusal. The item must exist,
    // since the result of the lookup is dereferenced unchecked.
    static QString takenBack(const Books& books, const Long& item) {
        return post(sqlca, [&](Posting& posting) { books.takeBack(posting, *books.item(item)); }).why;
    }
    static std::string number(w_prepayment& w) {
        return w.dw_1.GetItemString(1, w.ClassName().endsWith("fy") ? "yw_code" : "po_no").text().toStdString();
    }
    // What a statement would take
    static w_statement& statement(bool ofSupplier) {
        // The window comes back with the party chosen and its items in dw_2. For a party with
        // nothing to settle a box appears on the way, for which the caller has to queue an answer
        // beforehand.
        auto& w = openDocument<w_statement>(ofSupplier ? "w_car_cw_yfjsd" : "w_car_cw_ysjsd");
        expectParty(ofSupplier);
        if (ofSupplier)
            Desk::clickObject(w.dw_1, "b_select");
        else
            Desk::click(w.cb_select);
        return w;
    }
};

// The amount isn't typed into the date.
TEST_F(Prepayment, AClickBesideTheCalendarGoesWhereItWasMeant) {
    w_prepayment& w = openDocument(supplierPrepayment);
    Desk::clickCell(w.dw_1, 1, "fk_date");
    // The 1 confirms that the calendar is really open; otherwise the click below would be an
    // ordinary one and prove nothing.
    ASSERT_EQ(uo_comctl_month_fordw::drop(w.dw_1), 1);
    Desk::clickCell(w.dw_2, 1, "bcje");
    Desk::type(w, "500");
    EXPECT_EQ(w.dw_2.GetText().text(), "500");
    w.dw_2.undoTyping();
}

TEST_F(Prepayment, ANameTypedForTheCodeIsSearched) {
    execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('LSKH-2', '王五')");
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('GYSH-2', '王五配件')");
    for (const auto& [window, column, code] :
         {std::tuple(customerFee, "kh_code", "LSKH-2"), {supplierFee, "gys_code", "GYSH-2"}}) {
        auto& w = openDocument(window);
        w.dw_1.SetFocus();
        w.dw_1.SetColumn(column);
        // Prepared ahead of "王", since typing that into the code field opens the chooser, which
        // then receives "五" itself. 李明 and 东方配件 are on file too, so LSKH-2 and GYSH-2 show that
        // the name was searched and the code stored in its place.
        Desk::inNextWindow([](Window& chooser) {
            Desk::type(chooser, "五");
            Desk::press(chooser, Qt::Key_Return);
        });
        Desk::type(w.dw_1, "王");
        EXPECT_EQ(w.dw_1.GetItemString(1, column).text(), code);
    }
}

TEST_F(Prepayment, CountsFromTheAuditOn) {
    auto& w = openDocument(customerFee);
    fill(w, "100");
    // Made up of the kind KHYFK, the day 250102, the clerk 07 and the count 0001.
    EXPECT_EQ(number(w), "KHYFK250102070001");
    save(w, false);
    // The 100 stays positive in customerfree, as it was typed, but is -100 in ysje, bcfse and bcye
    // because the company is the one who owes. The blank that ends the expected text is the empty
    // by_1, the sign of an item not yet on the books.
    const char* const columns = "yw_code khcode kh customerfree ysje bcfse bcsk by_3 bcye zt by_2 rzfangshi by_1";
    EXPECT_EQ(row(customerItems, columns),
              "KHYFK250102070001 LSKH-1 李明 100 -100 -100 0 0 -100 KHYFK 客户应付款 现金 ");
    EXPECT_EQ(row("HY_qxqp_cw_custom_fy", "yw_code szfs bcje czr by_5 yw_date"),
              "KHYFK250102070001 应付款 100 07 0 2025-01-02 09:15:30");
    EXPECT_EQ(count("HY_qxqp_CW_YS_list"), 0);
    Desk::answer(1); // he owes nothing
    EXPECT_EQ(statement(false).dw_2.RowCount(), 0);

    Desk::answer(1);
    press(w, "审核");
    EXPECT_EQ(Desk::lastBox().text, "审核成功！\n本公司欠李明 100.00 元，尚未付款。付款请用“财务 - 客户结算单”。");
    // The audit shows in three places: by_5 in the header turns from 0 to 1, by_1 in the item
    // becomes 挂账, and the customer gets a balance of -100. The statement, empty before, now offers
    // the same -100.
    EXPECT_EQ(row("HY_qxqp_cw_custom_fy", "by_5 shr sh_date"), "1 王芳 2025-01-02 09:15:30");
    EXPECT_EQ(row(customerItems, "by_1"), "挂账");
    EXPECT_EQ(row("HY_qxqp_CW_YS_list", "cz bcye"), "李明 -100");
    auto& s = statement(false);
    ASSERT_EQ(s.dw_2.RowCount(), 1);
    EXPECT_EQ(s.dw_2.GetItemDecimal(1, "bcye").toText(), "-100");
}

// The words of its kinds can be taken for their opposite.
TEST_F(Prepayment, AFeeSaysWhoOwesWhomBeforeItIsBooked) {
    for (const auto& [window, direction, debt] : {std::tuple(customerFee, "应收款", "李明欠本公司 80.00 元"),
                                                  {customerFee, "应付款", "本公司欠李明 80.00 元"},
                                                  {supplierFee, "应收款", "东方配件欠本公司 80.00 元"},
                                                  {supplierFee, "应付款", "本公司欠东方配件 80.00 元"}}) {
        auto& w = openDocument(window);
        fill(w, "80", direction);
        save(w, true);
        // The last two boxes are the question before the audit and the report after it. The clerk
        // must be able to read the debt in the first, while he can still decline.
        const QList<Desk::Box> said = Desk::boxes().last(2);
        EXPECT_TRUE(said.first().text.endsWith(QString("\n审核后：") + debt + "。")) << debt;
        EXPECT_TRUE(said.last().text.contains(debt)) << debt;
    }
    // Takes away the right to audit. Saving then asks no question about it, so a single answer is
    // enough. The hook outlives the window and must be reset, or later tests would run without the
    // right as well.
    ScriptObject::mayRaise = [](const QString& event) { return event != "ue_sh"; };
    auto& w = openDocument(customerFee);
    fill(w, "80");
    Desk::answer(1);
    press(w, "保存");
    ScriptObject::mayRaise = nullptr;
    EXPECT_TRUE(Desk::lastBox().text.endsWith("请有审核权限的人审核。\n\n审核后：本公司欠李明 80.00 元。"));
}

// The amount first, then the party, and the cursor still in the field: what the clerk sees is stored.
TEST_F(Prepayment, IsStoredAsItIsSeen) {
    // The direction is chosen last here, and the numbers show it: a customer's 应付款 is numbered
    // KHYSK250102070001 although its zt says KHYFK. So the kind has to be read from the item, not
    // from the number. In GHSFY020915301230, 02 is the day and 091530123 the time with its
    // milliseconds.
    const struct {
        const char *window, *direction, *number;
        QString table;
        const char *columns, *item, *owed = "";
    } cases[] = {
        {customerFee, "应收款", "KHYSK250102070001", customerItems, "yw_code khcode ysje bcfse bcye zt by_2",
         "KHYSK250102070001 LSKH-1 100.5 100.5 100.5 KHYSK 客户应收款", "应收款（客户欠本公司）"},
        {customerFee, "应付款", "KHYSK250102070001", customerItems, "yw_code khcode ysje bcfse bcye zt by_2",
         "KHYSK250102070001 LSKH-1 -100.5 -100.5 -100.5 KHYFK 客户应付款", "应付款（本公司欠客户）"},
        {customerPrepayment, "", "CHYFK250102070001", customerItems, "yw_code khcode ysje bcfse bcye zt by_2",
         "CHYFK250102070001 LSKH-1 -100.5 -100.5 -100.5 CHYFK 客户预收款"},
        {supplierFee, "应付款", "GHSFY020915301230", supplierItems, "yw_code gys_code zje yfje bcye by_2 by_1 lrr",
         "GHSFY020915301230 GYSH-1 100.5 100.5 100.5 GHSYFK 供货商应付款 07", "应付款（本公司欠供应商）"},
        {supplierFee, "应收款", "GHSFY020915301230", supplierItems, "yw_code gys_code zje yfje bcye by_2 by_1 lrr",
         "GHSFY020915301230 GYSH-1 -100.5 -100.5 -100.5 GHSYSK 供货商应收款 07", "应收款（供应商欠本公司）"},
        {supplierPrepayment, "", "GYF250102070001", supplierItems, "yw_code gys_code zje yfje bcye by_2 by_1 lrr",
         "GYF250102070001 GYSH-1 -100.5 -100.5 -100.5 CHSYFK 供货商预付款 07"},
    };
    for (const auto& [window, direction, itsNumber, table, columns, item, owed] : cases) {
        SCOPED_TRACE(std::string(window) + direction);
        business();
        auto& w = openDocument(window);
        Desk::clickCell(w.dw_2, 1, isOfSupplier(w) ? "suppyfree" : "customerfree");
        Desk::type(w.dw_2, "100.50");
        pick(w);
        pay(w);
        if (*direction)
            direct(w, direction);
        // The amount was typed before there was a party or a direction. The steps in dw_1 must
        // have carried it from the line into the header, without a key that leaves the field.
        EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "100.5");
        save(w, true);
        EXPECT_EQ(number(w), itsNumber);
        EXPECT_EQ(row(table, columns), item);
        EXPECT_TRUE(w.st_sh.isVisible());
        for (const char* const caption : {"删单", "保存", "审核"})
            EXPECT_FALSE(w.dw_button.button(caption)->isEnabled()) << caption;
        Desk::clickObject(w.dw_1, "b_1"); // opens nothing
        // The paper shows two decimals, 100.50, where the stored value reads 100.5. For
        // prepayments owed is empty, and a text contains the empty one, so the wording of the debt
        // is tested on fees alone.
        Desk::inNextWindow([&](Window& preview) {
            const DataWindow& paper = static_cast<win_report&>(preview).dw_report;
            ASSERT_EQ(paper.RowCount(), 1);
            EXPECT_EQ(paper.displayText(1, *paper.layout().find("total")), "100.50");
            EXPECT_TRUE(Pages(paper).text(1).contains(owed)) << "whoever reads it";
        });
        press(w, "打印");
        // Compared in each pass, because TearDown() sees just the data of the last one.
        expectBooksAgree();
    }
}

// A remark or the direction, changed while the new amount still waits in its field and the other way round
TEST_F(Prepayment, HalvesAgreeWhileItIsTyped) {
    auto& w = openDocument(customerFee);
    fill(w, "88.5", "应付款");
    // The 77 still waits in dw_2 when the remark is typed into dw_1. Leaving the remark must not
    // bring back the earlier 88.5, or the header and its line would be stored with different
    // amounts.
    Desk::clickCell(w.dw_2, 1, "customerfree");
    Desk::type(w.dw_2, "77");
    Desk::clickCell(w.dw_1, 1, "bz");
    Desk::type(w.dw_1, "x");
    Desk::press(w.dw_1, Qt::Key_Tab);
    EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "77");

    // Now the header waits: 应收款 is shown in szfs but not yet accepted when 66 is typed into the
    // line. The line's by_2 must change to 客户应收款 all the same, since the kind decides the sign of
    // the stored amount.
    Desk::clickCell(w.dw_1, 1, "szfs");
    Desk::press(w.dw_1, Qt::Key_Up);
    ASSERT_EQ(w.dw_1.GetText().text(), "应收款");
    type(w, "66");
    EXPECT_EQ(w.dw_2.GetItemString(1, "by_2").text(), "客户应收款");
    save(w, false);

    // 1001 can't be accepted as a date. Entering 55 in the line and leaving it must not raise a
    // complaint about that, so no answer is queued. undoTyping() drops the text before the test
    // ends.
    Desk::clickCell(w.dw_1, 1, "fk_date");
    Desk::type(w.dw_1, "1001"); // no date, which only saving asks about
    type(w, "55");
    Desk::press(w.dw_2, Qt::Key_Tab);
    w.dw_1.undoTyping();
}

TEST_F(Prepayment, TellsWhatIsMissing) {
    // The complaints come in a fixed order: party, day of payment, direction of a fee, lines. Each
    // step fills one gap and expects the next complaint, from saving and auditing alike. Nothing
    // gets stored, so the passes need no business() between them.
    for (const char* const window : {customerFee, customerPrepayment, supplierFee, supplierPrepayment}) {
        SCOPED_TRACE(window);
        auto& w = openDocument(window);
        const auto expectRefusal = [&](const QString& why) {
            for (const char* const event : {"ue_save", "ue_sh"}) {
                Desk::answer(1);
                w.TriggerEvent(event);
                EXPECT_EQ(Desk::lastBox().text, why) << event;
            }
        };
        expectRefusal(isOfSupplier(w) ? "'供应商' 字段不能为空!" : "'客户' 字段不能为空!");
        pick(w);
        expectRefusal("请填写付款时间！");

        // The calendar brings the date.
        Desk::clickCell(w.dw_1, 1, "fk_date");
        Desk::press(w.dw_1, Qt::Key_Down, Qt::AltModifier);
        ASSERT_TRUE(uo_comctl_month_fordw::current());
        Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Return);
        EXPECT_FALSE(w.dw_1.GetItemDateTime(1, "fk_date").isNull());

        if (QString(window).endsWith("fy")) {
            expectRefusal("请先选择收支方式！");
            direct(w, "应付款");
        }
        // Removes the line once the header is complete, so that no earlier complaint can hide the
        // one about missing lines.
        w.dw_2.Reset();
        expectRefusal("无账款信息无法保存");
        EXPECT_EQ(count(customerItems) + count(supplierItems), 0);
    }
}

// An item of 0 could never be settled, so it would stay in the party's statements.
TEST_F(Prepayment, OfNothingIsNotAudited) {
    // An empty amount must be treated like 0. save() agrees to the audit, and the refusal takes
    // the place of the report, with the cursor put into the amount. The query counts booked items,
    // so a draft that has been stored doesn't disturb it.
    for (const char* const amount : {"", "0"}) {
        auto& w = openDocument(customerPrepayment);
        fill(w, amount);
        save(w, true);
        EXPECT_EQ(Desk::lastBox().text, "金额为空或为零，不能审核！");
        EXPECT_EQ(w.dw_2.GetColumnName(), "customerfree");
        EXPECT_EQ(count(customerItems + " where by_1 <> ''"), 0);
    }
}

// −80 would make the customer owe what he has paid in advance.
TEST_F(Prepayment, IsNeverNegative) {
    for (const char* const window : {customerFee, customerPrepayment, supplierFee, supplierPrepayment}) {
        auto& w = openDocument(window);
        fill(w, "-80");
        for (const char* const event : {"ue_save", "ue_sh"}) {
            Desk::answer(1);
            w.TriggerEvent(event);
            EXPECT_TRUE(Desk::lastBox().text.startsWith("金额请输入正数")) << event;
            // These comparisons are of pointers, not of texts, which works because the loop's list
            // is made of the same constants. The advice on refunds is for prepayments; a fee gets
            // the refusal without it.
            EXPECT_EQ(Desk::lastBox().text.endsWith("要退款，请在结算单中勾选原来的那笔预付款。"),
                      window == customerPrepayment || window == supplierPrepayment);
        }
        EXPECT_EQ(count(customerItems) + count(supplierItems), 0);
    }
    // A negative amount can also come from the tables: here -80 stands in the header and in the
    // line, with 80 in yfje. The audit must therefore test what it has loaded, not just what is
    // typed into the window.
    execute("insert into HY_qxqp_cw_business_yf (po_no, gys_code, gys_name, szfs, bcje, fk_date) "
            "values ('GYF1', 'GYSH-1', '东方配件', '供货商预付款', -80, '2024-12-31')"); // by another program
    execute("insert into HY_qxqp_repair_ruzhang_main (yw_code, gys_code, suppyfree, yfje) "
            "values ('GYF1', 'GYSH-1', -80, 80)");
    auto& w = openDocument(supplierPrepayment);
    find(w, "GYF1");
    Desk::answer(1);
    press(w, "审核");
    EXPECT_TRUE(Desk::lastBox().text.startsWith("金额请输入正数"));
}

// Enter leads on to the remark, and the next document begins in the amount again.
TEST_F(Prepayment, SeveralAreEnteredByKeyboard) {
    auto& w = openDocument(customerPrepayment);
    // Except for the day of payment a pass goes by keyboard, so it depends on where the previous
    // one left the cursor. "李" opens the chooser, four times Enter leads to the amount and once
    // more to the line's remark. If the cursor strayed, no item with this remark and 3000 would be
    // found.
    for (const char* const remark : {"8811", "8812", "8813"}) {
        expectParty(false);
        Desk::type(w, "李");
        for (int field = 0; field < 4; ++field) // address, day, remark, on to the line
            Desk::press(w, Qt::Key_Return);
        Desk::type(w, "3000");
        Desk::press(w, Qt::Key_Return);
        Desk::type(w, remark);
        pay(w);
        Desk::press(w, Qt::Key_Return); // to 保存
        Desk::answer(2);
        Desk::answer(1);
        Desk::press(w, Qt::Key_Return);
        EXPECT_EQ(row(customerItems, "customerfree", QString("bz = '%1'").arg(remark)), "3000");
        Desk::press(w, Qt::Key_Return); // 新单 by now
    }
}

TEST_F(Prepayment, LeftOpenOvernightIsOfTheDayItIsMade) {
    for (const char* const window : {customerFee, customerPrepayment, supplierFee, supplierPrepayment}) {
        business();
        auto& w = openDocument(window);
        // The clock moves on after the window has opened with the number of 2 January. By the time
        // the document is stored, its number and dates must be those of the 3rd.
        Clock::setServer(QDateTime({2025, 1, 3}, {8, 0}));
        fill(w, "80");
        save(w, false);
        const bool isFee = QString(window).endsWith("fy");
        EXPECT_EQ(row(w.dw_1.definition()->updateTable, isFee ? "yw_date" : "po_date"), "2025-01-03 08:00:00");
        EXPECT_EQ(isOfSupplier(w) ? row(supplierItems, "js_date") : row(customerItems, "yw_date"),
                  "2025-01-03 08:00:00")
            << "as reports list it";
        // A supplier's fee has day and time in its number, 03 and 0800; the other three have the
        // date 250103.
        const QString day = QString(window) == supplierFee ? "030800" : "250103";
        EXPECT_TRUE(QString::fromStdString(number(w)).contains(day)) << number(w);
    }
}

TEST_F(Prepayment, OfOneDayHaveTheirOwnNumbers) {
    auto& w = openDocument(customerFee);
    // The count goes on through the day whatever the prefix: the 应收款 takes 0001, and the two 应付款
    // get 0002 and 0003 instead of starting at 0001 again.
    for (const char* const direction : {"应收款", "应付款", "应付款"}) {
        fill(w, "10", direction);
        save(w, false);
        press(w, "新单");
    }
    EXPECT_EQ(count("HY_qxqp_cw_custom_fy where yw_code in "
                    "('KHYSK250102070001', 'KHYFK250102070002', 'KHYFK250102070003')"),
              3);

    find(w, "KHYFK250102070002");
    EXPECT_EQ(number(w), "KHYFK250102070002");
    EXPECT_TRUE(w.st_sh.isVisible() && w.st_sh.Text() == "未 审 核");
    EXPECT_EQ(w.dw_2.GetItemString(1, "zt").text(), "KHYFK");
    // One answer agrees to the deletion, the other closes the report. Header and item have to go
    // together, while the documents before and after keep theirs, hence 2 left in both tables.
    Desk::answer(1);
    Desk::answer(1);
    press(w, "删单");
    EXPECT_EQ(Desk::lastBox().text, "数据删除成功");
    for (const QString& table : {QString("HY_qxqp_cw_custom_fy"), customerItems}) {
        EXPECT_EQ(count(table), 2);
        EXPECT_EQ(count(table + " where yw_code = 'KHYFK250102070002'"), 0);
    }
}

TEST_F(Prepayment, IsTakenOffThePurchase) {
    execute("insert into HY_qxqp_repair_ruzhang_main (yw_code, by_1, yfje, bcye, gys_code, gys_name, zt) "
            "values ('JH1', '进货单', 3000, 3000, 'GYSH-1', '东方配件', '挂账')");
    execute("insert into HY_qxqp_repair_ruzhang_main (yw_code, by_1, yfje, bcje, gys_code, gys_name, zt) "
            "values ('', '配件采购入库单', 0, 100, 'GYSH-1', '东方配件', '已付部分款')"); // without a document
    // The two items above were written past the posting, so the balances are brought into line
    // before the window posts its own.
    balanceBooks();
    auto& w = openDocument(supplierPrepayment);
    fill(w, "2500");
    save(w, true);
    EXPECT_EQ(Desk::lastBox().text, "已审核成功！");

    auto& s = statement(true);
    ASSERT_EQ(s.dw_2.RowCount(), 3);
    Desk::click(s.cb_2); // all
    // 3000 for the purchase, less 100 for the payment without a document and 2500 for the
    // prepayment, leaves 400 to pay.
    EXPECT_EQ(s.dw_1.GetItemDecimal(1, "bcje").toText(), "400");
    s.dw_1.SetItem(1, "fkfs", "支票");
    Desk::answer(1);
    Desk::answer(1);
    press(s, "保存");
    EXPECT_EQ(Desk::lastBox().text, "数据审核成功");
    EXPECT_EQ(row(supplierItems, "rzfs", "by_1 = '进货单'"), "支票");
    EXPECT_EQ(row(supplierItems, "rzfs", "by_1 = '供货商预付款'"), "现金") << "as it came";
    EXPECT_EQ(count(supplierItems + " where zt = '已付清' and bcye = 0"), 3);

    // Taken back, each would leave another paid by money that never came.
    const QString why = "该单据已由结算单 " + s.dw_1.GetItemString(1, "po_no").text() +
                        " 与其他单据冲抵，不能取消入账。\n请开一张供应商费用补上差额：对方欠我们的，"
                        "收支方式选“应收款”；我们欠对方的，选“应付款”。";
    // The refusal must be the same from whichever of the three it is tried. One of them has an
    // empty yw_code, so they are looked up by by_1 and addressed by xh.
    for (const char* const kind : {"进货单", "供货商预付款", "配件采购入库单"})
        EXPECT_EQ(
            takenBack(Books::suppliers, value("select xh from " + supplierItems + " where by_1 = ?", {kind}).toLong()),
            why);
}

TEST_F(Prepayment, TakenBackIsADraftAgain) {
    for (const char* const window : {customerFee, customerPrepayment, supplierFee, supplierPrepayment}) {
        SCOPED_TRACE(window);
        business();
        auto& w = openDocument(window);
        const Books& books = isOfSupplier(w) ? Books::suppliers : Books::customers;
        const auto item = [&] { return value("select xh from " + books.items.table).toLong(); };
        fill(w, "80");
        save(w, true);
        // Finds a row in the pass for supplier prepayments alone. Taking back and auditing again
        // must work under this name, too.
        execute("update " + supplierItems + " set by_1 = '预付款' where by_1 = '供货商预付款'"); // as others call it
        const std::string known = number(w);
        // The loop meets both signs. A customer's 应付款 is due with -80, so -30 and -5 are settled;
        // a supplier's is due with 80 and gets 30 and 5. An item settled in part can still be
        // taken back.
        const Decimal sign = books.item(item())->due < 0 ? -1 : 1;
        post(sqlca, [&](Posting& posting) { books.settle(posting, *books.item(item()), sign * 30, sign * 5); });
        EXPECT_EQ(takenBack(books, item()), "");
        expectBooksAgree();

        find(w, known.c_str());
        EXPECT_EQ(w.st_sh.Text(), "未 审 核");
        type(w, "50");
        save(w, true);
        EXPECT_TRUE(w.st_sh.isVisible() && w.st_sh.Text() == "已 审 核");
        // The whole 50 is open, with nothing left of the 30 and 5 settled earlier. The count of 1
        // shows that the same item was booked again and no second one added.
        EXPECT_EQ(books.item(item())->open(), sign * 50);
        EXPECT_EQ(count(books.items.table), 1);
        expectBooksAgree();

        EXPECT_EQ(takenBack(books, item()), "");
        find(w, known.c_str());
        Desk::answer(1);
        Desk::answer(1);
        press(w, "删单");
        EXPECT_EQ(count(books.items.table), 0);
    }
}

// Also what was begun in place of another, and without losing what is being typed
TEST_F(Prepayment, ShowsOnReturnWhatHasHappenedElsewhere) {
    Open("w_list_xs");
    for (const char* const window : {customerFee, customerPrepayment, supplierFee, supplierPrepayment}) {
        SCOPED_TRACE(window);
        business();
        // Leaves a stored draft behind; the document of 100 is then begun in the same window. The
        // table holds two items, and the one on view is the later, which max(xh) finds below.
        openDraft(window);
        auto& w = openDocument(window);
        fill(w, "100");
        save(w, true);
        const Books& books = isOfSupplier(w) ? Books::suppliers : Books::customers;
        // Looking again depends on activation: the list comes to the front while the change is
        // made, then the document returns to it.
        const auto comeBackAfter = [&](const std::function<void()>& change) {
            Desk::activate(openWindow("w_list_xs"));
            change();
            Desk::activate(&w);
        };
        comeBackAfter(
            [&] { EXPECT_EQ(takenBack(books, value("select max(xh) from " + books.items.table).toLong()), ""); });
        EXPECT_EQ(w.st_sh.Text(), "未 审 核");
        EXPECT_TRUE(w.dw_button.button("保存")->isEnabled());
        Desk::clickCell(w.dw_2, 1, "bz");
        Desk::type(w, "定金");
        // The change arrives while 定金 is still in its field, and coming back must leave that
        // alone. Once the typing is undone, the next return fetches 改, though nothing new has
        // happened in between.
        comeBackAfter([&] { execute("update " + books.items.table + " set bz = '改'"); });
        EXPECT_EQ(w.dw_2.GetText(), "定金");
        w.dw_2.undoTyping();
        comeBackAfter([] {});
        EXPECT_EQ(w.dw_2.GetItemString(1, "bz").text() +
                      w.dw_2.GetItemDecimal(1, isOfSupplier(w) ? "suppyfree" : "customerfree").toText(),
                  "改100");
    }
}

// Another program rounds what was typed, dates the item alone, and lets something be typed as paid.
TEST_F(Prepayment, OfAnotherProgramIsAuditedAsItIsOwed) {
    execute("insert into HY_qxqp_cw_business_yf (po_no, gys_code, gys_name, szfs, bcje, fk_date) "
            "values ('GYF1', 'GYSH-1', '东方配件', '供货商预付款', 100.5, '2024-12-31')");
    // The item differs from its header: suppyfree is 101 instead of 100.5, and the 30 typed as
    // paid has turned the -100.5 in bcye into -130.5.
    execute(
        "insert into HY_qxqp_repair_ruzhang_main (yw_code, gys_code, gys_name, by_1, by_2, suppyfree, zje, yfje, "
        "bcje, bcye, yw_date) values ('GYF1', 'GYSH-1', '东方配件', '供货商预付款', 'CHSYFK', 101, -100.5, -100.5, 30, "
        "-130.5, '2024-12-31')");
    auto& w = openDocument(supplierPrepayment);
    find(w, "GYF1");
    press(w, "新单"); // nothing to ask
    find(w, "GYF1");
    Desk::enter(w.dw_2, 1, "bz", "定金");
    save(w, true);
    // The audit goes by the header's 100.5: it corrects the rounded line and drops the 30, so
    // -100.5 is open. The date of 2024-12-31 stays and isn't replaced by the clock's day.
    EXPECT_EQ(row(supplierItems, "suppyfree yfje bcye yw_date bz"), "100.5 -100.5 -100.5 2024-12-31 00:00:00 定金");
    EXPECT_EQ(row("HY_qxqp_cw_business_yf", "bcje by_5"), "100.5 1");
}

// Another program may have stored several, and no 收支方式 where there is but one.
TEST_F(Prepayment, CountsWithAllItsLines) {
    for (const char* const window : {customerFee, customerPrepayment, supplierFee, supplierPrepayment}) {
        SCOPED_TRACE(window);
        business();
        auto& w = openDraft(window);
        const Books& books = isOfSupplier(w) ? Books::suppliers : Books::customers;
        const QString header = w.dw_1.definition()->updateTable,
                      amount = isOfSupplier(w) ? "suppyfree" : "customerfree";
        const std::string known = number(w);
        // Adds a second line to the draft of 80 directly in the table, so the header's stored
        // total no longer covers the lines.
        execute("insert into " + books.items.table + " (yw_code, " + amount + ") values (?, 200)", {known.c_str()});
        if (!QString(window).endsWith("fy"))
            execute("update " + header + " set szfs = ''");
        find(w, known.c_str());
        Desk::clickCell(w.dw_2, 2, amount);
        Desk::type(w.dw_2, "7");
        // The total follows while a field is still being typed in: 80 + 7 makes 87. Escape
        // restores the 200 of the second line and with it 280.
        EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "87");
        Desk::press(w.dw_2, Qt::Key_Escape);
        EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "280");
        press(w, "新单"); // nothing to ask

        find(w, known.c_str());
        type(w, "100");
        save(w, true);
        EXPECT_EQ(row(header, "bcje by_5"), "300 1");
        // The sign depends on the kind of document, so the amount is compared without it: 100 from
        // the first line and 200 from the second.
        const Decimal owed = books.owed({isOfSupplier(w) ? "GYSH-1" : "LSKH-1", {}, {}});
        EXPECT_EQ((owed < 0 ? -owed : owed).toText(), "300");
        expectBooksAgree();
    }
}

TEST_F(Prepayment, StandsBesidePaymentsWithoutADocument) {
    for (const char* const window : {supplierFee, supplierPrepayment}) {
        business();
        // Nothing due and 10 paid gives a balance of -10, under an empty yw_code. A new document
        // of the same supplier must be booked correctly beside it, which the comparison at the end
        // of the pass confirms.
        execute("insert into HY_qxqp_repair_ruzhang_main (yw_code, by_1, yfje, bcje, bcye, gys_code, gys_name, zt) "
                "values ('', '进货单', 0, 10, -10, 'GYSH-1', '东方配件', '挂账')");
        balanceBooks();
        auto& w = openDocument(window);
        fill(w, "25");
        save(w, true);
        // After a fee the message goes on with who owes whom, so its first line alone is compared.
        EXPECT_EQ(Desk::lastBox().text.section('\n', 0, 0), "已审核成功！");
        expectBooksAgree();
    }
}

// The number that a new document proposes may be somebody else's by now.
TEST_F(Prepayment, IsPrintedAsItIsStored) {
    for (const char* const window : {customerFee, customerPrepayment, supplierFee, supplierPrepayment}) {
        SCOPED_TRACE(window);
        business();
        auto& w = openDocument(window);
        fill(w, "80");
        const std::string proposed = number(w);
        // Uses up the proposed number with a header from elsewhere, before the document itself is
        // stored. Storing must then choose another.
        execute(QString("insert into %1 (%2) values (?)")
                    .arg(w.dw_1.definition()->updateTable, QString(window).endsWith("fy") ? "yw_code" : "po_no"),
                {proposed.c_str()});

        // Whoever declines to save gets no paper, so no handler for a preview is queued.
        Desk::answer(2); // it isn't to be saved
        press(w, "打印");
        const auto printing = [&](const char* amount) {
            Desk::inNextWindow([=](Window& preview) {
                const DataWindow& paper = static_cast<win_report&>(preview).dw_report;
                ASSERT_EQ(paper.RowCount(), 1);
                EXPECT_EQ(paper.displayText(1, *paper.layout().find("total")), amount);
            });
            press(w, "打印");
        };
        // In the order of the boxes: yes to saving, the notice of the new number, no to the audit,
        // and the report.
        Desk::answer(1);
        Desk::answer(1); // the new number
        Desk::answer(2); // not audited yet
        Desk::answer(1);
        printing("80.00");
        EXPECT_NE(number(w), proposed);
        // Nothing has changed since, so printing again asks nothing. With 81 typed the questions
        // return, except the notice about the number, which by now belongs to this document.
        printing("80.00");
        type(w, "81");
        Desk::answer(1);
        Desk::answer(2);
        Desk::answer(1);
        printing("81.00");
        Desk::answer(1);
        press(w, "审核");
    }
}

// Money that was taken isn't on the books before.
TEST_F(Prepayment, OffersItsAuditWhateverItIsSavedFor) {
    enum Answer { Yes, No, YesButItFails, NoRight };
    // Two windows, four ways of leaving a document and four outcomes make 32 passes, each from
    // fresh data.
    for (const char* const window : {customerPrepayment, supplierFee})
        for (const QString way : {"新单", "打开", "打印", "关闭"})
            for (const Answer answer : {Yes, No, YesButItFails, NoRight}) {
                SCOPED_TRACE(window + way.toStdString() + std::to_string(answer));
                business();
                auto& w = openDocument(window);
                fill(w, "80");
                const std::string known = number(w);
                const Books& books = isOfSupplier(w) ? Books::suppliers : Books::customers;
                Desk::answer(1);
                // Lets the write to the balances fail, which the audit needs and the saving of the
                // draft doesn't.
                if (answer == YesButItFails)
                    Desk::failWrite(books.balances.table);
                if (answer == NoRight)
                    ScriptObject::mayRaise = [](const QString& event) { return event != "ue_sh"; };
                else
                    Desk::answer(answer == No ? 2 : 1);
                Desk::answer(1);
                const bool goesOn = answer != YesButItFails;
                // These two bring up a window of their own if the step goes on, and the empty
                // handler receives it. After a failed audit none may appear, so none is expected.
                if (goesOn && (way == "打开" || way == "打印"))
                    Desk::inNextWindow([](Window&) {});
                const qsizetype before = Desk::boxes().size();
                press(w, way.toUtf8());
                ScriptObject::mayRaise = nullptr;
                // The question about saving, the one about the audit and the report make three
                // boxes; without the right to audit the second falls away.
                EXPECT_EQ(Desk::boxes().size() - before, answer == NoRight ? 2 : 3);
                // The comparison is with a truth value, so one booked item is wanted for Yes and
                // none otherwise. The next line wants one stored item whatever the outcome: a
                // failed audit must not take the draft with it.
                EXPECT_EQ(count(books.items.table + " where " + books.items.status + " <> ''"), answer == Yes);
                EXPECT_EQ(count(books.items.table), 1);
                EXPECT_EQ(Desk::lastBox().text.startsWith("单据审核失败"), !goesOn);
                EXPECT_EQ(!openWindow(window), goesOn && way == "关闭");
                // After 关闭 the window is gone and w must not be used, hence the test before
                // number(w). The number changes just where 新单 was carried out.
                if (openWindow(window)) {
                    EXPECT_EQ(number(w) == known, !goesOn || way != "新单");
                }
            }
}

TEST_F(Prepayment, KeepsWhatWasTyped) {
    auto& w = openDocument(customerPrepayment);
    press(w, "新单"); // nothing to ask
    type(w, "30");
    // Answer 3 calls the step off: neither a new document nor the finder may take the place of the
    // one with the 30.
    for (const char* const caption : {"新单", "打开"}) {
        Desk::answer(3);
        press(w, caption);
        EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcje").toText(), "30") << caption;
    }
}

// Who is chosen right after one was saved is that of the next, and so is what was typed before.
TEST_F(Prepayment, ToTheNextOneLeavesWhatIsStored) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('GYSH-2', '南海轮胎')");
    w_prepayment& w = openDraft(supplierFee);
    // What is entered from here on is to go along to the next party. The 80 equals the stored
    // amount, yet it was typed and must come with the rest.
    direct(w, "应收款");
    type(w, "80"); // as before
    Desk::enter(w.dw_1, 1, "bz", "押金");
    Desk::clickCell(w.dw_1, 1, "fk_date");
    Desk::type(w.dw_1, "3");
    Desk::press(w.dw_1, Qt::Key_Escape); // not typed after all
    Desk::inNextWindow([](Window& window) {
        Desk::type(static_cast<w_select&>(window).sle_1, "南海");
        Desk::press(window, Qt::Key_Return);
    });
    // Declines to store the changes in the old document, which so keeps its 应付款 and its empty
    // remark.
    Desk::answer(2);
    Desk::clickObject(w.dw_1, "b_1");
    // The 3 was withdrawn with Escape and doesn't count as typed, and the stored day belongs to
    // the old document. The new one starts without a day of payment.
    EXPECT_TRUE(w.dw_1.GetItemDateTime(1, "fk_date").isNull());
    pay(w);
    save(w, false);
    const char* const columns = "yw_code szfs bcje bz";
    // The clock stands still, so the two numbers share their digits and differ in the prefix
    // alone.
    EXPECT_EQ(row("HY_qxqp_cw_business_fy", columns, "gys_name = '东方配件'"), "GHSYFK020915301230 应付款 80 ");
    EXPECT_EQ(row("HY_qxqp_cw_business_fy", columns, "gys_name = '南海轮胎'"), "GHSYSK020915301230 应收款 80 押金");
    EXPECT_EQ(row(supplierItems, "yfje by_2", "gys_name = '南海轮胎'"), "-80 GHSYSK");
}

// A second window stands for another workstation.
TEST_F(Prepayment, IsAuditedOnceAndThenStays) {
    for (const char* const window : {customerFee, customerPrepayment, supplierFee, supplierPrepayment}) {
        SCOPED_TRACE(window);
        business();
        auto& w = openDraft(window);
        // Created beside the first window of the same name and owned by the pointer, which ends it
        // with the pass. It loads the draft before the audit, so it acts on an outdated view, and
        // the refusals below must come from the tables.
        const std::unique_ptr<w_prepayment> other(static_cast<w_prepayment*>(createWindow(window).release()));
        other->open();
        other->dw_1.Retrieve(number(w).c_str());
        other->dw_2.Retrieve(number(w).c_str());
        Desk::answer(1);
        press(w, "审核");
        for (const char* const event : {"ue_save", "ue_sh", "ue_delete"}) {
            Desk::answer(1);
            // Deleting asks before it looks, so it takes one more answer.
            if (QString(event) == "ue_delete")
                Desk::answer(1);
            other->TriggerEvent(event);
            EXPECT_TRUE(Desk::lastBox().text.endsWith(isAudited)) << event;
        }
        EXPECT_EQ(row(isOfSupplier(w) ? supplierItems : customerItems, isOfSupplier(w) ? "zt" : "by_1"), "挂账");
        expectBooksAgree();
    }
}

TEST_F(Prepayment, FollowsWhoWasRenamed) {
    for (const auto& [window, isChosenAgain] :
         {std::pair(customerFee, true), {supplierPrepayment, true}, {customerFee, false}}) {
        SCOPED_TRACE(window);
        business();
        auto& w = openDraft(window);
        execute("update BA_qxqp_repair_salecustomer_info set cz = '王五'");
        execute("update BA_qxqp_repair_gonghuoshang_info set gys_name = '王五'");
        const std::string before = number(w);
        if (isChosenAgain)
            pick(w); // him again
        // Choosing the same code again stays in this document, unlike another party, which would
        // begin the next one.
        EXPECT_EQ(number(w), before);
        Desk::answer(1);
        press(w, "审核");
        // The draft was stored with the old name. The audit must bring in the present one, also in
        // the last case, where nobody chose the party again.
        EXPECT_EQ(isOfSupplier(w) ? row(supplierItems, "gys_name zt") : row(customerItems, "kh by_1"), "王五 挂账");
    }
}

TEST_F(Prepayment, IsNotBookedForWhoIsGoneOrHasNoName) {
    auto& w = openDraft(customerFee);
    // The order counts, as the row is first blanked and then deleted. The first message falls back
    // on the code, the second on the name kept in the document. Both times by_1 stays empty, so
    // the draft isn't booked.
    for (const auto& [change, why] :
         {std::pair("update BA_qxqp_repair_salecustomer_info set cz = ''", "客户 LSKH-1 的资料还没有填写名称"),
          {"delete from BA_qxqp_repair_salecustomer_info", "李明 的资料已被删除"}}) {
        execute(change);
        Desk::answer(1);
        press(w, "审核");
        EXPECT_TRUE(Desk::lastBox().text.contains(why)) << Desk::lastBox().text.toStdString();
        EXPECT_EQ(row(customerItems, "by_1"), "");
    }
}

TEST_F(Prepayment, IsForPartiesOfAnyCode) {
    // Codes are texts: 0815 and 001 would lose their zeros on the way through a number, and 老-7
    // couldn't become one.
    for (const char* const code : {"0815", "老-7", "001"})
        for (const char* const window : {customerFee, customerPrepayment, supplierFee, supplierPrepayment}) {
            SCOPED_TRACE(std::string(window) + " " + code);
            business();
            execute("update BA_qxqp_repair_salecustomer_info set customer_id = ?", {code});
            execute("update BA_qxqp_repair_gonghuoshang_info set gys_type = ?", {code});
            auto& w = openDocument(window);
            fill(w, "80");
            save(w, true);
            EXPECT_EQ(isOfSupplier(w) ? row(supplierItems, "gys_code gys_name zt")
                                      : row(customerItems, "khcode kh by_1"),
                      std::string(code) + (isOfSupplier(w) ? " 东方配件 挂账" : " 李明 挂账"));
        }
}

TEST_F(Prepayment, StaysWhileItsItemIsOnTheBooks) {
    auto& w = openDocument(customerFee);
    fill(w, "80");
    save(w, false);
    // Books the item past the audit, so the header still counts as a draft. Deleting must look at
    // the item as well, or the balance would keep an amount that no document explains.
    execute("update HY_qxqp_repair_jiesuan_main set by_1 = '挂账'");
    balanceBooks();
    Desk::answer(1);
    Desk::answer(1);
    press(w, "删单");
    EXPECT_TRUE(Desk::lastBox().text.endsWith(
        "请先在“财务 - 应收总账 - 明细账”中右击这张单据，选“反入账”，再修改、审核或删除。"));
    EXPECT_EQ(count(customerItems), 1);
}

TEST_F(Prepayment, IsBookedWholeOrNotAtAll) {
    for (const char* const window : {customerFee, customerPrepayment, supplierFee, supplierPrepayment}) {
        SCOPED_TRACE(window);
        w_prepayment* w = nullptr;
        // The three parts are the preparation, the audit and the test for a complete booking. The
        // preparation may yield another window, so w is a pointer set anew. Complete means that
        // the label is shown and the two lists of balances hold exactly one row between them.
        Desk::sweepFailures(
            [&] {
                business();
                w = &openDocument(window);
                fill(*w, "80");
            },
            [&] {
                Desk::answer(1);
                w->ue_sh();
                // However the audit ends, the lines are locked exactly when the label is shown. A
                // failure must leave the document open for another try.
                EXPECT_EQ(w->dw_2.isEditProtected(), w->st_sh.isVisible());
            },
            [&] { return w->st_sh.isVisible() && count("HY_qxqp_CW_YS_list") + count("HY_qxqp_CW_YF_list") == 1; });
    }
}
} // namespace

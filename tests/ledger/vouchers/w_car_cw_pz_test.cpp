/*
 * Drives the voucher window the way a clerk does, with keys, clicks and answers to message boxes,
 * and then compares the screen with what the two tables hold. The fixture fixes clocks, operator
 * and master data, and its helpers build on one another: openVoucher gives a fresh window, fill
 * types two lines, save stores them, find brings them back and approve signs. Answers and handlers
 * for a coming window are queued before the action that needs them, so their order must match the
 * order of the boxes. Changes by other users are played by direct SQL or by a second window. The
 * last tests cover the report's date range and a locked database.
 */
#include "ledger/vouchers/w_car_cw_pz.h"
#include "ledger/vouchers/w_car_cw_pz_find.h"

#include "ledger/finders/w_query_pzcx.h"
#include "runtime/values/clock.h"
#include "runtime/values/functions.h"
#include "tests/support/office.h"

#include <QAbstractButton>

namespace {
const QString headers = "hy_qxqp_pzgl_main", lines = "hy_qxqp_pzgl_detail";
// Made up of PZ, the date as yymmdd, the operator and a four-digit counter: 261219, 07, 0001. It
// depends on the clock and operator set in business() and on no voucher being stored yet.
const char* const first = "PZ261219070001";

// 张三, operator 07, on 19 December 2026
class Vouchers : public Office {
protected:
    // Kept apart from SetUp so that a test with several rounds can start each one afresh, with the
    // number in first free again.
    static void business() {
        open();
        // The two clocks differ by a minute so that a stored time shows which one it came from:
        // 09:01 is the server's.
        Clock::setWorkstation(QDateTime({2026, 12, 19}, {9, 0}));
        Clock::setServer(QDateTime({2026, 12, 19}, {9, 1}));
        gs_operid = "07";
        gs_opername = "张三";
        execute("delete from hy_qxqp_cw_kjkm");
        execute("insert into hy_qxqp_cw_kjkm (code, km) values ('1001', '现金')");
        execute("insert into hy_qxqp_cw_kjkm (code, km) values ('6602', '管理费用')");
        execute("delete from BA_qxqp_pay_type_info");
        execute("insert into BA_qxqp_pay_type_info (namez, tybj) values ('现金', 0)");
    }
    void SetUp() override {
        Office::SetUp();
        business();
    }

    // Closes the window of an earlier call, so a reference from that call must not be used any
    // more. If that window still holds unsaved entries, closing it asks a question, and an answer
    // has to be queued first.
    static w_car_cw_pz& openVoucher() {
        if (Window* const before = openWindow("w_car_cw_pz"))
            Close(*before);
        Open("w_car_cw_pz");
        Desk::settle();
        return static_cast<w_car_cw_pz&>(*openWindow("w_car_cw_pz"));
    }
    // A further window on the same workplace stands for another workstation.
    static std::unique_ptr<w_car_cw_pz> anotherWindow() {
        auto other = std::make_unique<w_car_cw_pz>();
        other->open();
        return other;
    }
    static bool isEnabled(w_car_cw_pz& w, const char* caption) { return w.dw_button.button(caption)->isEnabled(); }
    static void press(w_car_cw_pz& w, const char* caption) {
        // click() does nothing on a disabled button, so without this check a test would go on as
        // if the action had run. The assertion leaves only this helper, not the test that called
        // it.
        ASSERT_TRUE(isEnabled(w, caption)) << caption;
        w.dw_button.button(caption)->click();
        Desk::settle();
    }
    // Loads a stored voucher through the query window. With unsaved entries in w the button first
    // asks about them, so the caller queues that answer beforehand.
    static void find(w_car_cw_pz& w, const char* number = first) {
        // Has to be set before the button is pressed, because the query window is handled while it
        // is open.
        Desk::inNextWindow([=](Window& window) {
            auto& chooser = static_cast<w_query_pzcx&>(window);
            const long row = chooser.dw_1.Find("pz_code = '" + String(number) + "'", 1, chooser.dw_1.RowCount());
            ASSERT_GT(row, 0);
            chooser.dw_1.SetRow(row);
            Desk::click(chooser.cb_2);
        });
        press(w, "查询单据");
    }
    // Cash in 500, expenses 120 and a line left blank
    static void fill(w_car_cw_pz& w) {
        w.dw_1.SetItem(1, "pz_jsfs", "现金");
        w.dw_2.SetItem(1, "pz_km", "1001");
        Desk::enter(w.dw_2, 1, "pz_sr", "500");
        press(w, "新明细");
        w.dw_2.SetItem(2, "pz_km", "6602");
        Desk::enter(w.dw_2, 2, "pz_zc", "120");
        press(w, "新明细");
    }
    // Queues one answer, for the success message. Where saving asks something else first, the
    // caller queues the answer to that before calling. Afterwards the window shows a new, empty
    // voucher.
    static void save(w_car_cw_pz& w) {
        Desk::answer(1);
        press(w, "保存");
        EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
    }
    // Saving empties the window, so the voucher is fetched again. This finds the right one only if
    // nothing was stored before, since find looks for first.
    static w_car_cw_pz& openSaved() {
        w_car_cw_pz& w = openVoucher();
        fill(w);
        save(w);
        find(w);
        return w;
    }
    static void approve(w_car_cw_pz& w) {
        Desk::answer(1);
        press(w, "审核");
        EXPECT_EQ(Desk::lastBox().text, "已审核");
    }
    // The four fields are joined by single spaces, so empty ones still show: all four empty give
    // three spaces, and approval without review ends in two.
    static std::string signatures() { return row(headers, "pz_shr pz_shdate pz_fhr pz_fhdate"); }
};

TEST_F(Vouchers, FromEntryToDeletion) {
    w_car_cw_pz& w = openVoucher();
    fill(w);
    // Without a way of payment nothing may be stored, and the lines typed so far stay, the blank
    // one included.
    w.dw_1.SetItem(1, "pz_jsfs", Null);
    Desk::answer(1);
    press(w, "保存");
    EXPECT_EQ(Desk::lastBox().text, "结算方式不能为空");
    EXPECT_EQ(w.dw_2.RowCount(), 3);
    w.dw_1.SetItem(1, "pz_jsfs", "现金");
    save(w);
    EXPECT_EQ(row(headers, "pz_code pz_date pz_jsfs pz_czr"), "PZ261219070001 2026-12-19 09:01:00 现金 张三");
    EXPECT_EQ(row(lines, "pz_code pz_sr", "pz_km = '1001'"), "PZ261219070001 500");
    EXPECT_EQ(row(lines, "pz_code pz_zc", "pz_km = '6602'"), "PZ261219070001 120");
    EXPECT_TRUE(w.dw_1.GetItemString(1, "pz_code").isEmpty()) << "the next voucher has begun";
    EXPECT_FALSE(w.st_sh.isVisible() || isEnabled(w, "反审核"));

    find(w);
    EXPECT_EQ(w.st_sh.Text(), "未 审 核");
    approve(w);
    EXPECT_EQ(w.st_sh.Text(), "已 审 核");
    for (const char* const change : {"新明细", "删除", "保存", "审核"})
        EXPECT_FALSE(isEnabled(w, change)) << change;
    // Typing into an approved voucher has no effect: the amount stays 500.
    Desk::enter(w.dw_2, 1, "pz_sr", "900");
    EXPECT_EQ(w.dw_2.GetItemDecimal(1, "pz_sr").toText(), "500");

    // The print button opens a window to choose the form; it is only checked for its class here.
    Desk::inNextWindow([](Window& window) { EXPECT_EQ(window.ClassName(), "win_report_choose_ckdj"); });
    press(w, "打印");
    DataStore paper("d_car_repair_cw_pz");
    paper.SetTransObject(sqlca);
    ASSERT_EQ(paper.Retrieve(first), 2);
    EXPECT_EQ(paper.GetItemDecimal(1, "sum_sr").toText(), "500");
    EXPECT_EQ(paper.GetItemDecimal(1, "sum_zc").toText(), "120");

    // The review stores the bare day, hence midnight, while the approval keeps the time of day.
    w.TriggerEvent("ue_fh");
    EXPECT_EQ(signatures(), "张三 2026-12-19 09:01:00 张三 2026-12-19 00:00:00");
    EXPECT_EQ(w.dw_1.GetItemString(1, "pz_fhr"), "张三");
    w.TriggerEvent("ue_ffh");
    EXPECT_EQ(signatures(), "张三 2026-12-19 09:01:00  ");
    // Reviewed once more so that withdrawing the approval has both signatures to clear.
    w.TriggerEvent("ue_fh");
    Desk::answer(1);
    press(w, "反审核");
    EXPECT_EQ(signatures(), "   ") << "nobody has reviewed what is to be changed";
    EXPECT_TRUE(isEnabled(w, "保存") && !isEnabled(w, "反审核"));

    // Two boxes follow, the question and then the result, which is why the question is looked up
    // as the first of the last two.
    Desk::answer(1);
    Desk::answer(1);
    press(w, "删除");
    EXPECT_EQ(Desk::boxes().last(2).first().text, "真的要删除记账凭证 PZ261219070001 和它的全部明细吗?\n"
                                                  "只删一行的，请选<否>，清空该行的会计科目，再保存。");
    EXPECT_EQ(count(headers) + count(lines), 0);
}

// Only keys: subjects by their codes or names, amounts, and Down, Enter or Tab for the next line.
TEST_F(Vouchers, TenLinesWithoutTheMouse) {
    w_car_cw_pz& w = openVoucher();
    const auto press = [&](int key) { Desk::press(w, key); };
    const auto type = [&](const char* text) { Desk::type(w, text); };
    for (int field = 0; field < 3; ++field) // date, own number, remark
        press(Qt::Key_Tab);
    press(Qt::Key_Down);
    press(Qt::Key_Down);
    press(Qt::Key_Return);                                                         // takes it and goes on to the lines
    // Added after the window was opened, so the tenth line can choose it only if the list is up to
    // date. It was inserted last but stands second, between 1001 and 6602.
    execute("insert into hy_qxqp_cw_kjkm (code, km) values ('5001', '维修收入')"); // meanwhile
    for (int line = 1; line <= 10; ++line) {
        if (line < 10)
            type("6602");
        else
            for (const int key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Down})
                press(key); // the second of the list
        press(Qt::Key_Tab);
        type("办公用品");
        press(Qt::Key_Tab);
        press(Qt::Key_Tab);
        type("12.5");
        if (line % 3 == 0) // past two more fields
            for (int field = 0; field < 3; ++field)
                press(Qt::Key_Tab);
        else
            press(line % 2 ? Qt::Key_Down : Qt::Key_Return);
        press(Qt::Key_Down); // a blank line is enough
    }
    // Ten filled lines and one blank. The extra Down after each line must not have added a second
    // blank one.
    EXPECT_EQ(w.dw_2.RowCount(), 11);
    Desk::answer(1);
    press(Qt::Key_F12);
    EXPECT_EQ(count(lines + " where pz_km = '6602' and pz_zy = '办公用品' and pz_zc = 12.5"), 9);
    EXPECT_EQ(count(lines + " where pz_km = '5001'"), 1);
    EXPECT_EQ(row(headers, "pz_jsfs"), "现金");
    EXPECT_EQ(w.dw_1.GetColumnName(), "pz_date") << "ready for the next voucher";
}

// Enter goes on from field to field, and the second voucher begins where the first one did.
TEST_F(Vouchers, SeveralAreEnteredWithEnterAlone) {
    w_car_cw_pz& w = openVoucher();
    const auto enter = [&](const char* text) {
        Desk::type(w, text);
        Desk::press(w, Qt::Key_Return);
    };
    for (int voucher = 1; voucher <= 3; ++voucher) {
        Desk::press(w, Qt::Key_Down, Qt::AltModifier);
        Desk::type(w, "20261219"); // over the calendar
        for (const int key :
             {Qt::Key_Return, Qt::Key_Return, Qt::Key_Return, Qt::Key_Down, Qt::Key_Down, Qt::Key_Return})
            Desk::press(w, key);
        // An amount in pz_sr ends the line, so Enter after 500 goes straight to the next subject.
        // Where pz_sr is left empty, Enter moves on to pz_zc, which takes the 120.
        for (const char* const text : {"1001", "货款", "500", /* next line */ "6602", "办公用品", "", "120"})
            enter(text);
        Desk::answer(1);
        Desk::press(w, Qt::Key_F12);
        // Each round adds exactly one such line, so the count equals the round. A keystroke
        // landing in the wrong field would leave it short.
        EXPECT_EQ(count(lines + " where pz_km = '1001' and pz_zy = '货款' and pz_sr = 500 and pz_zc is null"), voucher);
        EXPECT_EQ(count(lines + " where pz_km = '6602' and pz_zy = '办公用品' and pz_sr is null and pz_zc = 120"),
                  voucher);
    }
}

// Left open over the turn of the year, it is of the day on which something is entered, or of the clerk's choice.
TEST_F(Vouchers, AreOfTheDayTheyAreEntered) {
    for (const char* const typed : {"", "2026-12-31"}) {
        w_car_cw_pz& w = openVoucher();
        // The window was opened on 19 December and the year turns while it is still empty.
        Clock::setServer(QDateTime({2027, 1, 4}, {8, 0}));
        if (*typed)
            Desk::enter(w.dw_1, 1, "pz_date", typed);
        fill(w);
        save(w);
        // Set back so that the next round's window is again opened before the turn of the year.
        Clock::setServer(QDateTime({2026, 12, 19}, {9, 1}));
    }
    // Number and date must agree: both follow the new day, not the one on which the window was
    // opened.
    EXPECT_EQ(count(headers + " where pz_code = 'PZ270104070001' and pz_date = '2027-01-04 08:00:00'"), 1);
    EXPECT_EQ(count(headers + " where pz_code like 'PZ261231%' and pz_date = '2026-12-31'"), 1);
}

TEST_F(Vouchers, AreKeptInCents) {
    w_car_cw_pz& w = openVoucher();
    fill(w);
    // Half a cent is rounded up, 333.335 to 333.34, and 333.333333 is cut back to 333.33.
    Desk::enter(w.dw_2, 1, "pz_sr", "333.335");
    Desk::clickCell(w.dw_2, 2, "pz_zc");
    // The cell is still being edited when the button is pressed. If saving didn't take over the
    // open text, the 120 from fill would be stored.
    Desk::type(w, "333.333333"); // and not left
    save(w);
    EXPECT_EQ(row(lines, "pz_sr", "pz_km = '1001'"), "333.34");
    EXPECT_EQ(row(lines, "pz_zc", "pz_km = '6602'"), "333.33");
}

// A subject that doesn't exist is not the one that begins alike.
TEST_F(Vouchers, SubjectsAreTakenWholeAndMayBeEmptied) {
    w_car_cw_pz& w = openVoucher();
    w.dw_2.SetItem(1, "pz_km", "1001");
    Desk::clickCell(w.dw_2, 1, "pz_km");
    // No such code exists, but 6602 shares its first three digits. The entry is refused with a
    // message, the old subject stays and so does the cursor.
    Desk::type(w, "6601");
    Desk::answer(1);
    Desk::press(w, Qt::Key_Tab);
    EXPECT_EQ(w.dw_2.GetItemString(1, "pz_km"), "1001");
    EXPECT_EQ(w.dw_2.GetColumnName(), "pz_km");
    Desk::press(w, Qt::Key_Delete);
    EXPECT_EQ(w.dw_2.GetItemString(1, "pz_km"), "");
    // A click on a button doesn't drop what was chosen.
    w.dw_1.SetItem(1, "pz_jsfs", "现金");
    // Left in the open cell again, so that pressing the button has to take it over.
    Desk::type(w, "6602");
    save(w);
    EXPECT_EQ(row(lines, "pz_km"), "6602");
}

TEST_F(Vouchers, RefuseWhatIsIncomplete) {
    const struct {
        const char *column, *value, *why;
    } cases[] = {{"pz_zy", "房租", "第 2 行没有会计科目，要删除这一行吗？"},
                 {"pz_hskm", "房租", "第 2 行没有会计科目，要删除这一行吗？"},
                 {"pz_zc", "0.01", "第 2 行没有会计科目，要删除这一行吗？"},
                 {"pz_date", "", "日期不能为空"}};
    for (const auto& each : cases) {
        w_car_cw_pz& w = openVoucher();
        fill(w);
        w.dw_2.SetItem(2, "pz_km", "");
        w.dw_2.SetItem(2, "pz_zc", Null);
        const bool isHeader = QString(each.column) == "pz_date";
        Desk::enter(isHeader ? w.dw_1 : w.dw_2, isHeader ? 1 : 2, each.column, each.value);
        // Answer 2 declines to delete the line, which stops the whole save. The missing date only
        // gives a message to confirm.
        Desk::answer(isHeader ? 1 : 2);
        press(w, "保存");
        EXPECT_EQ(Desk::lastBox().text, each.why) << each.column;
        EXPECT_EQ(w.dw_2.RowCount(), 3);
        EXPECT_EQ(count(headers) + count(lines), 0);
        Desk::answer(2); // drops it
        Close(w);
    }
}

TEST_F(Vouchers, LoseLinesWithoutASubjectOnlyWithConsent) {
    w_car_cw_pz& w = openSaved();
    for (long line = 1; line <= 2; ++line)
        w.dw_2.SetItem(line, "pz_km", "");
    Desk::answer(1);
    Desk::answer(2);
    press(w, "保存");
    EXPECT_EQ(Desk::lastBox().defaultButton, 2);
    EXPECT_EQ(w.dw_2.RowCount(), 2) << "neither, until the voucher can be saved";
    w.dw_2.SetItem(2, "pz_km", "1001");
    Desk::answer(1);
    save(w);
    EXPECT_EQ(row(lines, "pz_km pz_zc"), "1001 120");
}

// Another program may have written it.
TEST_F(Vouchers, AreApprovedAsTheyAreStored) {
    w_car_cw_pz& w = openSaved();
    // Written past the window, which would refuse both gaps.
    execute("update hy_qxqp_pzgl_main set pz_jsfs = ''");
    execute("update hy_qxqp_pzgl_detail set pz_km = '' where pz_sr = 500");
    find(w);
    // With a change pending, approval has to save first, and saving demands a complete voucher.
    Desk::enter(w.dw_1, 1, "pz_bz", "房租");
    Desk::answer(1);
    press(w, "审核");
    EXPECT_EQ(Desk::lastBox().text, "结算方式不能为空") << "what is changed must be complete";
    Desk::enter(w.dw_1, 1, "pz_bz", "");
    // Lets the query drop the pending change. Untouched, the incomplete voucher can be approved as
    // it is stored.
    Desk::answer(2);
    find(w);
    approve(w);
    EXPECT_EQ(row(headers, "pz_shr"), "张三");
    EXPECT_EQ(row(lines, "pz_sr", "pz_km = ''"), "500");
}

TEST_F(Vouchers, AnswerWhoeverCallsThem) {
    w_car_cw_pz& w = openVoucher();
    w.dw_1.SetItem(1, "pz_date", DateTime(Date("2026-12-01")));
    // The number asked for here follows the clock and not the date in the header, whereas saving
    // below files the voucher under 1 December.
    EXPECT_EQ(w.wf_getcode(), first) << "of today";
    fill(w);
    const auto said = Desk::boxes().size();
    // Called with 2 it saves without any message, so the number of boxes stays the same.
    EXPECT_EQ(w.ue_save(2), 1);
    EXPECT_EQ(Desk::boxes().size(), said);
    EXPECT_EQ(w.wf_getcode(), "PZ261219070002");
    EXPECT_EQ(w.TriggerEvent("wf_getcode"), 1);

    find(w, "PZ261201070001");
    press(w, "新明细");
    // A line added by the button doesn't count as a change, while ue_insert1(false) marks it as
    // one.
    EXPECT_FALSE(w.dw_2.hasChanges());
    EXPECT_EQ(w.ue_insert1(false), 1);
    EXPECT_TRUE(w.dw_2.hasChanges());
    EXPECT_EQ(w.dw_2.GetItemString(4, "pz_code"), "PZ261201070001");
    w.ue_open();
    // Without a header there is no voucher to add a line to: the call fails and the single line
    // stays alone.
    w.dw_1.Reset();
    EXPECT_EQ(w.ue_insert1(true), -1);
    EXPECT_EQ(w.dw_2.RowCount(), 1);
}

TEST_F(Vouchers, TakenNumbersGiveWay) {
    const auto saveDated = [&](const char* date) {
        w_car_cw_pz& w = openVoucher();
        fill(w);
        w.dw_1.SetItem(1, "pz_date", DateTime(Date(date)));
        save(w);
    };
    saveDated("2026-12-19");
    saveDated("2026-12-01");
    saveDated("2026-12-01");
    // The counter runs on across dates: the voucher of 1 December gets 0002 because 0001 was used
    // on the 19th.
    EXPECT_EQ(count(headers + " where pz_code in ('PZ261219070001', 'PZ261201070002', 'PZ261201070003')"), 3);
}

TEST_F(Vouchers, EqualLinesAreTwo) {
    w_car_cw_pz& w = openSaved();
    Desk::enter(w.dw_2, 2, "pz_zc", "");
    w.dw_2.SetItem(2, "pz_km", "1001");
    Desk::enter(w.dw_2, 2, "pz_sr", "500");
    save(w);
    ASSERT_EQ(count(lines + " where pz_km = '1001' and pz_sr = 500"), 2);
    find(w);
    Desk::enter(w.dw_2, 1, "pz_sr", "400");
    save(w);
    EXPECT_EQ(count(lines + " where pz_sr = 500"), 1);
    EXPECT_EQ(count(lines + " where pz_sr = 400"), 1);

    find(w);
    for (long line = 1; line <= 2; ++line) { // blanked lines go
        w.dw_2.SetItem(line, "pz_km", "");
        Desk::enter(w.dw_2, line, "pz_sr", "");
        save(w);
        EXPECT_EQ(count(lines), 2 - line);
        find(w);
        // One line is left after the first round. The blank row in front moves it to row 2, where
        // the second round clears it, and also shows that a leading blank row does no harm.
        if (line == 1)
            w.dw_2.InsertRow(1);
    }
    Desk::answer(1);
    press(w, "审核");
    EXPECT_EQ(Desk::lastBox().text, "凭证没有明细，不能审核。");
    Desk::answer(1);
    Desk::answer(1);
    press(w, "删除"); // without lines
    EXPECT_EQ(count(headers), 0);
}

TEST_F(Vouchers, WhatAnotherWorkstationSignedHolds) {
    w_car_cw_pz& w = openSaved();
    const auto other = anotherWindow();
    find(*other);
    // Not approved yet, so the review is refused with a message.
    Desk::answer(1);
    w.TriggerEvent("ue_fh");
    EXPECT_EQ(Desk::lastBox().text, "还未审核，请审核后复核！");
    // Approved in the other window; w still shows the voucher as open.
    approve(*other);

    for (const char* const change : {"保存", "审核", "删除"}) {
        execute("update hy_qxqp_pzgl_main set pz_shr = ''");
        find(w);
        if (QString(change) != "删除")
            Desk::enter(w.dw_2, 1, "pz_sr", "900");
        else
            Desk::answer(1);
        execute("update hy_qxqp_pzgl_main set pz_shr = '李四'");
        Desk::answer(1);
        press(w, change);
        EXPECT_TRUE(Desk::lastBox().text.contains("该单据已经审核，不能再修改或删除。")) << change;
        EXPECT_EQ(row(lines, "pz_sr", "pz_km = '1001'"), "500");
        // The window has been reloaded: the 900 typed before is gone, and the voucher is locked.
        EXPECT_EQ(w.dw_2.GetItemDecimal(1, "pz_sr").toText(), "500");
        EXPECT_TRUE(w.dw_2.isEditProtected() && !isEnabled(w, change)) << "as it is stored";
    }

    execute("update hy_qxqp_pzgl_main set pz_shr = ''"); // taken back
    Desk::answer(1);
    // The opposite case: w still shows the approval that was withdrawn in the table. The refused
    // review reloads the voucher and unlocks it.
    w.TriggerEvent("ue_fh");
    EXPECT_EQ(Desk::lastBox().text, "还未审核，请审核后复核！");
    EXPECT_TRUE(!w.dw_2.isEditProtected() && isEnabled(w, "审核"));
    EXPECT_EQ(row(headers, "pz_fhr"), "");
}

// Two clerks at the same voucher: what both typed is stored, and nothing of one that is gone is lost.
TEST_F(Vouchers, KeepTheWorkOfBoth) {
    w_car_cw_pz& w = openSaved();
    Desk::enter(w.dw_1, 1, "pz_bz", "房租");
    Desk::enter(w.dw_2, 1, "pz_sr", "600");
    press(w, "新明细");
    w.dw_2.SetItem(3, "pz_km", "6602");
    Desk::enter(w.dw_2, 3, "pz_zc", "7");
    execute("update hy_qxqp_pzgl_main set pz_zbh = '8'");
    // The table still holds 500, as the 600 exists only in the window. Both sides change the same
    // line, but different fields.
    execute("update hy_qxqp_pzgl_detail set pz_zy = '现付' where pz_sr = 500");
    execute("update hy_qxqp_pzgl_detail set pz_zc = 130 where pz_zc = 120");
    execute("insert into hy_qxqp_pzgl_detail (pz_code, pz_km, pz_zc) values (?, '6602', 9)", {first});
    Desk::answer(1);
    // The first attempt stores nothing final: it reports the other user and merges the changes.
    // The second save then writes the result.
    press(w, "保存");
    EXPECT_TRUE(Desk::lastBox().text.contains("其他用户")) << Desk::lastBox().text.toStdString();
    save(w);
    EXPECT_EQ(row(headers, "pz_bz pz_zbh"), "房租 8");
    EXPECT_EQ(row(lines, "pz_sr pz_zy", "pz_km = '1001'"), "600 现付");
    EXPECT_EQ(count(lines + " where pz_zc in (130, 9, 7)"), 3);
    // The two original lines, the colleague's 9 and the clerk's 7.
    EXPECT_EQ(count(lines), 4);

    find(w);
    Desk::enter(w.dw_1, 1, "pz_bz", "电费");
    execute("delete from hy_qxqp_pzgl_main");
    execute("delete from hy_qxqp_pzgl_detail");
    Desk::answer(1);
    press(w, "保存");
    EXPECT_TRUE(Desk::lastBox().text.contains("已被其他用户删除")) << Desk::lastBox().text.toStdString();
    save(w);
    EXPECT_EQ(row(headers, "pz_bz pz_zbh"), "电费 8");
    // Only the header was edited, yet all four lines have to be written again, since none is left
    // in the table.
    EXPECT_EQ(count(lines), 4);
}

TEST_F(Vouchers, AreReviewedAsTheyWereSeen) {
    // One change of each kind: a line altered, the header altered, a line removed, a line added.
    // Any of them must stop the review, even though the approval itself still stands.
    for (const char* const change :
         {"update hy_qxqp_pzgl_detail set pz_sr = 501 where pz_sr = 500", "update hy_qxqp_pzgl_main set pz_bz = '改'",
          "delete from hy_qxqp_pzgl_detail where pz_sr = 500",
          "insert into hy_qxqp_pzgl_detail (pz_code, pz_km) values ('PZ261219070001', '1')"}) {
        business();
        w_car_cw_pz& w = openSaved();
        approve(w);
        execute(change);
        Desk::answer(1);
        w.TriggerEvent("ue_fh");
        EXPECT_TRUE(Desk::lastBox().text.contains("其他用户")) << change;
        EXPECT_EQ(row(headers, "pz_fhr"), "");
        // What the colleague stored is now shown as stored, not as something the clerk has typed.
        EXPECT_FALSE(w.dw_1.hasChanges() || w.dw_2.hasChanges());
        find(w);
        w.TriggerEvent("ue_fh");
        EXPECT_EQ(row(headers, "pz_fhr"), "张三");
    }
}

// What a colleague has deleted can be stored again, but not with the approval that it had.
TEST_F(Vouchers, StoredAnewAreNotApproved) {
    w_car_cw_pz& w = openSaved();
    approve(w);
    execute("delete from hy_qxqp_pzgl_main");
    execute("delete from hy_qxqp_pzgl_detail");
    Desk::answer(1);
    w.TriggerEvent("ue_fh");
    EXPECT_TRUE(Desk::lastBox().text.contains("已被其他用户删除"));
    // With the voucher gone from the table, its approval no longer locks the lines, so it can be
    // saved anew.
    EXPECT_FALSE(w.dw_2.isEditProtected());
    save(w);
    EXPECT_EQ(row(headers, "pz_code pz_shr"), "PZ261219070001 ");
    EXPECT_EQ(count(lines), 2);
}

TEST_F(Vouchers, AreApprovedWithWhatIsntSaved) {
    // A pointer, because the preparation may run more than once and each run opens a new window.
    w_car_cw_pz* w = nullptr;
    // Takes the preparation, the action and the test for success. Approving an unsaved voucher
    // stores it and signs it in one go, so a failed write must not leave a part behind that spoils
    // a later attempt.
    Desk::sweepFailures(
        [&] {
            business();
            w = &openVoucher();
            fill(*w);
        },
        [&] {
            Desk::answer(1);
            press(*w, "审核");
        },
        [&] { return Desk::lastBox().text == "已审核"; });
    EXPECT_EQ(row(headers, "pz_code pz_shr"), "PZ261219070001 张三");
    EXPECT_EQ(count(lines), 2);

    for (const char* const event : {"ue_fh", "ue_ffh", "ue_fsh"}) {
        const std::string before = signatures();
        // With the header write failing, the signatures must stay as they were and the window must
        // stay locked.
        Desk::failWrite(headers);
        Desk::answer(1);
        w->TriggerEvent(event);
        EXPECT_EQ(signatures(), before) << event;
        EXPECT_TRUE(w->dw_1.isEditProtected());
        // Run again after the failure, so that the next events find a review in place.
        if (QString(event) == "ue_fh")
            w->TriggerEvent(event);
    }
}

TEST_F(Vouchers, NothingTypedIsLost) {
    w_car_cw_pz& w = openSaved();
    press(w, "新单"); // untouched ones ask nothing
    press(w, "新明细");
    press(w, "新单");
    fill(w);
    for (const char* const leaving : {"新单", "查询单据", "退出"}) {
        // Answer 3 stays in the voucher, so neither window nor lines may change.
        Desk::answer(3);
        press(w, leaving);
        ASSERT_FALSE(w.isClosed());
        EXPECT_EQ(w.dw_2.RowCount(), 3) << leaving;
    }
    // The clerk agrees to drop the entries but then cancels the query. They must still be there,
    // and still count as unsaved.
    Desk::answer(2);
    Desk::inNextWindow([](Window& window) { Desk::click(static_cast<w_query_pzcx&>(window).cb_3); });
    press(w, "查询单据"); // cancelled
    EXPECT_EQ(w.dw_2.RowCount(), 3);
    EXPECT_EQ(w.dw_1.GetItemString(1, "pz_jsfs"), "现金");
    // The first answer saves, the second confirms the success message.
    Desk::answer(1);
    Desk::answer(1);
    press(w, "新单");
    EXPECT_EQ(count(headers), 2);
    EXPECT_EQ(w.dw_2.RowCount(), 1);
}

TEST_F(Vouchers, ReportEndsWithTheChosenDay) {
    // The seconds around midnight on both sides of the 19th. Each voucher has two lines, and their
    // counters run from 0001 to 0004.
    for (const char* const date : {"2026-12-18 23:59:59", "2026-12-19 00:00:00", "2026-12-19 23:59:59", "2026-12-20"}) {
        w_car_cw_pz& w = openVoucher();
        fill(w);
        w.dw_1.SetItem(1, "pz_date", DateTime(String(date)));
        save(w);
    }
    Open("w_car_cw_pz_find");
    auto& report = static_cast<w_car_cw_pz_find&>(*openWindow("w_car_cw_pz_find"));
    const auto search = [&](const char* number, const char* subject) {
        report.sle_1.Text(number);
        report.sle_2.Text(subject);
        Desk::click(report.cb_1);
        return report.dw_report.RowCount();
    };
    // Three vouchers up to the end of today, with two lines each; the one of the 20th is left out.
    EXPECT_EQ(search("", ""), 6) << "since the first of the month";
    report.uo_1.date(Today());
    // Without the 18th two vouchers remain: four lines, 1000 in and 240 out.
    ASSERT_EQ(search("", ""), 4);
    EXPECT_EQ(report.dw_report.GetItemDecimal(1, "sum_sr").toText(), "1000");
    EXPECT_EQ(report.dw_report.GetItemDecimal(1, "sum_zc").toText(), "240");
    // Blanks around the number are ignored and a part of it is enough. Subjects are found by the
    // beginning of the code or by name.
    EXPECT_EQ(search(" 0002 ", ""), 2);
    EXPECT_EQ(search("", "66"), 2);
    EXPECT_EQ(search("", "现金"), 2);
    // That number belongs to the voucher of the 18th, outside the range. The empty report is then
    // used to try printing.
    EXPECT_EQ(search("0001", ""), 0);
    Desk::answer(1);
    report.dw_button.button("自定义打印")->click();
    EXPECT_EQ(Desk::lastBox().text, "无打印数据");
}

// While another program holds the file, nothing can be written, and nobody has changed anything.
TEST_F(Vouchers, ABusyDatabaseIsNoColleague) {
    w_car_cw_pz& w = openSaved();
    Desk::enter(w.dw_2, 1, "pz_sr", "900");
    sqlca.forReading().run("begin"); // no other can begin now
    for (const char* const button : {"保存", "审核"}) {
        Desk::answer(1);
        press(w, button);
        // Neither the message about a foreign approval nor the one about another user may appear,
        // since the cause is only the lock.
        EXPECT_FALSE(Desk::lastBox().text.contains("审核，") || Desk::lastBox().text.contains("其他用户"));
        EXPECT_EQ(w.dw_2.GetItemDecimal(1, "pz_sr").toText(), "900");
        EXPECT_TRUE(w.dw_2.hasChanges() && isEnabled(w, "保存"));
    }
    sqlca.forReading().run("rollback");
    // The entry survived both failed attempts, so one approval now stores the 900 and signs it.
    approve(w);
    EXPECT_EQ(row(lines, "pz_sr", "pz_km = '1001'"), "900");
}
} // namespace

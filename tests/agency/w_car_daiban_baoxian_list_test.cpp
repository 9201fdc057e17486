/*
 * Works the list of insurance agency orders as a clerk would and checks what auditing, taking an
 * audit back, adding, filtering and printing leave in the tables and on the screen. A test inserts
 * orders, opens the list, presses buttons by their captions and compares table rows and message
 * texts with what is expected. Answers and steps for modal windows are queued before the press
 * that needs them. Changes by others are made directly in the database, through a second list
 * window or from within a replaced message box hook.
 */
#include "tests/agency/agencydesk.h"

#include "common/books/books.h"
#include "groundwork/dialogs/w_printtool.h"
#include "groundwork/grids/filternotice.h"
#include "ledger/settlement/w_sale_sel_4s.h"
#include "runtime/print/pages.h"
#include "runtime/window/hooks.h"
#include "tests/support/books.h"

namespace {
class AgencyList : public AgencyDesk {
protected:
    // Runs also after a test whose expectations failed. The books are compared before Office's own
    // teardown, so a posting that leaves them uneven is noticed even where a test looks at a
    // single table.
    void TearDown() override {
        expectBooksAgree();
        Office::TearDown();
    }
    // Queues yes for the question and 1 for the message after it, then returns the first line of
    // the last box. With the caption 弃审 it takes an audit back by the same two steps.
    static std::string audit(w_car_daiban_baoxian_list& list, const char* caption = "审核") {
        Desk::answer(yes);
        Desk::answer(1);
        press(list, caption);
        return Desk::lastBox().text.section('\n', 0, 0).toStdString(); // without what is left to do
    }
    // For a press that is turned down without a question: a single answer is queued, and the whole
    // text comes back.
    static std::string refusal(w_car_daiban_baoxian_list& list, const char* caption) {
        Desk::answer(1);
        press(list, caption);
        return Desk::lastBox().text.toStdString();
    }
    inline static const std::string paid =
        "该单已经有付款记录，不能反审核。请先在“财务 - 应收总账 - 明细账”中右击这张单据，选“反入账”。";
    // The columns are joined by spaces, so an order that isn't audited reads as 0 and two spaces:
    // auditor and time are empty.
    static std::string state() { return row(records, "是否审核 审核人 审核时间"); }
};

TEST_F(AgencyList, AnAuditedInsuranceIsOwedForAndSettled) {
    insurance("WXDBBX-170105-guangzhou-07-0001", Decimal(4360));
    auto& list = openList();
    EXPECT_EQ(audit(list), "已审核成功");
    EXPECT_TRUE(Desk::lastBox().text.endsWith("\n张三欠本公司 4,360.00 元，尚未收款。收款请用“财务 - 客户结算单”。"));
    EXPECT_EQ(state(), "1 王芳 2017-01-06 10:01:00");
    // Nothing is received (bcsk 0) or discounted (by_3 0) yet, so the open bcye equals the ysje of
    // 4360.
    EXPECT_EQ(row(items, "yw_code kh khcode cp qc qm bcfse ysje bcsk by_3 bcye by_1 rzfangshi yw_date"),
              "WXDBBX-170105-guangzhou-07-0001 张三 QXKH-1 粤A12345 0 4360 4360 4360 0 0 4360 挂账 现金 "
              "2017-01-06 10:01:00");
    EXPECT_EQ(String(value("select zt from HY_qxqp_repair_jiesuan_main")).text(), "维修保险代办单 ");
    EXPECT_EQ(row("HY_qxqp_CW_YS_list", "cz cp bcfse bcye"), "张三 粤A12345 4360 4360");
    EXPECT_EQ(refusal(list, "审核"), "该单已经审核，无需再审核！");

    w_statement& statement = openStatement();
    Desk::inNextWindow([](Window& window) {
        auto& chooser = static_cast<w_sale_sel_4s&>(window);
        Desk::click(chooser.rb_1);
        Desk::doubleClickCell(chooser.dw_grid, 1, "cz");
    });
    Desk::click(statement.cb_select);
    Desk::clickCell(statement.dw_2, 1, "xz");
    statement.dw_1.SetItem(1, "fkfs", "现金");
    Desk::answer(yes);
    Desk::answer(1);
    StatementDesk::press(statement, "保存");
    EXPECT_EQ(row(items, "bcsk bcye by_1"), "4360 0 已付清");
    EXPECT_EQ(refusal(list, "弃审"), paid);
}

// Also where a part is sold to somebody else of the same code
TEST_F(AgencyList, ACustomerMayHaveAnyCode) {
    // 0815 would lose its zero if it were handled as a number anywhere on the way.
    for (const char* const code : {"0815", "老-7", "YXKH-1"}) {
        business();
        execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values (?, '李明')", {code});
        // Repair and sale customer now share the code, yet the item must name 张三 and not 李明.
        execute("update BA_qxqp_repair_repaircustomer_info set customer_id = ?", {code});
        insurance("X1", Decimal(100));
        execute("update " + records + " set 客户编码 = ?", {code});
        EXPECT_EQ(audit(openList()), "已审核成功");
        EXPECT_EQ(row(items, "kh khcode by_1"), std::string("张三 ") + code + " 挂账");
    }
}

TEST_F(AgencyList, AnUnpaidOneIsTakenBackAndAuditedAgain) {
    insurance("X1", Decimal(100));
    auto& list = openList();
    EXPECT_EQ(refusal(list, "弃审"), "该单没有审核，无需反审核！");
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(audit(list), "已审核成功");
        EXPECT_EQ(audit(list, "弃审"), "反已审核成功");
        EXPECT_EQ(state(), "0  ");
        EXPECT_EQ(count(items), 0);
    }
    EXPECT_EQ(audit(list), "已审核成功"); // then it is taken back in the ledger
    // Goes through the books without the window, so the reset of the order's own audit columns has
    // to come from the posting.
    const auto takeBack = [](Posting& posting) {
        Books::customers.takeBack(posting, *Books::customers.itemOf("X1", "维修保险代办单 "));
    };
    EXPECT_TRUE(post(sqlca, takeBack));
    EXPECT_EQ(state(), "0  ");

    // The list doesn't know what others do.
    const std::unique_ptr<Window> window = createWindow("w_car_daiban_baoxian_list");
    auto& other = static_cast<w_car_daiban_baoxian_list&>(*window);
    other.open();
    EXPECT_EQ(audit(list), "已审核成功");
    EXPECT_EQ(audit(other, "弃审"), "反已审核成功");
}

// Another program did it, which left the mark empty.
TEST_F(AgencyList, OneAuditedElsewhereIsTakenBackUntilItIsPaid) {
    for (const bool isPaid : {true, false}) {
        business();
        insurance("X1", Decimal(100));
        auto& list = openList();
        EXPECT_EQ(audit(list), "已审核成功");
        // Empties only the mark; the item in the ledger stays and has to count as the audit.
        execute("update Car_daiban_baoxian_info_list set 是否审核 = ''");
        if (isPaid) {
            const Long first = value("select min(xh) from HY_qxqp_repair_jiesuan_main").toLong();
            EXPECT_TRUE(post(sqlca, [&](Posting& posting) {
                // 30 of 100 paid leaves 70, and a part payment is enough to refuse.
                Books::customers.settle(posting, *Books::customers.item(first), 30, 0);
            }));
        }
        // The paid one is refused at once and takes one answer; the other is asked about first and
        // takes two.
        EXPECT_EQ(isPaid ? refusal(list, "弃审") : audit(list, "弃审"), isPaid ? paid : "反已审核成功");
        EXPECT_EQ(count(items), isPaid ? 1 : 0);
        EXPECT_EQ(row("HY_qxqp_CW_YS_list", "bcye"), isPaid ? "70" : "0");
        // Each round begins a new business, so the check in TearDown would see the last one only.
        expectBooksAgree();
    }
    EXPECT_EQ(state(), "0  ");
    // The opposite case, a mark without an item: taking back has only the order to reset.
    execute("update Car_daiban_baoxian_info_list set 是否审核 = '1'"); // and booked nothing
    EXPECT_EQ(audit(openList(), "弃审"), "反已审核成功");
    EXPECT_EQ(state(), "0  ");
}

TEST_F(AgencyList, AfterAddingOneThatOneIsAudited) {
    insurance("X1", Decimal(100));
    auto& list = openList();
    Desk::inNextWindow([](Window& window) {
        auto& card = static_cast<w_agency_card&>(window);
        pickCustomer(card);
        Desk::enter(card.dw_1, 1, "强险保费", "950");
        save(card);
        // X2 comes in after the save and before the card closes, so the newest record isn't the
        // one just added; the list has to stand on the latter.
        insurance("X2", Decimal(200)); // by a colleague
        Desk::click(card.cb_exit);
    });
    press(list, "新增");
    Desk::answer(yes);
    Desk::answer(1);
    press(list, "审核");
    // The last box reports the success; the question, which names the order, is the one before it.
    EXPECT_EQ(Desk::boxes()[Desk::boxes().size() - 2].text,
              "你确定要立即审核张三 粤A12345 的代办单 WXDBBX-170106-01-0001（合计 950.00）吗?");
    EXPECT_EQ(row(items, "yw_code ysje"), "WXDBBX-170106-01-0001 950");
}

TEST_F(AgencyList, ANewOneIsShownWhateverTheListLeavesOut) {
    insurance("X1", Decimal(100), "1");
    insurance("X2", Decimal(100));
    auto& list = openList();
    for (int number = 1; number <= 2; ++number) {
        // Leaves X1 alone, the one inserted as audited; in the second round the new order of the
        // first is hidden as well.
        Desk::chooseFromMenu("已审核");
        press(list, "过滤");
        EXPECT_EQ(list.dw_main.RowCount(), 1);
        EXPECT_TRUE(list.dw_main.findChild<FilterNotice*>());
        Desk::inNextWindow([](Window& window) {
            auto& card = static_cast<w_agency_card&>(window);
            pickCustomer(card);
            Desk::enter(card.dw_1, 1, "强险保费", "950");
            save(card);
            Desk::click(card.cb_exit);
        });
        press(list, "新增");
        // The new order is unaudited and the filter would hide it, so the filter has to go: X1, X2
        // and one new make 3, in the second round 4.
        EXPECT_EQ(list.dw_main.RowCount(), 2 + number);
        EXPECT_FALSE(list.dw_main.findChild<FilterNotice*>());
        EXPECT_EQ(list.dw_main.GetItemString(list.dw_main.GetRow(), "业务编号").text(),
                  "WXDBBX-170106-01-000" + QString::number(number));
    }
    Desk::chooseFromMenu("未审核");
    press(list, "过滤");
    // F5 lifts the filter too: 未审核 alone would show 3, without X1.
    Desk::press(list, Qt::Key_F5);
    EXPECT_EQ(list.dw_main.RowCount(), 4);
}

TEST_F(AgencyList, WhatHappenedMeanwhileCounts) {
    insurance("X1", Decimal(100));
    auto& list = openList();
    const std::unique_ptr<Window> window = createWindow("w_car_daiban_baoxian_list"); // another workstation
    auto& other = static_cast<w_car_daiban_baoxian_list&>(*window);
    other.open();
    // Both lists were read before this and show the old name and total; the audit has to book the
    // present ones.
    execute("update BA_qxqp_repair_repaircustomer_info set cz = '李四'");
    execute("update Car_daiban_baoxian_info_list set 合计金额 = 120");
    EXPECT_EQ(audit(list), "已审核成功");
    EXPECT_EQ(row(items, "kh ysje"), "李四 120");
    EXPECT_EQ(row("Car_daiban_baoxian_info_list", "客户名称"), "李四");
    EXPECT_EQ(refusal(other, "审核"), "该单已经审核，无需再审核！");
    EXPECT_EQ(count(items), 1);

    // A discount while the question waits
    const auto box = Hooks::messageBox;
    // Wraps the usual box: the discount is posted once the question comes up and before its answer
    // is given, so a check made before the question can't have seen it.
    Hooks::messageBox = [&](const QString& caption, const QString& text, Icon icon, Buttons buttons, int usual) {
        if (text.startsWith("你确定要立即反审核")) {
            EXPECT_TRUE(post(sqlca, [](Posting& posting) {
                Books::customers.settle(posting, *Books::customers.itemOf("X1", "维修保险代办单 "), 0, 5);
            }));
        }
        return box(caption, text, icon, buttons, usual);
    };
    EXPECT_EQ(audit(list, "弃审"), paid);
    // The hook refers to locals of this test and must not outlive it.
    Hooks::messageBox = box;
    EXPECT_EQ(refusal(list, "弃审"), paid);
    EXPECT_EQ(row(items, "by_3 bcye"), "5 115");
}

TEST_F(AgencyList, WhatAColleagueHasDeletedIsGone) {
    const auto remove = [] { execute("delete from Car_daiban_baoxian_info_list"); };
    for (const char* const caption : {"审核", "弃审"})
        for (const bool duringTheQuestion : {false, true}) {
            SCOPED_TRACE(caption + std::to_string(duringTheQuestion));
            insurance("X1", Decimal(100), caption == std::string("弃审") ? "1" : "0");
            auto& list = openList();
            if (!duringTheQuestion)
                remove();
            const auto box = Hooks::messageBox;
            Hooks::messageBox = [&](const QString& title, const QString& text, Icon icon, Buttons buttons, int usual) {
                if (text.startsWith("你确定"))
                    remove();
                return box(title, text, icon, buttons, usual);
            };
            // Deleted beforehand, the order is missed before a question is asked; deleted during
            // it, only after the yes.
            EXPECT_EQ(duringTheQuestion ? audit(list, caption) : refusal(list, caption),
                      "这条记录已不存在，可能已被其他用户删除。");
            Hooks::messageBox = box;
            EXPECT_EQ(list.dw_main.RowCount(), 0);
            Close(list);
        }
}

TEST_F(AgencyList, OnlyWhatWasSeenIsBooked) {
    insurance("X1", Decimal(100));
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz) values ('QXKH-2', '粤B2', '李四')");
    auto& list = openList();
    QString change;
    const auto box = Hooks::messageBox;
    Hooks::messageBox = [&](const QString& caption, const QString& text, Icon icon, Buttons buttons, int usual) {
        if (text.startsWith("你确定要立即审核"))
            execute("update Car_daiban_baoxian_info_list set " + change); // a colleague is quicker
        return box(caption, text, icon, buttons, usual);
    };
    // The changes add up, one per round, so the final audit books 李四, 粤B2 and 900 together.
    for (const char* const each : {"车牌号 = '粤B2'", "客户编码 = 'QXKH-2', 客户名称 = '李四'", "合计金额 = 900"}) {
        change = each;
        EXPECT_EQ(audit(list), "该单刚刚被其他用户修改，请核对后再审核。") << each;
    }
    Hooks::messageBox = box;
    EXPECT_EQ(count(items), 0);
    EXPECT_EQ(audit(list), "已审核成功");
    EXPECT_EQ(row(items, "kh khcode cp ysje"), "李四 QXKH-2 粤B2 900");
}

TEST_F(AgencyList, NothingIsOwedForAnEmptyTotal) {
    // A missing total and a zero are refused alike, with neither the order nor the ledger touched.
    for (const Any& total : {Any(), Any(0)}) {
        business();
        insurance("X1", total);
        EXPECT_EQ(audit(openList()), "该单合计金额为空或为零，不能审核！");
        EXPECT_EQ(state(), "0  ");
        EXPECT_EQ(count(items), 0);
    }
}

TEST_F(AgencyList, AuditingIsDoneWhollyOrNotAtAll) {
    for (const char* const caption : {"审核", "弃审"}) {
        w_car_daiban_baoxian_list* list = nullptr;
        std::string said;
        // Takes preparation, action and a test for success. The preparation makes business and
        // window anew and clears said, so an earlier success can't pass for that of the present
        // attempt. The ending 审核成功 fits the messages of both captions.
        Desk::sweepFailures(
            [&] {
                business();
                insurance("X1", Decimal(100));
                list = &openList();
                if (caption == std::string("弃审"))
                    audit(*list);
                said.clear();
            },
            [&] { said = audit(*list, caption); }, [&] { return said.ends_with("审核成功"); });
    }
}

TEST_F(AgencyList, ShowsAPartOfTheRecords) {
    insurance("X1", 100);
    insurance("X2", 100, "1");
    insurance("X3", 100);
    // The last second of the day: 今天 has to reach to the end of the day and not only to now.
    execute("update Car_daiban_baoxian_info_list set 代办时间 = '2017-01-06 23:59:59' where 业务编号 = 'X3'");
    auto& list = openList();
    for (const auto& [caption, shown] :
         {std::pair("未审核", "X1X3"), {"已审核", "X2"}, {"今天", "X3"}, {"全部", "X1X2X3"}}) {
        Desk::chooseFromMenu(caption);
        press(list, "过滤");
        std::string numbers;
        for (long row = 1; row <= list.dw_main.RowCount(); ++row)
            numbers += list.dw_main.GetItemString(row, "业务编号").text().toStdString();
        EXPECT_EQ(numbers, shown) << caption;
    }
    // Without X2 the filter for audited orders finds nothing, and the buttons below meet an empty
    // list.
    execute("delete from Car_daiban_baoxian_info_list where 是否审核 = '1'");
    list.dw_main.Retrieve();
    Desk::answer(1);
    Desk::chooseFromMenu("已审核");
    press(list, "过滤");
    EXPECT_EQ(Desk::lastBox().text, "此范围内无统计数据！");
    EXPECT_FALSE(openWindow("w_message"));
    EXPECT_EQ(refusal(list, "打印"), "无打印数据");
    EXPECT_EQ(refusal(list, "弃审"), "无数据，不能反审核！");
    EXPECT_EQ(refusal(list, "审核"), "无数据，不能审核！");
    EXPECT_EQ(refusal(list, "修改"), "无数据，不能修改！");
}

TEST_F(AgencyList, OpensCardsAndReadsAgain) {
    insurance("X1", 100);
    insurance("X2", 100);
    auto& list = openList();
    Desk::clickCell(list.dw_main, 2, "业务编号");
    const auto onCard = [](const std::function<void(w_agency_card&)>& steps) {
        Desk::inNextWindow([=](Window& window) { steps(static_cast<w_agency_card&>(window)); });
    };
    onCard([](w_agency_card& card) {
        Desk::enter(card.dw_1, 1, "品牌", "丰田");
        save(card);
        // Saving an existing order closes the card; a new one, further below, leaves it open and
        // needs cb_exit.
        EXPECT_TRUE(card.isClosed());
    });
    press(list, "修改");
    EXPECT_EQ(list.dw_main.GetRow(), 2);
    EXPECT_EQ(list.dw_main.GetItemString(2, "品牌").text(), "丰田");
    onCard([](w_agency_card& card) {
        EXPECT_EQ(card.is_flag.text(), "BROW");
        EXPECT_EQ(item(card, "业务编号"), "X2");
        Desk::click(card.cb_exit);
    });
    Desk::doubleClickCell(list.dw_main, 2, "业务编号");
    onCard([](w_agency_card& card) {
        pickCustomer(card);
        save(card);
        Desk::click(card.cb_exit);
    });
    press(list, "新增");
    EXPECT_EQ(list.dw_main.RowCount(), 3);
    Desk::chooseFromMenu("未审核");
    press(list, "过滤");
    // The chosen filter is printed on the page as its range.
    Desk::inNextWindow([](Window& preview) {
        EXPECT_TRUE(Pages(static_cast<w_printtool&>(preview).dw_report).text(1).contains("统计范围：未审核\n"));
    });
    press(list, "打印");
}
} // namespace

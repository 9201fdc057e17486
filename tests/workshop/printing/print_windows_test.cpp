/*
 * Opens the print windows with a str_print, works them by mouse and keyboard through Desk, and
 * checks the layout shown, the text of the printed pages and what is left in the database. A test
 * stores its rows, fills a str_print (often with workOrder) and hands its steps to inWindow, which
 * runs them inside the opened window; printed does the same once more for the dialog behind the
 * print button. The layout for a kind of document, named by retrieve5, is kept in sys_item and
 * outlasts the window. Tests that need the caller's own layout therefore empty that table between
 * openings.
 */
#include "common/globals.h"
#include "common/structures.h"
#include "groundwork/dialogs/win_report_print.h"
#include "runtime/print/preview.h"
#include "tests/support/office.h"
#include "workshop/printing/win_report_choose_ckdj.h"

// Documents on their way to paper, as the clerk sees them.
class PrintWindows : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        // The letterhead that the statement has to show.
        execute("update fb_khzl set zgs = '远行集团', dz = '车陂路 88 号'");
        // The bills compare this zje of 80 with the sum of their lines; what is missing counts as
        // discount.
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, cp, cz, djzt, zje) "
                "values ('WX1', '粤A12345', '宋佳', '完工未结算', 80)");
    }

    // The argument sets just the layout to begin with. The choices offered stay the same: two have
    // a name, and dw_object2 has none, so it must not appear in the list.
    static str_print workOrder(const char* layout = "dw_repair_check_wtd_print1") {
        str_print print;
        print.dw_object = layout;
        print.retrieve1 = "WX1";
        print.retrieve5 = "wtd";
        print.name = "维修委托单";
        print.dw_object1 = "dw_repair_check_wtd_print1";
        print.name1 = "委托单";
        print.dw_object2 = "r_wtd_print4"; // nothing to choose by
        print.dw_object13 = "r_wtd_print4";
        print.name13 = "车间施工单";
        return print;
    }

    // The steps have to be handed over before the window opens, since they have run by the time
    // OpenWithParm returns. That is why they may capture the caller's local variables by
    // reference. A window of another class makes the dynamic_cast throw.
    static void inWindow(const char* name, const str_print& print, const std::function<void(win_report&)>& steps) {
        Desk::inNextWindow([&](Window& window) { steps(dynamic_cast<win_report&>(window)); });
        OpenWithParm(name, print);
    }
    static void press(win_report& window, const char* button) {
        Desk::clickObject(window.dw_contral, QString("button_") + button);
    }
    // Presses print and confirms; the text of all pages.
    static QString printed(win_report& window) {
        // Desk keeps the pages of earlier print jobs as well, so the result starts behind those
        // already there.
        const int before = int(Desk::printedPages().size());
        Desk::inNextWindow([](Window& dialog) {
            Desk::answer(1);
            Desk::press(dialog, Qt::Key_Return);
        });
        press(window, "print");
        return Desk::printedPages().mid(before).join('\n');
    }
    static QString page(const char* layout) { // of the work order
        QString text;
        inWindow("win_report_choose_ckdj", workOrder(layout), [&](win_report& window) { text = printed(window); });
        // Opening a work order leaves a row for its kind in sys_item. If it stayed, the next call
        // would show the remembered layout and not the one asked for.
        execute("delete from sys_item");
        return text;
    }
    // The entry is the number of presses on the down key after the list is opened; with the two
    // choices of workOrder, 2 ends on r_wtd_print4.
    static void chooseLayout(win_report& window, int entry) {
        Desk::clickCell(window.dw_contral, 1, "id_template");
        for (int n = 0; n < entry; ++n)
            Desk::press(window.dw_contral, Qt::Key_Down);
        Desk::press(window.dw_contral, Qt::Key_Return);
    }
    // The kind is what the document was opened with as retrieve5, such as wtd.
    static QString remembered(const char* kind) {
        return value("select memo from sys_item where item_id = ?", {kind}).toString().text();
    }
};

TEST_F(PrintWindows, StatementGoesToPaperUnderTheLetterhead) {
    execute("insert into HY_qxqp_cw_ys_jsd (po_no, kh_name) values ('A1', '星光公司')");
    // Five lines of 100.10 make the total of 500.50 looked for below.
    for (int line = 1; line <= 5; ++line)
        execute("insert into HY_qxqp_repair_ysjsd_detail (po_no, yw_code, bcsk) values ('A1', ?, ?)",
                {"XS" + QString::number(line), Decimal("100.10")});
    str_print print;
    print.dw_object = "dw_car_repair_cw_ysjsd_print";
    print.retrieve1 = "A1";
    print.retrieve5 = "khjsd";
    print.name = "客户结算单";
    inWindow("win_report_choose_ckdj", print, [](win_report& window) {
        EXPECT_EQ(window.Title(), "打印-[客户结算单]");
        EXPECT_EQ(window.Width(), Units::screenAt({}).width());
        EXPECT_EQ(window.Height(), Units::screenAt({}).height());
        EXPECT_EQ(window.dw_report.RowCount(), 5);
        const QString page = printed(window);
        for (const char* text : {"星光公司", "XS5", "500.50", "远行集团", "车陂路 88 号"})
            EXPECT_TRUE(page.contains(text)) << text;
        EXPECT_EQ(window.dw_contral.Describe("t_pagecounts.text").text(), "共 1 页");
        // The file dialog is answered without a name. The window has to survive that and still
        // close by its button.
        Desk::answerFile("");
        press(window, "export");
        press(window, "close");
        EXPECT_TRUE(window.isClosed());
    });
    // This document offers no choice of layouts, so there is nothing to remember.
    EXPECT_EQ(count("sys_item"), 0);
}

TEST_F(PrintWindows, BillListsEachItemOnceAndNamesTheDiscount) {
    // The same item at the same price, stored twice with different states because two teams share
    // it. The customer pays the 60 once.
    for (const char* const state : {"1", "多次派工"})
        execute("insert into HY_qxqp_wtd_repair_xiangmu (yw_code, xlxm, ssje, zt) values ('WX1', '钣金喷漆', 60, ?)",
                {state});
    execute("insert into hy_qxqp_car_repair_part (yw_code, pjmc, je) values ('WX1', '机油', 25.5)");
    const QString bill = page("dw_repair_check_jsd_print5");
    EXPECT_EQ(bill.count("钣金喷漆"), 1);
    EXPECT_TRUE(bill.contains("优惠： 5.50")) << bill.toStdString(); // 60 + 25.5 - 80
    EXPECT_TRUE(bill.contains("打印日期：2017-01-06"));
    EXPECT_EQ(page("dw_repair_check_pgd_report_print1").count("钣金喷漆"), 2) << "both teams have it to do";
    // 85.5 is exactly the sum of the lines. 85.4996 falls short by 0.0004, which would print as a
    // discount of 0.00, so the line has to be left out there too.
    for (const char* const total : {"85.5", "85.4996"}) {
        execute("update HY_qxqp_wtd_repair_main set zje = ?", {Decimal(total)});
        EXPECT_FALSE(page("dw_repair_check_jsd_print5").contains("优惠")) << total;
    }
}

// Also with what another document of this number was granted, or one that isn't booked yet
TEST_F(PrintWindows, BillsTakeOffWhatWasGrantedAtThePayment) {
    // The part costs as much as the order's zje, 80, so this bill has no discount of its own and
    // shows just what was granted at the payment.
    execute("insert into hy_qxqp_car_repair_part (yw_code, pjmc, je) values ('WX1', '机油', 80)");
    // Sale and purchase carry the number WX1 as well, because workOrder asks for it whatever the
    // layout.
    execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, zje) values ('WX1', 200)");
    execute("insert into qp_danju_mx (yw_code, lb, pjmc, sl, dj) values ('WX1', 'xs', '轮胎', 1, 150), "
            "('WX1', 'xs', '轮胎', 1, 50)");
    // In this table zt holds the kind of document and by_1 whether it is settled. The repair bill
    // may take just the 12: the 30 belongs to the sale, the 1 isn't settled and the 2 is another
    // order's. So 80 - 12 = 68, and for the sale 200 - 30 = 170.
    execute(
        "insert into HY_qxqp_repair_jiesuan_main (yw_code, zt, by_1, by_3) values "
        "('WX1', 'jsd', '付讫', 12), ('WX1', 'xs', '已付清', 30), ('WX1', 'jsd', null, 1), ('WX2', 'jsd', '付讫', 2)");
    execute("insert into qp_jhdmain (yw_code, jhd_id, zje) values ('WX1', 'JH1', 200)");
    execute("insert into qp_jhdmx (yw_code, pjmc, sl, dj) values ('WX1', '轮胎', 1, 200)");
    // Here the two columns are the other way round, by_1 for the kind and zt for the state, and
    // the number is the jhd_id. Both amounts of the settled purchase count, 1.2 + 2 = 3.2, which
    // leaves 196.80 of 200. The return, the unsettled row and JH2 stay out.
    execute("insert into HY_qxqp_repair_ruzhang_main (yw_code, by_1, zt, yhje, yfyh) values "
            "('JH1', '进货单', '已付清', 1.2, 2), ('JH1', '退货单', '已付清', 0, 30), ('JH1', '进货单', null, 0, 1), "
            "('JH2', '进货单', '已付清', 0, 2)");
    for (const auto& [layout, discount, due] :
         {std::tuple("dw_repair_check_jsd_print5", "优惠： 12.00", "应收合计： 68.00"),
          {"r_xs_mx", "优惠： 30.00", "应收合计： 170.00"},
          {"r_jhd_mx", "优惠： 3.20", "应付合计： 196.80"}}) {
        const QString bill = page(layout);
        EXPECT_TRUE(bill.contains(discount) && bill.contains(due)) << bill.toStdString();
    }
}

TEST_F(PrintWindows, RemarksReachWhoeverSignsOrRepairs) {
    const char* const layouts[] = {"dw_repair_check_wtd_print1", "dw_repair_check_wtd_print5", "r_wtd_print4",
                                   "dw_repair_check_jsd_print5"};
    // Each table has one heading with this word, so counting it counts the tables on the page.
    const auto tables = [](const char* layout) { return page(layout).count("序号"); };
    // Neither another order's remark nor an empty one may bring up the table. What is counted next
    // is thus the page without remarks.
    execute("insert into qx_wtd_bz (yw_code, bz) values ('WX2', '另一单据'), ('WX1', '')");
    std::map<QString, qsizetype> without;
    for (const char* const layout : layouts)
        without[layout] = tables(layout);
    execute("insert into qx_wtd_bz (yw_code, bz) values ('WX1', '旧件交还车主'), ('WX1', '右后门有划痕')");
    for (const char* const layout : layouts) {
        // The numbers start at 1 with the first real remark; the empty one from before takes none.
        EXPECT_TRUE(page(layout).contains("1 旧件交还车主\n2 右后门有划痕")) << page(layout).toStdString();
        // Exactly one more: the remarks share a table, and none of the others may vanish or be
        // repeated.
        EXPECT_EQ(tables(layout), without[layout] + 1) << layout;
    }
}

TEST_F(PrintWindows, RangeIsChosenByTyping) {
    inWindow("win_report_choose_ckdj", workOrder(), [](win_report& window) {
        // Opens the print dialog, runs the steps in it and returns how many pages they sent to the
        // printer. The steps are registered before the button is pressed, as the dialog runs
        // within that press.
        const auto inDialog = [&](const std::function<void(win_report_print&)>& steps) {
            const auto before = Desk::printedPages().size();
            Desk::inNextWindow([&](Window& dialog) { steps(static_cast<win_report_print&>(dialog)); });
            press(window, "print");
            return int(Desk::printedPages().size() - before);
        };
        EXPECT_EQ(inDialog([](win_report_print& dialog) {
                      for (int field = 0; field < 8; ++field)
                          Desk::press(dialog, Qt::Key_Tab);
                      EXPECT_TRUE(dialog.rb_all.Checked()) << "passing through the fields chooses nothing";
                      // Typing a page number is what switches from all pages to a range.
                      Desk::type(dialog.em_from, "2");
                      EXPECT_TRUE(dialog.rb_range.Checked());
                      Desk::type(dialog.em_to, "1");
                      Desk::answer(1);
                      Desk::press(dialog, Qt::Key_Return);
                      EXPECT_EQ(Desk::lastBox().text, "起始页码比结束页码大，请重新填写。");
                      // This empties the end, so the range is page 2 onwards. The document has a
                      // single page, and the message must say so while the dialog stays open for a
                      // correction.
                      Desk::press(dialog.em_to, Qt::Key_Backspace);
                      Desk::answer(1);
                      Desk::press(dialog, Qt::Key_Return);
                      EXPECT_TRUE(Desk::lastBox().text.contains("共 1 页"));
                      ASSERT_FALSE(dialog.isClosed());
                      // Leaving by Escape prints nothing, hence the 0 expected from this round.
                      Desk::press(dialog, Qt::Key_Escape);
                  }),
                  0);
        EXPECT_EQ(inDialog([](win_report_print& dialog) {
                      // With just the end filled in, the range begins at the first page.
                      Desk::type(dialog.em_to, "1");
                      Desk::answer(1);
                      Desk::press(dialog, Qt::Key_Return);
                      EXPECT_TRUE(dialog.isClosed());
                  }),
                  1);
    });
}

TEST_F(PrintWindows, DocumentsWithoutLinesHaveTheirHead) {
    execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, khmc) values ('E1', '星光公司')");
    execute("insert into qp_danju_main (lb, yw_code, khmc) values ('yyxc', 'E1', '星光公司')");
    // A line of the same number but another lb. A layout that joins by yw_code alone would print
    // it.
    execute("insert into qp_danju_mx (lb, yw_code, pjmc) values ('xsth', 'E1', '另一单据')");
    execute("insert into qp_jhdmain (yw_code, jhd_id, gys) values ('E1', 'E1', '星光公司')");
    execute("insert into HY_qxqp_cw_ys_jsd (po_no, kh_name) values ('E1', '星光公司')");
    // None of these documents has lines of its own, so a layout that starts from the lines would
    // come out blank, without customer or number.
    for (const char* const layout :
         {"r_xs_mx", "r_xs_mx1", "dw_bjd_repair_yyd_print1", "r_jhd_mx", "dw_car_repair_cw_ysjsd_print"}) {
        str_print print;
        print.dw_object = layout;
        print.retrieve1 = "E1";
        inWindow("win_report_choose", print, [&](win_report& window) {
            const QString page = printed(window);
            EXPECT_TRUE(page.contains("星光公司") && page.contains("E1")) << layout;
            EXPECT_FALSE(page.contains("另一单据")) << layout;
        });
    }
}

TEST_F(PrintWindows, ChosenLayoutIsRemembered) {
    for (const char* const name : {"win_report_choose_ckdj", "win_report_choose"}) {
        SCOPED_TRACE(name);
        // Both windows read the same row for a kind, so the choice made in the first would decide
        // what the second opens with.
        execute("delete from sys_item");
        inWindow(name, workOrder(), [](win_report& window) {
            EXPECT_EQ(window.dw_report.dataObject(), "dw_repair_check_wtd_print1");
            // Two of three: the layout without a name isn't offered.
            EXPECT_EQ(window.dw_contral.child("id_template")->RowCount(), 2);
            chooseLayout(window, 2);
            EXPECT_EQ(window.dw_report.dataObject(), "r_wtd_print4");
            // The new layout has its rows at once, without a press on retrieve.
            EXPECT_EQ(window.dw_report.GetItemString(1, "cp").text(), "粤A12345");
            // The choice is committed as it is made. An open transaction would keep its locks for
            // as long as the clerk looks at the preview.
            EXPECT_FALSE(sqlca.inTransaction());
        });
        EXPECT_EQ(remembered("wtd"), "r_wtd_print4");
        inWindow(name, workOrder(), [](win_report& window) {
            EXPECT_EQ(window.dw_report.dataObject(), "r_wtd_print4");
            EXPECT_EQ(window.dw_report.RowCount(), 1);
            const Layout& panel = std::as_const(window.dw_contral).layout();
            // The list shows the name of the remembered layout, not its technical one.
            EXPECT_EQ(window.dw_contral.displayText(1, *panel.find("id_template")), "车间施工单");
        });
    }
}

TEST_F(PrintWindows, AChoiceThatIsNotRememberedKeepsNobodyFromPrinting) {
    for (const char* const name : {"win_report_choose_ckdj", "win_report_choose"}) {
        SCOPED_TRACE(name);
        // This first failure strikes at the opening, when the layout is stored for the kind. The
        // clerk sees a message, the transaction is ended, and the document prints all the same.
        Desk::failWrite("commit");
        Desk::answer(1);
        inWindow(name, workOrder(), [](win_report& window) {
            EXPECT_FALSE(sqlca.inTransaction());
            EXPECT_TRUE(printed(window).contains("粤A12345"));
            execute("insert into sys_item (item_id, memo) values ('wtd', '')");
            // The second failure strikes at the choice. The layout still has to change on screen
            // and get its rows; just the memory of it is lost, as the empty memo shows afterwards.
            Desk::failWrite("commit");
            Desk::answer(1);
            chooseLayout(window, 2);
            EXPECT_FALSE(sqlca.inTransaction());
            EXPECT_EQ(window.dw_report.GetItemString(1, "cp").text(), "粤A12345");
        });
        EXPECT_EQ(remembered("wtd"), "");
        execute("delete from sys_item");
    }
}

TEST_F(PrintWindows, LayoutThatNoLongerExistsGivesWayToTheCallers) {
    // A remembered layout may have gone since. The window then falls back on the one the caller
    // names, without asking.
    execute("insert into sys_item (item_id, memo) values ('wtd', 'dw_withdrawn')");
    inWindow("win_report_choose_ckdj", workOrder(),
             [](win_report& window) { EXPECT_EQ(window.dw_report.dataObject(), "dw_repair_check_wtd_print1"); });

    auto print = workOrder("dw_withdrawn");
    // The row has to go, or the caller's bad layout wouldn't be tried.
    execute("delete from sys_item");
    Desk::answer(1); // there is no such layout
    inWindow("win_report_choose", print, [](win_report& window) {
        // With nothing to show the window stays open, and the clerk can still pick a layout that
        // exists, which is then remembered as usual.
        EXPECT_TRUE(window.dw_report.dataObject().isEmpty());
        chooseLayout(window, 2);
    });
    EXPECT_EQ(remembered("wtd"), "r_wtd_print4");
}

TEST_F(PrintWindows, DefaultsTakeEffectFromTheSecondDocument) {
    auto print = workOrder("r_wtd_print4");
    print.retrieve5 = "pgd";
    // Both rounds pass the same str_print and sys_item isn't emptied between them. The first shows
    // the caller's layout and leaves a row for pgd; from that row on, the default for this kind
    // wins.
    for (const char* const shown : {"r_wtd_print4", "dw_repair_check_pgd_report_print1"})
        inWindow("win_report_choose", print,
                 [&](win_report& window) { EXPECT_EQ(window.dw_report.dataObject(), shown); });

    // Changes the row the openings above have left; without it the update would touch nothing. A
    // remembered r_xs_mx1 opens as r_xs_mx.
    execute("update sys_item set memo = 'r_xs_mx1'");
    inWindow("win_report_choose", print,
             [](win_report& window) { EXPECT_EQ(window.dw_report.dataObject(), "r_xs_mx"); });
}

TEST_F(PrintWindows, PrePrintedPaperFollowsTheLines) {
    // Lines on the document and the paper size expected for them. The two windows have different
    // steps, for instance 13 lines give 15 in one and 30 in the other. No lines, or 34, give 0 in
    // both tables, where they are listed.
    const struct {
        const char* window;
        int lines, paper;
    } cases[] = {
        {"win_report_choose", 1, 27},       {"win_report_choose", 7, 34},       {"win_report_choose", 13, 15},
        {"win_report_choose", 33, 9},       {"win_report_choose", 34, 0},       {"win_report_choose", 0, 0},
        {"win_report_choose_ckdj", 7, 28},  {"win_report_choose_ckdj", 12, 34}, {"win_report_choose_ckdj", 13, 30},
        {"win_report_choose_ckdj", 23, 15}, {"win_report_choose_ckdj", 34, 0},
    };
    const auto paper = [](win_report& window) {
        return window.dw_report.Describe("datawindow.print.margin.left datawindow.print.paper.size").text();
    };
    QString own;
    // Measured first, before the row with fs exists and before a layout is chosen, to show that
    // the margin of 110 below isn't simply the layout's own.
    inWindow("win_report_choose", workOrder(), [&](win_report& window) { own = paper(window); });
    EXPECT_EQ(own, "173\n0");

    execute("insert into BA_qxqp_paigong_type_info (fs) values (6)");
    for (const auto& [name, lines, size] : cases) {
        SCOPED_TRACE(QString("%1, %2 lines").arg(name).arg(lines).toStdString());
        // The windows take the number of lines from this global and not from the report's rows, so
        // it must be set before the opening.
        gi_rowcount = lines;
        inWindow(name, workOrder(), [&](win_report& window) {
            chooseLayout(window, 1);
            EXPECT_EQ(paper(window), "110\n" + QString::number(size));
        });
    }
}

TEST_F(PrintWindows, ConditionMarksStandWhereTheSheetHasThem) {
    // Describe answers the two properties on separate lines, so a place reads like "1200\n300".
    const auto place = [](win_report& window, const char* mark) {
        return window.dw_report.child("dw_ckdj_case")->Describe(QString("%1.x %1.y").arg(mark)).text();
    };
    QString before;
    const auto open = [&](const std::function<void(win_report&)>& steps) {
        inWindow("win_report_choose_ckdj", workOrder("dw_repair_check_wtd_print5"), steps);
        // Opening leaves a row for wtd; without it, each round begins with the layout that holds
        // the marks.
        execute("delete from sys_item");
    };
    // Without a picture the marks stand where the layout puts them. This place is the measure for
    // the cases below.
    open([&](win_report& window) { before = place(window, "cte_1_1"); });

    // The picture is text, one mark to a line: its name, then x and y.
    execute("insert into HY_qxqp_wtd_repair_main_ckdj (yw_code, ckpicture) values ('WX1', ?)",
            {"cte_1_1 1200 300\ncte_5_14 2600 400\n"});
    open([&](win_report& window) {
        EXPECT_EQ(place(window, "cte_1_1"), "1200\n300");
        EXPECT_EQ(place(window, "cte_5_14"), "2600\n400");
        // A mark the picture doesn't name keeps its place.
        EXPECT_EQ(place(window, "cte_1_2"), before);
        execute("update HY_qxqp_wtd_repair_main set cp = '粤A54321'");
        // Retrieving again must bring the new plate number and still leave the marks where the
        // picture has them.
        press(window, "retrieve");
        EXPECT_EQ(window.dw_report.GetItemString(1, "cp").text(), "粤A54321");
        EXPECT_EQ(place(window, "cte_1_1"), "1200\n300");
    });

    // A picture counts as a whole or not at all. In the first case the line for cte_1_1 is good,
    // yet the bad second line keeps it from being moved; the others have a y out of range, a
    // missing number and no readable text.
    for (const char* const damaged :
         {"cte_1_1 1200 300\ncte_6_1 10 10", "cte_1_1 1200 99999", "cte_1_1 12", "\x01\x02"}) {
        execute("update HY_qxqp_wtd_repair_main_ckdj set ckpicture = ?", {damaged});
        open([&](win_report& window) { EXPECT_EQ(place(window, "cte_1_1"), before) << damaged; });
    }
}

TEST_F(PrintWindows, OthersChooseALayoutAndPlaceTheMarks) {
    inWindow("win_report_choose_ckdj", workOrder(), [](win_report& window) {
        auto& chooser = static_cast<win_report_choose_ckdj&>(window);
        // A missing picture is no failure, so callers can't tell it from the result.
        EXPECT_EQ(chooser.of_ckdj_initgeshi("WX1"), 1) << "there is no picture";
        EXPECT_EQ(chooser.of_dwreportretrieve("dw_repair_check_wtd_print5"), 1);
        EXPECT_EQ(chooser.dw_report.RowCount(), 1);
        // Stored after the report was retrieved, so it is the next call that has to read the
        // picture and move the mark.
        execute("insert into HY_qxqp_wtd_repair_main_ckdj (yw_code, ckpicture) values ('WX1', ?)",
                {"cte_1_1 1200 300\n"});
        EXPECT_EQ(chooser.of_ckdj_initgeshi("WX1"), 1);
        EXPECT_EQ(chooser.dw_report.child("dw_ckdj_case")->Describe("cte_1_1.x").text(), "1200");
    });
}

TEST_F(PrintWindows, RowsOnScreenPrintWithoutPurchasePrices) {
    execute("insert into qp_jhdmain (yw_code, jhd_id, gys) values ('1', 'JH1', '恒星')");
    execute("insert into qp_jhdmx (yw_code, pjbm, sl, dj, je) values ('1', 'P1', 3, 41.5, 124.5)");
    DataWindow dw_1(nullptr, "r_jh_history", {0, 0, 2000, 1000});
    dw_1.SetTransObject(sqlca);
    ASSERT_EQ(dw_1.Retrieve("P1"), 1);
    str_print print;
    // The report gets its rows from this DataWindow, so no arguments for a retrieve are set.
    print.dw = &dw_1;
    print.dw_object = "r_jh_history";
    print.name = "交易历史";

    for (const bool mayKnow : {true, false}) {
        // Set before the window opens. Without the right, the caption has to go along with the
        // figures: 41.50 is the price and 124.50 the amount for 3.
        pjjj_right = mayKnow;
        inWindow("win_report_bz", print, [&](win_report& window) {
            const QString page = printed(window);
            EXPECT_TRUE(page.contains("恒星"));
            for (const char* const price : {"单价", "41.50", "124.50"})
                EXPECT_EQ(page.contains(price), mayKnow) << price;
        });
    }
    // Printing without the prices must not cost the window on screen its row.
    EXPECT_EQ(dw_1.RowCount(), 1);
}

TEST_F(PrintWindows, WageDetailShowsOneTeam) {
    // The quote and the tilde in the last name would end or alter a filter expression if they were
    // put into it as they are.
    for (const char* const team : {"机修组", "钣喷组", "'怪~组"})
        execute("insert into HY_qxqp_wtd_repair_xiangmu (yw_code, xlxm, xlz, wg_date) values ('WX1', ?, ?, ?)",
                {QString(team) + "的工作", team, QDate(2017, 1, 5)});
    str_print print;
    print.dw_object = "dw_repair_search_psn_gongzi_mingxi";
    print.retrieve1 = "2017-01-01";
    print.retrieve3 = "2017-01-31";
    for (const char* const team : {"机修组", "'怪~组", ""}) {
        print.retrieve5 = team;
        inWindow("win_report_retrieve", print, [&](win_report& window) {
            const QString page = printed(window);
            EXPECT_TRUE(page.contains(QString(team) + "的工作"));
            // An empty team stands for all of them, so this is the one round in which another
            // team's work may show.
            EXPECT_EQ(page.contains("钣喷组"), QString(team).isEmpty());
        });
    }
}

TEST_F(PrintWindows, PartColumnsTakeTheCaptionsOfTheHouse) {
    execute("insert into qp_jhdmain (yw_code) values ('1')");
    execute("insert into qp_jhdmx (yw_code, pjbm) values ('1', 'P1')");
    // SQL doubles the quote; the stored caption is 产'地 and has to arrive with its single quote.
    execute("insert into sys_column (column_c, newname) values ('cd_t', '产''地')");
    // This name would change two properties if it were pasted into a Modify expression. The column
    // must stay visible and by_1_t keep its caption.
    execute("insert into sys_column (column_c, newname) values ('pjbm_t.visible=0 by_1_t', '不行')");
    str_print print;
    print.dw_object = "r_jhd_mx";
    print.retrieve1 = "1";
    print.filter = "peijian";
    inWindow("win_report_retrieve", print, [](win_report& window) {
        EXPECT_EQ(window.dw_report.Describe("cd_t.text").text(), "产'地");
        EXPECT_EQ(window.dw_report.Describe("by_1_t.text pjbm_t.visible").text(), "车型\n1");
    });
}

TEST_F(PrintWindows, PanelZoomsAndTurnsPages) {
    // Enough groups for more than two pages, which turning to page 3 needs.
    for (int line = 0; line < 120; ++line)
        execute("insert into HY_qxqp_wtd_repair_xiangmu (yw_code, xlz, wg_date) values ('WX1', ?, ?)",
                {"组" + QString::number(line), QDate(2017, 1, 5)});
    str_print print;
    print.dw_object = "dw_repair_search_psn_gongzi_huizong";
    print.retrieve1 = "2017-01-01";
    print.retrieve3 = "2017-01-31";
    inWindow("win_report_retrieve", print, [](win_report& window) {
        const Preview& preview = *Preview::of(window.dw_report);
        const int last = preview.count();
        ASSERT_GT(last, 2);
        // Each turn starts from where the one before ended, beginning on page 1, so the order
        // matters.
        const std::pair<const char*, int> turns[] = {
            {"next", 2}, {"next", 3}, {"prev", 2}, {"last", last}, {"first", 1}};
        for (const auto& [button, page] : turns) {
            press(window, button);
            EXPECT_EQ(preview.page(), page) << button;
        }

        // Escape leaves the zoom as it was.
        Desk::inNextWindow([](Window& dialog) { Desk::press(dialog, Qt::Key_Escape); });
        press(window, "zoom");
        EXPECT_EQ(window.dw_report.Describe("datawindow.print.preview.zoom").text(), "100");
        Desk::inNextWindow([](Window& dialog) {
            // The percent sign and the space are accepted as typed.
            Desk::type(dialog, "150 %");
            Desk::press(dialog, Qt::Key_Return);
        });
        press(window, "zoom");
        EXPECT_EQ(window.dw_report.Describe("datawindow.print.preview.zoom").text(), "150");
        press(window, "exit");
        EXPECT_TRUE(window.isClosed());
    });
}

TEST_F(PrintWindows, WorkByKeyboard) {
    for (const char* const name : {"win_report_choose", "win_report_choose_ckdj"})
        inWindow(name, workOrder(), [&](win_report& window) {
            // Presses the key and compares the class of the window it opens. If none opens, the
            // name stays empty and the check fails.
            const auto opens = [&](int key, const char* dialog) {
                QString opened;
                Desk::inNextWindow([&](Window& next) { opened = next.ClassName(); });
                Desk::press(window, key);
                EXPECT_EQ(opened, dialog) << name;
            };
            // Return works straight after the opening, before any button has been reached by
            // keyboard.
            opens(Qt::Key_Return, "win_report_print");
            window.dw_contral.SetFocus();
            // Tab goes on until the panel reports that its buttons are being walked through; the
            // first of them is then the current one.
            while (!window.dw_contral.isWalked())
                Desk::press(window, Qt::Key_Tab);
            Desk::press(window, Qt::Key_Right); // from the first button to the second
            opens(Qt::Key_Return, "w_printsetup");
            Desk::press(window, Qt::Key_Escape);
            EXPECT_TRUE(window.isClosed());
        });
}

TEST_F(PrintWindows, OpeningAndClosingEndWhatIsPending) {
    // Changes no value but leaves a transaction open, which is all the test needs.
    const auto change = [] { sqlca.Execute("update fb_khzl set gs = gs"); };
    // Pending work from before must be ended by the opening, and work begun inside by the closing.
    // Whether it is committed or rolled back isn't checked here.
    change();
    inWindow("win_report_choose", workOrder(), [&](win_report& window) {
        EXPECT_FALSE(sqlca.inTransaction());
        change();
        press(window, "exit");
    });
    EXPECT_FALSE(sqlca.inTransaction());
}

TEST_F(PrintWindows, DatabaseErrorsAreShown) {
    // Writing the remembered layout fails here. The error must come up as a box, and the order
    // still be retrieved.
    Desk::failWrite("sys_item");
    Desk::answer(1);
    inWindow("win_report_choose_ckdj", workOrder(),
             [](win_report& window) { EXPECT_EQ(window.dw_report.RowCount(), 1); });
    EXPECT_EQ(Desk::lastBox().caption, "数据库错误");
}

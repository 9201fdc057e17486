/*
 * Opens the look-up windows for parts and warehouses on stored sales, purchases and stock, and
 * checks what they list, how they close and what they hand back. Windows that stay open beside the
 * work are opened with open() and used through the reference it returns. Those that wait for an
 * answer get their steps through Desk::inNextWindow beforehand, and the test then reads the result
 * from Message.
 */
#include "common/globals.h"
#include "common/structures.h"
#include "runtime/print/pages.h"
#include "runtime/print/preview.h"
#include "tests/support/office.h"
#include "workshop/printing/win_report.h"
#include "workshop/purchasing/w_help_history.h"
#include "workshop/purchasing/w_kcpd_choose.h"
#include "workshop/purchasing/w_part_deals.h"
#include "workshop/purchasing/w_xs_pjsx.h"

#include <QScreen>

class PartLookUps : public Office {
protected:
    // The cast is unchecked, so Class has to fit the name. The window must still be open after
    // settle, and the reference is of no use once it has closed.
    template <class Class>
    static Class& open(const char* name, const Parameter& parameter) {
        OpenWithParm(name, parameter);
        Desk::settle();
        return *static_cast<Class*>(openWindow(name));
    }
    // Each purchase has its day as number and is made in the last second of it, so an end date
    // that stopped at midnight would miss it.
    static void purchases() {
        for (const char* const day : {"2016-12-31", "2017-01-05", "2017-01-06"}) {
            execute("insert into qp_jhdmain (yw_code, zd_date, gys) values (?, ?, '宏达配件')",
                    {day, QString(day) + " 23:59:59"});
            execute("insert into qp_jhdmx (yw_code, pjbm, pjmc, sl, dj, je) values (?, '0001', '刹车片', 2, 3, 6)",
                    {day});
        }
    }
};

TEST_F(PartLookUps, SomethingElseIsSoldInstead) {
    execute("insert into fb_pjsx (pjbm, pjmc, cd, cx, dw) values ('1', '刹车片', '原厂', '轿车', '副')");
    execute("insert into fb_pjsx (pjbm, pjmc, cd, cx, dw) values ('2', '刹车片二', '副厂', '客车', '套')");
    execute("insert into fb_hhj (pjbm, hhjbm, hhjmc) values ('1', '2', '刹车片二')");
    execute("insert into fb_tj (pjbm, tjbm, tjmc) values ('1', '3', '刹车套件')");
    // Returns the five fields joined by spaces, so an empty field still leaves its space. "none"
    // means that the window handed back no st_pjsx at all.
    const auto sell = [](const std::function<void(w_xs_pjsx&)>& steps) -> std::string {
        Desk::inNextWindow([&](Window& window) { steps(static_cast<w_xs_pjsx&>(window)); });
        OpenWithParm("w_xs_pjsx", "1");
        if (!Message.has<st_pjsx>())
            return "none";
        const auto chosen = Message.parm<st_pjsx>();
        return QStringList{chosen.pjbm.text(), chosen.pjmc.text(), chosen.cd.text(), chosen.cx.text(), chosen.dw.text()}
            .join(' ')
            .toStdString();
    };
    EXPECT_EQ(sell([](w_xs_pjsx& w) { Desk::press(w, Qt::Key_Return); }), "2 刹车片二 副厂 客车 套");
    // Part 3 has no entry in fb_pjsx. It comes with code and name alone, and the three empty
    // fields leave three spaces.
    EXPECT_EQ(sell([](w_xs_pjsx& w) { Desk::doubleClickCell(w.dw_3, 1, "fb_tj_tjbm"); }), "3 刹车套件   ");
    // Escape does hand back a part, but an empty one: five empty fields, four spaces.
    EXPECT_EQ(sell([](w_xs_pjsx& w) { Desk::press(w, Qt::Key_Escape); }), "    ");
    EXPECT_EQ(sell([](w_xs_pjsx& w) {
                  // The filter dialog takes the activation from the window. That must not end it,
                  // unlike the switch to nothing in the last case.
                  Desk::inNextWindow([](Window& filter) { Desk::closeBox(filter); });
                  w.dw_2.TriggerEvent("pfc_filterdlg");
                  Desk::press(w, Qt::Key_Return);
              }),
              "2 刹车片二 副厂 客车 套");
    EXPECT_EQ(sell([](w_xs_pjsx&) { Desk::activate(nullptr); }), "none");
}

TEST_F(PartLookUps, TheLatestFifteenSalesUntilSomethingElseIsUsed) {
    // Twenty sales, XS10 to XS29, one a day. The latest fifteen are XS29 down to XS15.
    for (int sale = 10; sale < 30; ++sale) {
        const QString number = "XS" + QString::number(sale);
        execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, rq, khmc) values (?, ?, '宋佳')",
                {number, "2016-12-" + QString::number(sale)});
        execute("insert into qp_danju_mx (lb, yw_code, pjbm, sl) values ('xs', ?, '0001', 1)", {number});
    }
    const st_jyls deal{.khmc = "宋佳", .pjbm = "0001", .pjmc = "刹车片"};
    auto& sales = open<w_part_deals>("w_xs_jyls", deal);
    EXPECT_EQ(sales.dw_1.RowCount(), 15);
    EXPECT_EQ(sales.dw_1.GetItemString(1, "yw_code").text(), "XS29");
    // Sorting puts XS15 first and not XS10: it orders the fifteen rows there are and fetches no
    // older ones.
    Desk::clickHeading(sales.dw_1, "yw_code");
    EXPECT_EQ(sales.dw_1.GetItemString(1, "yw_code").text(), "XS15");
    Desk::press(sales, Qt::Key_Escape);
    EXPECT_FALSE(openWindow("w_xs_jyls"));

    purchases();
    execute("update qp_jhdmx set pjmc = '刹车皮' where yw_code = '2016-12-31'"); // its name was corrected since
    // All three are found by the part's code, although one has another name by now.
    EXPECT_EQ(open<w_part_deals>("w_xs_jhls", deal).dw_1.RowCount(), 3);
    Desk::activate(nullptr);
    EXPECT_FALSE(openWindow("w_xs_jhls"));
}

TEST_F(PartLookUps, OpenOnTheScreenThatIsWorkedOn) {
    auto& history = open<w_help_history>("w_help_history", str_kccx{.sp_code = "0001", .history = 1});
    // With a single screen this is the same one, and the test then says little.
    const QRect other = QGuiApplication::screens().last()->availableGeometry();
    history.Move(Units::x(other.x() + 20), 100);
    auto& sales = open<w_part_deals>("w_xs_jyls", st_jyls{.khmc = "宋佳", .pjbm = "0001"});
    EXPECT_TRUE(other.contains(sales.geometry()));
}

TEST_F(PartLookUps, WhatACustomerPaidIsNoSecretPurchasePricesAre) {
    pjjj_right = false;
    const st_jyls deal{.khmc = "宋佳", .pjbm = "0001", .pjmc = "刹车片"};
    // Describe answers "!" for a column that isn't there, so the purchase amount is taken out of
    // the window, not merely hidden.
    for (const auto& [window, shown] : {std::pair("w_xs_jyls", "1"), {"w_xs_jhls", "!"}})
        EXPECT_EQ(open<w_part_deals>(window, deal).dw_1.Describe("je.visible").text(), shown);
}

TEST_F(PartLookUps, AHistoryIsPrintedAsItIsShown) {
    purchases();
    auto& history = open<w_help_history>("w_help_history", str_kccx{.sp_code = "0001", .history = 1});
    EXPECT_EQ(history.dw_1.RowCount(), 3);
    EXPECT_GT(history.WorkSpaceWidth(), 2500); // though dialogs are smaller
    EXPECT_GT(history.dw_1.Width(), history.WorkSpaceWidth() - 50);
    Desk::click(history.cb_2);
    EXPECT_EQ(history.dw_1.RowCount(), 3) << "no date, no limit";
    // Of the three purchases just the one of January 5 lies in this range, and at 23:59:59 it does
    // so only because the last day counts in full.
    history.uo_1.date(Date(2017, 1, 1));
    history.uo_2.date(Date(2017, 1, 5));
    Desk::click(history.cb_2);
    ASSERT_EQ(history.dw_1.RowCount(), 1);
    // Registered before the click, as the preview opens within it. The paper has the one row on
    // screen and names the range it was limited to.
    Desk::inNextWindow([](Window& preview) {
        EXPECT_EQ(preview.Title(), "打印-[交易历史]");
        DataWindow& paper = static_cast<win_report&>(preview).dw_report;
        EXPECT_EQ(paper.RowCount(), 1);
        EXPECT_TRUE(Pages(paper).text(1).contains("统计范围：日期 2017-01-01 至 2017-01-05\n"));
    });
    Desk::click(history.cb_3);
    // The earlier start adds December 31; January 6 stays behind the end date.
    history.uo_1.date(Date(2016, 1, 1));
    Desk::click(history.cb_2);
    EXPECT_EQ(history.dw_1.RowCount(), 2);
    // The next window has the same name, and open() looks it up by that.
    Close(history);
    auto& empty = open<w_help_history>("w_help_history", str_kccx{.sp_code = "0002", .history = 1});
    // A part without purchases still shows its code in the head.
    EXPECT_TRUE(Pages(empty.dw_1).text(1).contains("配件编码：0002"));
}

TEST_F(PartLookUps, WarehousesAreChosenByMouseOrKeyboard) {
    for (const char* const name : {"主仓库", "O'Neil", "前台"})
        execute("insert into BA_qxqp_cangku_info (仓库号, mc) values (?, ?)", {name, name});
    execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, ck) values ('1', 'O''Neil')");
    execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, ck) values ('2', '旧仓库')"); // by its former name
    Desk::inNextWindow([](Window& window) {
        auto& w = static_cast<w_kcpd_choose&>(window);
        // A warehouse that occurs just in the stock is listed too, after the registered ones.
        EXPECT_EQ(w.dw_1.GetItemString(w.dw_1.RowCount(), "mc").text(), "旧仓库");
        // Space and click both switch a row over. The first row, the second and the third are
        // chosen in turn, then Space takes the third back, which leaves two.
        Desk::press(w, Qt::Key_Space);
        Desk::clickCell(w.dw_1, 2, "mc");
        Desk::clickCell(w.dw_1, 3, "mc");
        Desk::press(w, Qt::Key_Space);
        Desk::press(w, Qt::Key_Return);
    });
    Open("w_kcpd_choose");
    DataStore stock("d_kc_list");
    stock.SetTransObject(sqlca);
    stock.Retrieve();
    // The result is a filter expression, tried here on the stock itself. It has to hold with the
    // quote in O'Neil.
    EXPECT_EQ(stock.Find(Message.StringParm, 1, 1), 1) << Message.StringParm.text().toStdString();
    EXPECT_EQ(Message.StringParm.text().count("ck ="), 2);
    Desk::inNextWindow([](Window& window) { Desk::press(window, Qt::Key_Escape); });
    Open("w_kcpd_choose");
    // An empty expression tells the caller that nothing was chosen.
    EXPECT_TRUE(Message.StringParm == "") << "cancelled";
}

TEST_F(PartLookUps, AnyKeyEndsAMessage) {
    auto& strip = open<Window>("w_message_free", "请稍候");
    EXPECT_EQ(strip.findChild<StaticText*>()->Text(), "请稍候");
    // A letter will do; it needn't be Return or Escape.
    Desk::press(strip, Qt::Key_A);
    EXPECT_FALSE(openWindow("w_message_free"));
}

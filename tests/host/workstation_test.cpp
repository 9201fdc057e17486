/*
 * Plays a clerk whose workstation shares a server with others, while that server fails at chosen
 * statements: by a deadlock, or by carrying out a commit and losing its answer. After a lost
 * answer the clerk can't know whether the save took place, and the tests see to it that it is
 * neither repeated nor passed over in silence. They set the mishap, drive the windows, bring the
 * server back and compare message boxes, fields and stored rows. Answers to boxes are queued
 * before the action that shows them, so their number and order have to fit the boxes that come.
 */
#include "catalog/items/w_basic_cars_part_info_add.h"
#include "catalog/items/w_category_editor.h"
#include "catalog/partners/w_partner_card.h"
#include "host/login/staff.h"
#include "host/login/w_account.h"
#include "tests/support/office.h"
#include "workshop/purchasing/w_jhd_main.h"
#include "workshop/receipts/w_fk.h"
#include "workshop/repair/paymentnote.h"
#include "workshop/repair/w_jsd_main.h"

#include <algorithm>

// A workstation and the server it shares with others.
class Workstation : public Office {
protected:
    void SetUp() override {
        // Set ahead of Office::SetUp, and put back only after Office::TearDown, so that both run
        // with the server chosen.
        onServer = true;
        Office::SetUp();
    }
    void TearDown() override {
        Office::TearDown();
        onServer = qEnvironmentVariableIsSet("OFFICE_ON_SERVER");
    }

    // The next statement with this text
    static void strike(const QString& text, const TestServer::Mishap& mishap) {
        // struck lives in the handler itself: the first statement that contains text gets the
        // mishap, later ones pass, so a second try can succeed.
        server->mishap = [=, struck = false](const QString& sql) mutable {
            return struck || !sql.contains(text) ? TestServer::Mishap() : (struck = true, mishap);
        };
    }
    static void loseTheServer() { // with its answer to the next commit
        // Statements pass until the commit, which is carried out although its answer is lost. From
        // then on refuses stays true, and the server is away until comeBack.
        server->mishap = [](const QString& sql) {
            const bool last = sql == "commit transaction";
            server->refuses = server->refuses || last;
            return last ? TestServer::Mishap{TestServer::Mishap::After} : TestServer::Mishap();
        };
    }
    static void comeBack() {
        // Both have to go: with the mishap still in place the next commit would lose its answer
        // again.
        server->refuses = false;
        server->mishap = {};
    }
    // The clerk doesn't wait for the answer, and is told that nobody knows yet.
    static void withoutAnswer(const std::function<void()>& save) {
        loseTheServer();
        // Both boxes open inside save, so the answers are queued first: 2 stops the waiting, 1
        // closes the notice.
        Desk::answer(2);
        Desk::answer(1);
        save();
    }
    static bool wasTold(const QString& text) {
        return std::ranges::any_of(Desk::boxes(), [&](const Desk::Box& box) { return box.text == text; });
    }
    static void pay(const std::function<void(w_fk&)>& steps) {
        st_fk sale;
        sale.khmc = "赵六";
        sale.yw_code = "D1701060001";
        sale.zje = 100;
        // The steps have to be registered before OpenWithParm, which brings up the dialog they
        // work in. They start from 60 entered as cash for a sale of 100.
        Desk::inNextWindow([&](Window& window) {
            auto& w = static_cast<w_fk&>(window);
            Desk::type(w, "60");
            w.dw_1.SetItem(1, "rzfangshi", "现金");
            steps(w);
        });
        OpenWithParm("w_jsxs_fk", sale);
    }
};

TEST_F(Workstation, ACardThatCannotBeReadIsNotGone) {
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz) values ('K1', '王五')");
    strike("from BA_qxqp_repair_repaircustomer_info", TestServer::deadlock());
    Desk::answer(1);
    OpenWithParm("w_basic_customer_info_list_weihu_add", str_bw_open{"MODI", "K1", "", nullptr});
    EXPECT_EQ(Desk::lastBox().text, "这条记录没有读出来，请再打开一次。");
}

TEST_F(Workstation, ComesInAfterADeadlock) {
    execute("insert into qx_user (user_code, operid, fopername) values ('wangf', '07', '王芳')");
    Staff::setPassword("wangf", "geheim1");
    // Set after the password, so that statements of the preparation can't use up the one mishap.
    strike("from qx_user", TestServer::deadlock());
    Desk::inNextWindow([](Window& window) {
        auto& dialog = static_cast<w_account&>(window);
        Desk::type(*dialog.fields[1], "geheim1");
        Desk::answer(1);
        Desk::press(dialog, Qt::Key_Return);
        EXPECT_TRUE(Desk::lastBox().text.contains("请再试一次")) << Desk::lastBox().text.toStdString();
        Desk::press(dialog, Qt::Key_Return);
    });
    OpenWithParm("w_login", "wangf");
    EXPECT_EQ(Message.StringParm.text(), "wangf");
}

// Whether the clerk goes on in the dialog, with another amount, or leaves it
TEST_F(Workstation, BooksAPaymentOnceWhenTheAnswerIsLost) {
    for (const bool goesOn : {true, false}) {
        open();
        pay([=](w_fk& w) {
            withoutAnswer([&] { Desk::click(w.cb_1); });
            EXPECT_TRUE(Desk::lastBox().text.contains("还不知道")) << Desk::lastBox().text.toStdString();
            EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcsk"), 60);
            if (goesOn) {
                comeBack();
                // The 60 is already booked, so this 70 comes too late: the dialog has to say so
                // and must not book again.
                Desk::enter(w.dw_1, 1, "bcsk", "70");
                Desk::answer(1); // the news
                Desk::answer(1); // that 70 isn't booked
            }
            Desk::answer(1);
            Desk::click(goesOn ? w.cb_1 : w.cb_2);
            EXPECT_TRUE(w.isClosed());
        });
        // The caller gets -1 for a payment that is known to be booked, but an empty answer from a
        // dialog left in doubt, even though the 60 is stored.
        EXPECT_EQ(Message.StringParm.text(), goesOn ? "-1" : "");
        if (!goesOn) {
            comeBack();
            Desk::answer(1); // he learns it before he pays again
        }
        EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "bcsk", "yw_code = 'D1701060001'"), "60");
        Desk::settle();
        EXPECT_TRUE(wasTold("现已查明：连接中断前的那次保存是成功的。"));
    }
}

// Also after another try in between, which has reached nobody
TEST_F(Workstation, SaysWhatWasBookedWhenTheAnswerWasLost) {
    // isOther tells whether the form differs at the end from the 60 without discount that was
    // booked; the last case differs in the discount alone.
    const struct {
        const char *paid, *discount;
        bool isOther;
    } cases[] = {{"60", "0", false}, {"70", "0", true}, {"60", "5", true}};
    for (const auto& [paid, discount, isOther] : cases) {
        Desk::finish();
        Desk::start();
        open();
        pay([&](w_fk& w) {
            withoutAnswer([&] { Desk::click(w.cb_1); });
            // The server is still away, so this try with 80 reaches nobody; the save in doubt
            // stays the one of 60.
            Desk::enter(w.dw_1, 1, "bcsk", "80");
            Desk::answer(1);
            Desk::click(w.cb_1);
            comeBack();
            Desk::enter(w.dw_1, 1, "bcsk", paid);
            Desk::enter(w.dw_1, 1, w.form.discount, discount);
            // isOther counts as 1: three boxes are answered when changes were lost, otherwise two.
            for (int box = 0; box < 2 + isOther; ++box)
                Desk::answer(1);
            Desk::click(w.cb_1);
            // The form goes back to what was booked, and 100 less 60 leaves 40 open.
            EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcsk"), 60);
            EXPECT_EQ(w.dw_1.GetItemDecimal(1, w.form.discount), 0);
        });
        EXPECT_EQ(wasTold("入账的是连接中断前输入的 60.00 元，之后的改动没有保存。"), isOther) << paid;
        EXPECT_EQ(Message.StringParm.text(), "-1");
        EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "bcsk bcye"), "60 40");
    }
}

TEST_F(Workstation, GoesOnWithAPaymentThatWasStoredWithoutAnAnswer) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, cz, cp, zje) values ('WX1', '赵六', '粤A1', 100)");
    Open("w_main");
    openPaymentNote("WX1");
    Desk::settle();
    auto& notes = static_cast<w_jsd_main&>(*openWindow("w_jsd_main"));
    const auto press = [&](const QString& button) {
        Desk::clickObject(*notes.findChild<datawin_toolbar*>(), "button_" + button);
    };
    press("new");
    Desk::type(notes.dw_2, "60");
    withoutAnswer([&] { press("save"); });
    comeBack();
    // Here the change counts, unlike in the payment dialog: the note stored with 60 is saved again
    // with 70.
    Desk::enter(notes.dw_2, 1, "bcje", "70");
    Desk::answer(1); // the news
    Desk::answer(1);
    press("save");
    EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
    EXPECT_EQ(row("qx_jsd_fkmx", "bcje"), "70");
}

TEST_F(Workstation, AStoredPartIsntRepeatedByItself) {
    execute("insert into sys_sp_type (sptype, spname, fatherid) values ('0001', '机油', '0000')");
    Desk::inNextWindow([](Window& window) {
        auto& card = static_cast<w_basic_cars_part_info_add&>(window);
        for (const char* const column : {"配件编码", "配件规格", "配件名称"})
            Desk::enter(card.dw_1, 1, column, "P1");
        withoutAnswer([&] { Desk::click(card.cb_save); });
        comeBack();
        Desk::answer(1); // the news
        Desk::answer(2); // not printed
        // The part is stored already, so this click must report success without adding a second
        // row.
        Desk::click(card.cb_save);
        EXPECT_TRUE(Desk::lastBox().text.startsWith("数据保存成功"));
    });
    OpenWithParm("w_basic_cars_part_info_add", str_bw_open{"NEW", "0001", "", nullptr});
    EXPECT_EQ(count("ba_car_partinfo_list"), 1);
}

TEST_F(Workstation, AStoredSupplierKeepsHisCode) {
    QString code;
    Desk::inNextWindow([&](Window& window) {
        auto& card = static_cast<w_partner_card&>(window);
        Desk::enter(card.dw_1, 1, "gys_name", "宏达配件");
        // The code is given before the first save; a second save that drew a new one would show in
        // the comparison at the end.
        code = card.dw_1.GetItemString(1, "gys_type").text();
        withoutAnswer([&] { Desk::click(card.cb_save); });
        comeBack();
        Desk::answer(1); // the news
        Desk::answer(2); // not printed
        Desk::click(card.cb_save);
    });
    OpenWithParm("w_basic_gongyingshang_info_list_add", str_bw_open{"NEW", "", "", nullptr});
    EXPECT_EQ(row("BA_qxqp_repair_gonghuoshang_info", "gys_type"), code.toStdString());
}

TEST_F(Workstation, AStoredCategoryKeepsItsCodeAndItsChildren) {
    Open("w_basic_qxqp_part_fenlei_add");
    Desk::settle();
    auto& editor = static_cast<w_category_editor&>(*openWindow("w_basic_qxqp_part_fenlei_add"));
    const auto press = [&](const char* caption) {
        editor.dw_toolbar.button(caption)->click();
        Desk::settle();
    };
    press("增加分类");
    Desk::type(editor, "油品");
    // With 0001 selected the next category becomes its child, so 机油 ends as 0002 under 0001 while
    // 油品 stays under 0000.
    Desk::clickItem(editor.tv_1, editor.tv_1.find("0001"));
    press("增加分类");
    Desk::type(editor, "机油");
    withoutAnswer([&] { press("保存分类"); });
    comeBack();
    Desk::answer(1); // the news
    Desk::answer(1);
    press("保存分类");
    EXPECT_EQ(row("sys_sp_type", "sptype fatherid", "spname = '油品'"), "0001 0000");
    EXPECT_EQ(row("sys_sp_type", "sptype fatherid", "spname = '机油'"), "0002 0001");
}

TEST_F(Workstation, AReceiptsTotalFollowsItsLinesThoughItCouldntBeReadAnew) {
    execute("insert into qp_jhdmain (yw_code, jhd_id, zd_date, gys, ck, zt, zje) "
            "values ('1', 'JH1', '2017-01-05', '宏达配件', '主仓库', '未入账', 30)");
    execute("insert into qp_jhdmx (yw_code, pjbm, pjmc, cd, sl, dj, je) values ('1', 'P1', '机油', '原厂', 3, 10, 30)");
    Open("w_jhd_main");
    Desk::settle();
    auto& receipts = static_cast<w_jhd_main&>(*openWindow("w_jhd_main"));
    Desk::enter(receipts.dw_2, 1, "sl", "5");
    // Unlike strike, this hits each matching statement until comeBack, so the first save fails
    // even if it tries again.
    server->mishap = [](const QString& sql) {
        return sql.contains("qp_jhdmain") && sql.contains("zje") ? TestServer::deadlock() : TestServer::Mishap();
    };
    Desk::answer(1);
    Desk::press(receipts, Qt::Key_F12);
    EXPECT_EQ(Desk::lastBox().caption, "存盘失败...");
    comeBack();
    // Nothing is typed between the two saves, yet both the line and the total have to reach 5 * 10
    // = 50.
    Desk::press(receipts, Qt::Key_F12);
    EXPECT_EQ(row("qp_jhdmx", "je"), "50");
    EXPECT_EQ(row("qp_jhdmain", "zje"), "50");
}

#include "catalog/items/w_basic_cars_part_info_add.h"
#include "host/login/staff.h"
#include "host/login/w_account.h"
#include "tests/support/office.h"
#include "workshop/receipts/w_fk.h"
#include "workshop/repair/paymentnote.h"
#include "workshop/repair/w_jsd_main.h"

#include <algorithm>

// A workstation and the server it shares with others.
class Workstation : public Office {
protected:
    void SetUp() override {
        onServer = true;
        Office::SetUp();
    }
    void TearDown() override {
        Office::TearDown();
        onServer = qEnvironmentVariableIsSet("OFFICE_ON_SERVER");
    }

    // The next statement with this text
    static void strike(const QString& text, const TestServer::Mishap& mishap) {
        server->mishap = [=, struck = false](const QString& sql) mutable {
            return struck || !sql.contains(text) ? TestServer::Mishap() : (struck = true, mishap);
        };
    }
    static void loseTheServer() { // with its answer to the next commit
        server->mishap = [](const QString& sql) {
            const bool last = sql == "commit transaction";
            server->refuses = server->refuses || last;
            return last ? TestServer::Mishap{TestServer::Mishap::After} : TestServer::Mishap();
        };
    }
    static void comeBack() {
        server->refuses = false;
        server->mishap = {};
    }
    static void pay(const std::function<void(w_fk&)>& steps) {
        st_fk sale;
        sale.khmc = "赵六";
        sale.yw_code = "D1701060001";
        sale.zje = 100;
        Desk::inNextWindow([&](Window& window) {
            auto& w = static_cast<w_fk&>(window);
            Desk::type(w, "60");
            w.dw_1.SetItem(1, "rzfangshi", "现金");
            steps(w);
        });
        OpenWithParm("w_jsxs_fk", sale);
    }
};

TEST_F(Workstation, ComesInAfterADeadlock) {
    execute("insert into qx_user (user_code, operid, fopername) values ('wangf', '07', '王芳')");
    Staff::setPassword("wangf", "geheim1");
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
            loseTheServer();
            Desk::answer(2); // doesn't wait for it
            Desk::answer(1);
            Desk::click(w.cb_1);
            EXPECT_TRUE(Desk::lastBox().text.contains("还不知道")) << Desk::lastBox().text.toStdString();
            EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcsk"), 60);
            if (goesOn) {
                comeBack();
                Desk::enter(w.dw_1, 1, "bcsk", "70");
                Desk::answer(1);
            }
            Desk::answer(1);
            Desk::click(goesOn ? w.cb_1 : w.cb_2);
            EXPECT_TRUE(w.isClosed());
        });
        EXPECT_EQ(Message.StringParm.text(), goesOn ? "-1" : "");
        if (!goesOn) {
            comeBack();
            Desk::answer(1); // he learns it before he pays again
        }
        EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "bcsk", "yw_code = 'D1701060001'"), "60");
        Desk::settle();
        EXPECT_TRUE(std::ranges::any_of(Desk::boxes(), [](const Desk::Box& box) {
            return box.text == "现已查明：连接中断前的那次保存是成功的。";
        }));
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
    loseTheServer();
    Desk::answer(2);
    Desk::answer(1);
    press("save");
    comeBack();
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
        loseTheServer();
        Desk::answer(2);
        Desk::answer(1);
        Desk::click(card.cb_save);
        comeBack();
        Desk::answer(1); // the news
        Desk::answer(2); // not printed
        Desk::click(card.cb_save);
        EXPECT_TRUE(Desk::lastBox().text.startsWith("数据保存成功"));
    });
    OpenWithParm("w_basic_cars_part_info_add", str_bw_open{"NEW", "0001", "", nullptr});
    EXPECT_EQ(count("ba_car_partinfo_list"), 1);
}

#include "host/login/staff.h"
#include "host/login/w_account.h"
#include "tests/support/office.h"
#include "workshop/receipts/w_fk.h"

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

TEST_F(Workstation, BooksAPaymentOnceWhenTheAnswerIsLost) {
    pay([](w_fk& w) {
        server->mishap = [](const QString& sql) {
            const bool last = sql == "commit transaction";
            server->refuses = server->refuses || last;
            return last ? TestServer::Mishap{TestServer::Mishap::After} : TestServer::Mishap();
        };
        Desk::answer(2); // doesn't wait for the server
        Desk::answer(1);
        Desk::click(w.cb_1);
        EXPECT_TRUE(Desk::boxes().first().text.contains("还不知道")) << Desk::boxes().first().text.toStdString();
        EXPECT_TRUE(Desk::lastBox().text.contains("还不知道")) << Desk::lastBox().text.toStdString();
        EXPECT_EQ(w.dw_1.GetItemDecimal(1, "bcsk"), 60);

        server->refuses = false;
        server->mishap = {};
        for (int attempt = 0; attempt < 2; ++attempt) {
            Desk::answer(1);
            Desk::click(w.cb_1);
            EXPECT_TRUE(Desk::lastBox().text.contains("已经入账")) << Desk::lastBox().text.toStdString();
        }
        Desk::answer(1); // the dialog is left
    });
    EXPECT_EQ(row("HY_qxqp_repair_jiesuan_main", "bcsk", "yw_code = 'D1701060001'"), "60");
}

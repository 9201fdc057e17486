/*
 * Two dialogs that set a password: one for the user who is logged in, who must give the present
 * one, and one for the user named by the parameter. Both store it from within objection(), once
 * nothing speaks against it, so closing the dialog means that it is saved.
 */
#include "common/globals.h"
#include "host/login/password.h"
#include "host/login/staff.h"
#include "host/login/w_account.h"

// A new password for oneself, who has to know the old one.
class w_own_password : public w_account {
public:
    w_own_password()
        : w_account("修改密码", gs_opername, "",
                    {{"现在的密码(&O)", true}, {"新密码(&P)", true}, {"再输一次(&R)", true}}, "确定") {}

protected:
    QString objection() override {
        // Set before each check, so that the focus returns to the field it is about.
        wrong = 0;
        if (!Staff::admit(g_ry_code.text(), typed(0)).objection.isEmpty())
            return "现在的密码不对。";
        wrong = 1;
        const QString objected = Password::objection(typed(1), typed(2));
        if (objected.isEmpty())
            Staff::setPassword(g_ry_code.text(), typed(1));
        return objected;
    }
};

// … and for somebody else, whose code is the parameter.
class w_password : public w_account {
public:
    w_password() : w_account("设置密码", "", "", {{"新密码(&P)", true}, {"再输一次(&R)", true}}, "确定") {}

    // The code is heading, target of the change and the dialog's answer at once.
    void open() override { st_heading.Text(answer = Message.StringParm); }

protected:
    QString objection() override {
        const QString objected = Password::objection(typed(0), typed(1));
        if (objected.isEmpty())
            Staff::setPassword(answer.text(), typed(0));
        return objected;
    }
};

static WindowClass<w_own_password> w_own_password_("w_own_password");
static WindowClass<w_password> w_password_("w_password");

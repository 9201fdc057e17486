/*
 * Asks for name, login name and a password typed twice, and creates the first user from them. The
 * checks run in the order of the fields, and the user is added only when none objects.
 */
#include "common/globals.h"
#include "groundwork/f_get_py.h"
#include "host/login/password.h"
#include "host/login/staff.h"
#include "host/login/w_account.h"

#include <QRegularExpression>

// The first start: whoever installs the program becomes its first user. Answers the user's code.
class w_first_user : public w_account {
public:
    w_first_user()
        : w_account("第一次使用", "建立第一个用户", "他可以使用全部功能，以后在“系统 - 用户与权限”中再加入其他人。",
                    {{"姓名(&N)", false, 50}, {"登录名(&U)", false, 20}, {"密码(&P)", true}, {"再输一次(&R)", true}},
                    "开始使用") {
        fields[0]->modified += [this] {
            // Proposes a login name, but never over one already typed. Leading a's go, since
            // objection() refuses names that flagsReceipts accepts: "azs" becomes "zs".
            if (typed(1).isEmpty())
                fields[1]->Text(
                    f_get_py(typed(0).trimmed()).text().toLower().remove(QRegularExpression("^a+|[^a-z0-9]")));
            fields[1]->selectAll();
        };
    }

protected:
    QString objection() override {
        const QString name = typed(0).trimmed(), code = typed(1).trimmed();
        // The id is made later by addFirst, so a valid one is passed here to have only name and
        // code checked.
        QString objected = Staff::objection(name, code, "01");
        wrong = name.isEmpty() ? 0 : 1;
        if (objected.isEmpty() && flagsReceipts(code))
            objected = "登录名以 A 开头的用户只看得到自己标记的进货单，请换一个。";
        if (objected.isEmpty()) {
            objected = Password::objection(typed(2), typed(3));
            wrong = 2;
        }
        if (objected.isEmpty())
            objected = Staff::addFirst(name, code, typed(2));
        answer = code;
        return objected;
    }
};

static WindowClass<w_first_user> w_first_user_("w_first_user");

/*
 * Decides who may log in, keeps the users' passwords and ids in qx_user, and sets the globals for
 * the one who works. Changes go through a posting, and a requirement that fails inside it comes
 * back as the reason. Login calls admit first and passes the code it answers to begin.
 */
#include "host/login/staff.h"

#include "common/enterprise.h"
#include "common/globals.h"
#include "host/login/password.h"
#include "runtime/datawindow/posting.h"
#include "runtime/values/functions.h"

#include <QRegularExpression>

namespace {
const QString userData = "用户资料";

// Documents name their clerk by his id also when he has left.
const std::pair<QString, QString> operids[] = {
    {"qx_user", "operid"},
    {"HY_qxqp_cw_ys_jsd", "czr"},
    {"HY_qxqp_cw_yf_jsd", "czr"},
    {"HY_qxqp_cw_custom_fy", "czr"},
    {"HY_qxqp_cw_custom_ys", "czr"},
    {"HY_qxqp_cw_business_yf", "czr"},
    {"HY_qxqp_cw_business_fy", "czr"},
    {"Car_daiban_baoxian_info_list", "录入人"},
};
} // namespace

Staff::Admission Staff::admit(const QString& user, const QString& password) {
    String code, hash;
    Long disabled;
    // The entry may be a code or a name; what is answered is the code from the table, on which the
    // other functions rely.
    const bool known =
        sqlca.Read(userData, "select user_code, password, tybz from qx_user where user_code = ? or fopername = ?",
                   {user, user}, code, hash, disabled);
    if (known && hash.isEmpty())
        return {{}, "这个用户还没有密码，请管理员在“系统 - 用户与权限”中设置。"};
    // An unknown user and a wrong password get the same answer, so it doesn't tell which names
    // exist.
    if (!known || !Password::matches(password, hash.text()))
        return {{}, "用户或密码不对，请重新输入。"};
    // Comes after the password, so only someone who knows it learns that the user is disabled.
    if (disabled == 1)
        return {{}, "这个用户已停用。"};
    return {code.text(), {}};
}

bool Staff::nobodyHasPassword() {
    Long users;
    sqlca.Read(userData, "select count(*) from qx_user where password <> ''", {}, users);
    return bool(users == 0);
}

QString Staff::addFirst(const QString& name, const QString& code, const QString& password) {
    // Hashing is slow on purpose, so it is done before the posting begins.
    const QString hash = Password::hash(password);
    return post(sqlca,
                [&](Posting& posting) {
                    // Asked again within the posting, since another user may have been added while
                    // the dialog was open.
                    posting.require(nobodyHasPassword(), "已经有用户了，请登录。");
                    posting.execute("insert into qx_user (user_code, operid, fopername, password, pjjj_right) "
                                    "values (?, ?, ?, ?, 1)",
                                    {code, freeOperid(), name, hash});
                })
        .why;
}

static bool isManaged(Posting& posting) {
    Long managers;
    // A row in safe_menu_right takes the window away from the user. Whoever has a password, is not
    // disabled and has no such row for w_users can manage.
    posting.select("select count(*) from qx_user where password <> '' and isnull(tybz, 0) = 0 and not exists "
                   "(select 1 from safe_menu_right where menu_id = 'w_users' and user_id = qx_user.user_code)",
                   {}, managers);
    return bool(managers > 0);
}

void Staff::keepManager(Posting& posting, const std::function<void()>& steps) {
    // Counted before and after the steps. If nobody could manage before, the steps are let
    // through, as they make nothing worse.
    const bool wasManaged = isManaged(posting);
    steps();
    posting.require(!wasManaged || isManaged(posting), "至少要有一个能登录的用户可以使用“用户与权限”。");
}

void Staff::setPassword(const QString& code, const QString& password) {
    const QString hash = Password::hash(password);
    const Posted posted = post(sqlca, [&](Posting& posting) {
        posting.execute("update qx_user set password = ? where user_code = ?", {hash, code});
    });
    if (!posted)
        throw Fault(posted.why);
}

// Codes and ids stand in patterns and document numbers.
QString Staff::objection(const QString& name, const QString& code, const QString& operid) {
    static const QRegularExpression plain("^[A-Za-z0-9]+$");
    if (name.trimmed().isEmpty())
        return "请输入姓名。";
    if (!plain.match(code).hasMatch())
        return "登录名只能由字母和数字组成。";
    if (!plain.match(operid).hasMatch())
        return "单据代号只能由字母和数字组成。";
    return {};
}

QString Staff::freeOperid(qint64 given) {
    // The highest number over all these tables counts. If it is 7 the answer is "08", if it is 120
    // it is "121", as padding never shortens.
    for (const auto& [table, column] : operids) {
        Long highest;
        sqlca.Read(userData, QString("select max(convert(integer, %1)) from %2").arg(column, table), {}, highest);
        if (highest > given)
            given = highest.toInt();
    }
    return QString::number(given + 1).rightJustified(2, '0');
}

void Staff::begin(const QString& code) {
    Long prices, pinyin;
    if (!sqlca.Read(
            userData,
            "select user_code, operid, fopername, organ, pjjj_right, use_pycode from qx_user where user_code = ?",
            {code}, g_ry_code, gs_operid, gs_opername, gs_organ, prices, pinyin))
        throw Fault("没有这个用户：" + code);
    // Any value but 1 leaves the right off.
    pjjj_right = bool(prices == 1);
    use_pycode = int(pinyin.toInt());
    g_dqrq = Today();
    gf_ini();
    gf_gs();
}

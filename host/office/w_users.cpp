/*
 * Maintains the list of users and opens the password and rights windows for the current one.
 * Saving accepts typed text, trims, checks and then posts, and one post carries both the users and
 * the first refusal for new ones. Rights hang on the login name, which is why a stored name may
 * not change and why a new user's name is first cleared of old rights.
 */
#include "host/office/w_users.h"

#include "common/globals.h"
#include "common/rows.h"
#include "groundwork/documents/offersaving.h"
#include "groundwork/lists/unsaved.h"
#include "host/login/staff.h"
#include "runtime/datawindow/posting.h"

static WindowClass<w_users> w_users_("w_users");

w_users::w_users() {
    Title("用户与权限");
    dw_main.setDataObject("d_users");
    dw_toolbar.of_add();
    dw_toolbar.of_add("设置密码", "ue_password", "给这个用户一个新密码");
    dw_toolbar.of_add("选择权限", "ue_rights", "这个用户可以使用哪些功能");
}

void w_users::ue_add() {
    w_base_template_basic::ue_add();
    qint64 highest = 0;
    // Rows not saved yet count too. An empty or non-numeric operid, as in the row just added,
    // converts to 0 and doesn't raise the maximum.
    for (long row = 1; row <= dw_main.RowCount(); ++row)
        highest = std::max(highest, dw_main.GetItemString(row, "operid").text().toLongLong());
    dw_main.SetItem(dw_main.GetRow(), "operid", Staff::freeOperid(highest));
}

void w_users::ue_del() {
    if (dw_main.GetRow() > 0 && dw_main.GetItemString(dw_main.GetRow(), "user_code") == g_ry_code)
        MessageBox("提示", "不能删除自己。");
    else
        w_base_template_basic::ue_del();
}

// Whether the owner takes another name, once he knows.
static bool hidesReceipts(const String& code) {
    // The question appears only for a flagged name, and answering no makes this true, which
    // refuses the row.
    return flagsReceipts(code) &&
           !isYes("提示", "登录名以 A 开头的用户只看得到自己标记的进货单：" + code + "\n\n要用这个登录名吗?");
}

// Stops at the first row that can't be saved and scrolls to it; later rows are not checked until
// the next attempt.
bool w_users::isAcceptable() {
    for (long row = 1; row <= dw_main.RowCount(); ++row) {
        const String code = dw_main.GetItemString(row, "user_code");
        // Later checks overwrite this text, so a changed login name is reported before disabling
        // oneself, and that before the general objection.
        QString objected = Staff::objection(dw_main.GetItemString(row, "fopername").text(), code.text(),
                                            dw_main.GetItemString(row, "operid").text());
        if (code == g_ry_code && dw_main.GetItemNumber(row, "tybz") == 1)
            objected = "不能停用自己。";
        const auto stored = [&](const char* column) {
            return dw_main.GetItemString(row, column, Buffer::Primary, true).text();
        };
        if (!isNew(row) && code.text() != stored("user_code")) // the new user may have the same name only then
            objected = stored("user_code") == g_ry_code.text()
                           ? "登录名不能修改，请改回 " + stored("user_code") + "。"
                           : "登录名不能修改，权限跟随登录名。请改回 " + stored("user_code") + "，把姓名改为“" +
                                 stored("fopername") + "（旧）”并停用，再增加新用户，并为他选择权限。";
        const bool isRefused = !objected.isEmpty();
        if (isRefused)
            MessageBox("提示", objected);
        // The receipts question is asked only of new rows that have no other objection, so nobody
        // confirms a name that is refused anyway.
        if (!isRefused && !(isNew(row) && hidesReceipts(code)))
            continue;
        dw_main.ScrollToRow(row);
        return false;
    }
    return true;
}

// A new user without his withheld right could do everything, so both are stored or neither.
long w_users::ue_save() {
    if (!acceptTyped(dw_main))
        return -1;
    // Trimming comes before the checks, so they judge the names as they will be stored.
    trimNames(dw_main);
    if (!isAcceptable())
        return -1;
    // Nothing to write counts as success, so the result is the same as after a save.
    if (!dw_main.hasChanges())
        return 1;
    const Posted saved = post(sqlca, [this](Posting& posting) {
        Staff::keepManager(posting, [&] {
            for (long row = 1; row <= dw_main.RowCount(); ++row) {
                if (!isNew(row))
                    continue;
                const String code = dw_main.GetItemString(row, "user_code");
                // Rights go by login name, so a reused name would otherwise inherit the old
                // refusals, and the next statement does the same for the exemption.
                posting.tryExecute("delete from safe_menu_right where user_id = ?", {code}); // of a former colleague
                posting.tryExecute("update sys_setting set value = '' where name = 'override_user' and value = ?",
                                   {code});
                posting.execute("insert into safe_menu_right (menu_id, user_id) values ('w_users', ?)", {code});
            }
            posting.save(dw_main);
        });
    });
    MessageBox("提示", saved ? String("数据保存成功！") : "数据保存失败！\n" + saved.why);
    if (saved)
        ue_retrieve(); // also whether they have a password
    else
        tellOutdone(readUnderChanges(dw_main));
    enableSaving(!saved);
    return saved ? 1 : -1;
}

QString w_users::storedUser() {
    const long row = dw_main.GetRow();
    // The row is tested first because the other calls need one. Typed text must be accepted before
    // the status is read, or an edit still in the field would go unnoticed; column 0 asks for the
    // status of the whole row.
    if (row < 1 || !acceptTyped(dw_main) || dw_main.GetItemStatus(row, 0) != NotModified) {
        MessageBox("提示", row < 1 ? "请先选择一个用户。" : "请先保存。");
        return {};
    }
    return dw_main.GetItemString(row, "user_code").text();
}

void w_users::ue_password() {
    const QString user = storedUser();
    if (user.isEmpty())
        return;
    OpenWithParm("w_password", user);
    // The password window answers through the message parameter, and an empty answer leaves the
    // shown state alone.
    if (!Message.StringParm.isEmpty())
        showOnly(dw_main, dw_main.GetRow(), "state", "已设置");
}

void w_users::ue_rights() {
    const QString user = storedUser();
    if (!user.isEmpty())
        OpenWithParm("w_user_rights", user);
}

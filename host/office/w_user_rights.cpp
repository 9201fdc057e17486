/*
 * Shows menus, windows and guarded actions as ticked rows and unticks those that safe_menu_right
 * withholds from one user. The table stores refusals, so a right without a row there is allowed.
 * Opening fills the grid and then resets its status, by which saving later finds the rows to
 * write. The override tick lives outside the grid, as one value in sys_setting, and is compared
 * with its state at opening.
 */
#include "host/office/w_user_rights.h"

#include "common/globals.h"
#include "common/numbers.h"
#include "common/rows.h"
#include "groundwork/documents/offersaving.h"
#include "host/frame/menus.h"
#include "host/login/staff.h"
#include "runtime/datawindow/posting.h"

static WindowClass<w_user_rights> w_user_rights_("w_user_rights");

w_user_rights::w_user_rights() {
    Resize(2110, 2080);
    dw_1.HScrollBar(false);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);
    cb_ok.clicked += [this] {
        if (save())
            Close(*this);
    };
    cb_cancel.clicked += [this] { Close(*this); };
}

void w_user_rights::open() {
    w_public_respone::open();
    user = Message.StringParm.text();
    Title("权限 - " + user);
    st_1.Text("打勾的功能可以使用。修改在下次登录时生效。");

    auto withheld = sqlca.Open("select menu_id from safe_menu_right where user_id = ?", {user});
    sqlca.requireRead("权限");
    dw_1.SetRedraw(false);
    for (const MainMenu& menu : mainMenus()) {
        const QString area = menu.caption.section('(', 0, 0);
        // A menu without a right of its own gets no row for the whole, but its entries are still
        // listed.
        if (!menu.right.isEmpty())
            add(menu.right, area, "整个菜单");
        for (const MenuGroup& group : menu.groups)
            for (const MenuEntry& entry : group.entries)
                if (!entry.window.isEmpty())
                    add(entry.right, area, entry.caption);
    }
    for (const GuardedAction& action : guardedActions())
        add(action.right, "所有窗口", action.caption);

    // The rows start ticked and must all be in the grid by now, since each refusal looks up its
    // row by menu_id.
    for (String right; withheld.Fetch(right);)
        dw_1.SetItem(findRow(dw_1, "menu_id", right), "allowed", 0);
    // Filling the grid marks its rows as changed. Without this reset, closing would offer to save
    // at once and saving would rewrite all rights.
    dw_1.ResetUpdate();
    dw_1.ScrollToRow(1);
    dw_1.SetRedraw(true);

    String exempt;
    sqlca.Read("权限", "select value from sys_setting where name = 'override_user'", {}, exempt);
    overrode = bool(exempt == user);
    cbx_override.Checked(overrode);
}

void w_user_rights::add(const QString& right, const QString& area, const QString& caption) {
    const long row = dw_1.InsertRow(0);
    dw_1.SetItem(row, "menu_id", right);
    dw_1.SetItem(row, "area", area);
    dw_1.SetItem(row, "caption", caption);
    dw_1.SetItem(row, "allowed", 1);
}

long w_user_rights::closequery() {
    // The grid knows nothing of the checkbox, so it is compared separately.
    const bool isChanged = dw_1.hasChanges() || cbx_override.Checked() != overrode;
    return isChanged ? offerSaving([this] { return save(); }) : 0;
}

bool w_user_rights::save() {
    const auto isAllowed = [this](long row) { return bool(dw_1.GetItemNumber(row, "allowed") == 1); };
    // Stops before anything is posted, and just for the user's own rights; w_users can be withheld
    // from somebody else.
    if (user == g_ry_code.text())
        for (long row = 1; row <= dw_1.RowCount(); ++row)
            if (!isAllowed(row) && dw_1.GetItemString(row, "menu_id") == "w_users") {
                MessageBox("提示", "不能取消自己使用“用户与权限”的权利。");
                return false;
            }

    // Only what was changed here, so that two people may work on different rights.
    const Posted saved = post(sqlca, [&](Posting& posting) {
        posting.require(isTaken("qx_user", "user_code", user), "用户 " + user + " 已被其他用户删除。");
        Staff::keepManager(posting, [&] {
            for (long row = 1; row <= dw_1.RowCount(); ++row) {
                if (dw_1.GetItemStatus(row, "allowed") == NotModified)
                    continue;
                const String right = dw_1.GetItemString(row, "menu_id");
                // Deleting first serves both outcomes: an allowed right ends without a row, a
                // withheld one with a single row. A tick removed and put back may find nothing to
                // delete.
                posting.tryExecute("delete from safe_menu_right where menu_id = ? and user_id = ?", {right, user});
                if (!isAllowed(row))
                    posting.execute("insert into safe_menu_right (menu_id, user_id) values (?, ?)", {right, user});
            }
        });
        // The setting holds one code, so ticking here takes the exemption from whoever had it.
        if (cbx_override.Checked() && !overrode)
            posting.execute("update sys_setting set value = ? where name = 'override_user'", {user});
        else if (overrode && !cbx_override.Checked()) // another may have it by now, and keeps it
            posting.tryExecute("update sys_setting set value = '' where name = 'override_user' and value = ?", {user});
    });
    if (!saved) {
        MessageBox("错误", "数据保存失败：" + saved.why);
        return false;
    }
    // The rows were written by separate statements, so the grid is told here that nothing is
    // pending. Otherwise closing after a save would ask again.
    dw_1.ResetUpdate();
    overrode = cbx_override.Checked();
    return true;
}

/*
 * Decides whether the current user may use a menu. The user's rows in safe_menu_right are kept as
 * a list of withheld menus, and a menu that is not on it is allowed.
 */
#include "workshop/framework/gf_rz_right.h"

#include "common/globals.h"
#include "runtime/database/collation.h"
#include "runtime/database/u_transaction.h"

#include <algorithm>

bool Rights::allow(const String& menu_id) {
    if (g_ry_code.isEmpty())
        return false;
    if (!isRead) { // when it fails, the next question may be luckier
        auto rows = sqlca.Open("select menu_id from safe_menu_right where user_id = ?", {g_ry_code});
        isRead = sqlca.SQLCode == 0;
        for (String id; rows.Fetch(id);)
            withheld.push_back(id.text().toStdString());
    }
    const auto isMeant = [wanted = menu_id.text().toStdString()](const std::string& id) {
        return compareTexts(id, wanted) == 0;
    };
    // isRead has to be tested too: after a failed read the list may be empty, and none_of would
    // then allow every menu.
    return isRead && std::ranges::none_of(withheld, isMeant);
}

bool gf_rz_right(const String& menu_id) { return Rights().allow(menu_id); }

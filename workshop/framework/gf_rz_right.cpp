#include "workshop/framework/gf_rz_right.h"

#include "common/globals.h"
#include "runtime/database/u_transaction.h"

bool gf_rz_right(const String& menu_id) {
    Long rows;
    return !g_ry_code.isEmpty() &&
           sqlca.Select("select count ( user_id ) from safe_menu_right where menu_id = ? and user_id = ?",
                        {menu_id, g_ry_code}, rows) &&
           rows < 1;
}

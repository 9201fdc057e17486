/*
 * Reads the record of the enterprise and turns it into texts for print layouts. gf_ini fills the
 * shared gs_ variables, and gf_sh later hands out what it stored, while gf_zgs and gf_gs query
 * again and overwrite gs_zgs and is_报表标题. The functions are registered by name during static
 * initialization.
 */
#include "common/enterprise.h"

#include "common/globals.h"
#include "runtime/database/u_transaction.h"
#include "runtime/datawindow/expression.h"
#include "runtime/values/functions.h"

#include <utility>

// Should there be several records, the one in use counts.
static const QString inUseFirst = " from fb_khzl order by case when tybz = '0' then 0 else 1 end";

void gf_ini() {
    sqlca.Select("select zgs, gs" + inUseFirst, {}, gs_zgs, gs_gs);
    gs_sh = ProfileString("app.ini", "enterprise", "critically", "粤");
    gs_my = ProfileString("app.ini", "enterprise", "name", "");
}

String gf_zgs() {
    sqlca.Select("select zgs from fb_khzl where tybz = '0'", {}, gs_zgs);
    return gs_zgs;
}

String gf_gs() {
    sqlca.Select("select gs from fb_khzl where tybz = '0'", {}, is_报表标题);
    return is_报表标题;
}

String gf_dh() {
    String ls_dh, cz;
    sqlca.Select("select lxdh, cz" + inUseFirst, {}, ls_dh, cz);
    // The telephone decides about the whole line: a fax alone doesn't show.
    if (ls_dh.isEmpty())
        return "";
    return "电    话：" + ls_dh + "  " + (cz.isEmpty() ? String() : "传真：" + cz);
}

String gf_dz() {
    String ls_dz;
    sqlca.Select("select dz" + inUseFirst, {}, ls_dz);
    return ls_dz.isEmpty() ? String() : "地    址：" + ls_dz;
}

String gf_czr() { return gs_operid; }

String gf_sh() { return gs_sh; }

[[maybe_unused]] static const bool registered = [] {
    const std::pair<const char*, String (*)()> functions[] = {{"gf_zgs", gf_zgs}, {"gf_gs", gf_gs},   {"gf_dh", gf_dh},
                                                              {"gf_dz", gf_dz},   {"gf_czr", gf_czr}, {"gf_sh", gf_sh}};
    // The lambda copies the pointer, since the array is gone once the initializer returns.
    // Arguments of a call are ignored.
    for (const auto& [name, function] : functions)
        GlobalFunctions::add(name, [function](const std::vector<Any>&) -> Any { return function(); });
    return true;
}();

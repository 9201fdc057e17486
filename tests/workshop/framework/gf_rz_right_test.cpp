/*
 * Checks that a row in the table takes a menu away from the user it names, and that a missing user
 * or connection refuses too.
 */
#include "workshop/framework/gf_rz_right.h"

#include "common/globals.h"
#include "tests/support/office.h"

namespace {
class MenuRight : public Office {};

TEST_F(MenuRight, IsWithheldByARow) {
    execute("insert into safe_menu_right (menu_id, user_id) values ('m_pay', 'wf')");
    // This row names another user, so m_stock stays allowed.
    execute("insert into safe_menu_right (menu_id, user_id) values ('m_stock', 'lj')");
    EXPECT_FALSE(gf_rz_right("m_pay"));
    EXPECT_FALSE(gf_rz_right("M_Pay ")) << "as the database compares";
    EXPECT_TRUE(gf_rz_right("m_stock"));
}

TEST_F(MenuRight, AreReadAtOnceAndNotKept) {
    // The log counts statements: two questions to one Rights cost one query. The pointer is
    // cleared before the list goes.
    QStringList log;
    sqlca.log = &log;
    Rights rights;
    EXPECT_TRUE(rights.allow("m_pay") && rights.allow("m_stock"));
    sqlca.log = nullptr;
    EXPECT_EQ(log.size(), 1);
    execute("insert into safe_menu_right (menu_id, user_id) values ('m_pay', 'wf')");
    // A new Rights object reads again and sees the new row.
    EXPECT_FALSE(Rights().allow("m_pay"));
}

TEST_F(MenuRight, IsNotGivenWithoutAUserOrAnAnswer) {
    EXPECT_TRUE(gf_rz_right("m_pay"));
    g_ry_code = "";
    EXPECT_FALSE(gf_rz_right("m_pay"));
    g_ry_code = "wf";
    sqlca.Disconnect();
    EXPECT_FALSE(gf_rz_right("m_pay"));
}
} // namespace

#include "tests/support/office.h"

namespace {
class OfficeDesk : public Office {};

TEST_F(OfficeDesk, StartsAfreshEachTime) {
    execute("delete from fb_khzl");
    EXPECT_TRUE(value("select tybz from fb_khzl").isNull());
    open();
    EXPECT_EQ(value("select tybz from fb_khzl").toString().text(), "0");
    EXPECT_EQ(String(value("select getdate() from sysobjects")).text(), "2017-01-06 10:01:00");
}

// The sweep finds the posting that leaves half its work behind.
TEST_F(OfficeDesk, SweepsFailures) {
    bool done = false;
    const auto prepare = [&] {
        open();
        done = false;
    };
    const auto insert = [](const char* id) {
        return sqlca.Execute("insert into safe_menu_right (menu_id, user_id) values (?, ?)", {id, "01"});
    };
    Desk::sweepFailures(
        prepare, [&] { done = insert("a") && insert("b") && sqlca.Commit() ? true : !sqlca.Rollback(); },
        [&] { return done; });

    QStringList failures;
    Desk::onFailure([&](const QString& what) { failures << what; });
    Desk::sweepFailures(
        prepare, [&] { done = insert("a") && sqlca.Commit() && insert("b") && sqlca.Commit(); }, [&] { return done; });
    Desk::onFailure([](const QString& what) { ADD_FAILURE() << what.toStdString(); });
    ASSERT_FALSE(failures.isEmpty());
    EXPECT_TRUE(failures.first().contains("left changes behind")) << failures.first().toStdString();
}

TEST_F(OfficeDesk, FailsOneWrite) {
    Desk::failWrite("safe_menu_right");
    EXPECT_TRUE(sqlca.Execute("update fb_khzl set tybz = '0'"));
    EXPECT_FALSE(sqlca.Execute("insert into Safe_Menu_Right (menu_id, user_id) values ('a', 'b')"));
    EXPECT_TRUE(sqlca.Execute("insert into Safe_Menu_Right (menu_id, user_id) values ('a', 'b')"));
    sqlca.Rollback();
}
} // namespace

/*
 * Tests what the test desk promises the office tests, and how the runtime treats a script that
 * holds uncommitted writes. The desk reports mistakes through a handler; a test that provokes one
 * swaps in a handler that collects, and afterwards puts back one that fails the test.
 */
#include "tests/support/office.h"

#include "runtime/window/script.h"

namespace {
class OfficeDesk : public Office {};

TEST_F(OfficeDesk, StartsAfreshEachTime) {
    // Without the row the query answers null, so the 0 after open() can only come from data filled
    // in again.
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
    // Both inserts share one commit, and a failure goes to Rollback, whose success makes done
    // false. Tables and done agree either way.
    Desk::sweepFailures(
        prepare, [&] { done = insert("a") && insert("b") && sqlca.Commit() ? true : !sqlca.Rollback(); },
        [&] { return done; });

    QStringList failures;
    Desk::onFailure([&](const QString& what) { failures << what; });
    // If the insert of b fails here, a is already committed while done is false, which the sweep
    // has to report.
    Desk::sweepFailures(
        prepare, [&] { done = insert("a") && sqlca.Commit() && insert("b") && sqlca.Commit(); }, [&] { return done; });
    Desk::onFailure([](const QString& what) { ADD_FAILURE() << what.toStdString(); });
    ASSERT_FALSE(failures.isEmpty());
    EXPECT_TRUE(failures.first().contains("left changes behind")) << failures.first().toStdString();
}

TEST_F(OfficeDesk, FailsOneWrite) {
    Desk::failWrite("safe_menu_right");
    EXPECT_TRUE(sqlca.Execute("update fb_khzl set tybz = '0'"));
    // The armed failure ignores the case of the table name, spares the other table and is spent
    // after one insert.
    EXPECT_FALSE(sqlca.Execute("insert into Safe_Menu_Right (menu_id, user_id) values ('a', 'b')"));
    EXPECT_TRUE(sqlca.Execute("insert into Safe_Menu_Right (menu_id, user_id) values ('a', 'b')"));
    sqlca.Rollback();
}

// Others would wait for the database as long as the person does.
TEST_F(OfficeDesk, NobodyIsAskedInsideATransaction) {
    const auto write = [] {
        return sqlca.Execute("insert into safe_menu_right (menu_id, user_id) values ('a', '01')");
    };
    // Each script still has its write open when it asks, opens a dialog or simply ends, which must
    // count as one mistake and leave no row.
    const std::pair<std::function<void()>, const char*> scripts[] = {
        {[&] { write() && MessageBox("提示", "保存吗?") == 1 && sqlca.Commit(); }, "保存吗?"},
        {[&] { write() && Open("w_life_response") == 1 && sqlca.Commit(); }, "生命"},
        {[&] { write(); }, "操作没有完成，所做的修改已撤消。"},
    };
    QStringList mistakes;
    Desk::onFailure([&](const QString& what) { mistakes << what; });
    for (const auto& [script, told] : scripts) {
        mistakes.clear();
        Desk::answer(1);
        Script::run(script);
        EXPECT_EQ(mistakes.size(), 1) << told << ": " << mistakes.join('\n').toStdString();
        EXPECT_EQ(Desk::lastBox().text, told);
        EXPECT_EQ(count("safe_menu_right"), 0) << told;
    }
    Desk::onFailure([](const QString& what) { ADD_FAILURE() << what.toStdString(); });

    Desk::answer(1);
    Script::run([&] {
        write();
        // The inner fault meets an uncommitted write, so its message waits until settle() and the
        // outer script can still commit.
        Script::run([] { throw Fault("in an event"); });
        EXPECT_EQ(Desk::lastBox().text, scripts[2].second) << "is told later";
        sqlca.Commit();
    });
    Desk::settle();
    EXPECT_EQ(Desk::lastBox().text, "in an event");
    EXPECT_EQ(count("safe_menu_right"), 1);
}
} // namespace

/*
 * Checks how changes in a store reach the table: what Update sends, which status rows have before
 * and after, and what happens when a save fails. The fixture opens d_item on db and connects a
 * second transaction, other, to the same source, so that rows can change behind the store. The
 * usual path is fill, edit, save, then a look at the table through stored. Update itself doesn't
 * commit, whereas commitChanges ends the transaction either way.
 */
#include "storetest.h"

#include "runtime/datawindow/posting.h"

class Saving : public StoreTest {
protected:
    void SetUp() override {
        StoreTest::SetUp();
        ASSERT_TRUE(db.Execute("delete from item"));
        ASSERT_TRUE(db.Commit());
        ASSERT_TRUE(other.Connect(source()));
        open(store, "d_item");
    }
    // Rows a, b, c … as stored and retrieved.
    void fill(const QString& names) {
        // A row named a gets the code a1 and the count 1. Later tests rely on these codes being
        // taken.
        for (const QChar name : names)
            ASSERT_TRUE(db.Execute("insert into item (name, code, count) values (?, ?, 1)",
                                   {QString(name), name + QString("1")}));
        ASSERT_TRUE(db.Commit());
        ASSERT_EQ(store.Retrieve(), names.size());
    }
    // Update leaves the transaction open on success, so the commit is part of saving here.
    void save() {
        ASSERT_EQ(store.Update(), 1) << errors.join('\n');
        ASSERT_TRUE(db.Commit());
    }

    DataStore store;
    u_transaction other; // another workstation
};

TEST_F(Saving, StatusesFollowEditsAndSaves) {
    fill("a");
    EXPECT_EQ(store.GetItemStatus(1, 0), NotModified);
    store.SetItem(1, "name", "a"); // an equal value counts, too
    EXPECT_EQ(store.GetItemStatus(1, 0), DataModified);
    EXPECT_EQ(store.GetItemStatus(1, "name"), DataModified);
    EXPECT_EQ(store.GetItemStatus(1, "code"), NotModified);

    const long row = store.InsertRow(0);
    // An empty new row is not counted as modified until it is given a value.
    EXPECT_EQ(store.GetItemStatus(row, 0), New);
    EXPECT_EQ(store.ModifiedCount(), 1);
    store.SetItem(row, "name", "b");
    EXPECT_EQ(store.GetItemStatus(row, 0), NewModified);
    EXPECT_EQ(store.ModifiedCount(), 2);

    // Taken back, the new row waits for the next value and then goes in whole.
    store.SetItemStatus(row, 0, Buffer::Primary, NotModified);
    EXPECT_EQ(store.GetItemStatus(row, 0), New);
    // Sends the change of row 1 but skips the row that is New, so the table still holds one item.
    save();
    EXPECT_EQ(stored("select count(*) from item"), "1");
    // The name b was set before the status was taken back, yet it must be stored along with the 7.
    store.SetItem(row, "count", 7);
    save();
    EXPECT_EQ(store.GetItemStatus(row, 0), NotModified);
    EXPECT_EQ(stored("select name from item where count = 7"), "b");
}

TEST_F(Saving, IdentityAndDefaultsComeBack) {
    fill("a");
    add(store, {{"name", "b"}, {"price", Decimal("49.9995")}});
    save();
    // The id is assigned by the table when the row is inserted. The store has to learn it, or the
    // next change could not address the row.
    EXPECT_EQ(store.at(2, "id").toLong().toInt(), store.at(1, "id").toLong().toInt() + 1);
    EXPECT_EQ(store.GetItemString(2, "zt").text(), "未付");
    EXPECT_EQ(store.GetItemDecimal(2, "price").toText(), "50");
    EXPECT_EQ(store.ModifiedCount(), 0);

    store.SetItem(2, "name", "c"); // with the identity that came back
    save();
    EXPECT_EQ(stored("select count(*) from item where name = 'c' and price = 50"), "1");
}

TEST_F(Saving, OnlyChangedColumnsAreWritten) {
    fill("a");
    // The store still holds count 1. Writing the whole row would undo the 99 and give x1.
    ASSERT_TRUE(other.Execute("update item set count = 99"));
    ASSERT_TRUE(other.Commit());
    store.SetItem(1, "name", "x");
    save();
    EXPECT_EQ(stored("select name + convert(varchar, count) from item"), "x99");
}

TEST_F(Saving, KeysMayChangeAndBeNull) {
    define("d_by_code", "table: item\nkey: code\ncolumns:\n  name: 名称\n  code: 编码\n");
    fill("ab");
    // A null key has to be looked for with "is null", since a comparison with = would match no
    // row.
    ASSERT_TRUE(db.Execute("update item set code = null where name = 'b'"));
    ASSERT_TRUE(db.Commit());
    open(store, "d_by_code");
    ASSERT_EQ(store.Retrieve(), 2);
    // The row has to be found by its old code a1 while a2 is written.
    store.SetItem(1, "code", "a2");
    store.SetItem(2, "name", "B");
    save();
    EXPECT_EQ(stored("select name from item where code = 'a2'"), "a");
    EXPECT_EQ(stored("select count(*) from item where code is null and name = 'B'"), "1");
    store.SetItem(1, "code", "a3"); // the saved value is the old one now
    save();
    EXPECT_EQ(stored("select count(*) from item where code = 'a3'"), "1");
}

TEST_F(Saving, EqualRowsStayApart) {
    define("d_by_name", "table: item\nkey: name\ncolumns:\n  name: 名称\n  count: 数量\n");
    // Three rows that no column tells apart. One update and one delete have to hit one row each,
    // which leaves the counts 5 and 1, in sum 6.
    for (int i = 0; i < 3; ++i)
        ASSERT_TRUE(db.Execute("insert into item (name, count) values ('a', 1)"));
    ASSERT_TRUE(db.Commit());
    open(store, "d_by_name");
    ASSERT_EQ(store.Retrieve(), 3);
    store.SetItem(2, "count", 5);
    store.DeleteRow(1);
    save();
    EXPECT_EQ(stored("select count(*) from item"), "2");
    EXPECT_EQ(stored("select sum(count) from item"), "6");
}

TEST_F(Saving, RowChangedElsewhereIsAFailure) {
    define("d_careful", "table: item\nkey: id\ntest: updatable\ncolumns:\n  id:\n  name: 名称\n  count: 数量\n");
    struct Case {
        const char* object;
        const char* elsewhere;
        bool saved;
    };
    // With d_item a save fails if the row is gone or a column being changed was changed elsewhere;
    // a foreign count does no harm. d_careful tests its updatable columns as well, and there a
    // count that turned null must be noticed, too.
    const Case cases[] = {
        {"d_item", "update item set count = 9", true},
        {"d_item", "update item set name = 'z'", false},
        {"d_item", "delete from item", false},
        {"d_careful", "update item set count = 9", false},
        {"d_careful", "update item set count = null", false},
    };
    for (const Case& each : cases) {
        // The case that deletes elsewhere leaves an empty table; 100 then says that there was
        // nothing to delete.
        ASSERT_TRUE(db.Execute("delete from item") || db.SQLCode == 100);
        fill("a");
        open(store, each.object);
        ASSERT_EQ(store.Retrieve(), 1);
        ASSERT_TRUE(other.Execute(each.elsewhere) && other.Commit());
        store.SetItem(1, "name", "mine");
        errors.clear();
        EXPECT_EQ(store.Update(), each.saved ? 1 : -1) << each.object << " " << each.elsewhere;
        EXPECT_EQ(errors.size(), each.saved ? 0 : 1);
        EXPECT_EQ(db.SQLCode, each.saved ? 0 : -1);
        EXPECT_EQ(store.ModifiedCount(), each.saved ? 0 : 1); // nothing typed is lost
        // Ends the transaction of this round, whether saved or not, before the next one starts.
        db.Commit();
    }
}

// However little else is tested: all of the row goes.
TEST_F(Saving, OnlyWhatWasReadIsDeleted) {
    fill("ab");
    // A record as it was read, with count 1. It keeps these values when the store reads again, so
    // it still stands for what was seen at that time.
    const Record asked = store.record(2);
    ASSERT_TRUE(other.Execute("update item set count = 9") && other.Commit());
    store.DeleteRow(1);
    EXPECT_EQ(store.Update(), -1);
    EXPECT_FALSE(post(db, [&](Posting& posting) { posting.remove(store, asked); }));
    EXPECT_EQ(stored("select count(*) from item"), "2");
    ASSERT_EQ(store.Retrieve(), 2);
    // The store knows count 9 by now, but asked still says 1, so this delete must fail as well.
    EXPECT_FALSE(post(db, [&](Posting& posting) { posting.remove(store, asked); })) << "nobody was asked about this";
    store.SetItem(1, "name", "typed"); // waits, and is no hindrance
    // Taken with a typed name that isn't saved. The delete is compared with the values that were
    // read, not with the typed one.
    const Record now = store.record(1);
    EXPECT_TRUE(post(db, [&](Posting& posting) { posting.remove(store, now); }));
    EXPECT_EQ(stored("select name from item"), "b");
}

TEST_F(Saving, ADateColumnKeepsNoTimeThatWouldMakeTheRowForeign) {
    define("d_day", "table: item\nkey: id\ntest: updatable\ncolumns: {id: , name: , day: }\n");
    fill("a");
    // Three ways to bring a time into the column: a bound value, the server's clock and a literal.
    // If the time were kept, the date in the store would not match it, and the test of updatable
    // columns would refuse the save.
    for (const char* day : {"?", "getdate()", "'2024-01-31 08:30:00'"}) {
        const bool isBound = *day == '?';
        ASSERT_TRUE(
            db.Execute(QString("update item set day = ") + day,
                       isBound ? u_transaction::Values{DateTime("2024-01-31 08:30:00")} : u_transaction::Values{}));
        open(store, "d_day");
        ASSERT_EQ(store.Retrieve(), 1);
        store.SetItem(1, "name", day);
        save();
    }
}

TEST_F(Saving, DeletedCodeCanBeGivenAgain) {
    fill("ab");
    // The code a1 is freed and used again in one save, which works only if the delete is sent
    // before the insert.
    store.DeleteRow(1);
    add(store, {{"name", "new"}, {"code", "a1"}});
    save();
    EXPECT_EQ(stored("select name from item where code = 'a1'"), "new");
    EXPECT_EQ(store.DeletedCount(), 0);
}

TEST_F(Saving, HiddenRowsAreSaved) {
    fill("abc");
    // The counts become 10, 20 and 30. Two of the rows are hidden before the save, but the sum of
    // 60 needs them.
    for (long row = 1; row <= 3; ++row)
        store.SetItem(row, "count", row * 10);
    store.SetFilter("name = 'b'");
    store.Filter();
    ASSERT_EQ(store.RowCount(), 1);
    EXPECT_EQ(store.ModifiedCount(), 3);
    save();
    EXPECT_EQ(stored("select sum(count) from item"), "60");
}

TEST_F(Saving, FlagsSurviveARollback) {
    fill("ab");
    store.SetItem(1, "name", "x");
    store.DeleteRow(2);
    add(store, {{"name", "new"}});
    // The second argument keeps the statuses, so after the rollback the same changes can be sent
    // once more. ResetUpdate has to clear them when the commit has succeeded.
    ASSERT_EQ(store.Update(true, false), 1);
    ASSERT_TRUE(db.Rollback());
    EXPECT_EQ(store.ModifiedCount(), 2);
    EXPECT_EQ(store.DeletedCount(), 1);
    ASSERT_EQ(store.Update(true, false), 1);
    ASSERT_TRUE(db.Commit());
    store.ResetUpdate();
    EXPECT_EQ(store.ModifiedCount() + store.DeletedCount(), 0);
    EXPECT_EQ(stored("select count(*) from item where name = 'x' or name = 'new'"), "2");
    EXPECT_EQ(stored("select count(*) from item"), "2");
}

TEST_F(Saving, ChangesAreCommittedOrWaitForTheNextTry) {
    fill("ab");
    store.SetItem(1, "name", "x");
    store.DeleteRow(2);
    add(store, {{"name", "twin"}, {"code", "a1"}}); // the code is taken
    // The row x still has the code a1, so the insert fails. The change and the delete are undone
    // with it, while the store keeps them for the next try.
    EXPECT_FALSE(store.commitChanges());
    EXPECT_FALSE(db.inTransaction());
    EXPECT_EQ(stored("select count(*) from item where name in ('a', 'b')"), "2");
    store.SetItem(2, "code", "c1");
    ASSERT_TRUE(store.commitChanges()) << errors.join('\n');
    db.Rollback(); // too late
    EXPECT_EQ(stored("select count(*) from item where name in ('x', 'twin')"), "2");
    EXPECT_EQ(store.ModifiedCount() + store.DeletedCount(), 0);
}

TEST_F(Saving, AFailureIsToldAfterTheRollback) {
    fill("ab");
    // Not committed, so it shares the transaction with the save and is lost in the rollback as
    // well.
    ASSERT_TRUE(db.Execute("insert into stock values ('x', 'y', 1)"));
    store.SetItem(1, "name", "changed");
    add(store, {{"name", "twin"}, {"code", "b1"}}); // the code is taken
    QStringList told;
    // The handler looks at the transaction itself: it must be over when the script runs, since a
    // script may wait for its user. The 1 it returns keeps the error from being shown, so errors
    // stays empty.
    store.dberror = [&](long, const String& text, const String& sql, Buffer, long row) {
        EXPECT_FALSE(db.inTransaction());
        told << text.text() << sql.text() << QString::number(row);
        return 1;
    };
    EXPECT_EQ(store.Update(), -1);
    EXPECT_TRUE(errors.isEmpty());
    ASSERT_EQ(told.size(), 3);
    EXPECT_TRUE(told[1].startsWith("insert into item"));
    EXPECT_EQ(told[2], "3");
    // The rollback must not wipe the text of the error that caused it.
    EXPECT_EQ(db.SQLErrText, told[0]);
    ASSERT_TRUE(db.Commit());
    EXPECT_EQ(stored("select count(*) from stock"), "0");
    EXPECT_EQ(stored("select count(*) from item where name = 'changed'"), "0");

    // Another code is enough: the changed name in row 1 still counts as modified and goes in with
    // it.
    store.SetItem(3, "code", "c1");
    save();
    EXPECT_EQ(stored("select count(*) from item where name = 'changed' or name = 'twin'"), "2");
}

TEST_F(Saving, NothingToSaveSendsNothing) {
    fill("a");
    QStringList log;
    // Collects the statements sent from here on.
    db.log = &log;
    EXPECT_EQ(store.Update(), 1);
    // The change is made when Update has already begun, so what there is to save has to be
    // determined after this event.
    store.updatestart = [&] { store.SetItem(1, "name", "late"); }; // is still saved
    EXPECT_TRUE(log.isEmpty());
    save();
    EXPECT_EQ(stored("select name from item"), "late");
    // The log is a local list, so db must let go of it before the test ends.
    db.log = nullptr;

    // Without a connection Update fails, even though the empty new row would send nothing.
    DataStore unbound("d_item");
    unbound.InsertRow(0);
    EXPECT_EQ(unbound.Update(), -1);
}

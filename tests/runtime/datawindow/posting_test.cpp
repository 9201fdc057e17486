/*
 * Builds postings that save two stores and run one update, and checks that they happen as a whole
 * or leave no trace in the database or the stores. SetUp prepares one modified head row and one
 * new line; save posts both together with a price increase and then runs a further step, which
 * tests use to make it all fail. expectNothingHappened compares the database and the stores with
 * the state after SetUp.
 */
#include "storetest.h"

#include "runtime/datawindow/posting.h"

class PostingTest : public StoreTest {
protected:
    void SetUp() override {
        StoreTest::SetUp();
        define("d_stock", "table: stock\nkey: [place, item]\ncolumns: {place: 仓库, item: 名称, amount: 数量}\n");
        open(head, "d_item");
        open(lines, "d_stock");
        ASSERT_EQ(head.Retrieve(), 1);
        head.SetItem(1, "name", "posted");
        add(lines, {{"place", "a"}, {"item", "b"}, {"amount", 1}});
    }
    Posted save(const std::function<void(Posting&)>& more = {}) {
        return post(db, [&](Posting& posting) {
            posting.save(head);
            posting.save(lines);
            posting.execute("update item set price = price + ?", {Decimal("0.1")});
            if (more)
                more(posting);
        });
    }
    void expectNothingHappened(const Posted& done) {
        EXPECT_FALSE(done);
        EXPECT_FALSE(done.why.isEmpty());
        EXPECT_FALSE(db.inTransaction());
        EXPECT_EQ(stored("select name from item"), "现金");
        EXPECT_EQ(stored("select count(*) from stock"), "0");
        // The changed head row and the new line still count as unsaved, so the same posting can be
        // tried again.
        EXPECT_EQ(head.ModifiedCount() + lines.ModifiedCount(), 2);
        EXPECT_TRUE(errors.isEmpty()); // the caller tells why, once
    }

    DataStore head, lines;
};

TEST_F(PostingTest, AllOrNothing) {
    expectNothingHappened(save([](Posting& posting) { posting.refuse("no"); }));
    expectNothingHappened(save([](Posting& posting) { posting.require(false, "no"); }));
    // A statement that changes no row ends the posting here. tryExecute merely gives false for
    // that, yet a statement the database rejects ends the posting there too.
    expectNothingHappened(
        save([](Posting& posting) { posting.execute("update item set price = 0 where name = 'x'"); }));
    expectNothingHappened(save([](Posting& posting) { posting.tryExecute("update nowhere set price = 0"); }));
    expectNothingHappened(save([](Posting& posting) {
        int nothing = 0;
        Long value;
        posting.select("select nothing from nowhere", {nothing}, value);
    }));
    expectNothingHappened(save([](Posting&) { throw Fault("script"); }));
    expectNothingHappened(save([this](Posting& posting) { posting.save(head); }));

    EXPECT_TRUE(
        save([](Posting& posting) { EXPECT_FALSE(posting.tryExecute("update item set price = 0 where name = 'x'")); }));
    EXPECT_EQ(stored("select name from item"), "posted");
    // One raise of 0.1, from 12.5: the failed postings above have left none behind.
    EXPECT_EQ(stored("select price from item"), "12.6");
    EXPECT_EQ(head.ModifiedCount() + lines.ModifiedCount(), 0);
}

TEST_F(PostingTest, EveryStatementMayFail) {
    int failing = 0;
    Posted done;
    do {
        int count = 0;
        ++failing;
        db.beforeWrite = [&](const QString&) {
            // Rounds 1 to 4 hit the three statements and the commit. In round 5 count gets no
            // further than 4, so the posting goes through.
            if (++count == failing)
                throw DatabaseError("disk full");
        };
        done = save();
        if (!done)
            expectNothingHappened(done);
    } while (!done && failing < 10);
    // The hook refers to count, which is gone with the loop.
    db.beforeWrite = nullptr;
    EXPECT_EQ(failing, 5); // three statements and the commit
    EXPECT_EQ(stored("select count(*) from stock"), "1");
}

TEST_F(PostingTest, AChangeBehindTheSaveIsNotTakenForSaved) {
    // This change comes after save(head) has run; marking the row as saved would lose it.
    EXPECT_FALSE(save([this](Posting&) { head.SetItem(1, "name", "late"); }));
    EXPECT_EQ(head.ModifiedCount(), 1);
    EXPECT_TRUE(save());
    EXPECT_EQ(stored("select name from item"), "late");
}

TEST_F(PostingTest, RefusedTextAndInnerPostingsEndIt) {
    head.itemchanged = [] { return 1; };
    head.type("typed");
    expectNothingHappened(save());
    head.itemchanged = [] { return 0; };
    // A posting inside another makes the outer one fail, although the inner result is ignored
    // here.
    EXPECT_FALSE(save([this](Posting&) { post(db, [](Posting&) {}); }));
    EXPECT_TRUE(save());
    EXPECT_EQ(stored("select name from item"), "typed");
}

TEST_F(PostingTest, LeavesKeptRowsAsTheyWere) {
    ASSERT_TRUE(save());
    add(lines, {{"place", "a"}, {"item", "c"}, {"amount", 2}});
    lines.SetRow(2);
    const auto change = [&](bool fails) {
        return post(db, [&](Posting& posting) {
            // keep has to come before the changes: if the posting fails, the values, the deleted
            // row, the current row and the statuses return to what they were at this point.
            posting.keep(lines);
            lines.SetItem(1, "amount", 5);
            lines.DeleteRow(2);
            posting.save(lines);
            posting.require(!fails, "no");
        });
    };
    EXPECT_FALSE(change(true));
    EXPECT_EQ(column(lines, "item") + " " + column(lines, "amount"), "b c 1 2");
    EXPECT_EQ(lines.GetRow(), 2);
    EXPECT_EQ(lines.GetItemStatus(1, 0), NotModified);
    EXPECT_EQ(lines.GetItemStatus(2, 0), NewModified);
    EXPECT_TRUE(change(false));
    EXPECT_EQ(column(lines, "amount"), "5");
}

TEST_F(PostingTest, KnowsWhatNobodyHasSeen) {
    add(lines, {{"place", "a"}, {"item", "c"}, {"amount", 2}});
    ASSERT_TRUE(save());
    const auto isSeen = [&] {
        return bool(post(db, [&](Posting& posting) { posting.requireAsRead(lines, "place", "a"); }));
    };
    // Own changes are no hindrance, nor is another document.
    lines.SetItem(1, "amount", 7);
    lines.DeleteRow(2);
    add(lines, {{"place", "a"}, {"item", "d"}});
    db.Execute("insert into stock (place, item) values ('b', 'b')");
    db.Commit();
    EXPECT_TRUE(isSeen());
    // Each change comes with a statement that takes it back, so the next one is judged alone. They
    // touch the line edited here, the line deleted here, an unknown line and a line that vanishes.
    const char* const changes[][2] = {
        {"update stock set amount = 3 where item = 'b' and place = 'a'",
         "update stock set amount = 1 where item = 'b'"},
        {"update stock set amount = 3 where item = 'c'", "update stock set amount = 2 where item = 'c'"},
        {"insert into stock (place, item) values ('a', 'x')", "delete from stock where item = 'x'"},
        {"delete from stock where item = 'c'", "insert into stock (place, item, amount) values ('a', 'c', 2)"}};
    for (const auto& [change, back] : changes) {
        ASSERT_TRUE(db.Execute(change) && db.Commit());
        EXPECT_FALSE(isSeen()) << change;
        ASSERT_TRUE(db.Execute(back) && db.Commit());
    }
    // With the old values back nothing stands in the way: what counts is the values, not that
    // there were writes in between.
    EXPECT_TRUE(isSeen());

    const auto isHeadSeen = [&] { return bool(post(db, [&](Posting& posting) { posting.requireAsRead(head, 1); })); };
    head.SetItem(1, "name", "typed");
    // save raised the price with a statement of its own, so head still has the old one until it
    // retrieves again.
    EXPECT_FALSE(isHeadSeen()) << "its price has gone up";
    head.Retrieve();
    head.SetItem(1, "name", "typed");
    EXPECT_TRUE(isHeadSeen());
}

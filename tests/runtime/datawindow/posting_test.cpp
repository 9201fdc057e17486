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
        EXPECT_EQ(head.ModifiedCount() + lines.ModifiedCount(), 2);
        EXPECT_TRUE(errors.isEmpty()); // the caller tells why, once
    }

    DataStore head, lines;
};

TEST_F(PostingTest, AllOrNothing) {
    expectNothingHappened(save([](Posting& posting) { posting.refuse("no"); }));
    expectNothingHappened(save([](Posting& posting) { posting.require(false, "no"); }));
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
            if (++count == failing)
                throw DatabaseError("disk full");
        };
        done = save();
        if (!done)
            expectNothingHappened(done);
    } while (!done && failing < 10);
    db.beforeWrite = nullptr;
    EXPECT_EQ(failing, 5); // three statements and the commit
    EXPECT_EQ(stored("select count(*) from stock"), "1");
}

TEST_F(PostingTest, AChangeBehindTheSaveIsNotTakenForSaved) {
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
    EXPECT_FALSE(save([this](Posting&) { post(db, [](Posting&) {}); }));
    EXPECT_TRUE(save());
    EXPECT_EQ(stored("select name from item"), "typed");
}

/*
 * Checks which record is current, and in what order rows stand, after a list is read again,
 * sorted, filtered or put back to an earlier arrangement. The fixture stores items a to d and
 * retrieves them into a list; the tests then change the table through db behind the list's back
 * and let it catch up. Row 0 means that no record is current, which is what a list answers when
 * its record is gone or hidden.
 */
#include "storetest.h"

#include <algorithm>

// A list that its user stands in.
class Records : public StoreTest {
protected:
    struct List : DataStore {
        bool staysOnRecord() const override { return true; }
    };

    void SetUp() override {
        StoreTest::SetUp();
        ASSERT_TRUE(db.Execute("delete from item"));
        for (const char* name : {"a", "b", "c", "d"})
            insert(name);
        // The argument bounds the names: "x" lets a to d in, "b" cuts c and d off. Retrieving with
        // another value therefore counts as another question, which matters for where the list
        // stands afterwards.
        define("d_named", R"(
table: item
where: name <= :last
arguments: {last: text}
key: name
columns: {name: 名称, code: 编码}
)");
        open(list, "d_named");
        ASSERT_EQ(list.Retrieve("x"), 4);
    }
    // A failed ASSERT leaves just this helper, not the test that called it.
    void insert(const char* name) {
        ASSERT_TRUE(db.Execute("insert into item (name) values (?)", {name}));
        ASSERT_TRUE(db.Commit());
    }
    void remove(const char* name) {
        ASSERT_TRUE(db.Execute("delete from item where name = ?", {name}));
        ASSERT_TRUE(db.Commit());
    }
    std::string current() { return list.GetItemString(list.GetRow(), "name").text().toStdString(); }

    List list;
};

TEST_F(Records, ReadingGoesBackToTheRecordOrNowhere) {
    // SetSort alone moves nothing, so row 3 is still c. The next Retrieve sorts d c b aa a, which
    // puts c in row 2.
    list.SetSort("name D");
    list.SetRow(3);
    ASSERT_EQ(current(), "c");
    insert("aa");
    list.Retrieve("x");
    EXPECT_EQ(current(), "c");
    EXPECT_EQ(list.GetRow(), 2);
    remove("c");
    // Two rounds, because row 0 has to outlast a further reading and a Sort, too.
    for (int reading = 1; reading <= 2; ++reading) {
        list.Retrieve("x");
        EXPECT_EQ(list.GetRow(), 0) << "nobody has chosen its neighbour";
        list.Sort();
    }
    // Row 1 is d. Renamed to e it is still the same record, but the filter now hides it.
    list.SetRow(1);
    list.SetFilter("name <> 'e'");
    list.Filter();
    ASSERT_TRUE(db.Execute("update item set name = 'e' where name = 'd'"));
    ASSERT_TRUE(db.Commit());
    list.Retrieve("x");
    EXPECT_EQ(list.GetRow(), 0) << "it is there, but left out now";
    list.SetRow(list.Find("name = 'b'", 1, 9));
    // The current row is now one that was never stored, so losing it leads to row 1 and not to 0.
    list.SetRow(list.InsertRow(1));
    list.Retrieve("x");
    EXPECT_EQ(list.GetRow(), 1) << "nothing was stored that could be missed";
    list.SetRow(list.Find("name = 'b'", 1, 9));
    list.Retrieve("b");
    EXPECT_EQ(current(), "b"); // something else was asked for, and it is there
    // b is missing because the argument excludes it, not because it was removed, so the list
    // starts at row 1.
    list.Retrieve("aa");
    EXPECT_EQ(list.GetRow(), 1);
}

TEST_F(Records, ARecordIsFoundWhateverNameItGets) {
    const auto rename = [&](const char* from, const char* to) {
        ASSERT_TRUE(db.Execute("update item set name = ? where name = ?", {to, from}));
        ASSERT_TRUE(db.Commit());
    };
    // The typed name c must not lead to the stored c: what was read identifies the record.
    list.SetRow(2);
    list.SetItem(2, "name", "c"); // given up
    list.Retrieve("x");
    EXPECT_EQ(current(), "b");
    // After both renamings the key value b belongs to the former d, so looking for the key alone
    // would find the wrong record.
    rename("b", "e");
    rename("d", "b");
    list.Retrieve("x");
    EXPECT_EQ(current(), "e") << "another record has its name now";
}

TEST_F(Records, TheWantedRecordBecomesCurrentWhateverAScriptDoesBefore) {
    // The script turns a b c d into 0 a b c d while SetRow(3) is under way. Row 3 was c when it
    // was asked for, so c has to become current, though it stands in row 4 by then.
    list.rowfocuschanging = [&](long, long) {
        insert("0");
        list.SetSort("name A");
        list.Retrieve("x");
        return 0;
    };
    EXPECT_EQ(list.SetRow(3), 1);
    EXPECT_EQ(current(), "c");
    list.rowfocuschanging = [&](long, long) {
        remove("d");
        list.Retrieve("x");
        return 0;
    };
    EXPECT_EQ(list.SetRow(5), -1); // it is gone
    EXPECT_EQ(current(), "c");
}

TEST_F(Records, AListComesBackToHowItStood) {
    list.SetFilter("name <> 'a'");
    list.Filter();
    list.SetRow(2);
    // Taken while b c d are shown and c is current; disturb then leaves d a, without c.
    const auto before = list.arrangement();
    const auto disturb = [&] {
        list.SetFilter("name = 'a' or name = 'd'");
        list.Filter();
        list.SetSort("name D");
        list.Sort();
    };
    disturb();
    list.comeBack(*before);
    EXPECT_EQ(column(list, "name"), "b c d");
    EXPECT_EQ(current(), "c");

    // The rows shown belong to the arrangement, not just the filter: c no longer passes
    // isnull(code), yet it has to come back.
    list.SetFilter("isnull(code)");
    list.Filter();
    list.SetItem(3, "code", "paid"); // no longer as the filter wants it
    list.SetRow(3);
    const auto changed = list.arrangement();
    disturb();
    list.comeBack(*changed);
    EXPECT_EQ(column(list, "name"), "a b c d");
    EXPECT_EQ(current(), "c");

    list.comeBack(*before);
    disturb();
    // Reads a and b. The former filter hides a, and the former record c is not among the rows, so
    // b is left.
    list.Retrieve("b");
    list.comeBack(*before);
    EXPECT_EQ(current(), "b"); // what is asked for now stays

    list.SetFilter("");
    list.SetSort("code A"); // none has one
    list.Retrieve("x");
    list.SetRow(3);
    const auto unsorted = list.arrangement();
    remove("c");
    list.SetSort("name D");
    list.Retrieve("x");
    list.SetRow(1);
    list.comeBack(*unsorted);
    EXPECT_EQ(column(list, "name"), "a b d") << "as they are read";
    EXPECT_EQ(list.GetRow(), 0) << "it is gone";
}

TEST_F(Records, WhatTheLastSortLeavesEqualStaysSortedAsBefore) {
    // The second sort finds all codes null and so equal, which leaves the order of the first.
    // Retrieve has to repeat that order, until an empty sort drops it.
    for (const char* const order : {"name D", "code A"}) { // none has a code
        list.SetSort(order);
        list.Sort();
    }
    EXPECT_EQ(column(list, "name"), "d c b a");
    list.Retrieve("x");
    EXPECT_EQ(column(list, "name"), "d c b a");
    list.SetSort("");
    list.Sort();
    list.Retrieve("x");
    EXPECT_EQ(column(list, "name"), "a b c d");
}

// Those that were there stay, whatever has become of what they are sorted by.
TEST_F(Records, NewOnesStandWhereTheOrderOfTheListHasThem) {
    // In the store c falls to 0 after the reading, while e comes with 35, f with 50 and g with 5.
    // Sorted by price D the list was d c b a; f goes before d (40), e after it, g behind a (10),
    // and c keeps its place. Without an order the new ones follow at the end.
    const struct {
        const char *order, *sort, *expected;
    } lists[] = {{"", "", "a b c d e f g"},
                 {"", "price D", "f d e c b a g"},
                 {"order: price desc", "", "f d e c b a g"},
                 {"order: price desc", "price A", "g a b e c d f"}};
    const auto price = [&](const char* name, int price) {
        ASSERT_TRUE(db.Execute("update item set price = ? where name = ?", {price, name}) && db.Commit());
    };
    for (const auto& [order, sort, expected] : lists) {
        SCOPED_TRACE(std::string(order) + ", " + sort);
        // The round before has left c at 0, so the prices are set anew.
        for (const auto& [name, cost] : {std::pair("a", 10), {"b", 20}, {"c", 30}, {"d", 40}})
            price(name, cost);
        define("d_priced", ("table: item\nkey: id\ncolumns: {id: , name: , price: }\n" + std::string(order)).c_str());
        open(list, "d_priced");
        list.SetSort(sort);
        list.Retrieve();
        price("c", 0);
        for (const auto& [name, cost] : {std::pair("e", 35), {"f", 50}, {"g", 5}}) {
            insert(name);
            price(name, cost);
        }
        // The reading may fail, so its result is checked before it is taken into the list.
        const auto stored = list.readAside({});
        ASSERT_TRUE(stored);
        list.takeRowsInPlace(*stored);
        EXPECT_EQ(column(list, "name"), expected);
        for (const char* const name : {"e", "f", "g"})
            remove(name);
    }
}

TEST_F(Records, OneRowIsReadAnew) {
    ASSERT_TRUE(db.Execute("update item set code = 'new' where name = 'b'"));
    ASSERT_TRUE(db.Commit());
    list.SetItem(2, "code", "typed");
    // The stored value replaces the typed one, and the row no longer counts as modified.
    EXPECT_EQ(list.rereadRow(2), 1);
    EXPECT_EQ(list.GetItemString(2, "code").text(), "new");
    EXPECT_EQ(list.ModifiedCount(), 0);
    list.SetItem(2, "code", "newer");
    EXPECT_TRUE(list.commitChanges()); // compared with what was read now
    remove("c");
    EXPECT_EQ(list.rereadRow(3), 0);
    EXPECT_EQ(current(), "a");
}

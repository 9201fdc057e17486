/*
 * Checks the stores that belong to a column or row of another store: lists that turn a stored code
 * into the text shown, and reports nested in each row. SetUp defines a list, a report and a parent
 * that uses both, then retrieves one item whose code '1' stands for the unit 件. The tests add
 * units directly in the database to see when the lists notice.
 */
#include "storetest.h"

class ChildStores : public StoreTest {
protected:
    void SetUp() override {
        StoreTest::SetUp();
        define("d_units", "kind: list\ntable: stock\ncolumns: {place: 编码, item: 名称}\n");
        define("d_report", R"(
kind: print
table: stock
where: place = :as_place
arguments: {as_place: text}
columns: {place: 编码, item: 名称}
)");
        // The columns cover the different cases: code has a list that fills itself, name has one
        // left to a script, and zt has none. The report takes the row's code as its argument.
        define("d_parent", R"yaml(
table: item
columns:
  id:
  code: {heading: 单位, list: {object: d_units, show: item, store: place}}
  name: {heading: 名称, list: {object: d_units, show: item, store: place, script: true}}
  zt: {heading: 状态, list: none}
  price: {heading: 单价, format: "#,##0.00"}
  count: {heading: 停用, check: ""}
objects:
  - {report: d_report, name: lines, at: [0, 100, 3000, 400], arguments: [code]}
)yaml");
        unit("1", "件");
        ASSERT_TRUE(db.Execute("update item set code = '1', zt = 'x', price = 1234.5, count = 1") && db.Commit());
        open(store, "d_parent");
        ASSERT_EQ(store.Retrieve(), 1);
    }
    void unit(const char* place, const char* item) {
        ASSERT_TRUE(db.Execute("insert into stock (place, item) values (?, ?)", {place, item}) && db.Commit());
    }
    std::string shown(const char* column) { return store.displayText(1, *store.layout().find(column)).toStdString(); }

    DataStore store;
};

TEST_F(ChildStores, CellsShowWhatTheirListSays) {
    EXPECT_EQ(shown("code"), "件");
    EXPECT_EQ(shown("zt"), "x"); // there is no such list
    EXPECT_EQ(shown("price"), "1,234.50");
    EXPECT_EQ(shown("count"), "√");
    store.SetItem(1, "code", "2");
    // No unit 2 exists yet, so the code itself is shown. Adding the unit changes nothing until
    // refreshList reads the list again.
    EXPECT_EQ(shown("code"), "2");
    unit("2", "套");
    EXPECT_EQ(shown("code"), "2");
    store.refreshList("code");
    EXPECT_EQ(shown("code"), "套");

    DataStore* list = store.child("code");
    list->SetFilter("item = '件'"); // narrows the choice, not what is shown
    list->Filter();
    EXPECT_EQ(shown("code"), "套");
    store.SetColumn("code");
    // The user types the text shown, and AcceptText stores the place belonging to it.
    store.type("件");
    EXPECT_EQ(store.AcceptText(), 1);
    EXPECT_EQ(store.GetItemString(1, "code").text(), "1");
}

TEST_F(ChildStores, ListsFillThemselvesUntilAScriptDoes) {
    DataStore* list = nullptr;
    ASSERT_EQ(store.GetChild("CODE", list), 1);
    EXPECT_EQ(list->RowCount(), 1);
    unit("2", "套");
    store.Retrieve();
    EXPECT_EQ(list->RowCount(), 2);
    // A change by a script makes the list its own: 2 rows and the inserted one stay 3, whatever
    // Retrieve and refreshList do.
    list->InsertRow(1);
    store.Retrieve();
    store.refreshList("code");
    EXPECT_EQ(list->RowCount(), 3);

    ASSERT_EQ(store.GetChild("name", list), 1);
    EXPECT_EQ(list->RowCount(), 0);
    EXPECT_EQ(store.GetChild("price", list), -1);
    EXPECT_EQ(store.GetChild("zt", list), -1);
    EXPECT_EQ(store.GetChild("nowhere", list), -1);
}

TEST_F(ChildStores, ListsLeaveTheErrorCodeAlone) {
    // Lists read the database in the middle of a script that may still want to test the code of
    // its own last statement.
    db.SQLCode = 100;
    shown("code");
    store.refreshList("code");
    EXPECT_EQ(db.SQLCode, 100);
}

TEST_F(ChildStores, EachRowHasItsReport) {
    unit("2", "套");
    ASSERT_TRUE(db.Execute("insert into item (code) values ('2')") && db.Commit());
    store.Retrieve();
    DataStore* report = nullptr;
    ASSERT_EQ(store.GetChild("lines", report), 1);
    EXPECT_EQ(column(*report, "item"), "件");
    EXPECT_EQ(column(*store.nestedReport(2, "lines"), "item"), "套");
    store.Retrieve();
    // The pointer from GetChild still works after another Retrieve. An unreadable filter is
    // refused with -1, and Filter then leaves no rows, in the report of row 2 as well.
    EXPECT_EQ(report->SetFilter("not an expression"), -1);
    report->Filter();
    EXPECT_EQ(store.nestedReport(1, "lines")->RowCount(), 0);
    EXPECT_EQ(store.nestedReport(2, "lines")->RowCount(), 0);
}

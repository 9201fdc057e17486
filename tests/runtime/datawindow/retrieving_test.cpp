/*
 * Checks what Retrieve does with arguments, values, earlier rows, failures and scripts that
 * interfere. The fixture stores three items with rising prices and days and defines d_find, which
 * selects them by name and day. Handlers on the store record the order of events, and the result
 * of Retrieve is compared with the rows that are left in the store. A result of -1 means failure,
 * while 0 also stands for a cancelled question.
 */
#include "storetest.h"

class Retrieving : public StoreTest {
protected:
    void SetUp() override {
        StoreTest::SetUp();
        ASSERT_TRUE(db.Execute("delete from item"));
        // The quote in the last name would break a statement that was put together from plain
        // text.
        const char* names[] = {"刹车片", "机油", "it's"};
        for (int i = 1; i <= 3; ++i)
            ASSERT_TRUE(db.Execute("insert into item (name, code, price, count, day, moment) values (?, ?, ?, ?, ?, ?)",
                                   {names[i - 1], QString::number(i), Decimal("1.10") * Decimal(i), i,
                                    QDate(2017, 1, i), QDateTime(QDate(2017, 1, i), QTime(8, 5, i))}));
        ASSERT_TRUE(db.Commit());
        define("d_find", R"yaml(
table: item
where: name like :as_name and day <= :ad_to
arguments: {as_name: text, ad_to: date}
columns:
  id:
  name: 名称
  price: 单价
  day: 日期
  moment: 时间
computed:
  since: {value: ad_to}
)yaml");
    }
};

// Stands in for a user who is asked for arguments. An empty answer means that the question was
// cancelled, and asked counts how often it was put.
class Asking : public DataStore {
public:
    bool askArguments(std::vector<Any>& arguments) override {
        ++asked;
        arguments = answer;
        return !answer.empty();
    }
    std::vector<Any> answer;
    int asked = 0;
};

TEST_F(Retrieving, ValuesComeAsTheyAreStored) {
    DataStore store;
    open(store, "d_find");
    QStringList events;
    store.rowfocuschanged = [&](long row) { events << QString("row %1").arg(row); };
    store.retrieveend = [&](long rows) { events << QString("end %1").arg(rows); };
    // The day limit lets two of the three rows in. The first row becomes current before
    // retrieveend tells the count, and the computed column since shows the argument itself.
    EXPECT_EQ(store.Retrieve("%", QDate(2017, 1, 2)), 2);
    EXPECT_EQ(events.join(", "), "row 1, end 2");
    EXPECT_EQ(column(store, "name"), "刹车片 机油");
    EXPECT_EQ(column(store, "price"), "1.1 2.2");
    EXPECT_EQ(column(store, "moment"), "2017-01-01 08:05:01 2017-01-02 08:05:02");
    EXPECT_EQ(column(store, "since"), "2017-01-02 2017-01-02");
    EXPECT_EQ(store.ModifiedCount(), 0);
    EXPECT_EQ(db.SQLCode, 0);

    // An argument beyond the two that are declared is ignored.
    EXPECT_EQ(store.Retrieve("it's", QDate(2017, 1, 9), "surplus"), 1);
    // Nothing is like null, so no row comes; retrieveend still fires, but no row event does.
    EXPECT_EQ(store.Retrieve(Null, QDate(2017, 1, 9)), 0);
    EXPECT_EQ(events.join(", "), "row 1, end 2, row 1, end 1, end 0");
}

TEST_F(Retrieving, MissingArgumentsAreAskedFor) {
    Asking store;
    open(store, "d_find");
    // The question is put when no argument at all is given; one of two is an error without a
    // question.
    EXPECT_EQ(store.Retrieve("%"), -1); // some, but too few
    EXPECT_EQ(store.asked, 0);
    // The day is given as text and has to become a date for the comparison.
    store.answer = {"%", "2017-1-9"};
    EXPECT_EQ(store.Retrieve(), 3);
    store.answer = {};
    EXPECT_EQ(store.Retrieve(), 0); // cancelled
    EXPECT_EQ(store.asked, 2);
    EXPECT_EQ(store.RowCount(), 0);
}

TEST_F(Retrieving, DropsWhatWasThereButKeepsFilterAndSort) {
    DataStore store;
    open(store, "d_item");
    store.SetSort("count D");
    store.SetFilter("count > 1");
    // Retrieve counts the rows it read, including the one that the filter hides.
    EXPECT_EQ(store.Retrieve(), 3);
    EXPECT_EQ(column(store, "count"), "3 2");
    // A deleted row, a selection and an unfinished edit: none of them may outlive the next
    // reading.
    store.DeleteRow(1);
    store.SelectRow(1, true);
    store.type("typed");
    EXPECT_EQ(store.Retrieve(), 3);
    EXPECT_EQ(column(store, "count"), "3 2");
    EXPECT_EQ(store.DeletedCount(), 0);
    EXPECT_FALSE(store.IsSelected(1));
    EXPECT_FALSE(store.isEditing());

    // Setting the same object again drops the rows, the sort and what open had prepared for
    // reading, hence the -1 below.
    store.setDataObject("d_item"); // starts afresh
    EXPECT_EQ(store.RowCount(), 0);
    EXPECT_EQ(store.Retrieve(), -1);
    EXPECT_EQ(store.sortCriteria(), "");
    store.setDataObject("unknown");
    EXPECT_FALSE(store.definition());
    // Without a definition the calls that answer with a number give -1, while at throws.
    EXPECT_EQ(store.InsertRow(0), -1);
    EXPECT_EQ(store.SetItem(1, "name", 1), -1);
    EXPECT_THROW(store.at(1, "name"), Fault);
}

TEST_F(Retrieving, AFailureIsShownAndAnswered) {
    DataStore store;
    open(store, "d_item");
    ASSERT_EQ(store.Retrieve(), 3);
    store.SetItem(2, "name", "typed");
    store.SetFilter("name = 'typed'");
    store.Filter();
    // Set but not yet applied: one row is still shown here. The failed Retrieve applies it, so the
    // three rows from before are visible again.
    store.SetFilter("");
    ASSERT_TRUE(db.Execute("alter table item rename to away"));
    EXPECT_EQ(store.Retrieve(), -1);
    EXPECT_EQ(store.ModifiedCount(), 1) << "what was read for the same stays";
    EXPECT_EQ(store.RowCount(), 3) << "nothing says that some are left out";
    ASSERT_TRUE(db.Execute("alter table away rename to item"));
    // A different select is a different question, so the old rows don't survive its failure.
    store.setSelect("select nothing from nowhere");
    EXPECT_EQ(store.Retrieve(), -1);
    EXPECT_EQ(errors.size(), 2);
    EXPECT_EQ(db.SQLCode, -1);
    EXPECT_EQ(store.RowCount(), 0);
    store.setSelect(store.definition()->select + " ");
    EXPECT_EQ(store.Retrieve(), 3);
}

TEST_F(Retrieving, RowsOfJoinsAreSavedToo) {
    // The columns come from two tables, but only item is saved; amount belongs to stock and is
    // marked as not written.
    define("d_join", R"(
select: "select i.name, i.count, s.amount from stock s join item i on i.name = s.item where i.count > 0"
table: item
key: name
columns:
  name: {heading: 名称, from: i.name}
  count: {heading: 数量, from: i.count}
  amount: {heading: 库存, type: amount(4), written: false}
)");
    ASSERT_TRUE(db.Execute("insert into stock values ('a', '机油', 7)") && db.Commit());
    DataStore store;
    open(store, "d_join");
    ASSERT_EQ(store.Retrieve(), 1) << errors.join(' ');
    EXPECT_EQ(column(store, "amount"), "7");
    // The counts are 1, 2 and 3, and this row holds the 2: 1 + 50 + 3 gives 54.
    store.SetItem(1, "count", 50);
    EXPECT_EQ(store.Update(), 1) << errors.join(' ');
    EXPECT_EQ(stored("select sum(count) from item"), "54");
}

TEST_F(Retrieving, ScriptsMayChangeTheObjectInTheMiddle) {
    DataStore store;
    // Replaces the handlers of the step before, whose away would otherwise fire again in the next
    // one.
    const auto start = [&] {
        open(store, "d_item");
        store.rowfocuschanged = [] {};
        store.retrieveend = [] {};
        store.itemchanged = [] {};
        store.updatestart = [] {};
    };
    // Takes the definition away while the store is still busy with it. Retrieve and AcceptText
    // still answer as if nothing had happened, but Update has nothing left to save and gives -1.
    const auto away = [&] { store.setDataObject("unknown"); };
    start();
    store.rowfocuschanged = away;
    EXPECT_EQ(store.Retrieve(), 3);
    start();
    store.retrieveend = away;
    EXPECT_EQ(store.Retrieve(), 3);
    start();
    store.Retrieve();
    store.itemchanged = away;
    store.type("typed");
    EXPECT_EQ(store.AcceptText(), 1);
    start();
    store.updatestart = away;
    EXPECT_EQ(store.Update(), -1);
    start();
    store.setSelect("select nothing from nowhere");
    store.dberror = away;
    EXPECT_EQ(store.Retrieve(), -1);
    EXPECT_EQ(store.RowCount(), 0);
}

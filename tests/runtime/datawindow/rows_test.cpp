/*
 * Checks the rows of a store in memory: inserting, deleting, converting values, filtering,
 * sorting, finding, copying and selecting. The fixture opens d_memory, an object without a table,
 * and logs each rowfocuschanged in moves. Most tests fill the store with rows named by single
 * letters, act on it, and compare the names in order. Row numbers start at 1, and the current row
 * follows its record when other rows come or go.
 */
#include "storetest.h"

#include "runtime/values/clock.h"

class Rows : public StoreTest {
protected:
    void SetUp() override {
        StoreTest::SetUp();
        define("d_memory", R"(
kind: store
columns:
  name: {type: text(20)}
  code: {type: text(10), nocase: true}
  price: {type: amount(2)}
  count: {type: number, initial: 1}
  day: {type: date, initial: today}
computed:
  value: {value: price * count}
)");
        open(store, "d_memory");
        store.rowfocuschanged = [this](long row) { moves << QString::number(row); };
    }
    // Adds a row for each character, behind those already there, and forgets the moves this
    // caused. In an empty store the first row is current afterwards.
    void fill(const char* names) {
        for (const char* name = names; *name; ++name)
            add(store, {{"name", QString(QChar(*name))}});
        moves.clear();
    }
    std::string names() const { return column(store, "name"); }
    // Empties the log as it reads it, so a check sees what came since the one before.
    std::string moved() { return std::exchange(moves, {}).join(' ').toStdString(); }

    DataStore store;
    QStringList moves;
};

TEST_F(Rows, InsertingKeepsTheCurrentRecord) {
    // A fixed clock makes the initial value today predictable; it is released again below, before
    // other tests run.
    Clock::setWorkstation(QDateTime(QDate(2017, 1, 5), QTime(9, 30)));
    EXPECT_EQ(store.InsertRow(0), 1);
    EXPECT_EQ(moved(), "1");
    EXPECT_EQ(store.GetItemDate(1, "day").date(), QDate(2017, 1, 5));
    EXPECT_EQ(store.GetItemNumber(1, "count").toInt(), 1);
    EXPECT_EQ(store.GetItemStatus(1, 0), New);
    Clock::setWorkstation({});

    // The new row pushes the current record from row 1 to row 2. It is still the same record, so
    // no event tells of it.
    EXPECT_EQ(store.InsertRow(1), 1);
    EXPECT_EQ(store.GetRow(), 2);
    // One past the last row appends. With three rows then, 4 would still be possible, but 5 is
    // refused.
    EXPECT_EQ(store.InsertRow(3), 3);
    EXPECT_EQ(store.InsertRow(5), -1);
    EXPECT_EQ(store.GetRow(), 2);
    EXPECT_EQ(moved(), "");
}

TEST_F(Rows, DeletingMovesToTheRowBelowElseTheLast) {
    fill("abc");
    store.SetRow(2);
    // Row 0 means the current row. c moves up into row 2, and the event fires although the number
    // is the same: another record stands there.
    EXPECT_EQ(store.DeleteRow(0), 1);
    EXPECT_EQ(store.GetRow(), 2);
    EXPECT_EQ(names(), "a c");
    // Nothing is below the last row, so the one above becomes current.
    EXPECT_EQ(store.DeleteRow(2), 1);
    EXPECT_EQ(store.GetRow(), 1);
    EXPECT_EQ(moved(), "2 2 1");
    EXPECT_EQ(store.DeleteRow(1), 1);
    EXPECT_EQ(moved(), ""); // no row is left
    EXPECT_EQ(store.DeleteRow(1), -1);
    EXPECT_EQ(store.GetRow(), 0);
    EXPECT_EQ(store.DeletedCount(), 0); // none was stored
}

TEST_F(Rows, ForeignRowNumbersDoNothing) {
    fill("ab");
    // With two rows, 3 is just past the end. SetRow and SetItem answer -1, GetItemString gives
    // null, while at and set throw.
    for (const long row : {0L, -1L, 3L}) {
        EXPECT_EQ(store.SetRow(row), -1);
        EXPECT_EQ(store.SetItem(row, "name", "x"), -1);
        EXPECT_TRUE(store.GetItemString(row, "name").isNull());
        EXPECT_THROW(store.at(row, "name"), Fault);
        EXPECT_THROW(store.set(row, "name", "x"), Fault);
    }
    EXPECT_EQ(store.SetItem(1, "nowhere", "x"), -1);
    EXPECT_THROW(store.at(1, "nowhere"), Fault);
    EXPECT_THROW(store.GetItemNumber(1, "name"), Fault);
    EXPECT_EQ(moved(), "");

    // A result other than 0 forbids the move, so the current row stays.
    store.rowfocuschanging = [](long, long wanted) { return wanted == 2; };
    EXPECT_EQ(store.SetRow(2), -1);
    EXPECT_EQ(store.GetRow(), 1);
}

TEST_F(Rows, ValuesTakeTheTypeOfTheirColumn) {
    fill("a");
    struct Case {
        const char* column;
        Any value;
        long result;
        const char* kept; // "-": null
    };
    // The cases share one row and build on each other: a refused value has to leave what the case
    // before it stored. Halves are rounded away from zero, as 2.5 to 3 and -0.005 to -0.01. An
    // empty text is kept as such and is not null.
    const Case cases[] = {
        {"count", "12", 1, "12"},
        {"count", " 1,200 ", 1, "1200"},
        {"count", "x", -1, "1200"},
        {"count", Decimal("2.5"), 1, "3"},
        {"price", "49.995", 1, "50"},
        {"price", Decimal("-0.005"), 1, "-0.01"},
        {"price", Null, 1, "-"},
        {"price", "9999999999999999999", -1, "-"},
        {"name", 12, 1, "12"},
        {"name", Decimal("1.50"), 1, "1.5"},
        {"name", "", 1, ""},
        {"day", "2017-1-5", 1, "2017-01-05"},
        {"day", "2017-02-30", -1, "2017-01-05"},
        {"day", DateTime(QDateTime(QDate(2018, 3, 4), QTime(12, 0))), 1, "2018-03-04"},
        {"day", 5, -1, "2018-03-04"},
    };
    for (const Case& each : cases) {
        EXPECT_EQ(store.SetItem(1, each.column, each.value), each.result) << each.column << " " << each.kept;
        const Any kept = store.at(1, each.column);
        EXPECT_EQ(kept.isNull() ? "-" : kept.toString().text(), each.kept) << each.column;
    }
}

TEST_F(Rows, TextsSurviveManyChanges) {
    fill("ab");
    // Long texts replace each other 2000 times in one row; the last one must be whole and the
    // neighbour's untouched.
    const QString text(300, u'车');
    for (int i = 0; i < 2000; ++i)
        store.SetItem(1, "name", text + QString::number(i));
    EXPECT_EQ(store.GetItemString(1, "name").text(), text + "1999");
    EXPECT_EQ(store.GetItemString(2, "name").text(), "b");
}

TEST_F(Rows, FilterHidesWhatIsNotTrue) {
    fill("abcde");
    // The other prices stay null, so comparisons with them are not true and hide their rows.
    store.SetItem(3, "price", 5);
    store.SetItem(5, "price", 9);
    store.SetRow(4);
    moves.clear();

    EXPECT_EQ(store.SetFilter("price > 1"), 1);
    EXPECT_EQ(store.SetFilter("price > "), -1); // the former stays
    EXPECT_EQ(store.SetFilter("price = 'x'"), -1);
    EXPECT_EQ(store.Filter(), 1);
    EXPECT_EQ(names(), "c e"); // null isn't true
    EXPECT_EQ(store.FilteredCount(), 3);
    EXPECT_EQ(moved(), "2"); // what took the place of d
    add(store, {{"name", "n"}});
    // Goes in before e while a, b and d are hidden. When they return, the new row still stands
    // right before e.
    EXPECT_EQ(store.InsertRow(2), 2);
    store.SetItem(2, "name", "m");

    store.SetFilter("");
    store.Filter();
    EXPECT_EQ(names(), "a b c d m e n");
    EXPECT_EQ(store.GetItemString(store.GetRow(), "name").text(), "e");

    // value is price * count, so e has 9 and c has 5. a has a null value, but the other half of
    // the or is true.
    store.SetFilter("value > 8 or upper(name) = 'A'");
    store.Filter();
    EXPECT_EQ(names(), "a e");
    store.SetFilter("1 = 2");
    store.Filter();
    EXPECT_EQ(store.GetRow(), 0);
}

TEST_F(Rows, FilterComparesWithTheRowBeforeAnyIsHidden) {
    fill("abbbc");
    // In a b b b c the rows 3 and 4 equal the one before them. Comparing after some were hidden
    // would give other neighbours.
    store.SetFilter("name = name[-1]");
    store.Filter();
    EXPECT_EQ(names(), "b b");
}

TEST_F(Rows, SortIsStableWithNullsFirst) {
    fill("abcdef");
    // Code and count of the rows a to f; e gets null in place of its empty code below.
    const std::pair<const char*, Any> codes[] = {{"比", 2}, {"阿", 1}, {"Z", 2}, {"a", 1}, {"", 2}, {"比", 1}};
    for (long row = 1; row <= 6; ++row) {
        store.SetItem(row, "code", codes[row - 1].first);
        store.SetItem(row, "count", codes[row - 1].second);
    }
    store.SetItem(5, "code", Null);
    const auto sorted = [&](const char* criteria) {
        EXPECT_EQ(store.SetSort(criteria), 1) << criteria;
        store.Sort();
        return names();
    };
    // Z stands before a, so capitals are told apart here, although the column is nocase.
    EXPECT_EQ(sorted("code"), "e c d b a f"); // GBK, unlike Unicode, has 阿 before 比; equal ones keep their order
    EXPECT_EQ(store.sortCriteria(), "code A");
    // Count 2 comes first with e c a, then count 1 with d b f, both sorted by code. The criteria
    // are read back tidied.
    EXPECT_EQ(sorted(" count  d ,code A"), "e c a d b f");
    EXPECT_EQ(store.sortCriteria(), "count D, code A");
    EXPECT_EQ(sorted("name D"), "f e d c b a");
    EXPECT_EQ(store.SetSort("nowhere A"), -1);
    EXPECT_EQ(store.SetSort("name X"), -1);
    EXPECT_EQ(store.sortCriteria(), "name D");
}

TEST_F(Rows, LongTextsAreSortedToTheirEnd) {
    fill("abc");
    // The codes differ in their last digit alone. Cut short, they would be equal and the counts
    // -1, -2 and -3 would give c b a.
    const char* codes[] = {"A17010500022", "A17010500021", "A17010500022"};
    for (long row = 1; row <= 3; ++row) {
        store.SetItem(row, "code", codes[row - 1]);
        store.SetItem(row, "count", -row);
    }
    store.SetSort("code A, count A");
    store.Sort();
    EXPECT_EQ(names(), "b c a");
}

TEST_F(Rows, FindNeverSearchesBackward) {
    fill("abab");
    store.SetItem(3, "code", "Sc");
    // An end beyond the last row is allowed.
    EXPECT_EQ(store.Find("name = 'b'", 1, 99), 2);
    EXPECT_EQ(store.Find("name = 'b'", 3, 4), 4);
    EXPECT_EQ(store.Find("name = 'b'", 4, 1), 0);
    EXPECT_EQ(store.Find("name = 'c'", 1, 4), 0);
    // Sc is found as SC because the column is nocase.
    EXPECT_EQ(store.Find("code = 'SC'", 1, 4), 3);
    EXPECT_EQ(store.Find("name = ", 1, 4), -1);
}

TEST_F(Rows, RowsAreCopiedAndMoved) {
    fill("abcd");
    DataStore other("d_memory");
    EXPECT_EQ(store.RowsCopy(2, 3, Buffer::Primary, other, 1, Buffer::Primary), 1);
    EXPECT_EQ(column(other, "name"), "b c");
    EXPECT_EQ(other.GetItemStatus(1, 0), NewModified);

    // A target beyond the end appends the row.
    EXPECT_EQ(store.RowsMove(1, 1, Buffer::Primary, store, 99, Buffer::Primary), 1);
    EXPECT_EQ(names(), "b c d a");
    EXPECT_EQ(store.RowsMove(1, 2, Buffer::Primary, store, 1, Buffer::Filter), 1);
    EXPECT_EQ(names(), "d a");
    EXPECT_EQ(store.FilteredCount(), 2);
    // No filter is set, so the two rows moved to the filter buffer pass and come back in front.
    store.Filter();
    EXPECT_EQ(names(), "b c d a");
    // Writes the values of row 1 over row 2 and adds no row.
    store.copyRow(1, 2);
    EXPECT_EQ(names(), "b b d a");
}

TEST_F(Rows, SelectionBelongsToTheRecord) {
    fill("abc");
    store.SelectRow(2, true);
    // b moves up to row 1 and takes its selection along.
    store.DeleteRow(1);
    EXPECT_TRUE(store.IsSelected(1));
    EXPECT_FALSE(store.IsSelected(2));
    store.SelectRow(0, true);
    EXPECT_TRUE(store.IsSelected(1) && store.IsSelected(2));
    store.SelectRow(0, false);
    EXPECT_FALSE(store.IsSelected(1) || store.IsSelected(2));
}

TEST_F(Rows, ScriptsMayTakeRowsAwayUnderTheirEvent) {
    fill("abc");
    // The store is emptied while SetRow is still telling of row 3. The move itself had succeeded,
    // so the answer is 1.
    store.rowfocuschanged = [this](long row) {
        moves << QString::number(row);
        if (row == 3)
            store.Reset();
    };
    EXPECT_EQ(store.SetRow(3), 1);
    EXPECT_EQ(store.RowCount(), 0);
    fill("ab");
    // Here the rows vanish before the move, so SetRow has to find row 2 gone and answer -1.
    store.rowfocuschanging = [this](long, long) { return store.Reset() == 2; };
    EXPECT_EQ(store.SetRow(2), -1);
}

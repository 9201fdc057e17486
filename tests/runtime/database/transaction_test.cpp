/*
 * Runs u_transaction against a real SQLite file and checks what it reports, when it holds locks
 * and what a rollback or failure leaves behind. SQLCode is 0 after success, 100 when no row was
 * found or touched, and negative after an error. A write stays pending until Commit or Rollback,
 * and a second u_transaction on the same file shows what others can see or do meanwhile.
 */
#include "smalldatabase.h"

#include "runtime/database/sqliteconnection.h"

#include <sqlite3.h>

using Transaction = SmallDatabase;

TEST_F(Transaction, AThousandTimesTenFenIsAHundred) {
    ASSERT_TRUE(db.Execute("update item set price = 0"));
    for (int i = 0; i < 1000; ++i)
        ASSERT_TRUE(db.Execute("update item set price = price + ?", {Decimal("0.10")}));
    ASSERT_TRUE(db.Commit());

    u_transaction other;
    ASSERT_TRUE(other.Connect(source()));
    Decimal price;
    // The comparison happens inside the database: 1000 times 0.10 must be exactly 100, which a sum
    // of binary fractions would miss. Reading through a second connection shows that the stored
    // value is exact too.
    ASSERT_TRUE(other.Select("select price from item where price = 100 and price - 100.00 = 0", {}, price));
    EXPECT_TRUE(bool(price == Decimal("100.00")));
}

TEST_F(Transaction, SelectKeepsVariablesWithoutARow) {
    String name = "before";
    Decimal price = 5;
    // Neither a missing row (100) nor a failed statement (-1) may touch the variables, so callers
    // can preset defaults.
    EXPECT_FALSE(db.Select("select name, price from item where id = ?", {77}, name, price));
    EXPECT_EQ(db.SQLCode, 100);
    EXPECT_FALSE(db.Select("select name, price from nowhere", {}, name, price));
    EXPECT_EQ(db.SQLCode, -1);
    EXPECT_EQ(name.text(), "before");
    EXPECT_EQ(price.toText(), "5");

    // Columns are assigned from left to right. The variable name first gets 现金 and then the code,
    // which the seed row leaves null.
    ASSERT_TRUE(db.Select("select name, code, price from item", {}, name, name, price));
    EXPECT_EQ(db.SQLCode, 0);
    EXPECT_TRUE(name.isNull());
    EXPECT_EQ(price.toText(), "12.5");
    // One column for two variables is a mistake in the calling code, so it throws where a database
    // error would only set SQLCode.
    EXPECT_THROW(db.Select("select name from item", {}, name, price), Fault);
}

TEST_F(Transaction, CursorLetsOtherStatementsRun) {
    for (int i = 1; i <= 3; ++i)
        ASSERT_TRUE(db.Execute("insert into stock values (?, '件', ?)", {i, i}));
    String place;
    QString seen;
    auto cursor = db.Open("select place from stock order by place");
    while (cursor.Fetch(place)) {
        seen += place.text();
        // Deletes the row just fetched, and then goes on fetching. The open cursor must neither
        // block the write nor skip a row because of it.
        ASSERT_TRUE(db.Execute("delete from stock where place = ?", {place}));
    }
    EXPECT_EQ(seen, "123");
    EXPECT_EQ(db.SQLCode, 100);
    // The table is empty by now. Execute returns false for "nothing touched" as well as for
    // errors, and only SQLCode tells them apart.
    EXPECT_FALSE(db.Execute("delete from stock"));
    EXPECT_EQ(db.SQLCode, 100);
}

TEST_F(Transaction, OthersSeeWhatIsCommitted) {
    u_transaction other;
    ASSERT_TRUE(other.Connect(source()));
    const auto otherPrice = [&] {
        Decimal price;
        other.Select("select price from item", {}, price);
        return price.toText();
    };
    ASSERT_TRUE(db.Execute("update item set price = 1"));
    EXPECT_EQ(otherPrice(), "12.5"); // reading waits for nobody
    ASSERT_TRUE(db.Commit());
    EXPECT_EQ(otherPrice(), "1");
    ASSERT_TRUE(db.Execute("update item set price = 2"));
    ASSERT_TRUE(db.Rollback());
    EXPECT_EQ(otherPrice(), "1");
}

TEST_F(Transaction, SecondWriterIsToldAfterItsPatience) {
    // patience is static, so it is shortened only around this Connect and then set to 5000 for
    // whatever follows.
    SqliteConnection::patience = 50;
    u_transaction other;
    ASSERT_TRUE(other.Connect(source()));
    SqliteConnection::patience = 5000;
    ASSERT_TRUE(db.Execute("update item set price = 1"));

    EXPECT_FALSE(other.Execute("update item set price = price + 5"));
    EXPECT_EQ(other.SQLCode, -1);
    EXPECT_TRUE(other.SQLErrText.contains("占用")) << other.SQLErrText.toStdString();
    // The refused statement leaves no transaction open, so other can simply try again without a
    // Rollback.
    EXPECT_FALSE(other.inTransaction());

    ASSERT_TRUE(db.Commit());
    EXPECT_TRUE(other.Execute("update item set price = price + 5") && other.Commit());
    // 1 + 5 = 6: the second attempt worked on the price that db had committed, not on the 12.5
    // from before.
    EXPECT_EQ(answer("select price from item").text(), "6");

    db.Begin(); // what is read from now on stays so
    // Without Begin, an update that finds no row would give the lock back. After Begin it is kept,
    // and so the next write of other fails.
    EXPECT_FALSE(db.Execute("update item set price = 4 where name = 'nobody'"));
    EXPECT_FALSE(other.Execute("update item set price = 7"));
}

TEST_F(Transaction, AFileHeldByAnotherProgramIsNamed) {
    // Taken directly on the connection, past u_transaction, to stand for a foreign program.
    // Connect itself must then fail and name the file.
    db.forReading().run("begin exclusive");
    SqliteConnection::patience = 50;
    u_transaction other;
    EXPECT_FALSE(other.Connect(source()));
    SqliteConnection::patience = 5000;
    EXPECT_TRUE(other.SQLErrText.contains("占用") && other.SQLErrText.contains("business.db"));
    db.forReading().run("rollback");
    EXPECT_TRUE(other.Connect(source()));
}

TEST_F(Transaction, AStatementThatWritesNothingHoldsNoLock) {
    u_transaction other;
    ASSERT_TRUE(other.Connect(source()));
    // The item is missing, which is half of the key, so the insert fails. As the first statement
    // of its transaction it must not leave the write lock behind, and neither must the update
    // below that finds no row.
    EXPECT_FALSE(db.Execute("insert into stock (place) values ('x')"));
    EXPECT_TRUE(other.Execute("update item set price = 2") && other.Commit()) << other.SQLErrText.toStdString();
    EXPECT_FALSE(db.Execute("update item set price = 4 where name = 'nobody'"));
    EXPECT_EQ(db.SQLCode, 100);
    EXPECT_TRUE(other.Execute("update item set price = 3") && other.Commit()) << other.SQLErrText.toStdString();
}

TEST_F(Transaction, AValueThatFitsNoColumnIsAnError) {
    // A fraction for the whole number column count is refused, not rounded, although surplus
    // places of an amount are rounded when stored.
    const std::pair<const char*, Any> cases[] = {{"price", Decimal("99999999999999")},
                                                 {"price", "many"},
                                                 {"count", "many"},
                                                 {"count", Decimal("2.5")},
                                                 {"moment", "soon"},
                                                 {"day", 5},
                                                 {"price", Date()}};
    for (const auto& [column, value] : cases) {
        EXPECT_FALSE(db.Execute(QString("update item set %1 = ?").arg(column), {value})) << column;
        EXPECT_EQ(db.SQLCode, -1) << column;
    }
    EXPECT_FALSE(db.inTransaction());
}

TEST_F(Transaction, TheErrorTextOutlivesTheRollback) {
    EXPECT_FALSE(db.Execute("insert into stock (place) values ('x')"));
    const QString why = db.SQLErrText;
    EXPECT_FALSE(why.isEmpty());
    ASSERT_TRUE(db.Rollback());
    // The text survives a successful Rollback, so a caller can roll back first and show the reason
    // afterwards. The next statement that succeeds clears it.
    EXPECT_EQ(db.SQLErrText, why);
    ASSERT_TRUE(db.Execute("update item set price = 1"));
    EXPECT_EQ(db.SQLErrText, "");
}

TEST_F(Transaction, NamesDuplicatesAndRules) {
    ASSERT_TRUE(db.Execute("insert into item (code) values ('K1')"));
    // Letter case and blanks at the end don't count, so 'k1 ' collides with 'K1'. The two codes
    // below are empty by the same rule, and the index covers only filled ones, so both get in.
    EXPECT_FALSE(db.Execute("insert into item (code) values ('k1 ')"));
    EXPECT_TRUE(db.duplicate);
    EXPECT_TRUE(db.Execute("insert into item (code) values ('')") &&
                db.Execute("insert into item (code) values (' ')"));
    EXPECT_FALSE(db.duplicate);

    EXPECT_FALSE(db.Execute("insert into stock values ('a', 'b', -1)"));
    // The trigger raises '-12 less than nothing'. The leading number ends up in SQLDBCode and the
    // rest in SQLErrText.
    EXPECT_EQ(db.SQLDBCode, -12);
    EXPECT_EQ(db.SQLErrText, "less than nothing");
    // The seed row, K1 and the two empty codes make 4. The failing insert undid only itself.
    EXPECT_EQ(answer("select count(*) from item").text(), "4"); // what came before is still pending
}

TEST_F(Transaction, NumbersOfDeletedRowsDontComeBack) {
    ASSERT_TRUE(db.Execute("insert into item (name) values ('x')"));
    ASSERT_TRUE(db.Execute("delete from item where name = 'x'"));
    ASSERT_TRUE(db.Execute("insert into item (name) values ('y')"));
    // The seed row has 1 and the deleted row had 2. Reusing 2 would let old references point to a
    // new row.
    EXPECT_EQ(answer("select id from item where name = 'y'").text(), "3");
}

TEST_F(Transaction, ReadOnlyFileIsReadAndNotWritten) {
    // Permissions are checked when a file is opened, so the connection has to be closed and made
    // anew.
    db.Disconnect();
    QFile::setPermissions(path("business.db"), QFile::ReadOwner);
    ASSERT_TRUE(db.Connect(source()));
    if (geteuid() == 0) // whom no permission stops
        db.forReading().run("pragma query_only = 1");
    EXPECT_EQ(answer("select price from item").text(), "12.5");
    EXPECT_FALSE(db.Execute("update item set price = 1"));
    EXPECT_TRUE(db.SQLErrText.contains("只读")) << db.SQLErrText.toStdString();
}

TEST_F(Transaction, FullDiskLosesOnlyThePendingWork) {
    ASSERT_TRUE(db.Execute("update item set price = 77") && db.Commit());
    // Limits the file to 12 pages, so that SQLite reports a full disk. At its default of 4096
    // bytes a page that is 49152 bytes, which 200 names of 1000 characters exceed well before the
    // loop ends.
    db.forReading().run("pragma max_page_count = 12");
    ASSERT_TRUE(db.Execute("update item set price = 1"));
    bool failed = false;
    for (int i = 0; i < 200 && !failed; ++i)
        failed = !db.Execute("insert into item (name) values (?)", {QString(1000, '*')});
    ASSERT_TRUE(failed);
    EXPECT_TRUE(db.SQLErrText.contains("磁盘")) << db.SQLErrText.toStdString();
    ASSERT_TRUE(db.Rollback());
    EXPECT_EQ(answer("select price from item").text(), "77");
    EXPECT_TRUE(db.Execute("update item set price = 78") && db.Commit());
}

TEST_F(Transaction, NothingIsCommittedAfterTheDatabaseGaveUp) {
    ASSERT_TRUE(db.Execute("insert into item (name) values ('first')"));
    db.forWriting().run("rollback"); // as it does by itself when the disk fails
    // The first insert is already gone. If this one quietly began a new transaction, Commit would
    // store half of the work, so both are refused until Rollback acknowledges the loss.
    EXPECT_FALSE(db.Execute("insert into item (name) values ('second')"));
    EXPECT_FALSE(db.Commit());
    ASSERT_TRUE(db.Rollback());
    EXPECT_EQ(answer("select count(*) from item").text(), "1");
}

TEST_F(Transaction, HooksSeeAndFailStatements) {
    QStringList log;
    db.log = &log;
    // A fault thrown here doesn't reach the caller of Execute: it turns into false and its text
    // into SQLErrText.
    db.beforeWrite = [](const QString& sql) {
        if (sql.contains("stock"))
            throw Fault("on purpose");
    };
    EXPECT_TRUE(db.Execute("update item set price = 2"));
    EXPECT_FALSE(db.Execute("insert into stock values ('a', 'b', 1)"));
    EXPECT_EQ(db.SQLErrText, "on purpose");
    // This query names stock too and still gets its answer, because reading doesn't pass through
    // beforeWrite.
    EXPECT_EQ(answer("select count(*) from stock").text(), "0");
    EXPECT_EQ(log.size(), 3);
}

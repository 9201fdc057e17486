/*
 * Runs transactions, postings and DataStore saves through ODBC against a TestServer that the
 * fixture controls directly. The server shows its mishap hook the text of a statement, and the
 * hook can answer with an error or a lost connection, before or after the statement is carried
 * out. The tests then check what is stored, what the user is told and whether the next try books
 * exactly once. Version, collation and refuses are plain settings of the server, so a test puts
 * them right again before it expects normal answers.
 */
#include "smalldatabase.h"

#include "runtime/datawindow/posting.h"
#include "tests/server/serversession.h"

// The same statements on a server, through the driver that offices use.
class Odbc : public SmallDatabase {
protected:
    // The base SetUp is not called, since db connects to the server here. Schema and seed are
    // written first because the server is given nothing but their folder.
    void SetUp() override {
        write("schema.yaml", schema);
        write("seed.yaml", "item:\n  - {name: 现金, price: 10}\n");
        server.emplace(folder.path());
        ASSERT_TRUE(db.Connect(server->source())) << db.SQLErrText.toStdString();
        Definition::add(Definition::load("table: item\ncolumns: {name: , price: }\norder: id\n", "d_odbc"));
    }
    // The function in waitForServer may refer to local variables of a finished test, so it is
    // emptied first. db disconnects while the server still exists.
    void TearDown() override {
        waitForServer = {};
        db.Disconnect();
        server.reset();
        SmallDatabase::TearDown();
    }

    // The nth statement from now with this text has the mishap.
    void strike(const QString& text, const TestServer::Mishap& mishap, int nth = 1) {
        // left lives on inside the lambda and counts down only at statements that contain the
        // text. With nth = 2 the first match passes, the second is hit, and later ones pass
        // because left is below zero. An empty text matches every statement.
        server->mishap = [=, left = nth](const QString& sql) mutable {
            return sql.contains(text) && --left == 0 ? mishap : TestServer::Mishap();
        };
    }
    // Two statements in one posting, so that half a posting would show in booked(). places counts
    // up at failed tries too; a repeated posting thus never meets the key of an earlier row.
    Posted raise() {
        return post(db, [](Posting& posting) {
            posting.execute("update item set price = price + 1");
            posting.execute("insert into stock values (?, '件', 1)", {"A" + QString::number(++places)});
        });
    }
    // At the next commit, before or after it is done
    void vanish(decltype(TestServer::Mishap::when) when = TestServer::Mishap::After) {
        // Unlike strike this doesn't count: each commit has the mishap until the hook is replaced.
        // refuses is set along with it, so connecting again fails as well.
        server->mishap = [=, this](const QString& sql) {
            if (!sql.contains("commit t"))
                return TestServer::Mishap();
            server->refuses = true;
            return TestServer::Mishap{when};
        };
    }
    // The hook has to go too, or the next commit would make the server vanish once more.
    void comeBack() {
        server->refuses = false;
        server->mishap = {};
    }
    // What a posting has booked so far
    std::string booked() {
        return (answer("select price from item").text() + ' ' + answer("select count(*) from stock").text())
            .toStdString();
    }

    std::optional<TestServer> server;
    static inline int places = 0;
};

TEST_F(Odbc, WritesReadsAndEndsTransactions) {
    ASSERT_TRUE(
        db.Execute("insert into item (name, code, price, count, moment) values (?, ?, ?, ?, ?)",
                   {"机油滤清器[A]", Null, Decimal("12.345"), 3, DateTime(Date(2024, 2, 1), Time(QTime(8, 30)))}))
        << db.SQLErrText.toStdString();
    // The seed row has identity 1, so the first insert gets 2.
    EXPECT_EQ(db.forReading().lastIdentity(), 2);
    ASSERT_TRUE(db.Commit()) << db.SQLErrText.toStdString();
    ASSERT_TRUE(db.Execute("update item set count = 9 where name like ?", {"机油%"}));
    ASSERT_TRUE(db.Rollback());

    // code starts with a value, so that the null has to come from the row and not from an
    // untouched variable.
    String name, code = "x";
    Decimal price;
    Long count;
    DateTime moment;
    ASSERT_TRUE(db.Select("select name, code, price, count, moment from item where price > ?", {11}, name, code, price,
                          count, moment))
        << db.SQLErrText.toStdString();
    EXPECT_EQ(name.text(), "机油滤清器[A]");
    EXPECT_TRUE(code.isNull());
    // The column keeps two places, and 12.345 is rounded up to 12.35.
    EXPECT_EQ(price.toText(), "12.35");
    EXPECT_EQ(count.toInt(), 3);
    EXPECT_EQ(String(moment).text(), "2024-02-01 08:30:00");
    // A statement that finds no row counts as not done, but with 100 in SQLCode instead of an
    // error.
    EXPECT_FALSE(db.Execute("delete from item where count = 5"));
    EXPECT_EQ(db.SQLCode, 100);
}

TEST_F(Odbc, LongTextsArriveWhole) {
    const QString text = QString("长").repeated(9000);
    ASSERT_TRUE(db.Execute("update item set name = ?", {text})) << db.SQLErrText.toStdString();
    EXPECT_EQ(answer("select name from item").text(), text);

    // One statement takes them in any order.
    DataStore store("d_odbc");
    store.SetTransObject(db);
    // Lengths 1, 6, 9000, 1 and 4000 follow each other, so a buffer sized for one row would not do
    // for the next.
    const QString texts[] = {"a", "longer", text, "b", QString("c").repeated(4000)};
    for (const QString& each : texts)
        store.SetItem(store.InsertRow(0), "name", each);
    ASSERT_EQ(store.Update(), 1) << db.SQLErrText.toStdString();
    // The long text is there twice: the update above gave it to the seed row, and the store
    // inserted it again.
    for (const QString& each : texts)
        EXPECT_EQ(answer("select count(*) from item where name = '" + each + "'").text(), each == text ? "2" : "1");
}

TEST_F(Odbc, StoresSaveAndKeepEqualRowsApart) {
    // These rows agree in both columns that d_odbc lists, so name and price alone can't tell the
    // store which of them to change.
    for (int i = 0; i < 2; ++i)
        ASSERT_TRUE(db.Execute("insert into item (name, price) values ('a', 1)"));
    DataStore store("d_odbc");
    store.SetTransObject(db);
    ASSERT_EQ(store.Retrieve(), 3) << db.SQLErrText.toStdString();
    store.SetItem(3, "price", 5);
    store.SetItem(store.InsertRow(0), "name", "b");
    ASSERT_EQ(store.Update(), 1) << db.SQLErrText.toStdString();
    // The row inserted by the last Update is changed without a new Retrieve, so the store must
    // already know which stored row it is.
    store.SetItem(4, "price", 3);
    ASSERT_EQ(store.Update(), 1) << db.SQLErrText.toStdString();
    ASSERT_TRUE(db.Commit());
    // 10 + 1 + 5 + 3 = 19. Had the first save changed both equal rows, the sum would be 23.
    EXPECT_EQ(answer("select sum(price) from item").text(), "19");
}

TEST_F(Odbc, AServerRefusesAmbiguousAndReservedNames) {
    EXPECT_EQ(answer("select name, item.name from item order by name").text(), "Ambiguous column name 'name'.");
    EXPECT_EQ(answer("select name as key from item").text(), "Incorrect syntax near the keyword 'key'.");
    DataStore store("d_odbc");
    store.SetTransObject(db);
    store.setSelect("select name, price from item order by id");
    EXPECT_EQ(store.Retrieve(), 1) << db.SQLErrText.toStdString();
    // The order needs id in both definitions, but only this one lists it as a column; d_odbc
    // leaves it out.
    Definition::add(Definition::load("table: item\ncolumns: {id: , name: }\norder: id\n", "d_numbered"));
    DataStore numbered("d_numbered");
    numbered.SetTransObject(db);
    EXPECT_EQ(numbered.Retrieve(), 1) << db.SQLErrText.toStdString();
}

TEST_F(Odbc, KeepsCredentialsOutOfMessages) {
    // Three ways to fail: a driver that doesn't exist, a wrong password, and a port with a 1 put
    // before its digits, as 5000 would become 15000. Each needs a message, but one without
    // password or user name.
    for (const QString& source :
         {QString("odbc:Driver=NoDriverTopSecret;UID=office;PWD={TopSecret}"), server->source("TopSecret"),
          server->source("TopSecret").replace("Port=", "Port=1")}) {
        EXPECT_FALSE(db.Connect(source));
        EXPECT_FALSE(db.SQLErrText.isEmpty());
        EXPECT_FALSE(db.SQLErrText.contains("TopSecret") || db.SQLErrText.contains("office"))
            << db.SQLErrText.toStdString();
    }
}

TEST_F(Odbc, ChecksTheServerWhenConnecting) {
    // Each setting is put right before the next is tried, as one wrong setting is enough for a
    // refusal and would hide the others.
    const auto refusal = [&] { return db.Connect(server->source()) ? QString() : db.SQLErrText; };
    server->version = 10;
    EXPECT_TRUE(refusal().contains("2012"));
    server->version = 11;
    // The first is not Chinese, the second tells upper from lower case, and the third is Chinese
    // but not of the PRC.
    for (const char* const foreign : {"Latin1_General_CI_AS", "Chinese_PRC_90_CS_AS", "Chinese_Taiwan_Stroke_CI_AS"}) {
        server->collation = foreign;
        EXPECT_TRUE(refusal().contains("Chinese_PRC_90_CI_AS")) << foreign;
    }
    for (const char* const ours : {"Chinese_PRC_CI_AS", "Chinese_Simplified_Pinyin_100_CI_AS_SC_UTF8"}) {
        server->collation = ours;
        EXPECT_EQ(refusal(), "") << ours;
    }
    server->readsWait = true;
    EXPECT_TRUE(refusal().contains("read_committed_snapshot"));
    server->readsWait = false;
    EXPECT_EQ(refusal(), "");
}

TEST_F(Odbc, SaysInChineseWhatIsWrong) {
    // "te" stands in the middle of "item". If the user name were cut out wherever its letters
    // occur, item.code could not be told below.
    ASSERT_TRUE(db.Connect(server->source().replace("UID=office", "UID=te"))); // whose name is a part of others
    // The server names only an index or a constraint for a duplicate, while the user is told the
    // columns behind it. Error 8152 names no column, so its text ends without one.
    const struct {
        int number;
        const char *server, *told;
    } errors[] = {
        {2601,
         "Cannot insert duplicate key row in object 'dbo.item' with unique index 'item_code'. The duplicate key "
         "value is (K1).",
         "已有相同的记录：item.code"},
        {2627, "违反了 PRIMARY KEY 约束“PK__stock__1”。不能在对象“dbo.stock”中插入重复键。重复键值为 (A, 件)。",
         "已有相同的记录：stock.place, stock.item"},
        {515,
         "Cannot insert the value NULL into column 'place', table 'garage.dbo.stock'; column does not allow nulls. "
         "INSERT fails.",
         "不能为空：stock.place"},
        {2628,
         "String or binary data would be truncated in table 'garage.dbo.item', column 'name'. Truncated value: "
         "'很长'.",
         "内容太长，请缩短后再保存：item.name"},
        {8152, "String or binary data would be truncated.", "内容太长，请缩短后再保存。"},
        {1205, "Transaction (Process ID 52) was deadlocked on lock resources.", "与其他用户的操作冲突，请再试一次。"},
        {1222, "Lock request time out period exceeded.", "数据库正被其他程序占用，请稍后再试。"},
    };
    for (const auto& error : errors) {
        strike("update item", {TestServer::Mishap::Before, error.number, error.server});
        EXPECT_FALSE(db.Execute("update item set price = 1"));
        EXPECT_EQ(db.SQLErrText.toStdString(), error.told);
        EXPECT_EQ(db.SQLDBCode, error.number);
        // 2601 and 2627 are the duplicates. 2628 also gives 26 when divided by 100 and has to be
        // left out by hand.
        EXPECT_EQ(db.duplicate, error.number / 100 == 26 && error.number != 2628) << error.number;
    }
}

TEST_F(Odbc, ASmallErrorLeavesWhatCameBefore) {
    ASSERT_TRUE(db.Execute("insert into item (code) values ('K1')"));
    // 'k1' equals 'K1' because the collation ignores case. This error ends only the statement and
    // not the transaction, so K1 is still there for the commit: the seed, K1 and K2 make three.
    EXPECT_FALSE(db.Execute("insert into item (code) values ('k1')"));
    EXPECT_TRUE(db.duplicate);
    ASSERT_TRUE(db.Execute("insert into item (code) values ('K2')") && db.Commit()) << db.SQLErrText.toStdString();
    EXPECT_EQ(answer("select count(*) from item").text(), "3");
}

// Whatever statement the server ends the transaction at: nothing is stored, and the second try books once.
TEST_F(Odbc, AfterADeadlockTheNextTryIsWhole) {
    int failures = 0;
    // Each round strikes one statement later, until a posting has fewer than nth statements and
    // goes through. That ends the loop; 20 is only a bound.
    for (int nth = 1; nth < 20; ++nth) {
        const std::string before = booked();
        strike("", TestServer::deadlock(), nth);
        const Posted done = raise();
        server->mishap = {};
        if (done)
            break;
        ++failures;
        EXPECT_TRUE(done.why.contains("冲突")) << nth << done.why.toStdString();
        EXPECT_EQ(booked(), before) << nth;
        const Posted again = raise();
        EXPECT_TRUE(again) << nth << again.why.toStdString();
        // Each round books once, by its second try, so after three failures this is "13 3".
        EXPECT_EQ(booked(), std::to_string(10 + failures) + ' ' + std::to_string(failures));
    }
    // Without this the test would pass even if the hook never struck.
    EXPECT_GE(failures, 5);
}

TEST_F(Odbc, NothingIsCommittedAfterTheServerGaveUp) {
    ASSERT_TRUE(db.Execute("update item set price = 1"));
    strike("insert into stock", TestServer::deadlock());
    EXPECT_FALSE(db.Execute("insert into stock values ('a', 'b', 1)"));
    // The deadlock has already undone the price. If this insert were let through, it would begin a
    // new transaction and the commit would store half of the work, so everything is refused until
    // the rollback.
    EXPECT_FALSE(db.Execute("insert into stock values ('c', 'd', 1)"));
    EXPECT_FALSE(db.Commit());
    ASSERT_TRUE(db.Rollback());
    EXPECT_EQ(booked(), "10 0");
}

TEST_F(Odbc, ARuleReachesTheScriptWithItsNumber) {
    Definition::add(Definition::load("table: stock\ncolumns: {place: , item: , amount: }\n", "d_stock"));
    DataStore store("d_stock");
    store.SetTransObject(db);
    long code = 0;
    store.dberror = [&](long number, auto&&...) {
        code = number;
        return 1;
    };
    store.SetItem(store.InsertRow(0), "place", "a");
    store.SetItem(1, "item", "b");
    store.SetItem(1, "amount", -1);
    EXPECT_EQ(store.Update(), -1);
    EXPECT_EQ(code, -12);
    EXPECT_EQ(db.SQLErrText, "less than nothing");
    db.Rollback();
    // The refused row is still new in the store: only the amount is corrected, and the second
    // Update inserts it.
    store.SetItem(1, "amount", 1);
    EXPECT_TRUE(store.Update() == 1 && db.Commit()) << db.SQLErrText.toStdString();
}

TEST_F(Odbc, NoErrorOfAScriptIsMissed) {
    // ODBC reports the error of a later statement only once the results before it have been
    // passed. Here these are a count, a count of no rows and a set of rows.
    const char* const scripts[] = {"update item set price = 2; update item set nonsense = 1; update item set price = 3",
                                   "update item set price = 2 where id = 99; update item set nonsense = 1",
                                   "select name from item; update item set nonsense = 1"};
    for (const char* const script : scripts) {
        db.Begin();
        EXPECT_THROW(db.forWriting().run(script), DatabaseError) << script;
        db.Rollback();
    }
}

TEST_F(Odbc, WhatBreaksOffAmongTheRowsIsNoShortList) {
    DataStore store("d_odbc");
    store.SetTransObject(db);
    store.dberror = [](auto&&...) { return 1; };
    // First an error with a number, then a lost connection, both after the select was accepted.
    // The rows that came until then must not pass for the whole list, hence -1; the next Retrieve
    // succeeds without any help.
    for (TestServer::Mishap late : {TestServer::deadlock(), TestServer::Mishap()}) {
        late.when = TestServer::Mishap::After;
        strike("from item", late);
        EXPECT_EQ(store.Retrieve(), -1);
        EXPECT_EQ(store.Retrieve(), 1);
    }
}

// A branch waits 20 ms for each.
TEST_F(Odbc, AStatementCostsOneRoundTrip) {
    ASSERT_TRUE(db.Execute("insert into item (name, price) values (?, 1)", {"a"})); // begins the transaction
    const std::pair<const char*, u_transaction::Values> statements[] = {
        {"insert into item (name) values (?)", {QString("长").repeated(9000)}},
        {"update item set price = ? where name = ?", {Decimal("1.5"), "b"}},
        {"delete from item where name = 'b'", {}},
        {"select name, price from item where price > ?", {0}},
        {"select name from item where name = 'b'", {}},
    };
    for (const auto& [sql, values] : statements) {
        const auto statement = db.forWriting().prepare(sql);
        // The second time uses the same statement after reset(), so neither preparing nor using it
        // again may cost a trip of its own.
        for (int again = 0; again < 2; ++again) {
            const int before = ServerSession::roundTrips;
            for (size_t i = 0; i < values.size(); ++i)
                statement->bind(int(i + 1), values[i]);
            while (statement->step())
                ;
            // Asking again after the end must not send the statement once more, which the count
            // below would show.
            EXPECT_FALSE(statement->step()) << "the end stays the end";
            statement->reset();
            EXPECT_EQ(ServerSession::roundTrips - before, 1) << sql;
        }
    }
    // The identity is fetched by a separate trip, so an insert whose identity nobody wants doesn't
    // pay for it.
    const int before = ServerSession::roundTrips;
    db.forReading().lastIdentity();
    EXPECT_EQ(ServerSession::roundTrips - before, 1);
}

TEST_F(Odbc, NobodyNoticesAConnectionThatDropsOverLunch) {
    // No transaction is open here, so nothing is lost with the connection, and it can be opened
    // again without a word: first for reading, then for a posting.
    server->dropConnections();
    EXPECT_EQ(booked(), "10 0");
    server->dropConnections();
    EXPECT_TRUE(raise());
    EXPECT_EQ(booked(), "11 1");
}

TEST_F(Odbc, AConnectionLostInAPostingStoresNothing) {
    for (const auto when : {TestServer::Mishap::Before, TestServer::Mishap::After}) {
        // The posting's update has gone with the connection. To connect again and carry on would
        // store the insert alone, so the posting fails as a whole, whether or not the insert was
        // carried out.
        strike("insert into stock", {when});
        const Posted done = raise();
        EXPECT_TRUE(done.why.contains("没有保存")) << done.why.toStdString();
        EXPECT_EQ(booked(), "10 0");
    }
    EXPECT_TRUE(raise());
    EXPECT_EQ(booked(), "11 1");
}

TEST_F(Odbc, ACommitWithoutAnAnswerIsLookedUp) {
    // Both times the connection is lost at the commit and only the server knows the outcome: here
    // it was not done, below it was, and that posting counts as a success without being booked
    // again.
    strike("commit t", {TestServer::Mishap::Before});
    const Posted lost = raise();
    EXPECT_TRUE(lost.why.contains("没有保存")) << lost.why.toStdString();
    EXPECT_EQ(booked(), "10 0");
    strike("commit t", {TestServer::Mishap::After});
    EXPECT_TRUE(raise());
    EXPECT_EQ(booked(), "11 1");
}

// The server vanishes together with its answer.
TEST_F(Odbc, AnUndecidedCommitWaitsForTheServer) {
    int asked = 0;
    // True means go on waiting. The first call leaves the server away, the second lets it back, so
    // two calls settle the matter.
    waitForServer = [&](const QString& why) {
        EXPECT_TRUE(why.contains("还不知道"));
        server->refuses = ++asked < 2;
        return true;
    };
    vanish();
    EXPECT_TRUE(raise());
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(booked(), "11 1");

    // Who doesn't wait learns it if the server is back by then, and goes on later otherwise.
    waitForServer = [&](const QString&) {
        server->refuses = false;
        return false;
    };
    vanish();
    EXPECT_TRUE(raise());
    waitForServer = {};
    vanish();
    // This commit was done, but nobody can know it yet. The next posting is refused too, as the
    // server is still away.
    EXPECT_TRUE(raise().why.contains("还不知道"));
    EXPECT_FALSE(raise());
    comeBack();
    EXPECT_TRUE(raise());
    // Five postings since the start, four of them stored: the undecided one counts, the refused
    // one after it doesn't. Price and rows both rise by four.
    EXPECT_EQ(booked(), "14 4");
}

// Whatever became of it: what has been typed since belongs to the same rows.
TEST_F(Odbc, RowsOfAnUndecidedSaveAreStoredOnce) {
    for (const bool isPosting : {true, false})
        for (const auto when : {TestServer::Mishap::After, TestServer::Mishap::Before}) {
            // In the first round there is nothing to delete, which Execute reports as false with
            // 100.
            ASSERT_TRUE(db.Execute("delete from item where name <> '现金'") || db.SQLCode == 100);
            ASSERT_TRUE(db.Commit());
            DataStore store("d_odbc");
            store.SetTransObject(db);
            store.dberror = [](auto&&...) { return 1; };
            const auto save = [&] {
                return isPosting ? bool(post(db, [&](Posting& posting) { posting.save(store); }))
                                 : store.commitChanges();
            };
            ASSERT_EQ(store.Retrieve(), 1);
            for (const char* const name : {"a", "b", "c"})
                store.SetItem(store.InsertRow(0), "name", name);
            store.SetItem(1, "price", 20);
            // From here the store can't know whether a, b and c exist. If they do, a needs an
            // update and b a delete; if not, a is inserted with its new price and b never.
            vanish(when);
            EXPECT_FALSE(save());
            store.SetItem(2, "price", 5);
            store.DeleteRow(3);
            store.SetItem(store.InsertRow(0), "name", "d");
            store.SetItem(1, "price", 30);
            store.SetItemStatus(1, "price", Buffer::Primary, NotModified); // only shown
            comeBack();
            db.forReading();
            store.SetItem(1, "price", 30); // now it is a change
            EXPECT_TRUE(save()) << db.SQLErrText.toStdString();
            EXPECT_EQ(store.ModifiedCount() + store.DeletedCount(), 0);
            EXPECT_EQ(store.Retrieve(), 4);
            std::string stored;
            for (long row = 1; row <= store.RowCount(); ++row)
                stored +=
                    (store.GetItemString(row, "name").text() + String(store.at(row, "price").toDecimal()).text() + ' ')
                        .toStdString();
            // Both outcomes must end in the same four rows. c and d were never given a price and
            // show 0.
            EXPECT_EQ(stored, "现金30 a5 c0 d0 ") << isPosting << when;
        }
}

TEST_F(Odbc, TwoWorkstationsWriteOneAfterTheOther) {
    u_transaction other;
    ASSERT_TRUE(other.Connect(server->source()));
    ASSERT_TRUE(db.Execute("update item set price = 1"));
    Decimal seen;
    ASSERT_TRUE(other.Select("select price from item", {}, seen));
    // A plain read doesn't wait for the open change of db but sees the last committed price.
    EXPECT_EQ(seen.toText(), "10");
    std::thread first([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        db.Commit();
    });
    const Posted second = post(other, [&](Posting& posting) { // what it reads holds until its end
        posting.select("select price from item", {}, seen);
        posting.execute("update item set price = ?", {seen + 5});
    });
    // The posting's select waits for the commit and reads 1, so it writes 6; with the old 10 it
    // would write 15 and the other change would be lost. The join comes before db is used here
    // again.
    first.join();
    EXPECT_TRUE(second) << second.why.toStdString();
    EXPECT_EQ(answer("select price from item").text(), "6");
}

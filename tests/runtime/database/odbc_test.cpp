#include "smalldatabase.h"

#include "runtime/datawindow/datastore.h"

// The same statements through ODBC, with the driver that needs no server.
class Odbc : public SmallDatabase {
protected:
    void SetUp() override {
        write("schema.yaml", schema);
        Schema::setCurrent(Schema::load(path("schema.yaml")));
        ASSERT_TRUE(db.Connect("odbc:Driver=SQLite3;Database=" + path("odbc.db"))) << db.SQLErrText.toStdString();
        db.forReading().run("create table item (id integer primary key, name varchar(20), code varchar(10), "
                            "price decimal(19, 2), count integer, moment timestamp)\ngo\n"
                            "create unique index code on item (code)");
    }
};

TEST_F(Odbc, WritesReadsAndEndsTransactions) {
    ASSERT_TRUE(
        db.Execute("insert into item (name, code, price, count, moment) values (?, ?, ?, ?, ?)",
                   {"机油滤清器[A]", Null, Decimal("12.345"), 3, DateTime(Date(2024, 2, 1), Time(QTime(8, 30)))}))
        << db.SQLErrText.toStdString();
    EXPECT_EQ(db.forReading().lastIdentity(), 1);
    ASSERT_TRUE(db.Commit());
    ASSERT_TRUE(db.Execute("update item set count = 9 where name like ?", {"机油%"}));
    ASSERT_TRUE(db.Rollback());

    String name, code = "x";
    Decimal price;
    Long count;
    DateTime moment;
    ASSERT_TRUE(db.Select("select name, code, price, count, moment from item where price > ?", {1}, name, code, price,
                          count, moment))
        << db.SQLErrText.toStdString();
    EXPECT_EQ(name.text(), "机油滤清器[A]");
    EXPECT_TRUE(code.isNull());
    EXPECT_EQ(price.toText(), "12.35");
    EXPECT_EQ(count.toInt(), 3);
    EXPECT_EQ(String(moment).text(), "2024-02-01 08:30:00");
    EXPECT_FALSE(db.Execute("delete from item where count = 5"));
    EXPECT_EQ(db.SQLCode, 100);
}

TEST_F(Odbc, LongTextsArriveWhole) {
    const QString text = QString("长").repeated(3000);
    ASSERT_TRUE(db.Execute("insert into item (name) values (?)", {text}));
    EXPECT_EQ(answer("select name from item").text(), text);
}

TEST_F(Odbc, StoresSaveAndKeepEqualRowsApart) {
    Definition::add(Definition::load("table: item\nkey: name\ncolumns: {name: , price: }\n", "d_odbc"));
    for (int i = 0; i < 2; ++i)
        ASSERT_TRUE(db.Execute("insert into item (name, price) values ('a', 1)"));
    DataStore store("d_odbc");
    store.SetTransObject(db);
    ASSERT_EQ(store.Retrieve(), 2) << db.SQLErrText.toStdString();
    store.SetItem(2, "price", 5);
    store.SetItem(store.InsertRow(0), "name", "b");
    ASSERT_EQ(store.Update(), 1) << db.SQLErrText.toStdString();
    store.SetItem(3, "price", 3);
    ASSERT_EQ(store.Update(), 1) << db.SQLErrText.toStdString();
    ASSERT_TRUE(db.Commit());
    EXPECT_EQ(answer("select sum(price) from item").text(), "9");
}

TEST_F(Odbc, SavepointUndoesOneStep) {
    ASSERT_TRUE(db.Execute("insert into item (name) values ('a')"));
    Connection& connection = db.forWriting();
    connection.savepoint();
    ASSERT_TRUE(db.Execute("insert into item (name) values ('b')"));
    connection.rollbackToSavepoint();
    ASSERT_TRUE(db.Commit());
    EXPECT_EQ(answer("select count(*) from item").text(), "1");
}

TEST_F(Odbc, KeepsCredentialsOutOfMessages) {
    EXPECT_FALSE(db.Connect("odbc:Driver=NoDriverTopSecret;UID=keeper;PWD={TopSecret}"));
    EXPECT_FALSE(db.SQLErrText.isEmpty());
    EXPECT_FALSE(db.SQLErrText.contains("TopSecret") || db.SQLErrText.contains("keeper"))
        << db.SQLErrText.toStdString();
}

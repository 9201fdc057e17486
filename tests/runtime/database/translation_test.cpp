/*
 * Runs statements in the server's SQL dialect on the SQLite file and compares the results with
 * what the server would answer. The fixture adds three rows to the seed row and stops the clock,
 * so that every expected value can be worked out by hand. Tables of cases then go through
 * constants, parameters, stored amounts and refused statements. The last test looks at the
 * translated text itself, with the server as its target.
 */
#include "smalldatabase.h"

#include "runtime/database/translation.h"
#include "runtime/values/clock.h"

// Statements in the server's dialect, and what the server would answer.
class Dialect : public SmallDatabase {
protected:
    void SetUp() override {
        SmallDatabase::SetUp();
        // Together with the seed row, the prices are 12.5, 100.1, 0.2 and 7, which add up to
        // 119.8. The blank after 乙件, the small letter in a2, the empty code and the null name are
        // deliberate, as many cases depend on them.
        for (const char* row : {"'甲件', 'A1', 100.10, 0.5, 3, '2024-01-31', '2024-01-31 08:30:00'",
                                "'乙件 ', 'a2', 0.20, 1.25, 2, '2024-02-01', '2024-02-01 00:00:00'",
                                "null, '', 7, null, null, null, null"})
            ASSERT_TRUE(db.Execute(
                QString("insert into item (name, code, price, rate, count, day, moment) values (%1)").arg(row)))
                << db.SQLErrText.toStdString();
        // Committed, so that a Rollback in a test returns to these four rows.
        ASSERT_TRUE(db.Commit());
        // The 89 milliseconds must not show: getdate() is expected to answer 14:06:07.
        Clock::setServer(QDateTime(QDate(2024, 3, 5), QTime(14, 6, 7, 89)));
    }
    // The clock is set through a static call and would stay stopped for later tests.
    void TearDown() override {
        Clock::setServer({});
        SmallDatabase::TearDown();
    }
};

TEST_F(Dialect, AnswersLikeTheServer) {
    // Amounts are exact decimals. For A1, price / 3 is 100.1 / 3 = 33.366667 to six places, and
    // rounded to two it is 33.37. Half a cent goes away from zero: 100.1 * 0.5 * 0.5 = 25.025
    // becomes 25.03. Nulls drop out of comparisons, so price > count holds only for A1, because
    // two of the rows have no count.
    const struct {
        // Blanks at the end are ignored by = but not by like: '乙件 ' equals '乙件', yet '_件' finds
        // only 甲件. A null name matches neither like '%' nor not like '%件%', which gives 3 and 1.
        const char* sql;
        // Only the first column of the first row, as text without trailing zeros. "null" also
        // stands for an empty result, as in the join with stock, which has no rows here.
        const char* answer;
    } cases[] = {
        // amounts meet constants, whole numbers and one another
        {"select count(*) from item where price = 0.2", "1"},
        {"select count(*) from item where price - 100 <> 0.1", "3"},
        {"select count(*) from item where price + rate > 100.5 and price + rate < 100.7", "1"},
        {"select count(*) from item where count > 2.5", "1"},
        {"select count(*) from item where price > count", "1"},
        {"select count(*) from item where price in (7, 0.20)", "2"},
        {"select count(*) from item where price between 0.1 and 7", "2"},
        {"select count(*) from item where isnull(price, 0) = 7", "1"},
        {"select sum(price) from item", "119.8"},
        {"select sum(price) + 1 from item", "120.8"},
        {"select sum(price) from item having sum(price) > 119", "119.8"},
        {"select name from item group by name having sum(price) > 100", "甲件"},
        {"select -price from item where code = 'A1'", "-100.1"},
        {"select price * 2 from item where code = 'A1'", "200.2"},
        {"select price * rate from item where code = 'A1'", "50.05"},
        {"select price * 0.1 from item where code = 'A1'", "10.01"},
        {"select price / 3 from item where code = 'A1'", "33.366667"},
        {"select round(price / 3, 2) from item where code = 'A1'", "33.37"},
        {"select sum(round(price * rate * 0.5, 2)) from item where code = 'A1'", "25.03"},
        {"select price / count from item where code = 'a2'", "0.1"},
        {"select max(case when count = 3 then price else 0 end) from item", "100.1"},
        {"select case count when 3 then 0.5 else 0 end from item where code = 'A1'", "0.5"},
        {"select price from item where price = (select max(price) from item)", "100.1"},
        {"select total from (select sum(price) as total from item) as t where total > 100", "119.8"},
        {"select 0 as a, price from item union all select price, 1 from item order by 1 desc", "100.1"},
        {"select 0.5 from item", "0.5"},
        {"select 0 as ismodify from item", "0"},
        {"select isnull(rate, 0) from item where name is null", "0"},
        // texts: blanks at the end and the case of Latin letters don't count, with columns and without
        {"select name from item where name = '乙件'", "乙件 "},
        {"select count(*) from item where code = 'a1'", "1"},
        {"select count(*) from item where left(code, 1) = 'A'", "2"},
        {"select left(name, 1) from item where code = 'A2  '", "乙"},
        {"select count(distinct left(code, 1)) from item where code <> ''", "1"},
        {"select count(*) from item where isnull(code, '') + 'X' = 'A1x'", "1"},
        {"select max(code) from item", "a2"},
        {"select name + '-' + code from item where price = 0.2", "乙件 -a2"},
        {"select count(*) from item where name + 'x' is null", "1"},
        {"select count(*) from item where code like 'a%'", "2"},
        {"select count(*) from item where name like '%'", "3"},
        {"select count(*) from item where name like '_件'", "1"},
        {"select count(*) from item where name not like '%件%'", "1"},
        {"select name from item where name <> '现金' order by name desc", "乙件 "},
        // moments
        {"select count(*) from item where moment <= '2024-02-01'", "2"},
        {"select count(*) from item where moment < '2024-2-1'", "1"},
        {"select day from item where code = 'A1'", "2024-01-31"},
        {"select getdate ( ) from sysobjects", "2024-03-05 14:06:07"},
        {"select count(*) from item where moment < getdate()", "2"},
        // the rest
        {"select top 1 name from item order by price desc", "甲件"},
        {"select distinct top 2 zt from item", "未付"},
        {"select max ( convert ( integer , code ) ) from item", "null"},
        {"select convert(varchar(10), price) + '元' from item where code = 'A1'", "100.1元"},
        {"select convert(varchar(10), moment) from item where code = 'A1'", "2024-01-31"},
        {"select a.name from item a inner join stock b on b.item = a.name", "null"},
        {"select count(*) from item where exists (select 1 from stock where item = item.name)", "0"},
        {"select count(*) from item where (count = 2 or count = 3) and not (price = 7)", "2"},
        {"select count(*) from item where name not in (select item from stock)", "4"},
        {"select [count] from ITEM where Code = 'a1' -- a remark", "3"},
    };
    for (const auto& one : cases)
        EXPECT_EQ(answer(one.sql).text().toStdString(), one.answer) << one.sql;
}

TEST_F(Dialect, RowsComeInTheOrderOfEntry) {
    ASSERT_TRUE(db.Execute("insert into item (name) values ('阿')")); // first in the index on name
    QString names;
    String name;
    // SQLite may use the index on name for this condition and would then deliver the rows sorted
    // by name. The server's order of entry has to win. The row with a null name fails the
    // condition and is missing from the result.
    auto cursor = db.Open("select name from item where name > ''");
    while (cursor.Fetch(name))
        names += name.text();
    EXPECT_EQ(names, "现金甲件乙件 阿");
}

TEST_F(Dialect, ParametersTakeTheTypeTheyMeet) {
    // The column or expression next to a parameter decides how its value is read, so 7, 7.00 and
    // the text "7" all find the same price. In price > ? * 2 the value 3 makes 6, which leaves
    // 12.5, 100.1 and 7.
    const struct {
        const char* where;
        // A Date compared with a moment means midnight at its start. That is why <= on 2024-02-01
        // finds 2 rows and < only 1. A number for a text column is no error and just finds
        // nothing, and a null finds nothing either.
        Any value;
        int rows;
    } cases[] = {
        {"price = ?", 7, 1},
        {"price = ?", Decimal("7.00"), 1},
        {"price = ?", "7", 1},
        {"price > ? * 2", 3, 3},
        {"isnull(price, ?) = 7", 0, 1},
        {"count = ?", Decimal("3.0"), 1},
        {"count > ?", Decimal("2.5"), 1},
        {"moment <= ?", Date(2024, 2, 1), 2},
        {"moment < ?", Date(2024, 2, 1), 1},
        {"day = ?", DateTime(Date(2024, 1, 31)), 1},
        {"moment < ?", "2024-02-01", 1},
        {"name like '%' + ?", "件", 1},
        {"code = ?", 5, 0},
        {"price = ?", Null, 0},
        {"name in ('x', ?)", "甲件", 1},
        {"? = 0 or count = 3", 0, 4},
    };
    for (const auto& one : cases)
        EXPECT_EQ(answer(QString("select count(*) from item where ") + one.where, {one.value}).text().toInt(), one.rows)
            << one.where;
}

TEST_F(Dialect, StoredAmountsFitTheirColumn) {
    // A result is rounded to the two places of price when it is stored, halves away from zero:
    // 100.10 + 0.005 = 100.105 becomes 100.11, and 0 - 0.125 becomes -0.13.
    const struct {
        const char* assignment;
        Any value;
        const char* stored;
    } cases[] = {
        {"price = ?", Decimal("49.9995"), "50"},
        {"price = price + ?", Decimal("0.005"), "100.11"},
        {"price = rate + ?", Decimal("0"), "0.5"},
        {"price = price * ?", Decimal("1.005"), "100.6"},
        {"price = ? - 0.125", 0, "-0.13"},
        {"price = count + ?", 1, "4"},
        {"price = case when price > ? then 1.5 end", 1, "1.5"},
    };
    for (const auto& one : cases) {
        ASSERT_TRUE(db.Execute(QString("update item set ") + one.assignment + " where code = 'A1'", {one.value}))
            << one.assignment << db.SQLErrText.toStdString();
        EXPECT_EQ(answer("select price from item where code = 'A1'").text().toStdString(), one.stored)
            << one.assignment;
        // Each case starts again from the price 100.10.
        ASSERT_TRUE(db.Rollback());
    }
}

TEST_F(Dialect, SaysWhatItDoesNotUnderstand) {
    // SQLite by itself would accept several of these and answer something else: it compares
    // amounts with text by storage class, and may take "x" in double quotes for a string. They
    // have to be refused with a message instead of giving a wrong result.
    for (const char* sql :
         {"select price from item where price > 'many'", "select moment + 1 from item", "select avg(price) from item",
          "select name from item where name = 'x", "select price + name from item", "select missing from item",
          "select name from nowhere", "select price % 2 from item", "update item set price 5",
          "select name from item where \"x\" = name"}) {
        EXPECT_FALSE(db.Execute(sql)) << sql;
        EXPECT_EQ(db.SQLCode, -1) << sql;
        EXPECT_FALSE(db.SQLErrText.isEmpty()) << sql;
    }
}

TEST_F(Dialect, AServerGetsTheStatementsAsTheyAre) {
    const auto translated = [](const QString& sql) {
        // Needs no server, since only the text is compared. Blanks are removed because spacing
        // doesn't matter, which also strips them from inside literals.
        return Translation::of(sql, Schema::current(), Translation::Server).sql.remove(' ').toStdString();
    };
    // top, isnull, + between texts and the constant 0.5 pass through unchanged, as the server
    // knows them all.
    EXPECT_EQ(translated("select top 5 isnull(price, 0.5) + 1 from item where name = 'a' + ? order by name"),
              "selecttop5isnull(price,0.5)+1fromitemwherename='a'+?orderbyname");
    // a code that is no number mustn't end the search for the next one
    EXPECT_EQ(translated("select max(convert(integer, code)) from item"),
              "selectmax(try_convert(integer,code))fromitem");
}

/*
 * Parses the expressions that layouts and filters use and checks their values, their types and the
 * messages for wrong ones. Rows plays both parts an Expression needs: the scope that resolves
 * names while a text is parsed, and the context that delivers cells, pages and groups when value
 * is called. The fixture fills it with three rows. Its counter of reads and its version number
 * show whether sums are kept between calls.
 */
#include "runtime/datawindow/expression.h"
#include "runtime/values/clock.h"
#include "runtime/values/functions.h"

#include <gtest/gtest.h>

namespace {
// Rows in memory that count how often they are read.
class Rows : public ExpressionContext, public ExpressionScope {
public:
    // Columns are numbered from 1 in the order they are added. find lowers the name it is asked
    // for, so names have to be registered in lower case.
    void column(const char* name, Any::Type type, std::vector<Any> values, bool noCase = false) {
        columns.push_back(std::move(values));
        names[QString::fromUtf8(name)] = {static_cast<int>(columns.size()), type, noCase};
    }
    // Parses at once with this object as the scope, so whatever the text names has to be there
    // already. The field gets the number 0, which belongs to no column; its value comes from
    // computed.
    void compute(const char* name, const char* text) {
        const Expression expression(QString::fromUtf8(text), *this);
        names[QString::fromUtf8(name)] = {0, expression.type()};
        computes[QString::fromUtf8(name)] = expression;
    }

    // at throws for a row outside the table, so mc[-1] in row 1 and bcsk[5] must come out null
    // without getting here.
    Any item(long row, int column) const override {
        ++reads;
        return columns[column - 1].at(row - 1);
    }
    Any computed(long row, const QString& name) const override { return computes[name.toLower()].value(*this, row); }
    long rowCount() const override { return static_cast<long>(columns.empty() ? 0 : columns.front().size()); }
    long currentRow() const override { return current; }
    bool isRowModified(long row) const override { return row == 2; }
    // Rows 1 and 2 form the first page, row 3 the second. page() is fixed and doesn't follow this.
    std::pair<long, long> rowsOfPage(long row) const override {
        return row < 3 ? std::pair(1L, 2L) : std::pair(3L, 3L);
    }
    std::pair<long, long> rowsOfGroup(long row, int level) const override {
        return level == 1 ? std::pair(1L, rowCount()) : std::pair(row, row);
    }
    long page() const override { return 2; }
    long pageCount() const override { return 5; }
    // Sums may be kept while this number stays the same, so a test that changes a value has to
    // raise it.
    quint64 version() const override { return version_; }

    const Name* find(const QString& name) const override {
        const auto found = names.constFind(name.toLower());
        return found == names.cend() ? nullptr : &*found;
    }
    bool allowsGlobalFunctions() const override { return globals; }

    std::string answer(const char* text, long row = 1) const {
        const Any value = Expression(QString::fromUtf8(text), *this).value(*this, row);
        return value.isNull() ? "null" : value.toString().text().toStdString();
    }

    std::vector<std::vector<Any>> columns;
    QHash<QString, Name> names;
    QHash<QString, Expression> computes;
    long current = 2;
    quint64 version_ = 0;
    bool globals = true;
    mutable int reads = 0;
};

class ExpressionTest : public testing::Test {
protected:
    ExpressionTest() {
        using A = Any;
        // The order matters: one test expects a and mc to have the numbers 1 and 3, another
        // changes bcsk through index 4. Each column has three values, and most include a null so
        // that conditions can come out null.
        rows.column("a", A::LongType, {1, 2, Null});
        rows.column("b", A::StringType, {"x", "y", Null});
        rows.column("mc", A::StringType, {"vase", "vase", "刹车片"});
        rows.column("pycode", A::StringType, {"SCP", "LT", Null}, true);
        rows.column("bcsk", A::DecimalType, {Decimal("10.10"), Null, Decimal("0.20")});
        rows.column("rq", A::DateTimeType, {DateTime("2017-01-15 23:59:59"), DateTime("2017-02-01"), Null});
        rows.column("商品类别", A::StringType, {"0003", "0001", ""});
        rows.column("by_5", A::LongType, {1, 2, Null});
        rows.column("day", A::DateType, {Date(2017, 1, 15), Date(2016, 2, 29), Null});
    }
    // Takes back the time a test may have set, since the clock is static and outlives the fixture.
    ~ExpressionTest() override { Clock::setWorkstation({}); }

    Rows rows;
};
} // namespace

// The texts that windows and layouts use, exactly as they write them.
TEST_F(ExpressionTest, AnswersTheTextsInUse) {
    // An alias gets the column number and type of its model, so the texts can keep their own names
    // and still read the fixture's data.
    auto copy = [&](const char* name, const char* of) {
        const QString from = QString::fromUtf8(of);
        rows.names[QString::fromUtf8(name)] = rows.names[from];
    };
    for (const char* name :
         {"custarea", "qy_code", "customer_id", "cz", "yw_code", "po_no", "pjmc", "是否审核", "bm", "c1"})
        copy(name, "商品类别");
    for (const char* name : {"fs", "ismodify", "sh", "xszt"})
        copy(name, "a");
    copy("n", "bcsk");
    copy("compute_0007", "bcsk");
    copy("c", "rq");
    copy("po_date", "rq");
    copy("zd_date", "rq");
    copy("代办时间", "rq");

    // RGB gives red + 256 * green + 65536 * blue: RGB(102,147,251) is 102 + 37632 + 16449536 =
    // 16487270, which row 2 gets because it is the current one.
    const struct {
        const char* text;
        // One answer for each row. Comparing with a null gives null; "and" makes false of it when
        // the other side is false and null when that is true, and "if" takes its last value.
        std::array<const char*, 3> answers;
    } cases[] = {
        {"mc = mc[-1]", {"null", "true", "false"}},
        {"custarea= '0001'", {"false", "true", "false"}},
        {"商品类别= '0003'", {"true", "false", "false"}},
        {"'共'+count(   customer_id for all )+'行数据'", {"共3行数据", "共3行数据", "共3行数据"}},
        {"if(getrow()=currentRow(),RGB(102,147,251) ,rgb(255,255,255)) ", {"16777215", "16487270", "16777215"}},
        {"if ( fs =2 ,0,1)", {"1", "0", "1"}},
        {"if(ismodify=0,1,0)", {"0", "0", "0"}},
        {"if( mod(getRow(), 2)=1, RGB(255,255,255), RGB(230,240,255) )", {"16777215", "16773350", "16777215"}},
        {"1=1", {"true", "true", "true"}},
        {"(1 = 1)", {"true", "true", "true"}},
        {"1 = 2", {"false", "false", "false"}},
        {"(cz like '%000%') ", {"true", "true", "false"}},
        {" by_5<> 2", {"true", "false", "null"}},
        {" by_5 = 1", {"true", "false", "null"}},
        {" sh <> 2", {"true", "false", "null"}},
        {" xszt<> 2", {"true", "false", "null"}},
        {"(yw_code like '%3%' )and (string(rq,'yyyymmdd') >= '20170101' ) and (string(rq,'yyyymmdd') <= '20170120')",
         {"true", "false", "false"}},
        {"(po_no like '%1%' )  and (string(po_date,'yyyymmdd') >= '20170101' )", {"false", "true", "false"}},
        {"(mc like '%刹车%') and (pycode like '%sc%') and (1 = 1)", {"false", "false", "null"}},
        {"zd_date >= 2017-01-01 and zd_date < 2017-02-01", {"true", "false", "null"}},
        {" 代办时间 between 2017-01-15 00:00:00 and 2017-01-15 23:59:59", {"true", "false", "null"}},
        {"是否审核=\"0003\"", {"true", "false", "false"}},
        {"mid(upper(mc),1,2)=upper('va')", {"true", "true", "false"}},
        {"Pos(mc,'s') > 0", {"true", "true", "false"}},
        {"date(rq)=date('2017-01-15')", {"true", "false", "null"}},
        {"date(rq)=date(2017-01-15)", {"true", "false", "null"}},
        {"n=10.1", {"true", "null", "false"}},
        {"a = 1AND b = 'x'", {"true", "false", "null"}},
        {"a = 1 And b = 'x'", {"true", "false", "null"}},
        {"c = DateTime('2017-02-01')", {"false", "true", "null"}},
        {"sum(bcsk - compute_0007 for all)", {"0", "0", "0"}},
        {"'Page ' + page() + ' of ' + pageCount()", {"Page 2 of 5", "Page 2 of 5", "Page 2 of 5"}},
        {"'第 ' + page() + ' 页，共 ' + pageCount()+'页'", {"第 2 页，共 5页", "第 2 页，共 5页", "第 2 页，共 5页"}},
    };
    for (const auto& [text, answers] : cases) {
        for (int row = 1; row <= 3; ++row)
            EXPECT_EQ(answers[row - 1], rows.answer(text, row)) << text << ", row " << row;
    }
}

TEST_F(ExpressionTest, Calculates) {
    const struct {
        // Spaces matter: 2024 - 1 - 5 subtracts, 2024-1-5 is a date. "and" binds tighter than
        // "or": taken from left to right, the case with 1 / 0 would end in false.
        const char *text, *answer;
    } cases[] = {
        {"1 + 2 * 3 - 4 / 8", "6.5"},
        {"-(2 + 3) * -2", "10"},
        {"2024 - 1 - 5", "2018"},
        {"2024-1-5", "2024-01-05"},
        {"a / 0", "null"},
        {"1 = 1 or 1 / 0 = 1 and 1 = 2", "true"},
        {"not a = 1 or b = 'x'", "true"},
        {"not (a = 1 and b = 'x')", "false"},
        {"a not in (2, 3) and b in ('z', 'x')", "true"},
        {"a not between 1 and 3", "false"},
        {"b not like '%y%'", "true"},
        {"'it~'s ~\"~~~\" ' + \"a\\b\"", "it's \"~\" a\\b"},
        {"bcsk + ' / ' + rq + ' / ' + day", "10.1 / 2017-01-15 23:59:59 / 2017-01-15"},
        {"rq > day", "true"},
        {"string(bcsk, '#,##0.00')", "10.10"},
        {"string(time(rq))", "23:59:59"},
        {"datetime(day, 08:30:00)", "2017-01-15 08:30:00"},
        {"round(bcsk * 3.333, 1)", "33.7"},
        {"len('刹车a') + pos('刹车a', 'a')", "10"},
        {"left('刹车a', 3) + right('刹车a', 3) + mid('刹车a', 3)", "刹车a车a"},
        {"number('1,234.50') + 1", "1235.5"},
        {"isnull(bcsk[1]) and not isnull(b)", "true"},
        {"isrowmodified()", "false"},
        {"sum(bcsk)", "10.3"},
        {"sum(bcsk for page)", "10.1"},
        {"count(a for group 2) + count(a for group 1)", "3"},
        {"count(mc for all distinct)", "2"},
        {"sum(bcsk[5])", "null"},
        {"'刹' < '上'", "true"},
    };
    // Lengths and positions count a Chinese character as two: len('刹车a') and the position of its a
    // are 5 each, and left with 3 drops the half character it would cut. 刹 (U+5239) sorts before 上
    // (U+4E0A), so the order is not that of the code points.
    for (const auto& [text, answer] : cases)
        EXPECT_EQ(answer, rows.answer(text)) << text;
}

TEST_F(ExpressionTest, DisregardsCaseWhereTheColumnSaysSo) {
    EXPECT_EQ("true", rows.answer("pycode = 'scp'"));
    EXPECT_EQ("false", rows.answer("pycode <> 'scp'"));
    EXPECT_EQ("true", rows.answer("pycode like 's_p'"));
    EXPECT_EQ("false", rows.answer("mc = 'VASE'"));
    EXPECT_EQ("false", rows.answer("mc like 'VASE'"));
}

TEST_F(ExpressionTest, TellsWhatIsWrong) {
    const struct {
        // A part of the message. Positions count from 1, so the open quote in b = 'x is character
        // 5.
        const char *text, *mistake;
    } cases[] = {
        {"a = 'x'", "types"},
        {"Pos(a, 'v') > 0", "wrong type"},
        {"zz = 1", "unknown name at \"zz\", character 1"},
        {"b = 'x", "character 5"},
        {"a = ", "at the end"},
        {"a = 1 b = 2", "left over at \"b\""},
        {"(a = 1", ") is missing"},
        {"a = 2017-02-30", "2017-02-30"},
        {"if(a = 1, 'x', 2)", "one type"},
        {"mid(b) = 'x'", "number of arguments"},
        {"frobnicate(1)", "unknown function at \"frobnicate\""},
        {"a and b", "condition"},
        {"b * 2", "calculated"},
        {"mc[x]", "number of rows"},
        {"day = 'x'", "types"},
    };
    for (const auto& [text, mistake] : cases) {
        try {
            Expression(QString::fromUtf8(text), rows);
            ADD_FAILURE() << text << " should be refused";
        } catch (const Fault& fault) {
            EXPECT_NE(std::string::npos, std::string(fault.what()).find(mistake)) << text << ": " << fault.what();
        }
    }
    // Input this deep or this long has to end in a Fault, even the second text, which is
    // well-formed arithmetic.
    EXPECT_THROW(Expression(QString(100'000, u'('), rows), Fault);
    EXPECT_THROW(Expression(QStringLiteral("1") + QStringLiteral("+1").repeated(100'000), rows), Fault);
}

TEST_F(ExpressionTest, FindsWhatAnEscapedTextSays) {
    const char* typed = "5' ~\"half\"~t";
    rows.column("text", Any::StringType, {typed, "", ""});
    // Unescaped, the apostrophe after the 5 would end the literal early; with Escape the parser
    // gets back exactly what was typed.
    const String condition = String("text = '") + Escape(typed) + "'";
    EXPECT_EQ("true", rows.answer(condition.text().toUtf8()));
}

TEST_F(ExpressionTest, CallsGlobalFunctionsInComputedFieldsOnly) {
    GlobalFunctions::add("gf_Twice",
                         [](const std::vector<Any>& values) { return values[0].toString() + values[0].toString(); });
    EXPECT_EQ("xx!", rows.answer("GF_twice(b) + '!'"));
    // The scope decides while the text is parsed: the function stays registered but is refused
    // here.
    rows.globals = false;
    EXPECT_THROW(Expression("gf_twice(b) = 'xx'", rows), Fault);
}

TEST_F(ExpressionTest, TellsWhatItReads) {
    const Expression expression("a = 1 and mc = mc[-1] and a < 5", rows);
    EXPECT_EQ((std::vector<int>{1, 3}), expression.columns());
    EXPECT_TRUE(expression.readsOtherRows());
    EXPECT_FALSE(Expression("a = 1", rows).readsOtherRows());
    EXPECT_EQ(Any::BooleanType, expression.type());
    EXPECT_EQ(Any::LongType, Expression("a + 1", rows).type());
    EXPECT_EQ(Any::DecimalType, Expression("if(a = 1, a, bcsk)", rows).type());
}

TEST_F(ExpressionTest, AddsUpOnceWhileTheRowsStayTheSame) {
    rows.compute("share", "bcsk / sum(bcsk for all)");
    rows.version_ = 1;
    const Expression share("share", rows);
    for (int i = 0; i < 100; ++i)
        share.value(rows, 1);
    // 100 values read bcsk once each, and the sum reads its three rows once: 103. Adding up anew
    // each time would take 400.
    EXPECT_LE(rows.reads, 103);

    // Index 4 is bcsk. The sum becomes 10.10 + 10.30 + 0.20 = 20.60 and the share 0.5; with the
    // sum kept from version 1, which is 10.30, it would be 1.
    rows.columns[4][1] = Decimal("10.30");
    rows.version_ = 2;
    EXPECT_EQ("0.5", rows.answer("round(share, 1)", 2));

    // the current row changes without any row changing
    const Expression current("sum(if(getrow() = currentrow(), a, 0) for all)", rows);
    EXPECT_EQ(2, current.value(rows, 1).toLong().toInt());
    // The version stays at 2, so a sum kept by version alone would still answer 2. One that asks
    // for the current row has to notice this change too.
    rows.current = 1;
    EXPECT_EQ(1, current.value(rows, 1).toLong().toInt());
}

TEST_F(ExpressionTest, ReadsTheClockOfTheWorkstation) {
    Clock::setWorkstation(QDateTime(QDate(2017, 1, 15), QTime(8, 5)));
    EXPECT_EQ("2017-01-15 08:05", rows.answer("today() + ' ' + string(now(), 'hh:mm')"));
    EXPECT_EQ("true", rows.answer("day = today()"));
}

/*
 * Checks the text interface to an object's properties: Describe answers a list of names, Modify
 * takes a list of assignments. The fixture opens d_look, whose columns differ in what they
 * declare, in one store. What Modify did is read back through Describe, so a failing check can
 * have its cause in either of them.
 */
#include "runtime/values/functions.h"
#include "storetest.h"

class PropertiesOfObjects : public StoreTest {
protected:
    void SetUp() override {
        StoreTest::SetUp();
        define("d_look", R"yaml(
table: item
columns:
  id:
  name: {heading: 名称, color: "if(price>5,rgb(255,0,0),0)"}
  price: {heading: 单价, format: "0.00", codes: {"1": 一}}
  day: {heading: 日期, lines: 3}
  moment: {heading: 时间, mask: yyyy-mm-dd}
computed:
  twice: {heading: 双倍, value: price * 2}
  sum_price: {under: price, value: sum(price for all)}
)yaml");
        open(store, "d_look");
    }

    // Several names may stand in one text; their answers come in the same order, joined by line
    // feeds.
    QString describe(const char* names) { return store.Describe(names).text(); }
    // Modify answers an empty text for success, so true means that the whole text was taken.
    bool modify(const QString& changes) { return store.Modify(changes).isEmpty(); }

    DataStore store;
};

TEST_F(PropertiesOfObjects, AreDescribed) {
    // The answers follow from d_look: id has no heading, so it is invisible and there is no id_t;
    // codes make price a ddlb, a mask makes moment an editmask. An unknown object or property
    // gives "!", a known one without a value "?".
    const struct {
        const char* asked;
        const char* answer;
    } cases[] = {
        {"#2.name", "name"},
        {"PRICE.id", "3"},
        {"datawindow.column.count", "5"},
        {"datawindow.objects",
         "id\tname\tprice\tday\tmoment\ttwice\tname_t\tprice_t\tday_t\tmoment_t\ttwice_t\tsum_price"},
        {"name_t.type", "text"},
        {"twice.type", "compute"},
        {"name_t.band", "header"},
        {"sum_price.band", "footer"},
        {"name.coltype", "char(20)"},
        {"price.coltype", "decimal(2)"},
        {"moment.coltype", "datetime"},
        {"id.coltype", "long"},
        {"twice.coltype", "number"},
        {"name.color", "if(price>5,rgb(255,0,0),0)"},
        {"id.visible", "0"},
        {"price.edit.style", "ddlb"},
        {"moment.edit.style", "editmask"},
        {"day.edit.autovscroll", "yes"},
        {"name.Edit.AutoVScroll", "no"},
        {"price_t.text", "单价"},
        {"#2.tabsequence", "10"},
        {"nobody.x", "!"},
        {"name.nothing", "!"},
        {"name.format", "?"},
        {"name_t.text   day_t.text", "名称\n日期"},
        {"datawindow.print.preview.zoom", "100"},
    };
    for (const auto& one : cases)
        EXPECT_EQ(describe(one.asked), one.answer) << one.asked;
    store.SetSort("name A");
    EXPECT_EQ(describe("datawindow.table.sort"), "name A");
}

TEST_F(PropertiesOfObjects, AreModifiedInOneText) {
    // A closing quote ends a value, so the next assignment may follow without a blank.
    EXPECT_TRUE(modify("name.border=0 name.background.color='79741120' name.background.mode='1'"
                       "price.border=5 price.background.color='15780518'price.background.mode='2'"));
    EXPECT_EQ(describe("name.border price.border price.background.mode"), "0\n5\n2");
    // Within quotes ~' stands for ' and ~~ for ~; the other kind of quote needs no escape.
    EXPECT_TRUE(modify("name_t.text='it~'s ~~ \"名\"'"));
    EXPECT_EQ(describe("name_t.text"), "it's ~ \"名\"");
    EXPECT_TRUE(modify("day.protect=1 day.edit.displayonly='Yes' datawindow.readonly=TRUE"));
    EXPECT_EQ(describe("day.protect day.edit.displayonly datawindow.readonly"), "1\nyes\nyes");
    // A value, a tab and an expression: Describe answers the expression, without the blanks around
    // it. The tab may be written ~t or stand there itself, as in the next change.
    EXPECT_TRUE(modify("name.color = \"255~t if(price > 1, 255, 0) \""));
    EXPECT_EQ(describe("name.color"), "if(price > 1, 255, 0)");
    EXPECT_TRUE(modify("name.color='255\tif(price > 2, 255, 0)'"));
    EXPECT_EQ(describe("name.color"), "if(price > 2, 255, 0)");
    EXPECT_TRUE(modify(""));
}

// A text is taken whole or not at all. The leading name.x=5 is valid by itself, so applying
// changes while reading them would leave a 5 behind.
TEST_F(PropertiesOfObjects, StayWhenAnythingIsWrong) {
    const char* refused[] = {"name.x=5 nobody.x=5",
                             "name.x=5 name.width=wide",
                             "name.x=5 name.nothing=1",
                             "name.x=5 name.color='0~tif(prise>1,1,0)'",
                             "name.x=5 name.tag='open",
                             "name.x=5 name.y",
                             "name.x=5 datawindow.table.select='delete from item'",
                             "datawindow.print.preview.zoom=0"};
    const QString before = describe("name.x");
    for (const char* changes : refused) {
        EXPECT_FALSE(modify(changes)) << changes;
        EXPECT_EQ(describe("name.x"), before) << changes;
    }
    // A caption can't become an expression or leave its quotes when it is escaped.
    EXPECT_TRUE(modify("name_t.text='" + Escape("a' name.x='5\t1").text() + "'"));
    EXPECT_EQ(describe("name_t.text"), "a' name.x='5\t1");
    EXPECT_EQ(describe("name.x"), before);
}

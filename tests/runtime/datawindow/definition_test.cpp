/*
 * Loads datawindow definitions from short YAML texts and checks what they turn into: the SELECT,
 * the columns and the objects of the layout, or the message of the Fault that refuses them. load
 * names its definition d_x, and the expected messages begin with that name and the line in the
 * YAML text. A text that builds on another definition with same: finds it by name, so that one has
 * to be registered with Definition::add first.
 */
#include "storetest.h"

#include <QRegularExpression>

class Definitions : public StoreTest {
protected:
    static std::shared_ptr<const Definition> load(const QString& yaml) { return Definition::load(yaml, "d_x"); }

    // A text that loads without a Fault gives "none", which matches none of the expected messages,
    // so a mistake that goes unnoticed fails the test.
    static QString mistakeIn(const QString& yaml) {
        try {
            load(yaml);
        } catch (const Fault& fault) {
            return fault.text();
        }
        return "none";
    }

    // The reference points into the definition's layout, so callers keep the shared pointer in a
    // variable meanwhile. A missing object ends the test with its name instead of a null pointer.
    static const LayoutObject& object(const Definition& definition, const QString& name) {
        const LayoutObject* found = definition.layout.find(name);
        if (!found)
            throw Fault("no object " + name);
        return *found;
    }
};

TEST_F(Definitions, ListsOfCodesNeedOnlyTheirTableAndColumns) {
    // id has neither heading nor settings and ends up as a hidden key that is not written. name
    // uses the short form, where the value is the heading itself.
    const auto list = load("table: item\ncolumns: {id: , name: 名称, count: {heading: 数量：, initial: 3}}");
    EXPECT_EQ(list->select, "select id, name, count from item order by id");
    EXPECT_EQ(list->updateTable, "item");
    EXPECT_TRUE(list->columns[0].key && !list->columns[0].written);
    EXPECT_TRUE(list->columns[1].written && !list->columns[1].key);
    EXPECT_EQ(list->columns[2].initial.toLong().toInt(), 3);
    EXPECT_EQ(object(*list, "NAME_T").text.value, "名称");
    EXPECT_EQ(object(*list, "count").tag, "数量");
    EXPECT_EQ(object(*list, "name").tab, 10);
    EXPECT_FALSE(object(*list, "id").isShown());
}

TEST_F(Definitions, DropDownListsHaveHeadingsOnRequest) {
    EXPECT_FALSE(load("kind: list\ntable: item\ncolumns: {name: 名称}")->layout.find("name_t"));
    EXPECT_TRUE(load("kind: list\ntable: item\nheading: {}\ncolumns: {name: 名称}")->layout.find("name_t"));
}

TEST_F(Definitions, ACopyDiffersInWhatItSays) {
    auto original = load("table: item\ncolumns: {id: , name: 名称}");
    Definition::add(original);
    const auto copy = Definition::load("same: " + original->name, "copy");
    EXPECT_EQ(copy->name, "copy");
    EXPECT_EQ(copy->select, original->select);
    // Keys of the copy are laid over the base: the condition joins the SELECT and name gets a
    // width, while id, which isn't mentioned, stays as hidden as it was.
    const auto other =
        Definition::load("same: " + original->name + "\nwhere: id > 3\ncolumns: {name: {width: 700}}", "other");
    EXPECT_TRUE(other->select.contains("id > 3"));
    EXPECT_EQ(object(*other, "name").place.width(), 700);
    EXPECT_EQ(object(*other, "id").isShown(), object(*original, "id").isShown());
    EXPECT_THROW(Definition::load("same: nobody", "copy"), Fault);
}

TEST_F(Definitions, ColumnsOfJoinsAreFoundByTableAndName) {
    const auto join = load(R"(
from: item a join item b on a.id = b.count
where: b.name like :pattern
arguments: {pattern: text}
columns:
  name: {heading: 名称, from: b.name}
  other: {from: a.price}
  total: {sql: a.price + b.price, type: amount(2)}
)");
    // b.name needs no alias because the column is called name too, while a.price becomes other.
    // With no order in the text, the rows are sorted by the ids of both tables.
    EXPECT_EQ(join->select, "select b.name, a.price as other, a.price + b.price as total "
                            "from item a join item b on a.id = b.count where b.name like :pattern order by a.id, b.id");
    EXPECT_EQ(join->columns[1].type, Schema::Amount);
    EXPECT_EQ(join->updateTable, "");

    // The comma inside 'x, y' must not split the list: the SELECT has three columns, as many as
    // are listed below it.
    const auto written = load("select: \"select distinct a.name, count(*), 'x, y' as z from item a group by a.name\"\n"
                              "columns: {name: , rows: {type: number}, z: {type: text(9)}}");
    EXPECT_EQ(written->columns[0].source, "name");
}

TEST_F(Definitions, MistakesAreReportedWithLineAndRemedy) {
    const struct {
        const char* yaml;
        // A regular expression except for the question mark: parentheses that belong to the
        // message need a backslash, and .* covers wording that is left open.
        const char* message;
    } cases[] = {
        {"table: item\ncolumns:\n  name: {heding: 名称}", "d_x.yaml:3: unknown key 'heding', did you mean 'heading'?"},
        {"table: itme\ncolumns: {name: }", "d_x.yaml:1: there is no table 'itme' in the schema"},
        {"table: item\ncolumns:\n  nmae: 名称", "d_x.yaml:3: unknown column 'nmae', did you mean 'name'?"},
        {"table: item\nwhere: name = :nam\narguments: {name: text}\ncolumns: {name: }",
         "d_x.yaml:2: unknown argument 'nam', did you mean 'name'?"},
        {"table: item\ncolumns:\n  name: 名称\ncomputed:\n  sum_1: {under: name, value: sum(pirce for all)}",
         "d_x.yaml:5: 'sum\\(pirce for all\\)': .*pirce.*"},
        {"table: item\nkey: idd\ncolumns: {id: }", "d_x.yaml:2: unknown column 'idd', did you mean 'id'?"},
        {"columns:\n  a: 名称", "d_x.yaml:2: the schema doesn't know column 'a'; give it a type, .*"},
        {"select: select id, name from item\ncolumns: {id: }",
         "d_x.yaml:1: the SELECT has 2 columns, 'columns' lists 1"},
        {"table: item\ncolumns:\n  count: {initial: many}", "d_x.yaml:3: 'many' is no value for column 'count'"},
        {"table: item\ncolumns: {name: }\ntable: item", "d_x.yaml:3: 'table' stands here twice"},
        {"table: item\n columns: {", "d_x.yaml:2: .*"},
    };
    for (const auto& one : cases) {
        const QString answer = mistakeIn(one.yaml);
        // A copy, because replace changes the string it is called on. The anchors then make the
        // whole answer match, not just a part.
        QString pattern = one.message;
        EXPECT_TRUE(QRegularExpression("^" + pattern.replace("?", "\\?") + "$").match(answer).hasMatch())
            << answer.toStdString();
    }
}

TEST_F(Definitions, FormsAlignTheirFieldsAndKeepAreasClear) {
    const auto form = load(R"(
kind: form
table: item
size: [3000, 600]
free: [{behind: name, at: [1100, 160, 137, 96]}, [2400, 300, 600, 300]]
screen:
  - [code, price]
  - [name, count]
  - [day, moment]
columns: {name: 名称：, code: 编码, price: 很长的单价：, count: 数量, day: 日期, moment: 时间}
)");
    const auto right = [&](const char* name) {
        return object(*form, name).place.x() + object(*form, name).place.width();
    };
    EXPECT_EQ(object(*form, "code").place.x(), object(*form, "name").place.x());
    EXPECT_EQ(object(*form, "price").place.x(), object(*form, "moment").place.x());
    EXPECT_EQ(right("code_t"), right("name_t"));
    // The free area behind name starts at 1100 and is 137 wide, so it ends at 1237. code has to
    // end there as well, and name itself before 1100.
    EXPECT_EQ(right("code"), 1237); // with the button behind the name
    EXPECT_LT(right("name"), 1100);
    EXPECT_NEAR(object(*form, "name").place.center().y(), 208, 2);
    // The second area begins at x 2400 and y 300, so it narrows the last row, while price in the
    // first row may run on almost to 3000.
    EXPECT_LT(right("moment"), 2400);
    EXPECT_GT(right("price"), 2900);
    for (const LayoutObject& one : form->layout.objects) {
        EXPECT_TRUE(!one.isShown() || QRect(0, 0, 3000, 600).contains(one.place)) << one.name;
    }
    EXPECT_TRUE(mistakeIn("kind: form\ntable: item\nsize: [900, 150]\nscreen: [[name], [code], [day]]\n"
                          "columns: {name: a, code: b, day: c}")
                    .contains("don't fit into a height of 150"));
}

TEST_F(Definitions, ColumnsMoveUpWhenOneIsHidden) {
    const auto grid = load("table: item\ncolumns: {code: 编码, name: {heading: 名称, visible: 0}, price: 单价}\n"
                           "computed: {sum_1: {under: price, value: sum(price for all)}}");
    // The definition is shared and const, so the changes are made to a copy of its layout.
    Layout layout = grid->layout;
    const int before = layout.find("price")->place.x();
    EXPECT_EQ(before, layout.find("code")->place.width());
    layout.setColumnShown(*layout.find("name"), true);
    const int name = layout.find("name")->place.width();
    EXPECT_EQ(layout.find("price")->place.x(), before + name);
    EXPECT_EQ(layout.find("price_t")->place.x(), before + name);
    EXPECT_EQ(layout.find("sum_1")->place.x(), before + name);
    EXPECT_TRUE(layout.find("name_t")->isShown());
    // before equals the width of code, so this widens code by 100 and pushes what stands to its
    // right by as much.
    layout.setColumnWidth(*layout.find("code"), before + 100);
    EXPECT_EQ(layout.find("sum_1")->place.x(), before + name + 100);
    layout.setColumnShown(*layout.find("name"), false);
    EXPECT_EQ(layout.find("price")->place.x(), before + 100);
}

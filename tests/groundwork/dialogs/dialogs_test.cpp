/*
 * Drives the dialogs with simulated clicks, keys and typing, and checks what they leave behind in
 * a grid, on a printed page, in the database or in the global `Message`. A test queues its steps
 * with `Desk::inNextWindow` and its replies to message boxes with `Desk::answer`, then performs
 * the action that opens the window; the queueing has to come first, because the steps run while
 * that window is open. `DialogTest` works on three rows built into a definition, while
 * `SelectTest` inserts customers into the database and reads the chosen code back. The later tests
 * cover date entry, by the drop-down calendar and by the date field. Dates such as yesterday or
 * the printing day rely on a test clock that stands at 2017-01-06.
 */
#include "tests/support/office.h"

#include "groundwork/dates/uo_comctl_datetime.h"
#include "groundwork/dates/uo_comctl_month_fordw.h"
#include "groundwork/dialogs/gf_dw_printpreview_popup.h"
#include "groundwork/dialogs/u_query_and_sort.h"
#include "groundwork/dialogs/w_printtool.h"
#include "groundwork/dialogs/w_select.h"
#include "groundwork/dialogs/w_set_dwcolumn.h"
#include "groundwork/dialogs/w_set_dwfilter.h"
#include "groundwork/dialogs/w_set_dwsort.h"
#include "groundwork/grids/fields.h"
#include "groundwork/grids/filternotice.h"
#include "groundwork/grids/u_dw.h"
#include "groundwork/structures.h"
#include "runtime/testing/fingers.h"
#include "runtime/window/keyboard.h"

#include <QLabel>
#include <QPushButton>
#include <algorithm>

namespace {
// The rows differ where comparisons are delicate: a time late in the day, a name with an
// apostrophe and a space, and a last row without date or tick. `xh` has no heading, so the dialogs
// don't offer it. Many expected strings below depend on these values and on the order of the rows.
const auto parts = R"(
columns:
  mc:  {type: text(40), heading: 名称, width: 400}
  je:  {type: amount(2), heading: 金额, width: 300}
  rq:  {type: datetime, heading: 日期, width: 400}
  zt:  {type: text(1), heading: 状态, width: 300, codes: {"0": 在用, "1": 停用}}
  tj:  {type: number, heading: 推荐, width: 300, check: ""}
  xh:  {type: number}
rows:
  - [刹车片, 120.5, "2017-01-05 23:30:00", "0", 0]
  - [O'Neil 机油, 88, "2017-01-06 08:00:00", "1", 1]
  - [滤清器, 35, null, "0", null]
computed:
  total: {under: je, value: sum(je for all)}
)";

class w_parts : public Window {
public:
    w_parts() { Resize(3000, 1600); }
    datawin_base dw_1{this, "d_test_parts", {40, 40, 2000, 1200}};
};
// Makes the class known by name, so that `Open("w_parts")` and `openWindow("w_parts")` can find
// it.
const WindowClass<w_parts> registered("w_parts");
} // namespace

class DialogTest : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        // The definition has to be registered before the window opens, since `dw_1` asks for it by
        // name while the window is being constructed.
        Definition::add(Definition::load(parts, "d_test_parts"));
        Open("w_parts");
        dw = &static_cast<w_parts*>(openWindow("w_parts"))->dw_1;
    }
    // Joins the names in row order, so one comparison checks both which rows are left and how they
    // are sorted. No rows give an empty string.
    std::string names() const {
        QStringList shown;
        for (long row = 1; row <= dw->RowCount(); ++row)
            shown << dw->GetItemString(row, "mc").text();
        return shown.join(' ').toStdString();
    }
    // Opens the window registered as `name` on the grid and runs `steps` in it. The cast is
    // unchecked, so `Dialog` must be the class behind that name; `w_filter` and `w_set_dwfilter`
    // are both used as `w_set_dwfilter`. The steps are captured by reference and therefore have to
    // run before this returns.
    template <class Dialog>
    void use(const char* name, const std::function<void(Dialog&)>& steps) {
        Desk::inNextWindow([&](Window& window) { steps(static_cast<Dialog&>(window)); });
        OpenWithParm(name, dw);
    }

    datawin_base* dw = nullptr;
};

TEST_F(DialogTest, FiltersByConditions) {
    // Positions in the field list, counted from 1, in the order of the columns that have a
    // heading.
    enum { Name = 2, Amount, Day, State, Ticked }; // the first entry is none
    // Positions in the list of comparisons, also counted from 1. These are list entries to click,
    // not values of the `Comparison` type used in the next test.
    enum { Contains = 1, Begins, Equal, Unequal, Greater, NotLess, Less, NotGreater, Empty };
    // Amounts may carry separators: 120.5, 88 and 35 are all less than "1,000". Days are compared
    // without their time, so 23:30 on the 5th equals "2017-01-05", and so does 昨天 with the clock
    // at the 6th. "2017.1" stands for the whole month. A row without a date counts as unequal to
    // any day. Letters match regardless of case, while a percent sign and quotes are plain
    // characters that have to occur in the name.
    const struct {
        long field, comparison;
        const char *value, *shown;
    } cases[] = {
        {Name, Contains, "o'n", "O'Neil 机油"},
        {Name, Begins, "滤", "滤清器"},
        {Name, Unequal, "刹车片", "O'Neil 机油 滤清器"},
        {Amount, Less, "1,000", "刹车片 O'Neil 机油 滤清器"},
        {Amount, NotLess, "88", "刹车片 O'Neil 机油"},
        {Day, Equal, "2017-01-05", "刹车片"},
        {Day, Equal, "昨天", "刹车片"},
        {Day, Contains, "2017.1", "刹车片 O'Neil 机油"},
        {Day, Unequal, "2017-01-05", "O'Neil 机油 滤清器"},
        {Day, Empty, "", "滤清器"},
        {Name, Contains, "%", ""},
        {Name, Contains, "' or 1=1 or mc like '", ""},
    };
    // The filter of one case is still in force when the next dialog opens. Since the list can grow
    // again from one case to the next, each answer has to replace the former filter instead of
    // adding to it.
    for (const auto& each : cases) {
        use<w_set_dwfilter>("w_set_dwfilter", [&](w_set_dwfilter& dialog) {
            auto& line = *dialog.conditions[0];
            Desk::choose(line.field, each.field);
            Desk::choose(line.comparison, each.comparison);
            // The comparison with empty needs no value, so nothing is typed for it.
            if (*each.value)
                Desk::type(line.text, each.value);
            Desk::click(dialog.cb_ok);
        });
        EXPECT_EQ(names(), each.shown) << each.value;
    }
    use<w_set_dwfilter>("w_filter", [&](w_set_dwfilter& dialog) {
        Desk::choose(dialog.conditions[0]->field, Ticked);
        // The row with 0 and the row with null both belong to this choice, which is why two names
        // are expected.
        Desk::choose(dialog.conditions[0]->choices, 2); // not ticked, or never touched
        Desk::click(dialog.cb_ok);
    });
    EXPECT_EQ(names(), "刹车片 滤清器");
    use<w_set_dwfilter>("w_filter", [&](w_set_dwfilter& dialog) {
        Desk::choose(dialog.conditions[0]->field, State);
        Desk::choose(dialog.conditions[0]->choices, 2);
        Desk::choose(dialog.conditions[1]->field, Amount);
        Desk::choose(dialog.conditions[1]->comparison, Less);
        Desk::type(dialog.conditions[1]->text, "viel");
        // The reply has to be queued before the click, because the box appears during it. The
        // dialog stays open afterwards, so the wrong value can be replaced.
        Desk::answer(1);
        Desk::click(dialog.cb_ok); // no number
        Desk::type(dialog.conditions[1]->text, "50");
        // The state finds the 机油 row and the amount below 50 finds the row with 35. No row meets
        // both conditions, so the result proves that either one is enough.
        Desk::click(dialog.rb_any);
        Desk::click(dialog.cb_ok);
    });
    EXPECT_EQ(names(), "O'Neil 机油 滤清器");
    use<w_set_dwfilter>("w_set_dwfilter", [](w_set_dwfilter& dialog) { Desk::click(dialog.cb_clear); });
    EXPECT_EQ(dw->RowCount(), 3);
    // Three conditions are begun, but the amount and the state lack a value. OK then keeps the
    // dialog open and moves the focus to the first gap, and after that is filled, to the next one.
    // The row count after the dialog shows that an incomplete set of conditions filters nothing.
    use<w_set_dwfilter>("w_set_dwfilter", [](w_set_dwfilter& dialog) {
        Desk::choose(dialog.conditions[0]->field, Name);
        Desk::type(dialog.conditions[0]->text, "滤");
        Desk::choose(dialog.conditions[1]->field, Amount);
        Desk::choose(dialog.conditions[2]->field, State);
        Desk::click(dialog.cb_ok);
        // An `ASSERT_` returns from the lambda alone; the test itself goes on after `use`.
        ASSERT_TRUE(dialog.isOpen()) << "a value is missing";
        EXPECT_TRUE(dialog.conditions[1]->text.hasFocus());
        Desk::type(dialog.conditions[1]->text, "50");
        Desk::click(dialog.cb_ok);
        ASSERT_TRUE(dialog.isOpen());
        EXPECT_TRUE(dialog.conditions[2]->choices.hasFocus());
    });
    EXPECT_EQ(dw->RowCount(), 3);

    dw->SetItem(3, "zt", "X"); // which no code means; the first filter hides it
    for (const auto& [state, found] : {std::pair("停用", "O'Neil 机油"), {"X", "滤清器"}}) {
        use<w_set_dwfilter>("w_set_dwfilter", [=](w_set_dwfilter& dialog) {
            Desk::choose(dialog.conditions[0]->field, State);
            DropDownListBox& choices = dialog.conditions[0]->choices;
            // The entries are 在用, 停用 and the stray X. In the second pass the row with X is
            // filtered out and must still be counted, so the choices can't be gathered from the
            // visible rows alone.
            EXPECT_EQ(choices.TotalItems(), 3);
            Desk::choose(choices, choices.FindItem(state));
            Desk::click(dialog.cb_ok);
        });
        EXPECT_EQ(names(), found);
    }
}

// Among the rows on screen and in the database alike.
TEST_F(DialogTest, ConditionsMeanWhatIsShown) {
    // Codes 1 and 3 share one text. A condition on 现金 therefore has to cover both codes, and also
    // rows in which the text itself is stored.
    Definition::add(Definition::load(R"(
table: HY_qxqp_qipei_JH_Stock_main
order: yw_code
columns:
  yw_code: 单号
  zt:  {heading: 方式, codes: {"1": 现金, "2": 支票, "3": 现金}}
  sh:  {heading: 审核, check: ""}
  zd_date: {heading: 日期, format: yyyy-mm-dd}
  zje: {heading: 金额}
  gys_name: {heading: 供应商}
)",
                                     "d_test_rule"));
    // The second entry stores the text in place of a code, and the third has nulls in every column
    // but the number. The numbers mix upper and lower case; the expected strings assume that the
    // rows are read as a, B, c, D, e, so sorting by number must ignore case.
    const struct {
        const char *number, *kind;
        Any mark, day, amount;
    } sales[] = {{"a", "1", 1, DateTime(String("2017-01-05 23:30:00")), Decimal("1200.5")},
                 {"B", "现金", 0, DateTime(String("2017-01-06 00:00:00")), 1},
                 {"c", "2", Null, Null, Null},
                 {"D", "3", 1, DateTime(String("2016-12-31 08:00:00")), 2}};
    for (const auto& [number, kind, mark, day, amount] : sales)
        execute("insert into HY_qxqp_qipei_JH_Stock_main (yw_code, zt, sh, zd_date, zje) values (?, ?, ?, ?, ?)",
                {number, kind, mark, day, amount});
    // A row with nearly everything null, but with a supplier whose name has letters outside ASCII
    // and outside Chinese, to check that case is ignored for ü as well.
    execute("insert into HY_qxqp_qipei_JH_Stock_main (yw_code, zt, gys_name) values ('e', null, 'Müller φ35')");

    datawin_base grid(nullptr, "d_test_rule", {0, 0, 1000, 1000});
    grid.SetTransObject(sqlca);
    // Each number is a single letter, so the joined letters name the rows without any separator.
    const auto shown = [&] {
        std::string all;
        for (long row = 1; row <= grid.RowCount(); ++row)
            all += grid.GetItemString(row, "yw_code").text().toStdString();
        return all;
    };
    // Conditions refer to the text on screen: "1" finds nothing in `zt`, because code 1 shows as
    // 现金. Null is unequal to any value and counts as not ticked, so 否 finds B, c and e. A
    // full-width Ａ equals a. Day limits ignore the time: midnight of the 6th is greater than the
    // 5th, 23:30 on the 5th is not. Amounts that are complete numbers lose separators and closing
    // zeros, so "1,200.50" is sought as 1200.5 and "1.00" as 1, whereas "00" stays as typed and is
    // found inside 1200.5.
    const struct {
        const char* column;
        Comparison comparison;
        const char *typed, *found;
    } conditions[] = {
        {"zt", Comparison::Equal, "现金", "aBD"},
        {"zt", Comparison::Contains, "现", "aBD"},
        {"zt", Comparison::Unequal, "现金", "ce"},
        {"zt", Comparison::Equal, "1", ""},
        {"zt", Comparison::Empty, "", "e"},
        {"sh", Comparison::Equal, "否", "Bce"},
        {"sh", Comparison::Unequal, "否", "aD"},
        {"sh", Comparison::Equal, "已审核", "aD"},
        {"sh", Comparison::Equal, "未审核", "Bce"},
        {"sh", Comparison::Equal, "0", "Bce"},
        {"gys_name", Comparison::Contains, "φ35", "e"},
        {"gys_name", Comparison::Equal, "müller φ35", "e"},
        {"sh", Comparison::Equal, "是", "aD"},
        {"yw_code", Comparison::Equal, "b", "B"},
        {"yw_code", Comparison::Contains, "A", "a"},
        {"yw_code", Comparison::Begins, "d", "D"},
        {"yw_code", Comparison::Unequal, "Ａ", "BcDe"},
        {"yw_code", Comparison::Unequal, "A", "BcDe"},
        {"zd_date", Comparison::Equal, "2017-01-05", "a"},
        {"zd_date", Comparison::Unequal, "2017-01-05", "BcDe"},
        {"zd_date", Comparison::Contains, "2017.1", "aB"},
        {"zd_date", Comparison::Greater, "2017-01-05", "B"},
        {"zd_date", Comparison::NotGreater, "2017-1-5", "aD"},
        {"zje", Comparison::Equal, "1,200.50", "a"},
        {"zje", Comparison::Less, "2", "B"},
        {"zje", Comparison::Contains, "1,200.50", "a"},
        {"zje", Comparison::Begins, "1200.5", "a"},
        {"zje", Comparison::Unequal, "1", "acDe"},
        {"zje", Comparison::Contains, "1.00", "aB"}, // as 1
        {"zje", Comparison::Contains, "00", "a"},
        {"zje", Comparison::Begins, "1200.50", "a"},
    };
    const std::vector<Field> fields = Field::of(grid);
    for (const auto& [column, comparison, typed, found] : conditions) {
        SCOPED_TRACE(std::string(column) + " " + std::to_string(int(comparison)) + " " + typed);
        // The iterator is dereferenced at once, so a condition added to the table must name a
        // column that `Field::of` returns.
        const Field& field = *std::ranges::find(fields, QString(column), &Field::name);
        // First half: everything is read and the condition is applied to the rows in memory.
        grid.Retrieve();
        EXPECT_TRUE(grid.limitRows({"", field.test(grid, comparison, typed).text()}));
        EXPECT_EQ(shown(), found);
        // Lifted before the second half; otherwise the filter in memory would hide rows that the
        // database returned wrongly.
        grid.limitRows({});

        Limit limit;
        // Second half: given a callback, `test` hands over its values instead of writing them into
        // the condition. The callback keeps each value and answers with the name that stands for
        // it.
        limit.condition = field
                              .test(grid, comparison, typed,
                                    [&](const Any& value) {
                                        // The value is stored before the size is read, so
                                        // numbering starts at 1: the first one becomes `:value_1`.
                                        // The order in `limit.values` has to agree with these
                                        // names.
                                        limit.values.push_back(value);
                                        return " :value_" + QString::number(limit.values.size());
                                    })
                              .text();
        // The limit acts on the next `Retrieve`, so it is set before reading and removed
        // afterwards; the next condition starts by reading all rows.
        grid.limitReading(limit);
        grid.Retrieve();
        EXPECT_EQ(shown(), found) << "in the database";
        grid.limitReading({});
    }
}

// What the window itself leaves out stays so, and goes unnamed.
TEST_F(DialogTest, ShowingAllLiftsOnlyWhatTheUserLeftOut) {
    // The filter of the window hides the row with 35. It contains an `or` on purpose: if the limit
    // of the user were appended without brackets, `and` would bind to `mc = 'x'` alone, and the
    // row with 120.5 would pass the first limit below.
    dw->SetFilter("je > 50 or mc = 'x'");
    dw->Filter();
    // The second round shows that limiting works again after everything was lifted and the notice
    // had gone.
    for (int time = 0; time < 2; ++time) {
        dw->limitRows({"日期 大于 2017-01-05", "rq > 2017-01-06"});
        EXPECT_EQ(names(), "O'Neil 机油");
        // Replaces the first limit. If both were in force no row would be left, since 刹车片 is dated
        // before the 6th.
        dw->limitRows({"名称 包含 刹", "pos(mc, '刹') > 0"});
        EXPECT_EQ(names(), "刹车片");
        EXPECT_EQ(dw->findChild<FilterNotice*>()->findChild<QLabel*>()->text(), "已过滤：名称 包含 刹");
        dw->findChild<FilterNotice*>()->findChild<QPushButton*>()->click();
        Desk::settle();
        EXPECT_EQ(names(), "刹车片 O'Neil 机油");
        // `findChild` finds hidden widgets too, so hiding the notice would not be enough; it must
        // no longer belong to the grid.
        EXPECT_FALSE(dw->findChild<FilterNotice*>());
    }
}

// Beside the fields of a form there is little room.
TEST_F(DialogTest, ANoticeThatIsCutEndsInDots) {
    dw->limitRows({"名称 包含 刹车片或者刹车盘", "pos(mc, '刹') > 0"});
    auto* const notice = dw->findChild<FilterNotice*>();
    // Looks the label up at each call, so the text is read afresh after every change of width.
    const auto words = [&] { return notice->findChild<QLabel*>()->text(); };
    notice->resize(200, notice->height());
    EXPECT_TRUE(words().startsWith("已过滤：名称 包") && words().endsWith(u'…')) << words().toStdString();
    // Widening has to bring back the full text, so the notice must keep the uncut words and not
    // shorten what it stores.
    notice->resize(600, notice->height());
    EXPECT_EQ(words(), "已过滤：名称 包含 刹车片或者刹车盘");
}

TEST_F(DialogTest, AnswersAnOrder) {
    // The expected order is that of `zt` ascending (0, 0, 1) and, where that is equal, `je`
    // descending (120.5 before 35).
    use<w_set_dwsort>("w_set_dwsort", [](w_set_dwsort& dialog) {
        Desk::choose(dialog.first.field, 5);
        Desk::choose(dialog.second.field, 3);
        Desk::choose(dialog.second.direction, 2);
        Desk::click(dialog.cb_ok);
    });
    // The dialog doesn't sort by itself. It answers with a sort expression in
    // `Message.StringParm`, which the caller has to set and apply.
    ASSERT_EQ(dw->SetSort(Message.StringParm), 1);
    dw->Sort();
    EXPECT_EQ(names(), "刹车片 滤清器 O'Neil 机油");
    use<w_set_dwsort>("w_set_dwsort", [](w_set_dwsort& dialog) {
        EXPECT_EQ(dialog.second.direction.Selected(), 2); // the order in force
        Desk::click(dialog.cb_cancel);
    });
    // Cancelling has to clear the answer, or a caller would take the expression of the previous
    // dialog for a new one.
    EXPECT_TRUE(Message.StringParm.isEmpty());
}

TEST_F(DialogTest, ColumnsMoveWithTheirHeadings) {
    const auto x = [this](const char* name) { return dw->layout().find(name)->place.x(); };
    // Remembered before anything moves: the left edge where the first visible column has to begin
    // from now on.
    const int left = x("mc");
    use<w_set_dwcolumn>("w_set_dwcolumn", [](w_set_dwcolumn& dialog) {
        EXPECT_EQ(dialog.dw_1.RowCount(), 5);     // `xh` has no field
        Desk::clickCell(dialog.dw_1, 1, "shown"); // the name
        // Clicking the heading selects the row of `rq` without changing its tick, and the button
        // then moves it above `je`. With `mc` hidden and taking no room, `rq` must begin at the
        // old left edge.
        Desk::clickCell(dialog.dw_1, 3, "heading");
        Desk::click(dialog.cb_up);
        Desk::click(dialog.cb_ok);
    });
    EXPECT_FALSE(dw->layout().find("mc")->isShown());
    EXPECT_EQ(x("rq"), left);
    EXPECT_EQ(x("rq_t"), left);
    EXPECT_GT(x("je"), x("rq"));
    EXPECT_EQ(x("je_t"), x("je"));
    // The computed total belongs under `je` and has to move along with it, like the heading.
    EXPECT_EQ(x("total"), x("je"));

    // The hidden one comes back at the end, another one goes: nothing lies over anything.
    use<w_set_dwcolumn>("w_set_dwcolumn", [](w_set_dwcolumn& dialog) {
        // The row is looked up because the dialog shows the columns in their current order, which
        // the first round has changed.
        const long name = dialog.dw_1.Find("name = 'mc'", 1, 5);
        Desk::clickCell(dialog.dw_1, name, "shown");
        // The selection travels with the row, so 5 - `name` clicks bring it to the end; from row 1
        // that takes four.
        for (long row = name; row < 5; ++row)
            Desk::click(dialog.cb_down);
        // With `mc` at the end, `rq` is now first, and this click hides it.
        Desk::clickCell(dialog.dw_1, 1, "shown");
        Desk::click(dialog.cb_ok);
    });
    EXPECT_TRUE(dw->layout().find("total")->isShown());
    // Each column has to start exactly where the one before it ends, so a gap fails the test just
    // as an overlap does.
    int edge = left;
    for (const char* const column : {"je", "zt", "tj", "mc"}) {
        EXPECT_EQ(x(column), edge) << column;
        EXPECT_EQ(x((std::string(column) + "_t").c_str()), edge) << column;
        edge += dw->layout().find(column)->place.width();
    }
    EXPECT_FALSE(dw->layout().find("rq")->isShown());

    // The same click first hides `je` and then shows it again, and the total has to follow both
    // times.
    for (const bool isShown : {false, true}) {
        use<w_set_dwcolumn>("w_set_dwcolumn", [](w_set_dwcolumn& dialog) {
            Desk::clickCell(dialog.dw_1, dialog.dw_1.Find("name = 'je'", 1, 5), "shown");
            Desk::click(dialog.cb_ok);
        });
        EXPECT_EQ(dw->layout().find("total")->isShown(), isShown) << "it would cover the next total";
    }
}

TEST_F(DialogTest, FieldsOfAFormStayWhereTheyAre) {
    dw->setDefinition(Definition::load("kind: form\nscreen: [[mc, je], [zt]]\ncolumns:\n  mc: {type: text(40), "
                                       "heading: 名称}\n  je: {type: number, heading: 金额}\n  zt: {type: text(9), "
                                       "heading: 状态}\nrows: [[a, 1, b]]\n",
                                       "d_test_form"));
    // Taken before the dialog is used. The comparison below goes by index, so the dialog may
    // change neither the places nor the order of the objects.
    std::vector<QRect> places;
    for (const LayoutObject& object : std::as_const(*dw).layout().objects)
        places.push_back(object.place);
    for (const bool isShown : {false, true}) {
        use<w_set_dwcolumn>("w_set_dwcolumn", [](w_set_dwcolumn& dialog) {
            EXPECT_EQ(dialog.dw_1.GetItemString(2, "heading").text(), QString("金额"));
            // Fields of a form have fixed places, so there is nothing to move up or down.
            EXPECT_FALSE(dialog.cb_up.Visible());
            Desk::clickCell(dialog.dw_1, 2, "shown");
            Desk::click(dialog.cb_ok);
        });
        for (const char* const object : {"je", "je_t"})
            EXPECT_EQ(dw->layout().find(object)->isShown(), isShown) << object;
        // The hidden field is compared as well: it keeps its place and can return to it.
        for (size_t i = 0; i < places.size(); ++i)
            EXPECT_EQ(std::as_const(*dw).layout().objects[i].place, places[i]);
    }
}

TEST_F(DialogTest, HeadingsSort) {
    dw->set_sort_by_doubleclick(true);
    for (const char* const sorted : {"滤清器 O'Neil 机油 刹车片", "刹车片 O'Neil 机油 滤清器"}) {
        // Row 0 is the heading. The first double click sorts upwards (35, 88, 120.5), the second
        // downwards.
        Desk::doubleClickCell(*dw, 0, "je_t");
        EXPECT_EQ(names(), sorted);
    }
    // Here a single click on the heading sorts. This grid holds its own rows, so the sorting above
    // has no influence on it.
    u_dw other(dw->window(), "d_test_parts", {0, 0, 2000, 1200});
    other.show();
    other.of_set_sortbycolumn(true);
    for (const char* const first : {"滤清器", "刹车片"}) {
        Desk::clickHeading(other, "je");
        EXPECT_EQ(other.GetItemString(1, "mc").text(), first);
    }
}

TEST_F(DialogTest, PrintsUnderTitlesAndLeavesTheGridAlone) {
    str_printtool print;
    print.str_dw = dw;
    print.str_title_1 = "远行汽车维修";
    print.str_title_2 = "配件";
    // No other member of `print` mentions the printing date or the page count that are expected on
    // the page below.
    print.str_title_3 = "todaypage";
    // The filter hides the row with 35 and the next call hides the amounts, so neither 滤清器 nor
    // 120.50 may appear on paper.
    dw->SetFilter("je > 50");
    dw->Filter();
    dw->Modify("je.visible=0");
    // The steps are nested like the windows. The inner ones have to be queued before the click on
    // 打印 opens the print dialog, and the reply before the key that prints.
    Desk::inNextWindow([](Window& window) {
        auto& preview = static_cast<w_printtool&>(window);
        Desk::inNextWindow([](Window& window) {
            Desk::answer(1);
            Desk::press(window, Qt::Key_Return); // the default button prints
        });
        preview.dw_button.button("打印")->click();
    });
    OpenWithParm("w_printtool", print);
    // Has to be an `ASSERT_`, because `first()` on an empty list is not allowed.
    ASSERT_EQ(Desk::printedPages().size(), 1);
    const QString page = Desk::printedPages().first();
    for (const char* text : {"远行汽车维修", "配件", "打印日期：2017-01-06", "第 1 页，共 1 页", "名称", "刹车片"})
        EXPECT_TRUE(page.contains(text)) << text << "\n" << page.toStdString();
    EXPECT_FALSE(page.contains("滤清器") || page.contains("120.50"));
    // Printing has to leave the grid as it was, with its style and its filter unchanged.
    EXPECT_EQ(dw->layout().style, Layout::Grid);
    EXPECT_EQ(names(), "刹车片 O'Neil 机油");
}

TEST_F(DialogTest, ADialogAboutNoGridIsAFault) {
    // Opens a window on something that is no usable grid. One reply is queued for the expected
    // box, and the empty steps just let the window open.
    const auto open = [](const char* window, const auto& nothing) {
        Desk::answer(1);
        Desk::inNextWindow([](Window&) {});
        OpenWithParm(window, nothing);
        EXPECT_EQ(Desk::lastBox().text, "null object reference") << window;
    };
    DataWindow empty(nullptr, "", {0, 0, 100, 100});
    open("w_printtool", str_printtool{});
    open("w_printtool", str_printtool{.str_dw = &empty, .str_title_3 = "todaypage"});
    for (const char* const window : {"w_filter", "w_set_dwfilter", "w_set_dwsort", "w_set_dwcolumn", "w_dw_export"})
        open(window, static_cast<DataWindow*>(nullptr));
    for (const char* const window : {"w_set_dwfilter", "w_printsetup", "win_report_print"}) { // and so is its button
        // Two replies are queued, one for the fault on opening and one for the fault that Return
        // causes through the default button.
        Desk::answer(1);
        Desk::answer(1);
        Desk::inNextWindow([](Window& dialog) { Desk::press(dialog, Qt::Key_Return); });
        OpenWithParm(window, static_cast<DataWindow*>(nullptr));
    }
}

TEST_F(DialogTest, WhatIsBeingTypedIsPrintedUnlessItIsWrong) {
    // The text is still in the editor and not yet in the row when printing starts, so
    // `printReport` has to accept it first.
    Desk::clickCell(*dw, 1, "mc");
    Desk::type(*dw, "刹车油");
    Desk::inNextWindow([](Window& window) {
        DataWindow& paper = *window.findChild<DataWindow*>();
        EXPECT_EQ(paper.GetItemString(1, "mc").text(), "刹车油");
    });
    printReport(*dw, "配件");
    Desk::clickCell(*dw, 1, "je");
    Desk::type(*dw, "1.2.3");
    // No steps are queued for a window here, just the reply to the box that rejects the text.
    Desk::answer(1);
    printReport(*dw, "配件"); // opens nothing
    EXPECT_TRUE(Desk::lastBox().text.contains("1.2.3"));
}

TEST_F(DialogTest, TheCalendarSetsTheDayAndKeepsTheTime) {
    Desk::clickCell(*dw, 1, "rq");
    // `drop` answers 1 when it opens a calendar and 0 when the current column takes no date, as
    // the last line of this test shows.
    ASSERT_EQ(uo_comctl_month_fordw::drop(*dw), 1);
    const auto* const first = uo_comctl_month_fordw::current();
    // A second call replaces the open calendar with a new one.
    uo_comctl_month_fordw::drop(*dw);
    ASSERT_NE(uo_comctl_month_fordw::current(), first);
    QWidget& calendar = *uo_comctl_month_fordw::current();
    EXPECT_TRUE(calendar.parentWidget()->rect().contains(calendar.geometry()));
    // The cell is measured within the grid, the calendar within its own parent, so the corner of
    // the cell has to be converted before the two can be compared.
    const QPoint below = dw->mapTo(calendar.parentWidget(), dw->cellRect(1, "rq").bottomLeft());
    const QPoint beside = calendar.pos() - below;
    EXPECT_LE(std::max(std::abs(beside.x()), std::abs(beside.y())), 2) << "it stands below its cell";
    // From 2017-01-05, a page down leads to February 5th and Right to the 6th. Return stores that
    // day, and the 23:30 of the old value remains.
    Desk::press(calendar, Qt::Key_PageDown);
    Desk::press(calendar, Qt::Key_Right);
    Desk::press(calendar, Qt::Key_Return);
    EXPECT_EQ(String(dw->GetItemDateTime(1, "rq")).text(), "2017-02-06 23:30:00");
    EXPECT_EQ(uo_comctl_month_fordw::current(), nullptr);

    Desk::type(*dw, "2017-1"); // a day takes the place of what is half typed
    uo_comctl_month_fordw::drop(*dw);
    QKeyEvent save(QEvent::ShortcutOverride, Qt::Key_S, Qt::AltModifier);
    // The flag is cleared first, so that `isAccepted()` can be true just because the calendar took
    // the key. Qt sends this event before it looks for shortcuts, and accepting it turns the key
    // into an ordinary key press.
    save.ignore();
    QCoreApplication::sendEvent(uo_comctl_month_fordw::current(), &save);
    EXPECT_TRUE(save.isAccepted()); // Alt+S saves nothing under the calendar
    Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Left);
    Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Return);
    EXPECT_EQ(String(dw->GetItemDateTime(1, "rq")).text(), "2017-02-05 23:30:00");
    uo_comctl_month_fordw::drop(*dw);
    // The position is in pixels and depends on the size of the cells in the calendar; a change of
    // its layout needs a new point here.
    Fingers::click(*uo_comctl_month_fordw::current(), {64, 85}); // Wednesday of the third week
    EXPECT_EQ(String(dw->GetItemDateTime(1, "rq")).text(), "2017-02-15 23:30:00");

    Desk::press(*dw, Qt::Key_A, Qt::ControlModifier);
    Desk::type(*dw, "2016-12-31"); // is where the calendar begins
    // The calendar starts from the typed day although it hasn't been accepted yet, so Return alone
    // stores it.
    uo_comctl_month_fordw::drop(*dw);
    Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Return);
    EXPECT_EQ(dw->GetItemDate(1, "rq"), Date(2016, 12, 31));

    uo_comctl_month_fordw::drop(*dw);
    Desk::settle();
    // The digit closes the calendar and must not get lost: it goes on to the cell, where the next
    // characters complete it to 2016-11-30.
    Desk::type(*uo_comctl_month_fordw::current(), "2"); // who types doesn't want it
    EXPECT_EQ(uo_comctl_month_fordw::current(), nullptr);
    Desk::type(*dw, "016-11-30");
    dw->AcceptText();
    EXPECT_EQ(dw->GetItemDate(1, "rq"), Date(2016, 11, 30));
    Desk::press(*dw, Qt::Key_A, Qt::ControlModifier);
    Desk::type(*dw, "0261-11-12"); // a digit was lost
    Desk::answer(1);
    EXPECT_EQ(dw->AcceptText(), -1);
    // The rejected text would stay in the editor and get in the way of leaving the column, so it
    // is discarded.
    dw->undoTyping();

    uo_comctl_month_fordw::drop(*dw);
    // Tab closes the calendar without choosing a day.
    Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Tab);
    EXPECT_EQ(uo_comctl_month_fordw::current(), nullptr);
    dw->SetColumn("mc");
    EXPECT_EQ(uo_comctl_month_fordw::drop(*dw), 0);
}

TEST_F(DialogTest, TheCalendarServesItsRecordOnly) {
    Desk::clickCell(*dw, 1, "rq");
    uo_comctl_month_fordw::drop(*dw);
    // Sorting moves the record from row 1 to row 3, since 120.5 is the largest amount. The open
    // calendar has to write to the record it was opened for, not to whatever is now in row 1.
    dw->SetSort("je A");
    dw->Sort();
    Desk::settle();
    Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Right);
    Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Return);
    EXPECT_EQ(String(dw->GetItemDateTime(3, "rq")).text(), "2017-01-06 23:30:00");
    uo_comctl_month_fordw::drop(*dw);
    // Going to another record closes the calendar.
    dw->ScrollToRow(1);
    Desk::settle();
    EXPECT_EQ(uo_comctl_month_fordw::current(), nullptr);
}

TEST_F(DialogTest, FieldsOfferACalendarOrACalculator) {
    u_dw form(openWindow("w_parts"), "d_test_parts", {40, 40, 2000, 1200});
    form.show();
    form.BringToTop();
    const auto drop = [&](const char* column) {
        Desk::clickCell(form, 1, column);
        Desk::press(form, Qt::Key_Down, Qt::AltModifier);
    };
    drop("rq");
    ASSERT_TRUE(uo_comctl_month_fordw::current());
    Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Escape);
    // The entry is chosen in advance, because the menu opens during the right click.
    Desk::chooseFromMenu("日历");
    Desk::clickCell(form, 1, "rq", Qt::RightButton);
    ASSERT_TRUE(uo_comctl_month_fordw::current());
    // The handler has to receive the new day already joined with the old time. Escape left the
    // date at the 5th before, so Right leads to the 6th.
    form.itemchanged += [&](long, const DwObject&, const String& day) { EXPECT_EQ(day.text(), "2017-01-06 23:30:00"); };
    Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Right);
    Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Return);
    EXPECT_EQ(String(form.GetItemDateTime(1, "rq")).text(), "2017-01-06 23:30:00");

    drop("mc");
    // A text column offers neither of the two helpers.
    EXPECT_FALSE(openWindow("win_help_calculator"));
    drop("je");
    ASSERT_TRUE(openWindow("win_help_calculator"));
    Close(*openWindow("win_help_calculator"));
    Desk::settle();
}

TEST_F(DialogTest, ADateFieldStartsWithTodayAndMayHoldNone) {
    uo_comctl_datetime field(openWindow("w_parts"), {0, 1300, 480, 88});
    EXPECT_EQ(gf_getdate(field).text(), "2017-01-06");
    // A field without a date is still answered as a date, namely 1900-01-01, so callers of
    // `gf_getdate` have to know this value.
    field.date(Null);
    EXPECT_EQ(gf_getdate(field).text(), "1900-01-01");
}

TEST_F(DialogTest, ADateFieldTakesADateAsItIsWritten) {
    uo_comctl_datetime field(openWindow("w_parts"), {0, 1300, 480, 88});
    field.show();
    for (const long style : {0L, long(uo_comctl_datetime::LongFormat)})
        for (const bool isSelected : {true, false})
            for (const char* const typed : {"2026-10-01", "2026/10/1", "2026.10.1", "20261001"}) {
                // Each pass starts again from another date and with fresh focus, so nothing from
                // the previous typing can help the next one.
                field.style(style);
                field.date(Date(2026, 12, 31));
                dw->SetFocus();
                field.SetFocus();
                Desk::settle();
                Desk::press(field, Qt::Key_A, Qt::ControlModifier);
                // Home removes the selection and puts the cursor at the start; the typed date then
                // has to overwrite the old one instead of being put in front of it.
                if (!isSelected)
                    Desk::press(field, Qt::Key_Home);
                Desk::type(field, typed);
                EXPECT_EQ(gf_getdate(field).text(), "2026-10-01") << typed << isSelected;
            }
    // The three positions are pixels within the text of the field and depend on its font and
    // format.
    for (const int x : {8, 45, 70}) // a click on year, month or day, and then the whole date all the same
        for (const char* const typed : {"2026-10-01", "2026年10月1日", "20261001"}) {
            field.date(Date(2026, 12, 31));
            Fingers::click(field, {x, field.height() / 2});
            Desk::type(field, typed);
            EXPECT_EQ(gf_getdate(field).text(), "2026-10-01") << typed << x;
        }
    // Copied text may bring blanks, tabs or line ends with it, and these have to be ignored.
    for (const char* const copied : {"2026-10-01", "20261001 ", "2026年10月1日", "\t2026/10/1\r\n"})
        for (const int x : {8, 70}) {
            field.date(Date(2026, 12, 31));
            Fingers::click(field, {x, field.height() / 2});
            QGuiApplication::clipboard()->setText(copied);
            // On a real keyboard the Ctrl key arrives as a key press of its own before V, and it
            // must not disturb the field.
            Desk::press(field, Qt::Key_Control, Qt::ControlModifier);
            Desk::press(field, Qt::Key_V, Qt::ControlModifier);
            EXPECT_EQ(gf_getdate(field).text(), "2026-10-01") << copied << x;
        }
    Fingers::click(field, {8, field.height() / 2});
    Desk::press(field, Qt::Key_Shift, Qt::ShiftModifier); // the keyboard goes over to Latin letters
    Desk::type(field, "20270101");
    EXPECT_EQ(gf_getdate(field).text(), "2027-01-01");
    field.date(Date(2026, 10, 1));
    Desk::press(field, Qt::Key_Home);
    // Up raises the part at the cursor, here the year from 2026 to 2027. The month typed next
    // replaces 10, and the day stays 1.
    Desk::press(field, Qt::Key_Up);
    Desk::type(field, "-"); // on to the month
    Desk::type(field, "5");
    EXPECT_EQ(gf_getdate(field).text(), "2027-05-01");
}

// What stands there is what is asked for, or nothing is.
TEST_F(DialogTest, ADateFieldStaysWithADayThatDoesNotExist) {
    uo_comctl_datetime field(openWindow("w_parts"), {0, 1300, 480, 88});
    CommandButton button(openWindow("w_parts"), "查询", {600, 1300, 300, 88});
    field.show();
    button.show();
    QStringList asked;
    button.clicked += [&] { asked << gf_getdate(field).text(); };
    // Four ways to leave the field: two keys, a button and a cell of the grid. Every one of them
    // has to be refused while the text is no date.
    const std::function<void()> ways[] = {
        [&] { Desk::press(field, Qt::Key_Tab); },
        [&] { Desk::press(field, Qt::Key_Return); },
        [&] { Desk::click(button); },
        [&] { Desk::clickCell(*dw, 1, "mc"); },
    };
    // A day that November doesn't have, a date that is not finished, and nothing at all.
    for (const char* const typed : {"2026-11-31", "2026-1", ""})
        for (const auto& leave : ways) {
            field.date(Date(2026, 12, 31));
            field.SetFocus();
            // Clears the old date, so that the typed text stands alone in the field and can be
            // compared as a whole below.
            Desk::press(field, Qt::Key_Delete);
            Desk::type(field, typed);
            Desk::answer(1);
            leave();
            // The focus is in the line edit inside the field, hence the question for an ancestor
            // instead of the field itself.
            EXPECT_TRUE(field.isAncestorOf(QApplication::focusWidget()));
            EXPECT_EQ(field.findChild<QLineEdit*>()->text(), typed);
            EXPECT_EQ(field.findChild<QLineEdit*>()->selectedText(), typed) << "the right one takes its place";
        }
    // The button was clicked in several rounds, but its handler must not have run in any of them.
    EXPECT_EQ(asked, QStringList());
    // After the month is typed the field stands at 2026-11-31 for a moment. Moving on to the day
    // within the field must not raise the box, and no reply is queued for one.
    field.date(Date(2026, 12, 31)); // the day first, the month afterwards
    Fingers::click(field, {45, field.height() / 2});
    Desk::type(field, "11");
    Fingers::click(field, {70, field.height() / 2});
    Desk::type(field, "30");
    Desk::click(button);
    EXPECT_EQ(asked, QStringList("2026-11-30"));
}

// Lists that follow the field shall not be narrowed to a day that is only met on the way.
TEST_F(DialogTest, ADateFieldTellsOfDatesThatAreTypedToTheEnd) {
    uo_comctl_datetime field(openWindow("w_parts"), {0, 1300, 480, 88});
    field.show();
    QStringList heard;
    field.changed += [&] { heard << gf_getdate(field).text(); };
    for (const char* const typed : {"2026-11-30", "2026-11-31", "2026-11-3"}) {
        field.SetFocus();
        Desk::type(field, typed);
    }
    // The 30th is complete and reported at once, the 31st doesn't exist, and "2026-11-3" could
    // still become the 30th.
    EXPECT_EQ(heard, QStringList("2026-11-30"));
    // Leaving the field ends the typing, so the single digit now counts as the 3rd and is
    // reported.
    dw->SetFocus();
    Desk::settle();
    EXPECT_EQ(heard, QStringList({"2026-11-30", "2026-11-03"}));
}

// The calendar keeps all keys to itself, also where Enter searches.
TEST_F(DialogTest, TheCalendarOfADateFieldTakesItsKeys) {
    uo_comctl_datetime field(openWindow("w_parts"), {0, 1300, 480, 88});
    field.show();
    int searches = 0;
    // Counts Enter alone, because `&&` doesn't reach the increment for other keys. It stands for a
    // window that searches on Enter.
    field.keydown += [&](long code, long) { return code == Keyboard::Enter && ++searches; };
    const auto open = [&]() -> QWidget& {
        Desk::press(field, Qt::Key_F4);
        return *field.findChild<MonthView*>();
    };
    Desk::press(open(), Qt::Key_Tab);
    // An object released with `deleteLater` lives on until this event is delivered, and
    // `findChild` would still find the closed calendar.
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    EXPECT_FALSE(field.findChild<MonthView*>());
    // The digit closes the calendar and becomes the first one in the field, so together with the
    // next line it makes 20170106.
    Desk::type(open(), "2");
    Desk::type(field, "0170106");
    EXPECT_EQ(gf_getdate(field).text(), "2017-01-06");
    QWidget& calendar = open();
    Desk::press(calendar, Qt::Key_Left);
    Desk::press(calendar, Qt::Key_Return);
    EXPECT_EQ(gf_getdate(field).text(), "2017-01-05");
    // Return has chosen a day in the calendar, and the field must not have passed that key on as a
    // search.
    EXPECT_EQ(searches, 0);
}

class SelectTest : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        const char* const insert =
            "insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz) values (?, ?, ?)";
        execute(insert, {"QXKH-1", "粤A11111", "陈志强"});
        execute(insert, {"QXKH-2", "粤B22222", "林晓敏"});
        execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('LSKH-1', '黄建华')");
    }
    // Opens the selection window, runs `steps` and returns the code of the chosen entry, or an
    // empty string if nothing was chosen. `Message` is shared by all windows, so the answer is
    // read before another one opens.
    static std::string pick(const char* window, const std::function<void(w_select&)>& steps) {
        Desk::inNextWindow([&](Window& opened) { steps(static_cast<w_select&>(opened)); });
        OpenWithParm(window, "S");
        return Message.parm<str_select>().code().text().toStdString();
    }
};

TEST_F(SelectTest, FindsByAnyTextWhileTyping) {
    // All five find the same customer: by part of the name, part of the number plate in lower
    // case, the plate in full-width characters, the pinyin initials of the name, and the code with
    // blanks around it.
    for (const char* const typed : {"晓敏", "b222", "粤Ｂ２２", "lxm", " QXKH-2 "})
        EXPECT_EQ(pick("w_bus_sel",
                       [&](w_select& dialog) {
                           Desk::type(dialog.sle_1, typed);
                           // Checked before Return is pressed, so the list must have narrowed
                           // during the typing.
                           EXPECT_EQ(dialog.dw_1.RowCount(), 1) << typed;
                           Desk::press(dialog.sle_1, Qt::Key_Return);
                       }),
                  "QXKH-2");
}

// The click on the button ends the word, and only then the list narrows.
TEST_F(SelectTest, TakesNobodyWhomTheUserHasNotSeen) {
    EXPECT_EQ(pick("w_bus_sel",
                   [](w_select& dialog) {
                       const auto click = [&] { // as the window system tells it
                           const QPoint place = dialog.cb_ok.geometry().center();
                           // The events go to the native window and not to the button, so that Qt
                           // itself finds the widget below the mouse and does whatever else
                           // belongs to a real click.
                           for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
                               QMouseEvent event(type, place, dialog.mapToGlobal(place), Qt::LeftButton,
                                                 type == QEvent::MouseButtonPress ? Qt::LeftButton : Qt::NoButton, {});
                               QCoreApplication::sendEvent(dialog.windowHandle(), &event);
                           }
                           Desk::settle();
                       };
                       // Puts the character in as text still being composed: it is visible in the
                       // field but not yet part of its content.
                       QInputMethodEvent letters("林", {});
                       QCoreApplication::sendEvent(&dialog.sle_1, &letters);
                       // The first click completes the word, which leaves one row. It must not
                       // also accept that row, since it was not yet alone in the list when the
                       // user clicked; the second click does.
                       click();
                       EXPECT_EQ(dialog.dw_1.RowCount(), 1);
                       ASSERT_FALSE(dialog.isClosed());
                       click();
                       EXPECT_TRUE(dialog.isClosed());
                   }),
              "QXKH-2");
}

TEST_F(SelectTest, MeansWhoIsCalledExactlySo) {
    // Both names contain the typed text, and the one with more characters is entered first. The
    // entry whose whole name is equal has to win.
    for (const auto& [code, name] : {std::pair("G1", "新宏达"), {"G2", "宏达"}})
        execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values (?, ?)", {code, name});
    EXPECT_EQ(pick("w_business_sel",
                   [](w_select& dialog) {
                       Desk::type(dialog.sle_1, "宏达");
                       Desk::press(dialog.sle_1, Qt::Key_Return);
                   }),
              "G2");
}

TEST_F(SelectTest, FindsWhomAColleagueHasJustAdded) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G0', '日升商行')");
    EXPECT_EQ(pick("w_business_sel",
                   [](w_select& dialog) {
                       // Inserted while the dialog is already open, so a list read once on opening
                       // could not contain it; typing has to consult the database again.
                       execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) "
                               "values ('G1', '宏达配件')");
                       Desk::type(dialog.sle_1, "hd");
                       Desk::press(dialog.sle_1, Qt::Key_Return);
                   }),
              "G1");
}

TEST_F(SelectTest, AnswersNothingWhenLeft) {
    EXPECT_EQ(pick("w_bus_sel", [](w_select& dialog) { Desk::closeBox(dialog); }), "");
    EXPECT_EQ(pick("w_bus_sel", [](w_select& dialog) { Desk::click(dialog.cb_cancel); }), "");
    EXPECT_EQ(pick("w_business_sel",
                   [](w_select& dialog) {
                       // `SetUp` enters no suppliers, so OK has no row to answer with, and the
                       // dialog is then left by cancelling.
                       Desk::click(dialog.cb_ok);
                       Desk::click(dialog.cb_cancel);
                   }),
              "");
}

TEST_F(SelectTest, ChoosesFromBothKindsOfCustomers) {
    EXPECT_EQ(pick("w_sale_sel",
                   [](w_select& dialog) {
                       // Index 1 is the second kind of customer, which is read from a different
                       // table with a single row.
                       Desk::click(*dialog.choices[1]);
                       Desk::doubleClickCell(dialog.dw_1, 1, "cz");
                   }),
              "LSKH-1");
}

TEST_F(SelectTest, RetrievesUnderTheConditionsOfTheUser) {
    u_dw grid(nullptr, "d_select_repaircustomer", {0, 0, 1000, 1000});
    grid.SetTransObject(sqlca);
    u_query_and_sort query;
    query.dw = &grid;
    // One row describes the column and a second row the condition on it; both carry the code
    // `owner`, which links them.
    const long field = query.dt_query.InsertRow(0);
    query.dt_query.SetItem(field, "condition_code", "owner");
    query.dt_query.SetItem(field, "db_fie_name", "cz");
    query.dt_query.SetItem(field, "data_type", 0);
    const long row = query.dt_query_condition.InsertRow(0);
    query.dt_query_condition.SetItem(row, "ctqu_condition_code", "owner");
    query.dt_query_condition.SetItem(row, "ctqu_operator", "like");
    query.dt_query_condition.SetItem(row, "cstr", "志");
    // Changes to the two tables have no effect until `set_sql` has been called.
    query.set_sql();
    EXPECT_EQ(grid.how_retrieve(), 1);
    // Taken as text this matches no owner, whereas read as part of the SQL it would match both
    // customers.
    query.dt_query_condition.SetItem(row, "cstr", "x' or 'x' = 'x");
    query.set_sql();
    EXPECT_EQ(grid.how_retrieve(), 0);
    // Without conditions both customers come back, so `set_sql` must build the statement anew each
    // time and not extend the last one.
    query.dt_query_condition.Reset();
    query.set_sql();
    EXPECT_EQ(grid.how_retrieve(), 2);
}

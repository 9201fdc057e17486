/*
 * Runs the search dialog and its condition dialog against a grid in another window. The fixture
 * fills a table, shows it in the grid and offers that grid to a query object, which is passed to
 * both dialogs and carries fields and conditions between them. Typing moves the current row in the
 * search dialog, and accepting moves the caller's grid there, while conditions reread the rows.
 * Each dialog leaves ok or cancel in Message.StringParm when it closes.
 */
#include "workshop/framework/win_query.h"

#include "groundwork/grids/filternotice.h"
#include "tests/support/office.h"
#include "workshop/framework/win_query_condition.h"

namespace {
// Stands for the program that calls the search: its grid is what the dialog looks through and
// finally moves.
struct RightsWindow : win_base {
    datawin_base dw_1{this, "d_test_rights", {0, 0, 1900, 1000}};
    void open() override {
        win_base::open();
        dw_1.SetTransObject(sqlca);
        dw_1.Retrieve();
    }
};
WindowClass<RightsWindow> registered("test_rights");

class Locate : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        Definition::add(Definition::load(R"(
table: safe_menu_right
key: [menu_id, user_id]
columns:
  menu_id: 菜单
  user_id: 用户
)",
                                         "d_test_rights"));
        // Mixed case shows that searching ignores it, and the quote in b'x would break a filter
        // expression that didn't escape it.
        for (const char* menu : {"ABC", "abd", "b'x", "XYZ"})
            execute("insert into safe_menu_right (menu_id, user_id) values (?, 'wf')", {menu});
        Open("test_rights");
        grid = &static_cast<RightsWindow*>(openWindow("test_rights"))->dw_1;
        // The dialog starts at the caller's row, so that row has to be a known one.
        grid->SetRow(1);
        query.emplace();
        query->offer(*grid);
    }
    QString locate(const std::function<void(win_query&)>& steps) {
        // Capturing by reference is enough, since the dialog opens before this method returns.
        Desk::inNextWindow([&](Window& window) { steps(static_cast<win_query&>(window)); });
        OpenWithParm("win_query", &*query);
        return Message.StringParm.text();
    }
    static QString current(const DataStore& rows) { return rows.GetItemString(rows.GetRow(), "menu_id").text(); }

    // In the condition dialog that opens next.
    static void inConditions(const std::function<void(win_query_condition&)>& steps) {
        // Takes a copy of the steps, because this returns before the dialog opens and the caller's
        // temporary function would be gone by then.
        Desk::inNextWindow([steps](Window& window) { steps(static_cast<win_query_condition&>(window)); });
    }

    datawin_base* grid = nullptr;
    std::optional<u_query_and_sort> query;
};

TEST_F(Locate, FindsARowByItsFirstLetters) {
    EXPECT_EQ(locate([](win_query& dialog) {
                  EXPECT_EQ(dialog.st_cnt.Text().text(), "共计(4)条记录");
                  EXPECT_EQ(current(dialog.dw_1), "ABC"); // where the caller's grid stands
                  Desk::type(dialog.dw_1, "ab");
                  EXPECT_EQ(dialog.st_search.Text().text(), "搜索:ab");
                  EXPECT_EQ(current(dialog.dw_1), "ABC");
                  // A click on the search text goes to the next match, and from the last one round
                  // to the first: ABC, abd, ABC.
                  Desk::click(dialog.st_search);
                  EXPECT_EQ(current(dialog.dw_1), "abd");
                  Desk::click(dialog.st_search);
                  EXPECT_EQ(current(dialog.dw_1), "ABC");

                  Desk::press(dialog.dw_1, Qt::Key_Down);
                  Desk::press(dialog.dw_1, Qt::Key_Down); // ends the search
                  const QString begin = current(dialog.dw_1);
                  // The letters x and y lead to XYZ, but q matches nothing, so the row goes back
                  // to where the search began.
                  Desk::type(dialog.dw_1, "xyq");
                  EXPECT_EQ(dialog.st_search.Text().text(), "没有找到:xyq");
                  EXPECT_EQ(current(dialog.dw_1), begin);
                  // Neither Return nor the OK button accepts a row while the search has no match.
                  Desk::press(dialog.dw_1, Qt::Key_Return);
                  Desk::click(dialog.cb_ok);
                  ASSERT_FALSE(dialog.isClosed()) << "his neighbour isn't meant";
                  // Taking back the q leaves xy, which matches again.
                  Desk::press(dialog.dw_1, Qt::Key_Backspace);
                  EXPECT_EQ(current(dialog.dw_1), "XYZ");
                  // A click in the grid ends the search, so the next letters don't join the old
                  // ones.
                  Desk::clickCell(dialog.dw_1, 1, "menu_id");
                  Desk::type(dialog.dw_1, "b'");
                  EXPECT_EQ(current(dialog.dw_1), "b'x");
                  Desk::press(dialog.dw_1, Qt::Key_Backspace);
                  EXPECT_EQ(dialog.st_search.Text().text(), "搜索:b");
                  Desk::press(dialog.dw_1, Qt::Key_Return);
              }),
              "ok");
    EXPECT_EQ(current(*grid), "b'x");
    EXPECT_EQ(grid->GetItemString(1, "menu_id").text(), "ABC") << "the order is as before";
}

TEST_F(Locate, TakesChineseCharacters) {
    for (const char* plate : {"京A12", "粤B77", "粤B78"})
        execute("insert into safe_menu_right (menu_id, user_id) values (?, 'wf')", {plate});
    // The rows above were added after the grid had been read in SetUp.
    grid->Retrieve();
    locate([](win_query& dialog) {
        Desk::type(dialog.dw_1, "京");
        EXPECT_EQ(current(dialog.dw_1), "京A12");
        Desk::press(dialog.dw_1, Qt::Key_Up); // another search
        // An input method delivers finished characters by such an event and not by key presses.
        // They must join the same search text as the letters typed afterwards.
        QInputMethodEvent composed;
        composed.setCommitString("粤");
        QCoreApplication::sendEvent(&dialog.dw_1, &composed);
        Desk::type(dialog.dw_1, "b77");
        EXPECT_EQ(dialog.st_search.Text().text(), "搜索:粤b77");
        EXPECT_EQ(current(dialog.dw_1), "粤B77");
    });
}

TEST_F(Locate, ChangesNothingWhenLeft) {
    EXPECT_EQ(locate([](win_query& dialog) {
                  Desk::type(dialog.dw_1, "x");
                  Desk::press(dialog.dw_1, Qt::Key_Escape);
                  EXPECT_TRUE(dialog.isClosed());
              }),
              "cancel");
    // The dialog had moved to XYZ, but leaving it by Esc doesn't carry that over to the caller.
    EXPECT_EQ(current(*grid), "ABC");
    EXPECT_EQ(locate([](win_query& dialog) {
                  Desk::type(dialog.dw_1, "q"); // isn't there
                  // Pointing at a row is a clear choice and counts even though the search found
                  // nothing, unlike Return.
                  Desk::doubleClickCell(dialog.dw_1, 2, "menu_id");
                  EXPECT_TRUE(dialog.isClosed());
              }),
              "ok");
    EXPECT_EQ(current(*grid), "abd");
}

TEST_F(Locate, NarrowsTheListByACondition) {
    locate([&](win_query& dialog) {
        inConditions([](win_query_condition& conditions) {
            Desk::click(conditions.cb_add);
            for (int key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Return}) // the first field of the list
                Desk::press(conditions.dw_1, key);
            // The condition has a field but no value, so OK is refused and the cursor is put where
            // the value belongs.
            Desk::click(conditions.cb_ok);
            EXPECT_TRUE(conditions.isOpen() && conditions.dw_1.hasFocus());
            EXPECT_EQ(conditions.dw_1.GetColumnName(), "cstr") << "has no value yet";
            // The quotes must stay part of the value. Read as an expression, this would match all
            // four rows; as text it matches none.
            Desk::enter(conditions.dw_1, 1, "cstr", "XYZ' or '1' = '1");
            Desk::click(conditions.cb_ok);
        });
        Desk::click(dialog.cb_query);
        EXPECT_EQ(dialog.st_cnt.Text().text(), "共计(0)条记录");

        inConditions([](win_query_condition& conditions) {
            // The condition of the first visit is still in row 1, so a new value is enough.
            Desk::enter(conditions.dw_1, 1, "cstr", "XYZ");
            Desk::click(conditions.cb_ok);
        });
        Desk::click(dialog.cb_query);
        EXPECT_EQ(dialog.st_cnt.Text().text(), "共计(1)条记录");
        EXPECT_EQ(current(dialog.dw_1), "XYZ");
        EXPECT_TRUE(dialog.dw_1.findChild<FilterNotice*>());

        // Whoever has changed rows is asked before they are read anew.
        grid->SetItem(1, "user_id", "lj");
        inConditions([](win_query_condition& conditions) {
            // Without the condition all rows would have to be read again, which would lose the
            // change to user_id.
            Desk::click(conditions.cb_delete);
            Desk::click(conditions.cb_ok);
        });
        // Declines, so the narrowed list and the unsaved change both stay.
        Desk::answer(2);
        Desk::click(dialog.cb_query);
        EXPECT_EQ(dialog.dw_1.RowCount(), 1);
    });
    EXPECT_EQ(grid->GetItemString(1, "user_id").text(), "lj");
}

TEST_F(Locate, KeepsConditionsOfTheSystem) {
    DataStore& conditions = query->dt_query_condition;
    const auto add = [&](const char* code, const Any& system) {
        const long row = conditions.InsertRow(0);
        conditions.SetItem(row, "ctqu_condition_code", code);
        conditions.SetItem(row, "csys_condition", system);
    };
    // The flag 1 marks a condition of the program. The dialog hides it from the user but must hand
    // it back.
    add("user_id", 1);
    add("menu_id", Null); // without a flag: the user's own
    conditions.SetItem(2, "cstr", "A");
    const auto codes = [&] {
        QStringList all;
        for (long row = 1; row <= conditions.RowCount(); ++row)
            all << conditions.GetItemString(row, "ctqu_condition_code").text();
        return all.join(" ");
    };
    const auto edit = [&](const std::function<void(win_query_condition&)>& steps) {
        inConditions(steps);
        OpenWithParm("win_query_condition", &*query);
        return Message.StringParm.text();
    };

    EXPECT_EQ(edit([](win_query_condition& dialog) {
                  EXPECT_EQ(dialog.dw_1.RowCount(), 1);
                  Desk::click(dialog.cb_add);
                  Desk::click(dialog.cb_delete); // on second thoughts
                  Desk::click(dialog.cb_add);    // stays without a field
                  Desk::click(dialog.cb_ok);
              }),
              "ok");
    // The system's condition now follows the user's, and the row left without a field has been
    // dropped.
    EXPECT_EQ(codes(), "menu_id user_id");

    EXPECT_EQ(edit([](win_query_condition& dialog) {
                  Desk::click(dialog.cb_delete);
                  // The single visible condition is gone, so there is nothing left to delete,
                  // although the hidden one still exists.
                  EXPECT_FALSE(dialog.cb_delete.isEnabled());
                  Desk::press(dialog, Qt::Key_Escape);
              }),
              "cancel");
    // Esc brings back the deleted condition, as the dialog's changes count on OK alone.
    EXPECT_EQ(codes(), "menu_id user_id");
}

// Fields of other programs
TEST_F(Locate, AnUnknownTypeIsText) {
    for (const int type : {4, 7, 1000000, -1}) {
        // Adds the type to failure messages, as the passes are otherwise alike.
        SCOPED_TRACE(type);
        query->offer(*grid);
        const long field = query->dt_query.InsertRow(0);
        query->dt_query.SetItem(field, "condition_code", "theirs");
        // The condition code differs from the column it stands for, so the filter has to go
        // through this name to reach menu_id.
        query->dt_query.SetItem(field, "db_fie_name", "menu_id");
        query->dt_query.SetItem(field, "help_context", "菜单");
        query->dt_query.SetItem(field, "data_type", type);
        locate([](win_query& dialog) {
            inConditions([](win_query_condition& conditions) {
                Desk::click(conditions.cb_add);
                // Sets the field directly instead of picking it from the list, where its position
                // would matter.
                conditions.dw_1.SetItem(1, "ctqu_condition_code", "theirs");
                Desk::enter(conditions.dw_1, 1, "cstr", "XYZ");
                Desk::click(conditions.cb_ok);
            });
            Desk::click(dialog.cb_query);
            EXPECT_EQ(dialog.dw_1.RowCount(), 1);
            EXPECT_EQ(current(dialog.dw_1), "XYZ");
        });
    }
}
} // namespace

/*
 * Drives the customer chooser window as a user would and checks which customer code it hands back
 * and what it leaves in the database. A test passes its steps to choose(), which queues them for
 * the next window, opens the chooser and reads the answer from the global Message. The steps
 * click, type and press keys through Desk. Replies to message boxes are queued with Desk::answer
 * before the action that raises them, so their order must follow the order of the questions. SetUp
 * supplies two retail customers, one repair customer and one member of staff, and the expected row
 * counts and codes rest on these.
 */
#include "ledger/settlement/w_sale_sel_4s.h"

#include "groundwork/dates/uo_comctl_month_fordw.h"
#include "tests/support/office.h"

namespace {
class CustomerChooser : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('LSKH-1', 'abc公司')");
        // The doubled quote is SQL escaping, so the stored name is O'Neil. It is there to show
        // that a quote in a name survives searching, renaming and choosing.
        execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('LSKH-2', 'O''Neil')");
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz) values ('QXKH-1', '李明')");
        // With tybz 0 he can be entered as the salesman of a retail customer.
        // AsksForWhatARetailCustomerNeeds sets it to 2, and adding such a customer is then
        // refused.
        execute("insert into BA_qxqp_receive_psn_info (jcr, tybz) values ('王芳', 0)");
    }

    // The chosen code, "-" when the window answered without one
    static std::string choose(const std::function<void(w_sale_sel_4s&)>& steps) {
        // The cast is unchecked, so the next window to open has to be the chooser.
        Desk::inNextWindow([&](Window& window) { steps(static_cast<w_sale_sel_4s&>(window)); });
        OpenWithParm("w_sale_sel_4s", "S");
        const auto answer = Message.parm<str_select>();
        return answer.isChosen() ? answer.code().text().toStdString() : "-";
    }
};

// Tries three ways to choose: a double click, Enter in the grid, and the key event raised directly
// on the current row.
TEST_F(CustomerChooser, FindsNamesInEitherLetterCase) {
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  EXPECT_EQ(w.dw_grid.RowCount(), 2);
                  // The blanks around the text and its capitals must not matter: " ABC " has to
                  // find abc公司 and leave one of the two rows.
                  Desk::type(w, " ABC ");
                  EXPECT_EQ(w.dw_grid.RowCount(), 1);
                  Desk::doubleClickCell(w.dw_grid, 1, "cz");
              }),
              "LSKH-1");
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  // The quote is part of the search text, so it has to be escaped wherever the
                  // text goes into a filter expression.
                  Desk::type(w, "o'n");
                  Desk::clickCell(w.dw_grid, 1, "cz");
                  EXPECT_EQ(w.dw_free.GetItemString(1, "cz").text(), "O'Neil") << "the form shows him";
                  Desk::press(w.dw_grid, Qt::Key_Return);
              }),
              "LSKH-2");
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  // SetRow moves the current row without a click, so this shows that the event
                  // goes by the current row and not by the mouse.
                  w.dw_grid.SetRow(2);
                  EXPECT_EQ(w.dw_grid.TriggerEvent("uo_presskey"), 1);
              }),
              "LSKH-2");
}

// The close box leaves the window open, and so does choosing while the filter matches nobody. The
// second half tries Escape with an unsaved customer in the form.
TEST_F(CustomerChooser, ClosesInItsOwnWays) {
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  Desk::closeBox(w);
                  EXPECT_FALSE(w.isClosed());
                  Desk::type(w, "nobody");
                  Desk::click(w.cb_select);
                  EXPECT_FALSE(w.isClosed());
                  Desk::click(w.cb_cancel);
              }),
              "-");
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  Desk::click(w.cb_modify);
                  Desk::enter(w.dw_free, 1, "cz", "新客户");
                  // 3 calls the closing off, 2 further down drops the changes, and 1 in other
                  // tests saves them.
                  Desk::answer(3);
                  Desk::press(w, Qt::Key_Escape);
                  EXPECT_FALSE(w.isClosed());
                  // No reply is queued for these two presses: Escape with a modifier held must
                  // neither close the window nor ask anything.
                  for (const auto modifier : {Qt::ShiftModifier, Qt::ControlModifier})
                      Desk::press(w, Qt::Key_Escape, modifier);
                  EXPECT_FALSE(w.isClosed());
                  Desk::answer(2); // isn't to be saved
                  Desk::press(w, Qt::Key_Escape);
              }),
              "-");
}

// Follows the number of a new customer. The form proposes 0001, a colleague takes that, the record
// is saved as 0002 and the form goes on to 0003. The answer must be the 0002 that was saved, not
// the number on screen.
TEST_F(CustomerChooser, AddsACustomerAndChoosesHim) {
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  Desk::click(w.rb_1);
                  Desk::type(w.dw_3, "李");
                  Desk::click(w.cb_modify);
                  EXPECT_EQ(w.dw_free.GetItemString(1, "customer_id").text(), "QXKH-170106-01-0001");
                  // Typed at the window and not at a cell, so it lands in cz only if the button
                  // has put the focus there. Tab then makes the entry count.
                  Desk::type(w, "赵刚");
                  Desk::press(w, Qt::Key_Tab);
                  Desk::enter(w.dw_free, 1, "mc", "粤Ｂ２");
                  // The code goes to somebody else, and then the save fails once.
                  execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, 录入人) "
                          "values ('QXKH-170106-01-0001', '王芳')");
                  // The failure strikes one write. The first save reports it and keeps the typed
                  // text, and the second save goes through with the same form.
                  Desk::failWrite("BA_qxqp_repair_repaircustomer_info");
                  Desk::answer(1);
                  Desk::click(w.cb_save);
                  EXPECT_EQ(Desk::lastBox().text, "数据保存失败！\ndisk I/O error");
                  EXPECT_EQ(w.dw_free.GetItemString(1, "cz").text(), "赵刚") << "what was typed is still there";
                  Desk::click(w.cb_1);
                  EXPECT_EQ(w.dw_free.RowCount(), 1);
                  Desk::answer(1);
                  Desk::click(w.cb_save);
                  EXPECT_EQ(Desk::lastBox().text, "数据保存成功！");
                  EXPECT_EQ(w.dw_free.GetItemString(1, "customer_id").text(), "QXKH-170106-01-0003") << "the next";
                  Desk::click(w.cb_select);
              }),
              "QXKH-170106-01-0002");
    // mc was typed in full-width characters and is stored in half-width ones, so later comparisons
    // find it.
    EXPECT_EQ(row("BA_qxqp_repair_repaircustomer_info", "mc 录入人", "cz = '赵刚'"), "粤B2 王芳");
}

// As on the customer's card
TEST_F(CustomerChooser, KeepsDebtsWithTheirOwner) {
    execute("update BA_qxqp_repair_repaircustomer_info set mc = '粤A1'");
    execute("insert into HY_qxqp_repair_jiesuan_main (khcode, kh, by_1, ysje) values ('QXKH-1', '李明', '挂账', 5)");
    choose([](w_sale_sel_4s& w) {
        Desk::click(w.rb_1);
        Desk::clickCell(w.dw_grid, 1, "cz");
        w.dw_free.SetItem(1, "ismodify", 1);
        Desk::enter(w.dw_free, 1, "cz", "赵刚");
        // 2 says that 赵刚 is somebody else. The rename is then not written, and 李明 keeps his record
        // along with the debt of 5 booked under his code.
        Desk::answer(2);
        Desk::answer(1);
        Desk::click(w.cb_save);
        EXPECT_EQ(count("BA_qxqp_repair_repaircustomer_info where cz = '李明'"), 1);
        // The refused rename is still in the form, so starting a new customer asks about it first;
        // 2 drops it.
        Desk::answer(2);
        Desk::click(w.cb_modify);
        Desk::enter(w.dw_free, 1, "mc", "粤A1");
        Desk::enter(w.dw_free, 1, "cz", "李明");
        Desk::answer(1);
        Desk::click(w.cb_save);
        EXPECT_EQ(Desk::lastBox().text, "该粤A1已存在，不允许出现多个。");
        Desk::enter(w.dw_free, 1, "cz", "赵刚");
        Desk::answer(1);
        Desk::answer(1);
        Desk::click(w.cb_save);
        Desk::click(w.cb_cancel);
    });
    EXPECT_EQ(count("BA_qxqp_repair_repaircustomer_info where mc = '粤A1'"), 2);
}

// It is stored under his name.
TEST_F(CustomerChooser, ARenamedCustomerKeepsHisOpeningAmount) {
    execute("insert into fb_cz (mc, qc) values ('李明', 500), ('O''Neil', 70)");
    // These two updates fill what a save insists on: mc for a repair customer and custattach for a
    // retail one. Without them the renames would be refused before fb_cz is reached.
    execute("update BA_qxqp_repair_repaircustomer_info set mc = '粤A1'");
    execute("update BA_qxqp_repair_salecustomer_info set custattach = '王芳'");
    choose([](w_sale_sel_4s& w) {
        Desk::clickCell(w.dw_grid, 2, "cz");
        Desk::enter(w.dw_free, 1, "cz", "欧尼尔");
        Desk::answer(1);
        Desk::click(w.cb_save);
        Desk::click(w.rb_1);
        Desk::clickCell(w.dw_grid, 1, "cz");
        Desk::clickCell(w.dw_free, 1, "ismodify");
        Desk::enter(w.dw_free, 1, "cz", "李小明");
        Desk::answer(1); // he is the same
        Desk::answer(1);
        Desk::click(w.cb_save);
        Desk::click(w.cb_cancel);
    });
    EXPECT_EQ(row("fb_cz", "mc", "qc = 70"), "欧尼尔");
    EXPECT_EQ(row("fb_cz", "mc", "qc = 500"), "李小明");
}

TEST_F(CustomerChooser, OnlyShowsCustomersToWhoMayNotChangeThem) {
    // The hook is static and outlives the window, so it is cleared at the end of the test;
    // otherwise the following tests would run with the same restriction. It withholds the events
    // that begin with w_basic_lingshou, which affects retail customers but not repair customers.
    ScriptObject::mayRaise = [](const QString& event) { return !event.startsWith("w_basic_lingshou"); };
    choose([](w_sale_sel_4s& w) {
        Desk::clickCell(w.dw_grid, 1, "cz");
        Desk::enter(w.dw_free, 1, "phone", "13800000000");
        EXPECT_TRUE(w.dw_free.GetItemString(1, "phone").isEmpty());
        EXPECT_FALSE(w.cb_modify.isEnabled() || w.cb_save.isEnabled());
        Desk::click(w.rb_1);
        EXPECT_TRUE(w.cb_modify.isEnabled() && w.cb_save.isEnabled()) << "he may change those";
        Desk::click(w.cb_cancel);
    });
    ScriptObject::mayRaise = nullptr;
}

// Two customers are called O'Neil, so the choice can't be told by name, and AAA sorts to the top,
// so a row number no longer fits once it is saved. The choice has to be held by code.
TEST_F(CustomerChooser, AnswersWhoWasChosenWhateverIsSavedMeanwhile) {
    execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('LSKH-3', 'O''Neil')");
    // Leaves a new customer unsaved, with the replies queued that save him. Whatever the test does
    // next to leave the form sets off the save.
    const auto begin = [](w_sale_sel_4s& w) {
        Desk::click(w.cb_modify);
        w.dw_free.SetItem(1, "custattach", "王芳");
        Desk::enter(w.dw_free, 1, "cz", "AAA");
        Desk::answer(1); // to be saved, above all others
        Desk::answer(1);
    };
    EXPECT_EQ(choose([&](w_sale_sel_4s& w) {
                  Desk::clickCell(w.dw_grid, 3, "cz");
                  begin(w);
                  Desk::click(w.cb_select);
              }),
              "LSKH-170106-01-0001")
        << "the form was used last";
    EXPECT_EQ(choose([&](w_sale_sel_4s& w) {
                  begin(w);
                  // AAA from the first run is stored by now, so row 3 is LSKH-2 at the moment of
                  // the click. The save that the click triggers puts another AAA above it, and row
                  // 3 would then be somebody else.
                  Desk::clickCell(w.dw_grid, 3, "cz");
                  EXPECT_EQ(w.dw_free.GetItemString(1, "customer_id").text(), "LSKH-2");
                  // AA also sorts above the chosen row, so reading the list again shifts it once
                  // more.
                  execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('LSKH-4', 'AA')");
                  Desk::click(w.cb_1);
                  Desk::click(w.cb_select);
              }),
              "LSKH-2");
}

TEST_F(CustomerChooser, TheNameGoesOnFilteringOtherCustomers) {
    // With 李明 and 艾青 also in the repair list, QXKH-2 is the answer only if the typed name still
    // filters after the switches between the lists.
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz) values ('QXKH-2', '刘洋'), "
            "('QXKH-0', '艾青')");
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  Desk::type(w, "刘");
                  EXPECT_TRUE(w.rb_1.Checked()) << "only a repair customer is called so";
                  // The switch to the other list happens on typing. A list chosen by hand stays,
                  // even when nobody in it matches.
                  Desk::click(w.rb_2);
                  EXPECT_EQ(w.dw_grid.RowCount(), 0) << "chosen by hand";
                  Desk::click(w.rb_1);
                  EXPECT_EQ(w.dw_grid.RowCount(), 1);
                  Desk::press(w, Qt::Key_Return);
              }),
              "QXKH-2");
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  Desk::click(w.rb_1);
                  Desk::type(w, "ABC");
                  EXPECT_TRUE(w.rb_2.Checked());
                  Desk::press(w, Qt::Key_Return);
              }),
              "LSKH-1");
}

TEST_F(CustomerChooser, NobodyButWhoIsMeantIsChosen) {
    const QString customers = "BA_qxqp_repair_repaircustomer_info";
    EXPECT_EQ(choose([&](w_sale_sel_4s& w) {
                  // Keeps 李明 in the list, where he could be answered by mistake once the new
                  // customer is dropped.
                  Desk::type(w, "李");
                  Desk::click(w.cb_modify);
                  Desk::enter(w.dw_free, 1, "cz", "赵刚");
                  Desk::answer(2); // isn't to be saved
                  // The first click asks and drops the new customer. The second has nothing to
                  // ask, and still must not fall back on 李明.
                  Desk::click(w.cb_select);
                  Desk::click(w.cb_select);
                  // A failed ASSERT leaves just this lambda, which keeps the remaining steps off a
                  // closed window.
                  ASSERT_FALSE(w.isClosed());
                  Desk::answer(1);
                  Desk::click(w.cb_save);
                  EXPECT_EQ(Desk::lastBox().text, "车牌号码不能为空,请输入车牌号码!");
                  Desk::enter(w.dw_free, 1, "mc", "粤B2");
                  Desk::enter(w.dw_free, 1, "cz", "赵刚");
                  Desk::answer(1);
                  Desk::click(w.cb_save);
                  EXPECT_EQ(count(customers), 2);
                  // After the save Enter means the customer just added, although 李明 fits the text
                  // typed at the start.
                  Desk::press(w, Qt::Key_Return);
              }),
              "QXKH-170106-01-0001");
    EXPECT_EQ(count(customers), 2);
}

TEST_F(CustomerChooser, GoesOnWithWhatWasTyped) {
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz) values ('QXKH-2', '王五'), "
            "('QXKH-3', '王五一'), ('QXKH-4', '王')");
    // Done without choose(), which opens the window with "S"; here it opens with a text to look
    // for.
    Desk::inNextWindow([](Window& window) {
        auto& w = static_cast<w_sale_sel_4s&>(window);
        EXPECT_EQ(w.dw_grid.RowCount(), 3);
        // The cursor has to stand behind the 王 that was passed in, with nothing selected, or the
        // new character would replace it.
        Desk::type(w, "五");
        EXPECT_EQ(w.dw_3.GetText().text(), "王五");
        EXPECT_EQ(w.dw_grid.RowCount(), 2);
        Desk::press(w, Qt::Key_Down);
        Desk::press(w, Qt::Key_Return);
    });
    OpenWithParm("w_sale_sel_4s", str_sought{"王"});
    EXPECT_EQ(Message.parm<str_select>().code().text(), "QXKH-3");
}

// All three added names contain 江燕. An exact match goes before the others; 江燕洗 has no exact match
// and takes the one name that contains it.
TEST_F(CustomerChooser, MeansWhoIsCalledExactlySo) {
    execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('LSKH-3', '江燕洗车行'), "
            "('LSKH-4', '江燕'), ('LSKH-5', '大江燕')");
    for (const auto& [name, code] : {std::pair("江燕", "LSKH-4"), {"江燕洗", "LSKH-3"}})
        EXPECT_EQ(choose([&](w_sale_sel_4s& w) {
                      Desk::type(w, name);
                      Desk::press(w, Qt::Key_Return);
                  }),
                  code);
}

TEST_F(CustomerChooser, FindsWhomAColleagueHasJustAdded) {
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  // Inserted after the window has read its list, so typing has to look in the
                  // database again and not just in the rows on screen.
                  execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('LSKH-3', '新店')");
                  Desk::type(w, "新");
                  Desk::press(w, Qt::Key_Return);
              }),
              "LSKH-3");
}

// The checks run in a fixed order, the salesman before the name, and each refusal puts the cursor
// in the column to be filled. With no salesman to offer, the form isn't even begun.
TEST_F(CustomerChooser, AsksForWhatARetailCustomerNeeds) {
    choose([](w_sale_sel_4s& w) {
        execute("update BA_qxqp_receive_psn_info set tybz = 2"); // a customer source, no 接车人
        Desk::answer(1);
        Desk::click(w.cb_modify);
        EXPECT_EQ(Desk::lastBox().text, "还没有可选的业务员，请先在“设置 - 接车人”中增加。");
        EXPECT_EQ(w.dw_free.RowCount(), 0);
        execute("update BA_qxqp_receive_psn_info set tybz = 0");
        const auto saving = [&](const char* text, const char* column) {
            Desk::answer(1);
            Desk::click(w.cb_save);
            EXPECT_EQ(Desk::lastBox().text, text);
            EXPECT_EQ(w.dw_free.GetColumnName(), column);
        };
        Desk::click(w.cb_modify);
        saving("业务员不能为空,请输入业务员!", "custattach");
        w.dw_free.SetItem(1, "custattach", "王芳");
        saving("姓名不能为空,请输入姓名!", "cz");
        Desk::click(w.cb_cancel);
    });
    // Still the two from SetUp: no refused save may leave a record behind.
    EXPECT_EQ(count("BA_qxqp_repair_salecustomer_info"), 2);
}

TEST_F(CustomerChooser, StaysWithTheCustomerWhoseFormIsKept) {
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  Desk::clickCell(w.dw_grid, 2, "cz");
                  Desk::enter(w.dw_free, 1, "phone", "13800000000");
                  // Keeping the form calls off the move to row 1, so the selection has to return
                  // to row 2; otherwise grid and form would show different customers.
                  Desk::answer(3);
                  Desk::clickCell(w.dw_grid, 1, "cz");
                  EXPECT_TRUE(w.dw_grid.IsSelected(2) && !w.dw_grid.IsSelected(1));
                  Desk::answer(2); // isn't to be saved
                  Desk::click(w.cb_select);
              }),
              "LSKH-2");
}

TEST_F(CustomerChooser, AFilterHidesWhoWasSaved) {
    execute("update BA_qxqp_repair_salecustomer_info set custattach = '王芳'");
    EXPECT_EQ(choose([](w_sale_sel_4s& w) {
                  Desk::clickCell(w.dw_grid, 2, "cz");
                  Desk::enter(w.dw_free, 1, "phone", "13800000000");
                  Desk::answer(1);
                  Desk::click(w.cb_save);
                  // Hides LSKH-2, who was saved last. A customer out of sight must not be
                  // answered, so the choice falls on the row still shown.
                  w.dw_grid.limitRows({"abc", "cz = 'abc公司'"});
                  Desk::click(w.cb_select);
              }),
              "LSKH-1");
}

// The first save is refused because the record has changed since it was read. The form then takes
// over the colleague's address under the typed phone number, and the second save keeps both.
TEST_F(CustomerChooser, SavesACustomerWhomAColleagueHasChanged) {
    execute("update BA_qxqp_repair_salecustomer_info set custattach = '王芳'");
    choose([](w_sale_sel_4s& w) {
        Desk::clickCell(w.dw_grid, 2, "cz");
        Desk::enter(w.dw_free, 1, "phone", "13800000000");
        execute("update BA_qxqp_repair_salecustomer_info set address = '广州' where customer_id = 'LSKH-2'");
        for (const char* said : {"数据保存失败！", "数据保存成功！"}) {
            Desk::answer(1);
            Desk::click(w.cb_save);
            EXPECT_TRUE(Desk::lastBox().text.startsWith(said));
        }
        Desk::click(w.cb_cancel);
    });
    EXPECT_EQ(row("BA_qxqp_repair_salecustomer_info", "phone address", "customer_id = 'LSKH-2'"), "13800000000 广州");
}

TEST_F(CustomerChooser, OpensTheCalendarUnderADate) {
    choose([](w_sale_sel_4s& w) {
        Desk::click(w.rb_1);
        Desk::click(w.cb_modify);
        Desk::clickCell(w.dw_free, 1, "birthday");
        w.dw_free.dropdown();
        EXPECT_TRUE(uo_comctl_month_fordw::current());
        Desk::clickCell(w.dw_free, 1, "cz");
        // On a column that isn't a date dropdown() gives 0, and the calendar opened before must be
        // gone.
        EXPECT_EQ(w.dw_free.dropdown(), 0);
        EXPECT_FALSE(uo_comctl_month_fordw::current());
        Desk::click(w.cb_cancel);
    });
}
} // namespace

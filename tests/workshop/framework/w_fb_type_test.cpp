/*
 * Drives a list editor window over one small table and compares what the user sees with what the
 * database then holds. Steps are handed over first, run inside the window once it opens, and press
 * buttons in dw_2 to act on the rows of dw_1. Answers to message boxes are queued before the
 * action that raises them and used up in order, so a missing or surplus answer shifts the later
 * ones. The table is read back through a query of its own, which tells saved rows from those
 * merely shown.
 */
#include "tests/support/office.h"
#include "workshop/framework/w_fb_type.h"

namespace {
class PaymentMethods : public w_fb_type {
public:
    // The base window gets its list from the derived class, set here in the constructor so that it
    // is in place before the window opens.
    PaymentMethods() { dw_1.setDataObject("dw_basic_fukuanfangshi_weihu"); }
};
WindowClass<PaymentMethods> registered("test_payment_methods");

class ListEditor : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        // The table is emptied first so that row numbers are known: 现金 is row 1, 支票 row 2, and a
        // new row becomes 3.
        execute("delete from BA_qxqp_pay_type_info");
        execute("insert into BA_qxqp_pay_type_info (namez) values (?)", {"现金"});
        execute("insert into BA_qxqp_pay_type_info (namez) values (?)", {"支票"});
    }

    static void inEditor(const std::function<void(w_fb_type&)>& steps) {
        // Must come before Open, since the steps belong to the next window that appears.
        Desk::inNextWindow([&](Window& window) { steps(static_cast<w_fb_type&>(window)); });
        Open("test_payment_methods");
    }
    static void press(w_fb_type& window, const char* button) { Desk::clickObject(window.dw_2, button); }
    static QString stored() {
        QStringList names;
        // Sorting by xh makes the order part of the result, so tests also notice a row stored in
        // the wrong place.
        auto cursor = sqlca.Open("select namez from BA_qxqp_pay_type_info order by xh");
        for (String name; cursor.Fetch(name);)
            names << name.text();
        return names.join(",");
    }
};

TEST_F(ListEditor, AddsCopiesEditsAndSaves) {
    inEditor([](w_fb_type& window) {
        press(window, "button_new");
        EXPECT_EQ(window.dw_1.GetRow(), 3);
        Desk::type(window.dw_1, "刷卡"); // the cursor stands in the new row

        press(window, "button_first");
        // The copy of row 1 goes to the end of the list as row 4, not below its original.
        press(window, "button_copy");
        EXPECT_EQ(window.dw_1.GetRow(), 4);
        EXPECT_EQ(window.dw_1.GetItemString(4, "namez").text(), "现金");
        Desk::enter(window.dw_1, 4, "namez", "外币现金");

        Desk::answer(1);
        press(window, "button_save");
        EXPECT_EQ(Desk::lastBox().text, "存盘成功!");
        EXPECT_EQ(stored(), "现金,支票,刷卡,外币现金");

        // A copy that nobody has touched is neither written nor asked for.
        press(window, "button_copy");
        press(window, "button_save");
        press(window, "button_exit");
        EXPECT_TRUE(window.isClosed());
    });
    // The one box is the success message of the first save; the second save and the exit raised
    // none.
    EXPECT_EQ(Desk::boxes().size(), 1);
    EXPECT_EQ(stored(), "现金,支票,刷卡,外币现金");
}

TEST_F(ListEditor, WorksWithoutAMouse) {
    inEditor([](w_fb_type& window) {
        Desk::press(window.dw_2, Qt::Key_Return); // adds
        Desk::type(*window.focusWidget(), "刷卡");
        // From the new row 3 this goes back to row 2, so the x replaces 支票.
        press(window, "button_prev"); // who does take the mouse goes on typing in the list
        Desk::type(*window.focusWidget(), "x");
        EXPECT_EQ(window.dw_1.GetText().text(), "x");
        // Three steps to the right lead from the current button to the one that saves.
        for (const int key : {Qt::Key_Right, Qt::Key_Right, Qt::Key_Right})
            Desk::press(window.dw_2, key);
        Desk::answer(1);
        Desk::press(window.dw_2, Qt::Key_Return); // saves
    });
    EXPECT_EQ(stored(), "现金,x,刷卡");
}

TEST_F(ListEditor, EnterGoesOnToANewRow) {
    inEditor([](w_fb_type& window) {
        press(window, "button_last");
        Desk::clickCell(window.dw_1, 2, "namez");
        // 汇票 overwrites row 2, and Return after each text opens the next row, ending in an empty
        // row 5.
        for (const char* text : {"汇票", "刷卡", "外币"}) {
            Desk::type(window.dw_1, text);
            Desk::press(window.dw_1, Qt::Key_Return);
        }
        // Return in a row that is still empty adds no other, so the count stays at 5; saving then
        // leaves the empty row out.
        Desk::press(window.dw_1, Qt::Key_Return);
        EXPECT_EQ(window.dw_1.RowCount(), 5);
        Desk::answer(1);
        press(window, "button_save");
    });
    EXPECT_EQ(stored(), "现金,汇票,刷卡,外币");
}

TEST_F(ListEditor, DeletesAfterAsking) {
    inEditor([](w_fb_type& window) {
        // 2 declines the question and 1 accepts it.
        Desk::answer(2);
        press(window, "button_delete");
        EXPECT_EQ(window.dw_1.RowCount(), 2);
        Desk::answer(1);
        press(window, "button_delete");
        // Deleting takes the row out of the list alone; the table keeps it until the save below.
        EXPECT_EQ(stored(), "现金,支票");
        Desk::answer(1);
        EXPECT_EQ(window.ue_save(0), 1);
        EXPECT_EQ(stored(), "支票");

        Desk::answer(1);
        press(window, "button_delete");
        press(window, "button_delete"); // an empty list: nothing to ask
        // Meant for the question asked when the window closes after the steps: 2 drops the
        // deletion, so 支票 survives.
        Desk::answer(2);
    });
    EXPECT_EQ(Desk::lastBox().text, "保存所做的改变吗?");
    EXPECT_EQ(stored(), "支票");
}

TEST_F(ListEditor, RefreshAsksForWhatWasTyped) {
    inEditor([](w_fb_type& window) {
        Desk::clickCell(window.dw_1, 1, "namez");
        Desk::type(window.dw_1, "钱");
        // 3 cancels the refresh and must leave the edit as it was, which is why 款 lands behind 钱;
        // 2 further down gives up the text and reads the stored value again.
        Desk::answer(3);
        press(window, "button_retrieve");
        Desk::type(window.dw_1, "款");
        EXPECT_EQ(window.dw_1.GetText().text(), "钱款");
        Desk::answer(2);
        press(window, "button_retrieve");
        EXPECT_EQ(window.dw_1.GetItemString(1, "namez").text(), "现金");
    });
}

TEST_F(ListEditor, KeepsTheWorkOfBoth) {
    inEditor([](w_fb_type& window) {
        Desk::enter(window.dw_1, 1, "namez", "钱");
        press(window, "button_new");
        Desk::type(window.dw_1, "刷卡");
        Desk::enter(window.dw_1, 2, "namez", "转账");
        // Changes the row behind the window's back, after it was read and edited there, so the
        // save meets a conflict in row 2 alone.
        execute("update BA_qxqp_pay_type_info set namez = '银行' where namez = '支票'");
        for (int box = 0; box < 3; ++box) // what the database says, the failure, whose work counts
            Desk::answer(1);
        press(window, "button_save");
        EXPECT_TRUE(Desk::lastBox().text.contains("转账")) << Desk::lastBox().text.toStdString();
        // The answer to the third box let the colleague's 银行 stand. The second save then writes
        // what did not collide: the changed row 1 and the new row 3.
        Desk::answer(1);
        press(window, "button_save");
    });
    EXPECT_EQ(stored(), "钱,银行,刷卡");
}

TEST_F(ListEditor, StoresAnewWhatAColleagueDeletedMeanwhile) {
    inEditor([](w_fb_type& window) {
        Desk::enter(window.dw_1, 1, "namez", "现金或支票");
        // The edited row no longer exists, so its update finds nothing to change.
        execute("delete from BA_qxqp_pay_type_info where namez = '现金'");
        for (int box = 0; box < 3; ++box)
            Desk::answer(1);
        press(window, "button_save");
        EXPECT_TRUE(Desk::lastBox().text.contains("现金或支票（已被删除")) << Desk::lastBox().text.toStdString();
        Desk::answer(1);
        // The second save inserts the row afresh, hence its place behind 支票 although it was first
        // before.
        press(window, "button_save");
    });
    EXPECT_EQ(stored(), "支票,现金或支票");
}

TEST_F(ListEditor, NewRowsGoWithoutTheRightToDelete) {
    inEditor([](w_fb_type& window) {
        // Denies the one event that deletes stored rows. The new row 3 still goes after the usual
        // question, while the stored row left current is refused with a message.
        ScriptObject::mayRaise = [](const QString& event) { return event != "ue_delete"; };
        press(window, "button_new");
        Desk::answer(1);
        press(window, "button_delete");
        EXPECT_EQ(window.dw_1.RowCount(), 2);
        Desk::answer(1);
        press(window, "button_delete");
        EXPECT_EQ(Desk::lastBox().text, "您没有使用这项功能的权限。");
        EXPECT_EQ(window.dw_1.RowCount(), 2);
        // The hook is static and would otherwise deny deletion in later tests too.
        ScriptObject::mayRaise = nullptr;
    });
}

TEST_F(ListEditor, StaysOpenWithARefusedValue) {
    inEditor([](w_fb_type& window) {
        // Returning 1 rejects the typed value, so it can't leave the cell and no save can succeed.
        window.dw_1.itemchanged = [](long, const DwObject&, const String&) { return 1; };
        Desk::clickCell(window.dw_1, 1, "namez");
        Desk::type(window.dw_1, "钱");
        Desk::answer(1);
        press(window, "button_exit");
        EXPECT_FALSE(window.isClosed());
        press(window, "button_save");
        EXPECT_EQ(window.dw_1.GetText().text(), "钱");
        // Declining to save is the way out with a rejected value; the table stays unchanged.
        Desk::answer(2);
        Desk::press(window.dw_1, Qt::Key_Escape);
    });
    EXPECT_EQ(stored(), "现金,支票");
}

TEST_F(ListEditor, KeepsTheWindowWhenSavingFails) {
    inEditor([](w_fb_type& window) {
        Desk::clickCell(window.dw_1, 1, "namez");
        Desk::type(window.dw_1, "钱"); // typed, not yet left

        // Spoils one save: the exit at the end of the steps writes without trouble.
        Desk::failWrite("BA_qxqp_pay_type_info");
        Desk::answer(1); // save
        Desk::answer(1); // what the database says
        Desk::answer(1);
        press(window, "button_exit");
        EXPECT_EQ(Desk::lastBox().text, "存盘失败,请稍候再试!");
        ASSERT_FALSE(window.isClosed());
        EXPECT_GT(window.dw_1.Height(), 1000);
        EXPECT_EQ(stored(), "现金,支票");

        // 3 cancels closing by the title bar, and the unsaved text is kept for another try.
        Desk::answer(3);
        Desk::closeBox(window);
        ASSERT_FALSE(window.isClosed());

        // The first answer chooses to save, the second confirms the message that follows.
        Desk::answer(1);
        Desk::answer(1);
        press(window, "button_exit");
        EXPECT_TRUE(window.isClosed());
    });
    EXPECT_TRUE(stored().contains("钱")) << stored().toStdString();
}
} // namespace

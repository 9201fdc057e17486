/*
 * Checks the base class of input cards through a small card for departments. use() opens the card
 * in one of the modes NEW, MODI and BROW and runs the steps of a test on it; the steps click and
 * type through Desk, with the answers to message boxes queued before the action that raises them.
 * Results are read from the database, from Message after the card has closed, or from the card
 * itself. Each test starts with the single department 01.
 */
#include "tests/support/office.h"

#include "groundwork/cards/w_base_parent_input.h"

namespace {
const auto form = R"(
kind: form
table: BA_qxqp_basic_depart_info
key: bm_bh
arguments: {code: text}
where: bm_bh = :code
screen: [[bm_bh], [bm_mc], [tybz]]
columns:
  bm_bh: 编号
  bm_mc: 名称
  tybz: 停用*
)";

// The smallest card that works: the base class raises the events, and the handlers added here fill
// dw_1 and dw_print or close the window.
class w_department : public w_base_parent_input {
public:
    w_department() {
        Title("部门");
        dw_1.setDataObject("d_test_department");
        dw_print.setDataObject("d_test_department");
        // This start value is set by the program, not the user, so a new card isn't empty when it
        // opens.
        dw_1.ue_new += [this] { dw_1.SetItem(dw_1.GetRow(), "tybz", 0); };
        dw_1.ue_edit += [this] { dw_1.Retrieve(is_code); };
        dw_1.ue_brow += [this] {
            dw_1.Retrieve(is_code);
            cb_save.Visible(false);
        };
        // is_update becomes the answer of the card, which the tests find in Message.DoubleParm.
        dw_1.ue_close += [this] { CloseWithReturn(*this, is_update); };
        dw_print.ue_retrieve += [this] { dw_print.Retrieve(is_code); };
        dw_1.ue_color += [this](const String& field) { colored = field; };
    }
    // A record without a name is refused, which lets a test click save on a fresh card and expect
    // nothing to be stored.
    long ue_check_save() override { return dw_1.GetItemString(1, "bm_mc").isEmpty() ? -1 : 1; }

    String colored;
};
// OpenWithParm knows the class only by this name, and the cast in use() relies on the name leading
// to this type.
const WindowClass<w_department> registered("w_department");
} // namespace

class CardTest : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        Definition::add(Definition::load(form, "d_test_department"));
        // Leaves exactly one row, so that tests may add 02 and 03 and compare names without
        // meeting other departments.
        execute("delete from BA_qxqp_basic_depart_info where 1 = 1");
        execute("insert into BA_qxqp_basic_depart_info (bm_bh, bm_mc, tybz) values ('01', '维修部', 0)");
    }
    // Opens the card and lets `steps` use it; what it answered is in Message.
    static void use(const char* model, const std::function<void(w_department&)>& steps) {
        // Must come before the opening: the steps are handed over first and run on the window that
        // OpenWithParm brings up.
        Desk::inNextWindow([&](Window& window) { steps(static_cast<w_department&>(window)); });
        OpenWithParm("w_department", str_bw_open{model, "01", "", nullptr});
    }
    // Reads the stored name, not what the card shows, so a test sees whether a save reached the
    // table.
    static std::string name(const char* code) {
        return value("select bm_mc from BA_qxqp_basic_depart_info where bm_bh = ?", {code})
            .toString()
            .text()
            .toStdString();
    }
    // Numbers of the buttons in a box with three choices; in boxes with two, 1 and 2 mean the
    // same.
    static constexpr int yes = 1, no = 2, cancel = 3;
};

TEST_F(CardTest, ANewRecordIsSavedAndTheNextOneBegins) {
    use("NEW", [](w_department& card) {
        EXPECT_FALSE(card.cb_print.Visible());
        EXPECT_EQ(card.il_currentrow, 1);
        Desk::click(card.cb_save); // the start value alone doesn't pass the check
        EXPECT_EQ(card.is_update, 0);
        for (const auto& [code, name] : {std::pair("02", "配件部"), std::pair("03", "财务部")}) {
            Desk::enter(card.dw_1, 1, "bm_bh", code);
            Desk::enter(card.dw_1, 1, "bm_mc", name);
            // Declines the offer to print that follows a successful save.
            Desk::answer(no);
            Desk::click(card.cb_save);
            EXPECT_EQ(Desk::lastBox().text, "数据保存成功，你确定要打印吗?");
            EXPECT_EQ(Desk::lastBox().defaultButton, 2);
            // After the save one blank row stands ready, and so the loop can enter the second
            // record without reopening the card.
            EXPECT_EQ(card.dw_1.RowCount(), 1);
            EXPECT_TRUE(card.dw_1.GetItemString(1, "bm_mc").isEmpty());
        }
        // Counts the saved records; the refused click at the start left it at 0.
        EXPECT_EQ(card.is_update, 2);
        Desk::click(card.cb_exit);
    });
    EXPECT_EQ(name("02") + name("03"), "配件部财务部");
}

TEST_F(CardTest, TheListBehindGoesToANewRecordUnlessChangesWaitThere) {
    // First round: the list has no edits, is read again and shows 机修部. Second round: its own edit
    // 钣金部 must survive.
    for (const bool isChanged : {false, true}) {
        Window behind;
        DataWindow list(&behind, "d_test_department", {0, 0, 900, 400});
        list.SetTransObject(sqlca);
        list.Retrieve("01");
        // Changed behind the back of the list, which has already read the row; only a new
        // retrieval can show this name.
        execute("update BA_qxqp_basic_depart_info set bm_mc = '机修部' where bm_bh = '01'");
        if (isChanged)
            list.SetItem(1, "bm_mc", "钣金部");
        Desk::inNextWindow([&](Window& window) {
            auto& card = static_cast<w_department&>(window);
            // 02 is already stored when the second round begins, hence another code.
            Desk::enter(card.dw_1, 1, "bm_bh", isChanged ? "03" : "02");
            Desk::enter(card.dw_1, 1, "bm_mc", "配件部");
            Desk::answer(no);
            Desk::click(card.cb_save);
            Desk::click(card.cb_exit);
        });
        OpenWithParm("w_department", str_bw_open{"NEW", "", "", &list});
        EXPECT_EQ(list.GetItemString(1, "bm_mc"), isChanged ? "钣金部" : "机修部");
        EXPECT_EQ(list.ModifiedCount(), isChanged);
    }
}

TEST_F(CardTest, WhoStaysGoesOnWhereHeWas) {
    use("MODI", [](w_department& card) {
        // Both ways out, the button and its shortcut Alt+X, must behave alike.
        const std::function<void()> leaves[]{[&] { Desk::click(card.cb_exit); },
                                             [&] { Desk::press(card, Qt::Key_X, Qt::AltModifier); }};
        Desk::clickCell(card.dw_1, 1, "bm_mc");
        QString typed;
        for (const auto& leave : leaves) {
            Desk::type(card, "a");
            Desk::answer(cancel);
            leave();
            Desk::type(card, "b");
            // Letters typed before and after the cancelled leaving end up in one text, "ab" and
            // then "abab", so focus, cursor and the unaccepted text all survive the question.
            EXPECT_EQ(card.dw_1.GetText().text(), typed += "ab");
        }
        Desk::answer(no);
        Desk::click(card.cb_exit);
    });
}

TEST_F(CardTest, AChangedRecordClosesTheCard) {
    use("MODI", [](w_department& card) {
        // The card stays open, as the following steps still use it.
        Desk::click(card.cb_save); // nothing changed
        Desk::clickCell(card.dw_1, 1, "bm_mc");
        EXPECT_EQ(card.colored.text(), "bm_mc");
        Desk::type(card.dw_1, "机修部");
        Desk::answer(no);
        Desk::click(card.cb_save);
        EXPECT_TRUE(card.isClosed());
    });
    EXPECT_EQ(name("01"), "机修部");
    // One saved record, handed over by ue_close.
    EXPECT_EQ(Message.DoubleParm.toLong().toInt(), 1);
}

TEST_F(CardTest, AFailedSaveKeepsTheCardOpen) {
    use("MODI", [](w_department& card) {
        Desk::enter(card.dw_1, 1, "bm_mc", "机修部");
        // Makes the write to this table fail, though not for good: the second click below succeeds
        // with the same data.
        Desk::failWrite("BA_qxqp_basic_depart_info");
        Desk::answer(1);
        Desk::click(card.cb_save);
        EXPECT_TRUE(Desk::lastBox().text.startsWith("保存数据错误!\n"));
        // The fixed beginning has 8 characters, so more than 10 means that a reason follows it.
        EXPECT_GT(Desk::lastBox().text.size(), 10) << "and why";
        EXPECT_EQ(card.is_update, 0);
        Desk::answer(no);
        Desk::click(card.cb_save);
    });
    EXPECT_EQ(name("01"), "机修部");
}

TEST_F(CardTest, WhatAColleagueDeletedMeanwhileIsStoredAnew) {
    use("MODI", [](w_department& card) {
        Desk::enter(card.dw_1, 1, "bm_mc", "机修部");
        // The row vanishes while the card still holds it as an existing record with one changed
        // column.
        execute("delete from BA_qxqp_basic_depart_info where 1 = 1");
        Desk::answer(1);
        Desk::answer(1);
        Desk::click(card.cb_save);
        EXPECT_TRUE(Desk::lastBox().text.contains("已被其他用户删除")) << Desk::lastBox().text.toStdString();
        Desk::answer(no);
        // The second save stores the record again.
        Desk::click(card.cb_save);
        EXPECT_TRUE(card.isClosed());
    });
    // Code and tybz were never edited here, yet they are back too: the whole row was inserted, not
    // just the changed name.
    EXPECT_EQ(row("BA_qxqp_basic_depart_info", "bm_bh bm_mc tybz"), "01 机修部 0");
}

TEST_F(CardTest, LeavingAsksForUnsavedChanges) {
    use("MODI", [](w_department& card) {
        Desk::clickCell(card.dw_1, 1, "bm_mc");
        Desk::type(card.dw_1, "机修部");
        // Cancel keeps the card open, yes saves before closing, and no, further down, closes
        // without saving.
        Desk::answer(cancel);
        Desk::click(card.cb_exit);
        EXPECT_FALSE(card.isClosed());
        Desk::answer(yes); // to be saved
        Desk::closeBox(card);
        EXPECT_TRUE(card.isClosed());
    });
    EXPECT_EQ(name("01"), "机修部");
    EXPECT_EQ(Message.DoubleParm.toLong().toInt(), 1);
    use("MODI", [](w_department& card) {
        Desk::enter(card.dw_1, 1, "bm_mc", "维修部");
        Desk::answer(no);
        Desk::click(card.cb_exit);
    });
    EXPECT_EQ(name("01"), "机修部");
    // Nothing was entered, so the start value alone doesn't count as an unsaved change and no
    // answer is prepared.
    use("NEW", [](w_department& card) { Desk::click(card.cb_exit); });
}

TEST_F(CardTest, PaperShowsWhatIsOnTheScreen) {
    use("BROW", [](w_department& card) {
        Desk::enter(card.dw_1, 1, "bm_mc", "机修部");
        // Declined the first time, so no preview is prepared for that click. After the yes below
        // one is expected.
        Desk::answer(no);
        Desk::click(card.cb_print);
        Desk::answer(yes);
        Desk::inNextWindow([](Window&) {});
        Desk::click(card.cb_print);
        // dw_print retrieves by code from the database, so it can show the new name only if that
        // was saved before printing.
        EXPECT_EQ(card.dw_print.GetItemString(1, "bm_mc").text(), "机修部");
        Desk::click(card.cb_exit);
    });
}

TEST_F(CardTest, BrowsingOffersToPrint) {
    use("BROW", [](w_department& card) {
        EXPECT_TRUE(card.cb_print.Visible());
        // Saving is hidden when browsing, and the print button must stand directly beside the
        // exit, 20 units away.
        EXPECT_EQ(card.cb_print.X() + card.cb_print.Width() + 20, card.cb_exit.X()) << "no gap is left";
        Desk::inNextWindow([](Window& preview) { EXPECT_EQ(preview.ClassName(), "w_printtool"); });
        Desk::click(card.cb_print);
        Desk::click(card.cb_exit);
    });
}

TEST_F(CardTest, EnterGoesToTheNextField) {
    use("MODI", [](w_department& card) {
        Desk::clickCell(card.dw_1, 1, "bm_bh");
        // Follows the order of the screen rows in the definition, where bm_mc comes after bm_bh.
        Desk::press(card.dw_1, Qt::Key_Return);
        EXPECT_EQ(card.dw_1.GetColumnName(), "bm_mc");
        Desk::click(card.cb_exit);
    });
}

TEST_F(CardTest, AWrongValueIsToldByItsColumn) {
    use("MODI", [](w_department& card) {
        Desk::clickCell(card.dw_1, 1, "tybz");
        Desk::type(card.dw_1, "x");
        Desk::answer(1);
        // Forces the check of the typed text, since "x" is no value for this column. The message
        // uses the column's title from the definition, not its name tybz.
        card.dw_1.AcceptText();
        EXPECT_EQ(Desk::lastBox().text, "请在“停用”中输入正确的内容!");
        Desk::answer(no); // asked once, without being told again
        Desk::click(card.cb_exit);
    });
}

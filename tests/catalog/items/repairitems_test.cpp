/*
 * Works the repair items grid, its category tree and the dialogs for both through simulated clicks
 * and keys, and checks the boxes, the grid and the tables. Categories and items share one dialog
 * class, so onDialog and save serve for either. Steps and answers are queued before the click that
 * needs them and are used up in that order. Edits in the grid stay unsaved while the tree
 * selection moves, until the save button is pressed, and many tests change the tables in between
 * to see how the two versions are brought together.
 */
#include "tests/support/office.h"

#include "catalog/items/w_basic_car_repair_xiangmu_list_new.h"
#include "catalog/items/w_record_dialog.h"

namespace {
// The numbers are the answers given to a box. ok and yes coincide, so the name only shows which
// kind of box is meant.
constexpr int ok = 1, yes = 1, no = 2, cancel = 3;
// The table names are pasted into SQL text and also handed to row, count and failWrite.
const char* const items = "BA_qxqp_repair_xiangmu_info";
const char* const categories = "BA_qxqp_repair_xiangmudalei_info";

class RepairItemsTest : public Office {
protected:
    // The reference ends with the window: after Close, a new call opens the list afresh and reads
    // the tables again.
    static w_basic_car_repair_xiangmu_list_new& show() {
        Open("w_basic_car_repair_xiangmu_list_new");
        Desk::settle();
        return *static_cast<w_basic_car_repair_xiangmu_list_new*>(openWindow("w_basic_car_repair_xiangmu_list_new"));
    }
    static void press(w_basic_car_repair_xiangmu_list_new& list, const char* caption) {
        list.dw_toolbar.button(caption)->click();
        Desk::settle();
    }
    // Queues a single ok. Where a question comes first, the test queues its yes before calling
    // this, so the yes goes to the question and the ok to the report that follows.
    static std::string said(w_basic_car_repair_xiangmu_list_new& list, const char* caption) {
        Desk::answer(ok);
        press(list, caption);
        return Desk::lastBox().text.toStdString();
    }
    // The cast is unchecked, and locals captured by reference in steps must outlive the dialog.
    static void onDialog(const std::function<void(w_record_dialog&)>& steps) {
        Desk::inNextWindow([=](Window& window) { steps(static_cast<w_record_dialog&>(window)); });
    }
    // Success and refusal both end in a box, so the returned text tells which it was.
    static std::string save(w_record_dialog& dialog) {
        Desk::answer(ok);
        Desk::click(dialog.cb_1);
        return Desk::lastBox().text.toStdString();
    }
    // wxgz is filled in because the dialog refuses to save an item without it.
    static void addItem(const char* category, const char* code, const char* name) {
        execute(QStringLiteral("insert into %1 (lb, xmbh, mc, wxgz) values (?, ?, ?, '钣金')").arg(items),
                {category, code, name});
    }
    static void addCategory(const char* code, const char* name) {
        execute(QStringLiteral("insert into %1 (bh, mc, gsdj) values (?, ?, 80)").arg(categories), {code, name});
    }
};

TEST_F(RepairItemsTest, ANameThatIsTakenBackLeavesItsOwnPinyinCode) {
    addItem("00001", "X01", "前门钣金");
    // The name would give QMBJ, so MEN can only come back from what was stored and not from a
    // fresh calculation.
    execute("update BA_qxqp_repair_xiangmu_info set pycode = 'MEN'");
    DataWindow& grid = show().dw_1;
    const auto shown = [&] { return (grid.GetItemString(1, "mc") + grid.GetItemString(1, "pycode")).text(); };
    Desk::clickCell(grid, 1, "mc");
    Desk::type(grid, "后门");
    // While the name is still being typed, the grid holds the old name but already shows the code
    // for the new one, HM for 后门.
    EXPECT_EQ(shown(), "前门钣金HM");
    Desk::press(grid, Qt::Key_Escape);
    EXPECT_EQ(shown(), "前门钣金MEN");
    EXPECT_FALSE(grid.hasChanges());
    Desk::enter(grid, 1, "xlf", "200");
    Desk::clickCell(grid, 1, "mc");
    Desk::type(grid, "后");
    Desk::press(grid, Qt::Key_Escape);
    // Escape takes back the name and its code only; a price entered earlier in the same row has to
    // stay marked as changed.
    EXPECT_TRUE(grid.hasChanges()) << "the price";
}

TEST_F(RepairItemsTest, ABusinessBuildsItsCategoriesAndItems) {
    auto& list = show();
    // Nothing but the root is chosen yet, so each of these has no category to work on.
    EXPECT_EQ(said(list, "增加修理项目"), "请选择具修理类别后再添加维修项目！");
    EXPECT_EQ(said(list, "修改分类"), "请选择要修改的修理类别！");
    EXPECT_EQ(said(list, "删除分类"), "请选择要删除的修理类别！");
    onDialog([&](w_record_dialog& dialog) {
        EXPECT_EQ(save(dialog), "类别名称未输入");
        Desk::type(dialog, "钣金"); // the cursor is there
        Desk::enter(dialog.dw_1, 1, "gsdj", "80.55");
        EXPECT_EQ(save(dialog), "数据保存成功!");
        Desk::press(dialog, Qt::Key_Return); // the next one, from its code on
        Desk::type(dialog, "90");
        Desk::press(dialog, Qt::Key_Return);
        Desk::type(dialog, "喷漆");
        EXPECT_EQ(save(dialog), "数据保存成功!");
        Desk::click(dialog.cb_2);
    });
    press(list, "增加分类");
    // Neither code was typed: the dialog numbers the categories itself, and the second follows on
    // from the first.
    EXPECT_EQ(row(categories, "mc gsdj", "bh = '00001'"), "钣金 80.55");
    EXPECT_EQ(row(categories, "mc gsdj", "bh = '00002'"), "喷漆 90");

    Desk::clickItem(list.tv_1, list.tv_1.find("00001"));
    onDialog([&](w_record_dialog& dialog) {
        Desk::type(dialog, "X01"); // the cursor is in the code
        Desk::enter(dialog.dw_1, 1, "mc", "前门钣金");
        Desk::enter(dialog.dw_1, 1, "xlf", "200");
        Desk::enter(dialog.dw_1, 1, "pgzje", "99.95");
        EXPECT_EQ(save(dialog), "数据保存成功!");
        Desk::type(dialog, "X02"); // the next one, of the same category
        Desk::enter(dialog.dw_1, 1, "mc", "后门钣金");
        Desk::enter(dialog.dw_1, 1, "xlf", "200"); // as much as the other
        EXPECT_EQ(save(dialog), "数据保存成功!");
        Desk::click(dialog.cb_2);
        EXPECT_EQ(Message.StringParm.text(), "M");
    });
    press(list, "增加修理项目");
    EXPECT_EQ(row(items, "lb mc xlf pgzje pycode", "xmbh = 'X01'"), "00001 前门钣金 200 99.95 QMBJ");
    // The gap before HMBJ is the empty pgzje: 99.95 was not carried over from X01. The last column
    // holds the initials of the name, 后门钣金 giving HMBJ.
    EXPECT_EQ(row(items, "lb mc xlf pgzje pycode", "xmbh = 'X02'"), "00001 后门钣金 200  HMBJ");
    EXPECT_EQ(list.dw_1.GetItemString(list.dw_1.GetRow(), "xmbh"), "X02");
    // The list stood on X02, which now disappears from the table without the list being told.
    list.dw_1.SetRow(1);
    execute("delete from BA_qxqp_repair_xiangmu_info where xmbh = 'X02'");

    onDialog([&](w_record_dialog& dialog) {
        Desk::clickCell(dialog.dw_1, 1, "xmbh");
        Desk::type(dialog, "X01");
        Desk::answer(ok);
        Desk::press(dialog, Qt::Key_Tab);
        EXPECT_EQ(Desk::lastBox().text, "已经存在此项目编号记录，名称为前门钣金的记录");
        Desk::answer(no);
        Desk::click(dialog.cb_2);
    });
    press(list, "增加修理项目");
    EXPECT_EQ(count(items), 1);

    onDialog([&](w_record_dialog& dialog) {
        Desk::enter(dialog.dw_1, 1, "mc", "钣金喷漆");
        EXPECT_EQ(save(dialog), "数据保存成功!");
    });
    press(list, "修改分类");
    TreeViewItem category;
    list.tv_1.GetItem(list.tv_1.current(), category);
    // A label is made of the code, a hyphen and the name, and the renamed category is still the
    // current one.
    EXPECT_EQ(category.Label.text(), "00001-钣金喷漆");
    EXPECT_EQ(list.dw_1.RowCount(), 1);

    // A category can go only once it has no items left, so the item is deleted first.
    EXPECT_EQ(said(list, "删除分类"), "该大类别下有详细修理记录 ,不能删除！如要删除请删除该类别下所有详细记录后再删除");
    Desk::answer(yes);
    press(list, "删除修理项目");
    EXPECT_EQ(Desk::lastBox().text, "是否删除 编码为X01名称为前门钣金的记录吗？");
    EXPECT_EQ(list.dw_1.RowCount(), 0);
    // Deleting a category asks no question, so the single ok is for the report.
    EXPECT_EQ(said(list, "删除分类"), "数据删除保存成功！");
    EXPECT_EQ(list.tv_1.find("00001"), 0);
    EXPECT_EQ(count(items), 0);
    EXPECT_EQ(row(categories, "mc"), "喷漆");
}

TEST_F(RepairItemsTest, CodesAndNamesLoseTheBlanksAroundThem) {
    auto& list = show();
    onDialog([&](w_record_dialog& dialog) {
        Desk::enter(dialog.dw_1, 1, "bh", " 07 ");
        Desk::enter(dialog.dw_1, 1, "mc", " 钣金 ");
        EXPECT_EQ(save(dialog), "数据保存成功!");
        // With its blanks removed this is 07 again, so it collides with the category just saved.
        Desk::enter(dialog.dw_1, 1, "bh", "  07");
        Desk::enter(dialog.dw_1, 1, "mc", "喷漆");
        EXPECT_EQ(save(dialog), "编号重复");
        Desk::answer(no);
        Desk::click(dialog.cb_2);
    });
    press(list, "增加分类");
    EXPECT_EQ(row(categories, "bh mc"), "07 钣金");

    addItem("07", "X1", "门");
    addItem("08", "X2", "窗");
    Close(list);
    auto& again = show();
    // The name is changed while all items are shown, and choosing 07 then narrows the grid before
    // anything is saved. The blanks must go on this path as well as when the save follows at once.
    Desk::enter(again.dw_1, 1, "mc", " 前门 ");
    Desk::clickItem(again.tv_1, again.tv_1.find("07"));
    EXPECT_EQ(said(again, "保存修理项目"), "数据保存成功！");
    EXPECT_EQ(row(items, "mc", "xmbh = 'X1'"), "前门");
    Desk::enter(again.dw_1, 1, "mc", " 后门 "); // saved at once
    EXPECT_EQ(said(again, "保存修理项目"), "数据保存成功！");
    EXPECT_EQ(row(items, "mc", "xmbh = 'X1'"), "后门");
}

TEST_F(RepairItemsTest, CodesMayHoldHyphens) {
    // Joined by a hyphen, both items read A-B-C: category A with code B-C, and category A-B with
    // code C. The dialog must still open the right one.
    addCategory("A", "钣金");
    addCategory("A-B", "喷漆");
    addItem("A", "B-C", "前门钣金");
    addItem("A-B", "C", "前门喷漆");
    auto& list = show();
    Desk::clickItem(list.tv_1, list.tv_1.find("A-B"));
    ASSERT_EQ(list.dw_1.RowCount(), 1);
    onDialog([&](w_record_dialog& dialog) {
        EXPECT_EQ(dialog.dw_1.GetItemString(1, "mc").text(), "前门喷漆");
        // The name belongs to an item of the other category, so names are compared across all of
        // them.
        Desk::answer(ok);
        Desk::enter(dialog.dw_1, 1, "mc", "前门钣金");
        EXPECT_EQ(Desk::lastBox().text, "已经存在此项目项目名称记录，名称为前门钣金的记录");
        Desk::enter(dialog.dw_1, 1, "mc", "前门");
        Desk::enter(dialog.dw_1, 1, "mc", "前门喷漆"); // its own
        Desk::enter(dialog.dw_1, 1, "xmbh", "C-1");
        EXPECT_EQ(save(dialog), "数据保存成功!");
    });
    Desk::doubleClickCell(list.dw_1, 1, "xlf");
    // The code was changed in the dialog, so the row has to be found again under its new code.
    EXPECT_EQ(list.dw_1.GetItemString(1, "xmbh").text(), "C-1");
}

TEST_F(RepairItemsTest, OthersOpenAnItemByItsCategoryAndCode) {
    // Cutting at the first hyphen would turn 00-12-A01 into category 00 and code 12-A01, which
    // does not exist. The % must be taken literally, because as a pattern it would fit code 12 as
    // well.
    addItem("00-12", "A01", "前门钣金");
    addItem("00", "12", "前门喷漆");
    addItem("00", "%", "打蜡");
    execute(QStringLiteral("insert into %1 (xmbh, mc) values ('A02', '洗车')").arg(items)); // without a category
    for (const auto& [codes, name] :
         {std::pair{"00-12-A01", "前门钣金"}, {"00-12", "前门喷漆"}, {"00-%", "打蜡"}, {"-A02", "洗车"}}) {
        onDialog([&](w_record_dialog& dialog) {
            ASSERT_EQ(dialog.dw_1.RowCount(), 1);
            EXPECT_EQ(dialog.dw_1.GetItemString(1, "mc").text(), name);
        });
        OpenWithParm("w_basic_car_xmmx_info_update", codes);
    }
    // No item fits 00-13, so a box comes up and no steps for a dialog are queued.
    Desk::answer(ok);
    OpenWithParm("w_basic_car_xmmx_info_update", "00-13");
    EXPECT_TRUE(Desk::lastBox().text.contains("已不存在"));
}

TEST_F(RepairItemsTest, TheTreeIsBuiltAnewWithAllItems) {
    addCategory("00001", "钣金");
    addItem("00001", "X01", "前门钣金");
    auto& list = show();
    Desk::clickItem(list.tv_1, list.tv_1.find("00001"));
    addCategory("00002", "喷漆");
    addItem("00002", "X02", "前门喷漆");
    // Rebuilding brings in the new category and also moves from 00001 back to the root, so the
    // grid shows the items of both.
    list.wf_tree("", 0);
    EXPECT_GT(list.tv_1.find("00002"), 0);
    EXPECT_EQ(list.tv_1.current(), CategoryTree::root);
    EXPECT_EQ(list.dw_1.RowCount(), 2);
}

TEST_F(RepairItemsTest, ChangesInTheGridSurviveEverything) {
    addCategory("00001", "钣金");
    addCategory("00002", "喷漆");
    addItem("00001", "X01", "前门钣金");
    addItem("00002", "X02", "前门喷漆");
    addItem("00002", "X03", "后门喷漆");
    auto& list = show();
    Desk::enter(list.dw_1, 1, "xlf", "200.5");
    // This makes X02 a second X01. The duplicate is noticed only on saving, and by then the row is
    // hidden behind another category.
    Desk::enter(list.dw_1, 2, "xmbh", "X01");
    Desk::clickItem(list.tv_1, list.tv_1.find("00001"));
    onDialog([](w_record_dialog& dialog) { Desk::click(dialog.cb_2); });
    press(list, "增加分类");
    // This yes is for the deletion below, not for the change of category.
    Desk::answer(yes);
    Desk::clickItem(list.tv_1, list.tv_1.find("00002"));
    // Row 2 of category 00002 is X03, the item that is deleted.
    Desk::clickCell(list.dw_1, 2, "mc");
    press(list, "删除修理项目");
    Desk::clickItem(list.tv_1, list.tv_1.find("00001"));
    EXPECT_EQ(count(items), 2);

    // The item to blame is shown, though it is of another category.
    EXPECT_EQ(said(list, "保存修理项目"), "有重复数据.");
    EXPECT_EQ(list.dw_1.GetItemString(list.dw_1.GetRow(), "mc").text(), "前门喷漆");
    Desk::enter(list.dw_1, 2, "xmbh", "");
    EXPECT_EQ(said(list, "保存修理项目"), "编号未输入");
    Desk::enter(list.dw_1, 2, "xmbh", "X09");
    // Closing with unsaved edits asks first; cancel keeps the window and the edits.
    Desk::answer(cancel);
    Desk::closeBox(list);
    // The failed save must leave the edits marked as changed, or the second attempt would have
    // nothing to store.
    Desk::failWrite(items);
    EXPECT_TRUE(said(list, "保存修理项目").starts_with("数据保存失败！\r\n"));
    EXPECT_EQ(said(list, "保存修理项目"), "数据保存成功！");
    EXPECT_EQ(row(items, "xmbh xlf", "lb = '00001'"), "X01 200.5");
    EXPECT_EQ(row(items, "xmbh mc", "lb = '00002'"), "X09 前门喷漆");
    press(list, "保存修理项目"); // nothing to save, nothing said

    // An item that somebody else deletes doesn't keep the others from being saved.
    Desk::clickItem(list.tv_1, CategoryTree::root);
    Desk::enter(list.dw_1, 1, "bz", "一");
    Desk::enter(list.dw_1, 2, "bz", "二");
    execute("delete from BA_qxqp_repair_xiangmu_info where xmbh = 'X01'");
    Desk::answer(ok);
    EXPECT_TRUE(said(list, "保存修理项目").ends_with("请核对：\nX01 前门钣金（已被删除，再次保存会重新存入）"));
    // Only X09 is left in the table and its remark is still empty: the first attempt wrote nothing
    // at all.
    EXPECT_EQ(row(items, "bz"), "");
    EXPECT_EQ(said(list, "保存修理项目"), "数据保存成功！");
    // X01 is inserted again from the grid with all its columns, including the price saved earlier.
    EXPECT_EQ(row(items, "bz xlf lb", "xmbh = 'X01'"), "一 200.5 00001");
    EXPECT_EQ(row(items, "bz", "xmbh = 'X09'"), "二");
}

TEST_F(RepairItemsTest, EnterGoesOnInTheGrid) {
    addItem("01", "A1", "补漆");
    auto& list = show();
    // Return moves from gsdj to pgzgs, so the second number needs no click of its own.
    Desk::clickCell(list.dw_1, 1, "gsdj");
    for (const char* const text : {"80", "2.5"}) {
        Desk::type(list, text);
        Desk::press(list, Qt::Key_Return);
    }
    said(list, "保存修理项目");
    EXPECT_EQ(row(items, "gsdj pgzgs"), "80 2.5");
}

TEST_F(RepairItemsTest, WhatWasStoredElsewhereMeanwhileStays) {
    addCategory("00001", "钣金");
    for (const char* code : {"X01", "X02", "X03"})
        addItem("00001", code, code);
    auto& list = show();
    Desk::enter(list.dw_1, 2, "xlf", "200");
    Desk::enter(list.dw_1, 3, "xlf", "300");
    Desk::enter(list.dw_1, 3, "bz", "原厂");
    // Row 3 now has two edits, of which only the price clashes with what the colleague stored.
    execute("update BA_qxqp_repair_xiangmu_info set xlf = 350 where xmbh = 'X03'");
    onDialog([&](w_record_dialog& dialog) {
        Desk::enter(dialog.dw_1, 1, "gsdj", "90");
        EXPECT_EQ(save(dialog), "数据保存成功!");
        // For the box that comes up on return to the list and names X03, the item whose price was
        // overtaken.
        Desk::answer(ok);
    });
    Desk::doubleClickCell(list.dw_1, 2, "xmbh");
    EXPECT_TRUE(Desk::lastBox().text.endsWith("请核对：\nX03 X03"));
    EXPECT_EQ(list.dw_1.GetItemString(list.dw_1.GetRow(), "xmbh").text(), "X02");

    // Nor does anything go into a category that a colleague has deleted.
    addCategory("00002", "喷漆");
    list.dw_1.SetItem(1, "lb", "00002");
    // This removes 00001 too. Saving still works once the item is back there, because only a
    // category that was changed is looked up.
    execute("delete from BA_qxqp_repair_xiangmudalei_info where 1 = 1");
    EXPECT_EQ(said(list, "保存修理项目"), "所选修理类别已不存在，请重新选择！");
    list.dw_1.SetItem(1, "lb", "00001"); // where it was
    EXPECT_EQ(said(list, "保存修理项目"), "数据保存成功！");
    EXPECT_EQ(row(items, "xlf gsdj", "xmbh = 'X02'"), "200 90");
    // The colleague's price wins over the 300 typed here, while the remark he did not touch is
    // kept. In X02 the grid's 200 and the dialog's 90 end up side by side.
    EXPECT_EQ(row(items, "xlf bz", "xmbh = 'X03'"), "350 原厂");
}

TEST_F(RepairItemsTest, NothingLeavesThatAColleagueHasJustChanged) {
    const char* const outdone = "数据删除失败\r\n其他用户刚刚修改或删除了这里的内容。";
    addCategory("00001", "钣金");
    addCategory("00002", "喷漆");
    addItem("00001", "X01", "前门钣金");
    auto& list = show();
    execute("update BA_qxqp_repair_xiangmu_info set mc = '大修'");
    execute("update BA_qxqp_repair_xiangmudalei_info set mc = '美容' where bh = '00002'");
    Desk::answer(yes);
    EXPECT_EQ(said(list, "删除修理项目"), outdone);
    EXPECT_EQ(list.dw_1.GetItemString(1, "mc").text(), "大修");
    // Changed once more after the refused deletion, so that the tree is behind again whatever it
    // has read since.
    execute("update BA_qxqp_repair_xiangmudalei_info set mc = '洗车' where bh = '00002'");
    Desk::clickItem(list.tv_1, list.tv_1.find("00002"));
    EXPECT_EQ(said(list, "删除分类"), outdone);
    EXPECT_EQ(count(categories), 2);
    // The refusal brought the tree up to date, so the second attempt matches the stored row and
    // succeeds.
    EXPECT_EQ(said(list, "删除分类"), "数据删除保存成功！");
    EXPECT_EQ(row(categories, "mc"), "钣金");
    addCategory("00002", "洗车"); // he still needs it
    onDialog([](w_record_dialog& dialog) { Desk::click(dialog.cb_2); });
    press(list, "增加分类");
    // The dialog was left without saving anything, yet the tree has read the categories again.
    EXPECT_GT(list.tv_1.find("00002"), 0);
}

TEST_F(RepairItemsTest, TheCategoryStaysWhileSomethingWrongIsTyped) {
    addCategory("00001", "钣金");
    addItem("00001", "X01", "前门钣金");
    auto& list = show();
    Desk::clickCell(list.dw_1, 1, "gsdj");
    // gsdj takes numbers, so the grid will not let go of the field and the click on the tree must
    // come to nothing.
    Desk::type(list, "abc");
    Desk::answer(ok);
    Desk::clickItem(list.tv_1, list.tv_1.find("00001"));
    EXPECT_EQ(list.tv_1.current(), CategoryTree::root);
    // The highlight has to go back as well, otherwise the tree would mark 00001 while the grid
    // still shows everything.
    EXPECT_EQ(list.tv_1.selectedItems().size(), 1);
    EXPECT_TRUE(list.tv_1.selectedItems()[0]->text(0) == "所有信息");
}

TEST_F(RepairItemsTest, WhatAColleagueDeletedOpensNoEmptyForm) {
    addCategory("00001", "钣金");
    addItem("00001", "X01", "前门钣金");
    auto& list = show();
    execute(QStringLiteral("delete from %1 where 1 = 1").arg(items));
    // A box takes the place of the dialog, so an answer is queued and no steps.
    Desk::answer(ok);
    Desk::doubleClickCell(list.dw_1, 1, "xmbh");
    EXPECT_TRUE(Desk::lastBox().text.contains("已不存在"));
    EXPECT_EQ(list.dw_1.RowCount(), 0);
}

TEST_F(RepairItemsTest, WhatAColleagueDeletesMeanwhileCanBeStoredAgain) {
    addCategory("00001", "钣金");
    addItem("00001", "X01", "前门钣金");
    addItem("00001", "X02", "后门钣金");
    auto& list = show();
    onDialog([&](w_record_dialog& dialog) {
        Desk::enter(dialog.dw_1, 1, "bz", "原厂漆");
        execute(QStringLiteral("delete from %1 where xmbh = 'X01'").arg(items));
        Desk::answer(ok);
        save(dialog);
        EXPECT_TRUE(Desk::lastBox().text.startsWith("这条记录已被其他用户删除"));
        // The first attempt reports the deletion and keeps what was entered; the second stores the
        // record as a new one.
        EXPECT_EQ(save(dialog), "数据保存成功!");
    });
    Desk::doubleClickCell(list.dw_1, 1, "xmbh");
    // The name was never typed in the dialog, so its return shows that the whole record is written
    // and not just the changed remark.
    EXPECT_EQ(row(items, "mc bz", "xmbh = 'X01'"), "前门钣金 原厂漆");
}

TEST_F(RepairItemsTest, AnUnsavedDialogAsksBeforeItCloses) {
    addItem("00001", "X01", "前门钣金");
    auto& list = show();
    onDialog([&](w_record_dialog& dialog) {
        Desk::enter(dialog.dw_1, 1, "bz", "原厂漆");
        // 3 is cancel. Both the close box and the button ask because of the unsaved remark, and
        // either way the dialog stays open.
        Desk::answer(3);
        Desk::closeBox(dialog);
        EXPECT_FALSE(dialog.isClosed());
        Desk::answer(3);
        Desk::click(dialog.cb_2);
        EXPECT_FALSE(dialog.isClosed() || dialog.cb_2.hasFocus()) << "the keys are in the field again";
        dialog.dw_1.SetItem(1, "wxgz", "");
        EXPECT_EQ(save(dialog), "维系工艺未输入，请输入维修工艺");
        dialog.dw_1.SetItem(1, "wxgz", "钣金");
        Desk::failWrite(items);
        EXPECT_TRUE(save(dialog).starts_with("数据保存失败！\r\n有可能是输入的记录重复，请检查！"));
        EXPECT_EQ(save(dialog), "数据保存成功!");
        // After a successful save nothing is pending, so no answer is queued for leaving.
        Desk::click(dialog.cb_2);
    });
    Desk::doubleClickCell(list.dw_1, 1, "mc");
    EXPECT_EQ(list.dw_1.GetItemString(1, "bz").text(), "原厂漆");
}
} // namespace

/*
 * Drives one category editor under two window names, for customer areas in fb_qy and part
 * categories in sys_sp_type. Tests seed the tables by SQL, work through the tree, the form and the
 * toolbar, and compare the tables afterwards; SQL run while the window is open plays the part of a
 * colleague. New and changed categories wait in the editor until they are saved. A deleted area
 * leaves the table at once, a deleted part category with the next save, so the same conflicts show
 * up at different steps.
 */
#include "tests/support/office.h"

#include "catalog/items/w_category_editor.h"
#include "catalog/partners/w_customer_list.h"

#include <QContextMenuEvent>
#include <QFile>
#include <QTemporaryDir>

namespace {
// Box answers by the place of the button. ok and yes are both 1, so where several are laid ready
// it does not matter which of the two a box wants.
constexpr int ok = 1, yes = 1, no = 2, cancel = 3;

class CategoriesTest : public Office {
protected:
    static w_category_editor& show(const char* name) {
        Open(name);
        Desk::settle();
        return *static_cast<w_category_editor*>(openWindow(name));
    }
    static w_category_editor& areas() { return show("w_basic_customer_area_fenlei_add"); }
    static w_category_editor& parts() { return show("w_basic_qxqp_part_fenlei_add"); }

    static void press(w_category_editor& editor, const char* caption) {
        editor.dw_toolbar.button(caption)->click();
        Desk::settle();
    }
    // Answers the box that the button raises, and tells what it said.
    static std::string said(w_category_editor& editor, const char* caption) {
        // A test that expects a question first lays that answer ready before calling this; the
        // text returned is that of the last box.
        Desk::answer(ok);
        press(editor, caption);
        return Desk::lastBox().text.toStdString();
    }
    static void add(w_category_editor& editor, const char* above, const char* name) {
        choose(editor, above);
        press(editor, editor.dw_toolbar.button("增加") ? "增加" : "增加分类");
        Desk::type(editor, name); // the cursor stands in the name
    }
    static void choose(w_category_editor& editor, const char* code) {
        Desk::clickItem(editor.tv_1, editor.tv_1.find(code));
    }
    static std::string label(const w_category_editor& editor, const char* code) {
        TreeViewItem item;
        editor.tv_1.GetItem(editor.tv_1.find(code), item);
        return item.Label.text().toStdString();
    }
    static std::string text(const char* sql) { return value(sql).toString().text().toStdString(); }
    static void addCustomer(const char* area) {
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, custarea) values (?, ?)", {area, area});
    }
};

TEST_F(CategoriesTest, OneAfterTheOtherStandsBesideIt) {
    auto& editor = parts();
    // A category just added takes the next one beside it, so 0002 lies under 0000. Once 0002 is
    // chosen the next goes below it, and once 0003 is saved it gets 0004 below it, too.
    for (const char* const name : {"机油", "机滤"}) {
        press(editor, "增加分类");
        Desk::type(editor, name);
    }
    choose(editor, "0002"); // which is the one already
    press(editor, "增加分类");
    EXPECT_EQ(said(editor, "保存分类"), "数据保存成功！");
    press(editor, "增加分类");
    EXPECT_EQ(said(editor, "保存分类"), "数据保存成功！");
    EXPECT_EQ(text("select fatherid from sys_sp_type where sptype = '0002'"), "0000");
    EXPECT_EQ(text("select fatherid from sys_sp_type where sptype = '0003'"), "0002");
    EXPECT_EQ(text("select fatherid from sys_sp_type where sptype = '0004'"), "0003") << "below a stored one";
    QTemporaryDir folder;
    Desk::answerFile(folder.filePath("all.txt"));
    press(editor, "导出");
    QFile exported(folder.filePath("all.txt"));
    ASSERT_TRUE(exported.open(QIODevice::ReadOnly));
    // Each code from 0001 to 0004 holds "000" once, so 4 stands for all of them and no "0000".
    EXPECT_EQ(exported.readAll().count("000"), 4) << "not the chosen one alone";
}

TEST_F(CategoriesTest, AnEmptyBusinessBuildsItsCategories) {
    auto& editor = parts();
    Desk::answer(ok);
    press(editor, "导出");
    EXPECT_EQ(Desk::lastBox().text, "无数据，不能导出");
    press(editor, "保存分类");    // nothing to save, nothing said
    add(editor, "0000", "机油 "); // others find it by its name, so the blank goes
    add(editor, "0001", "机滤");
    EXPECT_EQ(label(editor, "0002"), "0002 机滤");
    Desk::press(editor, Qt::Key_Return);
    Desk::type(editor, "原厂");
    EXPECT_FALSE(editor.dw_1.isEnterable(1, 1)) << "the code";
    EXPECT_EQ(said(editor, "保存分类"), "数据保存成功！");
    EXPECT_EQ(row("sys_sp_type", "spname fatherid", "sptype = '0001'"), "机油 0000");
    EXPECT_EQ(row("sys_sp_type", "spname memo fatherid", "sptype = '0002'"), "机滤 原厂 0001");
}

TEST_F(CategoriesTest, NewCodesAreFree) {
    // The next code follows the highest number, 9999; A-1 is no number and does not count, though
    // it can be a parent.
    for (const char* code : {"9999", "A-1", "0007"})
        execute("insert into sys_sp_type (sptype, spname, fatherid) values (?, 'x', '0000')", {code});
    auto& editor = parts();
    // Taken after the tree was read, so the new category has to get 10001 instead of 10000.
    execute("insert into sys_sp_type (sptype, spname, fatherid) values ('10000', 'x', '0000')"); // by somebody else
    add(editor, "A-1", "新");
    EXPECT_EQ(label(editor, "10001"), "10001 新");
    add(editor, "10001", "下级");
    execute("insert into sys_sp_type (sptype, spname, fatherid) values ('10001', 'x', '0000')"); // before the save
    EXPECT_EQ(said(editor, "保存分类"), "数据保存成功！");
    // 新 was shown as 10001, which is taken by now, and 10002 belongs to 下级 below it; so it is
    // stored as 10003, and the fatherid of 下级 follows.
    EXPECT_EQ(row("sys_sp_type", "sptype fatherid", "spname = '新'"), "10003 A-1");
    EXPECT_EQ(row("sys_sp_type", "sptype fatherid", "spname = '下级'"), "10002 10003");
    EXPECT_EQ(editor.dw_1.GetItemString(1, "spname").text(), "下级");
}

TEST_F(CategoriesTest, PartCategoriesInUseStay) {
    execute("insert into sys_sp_type (sptype, spname, fatherid) values ('0001', '机油', '0000')");
    execute("insert into sys_sp_type (sptype, spname, fatherid) values ('0002', '机滤', '0001')");
    auto& editor = parts();
    EXPECT_EQ(said(editor, "删除分类"), "您选中的是根目录，故不能删除！");

    const QString stock = "insert into HY_qxqp_qipei_KC_kucun_main (pjbm, 所属类型) values ('P-001', '0002')";
    const QString part = "insert into ba_car_partinfo_list (配件编码, 商品类别) values ('P-001', '0002')";
    for (const auto& [use, table, refusal] :
         {std::tuple(stock, "HY_qxqp_qipei_KC_kucun_main", "该配件分类已经在库存中使用 ,不能删除"),
          std::tuple(part, "ba_car_partinfo_list", "该配件分类已经在配件基础资料中使用 ,不能删除")}) {
        execute(use);
        for (const char* code : {"0001", "0002"}) { // the branch counts
            choose(editor, code);
            EXPECT_EQ(said(editor, "删除分类"), refusal);
        }
        execute(QStringLiteral("delete from %1 where 1 = 1").arg(table));
    }

    // Used while its deletion waits, it comes back; what else was changed waits on.
    choose(editor, "0002");
    Desk::answer(yes);
    press(editor, "删除分类");
    // 0 means the tree no longer has it, while the table keeps the row until the save.
    EXPECT_EQ(editor.tv_1.find("0002"), 0);
    add(editor, "0001", "轮胎");
    execute(part);
    // The use is looked for again on saving. The refusal brings 0002 back and stores nothing, so
    // the table still has 2 rows; the second save writes 0003.
    EXPECT_EQ(said(editor, "保存分类"), "该配件分类已经在配件基础资料中使用 ,不能删除");
    EXPECT_EQ(label(editor, "0002"), "0002 机滤");
    EXPECT_EQ(label(editor, "0003"), "0003 轮胎");
    EXPECT_EQ(count("sys_sp_type"), 2);
    EXPECT_EQ(said(editor, "保存分类"), "数据保存成功！");
    EXPECT_EQ(count("sys_sp_type"), 3);

    execute("delete from ba_car_partinfo_list where 1 = 1");
    choose(editor, "0001");
    Desk::answer(yes);
    press(editor, "删除分类");
    EXPECT_EQ(count("sys_sp_type"), 3);
    // Put below a category whose deletion waits. It is not part of that deletion, so it stays and
    // moves up to the root, while 0001, 0002 and 0003 go.
    execute("insert into sys_sp_type (sptype, spname, fatherid) values ('0009', '别人的', '0002')");
    EXPECT_EQ(said(editor, "保存分类"), "数据保存成功！");
    EXPECT_EQ(row("sys_sp_type", "spname fatherid"), "别人的 0000");
}

TEST_F(CategoriesTest, ColleaguesChangeThemMeanwhile) {
    for (const auto& [code, above] : {std::pair("0001", "0000"), std::pair("0002", "0000"), std::pair("0003", "0000"),
                                      std::pair("0004", "0000"), std::pair("0005", "0004")})
        execute("insert into sys_sp_type (sptype, spname, fatherid) values (?, ?, ?)", {code, code, above});
    auto& editor = parts();
    // From here to the save two people work at once. In the editor 0001 and 0002 are renamed, 0003
    // is marked for deletion and 轮胎 is added below 0004; in the table 0002 and 0003 are renamed,
    // 0004 is deleted and 0006 is added.
    for (const char* code : {"0001", "0002"}) {
        choose(editor, code);
        Desk::enter(editor.dw_1, 1, "spname", "我的");
    }
    choose(editor, "0003");
    Desk::answer(yes);
    press(editor, "删除分类");
    add(editor, "0004", "轮胎");
    execute("update sys_sp_type set spname = '他的' where sptype in ('0002', '0003')");
    execute("insert into sys_sp_type (sptype, spname, fatherid) values ('0006', '新', '0000')");
    execute("delete from sys_sp_type where sptype = '0004'");
    Desk::answer(ok);
    // The list shows what was overruled as it stood in the editor: the name given to 0002, and the
    // deleted 0003. 0001 is not in it, as nobody else touched that row.
    EXPECT_TRUE(said(editor, "保存分类").ends_with("请核对：\n0002 我的\n0003 0003"));
    EXPECT_EQ(label(editor, "0002"), "0002 他的");
    EXPECT_EQ(label(editor, "0003"), "0003 他的");
    // Both lost their parent 0004. 轮胎 also had to give way to the colleague's code 0006 and is
    // 0007 now.
    for (const char* code : {"0005", "0007"})
        EXPECT_EQ(editor.tv_1.FindItem(TreeView::ParentTreeItem, editor.tv_1.find(code)), CategoryTree::root);
    EXPECT_EQ(editor.dw_1.GetItemString(1, "spname").text(), "轮胎");
    EXPECT_EQ(said(editor, "保存分类"), "数据保存成功！");
    EXPECT_EQ(row("sys_sp_type", "spname", "sptype = '0001'"), "我的");
    EXPECT_EQ(row("sys_sp_type", "spname", "sptype = '0007'"), "轮胎");
    EXPECT_EQ(count("sys_sp_type where fatherid = '0000'"), 6);
    press(editor, "保存分类"); // nothing is left to save
}

TEST_F(CategoriesTest, AreasLeaveAtOnceWithTheirBranch) {
    for (const auto& [code, above] :
         {std::pair("GZ-1", "0002"), std::pair("0002", "0001"), std::pair("0001", "0000"), std::pair("0005", "0000")})
        execute("insert into fb_qy (qy_code, qy_name, fatherid) values (?, '广州', ?)", {code, above});
    addCustomer("GZ-1");
    auto& editor = areas();
    // 0005 is chosen and the menu opened on 0001, so the deletion has to take the item under the
    // pointer and not the one chosen before.
    const auto remove = [&] {
        Desk::clickItem(editor.tv_1, editor.tv_1.find("0005"));
        Desk::chooseFromMenu("删除");
        Desk::clickItem(editor.tv_1, editor.tv_1.find("0001"), Qt::RightButton);
    };
    Desk::answer(ok);
    remove();
    EXPECT_TRUE(Desk::lastBox().text.startsWith("该区域已经在车辆资料里使用"));
    Open("w_basic_customer_info_list_weihu");
    Desk::settle();
    auto& customers = *static_cast<w_customer_list*>(openWindow("w_basic_customer_info_list_weihu"));
    // Dropping the customer on 0005 moves it out of GZ-1, which frees the branch for deletion.
    Desk::dropOn(customers.tv_1, customers.tv_1.find("0005"), [&] { Desk::pullCell(customers.dw_main, 1, "cz"); });
    Close(customers);
    // With the table gone the check for use cannot be answered; that has to end in a failure and
    // not pass for unused.
    execute("alter table BA_qxqp_repair_salecustomer_info rename to elsewhere");
    Desk::answer(ok);
    remove();
    EXPECT_TRUE(Desk::lastBox().text.startsWith("数据删除失败\r\n")) << "a question that fails";
    execute("alter table elsewhere rename to BA_qxqp_repair_salecustomer_info");

    Desk::answer(no);
    remove();
    // The second of the deletes fails after the first went through, so four areas still in the
    // table mean that the whole was rolled back.
    Desk::failWrite(2); // of three areas
    Desk::answer(yes);
    Desk::answer(ok);
    remove();
    EXPECT_EQ(count("fb_qy"), 4);
    EXPECT_GT(editor.tv_1.find("GZ-1"), 0);

    add(editor, "0005", "天河区"); // waits, and goes with the deletion
    Desk::answer(yes);
    Desk::answer(ok);
    remove();
    EXPECT_EQ(Desk::lastBox().text, "数据保存成功！");
    EXPECT_EQ(count("fb_qy"), 2);
    EXPECT_EQ(row("fb_qy", "qy_name fatherid", "qy_code <> '0005'"), "天河区 0005");
    add(editor, "0005", "白云区");
    // The waiting area has a code, but no row yet. A colleague's row with the same code must
    // survive when the waiting one is deleted.
    const String code = editor.tv_1.code(editor.tv_1.current());
    execute("insert into fb_qy (qy_code, qy_name, fatherid) values (?, '别人的', '0000')", {code});
    Desk::answer(yes);
    Desk::answer(ok);
    press(editor, "删除");
    EXPECT_EQ(row("fb_qy", "qy_name", "fatherid = '0000' and qy_code <> '0005'"), "别人的");
    Desk::closeBox(editor); // nothing waits
}

TEST_F(CategoriesTest, AnAreaLeavesThoughAColleagueChangedAnother) {
    for (const char* code : {"0001", "0002", "0003"})
        execute("insert into fb_qy (qy_code, qy_name, fatherid) values (?, ?, '0000')", {code, code});
    auto& editor = areas();
    choose(editor, "0001");
    Desk::enter(editor.dw_1, 1, "qy_name", "我的");
    execute("update fb_qy set qy_name = '他的' where qy_code = '0001'");
    choose(editor, "0003");
    const auto remove = [&] {
        Desk::answer(yes);
        return said(editor, "删除");
    };
    Desk::answer(ok);
    // The first try ends at the list of overruled changes; with the name of 0001 given up, the
    // second one deletes 0003.
    EXPECT_TRUE(remove().ends_with("请核对：\n0001 我的"));
    EXPECT_EQ(remove(), "数据保存成功！");
    EXPECT_EQ(count("fb_qy where qy_name in ('他的', '0002')"), 2);
    EXPECT_EQ(count("fb_qy"), 2);
}

TEST_F(CategoriesTest, NothingLeavesThatAColleagueHasJustChanged) {
    execute("insert into fb_qy (qy_code, qy_name, fatherid) values ('0001', '东', '0000')");
    execute("insert into sys_sp_type (sptype, spname, fatherid) values ('0001', '东', '0000')");
    // Both windows are opened before the loop updates a table, so their trees still show 东. Areas
    // notice the change on deleting, parts on the save after it.
    for (const auto& [editor, table, name, isAtOnce] :
         {std::tuple(&areas(), "fb_qy", "qy_name", true), std::tuple(&parts(), "sys_sp_type", "spname", false)}) {
        execute(QStringLiteral("update %1 set %2 = '南'").arg(table, name));
        choose(*editor, "0001");
        Desk::answer(yes);
        Desk::answer(ok);
        press(*editor, isAtOnce ? "删除" : "删除分类");
        if (!isAtOnce) {
            Desk::answer(ok); // whose work counts
            press(*editor, "保存分类");
        }
        EXPECT_EQ(label(*editor, "0001"), "0001 南");
        EXPECT_EQ(count(table), 1);
    }
}

TEST_F(CategoriesTest, ChangesSurviveUntilTheyAreSaved) {
    execute("insert into fb_qy (qy_code, qy_name, fatherid) values ('0001', '广州', '0000')");
    execute("insert into fb_qy (qy_code, qy_name, fatherid) values ('0002', '佛山', '0000')");
    auto& editor = areas();
    choose(editor, "0001");
    Desk::clickCell(editor.dw_1, 1, "tybz");
    Desk::enter(editor.dw_1, 1, "qy_name", "广州市");
    choose(editor, "0002");
    choose(editor, "0001");
    EXPECT_EQ(editor.dw_1.GetItemString(1, "qy_name").text(), "广州市");

    // Closing ends in three ways: cancel keeps the window, a save that fails keeps it with its
    // changes, and a save that succeeds lets it go. editor must not be used after that.
    Desk::answer(cancel);
    Desk::closeBox(editor);
    Desk::failWrite("fb_qy");
    Desk::answer(yes);
    Desk::answer(ok);
    Desk::closeBox(editor);
    EXPECT_TRUE(Desk::lastBox().text.startsWith("数据保存失败！\r\n"));
    ASSERT_EQ(openWindow("w_basic_customer_area_fenlei_add"), &editor);
    Desk::answer(yes);
    Desk::answer(ok);
    Desk::closeBox(editor);
    EXPECT_FALSE(openWindow("w_basic_customer_area_fenlei_add"));
    EXPECT_EQ(row("fb_qy", "qy_name tybz", "qy_code = '0001'"), "广州市 1");
}

TEST_F(CategoriesTest, ACategoryNeedsAName) {
    auto& editor = parts();
    add(editor, "0000", "");
    // A new category comes with a name, which is why other tests can save one without typing;
    // Delete empties it.
    Desk::press(editor, Qt::Key_Delete);
    EXPECT_EQ(said(editor, "保存分类"), "配件大类名称不能为空,请输入配件大类名称!");
    choose(editor, "0000");
    // Saved from the root, the editor goes back to the nameless category, so that the typing below
    // lands in its name.
    EXPECT_EQ(said(editor, "保存分类"), "配件大类名称不能为空,请输入配件大类名称!");
    Desk::type(editor, "机油"); // the cursor is there
    EXPECT_EQ(said(editor, "保存分类"), "数据保存成功！");
}

TEST_F(CategoriesTest, TheTreeWorksByKeys) {
    execute("insert into fb_qy (qy_code, qy_name, fatherid) values ('0001', '广州', '0000')");
    auto& editor = areas();
    Desk::press(editor, Qt::Key_Down);
    EXPECT_EQ(editor.dw_1.GetItemString(1, "qy_name").text(), "广州");
    Desk::chooseFromMenu("增加");
    const auto pressMenuKey = [&] {
        // The menu key points at no item, so the menu has to work on the current one.
        QContextMenuEvent key(QContextMenuEvent::Keyboard, {}, {});
        QCoreApplication::sendEvent(&editor.tv_1, &key);
        Desk::settle();
    };
    pressMenuKey();
    Desk::type(editor, "天河");
    EXPECT_EQ(label(editor, "0002"), "0002 天河");
    editor.tv_1.SetFocus();
    // Left goes from 天河, which has nothing below it, up to 0001, which is then folded.
    Desk::press(editor, Qt::Key_Left);
    Desk::chooseFromMenu("折叠");
    pressMenuKey();
    EXPECT_TRUE(editor.tv_1.itemRect(editor.tv_1.find("0002")).isEmpty());
    Desk::answer(no);
    Desk::closeBox(editor);
}
} // namespace

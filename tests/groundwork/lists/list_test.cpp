/*
 * Drives list windows built on w_base_template_basic over two stored departments: adding,
 * changing, deleting, saving, undoing, closing, and coming back after others have written to the
 * table. Three variants of one window differ in how they save: the usual one, one without a save
 * button and one whose save throws. Answers to message boxes are queued before the action that
 * raises them. The grid shows what the user sees while stored() reads the table itself, so the two
 * can be compared at each step.
 */
#include "tests/support/office.h"

#include "groundwork/lists/w_base_template_basic.h"

#include <QAbstractButton>

namespace {
class w_departments : public w_base_template_basic {
public:
    w_departments() {
        Title("部门");
        dw_main.setDataObject("ddw_basic_depart_info_ddr");
    }
};
class w_departments_without_save : public w_departments {
public:
    w_departments_without_save() { dw_toolbar.of_setproperty("保存", "visible", false); }
};
class w_departments_out_of_order : public w_departments {
public:
    // Throws instead of returning a failure code, so closing has to cope with a save that ends in
    // an exception.
    long ue_save() override { throw Fault("读取已有资料失败"); }
};
const WindowClass<w_departments> list_("w_departments");
const WindowClass<w_departments_out_of_order> broken("w_departments_out_of_order");
const WindowClass<w_departments_without_save> bare("w_departments_without_save");
} // namespace

class ListTest : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        execute("delete from BA_qxqp_basic_depart_info where 1 = 1");
        execute("insert into BA_qxqp_basic_depart_info (bm_bh, bm_mc) values ('01', '维修部')");
        execute("insert into BA_qxqp_basic_depart_info (bm_bh, bm_mc) values ('02', '配件部')");
        show("w_departments");
    }
    // Points window at the list just opened. After a close it must be set again this way, because
    // press() and the tests go through it.
    void show(const QString& name) {
        Open(name);
        window = static_cast<w_departments*>(openWindow(name));
    }
    void press(const char* caption) {
        window->dw_toolbar.button(caption)->click();
        Desk::settle();
    }
    // Reads the names in order of bm_bh and puts a blank after each, hence the blank at the end of
    // the expected texts.
    static String stored() {
        String names;
        auto cursor = sqlca.Open("select bm_mc from BA_qxqp_basic_depart_info order by bm_bh");
        for (String name; cursor.Fetch(name);)
            names += name + " ";
        return names;
    }
    static std::string text(const String& value) { return value.text().toStdString(); }

    w_departments* window = nullptr;
};

TEST_F(ListTest, SavesWhatWasAddedChangedAndDeleted) {
    EXPECT_FALSE(window->dw_toolbar.button("保存")->isEnabled());
    EXPECT_TRUE(window->dw_toolbar.button("修改")->isHidden());
    press("增加");
    Desk::enter(window->dw_main, 3, "bm_bh", "03");
    Desk::enter(window->dw_main, 3, "bm_mc", "财务部");
    Desk::enter(window->dw_main, 1, "bm_mc", "机修部");
    Desk::clickCell(window->dw_main, 2, "bm_mc");
    press("删除");
    // So far the changes are in the grid only; the table keeps both old rows until 保存.
    EXPECT_EQ(text(stored()), "维修部 配件部 ");
    Desk::answer(1);
    press("保存");
    EXPECT_EQ(text(stored()), "机修部 财务部 ");
    EXPECT_EQ(Desk::lastBox().text, "数据保存成功！");
    EXPECT_FALSE(window->dw_toolbar.button("保存")->isEnabled());
}

TEST_F(ListTest, AFailedSaveKeepsWhatWasTyped) {
    Desk::enter(window->dw_main, 1, "bm_mc", "机修部");
    // The failure hits one attempt only: the second 保存 below writes the same text without its
    // being typed again.
    Desk::failWrite("BA_qxqp_basic_depart_info");
    Desk::answer(1); // what the database says
    Desk::answer(1);
    press("保存");
    EXPECT_EQ(Desk::lastBox().text, "数据保存失败！");
    EXPECT_EQ(text(stored()), "维修部 配件部 ");
    Desk::answer(1);
    press("保存");
    EXPECT_EQ(text(stored()), "机修部 配件部 ");
}

TEST_F(ListTest, ClosingAsksForUnsavedChanges) {
    // Tells whether the window is gone after the given answer. As the calls below show, 3 keeps it
    // open and 2 closes it without saving.
    const auto close = [this](int answer) {
        Desk::answer(answer);
        press("关闭");
        return openWindow("w_departments") == nullptr;
    };
    Desk::clickCell(window->dw_main, 1, "bm_mc");
    Desk::type(window->dw_main, "机修部"); // still in the cell
    EXPECT_FALSE(close(3));
    EXPECT_EQ(Desk::lastBox().text, "保存所做的改变吗?");
    // One answer agrees to save, the other dismisses the message that follows.
    Desk::answer(1);
    Desk::answer(1);
    press("关闭");
    EXPECT_EQ(openWindow("w_departments"), nullptr);
    EXPECT_EQ(text(stored()), "机修部 配件部 ");

    show("w_departments");
    Desk::enter(window->dw_main, 1, "bm_mc", "维修部");
    EXPECT_TRUE(close(2));
    EXPECT_EQ(text(stored()), "机修部 配件部 ");
    show("w_departments");
    press("关闭"); // nothing changed, nothing asked
}

TEST_F(ListTest, WithoutASaveButtonADeletionIsWrittenAtOnce) {
    show("w_departments_without_save");
    Desk::clickCell(window->dw_main, 1, "bm_mc");
    Desk::answer(1);
    press("删除");
    EXPECT_EQ(text(stored()), "配件部 ");
}

TEST_F(ListTest, NewRowsGoWithoutTheRightToDelete) {
    press("增加");
    // Refuses ue_del alone. The first 删除 meets the row just added, which was never stored, and
    // takes the grid from 3 rows to 2. The second meets a stored row and is refused.
    ScriptObject::mayRaise = [](const QString& event) { return event != "ue_del"; };
    press("删除");
    EXPECT_EQ(window->dw_main.RowCount(), 2);
    Desk::answer(1);
    press("删除");
    // The hook is shared by all script objects, so it must be cleared or later tests would run
    // under the same refusal.
    ScriptObject::mayRaise = nullptr;
    EXPECT_EQ(Desk::lastBox().text, "您没有使用这项功能的权限。");
    EXPECT_EQ(window->dw_main.RowCount(), 2);
}

TEST_F(ListTest, UndoShowsWhatIsStored) {
    Desk::clickCell(window->dw_main, 1, "bm_mc");
    Desk::type(window->dw_main, "机修部"); // still in the cell
    // Answer 2 declines the undo and leaves the typed text in the cell; answer 1 brings back the
    // stored name.
    Desk::answer(2);
    press("撤销");
    EXPECT_EQ(text(window->dw_main.GetText()), "机修部");
    Desk::answer(1);
    press("撤销");
    EXPECT_EQ(text(window->dw_main.GetItemString(1, "bm_mc")), "维修部");
    press("关闭");
}

TEST_F(ListTest, EnterAndTabGoOnToANewRow) {
    for (const int key : {Qt::Key_Return, Qt::Key_Tab}) {
        // Removes 03 and 04, which the round before has saved, so both keys start from the same
        // two rows.
        execute("delete from BA_qxqp_basic_depart_info where bm_bh > '02'");
        show("w_departments");
        press("增加");
        // Each key goes on to the next cell, and from the last cell of a filled last row to a new
        // row. Two stored rows, two filled ones and the empty one after 仓库 make 5.
        for (const char* text : {"03", "财务部", "04", "仓库"}) {
            Desk::type(*window, text);
            Desk::press(*window, key);
        }
        EXPECT_EQ(window->dw_main.RowCount(), 5);
        for (int i = 0; i < 3; ++i) // an untouched row is followed by no other
            Desk::press(*window, key);
        EXPECT_EQ(window->dw_main.RowCount(), 5);
        Desk::answer(1);
        press("保存");
        // The empty fifth row wasn't stored.
        EXPECT_EQ(text(stored()), "维修部 配件部 财务部 仓库 ");
        press("关闭"); // asks nothing
        EXPECT_EQ(openWindow("w_departments"), nullptr);
    }
}

// However often he tries: he wants it saved.
TEST_F(ListTest, StaysWhileItCannotBeSavedAsWanted) {
    show("w_departments_out_of_order");
    Desk::enter(window->dw_main, 1, "bm_mc", "机修部");
    // Three rounds, because a window that remembered the first failed attempt might close on a
    // later one.
    for (int attempt = 0; attempt < 3; ++attempt) {
        Desk::answer(1); // save
        Desk::answer(1); // what went wrong
        Desk::closeBox(*window);
        ASSERT_FALSE(window->isClosed());
    }
    Desk::answer(2);
    Desk::closeBox(*window);
    EXPECT_FALSE(openWindow("w_departments_out_of_order"));
}

// The rows are read once for that, so a connection that drops meanwhile can't leave half of them.
TEST_F(ListTest, WhatAColleagueHasChangedIsNoDeletedRow) {
    // Written after the window has read its rows, so the edit below starts from an outdated name.
    execute("update BA_qxqp_basic_depart_info set bm_mc = '机修部' where bm_bh = '01'");
    Desk::enter(window->dw_main, 1, "bm_mc", "车间");
    auto& starting = sqlca.forReading().starting;
    int readings = 0;
    // The former hook is copied into the new one before it is replaced, and still runs first.
    // Reading queries that mention bm_mc are counted, and a second one would fail as if the
    // connection had dropped.
    starting = [&, before = starting](const QString& sql, bool writes) {
        before(sql, writes);
        if (!writes && sql.contains("bm_mc") && ++readings > 1)
            throw DatabaseError("connection lost");
    };
    for (int box = 0; box < 3; ++box) // the row was changed, it isn't saved, compare it
        Desk::answer(1);
    press("保存");
    EXPECT_EQ(readings, 1);
    // Both rows remain, and the first shows the colleague's name instead of the typed 车间.
    EXPECT_EQ(window->dw_main.RowCount(), 2);
    EXPECT_EQ(text(window->dw_main.GetItemString(1, "bm_mc")), "机修部");
}

// In their places, and new ones where the order has them. Nothing is read under what one is about to enter, and whoever
// follows a row that is gone isn't current: the next command would mean a stranger.
TEST_F(ListTest, ShowsOnReturnWhatOthersHaveStored) {
    DataWindow& rows = window->dw_main;
    // Opens another window on top, changes the table and activates the first list again, then
    // gives its names in grid order. It uses Open() and not show(), so window still means the
    // first list.
    const auto comeBackAfter = [&](const char* change) {
        Open("w_departments_without_save");
        execute(change);
        Desk::activate(window);
        QStringList names;
        for (long row = 1; row <= rows.RowCount(); ++row)
            names << rows.GetItemString(row, "bm_mc").text();
        return names.join(' ').toStdString();
    };
    execute("update BA_qxqp_basic_depart_info set tybz = 0 where bm_bh > ''");
    press("撤销");
    rows.SetSort("bm_bh D");
    rows.Sort();
    Desk::clickCell(rows, 2, "bm_mc");
    EXPECT_EQ(comeBackAfter("insert into BA_qxqp_basic_depart_info (bm_bh, bm_mc, tybz) values ('03', '财务部', 0)"),
              "财务部 配件部 维修部");
    // Sorted downwards, 01 was row 2. The new 03 comes in on top, so the current row moves to 3
    // along with its record.
    EXPECT_EQ(rows.GetRow(), 3);

    Desk::type(rows, "机修部");
    // Text is still being typed, so nothing is read: the grid keeps 财务部 although the table now
    // says 会计部.
    EXPECT_EQ(comeBackAfter("update BA_qxqp_basic_depart_info set bm_mc = '会计部' where bm_bh = '03'"),
              "财务部 配件部 维修部");
    EXPECT_EQ(rows.GetText(), "机修部");
    Desk::answer(1);
    press("撤销");
    press("增加");
    // The undo has fetched 会计部. Now the added row holds back the reading, and its empty name
    // leaves the blank at the end.
    EXPECT_EQ(comeBackAfter("update BA_qxqp_basic_depart_info set bm_mc = '财务部' where bm_bh = '03'"),
              "会计部 配件部 维修部 ");
    press("撤销");

    rows.SetRow(2);
    // The second 02 looks like the current row but is a record of its own. Once the original is
    // deleted, this twin takes its place in the list without becoming current, so 删除 finds no row
    // selected.
    execute("insert into BA_qxqp_basic_depart_info (bm_bh, bm_mc, tybz) values ('04', '仓库', 0), ('02', '配件部', 0)");
    EXPECT_EQ(comeBackAfter("delete from BA_qxqp_basic_depart_info where rid = (select min(rid) from "
                            "BA_qxqp_basic_depart_info where bm_bh = '02')"),
              "仓库 财务部 配件部 维修部");
    Desk::answer(1);
    press("删除");
    EXPECT_EQ(Desk::lastBox().text, "请先选择一行。");
}

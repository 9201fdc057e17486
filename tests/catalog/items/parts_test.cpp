/*
 * Works the parts list and its card through simulated clicks and keys, then compares what the
 * windows show with what the tables hold. The fixture enters two categories before each test, and
 * addPart writes straight to the table, which also lets a test play a colleague at another desk.
 * The steps for a card are handed to onCard ahead of the press that opens it, and the answer to a
 * box ahead of the click that raises it. Once press returns, those steps have run and the outcome
 * can be read from the list or the database.
 */
#include "tests/support/office.h"

#include "catalog/items/w_basic_car_partinfo_list_new.h"
#include "catalog/items/w_basic_cars_part_info_add.h"

#include "common/globals.h"
#include <QTemporaryDir>

namespace {
// ok and yes are the same number, so the name only tells the reader which kind of box is expected.
constexpr int ok = 1, yes = 1, no = 2;
using Card = w_basic_cars_part_info_add;

class PartsTest : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        execute("insert into sys_sp_type (sptype, spname, fatherid) values ('0001', '机油', '0000')");
        // 0002 hangs below 0001, which itself stands at the top.
        execute("insert into sys_sp_type (sptype, spname, fatherid) values ('0002', '机滤', '0001')");
    }
    static void addPart(const char* code, const char* category) {
        execute("insert into ba_car_partinfo_list (配件编码, 配件名称, 配件规格, 商品类别) values (?, '滤芯', '1L', ?)",
                {code, category});
    }
    // The cast is unchecked and relies on the name belonging to this class. The reference is good
    // until the window closes; after Close, show() has to be called again.
    static w_basic_car_partinfo_list_new& show() {
        Open("w_basic_car_partinfo_list_new");
        Desk::settle();
        return *static_cast<w_basic_car_partinfo_list_new*>(openWindow("w_basic_car_partinfo_list_new"));
    }
    static void press(w_basic_car_partinfo_list_new& list, const char* caption) {
        list.dw_toolbar.button(caption)->click();
        Desk::settle();
    }
    // steps itself is copied, but what it captures by reference is not, so those locals must live
    // until the card has been worked.
    static void onCard(const std::function<void(Card&)>& steps) {
        Desk::inNextWindow([=](Window& window) { steps(static_cast<Card&>(window)); });
    }
    // For a save that is expected to be turned down; one that succeeds asks about printing instead
    // and needs its own answer. The ok is queued first because the box comes up during the click.
    static std::string refusal(Card& card) {
        Desk::answer(ok);
        Desk::click(card.cb_save);
        return Desk::lastBox().text.toStdString();
    }
    static std::string current(const w_basic_car_partinfo_list_new& list) {
        return list.dw_1.GetItemString(list.dw_1.GetRow(), "配件编码").text().toStdString();
    }
};

TEST_F(PartsTest, APartIsAddedAndMovesToAnotherCategory) {
    addPart("P-000", "0001");
    QTemporaryDir folder;
    const QString photograph = folder.filePath("机滤.png");
    QImage red(400, 200, QImage::Format_RGB32);
    red.fill(Qt::red);
    ASSERT_TRUE(red.save(photograph));

    auto& list = show();
    Desk::clickItem(list.tv_1, list.tv_1.find("0002"));
    EXPECT_EQ(list.dw_1.RowCount(), 0);
    onCard([&](Card& card) {
        EXPECT_EQ(refusal(card), "配件编码不能为空,请输入配件编码!");
        Desk::type(card, "P-000"); // the cursor is there
        Desk::answer(ok);
        Desk::press(card, Qt::Key_Tab);
        EXPECT_EQ(Desk::lastBox().text, "亲，已经存在你录入的编码记录，请重新录入");
        EXPECT_EQ(refusal(card), "亲，已经存在你录入的编码记录，请重新录入");
        // Backspace turns P-000 into P-00 and the 1 makes it P-001, which works only if the
        // refusal put the cursor back behind the code.
        Desk::press(card, Qt::Key_Backspace); // the cursor is back where it was
        Desk::type(card, "1");
        EXPECT_EQ(refusal(card), "配件规格不能为空,请输入配件规格!");
        // No field is clicked here: the text reaches the size, and later the name, only because
        // each refusal moves the cursor to the field it complains about.
        Desk::type(card, "1L");
        EXPECT_EQ(refusal(card), "配件名称不能为空,请输入配件名称!");
        Desk::type(card, "机油滤芯");
        Desk::enter(card.dw_1, 1, "销售价格", "25.5");
        Desk::answerFile(photograph);
        Desk::doubleClickCell(card.dw_1, 1, "图片");
        const QRect place = card.dw_1.cellRect(1, "图片");
        EXPECT_EQ(Desk::picture(card.dw_1).pixelColor(place.center()), QColor(Qt::red));
        Desk::answer(no); // not printed
        Desk::click(card.cb_save);
        Desk::click(card.cb_exit); // the next new one is still empty
    });
    press(list, "增加配件信息");
    EXPECT_EQ(current(list), "P-001");
    // The category was never entered in the card; 0002 is the one chosen in the tree. The picture
    // column holds the path of the file.
    EXPECT_EQ(row("ba_car_partinfo_list", "商品类别 销售价格 图片", "配件编码 = 'P-001'"),
              "0002 25.5 " + photograph.toStdString());

    // Looking at it changes nothing.
    onCard([&](Card& card) {
        // A double click in the list opens the card for viewing, so no file is held ready for the
        // picture and no answer for leaving.
        EXPECT_FALSE(card.cb_save.Visible());
        Desk::doubleClickCell(card.dw_1, 1, "图片");
        Desk::clickCell(card.dw_1, 1, "配件名称");
        Desk::type(card, "x");
        EXPECT_FALSE(card.dw_1.hasChanges());
        Desk::click(card.cb_exit);
    });
    Desk::doubleClickCell(list.dw_1, 1, "配件名称");

    Desk::clickItem(list.tv_1, CategoryTree::root);
    // With all parts shown, row 1 is P-000 and row 2 is P-001.
    Desk::clickCell(list.dw_1, 2, "配件名称");
    onCard([&](Card& card) {
        EXPECT_FALSE(card.dw_1.isEnterable(1, 1)) << "the code";
        card.dw_1.SetItem(1, "商品类别", "0001");
        Desk::answer(no);
        Desk::click(card.cb_save);
    });
    press(list, "修改配件信息");
    EXPECT_EQ(current(list), "P-001");
    EXPECT_EQ(list.dw_1.GetItemString(2, "商品类别").text(), "0001");
    // P-000 was in 0001 from the start and P-001 has just joined it, hence 2.
    EXPECT_EQ(count("ba_car_partinfo_list where 商品类别 = '0001'"), 2);
}

// By its code its stock is found.
TEST_F(PartsTest, ABlankInFrontOfACodeStaysThere) {
    addPart(" 0021", "0001");
    onCard([&](Card& card) {
        Desk::enter(card.dw_1, 1, "品牌", "博世");
        Desk::answer(no);
        Desk::click(card.cb_save);
    });
    press(show(), "修改配件信息");
    // If the blank were trimmed on the way, the brand would not reach the row stored as ' 0021'
    // and the count would be 0.
    EXPECT_EQ(count("ba_car_partinfo_list where 配件编码 = ' 0021' and 品牌 = '博世'"), 1);
}

TEST_F(PartsTest, AllPartsShowAfterAddingOneThere) {
    addPart("P-000", "0001");
    auto& list = show();
    list.dw_1.SetSort("配件编码 D"); // the new one won't be the last
    list.dw_1.Sort();
    onCard([&](Card& card) {
        // No category has been chosen in the tree, so the card has none to take over.
        EXPECT_TRUE(card.dw_1.GetItemString(1, "商品类别").isEmpty());
        Desk::enter(card.dw_1, 1, "配件编码", "P-001");
        Desk::enter(card.dw_1, 1, "配件名称", "机油");
        Desk::enter(card.dw_1, 1, "配件规格", "4L");
        // P-001 was still free when it was entered, so only the check made on saving can notice
        // it.
        addPart("P-001", "0002"); // by somebody else
        EXPECT_EQ(refusal(card), "配件编码重复,不能保存!");
        Desk::enter(card.dw_1, 1, "配件编码", "P-002");
        Desk::answer(no);
        Desk::click(card.cb_save);
    });
    press(list, "增加配件信息");
    // The rows are now P-002, P-001 and P-000, the middle one a colleague's. The new part is on
    // top, so the list has to find it by its code and not by its position.
    EXPECT_EQ(list.dw_1.RowCount(), 3);
    EXPECT_EQ(current(list), "P-002");
}

TEST_F(PartsTest, AnotherCategoryBeginsAtItsTop) {
    // Codes 100 to 399 make 150 odd parts in 0001 and 150 even ones in 0002.
    for (int part = 100; part < 400; ++part)
        addPart(std::to_string(part).c_str(), part % 2 ? "0001" : "0002");
    auto& list = show();
    const auto choose = [&](long category) {
        Desk::clickItem(list.tv_1, category);
        // An empty rectangle would mean that the current row is scrolled out of sight.
        EXPECT_FALSE(list.dw_1.cellRect(list.dw_1.GetRow(), "配件编码").isEmpty());
        return current(list);
    };
    // Row 200 holds code 100 + 199 = 299, an odd one and therefore in 0001.
    list.dw_1.ScrollToRow(200);
    ASSERT_EQ(current(list), "299");
    EXPECT_EQ(choose(list.tv_1.find("0001")), "299") << "it is there, too";
    // 299 is not among the even codes, so the list starts over at its first row instead of keeping
    // a row number.
    EXPECT_EQ(choose(list.tv_1.find("0002")), "100");
    EXPECT_EQ(list.dw_1.firstRowOnPage(), 1);
    EXPECT_EQ(choose(CategoryTree::root), "100");
}

TEST_F(PartsTest, ACodeIsTheSameInEitherWidth) {
    addPart("Ｐ－１", "0001");
    execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm) values ('Ｐ－２')");
    auto& list = show();
    onCard([&](Card& card) {
        // The stored code is in full width; typed in either width it counts as taken.
        for (const char* const known : {"P-1", "Ｐ－１"}) {
            Desk::answer(ok);
            Desk::enter(card.dw_1, 1, "配件编码", known);
            EXPECT_EQ(Desk::lastBox().text, "亲，已经存在你录入的编码记录，请重新录入");
        }
        // P-2 has no part but is in stock, so it takes the spelling used there. P-3 is known
        // nowhere and is turned into half width.
        for (const auto& [typed, kept] : {std::pair("P-2", "Ｐ－２"), std::pair("Ｐ－３", "P-3")}) {
            Desk::enter(card.dw_1, 1, "配件编码", typed);
            EXPECT_EQ(card.dw_1.GetItemString(1, "配件编码").text(), kept);
        }
        Desk::answer(no);
        Desk::click(card.cb_exit);
    });
    press(list, "增加配件信息");
}

TEST_F(PartsTest, PurchasePricesAreForThoseWhoMayKnowThem) {
    addPart("P-001", "0002");
    const auto names = [](const DataWindow& dw) {
        const auto& objects = dw.layout().objects;
        return std::ranges::any_of(objects, [](const LayoutObject& object) { return object.name.startsWith("进价"); });
    };
    for (const bool mayKnow : {true, false}) {
        // Set before the list opens. Closing the list at the end of each pass makes the next one
        // open under the new right.
        pjjj_right = mayKnow;
        auto& list = show();
        EXPECT_EQ(names(list.dw_1), mayKnow);
        const auto look = [&](Card& card) {
            EXPECT_EQ(names(card.dw_1), mayKnow);
            EXPECT_EQ(names(card.dw_print), mayKnow);
        };
        onCard(look);
        Desk::doubleClickCell(list.dw_1, 1, "配件名称");
        onCard(look);
        press(list, "修改配件信息");
        Close(list);
    }
}

TEST_F(PartsTest, WhatHasChangedElsewhereIsThereOnReturn) {
    auto& list = show();
    // From here on no window of the program is active, as when the clerk works in another one.
    Desk::activate(nullptr);
    addPart("P-000", "0001");
    addPart("P-001", "0001");
    list.dw_1.Retrieve();
    // Two parts are retrieved and the filter leaves one. The single row expected at the end shows
    // that the refresh kept the filter.
    list.dw_1.SetFilter("配件编码 = 'P-001'"); // the clerk's own
    list.dw_1.Filter();
    execute("insert into sys_sp_type (sptype, spname, fatherid) values ('0003', '轮胎', '0000')");
    execute("update ba_car_partinfo_list set 配件名称 = '火花塞'");
    Desk::activate(&list);
    EXPECT_LT(list.tv_1.find("0003"), 1) << "the click that comes back means an entry where it stands";
    // Coming back from another window of the program does refresh the tree, unlike the return from
    // outside just before.
    Open("w_basic_qxqp_part_fenlei_add");
    Desk::activate(&list);
    EXPECT_GT(list.tv_1.find("0003"), 0);
    EXPECT_EQ(list.dw_1.RowCount(), 1);
    EXPECT_EQ(list.dw_1.GetItemString(1, "配件名称").text(), "火花塞");
}

TEST_F(PartsTest, ASupplierIsCalledAsHeIsNow) {
    addPart("P-1", "0001");
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, tybj) values ('G1', '宏达', 0)");
    onCard([](Card& card) {
        // The one character typed begins both the old and the new name, so the same steps pick
        // whichever the supplier bears at the moment.
        const auto choose = [&] {
            Desk::clickCell(card.dw_1, 1, "供应商");
            Desk::type(card, "宏");
            Desk::press(card, Qt::Key_Tab);
        };
        choose();
        execute("update BA_qxqp_repair_gonghuoshang_info set gys_name = '宏大'");
        EXPECT_EQ(refusal(card), "所选供应商已不存在，可能已改名，请重新选择！");
        choose();
        Desk::answer(no); // not printed
        Desk::click(card.cb_save);
    });
    // The card is opened directly with the code, without a list behind it.
    OpenWithParm("w_basic_cars_part_info_add", str_bw_open{"MODI", "P-1", "", nullptr});
    EXPECT_EQ(row("ba_car_partinfo_list", "供应商"), "宏大");
}

TEST_F(PartsTest, PartsInStockStay) {
    auto& list = show();
    Desk::answer(ok);
    press(list, "删除配件信息");
    EXPECT_EQ(Desk::lastBox().text, "你没有选择任何行，请选择一行配件信息后再点删除");
    addPart("P-000", "0001");
    list.dw_1.Retrieve();
    // Either stock table alone must prevent the deletion, so each is emptied again before the next
    // is tried.
    for (const auto& [table, refusal] :
         {std::pair("HY_qxqp_qipei_KC_kucun_main", "该配件已经在配件库存中使用 ,不能删除"),
          std::pair("hy_jingpin_qipei_kc_kucun_main", "该配件已经在精品库存中使用 ,不能删除")}) {
        execute(QStringLiteral("insert into %1 (pjbm) values ('P-000')").arg(table));
        Desk::answer(ok);
        press(list, "删除配件信息");
        EXPECT_EQ(Desk::lastBox().text, refusal);
        execute(QStringLiteral("delete from %1 where 1 = 1").arg(table));
    }
    Desk::answer(no);
    press(list, "删除配件信息");
    EXPECT_EQ(count("ba_car_partinfo_list"), 1);
    execute("update ba_car_partinfo_list set 配件名称 = '火花塞'"); // by a colleague
    // The yes confirms the deletion, the ok acknowledges that it failed because the row has
    // changed.
    Desk::answer(yes);
    Desk::answer(ok);
    press(list, "删除配件信息");
    EXPECT_EQ(count("ba_car_partinfo_list"), 1);
    // The same deletion now goes through, so the list must have caught up with the colleague's
    // change after the refusal.
    Desk::answer(yes);
    press(list, "删除配件信息");
    EXPECT_EQ(count("ba_car_partinfo_list"), 0);
    EXPECT_EQ(list.dw_1.RowCount(), 0);
}

TEST_F(PartsTest, FiveThousandPartsStandInThreeHundredCategories) {
    // Every tenth category stands at the top and the others below their ten: 123 / 10 * 10 gives
    // 120 as its father.
    for (int category = 100; category < 400; ++category)
        sqlca.Execute("insert into sys_sp_type (sptype, spname, fatherid) values (?, '分类', ?)",
                      {String(category), category % 10 ? String(category / 10 * 10) : String("0000")});
    for (int part = 0; part < 5000; ++part)
        sqlca.Execute("insert into ba_car_partinfo_list (配件编码, 配件名称, 商品类别) values (?, '滤芯', ?)",
                      {String(part), String(100 + part % 300)});
    ASSERT_TRUE(sqlca.Commit());
    auto& list = show();
    for (int page = 0; page < 20; ++page)
        Desk::press(list.dw_1, Qt::Key_PageDown);
    for (int category = 101; category < 111; ++category)
        Desk::clickItem(list.tv_1, list.tv_1.find(String(category)));
    // The last click is on 110, which holds the parts 10, 310 and so on up to 4810, 17 in all.
    // Those of 111 to 119 below it are not included.
    EXPECT_EQ(list.dw_1.RowCount(), 17);
}
} // namespace

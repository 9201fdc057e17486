/*
 * Drives the goods receipt window as a clerk would, with keys, clicks and answers to message
 * boxes, and then compares the screen and the tables qp_jhdmain (headers) and qp_jhdmx (lines)
 * with what was entered. The fixture stores a supplier, a warehouse, price bands and three parts,
 * opens the window and keeps it in a static pointer that its helpers share. A receipt usually
 * comes from begin(), addLine() and save(), and pay() or import() go on from there. Answers and
 * handlers for the next window are queued before the key that needs them, so their order matters.
 * SQL in the middle of a test stands for a colleague or another program that writes to the same
 * tables.
 */
#include "workshop/purchasing/w_jhd_main.h"

#include "common/globals.h"
#include "groundwork/finders/w_finder.h"
#include "groundwork/grids/filternotice.h"
#include "runtime/testing/fingers.h"
#include "runtime/values/clock.h"
#include "tests/support/books.h"
#include "tests/support/office.h"
#include "workshop/purchasing/w_pjcx.h"

#include <QApplication>
#include <QPushButton>

// The helpers are static, so lambdas that capture nothing can call them and reach the window. That
// matters where a test hands such a lambda on as a handler or a step.
class PurchaseReceipts : public Office {
protected:
    // The base class goes first, because prepare() already inserts rows and opens a window.
    void SetUp() override {
        Office::SetUp();
        prepare();
    }
    // The books are compared while the data of the test is still there, before the base class
    // cleans up. So a test has to leave receipts, orders and ledger in a consistent state even
    // where it says nothing about them itself.
    void TearDown() override {
        expectBooksAgree();
        Office::TearDown();
    }

    // Apart from SetUp(), because some tests start over in the middle: they call Office::open()
    // and then this again, once for each case.
    static void prepare() {
        execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G1', '宏达配件')");
        execute("insert into BA_qxqp_cangku_info (mc) values ('主仓库')");
        // A purchase price is multiplied by both factors of its band, and the results are rounded
        // to whole numbers: 12.5 gives 18.75 and 16.25, stored as 19 and 16. The lower end belongs
        // to the band and the upper one doesn't, so 50 is reckoned with the second row.
        execute("insert into BA_qxqp_saleprice_xishu_info (s_je, e_je, lsbl, pflb) values (0, 50, 1.5, 1.3)");
        execute("insert into BA_qxqp_saleprice_xishu_info (s_je, e_je, lsbl, pflb) values (50, 200, 1.3, 1.15)");
        part("0001", "刹车片", "SCP", "轿车");
        part("0002", "刹车油", "SCY", "轿车");
        part("0003", "机油", "JY", "客车");
        // Last, so that supplier, warehouse and parts are stored before the window reads its
        // lists. Tests that add a supplier or many parts later close the window and call this
        // again for the same reason.
        openAgain();
    }
    // Fetches the pointer anew, since the one from before a Close() must not be used any more. It
    // closes nothing itself; a test that reopens the window calls Close(*window) first. The cast
    // isn't checked and relies on the window name.
    static void openAgain() {
        Open("w_jhd_main");
        Desk::settle();
        window = static_cast<w_jhd_main*>(openWindow("w_jhd_main"));
    }
    // Puts 5 pieces at a price of 10 into the main warehouse. A receipt line takes the model over
    // into by_1 and the initials into by_2. The same code may be stored twice, which one test uses
    // on purpose.
    static void part(const QString& code, const QString& name, const QString& initials, const QString& model) {
        execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, pjmc, pycode, cx, cd, dw, ck, kcl, pjjj) "
                "values (?, ?, ?, ?, '原厂', '个', '主仓库', 5, 10)",
                {code, name, initials, model});
    }

    // Insert, supplier, warehouse, on to the lines: by keyboard alone.
    static void begin() {
        Desk::press(*window, Qt::Key_Insert);
        // One round for the supplier and one for the warehouse. In each, Down goes from the empty
        // field to the first entry and Return takes it and moves on, so the second round finds the
        // cursor in the warehouse already.
        for (int list = 0; list < 2; ++list)
            for (const int key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Return})
                Desk::press(*window, key);
    }
    // The part by its initials, out of the stock list, with quantity and price; ends in the next line.
    static void addLine(const char* initials, const char* quantity, const char* price) {
        // The cursor has to be in the name of an empty line. F7 goes over to the stock list, which
        // the initials have narrowed down, and Return takes its first part and comes back to the
        // quantity.
        Desk::type(*window, initials);
        Desk::press(*window, Qt::Key_F7);
        Desk::press(*window, Qt::Key_Return);
        Desk::type(*window, quantity);
        Desk::press(*window, Qt::Key_Return);
        Desk::type(*window, price);
        // The price and the two fields behind it. The third Return leaves the last field and so
        // begins the next line, where another addLine() can go on at once.
        for (int cell = 0; cell < 3; ++cell)
            Desk::press(*window, Qt::Key_Return);
    }
    // Reads the receipts from the database again, for tests that have changed the tables by SQL
    // behind the window's back.
    static void retrieve() {
        window->ue_retrievedw1();
        Desk::settle();
    }
    // If saving raises boxes, their answers must have been queued with Desk::answer() before, one
    // for each box.
    static void save() { Desk::press(*window, Qt::Key_F12); }
    static void receipt() {
        begin();
        addLine("scp", "10", "12.50");
        save();
    }
    // The handler has to be in place before F4, which opens the dialog. Inside it the same holds
    // once more: the answer is queued before Return raises the box. A payment that asks more than
    // this one question needs a further answer from the caller.
    static void pay(const char* amount) {
        Desk::inNextWindow([=](Window& dialog) {
            typePayment(dialog, amount);
            Desk::answer(1);
            Desk::press(dialog, Qt::Key_Return);
        });
        Desk::press(*window, Qt::Key_F4);
    }

    // One line of part 0002, 2 x 3 = 6. That is why importing it behind the standard line of 125
    // makes 131. The number is the key of the order, which a receipt keeps in ddh.
    static void order(const char* number, const char* supplier = "宏达配件") {
        execute("insert into qp_jhddmain (yw_code, rq, gys, ck) values (?, '2017-01-02', ?, '主仓库')",
                {number, supplier});
        execute("insert into qp_jhddmx (yw_code, pjbm, pjmc, cd, sl, dj) values (?, '0002', '刹车油', '原厂', 2, 3)",
                {number});
    }
    static void import() { // the first in the list
        Desk::inNextWindow([](Window& finder) { Desk::press(finder, Qt::Key_Return); });
        Desk::press(*window, Qt::Key_F1);
    }

    // A plain pointer that nothing here deletes. After Close() it is stale until openAgain() sets
    // it.
    static w_jhd_main* window;
};
w_jhd_main* PurchaseReceipts::window = nullptr;

TEST_F(PurchaseReceipts, BlanksAroundACodeOrNameMakeNoOtherPart) {
    begin();
    Desk::enter(window->dw_2, 1, "pjbm", " 0001 ");
    EXPECT_EQ(window->dw_2.GetItemString(1, "pjmc").text(), "刹车片");
    // A known name replaces the part that was found by its code, so the line turns from 0001 into
    // 0003.
    Desk::enter(window->dw_2, 1, "pjmc", " 机油 ");
    EXPECT_EQ(window->dw_2.GetItemString(1, "pjbm").text() + window->dw_2.GetItemString(1, "pjmc").text(), "0003机油");
    // No part has this code. It stays as a new one, but without the blanks.
    Desk::enter(window->dw_2, 1, "pjbm", " X9 ");
    EXPECT_EQ(window->dw_2.GetItemString(1, "pjbm").text(), "X9");
}

TEST_F(PurchaseReceipts, ADeliveryIsEnteredByKeyboardAlone) {
    begin();
    addLine("scp", "10", "12.50");
    EXPECT_EQ(window->dw_2.GetRow(), 2);
    addLine("jy", "3", "50");
    save();
    // 10 x 12.5 + 3 x 50 = 275. The number is made of JH, year, month and a counter of four digits
    // that begins at 0001.
    EXPECT_EQ(row("qp_jhdmain", "jhd_id gys ck zt zje ismodify"), "JH2017010001 宏达配件 主仓库 未入账 275 0");
    EXPECT_EQ(row("qp_jhdmx", "pjmc by_1 by_2 cd dw sl dj lsj pfj je", "pjbm = '0001'"),
              "刹车片 轿车 SCP 原厂 个 10 12.5 19 16 125");
    // 50 lies in the second band: 50 x 1.3 = 65 and 50 x 1.15 = 57.5, rounded up to 58.
    EXPECT_EQ(row("qp_jhdmx", "lsj pfj je", "pjbm = '0003'"), "65 58 150");
    // The empty third line, where the cursor waits, isn't stored.
    EXPECT_EQ(count("qp_jhdmx"), 2);

    // Saving leaves the cursor in that empty line, so a third part joins the same receipt: 275 + 2
    // = 277.
    addLine("scy", "1", "2"); // goes on where it was
    save();
    EXPECT_EQ(row("qp_jhdmain", "zje"), "277");
    EXPECT_EQ(count("qp_jhdmx"), 3);

    receipt();
    // count() takes whatever may follow "from", so a where clause can be passed along with the
    // table.
    EXPECT_EQ(count("qp_jhdmain where jhd_id = 'JH2017010002' and zje = 125"), 1);
}

// Typed into the open list, with Tab out of the header's last field
TEST_F(PurchaseReceipts, TheWarehouseIsTakenByTab) {
    Desk::press(*window, Qt::Key_Insert);
    // The click opens the field in the middle of the header without a supplier having been chosen.
    // One character is then enough for Tab to complete the entry of the list.
    Desk::clickCell(window->dw_1, 1, "ck");
    Desk::type(*window, "主");
    Desk::press(*window, Qt::Key_Tab);
    EXPECT_EQ(window->dw_1.GetItemString(1, "ck").text(), "主仓库");
    Desk::type(*window, "scp");
    // GetText() is what stands in the editor and hasn't reached the row yet, so this shows where
    // the keys arrive.
    EXPECT_EQ(window->dw_2.GetText().text(), "scp") << "the lines come next";
}

// By arrows or letters, with Tab or Enter: what is typed next belongs to the same receipt.
TEST_F(PurchaseReceipts, ACorrectedWarehouseLeadsToItsOwnLines) {
    execute("insert into BA_qxqp_cangku_info (mc) values ('北仓库')");
    receipt();
    // A second receipt, so that a correction that ended in the wrong one would show.
    receipt();
    u_dw& header = window->dw_1;
    // Remembered before the loop, as the current row is looked up anew each time and must still
    // lead to this number.
    const String number = header.GetItemString(header.GetRow(), "jhd_id");
    for (const int key : {Qt::Key_Tab, Qt::Key_Return})
        for (const char* const warehouse : {"北仓库", "主仓库"}) {
            Desk::clickCell(header, header.GetRow(), "ck");
            if (QString(warehouse) == "北仓库")
                Desk::press(*window, Qt::Key_Down);
            else
                Desk::type(*window, "主");
            Desk::press(*window, key);
            addLine("scp", "1", "2");
            save();
            EXPECT_EQ(header.GetItemString(header.GetRow(), "jhd_id").text(), number.text());
            EXPECT_EQ(count("qp_jhdmain where jhd_id = ? and ck = ?", {number, warehouse}), 1) << warehouse;
        }
    // The first line of the receipt and one more from each of the 2 x 2 rounds: 5.
    EXPECT_EQ(count("qp_jhdmx where yw_code = (select yw_code from qp_jhdmain where jhd_id = ?)", {number}), 5);
}

// The number of a receipt that was stored by somebody else meanwhile is drawn anew, and so is its key.
TEST_F(PurchaseReceipts, TwoClerksBeginInTheSameSecond) {
    begin();
    addLine("scp", "1", "2");
    // The colleague takes the key of this very second and a number further on, after the receipt
    // has been begun here but before it is saved.
    execute("insert into qp_jhdmain (yw_code, jhd_id, zd_date) values ('20170106100000', 'JH2017010007', getdate())");
    save();
    // The number goes on behind the colleague's, from 0007 to 0008. The key is the time to the
    // second, and as 10:00:00 is taken it moves to 10:00:01. The total 1 x 2 = 2 picks out this
    // receipt.
    EXPECT_EQ(row("qp_jhdmain", "yw_code jhd_id", "zje = 2"), "20170106100001 JH2017010008");
    EXPECT_EQ(count("qp_jhdmx where yw_code = '20170106100001'"), 1);

    // A line under the colleague's key. Paging away from the new receipt and back reads lines
    // again, and the new one must come back with its empty line.
    execute("insert into qp_jhdmx (yw_code, pjbm) values ('20170106100000', '0002')");
    Desk::press(*window, Qt::Key_Insert);
    Desk::press(window->dw_1, Qt::Key_PageUp);
    Desk::press(window->dw_1, Qt::Key_PageDown);
    EXPECT_EQ(window->dw_2.GetItemString(1, "pjbm").text(), "") << "his lines aren't those of the new one";
}

TEST_F(PurchaseReceipts, FortyLinesAreSavedWithTheirSum) {
    // Straight through sqlca, with one Commit() at the end for the ten thousand parts together.
    for (int i = 0; i < 10000; ++i)
        sqlca.Execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, pjmc, pycode, cd) values (?, ?, ?, '原厂')",
                      {QString::number(i), QString("滤芯%1型").arg(i), QString("LX%1X").arg(i)});
    ASSERT_TRUE(sqlca.Commit());
    // The window is opened anew to have the parts in its stock list.
    Close(*window);
    openAgain();
    begin();
    // Types lx0, lx7, up to lx273. Several parts may match, and the first is taken; which one
    // doesn't matter, since each line is worth 2 x 3 = 6 and forty make 240.
    for (int i = 0; i < 40; ++i)
        addLine(("lx" + std::to_string(i * 7)).c_str(), "2", "3");
    save();
    EXPECT_EQ(row("qp_jhdmain", "zje"), "240");
}

TEST_F(PurchaseReceipts, ANameIsFoundWhileItIsTyped) {
    part("0004", "蓄电池60AH", "XDC60AH", "轿车");
    begin();
    u_dw& lines = window->dw_2;
    Desk::type(lines, "刹车");
    // Both brake parts contain the typed text. Return then takes the first of them and goes on to
    // the code.
    EXPECT_EQ(window->dw_6.RowCount(), 2);
    Desk::press(lines, Qt::Key_Return);
    EXPECT_EQ(lines.GetItemString(1, "pjmc").text(), "刹车片");
    EXPECT_EQ(lines.GetItemString(1, "by_2").text(), "SCP");
    EXPECT_EQ(lines.GetColumnName(), "pjbm");
    // Once the line holds a part, the stock list is narrowed to that one.
    EXPECT_EQ(window->dw_6.RowCount(), 1);

    // The whole list is there for another one, which Enter takes, too.
    Desk::clickCell(lines, 1, "pjmc");
    // Alt+Down opens the list in full, although the field already holds a complete name that would
    // leave one entry. The next Down moves from the current part to the one behind it.
    Desk::press(lines, Qt::Key_Down, Qt::AltModifier);
    Desk::press(lines, Qt::Key_Down);
    Desk::press(lines, Qt::Key_Return);
    EXPECT_EQ(lines.GetItemString(1, "pjmc").text(), "刹车油");
    EXPECT_EQ(lines.GetColumnName(), "pjbm");

    Desk::clickCell(lines, 1, "pjmc");
    // Lower case letters find the part that is stored with capitals, and the line takes the stored
    // spelling.
    Desk::type(lines, "蓄电池60ah");
    EXPECT_EQ(window->dw_6.RowCount(), 1);
    Desk::press(lines, Qt::Key_Return);
    EXPECT_EQ(lines.GetItemString(1, "pjmc").text(), "蓄电池60AH");

    // What the list doesn't have stays as typed, and passing through changes nothing.
    Desk::enter(lines, 1, "pjmc", "it's new");
    Desk::clickCell(lines, 1, "pjmc");
    Desk::press(lines, Qt::Key_Return);
    Desk::clickCell(lines, 1, "cd");
    // A maker that happens to be part of a part's name must not bring that part into the line.
    Desk::type(lines, "油");
    Desk::press(lines, Qt::Key_Return);
    EXPECT_EQ(lines.GetItemString(1, "pjmc").text(), "it's new");
    Desk::enter(lines, 1, "pjmc", "");
    // With the name emptied nothing restricts the list any more: the three parts of prepare() and
    // 0004.
    EXPECT_EQ(window->dw_6.RowCount(), 4);
}

TEST_F(PurchaseReceipts, TheStockListShowsWhatTheLineSays) {
    begin();
    u_dw &lines = window->dw_2, &stock = window->dw_6;
    // Percent signs in the typed name do no harm to the search: with the right model, both brake
    // parts are still found.
    Desk::enter(lines, 1, "pjmc", "刹车%%");
    Desk::enter(lines, 1, "by_1", "客车");
    EXPECT_EQ(stock.RowCount(), 0);
    Desk::enter(lines, 1, "by_1", "轿车");
    EXPECT_EQ(stock.RowCount(), 2);
    // Only 0003 contains a 3. It is found although name and model of the line still say something
    // else, so the code goes before them.
    Desk::enter(lines, 1, "pjbm", "3");
    EXPECT_EQ(stock.RowCount(), 1);

    // Goes through the search dialog by keyboard: two fields are passed over, the third gets the
    // name, the next one a letter of the initials, and the last two Returns finish it. SCP and SCY
    // both fit the name, but only SCY has a y.
    Desk::inNextWindow([](Window& dialog) {
        auto& w = static_cast<w_pjcx&>(dialog);
        for (int field = 0; field < 2; ++field)
            Desk::press(w, Qt::Key_Return);
        Desk::type(w, "刹车");
        Desk::press(w, Qt::Key_Return);
        Desk::type(w, "y");
        for (int button = 0; button < 2; ++button)
            Desk::press(w, Qt::Key_Return);
    });
    Desk::press(lines, Qt::Key_Pause);
    ASSERT_EQ(stock.RowCount(), 1);
    // The focus is in the stock list after the dialog, so Return takes the part that was found.
    Desk::press(*window, Qt::Key_Return);
    EXPECT_EQ(lines.GetItemString(1, "pjbm").text(), "0002");

    // Pause opens the dialog, and a second Pause goes to the dialog itself. What was found before
    // stays in the list.
    Desk::inNextWindow([](Window& dialog) { Desk::press(dialog, Qt::Key_Pause); });
    Desk::press(*window, Qt::Key_Pause);
    EXPECT_EQ(stock.RowCount(), 1);
}

// Each part that is picked by mouse has its own line; what was looked for in a line replaces its part.
TEST_F(PurchaseReceipts, PartsArePickedOneAfterTheOther) {
    begin();
    // Double-clicks a row of the stock list and types right away, which works because the cursor
    // is in the quantity afterwards. The number is the row in the list as it is narrowed at that
    // moment, not a part code.
    const auto pick = [](long part, const char* quantity) {
        Desk::doubleClickCell(window->dw_6, part, "pjbm");
        Desk::type(*window, quantity);
    };
    Desk::type(*window, "刹车");
    pick(1, "2");
    pick(2, "3"); // out of the same two
    Desk::clickCell(window->dw_2, 3, "pjmc");
    EXPECT_EQ(window->dw_6.RowCount(), 3) << "another line looks for something else";
    pick(3, "4");
    Desk::clickCell(window->dw_2, 1, "pjmc");
    Desk::type(*window, "油");
    Desk::doubleClickCell(window->dw_6, 2, "pjbm");
    save();
    for (const auto& [part, quantity] : {std::pair("0003", "2"), {"0002", "3"}, {"0003", "4"}})
        EXPECT_EQ(count("qp_jhdmx where pjbm = ? and sl = ?", {part, quantity}), 1) << part;
    EXPECT_EQ(count("qp_jhdmx"), 3);

    // Here the line gets its part by code, so nothing is being looked for in it. The next pick
    // must open a line of its own: 3 + 1 = 4.
    Desk::enter(window->dw_2, 1, "pjbm", "0001"); // corrected
    save();
    pick(2, "5");
    save();
    EXPECT_EQ(count("qp_jhdmx where pjbm = '0001' and sl = 2"), 1);
    EXPECT_EQ(count("qp_jhdmx"), 4);

    Desk::enter(window->dw_2, 1, "pjbm", "0003");
    Desk::enter(window->dw_2, 1, "sl", "7");
    pick(1, "6"); // the next one
    Desk::clickCell(window->dw_2, 1, "pjmc");
    Desk::type(*window, "刹车");
    Desk::doubleClickCell(window->dw_6, 2, "pjbm"); // corrected out of the stock, which keeps the quantity
    pick(1, "8");
    save();
    EXPECT_EQ(count("qp_jhdmx where pjbm = '0002' and sl = 7"), 1);
    EXPECT_EQ(count("qp_jhdmx where sl in (6, 8)"), 2);

    Desk::enter(window->dw_2, 1, "pjmc", "刹车皮"); // a slip: no part in stock is called so
    Desk::clickCell(window->dw_2, 7, "pjmc");
    Desk::answer(1);
    save();
    EXPECT_EQ(Desk::lastBox().text, "第1行,'配件编码' 字段不能为空!");
    Desk::doubleClickCell(window->dw_6, 2, "pjbm");
    save();
    EXPECT_EQ(count("qp_jhdmx where pjbm = '0002' and sl = 7"), 1);
    EXPECT_EQ(count("qp_jhdmx"), 6);

    Desk::enter(window->dw_2, 7, "pjmc", "刹车"); // a new part, whose code comes later
    Desk::enter(window->dw_2, 7, "sl", "9");
    pick(2, "1");
    EXPECT_EQ(window->dw_2.GetItemString(7, "pjmc").text(), "刹车");
}

TEST_F(PurchaseReceipts, APickedPartBeginsALineWhereThereIsNone) {
    const auto pick = [] { Desk::doubleClickCell(window->dw_6, 2, "pjbm"); };
    // Without a receipt there is nothing a line could belong to, so the double click does nothing.
    pick(); // for no receipt
    EXPECT_EQ(window->dw_2.RowCount(), 0);
    begin();
    Desk::answer(1);
    // Takes away the line that begin() has provided, so the receipt has none when the part is
    // picked.
    window->ue_deletedw2();
    pick();
    Desk::type(*window, "3");
    save();
    EXPECT_EQ(row("qp_jhdmx", "pjbm sl"), "0002 3");
}

TEST_F(PurchaseReceipts, TheStockIsReadAnewWithF5AndEachReceipt) {
    // Serves as the code of the next part and as the number of parts before it. The expectation
    // counts it up, so the list has to show 4 after F5 and 5 after Insert.
    int parts = 3;
    for (const int key : {Qt::Key_F5, Qt::Key_Insert}) {
        part(QString::number(parts), "滤芯", "LX", "轿车");
        Desk::press(*window, key);
        EXPECT_EQ(window->dw_6.RowCount(), ++parts);
    }
}

TEST_F(PurchaseReceipts, ALineHasAQuantityAndAnAmountThatCanBePaid) {
    begin();
    addLine("scp", "", "10");
    Desk::answer(1);
    save();
    EXPECT_EQ(Desk::lastBox().text, "第1行,'数量' 字段不能为空!");
    // The refused save puts the cursor where the value is needed.
    EXPECT_EQ(window->dw_2.GetColumnName(), "sl");
    Desk::answer(1);
    // 100000000 x 10 is more than an amount may be. The box already comes when the field is left,
    // so its answer is queued before the entry.
    Desk::enter(window->dw_2, 1, "sl", "100000000");
    EXPECT_TRUE(Desk::lastBox().text.startsWith("金额不能超过"));
    Desk::enter(window->dw_2, 1, "sl", "3");
    // A price of 0 is a value and passes, unlike the quantity that was left empty above.
    Desk::enter(window->dw_2, 1, "dj", "0"); // a gift
    save();
    EXPECT_EQ(row("qp_jhdmx", "sl dj je"), "3 0 0");
    // pay() queues one answer of its own; an amount of 0 takes this further one. The receipt then
    // counts as settled at once, without a ledger entry having to be paid off in parts.
    Desk::answer(1); // that settles it
    pay("0");
    EXPECT_EQ(row("qp_jhdmain", "zt"), "付讫");
}

TEST_F(PurchaseReceipts, SalePricesFollowThePurchasePrice) {
    begin();
    // Enters a purchase price and returns the two sale prices that the line shows afterwards,
    // parted by a blank. Each call builds on the line as the one before has left it.
    const auto prices = [](const char* price) {
        Desk::enter(window->dw_2, 1, "dj", price);
        const auto shown = [](const char* column) { return String(window->dw_2.GetItemDecimal(1, column)); };
        return (shown("lsj") + " " + shown("pfj")).text().toStdString();
    };
    EXPECT_EQ(prices("12.5"), "19 16");
    // The border itself: with the first band 50 would give 75 and 65, with the second it gives 65
    // and 57.5, rounded to 58.
    EXPECT_EQ(prices("50"), "65 58");
    // The last band ends before 200. Where no band fits, the prices calculated before are set to 0
    // and don't stay.
    EXPECT_EQ(prices("200"), "0 0"); // beyond all bands
    Desk::enter(window->dw_2, 1, "lsj", "333");
    // Beyond the bands nothing can be calculated, so the typed 333 is kept. With 10, which has a
    // band, it is overwritten again by 10 x 1.5 = 15.
    EXPECT_EQ(prices("250"), "333 0"); // typed
    EXPECT_EQ(prices("10"), "15 13");
    EXPECT_EQ(prices(""), "0 0");
    execute("insert into BA_qxqp_saleprice_xishu_info (s_je, e_je, lsbl, pflb) values (40, 90, 2, 1.5)");
    // 60 lies in the band from 40 to 90 and in the one from 50 to 200. The one that begins lower
    // gives 120 and 90; the other would give 78 and 69.
    EXPECT_EQ(prices("60"), "120 90"); // in two bands: the lower one counts
    Desk::enter(window->dw_2, 1, "sl", "10000");
    // The price is rounded to four decimals before the amount is calculated: 10000 x 0.0001 = 1.
    // With the price as typed it would be 0.5.
    Desk::enter(window->dw_2, 1, "dj", "0.00005"); // kept as 0.0001
    EXPECT_EQ(window->dw_2.GetItemDecimal(1, "je"), 1);
}

TEST_F(PurchaseReceipts, AnAveragePriceOfNothingIsRefused) {
    begin();
    // The stock has 5 pieces at 10, worth 50. Another 5 at -10 bring that down to 0, so the
    // average price would be 0 for ten pieces, which is just not allowed any more.
    addLine("scp", "5", "-10");
    // Two boxes come, the reason first and then the notice that saving has failed.
    Desk::answer(1);
    Desk::answer(1);
    save();
    ASSERT_EQ(Desk::boxes().size(), 2);
    EXPECT_EQ(Desk::boxes()[0].text, "您输入的数据会造成平均进价小于等于零。不能保存！");
    EXPECT_EQ(Desk::boxes()[1].caption, "存盘失败...");
    EXPECT_EQ(count("qp_jhdmain") + count("qp_jhdmx"), 0);
    Desk::enter(window->dw_2, 1, "dj", "10");
    save();
    // The refused attempt has used up no number: the corrected receipt is still the first, with 5
    // x 10 = 50.
    EXPECT_EQ(row("qp_jhdmain", "jhd_id zje"), "JH2017010001 50");
}

TEST_F(PurchaseReceipts, AnImportedOrderIsReceivedWithItsReceiptOrNotAtAll) {
    // Hides the fixture's order() within this test. It begins with Office::open() and prepare(),
    // so it can be run repeatedly and leads to the same starting point each time, with the order
    // imported but not saved.
    const auto order = [] {
        Office::open();
        prepare();
        execute("insert into qp_jhddmain (yw_code, rq, gys, ck) values ('D1', '2017-01-02', '宏达配件', '主仓库')");
        for (const char* const part : {"0001", "0002"})
            execute("insert into qp_jhddmx (yw_code, pjbm, pjmc, cd, sl, dj) values ('D1', ?, ?, '原厂', 2, 1.25)",
                    {part, part});
        Desk::press(*window, Qt::Key_Insert);
        Desk::inNextWindow([](Window& finder) { Desk::press(finder, Qt::Key_Return); });
        Desk::press(*window, Qt::Key_F1);
    };
    const auto act = [] { save(); };
    // Gets the setup, the step that may fail and the test for a received order. Receipt and order
    // status have to be written together; an order marked as received without its receipt would be
    // lost.
    Desk::sweepFailures(order, act, [] { return count("qp_jhddmain where zt = '已进货'") == 1; });
    // Two lines of 2 x 1.25 = 2.5 each make 5. Supplier and warehouse come from the order, whose
    // key is kept in ddh.
    EXPECT_EQ(row("qp_jhdmain", "jhd_id ddh gys zje zt"), "JH2017010001 D1 宏达配件 5 未入账");
    EXPECT_EQ(count("qp_jhdmx where yw_code = '20170106100000' and je = 2.5"), 2);
}

TEST_F(PurchaseReceipts, AnOrderComesBehindTheLinesThatWereTyped) {
    order("D1");
    order("D2");
    begin();
    addLine("scp", "10", "12.50");
    import();
    Desk::answer(1);
    // F1 is pressed directly and not through import(), because no finder opens here and the
    // handler would be left waiting for another window.
    Desk::press(*window, Qt::Key_F1); // another one would leave the first to be delivered again
    EXPECT_TRUE(Desk::lastBox().text.contains("已导入订单"));
    save();
    // 125 of the typed line and 6 of the order. Only one of the two orders may be marked
    // afterwards.
    EXPECT_EQ(row("qp_jhdmain", "zje"), "131");
    EXPECT_EQ(row("qp_jhdmx", "sl", "pjbm = '0001'"), "10");
    EXPECT_EQ(count("qp_jhdmx"), 2);
    EXPECT_EQ(count("qp_jhddmain where zt = '已进货'"), 1);
}

// What one supplier has delivered isn't owed to another.
TEST_F(PurchaseReceipts, AReceiptStaysWithItsSupplier) {
    order("D1", "新星配件");
    begin();
    addLine("scp", "10", "12.50");
    // For the refusal: the receipt already has a supplier and a line, and the order names somebody
    // else.
    Desk::answer(1);
    import();
    EXPECT_TRUE(Desk::lastBox().text.endsWith("\n请点“新单”再导入这个订单。"));
    // An order without a supplier contradicts nothing. It is imported now, and the receipt keeps
    // the supplier that was chosen in it.
    execute("update qp_jhddmain set gys = ''"); // says nothing else
    import();
    save();
    EXPECT_EQ(row("qp_jhdmain", "gys ck zje ddh"), "宏达配件 主仓库 131 D1");
}

TEST_F(PurchaseReceipts, ASupplierIsCalledAsHeIsNow) {
    const QString suppliers = "BA_qxqp_repair_gonghuoshang_info";
    begin();
    addLine("scp", "10", "12.50");
    // The table has one supplier, so no where clause is needed. The receipt on screen was begun
    // under the old name and is stored under the new one.
    execute("update " + suppliers + " set gys_name = '宏达'"); // by a colleague
    save();
    Desk::settle();
    EXPECT_EQ(row("qp_jhdmain", "gys"), "宏达");
    pay("25");
    order("DD1"); // as it was written under the old name
    // Puts the old name into the ledger, too. The imported order is stored under the present name
    // nevertheless, so both receipts end up with the same supplier.
    execute("update HY_qxqp_repair_ruzhang_main set gys_name = '宏达配件'");

    Desk::press(*window, Qt::Key_Insert);
    import();
    save();
    Desk::settle();
    EXPECT_EQ(count("qp_jhdmain where gys = '宏达'"), 2);

    begin();
    addLine("scp", "10", "12.50");
    // With the supplier gone altogether there is no present name to take. The save is refused and
    // the two stored receipts remain.
    execute("delete from " + suppliers);
    Desk::answer(1);
    save();
    EXPECT_TRUE(Desk::lastBox().text.contains("资料已被删除")) << Desk::lastBox().text.toStdString();
    EXPECT_EQ(count("qp_jhdmain"), 2);
    // Closing asks about the receipt that couldn't be saved, and 2 gives it up.
    Desk::answer(2);
    Close(*window);
}

// Parts would lie where nobody looks for them.
TEST_F(PurchaseReceipts, AWarehouseIsCalledAsItIsNow) {
    receipt();
    order("D1"); // as it was written under the old name
    execute("update BA_qxqp_cangku_info set mc = '一号仓库'");
    Desk::press(*window, Qt::Key_Insert);
    import();
    Desk::answer(1);
    save();
    EXPECT_TRUE(Desk::lastBox().text.contains("仓库“主仓库”已不存在")) << Desk::lastBox().text.toStdString();
    // Written straight into the row, past the list of the field. With a name that exists, the same
    // receipt is saved.
    window->dw_1.SetItem(window->dw_1.GetRow(), "ck", "一号仓库");
    save();
    Desk::settle();
    EXPECT_EQ(row("qp_jhdmain", "ck", "ddh = 'D1'"), "一号仓库");

    retrieve();
    // This receipt still has the name that no longer exists. Since its warehouse isn't changed,
    // the line can be: 20 x 12.5 = 250.
    window->dw_1.ScrollToRow(window->dw_1.Find("ck = '主仓库'", 1, 2)); // what was stored before stays as it is
    Desk::enter(window->dw_2, 1, "sl", "20");
    save();
    EXPECT_EQ(row("qp_jhdmain", "zje", "ck = '主仓库'"), "250");
}

// On the receipt that the window opens on, as if it were an empty one
TEST_F(PurchaseReceipts, TheNextDeliveryLeavesTheLastToItsSupplier) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G2', '东方')");
    receipt();
    Close(*window);
    openAgain();
    Desk::clickCell(window->dw_1, window->dw_1.GetRow(), "gys");
    Desk::type(window->dw_1, "东");
    // Leaves the header without Return, so the cursor comes to the lines of the stored receipt and
    // the part is added there.
    window->dw_2.SetFocus();
    addLine("jy", "3", "50");
    Desk::answer(2);
    // With the question about the changed supplier answered by 2, nothing may be written: neither
    // the other name nor the new line. The receipt keeps its 125.
    EXPECT_EQ(window->ue_save(0), -1);
    EXPECT_EQ(row("qp_jhdmain", "gys zje", "jhd_id = 'JH2017010001'"), "宏达配件 125");
    Desk::answer(1);
    EXPECT_EQ(window->ue_insertdw1(), -1) << "it is told that this one waits";
    Desk::answer(2); // nor saved when it is read anew
    window->ue_refresh();
    // A part payment is enough to book the receipt. From here on another supplier is refused even
    // if the user says it is meant.
    pay("25");
    Desk::clickCell(window->dw_1, window->dw_1.GetRow(), "gys");
    Desk::type(window->dw_1, "东");
    Desk::answer(1);
    save();
    EXPECT_TRUE(Desk::lastBox().text.contains("已经入账，不能改成 东方 的。"));
    Desk::answer(2);
    window->ue_refresh();
    // With the changes dropped by the refresh nothing is pending, and a new receipt can be begun.
    EXPECT_EQ(window->ue_insertdw1(), 1);
}

TEST_F(PurchaseReceipts, AnotherSupplierIsCalledAsHeIsNowAfterARefusedSave) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G2', '东方')");
    // Reopened so that the second supplier is in the list. begin() still takes the first one.
    Close(*window);
    openAgain();
    receipt();
    Desk::settle();
    Desk::clickCell(window->dw_1, 1, "gys");
    Desk::type(window->dw_1, "东");
    Desk::press(window->dw_1, Qt::Key_Return);
    // Makes the next save fail, as the stored line is no longer the one that was read. The chosen
    // supplier has to outlast that.
    execute("update qp_jhdmx set sl = 11"); // by a colleague
    Desk::answer(1);                        // the other supplier is meant
    Desk::answer(1);
    save();
    // The name that was chosen before the refused save has vanished meanwhile. The second save has
    // to find the same supplier under his new name.
    execute("update BA_qxqp_repair_gonghuoshang_info set gys_name = '东方汽配' where gys_type = 'G2'");
    Desk::answer(1);
    save();
    EXPECT_EQ(row("qp_jhdmain", "gys"), "东方汽配");
}

TEST_F(PurchaseReceipts, TheSupplierOnScreenIsStored) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G2', '东方')");
    Close(*window);
    openAgain();
    receipt();
    Desk::clickCell(window->dw_1, 1, "gys");
    Desk::type(window->dw_1, "东");
    Desk::press(window->dw_1, Qt::Key_Return);
    // Both have changed the supplier. The receipt that is inserted next gets a higher number and
    // moves this one down a row when the list is read again.
    execute("update qp_jhdmain set gys = '三和'"); // by a colleague, who begins another one
    execute("insert into qp_jhdmain (yw_code, jhd_id, zd_date) values ('20170106110000', 'JH2017010002', getdate())");
    for (int box = 0; box < 3; ++box) // the other supplier is meant
        Desk::answer(1);
    save();
    const long current = window->dw_1.GetRow();
    ASSERT_EQ(window->dw_1.GetItemString(current, "gys").text(), "三和");
    // The newest comes first, so the colleague's 0002 is row 1 and this receipt is row 2. It is
    // still the current one.
    EXPECT_EQ(current, 2);
    Desk::enter(window->dw_2, 1, "sl", "11");
    save();
    // The screen showed the colleague's supplier, and that is what stays stored. The total is 11 x
    // 12.5 = 137.5.
    EXPECT_EQ(row("qp_jhdmain", "gys zje", "jhd_id = 'JH2017010001'"), "三和 137.5");
}

TEST_F(PurchaseReceipts, ADeliveryIsReceivedOnce) {
    order("D1");
    // Imports the order and lets a colleague receive it before the save. The argument is the
    // answer to the question that this raises: 2 leaves the receipt unsaved, 1 saves it all the
    // same.
    const auto receive = [](int answer) {
        Desk::press(*window, Qt::Key_Insert);
        import();
        execute("update qp_jhddmain set zt = '已进货'"); // by a colleague
        Desk::answer(answer);
        save();
        EXPECT_TRUE(Desk::lastBox().text.contains("已经进过货"));
    };
    receive(2);
    EXPECT_EQ(count("qp_jhdmain"), 0);
    Desk::answer(1);
    // Takes away the receipt that was not stored, so the next round begins without anything
    // pending.
    window->ue_delete();

    execute("update qp_jhddmain set zt = '未进货'");
    receive(1);
    // A second receipt for the same order, written by somebody else.
    execute("insert into qp_jhdmain (yw_code, ddh) values ('his', 'D1')");
    for (const char* const state : {"已进货", "未进货"}) { // as long as another receipt names it
        Desk::press(*window, Qt::Key_F5);
        Desk::answer(1);
        window->ue_delete();
        // The first deletion leaves one receipt that names the order, so the order stays received.
        // The second takes the last one, and the order is open again.
        EXPECT_EQ(row("qp_jhddmain", "zt"), state);
    }
}

TEST_F(PurchaseReceipts, AnOrderGoesWithItsLastLine) {
    order("D1");
    order("D2");
    Desk::press(*window, Qt::Key_Insert);
    Desk::inNextWindow([](Window& finder) { Desk::press(finder, Qt::Key_Escape); });
    Desk::press(*window, Qt::Key_F1);
    EXPECT_EQ(window->dw_1.GetItemString(1, "gys").text(), "") << "none was chosen";
    Desk::inNextWindow([](Window& finder) {
        // In this list the order is looked for by its key, not taken as the first, so that D1 is
        // chosen for certain.
        Desk::type(static_cast<w_finder&>(finder).sle_1, "D1");
        for (int key = 0; key < 2; ++key) // finds it, takes it
            Desk::press(finder, Qt::Key_Return);
    });
    Desk::press(*window, Qt::Key_F1);
    EXPECT_EQ(window->dw_1.GetItemString(1, "ddh").text(), "D1");
    Desk::clickCell(window->dw_2, 1, "sl");
    Desk::answer(1);
    // The only line of D1. With it the receipt lets go of the order; otherwise the next import
    // would be refused and D1 would be marked as received.
    window->ue_removeline();
    import(); // the right one
    save();
    EXPECT_EQ(row("qp_jhddmain", "yw_code", "zt = '已进货'"), "D2");
    EXPECT_EQ(row("qp_jhdmain", "zje"), "6");

    // An order can consist of its header alone. The import then brings no lines, and the one that
    // is delivered is typed by hand. The order is received with it nevertheless, which makes two.
    execute("delete from qp_jhddmx"); // ordered by telephone
    Desk::press(*window, Qt::Key_Insert);
    import();
    Desk::enter(window->dw_2, 1, "sl", "5");
    Desk::enter(window->dw_2, 1, "pjbm", "0001");
    save();
    EXPECT_EQ(count("qp_jhddmain where zt = '已进货'"), 2);
}

TEST_F(PurchaseReceipts, AReceiptIsPaidInTwoParts) {
    receipt();
    pay("25");
    EXPECT_EQ(row("qp_jhdmain", "zt"), "挂账");
    EXPECT_EQ(window->dw_1.GetItemString(1, "zt").text(), "挂账");
    Desk::answer(1);
    Desk::press(*window, Qt::Key_F1);
    EXPECT_EQ(Desk::lastBox().text, "已经入账不能再导入。");

    // Booked, it can't become another debt.
    Desk::answer(1);
    Desk::answer(1);
    window->ue_deletedw1();
    EXPECT_TRUE(Desk::lastBox().text.endsWith(
        "这张进货单已经入账，不能删除。请先在“财务 - 应付总账 - 明细账”中右击这张单据，选“反入账”。"));
    // Enters another value, expects the save to be refused and puts the stored value back, so that
    // the next call begins with an unchanged receipt.
    const auto expectRefusal = [](u_dw& part, const char* column, const char* other, const char* stored) {
        Desk::enter(part, 1, column, other);
        Desk::answer(1);
        save();
        EXPECT_TRUE(Desk::lastBox().text.endsWith(
            "不能更改日期、供应商和金额。请先在“财务 - 应付总账 - 明细账”中右击这张单据，选“反入账”。"));
        Desk::enter(part, 1, column, stored);
    };
    expectRefusal(window->dw_2, "sl", "11", "10");
    expectRefusal(window->dw_1, "zd_date", "2017-01-05", "2017-01-06");
    // The shelf touches neither date, supplier nor amount, so it can still be changed after
    // booking.
    Desk::enter(window->dw_2, 1, "cangwei", "A-1");
    save();
    EXPECT_EQ(row("qp_jhdmx", "sl cangwei"), "10 A-1");

    // 25 + 100 = 125. The status changes from partly paid to settled, and the ledger shows the
    // full sum with nothing left over.
    pay("100");
    EXPECT_EQ(row("qp_jhdmain", "zt"), "付讫");
    EXPECT_EQ(row("HY_qxqp_repair_ruzhang_main", "yfje bcje bcye zt"), "125 125 0 已付清");
    // No handler is queued: for a settled receipt the dialog doesn't open, and the user hears
    // beeps.
    Desk::press(*window, Qt::Key_F4);
    EXPECT_EQ(Desk::beeps(), 5);
}

TEST_F(PurchaseReceipts, TheLinesOfABookedReceiptStay) {
    begin();
    addLine("scp", "10", "12.50");
    addLine("jy", "1", "0"); // a present
    save();
    pay("25");
    Desk::clickCell(window->dw_2, 1, "sl");
    Desk::answer(1);
    window->ue_removeline();
    EXPECT_EQ(Desk::lastBox().text,
              "这张进货单已经入账，不能删除明细。请先在“财务 - 应付总账 - 明细账”中右击这张单据，选“反入账”。");
    Desk::clickCell(window->dw_2, 2, "sl");
    Desk::answer(1);
    // This line is worth 0, so removing it doesn't change what was booked. It is gone from the
    // table at once, without a save.
    window->ue_removeline();
    EXPECT_EQ(row("qp_jhdmx", "pjbm"), "0001");
    Desk::enter(window->dw_2, 1, "cangwei", "A-1");
    save();
    EXPECT_EQ(row("qp_jhdmx", "cangwei"), "A-1");
}

TEST_F(PurchaseReceipts, TheEmptyLineBelowTheOthersIsNoneToDelete) {
    begin();
    addLine("jy", "1", "5");
    addLine("scp", "10", "12.50");
    Desk::answer(1);
    window->ue_removeline();
    EXPECT_TRUE(Desk::lastBox().text.startsWith("这是空行"));
    EXPECT_EQ(window->dw_2.RowCount(), 3);
    // One typed code is enough to make it a line that is asked about, even before it is saved.
    Desk::type(*window, "X9"); // begun, it is one
    Desk::answer(1);
    window->ue_removeline();
    EXPECT_TRUE(Desk::lastBox().text.startsWith("真的要删除"));
}

// Other programs store totals that the lines don't tell.
TEST_F(PurchaseReceipts, OnlyQuantityPriceAndLinesChangeWhatIsOwed) {
    execute("insert into qp_jhdmain (yw_code, jhd_id, zd_date, gys, ck, zje) "
            "values ('F1', 'R-1', '2017-01-02', '宏达配件', '主仓库', 500)");
    // Read from the screen, so it shows totals that aren't saved yet.
    const auto total = [] { return String(window->dw_1.GetItemDecimal(1, "zje")).text().toStdString(); };
    // Adds a line and takes it away again. The total must first change and then be the stored one
    // again, not a sum of the lines.
    const auto addAndRemove = [&] {
        const std::string before = total();
        window->TriggerEvent("ue_insertdw2");
        addLine("jy", "2", "3");
        EXPECT_NE(total(), before) << "not saved yet";
        // From the bottom up, as the new lines are the last ones. It ends as soon as no line is
        // modified.
        for (long line = window->dw_2.RowCount(); window->dw_2.ModifiedCount() > 0; --line) {
            Desk::clickCell(window->dw_2, line, "sl");
            Desk::answer(1);
            window->ue_removeline();
        }
        EXPECT_EQ(total(), before);
        Desk::press(*window, Qt::Key_F5); // nothing to ask about
    };
    retrieve();
    addAndRemove();
    Desk::enter(window->dw_1, 1, "zd_date", "2017-01-03");
    save();
    EXPECT_EQ(row("qp_jhdmain", "zje"), "500");

    // 1 x 5 is stored with an amount of 3, and the header says 500. Neither figure follows from
    // the line, and both have to survive changes that don't concern quantity or price.
    execute("insert into qp_jhdmx (yw_code, pjbm, pjmc, cd, sl, dj, je) "
            "values ('F1', '0001', '刹车片', '原厂', 1, 5, 3)");
    retrieve();
    addAndRemove();
    Desk::enter(window->dw_2, 1, "cangwei", "A-1");
    save();
    EXPECT_EQ(row("qp_jhdmain", "zje") + " " + row("qp_jhdmx", "je cangwei"), "500 3 A-1");
    Desk::enter(window->dw_2, 1, "sl", "2");
    // The quantity has changed, so the total is calculated from the lines: 2 x 5 = 10. With the
    // old quantity back, the stored 500 counts again.
    EXPECT_EQ(total(), "10");
    Desk::enter(window->dw_2, 1, "sl", "1"); // a slip
    EXPECT_EQ(total(), "500");
    Desk::enter(window->dw_2, 1, "dj", "4");
    save();
    // A real change of the price replaces both figures: 1 x 4 = 4.
    EXPECT_EQ(row("qp_jhdmain", "zje") + " " + row("qp_jhdmx", "je"), "4 4");
}

TEST_F(PurchaseReceipts, WhatIsStoredIsPaid) {
    receipt();
    execute("update qp_jhdmain set zje = -0.01");
    Desk::answer(1);
    Desk::press(*window, Qt::Key_F4);
    EXPECT_EQ(Desk::lastBox().text, "金额为负的进货单不能入账。\n退货款 0.01 元请另开一张供应商费用，"
                                    "收支方式选“应收款”，审核后由供应商结算单抵扣。\n"
                                    "费用的备注请写明 JH2017010001，已经开过的不要再开。");
    // The window still has an older total. The dialog goes by the stored one, so 130 settles the
    // receipt.
    execute("update qp_jhdmain set zje = 130"); // by a colleague
    pay("130");
    EXPECT_EQ(row("HY_qxqp_repair_ruzhang_main", "yfje bcje"), "130 130");
    // Changed after booking: the ledger has 130, the receipt 140. The user is told both figures
    // and no dialog opens.
    execute("update qp_jhdmain set zje = 140");
    Desk::answer(1);
    Desk::press(*window, Qt::Key_F4);
    EXPECT_TRUE(Desk::lastBox().text.contains("是按 130.00 元入账的，现在的金额是 140.00 元。"));

    begin();
    addLine("scp", "1", "2");
    // The first round finds a receipt that was never stored, the second a stored one with a
    // changed line. Both have to be saved before they can be paid.
    for (const char* const quantity : {"1", "3"}) { // new, and changed since
        Desk::enter(window->dw_2, 1, "sl", quantity);
        Desk::answer(1);
        Desk::press(*window, Qt::Key_F4);
        EXPECT_EQ(Desk::lastBox().text, "请先保存进货单，再付款。");
        save();
    }
}

// Other programs may enter the lines later, and leave out the total then, too.
TEST_F(PurchaseReceipts, OneWithoutLinesIsPaidOnceItHasThem) {
    execute("insert into qp_jhdmain (yw_code, jhd_id, zd_date, gys, ck, zt) "
            "values ('F1', 'R-1', '2017-01-02', '宏达配件', '主仓库', '未入账')");
    retrieve();
    // For the refusal: there is neither a line nor a total, so nothing is owed that could be paid.
    Desk::answer(1);
    Desk::press(*window, Qt::Key_F4);
    execute("insert into qp_jhdmx (yw_code, pjbm, pjmc, cd, sl, dj) values ('F1', '0001', '刹车片', '原厂', 2, 5)");
    // Paying first has to store the missing total in the header. That write is made to fail once;
    // the next attempt then finds 2 x 5 = 10 and goes through.
    Desk::failWrite("qp_jhdmain");
    Desk::answer(1);
    Desk::press(*window, Qt::Key_F4);
    EXPECT_EQ(Desk::lastBox().caption, "存盘失败...");
    pay("10");
    EXPECT_EQ(row("qp_jhdmain", "zje zt"), "10 付讫");
}

// Two clerks enter one delivery: each save keeps what the other has stored.
TEST_F(PurchaseReceipts, NothingTypedIsLostToAColleague) {
    receipt();
    // Goes below the last line and adds 2 x 3 = 6 and 1 x 4 = 4, so each call raises the total by
    // 10 and the lines by two.
    const auto addTyped = [] {
        Desk::clickCell(window->dw_2, window->dw_2.RowCount(), "pjmc");
        Desk::press(*window, Qt::Key_Down);
        addLine("jy", "2", "3");
        addLine("scy", "1", "4");
    };
    addTyped();
    Desk::enter(window->dw_2, 1, "cangwei", "A-1");
    Desk::enter(window->dw_1, 1, "zd_date", "2017-01-02");
    execute("update qp_jhdmx set sl = 20, je = 250"); // by a colleague, with a line of his own
    execute("insert into qp_jhdmx (yw_code, pjbm, pjmc, cd, sl, dj, je) "
            "select yw_code, '0002', '刹车油', '原厂', 5, 2, 10 from qp_jhdmain");
    execute("update qp_jhdmain set zje = 260, ck = '前台'");
    Desk::answer(1);
    save();
    EXPECT_EQ(Desk::lastBox().caption, "存盘失败...") << "nothing was entered twice";
    save();
    // 250 and 10 are the colleague's, 6 and 4 were typed here: 270. Each field comes from the one
    // who changed it, the warehouse from him and the date from this window.
    EXPECT_EQ(row("qp_jhdmain", "ck zje zd_date"), "前台 270 2017-01-02 00:00:00");
    EXPECT_EQ(row("qp_jhdmx", "sl dj je cangwei", "pjbm = '0001'"), "20 12.5 250 A-1");
    EXPECT_EQ(count("qp_jhdmx"), 4);

    // Where both have changed the same, what is stored counts, and the line is named. Another one goes nevertheless.
    Desk::clickCell(window->dw_2, 2, "sl");
    execute("update qp_jhdmain set ck = '主仓库'");
    Desk::answer(1);
    Desk::answer(1);
    // The header has changed since it was read, which costs a second box, but the line goes.
    window->ue_removeline();
    Desk::enter(window->dw_2, 1, "sl", "3");
    execute("update qp_jhdmx set sl = 10, je = 125 where pjbm = '0001'");
    Desk::answer(1);
    Desk::answer(1);
    save();
    EXPECT_TRUE(Desk::lastBox().text.endsWith("\n0001 刹车片")) << Desk::lastBox().text.toStdString();
    save();
    EXPECT_EQ(count("qp_jhdmx"), 3);
    // The colleague's quantity counts: 125, with 6 and 4 of the remaining lines makes 135. His
    // line of 10 was the one removed.
    EXPECT_EQ(row("qp_jhdmain", "ck zje"), "主仓库 135");

    // Gone, it comes back; booked, it stays as it is.
    const auto refused = [&](const char* change) {
        addTyped();
        execute(change);
        execute("update qp_jhdmain set ismodify = 1");
        Desk::answer(1);
        Desk::answer(1);
        save();
        return Desk::lastBox().text;
    };
    EXPECT_TRUE(refused("delete from qp_jhdmain").contains("再次保存"));
    execute("delete from qp_jhdmx");
    save();
    // 135 and another 10 for the two lines added since: 145 in 3 + 2 lines, under the old number.
    // The second save has written everything again, though header and lines were gone.
    EXPECT_EQ(row("qp_jhdmain", "jhd_id zje"), "JH2017010001 145");
    EXPECT_EQ(count("qp_jhdmx"), 5);
    EXPECT_TRUE(refused("update qp_jhdmain set zt = '已入帐'").contains("没有保存"));
    // The two lines that were added last are dropped; what is stored is shown and can't be edited.
    EXPECT_EQ(window->dw_2.RowCount(), 5);
    EXPECT_TRUE(window->dw_2.isEditProtected());
}

// The header may have been read before the lines, and look the same again by now.
TEST_F(PurchaseReceipts, TheTotalIsOfTheStoredLines) {
    receipt();
    receipt();
    execute("insert into qp_jhdmx (yw_code, pjbm, sl, dj, je) values ('20170106100000', '0002', 1, 3, 3)");
    Desk::press(window->dw_1, Qt::Key_PageDown);
    // The stored line, the one inserted by SQL and the empty one at the end.
    ASSERT_EQ(window->dw_2.RowCount(), 3);
    execute("delete from qp_jhdmx where je = 3");
    Desk::enter(window->dw_2, 1, "sl", "1");
    Desk::answer(1);
    save();
    save();
    // The deleted line of 3 is still on screen at the first save and must not be counted: 1 x 12.5
    // = 12.5, not 15.5.
    EXPECT_EQ(row("qp_jhdmain", "zje", "yw_code = '20170106100000'"), "12.5");
}

// Where only his entries are left, nothing waits to be saved.
TEST_F(PurchaseReceipts, PaymentAndPaperFollowAColleague) {
    receipt();
    // The only change made here, and the colleague changes the same field. His value wins, so
    // afterwards nothing is pending and pay() isn't told to save first.
    Desk::enter(window->dw_2, 1, "sl", "11");
    execute("update qp_jhdmx set sl = 12, je = 150");
    execute("update qp_jhdmain set zje = 150");
    Desk::answer(1);
    Desk::answer(1);
    save();
    pay("150");
    EXPECT_EQ(row("HY_qxqp_repair_ruzhang_main", "yfje bcje"), "150 150");

    receipt();
    // Printing and paying each look at the stored receipt first. The number is read in each round,
    // because after the first one another receipt is on screen.
    for (const int key : {Qt::Key_F8, Qt::Key_F4}) {
        execute("delete from qp_jhdmain where jhd_id = ?",
                {window->dw_1.GetItemString(window->dw_1.GetRow(), "jhd_id")});
        Desk::answer(1);
        Desk::press(*window, key);
        EXPECT_TRUE(Desk::lastBox().text.contains("已被其他用户删除"));
    }
}

TEST_F(PurchaseReceipts, OnlyWhatWasSeenIsDeleted) {
    receipt();
    Desk::enter(window->dw_2, 1, "cangwei", "A-1"); // what isn't saved yet hinders nothing
    Desk::clickCell(window->dw_2, 1, "sl");
    Desk::type(*window, "7"); // nor what is being typed
    execute("insert into qp_jhdmx (yw_code, pjbm, sl) select yw_code, '0002', 5 from qp_jhdmain");
    // The first attempt finds a line that the user hasn't seen. It takes two boxes, deletes
    // nothing and shows that line: two lines and the empty one are 3. The second attempt takes one
    // box, and nothing is left.
    for (const int receiptsLeft : {1, 0}) {
        Desk::answer(1);
        if (receiptsLeft)
            Desk::answer(1);
        window->ue_delete();
        EXPECT_EQ(count("qp_jhdmain"), receiptsLeft);
        EXPECT_EQ(window->dw_2.RowCount(), receiptsLeft * 3);
    }
}

TEST_F(PurchaseReceipts, HaveADateThatHolds) {
    receipt();
    const auto date = [](const char* typed) { Desk::enter(window->dw_1, 1, "zd_date", typed); };
    // A slip in the year, beyond the permitted range. It is refused before anything is written.
    date("2062-01-05");
    Desk::answer(1);
    save();
    EXPECT_EQ(Desk::lastBox().text, "日期应在 1901 年到 2049 年之间，请检查。");
    EXPECT_EQ(count("qp_jhdmain where zd_date > '2050-01-01'"), 0);
    date("");
    Desk::answer(1);
    save();
    EXPECT_EQ(Desk::lastBox().text, "'日期' 字段不能为空!");
    date("2017-01-02");
    save();
    pay("125");
    // The ledger takes the date of the receipt, not the day on which it is paid.
    EXPECT_EQ(String(value("select yw_date from HY_qxqp_repair_ruzhang_main")).text(), "2017-01-02 00:00:00");
}

TEST_F(PurchaseReceipts, AreOfTheDayTheyAreEntered) {
    Desk::press(*window, Qt::Key_Insert);
    // The clock goes on to another month after Insert but before anything is chosen. Number, key
    // and date all have to follow the later time.
    Clock::setWorkstation(QDateTime({2017, 2, 1}, {8, 0}));
    for (int list = 0; list < 2; ++list)
        for (const int key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Return})
            Desk::press(*window, key);
    addLine("scp", "10", "12.50");
    save();
    EXPECT_EQ(row("qp_jhdmain", "jhd_id yw_code"), "JH2017020001 20170201080000");
    EXPECT_EQ(count("qp_jhdmain where zd_date >= '2017-02-01' and zd_date < '2017-02-02'"), 1);

    order("D1");
    execute("update qp_jhddmain set rq = '2017-02-01'");
    Desk::press(*window, Qt::Key_Insert);
    // Three dates compete: that of Insert, that of the order, 2017-02-01, and the one on which the
    // order is imported. The last one counts.
    Clock::setWorkstation(QDateTime({2017, 2, 2}, {8, 0}));
    import();
    save();
    EXPECT_EQ(row("qp_jhdmain", "zd_date", "ddh = 'D1'"), "2017-02-02 08:00:00");
}

TEST_F(PurchaseReceipts, NothingIsPaidOnAReceiptThatHasChangedMeanwhile) {
    for (const char* const change : {"update qp_jhdmain set zje = 130", "delete from qp_jhdmain"}) {
        receipt();
        Desk::inNextWindow([&](Window& dialog) {
            typePayment(dialog, "125");
            // The change comes between opening the dialog and confirming it, so the check has to
            // happen at the moment of payment.
            execute(change); // by a colleague
            Desk::answer(1);
            Desk::press(dialog, Qt::Key_Return);
            EXPECT_TRUE(Desk::lastBox().text.contains("已被他人")) << change;
            // Whether the dialog stays open depends on the change, so the number of further boxes
            // does, too. The ledger has to stay empty in both cases.
            if (!dialog.isClosed())
                Desk::answer(1); // given up
            if (count("qp_jhdmain") == 0)
                Desk::answer(1); // it is gone
        });
        Desk::press(*window, Qt::Key_F4);
        EXPECT_EQ(count("HY_qxqp_repair_ruzhang_main"), 0);
    }
}

TEST_F(PurchaseReceipts, APostedReceiptIsLocked) {
    receipt();
    execute("update qp_jhdmain set zt = '已入帐'");
    retrieve();
    // The two ways to get a new line: a part out of the stock list and the insert event.
    const auto tryAll = [] {
        Desk::doubleClickCell(window->dw_6, 1, "pjbm");
        window->ue_insertdw2(true);
    };
    tryAll();
    window->ii_win = 1;
    // No answer is queued for these two: on a locked receipt they don't even ask.
    window->ue_delete();
    window->ue_deletedw2();
    EXPECT_EQ(window->dw_2.ModifiedCount(), 0);
    EXPECT_EQ(window->dw_2.RowCount(), 1);
    receipt(); // the next one is free
    EXPECT_EQ(count("qp_jhdmain"), 2);
    Desk::press(window->dw_1, Qt::Key_PageDown);
    Desk::type(window->dw_1, "1");
    Desk::press(window->dw_1, Qt::Key_PageUp); // who pages through them doesn't get stuck there
    EXPECT_EQ(window->dw_1.GetRow(), 1);

    for (const char* const exempt : {"a1", "wf"}) {
        execute("update sys_setting set value = ? where name = 'override_user'", {exempt});
        Close(*window);
        openAgain();
        Desk::press(window->dw_1, Qt::Key_PageDown);
        tryAll();
        // The comparison gives 1 or 0 and stands for the expected number of modified lines: one
        // for the user who is named in the setting, none for others.
        EXPECT_EQ(window->dw_2.ModifiedCount(), exempt == g_ry_code.text());
    }
    retrieve();
}

TEST_F(PurchaseReceipts, NothingTypedIsLostOnTheWayToAnother) {
    receipt();
    receipt();
    Desk::enter(window->dw_2, 1, "sl", "4");
    // The question about unsaved changes has three answers in this test: 1 saves and goes on, 2
    // drops the changes and goes on, 3 stays where it is.
    Desk::answer(3); // stays
    Desk::press(window->dw_1, Qt::Key_PageDown);
    EXPECT_EQ(window->dw_2.GetItemDecimal(1, "sl"), 4);
    Desk::answer(1); // saved on the way
    Desk::press(window->dw_1, Qt::Key_PageDown);
    // Saved before the page is turned: 4 x 12.5 = 50.
    EXPECT_EQ(count("qp_jhdmain where jhd_id = 'JH2017010002' and zje = 50"), 1);
    EXPECT_EQ(window->dw_1.GetItemString(window->dw_1.GetRow(), "jhd_id").text(), "JH2017010001");
    Desk::enter(window->dw_2, 1, "sl", "7");
    Desk::answer(2); // given up
    Desk::press(*window, Qt::Key_F5);
    EXPECT_EQ(window->dw_2.GetItemDecimal(1, "sl"), 10);
}

TEST_F(PurchaseReceipts, ADeletedReceiptLeavesNothing) {
    receipt();
    receipt();
    Desk::answer(1);
    window->ue_deletedw1();
    EXPECT_EQ(row("qp_jhdmain", "jhd_id"), "JH2017010001");
    EXPECT_EQ(count("qp_jhdmx"), 1);
    // The older receipt takes the place of the deleted one, with its line and the empty one.
    EXPECT_EQ(window->dw_2.RowCount(), 2);
    Desk::clickCell(window->dw_2, 1, "sl");
    // Left in the editor, this would be refused as a number. Deleting the line must not fail over
    // a value that disappears with it.
    Desk::type(window->dw_2, "1.2.3"); // wrong, but it goes with the line
    Desk::answer(1);
    window->ue_deletedw2();
    EXPECT_EQ(row("qp_jhdmain", "zje"), "0");
}

// Wherever the cursor is
TEST_F(PurchaseReceipts, TheButtonDeletesTheReceipt) {
    receipt();
    Desk::clickCell(window->dw_2, 1, "sl");
    Desk::answer(1);
    // The cursor is in a line, yet the event is about the whole receipt, and the text of the box
    // says so. Its default button is the second, so Enter alone deletes nothing.
    window->TriggerEvent("ue_delete");
    EXPECT_EQ(Desk::lastBox().text, "真的要删除进货单 JH2017010001（宏达配件）和它的全部明细吗?");
    EXPECT_EQ(Desk::lastBox().defaultButton, 2);
    EXPECT_EQ(count("qp_jhdmain") + count("qp_jhdmx"), 0);
}

TEST_F(PurchaseReceipts, PaperShowsWhatIsStored) {
    begin();
    addLine("scp", "1000", "0.035");
    // What isn't stored isn't printed. With 2 the receipt stays unsaved and no preview opens; with
    // 1 it is saved first and then shown.
    Desk::answer(2);
    Desk::press(*window, Qt::Key_F8);
    EXPECT_EQ(count("qp_jhdmain"), 0);
    Desk::answer(1);
    Desk::inNextWindow([](Window& preview) {
        const auto& paper = *preview.findChildren<DataWindow*>().last();
        // The third decimal has to be on the paper, too, or quantity times price wouldn't give the
        // printed amount.
        EXPECT_EQ(paper.displayText(1, *paper.layout().find("dj")), "0.035");
    });
    Desk::press(*window, Qt::Key_F8);
}

TEST_F(PurchaseReceipts, OffersWhatIsInUse) {
    receipt();
    // Takes supplier and warehouse out of use. The warehouse without a name, which is inserted
    // next, mustn't be offered either, so both lists are empty.
    execute("update BA_qxqp_repair_gonghuoshang_info set tybj = 1");
    execute("update BA_qxqp_cangku_info set tybz = 1");
    execute("insert into BA_qxqp_cangku_info (mc) values ('')");
    retrieve();
    for (const char* const list : {"gys", "ck"}) {
        window->dw_1.refreshList(list);
        EXPECT_EQ(window->dw_1.child(list)->RowCount(), 0) << list;
    }
    // The receipt still shows the name, though the list doesn't have it any more.
    EXPECT_EQ(window->dw_1.displayText(1, *window->dw_1.layout().find("gys")), "宏达配件"); // as it was
    Desk::clickCell(window->dw_1, 1, "ck");
    Desk::type(window->dw_1, "东");
    Desk::answer(1);
    Desk::press(window->dw_1, Qt::Key_Tab);
    EXPECT_EQ(Desk::lastBox().text, "列表中没有“东”，内容没有改变。\n请先在“设置 - 仓库”中增加。");
}

// In a list of the header, where Backspace empties the field
TEST_F(PurchaseReceipts, DeleteIsForTheReceipt) {
    receipt();
    Desk::clickCell(window->dw_1, window->dw_1.GetRow(), "ck");
    // Escape closes the list and leaves the field as it is, so the Backspace that follows goes to
    // the field.
    Desk::press(*window, Qt::Key_Escape);
    Desk::press(*window, Qt::Key_Backspace);
    EXPECT_EQ(window->dw_1.GetItemString(1, "ck").text(), "");
    Desk::answer(1);
    Desk::press(*window, Qt::Key_Delete);
    EXPECT_EQ(count("qp_jhdmain"), 0);
}

TEST_F(PurchaseReceipts, SomeUsersFlagTheirsAndSeeNoOthers) {
    receipt();
    g_ry_code = "a1";
    // Called by hand because the user changes while the window is open. The receipts entered after
    // it carry the flag, and reading again leaves only those.
    window->ue_zbs();
    receipt();
    retrieve();
    EXPECT_EQ(row("qp_jhdmain", "jhd_id", "bz = '是'"), "JH2017010002");
    EXPECT_EQ(window->dw_1.RowCount(), 1);
}

TEST_F(PurchaseReceipts, OneIsFoundByItsNumber) {
    receipt();
    receipt();
    Desk::inNextWindow([](Window& finder) {
        auto& grid = *finder.findChild<u_dw*>();
        EXPECT_EQ(grid.RowCount(), 2);
        // Typed in small letters, while the stored number has capitals.
        Desk::type(static_cast<w_finder&>(finder).sle_1, "jh2017010001");
        ASSERT_EQ(grid.RowCount(), 1);
        Desk::doubleClickCell(grid, 1, "jhd_id");
    });
    Desk::press(*window, Qt::Key_F3);
    // The finder hands over the key in Message.StringParm, not the number by which the receipt was
    // looked for.
    EXPECT_EQ(Message.StringParm.text(), window->dw_1.GetItemString(window->dw_1.GetRow(), "yw_code").text());
    EXPECT_EQ(window->dw_1.GetItemString(window->dw_1.GetRow(), "jhd_id").text(), "JH2017010001");

    window->dw_1.limitRows({"第一张", "jhd_id = 'JH2017010001'"});
    const QWidget* const notice = window->dw_1.findChild<FilterNotice*>();
    // Stops here if there is no notice, since the loop below uses it. The notice lies on top of
    // the header and may cover none of the fields that are shown.
    ASSERT_TRUE(notice && window->dw_1.rect().contains(notice->geometry()));
    for (const LayoutObject& field : window->dw_1.layout().objects)
        EXPECT_FALSE(field.isShown() && notice->geometry().intersects(window->dw_1.cellRect(1, field.name)))
            << field.name.toStdString() << " is covered";
    Desk::inNextWindow([](Window& finder) { Desk::press(finder, Qt::Key_Escape); });
    Desk::press(*window, Qt::Key_F3);
    EXPECT_EQ(window->dw_1.RowCount(), 1) << "given up, it changes nothing";
}

// The header, its lines and what is deleted belong to one receipt, also after a new one was given up.
TEST_F(PurchaseReceipts, HeaderAndLinesStayTogether) {
    for (int i = 0; i < 3; ++i)
        receipt();
    Desk::press(window->dw_1, Qt::Key_PageDown);
    const auto number = [] { return window->dw_1.GetItemString(window->dw_1.GetRow(), "jhd_id").text().toStdString(); };
    // Compares the key in the header with that of the first line. The second part makes sure that
    // the header row is also scrolled into view, as a current row may lie outside of it.
    const auto isOneReceipt = [] {
        const long row = window->dw_1.GetRow();
        return window->dw_1.GetItemString(row, "yw_code").text() == window->dw_2.GetItemString(1, "yw_code").text() &&
               window->dw_1.cellRect(row, "gys").top() < window->dw_1.height();
    };
    const auto giveUp = [] {
        Desk::answer(1);
        window->ue_delete();
    };
    ASSERT_EQ(number(), "JH2017010002");

    Desk::press(*window, Qt::Key_Insert);
    giveUp();
    EXPECT_TRUE(isOneReceipt()) << number();

    Desk::press(*window, Qt::Key_Insert);
    Desk::press(window->dw_1, Qt::Key_PageUp);
    Desk::press(window->dw_1, Qt::Key_PageDown); // back to the new one
    // One line, the empty one. Lines of the receipt that was looked at in between would be more.
    EXPECT_EQ(window->dw_2.RowCount(), 1);

    Desk::enter(window->dw_2, 1, "sl", "7");
    giveUp();
    EXPECT_TRUE(isOneReceipt()) << number();
    EXPECT_EQ(window->dw_1.RowCount(), 3);
}

// Whoever types a new part ends in the next line, too; from an empty one he goes on to the stock.
TEST_F(PurchaseReceipts, TabGoesOnAsEnterDoes) {
    begin();
    const auto typeLine = [](std::initializer_list<const char*> cells) {
        for (const char* const text : cells) {
            Desk::type(*window, text);
            Desk::press(*window, Qt::Key_Tab);
        }
    };
    // One text for each field in the order of the cursor: 2 is the quantity and 3 the price, and
    // the two empty texts pass over the fields behind it. The tenth Tab begins the next line.
    typeLine({"新件", "N-1", "原厂", "轿车", "A-1", "个", "2", "3", "", ""});
    typeLine({"另件", "N-2", "原厂", "轿车", "A-1", "个", "1", "4", "", ""});
    EXPECT_EQ(window->dw_2.RowCount(), 3);
    // Ten times Tab in an empty line adds no further one.
    typeLine({"", "", "", "", "", "", "", "", "", ""});
    EXPECT_EQ(window->dw_2.RowCount(), 3);
    EXPECT_EQ(window->ii_win, 3);
    save();
    EXPECT_EQ(count("qp_jhdmx where pjbm in ('N-1', 'N-2')"), 2);
}

// Where the cursor waits for the next part, it waits again.
TEST_F(PurchaseReceipts, ShowWhatHasHappenedElsewhere) {
    for (int i = 0; i < 3; ++i)
        receipt();
    Open("w_list_xs");
    Window* const other = openWindow("w_list_xs");
    // Changes the tables while another window is in front. Coming back is what makes the window
    // read again; nothing else is pressed.
    const auto meanwhile = [&](const char* change) {
        Desk::activate(other);
        execute(change);
        Desk::activate(window);
        Desk::settle();
    };
    const auto number = [] { return window->dw_1.GetItemString(window->dw_1.GetRow(), "jhd_id").text().toStdString(); };
    const auto status = [] { return window->dw_1.GetItemString(window->dw_1.GetRow(), "zt").text().toStdString(); };
    meanwhile("update qp_jhdmain set zt = '挂账'");
    EXPECT_EQ(status(), "挂账");
    // Typed right after the return, without clicking anywhere: the cursor must still be in the
    // empty line. 125 + 6 = 131.
    addLine("jy", "2", "3");
    save();
    EXPECT_EQ(row("qp_jhdmain", "zje", "jhd_id = 'JH2017010003'"), "131");

    window->dw_1.limitRows({"挂账的", "zt = '挂账'"});
    // The current receipt no longer fits what was looked for, but it stays on screen with its new
    // status.
    meanwhile("update qp_jhdmain set zt = '付讫'");
    EXPECT_EQ(number() + " " + status(), "JH2017010003 付讫");
    EXPECT_EQ(window->dw_2.GetRow(), 3);
    Desk::enter(window->dw_2, 1, "cangwei", "A-1");
    // A change in the header while something is unsaved in a line. The header may be read again,
    // the shelf has to stay.
    meanwhile("update qp_jhdmain set ismodify = 0");
    EXPECT_EQ(window->dw_2.GetItemString(1, "cangwei").text(), "A-1") << "not saved yet";
    save();
    meanwhile("update qp_jhdmain set zt = '已入帐'");
    EXPECT_TRUE(window->dw_2.isEditProtected());
    // Two stored lines. The empty one for the next part disappears with the lock.
    EXPECT_EQ(window->dw_2.RowCount(), 2);
    meanwhile("delete from qp_jhdmain where jhd_id = 'JH2017010003'");
    EXPECT_EQ(number(), "JH2017010002");
    EXPECT_EQ(window->dw_2.RowCount(), 1);
}

// In however many warehouses it lies; of several, none is taken.
TEST_F(PurchaseReceipts, ALineIsThePartThatItsNameOrCodeSays) {
    // The same part a second time, which mustn't make it ambiguous. The two parts that follow
    // share a name and differ in code and model, so theirs is.
    part("0003", "机油", "JY", "客车");
    part("0004", "滤芯", "LX", "轿车");
    part("0005", "滤芯", "LX", "客车");
    part("", "螺丝", "LS", "轿车");
    begin();
    // Enters one field and returns code, name and model of the line. Each call begins with the
    // line that the one before has left.
    const auto becomes = [](const char* column, const char* text) {
        Desk::enter(window->dw_2, 1, column, text);
        QStringList line;
        for (const char* const field : {"pjbm", "pjmc", "by_1"})
            line << window->dw_2.GetItemString(1, field).text();
        return line.join(' ').toStdString();
    };
    EXPECT_EQ(becomes("pjmc", "刹车片"), "0001 刹车片 轿车");
    EXPECT_EQ(becomes("pjmc", "刹车油"), "0002 刹车油 轿车");
    EXPECT_EQ(becomes("pjbm", "0003"), "0003 机油 客车");
    // Two parts have this name. Code and model of the part before are emptied, as they would
    // belong to something else.
    EXPECT_EQ(becomes("pjmc", "滤芯"), " 滤芯 ");
    EXPECT_EQ(becomes("pjbm", "0004"), "0004 滤芯 轿车");
    EXPECT_EQ(becomes("pjbm", "0009"), "0009 滤芯 轿车"); // a new part
    // The line has the code of a new part, so a name that is in stock doesn't turn it into 0003.
    EXPECT_EQ(becomes("pjmc", "机油"), "0009 机油 轿车");
    EXPECT_EQ(becomes("pjbm", ""), " 机油 轿车");
    Desk::clickCell(window->dw_2, 1, "pjmc");
    Desk::type(*window, "lx");
    Desk::press(*window, Qt::Key_Return);
    EXPECT_EQ(window->dw_2.GetItemString(1, "pjmc").text(), "滤芯");

    // Codes are typed in either width.
    part("Ｌ－１", "轮胎", "LT", "轿车");
    execute("insert into ba_car_partinfo_list (配件编码) values ('Ｚ１')"); // never in stock
    // Typed in full width and found in half width; the next one goes the other way and differs in
    // case as well. The line takes the spelling under which the code is stored.
    EXPECT_EQ(becomes("pjbm", "０００３"), "0003 机油 客车");
    EXPECT_EQ(becomes("pjbm", "l-1"), "Ｌ－１ 轮胎 轿车");
    EXPECT_EQ(becomes("pjbm", "Z1"), "Ｚ１ 轮胎 轿车");
    // A code that is stored nowhere has no spelling to follow and becomes half width.
    EXPECT_EQ(becomes("pjbm", "ＮＥＷ１"), "NEW1 轮胎 轿车");
    Desk::clickCell(window->dw_2, 1, "pjbm");
    Desk::press(*window, Qt::Key_A, Qt::ControlModifier);
    Desk::type(*window, "０００");
    // Typed but not entered yet. The codes with 000 are 0001, 0002, 0003 twice, 0004 and 0005: six
    // rows.
    EXPECT_EQ(window->dw_6.RowCount(), 6) << "the stock list follows";
}

TEST_F(PurchaseReceipts, AMistypedLineGoesWithoutTheRightToDelete) {
    receipt();
    begin();
    addLine("scp", "1", "2");
    // Forbids the events whose names begin with ue_del. Removing a line that was never stored is
    // no deletion in this sense and still works.
    ScriptObject::mayRaise = [](const QString& event) { return !event.startsWith("ue_del"); };
    Desk::clickCell(window->dw_2, 1, "sl");
    Desk::answer(1);
    window->ue_removeline();
    EXPECT_EQ(window->dw_2.RowCount(), 1);
    Desk::answer(2); // given up
    Desk::press(window->dw_1, Qt::Key_PageUp);
    Desk::clickCell(window->dw_2, 1, "sl");
    Desk::answer(1);
    window->ue_removeline();
    // Set back before the expectations. It is static and would otherwise go on forbidding these
    // events.
    ScriptObject::mayRaise = nullptr;
    EXPECT_EQ(Desk::lastBox().text, "您没有使用这项功能的权限。");
    EXPECT_EQ(count("qp_jhdmx"), 1);
}

TEST_F(PurchaseReceipts, TheFinderShowsOnlyWhatItsUserMaySee) {
    receipt();
    g_ry_code = "a1";
    window->ue_zbs();
    retrieve();
    EXPECT_EQ(window->dw_2.RowCount(), 0); // the lines go with the last receipt
    Desk::inNextWindow([](Window& finder) {
        // The receipt was entered without the flag of this user, so the finder has nothing to
        // show, just as the window itself.
        EXPECT_EQ(finder.findChild<u_dw*>()->RowCount(), 0);
        Desk::press(finder, Qt::Key_Escape);
    });
    Desk::press(*window, Qt::Key_F3);
}

TEST_F(PurchaseReceipts, LinesKeepTheirHeightWhereverOneHasBeenMeanwhile) {
    Close(*window);
    Open("w_main");
    openAgain();
    const int height = window->dw_2.Height();
    for (int i = 0; i < 10; ++i) {
        Open("w_list_xs"); // in front of it
        // Each round opens the other window once more and comes back. A height that changed a
        // little each time would add up over ten rounds.
        Desk::activate(window);
    }
    EXPECT_EQ(window->dw_2.Height(), height);
}

TEST_F(PurchaseReceipts, TheCursorStaysWhenAllAreShownAgain) {
    receipt();
    receipt();
    window->dw_1.limitRows({"第一张", "jhd_id = 'JH2017010001'"});
    Desk::settle();
    Desk::enter(window->dw_2, 1, "cangwei", "A-1");
    Desk::clickCell(window->dw_2, 1, "sl");
    // Stays in the editor, unfinished, while the list of receipts is read again by the click
    // below.
    Desk::type(*window, "4");
    QWidget& showAll = *window->dw_1.findChild<FilterNotice*>()->findChild<QPushButton*>();
    const QWidget* const typedInto = QApplication::focusWidget();
    Fingers::click(showAll, showAll.rect().center());
    Desk::settle();
    EXPECT_EQ(window->dw_1.RowCount(), 2);
    EXPECT_EQ(window->dw_1.GetItemString(window->dw_1.GetRow(), "jhd_id").text(), "JH2017010001");
    EXPECT_EQ(QApplication::focusWidget(), typedInto);
    Desk::type(*window, "5");
    save();
    // The 5 continues the 4 that was typed before the click: the editor has kept its text and its
    // cursor.
    EXPECT_EQ(row("qp_jhdmx", "sl", "cangwei = 'A-1'"), "45");

    // Behind the date no field has an editor.
    window->dw_1.limitRows({"第一张", "jhd_id = 'JH2017010001'"});
    Desk::settle();
    Desk::clickCell(window->dw_1, 1, "zd_date");
    Desk::press(window->dw_1, Qt::Key_Tab);
    // Looked up again, as the notice belongs to the search that was set just now.
    QWidget& again = *window->dw_1.findChild<FilterNotice*>()->findChild<QPushButton*>();
    Fingers::click(again, again.rect().center());
    Desk::settle();
    EXPECT_EQ(QApplication::focusWidget(), &window->dw_1);
}

TEST_F(PurchaseReceipts, ANewOneThatIsDeletedLeavesTheOneShownBefore) {
    for (int i = 0; i < 4; ++i)
        receipt();
    Desk::press(window->dw_1, Qt::Key_PageDown);
    const auto number = [] { return window->dw_1.GetItemString(window->dw_1.GetRow(), "jhd_id").text().toStdString(); };
    const auto remove = [] {
        Desk::answer(1);
        window->ue_delete();
    };
    ASSERT_EQ(number(), "JH2017010003");
    // Insert once and then twice: one deletion is enough in both cases, so a second Insert doesn't
    // pile up another new receipt.
    for (int begun = 1; begun < 3; ++begun) {
        for (int i = 0; i < begun; ++i)
            Desk::press(*window, Qt::Key_Insert);
        Desk::enter(window->dw_2, 1, "sl", "7");
        remove();
        EXPECT_EQ(number(), "JH2017010003");
        EXPECT_EQ(window->dw_2.GetItemDecimal(1, "sl"), 10);
        EXPECT_EQ(window->dw_2.RowCount(), 2);
    }

    begin();
    addLine("scp", "1", "2");
    remove();
    EXPECT_EQ(number(), "JH2017010003");

    Desk::press(*window, Qt::Key_Insert);
    Desk::answer(1);
    // Even an empty new receipt answers to F8, but with a notice instead of a preview.
    Desk::press(*window, Qt::Key_F8);
    EXPECT_EQ(Desk::lastBox().text, "没有数据不能打印");
    remove();

    // What was found stays alone.
    window->dw_1.limitRows({"第二张", "jhd_id = 'JH2017010002'"});
    Desk::press(*window, Qt::Key_Insert);
    remove();
    EXPECT_EQ(number(), "JH2017010002");
    // The search for one receipt is still in force after the new one has come and gone.
    EXPECT_EQ(window->dw_1.RowCount(), 1);
}

// Otherwise the supplier that is chosen next would be another receipt's.
TEST_F(PurchaseReceipts, ANewOneWaitsWhateverIsLookedAtMeanwhile) {
    receipt();
    execute("update qp_jhdmain set gys = '三和'");
    Desk::press(*window, Qt::Key_Insert);
    Desk::press(*window, Qt::Key_F5);
    Desk::inNextWindow([](Window& finder) {
        // One row: the new receipt isn't stored and so isn't offered.
        EXPECT_EQ(finder.findChild<u_dw*>()->RowCount(), 1);
        Desk::press(finder, Qt::Key_Escape);
    });
    Desk::press(*window, Qt::Key_F3);
    for (int list = 0; list < 2; ++list)
        for (const int key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Return})
            Desk::press(*window, key);
    addLine("scp", "1", "2");
    save();
    Desk::press(window->dw_1, Qt::Key_PageDown);
    Desk::enter(window->dw_2, 1, "sl", "4");
    save();
    EXPECT_EQ(row("qp_jhdmain", "jhd_id zje", "gys = '宏达配件'"), "JH2017010002 2");
    // The older receipt keeps its supplier and gets just the changed quantity, 4 x 12.5 = 50; the
    // new one has its own supplier and 1 x 2 = 2.
    EXPECT_EQ(row("qp_jhdmain", "jhd_id zje", "gys = '三和'"), "JH2017010001 50");
}

// Wherever the user has been, the next part gets a line of its own.
TEST_F(PurchaseReceipts, TheNextPartReplacesNone) {
    receipt();
    receipt();
    order("D1");
    // Ways to lose the cursor from the empty line, run one after the other on the same data. After
    // each one a part is entered, and none of the existing lines may be overwritten by it.
    const std::pair<const char*, std::function<void()>> detours[] = {
        {"opened",
         [] {
             Close(*window);
             openAgain();
         }},
        {"nothing found",
         [] {
             Desk::inNextWindow([](Window& finder) { Desk::press(finder, Qt::Key_Escape); });
             Desk::press(*window, Qt::Key_F3);
         }},
        {"another receipt", [] { Desk::press(window->dw_1, Qt::Key_PageDown); }},
        {"order imported", import},
        {"line removed",
         [] {
             Desk::answer(1);
             window->ue_removeline();
         }},
        {"header corrected",
         [] {
             Desk::enter(window->dw_1, window->dw_1.GetRow(), "zd_date", "2017-01-02");
             save();
         }},
    };
    int added = 0;
    for (const auto& [name, go] : detours) {
        go();
        // Return leads to the lines, which are number 2. Four are enough for the fields of the
        // header; the limit keeps the loop from running on if the cursor never gets there.
        for (int field = 0; field < 4 && window->ii_win != 2; ++field)
            Desk::press(*window, Qt::Key_Return);
        addLine("jy", "3", "50");
        save();
        EXPECT_EQ(count("qp_jhdmx where pjbm = '0003' and sl = 3"), ++added) << name;
        // The original lines of the two receipts are counted in each round, so a replaced one
        // would be noticed where it happens.
        EXPECT_EQ(count("qp_jhdmx where pjbm = '0001' and sl = 10"), 2) << name;
    }
    EXPECT_EQ(count("qp_jhdmx where pjbm = '0002' and sl = 2"), 1) << "of the order";
    Desk::type(*window, "新件"); // saved before the line is at its end
    for (const auto& [column, text] : {std::pair("pjbm", "N-1"), {"cd", "原厂"}, {"sl", "1"}, {"dj", "5"}})
        Desk::enter(window->dw_2, window->dw_2.GetRow(), column, text);
    save();
    Desk::type(*window, "9");
    EXPECT_EQ(row("qp_jhdmx", "pjmc sl", "pjbm = 'N-1'"), "新件 1");
    // The 9 has begun a new line and hasn't gone into the one that was just saved.
    EXPECT_TRUE(window->dw_2.isNewRow(window->dw_2.GetRow()));
}

TEST_F(PurchaseReceipts, TheNextPartReplacesNoneThatCouldntBeSaved) {
    begin();
    save(); // without lines yet
    addLine("scp", "10", "12.50");
    Desk::failWrite("qp_jhdmx");
    Desk::answer(1);
    save();
    addLine("jy", "3", "50");
    save();
    EXPECT_EQ(row("qp_jhdmain", "zje"), "275");
}

TEST_F(PurchaseReceipts, APriceMayFollowTheSave) {
    int saved = 0;
    // The same two keys in either order: saving with the cursor already in the price, or saving
    // from the quantity and moving on afterwards. In both cases the 7 has to become the price of
    // the line with the 8.
    for (const auto& [first, second] : {std::pair(Qt::Key_Return, Qt::Key_F12), {Qt::Key_F12, Qt::Key_Return}}) {
        begin();
        Desk::type(*window, "scp");
        Desk::press(*window, Qt::Key_F7);
        Desk::press(*window, Qt::Key_Return);
        Desk::type(*window, "8");
        Desk::press(*window, first);
        Desk::press(*window, second);
        Desk::type(*window, "7");
        save();
        EXPECT_EQ(count("qp_jhdmx where pjbm = '0001' and sl = 8 and dj = 7"), ++saved);
        EXPECT_TRUE(window->dw_2.isNewRow(window->dw_2.GetRow())) << "the next part comes there";
    }
}

// Who gets one as a gift says so: 0.
TEST_F(PurchaseReceipts, APartWithoutAPriceIsntBookedUnasked) {
    begin();
    addLine("scp", "8", "0");
    addLine("jy", "3", "");
    addLine("scy", "2", "5");
    save();
    Desk::answer(2);
    Desk::press(*window, Qt::Key_F4);
    EXPECT_EQ(Desk::lastBox().text, "第 2 行没有进价，按 0 元入账吗?");
    EXPECT_EQ(window->dw_2.GetRow(), 2);
    Desk::type(*window, "50");
    save();
    // 3 x 50 and 2 x 5 make 160.
    pay("160");
    EXPECT_EQ(row("HY_qxqp_repair_ruzhang_main", "yfje bcje"), "160 160");
}

TEST_F(PurchaseReceipts, ALineOfWhichOnlyTheNameIsTypedIsntEmpty) {
    begin();
    Desk::type(*window, "新件");
    // The name is still in the editor when the event comes. It has to count as content, or the
    // second name would replace it.
    window->TriggerEvent("ue_insertdw2");
    Desk::type(*window, "另件");
    EXPECT_EQ(window->dw_2.GetItemString(1, "pjmc").text(), "新件");
    EXPECT_EQ(window->dw_2.GetRow(), 2);
}

// Though a long receipt goes on showing what was beside the deleted line
TEST_F(PurchaseReceipts, AfterADeletionTheNextPartReplacesNone) {
    receipt();
    for (int line = 0; line < 30; ++line)
        execute("insert into qp_jhdmx (yw_code, pjbm, pjmc, cd, sl, dj, je) "
                "select yw_code, '0002', '刹车油', '原厂', 1, 2, 2 from qp_jhdmain");
    retrieve();
    for (const bool isSaved : {true, false}) {
        Desk::clickCell(window->dw_2, 3, "pjmc");
        const long first = window->dw_2.firstRowOnPage();
        Desk::answer(1);
        window->ue_removeline();
        // The view doesn't jump although the cursor goes to the empty line at the far end, where
        // the next part is typed.
        EXPECT_EQ(window->dw_2.firstRowOnPage(), first);
        addLine("jy", "3", "50");
        if (isSaved)
            save();
    }
    save();
    EXPECT_EQ(count("qp_jhdmx where pjbm = '0002'"), 28);
    EXPECT_EQ(count("qp_jhdmx where pjbm = '0003'"), 2);
}

// Nor is anybody asked about it again.
TEST_F(PurchaseReceipts, WhatIsGivenUpIsStoredInNone) {
    receipt();
    for (const int key : {Qt::Key_F5, Qt::Key_F3}) {
        begin();
        addLine("jy", "3", "50");
        Desk::clickCell(window->dw_2, 1, "sl");
        // An unfinished entry on top of the unsaved line. Both are given up with one answer.
        Desk::type(*window, "7");
        Desk::answer(2);
        if (key == Qt::Key_F3)
            Desk::inNextWindow([](Window& finder) { Desk::press(finder, Qt::Key_Escape); });
        Desk::press(*window, key);
        EXPECT_TRUE(window->dw_1.isNewRow(window->dw_1.GetRow())) << "it waits, empty";
        EXPECT_FALSE(window->dw_1.hasChanges() || window->dw_2.hasChanges());
    }
    // Only the line of the first receipt; neither round has stored anything.
    EXPECT_EQ(count("qp_jhdmx"), 1);
}

// As from a scanner, or while the program was busy
TEST_F(PurchaseReceipts, EachTextComesIntoItsField) {
    // From here on the keys are sent to the widgets directly, with one settle at the end, so each
    // one arrives before the window has come to rest after the one before.
    begin();
    Desk::clickCell(window->dw_2, 1, "pjbm");
    Fingers::text(window->dw_2, "0003");
    Fingers::key(window->dw_2, Qt::Key_F7, Qt::NoModifier, "");
    Fingers::key(window->dw_6, Qt::Key_Return, Qt::NoModifier, "\r"); // out of the stock
    for (const char* const text : {"90", "12.5"}) {
        Fingers::text(window->dw_2, text);
        Fingers::key(window->dw_2, Qt::Key_Return, Qt::NoModifier, "\r");
    }
    Desk::settle();
    EXPECT_EQ(window->dw_2.GetItemString(1, "pjbm").text(), "0003");
    EXPECT_EQ(window->dw_2.GetItemDecimal(1, "sl"), 90);
    EXPECT_EQ(window->dw_2.GetItemDecimal(1, "dj"), Decimal("12.5"));
}

TEST_F(PurchaseReceipts, WhatIsTypedWhileTheyAreSavedStays) {
    begin();
    addLine("scp", "10", "12.50");
    // Starts the save, and the name and the beginning of the code follow without waiting for it.
    Fingers::key(window->dw_2, Qt::Key_F12, Qt::NoModifier, "");
    Fingers::text(window->dw_2, "新件");
    Fingers::key(window->dw_2, Qt::Key_Return, Qt::NoModifier, "\r");
    Fingers::text(window->dw_2, "N-");
    Desk::settle();
    // Completes the N- that was typed before. This works only if the save has left the open editor
    // and its text alone.
    Desk::type(window->dw_2, "1");
    Desk::enter(window->dw_2, 2, "cd", "原厂");
    Desk::enter(window->dw_2, 2, "sl", "3");
    Desk::enter(window->dw_2, 2, "dj", "5");
    save();
    EXPECT_EQ(row("qp_jhdmx", "pjmc je", "pjbm = 'N-1'"), "新件 15");
    // 125 and 3 x 5 = 15: 140.
    EXPECT_EQ(row("qp_jhdmain", "zje"), "140");
}

// Its new date is outside of what was looked for, and a colleague has changed it.
TEST_F(PurchaseReceipts, WhatIsEnteredStaysOnScreenWhateverWasLookedFor) {
    receipt();
    receipt();
    const auto found = [] { return window->dw_1.RowCount(); };
    window->dw_1.limitRows({"第一张", "jhd_id = 'JH2017010001' and zd_date > 2017-01-05"});
    Desk::settle();
    Desk::press(*window, Qt::Key_F5);
    // The search is applied again by F5 and still gives the one receipt.
    EXPECT_EQ(found(), 1) << "it is still looked for";
    addLine("jy", "3", "50");
    Desk::enter(window->dw_1, 1, "zd_date", "2017-01-02");
    execute("update qp_jhdmain set ck = '前台'");
    Desk::answer(1);
    save();
    // The first save was refused because of the colleague's change. What was typed must still be
    // there after all receipts are shown again, although the new date no longer fits the search.
    window->dw_1.showAll();
    Desk::settle();
    save();
    // 125 + 3 x 50 = 275. The third line in the table belongs to the other receipt.
    EXPECT_EQ(row("qp_jhdmain", "zje zd_date", "jhd_id = 'JH2017010001'"), "275 2017-01-02 00:00:00");
    EXPECT_EQ(count("qp_jhdmx"), 3);
}

TEST_F(PurchaseReceipts, PreparingASearchLeavesWhatIsBeingEntered) {
    begin();
    const String supplier = window->dw_1.GetItemString(1, "gys");
    EXPECT_EQ(window->TriggerEvent("ue_prefind"), 1);
    EXPECT_EQ(window->dw_1.GetItemString(1, "gys"), supplier);
    // Still the new receipt that was begun, not one that was emptied for the search.
    EXPECT_TRUE(window->dw_1.isNewRow(1));
}

TEST_F(PurchaseReceipts, OneWithoutANumberIsFound) {
    receipt();
    receipt();
    execute("update qp_jhdmain set jhd_id = null, zd_date = null, gys = '三和' where jhd_id = 'JH2017010001'");
    Desk::inNextWindow([](Window& finder) {
        auto& w = static_cast<w_finder&>(finder);
        Desk::click(w.cb_5);
        // Without a date the receipt lies in no period, so the finder has to be asked for those
        // without one. The row is then found by its supplier, as there is no number.
        w.uo_1.date(Null); // of no day
        w.uo_2.date(Null);
        const long found = w.dw_1.Find("gys = '三和'", 1, w.dw_1.RowCount());
        Desk::doubleClickCell(w.dw_1, found, "gys");
    });
    Desk::press(*window, Qt::Key_F3);
    EXPECT_EQ(window->dw_1.GetItemString(window->dw_1.GetRow(), "gys").text(), "三和");
    // Its own line and the empty one, so the key has led to the right receipt.
    EXPECT_EQ(window->dw_2.RowCount(), 2);
}

// Another program has given it neither key, number nor status.
TEST_F(PurchaseReceipts, OneWithoutAKeyHasItsOwnLines) {
    receipt();
    order("D1");
    execute("insert into qp_jhdmain (yw_code, jhd_id, zd_date, gys, ck, zt) "
            "values ('', ' ', '2017-01-02', '宏达配件', '主仓库', '')");
    retrieve();
    const long row = window->dw_1.Find("yw_code = ''", 1, window->dw_1.RowCount());
    window->dw_1.ScrollToRow(row);
    Desk::settle();
    // An empty key must not bring up lines of others, so only the line to type into is there.
    EXPECT_EQ(window->dw_2.RowCount(), 1) << "the empty one";
    import();
    save();
    // The imported line is stored under the empty key, and the line of the other receipt keeps its
    // own.
    EXPECT_EQ(count("qp_jhdmx where yw_code = '' and pjbm = '0002'"), 1);
    EXPECT_EQ(count("qp_jhdmx where yw_code <> '' and pjbm = '0001'"), 1);
}

TEST_F(PurchaseReceipts, TakeTheNumberThatAColleagueHasGivenThem) {
    receipt();
    execute("update qp_jhdmain set jhd_id = null");
    retrieve();
    Desk::enter(window->dw_2, 1, "sl", "4");
    execute("update qp_jhdmain set jhd_id = 'JH2017010007'");
    Desk::answer(1); // nothing that the user has typed is outdone
    // The first save finds the header changed and only reports that. The second one stores the 4
    // under the colleague's number instead of giving a new one: 4 x 12.5 = 50.
    save();
    save();
    EXPECT_EQ(row("qp_jhdmain", "jhd_id zje"), "JH2017010007 50");
}

// By other programs, which need neither number nor date, nor the amounts of the lines.
TEST_F(PurchaseReceipts, WhatOthersHaveStoredIsSavedAndPaid) {
    // Five receipts as others leave them, each with something else left out. The last field is the
    // number that it must have once it has been saved or paid.
    const struct {
        Any number, date, total;
        const char* saved; // number
    } stored[] = {{Null, "2017-01-02", 128, "JH2016120001"},
                  {"", "2017-01-02", 128, "JH2016120001"},
                  {Null, Null, Null, "JH2016120001"},
                  {"R-7", Null, 128, "R-7"},
                  {"R-7", "2017-01-02", Null, "R-7"}};
    for (const auto& [number, date, total, saved] : stored)
        for (const bool isEdited : {true, false}) {
            SCOPED_TRACE(number.toString().text().toStdString() + " " + saved + (isEdited ? " edited" : ""));
            Office::open();
            prepare();
            execute("insert into qp_jhdmain (yw_code, jhd_id, zd_date, gys, ck, zje) "
                    "values ('20161231235959', ?, ?, '宏达配件', '主仓库', ?)",
                    {number, date, total});
            // The first line has no amount, so it counts 10 x 12.5 = 125. The second one has 3,
            // which stays although 1 x 5 would be 5. Together they are 128.
            execute("insert into qp_jhdmx (yw_code, pjbm, pjmc, cd, sl, dj, je) "
                    "values ('20161231235959', '0001', '刹车片', '原厂', 10, 12.5, null), "
                    "('20161231235959', '0002', '刹车油', '原厂', 1, 5, 3)");
            retrieve();
            // Row 0 asks for the sum below the lines and not for a line.
            EXPECT_EQ(window->dw_2.displayText(0, *window->dw_2.layout().find("sum_je")), "128.00");
            if (isEdited) {
                Desk::enter(window->dw_2, 2, "cangwei", "A-1");
                save();
                EXPECT_EQ(row("qp_jhdmain", "jhd_id"), saved);
            }
            pay("128");
            EXPECT_EQ(row("qp_jhdmain", "jhd_id zt"), std::string(saved) + " 付讫");
            EXPECT_EQ(row("HY_qxqp_repair_ruzhang_main", "yw_code zt"), std::string(saved) + " 已付清");
            // Counted from here, because the beeps of the earlier rounds are included.
            const int beeps = Desk::beeps();
            Desk::press(*window, Qt::Key_F4);
            EXPECT_EQ(Desk::beeps(), beeps + 5) << "it isn't paid again";
        }
}

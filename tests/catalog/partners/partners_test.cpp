/*
 * Drives the lists and cards of repair customers, retail customers and suppliers through simulated
 * clicks and typing, then checks the message boxes, the list and the database. A test opens a
 * list, registers what is to happen in the next window and presses a toolbar button; the card's
 * steps run before that call returns. Replies to message boxes are queued ahead of the action that
 * raises them and used up in that order. Other users are played by direct SQL, or by a zero timer
 * where their change has to arrive while a question is open. Date and areas are set before the
 * tests' own steps, so expected codes and tree positions can be written out.
 */
#include "tests/support/office.h"

#include "catalog/partners/w_customer_list.h"
#include "catalog/partners/w_partner_card.h"
#include "common/books/books.h"
#include "common/globals.h"
#include "common/rows.h"
#include "groundwork/dialogs/w_printtool.h"
#include "groundwork/dialogs/w_set_dwfilter.h"
#include "runtime/print/pages.h"
#include "runtime/values/clock.h"

#include "tests/support/books.h"
#include <QTimer>

namespace {
// Button numbers in a question. A plain message is acknowledged with a bare 1 instead, so that the
// two kinds of reply can be told apart in the tests.
constexpr int yes = 1, no = 2;

class PartnersTest : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        // Drawn codes contain the date: 5 March 2024 gives the 240305 in QXKH-240305-01-0001. With
        // the real date the expected codes would fail on the following day.
        Clock::setServer(QDateTime({2024, 3, 5}, {9, 0}));
        // The areas form a chain, 0001 above 0003 above 0002, with the lowest inserted before its
        // parent. The quote in O'1 would break a statement into which the code was pasted
        // unescaped.
        for (const auto& [code, name, parent] :
             {std::tuple("0001", "广州市", "0000"), std::tuple("0002", "天河区", "0003"), // its parent comes later
              std::tuple("0003", "番禺区", "0001"), std::tuple("O'1", "别处", "0000")})
            execute("insert into fb_qy (qy_code, qy_name, fatherid) values (?, ?, ?)", {code, name, parent});
    }

    // The cast is unchecked, so the type has to fit the window that the name opens. Supplier lists
    // are asked for as the base type w_partner_list; the default is for customer lists.
    template <class List = w_customer_list>
    static List& show(const QString& name) {
        Open(name);
        Desk::settle();
        return *static_cast<List*>(openWindow(name));
    }
    static void press(w_partner_list& list, const char* caption) {
        list.dw_toolbar.button(caption)->click();
        Desk::settle();
    }
    // Lets `steps` use the card that `open` opens.
    static void onCard(const std::function<void()>& open, const std::function<void(w_partner_card&)>& steps) {
        // Must be registered before open() is called, as the card appears during that call. Both
        // callables are held by reference, which is enough because the steps have run by the time
        // this returns.
        Desk::inNextWindow([&](Window& window) { steps(static_cast<w_partner_card&>(window)); });
        open();
    }
    // Saves and declines the print question, whose text also proves that the saving succeeded. If
    // another question comes first, the caller queues its answer beforehand: a yes queued there
    // goes to that question, and the no from here to the printing.
    static void save(w_partner_card& card) {
        Desk::answer(no); // not printed
        Desk::click(card.cb_save);
        EXPECT_EQ(Desk::lastBox().text, "数据保存成功，你确定要打印吗?");
    }
    // Queues one acknowledgement behind whatever the caller has queued and returns the text of the
    // last box. So a test can answer a question first and still get the refusal that follows it.
    static std::string refusal(w_partner_card& card) {
        Desk::answer(1);
        Desk::click(card.cb_save);
        return Desk::lastBox().text.toStdString();
    }
    static long area(const w_customer_list& list, const QString& code) { return list.tv_1.find(code); }
    static std::string text(const Any& value) { return value.toString().text().toStdString(); }
    // Reads the card's current row, so after a new customer or supplier is saved it returns the
    // values of the fresh record, not of the one just stored.
    static std::string item(const w_base_parent_input& card, const char* column) {
        return text(card.dw_1.at(card.dw_1.GetRow(), column));
    }
    // The code serves as the plate too, and the owner is 王五 for each of them. Tests that look for
    // debts by owner name depend on this: two customers added here are namesakes.
    static void addCustomer(const char* code, const char* area) {
        execute(
            "insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz, custarea) values (?, ?, '王五', ?)",
            {code, code, area});
    }
    static void addSupplier(const char* code, const char* name) {
        execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, ywy) values (?, ?, '王芳')",
                {code, name});
    }
};
const char* const repairList = "w_basic_customer_info_list_weihu";
const char* const repairTable = "BA_qxqp_repair_repaircustomer_info";
const char* const supplierList = "w_basic_gongyingshang_info_list_wh";
const char* const supplierTable = "BA_qxqp_repair_gonghuoshang_info";

// The number at the end of a code goes up with each saved card. The part before it, 01 here, is
// the operator's id, as the test with the long id shows.
TEST_F(PartnersTest, NewCustomersOfAnAreaGetCodesInTurn) {
    auto& list = show(repairList);
    // An area has to be selected first, since the add button refuses to open a card while the root
    // is selected.
    Desk::clickItem(list.tv_1, area(list, "0001"));
    onCard([&] { press(list, "增加"); },
           [](w_partner_card& card) {
               EXPECT_EQ(item(card, "customer_id"), "QXKH-240305-01-0001");
               EXPECT_EQ(refusal(card), "车牌号码不能为空,请输入车牌号码!");
               Desk::type(card, "粤A12345"); // the message left the cursor there
               EXPECT_EQ(refusal(card), "车主不能为空,请输入车主!");
               Desk::type(card, "  ");
               EXPECT_EQ(refusal(card), "车主不能为空,请输入车主!") << "blanks are no name";
               Desk::type(card, "王五");
               save(card);
               // A card for a new customer stays open after saving and goes on to the next one,
               // with the next number already drawn.
               EXPECT_EQ(item(card, "customer_id"), "QXKH-240305-01-0002");
               Desk::enter(card.dw_1, 1, "mc", "粤A12345");
               Desk::enter(card.dw_1, 1, "cz", "王五");
               // Plate and owner are both those of the customer just saved, and this pair may
               // exist once. The message names the plate alone.
               EXPECT_EQ(refusal(card), "该粤A12345已存在，不允许出现多个。");
               Desk::type(card, "粤A12346"); // the cursor is there
               Desk::press(card, Qt::Key_Tab);
               EXPECT_EQ(item(card, "mc"), "粤A12346");
               // Something has been typed since the last save, so leaving raises a question. No
               // drops the second customer.
               Desk::answer(no);
               Desk::click(card.cb_exit);
           });
    EXPECT_EQ(text(value("select mc + cz + custarea + 录入人 + shares from BA_qxqp_repair_repaircustomer_info")),
              "粤A12345王五0001王芳2");
    // One row, as the second customer was abandoned before he was saved.
    EXPECT_EQ(list.dw_main.RowCount(), 1);
}

TEST_F(PartnersTest, ACodeUsedMeanwhileIsDrawnAnew) {
    onCard(
        [] {
            // With NEW the second member is the area the customer is to belong to; with MODI it is
            // the code of the record to be changed.
            OpenWithParm("w_basic_customer_info_list_weihu_add", str_bw_open{"NEW", "0001", "", nullptr});
        },
        [](w_partner_card& card) {
            Desk::enter(card.dw_1, 1, "mc", "粤B1");
            Desk::enter(card.dw_1, 1, "cz", "赵六");
            addCustomer("QXKH-240305-01-0001", "0001"); // by somebody else, so it doesn't count in the series
            addCustomer("QXKH-240305-01-0002", "0001");
            save(card);
            // The card drew 0001 when it opened. By the time of saving, 0001 and 0002 are taken,
            // so the record is stored as 0003 and the blank card after it shows 0004.
            EXPECT_EQ(item(card, "customer_id"), "QXKH-240305-01-0004");
            Desk::click(card.cb_exit); // nothing typed, nothing asked
        });
    EXPECT_EQ(text(value("select customer_id from BA_qxqp_repair_repaircustomer_info where mc = '粤B1'")),
              "QXKH-240305-01-0003");
}

TEST_F(PartnersTest, WhatIsTypedStaysWhenAColleagueChangesAnotherField) {
    for (const char* code : {"K1", "K2", "K3"})
        addCustomer(code, "0001");
    onCard(
        [] {
            OpenWithParm("w_basic_customer_info_list_weihu_add", str_bw_open{"MODI", "K2", "", nullptr});
        },
        [](w_partner_card& card) {
            Desk::enter(card.dw_1, 1, "phone", "13800000000");
            execute("update BA_qxqp_repair_repaircustomer_info set address = '天河' where customer_id = 'K2'");
            // The row has changed since the card read it, so the first save is refused even though
            // the two users touched different fields. The phone number stays in the card, and the
            // second save stores it without overwriting the new address.
            EXPECT_TRUE(refusal(card).starts_with("保存数据错误!"));
            save(card);
        });
    EXPECT_EQ(row(repairTable, "phone address", "customer_id = 'K2'"), "13800000000 天河");
}

TEST_F(PartnersTest, TheNewestCustomersStayInFrontAfterACard) {
    for (const char* const code : {"K1", "K2", "K3"})
        addCustomer(code, "0001");
    auto& list = show(repairList);
    // The first click sorts upwards, the second downwards, which puts K3 in row 1.
    for (int click = 0; click < 2; ++click) // downwards
        Desk::clickHeading(list.dw_main, "row");
    // A different number in each round gives each save something to write. Two rounds also show
    // that the order isn't turned round by coming back from a card.
    for (const char* const telephone : {"138", "139"}) {
        onCard([&] { press(list, "修改"); },
               [&](w_partner_card& card) {
                   Desk::enter(card.dw_1, 1, "phone", telephone);
                   save(card);
               });
        EXPECT_EQ(text(list.dw_main.GetItemString(1, "customer_id")), "K3");
        EXPECT_EQ(text(list.dw_main.GetItemString(3, "customer_id")), "K1");
    }
}

TEST_F(PartnersTest, CodesOfLongOperatorIdsAreNotCut) {
    gs_operid = "guangzhou-07";
    // Asking for a code doesn't use it up. The card opened below draws 0001 once more and stores
    // it, and so shows 0002 afterwards.
    EXPECT_EQ(text(Partners::suppliers.nextCode()), "GYSH-240305-guangzhou-07-0001");
    onCard(
        [] {
            OpenWithParm("w_basic_gongyingshang_info_list_add", str_bw_open{"NEW", "", "", nullptr});
        },
        [](w_partner_card& card) {
            Desk::enter(card.dw_1, 1, "gys_name", "宏达配件");
            save(card);
            EXPECT_EQ(item(card, "gys_type"), "GYSH-240305-guangzhou-07-0002");
        });
}

TEST_F(PartnersTest, RetailCardsCanOnlyBeLookedAtWhenBrowsing) {
    execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values ('L1', '小吴汽修店')");
    auto& list = show("w_basic_lingshou_customer_list_weihu");
    // A double click opens the card for reading: the save button is hidden, and the x typed into
    // the name has no effect.
    onCard([&] { Desk::doubleClickCell(list.dw_main, 1, "cz"); },
           [](w_partner_card& card) {
               EXPECT_FALSE(card.cb_save.Visible());
               Desk::clickCell(card.dw_1, 1, "cz");
               Desk::type(card, "x");
               Desk::press(card.dw_1, Qt::Key_Tab);
               EXPECT_EQ(item(card, "cz"), "小吴汽修店");
               // The preview opens while the print button is being clicked, so its check has to be
               // registered before the click.
               Desk::inNextWindow([](Window& preview) {
                   EXPECT_TRUE(Pages(static_cast<w_printtool&>(preview).dw_report).text(1).contains("小吴汽修店"));
               });
               Desk::click(card.cb_print);
               // This event makes the open card editable. The name typed afterwards is accepted
               // and the save button appears.
               card.dw_1.TriggerEvent("ue_edit"); // by a script
               Desk::clickCell(card.dw_1, 1, "custattach");
               Desk::clickCell(card.dw_1, 1, "cz");
               Desk::type(card, "吴");
               Desk::answer(1);
               // The check returns -1 when a required field is empty, here the salesperson. What
               // was typed is kept, so the user needs to fill in just what is missing.
               EXPECT_EQ(card.ue_check_save(), -1);
               EXPECT_EQ(Desk::lastBox().text, "业务员不能为空,请输入业务员!");
               EXPECT_EQ(item(card, "cz"), "吴");
               EXPECT_TRUE(card.cb_save.Visible());
               Desk::answer(no);
               Desk::click(card.cb_exit);
           });
    onCard([&] { press(list, "修改"); },
           [](w_partner_card& card) {
               Desk::type(card, "大吴汽修店");
               EXPECT_EQ(refusal(card), "业务员不能为空,请输入业务员!");
               card.dw_1.SetItem(1, "custattach", "林晓敏");
               save(card);
               // A card that was opened to change a record closes after saving, unlike one for a
               // new customer, which goes on to the next.
               EXPECT_TRUE(card.isClosed());
           });
    EXPECT_EQ(text(list.dw_main.GetItemString(1, "cz")), "大吴汽修店");
}

TEST_F(PartnersTest, SuppliersAreKeptApartByName) {
    addSupplier("G1", "宏达配件");
    auto& list = show<w_partner_list>(supplierList);
    onCard([&] { press(list, "增加"); },
           [](w_partner_card& card) {
               EXPECT_EQ(item(card, "gys_type"), "GYSH-240305-01-0001");
               Desk::type(card, "宏达配件");
               // The first letters of the name in pinyin, Hong Da Pei Jian, are filled in while
               // the name is being typed.
               EXPECT_EQ(item(card, "pycode"), "HDPJ");
               Desk::answer(1);
               // Leaving the field is enough to have the name compared with those of the other
               // suppliers; the save button isn't needed for it.
               Desk::press(card, Qt::Key_Tab);
               EXPECT_EQ(Desk::lastBox().text, "该宏达配件已存在，不允许出现多个。");
               // The refusal resets nothing: the drawn code and the salesperson, who was filled in
               // without typing, are still there.
               EXPECT_EQ(item(card, "gys_type") + item(card, "ywy"), "GYSH-240305-01-0001王芳");
               // The cursor is still behind the refused name, so this one character turns it into
               // 宏达配件2, which is free.
               Desk::type(card, "2");
               save(card);
           });
    EXPECT_EQ(text(list.dw_main.GetItemString(2, "gys_name")), "宏达配件2");

    Desk::clickCell(list.dw_main, 1, "gys_name");
    onCard([&] { press(list, "修改"); },
           [](w_partner_card& card) {
               Desk::enter(card.dw_1, 1, "gys_name", "宏达");
               // Going to another name and back ends at the name under which this very record is
               // stored. That mustn't count as a duplicate, or the remark below could not be
               // saved.
               Desk::enter(card.dw_1, 1, "gys_name", "宏达配件"); // its own
               Desk::enter(card.dw_1, 1, "bz", "月结");
               save(card);
           });
    EXPECT_EQ(text(list.dw_main.GetItemString(1, "bz")), "月结");
}

TEST_F(PartnersTest, WhoeverFollowsADeletedSupplierIsCurrent) {
    for (const char* const code : {"G1", "G2", "G3"})
        addSupplier(code, code);
    auto& list = show<w_partner_list>(supplierList);
    const auto current = [&] { return list.dw_main.GetItemString(list.dw_main.GetRow(), "gys_type"); };
    list.dw_main.SetRow(2);
    // Read from the list rather than written out, so the test doesn't depend on the order in which
    // suppliers are shown. The deletion moves this one from row 3 to row 2.
    const String next = list.dw_main.GetItemString(3, "gys_type");
    Desk::answer(yes);
    press(list, "删除");
    EXPECT_EQ(current(), next);

    // One supplier is left in the list after this, but the current one is gone. The button then
    // has to ask for a choice and mustn't take the remaining row instead.
    execute("delete from BA_qxqp_repair_gonghuoshang_info where gys_type = ?", {next}); // by a colleague
    list.dw_main.Retrieve();
    Desk::answer(1);
    press(list, "删除");
    EXPECT_EQ(Desk::lastBox().text, "请先选择一行。");
}

TEST_F(PartnersTest, SuppliersLeaveWhenNothingNeedsThem) {
    addSupplier("G1", "宏达配件");
    auto& list = show<w_partner_list>(supplierList);
    // Presses delete, expects the supplier to be still in the table and returns the final message.
    // A reply queued before the call goes to the question that comes ahead of that message.
    const auto refused = [&] {
        Desk::answer(1);
        press(list, "删除");
        EXPECT_EQ(count(supplierTable), 1);
        return Desk::lastBox().text.toStdString();
    };
    execute("insert into HY_qxqp_repair_ruzhang_main (gys_code, zt) values ('G1', '挂账')");
    EXPECT_EQ(refused(), "该供货商编码已经产生了账务信息，并且没有平账，不能删除该供货商资料");
    // The unpaid entry from above is still there, yet the message is now about goods received, so
    // that check comes before the one for open accounts.
    execute("insert into Hy_qm_rk_storage_main (cus_code) values ('G1')");
    EXPECT_EQ(refused(), "该供货商已有入库记录不能删除供货商资料");
    // A check whose query fails mustn't be read as having found nothing. Without this table the
    // deletion has to stop with an error.
    execute("drop table Hy_qm_cg_order_main");
    EXPECT_TRUE(refused().starts_with("数据删除失败\r\n"));
    execute("create table Hy_qm_cg_order_main (cus_code text)");
    execute("delete from Hy_qm_rk_storage_main where cus_code = 'G1'");
    // A settled entry no longer holds the supplier, so from here on the question appears.
    execute("update HY_qxqp_repair_ruzhang_main set zt = '已付清'");

    Desk::answer(no);
    press(list, "删除");
    EXPECT_EQ(count(supplierTable), 1);
    Desk::failWrite(supplierTable);
    // Yes is for the question; the acknowledgement that refused() adds is for the error after it.
    Desk::answer(yes);
    EXPECT_TRUE(refused().starts_with("数据删除失败\r\n"));
    // The failed deletion is undone in the list as well, or the user would take the supplier for
    // deleted while the table still has him.
    EXPECT_EQ(list.dw_main.RowCount(), 1);
    Desk::answer(yes);
    press(list, "删除");
    EXPECT_EQ(count(supplierTable), 0);
    EXPECT_EQ(list.dw_main.RowCount(), 0);
    Desk::answer(1);
    press(list, "删除");
    EXPECT_EQ(Desk::lastBox().text, "没有数据不能删除");
}

// No button does, but the list's own event by its name.
TEST_F(PartnersTest, ASupplierThatAScriptHasDeletedGoesWithTheSave) {
    // One way in which the save event can end: the caption and text of its last box, what is done
    // to the list beforehand, and how many suppliers remain in the table. G1 and G2 are there at
    // the start, so 1 means that the deletion of G1 was written and 2 that nothing was.
    struct Case {
        const char* caption;
        const char* text;
        std::function<void(DataWindow&)> prepare;
        int left;
    };
    const Case cases[] = {
        {"提示", "数据保存成功!", [](DataWindow&) {}, 1},
        {"注意", "有重复数据.", [](DataWindow& dw) { dw.SetItem(dw.InsertRow(0), "gys_type", "G2"); }, 2},
        {"提示", "供应商名称不允许为空！", [](DataWindow& dw) { dw.SetItem(1, "gys_name", ""); }, 2},
        {"温馨提示", "该供货商编码已经产生了账务信息，并且没有平账，不能删除该供货商资料",
         [](DataWindow&) { execute("insert into HY_qxqp_repair_ruzhang_main (gys_code, zt) values ('G1', '挂账')"); },
         2},
        {"警告!", "数据保存失败！\r\n有可能是输入的记录重复，请检查！",
         [](DataWindow&) {
             // A failed write brings up two boxes. This prepares the failure and the reply to the
             // first; the loop queues the reply to the second.
             Desk::failWrite(supplierTable);
             Desk::answer(1); // what the database said
         },
         2},
        {"提示", "您没有使用这项功能的权限。",
         [](DataWindow&) { ScriptObject::mayRaise = [](const QString& event) { return event != "ue_del"; }; }, 2},
    };
    for (const auto& [caption, text, prepare, left] : cases) {
        SCOPED_TRACE(text);
        execute("delete from BA_qxqp_repair_gonghuoshang_info");
        execute("delete from HY_qxqp_repair_ruzhang_main");
        addSupplier("G1", "宏达配件");
        addSupplier("G2", "东方");
        auto& list = show<w_partner_list>(supplierList);
        // The event returns 1 here and in the failing cases alike, so its result says nothing
        // about success. The tests have to look at the box and the table.
        EXPECT_EQ(list.TriggerEvent("ue_save"), 1); // nothing waits, nothing is said
        // Removes the row from the list; the table keeps it until the save event writes the
        // change. The checks on a deletion therefore have to be made during that save too.
        list.dw_main.DeleteRow(findRow(list.dw_main, "gys_type", "G1"));
        // Runs after the deletion, so row 1 in these steps is G2, the only supplier left in the
        // list.
        prepare(list.dw_main);
        Desk::answer(1);
        EXPECT_EQ(list.TriggerEvent("ue_save"), 1);
        EXPECT_EQ(Desk::lastBox().caption, caption);
        EXPECT_EQ(Desk::lastBox().text, text);
        EXPECT_EQ(count(supplierTable), left);
        // The last case forbids ue_del but permits ue_save, and the save is refused nevertheless
        // because it carries a deletion. The hook is shared by all script objects and has to be
        // cleared, or it would stay in force beyond this case.
        ScriptObject::mayRaise = nullptr;
        Close(list);
    }
}

// Neither before the question nor while it waits
TEST_F(PartnersTest, NobodyLeavesWhomAColleagueHasJustChanged) {
    addSupplier("K1", "东方");
    addCustomer("K1", "0001");
    for (const auto& [name, table, column] :
         {std::tuple(supplierList, supplierTable, "gys_name"), std::tuple(repairList, repairTable, "cz")}) {
        auto& list = show<w_partner_list>(name);
        const auto rename = [&](const char* now) {
            execute(QString("update %1 set %2 = ?").arg(table, column), {now});
        };
        // Tries to delete and expects the notice that somebody else has changed the record. The
        // returned name is read from the list afterwards, which shows that the list has fetched
        // the new version.
        const auto remove = [&] {
            Desk::answer(yes);
            Desk::answer(1);
            press(list, "删除");
            EXPECT_TRUE(Desk::lastBox().text.contains("其他用户刚刚修改"));
            EXPECT_EQ(count(table), 1);
            return text(list.dw_main.GetItemString(1, column));
        };
        rename("南方汽配");
        EXPECT_EQ(remove(), "南方汽配");
        // The timer can't fire before events are processed again, which happens while the question
        // is open. So the change falls between the first check and the deletion, and the record
        // has to be compared once more after the yes.
        QTimer::singleShot(0, [&] { rename("西方"); });
        EXPECT_EQ(remove(), "西方");
        // The list now holds the current version and nobody interferes, so the same reply leads to
        // the deletion.
        Desk::answer(yes);
        press(list, "删除");
        EXPECT_EQ(count(table), 0);
    }
}

TEST_F(PartnersTest, ARenamedSupplierKeepsWhatWasBookedBeforeHeHadACard) {
    // Booked under the name alone, without a supplier code. Once the supplier is renamed, nothing
    // would connect him with this entry unless the save wrote his code into it.
    execute("insert into HY_qxqp_repair_ruzhang_main (gys_name, zt, yfje) values ('宏达配件', '挂账', 5)");
    balanceBooks();
    addSupplier("G1", "宏达配件");
    auto& list = show<w_partner_list>(supplierList);
    onCard([&] { press(list, "修改"); },
           [](w_partner_card& card) {
               Desk::enter(card.dw_1, 1, "gys_name", "宏达");
               save(card);
           });
    EXPECT_EQ(row("HY_qxqp_repair_ruzhang_main", "gys_code"), "G1");
    // The balance of 5 has moved along with the entry, so the books and the entries still tell the
    // same story.
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "gys_code yfye"), "G1 5");
    // The entry is still open and is now found by his code, so it holds him under the new name as
    // well.
    Desk::answer(1);
    press(list, "删除");
    EXPECT_TRUE(Desk::lastBox().text.contains("没有平账"));
}

// Also under the name that he takes, where his opening amount counts once.
TEST_F(PartnersTest, ASupplierTakesOverWhatHisNewNameOwes) {
    // The first entry belongs to G1 under his old name. The second has no code and already bears
    // the name he is about to take.
    for (const auto& [code, name, owed] : {std::tuple("G1", "宏达配件", 5), {"", "宏达", 70}})
        execute("insert into HY_qxqp_repair_ruzhang_main (gys_code, gys_name, zt, yfje, bcje, yfyh) "
                "values (?, ?, '挂账', ?, 0, 0)",
                {code, name, owed});
    balanceBooks();
    addSupplier("G1", "宏达配件");
    execute("update BA_qxqp_repair_gonghuoshang_info set qc = 1000");
    // Orders in both states are to be renamed, whether or not the goods have come in.
    for (const char* const state : {"未进货", "已进货"})
        execute("insert into qp_jhddmain (yw_code, gys, zt) values (?, '宏达配件', ?)", {state, state});
    execute("insert into ba_car_partinfo_list (配件编码, 供应商) values ('0001', '宏达配件')");
    execute("insert into qp_jhdmain (yw_code, gys, zt) values ('1', '宏达配件', '挂账')");
    onCard([&] { press(show<w_partner_list>(supplierList), "修改"); },
           [](w_partner_card& card) {
               // The blanks around the name are typed on purpose. The checks below look for 宏达
               // without them, so the card has to trim what it stores.
               Desk::enter(card.dw_1, 1, "gys_name", " 宏达 ");
               save(card);
           });
    DataStore ledger("dw_car_repair_wtd_cw_main");
    ledger.SetTransObject(sqlca);
    // One row for both names: the opening 1000, his own 5 and the 70 under the new name add up to
    // 1075. Counting the opening amount under either name would give 2075.
    ASSERT_EQ(ledger.Retrieve("%", "%"), 1);
    EXPECT_EQ(text(ledger.at(1, "gys_name")) + " " + text(ledger.at(1, "qmye")), "宏达 1075");
    EXPECT_EQ(count("qp_jhddmain where gys = '宏达'"), 2);
    EXPECT_EQ(row("ba_car_partinfo_list", "供应商"), "宏达");
    EXPECT_EQ(row("qp_jhdmain", "gys"), "宏达") << "it may be taken off the books, and paid again";
    expectBooksAgree();

    // With the entries paid, the opening amount of 1000 doesn't forbid the deletion. The question
    // does name it, though, and has no as its default button.
    execute("update HY_qxqp_repair_ruzhang_main set zt = '已付清', bcje = yfje");
    execute("delete from qp_jhddmain where 1 = 1");
    balanceBooks();
    Desk::answer(no);
    press(show<w_partner_list>(supplierList), "删除");
    EXPECT_TRUE(Desk::lastBox().text.contains("1,000.00")) << Desk::lastBox().text.toStdString();
    EXPECT_EQ(Desk::lastBox().defaultButton, no);
}

TEST_F(PartnersTest, CustomersLeaveWhenTheyOweNothing) {
    addCustomer("K1", "0001");
    auto& list = show(repairList);
    // An amount of 5 is due and none of it received. That holds the customer under either status,
    // even 付讫, which says that he has paid.
    for (const auto& [status, open] : {std::pair("已付部分款", 5), std::pair("付讫", 5)}) {
        execute("delete from HY_qxqp_repair_jiesuan_main where 1 = 1");
        execute("insert into HY_qxqp_repair_jiesuan_main (khcode, by_1, ysje) values ('K1', ?, ?)",
                {status, Decimal(open)});
        Desk::answer(1);
        press(list, "删除");
        EXPECT_EQ(Desk::lastBox().caption, "温馨提示");
    }
    // With the whole amount received, the deletion gets as far as its question. The posting that
    // arrives meanwhile has to be noticed after the yes, so the debts are checked a second time.
    execute("update HY_qxqp_repair_jiesuan_main set bcsk = ysje");
    // While the user reads the question, somebody posts a repair.
    QTimer::singleShot(0, [] { execute("update HY_qxqp_repair_jiesuan_main set by_1 = '挂账'"); });
    Desk::answer(yes);
    Desk::answer(1);
    list.ue_del();
    EXPECT_EQ(Desk::lastBox().caption, "温馨提示");
    EXPECT_EQ(count(repairTable), 1);
    execute("update HY_qxqp_repair_jiesuan_main set by_1 = '已付清'");
    Desk::answer(yes);
    press(list, "删除");
    EXPECT_EQ(count(repairTable), 0);
    // The other two customer lists offer no delete button at all, so a repair customer can be
    // deleted from the one list above alone.
    for (const char* other : {"w_basic_customer_saleinfo_list_weihu", "w_basic_lingshou_customer_list_weihu"})
        EXPECT_FALSE(show(other).dw_toolbar.button("删除"));
}

// Whose draft waits can't leave, nor who is owed for under his name alone.
TEST_F(PartnersTest, PartnersStayWhileSomethingWaitsForThem) {
    // Each text in waiting is the rest of an insert statement and starts with the table's name,
    // which the loop cuts off again to empty that table.
    const struct {
        const char *list, *table;
        std::vector<const char*> waiting;
    } kinds[] = {
        {repairList,
         repairTable,
         {"HY_qxqp_cw_ys_jsd (po_no, kh_code) values ('1', 'K1')",
          "HY_qxqp_cw_custom_ys (po_no, kh_code) values ('1', 'K1')",
          "HY_qxqp_cw_custom_fy (yw_code, kh_code, by_5) values ('1', 'K1', null)",
          "Car_daiban_baoxian_info_list (业务编号, 客户编码) values ('1', 'K1')",
          "HY_qxqp_qipei_XS_outstore_main (yw_code, khcode) values ('1', 'K1')",
          "HY_qxqp_qipei_XS_tuihuo_main (yw_code, khcode) values ('1', 'K1')",
          "HY_qxqp_qipei_XS_outstore_main (yw_code, khmc) values ('1', '王五')",
          "HY_qxqp_wtd_repair_main (yw_code, cz, djzt, jsfs) values ('1', '王五', '完工未结算', '未付款')",
          "HY_qxqp_wtd_repair_main (yw_code, cz, djzt, jsfs, zje) values ('1', '王五', '完工已结算', '未付款', 5)",
          "HY_qxqp_repair_jiesuan_main (kh, by_1, ysje) values ('王五', '挂账', 5)"}},
        {supplierList,
         supplierTable,
         {"HY_qxqp_cw_yf_jsd (po_no, gys_code) values ('1', 'K1')",
          "HY_qxqp_cw_business_yf (po_no, gys_code) values ('1', 'K1')",
          "HY_qxqp_cw_business_fy (yw_code, gys_code) values ('1', 'K1')",
          "HY_qxqp_qipei_JH_Stock_main (yw_code, gys_code) values ('1', 'K1')",
          "HY_qxqp_qipei_JH_Cancel_main (yw_code, gys_code) values ('1', 'K1')",
          "qp_jhdmain (yw_code, gys) values ('1', '王五')",
          "HY_qxqp_repair_ruzhang_main (gys_name, zt, yfje) values ('王五', '挂账', 5)"}},
    };
    addCustomer("K1", "0001");
    addSupplier("K1", "王五");
    for (const auto& [name, table, waiting] : kinds) {
        auto& list = show<w_partner_list>(name);
        for (const char* const row : waiting) {
            execute(QString("insert into ") + row);
            Desk::answer(1);
            press(list, "删除");
            EXPECT_TRUE(Desk::lastBox().text.contains("不能删除")) << row;
            // Takes the part up to the first blank as the table and empties it. Each row is thus
            // tested alone, and a refusal can't come from the one before.
            execute(QString("delete from ") + QString(row).section(' ', 0, 0));
        }
        // A customer's debt under the name 王五. It must not hold the supplier of the same name,
        // since it belongs to the other side of the books.
        execute("insert into HY_qxqp_repair_jiesuan_main (kh, by_1, ysje) values ('王五', '挂账', 5)");
        // Wrapped in a QByteArray to compare the characters; two plain pointers would be compared
        // by address.
        if (table == QByteArray(repairTable)) {
            addCustomer("K2", "0001"); // 王五, too, who keeps it
            execute("insert into HY_qxqp_wtd_repair_main (yw_code, cz, djzt) values ('1', '王五', '完工未结算')");
        }
        // K2 was added behind the list's back. The list is read again and K1 made current by his
        // code, as the button deletes whichever row is current.
        list.dw_main.Retrieve();
        list.dw_main.ScrollToRow(
            findRow(list.dw_main, list.dw_main.definition()->column("gys_type") ? "gys_type" : "customer_id", "K1"));
        Desk::answer(yes);
        press(list, "删除");
        // Looks for the first row alone, which is K1's. In the customer table K2 is meant to stay,
        // so a count of the whole table would not be 0.
        EXPECT_EQ(count(QString(table) + " where xh = 1"), 0);
    }
}

// What a repair still in the workshop, paid in any way, or free of charge, says keeps nobody.
TEST_F(PartnersTest, ARepairThatIsPaidKeepsNobody) {
    addCustomer("K1", "0001");
    // Two of the payments end in a blank, as a stored value may, and have to be recognised as paid
    // all the same. Repair 7 says unpaid, but its total is 0.
    for (const auto& [number, state, payment, total] : {std::tuple("1", "未结算", "未付款", 5),
                                                        {"2", "完工未结算", "已付款 ", 5},
                                                        {"3", "完工未结算", "未付款", 5},
                                                        {"4", "完工已结算", "已付款 ", 5},
                                                        {"5", "完工已结算", "已付清", 5},
                                                        {"6", "完工已结算", "已入账已付清", 5},
                                                        {"7", "完工已结算", "未付款", 0}})
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, cz, djzt, jsfs, zje) values (?, '王五', ?, ?, ?)",
                {number, state, payment, total});
    // Repair 3 is finished and unpaid, which held a customer in the test before. What releases him
    // is this settlement under the same number, which has been paid.
    execute("insert into HY_qxqp_repair_jiesuan_main (yw_code, zt, kh, by_1) values ('3', 'jsd', '王五', '已付清')");
    auto& list = show(repairList);
    Desk::answer(yes);
    press(list, "删除");
    // The question names code and owner, so that the user can see whom he is about to delete. With
    // no as the default button, a hasty Enter key deletes nobody.
    EXPECT_EQ(Desk::lastBox().text, "是否真的删除 K1 王五 ？");
    EXPECT_EQ(Desk::lastBox().defaultButton, no);
    EXPECT_EQ(count(repairTable), 0);
}

// 王五 owes for three things, two of them under his name alone, and for a repair that isn't booked yet.
class Debts : public PartnersTest {
protected:
    void SetUp() override {
        PartnersTest::SetUp();
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz, custarea) "
                "values ('QXKH-1', '粤A1', '王五', '0001')");
        // The entries have the owner's name in common. The first adds code and plate, the second
        // the plate, the third neither, so they can be found in three different ways.
        for (const auto& [code, plate] : {std::pair("QXKH-1", "粤A1"), {"", "粤A1"}, {"", ""}})
            execute("insert into HY_qxqp_repair_jiesuan_main (khcode, kh, cp, by_1, ysje) "
                    "values (?, '王五', ?, '挂账', 5)",
                    {code, plate});
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, cz, djzt) values ('1', '王五', '未结算')");
    }
    // How many debts a statement shows for each owner
    static std::string owed() {
        // Joins each card's owner and the number of his open items in the order of the cards:
        // 王五3赵六0 stands for three items of 王五 and none of 赵六.
        DataStore cards("dw_customer_info_list_choose"), items("d_open_customer_items");
        std::string all;
        for (DataStore* const rows : {&cards, &items})
            rows->SetTransObject(sqlca);
        cards.Retrieve();
        for (long row = 1; row <= cards.RowCount(); ++row) {
            items.Retrieve(cards.GetItemString(row, "customer_id"), "", 0);
            all += text(cards.at(row, "cz")) + std::to_string(items.RowCount());
        }
        return all;
    }
    static void onCustomer(const str_bw_open& opening, const std::function<void(w_partner_card&)>& steps) {
        onCard([&] { OpenWithParm("w_basic_customer_info_list_weihu_add", opening); }, steps);
    }
};

TEST_F(Debts, StayWithTheOwnerWhenHisCarIsSold) {
    onCustomer({"MODI", "QXKH-1", "", nullptr}, [](w_partner_card& card) {
        Desk::enter(card.dw_1, 1, "cz", "赵六");
        // Entering another owner on a card with debts raises a question. No leaves the card
        // unsaved, so the debts can't pass to the buyer of the car by a mere change of name.
        Desk::answer(no);
        EXPECT_TRUE(refusal(card).starts_with("资料没有保存。"));
        // The question came first and the message about not saving last, hence the look at the
        // front of the boxes.
        EXPECT_EQ(Desk::boxes().front().defaultButton, no);
        Desk::answer(no);
        Desk::click(card.cb_exit);
    });
    EXPECT_EQ(owed(), "王五3");
    // The buyer gets a card of his own with the same plate. Although two of the debts mention that
    // plate, they stay with the old owner because his name is on them.
    onCustomer({"NEW", "0001", "", nullptr}, [](w_partner_card& card) {
        Desk::enter(card.dw_1, 1, "mc", "粤A1");
        Desk::enter(card.dw_1, 1, "cz", "赵六");
        Desk::answer(yes);
        save(card);
    });
    EXPECT_EQ(owed(), "王五3赵六0");
    // The old owner's card gets a different plate. The debts booked with 粤A1 still have to be
    // found for him afterwards.
    onCustomer({"MODI", "QXKH-1", "", nullptr}, [](w_partner_card& card) { // which he no longer has
        Desk::enter(card.dw_1, 1, "mc", "粤A2");
        save(card);
    });
    EXPECT_EQ(owed(), "王五3赵六0");
}

TEST_F(Debts, FollowAnOwnerToHisNewName) {
    // A sale that is written under his name alone. It has no code to be found by, so the renaming
    // has to change the name in it.
    execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, khmc) values ('1', '王五')");
    onCustomer({"MODI", "QXKH-1", "", nullptr}, [](w_partner_card& card) {
        Desk::enter(card.dw_1, 1, "cz", "王武");
        // Yes lets the change of name through, where no had left the card unsaved. The debts, the
        // repair and the sale then go over to the new name.
        Desk::answer(yes);
        save(card);
    });
    EXPECT_EQ(owed(), "王武3");
    EXPECT_EQ(row("HY_qxqp_wtd_repair_main", "cz"), "王武");
    EXPECT_EQ(row("HY_qxqp_qipei_XS_outstore_main", "khmc"), "王武");
}

// The database takes names that differ in letter case for one, and so for one opening amount.
TEST_F(Debts, StayWhateverHisNewNameIs) {
    execute("insert into fb_cz (mc, qc) values ('王五', 500)");
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz) values ('QXKH-9', '粤A9', '赵六')");
    // From abc公司 to ABC公司 the database sees no different name, so an opening amount moved by
    // deleting the old name and adding the new could get lost or double. 赵六 already has a card, so
    // taking his name joins the two.
    for (const auto& [name, isAnothers] : {std::pair("abc公司", false), {"ABC公司", false}, {"赵六", true}}) {
        onCustomer({"MODI", "QXKH-1", "", nullptr}, [&](w_partner_card& card) {
            Desk::enter(card.dw_1, 1, "cz", name);
            Desk::answer(yes);
            save(card);
        });
        EXPECT_EQ(Books::customers.openingOf({.name = name}), 500) << name;
        // The warning that the two can't be separated again is followed by the print question, so
        // the last box alone wouldn't show it.
        EXPECT_EQ(std::ranges::any_of(Desk::boxes(), [](const auto& box) { return box.text.contains("不能再分开"); }),
                  isAnothers);
    }
}

// Owner and plate together are those of one card, also while somebody reads a question.
TEST_F(PartnersTest, AVehicleHasOneCardOfItsOwner) {
    addCustomer("粤A1", "0001");
    addCustomer("粤A2", "0001");
    // Returns a callable, as onCard has to register its steps before the card opens. The arguments
    // are captured by value because they are gone when it is called.
    const auto open = [](const char* model, const char* code) {
        return [=] { OpenWithParm("w_basic_customer_info_list_weihu_add", str_bw_open{model, code, "", nullptr}); };
    };
    // Stored with full-width small letters and digits, then typed below with full-width capitals.
    // Both have to be taken for 粤A1, and the message shows this plain form.
    execute(QString("update %1 set mc = '粤ａ１' where mc = '粤A1'").arg(repairTable)); // as it was once stored
    const std::string isRepeated = "该粤A1已存在，不允许出现多个。";
    onCard(open("MODI", "粤A2"), [&](w_partner_card& card) {
        Desk::enter(card.dw_1, 1, "mc", "粤Ａ１");
        EXPECT_EQ(refusal(card), isRepeated);
        Desk::answer(no);
        Desk::click(card.cb_exit);
    });
    execute(QString("update %1 set mc = '粤Ａ１' where mc = '粤ａ１'").arg(repairTable));
    onCard(open("NEW", "0001"), [&](w_partner_card& card) {
        Desk::enter(card.dw_1, 1, "mc", "粤A1");
        Desk::enter(card.dw_1, 1, "cz", "李四");
        // While the question is open, the other card becomes 粤A1 of 李四, the very pair being saved.
        // The yes was given to an older state, so the pair has to be checked again before it is
        // written.
        QTimer::singleShot(
            0, [] { execute(QString("update %1 set mc = '粤A1', cz = '李四' where mc = '粤A2'").arg(repairTable)); });
        Desk::answer(yes);
        EXPECT_TRUE(QString::fromStdString(refusal(card)).contains(QString::fromStdString(isRepeated)));
        Desk::answer(no);
        Desk::click(card.cb_exit);
    });
    // The refused card has added nothing; the two customers from the start are still the only
    // ones.
    EXPECT_EQ(count(repairTable), 2);
}

// Also what was booked or written under his name alone; another one of his new name takes nothing over.
TEST_F(PartnersTest, ARetailCustomerKeepsHisDebtsUnderHisNewName) {
    execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz, custattach) "
            "values ('LSKH-1', '张三', '王芳'), ('LSKH-2', '李四', '王芳')");
    execute("insert into HY_qxqp_repair_jiesuan_main (kh, by_1, ysje) values ('张三', '挂账', 200)");
    execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, khmc) values ('1', '张三')");
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, cz) values ('1', '张三')");
    execute("insert into fb_cz (mc, qc) values ('张三', 100)");
    // Under 张珊 he owes the booked 200 and the opening 100, together 300. He is then renamed to 李四,
    // as LSKH-2 is called already: 200 is expected for him, and nothing for his namesake.
    for (const auto& [name, owed] : {std::pair("张珊", 300), {"李四", 200}}) {
        onCard(
            [] {
                OpenWithParm("w_basic_lingshoucustomer_info_list_add", str_bw_open{"MODI", "LSKH-1", "", nullptr});
            },
            [&](w_partner_card& card) {
                Desk::enter(card.dw_1, 1, "cz", name);
                save(card);
            });
        EXPECT_EQ(Books::customers.owed({"LSKH-1", name, {}}), owed);
        EXPECT_EQ(Books::customers.owed({"", "张三", {}}), 0) << "for whoever comes next";
        // The sale had just his name. The renaming writes his code into it, and by this code it
        // stays his even when somebody else has the same name.
        EXPECT_EQ(row("HY_qxqp_qipei_XS_outstore_main", "khcode"), "LSKH-1");
        EXPECT_EQ(row("HY_qxqp_wtd_repair_main", "cz"), name);
    }
    EXPECT_EQ(Books::customers.owed({"LSKH-2", "李四", {}}), 0);
}

TEST_F(PartnersTest, ACodeIsNeverGivenAgain) {
    // None of these codes has a card. They stand in entries and drafts alone, yet they count as
    // used: a new partner who got one would inherit what is written under it.
    for (const char* const row :
         {"HY_qxqp_repair_ruzhang_main (gys_code) values ('GYSH-240305-01-0001')",
          "HY_qxqp_cw_yf_jsd (po_no, gys_code) values ('1', 'GYSH-240305-01-0002')",
          "HY_qxqp_cw_business_yf (po_no, gys_code) values ('1', 'GYSH-240305-01-0003')",
          "HY_qxqp_cw_business_fy (yw_code, gys_code) values ('1', 'GYSH-240305-01-0004')",
          "HY_qxqp_qipei_JH_Stock_main (yw_code, gys_code) values ('1', 'GYSH-240305-01-0005')",
          "HY_qxqp_repair_jiesuan_main (khcode) values ('QXKH-240305-01-0001')",
          "Car_daiban_baoxian_info_list (业务编号, 客户编码) values ('1', 'QXKH-240305-01-0002')"})
        execute(QString("insert into ") + row);
    // The five tables on the supplier side use 0001 to 0005, so 0006 is next. On the customer side
    // 0001 and 0002 are taken, which leaves 0003.
    EXPECT_EQ(text(Partners::suppliers.nextCode()), "GYSH-240305-01-0006");
    EXPECT_EQ(text(Partners::repairCustomers.nextCode()), "QXKH-240305-01-0003");
}

TEST_F(PartnersTest, TheTreeShowsAreasBelowTheirParentsAndTheirCustomers) {
    addCustomer("K1", "0001");
    // The blank at the end mustn't keep K2 out of area 0002 when that area is selected below.
    addCustomer("K2", "0002 "); // as other programs store it
    addCustomer("K3", "O'1");
    auto& list = show(repairList);
    EXPECT_EQ(list.dw_main.RowCount(), 3);
    // Area 0002 was inserted before 0003, its parent, and still has to hang below it. A tree built
    // in one pass over the rows would not find the parent in time.
    const long child = area(list, "0002");
    EXPECT_EQ(text(list.tv_1.code(list.tv_1.FindItem(TreeView::ParentTreeItem, child))), "0003");
    // A click with the right button selects an area too. Each shows its own customers alone: 0001
    // lists K1 but not K2, although 0002 is further down the same branch.
    for (const auto& [code, customer] : {std::pair("0001", "K1"), std::pair("0002", "K2"), std::pair("O'1", "K3")}) {
        Desk::clickItem(list.tv_1, area(list, code), Qt::RightButton);
        ASSERT_EQ(list.dw_main.RowCount(), 1);
        EXPECT_EQ(text(list.dw_main.GetItemString(1, "customer_id")), customer);
    }
    // The root shows the customers of all areas. As it is no area itself, there is none to give a
    // new customer, and adding is refused.
    Desk::clickItem(list.tv_1, CategoryTree::root);
    EXPECT_EQ(list.dw_main.RowCount(), 3);
    Desk::answer(1);
    press(list, "增加");
    EXPECT_EQ(Desk::lastBox().text, "请选择具客户区域后再添加客户基本资料！");
}

// Or his card would be typed in vain.
TEST_F(PartnersTest, ARetailCustomerIsAddedOnceSomebodyCanServeHim) {
    auto& list = show("w_basic_lingshou_customer_list_weihu");
    Desk::clickItem(list.tv_1, area(list, "0001"));
    Desk::answer(1);
    press(list, "增加");
    EXPECT_EQ(Desk::lastBox().text, "还没有可选的业务员，请先在“设置 - 接车人”中增加。");
    // The list stays open meanwhile, so the button has to look for salespeople at each press
    // rather than once when the list opens.
    execute("insert into BA_qxqp_receive_psn_info (jcr, tybz) values ('王芳', 0)");
    onCard([&] { press(list, "增加"); }, [](w_partner_card& card) { Desk::click(card.cb_exit); });
}

TEST_F(PartnersTest, AreasAreThoseOfNow) {
    execute("delete from fb_qy where 1 = 1");
    auto& list = show(repairList);
    Desk::answer(1);
    press(list, "增加");
    EXPECT_TRUE(Desk::lastBox().text.startsWith("还没有客户区域"));
    // The message changes from having no areas to having to choose one, without the list being
    // reopened. So the areas are read again when the button is pressed.
    execute("insert into fb_qy (qy_code, qy_name, fatherid) values ('0001', '广州市', '0000')"); // by a colleague
    Desk::answer(1);
    press(list, "增加");
    EXPECT_EQ(Desk::lastBox().text, "请选择具客户区域后再添加客户基本资料！");
    Desk::clickItem(list.tv_1, area(list, "0001"));
    onCard([&] { press(list, "增加"); },
           [](w_partner_card& card) {
               // The area disappears while the card is open. Saving has to check it once more, or
               // the customer would belong to an area that no branch of the tree shows.
               execute("delete from fb_qy where 1 = 1");
               Desk::enter(card.dw_1, 1, "mc", "粤A1");
               Desk::enter(card.dw_1, 1, "cz", "王五");
               EXPECT_EQ(refusal(card), "所选区域已不存在，请重新选择！");
               Desk::answer(no);
               Desk::click(card.cb_exit);
           });
    execute("insert into fb_qy (qy_code, qy_name, fatherid) values ('0002', '番禺区', '0000')");
    Open("w_basic_customer_area_fenlei_add");
    // Coming back to the list from the area window brings the new area into the tree.
    Desk::activate(&list);
    EXPECT_GT(area(list, "0002"), 0);
}

TEST_F(PartnersTest, ACustomerMovesToTheAreaHeIsDroppedOn) {
    addCustomer("K1", "0001");
    addCustomer("K2", "0001");
    const auto where = [] {
        return text(value("select custarea from BA_qxqp_repair_repaircustomer_info where customer_id = 'K2'"));
    };
    auto& list = show("w_basic_customer_saleinfo_list_weihu");
    // Pulls the last row at the time of the call, as the row count is read anew each time. In the
    // three listings used here the last row is K2.
    const auto drag = [&] { Desk::pullCell(list.dw_main, list.dw_main.RowCount(), "cz"); };
    Desk::dropOn(list.tv_1, area(list, "0003"), drag);
    EXPECT_EQ(where(), "0003");
    ASSERT_EQ(list.dw_main.RowCount(), 1) << "the target's customers are shown";
    EXPECT_EQ(text(list.dw_main.GetItemString(1, "customer_id")), "K2");

    // Sorted by code, K0 is in row 1 and K2 in row 2 after the move. So the current row has to
    // follow the customer and can't simply be the first.
    addCustomer("K0", "0003"); // stands above him in the new area
    execute("update BA_qxqp_repair_repaircustomer_info set custarea = '0001' where customer_id = 'K2'");
    Desk::clickItem(list.tv_1, CategoryTree::root);
    Desk::clickHeading(list.dw_main, "customer_id");
    Desk::dropOn(list.tv_1, area(list, "0003"), drag);
    ASSERT_EQ(list.dw_main.RowCount(), 2);
    EXPECT_EQ(text(list.dw_main.GetItemString(list.dw_main.GetRow(), "customer_id")), "K2");

    Desk::clickItem(list.tv_1, CategoryTree::root);
    // Dropping him on the root changes nothing, as it isn't an area he could belong to.
    Desk::dropOn(list.tv_1, CategoryTree::root, drag);
    EXPECT_EQ(where(), "0003");
    // If the move can't be written, the user is told and the customer remains in his old area.
    Desk::failWrite(repairTable);
    Desk::answer(1);
    Desk::dropOn(list.tv_1, area(list, "0002"), drag);
    EXPECT_TRUE(Desk::lastBox().text.startsWith("数据保存失败"));
    EXPECT_EQ(where(), "0003");
}

TEST_F(PartnersTest, AListIsSortedSearchedAndKeepsItsPlace) {
    for (const char* code : {"K1", "K2", "K3"})
        addCustomer(code, code[1] == '2' ? "0002" : "0001");
    auto& list = show(repairList);
    Desk::doubleClickCell(list.dw_main, 0, "mc_t"); // opens no card
    // How the double click on the heading has left the order is unknown here, so the heading is
    // clicked until the plates run downwards. If sorting never brought K3 to the top, this would
    // not end.
    while (text(list.dw_main.GetItemString(1, "customer_id")) != "K3")
        Desk::clickHeading(list.dw_main, "mc");

    Desk::clickItem(list.tv_1, area(list, "0001"));
    onCard([&] { press(list, "增加"); },
           [](w_partner_card& card) {
               // Both customers are entered in one opening of the card, which clears itself after
               // each save.
               for (const char* plate : {"K2a", "K0"}) {
                   Desk::type(card, "赵六"); // the cursor is in the first field each time
                   Desk::enter(card.dw_1, 1, "mc", plate);
                   save(card);
               }
               Desk::click(card.cb_exit);
           });
    // The customer saved last is current in the list, even though the sorting puts him at the end:
    // K3, K2a, K1, K0.
    EXPECT_EQ(text(list.dw_main.GetItemString(list.dw_main.GetRow(), "mc")), "K0");
    EXPECT_EQ(text(list.dw_main.GetItemString(1, "customer_id")), "K3") << "still sorted";

    // Menu choice and dialog steps are both prepared before the right click, since menu and dialog
    // appear while it is being handled. An empty plate cancels the dialog.
    const auto filter = [&](const char* plate) {
        Desk::chooseFromMenu("过滤");
        Desk::inNextWindow([=](Window& window) {
            auto& dialog = static_cast<w_set_dwfilter&>(window);
            Desk::choose(dialog.conditions[0]->field, dialog.conditions[0]->field.FindItem("车牌号码"));
            Desk::type(dialog.conditions[0]->text, plate);
            Desk::click(*plate ? dialog.cb_ok : dialog.cb_cancel);
        });
        Desk::clickCell(list.dw_main, 1, "mc", Qt::RightButton);
    };
    filter(""); // not after all
    EXPECT_EQ(list.dw_main.RowCount(), 4);
    // Finds K2a in the selected area 0001 and K2 in 0002. The filter thus leaves the area aside
    // and matches part of a plate.
    filter("K2"); // in all areas
    EXPECT_EQ(list.dw_main.RowCount(), 2);
}

TEST_F(PartnersTest, ARecordThatAColleagueDeletedOpensNoCard) {
    addCustomer("K1", "0001");
    auto& list = show(repairList);
    // The edit button and the double click are tried in turn. In each round the list is read
    // before the record is deleted, so it shows a customer whom the table no longer has.
    for (const bool changes : {true, false}) {
        list.dw_main.Retrieve();
        execute("delete from BA_qxqp_repair_repaircustomer_info where 1 = 1");
        Desk::answer(1);
        if (changes)
            press(list, "修改");
        else
            Desk::doubleClickCell(list.dw_main, 1, "mc");
        EXPECT_TRUE(Desk::lastBox().text.contains("已不存在"));
        EXPECT_EQ(list.dw_main.RowCount(), 0);
        addCustomer("K1", "0001");
    }
}

// All of them are 27 MB over the line to a branch.
TEST_F(PartnersTest, AfterACardItsRecordAloneIsReadAnew) {
    for (const char* code : {"K1", "K2", "K3"})
        addCustomer(code, "0001");
    auto& list = show(repairList);
    QStringList log;
    sqlca.log = &log;
    list.dw_main.Retrieve();
    // The first logged statement that mentions the table is the one that reads the whole list. It
    // serves below as the pattern that mustn't turn up again.
    const QString all = log.filter(repairTable).value(0);
    log.clear();
    Desk::clickCell(list.dw_main, 2, "mc");
    onCard([&] { press(list, "修改"); },
           [](w_partner_card& card) {
               Desk::enter(card.dw_1, 1, "phone", "139");
               save(card);
           });
    // The transaction holds a pointer to a local list, so it has to be cleared before the test
    // ends.
    sqlca.log = nullptr;
    EXPECT_EQ(text(list.dw_main.GetItemString(2, "phone")), "139");
    // The check for an empty pattern matters: had nothing been logged above, its absence later
    // would prove nothing and the test would pass for the wrong reason.
    EXPECT_FALSE(all.isEmpty() || log.contains(all));
}

TEST_F(PartnersTest, ThirtyThousandCustomersAreListed) {
    const QString insert = "insert into BA_qxqp_repair_repaircustomer_info "
                           "(customer_id, mc, cz, cx, fdjhm, cjhm, phone, address, bx_dates, bx_datee, custarea) ";
    sqlca.Execute(insert + "values ('K', '粤A12345', '王五', '丰田凯美瑞', '2AZ316196', 'LSV42R22190562', "
                           "'13980085674', '天河区中山大道29号', '2023-03-05', '2024-03-05', '0001')");
    // Each round copies the whole table and adds its own letter to the codes, a to o, so no code
    // occurs twice: K, then Ka, then Kb and Kab. Fifteen doublings of one row make 32768.
    for (char half = 'a'; half < 'a' + 15; ++half)
        sqlca.Execute(insert + "select customer_id + ?, mc, cz, cx, fdjhm, cjhm, phone, address, bx_dates, bx_datee, "
                               "'0002' from BA_qxqp_repair_repaircustomer_info",
                      {QString(half)});
    ASSERT_TRUE(sqlca.Commit()) << sqlca.SQLErrText.toStdString();
    w_customer_list& list = show(repairList);
    EXPECT_GT(list.dw_main.RowCount(), 20000);
    // All the copies are in area 0002 and just the first row in 0001, so selecting it again loads
    // nearly the full number before the paging starts.
    Desk::clickItem(list.tv_1, area(list, "0002"));
    for (int page = 0; page < 20; ++page)
        Desk::press(list.dw_main, Qt::Key_PageDown);
}
} // namespace

/*
 * Checks the books of customers and suppliers against a test database, through the same calls for
 * both: store an item, book it, settle it in parts and take it back. Steps that change the books
 * run inside a posting, whose refusal comes back as text, and the tests then read documents, items
 * and running balances straight from their tables. Many tests also write to those tables directly,
 * to stand for what other programs leave behind, and expect the next posting to bring the balance
 * in line with the items. Amounts owed are looked up by code, name and owner. The last tests
 * compare stored window definitions with the same rules and bring an older database up to date.
 */
#include "common/books/books.h"

#include "host/start/opening.h"
#include "tests/support/books.h"
#include "tests/support/office.h"
#include "tests/support/olderdatabase.h"

#include "runtime/datawindow/datastore.h"
#include "runtime/values/functions.h"

#include <QTemporaryDir>

namespace {
// The helpers are static and take the books as their first argument, so one test body can run for
// customers and suppliers alike. They share the global connection sqlca.
class BooksTest : public Office {
protected:
    // The check runs after the body of each test and before the base class clears up. A test that
    // writes items or balances by hand must therefore end with books that agree again, by a
    // posting, by balanceBooks or by deleting its rows.
    void TearDown() override {
        expectBooksAgree();
        Office::TearDown();
    }

    // An item as a window stores it, without a status.
    static Long stored(const Books& books, const char* document, const char* kind, const char* due,
                       const char* received = "0", const char* party = "宏达", const char* code = "C1") {
        // Table and column names come from the books themselves, which is why the same insert
        // serves both tables of items.
        const Books::Items& items = books.items;
        execute(QString("insert into %1 (%2, %3, %4, %5, %6, %7) values (?, ?, ?, ?, ?, ?)")
                    .arg(items.table, items.document, items.kind, items.due, items.received, items.party, items.code),
                {document, kind, Decimal(due), Decimal(received), party, code});
        // The new item is taken to be the one with the highest xh, so nothing else may insert into
        // the table between the two statements.
        return value("select max(xh) from " + items.table).toLong();
    }
    // Returns the reason a posting was refused. An empty text means that it went through, so tests
    // compare with "" for success and for refusal.
    static QString posted(const std::function<void(Posting&)>& steps) { return post(sqlca, steps).why; }
    static Long booked(const Books& books, const char* document, const char* kind, const char* due,
                       const char* received = "0", const char* party = "宏达", const char* code = "C1") {
        // Storing and booking are two steps: until book has run, the item has no status and counts
        // in no balance.
        const Long item = stored(books, document, kind, due, received, party, code);
        EXPECT_EQ(posted([&](Posting& posting) { books.book(posting, item, "挂账"); }), "");
        return item;
    }
    // The condition must select booked items only. For a draft item() returns nothing, and that
    // result is dereferenced here without a check.
    static std::vector<OpenItem> itemsWhere(const Books& books, const QString& condition) {
        std::vector<OpenItem> found;
        auto rows = sqlca.Open("select xh from " + books.items.table + " where " + condition);
        for (Long item; rows.Fetch(item);)
            found.push_back(*books.item(item));
        return found;
    }
    // Reads the item afresh inside the posting, so it is never out of date. A test that needs an
    // outdated item has to call settle through posted itself.
    static QString settled(const Books& books, const Long& item, const char* money, const char* discount = "0") {
        return posted(
            [&](Posting& posting) { books.settle(posting, *books.item(item), Decimal(money), Decimal(discount)); });
    }
    // Like settled, this reads the item just before use; the item may be open or already settled.
    static QString takenBack(const Books& books, const Long& item) {
        return posted([&](Posting& posting) { books.takeBack(posting, *books.item(item)); });
    }
};

// Document, kind, table, its number and word; then what it says booked, part settled, settled and taken back.
TEST_F(BooksTest, DocumentsSayHowFarTheyArePaid) {
    // The four words are those after booking, after a part payment, after full settlement and
    // after taking back, in this order.
    const char* const traded = "已入账未付清 已入账未付清 已入账已付清 未入账";
    const struct {
        const Books& books;
        const char *kind, *table, *number, *column, *words;
        // Returns are booked with negative amounts. The sign is put before the due amount, the
        // money and the discount alike, so -100 is settled by -30, then -65 with a discount of -5.
        const char* sign = "";
    } documents[] = {
        {Books::customers, "jsd", "HY_qxqp_wtd_repair_main", "yw_code", "jsfs",
         "未付款 已付部分款 已入账已付清 未结算"},
        {Books::customers, "", "HY_qxqp_wtd_repair_main", "yw_code", "jsfs", "未付款 已付部分款 已入账已付清 未结算"},
        {Books::customers, "jsd ", "HY_qxqp_wtd_repair_main", "yw_code", "jsfs",
         "未付款 已付部分款 已入账已付清 未结算"},
        {Books::customers, "bx", "HY_qxqp_wtd_repair_main_bx", "lp_code", "jsfs",
         "未付款 已付部分款 已入账已付清 未结算"},
        {Books::customers, "sp", "HY_qxqp_wtd_repair_main_sp", "sp_code", "jsfs",
         "未付款 已付部分款 已入账已付清 未结算"},
        {Books::customers, "bx", "HY_qxqp_wtd_repair_main_bx", "yw_code", "jsfs", "   未结算"},
        {Books::customers, "sp", "HY_qxqp_wtd_repair_main_sp", "yw_code", "jsfs", "   未结算"},
        {Books::customers, "xs", "HY_qxqp_qipei_XS_outstore_main", "yw_code", "zt", traded},
        {Books::customers, "xsd", "HY_qxqp_qipei_XS_outstore_main", "yw_code", "zt", traded},
        {Books::customers, "配件销售出库单", "HY_qxqp_qipei_XS_outstore_main", "yw_code", "zt", traded},
        {Books::customers, "xsth", "HY_qxqp_qipei_XS_tuihuo_main", "yw_code", "zt", traded, "-"},
        {Books::customers, "配件销售退货单", "HY_qxqp_qipei_XS_tuihuo_main", "yw_code", "zt", traded, "-"},
        {Books::suppliers, "进货单", "qp_jhdmain", "jhd_id", "zt", "挂账 挂账 付讫 未入账"},
        {Books::suppliers, "进货单", "HY_qxqp_qipei_JH_Stock_main", "yw_code", "zt", traded},
        {Books::suppliers, "退货单", "HY_qxqp_qipei_JH_Cancel_main", "yw_code", "zt", traded, "-"},
        {Books::suppliers, "配件采购入库单", "HY_qxqp_qipei_JH_Stock_main", "yw_code", "zt", traded},
        {Books::suppliers, "配件采购退货单", "HY_qxqp_qipei_JH_Cancel_main", "yw_code", "zt", traded, "-"},
        {Books::suppliers, "精品采购入库单", "HY_jingpin_qipei_JH_Stock_main", "yw_code", "zt", traded},
        {Books::suppliers, "精品采购退货单", "hy_jingpin_qipei_jh_cancel_main", "yw_code", "zt", traded, "-"},
    };
    for (const auto& [books, kind, table, number, column, words, sign] : documents) {
        SCOPED_TRACE(kind);
        // Several cases share a table, and their rows stay there. Kind and number column together
        // make the document unique, so that the condition below finds one row.
        const QByteArray document = QByteArray("D-") + kind + "-" + number;
        // A document numbered in jhd_id also gets a yw_code of '1', which differs from the number
        // under test. Finding the document by the wrong column would thus show.
        const bool isOwn = QString(number) == "jhd_id";
        execute(QString("insert into %1 (%2%3) values (?%4)")
                    .arg(table, number, isOwn ? ", yw_code" : "", isOwn ? ", '1'" : ""),
                {document.constData()});
        const QString where = QString("%1 = '%2'").arg(number, document);
        QStringList said;
        // Notes the word the document shows at this moment. A document that shows nothing adds an
        // empty text, so three silent steps and a last word join to three spaces followed by 未结算.
        const auto listen = [&] { said << QString::fromStdString(row(table, column, where)); };

        const Long item = booked(books, document, kind, QByteArray(sign) + "100");
        listen();
        EXPECT_EQ(settled(books, item, QByteArray(sign) + "30"), "");
        listen();
        // 30 paid before, 65 now and 5 as discount make up the 100 due, so the discount closes the
        // item just as money does.
        EXPECT_EQ(settled(books, item, QByteArray(sign) + "65", QByteArray(sign) + "5"), "");
        listen();
        // A closed item can still be read, but a further payment is refused, and the reason names
        // the document.
        EXPECT_TRUE(settled(books, item, "1").contains(document)) << "it is closed";
        EXPECT_EQ(takenBack(books, item), "");
        listen();
        EXPECT_EQ(said.join(' ').toStdString(), words);
        // Documents with their word in jsfs are repair orders, which have a second state in djzt.
        // Taking the item back must return that one too.
        if (QString(column) == "jsfs") {
            EXPECT_EQ(row(table, "djzt", where), "完工未结算");
        }
    }
    // Taking back an item that belongs to a document removes its row, so neither table of items
    // has anything left after all the rounds.
    EXPECT_EQ(count("HY_qxqp_repair_jiesuan_main") + count("HY_qxqp_repair_ruzhang_main"), 0);
}

TEST_F(BooksTest, OnlyTheCustomersShareDecidesAboutHisOrder) {
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, jsfs) values ('WX1', '未结算')");
    // An item of kind bx on the same order belongs to another party. It must neither be found as
    // the customer's own item nor change the order's word.
    booked(Books::customers, "WX1", "bx", "700", "0", "平安保险", "");
    EXPECT_FALSE(Books::customers.itemOf("WX1", "jsd"));
    EXPECT_EQ(row("HY_qxqp_wtd_repair_main", "jsfs"), "未结算");
    // 310 received on a due amount of 300 still counts as paid in full, and the order is closed by
    // booking alone, without a later payment.
    booked(Books::customers, "WX1", "jsd", "300", "310");
    EXPECT_EQ(row("HY_qxqp_wtd_repair_main", "jsfs djzt"), "已付清 完工已结算") << "paid beyond its total";

    // An order has one customer item, and an empty kind means the same as jsd. Booking a second
    // one must fail under either spelling, though the window could store it.
    for (const char* const kind : {"jsd", ""}) {
        const Long again = stored(Books::customers, "WX1", kind, "300");
        EXPECT_NE(posted([&](Posting& posting) { Books::customers.book(posting, again, "挂账"); }), "") << kind;
    }
}

// Else the wages of work that was finished long ago would be paid again when its customer pays.
TEST_F(BooksTest, PayingAnOrderFinishesItOnce) {
    for (const auto& [state, day] : {std::pair("完工未结算", ""), {"未完工未结算", "2017-01-06 10:01:00"}}) {
        // The state also serves as the order number, so the two rounds use different orders and
        // the query below can find each by its state.
        execute("insert into HY_qxqp_wtd_repair_main (yw_code, djzt) values (?, ?)", {state, state});
        const Long item = booked(Books::customers, QByteArray(state), "jsd", "100");
        EXPECT_EQ(settled(Books::customers, item, "100"), "");
        EXPECT_EQ(takenBack(Books::customers, item), "");
        // Only the order that was unfinished gets a finishing time. It stays after the payment is
        // taken back, while the order that was finished before keeps its empty date.
        EXPECT_EQ(row("HY_qxqp_wtd_repair_main", "gjwg_date", QString("yw_code = '%1'").arg(state)), day);
    }
}

TEST_F(BooksTest, WhatIsNotBookedCountsNowhere) {
    // The item is put together by hand because item() returns nothing for a draft. This way settle
    // and takeBack are shown to check the stored item and not to rely on what the caller passes.
    const OpenItem draft{.identity = stored(Books::customers, "KHYSK1", "KHYSK", "100"), .due = 100};
    EXPECT_FALSE(Books::customers.item(draft.identity));
    EXPECT_NE(posted([&](Posting& posting) { Books::customers.settle(posting, draft, 100, 0); }), "");
    EXPECT_NE(posted([&](Posting& posting) { Books::customers.takeBack(posting, draft); }), "");
    EXPECT_EQ(Books::customers.owed({"C1", "宏达", {}}), 0);
    EXPECT_EQ(count("HY_qxqp_CW_YS_list"), 0);
}

// Money comes in cents, older items have four places.
TEST_F(BooksTest, WhoPaysAllThatIsShownOwesNothing) {
    // A rest below a cent that only comes from rounding counts as nothing: 83.3333 less 83.33
    // leaves 0.0033, and 83.3350 less 80 and 3.34 leaves -0.005, and both are closed. 83.3333 less
    // 83.32 leaves 0.0133, more than a cent, and stays open with its four places.
    const struct {
        const char *due, *money, *discount, *left;
    } cases[] = {{"83.3333", "83.33", "0", "0"}, {"83.3366", "83.34", "0", "0"},     {"83.3350", "80", "3.34", "0"},
                 {"83.3333", "0", "83.33", "0"}, {"83.3333", "80", "0", "3.3333"},   {"-83.3366", "-83.34", "0", "0"},
                 {"0.0033", "0", "0", "0"},      {"83.3333", "83.32", "0", "0.0133"}};
    for (const auto& [due, money, discount, left] : cases) {
        const Long item = booked(Books::suppliers, "", "进货单", due);
        // takes is asked before the payment, with the same amounts, so that what it allows and
        // what settle accepts can't drift apart.
        EXPECT_TRUE(Books::suppliers.item(item)->takes(Decimal(money), Decimal(discount))) << due;
        EXPECT_EQ(settled(Books::suppliers, item, money, discount), "");
        EXPECT_EQ(Books::suppliers.item(item)->open().toText(), left) << due;
        // The status must follow the rounded rest: an item whose open amount shows 0 has to be
        // marked as paid, or it would stay in the lists of open items.
        EXPECT_EQ(value("select zt from HY_qxqp_repair_ruzhang_main where xh = ?", {item}).toString().text(),
                  QString(left) == "0" ? "已付清" : "挂账");
    }
}

TEST_F(BooksTest, RefuseWhatNoBalanceCanHold) {
    const char* const why = "金额太大，往来账记不下，请核对这笔金额。";
    const Long item = stored(Books::suppliers, "JH1", "进货单", "6901234567890");
    // The refusal must leave no trace in the balances, hence the count of 0 after it.
    EXPECT_EQ(posted([&](Posting& posting) { Books::suppliers.book(posting, item, "挂账"); }), why);
    EXPECT_EQ(count("HY_qxqp_CW_YF_list"), 0);

    // Setting the status by hand passes by the check in book, so the oversized item now counts as
    // booked.
    execute("update HY_qxqp_repair_ruzhang_main set zt = '挂账'"); // as it was possible once
    balanceBooks();
    const Long usual = stored(Books::suppliers, "JH2", "进货单", "10");
    // Even an item of 10 is refused now, because the balance of the same party would have to hold
    // the sum of both.
    EXPECT_EQ(posted([&](Posting& posting) { Books::suppliers.book(posting, usual, "挂账"); }), why);
    // Taking back the oversized item has to work although the balance can't hold it, as this is
    // the way out. After it the same item of 10 is accepted and the balance is 10.
    EXPECT_EQ(takenBack(Books::suppliers, item), "");
    EXPECT_EQ(posted([&](Posting& posting) { Books::suppliers.book(posting, usual, "挂账"); }), "");
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "yfye"), "10");
}

TEST_F(BooksTest, AnItemChangedMeanwhileIsRefused) {
    const Long item = booked(Books::customers, "XS1", "xs", "100");
    // A copy from before the payment. It still shows 100 open, while the stored item has 90 left.
    const OpenItem seen = *Books::customers.item(item);
    EXPECT_EQ(settled(Books::customers, item, "10"), "");
    // Settling or taking back with the outdated copy must fail, else the 10 received in between
    // would be overwritten. The balance below shows that only the first payment counted.
    EXPECT_NE(posted([&](Posting& posting) { Books::customers.settle(posting, seen, 100, 0); }), "");
    EXPECT_NE(posted([&](Posting& posting) { Books::customers.takeBack(posting, seen); }), "");
    EXPECT_EQ(row("HY_qxqp_CW_YS_list", "bcfse bcsk bcye"), "100 10 90");
}

TEST_F(BooksTest, OneItemIsTakenBack) {
    // Two items share document and kind but differ in party. Taking one back goes by its own
    // identity, so the other keeps its balance of 200 less 50, which is 150.
    const Long line = booked(Books::customers, "KHYSK1", "KHYSK", "100");
    booked(Books::customers, "KHYSK1", "KHYSK", "200", "50", "赵六", "C2"); // another program's second line
    EXPECT_EQ(takenBack(Books::customers, line), "");
    EXPECT_EQ(row("HY_qxqp_CW_YS_list", "bcye", "cz = '赵六'"), "150");

    // An item without a document is nothing but its own row, so taking it back deletes that row.
    EXPECT_EQ(takenBack(Books::suppliers, booked(Books::suppliers, "", "预付款", "-30")), "");
    EXPECT_EQ(count("HY_qxqp_repair_ruzhang_main"), 0) << "no document keeps it";
}

TEST_F(BooksTest, APartyIsKnownByItsCodeThenByItsName) {
    // qc is what the supplier was owed before the first item. It is added to the open items: 1000
    // and 200 make 1200.
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, qc) values ('G1', '宏达配件', 1000)");
    booked(Books::suppliers, "JH1", "配件采购入库单", "200", "0", "宏达配件", "G1");
    execute("update BA_qxqp_repair_gonghuoshang_info set gys_name = '宏达汽配'");
    EXPECT_EQ(Books::suppliers.owed({"G1", "宏达汽配", {}}), 1200);
    // Without a code the present name leads to the card, and from there to items booked under the
    // former name.
    EXPECT_EQ(Books::suppliers.owed({"", "宏达汽配", {}}), 1200);
    booked(Books::suppliers, "JH2", "配件采购入库单", "50", "0", "宏达汽配", "G1");
    // The columns are the amount before, booked, settled, left and at the end. 200 and 50 give
    // 250, nothing is settled, and 1000 with 250 makes 1250, in one row despite the two names.
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "qcye zjyf jsyf yfye qmye"), "1000 250 0 250 1250");

    // An item with neither code nor name belongs to nobody: it may be booked, but no balance is
    // made for it and nothing is owed.
    EXPECT_EQ(Books::suppliers.owed({"", "", {}}), 0);
    booked(Books::suppliers, "JH3", "配件采购入库单", "70", "0", "", "");
    EXPECT_EQ(count("HY_qxqp_CW_YF_list"), 1);
}

// His codes stand for vehicles.
TEST_F(BooksTest, AnOwnerOwesForAllHisVehicles) {
    // The opening amount belongs to the owner, not to a vehicle, so it counts once: 1000, 1, 20
    // and 300 make 1321, whichever of his codes is asked for. The item without a code is his by
    // its name.
    execute("insert into fb_cz (mc, qc) values ('王五', 1000)");
    for (const auto& [code, owner] : {std::pair("QXKH-1", "王五"), {"QXKH-2", "王五"}, {"QXKH-3", "赵六"}})
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz) values (?, ?)", {code, owner});
    booked(Books::customers, "WX1", "jsd", "1", "0", "王五", "QXKH-1");
    booked(Books::customers, "WX2", "jsd", "20", "0", "王五", "QXKH-2");
    booked(Books::customers, "WX3", "jsd", "300", "0", "王五", "");
    booked(Books::customers, "WX4", "jsd", "7", "0", "赵六", "QXKH-3");
    // These two codes have no card with an owner, so the equal name doesn't join them: asked by
    // code, 50 is owed. Asked by the name alone, both count and make 110.
    booked(Books::customers, "XS1", "xs", "50", "0", "李明", "LSKH-1");
    booked(Books::customers, "XS2", "xs", "60", "0", "李明", "LSKH-2"); // somebody else
    EXPECT_EQ(Books::customers.owed({"QXKH-1", "王五", {}}), 1321);
    EXPECT_EQ(Books::customers.owed({"QXKH-2", "王五", {}}), 1321);
    EXPECT_EQ(Books::customers.owed({"QXKH-3", "赵六", {}}), 7);
    EXPECT_EQ(Books::customers.owed({"LSKH-1", "李明", {}}), 50);
    EXPECT_EQ(Books::customers.owed({"", "李明", {}}), 110);
}

// What a payment could be set off against
TEST_F(BooksTest, BesideAnItemAllOthersOfItsPartyAreOpen) {
    // In the first case the two cards share an owner, so 40 and -500 make -460. 散客 doesn't tell
    // one customer from another, so only the 40 under the same code counts, and without a code
    // nothing does.
    const struct {
        const char *name, *code, *other, *open;
    } cases[] = {{"顺达", "QXKH-1", "QXKH-2", "-460"},
                 {"散客", "QXKH-3", "QXKH-4", "40"}, // the other one is a stranger
                 {"散客", "", "QXKH-5", "0"}};
    for (const auto& [name, code, other, open] : cases) {
        SCOPED_TRACE(std::string(name) + code);
        for (const char* const card : {code, other})
            if (*card)
                execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, mc) values (?, ?, ?)",
                        {card, name, card});
        const Long item = booked(Books::customers, code, "jsd", "100", "0", name, code);
        // The second item needs a document of its own, since an order takes only one customer
        // item.
        booked(Books::customers, (String(code) + "-2").text().toUtf8(), "jsd", "40", "0", name, code);
        booked(Books::customers, other, "CHYFK", "-500", "0", name, other);
        const Books::Holder party{code, name, {}};
        // The item being paid is left out by its identity. Passing 0 leaves none out, which is why
        // the same sum is expected below once the item is settled.
        EXPECT_EQ(Books::customers.openBeside(item, party).toText(), open);
        EXPECT_EQ(settled(Books::customers, item, "100"), "");
        EXPECT_EQ(Books::customers.openBeside(0, party).toText(), open) << "what is settled isn't open";
    }
    booked(Books::customers, "WX1", "jsd", "9.99", "0", "张华", "QXKH-9");
    EXPECT_EQ(Books::customers.openBeside(0, {"QXKH-9", "张华", {}}), 0) << "nobody sets off a few yuan";
}

TEST_F(BooksTest, AFormerNameLeadsToTheSupplierUnlessAnotherHasIt) {
    // The first item carries only a name, which leads to the card G1. After the card is renamed,
    // the old name on the second item must still lead there, as no other card has it: 100 and 20
    // make 120 in one balance.
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G1', '宏达')");
    booked(Books::suppliers, "JH1", "进货单", "100", "0", "宏达", "");
    execute("update BA_qxqp_repair_gonghuoshang_info set gys_name = '新宏达'");
    booked(Books::suppliers, "JH2", "进货单", "20", "0", "宏达", "");
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "gys_code yfye"), "G1 120");
    execute("update HY_qxqp_repair_ruzhang_main set gys_code = '' where yw_code = 'JH2'"); // as others book
    // Rebuilding from the items has to give what the single postings gave, even with the code
    // missing on one of them.
    balanceBooks();
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "gys_code yfye"), "G1 120");
    // A card that bears the name now goes before one that bore it earlier. With no cards left, the
    // name leads to no code at all.
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G2', '宏达')");
    EXPECT_EQ(Books::suppliers.codeOf("宏达").text(), "G2");
    execute("delete from BA_qxqp_repair_gonghuoshang_info where 1 = 1");
    EXPECT_EQ(Books::suppliers.codeOf("宏达").text(), "");
}

// Each line of the balances stands for the same items as long as they are there.
TEST_F(BooksTest, ABalanceKeepsItsItemsWhateverPartiesAreCalled) {
    const auto rename = [](const char* code, const char* name) {
        execute("update BA_qxqp_repair_gonghuoshang_info set gys_name = ? where gys_type = ?", {name, code});
    };
    const QString balances = "HY_qxqp_CW_YF_list";
    const Long early = booked(Books::suppliers, "JH1", "进货单", "100", "0", "宏达", ""); // nobody knows him yet
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G1', '宏达')");
    booked(Books::suppliers, "JH2", "进货单", "20", "0", "宏达", "");
    // The item booked before the card existed joins the balance of the card, so 100 and 20 stand
    // in one row and not in two.
    EXPECT_EQ(row(balances, "gys_code yfye"), "G1 120");

    rename("G1", "新宏达");
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G2', '宏达')");
    // The code decides here, not the name: the item goes to G2 though G1 has older items under the
    // same name.
    const Long late = booked(Books::suppliers, "JH3", "进货单", "3", "0", "宏达", "G2");
    EXPECT_EQ(row(balances, "yfye", "gys_code = 'G2'"), "3") << "somebody else under the old name";
    rename("G2", "宏达二店");
    booked(Books::suppliers, "JH4", "进货单", "4", "0", "宏达二店", "G2");
    // Both items come off the balance that counted them, whatever the names are by now: G1 keeps
    // 20 of 120, and G2 keeps 4 of 7.
    EXPECT_EQ(takenBack(Books::suppliers, early), "");
    EXPECT_EQ(takenBack(Books::suppliers, late), "");
    EXPECT_EQ(row(balances, "yfye", "gys_code = 'G1'"), "20");
    EXPECT_EQ(row(balances, "yfye", "gys_code = 'G2'"), "4");
}

// Other programs book items and leave the running balances alone.
TEST_F(BooksTest, AMissingBalanceBeginsWithWhatIsBooked) {
    const auto elsewhere = [](const Books& books, const char* document, const char* due, const char* code = "C1") {
        const Long item = stored(books, document, "进货单", due, "0", "宏达", code);
        const Books::Items& items = books.items;
        // Marks the item as booked in its own row without touching a balance. The incurred amount
        // is filled only for books that have such a column.
        execute(QString("update %1 set %2 = '挂账', %3 = %4%5 where xh = ?")
                    .arg(items.table, items.status, items.open, items.due,
                         items.incurred.isEmpty() ? "" : ", " + items.incurred + " = " + items.due),
                {item});
        return item;
    };
    for (const Books* const books : {&Books::customers, &Books::suppliers}) {
        const Books::Balances& balances = books->balances;
        const auto sums = [&] {
            return row(balances.table, balances.incurred + " " + balances.settled + " " + balances.left);
        };
        const Long paid = elsewhere(*books, "D1", "800"), other = elsewhere(*books, "D2", "50");
        // Settling one item creates the missing balance from both: 800 and 50 are booked, 800 is
        // settled and 50 is left.
        EXPECT_EQ(settled(*books, paid, "800"), "");
        EXPECT_EQ(sums(), "850 800 50");
        // With the balance gone there is nothing to subtract from, so taking back must work from
        // the items that remain.
        execute("delete from " + balances.table);
        EXPECT_EQ(takenBack(*books, other), "");
        EXPECT_EQ(sums(), "800 800 0");
        execute("delete from " + balances.table);
        EXPECT_EQ(takenBack(*books, paid), "");
        EXPECT_EQ(count(balances.table), 0) << "his only item";
    }

    // Under his name alone, though he has a card and a balance
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('C1', '宏达')");
    booked(Books::suppliers, "JH1", "进货单", "20");
    // The item has no code, but its name leads to the card, so it joins the balance that already
    // holds 20: 820 booked, 800 settled, 20 left.
    EXPECT_EQ(settled(Books::suppliers, elsewhere(Books::suppliers, "JH2", "800", ""), "800"), "");
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "gys_code gys_name zjyf jsyf yfye"), "C1 宏达 820 800 20");

    // The balance of a car that has another owner by now
    execute("insert into HY_qxqp_CW_YS_list (cz, cp, bcfse, bcye) values ('张三', '粤A1', 800, 800)");
    const Long repair = elsewhere(Books::customers, "WX1", "800");
    execute("update HY_qxqp_repair_jiesuan_main set cp = '粤A1'");
    EXPECT_EQ(settled(Books::customers, repair, "800"), "");
    EXPECT_EQ(row("HY_qxqp_CW_YS_list", "cz cp bcfse bcsk bcye"), "宏达 粤A1 800 800 0");
    execute("update HY_qxqp_CW_YS_list set cz = '张三'");
    EXPECT_EQ(takenBack(Books::customers, repair), "");
    EXPECT_EQ(count("HY_qxqp_CW_YS_list"), 0) << "its only item";

    // The supplier's had counted an item without his code
    execute("delete from HY_qxqp_repair_ruzhang_main where yw_code = 'JH1'");
    execute("update HY_qxqp_repair_ruzhang_main set gys_code = ''");
    EXPECT_EQ(takenBack(Books::suppliers, value("select xh from HY_qxqp_repair_ruzhang_main").toLong()), "");
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "zjyf jsyf yfye"), "0 0 0");
}

// Other programs write their items in many ways, and leave the running balances alone.
TEST_F(BooksTest, WhatOthersBookedIsOwedFromTheNextPostingOn) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, qc) values ('G1', '宏达', 1000), "
            "('G2', '新宏达', 0)"); // G2 was called 宏达 once
    execute("insert into fb_cz (mc, qc) values ('王五', 1000)");
    const QString supplierBalance = "HY_qxqp_CW_YF_list", customerBalance = "HY_qxqp_CW_YS_list";
    // isHis tells whether the foreign item belongs to the balance under test. A code decides if
    // there is one, a missing or blank code leaves it to the name, and for customers the owner and
    // the plate must both match.
    const struct {
        const Books& books;
        const char* item; // code, name, document, kind, date; for a customer the plate stands before the document
        bool isHis;
    } cases[] = {
        {Books::suppliers, "'G1', '宏达', 'J9', '进货单', '2017-01-05'", true},
        {Books::suppliers, "'G1', '宏达', null, null, null", true},
        {Books::suppliers, "'G1', '旧名', 'J9', '进货单', null", true},
        {Books::suppliers, "'G1', null, 'J9', '进货单', null", true},
        {Books::suppliers, "null, '宏达', 'J9', '进货单', null", true},
        {Books::suppliers, "'', '宏达', '', '', null", true},
        {Books::suppliers, "' ', '宏达', 'J9', '进货单', null", true},
        {Books::suppliers, "'G2', '宏达', 'J9', '进货单', null", false},
        {Books::suppliers, "'', '新宏达', 'J9', '进货单', null", false},
        {Books::suppliers, "'', '', 'J9', '进货单', null", false},
        {Books::customers, "'QXKH-1', '王五', '粤A1', 'W9', 'jsd', '2017-01-05'", true},
        {Books::customers, "null, '王五', '粤A1', null, null, null", true},
        {Books::customers, "null, '王五', '粤A2', 'W9', 'jsd', null", false},
        {Books::customers, "null, '赵六', '粤A1', 'W9', 'jsd', null", false},
    };
    for (const auto& [books, item, isHis] : cases) {
        SCOPED_TRACE(item);
        const Books::Items& items = books.items;
        const bool isCustomer = &books == &Books::customers;
        const QString& balances = books.balances.table;
        const Books::NewItem ours{.code = isCustomer ? "QXKH-1" : "G1",
                                  .party = isCustomer ? "王五" : "宏达",
                                  .plate = isCustomer ? "粤A1" : "",
                                  .document = "OUR",
                                  .kind = isCustomer ? "xs" : "进货单",
                                  .due = 100};
        // A customer's balance is kept for owner and plate together, a supplier's for the code.
        const auto owed = [&] {
            return row(balances, books.balances.before + " " + books.balances.left + " " + books.balances.after,
                       isCustomer ? "cz = '王五' and cp = '粤A1'" : "gys_code = 'G1'");
        };
        EXPECT_EQ(posted([&](Posting& posting) { books.add(posting, ours, "挂账"); }), "");
        // The plate and the document share one placeholder, so the columns match the longer value
        // list of a customer. The list itself fills the last placeholder in a second step. No open
        // amount is written, yet the 300 must count in full.
        execute(QString("insert into %1 (%2, %3, %4, %5, %6, %7, %8) values (%9, '挂账', 300)")
                    .arg(items.table, items.code, items.party,
                         isCustomer ? items.plate + ", " + items.document : items.document, items.kind, items.date,
                         items.status, items.due)
                    .arg(item));
        const Long foreign = value("select max(xh) from " + items.table).toLong();
        // Our item was booked first and has the lowest xh, the foreign one the highest. Paying 10
        // on ours brings in the foreign item: 90 and 300 make 390, and 1390 with the opening 1000.
        EXPECT_EQ(settled(books, value("select min(xh) from " + items.table).toLong(), "10"), "");
        EXPECT_EQ(owed(), isHis ? "1000 390 1390" : "1000 90 1090");
        EXPECT_EQ(settled(books, foreign, "50"), "");
        EXPECT_EQ(owed(), isHis ? "1000 340 1340" : "1000 90 1090");
        // For customers owed follows the owner over all vehicles, while isHis speaks of one plate,
        // so the two can't be compared.
        if (!isCustomer) {
            EXPECT_EQ(books.owed({"G1", "宏达", {}}), isHis ? 1340 : 1090);
        }
        EXPECT_EQ(takenBack(books, foreign), "");
        EXPECT_EQ(owed(), "1000 90 1090");
        // Items and balances must go before the next case, because the lowest and highest xh are
        // used to tell the two items apart.
        execute("delete from " + items.table + " where 1 = 1");
        execute("delete from " + balances + " where 1 = 1");
    }
}

// As other programs, or older versions, have left them
TEST_F(BooksTest, SeveralRowsOfOnePartyBecomeOneBalance) {
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G1', '宏达')");
    // The amounts 7 and 70 have no items behind them. The posting joins both rows and counts
    // afresh, so 100 is expected and not 177.
    execute("insert into HY_qxqp_CW_YF_list (gys_code, gys_name, yfye) values ('G1', '旧名', 7), ('', '宏达', 70)");
    booked(Books::suppliers, "J1", "进货单", "100", "0", "宏达", "G1");
    EXPECT_EQ(row("HY_qxqp_CW_YF_list", "gys_code yfye"), "G1 100");

    execute("insert into HY_qxqp_CW_YS_list (cz, cp, bcye) values ('宏达', '', 7), ('宏达', '', 70)");
    booked(Books::customers, "W1", "jsd", "100");
    EXPECT_EQ(row("HY_qxqp_CW_YS_list", "cz bcye"), "宏达 100");
}

// Only one balance of a supplier can have a name.
TEST_F(BooksTest, WhoHasNoNameOfHisOwnIsCalledByHisCode) {
    // Names that are taken have to be avoided: X8 can't be called 宏达, which the item without a
    // code has, nor 编号 X8, which is another party's name, so it becomes 编号 X8 (2). X9 has no name
    // and becomes 编号 X9, apart from the party named X9.
    for (const auto& [code, name] : {std::pair("X9", ""), {"", "X9"}, {"X8", "宏达"}, {"", "宏达"}, {"", "编号 X8"}})
        stored(Books::suppliers, "", "进货单", "100", "0", name, code);
    execute("update HY_qxqp_repair_ruzhang_main set zt = '挂账'");
    balanceBooks();
    for (const auto& [name, code] :
         {std::pair("编号 X9", "X9"), {"X9", ""}, {"编号 X8 (2)", "X8"}, {"宏达", ""}, {"编号 X8", ""}})
        EXPECT_EQ(row("HY_qxqp_CW_YF_list", "gys_code yfye", QString("gys_name = '%1'").arg(name)),
                  code + std::string(" 100"))
            << name;
}

// Definitions say in their own SQL which items are booked or open, and what is left on them.
TEST_F(BooksTest, DefinitionsAgreeWithTheBooks) {
    struct Definition {
        const char *object, *rest;
        std::vector<Any> arguments;
    };
    const Date first(2000, 1, 1), next(2100, 1, 1);
    const struct {
        const Books& books;
        std::vector<Definition> open, booked;
    } all[] = {
        {Books::customers,
         {{"d_open_customer_items", "bcye", {"C1", "", 0}}},
         {{"dw_car_repair_cw_ys_detail", "wfje", {first, next, "%", "%"}},
          {"dw_car_repair_cw_yszk", "wfje", {first, next, "%"}}}},
        {Books::suppliers,
         {{"d_open_supplier_items", "bcye", {"C1"}}},
         {{"dw_car_repair_wtd_cw_detail", "wfje", {first, next, "%", "%"}},
          {"dw_car_repair_cw_yfzk", "wfje", {"%", first, next}}}},
    };
    for (const auto& [books, open, booked] : all) {
        const Books::Items& items = books.items;
        // Seven states, among them null, empty and two spellings of the same word, times five
        // received amounts make 35 items of 100 for each of the books. 130 is more than is due, so
        // overpaid items are compared as well.
        for (const Any& status :
             {Any(), Any(""), Any("挂账"), Any("挂帐"), Any("已付部分款"), Any("付讫"), Any("已付清")})
            for (const Any& received : {Any(), Any(0), Any(40), Any(100), Any(130)})
                execute(
                    QString("insert into %1 (%2, %3, %4, %5, %6, %7, yw_date) values ('X', 'C1', '宏达', ?, 100, ?, ?)")
                        .arg(items.table, items.document, items.code, items.party, items.status, items.due,
                             items.received),
                    {status, received, DateTime(Date(2017, 1, 5))});
        if (&books == &Books::suppliers)
            execute("update HY_qxqp_repair_ruzhang_main set js_date = yw_date");

        // The count of rows and the sum of the rests are both compared, since a wrong selection
        // could otherwise be hidden by a sum that happens to match.
        const auto compare = [&](const std::vector<Definition>& definitions, const QString& condition) {
            Decimal rest;
            for (const OpenItem& item : itemsWhere(books, condition))
                rest += item.open();
            for (const Definition& definition : definitions) {
                DataStore shown(definition.object);
                shown.SetTransObject(sqlca);
                EXPECT_EQ(shown.retrieve(definition.arguments), count(items.table + " where " + condition))
                    << definition.object;
                Decimal sum;
                // Rows of a DataStore are numbered from 1, and a rest may be null, which counts as
                // zero here.
                for (long row = 1; row <= shown.RowCount(); ++row)
                    sum += orZero(shown.GetItemDecimal(row, definition.rest));
                EXPECT_EQ(sum, rest) << definition.object;
            }
        };
        compare(open, books.isOpen());
        compare(booked, "isnull(" + items.status + ", '') <> ''");
        if (&books == &Books::customers) { // one item for each of them, none in use any more
            // The items were inserted one after another, so their numbers run without a gap from
            // last less the count plus one up to last.
            const qint64 last = value("select max(xh) from " + items.table).toLong().toInt();
            for (qint64 item = last - count(items.table) + 1; item <= last; ++item) {
                // With a customer of his own for each item, the number of customers listed can be
                // compared with the number of open items. All are marked with tybz, so those who
                // still have something open must be listed regardless.
                const String code = "LSKH-" + String(item);
                execute("update HY_qxqp_repair_jiesuan_main set khcode = ? where xh = ?", {code, item});
                execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, tybz) values (?, 1)", {code});
            }
            DataStore choices("dw_salecustomer_info_list");
            choices.SetTransObject(sqlca);
            EXPECT_EQ(choices.Retrieve(), count(items.table + " where " + books.isOpen()));
        }
        // These items were never posted and have no balance, so they must be gone before the check
        // at the end of the test.
        execute("delete from " + items.table);
    }
}

// There only some documents have moved the running balances, and no statement has.
TEST_F(BooksTest, AnOlderDatabaseIsBroughtInLine) {
    QTemporaryDir folder;
    const QString source = "file:" + folder.filePath("business.db");
    // The connection of the fixture is given up for a database in a file, which can be closed,
    // changed and opened again.
    sqlca.Disconnect();
    openDatabase(source, false);
    // From here on the balances are spoiled in several ways: wrong amounts, missing rows, sums
    // that are off by 100, a payment no balance knows of, and items without their code.
    execute("update HY_qxqp_CW_YS_list set bcfse = 1, bcsk = 2, bcye = 3, qc = 4, qm = 5 where xh > 3");
    execute("delete from HY_qxqp_CW_YS_list where xh <= 3");
    execute("update HY_qxqp_CW_YF_list set yfye = yfye + 100");
    execute("update HY_qxqp_repair_jiesuan_main set by_3 = by_3 + 5, bcye = bcye - 5 where xh = 1"); // on a statement
    execute("update HY_qxqp_repair_ruzhang_main set gys_code = '' where xh in (3, 5)");
    const int settled = count("HY_qxqp_repair_ysjsd_detail where item_xh > 0");
    // Makes sure that there are settled lines to lose, or the comparison after reopening would
    // prove little.
    EXPECT_GT(settled, 5);
    sqlca.Disconnect();
    // The file is changed by its path, so the connection must be closed first. The path is what
    // follows the five characters of "file:".
    makeVersion1(source.mid(5));
    openDatabase(source, false);
    expectBooksAgree();
    EXPECT_EQ(count("HY_qxqp_repair_ysjsd_detail where item_xh > 0"), settled);
    // What is left on the balances in total must equal what is left on the booked items, so the
    // difference of the two sums is 0.
    EXPECT_EQ(value("select sum(bcye) - (select sum(bcye) from HY_qxqp_repair_jiesuan_main where by_1 <> '') "
                    "from HY_qxqp_CW_YS_list")
                  .toDecimal(),
              0);
}
} // namespace

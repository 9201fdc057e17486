/*
 * Checks that the sample business is consistent in itself: balances, documents, their lines and
 * the items owed for them. One database in memory is filled once and shared by the tests. Many
 * rules are put as queries for the rows that break them, so such a rule holds when its query
 * succeeds and finds nothing. Counts stand beside some of them where a rule could otherwise hold
 * for want of rows.
 */
#include "host/sample/sample.h"
#include "runtime/database/installation.h"
#include "runtime/datawindow/datastore.h"
#include "runtime/values/clock.h"

#include "tests/support/books.h"

#include <gtest/gtest.h>

#include <set>

class SampleTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        ASSERT_TRUE(db.Connect("memory:"));
        Installation::prepare(db, ":/database");
        addSample(db);
    }
    static void TearDownTestSuite() { db.Disconnect(); }

    // Rows that break a rule, with their first column.
    static void expectNone(const QString& sql) {
        String what;
        auto cursor = db.Open(sql);
        // A query that fails finds no rows either, so without this check a misspelled column would
        // pass for a rule that is kept.
        ASSERT_EQ(db.SQLCode, 0) << sql.toStdString() << db.SQLErrText.toStdString();
        if (cursor.Fetch(what))
            ADD_FAILURE() << what.text().toStdString() << " in: " << sql.toStdString();
    }
    // The text may go on after the table with a where clause. rows starts at -1, so a select that
    // stores nothing isn't read as an empty table.
    static Long count(const QString& from) {
        Long rows = -1;
        db.Select("select count(*) from " + from, {}, rows);
        return rows;
    }

    static inline u_transaction& db = sqlca;
};

TEST_F(SampleTest, ItemsBalance) {
    // What is open is the amount due less what was paid and by_3: 100 due with 60 in bcsk and 0 in
    // by_3 leaves 40 in bcye. A null is asked for on its own, since a comparison with it is never
    // true.
    expectNone("select yw_code from HY_qxqp_repair_jiesuan_main where bcye is null or bcye <> ysje - bcsk - by_3");
    expectNone("select yw_code from HY_qxqp_repair_ruzhang_main where bcye is null or bcye <> yfje - bcje - yfyh");
    expectNone("select yw_code from HY_qxqp_repair_jiesuan_main where by_1 = '已付清' and bcye <> 0");
    expectNone("select yw_code from HY_qxqp_repair_jiesuan_main where by_1 <> '已付清' and bcye = 0");
    expectNone("select yw_code from HY_qxqp_repair_ruzhang_main where zt = '已付清' and bcye <> 0");
    expectNone("select yw_code from HY_qxqp_repair_ruzhang_main where zt <> '已付清' and bcye = 0");
}

TEST_F(SampleTest, RunningBalancesAreSums) { expectBooksAgree(); }

TEST_F(SampleTest, NothingIsPaidOnAccount) {
    expectNone("select yw_code from HY_qxqp_repair_jiesuan_main where rzfangshi = '2' and bcsk <> 0");
    expectNone("select yw_code from HY_qxqp_repair_ruzhang_main where rzfs = '2' and bcje <> 0");
}

TEST_F(SampleTest, DocumentsMatchTheirItemsAndLines) {
    // Each row ties a document table to the items made from it: the item's kindColumn holds kind,
    // and its due must equal zje of the document. number is the document's column that the item's
    // yw_code refers to; just qp_jhdmain is found by another one, jhd_id.
    const struct {
        const char *document, *item, *kindColumn, *kind, *due;
        const char* number = "yw_code";
    } kinds[] = {
        {"HY_qxqp_wtd_repair_main", "HY_qxqp_repair_jiesuan_main", "zt", "jsd", "ysje"},
        {"HY_qxqp_qipei_XS_outstore_main", "HY_qxqp_repair_jiesuan_main", "zt", "xs", "ysje"},
        {"HY_qxqp_qipei_XS_tuihuo_main", "HY_qxqp_repair_jiesuan_main", "zt", "xsth", "ysje"},
        {"qp_jhdmain", "HY_qxqp_repair_ruzhang_main", "by_1", "进货单", "yfje", "jhd_id"},
        {"HY_qxqp_qipei_JH_Stock_main", "HY_qxqp_repair_ruzhang_main", "by_1", "配件采购入库单", "yfje"},
        {"HY_qxqp_qipei_JH_Cancel_main", "HY_qxqp_repair_ruzhang_main", "by_1", "配件采购退货单", "yfje"},
    };
    for (const auto& kind : kinds) {
        // Without items of this kind the next query would find nothing to object to.
        EXPECT_GT(count(QString("%1 where %2 = '%3'").arg(kind.item, kind.kindColumn, kind.kind)).toInt(), 0);
        expectNone(QString("select yw_code from %2 i where %3 = '%4' and not exists (select 1 from %1 d where "
                           "d.%6 = i.yw_code and d.zje = i.%5)")
                       .arg(kind.document, kind.item, kind.kindColumn, kind.kind, kind.due, kind.number));
    }
    // A sum over no rows is null and would make the whole comparison null, so isnull counts 0 for
    // an order without rows in HY_qxqp_wtd_repair_otherfree.
    expectNone("select yw_code from HY_qxqp_wtd_repair_main m where zje <> "
               "(select sum(ssje) from HY_qxqp_wtd_repair_xiangmu a where a.yw_code = m.yw_code) + "
               "(select sum(je) from hy_qxqp_car_repair_part b where b.yw_code = m.yw_code) + "
               "isnull((select sum(ssje) from HY_qxqp_wtd_repair_otherfree c where c.yw_code = m.yw_code), 0)");
    expectNone(
        "select yw_code from qp_jhdmain m where zje <> (select sum(je) from qp_jhdmx a where a.yw_code = m.yw_code)");
    // qp_danju_mx holds the lines of several kinds of documents, so a line belongs to a document
    // only by lb and number together.
    expectNone("select yw_code from qp_danju_main m where zje <> "
               "(select sum(je) from qp_danju_mx a where a.lb = m.lb and a.yw_code = m.yw_code)");
    for (const auto& [sales, kind] :
         {std::pair("HY_qxqp_qipei_XS_outstore_main", "xs"), {"HY_qxqp_qipei_XS_tuihuo_main", "xsth"}})
        expectNone(QString("select yw_code from %1 m where zje <> "
                           "isnull((select sum(je) from qp_danju_mx a where a.lb = '%2' and a.yw_code = m.yw_code), 0)")
                       .arg(sales, kind));
    expectNone("select po_no from HY_qxqp_cw_ys_jsd m where bcje <> "
               "(select sum(bcsk) from HY_qxqp_repair_ysjsd_detail a where a.po_no = m.po_no)");
    expectNone("select po_no from HY_qxqp_cw_yf_jsd m where bcje <> "
               "(select sum(bcje) from HY_qxqp_repair_yfjsd_detail a where a.by_2 = m.po_no)");
    // A jsje of 100 with payments of 30 and 20 must leave 50 in djye; without payments it leaves
    // the whole 100.
    expectNone("select yw_code from qx_jsd_fk m where djye <> jsje - "
               "isnull((select sum(bcje) from qx_jsd_fkmx a where a.yw_code = m.yw_code), 0)");
}

TEST_F(SampleTest, OrdersAreCollectedInOnePlace) {
    // A number in both tables would have its sum collected twice.
    expectNone("select yw_code from qx_jsd_fk where yw_code in (select yw_code from HY_qxqp_repair_jiesuan_main)");
    expectNone("select yw_code from qx_jsd_fk m where djye = 0 and not exists "
               "(select 1 from HY_qxqp_wtd_repair_main o where o.yw_code = m.yw_code and o.jsfs = '已付款')");
}

TEST_F(SampleTest, EveryTableThatIsShownHasRows) {
    const QStringList empty = {// kept elsewhere, or made while working
                               "safe_menu_right",
                               "sys_column",
                               "sys_item",
                               "HY_qxqp_wtd_repair_main_ckdj",
                               "qx_jsd_bz",
                               "Hy_qm_cg_order_main",
                               "Hy_qm_rk_storage_main",
                               "hy_jingpin_qipei_jh_cancel_main",
                               "hy_jingpin_qipei_kc_kucun_main",
                               "Car_SALE_OutStore",
                               "Car_Sale_DaiBan_Genjin"};
    // A table on the list may have rows but needn't; a new table needs a row in the sample or a
    // place on the list.
    for (const auto& table : Schema::current().tables())
        EXPECT_TRUE(empty.contains(table.name) || count(table.name).toInt() > 0) << table.name.toStdString();
    EXPECT_GE(count("HY_qxqp_wtd_repair_main").toInt(), 60);
    EXPECT_GE(count("ba_car_partinfo_list").toInt(), 120);
}

TEST_F(SampleTest, HappenedUntilToday) {
    expectNone("select yw_code from HY_qxqp_repair_jiesuan_main where yw_date > getdate()");
    EXPECT_GT(count("HY_qxqp_wtd_repair_main where djzt <> '完工已结算'").toInt(), 3);
}

// Else a list that is read anew would stand on another record than before.
TEST_F(SampleTest, ListsTellTheirRecordsApart) {
    for (const QString& name : Definition::all()) {
        DataStore list(name);
        const Definition& definition = *list.definition();
        if (definition.kind != Definition::Grid || definition.select.isEmpty())
            continue;
        std::vector<Any> arguments;
        int days = 0;
        // Dates are handed out as a range: the first date argument gets 2000-01-01, each later one
        // 2100-01-01. Other arguments get % as a pattern that fits any text, so that as few rows
        // as possible are left out.
        for (const Definition::Argument& argument : definition.arguments)
            arguments.push_back(!Any::isDate(argument.type) ? Any("%") : Any(QDate(days++ ? 2100 : 2000, 1, 1)));
        list.SetTransObject(db);
        list.retrieve(arguments);
        std::set<QString> records;
        for (long row = 1; row <= list.RowCount(); ++row) {
            QStringList key;
            for (const int column : definition.key())
                key << list.at(row, column).toString().text();
            EXPECT_TRUE(records.insert(key.join('|')).second)
                << name.toStdString() << ": " << key.join('|').toStdString();
        }
    }
}

/*
 * Checks the stored balances by queries that look for contradictions: each row found is a failure,
 * and no rows mean agreement. The checks go from the single items to the balances of customers and
 * suppliers, then back to items without a balance. All of it runs on sqlca, so it sees that
 * connection's uncommitted changes too.
 */
#include "tests/support/books.h"

#include "runtime/database/u_transaction.h"

#include "common/books/books.h"

#include <gtest/gtest.h>

namespace {
void expectNone(const QString& sql) {
    String what;
    auto found = sqlca.Open(sql);
    // The assertion leaves only this function, so the caller's other queries still run.
    ASSERT_EQ(sqlca.SQLCode, 0) << sql.toStdString() << '\n' << sqlca.SQLErrText.toStdString();
    while (found.Fetch(what))
        ADD_FAILURE() << what.text().toStdString() << " in: " << sql.toStdString();
}
} // namespace

void expectBooksAgree() {
    // Item b of supplier a
    const QString isHis = "isnull(b.gys_code, '') = isnull(a.gys_code, '') and (a.gys_code <> '' or b.gys_name = "
                          "a.gys_name)";
    // For example, ysje 100, by_3 10 and bcsk 30 demand bcfse 90 and bcye 60.
    expectNone("select yw_code from HY_qxqp_repair_jiesuan_main where isnull(by_1, '') <> '' and "
               "(isnull(bcye, 0) <> ysje - bcsk - by_3 or isnull(bcfse, 0) <> ysje - by_3)");
    expectNone("select yw_code from HY_qxqp_repair_ruzhang_main where isnull(zt, '') <> '' and "
               "isnull(bcye, 0) <> yfje - bcje - yfyh");
    for (const char* const sum : {"bcfse - isnull(sum(ysje - by_3), 0)", "bcsk - isnull(sum(bcsk), 0)",
                                  "bcye - isnull(sum(ysje - by_3 - bcsk), 0)"}) {
        // The text is split into the stored column, "bcfse", and the rest, "(sum(ysje - by_3),
        // 0)", before which the query puts isnull again. Without items the sum counts as 0.
        const QString column = QString(sum).section(' ', 0, 0), items = QString(sum).section(" - isnull", 1);
        expectNone("select a.cz from HY_qxqp_CW_YS_list a where a." + column + " <> (select isnull" + items +
                   " from HY_qxqp_repair_jiesuan_main b where b.kh = a.cz and isnull(b.cp, '') = isnull(a.cp, '') and "
                   "isnull(b.by_1, '') <> '')");
    }
    for (const char* const sum : {"zjyf - isnull(sum(yfje - yfyh), 0)", "jsyf - isnull(sum(bcje), 0)",
                                  "yfye - isnull(sum(yfje - yfyh - bcje), 0)"}) {
        const QString column = QString(sum).section(' ', 0, 0), items = QString(sum).section(" - isnull", 1);
        // A supplier with a code is matched by it alone; without one, the names must agree as
        // well.
        expectNone("select a.gys_name from HY_qxqp_CW_YF_list a where a." + column + " <> (select isnull" + items +
                   " from HY_qxqp_repair_ruzhang_main b where " + isHis + " and isnull(b.zt, '') <> '')");
    }
    // The sums above start from the balance rows and can't notice items whose party has none, so
    // these are sought from the other side.
    expectNone("select kh from HY_qxqp_repair_jiesuan_main i where isnull(by_1, '') <> '' and kh <> '' and not exists "
               "(select 1 from HY_qxqp_CW_YS_list a where a.cz = i.kh and isnull(a.cp, '') = isnull(i.cp, ''))");
    expectNone("select gys_name from HY_qxqp_repair_ruzhang_main b where isnull(zt, '') <> '' and gys_name <> '' and "
               "not exists (select 1 from HY_qxqp_CW_YF_list a where " +
               isHis + ")");
}

void balanceBooks() {
    Books::customers.balance();
    Books::suppliers.balance();
    ASSERT_TRUE(sqlca.Commit()) << sqlca.SQLErrText.toStdString();
}

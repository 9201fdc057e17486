/*
 * Checks how catalogue queries answer a wildcard and a literal search, and that one retail
 * customer list writes deletions but no edits. Rows are put in by SQL and then read back through
 * the answer helper, or through a DataStore bound to the test's own transaction.
 */
#include "tests/support/answers.h"
#include "tests/support/office.h"

class CatalogObjects : public Office {};

TEST_F(CatalogObjects, AnswerOthers) {
    // AB would match too if the underscore in A_ were taken as the one-character wildcard of LIKE.
    // Finding A_ alone shows that it is searched for literally.
    for (const char* const code : {"A_", "AB"}) {
        execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, tybj) values (?, ?, 1)",
                {code, code});
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id) values (?)", {code});
        execute("insert into BA_qxqp_repair_xiangmu_info (xmbh, mc) values (?, ?)", {code, code});
    }
    expectAnswers({{"dw_basic_provider_info_add_print", {"%"}, 2, "A_ AB"}, // the name, as on the card
                   {"dw_basic_provider_info_add_print", {"A_"}, 2, "A_"},
                   {"dw_customer_info_input_qx_add_print", {"%"}, "customer_id", "A_ AB"},
                   {"dw_customer_info_input_qx_add_print", {"A_"}, "customer_id", "A_"},
                   {"dw_xiangmu_add", {"%"}, "xmbh", "A_ AB"},
                   {"dw_xiangmu_add", {"A_"}, "xmbh", "A_"},
                   {"dw_basic_gonghuoshang_info_ddw", {}, 1, "A_ AB"}});
}

TEST_F(CatalogObjects, OthersDeleteRetailCustomersAndChangeNone) {
    for (const char* const name : {"李明", "王芳"})
        execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz) values (?, ?)", {name, name});
    DataStore customers("dw_basic_lingshou_customer_weihu");
    customers.SetTransObject(sqlca);
    ASSERT_EQ(customers.Retrieve(), 2);
    // One edit and one deletion wait for the same update.
    customers.SetItem(1, "cz", "李四");
    customers.DeleteRow(2);
    EXPECT_EQ(customers.Update(), 1);
    sqlca.Commit();
    EXPECT_EQ(row("BA_qxqp_repair_salecustomer_info", "cz"), "李明");
}

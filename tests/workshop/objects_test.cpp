/*
 * Stores a few rows, then checks which of them data objects return for given arguments, in what
 * order, and which columns an update writes back. Each case for expectAnswers holds a data object,
 * its arguments, a column and the values expected there.
 */
#include "tests/support/answers.h"
#include "tests/support/office.h"

class WorkshopObjects : public Office {};

TEST_F(WorkshopObjects, AnswerOthers) {
    for (const char* const name : {"A_", "AB"})
        execute("insert into HY_qxqp_CW_YF_list (gys_name) values (?)", {name});
    execute("insert into HY_qxqp_qipei_XS_outstore_main (yw_code, khmc, khcode) values ('XS1', '宋佳', 'K1')");
    execute("insert into qp_danju_mx (lb, yw_code, pjbm) values ('xs', 'XS1', '0001')");
    execute("insert into qp_jhdmain (yw_code, jhd_id, zd_date) values ('2017', 'JH1', '2017-01-06 17:30:00'), "
            "('2018', 'JH2', '2017-01-07 08:00:00')");
    execute("insert into HY_qxqp_wtd_repair_main (yw_code, yw_date) values ('WX1', '2017-01-06 09:00:00'), "
            "('WX2', '2017-01-06 10:00:00')");

    const Date day(2017, 1, 6);
    const char* const orders = "dw_car_repair_wtd_main_grid_find_new";
    expectAnswers({{"d_jsjh_fkretrieve", {"%"}, "gys_name", "A_ AB"},
                   {"d_jsjh_fkretrieve", {"A_"}, "gys_name", "A_"},
                   {"d_xs_jyls", {"宋佳", "0001"}, "yw_code", "XS1"},
                   {"d_jh_jhd_main", {day, day}, "yw_code", "2017"},
                   {"d_jh_jhd_main_grid", {day, day}, "yw_code", "2017"},
                   {"d_jh_jhd_main_grid", {day, day}, "jhd_id", "JH1"},
                   {orders, {"%", "2017-01-06", "2017-01-06"}, "yw_code", "WX2 WX1"},
                   {orders, {"%", "2017-01-06 08:00:00", "2017-01-06 09:00:00"}, "yw_code", "WX1"}});
}

TEST_F(WorkshopObjects, OthersChangeTheStatusOfAnOrder) {
    execute("insert into qp_jhddmain (yw_code, gys) values ('DD1', '东方配件')");
    DataStore orders("d_jh_jhdd_main_grid");
    orders.SetTransObject(sqlca);
    ASSERT_EQ(orders.Retrieve(), 1);
    orders.SetItem(1, "zt", "已进货");
    // This change isn't written back, unlike the one to zt.
    orders.SetItem(1, "gys", "宏达配件");
    EXPECT_EQ(orders.Update(), 1);
    sqlca.Commit();
    EXPECT_EQ(row("qp_jhddmain", "zt gys"), "已进货 东方配件");
}

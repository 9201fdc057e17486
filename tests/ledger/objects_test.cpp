/*
 * Stores a few ledger rows in the fixture's database and checks which of them a series of data
 * objects, addressed by name, returns for given arguments. The one test works in two rounds on the
 * same rows: first with names and dates in place, then after updates have emptied several of them,
 * so the second round depends on what the first has inserted. An expectation holds the object, its
 * arguments, a column by name or number, and that column's values over the rows found, joined by
 * blanks.
 */
#include "tests/support/answers.h"
#include "tests/support/office.h"

#include "runtime/values/functions.h"

class LedgerObjects : public Office {};

TEST_F(LedgerObjects, AnswerOthers) {
    // The underscore is the point of this pair: taken as a pattern, "A_" would match "AB" as well.
    // The expectations want "A_ AB" for "%" but "A_" alone for the argument "A_", so it has to be
    // compared as a plain character.
    for (const char* const code : {"A_", "AB"}) {
        execute("insert into HY_qxqp_cw_custom_fy (yw_code) values (?)", {code});
        execute("insert into HY_qxqp_cw_custom_ys (po_no, kh_code) values (?, 'K1')", {code});
        execute("insert into hy_qxqp_pzgl_main (pz_code) values (?)", {code});
        execute("insert into hy_qxqp_pzgl_detail (pz_code) values (?)", {code});
    }
    execute("insert into HY_qxqp_repair_fanruzhang_rizhi (yw_code, yw_date) values ('X1', '2017-01-06 17:30:00')");
    execute("insert into HY_qxqp_repair_jiesuan_main (yw_code, yw_date, cp, kh, by_1) "
            "values ('X1', '2017-01-06 17:30:00', '粤A1', '李明', '挂账')");
    execute("insert into HY_qxqp_repair_ruzhang_main (yw_code, yw_date, gys_code, zt) "
            "values ('R1', '2017-01-06 17:30:00', 'G1', '挂账')");
    execute("insert into HY_qxqp_cw_yf_jsd (po_no, gys_code, gys_name, sh_date) "
            "values ('P1', 'G1', '东方配件', '2017-01-06 17:30:00')");
    // Ties the purchase R1 to the statement P1, whose po_no stands in by_2. Asked for the
    // supplier's name in P1, the report can answer R1 through this link.
    execute("insert into HY_qxqp_repair_yfjsd_detail (by_2, yw_code) values ('P1', 'R1')");
    execute("insert into HY_qxqp_cw_business_yf (po_no, gys_code, szfs) values ('Y1', 'G1', '供货商预付款')");
    execute("insert into HY_qxqp_cw_business_fy (yw_code, gys_code, szfs) values ('F1', 'G1', '应付款')");
    execute("insert into HY_qxqp_cw_ys_jsd (po_no, kh_code, kh_name, sh_date) "
            "values ('A1', 'K1', '李明', '2017-01-06 17:30:00')");
    execute("insert into HY_qxqp_repair_ysjsd_detail (po_no, yw_code) values ('A1', 'X1')");

    // The rows are stamped 17:30, so a period from day to day finds them only if its last day
    // counts to the end. Compared with midnight of 6 January, X1 would drop out.
    const Date day(2017, 1, 6), next(2017, 1, 7);
    expectAnswers({{"dw_car_cw_custom_fy", {"%"}, "yw_code", "A_ AB"},
                   {"dw_car_cw_custom_fy", {"A_"}, "yw_code", "A_"},
                   {"dw_car_cw_custom_ys", {"%"}, "po_no", "A_ AB"},
                   {"dw_car_cw_custom_ys", {"A_"}, "po_no", "A_"},
                   {"dw_car_cw_custom_ys", {"A_"}, 2, "K1"},
                   {"dw_car_repair_cw_pz_main", {"%"}, "pz_code", "A_ AB"},
                   {"dw_car_repair_cw_pz_main", {"A_"}, "pz_code", "A_"},
                   {"dw_car_repair_cw_pz_detail", {"%"}, "pz_code", "A_ AB"},
                   {"dw_car_repair_cw_pz_detail", {"A_"}, "pz_code", "A_"},
                   {"d_car_repair_cw_pz", {"%"}, "pz_code", "A_ AB"},
                   {"d_car_repair_cw_pz", {"A_"}, "pz_code", "A_"},
                   {"dw_car_repair_cw_frz_rizhi", {day, day, "%", "%"}, "yw_code", "X1"},
                   {"dw_car_cw_business_yf", {"Y1"}, 2, "G1"},
                   {"dw_car_cw_business_fy", {"F1"}, 3, "G1"},
                   {"dw_car_cw_business_fy_detail", {"R1"}, 2, "G1"},
                   {"dw_car_repair_cw_yf_jsd_report", {"东方%", day, day}, "yw_code", "R1"},
                   {"dw_car_repair_cw_ys_jsd_report", {day, day, "李%"}, "yw_code", "X1"},
                   {"dw_car_repair_wtd_cw_detail", {day, next, "%", "%"}, 1, "2017-01-06 17:30:00"},
                   {"dw_car_repair_cw_sz_mingxi", {day, next}, "compute_0003", "粤A1李明X1 G1R1"}});

    // "%" means all, without a name or subject, too, and a period without a first day what has no date.
    const Date none;
    execute("update HY_qxqp_repair_jiesuan_main set yw_date = null");
    execute("update HY_qxqp_repair_ruzhang_main set yw_date = null");
    execute("update HY_qxqp_cw_yf_jsd set gys_name = null");
    execute("update HY_qxqp_cw_ys_jsd set kh_name = null");
    // This object is asked with a first day, so its rows need a date within the period.
    execute("update hy_qxqp_pzgl_main set pz_date = '2017-01-06'");
    expectAnswers({{"dw_car_repair_cw_yf_jsd_report", {"%", day, day}, "yw_code", "R1"},
                   {"dw_car_repair_cw_ys_jsd_report", {day, day, "%"}, "yw_code", "X1"},
                   {"d_car_repair_cw_find", {day, next, "%", "%"}, "pz_code", "A_ AB"},
                   {"dw_car_repair_cw_ys_detail", {none, next, "%", "%"}, "yw_code", "X1"},
                   {"dw_car_repair_wtd_cw_detail", {none, next, "%", "%"}, "yw_code", "R1"},
                   {"dw_car_repair_cw_yszk", {none, next, "%"}, "yw_code", "X1"},
                   {"dw_car_repair_cw_yfzk", {"%", none, next}, "yw_code", "R1"},
                   {"dw_car_repair_cw_sz_mingxi", {none, next}, "compute_0003", "粤A1李明X1 G1R1"},
                   {"dw_car_repair_cw_sz_mingxi", {day, next}, "compute_0003", ""}});
    EXPECT_EQ(DataStore("dw_car_repair_cw_find_kjkm").Describe("t_1.text").text(), "序号");
}

-- Where thousands of vehicles have one owner, or none who is known, each is found by its plate, too. The program adds up
-- the running balances anew, with what other programs have booked.
create index HY_qxqp_repair_jiesuan_main_kh_cp on HY_qxqp_repair_jiesuan_main (kh, cp);
create index HY_qxqp_CW_YS_list_cz_cp on HY_qxqp_CW_YS_list (cz, cp);

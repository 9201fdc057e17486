-- The lists of orders and sales find what is recent or unpaid in an index alone.
drop index HY_qxqp_wtd_repair_main_yw_date_yw_code on HY_qxqp_wtd_repair_main
go
create index HY_qxqp_wtd_repair_main_yw_date_yw_code_jsfs on HY_qxqp_wtd_repair_main (yw_date, yw_code, jsfs)
go
drop index HY_qxqp_qipei_XS_outstore_main_rq_yw_code on HY_qxqp_qipei_XS_outstore_main
go
create index HY_qxqp_qipei_XS_outstore_main_rq_yw_code_zt on HY_qxqp_qipei_XS_outstore_main (rq, yw_code, zt)
go
drop index HY_qxqp_qipei_XS_tuihuo_main_rq_yw_code on HY_qxqp_qipei_XS_tuihuo_main
go
create index HY_qxqp_qipei_XS_tuihuo_main_rq_yw_code_zt on HY_qxqp_qipei_XS_tuihuo_main (rq, yw_code, zt)

-- Lists and reports find their rows by an index.
drop index HY_qxqp_wtd_repair_main_yw_date on HY_qxqp_wtd_repair_main
go
create index HY_qxqp_wtd_repair_main_yw_date_yw_code on HY_qxqp_wtd_repair_main (yw_date, yw_code)
go
create index HY_qxqp_wtd_repair_main_gjwg_date on HY_qxqp_wtd_repair_main (gjwg_date)
go
create index HY_qxqp_qipei_XS_outstore_main_rq_yw_code on HY_qxqp_qipei_XS_outstore_main (rq, yw_code)
go
create index HY_qxqp_qipei_XS_tuihuo_main_rq_yw_code on HY_qxqp_qipei_XS_tuihuo_main (rq, yw_code)
go
create index HY_qxqp_wtd_repair_xiangmu_wg_date on HY_qxqp_wtd_repair_xiangmu (wg_date)
go
create index HY_qxqp_wtd_repair_xiangmu_fb_wg_date on HY_qxqp_wtd_repair_xiangmu_fb (wg_date)
go
create index HY_qxqp_repair_ruzhang_main_gys_name on HY_qxqp_repair_ruzhang_main (gys_name)
go
-- An audited line knows the item that it settled. The program finds those of older lines.
alter table HY_qxqp_repair_ysjsd_detail add item_xh bigint
go
alter table HY_qxqp_repair_yfjsd_detail add item_xh bigint

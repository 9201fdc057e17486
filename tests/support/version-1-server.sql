-- The tables that version 1 of the program made on a server: they never change.
create table schema_version (version int not null)
go
create table fb_khzl (rid bigint identity primary key, zgs nvarchar(200), gs nvarchar(200), lxdh nvarchar(50), cz nvarchar(50), dz nvarchar(200), tybz nvarchar(1) not null default N'0')
go
create table safe_menu_right (menu_id nvarchar(50) not null, user_id nvarchar(50) not null, primary key (menu_id, user_id))
go
create table qx_user (user_code nvarchar(20) not null, operid nvarchar(20) not null, fopername nvarchar(50) not null, organ nvarchar(50), password nvarchar(200), pjjj_right bigint default 0, use_pycode bigint default 1, tybz bigint default 0, primary key (user_code))
go
create unique index qx_user_operid on qx_user (operid)
go
create unique index qx_user_fopername on qx_user (fopername)
go
create table sys_setting (name nvarchar(50) not null, value nvarchar(200), primary key (name))
go
create table sys_column (column_c nvarchar(100) not null, newname nvarchar(100), primary key (column_c))
go
create table sys_item (item_id nvarchar(20) not null, memo nvarchar(200), primary key (item_id))
go
create table HY_qxqp_wtd_repair_main_ckdj (yw_code nvarchar(50) not null, ckpicture varbinary(max), primary key (yw_code))
go
create table BA_qxqp_car_type_info (xh bigint identity primary key, mc nvarchar(60), lb nvarchar(20), tybz bigint)
go
create table fb_cz (xh bigint identity primary key, mc nvarchar(60), qc decimal(19, 2), tybz bigint, pycode nvarchar(30), lb nvarchar(20))
go
create index fb_cz_mc on fb_cz (mc)
go
create table BA_qxqp_repair_gongyi_info (xh bigint identity primary key, mc nvarchar(60), tybz bigint)
go
create table BA_qxqp_repair_type_info (xh bigint identity primary key, mc nvarchar(20), tybz bigint, memo nvarchar(100))
go
create table BA_qxqp_repair_xiangmu_info (xh bigint identity primary key, lb nvarchar(20), xmbh nvarchar(10), mc nvarchar(200), wxgz nvarchar(60), xlf decimal(19, 2), pgzje decimal(19, 2), gsdj decimal(19, 2), pgzgs decimal(19, 2), tybz bigint, pycode nvarchar(30), bz nvarchar(200))
go
create index BA_qxqp_repair_xiangmu_info_lb on BA_qxqp_repair_xiangmu_info (lb)
go
create unique index BA_qxqp_repair_xiangmu_info_xmbh on BA_qxqp_repair_xiangmu_info (xmbh) where xmbh <> ''
go
create table BA_qxqp_otherfree_shezhi_info (xh bigint identity primary key, fymc nvarchar(200), fy decimal(19, 2), cb decimal(19, 2), bz nvarchar(200), tybz bigint)
go
create table BA_qxqp_repair_xiulizhu_info (xh bigint identity primary key, bh nvarchar(50), mc nvarchar(60), tybz bigint)
go
create table ba_basic_repair_xinzhi_setting (rid bigint identity primary key, 编号 bigint, 维修性质 nvarchar(100))
go
create table ba_repair_renyuan_info (rid bigint identity primary key, 编号 nvarchar(10), 修理人 nvarchar(20), 备注 nvarchar(20))
go
create table HY_qxqp_repair_baoxian_info (rid bigint identity primary key, bh nvarchar(10), mc nvarchar(30), tybz bigint default 0)
go
create table HY_qxqp_repair_suopei_info (rid bigint identity primary key, xh bigint, mc nvarchar(40), type bigint)
go
create table BA_qxqp_basic_depart_info (rid bigint identity primary key, bm_bh nvarchar(10), bm_mc nvarchar(50), tybz bigint)
go
create table HY_qxqp_repair_xianzhong_info (rid bigint identity primary key, bh nvarchar(10), xz nvarchar(50), tybz bigint)
go
create table BA_qxqp_cangku_info (xh bigint identity primary key, 仓库号 nvarchar(50), mc nvarchar(60), tybz bigint)
go
create table BA_qxqp_saleprice_xishu_info (xh bigint identity primary key, s_je decimal(19, 2), e_je decimal(19, 2), lsbl decimal(19, 2), pflb decimal(19, 2))
go
create table BA_qxqp_paigong_type_info (xh bigint identity primary key, fs bigint, je decimal(19, 2))
go
create table fb_bzbm (xh bigint identity primary key, namez nvarchar(40), namey nvarchar(40), rmbhl decimal(19, 6), myhl decimal(19, 6), tybj bigint)
go
create table BA_qxqp_lingliao_psn_info (xh bigint identity primary key, mc nvarchar(60), tybz bigint)
go
create table BA_qxqp_receive_psn_info (xh bigint identity primary key, jcr nvarchar(20), tybz bigint)
go
create table BA_customar_type_info (rid bigint identity primary key, 客户类型编号 nvarchar(10), 客户类型 nvarchar(10), 备注 nvarchar(10), 是否停用 nvarchar(10))
go
create table BA_qxqp_pay_type_info (xh bigint identity primary key, namez nvarchar(40), tybj bigint)
go
create table BA_qxqp_zffs_info (zffs nvarchar(20) not null, tybz bigint, primary key (zffs))
go
create table BA_qxqp_unit_info (xh bigint identity primary key, mc nvarchar(20))
go
create table fb_qy (qy_code nvarchar(10) not null, qy_name nvarchar(60), tybz bigint, fatherid nvarchar(80), primary key (qy_code))
go
create table BA_qxqp_car_flower_info (xh bigint identity primary key, mc nvarchar(60), tybz bigint default 0)
go
create table BA_qxqp_repair_repaircustomer_info (xh bigint identity primary key, mc nvarchar(60), pycode nvarchar(60), customer_id nvarchar(50) not null, phone nvarchar(40), mobile nvarchar(40), linkman nvarchar(16), address nvarchar(80), postcode nvarchar(10), web nvarchar(60), email nvarchar(40), oicq nvarchar(20), bank nvarchar(30), banknumber nvarchar(40), fax nvarchar(20), custsource nvarchar(20), custtype nvarchar(20), custarea nvarchar(30), custgrade nvarchar(20), custattach nvarchar(20), custflag nvarchar(1), regidate datetime2(0), custom1 nvarchar(40), custom2 nvarchar(40), custom3 nvarchar(40), custom4 nvarchar(40), custom5 nvarchar(40), forshort nvarchar(20), shortpy nvarchar(20), dept nvarchar(50), shares nvarchar(20), cz nvarchar(60), cx nvarchar(60), fdjhm nvarchar(60), cjhm nvarchar(60), bxzl nvarchar(60), bx_dates date, bx_datee date, ns_date date, sc_date date, xszk decimal(19, 2), 录入人 nvarchar(50), birthday datetime2(0), card_id nvarchar(20), bxgs nvarchar(50))
go
create index BA_qxqp_repair_repaircustomer_info_mc on BA_qxqp_repair_repaircustomer_info (mc)
go
create unique index BA_qxqp_repair_repaircustomer_info_customer_id on BA_qxqp_repair_repaircustomer_info (customer_id)
go
create index BA_qxqp_repair_repaircustomer_info_custarea on BA_qxqp_repair_repaircustomer_info (custarea)
go
create index BA_qxqp_repair_repaircustomer_info_cz on BA_qxqp_repair_repaircustomer_info (cz)
go
create table BA_qxqp_repair_salecustomer_info (xh bigint identity primary key, cz nvarchar(60), tybz bigint, qc decimal(19, 2), pycode nvarchar(60), phone nvarchar(40), mobile nvarchar(40), linkman nvarchar(16), customer_id nvarchar(50) not null, address nvarchar(80), postcode nvarchar(10), 录入人 nvarchar(50), payment nvarchar(50), card_id nvarchar(20), memo nvarchar(250), fullname nvarchar(20), custsource nvarchar(20), custtype nvarchar(20), custgrade nvarchar(20), custattach nvarchar(20), custarea nvarchar(30))
go
create unique index BA_qxqp_repair_salecustomer_info_customer_id on BA_qxqp_repair_salecustomer_info (customer_id)
go
create index BA_qxqp_repair_salecustomer_info_custarea on BA_qxqp_repair_salecustomer_info (custarea)
go
create table BA_qxqp_repair_gonghuoshang_info (xh bigint identity primary key, gys_type nvarchar(50) not null, gys_name nvarchar(60) not null, pycode nvarchar(50), zyyw nvarchar(30), dz nvarchar(200), lxr nvarchar(60), dh nvarchar(60), sj nvarchar(14), fax nvarchar(14), email nvarchar(60), web nvarchar(60), khh nvarchar(20), sh nvarchar(50), kfdz nvarchar(50), kfdh nvarchar(20), ywy nvarchar(50), tybj bigint, bz nvarchar(200), jsfs nvarchar(10), yfk decimal(19, 2), qc decimal(19, 2), thqc decimal(19, 4))
go
create unique index BA_qxqp_repair_gonghuoshang_info_gys_type on BA_qxqp_repair_gonghuoshang_info (gys_type)
go
create unique index BA_qxqp_repair_gonghuoshang_info_gys_name on BA_qxqp_repair_gonghuoshang_info (gys_name)
go
create table Hy_qm_cg_order_main (rid bigint identity primary key, cus_code nvarchar(50))
go
create table Hy_qm_rk_storage_main (rid bigint identity primary key, cus_code nvarchar(50))
go
create table HY_qxqp_repair_jiesuan_main (xh bigint identity primary key, yw_date datetime2(0), kh nvarchar(60), khcode nvarchar(50), cp nvarchar(60), yw_code nvarchar(50), qc decimal(19, 2), qm decimal(19, 2), bcfse decimal(19, 2), ysje decimal(19, 2), bcsk decimal(19, 2) default 0, by_3 decimal(19, 2) default 0, bcye decimal(19, 2), CustomerFree decimal(19, 2), zt nvarchar(20), by_1 nvarchar(60), by_2 nvarchar(60), by_4 datetime2(0), by_5 bigint, xszt bigint, rzfangshi nvarchar(50), bz nvarchar(200))
go
create index HY_qxqp_repair_jiesuan_main_yw_date on HY_qxqp_repair_jiesuan_main (yw_date)
go
create index HY_qxqp_repair_jiesuan_main_kh on HY_qxqp_repair_jiesuan_main (kh)
go
create index HY_qxqp_repair_jiesuan_main_yw_code on HY_qxqp_repair_jiesuan_main (yw_code)
go
create index HY_qxqp_repair_jiesuan_main_khcode_yw_code on HY_qxqp_repair_jiesuan_main (khcode, yw_code)
go
create table HY_qxqp_CW_YS_list (xh bigint identity primary key, cp nvarchar(60), cz nvarchar(60), qc decimal(19, 2), qm decimal(19, 2), bcfse decimal(19, 2) default 0, bcsk decimal(19, 2) default 0, bcye decimal(19, 2) default 0, cz_date datetime2(0), czr nvarchar(50), zjys decimal(19, 2))
go
create index HY_qxqp_CW_YS_list_cp on HY_qxqp_CW_YS_list (cp)
go
create index HY_qxqp_CW_YS_list_cz on HY_qxqp_CW_YS_list (cz)
go
create table HY_qxqp_repair_ruzhang_main (xh bigint identity primary key, yw_date datetime2(0), js_date datetime2(0), gys_code nvarchar(50), gys_name nvarchar(60), yw_code nvarchar(50), zje decimal(19, 4), yfje decimal(19, 4), yhje decimal(19, 4) default 0, yfyh decimal(19, 4) default 0, bcje decimal(19, 4) default 0, bcye decimal(19, 4), qcye decimal(19, 4), qmye decimal(19, 4), suppyfree decimal(19, 2), zt nvarchar(20), by_1 nvarchar(60), by_2 nvarchar(60), rzfs nvarchar(50), bz nvarchar(200), xszt bigint, lrr nvarchar(50), ywy nvarchar(50))
go
create index HY_qxqp_repair_ruzhang_main_yw_date on HY_qxqp_repair_ruzhang_main (yw_date)
go
create index HY_qxqp_repair_ruzhang_main_js_date on HY_qxqp_repair_ruzhang_main (js_date)
go
create index HY_qxqp_repair_ruzhang_main_yw_code on HY_qxqp_repair_ruzhang_main (yw_code)
go
create index HY_qxqp_repair_ruzhang_main_gys_code_yw_code on HY_qxqp_repair_ruzhang_main (gys_code, yw_code)
go
create table HY_qxqp_CW_YF_list (ID bigint identity primary key, gys_code nvarchar(50), gys_name nvarchar(60) not null, qcye decimal(19, 4), qmye decimal(19, 4), zy nvarchar(50), zjyf decimal(19, 4) default 0, jsyf decimal(19, 4) default 0, yfye decimal(19, 4) default 0, cz_date datetime2(0), czr nvarchar(50))
go
create unique index HY_qxqp_CW_YF_list_gys_code on HY_qxqp_CW_YF_list (gys_code) where gys_code <> ''
go
create unique index HY_qxqp_CW_YF_list_gys_name on HY_qxqp_CW_YF_list (gys_name)
go
create table BA_qxqp_repair_frzyy_info (xh bigint identity primary key, frzyy nvarchar(200))
go
create table HY_qxqp_repair_fanruzhang_rizhi (rid bigint identity primary key, yw_date datetime2(0), yw_code nvarchar(50), kh nvarchar(60), cp nvarchar(60), sk_date datetime2(0), qc decimal(19, 2), qm decimal(19, 2), bcfse decimal(19, 2), bcsk decimal(19, 2), bcye decimal(19, 2), by_3 decimal(19, 2), ysje decimal(19, 2), rzfs nvarchar(50), zt nvarchar(20), bz nvarchar(200), sc_date datetime2(0), scr nvarchar(50), yysm nvarchar(200))
go
create table HY_qxqp_wtd_repair_main (xh bigint identity primary key, yw_code nvarchar(50) not null, jsd_id nvarchar(50), yw_date datetime2(0), cp nvarchar(60), cx nvarchar(60), cz nvarchar(60), czdh nvarchar(40), khdz nvarchar(80), lxr nvarchar(60), lxdh nvarchar(60), khly nvarchar(20), jcr nvarchar(20), gzk nvarchar(20), fdjhm nvarchar(60), cjhm nvarchar(60), jc_date datetime2(0), gjwg_date datetime2(0), js_date datetime2(0), cc_date datetime2(0), jclc nvarchar(20), yl nvarchar(20), xllb nvarchar(20), djzt nvarchar(20), jsfs nvarchar(20), zt nvarchar(20), sh bigint default 0, xszt bigint default 1, zje decimal(19, 4), gjxlfy decimal(19, 4), gjljfy decimal(19, 4), yj decimal(19, 4), wxfzj decimal(19, 4), wxzk decimal(19, 4), wxcb decimal(19, 4), clfzj decimal(19, 4), clzk decimal(19, 4), clcb decimal(19, 4), fjfzj decimal(19, 4), fjfzk decimal(19, 4), fjfcb decimal(19, 4), dw nvarchar(200), sxr nvarchar(30), fphm nvarchar(30))
go
create unique index HY_qxqp_wtd_repair_main_yw_code on HY_qxqp_wtd_repair_main (yw_code)
go
create index HY_qxqp_wtd_repair_main_jsd_id on HY_qxqp_wtd_repair_main (jsd_id)
go
create index HY_qxqp_wtd_repair_main_yw_date on HY_qxqp_wtd_repair_main (yw_date)
go
create table HY_qxqp_wtd_repair_main_bx (rid bigint identity primary key, yw_code nvarchar(50), lp_code nvarchar(50), jsfs nvarchar(20), djzt nvarchar(20))
go
create index HY_qxqp_wtd_repair_main_bx_yw_code on HY_qxqp_wtd_repair_main_bx (yw_code)
go
create index HY_qxqp_wtd_repair_main_bx_lp_code on HY_qxqp_wtd_repair_main_bx (lp_code)
go
create table HY_qxqp_wtd_repair_main_sp (rid bigint identity primary key, yw_code nvarchar(50), sp_code nvarchar(50), jsfs nvarchar(20), djzt nvarchar(20))
go
create index HY_qxqp_wtd_repair_main_sp_yw_code on HY_qxqp_wtd_repair_main_sp (yw_code)
go
create index HY_qxqp_wtd_repair_main_sp_sp_code on HY_qxqp_wtd_repair_main_sp (sp_code)
go
create table HY_qxqp_qipei_XS_outstore_main (rid bigint identity primary key, yw_code nvarchar(50) not null, zt nvarchar(20) default N'未入账', rq datetime2(0), khmc nvarchar(60), cp nvarchar(60), khcode nvarchar(50), zje decimal(19, 2), sh bigint default 0)
go
create unique index HY_qxqp_qipei_XS_outstore_main_yw_code on HY_qxqp_qipei_XS_outstore_main (yw_code)
go
create table HY_qxqp_qipei_XS_tuihuo_main (rid bigint identity primary key, yw_code nvarchar(50) not null, zt nvarchar(20) default N'未入账', rq datetime2(0), khmc nvarchar(60), cp nvarchar(60), khcode nvarchar(50), zje decimal(19, 2), sh bigint default 0)
go
create unique index HY_qxqp_qipei_XS_tuihuo_main_yw_code on HY_qxqp_qipei_XS_tuihuo_main (yw_code)
go
create table HY_qxqp_qipei_JH_Stock_main (rid bigint identity primary key, yw_code nvarchar(50) not null, zt nvarchar(20) default N'未入账', zd_date datetime2(0), gys_code nvarchar(50), gys_name nvarchar(60), zje decimal(19, 4), sh bigint default 0)
go
create unique index HY_qxqp_qipei_JH_Stock_main_yw_code on HY_qxqp_qipei_JH_Stock_main (yw_code)
go
create table HY_qxqp_qipei_JH_Cancel_main (rid bigint identity primary key, yw_code nvarchar(50) not null, zt nvarchar(20) default N'未入账', zd_date datetime2(0), gys_code nvarchar(50), gys_name nvarchar(60), zje decimal(19, 4), sh bigint default 0)
go
create unique index HY_qxqp_qipei_JH_Cancel_main_yw_code on HY_qxqp_qipei_JH_Cancel_main (yw_code)
go
create table HY_qxqp_cw_ys_jsd (xh bigint identity primary key, po_no nvarchar(50) not null, kh_code nvarchar(50), kh_name nvarchar(60), kh_dz nvarchar(200), fkfs nvarchar(50), bcje decimal(19, 2), zje decimal(19, 2), yfje decimal(19, 2), yhje decimal(19, 2), po_date datetime2(0), czr nvarchar(50), shr nvarchar(50), sh_date datetime2(0), by_2 nvarchar(50), bz nvarchar(200), by_5 bigint not null default 0)
go
create unique index HY_qxqp_cw_ys_jsd_po_no on HY_qxqp_cw_ys_jsd (po_no)
go
create index HY_qxqp_cw_ys_jsd_czr on HY_qxqp_cw_ys_jsd (czr)
go
create table HY_qxqp_repair_ysjsd_detail (xh bigint identity primary key, po_no nvarchar(50), yw_code nvarchar(50), yw_date datetime2(0), kh_code nvarchar(50), kh_name nvarchar(60), cp nvarchar(60), zje decimal(19, 2), ysje decimal(19, 2), by_3 decimal(19, 2), bcye decimal(19, 2), bcsk decimal(19, 2), yhje decimal(19, 2), qc decimal(19, 2), qm decimal(19, 2), xz bigint, zt nvarchar(20), by_1 nvarchar(60), rzfangshi nvarchar(50), xszt bigint, bz nvarchar(200), by_4 datetime2(0))
go
create index HY_qxqp_repair_ysjsd_detail_po_no on HY_qxqp_repair_ysjsd_detail (po_no)
go
create table HY_qxqp_repair_zhengche_kh (kh_bh nvarchar(50) not null, kh_name nvarchar(60), dz nvarchar(200), primary key (kh_bh))
go
create table HY_qxqp_cw_yf_jsd (xh bigint identity primary key, po_no nvarchar(50) not null, gys_code nvarchar(50), gys_name nvarchar(60), gys_dz nvarchar(200), gys_sh nvarchar(50), bank nvarchar(50), ban_zh nvarchar(50), fkfs nvarchar(50), bcje decimal(19, 4), po_date datetime2(0), czr nvarchar(50), shr nvarchar(50), sh_date datetime2(0), bz nvarchar(200), by_5 bigint not null default 0)
go
create unique index HY_qxqp_cw_yf_jsd_po_no on HY_qxqp_cw_yf_jsd (po_no)
go
create index HY_qxqp_cw_yf_jsd_czr on HY_qxqp_cw_yf_jsd (czr)
go
create table HY_qxqp_repair_yfjsd_detail (xh bigint identity primary key, by_2 nvarchar(60), gys_code nvarchar(50), gys_name nvarchar(60), yw_code nvarchar(50), by_1 nvarchar(60), yw_date datetime2(0), js_date datetime2(0), zje decimal(19, 4), yfje decimal(19, 4), yfyh decimal(19, 4), bcye decimal(19, 4), yhje decimal(19, 4), bcje decimal(19, 4), by_3 decimal(19, 2), xz bigint, zt nvarchar(20), rzfs nvarchar(50), ywy nvarchar(50), lrr nvarchar(50), bz nvarchar(200))
go
create index HY_qxqp_repair_yfjsd_detail_by_2 on HY_qxqp_repair_yfjsd_detail (by_2)
go
create table HY_jingpin_qipei_JH_Stock_main (rid bigint identity primary key, yw_code nvarchar(50) not null, zt nvarchar(20) default N'未入账')
go
create unique index HY_jingpin_qipei_JH_Stock_main_yw_code on HY_jingpin_qipei_JH_Stock_main (yw_code)
go
create table hy_jingpin_qipei_jh_cancel_main (rid bigint identity primary key, yw_code nvarchar(50) not null, zt nvarchar(20) default N'未入账')
go
create unique index hy_jingpin_qipei_jh_cancel_main_yw_code on hy_jingpin_qipei_jh_cancel_main (yw_code)
go
create table HY_qxqp_cw_custom_fy (xh bigint identity primary key, yw_code nvarchar(50) not null, kh_code nvarchar(50), kh_name nvarchar(60), kh_dz nvarchar(200), szfs nvarchar(50), bcje decimal(19, 2), yw_date datetime2(0), fk_date datetime2(0), czr nvarchar(50), shr nvarchar(50), sh_date datetime2(0), bz nvarchar(200), by_5 bigint default 0)
go
create unique index HY_qxqp_cw_custom_fy_yw_code on HY_qxqp_cw_custom_fy (yw_code)
go
create index HY_qxqp_cw_custom_fy_czr on HY_qxqp_cw_custom_fy (czr)
go
create table HY_qxqp_cw_custom_ys (rid bigint identity primary key, po_no nvarchar(50) not null, kh_code nvarchar(50), kh_name nvarchar(60), kh_dz nvarchar(200), szfs nvarchar(50), bcje decimal(19, 2), po_date datetime2(0), fk_date datetime2(0), czr nvarchar(50), shr nvarchar(50), sh_date datetime2(0), bz nvarchar(200), by_5 bigint default 0)
go
create unique index HY_qxqp_cw_custom_ys_po_no on HY_qxqp_cw_custom_ys (po_no)
go
create index HY_qxqp_cw_custom_ys_czr on HY_qxqp_cw_custom_ys (czr)
go
create table HY_qxqp_cw_business_yf (xh bigint identity primary key, po_no nvarchar(50) not null, gys_code nvarchar(50), gys_name nvarchar(60), gys_dz nvarchar(200), szfs nvarchar(50), bcje decimal(19, 2), po_date datetime2(0), fk_date datetime2(0), czr nvarchar(50), shr nvarchar(50), sh_date datetime2(0), bz nvarchar(200), by_5 bigint default 0)
go
create unique index HY_qxqp_cw_business_yf_po_no on HY_qxqp_cw_business_yf (po_no)
go
create index HY_qxqp_cw_business_yf_czr on HY_qxqp_cw_business_yf (czr)
go
create table HY_qxqp_cw_business_fy (xh bigint identity primary key, yw_code nvarchar(50) not null, gys_code nvarchar(50), gys_name nvarchar(60), gys_dz nvarchar(200), szfs nvarchar(50), bcje decimal(19, 2), yw_date datetime2(0), fk_date datetime2(0), czr nvarchar(50), shr nvarchar(50), sh_date datetime2(0), bz nvarchar(200), by_5 bigint default 0)
go
create unique index HY_qxqp_cw_business_fy_yw_code on HY_qxqp_cw_business_fy (yw_code)
go
create table hy_qxqp_cw_kjkm (rid bigint identity primary key, code nvarchar(20), km nvarchar(50))
go
create table hy_qxqp_pzgl_main (pz_code nvarchar(50) not null, pz_date datetime2(0), pz_jsfs nvarchar(50), pz_zbh nvarchar(20), pz_bz nvarchar(200), pz_czr nvarchar(50), pz_shr nvarchar(50), pz_fhr nvarchar(50), pz_shdate datetime2(0), pz_fhdate datetime2(0), primary key (pz_code))
go
create index hy_qxqp_pzgl_main_pz_date on hy_qxqp_pzgl_main (pz_date)
go
create table hy_qxqp_pzgl_detail (rid bigint identity primary key, pz_code nvarchar(50), pz_km nvarchar(100), pz_date datetime2(0), pz_zy nvarchar(200), pz_sr decimal(19, 2), pz_zc decimal(19, 2), pz_hsr nvarchar(20), pz_hskm nvarchar(100))
go
create index hy_qxqp_pzgl_detail_pz_code on hy_qxqp_pzgl_detail (pz_code)
go
create table qp_danju_main (xh bigint identity primary key, lb nvarchar(10) not null, yw_code nvarchar(50) not null, rq datetime2(0), zt nvarchar(20) not null default N'', lx nvarchar(20) not null default N'', sh bigint not null default 0, khmc nvarchar(60), cp nvarchar(60), zje decimal(19, 2), czr nvarchar(50), bz nvarchar(200))
go
create unique index qp_danju_main_lb_yw_code on qp_danju_main (lb, yw_code)
go
create table qp_danju_mx (xh bigint identity primary key, lb nvarchar(10) not null, yw_code nvarchar(50) not null, pjbm nvarchar(100), pjmc nvarchar(100), cd nvarchar(100), cx nvarchar(100), dw nvarchar(50), ck nvarchar(60), sl decimal(19, 4), dj decimal(19, 4), je decimal(19, 4))
go
create index qp_danju_mx_yw_code on qp_danju_mx (yw_code)
go
create index qp_danju_mx_pjbm on qp_danju_mx (pjbm)
go
create index qp_danju_mx_lb_yw_code on qp_danju_mx (lb, yw_code)
go
create table ba_car_partinfo_list (rid bigint identity primary key, 配件编码 nvarchar(100) not null, 配件名称 nvarchar(100), 配件规格 nvarchar(50), 单位 nvarchar(50), 商品类别 nvarchar(50), 所属车型 nvarchar(100), 品牌 nvarchar(100), 供应商 nvarchar(100), 货位 nvarchar(100), 库存量 nvarchar(100), 进价 decimal(19, 4), 销售价格 decimal(19, 4), 批发价 decimal(19, 4), 开单价 decimal(19, 4), 库存上限 decimal(19, 4), 库存下限 decimal(19, 4), 备注 nvarchar(1000), 图片 nvarchar(1000), 条码 nvarchar(50))
go
create unique index ba_car_partinfo_list_配件编码 on ba_car_partinfo_list (配件编码)
go
create index ba_car_partinfo_list_商品类别 on ba_car_partinfo_list (商品类别)
go
create table BA_qxqp_repair_xiangmudalei_info (bh nvarchar(10) not null, mc nvarchar(60), gsdj decimal(19, 2), primary key (bh))
go
create table HY_qxqp_qipei_KC_kucun_main (rid bigint identity primary key, pjbm nvarchar(100), pjmc nvarchar(100), ck nvarchar(60), cd nvarchar(100), cx nvarchar(100), cangwei nvarchar(100), gg nvarchar(50), dw nvarchar(50), pycode nvarchar(100), 所属类型 nvarchar(50), kcl decimal(19, 4), pjjj decimal(19, 4), zxjj decimal(19, 4), xsj decimal(19, 4), pfj decimal(19, 4))
go
create index HY_qxqp_qipei_KC_kucun_main_pjbm on HY_qxqp_qipei_KC_kucun_main (pjbm)
go
create table hy_jingpin_qipei_kc_kucun_main (rid bigint identity primary key, pjbm nvarchar(100))
go
create table sys_sp_type (sptype nvarchar(50) not null, spname nvarchar(60), memo nvarchar(80), fatherid nvarchar(80), primary key (sptype))
go
create table qp_jhdmain (yw_code nvarchar(50) not null, xh bigint identity primary key, jhd_id nvarchar(50), zd_date datetime2(0), gys nvarchar(60), ck nvarchar(60), zt nvarchar(20) default N'未入账', zje decimal(19, 2), ddh nvarchar(50), bz nvarchar(20), ismodify bigint)
go
create unique index qp_jhdmain_yw_code on qp_jhdmain (yw_code)
go
create unique index qp_jhdmain_jhd_id on qp_jhdmain (jhd_id) where jhd_id <> ''
go
create table qp_jhdmx (xh bigint identity primary key, yw_code nvarchar(50) not null, pjbm nvarchar(100), pjmc nvarchar(100), cd nvarchar(100), by_1 nvarchar(100), by_2 nvarchar(100), dw nvarchar(50), sl decimal(19, 4), dj decimal(19, 4), lsj decimal(19, 4), pfj decimal(19, 4), je decimal(19, 2), cangwei nvarchar(100))
go
create index qp_jhdmx_yw_code on qp_jhdmx (yw_code)
go
create index qp_jhdmx_pjbm on qp_jhdmx (pjbm)
go
create table qp_jhddmain (xh bigint identity primary key, yw_code nvarchar(50) not null, rq datetime2(0), gys nvarchar(60), ck nvarchar(60), zje decimal(19, 2), zt nvarchar(20) not null default N'未进货', sh bigint not null default 0, memo nvarchar(200))
go
create unique index qp_jhddmain_yw_code on qp_jhddmain (yw_code)
go
create table qp_jhddmx (rid bigint identity primary key, yw_code nvarchar(50) not null, pjbm nvarchar(100), pjmc nvarchar(100), cd nvarchar(100), by_1 nvarchar(100), by_2 nvarchar(100), cangwei nvarchar(100), dw nvarchar(50), sl decimal(19, 4), dj decimal(19, 4), lsj decimal(19, 4), pfj decimal(19, 4), je decimal(19, 2))
go
create index qp_jhddmx_yw_code on qp_jhddmx (yw_code)
go
create table fb_pjsx (pjbm nvarchar(100) not null, pjmc nvarchar(100), cd nvarchar(100), cx nvarchar(100), dw nvarchar(50), primary key (pjbm))
go
create table fb_hhj (rid bigint identity primary key, pjbm nvarchar(100), hhjbm nvarchar(100), hhjmc nvarchar(100))
go
create index fb_hhj_pjbm on fb_hhj (pjbm)
go
create table fb_tj (rid bigint identity primary key, pjbm nvarchar(100), tjbm nvarchar(100), tjmc nvarchar(100))
go
create index fb_tj_pjbm on fb_tj (pjbm)
go
create table qx_jsd_fk (yw_code nvarchar(50) not null, rq datetime2(0), jsje decimal(19, 4), djye decimal(19, 4), primary key (yw_code))
go
create table qx_jsd_fkmx (xh bigint identity primary key, yw_code nvarchar(50) not null, bcje decimal(19, 4), ye decimal(19, 4))
go
create index qx_jsd_fkmx_yw_code on qx_jsd_fkmx (yw_code)
go
create table qx_jsd_bz (xh bigint identity primary key, yw_code nvarchar(50), bz nvarchar(200))
go
create index qx_jsd_bz_yw_code on qx_jsd_bz (yw_code)
go
create table qx_wtd_gzfx (xh bigint identity primary key, yw_code nvarchar(50), bz nvarchar(200))
go
create index qx_wtd_gzfx_yw_code on qx_wtd_gzfx (yw_code)
go
create table qx_wtd_yyfx (xh bigint identity primary key, yw_code nvarchar(50), bz nvarchar(200))
go
create index qx_wtd_yyfx_yw_code on qx_wtd_yyfx (yw_code)
go
create table qx_wtd_bz (xh bigint identity primary key, yw_code nvarchar(50), bz nvarchar(200))
go
create index qx_wtd_bz_yw_code on qx_wtd_bz (yw_code)
go
create table HY_qxqp_wtd_repair_xiangmu (xh bigint identity primary key, yw_code nvarchar(50), xlxm nvarchar(200), wxgz nvarchar(60), xlf decimal(19, 4), wxnature nvarchar(100), zk decimal(19, 4), ssje decimal(19, 4), bz nvarchar(200), zt nvarchar(20), jz_bj nvarchar(2), xszt bigint default 1, pgzje decimal(19, 4), xlz nvarchar(60), pgzgs decimal(19, 4), pgbl decimal(19, 4), pgje decimal(19, 4), pggs decimal(19, 4), wg_date date)
go
create index HY_qxqp_wtd_repair_xiangmu_yw_code on HY_qxqp_wtd_repair_xiangmu (yw_code)
go
create table HY_qxqp_wtd_repair_xiangmu_fb (xh bigint identity primary key, yw_code nvarchar(50), xlxm nvarchar(200), wxgz nvarchar(60), xlf decimal(19, 4), wxnature nvarchar(100), zk decimal(19, 4), ssje decimal(19, 4), bz nvarchar(200), zt nvarchar(20), jz_bj nvarchar(2), xszt bigint default 1, pgzje decimal(19, 4), xlz nvarchar(60), pgzgs decimal(19, 4), pgbl decimal(19, 4), pgje decimal(19, 4), pggs decimal(19, 4), wg_date date)
go
create index HY_qxqp_wtd_repair_xiangmu_fb_yw_code on HY_qxqp_wtd_repair_xiangmu_fb (yw_code)
go
create table hy_qxqp_car_repair_part (rid bigint identity primary key, yw_code nvarchar(50), pjbm nvarchar(100), pjmc nvarchar(100), gg nvarchar(50), cx nvarchar(100), dw nvarchar(50), sl decimal(19, 4), ssj decimal(19, 4), je decimal(19, 4), cb decimal(19, 4), dj decimal(19, 4), by_1 nvarchar(100), bz nvarchar(200), xszt bigint default 1)
go
create index hy_qxqp_car_repair_part_yw_code on hy_qxqp_car_repair_part (yw_code)
go
create table HY_qxqp_repair_lingliao_detail (xh bigint identity primary key, yw_code nvarchar(50), pjbm nvarchar(100), pjmc nvarchar(100), ck nvarchar(60), dw nvarchar(50), sl decimal(19, 4), ssj decimal(19, 4), je decimal(19, 4), xszt bigint default 1)
go
create index HY_qxqp_repair_lingliao_detail_yw_code on HY_qxqp_repair_lingliao_detail (yw_code)
go
create table qx_wtd_pjcl (yw_code nvarchar(50) not null, xh bigint not null, clxm nvarchar(60), dw nvarchar(20), sl decimal(19, 4), dj decimal(19, 4), je decimal(19, 4), xszt bigint default 1, primary key (yw_code, xh))
go
create table HY_qxqp_wtd_repair_otherfree (xh bigint identity primary key, yw_code nvarchar(50), fymc nvarchar(200), je decimal(19, 4), zk decimal(19, 4), ssje decimal(19, 4), cb decimal(19, 4), bz nvarchar(250), xszt bigint default 1)
go
create index HY_qxqp_wtd_repair_otherfree_yw_code on HY_qxqp_wtd_repair_otherfree (yw_code)
go
create table HY_qxqp_wtd_repair_otherfree_fb (xh bigint identity primary key, yw_code nvarchar(50), fymc nvarchar(200), je decimal(19, 4), zk decimal(19, 4), ssje decimal(19, 4), cb decimal(19, 4), bz nvarchar(250), xszt bigint default 1)
go
create index HY_qxqp_wtd_repair_otherfree_fb_yw_code on HY_qxqp_wtd_repair_otherfree_fb (yw_code)
go
create table HY_qxqp_repair_shouhou_service (xh bigint identity primary key, by_2 nvarchar(60), cp nvarchar(60), cz nvarchar(60), cx nvarchar(60), lxr nvarchar(60), dh nvarchar(60), czdh nvarchar(40), sm nvarchar(60), jsdh nvarchar(60), gz_date date, js_date date, gzsx bigint default 1, fdjhm nvarchar(60), cjhm nvarchar(60), xllb nvarchar(20), memo nvarchar(40), jzzt nvarchar(20), by_1 nvarchar(60), by_3 date, xszt bigint default 1)
go
create table report_czhzb (rid bigint identity primary key, report_id nvarchar(50), cz nvarchar(60), cp nvarchar(60), yw_date date, xmlb nvarchar(10), xmmc nvarchar(200), money decimal(19, 4), djzt nvarchar(20))
go
create index report_czhzb_report_id on report_czhzb (report_id)
go
create table Car_daiban_baoxian_info_list (id bigint identity primary key, 业务编号 nvarchar(50) not null, 代办时间 datetime2(0), 操作时间 datetime2(0), 审核时间 datetime2(0), 缴费时间 datetime2(0), 车辆购买时间 datetime2(0), 强险起始时间 datetime2(0), 强险截止时间 datetime2(0), 商险起始时间 datetime2(0), 商险截止时间 datetime2(0), 客户编码 nvarchar(50), 客户名称 nvarchar(60), 车牌号 nvarchar(60), 车型 nvarchar(60), 车架号 nvarchar(60), 发动机号 nvarchar(60), 业务员 nvarchar(50), 保险公司 nvarchar(50), 结算方式 nvarchar(50), 品牌 nvarchar(50), 座位 nvarchar(50), 驾驶员姓名 nvarchar(50), 驾驶员电话 nvarchar(50), 驾驶证号 nvarchar(50), 被保险人 nvarchar(50), 身份证号码 nvarchar(50), 联系电话 nvarchar(50), 强险单号 nvarchar(50), 商险单号 nvarchar(50), 购买价格 decimal(19, 2), 强险保费 decimal(19, 2), 商险保费 decimal(19, 2), 应缴保费 decimal(19, 2), 强险返点 decimal(19, 2), 商险返点 decimal(19, 2), 合计返点 decimal(19, 2), 车船税 decimal(19, 2), 手续费 decimal(19, 2), 合计金额 decimal(19, 2), 代办成本 decimal(19, 2), 备注 nvarchar(255), 保险项目明细 nvarchar(255), 录入人 nvarchar(50), 审核人 nvarchar(50), 是否审核 nvarchar(50) not null default N'0')
go
create unique index Car_daiban_baoxian_info_list_业务编号 on Car_daiban_baoxian_info_list (业务编号)
go
create table Car_daiban_baoxian_info (rid bigint identity primary key, 代办编号 nvarchar(50), 代办时间 datetime2(0), 购买时间 datetime2(0), 投保时间 datetime2(0), 保险截止时间 datetime2(0), 审核时间 datetime2(0), 客户名称 nvarchar(60), 车辆代码 nvarchar(60), 发动机号 nvarchar(60), 底盘号 nvarchar(60), 代办项目 nvarchar(50), 投保险种 nvarchar(50), 保险公司 nvarchar(50), 保险单号 nvarchar(50), 录入人 nvarchar(50), 备注 nvarchar(50), 保险金额 decimal(19, 4), 代办费用 decimal(19, 4), 代办成本 decimal(19, 4), 是否欠费 nvarchar(10), 是否审核 nvarchar(50), 审核人 nvarchar(50))
go
create index Car_daiban_baoxian_info_代办编号 on Car_daiban_baoxian_info (代办编号)
go
create table Car_SALE_OutStore (销售单号 nvarchar(50) not null, 车型代码 nvarchar(60), 车辆类型 nvarchar(60), 发动机号 nvarchar(60), 车身颜色 nvarchar(60), 底盘号 nvarchar(60), 用户名称 nvarchar(60), 销售日期 datetime2(0), primary key (销售单号))
go
create table Car_Sale_DaiBan_Genjin (rid bigint identity primary key, 销售单号 nvarchar(50), 代办项目 nvarchar(50), 代办费用 decimal(19, 4), 代办成本 decimal(19, 4))
go
create index Car_Sale_DaiBan_Genjin_销售单号 on Car_Sale_DaiBan_Genjin (销售单号)
go
create trigger purchase_price on qp_jhdmx after insert, update as
if exists (select 1 from (
      select isnull(sum(isnull(k.kcl, 0)), 0) + isnull(min(n.sl), 0) as q,
             isnull(sum(isnull(k.kcl, 0) * isnull(k.pjjj, 0)), 0) + isnull(min(n.sl), 0) * isnull(min(n.dj), 0) as v
      from inserted n left join HY_qxqp_qipei_KC_kucun_main k on k.pjbm = n.pjbm group by n.xh) a
      where q <> 0 and (v = 0 or sign(v) <> sign(q)))
    throw 50267, N'-267 配件的平均进价不能为零或负数', 1;

go

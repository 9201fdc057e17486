-- Names, banks and telephones have more room, and rates four places.
alter table BA_qxqp_repair_salecustomer_info alter column fullname nvarchar(60)
go
alter table BA_qxqp_repair_gonghuoshang_info alter column khh nvarchar(50)
go
alter table BA_qxqp_repair_gonghuoshang_info alter column sj nvarchar(40)
go
alter table Car_daiban_baoxian_info_list alter column 强险返点 decimal(19, 4)
go
alter table Car_daiban_baoxian_info_list alter column 商险返点 decimal(19, 4)

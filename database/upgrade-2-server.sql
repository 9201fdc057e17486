-- The running balances are counted anew by the program.
create table last_commit (token bigint primary key)
go
alter table HY_qxqp_wtd_repair_main_ckdj alter column ckpicture nvarchar(max)

-- The program can tell whether its latest commit was done.
create table last_commit (token bigint primary key)
go
alter table HY_qxqp_wtd_repair_main_ckdj alter column ckpicture nvarchar(max)

#include "ledger/settlement/openitems.h"

static const QString repair = "jsfs = ?, djzt = '完工已结算'";

const OpenItems customerItems{
    .table = "HY_qxqp_repair_jiesuan_main",
    .party = "khcode",
    .document = "yw_code",
    .kind = "zt",
    .status = "by_1",
    .due = "ysje",
    .received = "bcsk",
    .discounted = "by_3",
    .open = "bcye",
    .sources =
        {
            {{"jsd"}, "HY_qxqp_wtd_repair_main", "yw_code", repair, "已付部分款", "已入账已付清"},
            {{"bx"}, "HY_qxqp_wtd_repair_main_bx", "lp_code", repair, "已付部分款", "已入账已付清"},
            {{"sp"}, "HY_qxqp_wtd_repair_main_sp", "sp_code", repair, "已付部分款", "已入账已付清"},
            {{"xs", "xsd", "配件销售出库单"},
             "HY_qxqp_qipei_XS_outstore_main",
             "yw_code",
             "zt = ?",
             "已入账未付清",
             "已入账已付清"},
            {{"xsth", "配件销售退货单"},
             "HY_qxqp_qipei_XS_tuihuo_main",
             "yw_code",
             "zt = ?",
             "已入账未付清",
             "已入账已付清"},
        },
};

void OpenItems::settle(Posting& posting, const SettledItem& item) const {
    const StatementLine& amounts = item.amounts;
    const QString asTaken = QStringLiteral(" where xh = ? and %1 <> '已付清' and isnull(%2, 0) = ? and "
                                           "isnull(%3, 0) = ? and isnull(%4, 0) = ?")
                                .arg(status, due, received, discounted);
    const bool booked =
        posting.tryExecute("update " + table + " set " + received + " = ?, " + discounted + " = ?, " + open + " = ?" +
                               (amounts.isSettled() ? ", " + status + " = '已付清'" : "") + asTaken,
                           {amounts.received + amounts.receipt, amounts.discounted + amounts.discount, amounts.rest(),
                            item.identity == 0 ? identify(posting, item) : item.identity, amounts.due, amounts.received,
                            amounts.discounted});
    posting.require(booked, "：单据 " + item.document.text() + " 的账款已变动，请删除本单后重新结算。");

    if (!amounts.isSettled() && amounts.rest() < 0)
        return;
    for (const Source& source : sources)
        if (source.kinds.contains(item.kind.text()))
            posting.tryExecute("update " + source.table + " set " + source.change + " where " + source.number + " = ?",
                               {amounts.isSettled() ? source.paid : source.partlyPaid, item.document});
}

Long OpenItems::identify(Posting& posting, const SettledItem& item) const {
    Long count, identity;
    posting.select(QStringLiteral("select count(*), max(xh) from %1 where %2 = ? and %3 = ? and isnull(%4, '') = ? and "
                                  "%5 <> '已付清'")
                       .arg(table, party, document, kind, status),
                   {item.party, item.document, item.kind.text()}, count, identity);
    posting.require(bool(count <= 1),
                    "：单据 " + item.document.text() + " 有几笔同类账款，无法区分，请删除本单后重新结算。");
    return identity;
}

/*
 * Tells to whom a code or document belongs, draws new codes and takes documents along when a card
 * is renamed. A Partners object holds the table and column names from which the methods build
 * their SQL, so the same methods serve customers and suppliers. isHis supplies the condition for
 * both countOf and keepDocuments. rename asks isOnly whether a name means one partner before it
 * lets the opening amount move, and writes through the caller's Posting.
 */
#include "common/parties/partners.h"

#include "common/books/books.h"
#include "common/globals.h"
#include "common/numbers.h"
#include "runtime/values/functions.h"

namespace {
// Conditions call the document b, as countOf joins it. These constants and the lists must stay
// above the Partners objects, which copy the lists during static initialization.
const QString unaudited = "isnull(b.by_5, 0) = 0", unbooked = "b.zt in ('未入账', '未入帐')";
// The car may leave, and its order be closed, before it is paid for.
const QString leftUnpaid = "b.jsfs in ('未付款', '未结算', '已付部分款') and b.zje <> 0";

// The first entry has no draft, so countOf asks books->isOpen() instead. The last has no code
// column and is matched by name and plate. A draft with an "or" needs brackets of its own, since
// countOf joins it to the rest by "and".
const std::vector<Partners::Document> ofCustomers = {
    {"HY_qxqp_repair_jiesuan_main", "khcode", "kh", "cp"},
    {"HY_qxqp_cw_ys_jsd", "kh_code", "kh_name", "", "未审核的结算单", unaudited},
    {"HY_qxqp_cw_custom_ys", "kh_code", "kh_name", "", "未审核的预收款单", unaudited},
    {"HY_qxqp_cw_custom_fy", "kh_code", "kh_name", "", "未审核的费用单", unaudited},
    {"Car_daiban_baoxian_info_list", "客户编码", "客户名称", "", "未审核的代办保险单", "b.是否审核 <> '1'"},
    {"HY_qxqp_qipei_XS_outstore_main", "khcode", "khmc", "cp", "未入账的销售单", unbooked},
    {"HY_qxqp_qipei_XS_tuihuo_main", "khcode", "khmc", "cp", "未入账的销售退货单", unbooked},
    {"HY_qxqp_wtd_repair_main", "", "cz", "cp", "没结清的维修委托单",
     "(isnull(b.djzt, '') <> '完工已结算' or " + leftUnpaid +
         ") and b.xszt = 1 and isnull(b.xllb, '') <> '报价' and isnull(b.jsfs, '') <> '已付款' and "
         "not exists (select 1 from HY_qxqp_repair_jiesuan_main i where i.yw_code = b.yw_code and isnull(i.zt, '') in "
         "('jsd', '') and "
         "i.by_1 <> '')",
     "b.djzt in ('完工未结算', '完工已结算')"},
};

const std::vector<Partners::Document> ofSuppliers = {
    {"HY_qxqp_repair_ruzhang_main", "gys_code", "gys_name", ""},
    {"HY_qxqp_cw_yf_jsd", "gys_code", "gys_name", "", "未审核的结算单", unaudited},
    {"HY_qxqp_cw_business_yf", "gys_code", "gys_name", "", "未审核的预付款单", unaudited},
    {"HY_qxqp_cw_business_fy", "gys_code", "gys_name", "", "未审核的费用单", unaudited},
    {"HY_qxqp_qipei_JH_Stock_main", "gys_code", "gys_name", "", "未入账的采购入库单", unbooked},
    {"HY_qxqp_qipei_JH_Cancel_main", "gys_code", "gys_name", "", "未入账的采购退货单", unbooked},
    {"qp_jhdmain", "", "gys", "", "未入账的进货单", unbooked},
    {"qp_jhddmain", "", "gys", "", "未进货的采购订单", "b.zt = '未进货'"},
};
} // namespace

const Partners Partners::repairCustomers{.prefix = "QXKH",
                                         .table = "BA_qxqp_repair_repaircustomer_info",
                                         .code = "customer_id",
                                         .name = "cz",
                                         .address = "address",
                                         .enteredBy = "录入人",
                                         .plate = "mc",
                                         .documents = ofCustomers,
                                         .books = &Books::customers};
const Partners Partners::retailCustomers{.prefix = "LSKH",
                                         .table = "BA_qxqp_repair_salecustomer_info",
                                         .code = "customer_id",
                                         .name = "cz",
                                         .address = "address",
                                         .enteredBy = "录入人",
                                         .meantFirst = &repairCustomers,
                                         .documents = ofCustomers,
                                         .books = &Books::customers};
// Without documents, books and enteredBy: isTaken looks at the table alone, and nextCode and
// rename, which count on these fields, aren't meant for this kind.
const Partners Partners::vehicleCustomers{
    .prefix = "YXKH", .table = "HY_qxqp_repair_zhengche_kh", .code = "kh_bh", .name = "kh_name", .address = "dz"};
const Partners Partners::suppliers{.prefix = "GYSH",
                                   .table = "BA_qxqp_repair_gonghuoshang_info",
                                   .code = "gys_type",
                                   .name = "gys_name",
                                   .address = "dz",
                                   .enteredBy = "ywy",
                                   .taxNumber = "sh",
                                   .bank = "khh",
                                   .documents = ofSuppliers,
                                   .books = &Books::suppliers};

bool Partners::isOurs(const String& code) const { return bool(Left(code, prefix.size()) == prefix); }

// A code with the prefix of this kind that its table has is settled at once. Otherwise a customer
// list that has the code takes it away, unless it comes later in the order, has the same name and
// the code lacks its prefix. K7 under one name in the repair and retail lists thus belongs to
// repair; under two names it belongs to neither.
bool Partners::owns(const String& wanted) const {
    const auto nameIn = [&](const Partners& kind) {
        String called = Null; // nobody there has the code
        // isnull keeps a card without a name apart from no card at all, which leaves null.
        sqlca.Read(
            "客户资料",
            QString("select isnull(%1, '') from %2 where %3 = ? and %3 <> ''").arg(kind.name, kind.table, kind.code),
            {wanted}, called);
        return called.isNull() ? called : Trim(called);
    };
    const String here = nameIn(*this);
    if (isOurs(wanted) && !here.isNull())
        return true;
    bool isBefore = true;
    for (const Partners* const kind : {&repairCustomers, &retailCustomers, &vehicleCustomers}) {
        if (kind == this) {
            isBefore = false;
            continue;
        }
        const String there = nameIn(*kind);
        const bool isHe = !isBefore && !kind->isOurs(wanted) && bool(there == here);
        if (!there.isNull() && !isHe)
            return false;
    }
    return isOurs(wanted) || !here.isNull();
}

String Partners::nextCode() const {
    // Four letters, a hyphen and six digits make the 11 characters that the query compares, as in
    // QXKH-240305. A prefix of another length would find nothing.
    const String day = prefix + "-" + String(sqlca.ServerNow(), "yymmdd");
    if (day.isNull())
        return Null;
    String last;
    sqlca.Read("已用编号",
               QStringLiteral("select max(%1) from %2 where left(%1, 11) = ? and %3 = ?").arg(code, table, enteredBy),
               {day, gs_opername}, last);
    // nextNumber checks this table only; the outer loop counts on while documents still hold the
    // code.
    do
        last = nextNumber(table, code, day + "-" + gs_operid + "-", last);
    while (isTaken(last));
    return last;
}

bool Partners::isTaken(const String& wanted) const {
    return ::isTaken(table, code, wanted) || std::any_of(documents.begin(), documents.end(), [&](const Document& each) {
               return !each.code.isEmpty() && ::isTaken(each.table, each.code, wanted);
           });
}

// For a repair customer and a document with both columns this reads: the code is equal, or there
// is no code, the name is equal, and either the plate is equal or there is none and the name is
// unique. The missing brackets rely on SQL binding "and" before "or". The subqueries use the alias
// c, so a and b must be other names.
QString Partners::isHis(const Document& document, const QString& a, const QString& b) const {
    const auto ofCard = [&](const QString& column) { return a + "." + column; };
    const auto said = [&](const QString& column) { return b + "." + column; };
    QString isAlone = QString("not exists (select 1 from %1 c where c.%2 = %3 and c.%4 <> %5)")
                          .arg(table, name, ofCard(name), code, ofCard(code));
    if (meantFirst)
        isAlone += QString(" and not exists (select 1 from %1 c where c.%2 = %3)")
                       .arg(meantFirst->table, meantFirst->name, ofCard(name));
    if (!document.plate.isEmpty())
        isAlone = "isnull(" + said(document.plate) + ", '') = '' and " + isAlone;
    // Where the cards have no plate column, a document that says a plate doesn't match by name.
    const QString hasPlate = plate.isEmpty() || document.plate.isEmpty()
                                 ? ""
                                 : QString("%1 = %2 and %2 <> '' or ").arg(said(document.plate), ofCard(plate));
    const QString isCalled =
        QString("%1 = %2 and %2 <> '' and (%3)").arg(said(document.party), ofCard(name), hasPlate + isAlone);
    return document.code.isEmpty()
               ? "(" + isCalled + ")"
               : QString("(%1 = %2 or isnull(%1, '') = '' and %3)").arg(said(document.code), ofCard(code), isCalled);
}

// The result takes one parameter, the code. isDue leaves out drafts not owed yet, such as work
// orders whose djzt is neither of the two finished states.
QString Partners::countOf(const Document& document, bool isDue) const {
    return QString("select count(*) from %1 a join %2 b on %3 where a.%4 = ? and ")
               .arg(table, document.table, isHis(document), code) +
           (document.draft.isEmpty() ? books->isOpen() : document.draft) +
           (isDue && !document.due.isEmpty() ? " and " + document.due : "");
}

void Partners::keepDocuments(Posting& posting, const String& card, const String& newName) const {
    for (const Document& document : documents) {
        const bool hasCode = !document.code.isEmpty();
        // The update has no alias b, so the table's name replaces it: b.by_5 becomes
        // HY_qxqp_cw_ys_jsd.by_5. Without a draft, 1 = 0 keeps the old name in the document.
        const QString waits =
            document.draft.isEmpty() ? "1 = 0" : QString(document.draft).replace("b.", document.table + ".");
        const QString named = hasCode ? "case when " + waits + " then ? else " + document.party + " end" : "?";
        // In the order of the placeholders: code to set, new name, code of the card. Without a
        // code column the first is missing.
        u_transaction::Values values = {newName, card};
        if (hasCode)
            values.insert(values.begin(), card);
        posting.tryExecute(QString("update %1 set %2%3 = %4 where %5exists (select 1 from %6 a where a.%7 = ? and %8)")
                               .arg(document.table, hasCode ? document.code + " = ?, " : "", document.party, named,
                                    hasCode ? "isnull(" + document.code + ", '') = '' and " : "", table, code,
                                    isHis(document, "a", document.table)),
                           values);
    }
}

bool Partners::isOnly(const String& card, const String& called) const {
    Long others;
    sqlca.Read("已有资料", QString("select count(*) from %1 where %2 = ? and %3 <> ?").arg(table, name, code),
               {called, card}, others);
    // No card of meantFirst is the one in hand, so "" excludes none there.
    return others == 0 && (!meantFirst || meantFirst->isOnly("", called));
}

void Partners::rename(Posting& posting, const DataStore& card) const {
    const long row = card.GetRow();
    const String his = card.GetItemString(row, code), now = card.GetItemString(row, name),
                 before = card.GetItemString(row, name, Buffer::Primary, true);
    if (card.isNewRow(row) || before.text() == now.text())
        return;
    const bool isOneOwner = !plate.isEmpty();
    // The opening amount goes by name. If another card had the old name, moving it would take it
    // from that one, too. Another card with the new name is accepted only where several cards are
    // one owner's.
    const bool movesOpening = isOnly(his, before) && (isOneOwner || isOnly(his, now));
    keepDocuments(posting, his, now);
    if (movesOpening)
        books->moveOpening(posting, before, now);
}

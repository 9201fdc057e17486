/*
 * Keeps payment notes for repair orders in step with the books and the order's paid mark. A note
 * is a head row in qx_jsd_fk with payment lines in qx_jsd_fkmx, and an order is collected either
 * there or through a booked item, so the checks for one route look for traces of the other. Totals
 * come from knownTotal, payments from the sum of the lines. The functions that take a Posting
 * write within the caller's transaction and refuse through require.
 */
#include "workshop/repair/paymentnote.h"

#include "common/books/books.h"
#include "common/texts.h"
#include "runtime/values/functions.h"

// Null: there is none yet. A note stores 0 for that.
static Decimal knownTotal(const String& order) {
    // The order's own document comes first, and a total of 0 there counts as known. The note is
    // asked only when that gives null, and its 0 is read as null.
    const auto stored = Books::customers.document(order, "jsd");
    Decimal total = stored ? stored->total : Decimal(Null);
    if (total.isNull())
        sqlca.Read("付款单", "select nullif(jsje, 0) from qx_jsd_fk where yw_code = ?", {order}, total);
    return Round(total, 2);
}

Decimal totalOfNote(const String& order) { return orZero(knownTotal(order)); }

Decimal paidOnNote(const String& order) {
    Decimal paid;
    sqlca.Read("付款单", "select sum(bcje) from qx_jsd_fkmx where yw_code = ?", {order}, paid);
    return orZero(paid);
}

// A line without an amount is none. One of 0 settles an order of 0, but only if that is meant.
static bool hasPayments(const String& order, bool isZeroMeant) {
    Long payments;
    // Comparing with null is never true in SQL, so without isZeroMeant only lines other than 0
    // count. With it, lines of 0 count too once the total is known to be 0.
    sqlca.Read("付款单", "select count(*) from qx_jsd_fkmx where yw_code = ? and (bcje <> 0 or bcje = ?)",
               {order, isZeroMeant ? knownTotal(order) : Decimal(Null)}, payments);
    return bool(payments > 0);
}

static bool isMarked(const String& order) {
    Long marked;
    // The blank at the end of the mark is part of the literal; awaitsMark and markPaid use the
    // same one.
    sqlca.Read("委托单", "select count(*) from HY_qxqp_wtd_repair_main where yw_code = ? and jsfs = '已付款 '", {order},
               marked);
    return bool(marked > 0);
}

// What was meant has marked the order.
static bool hasPayments(const String& order) { return hasPayments(order, isMarked(order)); }

static QString isGone(const String& order) { return "委托单 " + order.text() + " 已不存在，可能已被其他用户删除。"; }

// Whatever is paid already. Orders that aren't kept here have nothing against it.
static QString whyNotCollected(const String& order) {
    Long deleted, quotation;
    sqlca.Read("委托单",
               "select case when xszt = 1 then 0 else 1 end, case when xllb = '报价' then 1 else 0 end "
               "from HY_qxqp_wtd_repair_main where yw_code = ?",
               {order}, deleted, quotation);
    return deleted > 0 ? isGone(order) : quotation > 0 ? "委托单 " + order.text() + " 是报价单，不能收款。" : "";
}

QString whyNotBooked(const String& order) {
    const QString why = whyNotCollected(order);
    // An order without payments on its note passes with the empty text.
    if (!why.isEmpty() || !hasPayments(order))
        return why;
    return totalOfNote(order) == paidOnNote(order) ? "这张单据已在付款单上付清。"
                                                   : "这张单据已在付款单上收款，余款请继续在付款单上收取。";
}

void prepareBooking(Posting& posting, const String& order) {
    // Checked before the deletes, which remove the note's head and its empty lines; lines with an
    // amount are left alone.
    const QString why = whyNotBooked(order);
    posting.require(why.isEmpty(), why);
    posting.tryExecute("delete from qx_jsd_fk where yw_code = ?", {order});
    posting.tryExecute("delete from qx_jsd_fkmx where yw_code = ? and isnull(bcje, 0) = 0", {order});
}

void requireCollectable(Posting& posting, const String& order, const Decimal& money) {
    const QString why = whyNotCollected(order);
    posting.require(why.isEmpty(), why);
    requireUnbooked(posting, order);
    const Decimal total = knownTotal(order);
    // Money already on the note is enough. Otherwise a payment of 0 needs a known total, which may
    // be 0, and any other payment needs a total that isn't 0.
    posting.require(hasPayments(order, false) || (money == 0 ? !total.isNull() : orZero(total) != 0),
                    "委托单 " + order.text() + " 还没有金额，录入后才能收款。");
}

void requireUnbooked(Posting& posting, const String& order) {
    posting.require(!Books::customers.itemOf(order, "jsd"),
                    "委托单 " + order.text() + " 已经入账，没付清的请用委托单的“收款”。");
}

bool balanceNote(Posting& posting, const String& order) {
    const Decimal total = totalOfNote(order);
    // Each line gets the balance after it, in the order of xh: with a total of 100 and lines of 30
    // and 20, ye becomes 70 and then 50.
    posting.tryExecute("update qx_jsd_fkmx set ye = ? - (select sum(isnull(b.bcje, 0)) from qx_jsd_fkmx b where "
                       "b.yw_code = qx_jsd_fkmx.yw_code and b.xh <= qx_jsd_fkmx.xh) where yw_code = ?",
                       {total, order});
    // preparePaymentNote takes this result as the sign that the note has a head row.
    return posting.tryExecute("update qx_jsd_fk set jsje = ?, djye = ? where yw_code = ?",
                              {total, total - paidOnNote(order), order});
}

void dateFirstPayment(Posting& posting, const String& order) {
    // Once there is a payment the date stays. Before that it moves to today, and a head already
    // dated today isn't written again.
    if (!hasPayments(order))
        posting.tryExecute("update qx_jsd_fk set rq = getdate() where yw_code = ? and "
                           "isnull(convert(varchar(10), rq, 120), '') <> convert(varchar(10), getdate(), 120)",
                           {order});
}

bool awaitsMark(const String& order, bool isZeroMeant) {
    Long orders;
    sqlca.Read("委托单",
               "select count(*) from HY_qxqp_wtd_repair_main where yw_code = ? and isnull(jsfs, '') <> '已付款 '",
               {order}, orders);
    // Payments must exist as well, or an order with neither total nor payments would match at 0 =
    // 0.
    return orders > 0 && hasPayments(order, isZeroMeant) && totalOfNote(order) == paidOnNote(order) &&
           !Books::customers.itemOf(order, "jsd");
}

void markPaid(Posting& posting, const String& order, bool isZeroMeant) {
    if (awaitsMark(order, isZeroMeant))
        posting.tryExecute("update HY_qxqp_wtd_repair_main set jsfs = '已付款 ' where yw_code = ?", {order});
}

QString whatIsMissing(const String& order) {
    const Decimal open = totalOfNote(order) - paidOnNote(order);
    return open > 0 && isMarked(order)
               ? "委托单 " + order.text() + " 还差 " + yuan(open) + " 元，但仍记为已付款。请在这张付款单上收取。"
               : "";
}

Posted preparePaymentNote(const String& order) {
    return post(sqlca, [&](Posting& posting) {
        posting.require(!isBlank(order), "这张委托单没有单号，不能收款。");
        // Run first, both to refresh the balances and to learn whether a note exists. A note with
        // payments is then opened without the checks below, so collecting can go on.
        const bool isStored = balanceNote(posting, order);
        if (isStored && hasPayments(order))
            return;
        Long orders;
        posting.select("select count(*) from HY_qxqp_wtd_repair_main where yw_code = ?", {order}, orders);
        posting.require(bool(orders > 0), isGone(order));
        // With 0 as the money, a known total of 0 is enough to open a note.
        requireCollectable(posting, order, 0);
        if (isStored)
            return;
        posting.execute("insert into qx_jsd_fk (yw_code, rq) values (?, getdate())", {order});
        // The first call had no head row to update, so the new one gets its total and balance
        // here.
        balanceNote(posting, order);
    });
}

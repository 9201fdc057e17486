#include "workshop/repair/paymentnote.h"

#include "common/books/books.h"
#include "runtime/values/functions.h"

QString whyNotBooked(const String& order) {
    Long payments;
    sqlca.Read("付款单", "select count(*) from qx_jsd_fkmx where yw_code = ?", {order}, payments);
    return payments > 0 ? "这张单据已在付款单上收款，余款请继续在付款单上收取。" : "";
}

void requireUnbooked(Posting& posting, const String& order) {
    posting.require(!Books::customers.itemOf(order, "jsd"), "委托单 " + order.text() + " 已经入账，请在财务中收款。");
}

Posted preparePaymentNote(const String& order) {
    return post(sqlca, [&](Posting& posting) {
        Decimal total, paid;
        posting.select("select zje from HY_qxqp_wtd_repair_main where yw_code = ?", {order}, total);
        total = Round(total, 2); // what can be paid
        posting.select("select sum(bcje) from qx_jsd_fkmx where yw_code = ?", {order}, paid);
        const Decimal open = total - orZero(paid);
        if (posting.tryExecute("update qx_jsd_fk set jsje = ?, djye = ? where yw_code = ?", {total, open, order}))
            return;
        requireUnbooked(posting, order);
        posting.execute("insert into qx_jsd_fk (yw_code, rq, jsje, djye) values (?, getdate(), ?, ?)",
                        {order, total, open});
    });
}

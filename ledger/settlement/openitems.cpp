/*
 * Books what a statement line settles of one open item. settle uses the item's identity when the
 * line has it; otherwise identify looks for it by party, document and kind, and refuses unless
 * exactly one item fits.
 */
#include "ledger/settlement/openitems.h"

static Long identify(Posting& posting, const Books::Items& items, const SettledItem& item) {
    Long count, identity;
    // The highest xh is the identity only if the count is 1, so both checks must come before it is
    // used. Items with an empty status or 已付清 are not counted as open.
    posting.select(QStringLiteral("select count(*), max(xh) from %1 where %2 = ? and %3 = ? and isnull(%4, '') = ? and "
                                  "isnull(%5, '') not in ('', '已付清')")
                       .arg(items.table, items.code, items.document, items.kind, items.status),
                   {item.party, item.document, item.kind.text()}, count, identity);
    posting.require(bool(count <= 1),
                    "单据 " + item.document.text() + " 有几笔同类账款，无法区分，请删除本单后重新结算。");
    posting.require(bool(count == 1), "单据 " + item.document.text() + " 的账款已变动，请删除本单后重新结算。");
    return identity;
}

void settle(Posting& posting, const Books& books, const SettledItem& item) {
    const StatementLine& line = item.amounts;
    const Long identity = item.identity == 0 ? identify(posting, books.items, item) : item.identity;
    books.settle(posting, {identity, line.due, line.received, line.discounted}, line.receipt, line.discount);
}

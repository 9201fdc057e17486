/*
 * Undoes the booking of an item and, apart from that, ties old statement lines to their items.
 * takeBack asks takingBack whether a statement forbids it, then clears or deletes the item, has
 * the balance added up again, resets the word on the document and lifts its audit. All this runs
 * in one posting, so a step that fails ends the whole. takingBack only reads, and can be asked
 * beforehand to tell the user what will happen.
 */
#include "common/books/books.h"

#include "runtime/values/functions.h"

Books::TakingBack Books::takingBack(const Long& item) const {
    const QString from =
        QString(" from %1 a join %2 b on b.po_no = a.%3 ").arg(statements.lines, statements.table, statements.number);
    const QString isHis = " where a.item_xh = ? and b.by_5 = 1";
    const auto ask = [&](const QString& sql, auto& value) { sqlca.Read("结算单", sql, {item}, value); };
    TakingBack known;
    ask("select isnull(sum(a." + items.received + "), 0)" + from + isHis, known.settled);
    String statement;
    // Looks for a statement on which this item and another have opposite signs, such as 100 beside
    // -30: part of the one was paid with the other. Of several statements the highest number is
    // named; without any the result is null and the item is free.
    ask(QString("select max(b.po_no)%1join %2 c on c.%3 = b.po_no%4 and "
                "(a.%5 > 0 and c.%5 < 0 or a.%5 < 0 and c.%5 > 0)")
            .arg(from, statements.lines, statements.number, isHis, items.received),
        statement);
    if (!statement.isEmpty())
        known.whyKept = "该单据已由结算单 " + statement.text() + " 与其他单据冲抵，不能取消入账。\n请开一张" +
                        statements.fee + "补上差额：对方欠我们的，收支方式选“应收款”；我们欠对方的，选“应付款”。";
    return known;
}

// What was seen is compared only in the statement that changes the item, so a payment booked in
// the meantime makes it hit no row and ends the posting. As it also asks for a status, an item
// can't be taken back twice.
void Books::takeBack(Posting& posting, const OpenItem& seen) const {
    const Entry entry = read(seen.identity);
    const QString whyKept = takingBack(seen.identity).whyKept;
    posting.require(whyKept.isEmpty(), whyKept);
    const Audited* const document = auditedAs(entry.kind);
    // Such an item is all that the document has for a line, so deleting it would leave the
    // document empty. Without a document number it is deleted all the same.
    const bool stays = document && document->isLine && !entry.document.isEmpty();
    QString take = "delete from " + items.table;
    if (stays) {
        // With due 100, received 30 and discounted 10, the item goes back to 0, 0 and 100 open.
        // Without a status it no longer counts.
        take = QString("update %1 set %2 = null, %3 = 0, %4 = 0, %5 = %6")
                   .arg(items.table, items.status, items.received, items.discounted, items.open, items.due);
        // Due less discounts, and these are 0 now.
        if (!items.incurred.isEmpty())
            take += ", " + items.incurred + " = " + items.due;
    }
    posting.require(
        posting.tryExecute(take + " where xh = ? and isnull(" + items.status + ", '') <> '' and " + isAsSeen(),
                           {seen.identity, seen.due, seen.received, seen.discounted}),
        "单据 " + entry.document.text() + " 的账款已被其他人更改，请核对后再试。");
    // takingBack finds statements by item_xh, so the old payments would otherwise count for the
    // item once it is booked again.
    if (stays) // its statements are history, and it may be booked again
        posting.tryExecute("update " + statements.lines + " set item_xh = null where item_xh = ?", {seen.identity});
    addUpAtEnd(posting, entry.party);
    mark(entry, Word::Unposted);
    // Some insurance and claim orders have no other number than this.
    for (const Source& source : sources)
        if (source.isWorkOrder && source.has(entry.kind) && !entry.document.isEmpty())
            posting.tryExecute(QString("update %1 set %2 = ?, djzt = '完工未结算' where yw_code = ? and "
                                       "isnull(%3, '') = ''")
                                   .arg(source.table, source.column, source.number),
                               {source.unposted, entry.document});
    // That it was unaudited already is no failure here, so the result is ignored.
    if (document)
        reopen(posting, entry.document, entry.kind);
}

const Books::Audited* Books::auditedAs(const String& kind) const {
    for (const Audited& document : audited)
        if (document.kinds.contains(kind.text().trimmed()))
            return &document;
    return nullptr;
}

// Only for a kind that auditedAs knows, as its result is used unchecked. A flag that is null isn't
// hit either and gives false.
bool Books::reopen(Posting& posting, const String& document, const String& kind) const {
    const Audited& source = *auditedAs(kind);
    return posting.tryExecute(QString("update %1 set %2 = '0', %3 = '', %4 = null where %5 = ? and %2 <> '0'")
                                  .arg(source.table, source.flag, source.auditor, source.date, source.number),
                              {document});
}

// What older versions left behind -------------------------------------------------------------------------

void Books::linkStatements() const {
    // Only lines without an item are touched, so this can be run again. A null in any compared
    // column prevents a match.
    const QString& line = statements.lines;
    const QString says = QString("i.%1 = %5.%1 and i.%2 = %5.%2 and i.%3 = %5.%3 and i.%4 = %5.zje")
                             .arg(items.document, items.kind, items.date, items.due, line);
    const QString isPaid = QString("i.%1 <> 0 and i.%2 <> ''").arg(items.received, items.status);
    // A document number is enough to recognize the item; without one the name must agree too.
    const QString isHis =
        QString("(i.%1 <> '' or i.%2 = %3.%4)").arg(items.document, items.party, line, statements.party);
    // If several items fit, the one with the highest xh is taken; if none does, the line stays
    // without one.
    execute(QString("update %1 set item_xh = (select max(i.xh) from %2 i where %3 and %4 and %5) "
                    "where item_xh is null and %6 in (select po_no from %7 where by_5 = 1)")
                .arg(line, items.table, says, isPaid, isHis, statements.number, statements.table));
}

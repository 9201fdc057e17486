/*
 * Settles the open items of one party. take checks for an unaudited draft, begins or continues a
 * document and merges the open items into its lines, keeping what was already entered there.
 * Receipts and discounts are then set by line, and tidy reduces the lines to those that settle
 * something. Because the books may change in the meantime, audit looks up each line's item again
 * through eachItem and itemOf before it books. A fresh line carries the identity in its item
 * column; a stored one is recognised by number, kind, date and amounts.
 */
#include "ledger/settlement/settlement.h"

#include "common/rows.h"
#include "common/texts.h"
#include "runtime/datawindow/query.h"
#include "runtime/values/functions.h"
#include "runtime/window/messagebox.h"

#include <algorithm>
#include <map>

// Gives the highest number of the party's unaudited statements, or an empty one if there is none
// or the kind allows several drafts. With a code, the code alone decides; without one, only
// statements that have no code either and bear the same name count.
String Settlement::draftOf(const Party& party) const {
    if (kind.allowsDrafts)
        return "";
    const bool hasCode = !party.code.isEmpty(); // and may be called otherwise by now
    String draft;
    sqlca.Read("未审核的结算单",
               "select max(" + kind.document.numbers.column + ") from " + kind.document.numbers.table +
                   " where by_5 = 0 and isnull(" + kind.party.header.code + ", '') = ?" +
                   (hasCode ? "" : " and " + kind.party.header.name + " = ?"),
               hasCode ? u_transaction::Values{party.code} : u_transaction::Values{"", party.name}, draft);
    return draft;
}

// Builds a text by which an open item and a stored line can be compared, so both stores must have
// these columns. An amount of 10.004 in the books and 10.00 in the line give the same text.
QString Settlement::stateOf(const DataStore& rows, long row) const {
    QStringList state{rows.GetItemString(row, "yw_code").text(), rows.GetItemString(row, kind.kind).text(),
                      String(rows.GetItemDateTime(row, "yw_date")).text()};
    for (const QString& amount : {kind.due, kind.received, kind.discounted}) // a stored line may hold them rounded
        state << Round(orZero(rows.GetItemDecimal(row, amount)), 2).toText();
    return state.join('\n');
}

// Draft and items are read before the document is touched, so whenever this returns false the
// screen is as it was. True means that the party was taken, even if nothing is open.
bool Settlement::take(Party party, const SettledItems& which) {
    DataStore items(kind.openItems);
    items.SetTransObject(sqlca);
    items.dberror += [] { return 1; }; // the message below says so
    const String draft = draftOf(party);
    if (items.Retrieve(party.code, which.document, which.item) < 0) {
        kind.party.sayUnreadable();
        return false;
    }
    // The draft found may be the very document on screen, which is then continued instead of
    // refused. The stored number is compared, not one that has been changed on screen.
    const bool isOnScreen = document.isStored() && !document.isAudited() &&
                            draft.text() == document.stored(kind.document.numbers.column).text();
    if (isOnScreen) {
        party.code = document.stored(kind.party.header.code); // however it is written there, it is he
    } else if (!draft.isEmpty()) {
        MessageBox("提示", "该" + kind.party.word + "还有没有审核的结算单 " + draft +
                               "，请审核后再做结算操作！\n"
                               "审核会把单上的金额记为已收付。没有收付的，请先改掉，或者删单。");
        return false;
    } else if (document.isAudited() || (kind.restarts && document.isStored())) { // it stays as it is
        // An audited statement is left alone and a new one begun; so is a stored draft of a kind
        // that restarts. In the other cases the lines are merged into the document at hand.
        document.begin();
    }
    // Entering the party and the total marks the header as changed. If it was new and untouched
    // before, the mark is taken off again below, so that just looking at a party's items leaves
    // nothing to save.
    const bool isUntouched = !document.isStored() && !isModified(document.header.GetItemStatus(1, 0));
    lines.SetRedraw(false);
    if (document.text(kind.party.header.code).text() != party.code.text()) {
        // Counted from the end, because each deletion moves the later rows up.
        for (long row = lines.RowCount(); row > 0; --row)
            lines.DeleteRow(row); // the next save removes those that were stored
        // The user may have gone to another party and come back; then the stored lines and what
        // was entered in them return.
        if (isStoredFor(party))
            restore();
    }
    kind.party.enter(party, document);
    listItems(items, party);
    lines.startRow(1);
    lines.SetColumn(kind.receipt);
    lines.SetRedraw(true);
    sum();
    if (isUntouched)
        document.header.SetItemStatus(1, 0, Buffer::Primary, NotModified);
    QStringList says;
    if (lines.RowCount() < 1)
        says << nothingIsOpen();
    // Only when the party was asked for as a whole, without a certain document or item, is it told
    // what else may be owed.
    if (which.document.isEmpty() && which.item == 0)
        says << unlisted(party);
    if (!says.isEmpty())
        MessageBox("提示", says.join('\n'));
    return true;
}

// Where a debt is listed, only what he might pay twice, and what his other cards owe, is worth a message.
QStringList Settlement::unlisted(const Party& party) const {
    // Whether a debt is listed decides which drafts are worth a word: with one, only those of
    // advances, which could be set off; without one, those of every table the books take items
    // from.
    bool isOwedAny = false;
    for (long row = 1; row <= lines.RowCount(); ++row)
        isOwedAny |= bool(line(row).payable() > 0);
    const Books& books = kind.books;
    const auto isBooked = [&](const QString& table) {
        return std::ranges::any_of(books.sources, [&](const Books::Source& each) { return each.table == table; }) ||
               std::ranges::any_of(books.audited, [&](const Books::Audited& each) { return each.table == table; });
    };
    // Books may have no document for advances. This is then null, and beside a listed debt no
    // draft is mentioned.
    const Books::Audited* const advance = books.auditedAs(books.items.advance);
    // A keeper settles which list of partners applies. Without one the party is a customer, and
    // its code tells repair customers from retail customers.
    const Partners& his = kind.party.keeper                            ? *kind.party.keeper
                          : Partners::repairCustomers.owns(party.code) ? Partners::repairCustomers
                                                                       : Partners::retailCustomers;
    // Cards of one owner are linked by nothing but the name, so an empty name or one that stands
    // for anybody must not link them.
    const bool isOneOwner = !kind.party.keeper && !isBlank(party.name) && !Party::isAnybody(party.name); // all cards
    QStringList says, drafts;
    for (const Partners::Document& each : his.documents) {
        Long found = 0;
        if (!(isOwedAny ? advance && advance->table == each.table : isBooked(each.table)))
            continue;
        // Such a document has no column for the customer's code and can only be counted by the
        // owner's name.
        if (isOneOwner && each.code.isEmpty()) // his orders for all his vehicles
            sqlca.Read(each.word,
                       "select count(*) from " + each.table + " b where b." + each.party + " = ? and " + each.draft +
                           " and " + each.due,
                       {party.name}, found);
        else
            sqlca.Read(each.word, his.countOf(each, true), {party.code}, found);
        if (found > 0)
            drafts << each.word;
    }
    if (!drafts.isEmpty())
        says << "该" + kind.party.word + "还有" + drafts.join("、") +
                    (isOwedAny ? "，审核后才会列出。" : "，入账（未收付的填 0）或审核后才会列出。");
    if (!isOneOwner)
        return says;
    // A card counts as having credit from -10 downwards. Beside a listed debt, a card at -25 is
    // named as having credit, while cards at -4 or 30 are named among those still open. With no
    // debt listed, every other card with open items falls into that second group.
    const QString hasCredit = "sum(" + books.left() + ") <= -10";
    const QString owing = otherCards(party, isOwedAny ? "not " + hasCredit : "1 = 1");
    const QString ahead = isOwedAny ? otherCards(party, hasCredit) : "";
    if (!owing.isEmpty())
        says << "同名的 " + owing + " 还有未结的账款，请另行选择。";
    if (!ahead.isEmpty())
        says << "同名的 " + ahead +
                    " 还有余款。要抵扣，请先为那位客户开结算单，只退还要抵扣的金额，再在本单收款；"
                    "已退还的不用再退。";
    return says;
}

// Names the plates of other cards under the same name whose open items meet the condition. The
// condition is SQL for the having clause and is judged per card, so it must be built from columns
// and sums in code; values go in as parameters.
QString Settlement::otherCards(const Party& party, const QString& condition) const {
    const Books& books = kind.books;
    QStringList cards;
    for (const auto& [list, word] :
         {std::pair(&Partners::repairCustomers, "汽修客户"), std::pair(&Partners::retailCustomers, "配件客户")}) {
        auto rows = sqlca.Open(QString("select isnull(max(%1), '') from %2 a join %3 b on b.%4 = a.%5 where a.%5 <> ? "
                                       "and a.%6 = ? and %7 group by a.%5 having %8 order by 1")
                                   .arg(orNone(list->plate), list->table, books.items.table, books.items.code,
                                        list->code, list->name, books.isOpen(), condition),
                               {party.code, party.name});
        sqlca.requireRead("往来账款");
        QStringList plates;
        for (String plate; rows.Fetch(plate);)
            plates << plate.text();
        // This is noted before empty plates are removed, so that a card without a plate is still
        // reported. Plates \"\" and \"A1\" give 汽修客户 A1, a single empty one gives just 汽修客户.
        const bool isAny = !plates.isEmpty();
        plates.removeAll("");
        if (isAny)
            cards << (word + (" " + plates.join("、"))).trimmed();
    }
    return cards.join("、");
}

// Asks for the party in the database, not the one in the header, which may have been replaced on
// screen since.
bool Settlement::isStoredFor(const Party& party) const {
    return document.isStored() && document.stored(kind.party.header.code).text() == party.code.text();
}

// Undoes a change of party. The header gets back its stored fields along with number and maker,
// and the deleted lines return to the primary buffer, so the next save no longer removes them.
void Settlement::restore() {
    const PartyChoice::Columns& his = kind.party.header;
    const NumberSeries& numbers = kind.document.numbers;
    for (const QString& column :
         {his.code, his.name, his.address, his.bank, his.taxNumber, his.account, numbers.column, numbers.maker})
        if (!column.isEmpty())
            put(document.header, document.header.GetRow(), column, document.stored(column));
    lines.RowsMove(1, lines.DeletedCount(), Buffer::Delete, lines, 1, Buffer::Primary);
}

// Merges the open items into the lines. A line whose item is unchanged stays with its receipt and
// discount, an item without a line gets a new one, and lines left without an item are deleted.
void Settlement::listItems(const DataStore& items, const Party& party) {
    const auto key = [this](const DataStore& rows, long row) {
        return std::pair(rows.GetItemNumber(row, "item").toInt(), stateOf(rows, row));
    };
    // Items may be alike in everything, so a key can occur more than once, and each match is used
    // up by one item. The records are kept instead of row numbers because rows shift with every
    // move below.
    std::multimap<std::pair<qint64, QString>, Record> known;
    for (long row = 1; row <= lines.RowCount(); ++row)
        known.emplace(key(lines, row), lines.record(row));
    for (long item = 1; item <= items.RowCount(); ++item) {
        auto same = known.find(key(items, item));
        // A line read from the database does not know its item and is filed under 0, so the second
        // search goes by its state alone.
        if (same == known.end())
            same = known.find({0, stateOf(items, item)}); // as it was stored
        if (same != known.end()) {
            const long row = lines.rowOf(same->second);
            // Each match goes behind the rows placed so far, while lines without an item gather at
            // the top until the loop at the end deletes them.
            lines.RowsMove(row, row, Buffer::Primary, lines, 0, Buffer::Primary); // in the order of the items
            known.erase(same);
            continue;
        }
        const long row = lines.InsertRow(0);
        // All columns of the item are copied, among them its identity, by which this line finds it
        // again at the audit.
        for (const auto& column : items.definition()->columns)
            lines.SetItem(row, column.name, items.at(item, column.name));
        kind.party.line.write(lines, row, party);
        lines.SetItem(row, kind.document.lineNumber, document.number());
        lines.SetItem(row, kind.receipt, 0);
        lines.SetItemStatus(row, 0, Buffer::Primary, NotModified); // nothing to be saved yet
    }
    for (const auto& [state, line] : known) // settled or changed elsewhere
        lines.DeleteRow(lines.rowOf(line));
}

QString Settlement::nothingIsOpen() const { return "您和此" + kind.party.word + "没有账款信息，或你们往来帐已平衡！"; }

StatementLine Settlement::line(long row) const {
    return {{.due = amount(row, kind.due),
             .received = amount(row, kind.received),
             .discounted = amount(row, kind.discounted)},
            amount(row, kind.receipt),
            amount(row, kind.discount)};
}

Decimal Settlement::amount(long row, const QString& column) const { return orZero(lines.GetItemDecimal(row, column)); }

// A discount already given is left out of the receipt: with 100 payable and 5 discount a tick
// enters 95. Taking the tick away sets the receipt to 0 and keeps the discount.
void Settlement::tick(long row, bool ticked) {
    const StatementLine taken = line(row);
    lines.SetItem(row, kind.receipt, ticked ? taken.payable() - taken.discount : Decimal(0));
}

void Settlement::showTicks() {
    for (long row = 1; row <= lines.RowCount(); ++row) {
        const StatementLine taken = line(row);
        // The reverse of tick: 95 received with 5 discount on 100 counts as ticked. A line closed
        // by discount alone does not, and a box that already has a value is left as it is.
        const bool isPaid = taken.receipt != 0 && taken.receipt == taken.payable() - taken.discount;
        if (isPaid && lines.GetItemNumber(row, "xz").isNull())
            showOnly(lines, row, "xz", 1);
    }
}

Decimal Settlement::total() const {
    Decimal total;
    for (long row = 1; row <= lines.RowCount(); ++row)
        total += amount(row, kind.receipt);
    return total;
}

// Enters the total as a change of the header; showTotal displays the same sum without making it
// one.
void Settlement::sum() { put(document.header, document.header.GetRow(), kind.document.total, total()); }

void Settlement::showTotal() { showOnly(document.header, document.header.GetRow(), kind.document.total, total()); }

bool Settlement::settlesAny() const {
    for (long row = 1; row <= lines.RowCount(); ++row)
        if (line(row).isTouched())
            return true;
    return false;
}

// Keeps only lines with a receipt or a discount. Those removed must be chosen again from the open
// items if they are needed later.
void Settlement::tidy() {
    lines.SetRedraw(false);
    for (long row = lines.RowCount(); row > 0; --row) {
        const StatementLine settled = line(row);
        if (!settled.isTouched()) {
            lines.DeleteRow(row);
            continue;
        }
        // Fields that were left empty count as 0 in the calculation and are written back as such.
        put(lines, row, kind.receipt, settled.receipt);
        put(lines, row, kind.discount, settled.discount);
        // A method chosen for a single line wins over the one in the header.
        if (lines.GetItemString(row, kind.method).isEmpty())
            put(lines, row, kind.method, document.text("fkfs"));
    }
    lines.SetRedraw(true);
    document.header.SetItem(document.header.GetRow(), kind.document.total, total()); // now it is a change
}

// Unlike tidy, this replaces the method in every line, including one chosen for that line.
void Settlement::payBy(const String& method) {
    for (long row = 1; row <= lines.RowCount(); ++row)
        put(lines, row, kind.method, method);
}

QString Settlement::whyOutdated() const {
    // The sixth reason appears as …… and ends the loop, so at most six lines are shown.
    constexpr int shown = 5; // so that the buttons stay on screen
    QStringList says;
    for (long row = 1; row <= lines.RowCount() && says.size() <= shown; ++row)
        if (const auto item = line(row).isTouched() ? itemOf(row, {}) : std::nullopt)
            if (const QString outdated = kind.books.whyOutdated(*item, "单据 " + item->document.text() + " ");
                !outdated.isEmpty())
                says << (says.size() < shown ? outdated : "……");
    return says.join('\n');
}

// A tick takes all of an advance, where often only a part of it is to be set off.
bool Settlement::isMeant() const {
    Decimal owed;
    for (long row = 1; row <= lines.RowCount(); ++row) {
        // A line outside its limits needs no question, since the audit turns it down with its own
        // message.
        if (!line(row).fits())
            return true; // it is refused
        // Only positive receipts are added. With 300 and -500 the total is -200, so the clerk is
        // asked whether 200 is really paid back, and told that -300 in the negative lines would
        // merely set off the debt.
        owed += std::max(amount(row, kind.receipt), Decimal(0));
    }
    if (total() >= 0)
        return true;
    QString question = kind.whenReversed.arg(yuan(-total()));
    if (owed > 0)
        question += "\n选择<否>--只抵扣的，请先把负数行的本次金额合计改为 " + yuan(-owed) + "。";
    return isYes("提示", question);
}

Posted Settlement::audit() {
    return document.audit([this](Posting& posting) {
        // Each item is looked up inside the posting, so the limits are checked against a line that
        // still agrees with the books.
        eachItem(posting, kind.whenChanged, [&](long row, const Books::Entry& item) {
            const StatementLine settled = line(row);
            posting.require(settled.fits(), "单据 " + item.document.text() +
                                                " 的本次金额和优惠金额合计应在 0 与未结金额之间，请修改后再审核。");
            Decimal money = settled.receipt, discount = settled.discount;
            // A stored line may hold 100.33 where 100.334 is open. If the line is settled in full,
            // the missing 0.004 is added to the money, or to the discount if no money is paid, so
            // that the item closes at zero.
            if (settled.payable() == money + discount) // nothing is left, whatever was rounded
                (money == 0 ? discount : money) += item.open() - settled.payable();
            kind.books.settle(posting, item, money, discount, lines.GetItemString(row, kind.method));
            kind.books.assign(posting, item.identity, lines.GetItemString(row, kind.party.line.code));
            // From here on the stored line names the item it was booked on, which its number, kind
            // and amounts alone could not tell for certain.
            posting.execute("update " + kind.document.lineTable + " set item_xh = ? where xh = ?",
                            {item.identity, lines.GetItemNumber(row, "xh")});
        });
    });
}

void Settlement::eachItem(Posting& posting, const QString& whenChanged,
                          const std::function<void(long, const Books::Entry&)>& use) const {
    std::vector<Long> settled; // each once; what a line knows itself is left to it
    // The identities that fresh lines hold are collected before the search begins. Otherwise a
    // stored line further up could claim an item that belongs to a line below it.
    for (long row = 1; row <= lines.RowCount(); ++row)
        settled.push_back(lines.GetItemNumber(row, "item"));
    for (long row = 1; row <= lines.RowCount(); ++row) {
        if (!line(row).isTouched())
            continue;
        const auto item = itemOf(row, settled);
        // The item is used without another check below, so this relies on the posting to end here
        // when none is found.
        posting.require(bool(item), "单据 " + lines.GetItemString(row, "yw_code").text() + " 的账款已变动，请" +
                                        whenChanged + "。");
        // Two stored lines that are alike thus get different items: if the first takes item 7, the
        // second passes over 7 and takes 8.
        settled.push_back(item->identity);
        use(row, *item);
    }
}

// A new line knows the item itself; a stored one, what was on it. Among items that are alike in everything, any will
// do. Lines of other programs hold an item's fractions of a cent rounded.
std::optional<Books::Entry> Settlement::itemOf(long row, const std::vector<Long>& settled) const {
    const StatementLine seen = line(row);
    const Long taken = lines.GetItemNumber(row, "item");
    // An identity that is empty or 0 means that the line was stored earlier and its item has to be
    // searched for.
    const bool isKnown = bool(taken > 0);
    // Compared to the cent: 10.004 equals 10.00, but 10.006 does not, as it rounds to 10.01.
    const auto isSame = [](const Decimal& one, const Decimal& other) { return bool(Round(one, 2) == Round(other, 2)); };
    const auto alike = [&] {
        return kind.books.openItemsOf(
            lines.GetItemString(row, "yw_code"), lines.GetItemString(row, kind.kind),
            {.code = lines.GetItemString(row, kind.party.line.code), .name = lines.GetItemString(row, kind.name)},
            lines.GetItemDateTime(row, "yw_date"));
    };
    // A line with an identity is held to that item and gets no substitute if its amounts have
    // moved.
    for (const Long& item : isKnown ? std::vector{taken} : alike()) {
        const auto now = kind.books.item(item);
        // The line's own identity is already in the list that eachItem passes, so the test must
        // skip known items or each of them would rule itself out.
        const bool isSettled =
            !isKnown && std::ranges::any_of(settled, [&](const Long& each) { return bool(each == item); });
        if (!isSettled && now && isSame(now->due, seen.due) && isSame(now->received, seen.received) &&
            isSame(now->discounted, seen.discounted))
            return now;
    }
    return {};
}

// Choosing the party again lists what is open by now, and keeps the other lines.
void Settlement::requireCurrent(Posting& posting) const {
    // Nothing is done with the items found; what counts is that the posting is refused when one of
    // them is missing.
    eachItem(posting, "重新选择" + kind.party.word, [](long, const Books::Entry&) {});
}

void Settlement::showSettled() {
    lines.SetRedraw(false);
    for (long row = 1; row <= lines.RowCount(); ++row) {
        const StatementLine settled = line(row);
        // Everything is worked out from one reading of the row before received and discounted are
        // overwritten. Since they then include this settlement, a second call on the same rows
        // would count it again.
        const OpenItem after = settled.after(settled.receipt, settled.discount);
        lines.SetItem(row, kind.received, after.received);
        lines.SetItem(row, kind.discounted, after.discounted);
        lines.SetItem(row, kind.open, after.open());
        put(lines, row, "xz", after.isClosed() ? 1 : 0);
        if (document.isAudited() && after.isClosed())
            lines.SetItem(row, kind.status, "已付清");
    }
    // The amounts in an audited document are for display, so their marks are cleared and no later
    // save writes them. In a draft the marks remain.
    if (document.isAudited())
        lines.ResetUpdate(); // only shown
    lines.SetRedraw(true);
}

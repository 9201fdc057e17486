/*
 * Keeps what partners owe and are owed: items in one table, balances per account in another, and
 * the state of an item's document in that document's own table. Verbs such as book and settle
 * check an item, write it, queue its account through addUpAtEnd and mark the document. addUp then
 * builds the balance anew from the booked items, so it must run after they are written. Table and
 * column names come from members, which lets the same SQL serve several books. A failed statement
 * or broken rule throws Fault.
 */
#include "common/books/books.h"

#include "common/globals.h"
#include "common/numbers.h"
#include "common/parties/party.h"
#include "runtime/datawindow/query.h"
#include "runtime/values/functions.h"

#include <set>

namespace {
// Reading that ends the posting when it fails
template <class... Variables>
bool select(const QString& sql, const u_transaction::Values& values, Variables&... variables) {
    return sqlca.Read("往来账款", sql, values, variables...);
}

void require(bool condition, const QString& why) {
    if (!condition)
        throw Fault(why);
}

// What a row gets. Columns that these books lack have no name and drop out.
struct Row {
    QStringList columns;
    u_transaction::Values values;

    // Name and value are added together or not at all, so each question mark meets the value of
    // its own column.
    Row(std::initializer_list<std::pair<QString, Any>> row) {
        for (const auto& [column, value] : row)
            if (!column.isEmpty()) {
                columns << column;
                values.push_back(value);
            }
    }
    QString inserted(const QString& table) const {
        return QString("insert into %1 (%2) values (%3)")
            .arg(table, columns.join(", "), QString("?, ").repeated(columns.size()).chopped(2));
    }
    QString updated(const QString& table) const {
        return "update " + table + " set " + columns.join(" = ?, ") + " = ?";
    }
    // The values of the set clause come first, then those of the where clause, as the question
    // marks stand in the statement.
    u_transaction::Values with(const u_transaction::Values& others) const {
        u_transaction::Values all = values;
        all.insert(all.end(), others.begin(), others.end());
        return all;
    }
};
} // namespace

bool Books::execute(const QString& sql, const u_transaction::Values& values) {
    const bool hit = sqlca.Execute(sql, values);
    if (sqlca.SQLCode < 0)
        throw Fault(sqlca.SQLErrText);
    return hit;
}

// Verbs --------------------------------------------------------------------------------------------------

void Books::add(Posting& posting, const NewItem& item, const String& status) const {
    // Read before the insert and kept with the item as a record: with 300 owed and an item of 50,
    // before is 300 and after 350.
    const Decimal before = owed({item.code, item.party, item.plate});
    const Row row{{items.code, item.code}, {items.party, item.party}, {items.plate, item.plate},
                  {items.kind, item.kind}, {items.date, item.date},   {items.document, item.document},
                  {items.due, item.due},   {items.received, 0},       {items.discounted, 0},
                  {items.method, "现金"},  {items.before, before},    {items.after, before + item.due}};
    execute(row.inserted(items.table), row.values);
    // book needs the identity of the new row. The highest xh with this document number is the row
    // just added, even if the document has older items.
    Long stored;
    select(QString("select max(xh) from %1 where %2 = ?").arg(items.table, items.document), {item.document}, stored);
    book(posting, stored, status);
}

void Books::book(Posting& posting, const Long& item, const String& status) const {
    Entry entry = read(item);
    const Audited* const document = auditedAs(entry.kind);
    // With several lines on one document, the first booked line would make itemOf refuse the
    // second, so for them only the item's own status counts.
    const bool isOneOfSeveral = document && document->isLine; // whether it is booked, its document says
    require(!entry.isBooked() && (isOneOfSeveral || !itemOf(entry.document, entry.kind)),
            "这张单据已经入账，不能重复入账。");
    requireRoom(entry);
    const Row row{{items.status, status}, {items.open, entry.open()}, {items.incurred, entry.due - entry.discounted}};
    execute(row.updated(items.table) + " where xh = ?", row.with({item}));
    addUpAtEnd(posting, entry.party);
    mark(entry, Word::Booked);
}

void Books::settle(Posting& posting, const OpenItem& seen, const Decimal& money, const Decimal& discount,
                   const String& method) const {
    Entry entry = read(seen.identity);
    // Only the OpenItem part is replaced, with the amounts as the user saw them plus this payment.
    // If the stored ones differ by now, the update below finds no row.
    static_cast<OpenItem&>(entry) = seen.after(money, discount);
    // The method stays as it was for a pure discount, for a payment without one and for an
    // advance. Row then drops the column, as it drops the status of an item that stays open.
    const bool saysHow = money != 0 && !method.isEmpty() && entry.kind.text().trimmed() != items.advance;
    const Row row{{items.received, entry.received},
                  {items.discounted, entry.discounted},
                  {items.open, entry.open()},
                  {items.incurred, entry.due - entry.discounted},
                  {entry.isClosed() ? items.status : "", "已付清"},
                  {saysHow ? items.method : "", method}};
    // Guards against two payments at once: seen as 100 due and 0 received, an item on which
    // somebody has booked 40 meanwhile no longer matches, so nothing is written and the posting
    // ends.
    require(execute(row.updated(items.table) + " where xh = ? and " + isOpen() + " and " + isAsSeen(),
                    row.with({seen.identity, seen.due, seen.received, seen.discounted})),
            "单据 " + entry.document.text() + " 的账款已被其他人更改，请关闭本窗口，重新打开后再试。");
    addUpAtEnd(posting, entry.party);
    mark(entry, Word::Settled);
}

void Books::adopt(Posting& posting, const String& code, const String& name) const {
    claim(code, name);
    addUpAtEnd(posting, {code, name, {}});
}

void Books::moveOpening(Posting& posting, const String& before, const String& now) const {
    // A name may stand in several master rows. Only the one with the lowest xh is used, the same
    // that openingOf reads when it goes by name.
    const QString first =
        QString("%1 = (select min(xh) from %2 a where a.%3 = ?)").arg("xh", masters.table, masters.party);
    Decimal opening;
    if (!posting.select(QString("select isnull(%1, 0) from %2 where %3").arg(masters.opening, masters.table, first),
                        {before}, opening))
        return;
    // First, since both names may lead to one row: letter case doesn't tell them apart.
    posting.execute(QString("update %1 set %2 = 0 where %3").arg(masters.table, masters.opening, first), {before});
    // The amount is added to what the new name has; if that has no row, the old row takes the name
    // and the amount. So 500 moved onto 200 gives 700, and moved onto no row stays 500.
    if (!posting.tryExecute(
            QString("update %1 set %2 = isnull(%2, 0) + ? where %3").arg(masters.table, masters.opening, first),
            {opening, now}))
        posting.execute(
            QString("update %1 set %2 = ?, %3 = ? where %4").arg(masters.table, masters.party, masters.opening, first),
            {now, opening, before});
}

void Books::assign(Posting& posting, const Long& item, const String& code) const {
    if (execute(QString("update %1 set %2 = ? where xh = ? and isnull(%2, '') = ''").arg(items.table, items.code),
                {code, item}))
        addUpAtEnd(posting, read(item).party);
}

// Reading ------------------------------------------------------------------------------------------------

std::optional<Books::Entry> Books::find(const Long& item) const {
    const auto amount = [](const QString& column) { return "isnull(" + column + ", 0)"; };
    const QStringList columns = {
        items.code,   items.party, orNone(items.plate), items.document,         items.kind,
        items.status, items.total, amount(items.due),   amount(items.received), amount(items.discounted)};
    Entry found;
    found.identity = item;
    if (!select("select " + columns.join(", ") + " from " + items.table + " where xh = ?", {item}, found.party.code,
                found.party.name, found.party.plate, found.document, found.kind, found.status, found.total, found.due,
                found.received, found.discounted))
        return {};
    found.party.code = unlessBlank(found.party.code);
    return found;
}

std::optional<Books::Entry> Books::item(const Long& identity) const {
    const auto found = find(identity);
    return found && found->isBooked() ? found : std::nullopt;
}

std::optional<Books::Entry> Books::itemOf(const String& document, const String& kind) const {
    if (isBlank(document))
        return {}; // payments without a document
    const QStringList kinds = kindsOf(kind);
    u_transaction::Values arguments = {document};
    for (const QString& each : kinds)
        arguments.push_back(each);
    const QString marks = QString("?, ").repeated(kinds.size()).chopped(2);
    Long latest;
    // Items that aren't booked are left out, and of several the latest counts. With no match max
    // gives null, which isn't above 0, so nothing is returned.
    select(QString("select max(xh) from %1 where %2 = ? and isnull(%3, '') in (%4) and isnull(%5, '') <> ''")
               .arg(items.table, items.document, items.kind, marks, items.status),
           arguments, latest);
    return latest > 0 ? item(latest) : std::nullopt;
}

std::vector<Long> Books::openItemsOf(const String& document, const String& kind, const Holder& party,
                                     const DateTime& date) const {
    const QString number = isBlank(document) ? "isnull(" + items.document + ", '')" : items.document; // has an index
    // An item with a code must match by code, whatever its name; only items without a code are
    // matched by name. Items of the given date come first, then the rest by xh.
    auto rows = sqlca.Open(QString("select xh from %1 where %2 = ? and isnull(%3, '') = ? and "
                                   "(%4 = ? and %4 <> '' or isnull(%4, '') = '' and %5 = ?) and %6 "
                                   "order by case when %7 = ? then 0 else 1 end, xh")
                               .arg(items.table, number, items.kind, items.code, items.party, isOpen(), items.date),
                           {document.text(), kind.text(), party.code, party.name, date});
    require(sqlca.SQLCode >= 0, sqlca.SQLErrText);
    std::vector<Long> found;
    for (Long item; rows.Fetch(item);)
        found.push_back(item);
    return found;
}

QString Books::isOpen() const {
    // 付讫 counts as open while something is left, 已付清 never does. An item without a status isn't
    // booked and so isn't open either.
    return QString("(isnull(%1, '') not in ('', '已付清') and (%1 <> '付讫' or %2 <> 0))").arg(items.status, left());
}

QString Books::left() const {
    return QString("isnull(%1, 0) - isnull(%2, 0) - isnull(%3, 0)").arg(items.due, items.received, items.discounted);
}

QString Books::takeBackFirst() const { return "请先在“财务 - " + ledger + " - 明细账”中右击这张单据，选“反入账”"; }

QString Books::debt(const String& party, const Decimal& due) const {
    const QString name = party.text();
    return (isOwedToUs(due) ? name + "欠本公司 " : "本公司欠" + name + " ") + sizeOf(due) + " 元";
}

QString Books::newDebt(const String& party, const Decimal& due) const {
    const QString step = isOwedToUs(due) ? "收款" : "付款";
    return debt(party, due) + "，尚未" + step + "。" + step + "请用“财务 - " + statements.name + "”。";
}

QString Books::isAsSeen() const {
    return QString("isnull(%1, 0) = ? and isnull(%2, 0) = ? and isnull(%3, 0) = ?")
        .arg(items.due, items.received, items.discounted);
}

std::optional<Books::Document> Books::document(const String& number, const String& kind) const {
    for (const Source& source : sources) {
        if (isBlank(number) || source.party.isEmpty() || !source.has(kind))
            continue;
        Document found;
        if (select(QString("select %1, %2, %3, %4, zje from %5 a where %6 = ? and %6 <> ''")
                       .arg(source.party, orNone(source.code), orNone(items.plate), source.lines, source.table,
                            source.number),
                   {number}, found.party, found.code, found.plate, found.lines, found.total)) {
            found.total = Round(found.total.isNull() ? found.lines : found.total, 2);
            return found;
        }
    }
    return {};
}

QString Books::whyOutdated(const Entry& item, const QString& called) const {
    const auto stored = document(item.document, item.kind);
    const Decimal booked = Round(item.total.isNull() ? item.due : item.total, 2);
    if (!stored || stored->total.isNull() || stored->total == booked)
        return {};
    const QString change =
        called + QString("是按 %1 元入账的，现在的金额是 %2 元。").arg(yuan(booked), yuan(stored->total));
    if (takingBack(item.identity).whyKept.isEmpty())
        return change + "要按新金额结算，" + takeBackFirst() + "，再到原单据重新入账（未收付的填 0）。";
    const QString way = isOwedToUs(stored->total - booked) ? "应收款" : "应付款";
    return change + "差额请另开一张" + statements.fee + "，收支方式选“" + way + "”，已经开过的不要再开。";
}

Books::Entry Books::read(const Long& item) const {
    const auto found = find(item);
    require(bool(found), "这笔账款已不存在，可能已被其他人取消入账。");
    return *found;
}

// Several kinds may stand for documents of one table.
QStringList Books::kindsOf(const String& kind) const {
    // If one source lists kind A and another kind B for the same table, either gives A and B.
    // itemOf thus finds a document booked under the other kind, and book refuses to book it twice.
    QStringList kinds = {kind.text()};
    for (const Source& source : sources)
        if (source.has(kind))
            for (const Source& other : sources)
                if (other.table == source.table)
                    kinds += other.kinds;
    kinds.removeDuplicates();
    return kinds;
}

// The running balance ------------------------------------------------------------------------------------

String Books::codeOf(const String& name) const {
    String code;
    if (masters.code.isEmpty() || isBlank(name) ||
        select(QString("select %1 from %2 where %3 = ?").arg(masters.code, masters.table, masters.party), {name}, code))
        return unlessBlank(code);
    // A name missing from the master table may be a former one. The code last booked under it is
    // taken, but only if the master table still has that code.
    String latest;
    select(QString("select %1 from %2 where %3 = ? and %1 <> '' order by xh desc")
               .arg(items.code, items.table, items.party),
           {name}, latest);
    select(QString("select %1 from %2 where %1 = ?").arg(masters.code, masters.table), {latest}, code);
    return unlessBlank(code);
}

Decimal Books::openingOf(const Holder& party) const {
    const bool byCode = !masters.code.isEmpty() && !isBlank(party.code); // others may have been called so
    Decimal opening;
    select(QString("select %1 from %2 where %3 = ? order by xh")
               .arg(masters.opening, masters.table, byCode ? masters.code : masters.party),
           {byCode ? party.code : party.name}, opening);
    return orZero(opening);
}

// What is booked under a name alone becomes his who has it.
void Books::claim(const String& code, const String& name) const {
    if (isBlank(name))
        return; // nobody's
    execute(
        QString("update %1 set %2 = ? where %3 = ? and isnull(%2, '') = ''").arg(items.table, items.code, items.party),
        {code, name});
    // The items behind these balances have just moved to the code, so the rows go. The account
    // must be added up afterwards, or its balance stays without these amounts.
    execute(QString("delete from %1 where %2 = ? and isnull(%3, '') = ''")
                .arg(balances.table, balances.party, balances.code),
            {name});
}

Books::Holder Books::accountOf(const Holder& party) const {
    const bool hasCode = !masters.code.isEmpty() && !isBlank(party.code);
    return {hasCode ? party.code : codeOf(party.name), unlessBlank(party.name), unlessBlank(party.plate)};
}

Books::Holder Books::ownAccountOf(const Holder& party) const {
    const Holder account = accountOf(party);
    if (isBlank(party.code) && !account.code.isEmpty())
        claim(account.code, party.name);
    return account;
}

QString Books::nameOf(const Holder& account) const {
    // A code alone names the account, so two spellings of its name meet in one. The line break
    // between name and plate keeps different pairs from running together, as AB and 1 with A and
    // B1.
    return balances.table + '\n' +
           (account.code.isEmpty() ? account.name.text() + '\n' + account.plate.text() : account.code.text());
}

void Books::addUpAtEnd(Posting& posting, const Holder& party) const {
    const Holder account = ownAccountOf(party);
    posting.atEnd(nameOf(account), [=, this, &posting] { addUp(account); });
}

QString Books::calledByCode(const String& code) const {
    const QString called = "编号 " + code.text();
    QString name = called;
    // With code 17 the names tried are 编号 17, then 编号 17 (2), 编号 17 (3) and so on until one is
    // free.
    for (int others = 2; isTaken(balances.table, balances.party, name); ++others)
        name = called + " (" + QString::number(others) + ")";
    return name;
}

void Books::freeName(const String& name) const {
    String code;
    if (select(
            QString("select %1 from %2 where %3 = ? and %1 <> ''").arg(balances.code, balances.table, balances.party),
            {name}, code))
        execute(QString("update %1 set %2 = ? where %3 = ?").arg(balances.table, balances.party, balances.code),
                {calledByCode(code), code});
}

Long Books::addBalance(Holder account, bool hasCard, const Decimal& first) const {
    if (balances.plate.isEmpty()) { // only one has a name there
        // Decides who gets a name that two accounts want. An account with a code but no card
        // yields and is called by its code; one with a card, or without a code, takes the name,
        // and freeName renames a holder that has a code.
        const bool hasRight =
            account.code.isEmpty() || hasCard || !isTaken(balances.table, balances.party, account.name);
        if (account.name.isEmpty() || !hasRight)
            account.name = calledByCode(account.code);
        else
            freeName(account.name);
    }
    const Row row{{balances.code, account.code},          {balances.party, account.name},
                  {balances.plate, account.plate.text()}, {balances.first, first},
                  {"cz_date", DateTime(Today(), Now())},  {"czr", gs_opername}};
    execute(row.inserted(balances.table), row.values);
    Long added;
    select(QString("select max(%1) from %2").arg(balances.identity, balances.table), {}, added);
    return added;
}

void Books::addUp(const Holder& account) const {
    const bool byCode = !account.code.isEmpty(), hasPlate = !account.plate.isEmpty();
    String name = account.name;
    // If there is a card, its name replaces the one passed in, and claim then brings in items
    // still booked under that name alone before anything is summed.
    const bool hasCard =
        byCode && select(QString("select %1 from %2 where %3 = ?").arg(masters.party, masters.table, masters.code),
                         {account.code}, name);
    if (hasCard)
        claim(account.code, name);
    if (!byCode && name.isEmpty())
        return; // nobody's

    // Builds the where clause for items and balances alike. With a code it has one question mark;
    // else two, name and then plate, which is the order in his. Without a plate the clause demands
    // a blank one, so a holder's items without a plate don't mix with those of his vehicles.
    const auto isHis = [&](const QString& code, const QString& party, const QString& plate) -> QString {
        if (byCode)
            return code + " = ?";
        const QString mark = plate.isEmpty() ? code : plate; // an index finds one that is filled
        return party + " = ? and " + (hasPlate ? mark : "isnull(" + mark + ", '')") + " = ?";
    };
    const u_transaction::Values his =
        byCode ? u_transaction::Values{account.code} : u_transaction::Values{name, account.plate.text()};
    Long booked, row;
    Decimal due, discounted, settled;
    // Only items with a status count. Their number tells no items at all from items that cancel
    // out, since a missing balance row is added below only if there are some.
    select(QString("select count(*), sum(isnull(%1, 0)), sum(isnull(%2, 0)), sum(isnull(%3, 0)) from %4 "
                   "where isnull(%5, '') <> '' and ")
                   .arg(items.due, items.discounted, items.received, items.table, items.status) +
               isHis(items.code, items.party, items.plate),
           his, booked, due, discounted, settled);
    const Decimal incurred = orZero(due) - orZero(discounted);
    settled = orZero(settled);

    const QString ofHis = isHis(balances.code, balances.party, balances.plate);
    const QString find = "select min(" + balances.identity + ") from " + balances.table + " where ";
    select(find + ofHis, his, row);
    // A plate without booked items or without a balance row under this name may have changed
    // hands, so what other names keep under it is dealt with first.
    if (hasPlate && (booked == 0 || row.isNull()))
        leaveBehind(account);
    if (booked > 0 && row.isNull())
        row = addBalance({account.code, unlessBlank(name), account.plate}, hasCard, due);
    // Somebody else may have written several.
    u_transaction::Values others = his;
    others.push_back(row);
    // The row with the lowest identity stays. If there is still none, row is null, a comparison
    // with null matches nothing, and neither this nor the update below changes a thing.
    execute("delete from " + balances.table + " where " + ofHis + " and " + balances.identity + " <> ?", others);
    Long first; // of all his vehicles
    select(find + (byCode ? balances.code : balances.party) + " = ?", {byCode ? account.code : name}, first);
    // The opening amount belongs to the party, not to a vehicle, so only his first row shows it:
    // with 500 opening and rows 7 and 9, row 7 gets 500 and row 9 gets 0. For row 7, 1000 due, 50
    // discounted and 600 settled make 950 incurred and 350 left, so 850 after.
    const Decimal left = incurred - settled, opening = first == row ? openingOf({account.code, name, {}}) : Decimal(0);
    const Row sums{{balances.incurred, incurred},
                   {balances.settled, settled},
                   {balances.left, left},
                   {balances.before, opening},
                   {balances.after, opening + left}};
    execute(sums.updated(balances.table) + " where " + balances.identity + " = ?", sums.with({row}));
    if (hasPlate && booked == 0 && opening == 0) // the plate is somebody else's by now
        execute(QString("delete from %1 where %2 = ? and exists (select 1 from %1 a where a.%3 = ? and a.%4 <> ?)")
                    .arg(balances.table, balances.identity, balances.plate, balances.party),
                {row, account.plate, name});
}

// A plate goes with its owner. Who had it before keeps his opening amount there, and what is still booked.
void Books::leaveBehind(const Holder& owner) const {
    // Holds for rows of other names with this plate that have no booked item under their own name
    // and plate. Its two question marks take plate and name, as in those; hasOpening needs no
    // value.
    const QString hasNothing =
        QString("%1 = ? and %2 <> ? and not exists (select 1 from %3 b where b.%4 = %5.%2 and b.%6 = %5.%1 and "
                "isnull(b.%7, '') <> '')")
            .arg(balances.plate, balances.party, items.table, items.party, balances.table, items.plate, items.status);
    const QString hasOpening =
        QString("%1 = (select min(%1) from %2 a where a.%3 = %2.%3) and exists (select 1 from %4 c where c.%5 = %2.%3 "
                "and isnull(c.%6, 0) <> 0)")
            .arg(balances.identity, balances.table, balances.party, masters.table, masters.party, masters.opening);
    const u_transaction::Values those = {owner.plate, owner.name};
    // Rows without an opening amount go; the update then finds only those that carry one and sets
    // their balance back to it. Rows with booked items are touched by neither.
    execute(QString("delete from %1 where %2 and not (%3)").arg(balances.table, hasNothing, hasOpening), those);
    execute(QString("update %1 set %2 = 0, %3 = 0, %4 = 0, %5 = %6 where %7")
                .arg(balances.table, balances.incurred, balances.settled, balances.left, balances.after,
                     balances.before, hasNothing),
            those);
}

// A balance beyond what its columns hold could never be corrected. What was stored in spite of that can be taken back.
void Books::requireRoom(const Entry& entry) const {
    const auto size = [](const Decimal& amount) { return amount < 0 ? -amount : amount; };
    // With 999,999,999,990 owed, an item of 20 is refused. An item that brings the balance nearer
    // to zero passes even above the limit, so that a balance too large can still be reduced.
    const Decimal before = owed(entry.party), after = before + entry.open();
    require(size(after) <= 999'999'999'999 || size(after) <= size(before), "金额太大，往来账记不下，请核对这笔金额。");
}

void Books::balance() const {
    const QString net = QString("isnull(%1, 0) - isnull(%2, 0)").arg(items.due, items.discounted);
    execute("update " + items.table + " set " + items.open + " = " + net + " - isnull(" + items.received + ", 0)" +
            (items.incurred.isEmpty() ? "" : ", " + items.incurred + " = " + net) + " where isnull(" + items.status +
            ", '') <> ''");
    if (!balances.code.isEmpty())
        freeName("");
    const QString parties = "select %1, %2, %3 from %4 ";
    QStringList named = {items.code, items.party, items.plate};
    named.removeAll("");
    std::set<QString> known;
    std::vector<Holder> accounts;
    // Both tables are asked: balances also yields accounts whose items are gone, items those that
    // have no balance yet. known keeps an account found in both from being added up twice.
    for (const QString& each :
         {parties.arg(orNone(balances.code), balances.party, orNone(balances.plate), balances.table) + "order by " +
              balances.identity,
          parties.arg(items.code, items.party, orNone(items.plate), items.table) + "where isnull(" + items.status +
              ", '') <> '' group by " + named.join(", ") + " order by min(xh)"}) {
        auto rows = sqlca.Open(each);
        sqlca.requireRead("往来账款");
        for (Holder party; rows.Fetch(party.code, party.name, party.plate);)
            if (const Holder account = ownAccountOf(party); known.insert(nameOf(account)).second)
                accounts.push_back(account);
    }
    for (const Holder& account : accounts)
        addUp(account);
}

// Documents ----------------------------------------------------------------------------------------------

// Wages go by the day the work was finished; work that was finished before, when no day was kept, is paid already. If
// it wasn't finished after all, wages of earlier months may be paid.
QString Books::daysOfOrder(const QString& state) {
    // An order that is finished already keeps gjwg_date even if it is null; one that becomes
    // finished gets today unless it has a day. Work finished on 5 March and reopened on 20 March
    // loses its day, but reopened in April it keeps it.
    const QString finished =
        state.startsWith("完工")
            ? "case when djzt like '完工%' then gjwg_date else isnull(gjwg_date, getdate()) end"
            : "case when convert(varchar(7), gjwg_date, 120) = convert(varchar(7), getdate(), 120) then null "
              "else gjwg_date end";
    const QString settled = state == "完工已结算" ? "isnull(js_date, getdate())" : "null";
    return "gjwg_date = " + finished + ", js_date = " + settled;
}

// A document may be gone, or belong to another module.
void Books::mark(const Entry& entry, Word word) const {
    // For a negative due the sign is turned, so refunds are judged like charges: -100 due and -40
    // received leave 60 and aren't paid, 100 due and 120 received leave -20 and are.
    const bool isPaid = bool((entry.due < 0 ? -entry.open() : entry.open()) <= 0); // or beyond
    for (const Source& source : sources) {
        if (entry.document.isEmpty() || !source.has(entry.kind))
            continue;
        QString says = source.unposted, state = "完工未结算";
        if (word == Word::Booked) {
            says = isPaid ? source.paidAtOnce : entry.received == 0 ? source.unpaid : source.partlyPaid;
            state = isPaid ? "完工已结算" : "";
        } else if (word == Word::Settled) {
            if (!isPaid && entry.open() < 0 && !source.marksPartRefunds)
                continue;
            says = isPaid ? source.paid : source.partlyPaid;
            state = "完工已结算";
        }
        const bool hasState = source.isWorkOrder && !state.isEmpty();
        u_transaction::Values values = {says};
        if (hasState)
            values.push_back(state);
        values.push_back(entry.document);
        // The values follow the question marks: text, state if there is one, number. daysOfOrder
        // sees djzt as it was before this statement, because SQL takes the right side of a set
        // clause from the old row.
        execute("update " + source.table + " set " + source.column + " = ?" + (hasState ? ", djzt = ?" : "") +
                    (hasState && source.has("jsd") ? ", " + daysOfOrder(state) : "") +
                    QString(" where %1 = ? and %1 <> ''").arg(source.number),
                values);
    }
}

#include "common/books/books.h"

#include "common/globals.h"
#include "common/parties/party.h"
#include "runtime/datawindow/query.h"
#include "runtime/values/functions.h"

namespace {
// Reading that ends the posting when it fails
template <class... Variables>
bool select(u_transaction& transaction, const QString& sql, const u_transaction::Values& values,
            Variables&... variables) {
    return transaction.Read("往来账款", sql, values, variables...);
}

void require(bool condition, const QString& why) {
    if (!condition)
        throw Fault(why);
}
} // namespace

bool Books::execute(u_transaction& transaction, const QString& sql, const u_transaction::Values& values) {
    const bool hit = transaction.Execute(sql, values);
    if (transaction.SQLCode < 0)
        throw Fault(transaction.SQLErrText);
    return hit;
}

// Verbs --------------------------------------------------------------------------------------------------

void Books::add(Posting& posting, const NewItem& item, const String& status) const {
    u_transaction& transaction = posting.transaction;
    const Decimal before = owed({item.code, item.party, item.plate});
    QStringList columns = {items.code,     items.party,      items.document, items.kind,   items.date, items.due,
                           items.received, items.discounted, items.method,   items.before, items.after};
    u_transaction::Values values = {item.code, item.party, item.document, item.kind, item.date,        item.due,
                                    0,         0,          "现金",        before,    before + item.due};
    if (!items.plate.isEmpty()) {
        columns << items.plate;
        values.push_back(item.plate);
    }
    execute(transaction,
            "insert into " + items.table + " (" + columns.join(", ") + ") values (" +
                QString("?, ").repeated(columns.size()).chopped(2) + ")",
            values);
    Long stored;
    select(transaction, QString("select max(xh) from %1 where %2 = ?").arg(items.table, items.document),
           {item.document}, stored);
    book(posting, stored, status);
}

void Books::book(Posting& posting, const Long& item, const String& status) const {
    u_transaction& transaction = posting.transaction;
    Entry entry = read(transaction, item);
    require(entry.status.isEmpty() && !itemOf(entry.document, entry.kind), "这张单据已经入账，不能重复入账。");
    QString values = items.status + " = ?, " + items.open + " = ?";
    u_transaction::Values arguments = {status, entry.open()};
    if (!items.incurred.isEmpty()) {
        values += ", " + items.incurred + " = ?";
        arguments.push_back(entry.due - entry.discounted);
    }
    if (entry.party.code.isEmpty() && !masters.code.isEmpty()) {
        entry.party.code = codeOf(transaction, entry.party.name);
        values += ", " + items.code + " = ?";
        arguments.push_back(entry.party.code);
    }
    requireRoom(transaction, entry.party, entry.due - entry.discounted, entry.received);
    arguments.push_back(item);
    execute(transaction, "update " + items.table + " set " + values + " where xh = ?", arguments);
    move(transaction, entry.party, entry.due - entry.discounted, entry.received);
    mark(transaction, entry, Word::Booked);
}

void Books::settle(Posting& posting, const OpenItem& seen, const Decimal& money, const Decimal& discount) const {
    u_transaction& transaction = posting.transaction;
    Entry entry = read(transaction, seen.identity);
    static_cast<OpenItem&>(entry) = seen.after(money, discount);
    const Decimal granted = entry.discounted - seen.discounted, paid = entry.received - seen.received;
    requireRoom(transaction, entry.party, -granted, paid);
    if (entry.party.code.isEmpty() && !masters.code.isEmpty()) { // he may have got a card since
        const String code = codeOf(transaction, entry.party.name);
        if (balanceOf(transaction, {code, entry.party.name, {}}) == 0)
            entry.party.code = code; // with all his items
    }

    QString values = QString("%1 = ?, %2 = ?, %3 = ?").arg(items.received, items.discounted, items.open);
    u_transaction::Values arguments = {entry.received, entry.discounted, entry.open()};
    if (!items.incurred.isEmpty()) {
        values += ", " + items.incurred + " = ?";
        arguments.push_back(entry.due - entry.discounted);
    }
    if (entry.isClosed())
        values += ", " + items.status + " = '已付清'";
    arguments.insert(arguments.end(), {seen.identity, seen.due, seen.received, seen.discounted});
    require(
        execute(transaction,
                "update " + items.table + " set " + values +
                    QString(" where xh = ? and %1 and isnull(%2, 0) = ? and isnull(%3, 0) = ? and isnull(%4, 0) = ?")
                        .arg(isOpen(), items.due, items.received, items.discounted),
                arguments),
        "单据 " + entry.document.text() + " 的账款已被其他人更改，请关闭本窗口，重新打开后再试。");
    move(transaction, entry.party, -granted, paid);
    mark(transaction, entry, Word::Settled);
}

void Books::payBy(Posting& posting, const Long& item, const String& method) const {
    execute(
        posting.transaction,
        QString("update %1 set %2 = ? where xh = ? and isnull(%3, '') <> ?").arg(items.table, items.method, items.kind),
        {method, item, items.advance});
}

void Books::adopt(Posting& posting, const String& code, const String& name) const {
    u_transaction& transaction = posting.transaction;
    const Long known = balanceOf(transaction, {{}, name, {}}), own = balanceOf(transaction, {code, name, {}});
    Long others;
    posting.select(
        QString("select count(*) from %1 where %2 = ? and %3 <> ?").arg(masters.table, masters.party, masters.code),
        {name, code}, others);
    if (known == 0 || others > 0)
        return;
    if (own == 0)
        return makeWay(transaction, {code, name, {}});
    giveCode(transaction, {code, name, {}});
    QStringList sums;
    for (const QString& column : {balances.incurred, balances.settled, balances.left, balances.after})
        sums << QString("%1 = isnull(%1, 0) + isnull((select %2 from %3 a where a.%4 = ?), 0)")
                    .arg(column, column == balances.after ? balances.left : column, balances.table, balances.identity);
    execute(transaction,
            QString("update %1 set %2 where %3 = ?").arg(balances.table, sums.join(", "), balances.identity),
            {known, known, known, known, own});
    execute(transaction, QString("delete from %1 where %2 = ?").arg(balances.table, balances.identity), {known});
}

void Books::moveOpening(Posting& posting, const String& before, const String& now) const {
    const QString first =
        QString("%1 = (select min(xh) from %2 a where a.%3 = ?)").arg("xh", masters.table, masters.party);
    Decimal opening;
    if (!posting.select(QString("select isnull(%1, 0) from %2 where %3").arg(masters.opening, masters.table, first),
                        {before}, opening))
        return;
    if (posting.tryExecute(
            QString("update %1 set %2 = isnull(%2, 0) + ? where %3").arg(masters.table, masters.opening, first),
            {opening, now}))
        posting.execute(QString("update %1 set %2 = 0 where %3").arg(masters.table, masters.opening, first), {before});
    else
        posting.execute(QString("update %1 set %2 = ? where %3").arg(masters.table, masters.party, first),
                        {now, before});
}

void Books::assign(Posting& posting, const Long& item, const String& code) const {
    execute(posting.transaction,
            QString("update %1 set %2 = ? where xh = ? and isnull(%2, '') = ''").arg(items.table, items.code),
            {code, item});
}

// Reading ------------------------------------------------------------------------------------------------

std::optional<OpenItem> Books::itemOf(const String& document, const String& kind) const {
    if (document.isEmpty())
        return {}; // payments without a document
    const QStringList kinds = kindsOf(kind);
    u_transaction::Values arguments = {document};
    for (const QString& each : kinds)
        arguments.push_back(each);
    const QString marks = QString("?, ").repeated(kinds.size()).chopped(2);
    Long identity;
    const bool found =
        select(sqlca,
               QString("select max(xh) from %1 where %2 = ? and isnull(%3, '') in (%4) and isnull(%5, '') <> ''")
                   .arg(items.table, items.document, items.kind, marks, items.status),
               arguments, identity);
    return found && identity > 0 ? item(identity) : std::nullopt;
}

std::optional<OpenItem> Books::item(const Long& identity) const {
    OpenItem found{.identity = identity};
    if (!select(sqlca,
                QString("select isnull(%1, 0), isnull(%2, 0), isnull(%3, 0) from %4 where xh = ? and %5 <> ''")
                    .arg(items.due, items.received, items.discounted, items.table, items.status),
                {identity}, found.due, found.received, found.discounted))
        return {};
    return found;
}

std::optional<Books::Holder> Books::partyOf(const Long& item) const {
    Holder party;
    if (!select(sqlca,
                QString("select %1, %2, %3 from %4 where xh = ?")
                    .arg(items.code, items.party, orNone(items.plate), items.table),
                {item}, party.code, party.name, party.plate))
        return {};
    return party;
}

std::vector<Long> Books::openItemsOf(const String& document, const String& kind, const Holder& party,
                                     const DateTime& date) const {
    auto rows =
        sqlca.Open(QString("select xh from %1 where %2 = ? and isnull(%3, '') = ? and "
                           "(%4 = ? or isnull(%4, '') = '' and %5 = ?) and %6 "
                           "order by case when %7 = ? then 0 else 1 end, xh")
                       .arg(items.table, items.document, items.kind, items.code, items.party, isOpen(), items.date),
                   {document, kind.text(), party.code, party.name, date});
    require(sqlca.SQLCode >= 0, sqlca.SQLErrText);
    std::vector<Long> found;
    for (Long item; rows.Fetch(item);)
        found.push_back(item);
    return found;
}

std::optional<Long> Books::itemToPay(const String& document, const Holder& party, const Decimal& rest) const {
    const String code = party.code.isEmpty() ? codeOf(sqlca, party.name) : party.code;
    Long found;
    if (!select(sqlca,
                QString("select xh from %1 where isnull(%2, '') = ? and isnull(%3, '') <> '' and "
                        "(%4 = ? and %4 <> '' or isnull(%5, '') = ?) ")
                        .arg(items.table, items.document, items.status, items.code, items.party) +
                    QString("order by case when %1 = 0 or not %2 then 2 when round(%1, 2) = ? then 0 else 1 end, xh")
                        .arg(left(), isOpen()),
                {document.text(), code.text(), party.name.text(), Round(orZero(rest), 2)}, found))
        return {};
    return found;
}

QString Books::isOpen() const {
    return QString("(isnull(%1, '') not in ('', '已付清') and (%1 <> '付讫' or %2 <> 0))").arg(items.status, left());
}

QString Books::left() const {
    return QString("isnull(%1, 0) - isnull(%2, 0) - isnull(%3, 0)").arg(items.due, items.received, items.discounted);
}

bool Books::isUnchanged(const OpenItem& seen) const {
    const auto now = item(seen.identity);
    return now && now->due == seen.due && now->received == seen.received && now->discounted == seen.discounted;
}

std::optional<Books::Document> Books::document(const String& number, const String& kind) const {
    for (const Source& source : sources) {
        if (number.isEmpty() || source.party.isEmpty() || !source.kinds.contains(kind.text()))
            continue;
        Document found;
        if (select(sqlca,
                   QString("select %1, %2, %3, zje from %4 where %5 = ? and zje is not null")
                       .arg(source.party, orNone(source.code), orNone(items.plate), source.table, source.number),
                   {number}, found.party, found.code, found.plate, found.total)) {
            found.total = Round(found.total, 2);
            return found;
        }
    }
    return {};
}

QString Books::whyOutdated(const OpenItem& item, const String& document, const String& kind) const {
    const auto stored = this->document(document, kind);
    Decimal booked = item.due;
    select(sqlca, QString("select isnull(%1, %2) from %3 where xh = ?").arg(items.total, items.due, items.table),
           {item.identity}, booked);
    booked = Round(booked, 2);
    if (!stored || stored->total == booked)
        return {};
    const auto yuan = [](const Decimal& amount) { return String(amount, "#,##0.00").text(); };
    return QString("这张单据是按 %1 元入账的，现在的金额是 %2 元。要按新金额结算，请先在明细账中反入账。")
        .arg(yuan(booked), yuan(stored->total));
}

Books::Entry Books::read(u_transaction& transaction, const Long& identity) const {
    Entry entry;
    entry.identity = identity;
    require(select(transaction,
                   QString("select %1, %2, %3, %4, %5, %6, isnull(%7, 0), isnull(%8, 0), isnull(%9, 0) from %10 "
                           "where xh = ?")
                       .arg(items.code, items.party, orNone(items.plate), items.document, items.kind, items.status,
                            items.due, items.received, items.discounted)
                       .arg(items.table),
                   {identity}, entry.party.code, entry.party.name, entry.party.plate, entry.document, entry.kind,
                   entry.status, entry.due, entry.received, entry.discounted),
            "这笔账款已不存在，可能已被其他人取消入账。");
    return entry;
}

// Several kinds may stand for documents of one table.
QStringList Books::kindsOf(const String& kind) const {
    QStringList kinds = {kind.text()};
    for (const Source& source : sources)
        if (source.kinds.contains(kind.text()))
            for (const Source& other : sources)
                if (other.table == source.table)
                    kinds += other.kinds;
    kinds.removeDuplicates();
    return kinds;
}

// The running balance ------------------------------------------------------------------------------------

String Books::codeOf(u_transaction& transaction, const String& name) const {
    String code;
    if (masters.code.isEmpty() || name.isEmpty() ||
        select(transaction, QString("select %1 from %2 where %3 = ?").arg(masters.code, masters.table, masters.party),
               {name}, code))
        return code;
    String latest;
    select(transaction,
           QString("select %1 from %2 where %3 = ? and %1 <> '' order by xh desc")
               .arg(items.code, items.table, items.party),
           {name}, latest);
    select(transaction, QString("select %1 from %2 where %1 = ?").arg(masters.code, masters.table), {latest}, code);
    return code;
}

// All that is booked under a name alone
void Books::giveCode(u_transaction& transaction, const Holder& party) const {
    execute(
        transaction,
        QString("update %1 set %2 = ? where %3 = ? and isnull(%2, '') = ''").arg(items.table, items.code, items.party),
        {party.code, party.name});
}

Decimal Books::openingOf(u_transaction& transaction, const Holder& party) const {
    const QString find = QString("select %1 from %2 where ").arg(masters.opening, masters.table);
    Decimal opening;
    const bool found = !masters.code.isEmpty() && !party.code.isEmpty() &&
                       select(transaction, find + masters.code + " = ?", {party.code}, opening);
    if (!found)
        select(transaction, find + masters.party + " = ? order by xh", {party.name}, opening);
    return orZero(opening);
}

Long Books::balanceOf(u_transaction& transaction, const Holder& party) const {
    const QString find = QString("select min(%1) from %2 where ").arg(balances.identity, balances.table);
    Long found = 0;
    if (!balances.plate.isEmpty())
        select(transaction, find + QString("%1 = ? and isnull(%2, '') = ?").arg(balances.party, balances.plate),
               {party.name, party.plate.text()}, found);
    else if (!party.code.isEmpty())
        select(transaction, find + QString("%1 = ? and %1 <> ''").arg(balances.code), {party.code}, found);
    else
        select(transaction, find + QString("%1 = ? and isnull(%2, '') = ''").arg(balances.party, balances.code),
               {party.name}, found);
    return found > 0 ? found : Long(0);
}

// A supplier's balance is found by his code, and only one may have a name. Who was known by name alone gets his code
// there; who is called otherwise by now leaves the name.
void Books::makeWay(u_transaction& transaction, const Holder& party) const {
    if (!party.code.isEmpty() && balanceOf(transaction, {{}, party.name, {}}) > 0) {
        giveCode(transaction, party);
        execute(transaction,
                QString("update %1 set %2 = ? where %3 = ?").arg(balances.table, balances.code, balances.party),
                {party.code, party.name});
    } else
        execute(transaction,
                QString("update %1 set %2 = %3 where %2 = ?").arg(balances.table, balances.party, balances.code),
                {party.name});
}

// A plate has one balance, unless its former owner still has items or an opening amount there.
void Books::dropLeftBehind(u_transaction& transaction, const String& plate) const {
    if (plate.isEmpty() || balances.plate.isEmpty())
        return;
    const QString isBooked =
        QString("select 1 from %1 b where b.%2 = %5.%6 and b.%3 = %5.%7 and isnull(b.%4, '') <> ''")
            .arg(items.table, items.party, items.plate, items.status)
            .arg(balances.table, balances.party, balances.plate);
    const QString hasOpening = QString("select 1 from %1 c where c.%2 = %4.%5 and isnull(c.%3, 0) <> 0")
                                   .arg(masters.table, masters.party, masters.opening, balances.table, balances.party);
    execute(transaction,
            QString("delete from %1 where %2 = ? and not exists (%3) and not exists (%4)")
                .arg(balances.table, balances.plate, isBooked, hasOpening),
            {plate});
}

Long Books::addBalance(u_transaction& transaction, const Holder& party, const Decimal& total) const {
    dropLeftBehind(transaction, party.plate);
    QStringList columns = {balances.party, "cz_date", "czr"};
    u_transaction::Values values = {party.name, DateTime(Today(), Now()), gs_opername};
    const auto add = [&](const QString& column, const Any& value) {
        if (!column.isEmpty()) {
            columns << column;
            values.push_back(value);
        }
    };
    add(balances.code, party.code);
    add(balances.plate, party.plate.text());
    add(balances.first, total);
    execute(transaction,
            "insert into " + balances.table + " (" + columns.join(", ") + ") values (" +
                QString("?, ").repeated(columns.size()).chopped(2) + ")",
            values);
    return balanceOf(transaction, party);
}

// Items of other programs may have no balance yet. Then it begins with all that is booked by now.
void Books::move(u_transaction& transaction, const Holder& party, const Decimal& incurred,
                 const Decimal& settled) const {
    if (party.name.isEmpty())
        return;
    if (balanceOf(transaction, party) > 0 ||
        (balances.plate.isEmpty() && balanceOf(transaction, {{}, party.name, {}}) > 0))
        return enter(transaction, party, incurred, settled);
    Holder his = party;
    QString isHis = QString("%1 = ? and isnull(%2, '') = ?").arg(items.party, items.plate);
    u_transaction::Values arguments = {party.name, party.plate.text()};
    if (balances.plate.isEmpty()) {
        if (his.code.isEmpty())
            his.code = codeOf(transaction, his.name);
        if (!his.code.isEmpty())
            giveCode(transaction, his);
        isHis = QString("isnull(%1, '') = ? and (%1 <> '' or %2 = ?)").arg(items.code, items.party);
        arguments = {his.code.text(), his.name};
    }
    Long booked;
    Decimal due, received;
    select(transaction,
           QString("select count(*), sum(isnull(%1, 0) - isnull(%2, 0)), sum(isnull(%3, 0)) from %4 where "
                   "isnull(%5, '') <> '' and %6")
               .arg(items.due, items.discounted, items.received, items.table, items.status, isHis),
           arguments, booked, due, received);
    const Long known = balanceOf(transaction, his);
    if (booked == 0 && known == 0) // his only item was taken back
        return dropLeftBehind(transaction, party.plate);
    execute(transaction, // what he has may not have counted these
            QString("update %1 set %2 = 0, %3 = 0, %4 = 0 where %5 = ?")
                .arg(balances.table, balances.incurred, balances.settled, balances.left, balances.identity),
            {known});
    enter(transaction, his, orZero(due), orZero(received));
}

// The opening amount stands on a party's first row alone. Amounts are added in the database, where somebody else may
// be adding at the same moment.
void Books::enter(u_transaction& transaction, const Holder& party, const Decimal& incurred,
                  const Decimal& settled) const {
    Long row = balanceOf(transaction, party);
    if (row == 0 && balances.plate.isEmpty()) {
        makeWay(transaction, party);
        row = balanceOf(transaction, party);
    }
    if (row == 0)
        row = addBalance(transaction, party, incurred);
    Long first = row;
    if (!balances.plate.isEmpty())
        select(transaction,
               QString("select min(%1) from %2 where %3 = ?").arg(balances.identity, balances.table, balances.party),
               {party.name}, first);
    const Decimal opening = first == row ? openingOf(transaction, party) : Decimal(0);
    const Decimal left = incurred - settled;
    execute(transaction,
            QString("update %1 set %2 = isnull(%2, 0) + ?, %3 = isnull(%3, 0) + ?, %4 = isnull(%4, 0) + ?, %5 = ?, "
                    "%6 = ? + isnull(%4, 0) + ? where %7 = ?")
                .arg(balances.table, balances.incurred, balances.settled, balances.left, balances.before,
                     balances.after, balances.identity),
            {incurred, settled, left, opening, opening, left, row});
}

// A balance beyond what its columns hold could never be corrected. What was stored in spite of that can be taken back.
void Books::requireRoom(u_transaction& transaction, const Holder& party, const Decimal& incurred,
                        const Decimal& settled) const {
    const Decimal most = 999'999'999'999;
    Decimal before[3];
    select(transaction,
           QString("select isnull(%1, 0), isnull(%2, 0), isnull(%3, 0) from %4 where %5 = ?")
               .arg(balances.incurred, balances.settled, balances.left, balances.table, balances.identity),
           {balanceOf(transaction, party)}, before[0], before[1], before[2]);
    const auto size = [](const Decimal& amount) { return amount < 0 ? -amount : amount; };
    for (const auto& [sum, added] :
         {std::pair(before[0], incurred), {before[1], settled}, {before[2], incurred - settled}})
        require(size(sum + added) <= most || size(sum + added) <= size(sum),
                "金额太大，往来账记不下，请核对这笔金额。");
}

void Books::balance(u_transaction& transaction) const {
    const QString net = QString("isnull(%1, 0) - isnull(%2, 0)").arg(items.due, items.discounted);
    execute(transaction, "update " + items.table + " set " + items.open + " = " + net + " - isnull(" + items.received +
                             ", 0)" + (items.incurred.isEmpty() ? "" : ", " + items.incurred + " = " + net) +
                             " where isnull(" + items.status + ", '') <> ''");
    execute(transaction, QString("update %1 set %2 = 0, %3 = 0, %4 = 0, %5 = 0, %6 = 0")
                             .arg(balances.table, balances.incurred, balances.settled, balances.left, balances.before,
                                  balances.after));
    QString party = QString("isnull(%1, ''), %2").arg(items.code, items.party);
    if (!items.plate.isEmpty())
        party += ", isnull(" + items.plate + ", '')";
    auto sums =
        transaction.Open(QString("select sum(%1), sum(isnull(%2, 0)), %3 from %4 "
                                 "where isnull(%5, '') <> '' and isnull(%6, '') <> '' group by %3 order by min(xh)")
                             .arg(net, items.received, party, items.table, items.status, items.party));
    transaction.requireRead("往来账款");
    Holder each;
    Decimal incurred, settled;
    while (items.plate.isEmpty() ? sums.Fetch(incurred, settled, each.code, each.name)
                                 : sums.Fetch(incurred, settled, each.code, each.name, each.plate)) {
        if (each.code.isEmpty() && !(each.code = codeOf(transaction, each.name)).isEmpty())
            giveCode(transaction, each);
        enter(transaction, each, incurred, settled);
    }
}

// Documents ----------------------------------------------------------------------------------------------

// Wages go by the day the work was finished; work that was finished before, when no day was kept, is paid already. If
// it wasn't finished after all, wages of earlier months may be paid.
QString Books::daysOfOrder(const QString& state) {
    const QString finished =
        state.startsWith("完工")
            ? "case when djzt like '完工%' then gjwg_date else isnull(gjwg_date, getdate()) end"
            : "case when convert(varchar(7), gjwg_date, 120) = convert(varchar(7), getdate(), 120) then null "
              "else gjwg_date end";
    const QString settled = state == "完工已结算" ? "isnull(js_date, getdate())" : "null";
    return "gjwg_date = " + finished + ", js_date = " + settled;
}

// A document may be gone, or belong to another module.
void Books::mark(u_transaction& transaction, const Entry& entry, Word word) const {
    const bool isPaid = bool((entry.due < 0 ? -entry.open() : entry.open()) <= 0); // or beyond
    for (const Source& source : sources) {
        if (entry.document.isEmpty() || !source.kinds.contains(entry.kind.text()))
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
        execute(transaction,
                "update " + source.table + " set " + source.column + " = ?" + (hasState ? ", djzt = ?" : "") +
                    (hasState && entry.kind == "jsd" ? ", " + daysOfOrder(state) : "") +
                    QString(" where %1 = ? and %1 <> ''").arg(source.number),
                values);
    }
}

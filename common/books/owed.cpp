/*
 * Works out what a party owes by adding up the open amounts of its booked items in the database.
 * Every question first goes through shareOf, or in one case a bare code, to get a Share: the SQL
 * condition that picks the items, its arguments, and the account whose opening amount belongs to
 * them. Suppliers and customers part ways there, since a supplier is one account while a customer
 * may own several vehicles. owed adds the opening amount, openBeside leaves it out.
 */
#include "common/books/books.h"

#include "common/parties/party.h"
#include "runtime/values/functions.h"

// The items of one party: the condition that finds them, and whose opening amount goes with them.
struct Books::Share {
    QString isHis;
    // One for each question mark in isHis, in the same order. A caller that adds a condition of
    // its own puts it behind isHis and appends its argument.
    u_transaction::Values arguments;
    // Empty where the opening amount of the name is another's.
    Holder opening;
};

Books::Share Books::shareOf(const Holder& asked) const {
    // The searches below ask isEmpty() whether there is a code, so one of mere spaces mustn't
    // reach them as a code.
    const Holder party{unlessBlank(asked.code), asked.name, asked.plate};
    return masters.vehicles ? shareOfCustomer(party) : shareOfSupplier(party);
}

Decimal Books::owed(const Holder& party) const {
    if (isBlank(party.code) && isBlank(party.name))
        return 0;
    const Share share = shareOf(party);
    Decimal open;
    sqlca.Read("往来账款",
               QString("select sum(%1) from %2 where isnull(%3, '') <> '' and %4")
                   .arg(left(), items.table, items.status, share.isHis),
               share.arguments, open);
    return openingOf(share.opening) + orZero(open);
}

Decimal Books::openBeside(const Long& item, const Holder& party) const {
    const bool isAnybody = masters.vehicles && Party::isAnybody(party.name); // whose other cards are other people's
    if (isBlank(party.code) && (isAnybody || isBlank(party.name)))
        return 0;
    const Share share = isAnybody ? Share{items.code + " = ?", {party.code}, {}} : shareOf(party);
    u_transaction::Values arguments = share.arguments;
    // Last, because its question mark comes last in the statement.
    arguments.push_back(item);
    Decimal open;
    sqlca.Read(
        "往来账款",
        QString("select sum(%1) from %2 where %3 and %4 and xh <> ?").arg(left(), items.table, isOpen(), share.isHis),
        arguments, open);
    open = orZero(open);
    // The limits themselves count: 9.99 and -9.99 give 0, but 10 and -10 are told as they are.
    return open > -10 && open < 10 ? Decimal(0) : open;
}

Books::Share Books::shareOfSupplier(const Holder& party) const {
    const Holder his = accountOf(party);
    // Ends with the bare column of the name, so that a comparison or a list can follow it. Blank
    // names are ruled out, which makes a blank argument match nothing.
    const QString isUncoded = QString("isnull(%1, '') = '' and %2 <> '' and %2").arg(items.code, items.party);
    if (his.code.isEmpty())
        return {isUncoded + " = ?", {his.name}, his};
    // Items under a name alone count if it is the name kept for his code now. The name asked for
    // counts only when no code was given and the name led to one.
    return {QString("(%1 = ? or %2 in (?, (select %3 from %4 where %5 = ?)))")
                .arg(items.code, isUncoded, masters.party, masters.table, masters.code),
            {his.code, party.code.isEmpty() ? party.name.text() : "", his.code},
            his};
}

Books::Share Books::shareOfCustomer(const Holder& party) const {
    const QString isUncoded = "isnull(" + items.code + ", '') = '' and " + items.party + " = ?";
    const Partners &owners = *masters.vehicles, &retail = Partners::retailCustomers;
    const auto owner = party.code.isEmpty()      ? Party::ofOwner(party.name, party.plate)
                       : owners.owns(party.code) ? Party::read(party.code)
                                                 : std::nullopt;
    // The name is passed three times: for the codes of his cards, for items without a code, and
    // for the plates of his cards. An item without a code counts if its plate is blank or one of
    // his.
    if (owner) { // for all his vehicles
        const QString ofHis =
            QString("(select %1 from %2 where %3 = ? and %3 <> '')").arg("%1", owners.table, owners.name);
        return {QString("(%1 = ? or %1 in %2 or %3 and (isnull(%4, '') = '' or %4 in %5))")
                    .arg(items.code, ofHis.arg(owners.code), isUncoded, items.plate, ofHis.arg(owners.plate)),
                {owner->code, owner->name, owner->name, owner->name},
                {{}, owner->name, {}}};
    }
    if (!party.code.isEmpty()) // others may have the same name
        return {QString("(%1 = ? or %2 and exists (select 1 from %3 a where a.%4 = ? and %5))")
                    .arg(items.code, isUncoded, retail.table, retail.code,
                         retail.isHis(retail.documents.front(), "a", items.table)),
                {party.code, party.name, party.code},
                party};
    // The opening amount stays with the owner, so none is returned here.
    if (Party::ofOwner(party.name, "")) // a namesake of his, with another vehicle
        return {isUncoded + " and " + items.plate + " = ?", {party.name, party.plate}, {}};
    // Leaves out an item whose code leads to a card with another name by now. An item without a
    // code finds no such card and stays in.
    const auto isOther = [&](const Partners& cards) { // who was called so
        return QString(" and not exists (select 1 from %1 a where a.%2 = %3 and a.%4 <> %5)")
            .arg(cards.table, cards.code, items.table + "." + items.code, cards.name, items.table + "." + items.party);
    };
    return {items.party + " = ?" + isOther(owners) + isOther(retail), {party.name}, party};
}

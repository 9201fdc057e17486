#include "common/parties/party.h"

#include "common/parties/partners.h"
#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"

std::optional<Party> Party::read(const String& code) {
    const auto orNone = [](const QString& column) { return column.isEmpty() ? QStringLiteral("''") : column; };
    for (const Partners* const kind :
         {&Partners::repairCustomers, &Partners::retailCustomers, &Partners::vehicleCustomers, &Partners::suppliers}) {
        if (Left(code, kind->prefix.size()) != kind->prefix)
            continue;
        Party party;
        const QString select =
            QStringLiteral("select %1, %2, %3, %4, %5 from %6 where %1 = ?")
                .arg(kind->code, kind->name, kind->address, orNone(kind->taxNumber), orNone(kind->bank), kind->table);
        if (sqlca.Select(select, {code}, party.code, party.name, party.address, party.taxNumber, party.bank))
            return party;
    }
    return {};
}

#include "common/parties/party.h"

#include "common/parties/partners.h"
#include "runtime/datawindow/posting.h"
#include "runtime/values/functions.h"

static const Partners* keeperOf(const String& code) {
    for (const Partners* const kind :
         {&Partners::repairCustomers, &Partners::retailCustomers, &Partners::vehicleCustomers, &Partners::suppliers})
        if (kind->owns(code))
            return kind;
    return nullptr;
}

std::optional<Party> Party::read(const String& code) {
    const auto orNone = [](const QString& column) { return column.isEmpty() ? QStringLiteral("''") : column; };
    if (const Partners* const kind = keeperOf(code)) {
        Party party;
        const QString select =
            QStringLiteral("select %1, %2, %3, %4, %5 from %6 where %1 = ?")
                .arg(kind->code, kind->name, kind->address, orNone(kind->taxNumber), orNone(kind->bank), kind->table);
        if (sqlca.Read("往来单位资料", select, {code}, party.code, party.name, party.address, party.taxNumber,
                       party.bank))
            return party;
    }
    return {};
}

bool Party::isGone(const String& code) {
    const Partners* const kind = keeperOf(code);
    return kind && kind != &Partners::retailCustomers && !read(code);
}

static std::optional<Party> repairCustomer(const QString& condition, const u_transaction::Values& values) {
    Party party;
    const QString select = "select customer_id, cz, address from BA_qxqp_repair_repaircustomer_info where ";
    return sqlca.Read("客户资料", select + condition, values, party.code, party.name, party.address)
               ? std::optional(party)
               : std::nullopt;
}

std::optional<Party> Party::ofOwner(const String& owner, const String& plate) {
    return repairCustomer("cz = ? and cz <> '' order by case when mc = ? then 0 else 1 end, xh", {owner, plate.text()});
}

std::optional<Party> Party::ofPlate(const String& plate) {
    return repairCustomer("mc = ? and mc <> '' order by xh desc", {plate});
}

void Party::require(Posting& posting, const String& code, const String& name) {
    const auto party = read(code);
    posting.require(!party || !party->name.isEmpty(),
                    "客户 " + code.text() + " 的资料还没有填写名称，请填写后重新选择。");
    posting.require(party && party->name == name, name.text() + " 的资料已被删除或改名，请重新选择后再审核。");
}

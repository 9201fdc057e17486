/*
 * Looks up partners and settles with the user which customer the owner on a work order is.
 * Party::read and Party::require go by code and let keeperOf find the list if the caller names
 * none. ofOwner and askOwner go by name and plate and look at repair customers only.
 */
#include "common/parties/party.h"

#include "common/parties/partners.h"
#include "common/texts.h"
#include "runtime/datawindow/posting.h"
#include "runtime/datawindow/query.h"
#include "runtime/values/functions.h"
#include "runtime/window/messagebox.h"

// Null if no list owns the code, which includes one without a known prefix that two lists have
// under different names.
static const Partners* keeperOf(const String& code) {
    for (const Partners* const kind :
         {&Partners::repairCustomers, &Partners::retailCustomers, &Partners::vehicleCustomers})
        if (kind->owns(code))
            return kind;
    return nullptr;
}

std::optional<Party> Party::read(const String& code, const Partners* keeper) {
    if (!keeper && !(keeper = keeperOf(code)))
        return {};
    Party party;
    const QString select = QStringLiteral("select %1, %2, %3, %4, %5 from %6 where %1 = ? and %1 <> ''")
                               .arg(keeper->code, keeper->name, keeper->address, orNone(keeper->taxNumber),
                                    orNone(keeper->bank), keeper->table);
    return sqlca.Read("往来单位资料", select, {code}, party.code, party.name, party.address, party.taxNumber,
                      party.bank)
               ? std::optional(party)
               : std::nullopt;
}

static std::optional<Party> repairCustomer(const QString& condition, const u_transaction::Values& values) {
    Party party;
    const QString select = "select customer_id, cz, address from BA_qxqp_repair_repaircustomer_info where ";
    return sqlca.Read("客户资料", select + condition, values, party.code, party.name, party.address)
               ? std::optional(party)
               : std::nullopt;
}

std::optional<Party> Party::ofOwner(const String& owner, const String& plate) {
    // The plate is passed twice: an empty one makes the second comparison true, and the name
    // decides alone.
    return repairCustomer("cz = ? and cz <> '' and (mc = ? or ? = '') order by xh",
                          {owner, plate.text(), plate.text()});
}

bool Party::isAnybody(const String& name) {
    static const QStringList words = {"现金客户", "零售客户", "临时客户", "散户", "个人",
                                      "先生",     "女士",     "小姐",     "师傅"};
    const QString called = name.text().trimmed();
    // The ending covers names such as 散客; the others must match as a whole.
    return called.endsWith("客") || words.contains(called);
}

// Name and plate together need no question, and without a plate the name alone decides. Otherwise
// the card that now has the plate is offered, then a card of the same name with another plate. If
// the user declines both, the result is empty.
std::optional<Party> Party::askOwner(const String& owner, const String& plate) {
    if (const auto known = ofOwner(owner, plate); known || plate.isEmpty())
        return known;
    const auto now = repairCustomer("mc = ? and cz <> '' order by xh desc", {plate});
    if (isBlank(owner))
        return now;
    if (now &&
        isYes("提示", "车牌" + plate + "的车主现在是" + now->name + "，委托单上是" + owner + "。是同一位客户吗?"))
        return now;
    // A name that stands for anybody would find a stranger's card, so none is looked for.
    const auto namesake = isAnybody(owner) ? std::nullopt : ofOwner(owner, "");
    String other;
    // The plate of the namesake goes into the question, so that the user can tell who is meant.
    if (namesake)
        sqlca.Read("客户资料", "select mc from BA_qxqp_repair_repaircustomer_info where customer_id = ?",
                   {namesake->code}, other);
    return namesake && isYes("提示", (now ? String("") : "委托单上的车牌" + plate + "没有资料。") + "车主是资料中的" +
                                         owner + (other.isEmpty() ? String("") : "（" + other + "）") + "吗?")
               ? namesake
               : std::nullopt;
}

Party Party::require(Posting& posting, const String& code, const String& said, const Partners* keeper) {
    const auto party = read(code, keeper);
    // The next lines dereference party, so they count on this call not returning when the
    // condition is false.
    posting.require(bool(party), said.text() + " 的资料已被删除，请重新选择后再审核。");
    posting.require(!party->name.isEmpty(), "客户 " + code.text() + " 的资料还没有填写名称，请填写后重新选择。");
    return *party;
}

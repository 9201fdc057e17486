#include "common/parties/vehiclecard.h"

#include "common/books/books.h"
#include "runtime/window/messagebox.h"

namespace {
const Partners& owners = Partners::repairCustomers;

// Before the cards change: what is open without a code gets that of its owner's card, so that it stays with him
// whatever happens to his name and his plates. `leaving` keeps it only where he has no other.
void giveCodes(Posting& posting, const String& card, const String& leaving, const String& newPlate) {
    const Books::Items& items = Books::customers.items;
    const QString his = QString("from %1 where cz = %2").arg(owners.table, items.party);
    const QString withPlate = QString("from %1 where mc = %2 and mc <> ''").arg(owners.table, items.plate);
    const QString ofCard = QString("from %1 where customer_id = ?").arg(owners.table);
    posting.tryExecute(
        QString(
            "update %1 set %2 = isnull((select min(customer_id) %3 and mc = %4 and customer_id <> ?), "
            "isnull((select min(customer_id) %3 and customer_id <> ?), ?)) where isnull(%2, '') = '' and %5 <> '' "
            "and (%5 = (select cz %6) or %4 <> '' and (%4 = ? or %4 = (select mc %6))) and exists (select 1 %3) and "
            "(not exists (select 1 %7) or exists (select 1 %7 and cz = %5)) and ")
                .arg(items.table, items.code, his, items.plate, items.party, ofCard, withPlate) +
            Books::customers.isOpen(),
        {leaving, leaving, card, card, newPlate, card});
}

bool isYes(const QString& question) { return MessageBox("提示", question, Icon::Question, Buttons::YesNo, 2) == 1; }
} // namespace

String VehicleCard::item(const QString& column, bool isStored) const {
    return form.GetItemString(form.GetRow(), column, Buffer::Primary, isStored).text();
}

bool VehicleCard::isNew() const { return ::isNew(form.GetItemStatus(form.GetRow(), 0)); }

bool VehicleCard::isOtherOwner() const {
    const String before = item("cz", true);
    return !isNew() && !before.isEmpty() && item("cz") != before;
}

bool VehicleCard::isOwedFor() const {
    for (const Partners::Document& document : owners.documents) {
        Long found;
        sqlca.Read("未结的账款", owners.countOf(document, false), {item(owners.code, true)}, found);
        if (found > 0)
            return true;
    }
    return false;
}

bool VehicleCard::refuse(const QString& column) const {
    form.SetFocus();
    form.SetColumn(column);
    return false;
}

bool VehicleCard::mayBeStored() { return isNew() ? mayBeAdded() : mayChange(); }

bool VehicleCard::mayChange() {
    isRenamed = false;
    if (!isOtherOwner() || !isOwedFor())
        return true;
    const QString before = item("cz", true).text();
    isRenamed = isYes(before + " 还有没结清的账款或单据。车主只是改名为 " + item("cz").text() + " 吗?");
    if (isRenamed)
        return true;
    MessageBox("提示", "资料没有保存。车辆换了车主时，请保留 " + before +
                           " 的资料，另外新增一张新车主的资料，车牌号码可以相同。");
    return refuse("cz");
}

bool VehicleCard::mayBeAdded() const {
    const String plate = item("mc"), owner = item("cz");
    const QString ofPlate = QString(" from %1 where mc = ? and mc <> ''").arg(owners.table);
    Long own;
    sqlca.Read("已有资料", "select count(*)" + ofPlate + " and isnull(cz, '') = ?", {plate, owner}, own);
    if (own > 0) {
        MessageBox("提示", "该" + plate + "已存在，不允许出现多个。", Icon::StopSign);
        return refuse("mc");
    }
    String other;
    return !sqlca.Read("已有资料", "select isnull(cz, '')" + ofPlate + " order by xh desc", {plate}, other) ||
           isYes("车牌" + plate.text() + "已有车主 " + other.text() + " 的资料。车辆换了车主，要为 " + owner.text() +
                 " 新增一张吗?\n原来的资料和账款仍是 " + other.text() + " 的。") ||
           refuse("mc");
}

void VehicleCard::prepare(Posting& posting) const {
    const String code = isNew() ? String("") : item(owners.code, true);
    if (isOtherOwner()) // somebody may have booked meanwhile
        posting.require(isRenamed || !isOwedFor(), item("cz", true).text() + " 刚刚有了新的账款或单据，请再保存一次。");
    if (isNew() || isOtherOwner() || item("mc") != item("mc", true))
        giveCodes(posting, code, isOtherOwner() ? code : String(""), item("mc"));
    if (isRenamed)
        owners.rename(posting, code, item("cz", true), item("cz"));
}

void VehicleCard::prepareDeletion(Posting& posting, const String& code) { giveCodes(posting, code, code, ""); }

#include "common/parties/vehiclecard.h"

#include "common/books/books.h"
#include "runtime/window/messagebox.h"

namespace {
const Partners& owners = Partners::repairCustomers;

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
    return owners.isOnly(item(owners.code, true), item("cz", true)) &&
           Books::customers.openingOf(sqlca, {.name = item("cz", true)}) != 0;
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
    if (isNew())
        return;
    if (isOtherOwner()) // somebody may have booked meanwhile
        posting.require(isRenamed || !isOwedFor(), item("cz", true).text() + " 刚刚有了新的账款或单据，请再保存一次。");
    if (isRenamed)
        owners.rename(posting, form);
    else if (!isOtherOwner() && item("mc") != item("mc", true))
        owners.keepDocuments(posting, item(owners.code, true), item("cz"));
}

/*
 * Decides whether an edited card may replace the stored one, and takes its documents along when it
 * does. mayBeStored asks the user and keeps his answers in isRenamed and isSameCar; prepare
 * repeats the checks within the posting, without asking, and acts on those answers. Both compare
 * what the form shows with the stored values that the DataWindow still holds, so prepare must run
 * before the card is saved. A new owner's name and a new plate are judged separately, the owner
 * first.
 */
#include "common/parties/vehiclecard.h"

#include "common/books/books.h"
#include "runtime/values/width.h"
#include "runtime/window/messagebox.h"

namespace {
const Partners& owners = Partners::repairCustomers;

const QString workOrders = "HY_qxqp_wtd_repair_main";

// Older versions and other programs store a plate in full-width letters, large or small, if it was typed so.
const QString hasPlate = "mc in (?, ?, ?) and mc <> ''";
// The three spellings fill the three question marks of hasPlate, so they come first among the
// values of each statement that uses it.
u_transaction::Values written(const QString& plate) {
    return {plate, fullWidth(plate.toUpper()), fullWidth(plate.toLower())};
}
} // namespace

void keepPlatesAlike(DataWindow& form, const QString& column) {
    // The handler outlives this call, hence the column is copied and only the form is referred to.
    // SetItem runs only when the half-width text differs from the typed one.
    form.itemchanged += [&form, column](long row, const DwObject& field, const String& typed) {
        if (const QString plate = halfWidth(typed.text()); field.name == column && plate != typed.text())
            form.SetItem(row, column, plate);
    };
}

String VehicleCard::item(const QString& column, bool isStored) const {
    return form.GetItemString(form.GetRow(), column, Buffer::Primary, isStored).text();
}

bool VehicleCard::isNew() const { return form.isNewRow(form.GetRow()); }

// An owner who is entered where none was stored is no change of owner, so nothing is asked then.
bool VehicleCard::isOtherOwner() const {
    const String before = item("cz", true);
    return !isNew() && !before.isEmpty() && item("cz") != before;
}

// Goes by the stored code, as the typed values may already be somebody else's. One unpaid document
// of one kind is enough.
bool VehicleCard::isOwedFor() const {
    for (const Partners::Document& document : owners.documents) {
        Long found;
        sqlca.Read("未结的账款", owners.countOf(document, false), {item(owners.code, true)}, found);
        if (found > 0)
            return true;
    }
    // The opening balance is looked up by name, not by code: it counts against this card only
    // where isOnly holds for its code and stored name.
    return owners.isOnly(item(owners.code, true), item("cz", true)) &&
           Books::customers.openingOf({.name = item("cz", true)}) != 0;
}

bool VehicleCard::isSameOwner() const { return isRenamed || !isOtherOwner(); }

bool VehicleCard::hasOtherPlate() const { return !isNew() && item("mc") != item("mc", true); }

// Owner and plate are all that a work order knows of its customer.
std::vector<Long> VehicleCard::unpaidOrders() const {
    std::vector<Long> orders;
    // With a real change of owner the orders stay with the old one and his plate, so none are
    // listed.
    if (!hasOtherPlate() || !isSameOwner())
        return orders;
    // Finds the orders by the stored owner and plate, since they don't carry the new ones yet.
    // Without isnull a null kind or payment state would make the comparison unknown and drop the
    // order from the list. An empty plate is left out, as it would match each order without one.
    auto rows = sqlca.Open("select xh from " + workOrders +
                               " where cz = ? and cp = ? and cp <> '' and isnull(xllb, '') <> '报价' and "
                               "isnull(jsfs, '') not in ('已付款', '已付清', '已入账已付清')",
                           {item("cz", true), item("mc", true)});
    sqlca.requireRead("维修委托单");
    for (Long order; rows.Fetch(order);)
        orders.push_back(order);
    return orders;
}

QString VehicleCard::whyRepeated() const {
    const QString plate = item("mc").text();
    u_transaction::Values values = written(plate);
    values.insert(values.end(), {item("cz"), item(owners.code, true)});
    Long found = 0;
    // A card whose plate stays the same isn't looked up; found remains 0 and the answer is "".
    if (isNew() || hasOtherPlate())
        sqlca.Read("已有资料",
                   QString("select count(*) from %1 where %2 and isnull(cz, '') = ? and %3 <> ?")
                       .arg(owners.table, hasPlate, owners.code),
                   values, found);
    return found > 0 ? "该" + plate + "已存在，不允许出现多个。" : "";
}

// Always false, so that a check can end with it and leave the cursor in the field concerned.
bool VehicleCard::refuse(const QString& column) const {
    form.SetFocus();
    form.SetColumn(column);
    return false;
}

bool VehicleCard::mayBeStored() {
    // Answers of an earlier attempt must go: an old yes would otherwise cover a change that was
    // typed since.
    isRenamed = isSameCar = false;
    if (const QString why = whyRepeated(); !why.isEmpty()) {
        MessageBox("提示", why, Icon::StopSign);
        return refuse("mc");
    }
    // The owner comes first because unpaidOrders, behind the question about the plate, depends on
    // isRenamed. If both were changed and the user confirms the new name, the plate is asked about
    // as well; if nothing is owed, it isn't.
    return isNew() ? mayBeAdded() : mayHaveOwner() && mayHavePlate();
}

bool VehicleCard::mayHaveOwner() {
    if (!isOtherOwner() || !isOwedFor())
        return true;
    const QString before = item("cz", true).text(), now = item("cz").text();
    // A change from "abc" to "ABC " is the same name written otherwise, so the warning that two
    // customers will be merged is left out.
    const bool isOtherCase = before.trimmed().compare(now.trimmed(), Qt::CaseInsensitive) == 0;
    const bool isTaken = !Partners::retailCustomers.isOnly("", now) || // or a repair customer's
                         Books::customers.openingOf({.name = now}) != 0;
    QString question = before + " 还有没结清的账款或单据。车主只是改名为 " + now + " 吗?";
    if (isTaken && !isOtherCase)
        question += "\n资料中已有客户 " + now + "。选“是”，就是同一位客户，账款合在一起，以后不能再分开。";
    isRenamed = isYes("提示", question);
    if (isRenamed)
        return true;
    MessageBox("提示", "资料没有保存。车辆换了车主时，请保留 " + before +
                           " 的资料，另外新增一张新车主的资料，车牌号码可以相同。");
    return refuse("cz");
}

bool VehicleCard::mayHavePlate() {
    if (unpaidOrders().empty())
        return true;
    const QString before = item("mc", true).text();
    isSameCar = isYes("提示", before + " 还有没结清的维修委托单。同一辆车只是换了车牌 " + item("mc").text() + " 吗?");
    if (isSameCar)
        return true;
    MessageBox("提示",
               "资料没有保存。客户换了车时，请保留 " + before + " 的资料，另外新增一张新车的资料，车主可以相同。");
    return refuse("mc");
}

bool VehicleCard::mayBeAdded() const {
    const QString plate = item("mc").text();
    String other;
    // Three steps, each tried only if the one before gives false: no card has the plate, the user
    // agrees to a second one, or the cursor goes to the plate and the answer is false. Where
    // several cards have the plate, the one with the highest xh names the owner.
    return !sqlca.Read("已有资料",
                       QString("select isnull(cz, '') from %1 where %2 order by xh desc").arg(owners.table, hasPlate),
                       written(plate), other) ||
           isYes("提示", "车牌" + plate + "已有车主 " + other.text() + " 的资料。车辆换了车主，要为 " +
                             item("cz").text() + " 新增一张吗?\n原来的资料和账款仍是 " + other.text() + " 的。") ||
           refuse("mc");
}

// What was answered, somebody else may have overtaken meanwhile.
void VehicleCard::prepare(Posting& posting) const {
    const QString why = whyRepeated();
    posting.require(why.isEmpty(), why);
    if (isNew())
        return;
    posting.require(isSameOwner() || !isOwedFor(), item("cz", true).text() + " 刚刚有了新的账款或单据，请再保存一次。");
    const std::vector<Long> orders = unpaidOrders(); // under the name of before
    posting.require(isSameCar || orders.empty(), item("mc", true).text() + " 刚刚有了新的维修委托单，请再保存一次。");
    // A new name for the same owner goes through rename, a new plate alone through keepDocuments.
    // After a real change of owner neither runs: the earlier require has made sure that nothing is
    // owed under the old one.
    if (isRenamed)
        owners.rename(posting, form);
    else if (!isOtherOwner() && hasOtherPlate())
        owners.keepDocuments(posting, item(owners.code, true), item("cz"));
    // The orders are addressed by the numbers collected above, so a rename in between doesn't
    // matter. Paid orders aren't in the list and keep the plate they were written with.
    for (const Long& order : orders)
        posting.execute("update " + workOrders + " set cp = ? where xh = ?", {item("mc"), order});
}

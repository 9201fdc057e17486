/*
 * Describes two cards for insurance arranged for a repair customer as AgencyCard data and
 * registers a window for each. One window is a plain w_agency_card; the other is a subclass that
 * also recomputes premium, rebate and total while amounts are typed and once more before a save.
 * Both pass their description to the base constructor, which sets up the form from it, so most
 * differences between the cards are data here.
 */
#include "agency/w_agency_card.h"

#include "common/globals.h"
#include "common/rows.h"
#include "groundwork/dates/uo_comctl_month_fordw.h"
#include "runtime/values/functions.h"

namespace {
const RequiredField customerName{"客户名称", "客户名称不能为空,请输入客户名称!"};

// Has no .list and .identity, so a record is found by its 业务编号 alone. The column card_id fills two
// fields, 驾驶证号 and 身份证号码.
const AgencyCard insurance{
    .title = "车辆代上保险登记",
    .heading = "车辆代上保险登记",
    .form = "dw_car_daiban_baoxian_add_new",
    .print = "dw_car_daiban_baoxian_add_new_print",
    .table = "Car_daiban_baoxian_info_list",
    .number = "业务编号",
    .prefix = "WXDBBX",
    .required = {customerName, {"客户编码", "客户编码不能为空!"}, {"业务编号", "业务编号不能为空,请输入业务编号!"}},
    .customer = {{"车牌号", "mc"},
                 {"车型", "cx"},
                 {"客户名称", "cz"},
                 {"联系电话", "phone"},
                 {"发动机号", "fdjhm"},
                 {"车架号", "cjhm"},
                 {"客户编码", "customer_id"},
                 {"驾驶证号", "card_id"},
                 {"身份证号码", "card_id"}},
    .same = "客户编码",
    .size = {5548, 2000},
    .choice = {1165, 132, 110, 88},
    .moments = {"代办时间", "操作时间"}};

// Numbers may repeat in this table, so .list and .identity let the card tell records apart by rid.
// The plate in 车辆代码 also serves as the test for whether the same customer was chosen before.
const AgencyCard single{.title = "车辆代上保险添加",
                        .heading = "保险代办",
                        .form = "dw_car_daiban_baoxian_add",
                        .print = "dw_car_daiban_baoxian_add_print",
                        .table = "Car_daiban_baoxian_info",
                        .number = "代办编号",
                        .prefix = "DB",
                        .list = "dw_car_daiban_baoxian_list",
                        .identity = "rid",
                        .required = {customerName, {"保险单号", "保险单号不能为空,请输入保险单号!"}},
                        .customer = {{"客户名称", "cz"}, {"车辆代码", "mc"}, {"发动机号", "fdjhm"}, {"底盘号", "cjhm"}},
                        .same = "车辆代码",
                        .size = {3496, 1640},
                        .choice = {1100, 132, 110, 88},
                        .moments = {"代办时间"},
                        .isTimed = false,
                        .note = "这里只作登记，不记账。\n要向客户收款，请另开“财务 - 客户费用”，收支方式选“应收款”。"};

// Its totals follow what is typed.
class w_insurance_card : public w_agency_card {
public:
    w_insurance_card() : w_agency_card(insurance) {
        dw_1.ue_new += [this] { dw_1.SetItem(dw_1.GetRow(), "录入人", gs_operid); };
        dw_1.dropdown += [this] { return uo_comctl_month_fordw::drop(dw_1); };
        dw_1.on("ue_dwndropdown") += [this] { dw_1.TriggerEvent("ue_dropdown"); };
        // The item changes only when the edit is accepted, so the typed text is passed on in its
        // place. "15%" loses its sign and is divided by 100, giving 0.15.
        dw_1.editchanged += [this](long, const DwObject& field, const String& typed) {
            if ((premiums + charges + rates).contains(field.name))
                total(field.name, typed.text().endsWith('%') ? Dec(typed.text().chopped(1)) / 100 : Dec(typed));
        };
        // True rejects the entry, as return code 1 does in a DataWindow's ItemChanged. A rate of
        // 15 brings the question, 0.15 or exactly 1 does not.
        dw_1.itemchanged += [](long, const DwObject& field, const String& rate) {
            return field.name.endsWith("险返点") && Dec(rate) > 1 &&
                   !isYes("提示", "返点将是保费的 " + rate + " 倍，确定吗？\n一成五请输入 0.15 或 15%。");
        };
    }

    // What was typed may have been refused or rounded since.
    long ue_check_save() override {
        if (w_agency_card::ue_check_save() != 1) {
            cb_select.SetFocus(); // what is missing can't be typed, but comes with the customer
            return -1;
        }
        // Without arguments every part is read from the form's items, not from a keystroke.
        total();
        return 1;
    }

private:
    inline static const QStringList premiums = {"强险保费", "商险保费"}, charges = {"车船税", "手续费"},
                                    rates = {"强险返点", "商险返点"};

    // Each only when it is missing or comes from other values than the stored ones: other programs store totals without
    // what they come from. Without single premiums, what the total holds beyond the charges stays.
    void total(const QString& edited = "", const Decimal& typed = 0) {
        const long row = dw_1.GetRow();
        const auto stored = [&](const QString& column) {
            // The last argument asks for the original value, as it was read from the database, not
            // the current one.
            return dw_1.GetItemDecimal(row, column, Buffer::Primary, true);
        };
        const auto amount = [&](const QString& column) {
            return edited == column ? typed : orZero(dw_1.GetItemDecimal(row, column));
        };
        const auto has = [&](const QStringList& parts) {
            // A part that was stored but has been cleared still counts, so setting 500 to 0 leads
            // to a new sum instead of leaving the old one.
            return std::ranges::any_of(
                parts, [&](const QString& part) { return amount(part) != 0 || orZero(stored(part)) != 0; });
        };
        const bool isAdded = dw_1.isNewRow(row);
        const auto show = [&](const QString& column, const Decimal& sum, const QStringList& parts,
                              const QStringList& factors = {}) {
            const bool isOther = std::ranges::any_of(
                parts + factors, [&](const QString& part) { return bool(amount(part) != orZero(stored(part))); });
            // Putting the stored value back also undoes a sum that an earlier keystroke showed,
            // once the parts are as they were.
            const bool isComputed = isAdded || (has(parts) && (isOther || orZero(stored(column)) == 0));
            put(dw_1, row, column, isComputed ? sum : stored(column));
        };
        const Decimal compulsory = amount("强险保费"), commercial = amount("商险保费");
        // With a stored total of 1000, 车船税 300, 手续费 50 and no single premiums, 650 is left.
        // Raising 手续费 to 80 then gives 650 + 300 + 80 = 1030. A negative remainder is not used.
        const Decimal beyond = orZero(stored("合计金额")) - orZero(stored("车船税")) - orZero(stored("手续费"));
        const Decimal premium = has(premiums) || beyond < 0 ? compulsory + commercial : beyond;
        show("应缴保费", compulsory + commercial, premiums);
        // 1000 at 0.15 and 2000 at 0.2 give 150 + 400 = 550. The rates are passed as factors: a
        // changed one causes a new sum, but only if there is a premium to apply it to.
        show("合计返点", compulsory * amount("强险返点") + commercial * amount("商险返点"), premiums, rates);
        show("合计金额", premium + amount("车船税") + amount("手续费"), premiums + charges);
    }
};

// Other windows open the card by this name, as w_car_daiban_baoxian_list does.
const WindowClass<w_insurance_card> insurance_("w_car_daiban_baoxian_add_new");
const WindowFactory single_("w_car_daiban_baoxian_add", [] { return new w_agency_card(single); });
} // namespace

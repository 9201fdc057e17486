/*
 * Defines the cards of repair customers, retail customers and suppliers, and registers each as a
 * window. A PartnerCard record gives the form, print, titles and required fields, and
 * w_partner_card does the common work with it. Each subclass overrides write() to put its own
 * statements into the posting ahead of the card itself, so that both are stored in one go.
 */
#include "catalog/partners/w_partner_card.h"

#include "common/books/books.h"
#include "common/parties/vehiclecard.h"
#include "groundwork/f_get_py.h"
#include "runtime/values/functions.h"

namespace {
// Of the three, only this card sets canChangeInView; its title for viewing says so too, with 浏览修改.
const PartnerCard repairCustomer{.partners = Partners::repairCustomers,
                                 .form = "dw_customer_info_input_qx_basic",
                                 .print = "dw_customer_info_input_qx_add_print",
                                 .titleOfNew = "维修客户基本资料【新增】",
                                 .titleOfChange = "维修客户基本资料【修改】",
                                 .titleOfView = "维修客户基本资料【浏览修改】",
                                 .required = {{"mc", "车牌号码不能为空,请输入车牌号码!"},
                                              {"custarea", "所属区域不能为空,请输入所属区域!"},
                                              {"customer_id", "客户编号不能为空,请输入客户编号!"},
                                              {"cz", "车主不能为空,请输入车主!"}},
                                 .canChangeInView = true,
                                 .size = {2194, 1932}};

const PartnerCard retailCustomer{.partners = Partners::retailCustomers,
                                 .form = "dw_salecustomer_info_input_qx",
                                 .print = "dw_salecustomer_info_input_qx_print",
                                 .titleOfNew = "零售客户基本资料【新增】",
                                 .titleOfChange = "零售客户基本资料【修改】",
                                 .titleOfView = "零售客户基本资料【浏览】",
                                 .required = requiredOfRetailCustomers,
                                 .size = {0, 1428}};

const PartnerCard supplier{.partners = Partners::suppliers,
                           .form = "dw_basic_provider_info_add",
                           .print = "dw_basic_provider_info_add_print",
                           .titleOfNew = "供应商资料添加【新增】",
                           .titleOfChange = "供应商资料【修改】",
                           .titleOfView = "供应商资料添加【浏览】",
                           .required = {{"gys_name", "供应商姓名不能为空,请输入供应商姓名!"},
                                        {"gys_type", "供应商编号不能为空,请输入供应商编号!"}},
                           .size = {2359, 1652}};

class w_repair_customer_card : public w_partner_card {
public:
    w_repair_customer_card() : w_partner_card(repairCustomer) { keepPlatesAlike(dw_1, "mc"); }

    // The vehicle is asked only after the common checks have passed, and either refusal ends in
    // -1.
    long ue_check_save() override { return w_partner_card::ue_check_save() == 1 && vehicle.mayBeStored() ? 1 : -1; }

protected:
    void write(Posting& posting) override {
        vehicle.prepare(posting);
        w_partner_card::write(posting);
    }

private:
    // Built after the base class, so dw_1 exists when it is handed over.
    VehicleCard vehicle{dw_1};
};

class w_retail_customer_card : public w_partner_card {
public:
    w_retail_customer_card() : w_partner_card(retailCustomer) {}

protected:
    void write(Posting& posting) override {
        Partners::retailCustomers.rename(posting, dw_1);
        w_partner_card::write(posting);
    }
};

// Payments find a supplier by his name, so it is refused as soon as it is typed twice.
class w_supplier_card : public w_partner_card {
public:
    w_supplier_card() : w_partner_card(supplier) {
        followWithPinyin(dw_1, "gys_name");
        dw_1.itemchanged += [this](long, const DwObject& field, const String& text) {
            // True becomes 1, with which the DataWindow refuses the typed name; false becomes 0
            // and lets it in.
            return field.name == "gys_name" && isRepeated(field.name, text);
        };
    }

protected:
    void write(Posting& posting) override {
        // With before set, it reads the original value of the row, otherwise the current one.
        const auto name = [this](bool before) {
            return dw_1.GetItemString(dw_1.GetRow(), Partners::suppliers.name, Buffer::Primary, before);
        };
        const String before = name(true), now = name(false);
        // A new supplier has no former name that anything could refer to.
        const bool isRenamed = !isNew() && before.text() != now.text();
        if (isRenamed) {
            Books::suppliers.adopt(posting, code(), before);
            Partners::suppliers.keepDocuments(posting, code(), now);
            // Part cards hold the supplier's name, not his code. When A is renamed to B, every
            // part with A gets B here; without this they would go on naming a supplier who no
            // longer exists under that name.
            posting.tryExecute("update ba_car_partinfo_list set 供应商 = ? where 供应商 = ?", {now, before});
        }
        w_partner_card::write(posting);
    }
};

// The lists open the cards by these names, so a change here needs the same change in their card
// entries.
const WindowClass<w_repair_customer_card> repair_("w_basic_customer_info_list_weihu_add");
const WindowClass<w_retail_customer_card> retail_("w_basic_lingshoucustomer_info_list_add");
const WindowClass<w_supplier_card> supplier_("w_basic_gongyingshang_info_list_add");
} // namespace

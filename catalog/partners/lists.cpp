/*
 * Describes the lists of repair customers, retail customers and suppliers, and registers the
 * windows that show them. Each PartnerList names the grid, the card behind an entry and, where
 * set, the guards against deleting. Two windows share the repair customers, with and without
 * guards.
 */
#include "catalog/partners/w_customer_list.h"
#include "catalog/partners/w_supplier_list.h"

#include "common/parties/vehiclecard.h"
#include "groundwork/cards/requiredfields.h"

namespace {
// Nobody leaves while money or a draft waits for him.
Needs untilSettled(const Partners& partners, const QString& word) {
    // Makes one need for each kind of document that the partners have. A document with a word
    // gives 该客户还有…，不能删除该客户资料 with that word in the gap; one without gives the text about unsettled
    // accounts.
    Needs needs;
    for (const Partners::Document& document : partners.documents)
        needs.push_back(
            {partners.countOf(document, true), "温馨提示",
             "该" + word + (document.word.isEmpty() ? "编码已经产生了账务信息，并且没有平账" : "还有" + document.word) +
                 "，不能删除该" + word + "资料"});
    return needs;
}

PartnerList repairCustomers(const QSize& size) {
    return {.partners = Partners::repairCustomers,
            .title = "维修客户基本资料",
            .size = size,
            .object = "dw_basic_customer_info_list_weihu",
            .card = "w_basic_customer_info_list_weihu_add"};
}

// Two entries of the menu for the same customers; only this one deletes.
PartnerList deletableRepairCustomers() {
    // Starts from the common description and adds what deleting and changing need, so grid, card
    // and title stay the same for both windows.
    PartnerList list = repairCustomers({3214, 1784});
    list.guards = untilSettled(Partners::repairCustomers, "客户");
    list.called = {"mc", "cz"};
    list.cannotChange = "客户编码为空，不能修改";
    return list;
}

// The only list here with a mayAdd; it sets no guards.
const PartnerList retailCustomers{.partners = Partners::retailCustomers,
                                  .title = "零售客户基本资料",
                                  .size = {3214, 1716},
                                  .object = "dw_basic_lingshou_customer_weihu",
                                  .card = "w_basic_lingshoucustomer_info_list_add",
                                  .mayAdd = mayAddRetailCustomers};

PartnerList suppliers() {
    PartnerList list{.partners = Partners::suppliers,
                     .title = "供应商基本资料",
                     .size = {3109, 1604},
                     .object = "dw_baisic_gongyingshang_type_weihu",
                     .card = "w_basic_gongyingshang_info_list_add",
                     .guards = untilSettled(Partners::suppliers, "供货商"),
                     .called = {"gys_type", "gys_name"},
                     .cannotDelete = "供货商编号为空不能删除"};
    // These two count every order and receipt of the supplier, settled or not, so a single old
    // order is enough to keep him. They stand ahead of the guards that untilSettled() made.
    list.guards.insert(list.guards.begin(), {{"select count(*) from Hy_qm_cg_order_main where cus_code = ?", "提示",
                                              "该供货商已有订单记录不能删除供货商资料"},
                                             {"select count(*) from Hy_qm_rk_storage_main where cus_code = ?", "提示",
                                              "该供货商已有入库记录不能删除供货商资料"}});
    return list;
}

// The repair customers and suppliers are described only when their window is opened, as the
// functions are called inside the lambdas.
const WindowFactory windows[] = {
    {"w_basic_customer_info_list_weihu", [] { return new w_customer_list(deletableRepairCustomers()); }},
    {"w_basic_customer_saleinfo_list_weihu",
     [] {
         return new w_customer_list(repairCustomers({3214, 1716}));
     }},
    {"w_basic_lingshou_customer_list_weihu", [] { return new w_customer_list(retailCustomers); }},
    {"w_basic_gongyingshang_info_list_wh", [] { return new w_supplier_list(suppliers()); }},
};
} // namespace

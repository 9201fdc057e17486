#include "catalog/partners/w_customer_list.h"

#include "common/books/books.h"

namespace {
// Nobody leaves while money or a draft waits for him. What is booked without a code is his, too, unless another card
// has his name.
Needs untilSettled(const Partners& partners, const Books& books, const QString& word) {
    const QString count =
        QString("select count(*) from %1 a join %2 b on b.%3 = a.%4 or isnull(b.%3, '') = '' and b.%5 = a.%6 and not "
                "exists (select 1 from %1 c where c.%6 = a.%6 and c.%4 <> a.%4) where a.%4 = ? and ")
            .arg(partners.table, books.items.table, books.items.code, partners.code, books.items.party, partners.name) +
        books.isOpen();
    Needs needs = {
        {count, "温馨提示", "该" + word + "编码已经产生了账务信息，并且没有平账，不能删除该" + word + "资料"}};
    for (const Partners::Document& document : partners.documents)
        if (!document.draft.isEmpty())
            needs.push_back({QString("select count(*) from %1 where %2 = ? and %3")
                                 .arg(document.table, document.code, document.draft),
                             "温馨提示", "该" + word + "还有" + document.word + "，不能删除该" + word + "资料"});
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
    PartnerList list = repairCustomers({3214, 1784});
    list.guards = untilSettled(Partners::repairCustomers, Books::customers, "客户");
    list.cannotChange = "客户编码为空，不能修改";
    return list;
}

const PartnerList retailCustomers{.partners = Partners::retailCustomers,
                                  .title = "零售客户基本资料",
                                  .size = {3214, 1716},
                                  .object = "dw_basic_lingshou_customer_weihu",
                                  .card = "w_basic_lingshoucustomer_info_list_add"};

PartnerList suppliers() {
    PartnerList list{.partners = Partners::suppliers,
                     .title = "供应商基本资料",
                     .size = {3109, 1604},
                     .object = "dw_baisic_gongyingshang_type_weihu",
                     .card = "w_basic_gongyingshang_info_list_add",
                     .guards = untilSettled(Partners::suppliers, Books::suppliers, "供货商"),
                     .cannotDelete = "供货商编号为空不能删除"};
    list.guards.insert(list.guards.begin(), {{"select count(*) from Hy_qm_cg_order_main where cus_code = ?", "提示",
                                              "该供货商已有订单记录不能删除供货商资料"},
                                             {"select count(*) from Hy_qm_rk_storage_main where cus_code = ?", "提示",
                                              "该供货商已有入库记录不能删除供货商资料"}});
    return list;
}

const WindowFactory windows[] = {
    {"w_basic_customer_info_list_weihu", [] { return new w_customer_list(deletableRepairCustomers()); }},
    {"w_basic_customer_saleinfo_list_weihu",
     [] {
         return new w_customer_list(repairCustomers({3214, 1716}));
     }},
    {"w_basic_lingshou_customer_list_weihu", [] { return new w_customer_list(retailCustomers); }},
    {"w_basic_gongyingshang_info_list_wh", [] { return new w_partner_list(suppliers()); }},
};
} // namespace

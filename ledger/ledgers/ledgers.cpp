/*
 * Describes the customer and supplier ledgers as two constant records and registers the windows
 * built from them. The general and detail ledger classes hold a reference to their record and take
 * titles, columns, conditions and menu actions from it, so a difference between the two sides
 * belongs here and not in those classes.
 */
#include "ledger/ledgers/ledgers.h"

#include "groundwork/lists/w_code_chooser.h"
#include "ledger/ledgers/w_detail_ledger.h"
#include "ledger/ledgers/w_general_ledger.h"

// In SQL, null equals nothing, so items without a customer need the second half: with '' as
// :value_1 it finds those whose kh is null, while the first half finds those whose kh is ''.
static const QString ofCustomer = "(kh = :value_1 or kh is null and :value_1 = '')";

// There is no newPayment here, so ue_insert narrows the grid to one vehicle instead of taking
// money. Because explanation is set, taking an item back with ue_frz asks for a reason and logs
// it.
const LedgerKind receivables{
    .books = Books::customers,
    .general = {.window = "w_car_cw_ys_main",
                .title = "应收总账",
                .object = "dw_car_repair_cw_ys_main",
                .nameLabel = "客户",
                .party = "cz",
                .mark = "cp",
                .note = "说明：“本次实收”是优惠后应收的金额。只列已入账的单据；"
                        "未入账的委托单和销售单，在“收款”中选“挂账”后列出；维修付款单上的余额不列。"},
    .detail = {.window = "w_car_cw_ys_detail",
               .title = "应收明细账",
               .object = "dw_car_repair_cw_ys_detail",
               .nameLabel = "客户名称",
               .tipOfFilter = "万能查询",
               .ofParty = ofCustomer + " and isnull(cp, '') = :value_2",
               .ofMark = "cp = :value_2"},
    .markLabel = "车牌",
    .nameFirst = true,
    .hasList = true,
    .actions = {{"ue_fukuan", "收款"}, {"ue_insert", "只看这辆车"}, {"ue_frz", "反入账"}, {"ue_delete", "删除"}},
    .settled = {"收取", "退还"},
    .payment = "w_car_cw_ysjsd_customer_public",
    .manualKinds = {"dz", "xz"},
    .notManual = "已入账数据不允许删除!\n如需调整，请进行反入账。",
    .explanation = "w_car_cw_frzsm",
};

// In ofParty the code decides when there is one: with 'G01' as :value_2 the name is ignored, and
// with '' both an empty code and the same name are required. As explanation is empty, items are
// taken back without a log row.
const LedgerKind payables{
    .books = Books::suppliers,
    .general = {.window = "w_car_cw_yf_main",
                .title = "应付总账",
                .object = "dw_car_repair_wtd_cw_main",
                .nameLabel = "供应商名称",
                .party = "gys_name",
                .mark = "gys_code",
                .note = "说明：“增加预付”是优惠后应付的金额，“减少预付”是已付的金额。"
                        "只列已入账的单据；未入账的，在“入账”或“付款”中选“挂账”后列出。"},
    .detail = {.window = "w_car_cw_yf_detail",
               .title = "应付明细账",
               .object = "dw_car_repair_wtd_cw_detail",
               .nameLabel = "供应商名称",
               .tipOfFilter = "查询",
               .ofParty = "isnull(gys_code, '') = :value_2 and (:value_2 <> '' or isnull(gys_name, '') = :value_1)",
               .ofMark = "gys_code = :value_2"},
    .markLabel = "供应商编号",
    .nameFirst = false,
    .hasList = false,
    .actions = {{"ue_fukuan", "付款"},
                {"ue_insert", "新增", "w_qpgl_cw_fukuan"},
                {"ue_frz", "反入账"},
                {"ue_delete", "删除"}},
    .settled = {"支付", "收回"},
    .payment = "w_cw_fk",
    .newPayment = "w_qpgl_cw_fukuan",
    .usualKind = "进货单",
    .notManual = "已入账数据不允许删除,如需调整，请进行反入账!",
};

namespace {
[[maybe_unused]] const bool registered = [] {
    // The lambdas copy the pointer, not the record. That holds because both records are globals,
    // which outlive the loop and the windows made later.
    for (const LedgerKind* const kind : {&receivables, &payables}) {
        WindowFactory(kind->general.window, [kind] { return new w_general_ledger(*kind); });
        WindowFactory(kind->detail.window, [kind] { return new w_detail_ledger(*kind); });
    }
    WindowFactory("w_basic_frzyy_info_list", [] {
        return new w_code_chooser(
            "反入账原因", "dw_car_repair_cw_frzyy",
            {.unique = "frzyy", .home = "w_basic_frzyy_info_list", .size = {2053, 1532}, .modal = true});
    });
    return true;
}();
} // namespace

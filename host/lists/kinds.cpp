/*
 * Describes the document lists for repairs, sales, purchases, stock and insurances, and registers
 * a window for each. A Kind joins a title, a grid object and the commands offered on it; the
 * commands come from Commands or from the functions here, which read the current row, open a
 * dialog and take its answer from Message. The constants are built from top to bottom at program
 * start, so whatever a Kind copies has to stand above it, and the registration comes last.
 */
#include "common/enterprise.h"
#include "common/globals.h"
#include "common/numbers.h"
#include "common/structures.h"
#include "common/texts.h"
#include "groundwork/dialogs/gf_dw_printpreview_popup.h"
#include "groundwork/dialogs/openanew.h"
#include "host/lists/commands.h"
#include "runtime/datawindow/query.h"
#include "runtime/values/functions.h"
#include "workshop/purchasing/w_part_deals.h"
#include "workshop/purchasing/w_xs_pjsx.h"
#include "workshop/repair/paymentnote.h"
#include "workshop/repair/w_jsd_main.h"

// The documents whose own windows are kept elsewhere: each list makes what belongs to them reachable.
namespace {
using Commands::Paper;
using Kind = w_document_list::Kind;

const QString workOrders = "HY_qxqp_wtd_repair_main";

// Repairs -------------------------------------------------------------------------------------------------

// 收款 writes the same word. Who chooses it here takes no money, and nobody would ask for it any more.
bool staysUnpaid(const w_document_list& list) {
    // The question is needless when the payment word starts with 已, when the books already have an
    // item for the order, when it can't be booked, or when its note comes to zero. The word from
    // the list is tested first, which spares the other lookups.
    const String order = list.item("yw_code");
    return !list.item("jsfs").text().startsWith("已") && !Books::customers.itemOf(order, "jsd") &&
           whyNotBooked(order).isEmpty() && totalOfNote(order) != 0;
}

void chooseState(w_document_list& list) {
    static const QStringList states = {"未结算", "完工未结算", "完工已结算"};
    // The dialog gets the present state and answers with a position counted from 1, so 3 becomes
    // states[2], 完工已结算. Anything below 1 means that nothing was chosen. The order of states has to
    // match the dialog's.
    OpenWithParm("w_jsd_sh", list.item("djzt"));
    const qint64 chosen = Message.DoubleParm.toLong().toInt();
    if (chosen < 1)
        return;
    const QString& state = states[chosen - 1];
    // Asks just when the order newly becomes 完工已结算; choosing the state it already has raises no
    // question.
    if (state == states.last() && list.item("djzt").text() != state && staysUnpaid(list) &&
        !isYes("请核对",
               "这张委托单还没有收款，也没有挂账。这里只改状态，收款请用“收款”。\n仍要改为“" + state + "”吗?"))
        return;
    // daysOfOrder supplies further assignments for the same update, so the state and its days
    // change together. The comma joins them to the first assignment. If the update fails, change
    // has already shown why.
    if (Commands::change(list, workOrders, "djzt", state, ", " + Books::daysOfOrder(state)))
        list.rereadCurrent();
}

// Who pays in the customer's place in the end; the house collects from the customer all the same.
Commands::Run choosePayer(const QString& window) {
    // Serves both choosing and clearing; an empty company clears the payer. The row is read again
    // only after a successful change.
    const auto note = [](w_document_list& list, const String& company) {
        if (Commands::change(list, workOrders, "dw", company))
            list.rereadCurrent();
    };
    const auto choose = [=](w_document_list& list) {
        // The company comes back through Message once the window has closed. An empty text means
        // that none was picked, and the present payer stays.
        Open(window);
        if (const String company = Message.StringParm; !company.isEmpty())
            note(list, company);
    };
    // Without a payer there is nothing to clear, so the window opens directly. Otherwise a choice
    // between replacing and clearing comes first.
    return [=](w_document_list& list) {
        if (list.item("dw").isEmpty())
            return choose(list);
        list.choose({{"选择付款单位", [&] { choose(list); }}, {"清除付款单位", [&] { note(list, ""); }}});
    };
}

// An order may have been lowered to what its note has received.
QString refuseCollected(const String& order) {
    // The mark is written before whyNotBooked is asked, so that the answer already takes it into
    // account. This is a check that may write, which is why Commands::book reads the row again
    // after a refusal.
    if (awaitsMark(order))
        post(sqlca, [&](Posting& posting) { markPaid(posting, order); });
    return whyNotBooked(order);
}

void showPaymentNote(w_document_list& list) { openPaymentNote(list.item("yw_code")); }

// Has to stand above repairs, whose print command copies it while being built. Papers with a
// single layout have no caption, because Commands::print hands captions on only when there is a
// choice.
const std::vector<Paper> repairPapers = {
    {"维修委托单",
     "wtd",
     {{"dw_repair_check_wtd_print1", "委托单"},
      {"dw_repair_check_wtd_print5", "委托单（带车况图）"},
      {"r_wtd_print4", "车间施工单"}}},
    {"派工单", "pgd", {{"dw_repair_check_pgd_report_print1", ""}}},
    {"领料单", "wxlld", {{"dw_wtd_repair_wxll_print1", ""}}},
    {"退料单", "tld", {{"dw_wtd_repair_wxtl_print", ""}}},
    {"结算单", "jsd", {{"dw_repair_check_jsd_print5", ""}}},
};

// The booking names neither a code nor a date column, so Commands::book looks the customer up by
// owner and the item gets the day of booking. Of the lists here, this is the one with a refusal of
// its own.
const Kind repairs{
    "维修委托单",
    "d_jsd_main_grid",
    {"%", "%", "%"},
    "",
    {{"收款", "收取维修费", "w_jsjsd_fk",
      Commands::book({.books = Books::customers,
                      .kind = "jsd",
                      .window = "w_jsjsd_fk",
                      .later = "w_car_cw_ysjsd_customer_public",
                      .party = "cz",
                      .refusal = refuseCollected})},
     {"付款单", "打开这张委托单的付款单", "w_jsd_main", showPaymentNote},
     {"单据状态", "未结算、完工未结算或完工已结算", "w_jsd_sh", chooseState},
     Commands::editor("故障分析", "w_wtdmx_gzfx"),
     Commands::editor("原因分析", "w_wtdmx_yyfx"),
     Commands::editor("备注", "w_wtd_bz"),
     {"保险公司", "双击一家公司，记为付款单位", "w_basic_car_repair_baoxian_list_ddw",
      choosePayer("w_basic_car_repair_baoxian_list_ddw")},
     {"索赔公司", "双击一家公司，记为付款单位", "w_basic_car_repair_suopei_list_ddw",
      choosePayer("w_basic_car_repair_suopei_list_ddw")},
     {"打印", "选择要打印的单据", "win_report_choose_ckdj", Commands::print("win_report_choose_ckdj", repairPapers)},
     Commands::find("w_query_wtd", true)},
    {"HY_qxqp_wtd_repair_main", "yw_date", "jsfs", {"已付款", "已付清", "已入账已付清"}},
};

// With one paper there is nothing to choose, and Commands::print opens the window at once.
const Kind appointments{
    "维修预约",
    "d_repair_bjd_find",
    {},
    "yyxc",
    {{"打印", "打印预约单", "win_report_choose_ckdj",
      Commands::print("win_report_choose_ckdj", {{"预约单", "yjd", {{"dw_bjd_repair_yyd_print1", ""}}}})},
     Commands::find("w_query_yyxc_find")},
};

// Parts sold ----------------------------------------------------------------------------------------------

Commands::Run bookSale(const QString& window, const QString& kind) {
    // Sales and returns go into the same books and are told apart by kind, which is also what an
    // existing item is looked up by. The list has the customer's code, so no party has to be found
    // by owner.
    return Commands::book({.books = Books::customers,
                           .kind = kind,
                           .window = window,
                           .later = "w_car_cw_ysjsd_customer_public",
                           .party = "khmc",
                           .code = "khcode",
                           .date = "rq"});
}

void showSubstitutes(w_document_list& list) { openAnew("w_xs_pjsx", list.part("pjbm")); }

// The customer comes from the document through item(), the part through part().
st_jyls deal(const w_document_list& list) {
    return {
        .khmc = list.item("khmc"), .pjbm = list.part("pjbm"), .pjmc = list.part("pjmc"), .khcode = list.item("khcode")};
}

void chooseSale(w_document_list& list) {
    Open("w_query_xs_select");
    // The dialog answers with number and customer run together, so the filter joins the columns in
    // the same way: number XS1 and customer 王 are compared as XS1王. A null name has to count as
    // empty, or the joined text would be null and match nothing. Escape is needed because the text
    // stands between quotes.
    if (const String chosen = Message.StringParm; !chosen.isEmpty()) // number and customer
        list.showAll("yw_code + if(isnull(khmc), '', khmc) = '" + Escape(chosen).text() + "'");
}

const Kind sales{
    "配件销售单",
    "d_xs_main_grid",
    {},
    "xs",
    {{"收款", "收取货款", "w_jsxs_fk", bookSale("w_jsxs_fk", "xs")},
     {"互换件", "当前配件的互换件和套件", "w_xs_pjsx", showSubstitutes},
     {"交易历史", "当前配件卖给这位客户的历史", "w_xs_jyls",
      [](w_document_list& list) { openAnew("w_xs_jyls", deal(list)); }},
     {"进货历史", "当前配件的进货历史", "w_xs_jhls", [](w_document_list& list) { openAnew("w_xs_jhls", deal(list)); }},
     {"打印", "打印销售单", "win_report_choose",
      Commands::print("win_report_choose",
                      {{"配件销售单", "xsd", {{"r_xs_mx", "销售单"}, {"r_xs_mx1", "出库单（不带价格）"}}}})},
     Commands::find("w_query_xs_find"),
     {"选单", "从所有销售单中选择", "w_query_xs_select", chooseSale, false}},
    {"HY_qxqp_qipei_XS_outstore_main", "rq", "zt", {"已入账已付清", "付讫"}},
};

// The command for retail returns borrows the run of an ordinary find and gives it a caption and a
// hint of its own.
const Kind saleReturns{
    "销售退货单",
    "d_xsth_main_grid",
    {},
    "xsth",
    {{"退款", "退还货款", "w_jsxsth_fk", bookSale("w_jsxsth_fk", "xsth")},
     Commands::find("w_query_xsth_find"),
     {"零售退货", "查找零售退货单", "w_query_xth_ls_find", Commands::find("w_query_xth_ls_find").run, false}},
};

// Parts bought --------------------------------------------------------------------------------------------

Commands::Run bookPurchase(const QString& window, const QString& kind) {
    // The kind is stored text that finds the item again, not a caption. Changing it would cut the
    // list off from the items already booked under the old word.
    return Commands::book({.books = Books::suppliers,
                           .kind = kind,
                           .window = window,
                           .later = "w_cw_fk",
                           .party = "gys_name",
                           .code = "gys_code",
                           .date = "zd_date"});
}

const Kind receipts{
    "采购入库单",
    "d_jh_jhd_main_grid_gjjh",
    {},
    "",
    {{"付款", "支付货款", "w_qpgl_cw_fukuan", bookPurchase("w_qpgl_cw_fukuan", "配件采购入库单")},
     Commands::find("w_query_cgjh_find")},
};

const Kind purchaseReturns{
    "采购退货单",
    "d_jh_jhthd_main_grid",
    {},
    "jhth",
    {{"收款", "收回货款", "w_jsjhth_fk", bookPurchase("w_jsjhth_fk", "退货单")}, Commands::find("w_query_cgth_find")},
    {},
    true,
};

// Stock ---------------------------------------------------------------------------------------------------

void showHistory(w_document_list& list) {
    static const QStringList kinds = {"进货历史",     "进货退货历史", "销售历史（XK 单）",
                                      "销售历史（DJ 单）", "销售历史（PT 单）", "库存调拨历史"};
    std::vector<std::pair<QString, std::function<void()>>> entries;
    // The position in kinds plus 1 is the number the window works by: 进货历史 is 1 and 库存调拨历史 is 6,
    // so a new kind can't be put in between. The number is captured by value, because the loop
    // variable moves on.
    for (int kind = 0; kind < kinds.size(); ++kind)
        entries.emplace_back(kinds[kind], [&list, kind] {
            openAnew("w_help_history",
                     str_kccx{.ck_code = list.item("ck"), .sp_code = list.item("pjbm"), .history = kind + 1});
        });
    list.choose(entries);
}

void chooseWarehouses(w_document_list& list) {
    Open("w_kcpd_choose");
    const String chosen = Message.StringParm; // ck = 'A' or ck = 'B'
    // The answer serves twice, unchanged as the filter and shortened as its caption. From ck = 'A'
    // or ck = 'B' the prefix goes first, then the word between becomes 、 and the quotes are
    // dropped, which leaves 仓库 A、B.
    if (!chosen.isEmpty())
        list.dw_main.limitRows(
            {"仓库 " + QString(chosen.text()).remove("ck = ").replace(" or ", "、").remove('\''), chosen.text()});
}

// To the part that was chosen there, if any
void goToSubstitute(w_document_list& list) {
    showSubstitutes(list);
    // Message may hold something of another type or nothing, so the type is asked before the value
    // is taken. Nothing may open in between, as it could replace the answer.
    const String code = Message.has<st_pjsx>() ? Message.parm<st_pjsx>().pjbm : String();
    if (code.isEmpty())
        return;
    const QString isIt = "pjbm = '" + Escape(code).text() + "'";
    // Rows count from 1, so 0 or less means not found. A part missing from the rows at hand may
    // still be in stock, outside the present selection; then the list is read anew for that part
    // alone. The message is left for a code that the stock table doesn't have.
    if (const long row = list.dw_main.Find(isIt, 1, list.dw_main.RowCount()); row > 0)
        list.dw_main.ScrollToRow(row);
    else if (isTaken("HY_qxqp_qipei_KC_kucun_main", "pjbm", code))
        list.showAll(isIt);
    else
        MessageBox("提示", "库存中没有配件 " + code + "。");
}

void showPrices(w_document_list& list) {
    // orZero lets a price that is null appear as an amount of zero.
    openAnew("w_message_free", list.item("pjmc") + "   零售 " + yuan(orZero(list.amount("xsj"))) + "   批发 " +
                                   yuan(orZero(list.amount("pfj"))));
}

const Kind stock{
    "配件库存",
    "d_stock_grid",
    {},
    "",
    {{"交易历史", "这个配件的进出记录", "w_help_history", showHistory},
     {"互换件", "互换件和套件", "w_xs_pjsx", goToSubstitute},
     {"看价格", "显示零售价和批发价", "w_message_free", showPrices},
     {"选仓库", "只看要盘点的仓库", "w_kcpd_choose", chooseWarehouses, false}},
};

// Insurances ----------------------------------------------------------------------------------------------

const QString serviceCard = "w_car_daiban_baoxian_add";

Commands::Run openService(const QString& model) {
    return [model](w_document_list& list) {
        // A new entry must not take over the number of the row that happens to be current, so it
        // starts with an empty one. MODI and BROW work on the current row.
        const String number = model == "NEW" ? String() : list.item("代办编号");
        OpenWithParm(serviceCard, str_bw_open{model, number, gs_organ, &list.dw_main});
        if (model != "NEW") // which shows in the list what it adds
            list.rereadCurrent();
    };
}

void printService(w_document_list& list) {
    // The paper is a local, hidden object and is gone when this function returns, so the preview
    // has to be finished by then.
    DataWindow paper(&list, "dw_car_daiban_baoxian_add_print", {});
    paper.Visible(false);
    paper.SetTransObject(sqlca);
    const Long shown = list.dw_main.record(list.dw_main.GetRow()).identity; // others may have the same number
    // Comes before Retrieve, so that the added condition takes part in the reading. The number is
    // still passed as the argument of the original select, and the identity picks the one record
    // among those that share it.
    paper.setSelect(narrowed(paper.select().text(), "rid = :value_1"), {shown});
    paper.Retrieve(list.item("代办编号"));
    paper.Modify("t_1.text='" + Escape(gf_gs()) + "'");
    gf_dw_printpreview_popup(paper);
}

const Kind insuranceServices{"单项保险登记",
                             "dw_car_daiban_baoxian_list",
                             {},
                             "",
                             {{"新增", "登记一项代办", serviceCard, openService("NEW"), false},
                              {"修改", "修改这项代办", serviceCard, openService("MODI")},
                              {"查看", "查看这项代办", serviceCard, openService("BROW")},
                              {"打印", "打印这项代办", serviceCard, printService}},
                             {},
                             false,
                             true};

// Documents that are only looked up.
const std::map<QString, Kind> others = {
    {"w_list_xsbj", {"零售报价单", "d_xsbj_main_grid", {}, "xsbj", {Commands::find("w_query_lsdd_find")}}},
    {"w_list_dd", {"零售订单", "d_dd_main_grid", {}, "dd", {Commands::find("w_query_dd_find")}}},
    {"w_list_xsdd", {"销售订单", "d_xsdd_main_grid", {}, "xsdd", {Commands::find("w_query_xsdd_find")}}},
    {"w_list_jhdd", {"采购订单", "dw_car_buy_part_order_main_grid", {}, "", {Commands::find("w_query_order")}}},
    {"w_list_kcdb", {"库存调拨单", "d_kc_kcdbmain_grid", {}, "kcdb", {Commands::find("w_query_kucun_diaobo_find")}}},
    {"w_list_cksy", {"库存损益单", "d_ck_sunyi_main_grid", {}, "cksy", {Commands::find("w_query_cksy_find")}}},
    {"w_list_gjly", {"工具领用单", "d_gj_lyd_main_grid_gjly", {}, "gjly", {Commands::find("w_query_gjly_find")}}},
    {"w_list_gjtl", {"工具归还单", "d_gj_tld_main_grid_gjty", {}, "gjtl", {Commands::find("w_query_gjtl_find")}}},
};

// The value is of no interest; its initialisation is what registers the windows at program start.
// It reads others at once and therefore has to stand below it.
[[maybe_unused]] const bool registered = [] {
    const auto add = [](const QString& name, const Kind& kind) {
        // The factory keeps a reference to the kind and not a copy, so add may be given only
        // constants that last as long as the program. Each call creates a window of its own, which
        // the caller receives.
        WindowFactory(name, [&kind] { return new w_document_list(kind); });
    };
    add("w_list_wtd", repairs);
    add("w_list_yyxc", appointments);
    add("w_list_xs", sales);
    add("w_list_xsth", saleReturns);
    add("w_list_cgjh", receipts);
    add("w_list_cgth", purchaseReturns);
    add("w_list_kc", stock);
    add("w_list_dxbx", insuranceServices);
    // The references point at the entries of the constant map, which stay where they are.
    for (const auto& [name, kind] : others)
        add(name, kind);
    return true;
}();
} // namespace

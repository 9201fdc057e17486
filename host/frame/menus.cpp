/*
 * Holds the tables of what the program offers and answers whether this user may have it. The menu
 * bar and the start page read mainMenus(), the menu for the window in front reads windowActions(),
 * and mayRaise() decides on an event or window by its name. It asks the guarded actions first and,
 * for a window that none of them names, the menus. The tables are static and constant, and their
 * readers keep pointers and references into them.
 */
#include "host/frame/menus.h"

#include "ledger/ledgers/ledgers.h"

const std::vector<MainMenu>& mainMenus() {
    // An entry is a caption and a window; a third string replaces the window's name where rights
    // are asked, as for w_list_dxbx. The order matters: m_main derives the access keys from it, so
    // an entry put in the middle shifts the keys of those after it. A menu's caption must keep its
    // form, as the start page cuts it at the bracket to get a heading. The letters differ from
    // each other and from H and A, which m_main uses itself.
    static const std::vector<MainMenu> menus = {
        {"维修(&R)",
         "menu_repair",
         {{"", {{"维修委托单", "w_list_wtd"}, {"维修预约", "w_list_yyxc"}, {"维修付款单", "w_jsd_main"}}},
          {"",
           {{"车主维修汇总", "w_repair_car_chezhu_huizong_search"},
            {"结算状态汇总", "w_repair_car_jiesuan_case_report"},
            {"工资表", "w_gzb_choose"}}},
          {"", {{"结算单备注", "w_jsd_bz"}}}}},
        {"销售(&S)",
         "menu_sale",
         {{"", {{"配件销售单", "w_list_xs"}, {"销售退货单", "w_list_xsth"}}},
          {"", {{"零售报价单", "w_list_xsbj"}, {"零售订单", "w_list_dd"}, {"销售订单", "w_list_xsdd"}}}}},
        {"采购(&P)",
         "menu_purchase",
         {{"", {{"进货单", "w_jhd_main"}}},
          {"", {{"采购订单", "w_list_jhdd"}, {"采购入库单", "w_list_cgjh"}, {"采购退货单", "w_list_cgth"}}}}},
        {"库存(&K)",
         "menu_stock",
         {{"", {{"配件库存", "w_list_kc"}}},
          {"", {{"库存调拨单", "w_list_kcdb"}, {"库存损益单", "w_list_cksy"}}},
          {"", {{"工具领用单", "w_list_gjly"}, {"工具归还单", "w_list_gjtl"}}}}},
        {"财务(&F)",
         "menu_finance",
         {{"", {{"应收总账", "w_car_cw_ys_main"}, {"应付总账", "w_car_cw_yf_main"}, {"财务日记账", "w_car_cw_sz"}}},
          {"",
           {{"客户结算单", "w_car_cw_ysjsd"},
            {"客户预收款", "w_car_cw_cus_ys"},
            {"客户费用", "w_car_cw_cus_fy"},
            {"客户来往账款", "w_car_cw_bus_ys_report"}}},
          {"",
           {{"供应商结算单", "w_car_cw_yfjsd"},
            {"供应商结算单（公用）", "w_car_cw_yfjsd_provider_public"},
            {"供应商预付款", "w_car_cw_bus_yf"},
            {"供应商费用", "w_car_cw_bus_fy"},
            {"供应商来往账款", "w_car_cw_bus_yf_report"}}},
          {"",
           {{"凭证录入", "w_car_cw_pz"},
            {"凭证报表统计", "w_car_cw_pz_find"},
            {"会计科目", "w_basic_kjkm_info_list"}}}}},
        {"代办保险(&I)",
         "menu_agency",
         {{"",
           {{"代办保险登记", "w_car_daiban_baoxian_list"},
            {"单项保险登记", "w_list_dxbx", "w_car_daiban_baoxian_add"}}}}},
        {"资料(&D)",
         "menu_masters",
         {{"",
           {{"维修客户", "w_basic_customer_info_list_weihu"},
            {"维修客户（按车辆）", "w_basic_customer_saleinfo_list_weihu"},
            {"零售客户", "w_basic_lingshou_customer_list_weihu"},
            {"供应商", "w_basic_gongyingshang_info_list_wh"}}},
          {"", {{"配件", "w_basic_car_partinfo_list_new"}, {"维修项目", "w_basic_car_repair_xiangmu_list_new"}}},
          {"", {{"客户区域", "w_basic_customer_area_fenlei_add"}, {"配件分类", "w_basic_qxqp_part_fenlei_add"}}}}},
        {"设置(&B)",
         "menu_settings",
         {{"客户与车辆",
           {{"车辆类型", "w_basic_cartype_list_wh"},
            {"车主类型", "w_basic_carzhutype_list_wh"},
            {"客户类型", "w_basic_customer_type_info"},
            {"客户来源", "w_basic_customer_laiyuan_info_list"},
            {"客户区域列表", "w_basic_customer_info_list_qy"},
            {"国别币种", "w_customer_info_list_wh"}}},
          {"维修",
           {{"修理类别", "w_basic_car_repair_leibei_list"},
            {"修理项目列表", "w_basic_car_repair_xiangmu_list_wh"},
            {"维修工艺", "w_basic_car_repair_gongzhong_list_wh"},
            {"维修性质", "w_basic_car_repair_xinzhi_wh"},
            {"其它费用", "w_basic_car_otherfree_info_list"},
            {"派工结算方式", "w_basic_jiesuanfangshi_setup"}}},
          {"人员",
           {{"部门", "w_basic_car_repair_depart_info_wh"},
            {"维修班组", "w_basic_car_repair_banzhu_info_list"},
            {"修理人员", "w_basic_car_repair_renyuan_info_list"},
            {"修理工", "w_basic_xiuligong_info_list"},
            {"接车人", "w_basic_jiecheren_info_list"},
            {"领料员", "w_basic_lingliaoyuan_info_list"},
            {"修理工工资表", "w_repair_psn_gzb_choose"}}},
          {"保险与索赔",
           {{"保险公司", "w_basic_car_repair_baoxian_list_wh"},
            {"保险种类", "w_basic_car_repair_xianzhong_list_wh"},
            {"索赔公司", "w_basic_car_repair_suopei_list_wh"}}},
          {"配件与仓库",
           {{"仓库", "w_basic_cangku_info_list_wh"},
            {"计量单位", "w_basic_danwei_info_list"},
            {"销售价格系数", "w_basic_shoujiaxishu_setup"}}},
          {"收付款",
           {{"付款方式", "w_basic_fukuanfangshi_info_list"},
            {"支付方式", "w_basic_zffs_info_list_wh"},
            {"币种", "w_money_type_list_wh"},
            {"反入账原因", "w_basic_frzyy_info_list"}}}}},
        {"系统(&X)",
         "",
         {{"", {{"企业资料", "w_enterprise"}, {"用户与权限", "w_users"}}},
          {"", {{"修改密码", "w_own_password"}}},
          {"", {{"退出", ""}}}}},
    };
    return menus;
}

const std::vector<WindowAction>& windowActions() {
    static const std::vector<WindowAction> actions = [] {
        // Without a fourth value the event is also the right. So ue_fh is looked up in
        // guardedActions() and depends on action_audit, ue_ffh on action_unaudit.
        std::vector<WindowAction> all = {{"w_car_cw_pz", "ue_fh", "复核"}, {"w_car_cw_pz", "ue_ffh", "取消复核"}};
        // Both kinds of ledger bring their own actions, which are offered in the window of their
        // detail.
        for (const LedgerKind* const kind : {&receivables, &payables})
            for (const LedgerKind::Action& action : kind->actions)
                all.push_back({kind->detail.window, action.event, action.caption, action.right});
        return all;
    }();
    return actions;
}

const std::vector<GuardedAction>& guardedActions() {
    // The lists mix events with names of windows, because mayRaise() gets either. The first group
    // that contains a name decides, so a name belongs in one group only. A window listed here is
    // no longer looked up in the menus: w_jsjsd_fk depends on action_pay alone.
    static const std::vector<GuardedAction> actions = {
        {"action_delete",
         "删除资料和单据",
         {"ue_del", "us_del", "ue_delete", "us_delfenlei", "ue_dellevel", "ue_deletedw1", "ue_deletedw2"}},
        {"action_audit", "审核、复核", {"ue_sh", "ue_check", "ue_fh"}},
        {"action_unaudit", "取消审核、取消复核", {"ue_fsh", "ue_uncheck", "ue_ffh"}},
        {"action_reverse", "反入账", {"ue_frz"}},
        {"action_pay",
         "收款、付款",
         {"w_jsjsd_fk", "w_jsxs_fk", "w_jsxsth_fk", "w_qpgl_cw_fukuan", "w_jsjh_fk", "w_jsjhth_fk", "w_cw_fk",
          "w_car_cw_ysjsd_customer_public", "ue_fukuan", "ue_fk"}},
    };
    return actions;
}

bool isOffered(const MainMenu& menu, Rights& rights) { return menu.right.isEmpty() || rights.allow(menu.right); }

// The entry that ends the program has no window and is offered to everyone.
bool isOffered(const MenuEntry& entry, Rights& rights) { return entry.window.isEmpty() || rights.allow(entry.right); }

// Whoever doesn't find a window in his menus opens it from no other window either.
static bool mayOpen(const QString& window, Rights& rights) {
    // Set when the window was found in a menu but withheld there. The search goes on, since
    // another entry may still offer it.
    bool isEntry = false;
    for (const MainMenu& menu : mainMenus())
        for (const MenuGroup& group : menu.groups)
            for (const MenuEntry& entry : group.entries)
                if (window.compare(entry.window, Qt::CaseInsensitive) == 0 ||
                    window.compare(entry.right, Qt::CaseInsensitive) == 0) {
                    // Menu and entry must both be allowed: with menu_repair withheld, w_list_wtd
                    // is refused even if its own name is allowed. The comparison with the right
                    // covers windows that have no entry of their own, such as
                    // w_car_daiban_baoxian_add, which follows the entry for w_list_dxbx.
                    if (isOffered(menu, rights) && isOffered(entry, rights))
                        return true;
                    isEntry = true;
                }
    // A window that no menu names depends on its own name in the table of rights.
    return !isEntry && rights.allow(window);
}

bool mayRaise(const QString& event, Rights& rights) {
    for (const GuardedAction& action : guardedActions())
        if (action.events.contains(event, Qt::CaseInsensitive))
            return rights.allow(action.right);
    // An event that no group lists is free. So ue_print passes, ue_sh is decided above by
    // action_audit, and w_list_wtd goes on to the menus.
    return !event.startsWith("w_") || mayOpen(event, rights);
}

bool mayRaise(const QString& event) {
    // Reads the rights for this one question; a loop, such as the one in m_main::fill, passes a
    // single Rights along instead.
    Rights rights;
    return mayRaise(event, rights);
}

/*
 * Offers a wage summary or a wage detail report and hands the choice to win_report_retrieve.
 * open() fills the team list, the two radio buttons show or hide it, and print() packs both days
 * and the team into a str_print. The window stays open after printing, so another range can
 * follow.
 */
#include "workshop/repair/w_gzb_choose.h"

#include "groundwork/dates/period.h"
#include "groundwork/documents/offersaving.h"
#include "runtime/values/functions.h"

static WindowClass<w_gzb_choose> w_gzb_choose_("w_gzb_choose"), w_repair_psn_gzb_choose_("w_repair_psn_gzb_choose");

w_gzb_choose::w_gzb_choose() {
    Title("选择工资表");
    Resize(1630, 800);
    dw_1.Border(false);
    dw_1.HScrollBar(false);
    dw_1.VScrollBar(false);
    cb_1.Default(true);
    cb_2.Cancel(true);
    for (uo_comctl_datetime* const day : {&uo_1, &uo_2})
        day->style(uo_comctl_datetime::LongFormat);
    uo_1.date(firstOfMonth());
    for (Control* const behind : std::initializer_list<Control*>{&uo_1, &uo_2, &dw_1, &cb_1, &cb_2})
        behind->TabOrder(2); // the kinds of report come first: they stand beside both days
    // Nothing is chosen at first: rb_2 becomes a Tab stop only once rb_1 has been clicked.
    rb_2.setFocusPolicy(Qt::ClickFocus);
    const auto offerTeams = [this](bool offered) {
        st_3.Visible(offered);
        dw_1.Visible(offered);
        (offered ? rb_1 : rb_2).setFocusPolicy(Qt::ClickFocus); // from the chosen one Tab leads to the days
        (offered ? rb_2 : rb_1).setFocusPolicy(Qt::StrongFocus);
    };
    rb_1.clicked += [offerTeams] { offerTeams(false); };
    rb_2.clicked += [offerTeams] { offerTeams(true); };
    cb_1.clicked += [this] { print(); };
    cb_2.clicked += [this] { Close(*this); };
}

void w_gzb_choose::open() {
    win_respones_base::open();
    dw_1.SetTransObject(sqlca);
    dw_1.InsertRow(0);
    DataStore& teams = existing(dw_1.child("xlz"));
    teams.InsertRow(1); // all of them
    // The isnull matters: a single null among the names would make "not in" true for no row, and
    // no former name would be listed.
    auto others = sqlca.Open("select distinct xlz from HY_qxqp_wtd_repair_xiangmu where xlz <> '' and xlz not in "
                             "(select isnull(mc, '') from BA_qxqp_repair_xiulizhu_info where tybz = 0) order by xlz");
    sqlca.requireRead("修理组");
    for (String former; others.Fetch(former);) // there is work under its former name, too
        teams.SetItem(teams.InsertRow(0), "mc", former);
}

void w_gzb_choose::print() {
    if (!rb_1.Checked() && !rb_2.Checked()) {
        MessageBox("提示", "请先选择工资汇总表或工资明细表。");
        return;
    }
    // Text still in the edit field has to reach the row first, or GetItemString below would give
    // the team chosen before.
    if (!acceptTyped(dw_1))
        return;
    str_print print;
    print.dw_object = rb_1.Checked() ? "dw_repair_search_psn_gongzi_huizong" : "dw_repair_search_psn_gongzi_mingxi";
    print.name = Title();
    print.retrieve1 = gf_getdate(uo_1);
    print.retrieve3 = gf_getdate(uo_2);
    print.retrieve5 = dw_1.GetItemString(1, "xlz");
    OpenWithParm("win_report_retrieve", print);
}

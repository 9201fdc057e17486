/*
 * Lists the past documents of one kind in which a part occurs, narrows them to a range of days and
 * prints them. The kind and the part code arrive in the message parameter when the window opens;
 * they pick the layout and fill the grid. The filter button then works through the search fields,
 * and printing takes up the kind that was kept from opening.
 */
#include "workshop/purchasing/w_help_history.h"

#include "groundwork/grids/partcolumns.h"

static WindowClass<w_help_history> w_help_history_("w_help_history");

namespace {
// Indexed by History, so the order of both must agree: xkj is 3 and gives r_xkj_history. The empty
// text fills place 0, which no kind has.
const QString objects[] = {
    "", "r_jh_history", "r_jhth_history", "r_xkj_history", "r_dj_history", "r_ptsp_history", "r_kcdb_history"};
}

w_help_history::w_help_history() {
    setKind(Main);
    Title("交易历史");
    Resize(2679, 1680);
    for (uo_comctl_datetime* const date : {&uo_1, &uo_2}) {
        date->style(uo_comctl_datetime::LongFormat | uo_comctl_datetime::ShowNone);
        date->date(Null); // all of them show
    }
    fields.days(uo_1, uo_2, "zd_date");
    dw_1.searched();
    cb_1.Cancel(true);
    cb_2.Default(true);
    cb_1.clicked += [this] { Close(*this); };
    cb_2.clicked += [this] { fields.apply(); };
    cb_3.clicked += [this] { print(); };
}

void w_help_history::open() {
    win_respones_base::open();
    const auto wanted = Message.parm<str_kccx>();
    ii_history = wanted.history;
    // Keeps the index inside the table. With 0 or 7 the grid keeps its first layout and nothing is
    // retrieved.
    if (ii_history >= jhd && ii_history <= kcdb) {
        dw_1.setDataObject(objects[ii_history]);
        dw_1.SetTransObject(sqlca);
        dw_1.set_red_blue();
        dw_1.Retrieve(wanted.sp_code);
        dw_1.askedFor({}); // the part stands above
    }
    hidePurchasePrices(dw_1);
    PostEvent("ue_open");
}

void w_help_history::ue_open() {
    dw_1.set_edit_protect(true);
    dw_1.set_white_yellow("RGB(255,255,255)", "RGB(255,243,228)");
}

void w_help_history::resize(long, long, long) { // raised by its name, it brings no size
    cb_1.Move(WorkSpaceWidth() - 18 - cb_1.Width(), cb_1.Y());
    cb_3.Move(cb_1.X() - 20 - cb_3.Width(), cb_3.Y());
    dw_1.Resize(WorkSpaceWidth() - 2 * dw_1.X(), WorkSpaceHeight() - dw_1.Y() - 16);
}

void w_help_history::print() {
    fields.requireDays();
    str_print print;
    print.name = Title();
    print.dw = &dw_1;
    if (ii_history >= jhd && ii_history <= kcdb)
        print.dw_object = objects[ii_history];
    OpenWithParm("win_report_bz", print, this);
}

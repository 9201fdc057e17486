#include "workshop/finders/w_query_wtd.h"

#include "runtime/database/u_transaction.h"
#include "runtime/values/functions.h"
#include "runtime/window/script.h"

static WindowClass<w_query_wtd> registered("w_query_wtd");

w_query_wtd::w_query_wtd() {
    Title("记录定位");
    Resize(4361, 1632);
    ControlMenu(false);
    cbx_1.Visible(false);
    cb_2.Default(true);
    cb_3.Cancel(true);

    searchFrom({&sle_1, &ddlb_1, &ddlb_2, &sle_cp}, dw_1, [this] { search(); });
    cb_5.clicked += [this] { search(); };
    connect(&sle_cp, &QLineEdit::textEdited, this, [this] {
        Script::run([this] {
            cbx_1.Checked(false);
            search();
        });
    });
    cbx_1.clicked += [this] {
        sle_cp.Text("");
        search();
    };
    cb_2.clicked += [this] { choose(); };
    cb_3.clicked += [this] { Close(*this); };
}

void w_query_wtd::open() {
    const auto query = Message.parm<str_query>();
    w_response::open();
    dw_1.setDataObject(query.dw_object.text());
    dw_1.SetTransObject(sqlca);
    callers.show(query.dw, dw_1);
    cbx_1.Visible(query.dw_object == "d_jsd_main_grid" || query.dw_object == "dw_car_repair_wtd_main_grid_find");
    offerChoice(dw_1, [this] { choose(); });
    sle_cp.SetFocus();
    dw_1.SetFilter("");
    dw_1.Retrieve("%", "%", "%");
}

void w_query_wtd::close() { callers.leave(); }

// The first order that fits is current, also while a plate is typed.
void w_query_wtd::search() {
    static const QStringList states = {"未结算", "完工未结算", "完工已结算", "%未结算", "%"};
    static const QStringList payments = {"未付款", "未结算", "已付部分款", "%已付清", "已付款%", "%"};
    QStringList tests, words;
    const auto require = [&](const QString& column, const QString& pattern, const QString& wanted) {
        if (pattern.isEmpty() || pattern == "%" || pattern == "%%")
            return;
        tests << column + " like '" + Escape(pattern).text() + "'";
        words << wanted;
    };
    const auto requireChoice = [&](const QString& column, const DropDownListBox& list, const QStringList& patterns) {
        if (list.Selected() > 0)
            require(column, patterns[list.Selected() - 1], list.Text().text());
    };
    const QString number = Trim(sle_1.Text()).text(), plate = Trim(sle_cp.Text()).text();
    require("yw_code", "%" + number + "%", "单号 包含 " + number);
    requireChoice("djzt", ddlb_1, states);
    requireChoice("jsfs", ddlb_2, payments);
    require("cp", "%" + plate + "%", "车牌 包含 " + plate);
    if (cbx_1.Checked())
        require("xllb", "报价", "报价单");
    dw_1.limitRows({words.join("，"), tests.join(" and ")});
    dw_1.ScrollToRow(1);
}

void w_query_wtd::choose() {
    const long row = dw_1.GetRow();
    if (row < 1)
        return;
    callers.choose(row);
    CloseWithReturn(*this, dw_1.GetItemString(row, "yw_code"));
}

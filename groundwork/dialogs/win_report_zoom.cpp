/*
 * Takes a percentage in as text, lets the user type or pick another, and closes with the new
 * number as text once it lies from 10 to 500, both included.
 */
#include "groundwork/dialogs/win_report_zoom.h"

#include "runtime/values/functions.h"

static WindowClass<win_report_zoom> win_report_zoom_("win_report_zoom");

win_report_zoom::win_report_zoom() {
    Title("缩放");
    Resize(872, 484);
    ddlb_1.AllowEdit(true);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);
    cb_ok.clicked += [this] { answer(); };
    cb_cancel.clicked += [this] { Close(*this); };
}

void win_report_zoom::open() {
    w_response::open();
    ddlb_1.Text(Message.StringParm);
    ddlb_1.SetFocus(); // selected, to be typed over
}

void win_report_zoom::answer() {
    // Full-width input is turned into plain characters first: "１５０％" becomes "150%" and then 150.
    const QString typed = ddlb_1.Text().text().normalized(QString::NormalizationForm_KC);
    const Long percent = Integer(QString(typed).remove('%'));
    if (percent < 10 || percent > 500) {
        MessageBox("提示", "显示比例应在 10 到 500 之间。");
        return ddlb_1.SetFocus();
    }
    CloseWithReturn(*this, String(percent));
}

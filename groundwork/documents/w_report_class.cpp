/*
 * Lays out a report window: toolbar, range of dates, query button and the report itself. Printing
 * and exporting work on dw_report as it stands and retrieve nothing here.
 */
#include "groundwork/documents/w_report_class.h"

#include "groundwork/dialogs/gf_dw_printpreview_popup.h"

w_report_class::w_report_class(const std::vector<Button>& buttons) {
    Title("报表");
    Resize(4400, 2400);
    st_1.Align(Qt::AlignRight);
    st_2.Align(Qt::AlignCenter);
    uo_1.date(firstOfMonth());
    cb_1.Default(true);
    dw_report.searched();
    for (const Button& button : buttons)
        if (button.caption.isEmpty())
            dw_button.of_add();
        else
            dw_button.of_add(button.caption, button.event, button.tooltip);
}

void w_report_class::resize(long, long width, long height) {
    dw_button.of_resize(int(width), dw_button.Height());
    // The report takes what is left right of and below its corner: a height of 2400 less 352 gives
    // 2048.
    dw_report.Resize(int(width) - dw_report.X(), int(height) - dw_report.Y());
}

void w_report_class::ue_print() { printReport(dw_report, Title()); }

void w_report_class::ue_daochu() { OpenWithParm("w_dw_export", &dw_report, this); }

/*
 * Prints repair documents by their number alone, in the remembered layout. After loading and after
 * a change on the panel it checks whether the layout is the one with the picture of the car, and
 * if so moves the marks there to the places stored for this work order. Four edit fields for
 * offsets start hidden, and Enter leads around them.
 */
#include "workshop/printing/win_report_choose_ckdj.h"

#include "runtime/window/keyboard.h"
#include "workshop/printing/conditionsheet.h"

static WindowClass<win_report_choose_ckdj> win_report_choose_ckdj_("win_report_choose_ckdj");

static const win_report_chooser::Differences documents{
    .panel = "dw_report_choose_button7",
    .kinds = {{"jsd", "dw_repair_check_jsd_print5"},
              {"wtd", "dw_repair_check_wtd_print1"},
              {"wxlld", "dw_wtd_repair_wxll_print1"},
              {"yjd", "dw_bjd_repair_yyd_print1"},
              {"pgd", "dw_repair_check_pgd_report_print1"},
              {"tld", "dw_wtd_repair_wxtl_print"}},
    .papers = {{1, 27}, {7, 28}, {12, 34}, {22, 30}, {30, 15}, {33, 9}},
};

win_report_choose_ckdj::win_report_choose_ckdj() : win_report_chooser(documents) {
    for (int n = 0; n < 4; ++n) {
        offsets[n]->Visible(false);
        offsets[n]->setFrame(false);
        offsets[n]->Font("Arial", 9);
        offsets[n]->BackColor(QColor(255, 251, 240));
        // Kept from 1, so that 0 can mean that none has had the focus yet.
        offsets[n]->getfocus += [this, n] { ii = n + 1; };
    }
}

void win_report_choose_ckdj::load() {
    of_dwreportretrieve(chooseLayout());
    offerLayouts();
    usePrintedPaper();
    placeConditionMarks();
}

int win_report_choose_ckdj::of_dwreportretrieve(const String& as_dataobject) {
    if (showLayout(as_dataobject) && !istr_print.retrieve1.isEmpty())
        dw_report.Retrieve(istr_print.retrieve1);
    return 1;
}

void win_report_choose_ckdj::refresh() {
    if (dw_report.dataObject() == "r_wtd_print4")
        hideOffsets();
    // Redrawing is off until the rows are in, so the steps between don't flicker; it must come on
    // again.
    dw_report.SetRedraw(false);
    preview();
    dw_report.Retrieve(istr_print.retrieve1);
    dw_report.SetRedraw(true);
}

void win_report_choose_ckdj::loadChosen(const String& layout) {
    // One field stands for the four, which are hidden together.
    if (layout != "r_wtd_print4" && sle_tp.Visible())
        hideOffsets();
    win_report_chooser::loadChosen(layout);
}

void win_report_choose_ckdj::ue_panelchanged(const String& column, const String& data) {
    win_report_chooser::ue_panelchanged(column, data);
    // Behind the base class, which may just have turned the rulers off.
    dw_report.Modify("datawindow.print.preview.rulers=yes");
    placeConditionMarks();
}

void win_report_choose_ckdj::placeConditionMarks() {
    if (dw_report.dataObject() == "dw_repair_check_wtd_print5")
        of_ckdj_initgeshi(istr_print.retrieve1);
}

// To where the work order's own sheet has them.
int win_report_choose_ckdj::of_ckdj_initgeshi(const String& as_ywcode) {
    DataStore* const picture = dw_report.child("dw_ckdj_case");
    if (!picture)
        return 1;
    String ckpicture;
    sqlca.Select("select ckpicture from HY_qxqp_wtd_repair_main_ckdj where yw_code = ?", {as_ywcode}, ckpicture);
    if (sqlca.SQLCode < 0)
        tellDatabaseError();
    const Layout& layout = std::as_const(*picture).layout();
    // Marks have to lie within the width and the detail height of the picture. An empty text reads
    // as a sheet without marks and moves nothing; a damaged one leaves the picture as it is.
    if (const auto sheet = ConditionSheet::read(ckpicture.text(), {layout.width(), layout.detail.height})) {
        sheet->place(*picture);
        preview();
    }
    return 1;
}

void win_report_choose_ckdj::hideOffsets() {
    for (SingleLineEdit* const offset : offsets)
        offset->Visible(false);
}

void win_report_choose_ckdj::key(long code, long) {
    // ii counts from 1 and the array from 0, so offsets[ii] is already the next one: 1 leads to
    // sle_lf, and 4 % 4 = 0 back to sle_tp.
    if (code == Keyboard::Enter && ii > 0)
        offsets[ii % 4]->SetFocus();
}

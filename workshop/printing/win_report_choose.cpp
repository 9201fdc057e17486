/*
 * Prints a document in its remembered layout, retrieved by one or two values, and sets the titles
 * of the part columns for two kinds of it.
 */
#include "workshop/printing/win_report_choose.h"

static WindowClass<win_report_choose> win_report_choose_("win_report_choose");

// Papers must stand in rising order of lines, as the first that is large enough is taken: 7 lines
// get 34.
static const win_report_chooser::Differences documents{
    .panel = "dw_report_button_single",
    .kinds = {{"jsd", ""}, {"wtd", ""}, {"wxlld", ""}, {"xsd", ""}, {"pgd", "dw_repair_check_pgd_report_print1"}},
    .papers = {{1, 27}, {6, 28}, {9, 34}, {15, 15}, {22, 30}, {30, 15}, {33, 9}},
};

win_report_choose::win_report_choose() : win_report_chooser(documents) {}

void win_report_choose::load() {
    QString ls_object = chooseLayout();
    if (dwname == "pgd" && ls_object == "r_xs_mx1")
        ls_object = "r_xs_mx";
    if (showLayout(ls_object))
        retrieveByBoth();
    offerLayouts();
    usePrintedPaper();
    retitleParts();
}

void win_report_choose::ue_panelchanged(const String& column, const String& data) {
    win_report_chooser::ue_panelchanged(column, data);
    // Again, because the list may have brought in a layout with its own titles.
    retitleParts();
}

void win_report_choose::retitleParts() {
    if (dwname == "xsd" || dwname == "peijian")
        retitlePartColumns(dw_report);
}

void win_report_choose::close() { commit(); }

/*
 * Shows one report in a grid and keeps it current: the rows are read again when the user returns
 * from another window and before an export, a print or a preview. These paths meet in readLatest,
 * which also moves the end of the period to today once the day has changed. The reworded
 * conditions then go through askedFor, which keeps them here and hands them to the grid.
 */
#include "ledger/ledgers/w_ledger.h"

#include "groundwork/dialogs/gf_dw_printpreview_popup.h"
#include "groundwork/lists/readinplace.h"
#include "runtime/values/functions.h"

w_ledger::w_ledger(const String& title, const QString& object, int top) : dw_1(this, object, {0, top, 4645, 1700}) {
    Title(title);
    Resize(4645, 2324);
    setKind(Popup);
    Maximized(true);
    dw_button.igo_event = this;
    dw_1.searched();
}

void w_ledger::activate() {
    if (wasLeftForAnother())
        readLatest();
}

// The day may have changed, too.
void w_ledger::readLatest() {
    uo_comctl_datetime* const last = lastDay();
    if (!last || !last->isOutdated()) {
        readInPlace(dw_1);
        return;
    }
    const Date before = last->date(), today = Today();
    // The second argument is the day after the last one. With 4 May as last day and today the 5th,
    // 5 May becomes 6 May; an argument with another value stays as it is.
    std::vector<Any> arguments = dw_1.arguments();
    if (arguments.size() > 1 && arguments[1].toDate() == RelativeDate(before, 1))
        arguments[1] = RelativeDate(today, 1);
    // Control and wording follow only a successful read, so after a failure they still fit the
    // rows shown.
    if (!readInPlace(dw_1, arguments))
        return;
    last->date(today);
    // The period must be the first condition, so a ledger with a lastDay needs askedFor before
    // this.
    QString period = asked.front().second.text();
    asked.front().second = period.replace("至 " + String(before).text(), "至 " + String(today).text());
    askedFor(asked);
}

void w_ledger::askedFor(const std::vector<std::pair<QString, String>>& conditions) {
    asked = conditions;
    dw_1.askedFor(asked);
}

void w_ledger::resize(long type, long, long) { // raised by its name, it brings no size
    w_public_window_new::resize(type, WorkSpaceWidth(), WorkSpaceHeight());
    dw_1.Resize(WorkSpaceWidth(), WorkSpaceHeight() - dw_1.Y());
}

void w_ledger::ue_sort() { dw_1.TriggerEvent("pfc_sortdlg"); }

// Files and papers are sent to debtors, who may have paid since the rows were read.
void w_ledger::ue_daochu() {
    readLatest();
    OpenWithParm("w_dw_export", static_cast<DataWindow*>(&dw_1), this);
}

void w_ledger::ue_print() {
    readLatest();
    printReport(dw_1, Title());
}

void w_ledger::ue_printview() {
    readLatest();
    gf_dw_printpreview_popup(dw_1);
}

void w_ledger::ue_close() { Close(*this); }

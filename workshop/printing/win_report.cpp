/*
 * Runs the window around a print preview. Opening takes the str_print, fills the screen and lets
 * the derived window's load() bring the document; from then on the panel's buttons and fields and
 * the keys of both controls act on it. A layout is shown through showLayout(), which comes before
 * retrieving and ends in preview(). The page count on the panel is written later, by a posted
 * call, so that rows retrieved in between are counted.
 */
#include "workshop/printing/win_report.h"

#include "runtime/print/preview.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"

win_report::win_report(const QString& panel) : Window(Response), dw_contral(this, panel, {0, 0, 3653, 280}) {
    Title("打印");
    dw_contral.buttonpressed += [this](const String& button) { press(button); };
    // Both controls hand their keys to the same virtual pressKey(), so Enter and Esc answer
    // whichever of them has the focus.
    dw_contral.dwnkey += [this](long code, long) { return pressKey(code); };
    dw_report.keydown += [this](long code, long) { return pressKey(code); };
    dw_contral.postmodify_user = [this](long, const DwObject& column, const String& data) {
        dw_report.SetFocus();
        ue_panelchanged(column.name, data);
    };
}

void win_report::open() {
    // Copied out of Message first: load() needs it, and dialogs opened later pass their own values
    // through Message.
    istr_print = Message.parm<str_print>();
    const QRect room = desktop();
    Move(room.x(), room.y());
    Resize(room.width(), room.height());
    Title(Title() + "-[" + istr_print.name.text() + "]");
    load();
    dw_report.SetFocus();
}

void win_report::resize(long, long width, long height) {
    const int edge = Units::y(2);
    const int panel = std::as_const(dw_contral).layout().detail.height;
    dw_contral.Move(0, 0);
    dw_contral.Resize(int(width), panel);
    // With an edge of 8, a panel of 280 and a window 2000 high the report begins at 288 and is
    // 1704 high, which leaves 8 below it.
    dw_report.Move(edge, panel + edge);
    dw_report.Resize(int(width) - 2 * edge, int(height) - panel - 2 * edge);
}

void win_report::press(const String& button) {
    dw_report.SetFocus();
    const QString action = Mid(button, 8).text(); // behind "button_"
    if (action == "zoom")
        zoom();
    else if (action == "setup") {
        dw_report.PrintSetup();
        preview();
    } else if (action == "print")
        print();
    else if (action == "export")
        OpenWithParm("w_dw_export", &dw_report, this);
    else if (action == "retrieve")
        refresh();
    else if (action == "next")
        dw_report.ScrollNextPage();
    else if (action == "prev")
        dw_report.ScrollPriorPage();
    else if (action == "first")
        turnTo(1);
    else if (action == "last")
        turnTo(INT_MAX);
    else if (action == "exit" || action == "close")
        Close(*this);
}

long win_report::pressKey(long code) {
    if (code == Keyboard::Esc)
        Close(*this);
    else if (code == Keyboard::Enter && !dw_contral.isWalked())
        print();
    else
        return 0;
    return 1;
}

void win_report::zoom() {
    OpenWithParm("win_report_zoom", dw_report.Describe("datawindow.print.preview.zoom"), this);
    static const QRegularExpression digits("^[0-9]+$");
    // The dialog's answer counts when it is digits alone, such as "75"; an empty or other text
    // leaves the zoom as it was.
    if (const QString percent = Message.StringParm.text(); digits.match(percent).hasMatch())
        dw_report.Modify("datawindow.print.preview.zoom='" + percent + "'");
}

void win_report::print() {
    OpenWithParm("win_report_print", &dw_report, this);
    showPageCount(); // another printer may have other paper
}

void win_report::turnTo(int page) {
    if (Preview* const shown = Preview::of(dw_report))
        shown->showPage(page);
}

void win_report::showPageCount() {
    if (const Preview* const shown = Preview::of(dw_report))
        dw_contral.Modify("t_pagecounts.text='共 " + QString::number(shown->count()) + " 页'");
}

void win_report::ue_panelchanged(const String& column, const String& data) {
    if (column == "show_rule")
        dw_report.Modify(QString("datawindow.print.preview.rulers=") + (Integer(data) >= 1 ? "yes" : "no"));
    else if (column == "is_td")
        preview();
}

bool win_report::showLayout(const String& name) {
    if (!Definition::find(name.text())) {
        MessageBox("打印", "没有这个打印样式：" + String(name.text()), Icon::Exclamation);
        return false;
    }
    // The transaction follows the change of layout, as PowerBuilder asks for after a new data
    // object.
    dw_report.setDataObject(name.text());
    dw_report.SetTransObject(sqlca);
    preview();
    return true;
}

void win_report::preview() {
    dw_report.Modify("datawindow.print.preview=yes");
    Script::post(this, [this] { showPageCount(); }); // of all that follows
}

// Two dates go in as dates, two other texts as they are. A date in retrieve3 beside another text
// in retrieve1 goes first, so such a layout must declare the date before the text. A date in
// retrieve1 beside another text in retrieve3 retrieves nothing.
void win_report::retrieveByBoth() {
    const String &ls_retrieve = istr_print.retrieve1, &ls_date = istr_print.retrieve3;
    if (ls_date.isEmpty())
        dw_report.Retrieve(ls_retrieve);
    else if (ls_retrieve.isNull())
        return;
    else if (!IsDate(ls_retrieve) && IsDate(ls_date))
        dw_report.Retrieve(Date(ls_date), ls_retrieve);
    else if (!IsDate(ls_retrieve))
        dw_report.Retrieve(ls_retrieve, ls_date);
    else if (IsDate(ls_date))
        dw_report.Retrieve(Date(ls_retrieve), Date(ls_date));
}

void win_report::tellDatabaseError() { MessageBox("数据库错误", sqlca.SQLErrText, Icon::StopSign); }

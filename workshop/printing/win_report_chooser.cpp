/*
 * Finds the layout last used for a kind of document in sys_item, lists the alternatives the caller
 * offers and stores a new choice. A derived window's load() calls chooseLayout() first, which sets
 * dwname for the later steps, then shows the layout, and after that calls offerLayouts() and
 * usePrintedPaper(), which work on the layout shown. Choosing from the list repeats the showing
 * and the paper.
 */
#include "workshop/printing/win_report_chooser.h"

#include "common/globals.h"

// Holds a reference, so the Differences must outlive the window; the derived windows pass static
// ones.
win_report_chooser::win_report_chooser(const Differences& differences)
    : win_report(differences.panel), differences(differences) {}

QString win_report_chooser::chooseLayout() {
    dwname = istr_print.retrieve5;
    const QString callers = istr_print.dw_object.text();
    QString chosen = callers;
    if (const auto kind = differences.kinds.find(dwname.text()); kind != differences.kinds.end()) {
        String memo;
        sqlca.Select("select memo from sys_item where item_id = ?", {dwname}, memo);
        // 100 is no row: the kind is printed for the first time. memo stays empty then, so this
        // print keeps the caller's layout and the inserted one counts from the next.
        if (sqlca.SQLCode == 100) {
            const QString first = kind->second.isEmpty() ? callers : kind->second;
            sqlca.Execute("insert into sys_item (item_id, memo) values (?, ?)",
                          {dwname, Definition::find(first) ? first : ""});
        }
        if (sqlca.SQLCode < 0 && !sqlca.duplicate) // somebody else has printed the first one just now
            tellDatabaseError();
        if (!memo.isEmpty() && Definition::find(memo.text()))
            chosen = memo.text();
    }
    commit();
    return chosen;
}

// Nobody waits for this choice while the user reads that it isn't remembered; the print goes on.
void win_report_chooser::commit() {
    if (sqlca.Commit())
        return;
    // Before the message, so that no transaction stays open while the user reads it.
    sqlca.Rollback();
    tellDatabaseError();
}

void win_report_chooser::offerLayouts() {
    DataStore* const list = dw_contral.child("id_template");
    if (!list)
        return;
    for (const PrintAlternative& alternative : printAlternatives) {
        const String &dw_object = istr_print.*alternative.dw_object, &name = istr_print.*alternative.name;
        if (dw_object.isEmpty() || name.isEmpty())
            continue;
        const long row = list->InsertRow(0);
        list->SetItem(row, "name", name);
        list->SetItem(row, "dw_object", dw_object);
    }
    if (list->Find("dw_object = '" + dw_report.dataObject() + "'", 1, list->RowCount()) > 0)
        dw_contral.SetItem(1, "id_template", dw_report.dataObject());
    if (list->RowCount() > 0)
        dw_contral.Modify("id_template.visible='1' id_template_t.visible='1' id_template.tabsequence=20");
}

void win_report_chooser::usePrintedPaper() {
    Long fs = 0;
    sqlca.Select("select fs from BA_qxqp_paigong_type_info where fs = 6", {}, fs);
    if (sqlca.SQLCode < 0)
        tellDatabaseError();
    if (fs != 6)
        return;
    int size = 0; // the printer's own
    // The first size with room for gi_rowcount lines wins; with sizes up to 33 lines, 40 lines
    // keep 0.
    for (const auto& [lines, paper] : differences.papers)
        if (gi_rowcount >= 1 && gi_rowcount <= lines) {
            size = paper;
            break;
        }
    dw_report.Modify("datawindow.print.margin.left=110 datawindow.print.paper.size=" + QString::number(size));
}

void win_report_chooser::loadChosen(const String&) { retrieveByBoth(); }

void win_report_chooser::ue_panelchanged(const String& column, const String& data) {
    win_report::ue_panelchanged(column, data);
    if (column == "id_template") {
        dw_report.SetRedraw(false);
        if (showLayout(data)) {
            loadChosen(data);
            remember(data);
        }
        dw_report.SetRedraw(true);
    }
    // A new layout brings its own paper, so the size is set once more.
    usePrintedPaper();
}

void win_report_chooser::remember(const String& layout) {
    // An update is enough, since chooseLayout() has inserted the row for the remembered kinds.
    sqlca.Execute("update sys_item set memo = ? where item_id = ?", {layout, dwname});
    if (sqlca.SQLCode < 0)
        tellDatabaseError();
    else
        commit();
}

/*
 * Shows the caller's rows in a grid of its own and moves to the first one that begins with what is
 * typed. Letters arrive through press or texttyped and gather in search_str; search looks for them
 * and notes in isFound whether confirm may accept. Both grids share their rows, so a row number
 * means the same in each, and confirm only has to set it in the caller's. requery asks for
 * conditions, has the caller's grid read again and then shares and arranges the rows anew.
 */
#include "workshop/framework/win_query.h"

#include "common/keyboard.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"

namespace {
WindowClass<win_query> registered("win_query");

// The first column that the user sees.
String searchColumn(const DataStore& grid) {
    const long columns = long(Integer(grid.Describe("datawindow.column.count")).toInt());
    for (long number = 1; number <= columns; ++number) {
        const String name = grid.Describe("#" + String(number) + ".name");
        // Only a plain "0" counts as hidden; any other answer makes it the column to search.
        if (grid.Describe(name + ".visible") != "0")
            return name;
    }
    // With every column hidden it is the first one all the same.
    return grid.Describe("#1.name");
}
} // namespace

win_query::win_query() {
    Title("定位");
    Resize(2629, 1344);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);

    cb_ok.clicked += [this] { confirm(); };
    cb_cancel.clicked += [this] { Close(*this); };
    cb_query.clicked += [this] { requery(); };
    st_search.clicked += [this] { showNext(); };
    dw_1.clicked += [this](long, long, long row, const DwObject&) {
        if (row > 0)
            endSearch();
    };
    dw_1.rowpicked += [this] { confirm(); };
    dw_1.dwnkey += [this](long key, long flags) { return press(key, flags); };
    dw_1.texttyped += [this](const String& text) { search(search_str + text); };
}

void win_query::open() {
    win_respones_base::open();
    auto& query = existing(Message.parm<u_query_and_sort*>());
    looking.emplace(&existing(query.dw));
    uo = &query;
    uo->dw->lookInEverything();
    // Sharing needs the same columns on both sides, so the grid takes over the caller's object
    // before shareRows.
    dw_1.setDataObject(uo->dw->dataObject());
    dw_1.dwinit();
    shareRows();
    dw_1.showLimitsOf(*uo->dw);
    dw_1.limited += [this] {
        shareRows();
        arrangeRows();
    };
    dw_1.set_edit_protect(true);
    dw_1.set_can_be_selected(true);
    dw_1.set_sort_by_doubleclick(true);
    dw_1.set_red_blue();
    arrangeRows();
}

void win_query::close() {
    win_respones_base::close();
    looking.reset();
    // Still "cancel" unless confirm has run, however the window was closed.
    Message.StringParm = ret;
}

// The rows of the caller's grid and of its drop-down lists.
void win_query::shareRows() {
    uo->dw->ShareData(dw_1);
    for (const auto& column : uo->dw->definition()->columns) {
        DataStore *theirs = nullptr, *ours = nullptr;
        // Only a column with a list in both grids has something to share.
        if (uo->dw->GetChild(column.name, theirs) == 1 && dw_1.GetChild(column.name, ours) == 1)
            theirs->ShareData(*ours);
    }
}

void win_query::arrangeRows() {
    dw_1.SetRow(uo->dw->GetRow());
    col_name = searchColumn(dw_1);
    st_cnt.Text("共计(" + String(dw_1.RowCount()) + ")条记录");
    // The rows may be others now, so text typed before no longer says anything about them.
    endSearch();
    dw_1.SetFocus();
}

String win_query::match() const {
    // For "ab" in a column called name this gives mid(upper(string(name)),1,2)=upper('ab'): case
    // doesn't count, and numbers are compared as text.
    return "mid(upper(string(" + col_name + ")),1," + String(Len(search_str)) + ")=upper('" + Escape(search_str) + "')";
}

long win_query::locate() { return dw_1.Find(match(), 1, dw_1.RowCount()); }

void win_query::search(const String& text) {
    // Noted at the first letter only. A text that isn't found, or is deleted again, leads back to
    // this row.
    if (search_str.isEmpty())
        began = dw_1.record(dw_1.GetRow());
    search_str = text;
    const long row = text.isEmpty() ? 0 : locate();
    // Empty text counts as found, so that confirm takes the current row.
    isFound = text.isEmpty() || row > 0;
    st_search.Text(text.isEmpty() ? String() : (isFound ? "搜索:" : "没有找到:") + text);
    dw_1.ScrollToRow(row > 0 ? row : dw_1.rowOf(began));
}

// The row that the user went to himself is the one he wants.
void win_query::endSearch() {
    search_str = "";
    isFound = true;
    st_search.Text("");
}

long win_query::press(long key, long flags) {
    static const QList<long> moves = {Keyboard::Up,       Keyboard::Down, Keyboard::PageUp,
                                      Keyboard::PageDown, Keyboard::Home, Keyboard::End};
    // The search ends, but the key usually falls through to the 0 below, as one that wasn't dealt
    // with here.
    if (moves.contains(key))
        endSearch();
    const String letter = gf_keyboard(key, flags);
    if (key == Keyboard::Enter)
        confirm();
    else if (key == Keyboard::Backspace)
        search(search_str.text().chopped(search_str.isEmpty() ? 0 : 1));
    else if (!letter.isEmpty())
        search(search_str + letter);
    else
        return 0;
    return 1;
}

void win_query::showNext() {
    if (search_str.isEmpty() || !isFound)
        return;
    const long current = dw_1.GetRow();
    // Goes round: from row 5 of 20 it looks at 6 to 20, then at 1 to 4.
    long row = dw_1.Find(match(), current + 1, dw_1.RowCount());
    if (row <= 0)
        row = dw_1.Find(match(), 1, current - 1);
    if (row <= 0)
        return;
    dw_1.ScrollToRow(row);
    dw_1.SetFocus();
}

void win_query::confirm() {
    if (!isFound) {
        Beep(1);
        return dw_1.SetFocus();
    }
    existing(uo).dw->SetRow(dw_1.GetRow());
    // Has to come before Close, as close gives up looking.
    looking->keep();
    ret = "ok";
    Close(*this);
}

void win_query::requery() {
    OpenWithParm("win_query_condition", &existing(uo), this);
    if (Message.StringParm == "ok") {
        // Taken before set_sql and the reading, so that a reading that fails with -1 can be undone
        // by comeBack.
        const auto before = uo->dw->standing();
        uo->set_sql();
        if (uo->dw->how_retrieve() == -1)
            uo->dw->comeBack(*before);
        else
            looking->goOn();
        shareRows();
        arrangeRows();
    }
    dw_1.SetFocus();
}

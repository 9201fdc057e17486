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
        if (grid.Describe(name + ".visible") != "0")
            return name;
    }
    return grid.Describe("#1.name");
}
} // namespace

win_query::win_query() {
    Title("定位");
    Resize(2629, 1344);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);

    cb_ok.clicked += [this] { confirm(dw_1.GetRow()); };
    cb_cancel.clicked += [this] { Close(*this); };
    cb_query.clicked += [this] { requery(); };
    st_search.clicked += [this] { showNext(); };
    dw_1.rowpicked += [this] { confirm(dw_1.GetRow()); };
    dw_1.dwnkey += [this](long key, long flags) { return press(key, flags); };
    dw_1.texttyped += [this](const String& text) { narrow(search_str + text, text); };
}

void win_query::open() {
    win_respones_base::open();
    uo = &existing(Message.parm<u_query_and_sort*>());
    looking.emplace(&existing(uo->dw));
    uo->dw->lookInEverything();
    dw_1.setDataObject(uo->dw->dataObject());
    dw_1.dwinit();
    shareRows();
    dw_1.set_edit_protect(true);
    dw_1.set_can_be_selected(true);
    dw_1.set_sort_by_doubleclick(true);
    dw_1.set_red_blue();
    arrangeRows();
}

void win_query::close() {
    win_respones_base::close();
    looking.reset();
    Message.StringParm = ret;
}

// The rows of the caller's grid and of its drop-down lists.
void win_query::shareRows() {
    uo->dw->ShareData(dw_1);
    for (const auto& column : uo->dw->definition()->columns) {
        DataStore *theirs = nullptr, *ours = nullptr;
        if (uo->dw->GetChild(column.name, theirs) == 1 && dw_1.GetChild(column.name, ours) == 1)
            theirs->ShareData(*ours);
    }
}

void win_query::arrangeRows() {
    dw_1.SetRow(uo->dw->GetRow());
    col_name = searchColumn(dw_1);
    st_cnt.Text("共计(" + String(dw_1.RowCount()) + ")条记录");
    search("");
    dw_1.SetFocus();
}

String win_query::match() const {
    return "mid(upper(string(" + col_name + ")),1," + String(Len(search_str)) + ")=upper('" + Escape(search_str) + "')";
}

long win_query::locate() { return dw_1.Find(match(), 1, dw_1.RowCount()); }

void win_query::search(const String& text) {
    search_str = text;
    st_search.Text(text.isEmpty() ? String() : "搜索:" + text);
}

long win_query::press(long key, long flags) {
    const String letter = gf_keyboard(key, flags);
    if (key == Keyboard::Enter)
        confirm(dw_1.GetRow());
    else if (key == Keyboard::Backspace)
        narrow(search_str.text().chopped(search_str.isEmpty() ? 0 : 1), "");
    else if (!letter.isEmpty())
        narrow(search_str + letter, letter);
    else
        return 0;
    return 1;
}

// What leads nowhere begins a new search with what was typed last.
void win_query::narrow(const String& text, const String& typed) {
    for (const String& attempt : {text, typed}) {
        search(attempt);
        if (const long row = locate(); row > 0) {
            dw_1.ScrollToRow(row);
            return;
        }
    }
    search("");
}

void win_query::showNext() {
    if (search_str.isEmpty())
        return;
    const long current = dw_1.GetRow();
    long row = dw_1.Find(match(), current + 1, dw_1.RowCount());
    if (row <= 0)
        row = dw_1.Find(match(), 1, current - 1);
    if (row <= 0)
        return;
    dw_1.ScrollToRow(row);
    dw_1.SetFocus();
}

void win_query::confirm(long row) {
    uo->dw->SetRow(row);
    looking->keep();
    ret = "ok";
    Close(*this);
}

void win_query::requery() {
    OpenWithParm("win_query_condition", uo, this);
    if (Message.StringParm == "ok") {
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

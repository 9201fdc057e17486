/*
 * Finds a customer or supplier in a list that narrows with the typing. show() loads the rows of
 * one source, and filter() narrows them without reading again. search() runs on typing and goes
 * back to the database when the list has just become empty. choose() keeps the code of the current
 * row in `chosen`, which close() answers.
 */
#include "groundwork/dialogs/w_select.h"

#include "common/rows.h"
#include "groundwork/f_get_py.h"
#include "groundwork/grids/fields.h"
#include "runtime/values/functions.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/script.h"

namespace {
const w_select::Source repair{"维修客户", "d_select_repaircustomer", "customer_id", "cz"};
const w_select::Source retail{"配件客户", "d_select_salecustomer", "customer_id", "cz"};
const w_select::Source supplier{"供应商", "d_select_supplier", "gys_type", "gys_name"};

WindowFactory customers("w_bus_sel", [] { return new w_select("选择维修客户", {repair}); });
WindowFactory allCustomers("w_sale_sel", [] { return new w_select("选择客户", {repair, retail}); });
WindowFactory suppliers("w_business_sel", [] { return new w_select("选择供应商", {supplier}); });
} // namespace

w_select::w_select(const String& title, const std::vector<Source>& sources) : sources(sources) {
    Title(title);
    Resize(3511, 1716);
    dw_1.HScrollBar(true);
    dw_1.VScrollBar(true);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);

    // A single source needs no buttons. The loop runs over the member, not the parameter of the
    // same name, because the handlers keep references to its elements beyond the constructor.
    // `shown` points into it as well, so `sources` must not change later.
    if (sources.size() > 1)
        for (const Source& source : this->sources) {
            const int x = 1280 + int(choices.size()) * 380;
            choices.push_back(std::make_unique<RadioButton>(this, source.caption, QRect(x, 48, 370, 72)));
            choices.back()->clicked += [this, &source] { show(source); };
        }

    // Qt emits textEdited for typing but not for text set by the program, so the text that open()
    // fills in starts no search of its own.
    connect(&sle_1, &QLineEdit::textEdited, this, [this] {
        if (!dw_1.isPressed())
            Script::run([this] { search(); });
    });
    // The arrow keys move through the list while the focus stays in the text.
    sle_1.keydown += [this](long code, long) -> long {
        if (code != Keyboard::Up && code != Keyboard::Down)
            return 0;
        code == Keyboard::Up ? dw_1.ScrollPriorRow() : dw_1.ScrollNextRow();
        return 1;
    };
    dw_1.searched();
    dw_1.SetRowFocusIndicator(true); // Enter takes it while the name is typed
    dw_1.keyenter += [this] {
        choose();
        return 1;
    };
    dw_1.rowpicked += [this] { choose(); };
    cb_ok.clicked += [this] { choose(); };
    cb_cancel.clicked += [this] { Close(*this); };
}

void w_select::open() {
    w_public_respone::open();
    // The sought text has to be in place before show(), which filters by it.
    if (Message.has<str_sought>())
        sle_1.Text(Message.parm<str_sought>().typed);
    if (!choices.empty())
        choices.front()->Checked(true);
    show(sources.front());
}

void w_select::close() { CloseWithReturn(*this, chosen); }

void w_select::show(const Source& source) {
    shown = &source;
    dw_1.setDataObject(source.object);
    dw_1.set_edit_protect(true);
    dw_1.SetTransObject(sqlca);
    dw_1.SetRedraw(false);
    dw_1.Retrieve();
    // Rows just retrieved have no initials yet; filter() adds them again if something is typed.
    hasInitials = false;
    filter();
    dw_1.SetRedraw(true);
    sle_1.SetFocus();
    sle_1.end(false); // typing goes on there
}

// Not before they are wanted: there are many customers.
void w_select::addInitials() {
    // The filter is lifted first, or rows hidden by it would be left out and could not be found by
    // their initials later. filter() sets its own afterwards.
    dw_1.SetFilter("");
    dw_1.Filter();
    const int name = dw_1.definition()->column(shown->name), initials = dw_1.definition()->column("py");
    for (long row = 1; row <= dw_1.RowCount(); ++row)
        dw_1.SetItem(row, initials, f_get_py(dw_1.GetItemString(row, name)));
    hasInitials = true;
}

void w_select::search() {
    // Taken before filtering: once the list is empty, further typing doesn't read from the
    // database at every key.
    const bool hadSome = dw_1.RowCount() > 0;
    filter();
    if (dw_1.RowCount() > 0 || !hadSome)
        return;
    dw_1.Retrieve(); // a colleague may have added him since
    hasInitials = false;
    filter();
}

// Any text column may hold what was typed.
void w_select::filter() {
    const QString typed = Trim(sle_1.Text()).text();
    if (!typed.isEmpty() && !hasInitials)
        addInitials();
    QStringList texts;
    for (const auto& column : dw_1.definition()->columns)
        if (column.type == Schema::Text)
            texts << column.name;
    dw_1.SetFilter(Field::anyContains(texts, typed));
    dw_1.Filter();
    const long called = typed.isEmpty() ? 0 : findRow(dw_1, shown->name, typed); // others' names may contain it
    // Goes to the row whose name is exactly what was typed, otherwise to the first: a result of 0
    // becomes row 1.
    dw_1.ScrollToRow(std::max(1L, called));
}

void w_select::choose() {
    const long row = dw_1.GetRow();
    if (row < 1 || dw_1.isUnseen())
        return;
    chosen.s_code = {dw_1.GetItemString(row, shown->code)};
    Close(*this);
}

/*
 * Gives a grid the tools its users expect: sorting by heading, filter, sort and find in a context
 * menu, a calendar or calculator for the current field, and a notice when no rows are there. The
 * constructor ties these to the events of the base class, and the of_set switches are read when an
 * event arrives, so they can change at any time. Dialogs are started through named events, while
 * calendar and calculator work on the current field, wherever the mouse is.
 */
#include "groundwork/grids/u_dw.h"

#include "groundwork/dates/uo_comctl_month_fordw.h"
#include "groundwork/dialogs/openanew.h"
#include "groundwork/grids/columnposition.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"
#include "runtime/window/hooks.h"
#include "runtime/window/script.h"
#include "runtime/window/window.h"

#include <QMenu>
#include <QPainter>

u_dw::u_dw(QWidget* parent, const QString& dataObject, const QRect& place) : datawin_base(parent, dataObject, place) {
    declare("itemchanged_user", itemchanged_user);
    declare("popup_help_window", popup_help_window);
    clicked += [this](long, long, long row, const DwObject& object) {
        if (sortsByClick)
            sortByHeading(object);
        if (togglesRows && row > 0)
            SelectRow(row, !IsSelected(row));
    };
    rbuttonup += [this](long, long, long row, const DwObject& object) {
        // Calendar and calculator fill the current field, so they are offered only if the click
        // hit exactly that one.
        showMenu(row > 0 && row == GetRow() && object.name == GetColumnName());
    };
    dropdown += [this] { return helpField(); };
    editchanged += [this](long, const DwObject& column, const String& typed) {
        if (searchesLists)
            highlightEntry(column, typed);
    };
    on("pfc_filterdlg") += [this] { OpenWithParm("w_set_dwfilter", static_cast<DataWindow*>(this), window()); };
    on("pfc_sortdlg") += [this] {
        OpenWithParm("w_set_dwsort", static_cast<DataWindow*>(this), window());
        // An empty answer from the dialog leaves the order as it is, and the rows are sorted only
        // once SetSort has accepted the new one.
        if (!Trim(Message.StringParm).isEmpty() && SetSort(Message.StringParm) == 1)
            Sort();
    };
}

void u_dw::set_white_yellow(const String& first, const String& second) {
    // A color that can't be parsed becomes white.
    const auto color = [](const String& text) { return colorOf(parseColor(text.text()).value_or(0xFFFFFF)); };
    setRowColors(color(first), color(second));
}

void u_dw::of_set_sortbycolumn(bool sort) { sortsByClick = sort; }
void u_dw::of_setfilter(bool offered) { offersFilter = offered; }
void u_dw::of_setsort(bool offered) { offersSort = offered; }
void u_dw::of_setfind(bool offered) { offersFind = offered; }
void u_dw::of_setrowselect(bool select) { togglesRows = select; }
void u_dw::of_setdropdownsearch(bool search) { searchesLists = search; }

long u_dw::itemChanging(long row, const DwObject& column, const String& data) {
    return itemchanged_user(row, column, data);
}

bool u_dw::isField(bool (*type)(Any::Type)) const {
    const int column = GetColumn();
    const LayoutObject* const field = column > 0 ? layout().find(GetColumnName()) : nullptr;
    // Lists, check boxes and the like don't count, even with a fitting type: only fields for
    // typing get a calendar or calculator.
    return field && isEnterable(GetRow(), column) &&
           (field->edit.kind == EditStyle::Edit || field->edit.kind == EditStyle::Mask) &&
           type(definition()->columns[size_t(column - 1)].valueType());
}

bool u_dw::fitsNothing() const {
    if (!definition() || RowCount() > 0)
        return false;
    // Either a filter holds rows back or the query is no longer the one in the definition. With 0
    // rows shown and 5 filtered, a grid with tools says that nothing fits.
    const bool isNarrowed = FilteredCount() > 0 || select().text() != definition()->select;
    // A query that still waits for its arguments hasn't looked for anything yet, so no verdict is
    // given.
    const bool isRead = definition()->arguments.empty() || !arguments().empty();
    return (hasTools() && isNarrowed) || (isSearched && isRead);
}

void u_dw::paintEvent(QPaintEvent* event) {
    datawin_base::paintEvent(event);
    // Rows held back by a filter count as well: `whenEmpty` is meant for a grid with no rows in
    // either place.
    const bool hasNothing = RowCount() + FilteredCount() == 0;
    QString text = fitsNothing() ? "没有符合条件的记录" : hasNothing ? whenEmpty : QString();
    if (text.isEmpty())
        return;
    if (isSearched && !definition()->empty.isEmpty())
        text += "\n" + definition()->empty;
    QPainter painter(viewport());
    painter.setPen(Look::faint);
    // The notice starts below the header, so the headings stay readable.
    const int top = Units::pixelsY(layout().header.height);
    painter.drawText(QRect(0, top, viewport()->width(), 64), Qt::AlignCenter, text);
}

// What drops down under a field that has no list.
long u_dw::helpField() {
    // The result goes back to the dropdown event: what the calendar returns, 1 for the calculator,
    // and 0 if the field is neither date nor number.
    if (isField(Any::isDate))
        return uo_comctl_month_fordw::drop(*this);
    if (!isField(Any::isNumber))
        return 0;
    openAnew("win_help_calculator", currentField(*this), window());
    return 1;
}

void u_dw::offer(QMenu& menu, const QString& caption, const std::function<void()>& script) {
    // The script is copied into the connection, since the caller's function is gone by the time of
    // the click; `this` as context ends the connection together with the grid.
    connect(menu.addAction(caption), &QAction::triggered, this, [script] { Script::run(script); });
}

void u_dw::addTools(QMenu& menu) {
    // Filter and sort go through TriggerEvent, so whatever else is attached to these names runs as
    // well. The Ctrl+F behind the tab is only shown by the menu and binds no key.
    if (offersFilter)
        offer(menu, "过滤(&F)...", [this] { TriggerEvent("pfc_filterdlg"); });
    if (offersSort)
        offer(menu, "排序(&S)...", [this] { TriggerEvent("pfc_sortdlg"); });
    if (offersFind)
        offer(menu, "查找(&L)...\tCtrl+F", [this] { openLookup(); });
}

void u_dw::lookUp() {
    if (offersFind)
        openLookup();
}

void u_dw::showMenu(bool onField) {
    QMenu menu(this);
    if (onField && isField(Any::isDate))
        offer(menu, "日历(&R)", [this] { helpField(); });
    if (onField && isField(Any::isNumber))
        offer(menu, "计算器(&J)", [this] { helpField(); });
    addTools(menu);
    if (menu.isEmpty())
        return;
    // The menu lives on this stack frame, so a hook has to be finished with it when it returns.
    if (Hooks::menu)
        Hooks::menu(menu);
    else
        menu.exec(QCursor::pos());
}

void u_dw::highlightEntry(const DwObject& column, const String& typed) {
    DataStore* const list = child(column.name);
    const LayoutObject* const field = layout().find(column.name);
    if (!list || !field || typed.isEmpty())
        return;
    const QString& shown = field->edit.show;
    // Finds the first entry that begins with what was typed, in any case: "ab" gives
    // left(upper(name),2)=upper('ab') for a column `name`. The length is taken before Escape,
    // which may add characters. Without a match the list stays where it is.
    const long row = list->Find("left(upper(" + shown + ")," + String(Len(typed)) + ")=upper('" + Escape(typed) + "')",
                                1, list->RowCount());
    if (row > 0)
        list->SetRow(row);
}

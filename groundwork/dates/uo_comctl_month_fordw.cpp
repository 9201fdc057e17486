/*
 * Opens a calendar under a date column of a data window and enters the picked day there. drop()
 * reads the column and its date into an nvo_month_dw, and the constructor shows the calendar at
 * once in place of an earlier one. Picking, dismissing, a click elsewhere or a change of record
 * all end in leave(), which gives the focus back and destroys the calendar. The pointer open holds
 * the one that is current.
 */
#include "groundwork/dates/uo_comctl_month_fordw.h"

#include "groundwork/grids/columnposition.h"
#include "runtime/values/functions.h"
#include "runtime/window/script.h"
#include "runtime/window/window.h"

#include <QApplication>
#include <QMouseEvent>

namespace {
// A QPointer turns null by itself when the calendar is deleted along with its parent.
QPointer<uo_comctl_month_fordw> open;

QDate shown(const nvo_month_dw& field) {
    if (field.bl_isdate)
        return field.ld_date.date();
    return field.ld_datetime.date();
}
} // namespace

uo_comctl_month_fordw* uo_comctl_month_fordw::current() { return open; }

long uo_comctl_month_fordw::drop(DataWindow& dw) {
    const String column = dw.GetColumnName();
    const String type = Upper(dw.Describe(column + ".coltype"));
    const bool isDate = bool(type == "DATE");
    // Other types answer 0 and open nothing.
    if (!isDate && !(type == "DATETIME"))
        return 0;

    nvo_month_dw field{dw.window(), &dw, column, Null, Null, isDate};
    if (isDate)
        field.ld_date = Date(dateAtHand(dw));
    else
        field.ld_datetime = dateAtHand(dw);
    // Nobody keeps the pointer: the calendar registers itself in open and ends itself in leave().
    new uo_comctl_month_fordw(field, int(uf_get_x(dw, column, designWidth, *field.iw_parent)),
                              int(uf_get_y(dw, column, designHeight, *field.iw_parent)));
    return 1;
}

uo_comctl_month_fordw::uo_comctl_month_fordw(const nvo_month_dw& field, int x, int y)
    : MonthView(field.iw_parent, shown(field)), Control(this, field.iw_parent, {x, y, designWidth, designHeight}),
      field(field), record(field.idw_datawindow->record(field.idw_datawindow->GetRow())) {
    // The old one goes before open is set, so there are never two.
    delete open;
    open = this;
    connect(this, &MonthView::picked, this, [this](const QDate& day) { enter([&] { pick(day); }); });
    connect(this, &MonthView::dismissed, this, &uo_comctl_month_fordw::leave);
    connect(
        field.idw_datawindow, &DataWindow::recordChanged, this,
        [this] {
            const DataWindow& dw = *this->field.idw_datawindow;
            // The record is compared, not the old row number: the calendar stays when its record
            // and the current row have moved together. One that has already left is no longer open
            // and isn't closed twice.
            if (open == this && (dw.GetRow() < 1 || dw.rowOf(record) != dw.GetRow()))
                leave();
        },
        Qt::QueuedConnection);
    // Clicks on other widgets are seen just through the application.
    qApp->installEventFilter(this);
    BringToTop();
    show();
    setFocus();
}

void uo_comctl_month_fordw::pick(const QDate& day) {
    DataWindow& dw = *field.idw_datawindow;
    // 14:30 stays 14:30 on the new day; an empty field gets the default Time.
    const Time time = field.ld_datetime.isNull() ? Time() : Time(field.ld_datetime);
    // As if typed, in place of what was being typed there: its window wants to hear of it.
    if (dw.GetColumnName() == field.ls_colname.text() || dw.SetColumn(field.ls_colname) == 1)
        dw.choose((field.bl_isdate ? String(Date(day)) : String(DateTime(Date(day), time))).text());
    leave();
}

void uo_comctl_month_fordw::leave() {
    qApp->removeEventFilter(this);
    if (open == this)
        open = nullptr;
    // Asked before hide(), which would itself take the focus away.
    if (isAncestorOf(QApplication::focusWidget()) || hasFocus()) // else a click has given it on
        field.idw_datawindow->SetFocus();
    hide();
    Script::destroy(this); // a day that was picked may still be telling of itself
}

bool uo_comctl_month_fordw::eventFilter(QObject* receiver, QEvent* event) {
    // Qt sends a press to window objects too, so those are passed over. The click isn't swallowed
    // and still reaches its target.
    if (event->type() == QEvent::MouseButtonPress && receiver->isWidgetType() &&
        !rect().contains(mapFromGlobal(static_cast<QMouseEvent*>(event)->globalPosition().toPoint())))
        leave();
    return false;
}

#pragma once

#include "groundwork/dates/monthview.h"
#include "runtime/view/datawindow.h"

#include <QPointer>

class Window;

// Which field a calendar serves.
struct nvo_month_dw {
    Window* iw_parent = nullptr;
    DataWindow* idw_datawindow = nullptr;
    String ls_colname;
    Date ld_date = Null;
    DateTime ld_datetime = Null;
    bool bl_isdate = false; // or a column with a time of day, which is kept
};

// The calendar under a date field: the day picked goes into the current row. One is open at a time; it
// closes on Esc, on a click elsewhere and when its record is left.
class uo_comctl_month_fordw : public MonthView, public Control {
    Q_OBJECT

public:
    static constexpr int designWidth = 823;
    static constexpr int designHeight = 664;

    // Opens one under the current field when that holds a date. Its result is the answer to the field's
    // drop-down notification:
    //   dw_1.dropdown += [this] { return uo_comctl_month_fordw::drop(dw_1); };
    static long drop(DataWindow& dw);

    uo_comctl_month_fordw(const nvo_month_dw& field, int x, int y);
    static uo_comctl_month_fordw* current(); // the open one, or null

protected:
    bool eventFilter(QObject* receiver, QEvent* event) override;

private:
    void pick(const QDate& day);
    void leave();

    nvo_month_dw field;
    Record record;
};

#pragma once

#include "runtime/window/controls.h"
#include "workshop/framework/win_help_base.h"

// A month to choose a date from. Enter and a double-click on a day put the date into the field; Page Up and
// Down turn to another month, with Ctrl to another year.
class win_help_date : public win_help_base {
    Q_OBJECT

public:
    win_help_date();

    Spinner vsb_1{this, {722, 20, 73, 64}}; // steps the year
    DataWindow dw_1{this, "dw_public_date", {9, 112, 795, 536}};
    DropDownListBox ddlb_1{
        this,
        {"一月", "二月", "三月", "四月", "五月", "六月", "七月", "八月", "九月", "十月", "十一月", "十二月"},
        {9, 12, 338, 80}};
    EditMask em_1{this, "####", {466, 12, 338, 80}};

    void setday(const String& name); // the day cell that is highlighted
    void drawall();

public slots:
    void open() override;
    void close() override;

protected:
    void mouseDoubleClickEvent(QMouseEvent*) override { Close(*this); }

private:
    void go(const QDate& day);
    void choose(int day); // of the month on view, or the nearest there is
    void commit();
    long press(long key, long flags);

    QDate shown; // the month on view and the day highlighted in it
    bool isChosen = false;
    String cur_name; // the cell of that day
};

#pragma once

#include "runtime/window/control.h"

#include <QPointer>

class QCheckBox;
class DateField;
class MonthView;

// What a date field holds.
class nvo_comctl_datetime {
public:
    DateTime of_getdatetime() const { return held; } // null: no date

private:
    friend class uo_comctl_datetime;
    DateTime held = Null;
};

// A date field, typed or picked from a calendar. It starts with today.
class uo_comctl_datetime : public QWidget, public Control {
    Q_OBJECT

public:
    enum Style { ShowNone = 2, LongFormat = 4 };

    uo_comctl_datetime(QWidget* parent, const QRect& place);
    uo_comctl_datetime(QWidget* parent, QPoint corner) : uo_comctl_datetime(parent, {corner, QSize(480, 88)}) {}
    using Control::window;

    void style(long bits); // ShowNone: a box that takes the date away
    void of_getobject(nvo_comctl_datetime& holder) const;
    Date date() const; // null: none. While something else stands there, the script that asks ends with an objection
    void date(const Date& date);
    bool isOutdated() const; // it was set to today, which is another day by now

    Event<> changed;

protected:
    bool keepsKey(long code) const override; // while the calendar is open; Enter, when no date stands there
    void left() override;
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override; // the arrow
    void keyPressEvent(QKeyEvent* event) override;     // F4 and Alt+Down; Enter leads on to the last day of a period
    bool eventFilter(QObject* receiver, QEvent* event) override;

private:
    void openCalendar();
    uo_comctl_datetime* nextDay() const; // where Tab leads; null: to something else

    QCheckBox* box;
    DateField* field;
    QPointer<MonthView> month; // while it is open
};

// The date of a field as yyyy-mm-dd, 1900-01-01 when it holds none.
String gf_getdate(const uo_comctl_datetime& field);

#pragma once

#include "groundwork/grids/datawin_apply.h"

#include <QPointer>

class FilterNotice;
class Search;

// Rows that the user wants to see alone: named to him, and as a condition.
struct Limit {
    QString words;
    QString condition;            // an expression for the rows, SQL for reading
    std::vector<Any> values = {}; // :value_1, :value_2 … in the SQL; :current is the current record's key
    bool isHabit = false;         // the list opens so; whoever looks for something looks in everything
};

// A grid or form with the house's own switches.
class datawin_base : public datawin_apply {
    Q_OBJECT

public:
    datawin_base(QWidget* parent, const QString& dataObject, const QRect& place);

    void dwinit();                           // after another object was set
    void set_edit_protect(bool protect);     // false: as the object itself allows
    void set_can_be_selected(bool select);   // the current row is always the selected one
    void set_sort_by_doubleclick(bool sort); // on a heading; again: descending
    void set_red_blue();                     // red text where column hzcxbj isn't 0
    long how_retrieve();                     // as its query object left it; asks when rows are changed
    // For a command on the current row; false: there is none, and the user was asked to choose it. An empty list has
    // none to choose: it says this instead, or nothing.
    bool requireRow(const QString& whenEmpty = "");

    // What the user leaves out. A line below the grid, or beside the fields of a form, names it all, and 显示全部 there
    // brings it back; what the window leaves out itself, by its own filter or SELECT, stays and isn't named. No
    // condition: nothing is left out.
    bool limitRows(const Limit& limit);                              // at once; false: it can't be used
    QString limitOfRows() const;                                     // its condition
    void limitReading(const Limit& limit, const Limit& always = {}); // from the next reading on; `always` outlasts it
    void showAll();
    void lookInEverything();                   // reads what the habit leaves out, or may be old
    void takeLimit(const datawin_base& other); // of the rows that both show
    void showLimitsOf(datawin_base& list);     // which it shares its rows with, and lifts them there
    bool isLimitedByHabit() const { return reading.isInForce(select().text()) && reading.limit.isHabit; }

    // What was asked for, each with its label; an empty one asks for nothing. Said when the answer is read.
    void askedFor(const std::vector<std::pair<QString, String>>& conditions);
    QString coverage() const; // in words, what the user leaves out included; "": nobody asked for anything

    // How the list stands, for whoever opens a search over it: cancelled, it comes back there.
    struct Standing;
    std::shared_ptr<const Standing> standing() const;
    using datawin_apply::comeBack;
    void comeBack(const Standing& before);
    Search* search = nullptr; // the one under way

    // In a row or its heading, with either button; "": none yet
    const QString& clickedColumn() const { return clickedLast; }

    Event<long, long>& dwnkey = keydown;           // key, flags
    Event<> limited;                               // other rows are left out
    Event<> rowpicked;                             // a double-click on a row, but for a check box, which it only ticks
    Event<long, DwObject, String> postmodify_user; // row, column, value: after the user changed it

protected:
    void openLookup(); // finds rows of this grid, no longer those of another
    void sortByHeading(const DwObject& heading);
    void itemStored(long row, const DwObject& column, const String& data) override;
    void changed(Change change, long row) override;
    bool staysOnRecord() const override { return true; }
    void resizeEvent(QResizeEvent* event) override;

private:
    // Of the window and of its user, put together
    struct Limited {
        QString own, both;
        Limit limit, always;
        bool isInForce(const QString& now) const { return !limit.words.isEmpty() && now == both; }
        const QString& ownOf(const QString& now) const { return now == both ? own : now; }
    };
    void selectOnly(long row);
    void noteColumn(const DwObject& object);
    bool isTickable(long row, const QString& field) const;
    QString limits() const; // in words
    void showNotice();
    void placeNotice();
    bool isForm() const;

    Limited rows, reading;
    QPointer<datawin_base> limitedList; // whose limits are named here
    QPointer<FilterNotice> notice;
    QString noticed; // what it tells
    std::optional<QString> asked;
    QString clickedLast; // column, by its name

    bool selects = false;
    bool sortsByDoubleClick = false;
};

struct datawin_base::Standing {
    std::shared_ptr<const Arrangement> arrangement;
    QString select;
    Limited rows, reading;
};

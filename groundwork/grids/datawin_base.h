#pragma once

#include "groundwork/grids/datawin_apply.h"

#include <QPointer>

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
    // The user has left out rows, by the present filter and SELECT: a line below the grid says so until one of
    // them changes. `showAll` takes it back. No text: nothing is left out.
    void tellFiltered(const String& conditions, const std::function<void()>& showAll);

    Event<long, long>& dwnkey = keydown;           // key, flags
    Event<long, DwObject, String> postmodify_user; // row, column, value: after the user changed it

protected:
    void openLookup(); // finds rows of this grid, no longer those of another
    void sortByHeading(const DwObject& heading);
    void itemStored(long row, const DwObject& column, const String& data) override;
    void changed(Change change, long row) override;
    bool staysOnRecord() const override { return true; }
    void resizeEvent(QResizeEvent* event) override;

private:
    void selectOnly(long row);
    QString restriction() const; // filter and SELECT

    QPointer<QWidget> notice;
    QString noticed; // the restriction it tells of

    bool selects = false;
    bool sortsByDoubleClick = false;
};

#pragma once

#include "common/structures.h"
#include "groundwork/grids/datawin_base.h"

class QMenu;

// The DataWindow control that windows use for grids and forms. Its own scripts run before theirs.
class u_dw : public datawin_base {
    Q_OBJECT

public:
    u_dw(QWidget* parent, const QString& dataObject, const QRect& place);

    // Colours of the rows, such as "RGB(255,243,228)".
    void set_white_yellow(const String& first, const String& second);
    void of_set_sortbycolumn(bool sort); // a click on a heading sorts; again: descending

    // Entries of the grid's menu.
    void of_setfilter(bool offered);
    void of_setsort(bool offered);
    void of_setfind(bool offered);
    void addTools(QMenu& menu); // those entries, for another menu
    bool hasTools() const { return offersFilter || offersSort || offersFind; }
    void lookUp();                         // opens the search, where the menu has it
    void searched() { isSearched = true; } // a reading without a row has found nothing that fits, and says so

    void sayWhenEmpty(const QString& text) { whenEmpty = text; } // that nothing was read, for no condition's sake

    void of_setrowselect(bool select);      // each click selects the row or gives it free
    void of_setdropdownsearch(bool search); // typing highlights the first entry that begins so

    // For each value the user has changed, before it is stored; 1 refuses it.
    Event<long, DwObject, String> itemchanged_user;
    Event<st_position_for_help_window> popup_help_window; // help for the field was asked for

protected:
    void paintEvent(QPaintEvent* event) override;
    long itemChanging(long row, const DwObject& column, const String& data) override;

private:
    void showMenu(bool onField);
    void offer(QMenu& menu, const QString& caption, const std::function<void()>& script);
    long helpField();
    bool isField(bool (*type)(Any::Type)) const; // the current one takes typing, of values of this type
    bool fitsNothing() const;                    // what is looked for
    void highlightEntry(const DwObject& column, const String& typed);

    QString whenEmpty;
    bool sortsByClick = false;
    bool offersFilter = false;
    bool offersSort = false;
    bool offersFind = false;
    bool isSearched = false;
    bool togglesRows = false;
    bool searchesLists = false;
};

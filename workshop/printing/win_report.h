#pragma once

#include "common/structures.h"
#include "groundwork/grids/datawin_control.h"
#include "groundwork/grids/partcolumns.h"
#include "runtime/window/window.h"

// The frame of the print windows, opened with a str_print: the document as it will be printed, over the whole
// screen, under a panel that zooms, pages and prints. Each window brings the document in its own way.
class win_report : public Window {
    Q_OBJECT

public:
    explicit win_report(const QString& panel);

    datawin_control dw_contral;
    DataWindow dw_report{this, "", {0, 284, 3653, 2024}};

public slots:
    void open() override;
    void resize(long type, long width, long height) override;

protected:
    virtual void load() = 0;
    virtual void refresh() {}
    virtual long pressKey(long code); // Enter prints, Esc closes; 1: the key has done its work
    // After the user changed the panel; what `dw_report` shows may be another layout now.
    virtual void ue_panelchanged(const String& column, const String& data);

    bool showLayout(const String& name); // false, and the former one stays, when there is none of this name
    void preview();
    void retrieveByBoth(); // by retrieve1 and retrieve3, dates as such
    void print();
    void tellDatabaseError();

    str_print istr_print;

private:
    void press(const String& button);
    void zoom();
    void turnTo(int page);
    void showPageCount();
};

#pragma once

#include "groundwork/structures.h"
#include "groundwork/toolbar/kvt_vo_toolbar.h"
#include "runtime/print/preview.h"
#include "runtime/window/statictext.h"
#include "runtime/window/window.h"

// Shows how the rows of a DataWindow print, under up to three titles, and prints them. It works on a
// layout of its own, so the grid on screen stays as it is.
class w_printtool : public Window {
    Q_OBJECT

public:
    w_printtool();

    kvt_vo_toolbar dw_button{this, {0, 0, 5440, 192}};
    StaticText st_pages{this, "", {5040, 60, 360, 72}};
    DataWindow dw_report{this, "", {0, 192, 5440, 2208}};

public slots:
    void open() override;
    void resize(long type, long width, long height) override;
    void key(long code, long flags) override;
    void ue_print();
    void ue_setup();
    void ue_export() { dw_report.SaveAs(); }
    void ue_larger() { zoom(5, 4); }
    void ue_smaller() { zoom(4, 5); }
    void ue_first() { existing(Preview::of(dw_report)).showPage(1); }
    void ue_prior() { dw_report.ScrollPriorPage(); }
    void ue_next() { dw_report.ScrollNextPage(); }
    void ue_last() { existing(Preview::of(dw_report)).showPage(INT_MAX); }
    void ue_close() { Close(*this); }

private:
    void zoom(int times, int over);
    void countPages();
    void addTitles(const str_printtool& print);
};

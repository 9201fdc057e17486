#pragma once

#include "common/structures.h"
#include "groundwork/grids/u_dw.h"
#include "groundwork/grids/u_splitbar.h"
#include "groundwork/toolbar/kvt_vo_toolbar.h"
#include "runtime/datawindow/posting.h"
#include "runtime/window/window.h"

// A document with its lines: headers in dw_1, the lines of the current one in dw_2. Function keys raise the
// commands from every control. Another document shows only once the changes of this one are saved or given up.
class w_jh_class : public Window {
    Q_OBJECT

public:
    w_jh_class();

    kvt_vo_toolbar dw_button{this, {0, 0, 3602, 192}};
    u_dw dw_1{this, "", {14, 208, 3557, 248}};
    u_dw dw_2{this, "", {14, 472, 3557, 708}};
    u_splitbar st_1111{this, {14, 1180, 3625, 32}};
    u_dw dw_3{this, "", {0, 0, 0, 0}};
    u_dw dw_4{this, "", {0, 0, 0, 0}};
    u_dw dw_5{this, "", {0, 0, 0, 0}};
    u_dw dw_time{this, "d_databasetime", {0, 0, 0, 0}};

    String is_yw_code;         // key of the document being started
    DataWindow* idw = nullptr; // that the find works on
    str_query istr_query;
    str_print istr_print;
    int ii_win = 3; // the area in use: 1 headers, 2 lines, 3 neither

public slots:
    void open() override;
    long closequery() override;
    void resize(long, long width, long) override { dw_button.of_resize(int(width), dw_button.Height()); }
    void key(long code, long flags) override;
    virtual void ue_open();
    virtual void ue_find(); // prepares, then lets the user locate a document
    virtual void ue_prefind() {}
    virtual void ue_refresh();
    virtual void ue_retrievedw1(); // the documents as stored now; the current one stays
    virtual void ue_import() { dw_1.popup_help_window({}); }
    virtual void ue_gettime() {}
    virtual void ue_f_insert(bool /*abswitch*/) {}
    virtual long ue_insertdw1() { return dw_1.InsertRow(0); }
    virtual void ue_insertdw2(bool abswitch); // to the empty line below the others, no change yet
    virtual long ue_save(long /*abswitch*/) { return 1; }
    virtual void ue_presave(); // the lines get the number of their document
    virtual void ue_sum();     // and the document its total
    virtual void ue_aftersave() {}
    virtual void ue_delete() { ue_deletedw1(); }
    virtual void ue_deletedw1(); // the document with its lines
    void ue_removeline();        // the current line; only a stored one needs the right to delete
    virtual void ue_deletedw2(); // the current line; saved at once, unless something else waits to be saved
    virtual void ue_print() {}
    virtual void ue_close() { Close(*this); }

protected:
    static inline const Date firstDay{1901, 1, 1}, lastDay{2050, 1, 1}; // of the documents

    bool isStored() const { return !dw_1.isNewRow(dw_1.GetRow()); } // the current document
    bool isChanged() const { return dw_1.hasChanges() || dw_2.hasChanges(); }
    virtual QString documentName() const { return "这张单据"; }
    virtual void requireDeletable(Posting&) {} // inside the posting that deletes the current document
    virtual void readStored() {}               // the current document, under what isn't saved yet
    bool awaitLine();                          // an empty one below the others; false: it was there, or can't be
    bool beginLine();                          // the same, and the keys go there
    bool goOn(u_dw& dw);                       // Enter: field by field, from the header to the lines

private:
    void backToStored();  // from a new document to the one shown before
    long leaveDocument(); // 1: the user stays with his changes
};

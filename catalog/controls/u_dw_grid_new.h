#pragma once

#include "catalog/controls/u_ncs_dwsrv_linkage.h"
#include "catalog/controls/u_vcs_microhelp.h"
#include "groundwork/grids/datawin_base.h"
#include "groundwork/grids/u_ncs_dddwlinkage.h"
#include "groundwork/grids/u_ncs_dwserver.h"
#include "groundwork/grids/u_ncs_menuenattrib.h"

// A grid that edits, saves, prints and exports its rows by itself. It starts read-only and striped, shows changed
// rows in red, and can follow other grids and lead them.
class u_dw_grid_new : public datawin_base {
    Q_OBJECT

public:
    u_dw_grid_new(QWidget* parent, const QString& dataObject, const QRect& place);

    void setDataObject(const QString& name) override; // as fresh as a new grid
    long retrieve(const std::vector<Any>& arguments) override;

    u_ncs_dwserver iuo_dwsvr;
    u_ncs_menuenattrib iuo_menuenable;
    std::unique_ptr<u_ncs_dwsrv_linkage> inv_linkage;
    std::unique_ptr<u_ncs_dddwlinkage> inv_dddwlinkage;

    Event<>& ue_keyenter = keyenter;
    Event<long, long>& ue_keydown = keydown;
    Event<long, long, long> ue_lbuttondown; // buttons held, x, y
    Event<long, long, long> ue_lbuttonup;
    Event<long, long, long> ue_mousemove;

    // Services: 1 switched, 0 it was so already, -1 null
    int uf_setlinkage(Boolean on);
    int uf_setdddwlinkage(Boolean on);

    int uf_setrowselectstyle(const String& style); // none, multi, radio or single; another: -1
    int uf_shift_highlight(long clicked);
    void uf_setkeyscroll(bool locked) { ib_keystatus = locked; } // the user can't leave the current row
    void uf_setdragdrop(bool drag) { ib_drag = drag; }
    void uf_setselectcode(bool select) { ib_selectcode = select; } // by a double-click, see iuo_dwsvr
    void uf_setmessagebox(bool shown) { ib_messagebox = shown; }   // when saving fails
    void uf_setmicrohelp(u_vcs_microhelp* strip) { iuo_microhelp = strip; }
    void uf_setdwshowstylestatus(bool striped) { ib_style = striped; } // of objects set from now on
    void uf_setdwshowstyle();
    // For descendants, which may read them
    void uf_setenterstatus(bool enter) { ib_enter = enter; }
    void uf_setenterstatus(bool enter, bool insertAtEnd);
    void uf_setmenu(bool offered) { ib_menu = offered; }
    void uf_setmenu(const String& item, bool enabled) { iuo_menuenable.uf_setmenuenabled(item, enabled); }

    int uf_getparentwindow(Window*& parent) const;
    String uf_getlastcolumnname() const; // in tab order

public slots:
    virtual void ue_constructor_after(); // an object was set

    virtual void ue_modify(); // the rows can be edited from now on
    virtual int ue_insert(long row);
    virtual int ue_afterinsert(long row);
    virtual int ue_delete(long row);
    virtual int ue_deletebefore(long) { return 1; } // anything else refuses
    virtual int ue_retrieve();
    virtual void ue_rowchanged();

    virtual int ue_save(); // 0 saved
    virtual int ue_update(bool accept, bool resetFlags);
    virtual int ue_update_before();
    virtual int ue_closequery() { return hasChanges() ? -1 : 1; }
    virtual void ue_itemerrormsg(const String& message);

    virtual void ue_print();
    virtual void ue_saveas() { SaveAs(); }
    virtual void ue_saveashtml();
    virtual int ue_import();
    virtual void ue_filter();
    virtual void ue_search() { openLookup(); }

    virtual void ue_firstpage();
    virtual void ue_priorpage() { ScrollPriorPage(); }
    virtual void ue_nextpage() { ScrollNextPage(); }
    virtual void ue_lastpage();

    virtual void ue_microhelp();

    // Empty here
    virtual void ue_add() {}
    virtual void ue_copy() {}
    virtual long ue_find() { return 0; }
    virtual void ue_lastrowenter() {}
    virtual void ue_paste() {}
    virtual void ue_printpreview() {}
    virtual void ue_printsetup() {}
    virtual void ue_query() {}
    virtual long ue_replace() { return 0; }
    virtual void ue_selectall() {}
    virtual void ue_sort() {}

protected:
    long itemChanging(long row, const DwObject& column, const String& data) override;
    void showError(const QString& caption, const QString& text) override;

    bool ib_enter = true;
    bool ib_enterlastinsert = false;
    bool ib_menu = true;

private:
    bool isLocked(long row) const { return ib_keystatus && row != GetRow(); }
    bool holdsRow() const { return inv_linkage && inv_linkage->holdsRow(); }
    bool wouldLoseMasters() const;
    bool isKept(long row, const QString& column = "") const; // by new details, which the user is told
    long click(long row);
    long doubleClick(long row, const DwObject& object);
    long key(long code, long flags) const;
    void selectOnly(long row);
    QString edgeColumn(bool last) const;

    QPointer<u_vcs_microhelp> iuo_microhelp;
    String is_selectstyle = "none";
    long il_lastclickedrow = 0; // where a range begins
    bool ib_lbtdown = false;
    bool ib_drag = false;
    bool ib_style = true;
    bool ib_keystatus = false;
    bool ib_messagebox = true;
    bool ib_selectcode = false;
    bool isChoosing = false;    // a click decides what is selected
    QString* failure = nullptr; // while saving: told after the rollback
};

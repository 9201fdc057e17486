#pragma once

#include "groundwork/grids/u_ncs_linkageattrib.h"
#include "runtime/values/values.h"

#include <QPointer>
#include <functional>
#include <vector>

class u_dw_grid_new;
class u_transaction;

// Links a grid to its master and its details: they follow the master's current row, and a chain of them is saved
// in order. Answers are 1 done, 0 nothing to do, -1 refused or failed, unless said otherwise.
class u_ncs_dwsrv_linkage {
public:
    using Grids = std::vector<QPointer<u_dw_grid_new>>;
    enum Style { Filter = 1, Retrieve, Scroll }; // how a detail follows

    explicit u_ncs_dwsrv_linkage(u_dw_grid_new& grid) : idw_requestor(&grid) {}

    // The chain. A grid has one master at most, and none below itself; one that is gone leaves an empty place.
    void uf_setrequestor(u_dw_grid_new& grid) { idw_requestor = &grid; }
    int uf_linkto(u_dw_grid_new* master, const String& description = "");
    int uf_linkdetail(u_dw_grid_new* detail, const String& description = "");
    int uf_unlink(); // and all below
    int uf_unlinkdetail(const u_dw_grid_new* detail);
    bool uf_isroot() const { return !idw_master; }
    bool uf_islinked() const;
    int uf_findroot(u_dw_grid_new*& root) const;
    int uf_getdetails(Grids& details) const; // their number, with empty places
    int uf_getdetails(Grids& details, QStringList& descriptions) const;

    // What matches: columns of the master and of this grid, for details that retrieve in the order of their arguments
    int uf_setarguments(const String& master, const String& detail);
    int uf_getarguments(u_ncs_linkageattrib& arguments) const;
    int uf_resetarguments();
    int uf_setkeycols(const String& column);
    int uf_setkeyvalues(long row);                            // from the master's current row
    String uf_getvalue(long row, const String& column) const; // of the master, as it stands in an expression
    int uf_setusecollinks(int style);                         // here and in all masters; 0 when done
    int uf_getusecollinks() const { return ii_collinkuse; }

    // All grids from here on
    int uf_settransobject(u_transaction& transaction);
    int uf_triggerevent(const String& event); // the lowest answer, -2 refused
    int uf_retrieve();
    int uf_reset();
    int uf_accepttext(bool focusOnError = false);
    int uf_validation();
    int uf_getupdatespending(); // 1 unsaved changes, 0 none
    int uf_resetupdate();
    int uf_createupdatesequence(Grids& sequence); // each grid before its details

    // Each grid commits by itself. What was saved before one fails isn't sent again.
    int uf_update(Boolean accept = true, Boolean resetFlags = true);
    int uf_updatetopdown();
    int uf_updatebottomup();
    int uf_setupdatebottomup(Boolean bottomUp);
    bool uf_getupdatebottomup() const { return ib_updatebottomup; }

    // The details follow
    int ue_rowfocuschanged(long row = 0);
    int ue_insertrow(long row); // with its master's key, if they match by any; refused while that has none
    int ue_deleterow(long) { return ue_rowfocuschanged(); }
    int uf_refresh(long row); // of the master
    int uf_filterdetails(long row);
    int uf_retrievedetails(long row);
    int uf_scrolldetails(long row);
    bool holdsRow(); // another row would take unsaved changes from a detail
    // New details belong to the master's row by its key. `column`: only where it is part of that; "": anyway
    bool hasNewDetails(long row, const QString& column = "") const;
    void keepFilter(); // after the user has filtered: within the master's row

private:
    // Until one doesn't answer 1, which then is the answer.
    int eachDetail(const std::function<int(u_ncs_dwsrv_linkage&)>& step) const;
    int save(bool bottomUp);
    String condition(long row) const;
    bool hasNewRowsOf(long row) const;
    bool isFilteredBy(const String& condition) const;

    u_dw_grid_new* idw_requestor;
    QPointer<u_dw_grid_new> idw_master;
    Grids idw_details;
    QStringList is_details; // their descriptions
    QStringList is_keycols; // by which details have linked
    u_ncs_linkageattrib inv_linkargs;
    int ii_collinkuse = Filter;
    long il_priorrow = 0; // at which all details followed
    bool ib_updatebottomup = false;
};

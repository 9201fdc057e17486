#pragma once

#include "catalog/controls/categorytree.h"
#include "catalog/controls/sidebyside.h"
#include "groundwork/grids/n_cst_tvdwspliter.h"
#include "groundwork/grids/u_dw.h"
#include "groundwork/toolbar/w_toolbar.h"

// A tree of categories beside what belongs to the chosen one.
class w_tree_window : public w_toolbar {
    Q_OBJECT

public:
    w_tree_window(const String& title, const QString& object);

    CategoryTree tv_1{this, {9, 196, 713, 1492}};
    n_cst_tvdwspliter st_1{this, {718, 196, 18, 1492}};
    u_dw dw_1;

public slots:
    void open() override;
    void resize(long type, long width, long height) override;
    void ue_close() override { Close(*this); }
    void ue_sort() override { dw_1.TriggerEvent("pfc_sortdlg"); }
    void ue_query() override { dw_1.TriggerEvent("pfc_filterdlg"); }
    virtual void ue_tv_list(); // opens the chosen branch
    virtual void ue_daochu();
    void ue_set_dwcolumn();

protected:
    void exportRows(DataWindow& rows);
    virtual bool showCategory() = 0; // another one was chosen; false: the one before stays

private:
    SideBySide sides{tv_1, st_1, dw_1};
};

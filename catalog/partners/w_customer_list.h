#pragma once

#include "catalog/controls/categorytree.h"
#include "catalog/controls/sidebyside.h"
#include "catalog/partners/w_partner_list.h"
#include "groundwork/grids/n_cst_tvdwspliter.h"

// Customers beside the tree of their areas. The chosen area selects the rows; a customer dropped on another one
// moves there.
class w_customer_list : public w_partner_list {
    Q_OBJECT

public:
    explicit w_customer_list(const PartnerList& list);

    CategoryTree tv_1{this, {9, 196, 713, 1420}};
    n_cst_tvdwspliter st_1{this, {718, 196, 18, 1420}};
    long l_tvi_handle = 0; // the chosen area
    String s_clientid;     // the customer being dragged

public slots:
    void open() override;
    void activate() override;
    void resize(long type, long width, long height) override;
    void ue_add() override;

private:
    void readAreas();
    void letRowsBeDragged();
    void showArea(long handle);
    void moveCustomer(long handle);

    SideBySide sides{tv_1, st_1, dw_main};
    std::optional<QPoint> pressed; // where a drag may begin
};

#pragma once

#include "catalog/partners/w_partner_list.h"

// Suppliers. What can wait to be saved here are rows that a script has deleted.
class w_supplier_list : public w_partner_list {
    Q_OBJECT

public:
    using w_partner_list::w_partner_list;

public slots:
    void ue_save();

private:
    bool mayBeDeleted(); // all those that wait for it; else the user is told
};

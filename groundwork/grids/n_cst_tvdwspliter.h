#pragma once

#include "groundwork/grids/u_splitbar.h"

// The bar between a tree and the DataWindow beside it.
class n_cst_tvdwspliter : public u_splitbar {
    Q_OBJECT

public:
    using u_splitbar::u_splitbar;

    void of_setleftright(Control& left, Control& right) {
        of_register(left, Left);
        of_register(right, Right);
    }
};

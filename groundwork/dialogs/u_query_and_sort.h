#pragma once

#include "groundwork/grids/datawin_base.h"

// The conditions under which a grid is retrieved, as its user edits them.
class u_query_and_sort {
public:
    DataStore dt_query{"d_query_field"};                // the fields that may be asked for
    DataStore dt_query_condition{"dw_query_condition"}; // one condition a row
    datawin_base* dw = nullptr;

    void offer(datawin_base& grid); // all columns that it shows may be asked for; no conditions
    void set_sql();                 // the grid retrieves under the conditions from now on, and says so

private:
    Limit conditions(bool ofSystemOnly);
};

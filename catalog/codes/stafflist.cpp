/*
 * Shows a single grid and fills it once on opening; open() has to connect it to sqlca first, or
 * Retrieve() would have no database to read from.
 */
#include "groundwork/grids/u_dw_base.h"
#include "runtime/window/window.h"

// The repair staff alone, without a toolbar.
class w_basic_car_repair_renyuan_info_test : public Window {
public:
    w_basic_car_repair_renyuan_info_test() {
        Title("Untitled");
        Resize(2533, 1408);
    }

    u_dw_base dw_main{this, "dw_basic_repair_renyuan_info_list3", {0, 0, 2469, 1276}};

    void open() override {
        dw_main.SetTransObject(sqlca);
        dw_main.Retrieve();
    }
};
static const WindowClass<w_basic_car_repair_renyuan_info_test> window("w_basic_car_repair_renyuan_info_test");

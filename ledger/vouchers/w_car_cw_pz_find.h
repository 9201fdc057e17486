#pragma once

#include "groundwork/documents/w_report_class.h"

// Lists the lines of the vouchers of some days, narrowed by parts of the voucher's number and the subject's code.
class w_car_cw_pz_find : public w_report_class {
    Q_OBJECT

public:
    w_car_cw_pz_find();

    StaticText st_3{this, "单号", {1600, 240, 200, 64}};
    SingleLineEdit sle_1{this, "", {1820, 228, 600, 88}};
    StaticText st_4{this, "会计科目", {2450, 240, 300, 64}};
    SingleLineEdit sle_2{this, "", {2770, 228, 600, 88}};

public slots:
    void ue_printview();

private:
    void retrieve();
};

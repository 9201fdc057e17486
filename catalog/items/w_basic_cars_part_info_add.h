#pragma once

#include "groundwork/cards/w_base_parent_input.h"

// The card of a part. Its code is typed, and stays.
class w_basic_cars_part_info_add : public w_base_parent_input {
    Q_OBJECT

public:
    w_basic_cars_part_info_add();

    StaticText st_1{this, "说明：系统根据配件编码，名称和规格来确定产品。", {41, 1268, 1400, 64}};

public slots:
    long ue_check_save() override;

private:
    void begin(const String& title);
    void choosePicture(long row);
};

#pragma once

#include "groundwork/w_base_template.h"

// A list whose records are changed on cards only. It reads when it opens.
class w_base_template_basic_list : public w_base_template {
    Q_OBJECT

public:
    w_base_template_basic_list() {
        dw_toolbar.of_add("wtb_add.bmp", "新增", "ue_add", "新增记录");
        dw_toolbar.of_add("wtb_edit.bmp", "修改", "ue_modify", "修改当前记录");
        dw_toolbar.of_add("wtb_print.bmp", "打印", "ue_print", "打印列表");
    }

    str_bw_open is_update; // for the card

public slots:
    void open() override {
        dw_main.SetTransObject(sqlca);
        dw_main.set_edit_protect(true);
        dw_main.Retrieve();
    }
    virtual void ue_modify() {}
    virtual void ue_print() {}
};

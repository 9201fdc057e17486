#pragma once

#include "groundwork/lists/w_base_template.h"

// A list beside a tree. Its rows are read by the descendant and changed only on cards.
class w_base_template_basic3 : public w_base_template {
    Q_OBJECT

public:
    w_base_template_basic3() : w_base_template_basic3(false) {}

    struct ::str_bw_open str_bw_open; // for the card

public slots:
    void open() override {
        dw_main.SetTransObject(sqlca);
        dw_main.set_edit_protect(true);
    }
    virtual void ue_modify() {}

protected:
    explicit w_base_template_basic3(bool deletes) {
        dw_toolbar.of_add("增加", "ue_add", "增加");
        dw_toolbar.of_add("修改", "ue_modify", "修改当前行");
        if (deletes)
            dw_toolbar.of_add("删除", "ue_del", "删除当前行");
        dw_toolbar.of_add();
        dw_toolbar.of_add("关闭", "ue_close", "关闭");
    }
};

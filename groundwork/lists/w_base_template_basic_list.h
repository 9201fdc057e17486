/*
 * Shows a list that can't be edited in the grid, and offers sorting, filtering, searching and a
 * reading of all rows. Opening the window sets up the grid before it reads for the first time.
 * Buttons and menu entries name their events, and a descendant supplies those that are empty or
 * absent here.
 */
#pragma once

#include "groundwork/lists/w_base_template.h"
#include "runtime/window/keyboard.h"
#include "runtime/window/popupmenu.h"

// A list whose records are changed on cards only. It reads when it opens.
class w_base_template_basic_list : public w_base_template {
    Q_OBJECT

public:
    w_base_template_basic_list() {
        dw_toolbar.of_add("新增", "ue_add", "新增记录");
        dw_toolbar.of_add("修改", "ue_modify", "修改当前记录");
        dw_toolbar.of_add("打印", "ue_print", "打印列表");
        dw_toolbar.of_add("过滤", "ue_filter", "只显示一部分记录");
        dw_toolbar.of_add("刷新", "ue_retrieve", "显示全部记录 (F5)");
    }

    str_bw_open is_update; // for the card

public slots:
    void open() override {
        // Descendants without ue_search_all_add have no filter events to offer, so the button is
        // hidden.
        dw_toolbar.of_setproperty("过滤", "visible", hasEvent("ue_search_all_add"));
        dw_main.SetTransObject(sqlca);
        // The grid's settings are made before the reading, so the rows appear with them in place.
        dw_main.set_edit_protect(true);
        dw_main.of_set_sortbycolumn(true);
        dw_main.of_setfilter(true);
        dw_main.of_setfind(true);
        dw_main.Retrieve();
        dw_main.SetFocus();
    }
    // F5 does the same as the button for reading anew; other keys are left alone.
    void key(long code, long) override {
        if (code == Keyboard::F5)
            ue_retrieve();
    }
    void ue_retrieve() {
        // The limit is lifted first, since otherwise the reading would bring back only the part
        // chosen before.
        dw_main.limitRows({});
        dw_main.Retrieve();
    }
    void ue_filter() { // for a list that has these events
        PopupMenu menu(*this);
        menu.add("全部", "ue_search_all_add");
        menu.add("未审核", "ue_search_uncheck");
        menu.add("已审核", "ue_search_check");
        menu.add("今天", "ue_search_today_add");
        dw_toolbar.showBelow(4, menu);
    }
    virtual void ue_modify() {}
    virtual void ue_print() {}
};

#pragma once

#include "groundwork/toolbar/kvt_vo_toolbar.h"
#include "runtime/window/window.h"

// A window with a toolbar and the events that its buttons usually raise, all without effect here.
class w_toolbar : public Window {
    Q_OBJECT

public:
    kvt_vo_toolbar dw_toolbar{this, {0, 0, 3000, 192}};

public slots:
    virtual void ue_add() {}
    virtual void ue_modify() {}
    virtual void ue_del() {}
    virtual void ue_close() {}
    virtual void ue_print() {}
    virtual void ue_save() {}
    virtual void ue_addcomm() {}
    virtual void ue_dellevel() {}
    virtual void ue_sort() {}
    virtual void ue_query() {}
    virtual void ue_insert_row() {} // a card opened from here has closed
    void resize(long, long width, long) override { dw_toolbar.of_resize(int(width), dw_toolbar.Height()); }
};

#pragma once

#include "groundwork/toolbar/kvt_vo_toolbar.h"
#include "runtime/window/window.h"

// A document window: a toolbar and the events that its buttons usually raise, all without effect here.
// Opening raises none of them, and closing is left to the descendant's ue_close.
class w_public_window : public Window {
    Q_OBJECT

public:
    w_public_window() { Title("单据"); }

    kvt_vo_toolbar dw_button{this, {0, 0, 4928, 192}};

public slots:
    virtual void ue_open() {}
    virtual void ue_close() {}
    virtual long ue_save(long /*abswitch*/) { return 1; } // 1 saved, -1 not
    virtual void ue_other() {}
    virtual void ue_find() {}
    virtual void ue_insert() {}
    virtual void ue_delete() {}
    virtual void ue_print() {}
    void resize(long, long width, long) override { dw_button.of_resize(int(width), dw_button.Height()); }
};

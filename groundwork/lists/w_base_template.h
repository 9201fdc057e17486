#pragma once

#include "groundwork/grids/u_dw_base.h"
#include "groundwork/structures.h"
#include "groundwork/toolbar/kvt_vo_toolbar.h"
#include "runtime/window/window.h"

// What all list windows have: a toolbar above a grid that fills the rest.
class w_base_template : public Window {
    Q_OBJECT

public:
    w_base_template();

    kvt_vo_toolbar dw_toolbar{this, {0, 0, 3022, 192}};
    u_dw_base dw_main{this, "", {0, 196, 3022, 1472}};

public slots:
    void activate() override;
    void resize(long type, long width, long height) override;
    virtual void ue_add() {}
    virtual void ue_close() { Close(*this); }
    virtual void ue_insert_row() {} // a card opened from here has closed
};

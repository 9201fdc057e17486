#pragma once

#include "groundwork/toolbar/datawin_toolbar.h"
#include "groundwork/toolbar/u_microhelp.h"
#include "runtime/window/mdiclient.h"
#include "runtime/window/window.h"

// The frame in which sheets are shown, above the status bar.
class win_mdi_base : public Window {
    Q_OBJECT

public:
    win_mdi_base();

    MdiClient mdi_1{this, {0, 0, 3173, 1532}};
    u_microhelp microhelp{this, {0, 1532, 3173, 84}};

public slots:
    void resize(long type, long width, long height) override;
};

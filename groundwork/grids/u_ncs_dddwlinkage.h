#pragma once

#include "runtime/view/datawindow.h"

// Lets drop-down lists of a grid depend on its other columns: the grid raises these events, and who needs
// such a dependence scripts them.
class u_ncs_dddwlinkage {
public:
    void uf_setrequestor(DataWindow& dw) { requestor = &dw; }

    DataWindow* requestor = nullptr;
    Event<long, DwObject, String> ue_itemchanged;
    Event<long> ue_rowfocuschanged;
};

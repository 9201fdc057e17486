#pragma once

#include "groundwork/grids/u_dw.h"

// The grid of list windows.
class u_dw_base : public u_dw {
    Q_OBJECT

public:
    using u_dw::u_dw;

    Event<>& ue_keyenter = keyenter; // before Enter is handled; 1 swallows it
};

#pragma once

#include "groundwork/grids/u_dw.h"

// The grid of list windows.
class u_dw_base : public u_dw {
    Q_OBJECT

public:
    u_dw_base(QWidget* parent, const QString& dataObject, const QRect& place) : u_dw(parent, dataObject, place) {
        declare("ue_keyenter", ue_keyenter);
    }

    Event<>& ue_keyenter = keyenter; // before Enter is handled; 1 swallows it
};

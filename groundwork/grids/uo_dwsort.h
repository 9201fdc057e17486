#pragma once

#include "groundwork/grids/u_dw.h"

// A grid that a click on a heading sorts.
class uo_dwsort : public u_dw {
    Q_OBJECT

public:
    uo_dwsort(QWidget* parent, const QString& dataObject, const QRect& place) : u_dw(parent, dataObject, place) {
        of_set_sortbycolumn(true);
    }
};

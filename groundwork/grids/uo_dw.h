#pragma once

#include "groundwork/grids/u_dw.h"

// A grid that is always bound to sqlca, whatever object it shows.
class uo_dw : public u_dw {
    Q_OBJECT

public:
    uo_dw(QWidget* parent, const QString& dataObject, const QRect& place) : u_dw(parent, dataObject, place) {
        SetTransObject(sqlca);
    }

    void setDataObject(const QString& name) override {
        u_dw::setDataObject(name);
        SetTransObject(sqlca);
    }
};

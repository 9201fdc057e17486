#pragma once

#include "groundwork/grids/u_dw_base.h"

// A form in which Enter goes on to the next field, as Tab does.
class u_dw_free : public u_dw_base {
    Q_OBJECT

public:
    u_dw_free(QWidget* parent, const QString& dataObject, const QRect& place) : u_dw_base(parent, dataObject, place) {
        enterAsTab();
    }
};

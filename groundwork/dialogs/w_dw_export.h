#pragma once

#include "groundwork/dialogs/w_response.h"

// Exports the rows that a DataWindow shows: asks for a file and its kind.
class w_dw_export : public w_response {
    Q_OBJECT

public slots:
    void open() override;
};

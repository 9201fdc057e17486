#pragma once

#include "groundwork/documents/w_public_window.h"

// A ledger or report window: a document window with a preview.
class w_public_window_new : public w_public_window {
    Q_OBJECT

public slots:
    virtual void ue_printview() {}
};

#pragma once

#include "workshop/printing/win_report.h"

// Prints rows that the caller's DataWindow holds, through a layout with the same columns.
class win_report_bz : public win_report {
    Q_OBJECT

public:
    win_report_bz() : win_report("dw_report_button") {}

protected:
    void load() override;
};

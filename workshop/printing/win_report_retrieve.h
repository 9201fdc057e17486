#pragma once

#include "workshop/printing/win_report.h"

// Prints a report by one or two values, such as the days of a period; a wage detail for one repair team alone.
class win_report_retrieve : public win_report {
    Q_OBJECT

public:
    win_report_retrieve() : win_report("dw_report_button_single") {}

protected:
    void load() override;
};

/*
 * Extends the chooser with titles for part columns, set after loading and after panel changes, and
 * commits on closing.
 */
#pragma once

#include "workshop/printing/win_report_chooser.h"

// Prints sales and repair documents.
class win_report_choose : public win_report_chooser {
    Q_OBJECT

public:
    win_report_choose();

public slots:
    void close() override;

protected:
    void load() override;
    void ue_panelchanged(const String& column, const String& data) override;

private:
    void retitleParts();
};

#pragma once

#include "runtime/window/singlelineedit.h"
#include "workshop/printing/win_report_chooser.h"

// Prints repair documents and the finance documents.
class win_report_choose_ckdj : public win_report_chooser {
    Q_OBJECT

public:
    win_report_choose_ckdj();

    // Print offsets around a frame on the preview; nothing shows them yet.
    SingleLineEdit sle_tp{this, "", {274, 1184, 768, 60}};
    SingleLineEdit sle_lf{this, "", {197, 1268, 82, 756}};
    SingleLineEdit sle_dw{this, "", {279, 2064, 800, 60}};
    SingleLineEdit sle_rt{this, "", {1029, 1268, 82, 756}};

    // Both answer 1 in any case.
    int of_dwreportretrieve(const String& as_dataobject); // shows the document in this layout
    int of_ckdj_initgeshi(const String& as_ywcode);       // moves the marks on the picture of the car, if there is one

public slots:
    void key(long code, long flags) override;

protected:
    void load() override;
    void refresh() override;
    void loadChosen(const String& layout) override;
    void ue_panelchanged(const String& column, const String& data) override;

private:
    void placeConditionMarks();
    void hideOffsets();

    SingleLineEdit* const offsets[4] = {&sle_tp, &sle_lf, &sle_dw, &sle_rt}; // as Enter goes around
    int ii = 0;                                                              // the one that had the focus, from 1
};

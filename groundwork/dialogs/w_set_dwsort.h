#pragma once

#include "groundwork/dialogs/w_response.h"
#include "groundwork/grids/fields.h"
#include "runtime/window/controls.h"

// Lets the user choose an order for the DataWindow it is opened with. It answers the criteria, "" for
// none, and sorts nothing itself.
class w_set_dwsort : public w_response {
    Q_OBJECT

public:
    w_set_dwsort();

    struct Criterion {
        Criterion(w_set_dwsort& window, const String& words, int y)
            : label(&window, words, {46, y + 12, 260, 64}), field(&window, {}, {320, y, 760, 88}),
              direction(&window, {"升序", "降序"}, {1100, y, 280, 88}) {}

        StaticText label;
        DropDownListBox field; // the first entry is none
        DropDownListBox direction;
    };
    Criterion first{*this, "首先按", 48};
    Criterion second{*this, "然后按", 160};
    Criterion third{*this, "最后按", 272};
    CommandButton cb_ok{this, "确定(&O)", {716, 424, 320, 100}};
    CommandButton cb_cancel{this, "取消", {1060, 424, 320, 100}};

public slots:
    void open() override;

private:
    void answer();

    std::vector<Field> fields;
};

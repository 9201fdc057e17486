#pragma once

#include "runtime/values/values.h"
#include "runtime/view/datawindow.h"

// The records that windows hand to groundwork's cards, pickers and dialogs, or get back.

// Opens a record card.
struct str_bw_open {
    String model; // NEW, MODI or BROW
    String code;  // key of the record; for a new one what it belongs to
    String organ;
    DataWindow* dw_fresh = nullptr; // the opener's list
};

// What was typed where somebody is to be chosen: his chooser goes on with it.
struct str_sought {
    String typed;
};

// What a picker answers: one code, or none when nothing was chosen.
struct str_select {
    std::vector<String> s_code;

    bool isChosen() const { return !s_code.empty(); }
    String code() const { return isChosen() ? s_code.front() : String(); }
};

// What w_printtool prints. Titles stand above each other, centred but for the third.
struct str_printtool {
    DataWindow* str_dw = nullptr;
    String str_title_1;
    String str_title_2;
    String str_title_3; // "todaypage": date of printing and page number
    int str_underline_1 = 0;
    int str_underline_2 = 0;
    int str_underline_3 = 0;
    int str_align_3 = 1; // 1 left, 2 centre, 3 right
};

/*
 * Declares the window in which pages, copies and printer are chosen before a print. open() takes
 * the DataWindow from the message that opened the window, and the print button calls print(),
 * which reads the controls and closes the window once printing succeeds.
 */
#pragma once

#include "groundwork/dialogs/w_response.h"
#include "runtime/view/datawindow.h"
#include "runtime/window/controls.h"

// Prints the DataWindow it is opened with: which pages, how often, where.
class win_report_print : public w_response {
    Q_OBJECT

public:
    win_report_print();

    StaticText st_printer{this, "打印机", {46, 52, 260, 64}};
    DropDownListBox ddlb_printer{this, {}, {320, 40, 1000, 88}};
    StaticText st_pages{this, "页码", {46, 164, 260, 64}};
    RadioButton rb_all{this, "全部", {320, 160, 260, 72}};
    RadioButton rb_range{this, "从", {590, 160, 150, 72}};
    // Typing in either page field switches to rb_range.
    EditMask em_from{this, "####", {750, 152, 200, 88}};
    StaticText st_to{this, "到", {972, 164, 80, 64}};
    EditMask em_to{this, "####", {1060, 152, 200, 88}};
    StaticText st_copies{this, "份数", {46, 276, 260, 64}};
    EditMask em_copies{this, "###", {320, 264, 200, 88}};
    CommandButton cb_ok{this, "打印(&P)", {656, 420, 320, 100}};
    CommandButton cb_cancel{this, "取消", {1000, 420, 320, 100}};

public slots:
    void open() override;

private:
    void print();

    // Not owned; null until open() has run.
    DataWindow* report = nullptr;
};

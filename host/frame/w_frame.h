#pragma once

#include "workshop/framework/win_mdi_base.h"

class m_main;

// The frame of the program, known to the others as w_main.
class w_frame : public win_mdi_base {
    Q_OBJECT

public:
    w_frame();
    ~w_frame() override;

public slots:
    void open() override;
    void close() override;
    void timer() override;
    void ue_status(); // the company, the user and the day have changed
    void ue_menu();   // another sheet is in front, or none

private:
    m_main* menu = nullptr;
    QWidget* page = nullptr; // behind the sheets
};

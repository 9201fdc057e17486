#pragma once

#include "groundwork/dates/period.h"
#include "groundwork/documents/w_public_window_new.h"
#include "groundwork/grids/uo_dw.h"
#include "runtime/window/controls.h"

// What all ledgers have: a grid over the whole window that is sorted, exported and printed.
class w_ledger : public w_public_window_new {
    Q_OBJECT

public:
    w_ledger(const String& title, const QString& object, int top);

    uo_dw dw_1;

public slots:
    void activate() override;
    void resize(long type, long width, long height) override;
    virtual void ue_sort();
    void ue_daochu();
    void ue_print() override;     // with titles
    void ue_printview() override; // just the grid
    void ue_close() override;

protected:
    // For the paper; a period comes first.
    void askedFor(const std::vector<std::pair<QString, String>>& conditions);
    virtual uo_comctl_datetime* lastDay() { return nullptr; } // of the period, the second argument

private:
    void readLatest(); // what was booked or paid meanwhile shows

    std::vector<std::pair<QString, String>> asked;
};

#pragma once

#include "ledger/ledgers/ledgers.h"
#include "ledger/ledgers/w_ledger.h"

// What each party owes, or is owed: one line for each running balance.
class w_general_ledger : public w_ledger {
    Q_OBJECT

public:
    explicit w_general_ledger(const LedgerKind& kind);

private:
    const LedgerKind& kind;

public:
    StaticText st_1{this, kind.markLabel, {46, 240, 320, 64}};
    SingleLineEdit sle_1{this, "", {386, 228, 760, 88}};
    StaticText st_2{this, kind.general.nameLabel, {1186, 240, 320, 64}};
    SingleLineEdit sle_2{this, "", {1526, 228, 720, 88}};
    CommandButton cb_1{this, "检索", {2306, 222, 340, 100}};
    StaticText st_3{this, kind.general.note, {46, 344, 4500, 64}};

public slots:
    void ue_find() override; // the items of the current row
    void ue_sort() override;
    void ue_print() override { ue_printview(); }
};

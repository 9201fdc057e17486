#pragma once

#include "groundwork/lists/w_code_list.h"

// What a repair line is done as. Three natures are reserved: work orders rely on them, so the grid leaves
// them out and nobody can add them again.
class w_repair_natures : public w_code_list {
    Q_OBJECT

public:
    using w_code_list::w_code_list;

public slots:
    void ue_del() override;
    long ue_save() override;

private:
    bool isComplete();
};

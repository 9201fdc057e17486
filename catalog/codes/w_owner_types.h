#pragma once

#include "groundwork/lists/w_code_list.h"

// Vehicle owners with what they owed at the opening of the books. The books read that on the first row of a name.
class w_owner_types : public w_code_list {
    Q_OBJECT

public:
    using w_code_list::w_code_list;

public slots:
    void ue_del() override;
    long ue_save() override;
};

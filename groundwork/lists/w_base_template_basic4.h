#pragma once

#include "groundwork/lists/w_base_template_basic3.h"

// The same with a button for deletions, which the descendant makes.
class w_base_template_basic4 : public w_base_template_basic3 {
    Q_OBJECT

public:
    w_base_template_basic4() : w_base_template_basic3(true) {}

public slots:
    virtual void ue_del() {}
};

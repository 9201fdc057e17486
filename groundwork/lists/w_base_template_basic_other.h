#pragma once

#include "groundwork/lists/w_base_template_basic.h"

// The other name of the same list.
class w_base_template_basic_other : public w_base_template_basic {
    Q_OBJECT
};

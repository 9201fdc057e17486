#pragma once

#include "groundwork/cards/w_base_parent_input.h"

// The same card under the name that the agency uses.
class w_base_parent_input_jxc : public w_base_parent_input {
    Q_OBJECT
};

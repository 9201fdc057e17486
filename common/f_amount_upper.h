#pragma once

#include "runtime/values/values.h"

// An amount of money in Chinese capital numerals: 20.05 is " 贰拾元零伍分". From one yuan on the text begins
// with a blank. Null and more than 13 digits before the point are a Fault.
String f_amount_upper(const Decimal& amount);

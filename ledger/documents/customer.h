#pragma once

#include "runtime/values/values.h"

#include <optional>

// A customer as documents name him. The code tells which table keeps him: LSKH retail, QXKH repair and
// YXKH vehicle-trade customers.
struct Customer {
    String code, name, address;

    static std::optional<Customer> read(const String& code); // none: he can't be read
};

#pragma once

#include "runtime/values/values.h"

#include <optional>

// A customer or supplier as documents name him.
struct Party {
    String code, name, address;
    String taxNumber, bank; // of suppliers

    // The beginning of the code tells who keeps him. None: he can't be read.
    static std::optional<Party> read(const String& code);
};

#pragma once

#include "runtime/values/values.h"

// What stands on one item of the books. Amounts are positive when the party owes them, negative when the house
// does; for suppliers it is the other way round.
struct OpenItem {
    Long identity;
    Decimal due, received, discounted;

    Decimal open() const { return due - received - discounted; }
    bool isClosed() const { return bool(open() == 0); }
    // Each of them, and both together, lie between 0 and what is open.
    bool takes(const Decimal& money, const Decimal& discount) const {
        const Decimal sign = open() < 0 ? -1 : 1;
        return money * sign >= 0 && discount * sign >= 0 && (open() - money - discount) * sign >= 0;
    }
};

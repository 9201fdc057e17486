#pragma once

#include "runtime/values/values.h"

// On a refund 30 means -30, too.
inline Decimal withSignOf(const Decimal& due, const Decimal& typed) { return due < 0 && typed > 0 ? -typed : typed; }

// What stands on one item of the books. Amounts are positive when the party owes them, negative when the house
// does; for suppliers it is the other way round.
struct OpenItem {
    Long identity;
    Decimal due, received, discounted;

    bool operator==(const OpenItem&) const = default;
    Decimal open() const { return due - received - discounted; }
    // Money comes in cents, though an old item may have more places.
    Decimal payable() const { return Round(open(), 2); }
    bool isClosed() const { return bool(open() == 0); }
    // Each of them, and both together, lie between 0 and what can be paid.
    bool takes(const Decimal& money, const Decimal& discount) const {
        const Decimal sign = payable() < 0 ? -1 : 1;
        return money * sign >= 0 && discount * sign >= 0 && (payable() - money - discount) * sign >= 0;
    }
    // The item after that. Who has paid all that can be paid owes nothing.
    OpenItem after(const Decimal& money, const Decimal& discount) const {
        OpenItem item{identity, due, received + money, discounted + discount};
        if (payable() == money + discount)
            (money == 0 ? item.discounted : item.received) += item.open();
        return item;
    }
};

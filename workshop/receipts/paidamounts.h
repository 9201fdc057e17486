#pragma once

#include "runtime/values/values.h"

// The amounts of one document and of what is paid on it. Three of them are given, the others follow. A refund
// is a document with a negative total.
struct PaidAmounts {
    Decimal due;      // total of the document
    Decimal discount; // taken off it
    Decimal paid;     // now
    Decimal opening;  // what the party owed before

    Decimal net() const { return due - discount; }
    Decimal open() const { return net() - paid; }
    Decimal closing() const { return opening + open(); }

    // The clerk types one of them. A discount settles the whole rest.
    void typeDiscount(const Decimal& amount);
    void typeNet(const Decimal& amount);
    void typeOpen(const Decimal& amount);
    void typePaid(const Decimal& amount);

    enum State { Settled, PartlyPaid, Unpaid };
    State state() const;

private:
    // On a refund 30 means -30, too.
    Decimal withSignOfDue(const Decimal& amount) const;
};

// The part of an amount below one yuan, which is waived.
Decimal cents(const Decimal& amount);

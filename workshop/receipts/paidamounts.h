#pragma once

#include "common/books/openitem.h"

// The amounts of one document and of what is paid on it. Three of them are given, the others follow. A refund
// is a document with a negative total.
struct PaidAmounts {
    Decimal due;          // total of the document
    Decimal discount;     // taken off it
    Decimal paid;         // now
    Decimal opening;      // what the party owed before
    bool isTyped = false; // `paid`, which then stays as it is

    Decimal net() const { return due - discount; }
    Decimal open() const { return net() - paid; }
    Decimal closing() const { return opening + open(); }

    // The clerk types one of them. A discount settles the whole rest, unless the payment was typed.
    void typeDiscount(const Decimal& amount);
    void typeNet(const Decimal& amount);
    void typeOpen(const Decimal& amount);
    void typePaid(const Decimal& amount);

    // Waived cents that are paid are no discount.
    void takeCents();

    enum State { Settled, PartlyPaid, Unpaid };
    State state() const;
};

// The part of an amount below one yuan, which is waived.
Decimal cents(const Decimal& amount);

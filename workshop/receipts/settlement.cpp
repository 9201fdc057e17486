/*
 * Recomputes the rest of a settlement from whichever amount was typed: a typed discount or open
 * amount sets what is paid, a typed net amount sets the discount.
 */
#include "workshop/receipts/settlement.h"

void Settlement::typeDiscount(const Decimal& amount) {
    discount = amount;
    paid = net();
}

void Settlement::typeNet(const Decimal& amount) { discount = due - withSignOfDue(amount); }
void Settlement::typeOpen(const Decimal& amount) { paid = net() - withSignOfDue(amount); }
void Settlement::typePaid(const Decimal& amount) { paid = withSignOfDue(amount); }

Settlement::State Settlement::state() const {
    if (open() == Decimal(0))
        return Settled;
    return paid == Decimal(0) ? Unpaid : PartlyPaid;
}

// With due -100, a typed 80 becomes -80.
Decimal Settlement::withSignOfDue(const Decimal& amount) const {
    return due < Decimal(0) && amount > Decimal(0) ? -amount : amount;
}

Decimal cents(const Decimal& amount) { return amount - Int(amount); }

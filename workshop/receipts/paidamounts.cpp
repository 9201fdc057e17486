#include "workshop/receipts/paidamounts.h"

void PaidAmounts::typeDiscount(const Decimal& amount) {
    discount = withSignOfDue(amount);
    paid = net();
}

void PaidAmounts::typeNet(const Decimal& amount) { discount = due - withSignOfDue(amount); }
void PaidAmounts::typeOpen(const Decimal& amount) { paid = net() - withSignOfDue(amount); }
void PaidAmounts::typePaid(const Decimal& amount) { paid = withSignOfDue(amount); }

PaidAmounts::State PaidAmounts::state() const {
    if (open() == Decimal(0))
        return Settled;
    return paid == Decimal(0) ? Unpaid : PartlyPaid;
}

Decimal PaidAmounts::withSignOfDue(const Decimal& amount) const {
    return due < Decimal(0) && amount > Decimal(0) ? -amount : amount;
}

Decimal cents(const Decimal& amount) { return amount - Int(amount); }

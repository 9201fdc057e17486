#include "workshop/receipts/paidamounts.h"

void PaidAmounts::typeDiscount(const Decimal& amount) {
    discount = withSignOf(due, amount);
    if (!isTyped)
        paid = net();
}

void PaidAmounts::typeNet(const Decimal& amount) { discount = due - withSignOf(due, amount); }

void PaidAmounts::typeOpen(const Decimal& amount) {
    paid = net() - withSignOf(due, amount);
    isTyped = false;
}

void PaidAmounts::typePaid(const Decimal& amount) {
    paid = withSignOf(due, amount);
    isTyped = true;
}

void PaidAmounts::takeCents() {
    if (discount == cents(due) && paid >= net() && paid <= due)
        discount = due - paid;
}

PaidAmounts::State PaidAmounts::state() const {
    if (open() == Decimal(0))
        return Settled;
    return paid == Decimal(0) ? Unpaid : PartlyPaid;
}

Decimal cents(const Decimal& amount) { return amount - Int(amount); }

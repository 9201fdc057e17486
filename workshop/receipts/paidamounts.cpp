/*
 * Works out discount, net, payment and rest from what the clerk typed. The list typed holds at
 * most one entry for a field, the latest at the end; latest() finds which of a pair stands, and
 * the other one is computed from it. No result is stored, so a change to due, waived or settlesAll
 * shows at the next call.
 */
#include "workshop/receipts/paidamounts.h"

#include <algorithm>

void PaidAmounts::type(Field field, const Decimal& amount) {
    // The old entry goes first, so that the new one is the latest. due must be set before, as the
    // sign is fixed here.
    empty(field);
    typed.push_back({field, withSignOf(due, amount)});
}

void PaidAmounts::empty(Field field) {
    std::erase_if(typed, [=](const Typed& each) { return each.field == field; });
}

const PaidAmounts::Typed* PaidAmounts::latest(Field one, Field other) const {
    const auto found = std::find_if(typed.rbegin(), typed.rend(),
                                    [=](const Typed& each) { return each.field == one || each.field == other; });
    return found == typed.rend() ? nullptr : &*found;
}

Decimal PaidAmounts::total() const {
    const Typed* const owed = hasDocument ? nullptr : latest(Net, Net);
    return owed ? owed->amount : due;
}

Decimal PaidAmounts::discount() const {
    const Typed* const given = latest(Discount, Net);
    if (!given)
        return waived;
    // With a total of 100, a typed net of 90 gives a discount of 10. Without a document that 90 is
    // the total as well, and the discount is 0.
    return given->field == Discount ? given->amount : total() - given->amount;
}

Decimal PaidAmounts::paid() const {
    const Typed* const given = latest(Paid, Open);
    if (!given)
        return settlesAll ? net() : Decimal(0);
    return given->field == Paid ? given->amount : net() - given->amount;
}

Decimal PaidAmounts::operator[](Field field) const {
    switch (field) {
    case Discount:
        return discount();
    case Net:
        return net();
    case Paid:
        return paid();
    case Open:
        break;
    }
    return open();
}

std::vector<PaidAmounts::Typed> PaidAmounts::replaced() const {
    std::vector<Typed> found;
    // On a total of 100, a discount of 10 followed by a net of 85 makes the discount 15, so the
    // typed 10 is listed.
    std::copy_if(typed.begin(), typed.end(), std::back_inserter(found),
                 [this](const Typed& each) { return each.amount != (*this)[each.field]; });
    return found;
}

bool PaidAmounts::hasTypedDiscount() const {
    const Typed* const given = latest(Discount, Net);
    return given && given->field == Discount && given->amount != 0;
}

void PaidAmounts::takeCents() {
    const Typed* const payment = latest(Paid, Open);
    if (!payment || payment->field != Paid || latest(Discount, Net))
        return;
    // Of 100.60 with 0.60 waived, a payment of 100.30 leaves 0.30 waived and one of 100.60
    // nothing; 90 is a part payment and changes nothing. The product works for refunds, too, where
    // both signs turn.
    const Decimal granted = due - payment->amount;
    if (granted * (waived - granted) >= 0) // between 0 and the cents
        waived = granted;
}

PaidAmounts::State PaidAmounts::state() const {
    // Tested first, so a document with nothing to pay is settled, not unpaid.
    if (open() == Decimal(0))
        return Settled;
    return paid() == Decimal(0) ? Unpaid : PartlyPaid;
}

// A negative amount goes by its positive one: -100.60 gives -0.60.
Decimal cents(const Decimal& amount) { return amount < 0 ? -cents(-amount) : amount - Int(amount); }

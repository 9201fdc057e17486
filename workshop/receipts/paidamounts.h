#pragma once

#include "common/books/openitem.h"

#include <vector>

// The amounts of one document and of what is paid on it. The clerk types some of them, the others follow. A refund is
// a document with a negative total.
//
// Of discount and net, the one typed last stands, and so it is with payment and rest. While neither of these two is
// typed, the payment follows the method: it settles all, or nothing.
class PaidAmounts {
public:
    enum Field { Discount, Net, Paid, Open };
    struct Typed {
        Field field;
        Decimal amount;
    };

    Decimal due;             // total of the document
    Decimal opening;         // what the party owed before
    Decimal waived;          // the discount, unless one is typed
    bool settlesAll = false; // the method: all that is open is paid
    bool hasDocument = true; // or what is typed as owed is the total

    void type(Field field, const Decimal& amount); // on a refund 30 means -30, too
    void empty(Field field);                       // as if it had never been typed

    Decimal operator[](Field field) const;
    Decimal discount() const;
    Decimal total() const;
    Decimal net() const { return total() - discount(); }
    Decimal paid() const;
    Decimal open() const { return net() - paid(); }
    Decimal closing() const { return opening + open(); }

    bool isTyped() const { return !typed.empty(); }
    bool hasTypedDiscount() const;       // which stands
    std::vector<Typed> replaced() const; // typed, and changed by what was typed later
    bool isOverpaid() const { return bool(open() * paid() < 0); }

    // Waived cents that are paid are no discount.
    void takeCents();

    enum State { Settled, PartlyPaid, Unpaid };
    State state() const;

private:
    const Typed* latest(Field one, Field other) const; // null: neither is typed

    std::vector<Typed> typed; // the latest at the end
};

// The part of an amount below one yuan, which is waived.
Decimal cents(const Decimal& amount);

#pragma once

#include "common/books/openitem.h"

// An open item as it was, and what a statement settles of it.
struct StatementLine : OpenItem {
    Decimal receipt, discount;

    bool fits() const { return takes(receipt, discount); }
    bool isTouched() const { return receipt != 0 || discount != 0; }
};

// Why an amount can't be entered on a line: each part, and both together, lie between 0 and what is open.
enum class Misfit { None, WrongSign, TooMuch, TooMuchTogether };
Misfit misfit(const Decimal& open, const Decimal& typed, const Decimal& other);

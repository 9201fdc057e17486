#pragma once

#include "runtime/values/values.h"

// What a statement settles of one open item. Amounts are positive when the party owes them, negative when the
// house does.
struct StatementLine {
    // The item so far
    Decimal due, received, discounted;
    // With this statement
    Decimal receipt, discount;

    Decimal open() const { return due - received - discounted; }
    Decimal rest() const { return open() - receipt - discount; } // still open afterwards
    bool isSettled() const { return bool(rest() == 0); }
    bool fits() const; // each part, and both together, lie between 0 and what is open
    bool isTouched() const { return receipt != 0 || discount != 0; }
};

// Why an amount can't be entered on a line: each part, and both together, lie between 0 and what is open.
enum class Misfit { None, WrongSign, TooMuch, TooMuchTogether };
Misfit misfit(const Decimal& open, const Decimal& typed, const Decimal& other);

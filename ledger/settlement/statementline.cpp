/*
 * Multiplying by the sign of the open amount serves debts and refunds alike: -30 typed against -50
 * compares as 30 against 50.
 */
#include "ledger/settlement/statementline.h"

Misfit misfit(const Decimal& open, const Decimal& typed, const Decimal& other) {
    const Decimal sign = open > 0 ? 1 : -1;
    if (typed * sign < 0)
        return Misfit::WrongSign;
    if (typed * sign > open * sign)
        return Misfit::TooMuch;
    if ((typed + other) * sign > open * sign)
        return Misfit::TooMuchTogether;
    return Misfit::None;
}

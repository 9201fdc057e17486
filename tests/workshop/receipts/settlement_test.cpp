/*
 * Checks Settlement, which stores the discount and the payment and derives net, open and closing
 * from them. Typing a net or a rest is therefore turned into a discount or a payment: a net of 280
 * on 300 stores a discount of 20, a rest of 30 then stores 250 paid. Which amount was typed last
 * isn't remembered.
 */
#include "workshop/receipts/settlement.h"

#include <gtest/gtest.h>

namespace {
// What the form shows: discount, net, paid, open, closing.
std::string shown(const Settlement& amounts) {
    QStringList all;
    for (const Decimal& amount : {amounts.discount, amounts.net(), amounts.paid, amounts.open(), amounts.closing()})
        all << amount.toText();
    return all.join(' ').toStdString();
}

// Discount and payment are left to their defaults, which the first expectation shows to be 0.
Settlement of(const char* due, const char* opening) { return {.due = Decimal(due), .opening = Decimal(opening)}; }
} // namespace

TEST(Settlement, FollowsWhatIsTyped) {
    Settlement amounts = of("300", "50");
    EXPECT_EQ(shown(amounts), "0 300 0 300 350");
    amounts.typeNet(280);
    EXPECT_EQ(shown(amounts), "20 280 0 280 330");
    amounts.typePaid(200);
    EXPECT_EQ(shown(amounts), "20 280 200 80 130");
    amounts.typeOpen(30);
    EXPECT_EQ(shown(amounts), "20 280 250 30 80");
    // The stored payment of 250 stays and the rest gives way: 300 - 50 - 250 = 0, although 30 had
    // been typed for it.
    amounts.typeDiscount(50);
    EXPECT_EQ(shown(amounts), "50 250 250 0 50");
    amounts.typePaid(400);
    EXPECT_EQ(shown(amounts), "50 250 400 -150 -100");
}

TEST(Settlement, ForgetsWhatWasCorrected) {
    using Typing = void (Settlement::*)(const Decimal&);
    // Pointers to members let one loop body run all four ways of typing; 12 followed by 70.5 must
    // leave the same as 70.5 alone.
    for (const Typing typing :
         {&Settlement::typeDiscount, &Settlement::typeNet, &Settlement::typeOpen, &Settlement::typePaid}) {
        Settlement once = of("100", "0"), twice = once;
        (once.*typing)(Decimal("70.5"));
        (twice.*typing)(Decimal("12"));
        (twice.*typing)(Decimal("70.5"));
        EXPECT_EQ(shown(twice), shown(once));
    }
}

TEST(Settlement, TakesRefundsWithoutMinus) {
    for (const char* paid : {"30", "-30"}) {
        Settlement refund = of("-100", "500");
        // A negative due amount gives the payment its sign, so 30 and -30 both leave -100 + 30 =
        // -70 open.
        refund.typePaid(Decimal(paid));
        EXPECT_EQ(shown(refund), "0 -100 -30 -70 430");
        EXPECT_EQ(refund.state(), Settlement::PartlyPaid);
    }
}

TEST(Settlement, KnowsHowMuchIsPaid) {
    // An overpayment of 120 on 100 leaves a rest other than 0 and so counts as partly paid.
    const struct {
        const char *due, *paid;
        Settlement::State state;
    } cases[] = {{"100", "100", Settlement::Settled},   {"100", "0", Settlement::Unpaid},
                 {"100", "60", Settlement::PartlyPaid}, {"100", "120", Settlement::PartlyPaid},
                 {"-100", "0", Settlement::Unpaid},     {"0", "0", Settlement::Settled},
                 {"0", "150", Settlement::PartlyPaid}};
    for (const auto& [due, paid, state] : cases) {
        Settlement amounts = of(due, "0");
        amounts.typePaid(Decimal(paid));
        EXPECT_EQ(amounts.state(), state) << due << ", paid " << paid;
    }
}

TEST(Settlement, WaivesCents) {
    EXPECT_EQ(cents(Decimal("356.78")).toText(), "0.78");
    EXPECT_EQ(cents(Decimal("-12.30")).toText(), "0.7");
    EXPECT_EQ(cents(Decimal("40000.50")).toText(), "0.5");
    EXPECT_EQ(cents(Decimal(250)).toText(), "0");
}

#include "workshop/receipts/paidamounts.h"

#include <gtest/gtest.h>

namespace {
// What the form shows: discount, net, paid, open, closing.
std::string shown(const PaidAmounts& amounts) {
    QStringList all;
    for (const Decimal& amount : {amounts.discount, amounts.net(), amounts.paid, amounts.open(), amounts.closing()})
        all << amount.toText();
    return all.join(' ').toStdString();
}

PaidAmounts of(const char* due, const char* opening) { return {.due = Decimal(due), .opening = Decimal(opening)}; }
} // namespace

TEST(PaidAmounts, FollowsWhatIsTyped) {
    PaidAmounts amounts = of("300", "50");
    EXPECT_EQ(shown(amounts), "0 300 0 300 350");
    amounts.typeNet(280);
    EXPECT_EQ(shown(amounts), "20 280 0 280 330");
    amounts.typePaid(200);
    EXPECT_EQ(shown(amounts), "20 280 200 80 130");
    amounts.typeOpen(30);
    EXPECT_EQ(shown(amounts), "20 280 250 30 80");
    amounts.typeDiscount(50);
    EXPECT_EQ(shown(amounts), "50 250 250 0 50");
    amounts.typePaid(400);
    EXPECT_EQ(shown(amounts), "50 250 400 -150 -100");
}

TEST(PaidAmounts, KeepsATypedPayment) {
    PaidAmounts amounts = of("100", "0");
    amounts.typePaid(60);
    amounts.typeDiscount(10);
    EXPECT_EQ(shown(amounts), "10 90 60 30 30");
    amounts.typeOpen(0); // computed again
    amounts.typeDiscount(20);
    EXPECT_EQ(shown(amounts), "20 80 80 0 0");
}

TEST(PaidAmounts, GrantsNoCentsThatArePaid) {
    const struct {
        const char *due, *discount, *paid, *shown;
    } cases[] = {
        {"356.78", "0.78", "356.78", "0 356.78 356.78 0 0"}, {"356.78", "0.78", "356.5", "0.28 356.5 356.5 0 0"},
        {"356.78", "0.78", "356", "0.78 356 356 0 0"},       {"356.78", "0.78", "355", "0.78 356 355 1 1"},
        {"356.78", "0.78", "357", "0.78 356 357 -1 -1"},     {"356.78", "5", "356", "5 351.78 356 -4.22 -4.22"},
        {"-12.3", "0.7", "-12.3", "0 -12.3 -12.3 0 0"}};
    for (const auto& [due, discount, paid, expected] : cases) {
        PaidAmounts amounts{.due = Decimal(due), .discount = Decimal(discount), .paid = Decimal(paid), .opening = 0};
        amounts.takeCents();
        EXPECT_EQ(shown(amounts), expected) << due << ", paid " << paid;
    }
}

TEST(PaidAmounts, ForgetsWhatWasCorrected) {
    using Typing = void (PaidAmounts::*)(const Decimal&);
    for (const Typing typing :
         {&PaidAmounts::typeDiscount, &PaidAmounts::typeNet, &PaidAmounts::typeOpen, &PaidAmounts::typePaid}) {
        PaidAmounts once = of("100", "0"), twice = once;
        (once.*typing)(Decimal("70.5"));
        (twice.*typing)(Decimal("12"));
        (twice.*typing)(Decimal("70.5"));
        EXPECT_EQ(shown(twice), shown(once));
    }
}

TEST(PaidAmounts, TakesRefundsWithoutMinus) {
    for (const char* paid : {"30", "-30"}) {
        PaidAmounts refund = of("-100", "500");
        refund.typePaid(Decimal(paid));
        EXPECT_EQ(shown(refund), "0 -100 -30 -70 430");
        EXPECT_EQ(refund.state(), PaidAmounts::PartlyPaid);
    }
    PaidAmounts reduced = of("-100", "500");
    reduced.typeDiscount(10);
    EXPECT_EQ(shown(reduced), "-10 -90 -90 0 500");
}

TEST(PaidAmounts, KnowsHowMuchIsPaid) {
    const struct {
        const char *due, *paid;
        PaidAmounts::State state;
    } cases[] = {{"100", "100", PaidAmounts::Settled},   {"100", "0", PaidAmounts::Unpaid},
                 {"100", "60", PaidAmounts::PartlyPaid}, {"100", "120", PaidAmounts::PartlyPaid},
                 {"-100", "0", PaidAmounts::Unpaid},     {"0", "0", PaidAmounts::Settled},
                 {"0", "150", PaidAmounts::PartlyPaid}};
    for (const auto& [due, paid, state] : cases) {
        PaidAmounts amounts = of(due, "0");
        amounts.typePaid(Decimal(paid));
        EXPECT_EQ(amounts.state(), state) << due << ", paid " << paid;
    }
}

TEST(PaidAmounts, WaivesCents) {
    EXPECT_EQ(cents(Decimal("356.78")).toText(), "0.78");
    EXPECT_EQ(cents(Decimal("-12.30")).toText(), "0.7");
    EXPECT_EQ(cents(Decimal("40000.50")).toText(), "0.5");
    EXPECT_EQ(cents(Decimal(250)).toText(), "0");
}

/*
 * Types amounts into PaidAmounts and compares all five figures of the form after each step. A
 * typed amount is remembered, and the others follow from it: net is due less discount, open is net
 * less paid, closing is opening plus open. The order of typing matters, because the later entry
 * wins and an earlier one comes back once the later is emptied. The helper shown puts the figures
 * into one string, so that each expectation also covers the amounts that should not have moved.
 */
#include "workshop/receipts/paidamounts.h"

#include <gtest/gtest.h>

namespace {
using Field = PaidAmounts::Field;
constexpr Field Discount = PaidAmounts::Discount, Net = PaidAmounts::Net, Paid = PaidAmounts::Paid,
                Open = PaidAmounts::Open;

// What the form shows: discount, net, paid, open, closing.
std::string shown(const PaidAmounts& amounts) {
    QStringList all;
    for (const Field field : {Discount, Net, Paid, Open})
        all << amounts[field].toText();
    return (all << amounts.closing().toText()).join(' ').toStdString();
}

// The due amount must be set before waived, which is computed from it: 356.78 gives 0.78.
PaidAmounts of(const char* due, const char* opening = "0") {
    PaidAmounts amounts;
    amounts.due = Decimal(due);
    amounts.opening = Decimal(opening);
    amounts.waived = cents(amounts.due);
    return amounts;
}
} // namespace

TEST(PaidAmounts, FollowsWhatIsTyped) {
    PaidAmounts amounts = of("300", "50");
    EXPECT_EQ(shown(amounts), "0 300 0 300 350");
    amounts.type(Net, 280);
    EXPECT_EQ(shown(amounts), "20 280 0 280 330");
    amounts.type(Paid, 200);
    EXPECT_EQ(shown(amounts), "20 280 200 80 130");
    amounts.type(Open, 30);
    EXPECT_EQ(shown(amounts), "20 280 250 30 80");
    // The rest of 30 was typed after the payment, so it stays and the payment gives way: 250 - 30
    // = 220.
    amounts.type(Discount, 50);
    EXPECT_EQ(shown(amounts), "50 250 220 30 80") << "the rest was typed last";
    amounts.type(Paid, 400);
    EXPECT_EQ(shown(amounts), "50 250 400 -150 -100");
    // With the 400 gone the typed rest of 30 counts again, and the payment is derived from it once
    // more.
    amounts.empty(Paid);
    EXPECT_EQ(shown(amounts), "50 250 220 30 80") << "as if it had never been typed";
    // Without the rest and the discount the net of 280 typed at the start is the entry left, hence
    // a discount of 20.
    amounts.empty(Open);
    amounts.empty(Discount);
    EXPECT_EQ(shown(amounts), "20 280 0 280 330");
}

TEST(PaidAmounts, AddsUpToWhatIsOwedWithoutADocument) {
    PaidAmounts amounts;
    amounts.hasDocument = false;
    amounts.type(Net, 500);
    amounts.type(Discount, 0);
    EXPECT_EQ(shown(amounts), "0 500 0 500 500");
    // Nothing is due from a document here, so the total is made up of net and discount: 500 + 0.
    EXPECT_EQ(amounts.total(), 500);
}

// Until a payment or a rest is typed
TEST(PaidAmounts, FollowsTheMethod) {
    PaidAmounts amounts = of("391");
    amounts.settlesAll = true;
    amounts.type(Discount, 20);
    EXPECT_EQ(shown(amounts), "20 371 371 0 0");
    amounts.settlesAll = false;
    EXPECT_EQ(shown(amounts), "20 371 0 371 371");
    // A typed 0 is an entry, not an empty field: switching the method must not move it.
    for (const Field field : {Paid, Open}) {
        amounts.type(field, 0);
        amounts.settlesAll = !amounts.settlesAll;
        EXPECT_EQ(amounts[field], 0);
        amounts.empty(field);
    }
}

TEST(PaidAmounts, NamesWhatStandsNoLonger) {
    PaidAmounts amounts = of("4268");
    amounts.type(Discount, 268);
    amounts.type(Paid, 40);
    EXPECT_TRUE(amounts.replaced().empty());
    // A net of 2000 makes the discount 2268, so the typed 268 no longer holds.
    amounts.type(Net, 2000);
    amounts.type(Open, 1960);
    ASSERT_EQ(amounts.replaced().size(), 1u) << "40 are paid still";
    EXPECT_EQ(amounts.replaced()[0].amount, 268);
    // A rest of 0 makes the payment 2000, so the typed 40 is lost as well.
    amounts.type(Open, 0);
    EXPECT_EQ(amounts.replaced().size(), 2u);
}

TEST(PaidAmounts, GrantsNoCentsThatArePaid) {
    // Cents become a discount only as far as the payment leaves them open: 356.5 of 356.78 leaves
    // 0.28, while 355 leaves 1.78, of which 0.78 is granted and 1 stays open.
    const struct {
        const char *due, *paid, *shown;
    } cases[] = {{"356.78", "356.78", "0 356.78 356.78 0 0"}, {"356.78", "356.5", "0.28 356.5 356.5 0 0"},
                 {"356.78", "356", "0.78 356 356 0 0"},       {"356.78", "355", "0.78 356 355 1 1"},
                 {"356.78", "357", "0.78 356 357 -1 -1"},     {"300", "100", "0 300 100 200 200"},
                 {"-12.3", "12.3", "0 -12.3 -12.3 0 0"},      {"-12.3", "12", "-0.3 -12 -12 0 0"}};
    for (const auto& [due, paid, expected] : cases) {
        PaidAmounts amounts = of(due);
        amounts.type(Paid, Decimal(paid));
        amounts.takeCents();
        EXPECT_EQ(shown(amounts), expected) << due << ", paid " << paid;
    }
    // A typed discount of 5 is kept as it is; no cents are added to it.
    PaidAmounts granted = of("356.78");
    granted.type(Discount, 5);
    granted.type(Paid, 356);
    granted.takeCents();
    EXPECT_EQ(shown(granted), "5 351.78 356 -4.22 -4.22");
}

TEST(PaidAmounts, ForgetsWhatWasCorrected) {
    for (const Field field : {Discount, Net, Paid, Open}) {
        PaidAmounts once = of("100"), twice = once;
        once.type(field, Decimal("70.5"));
        twice.type(field, Decimal("12"));
        twice.type(field, Decimal("70.5"));
        EXPECT_EQ(shown(twice), shown(once));
        EXPECT_TRUE(twice.replaced().empty());
    }
}

TEST(PaidAmounts, TakesRefundsWithoutMinus) {
    // The sign follows the due amount, so both spellings pay out 30 of the 100.
    for (const char* paid : {"30", "-30"}) {
        PaidAmounts refund = of("-100", "500");
        refund.type(Paid, Decimal(paid));
        EXPECT_EQ(shown(refund), "0 -100 -30 -70 430");
        EXPECT_EQ(refund.state(), PaidAmounts::PartlyPaid);
    }
    PaidAmounts reduced = of("-100", "500");
    reduced.settlesAll = true;
    reduced.type(Discount, 10);
    EXPECT_EQ(shown(reduced), "-10 -90 -90 0 500");
}

TEST(PaidAmounts, KnowsHowMuchIsPaid) {
    // Only a rest of exactly 0 is settled; 120 paid on 100 counts as partly paid, just as 60 does.
    const struct {
        const char *due, *paid;
        PaidAmounts::State state;
    } cases[] = {{"100", "100", PaidAmounts::Settled},   {"100", "0", PaidAmounts::Unpaid},
                 {"100", "60", PaidAmounts::PartlyPaid}, {"100", "120", PaidAmounts::PartlyPaid},
                 {"-100", "0", PaidAmounts::Unpaid},     {"0", "0", PaidAmounts::Settled},
                 {"0", "150", PaidAmounts::PartlyPaid}};
    for (const auto& [due, paid, state] : cases) {
        PaidAmounts amounts = of(due);
        amounts.type(Paid, Decimal(paid));
        EXPECT_EQ(amounts.state(), state) << due << ", paid " << paid;
    }
}

TEST(PaidAmounts, WaivesCents) {
    EXPECT_EQ(cents(Decimal("356.78")).toText(), "0.78");
    EXPECT_EQ(cents(Decimal("-12.30")).toText(), "-0.3");
    EXPECT_EQ(cents(Decimal("40000.50")).toText(), "0.5");
    EXPECT_EQ(cents(Decimal(250)).toText(), "0");
}

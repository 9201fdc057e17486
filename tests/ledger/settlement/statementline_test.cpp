#include "ledger/settlement/statementline.h"

#include <gtest/gtest.h>

TEST(StatementLine, TakesWhatIsOpenAndNoMore) {
    const struct {
        const char *open, *typed, *other;
        Misfit misfit;
    } cases[] = {
        {"100", "100", "0", Misfit::None},
        {"100", "100.01", "0", Misfit::TooMuch},
        {"100", "-1", "0", Misfit::WrongSign},
        {"100", "10", "90", Misfit::None},
        {"100", "20", "90", Misfit::TooMuchTogether},
        {"-50", "-50", "0", Misfit::None},
        {"-50", "-60", "0", Misfit::TooMuch},
        {"-50", "10", "0", Misfit::WrongSign},
        {"-50", "-30", "-30", Misfit::TooMuchTogether},
        {"0", "0", "0", Misfit::None},
        {"0", "1", "0", Misfit::WrongSign},
        {"0", "-1", "0", Misfit::TooMuch},
    };
    for (const auto& [open, typed, other, expected] : cases)
        EXPECT_EQ(misfit(Decimal(open), Decimal(typed), Decimal(other)), expected) << typed << " of " << open;
    EXPECT_EQ(misfit(Null, 1, 0), Misfit::WrongSign);
    EXPECT_EQ(misfit(Null, -1, 0), Misfit::None);
    EXPECT_EQ(misfit(100, Null, 0), Misfit::None);
}

TEST(StatementLine, CountsEveryDiscount) {
    StatementLine line{{.due = 100, .received = 40, .discounted = 10}, 30, 15};
    EXPECT_EQ(line.after(line.receipt, line.discount).open().toText(), "5");
    line.receipt = line.discount = 0;
    EXPECT_FALSE(line.isTouched());
    line.discount = -1;
    EXPECT_TRUE(line.isTouched());
}

// The sign follows what is open, whatever was due.
TEST(StatementLine, FitsIntoWhatIsOpen) {
    const auto fits = [](const char* received, const char* receipt, const char* discount) {
        return StatementLine{{.due = 100, .received = Decimal(received)}, Decimal(receipt), Decimal(discount)}.fits();
    };
    EXPECT_TRUE(fits("40", "50", "10"));
    EXPECT_FALSE(fits("40", "51", "10"));
    EXPECT_FALSE(fits("40", "70", "-10"));
    EXPECT_FALSE(fits("40", "-10", "70"));
    EXPECT_TRUE(fits("130", "-10", "-5"));
    EXPECT_TRUE(fits("130", "-30", "0"));
    EXPECT_FALSE(fits("130", "-31", "0"));
    EXPECT_FALSE(fits("100", "1", "0"));
}

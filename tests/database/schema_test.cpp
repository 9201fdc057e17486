#include "runtime/database/installation.h"

#include <gtest/gtest.h>

class BusinessSchema : public testing::Test {
protected:
    void SetUp() override {
        ASSERT_TRUE(db.Connect("memory:"));
        Installation::prepare(db, ":/database");
    }
    void TearDown() override { Schema::setCurrent({}); }

    u_transaction db;
};

TEST_F(BusinessSchema, EveryTableCanBeRead) {
    for (const auto& table : Schema::current().tables()) {
        db.Open("select * from " + table.name);
        EXPECT_EQ(db.SQLCode, 0) << db.SQLErrText.toStdString();
    }
}

TEST_F(BusinessSchema, RefusesAnAveragePriceOfZeroOrLess) {
    ASSERT_TRUE(db.Execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, kcl, pjjj) values ('P1', 10, 5)"));
    const struct {
        const char* part;
        Any quantity, price;
        bool accepted;
    } cases[] = {
        {"P1", 5, 8, true},    {"p1 ", -10, 5, true}, // nothing left
        {"P1", -5, 10, false},                        // five pieces worth nothing
        {"P1", -4, 20, false},                        // … or less than nothing
        {"P1", -20, 1, false},                        // a debt of pieces with a value
        {"P2", 3, 1, true},    {"P2", 3, 0, false},   {"P2", 3, Null, false}, {"P2", Null, 4, true},
    };
    for (const auto& one : cases) {
        const bool done = db.Execute("insert into qp_jhdmx (yw_code, pjbm, sl, dj) values ('1', ?, ?, ?)",
                                     {one.part, one.quantity, one.price});
        EXPECT_EQ(done, one.accepted) << one.part << one.quantity.toLong().toInt() << db.SQLErrText.toStdString();
        EXPECT_EQ(db.SQLDBCode, one.accepted ? 0 : -267);
    }
    EXPECT_FALSE(db.Execute("update qp_jhdmx set dj = 0 where pjbm = 'P2'"));
    EXPECT_EQ(db.SQLDBCode, -267);
}

/*
 * Checks how a party is found by code and how the owner of a car is found by name. Customers and
 * suppliers lie in four tables whose codes may coincide, so the first test fills them with
 * overlapping codes and reads each with or without a named table. The second stores one customer
 * per name and asks for him with his own plate and with another one.
 */
#include "common/parties/party.h"

#include "common/parties/partners.h"
#include "tests/support/office.h"

namespace {
using PartyTest = Office;

// Codes of other programs begin as they like, and each table counts for itself.
TEST_F(PartyTest, IsFoundByHisCode) {
    // LSKH-2, R1 and R2 are also put into the sales table, and 001 into the suppliers, to show
    // which record wins.
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, address) values ('QXKH-1', '李明', 'a'), "
            "('0815', '李四', 'a'), ('001', '王五', 'a'), ('YXKH-9', '赵六', 'a'), ('LSKH-2', '钱七', 'a'), "
            "('R1', '甲', 'a'), ('R2', '吴十', 'a')");
    // R2 differs from its namesake by a trailing space only, which still counts as the same
    // person, whereas R1 names two different ones.
    execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz, address) values ('LSKH-1', '赵刚', 'b'), "
            "('老-7', '孙八', 'b'), ('LSKH-2', '周九', 'b'), ('R1', '乙', 'b'), ('R2', '吴十 ', 'b')");
    execute("insert into HY_qxqp_repair_zhengche_kh (kh_bh, kh_name, dz) values ('YXKH-1', '张华', 'c')");
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, dz, sh, khh) "
            "values ('GYSH-1', '宏达', 'd', '4401', '工行'), ('001', '东方', 'd', '', '')");
    const Partners* const suppliers = &Partners::suppliers;
    // Without a keeper, LSKH-2 comes from the sales table although the repair table has it too,
    // but YXKH-9 is still found among repair customers. 001 gives the supplier only when the
    // suppliers are named.
    const struct {
        const char *code, *name, *address;
        const Partners* keeper = nullptr;
    } parties[] = {
        {"QXKH-1", "李明", "a"},
        {"LSKH-1", "赵刚", "b"},
        {"YXKH-1", "张华", "c"},
        {"GYSH-1", "宏达", "d", suppliers},
        {"0815", "李四", "a"},
        {"老-7", "孙八", "b"},
        {"YXKH-9", "赵六", "a"},
        {"LSKH-2", "周九", "b"},
        {"001", "王五", "a"},
        {"001", "东方", "d", suppliers},
        {"R1", "甲", "a", &Partners::repairCustomers},
        {"R2", "吴十", "a"},
    };
    for (const auto& [code, name, address, keeper] : parties) {
        const auto party = Party::read(code, keeper);
        // Must stop the test on failure, as the lines below dereference the party.
        ASSERT_TRUE(party) << code;
        EXPECT_EQ(party->code.text(), code);
        EXPECT_EQ(party->name.text(), name);
        EXPECT_EQ(party->address.text(), address);
    }
    EXPECT_EQ(Party::read("GYSH-1", suppliers)->taxNumber.text(), "4401");
    EXPECT_EQ(Party::read("GYSH-1", suppliers)->bank.text(), "工行");
    // R1 is refused here because two tables hold it with different names; naming the keeper, as
    // above, resolves it. "1" doesn't match 001 either.
    for (const String& code : {String("QXKH-2"), String("1"), String("R1"), String(""), String(Null)})
        EXPECT_FALSE(Party::read(code)) << code.text().toStdString();
}

// Who is called as walk-ins are isn't taken for another one of them, and nobody is asked.
TEST_F(PartyTest, IsAskedForAmongNamesakesUnlessTheNameIsAnybodys) {
    const struct {
        const char* name;
        bool isAnybody;
    } cases[] = {{"散客", true},    {"过路客 ", true}, {"现金客户", true},    {"师傅", true},
                 {"李师傅", false}, {"张先生", false}, {"顺达大客户", false}, {"客人王", false}};
    for (const auto& [name, isAnybody] : cases) {
        SCOPED_TRACE(name);
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, mc) values (?, ?, '粤A1')",
                {name, name});
        EXPECT_EQ(Party::isAnybody(name), isAnybody);
        // An answer is prepared only where a question is expected, namely for a real name with a
        // plate that isn't stored.
        if (!isAnybody)
            Desk::answer(1);
        EXPECT_EQ(Party::askOwner(name, "粤B2").has_value(), !isAnybody);
        EXPECT_TRUE(Party::askOwner(name, "粤A1"));
    }
}
} // namespace

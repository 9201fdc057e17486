#include "common/parties/party.h"

#include "tests/support/office.h"

namespace {
using PartyTest = Office;

TEST_F(PartyTest, IsFoundByTheBeginningOfHisCode) {
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, cz, address) values ('QXKH-1', '李明', 'a')");
    execute("insert into BA_qxqp_repair_salecustomer_info (customer_id, cz, address) values ('LSKH-1', '赵刚', 'b')");
    execute("insert into HY_qxqp_repair_zhengche_kh (kh_bh, kh_name, dz) values ('YXKH-1', '张华', 'c')");
    execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name, dz, sh, khh) "
            "values ('GYSH-1', '宏达', 'd', '4401', '工行')");
    const struct {
        const char *code, *name, *address, *taxNumber, *bank;
    } parties[] = {{"QXKH-1", "李明", "a", "", ""},
                   {"LSKH-1", "赵刚", "b", "", ""},
                   {"YXKH-1", "张华", "c", "", ""},
                   {"GYSH-1", "宏达", "d", "4401", "工行"}};
    for (const auto& [code, name, address, taxNumber, bank] : parties) {
        const auto party = Party::read(code);
        ASSERT_TRUE(party) << code;
        EXPECT_EQ(party->code.text(), code);
        EXPECT_EQ(party->name.text(), name);
        EXPECT_EQ(party->address.text(), address);
        EXPECT_EQ(party->taxNumber.text(), taxNumber);
        EXPECT_EQ(party->bank.text(), bank);
    }
    for (const String& code : {String("QXKH-2"), String("1"), String(""), String(Null)})
        EXPECT_FALSE(Party::read(code)) << code.text().toStdString();
}
} // namespace

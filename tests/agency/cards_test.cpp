/*
 * Drives the two agency cards by mouse and keyboard and compares what they show and store. A test
 * prepares rows with SQL, onCard opens a card as "NEW" or "MODI", the steps type and save, and row
 * reads the stored record back. A saved new card goes on with an empty next record, so such steps
 * end with a click on cb_exit, while steps that change a stored record can end with the save.
 * Statements executed in the middle of the steps play another workstation that writes while the
 * card is open.
 */
#include "tests/agency/agencydesk.h"

#include "common/globals.h"
#include "groundwork/dates/uo_comctl_month_fordw.h"
#include "runtime/values/clock.h"
#include "tests/support/answers.h"

namespace {
// The first card stores into Car_daiban_baoxian_info_list under 业务编号, the second into
// Car_daiban_baoxian_info under 代办编号.
const char *const insuranceCard = "w_car_daiban_baoxian_add_new", *const singleCard = "w_car_daiban_baoxian_add";

class AgencyCards : public AgencyDesk {};

TEST_F(AgencyCards, AnInsuranceIsEnteredByKeyboard) {
    onCard(insuranceCard, "NEW", "", [](w_agency_card& card) {
        // Without a customer the save is refused, and the focus goes to the button that chooses
        // one.
        EXPECT_EQ(refusal(card), "客户名称不能为空,请输入客户名称!");
        EXPECT_TRUE(card.cb_select.hasFocus());
        pickCustomer(card);
        // The pairs stand in tab order. An empty text means that the field is passed with Tab and
        // keeps what it has, for instance the plate that came with the customer.
        const std::pair<const char*, const char*> typed[] = {
            {"车牌号", ""},       {"车型", ""},         {"品牌", "丰田"},     {"车架号", ""},
            {"发动机号", ""},     {"座位", "5"},        {"车辆购买时间", ""}, {"购买价格", ""},
            {"结算方式", ""},     {"保险公司", ""},     {"业务员", ""},       {"驾驶员姓名", ""},
            {"驾驶员电话", ""},   {"驾驶证号", ""},     {"被保险人", "张三"}, {"身份证号码", ""},
            {"联系电话", ""},     {"强险单号", "PDZA"}, {"强险起始时间", ""}, {"强险截止时间", ""},
            {"商险单号", "PDAA"}, {"商险起始时间", ""}, {"商险截止时间", ""}, {"强险保费", "950"},
            {"商险保费", "3000"}, {"缴费时间", ""},     {"强险返点", ""},     {"商险返点", "0.05"},
            {"车船税", "360"},    {"手续费", "50"},     {"代办成本", ""},     {"保险项目明细", ""},
            {"备注", "年付"}};
        for (const auto& [column, text] : typed) {
            // Stops at the first column out of order, since the texts after it would go into the
            // wrong fields.
            ASSERT_EQ(card.dw_1.GetColumnName(), column);
            if (*text)
                Desk::type(card.dw_1, text);
            if (column == std::string("手续费")) {
                // The premiums 950 and 3000, the tax 360 and the fee 50 make 4360. The total has
                // to be right before Tab leaves the field.
                EXPECT_EQ(item(card, "合计金额"), "4360") << "while it is being typed";
            }
            // The cursor stays in the last field, so the save also has to take over text that no
            // Tab has confirmed.
            if (column != std::string("备注"))
                Desk::press(card.dw_1, Qt::Key_Tab);
        }
        save(card);
        // The number consists of a prefix, the date as yymmdd, the clerk and a counter. The record
        // just saved took 0001, so the card already shows the next one.
        EXPECT_EQ(item(card, "业务编号"), "WXDBBX-170106-01-0002");
        EXPECT_EQ(item(card, "客户名称"), "");
        Desk::click(card.cb_exit);
    });
    EXPECT_EQ(row(records, "业务编号 代办时间 操作时间 录入人 是否审核"),
              "WXDBBX-170106-01-0001 2017-01-06 10:01:00 2017-01-06 10:01:00 01 0");
    // 950 + 3000 = 3950 is due. Only the second premium has a rate, so the rebate is 3000 * 0.05 =
    // 150; it isn't taken off the total.
    EXPECT_EQ(row(records, "应缴保费 合计返点 合计金额"), "3950 150 4360");
    EXPECT_EQ(row(records, "客户编码 客户名称 车牌号 车型 联系电话 发动机号 车架号 驾驶证号 身份证号码"),
              "QXKH-1 张三 粤A12345 凯美瑞 13800000000 F1 C1 440106 440106");
}

// Not of the moment at which the one before was saved
TEST_F(AgencyCards, ANewOneIsOfTheMomentItIsBegun) {
    onCard(insuranceCard, "NEW", "", [](w_agency_card& card) {
        // The card is opened before the clocks are moved, and the second record's card is begun
        // while they still show the 7th. Both records must nevertheless get the day on which the
        // clerk starts to fill them in.
        for (const int day : {7, 8}) {
            Clock::setWorkstation(QDateTime({2017, 1, day}, {8, 0}));
            // The server is a minute ahead of the workstation, so the expected 08:01 tells whose
            // time is stored.
            Clock::setServer(QDateTime({2017, 1, day}, {8, 1}));
            if (day == 7)
                pickCustomer(card);
            Desk::enter(card.dw_1, 1, "强险保费", "950");
            // On the 7th the customer comes first, on the 8th a premium does. Either has to count
            // as the beginning.
            if (day == 8)
                pickCustomer(card);
            save(card);
        }
        Desk::click(card.cb_exit);
    });
    for (const char* const day : {"07", "08"})
        EXPECT_EQ(row(records, "代办时间 操作时间", QString("业务编号 = 'WXDBBX-1701%1-01-0001'").arg(day)),
                  QString("2017-01-%1 08:01:00 2017-01-%1 08:01:00").arg(day).toStdString());
}

TEST_F(AgencyCards, ChoosingTheSameCustomerAgainKeepsWhatWasTyped) {
    onCard(insuranceCard, "NEW", "", [](w_agency_card& card) {
        pickCustomer(card);
        Desk::enter(card.dw_1, 1, "驾驶证号", "440199");
        // The stored name changes while the card is open. Choosing the customer again fetches the
        // new name but must not put his stored licence number 440106 over the typed 440199.
        execute("update BA_qxqp_repair_repaircustomer_info set cz = '张三丰'");
        pickCustomer(card);
        EXPECT_EQ(item(card, "驾驶证号") + item(card, "客户名称") + item(card, "车型"), "440199张三丰凯美瑞");
        save(card);
        Desk::click(card.cb_exit);
    });
}

// Numbers that he says at the counter
TEST_F(AgencyCards, WhatWasTypedStaysWhoeverIsChosen) {
    execute("update BA_qxqp_repair_repaircustomer_info set phone = '', card_id = ''");
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz, phone, card_id) "
            "values ('QXKH-2', '粤B1', '李四', '138', '440107')");
    onCard(insuranceCard, "NEW", "", [](w_agency_card& card) {
        // Typed before there is a customer, so it must outlast each choice that follows.
        Desk::enter(card.dw_1, 1, "联系电话", "139");
        pickCustomer(card);
        EXPECT_EQ(item(card, "联系电话"), "139");
        Desk::clickCell(card.dw_1, 1, "车架号");
        // Clears the C1 that came with the customer. An emptied field doesn't count as typed:
        // choosing him again at the end brings C1 back.
        Desk::press(card, Qt::Key_Delete);
        pickCustomer(card, "李四"); // by mistake
        EXPECT_EQ(item(card, "联系电话") + " " + item(card, "身份证号码"), "139 440107");
        pickCustomer(card);
        save(card);
        Desk::click(card.cb_exit);
    });
    // The two spaces enclose an empty identity number: his own was emptied above, and the 440107
    // of the customer chosen by mistake must not remain.
    EXPECT_EQ(row(records, "客户名称 联系电话 身份证号码 车架号"), "张三 139  C1");
}

TEST_F(AgencyCards, APlateTypedOverAnothersLeavesNoneOfHisNumbers) {
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz) values ('QXKH-2', '粤B1', '李四')");
    onCard(singleCard, "NEW", "", [](w_agency_card& card) {
        pickCustomer(card); // by mistake
        Desk::clickCell(card.dw_1, 1, "车辆代码");
        // Goes to whatever has the focus, which is the cell just clicked.
        Desk::type(card, "粤B1");
        pickCustomer(card, "李四");
        // The second customer has neither engine nor chassis number, so nothing but his name may
        // come out; F1 or C1 would be left over from the first one.
        EXPECT_EQ(item(card, "客户名称") + item(card, "发动机号") + item(card, "底盘号"), "李四");
        Desk::answer(no);
        Desk::click(card.cb_exit);
    });
}

TEST_F(AgencyCards, AStoredOneHasItsOwnNumbersAgainAfterAMistake) {
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz, phone) "
            "values ('QXKH-2', '粤B1', '李四', '138')");
    insurance("X1", 100);
    // Phone and plate now differ from those in the customer table, so it shows which of the two
    // the card takes.
    execute("update Car_daiban_baoxian_info_list set 联系电话 = '139', 车牌号 = '粤A9'");
    onCard(insuranceCard, "MODI", "X1", [](w_agency_card& card) {
        Desk::answer(yes);
        // Going back to the record's own customer brings back the record's plate and phone, not
        // the customer table's 粤A12345 and 13800000000. The third round chooses him twice in a
        // row, which must change nothing.
        for (const auto& [name, numbers] :
             {std::pair("李四", "粤B1 138"), {"张三", "粤A9 139"}, {"张三", "粤A9 139"}}) {
            pickCustomer(card, name);
            EXPECT_EQ(item(card, "车牌号") + " " + item(card, "联系电话"), numbers);
        }
        save(card);
    });
    // The record had no engine number of its own, so F1 is filled in from the customer table.
    EXPECT_EQ(row(records, "客户名称 车牌号 联系电话 发动机号"), "张三 粤A9 139 F1");
}

// The policy and who is insured would stay the first one's.
TEST_F(AgencyCards, AStoredInsuranceBecomesAnothersOnlyIfMeant) {
    insurance("X1", 100);
    execute("update Car_daiban_baoxian_info_list set 客户编码 = 'QXKH-2', 客户名称 = '李四', 车牌号 = '粤B1'");
    // QXKH-0 has the same name as the record's customer QXKH-2 but another id and car, so a
    // comparison by name alone would take them for one.
    execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cz) "
            "values ('QXKH-2', '粤B1', '李四'), ('QXKH-3', '粤C1', '王五'), ('QXKH-0', '粤D1', '李四')");
    onCard(insuranceCard, "MODI", "X1", [](w_agency_card& card) {
        // With "no" the card keeps its customer, with "yes" it takes the chosen one.
        for (const auto& [answer, name] : {std::pair(no, "李四"), {yes, "张三"}}) {
            Desk::answer(answer);
            pickCustomer(card);
            EXPECT_TRUE(Desk::lastBox().text.endsWith("X1（李四）已经保存。要把它改成 张三 粤A12345 的吗?"));
            EXPECT_EQ(item(card, "客户名称"), name);
        }
        pickCustomer(card); // him again
        Desk::answer(no);
        pickCustomer(card, "王五");
        // The card shows another customer by now, but the question still names the one the record
        // is stored for.
        EXPECT_TRUE(Desk::lastBox().text.contains("（李四）已经保存。"));
        pickCustomer(card, "粤B1"); // whose it is
        EXPECT_EQ(item(card, "车牌号") + item(card, "联系电话"), "粤B1") << "without the other one's number";
        // Same name, but another customer id, so an answer is needed again.
        Desk::answer(yes);
        pickCustomer(card, "粤D1"); // his other car
        EXPECT_EQ(item(card, "车牌号"), "粤D1");
        Desk::answer(yes);
        pickCustomer(card);
        save(card);
    });
    EXPECT_EQ(row(records, "客户编码 客户名称"), "QXKH-1 张三");
}

TEST_F(AgencyCards, EnterGoesFromTheLastFieldToTheSave) {
    for (const char* const kind : {insuranceCard, singleCard})
        onCard(kind, "NEW", "", [](w_agency_card& card) {
            EXPECT_TRUE(card.cb_select.hasFocus());
            // 备注 is the last field of both cards; Enter there leads to the button instead of a
            // further field.
            Desk::clickCell(card.dw_1, 1, "备注");
            Desk::press(card, Qt::Key_Return);
            EXPECT_TRUE(card.cb_save.hasFocus());
        });
}

TEST_F(AgencyCards, TotalsAreThoseOfWhatIsStored) {
    insurance("X1", 0);
    // Fills the list of insurers that 保险公司 is checked against; a name outside it is refused below.
    execute("insert into HY_qxqp_repair_baoxian_info (mc, tybz) values ('华信保险', 0)");
    onCard(insuranceCard, "MODI", "X1", [](w_agency_card& card) {
        Desk::enter(card.dw_1, 1, "强险保费", "333.33");
        Desk::enter(card.dw_1, 1, "强险返点", "0.15");
        // 333.33 * 0.15 = 49.9995, rounded to 50.
        EXPECT_EQ(item(card, "合计返点"), "50");
        Desk::clickCell(card.dw_1, 1, "强险起始时间");
        // February has no 30th. The text can be typed, but the save refuses it.
        Desk::type(card.dw_1, "20170230");
        EXPECT_EQ(refusal(card), "请在“强险起始时间”中输入正确的内容!");
        Desk::type(card, "20170203"); // the cursor is back there, in place of the wrong one
        Desk::clickCell(card.dw_1, 1, "手续费");
        Desk::type(card.dw_1, "12x");
        EXPECT_EQ(refusal(card), "请在“手续费”中输入正确的内容!");
        // Neither of the refused saves may count as a change made.
        EXPECT_EQ(card.is_update, 0);
        Desk::type(card, "12");
        Desk::clickCell(card.dw_1, 1, "保险公司");
        Desk::type(card, "平安");
        EXPECT_EQ(refusal(card), "请在“保险公司”中输入正确的内容!\n请先在“设置 - 保险公司”中增加。");
        // Sets the value without any typing, so the total has to be worked out at the save and not
        // only on input.
        card.dw_1.SetItem(1, "车船税", 20); // not typed
        save(card);
    });
    // 333.33 + 12 + 20 = 365.33.
    EXPECT_EQ(row(records, "强险保费 强险起始时间 车船税 合计金额"), "333.33 2017-02-03 00:00:00 20 365.33");
}

// Neither a total that another program has stored alone, nor another record with the same number
TEST_F(AgencyCards, ARemarkChangesNothingElse) {
    insurance("X1", 500);
    const auto remark = [](w_agency_card& card) {
        // Touches a single field that has no part in the sums, so a changed total can only come
        // from the card itself.
        Desk::enter(card.dw_1, 1, "备注", "年付");
        save(card);
    };
    onCard(insuranceCard, "MODI", "X1", remark);
    EXPECT_EQ(row(records, "合计金额 备注"), "500 年付");
    // The opposite case: a premium is stored but no total. Here the save does fill it in, from the
    // 950.
    execute("update Car_daiban_baoxian_info_list set 合计金额 = null, 强险保费 = 950, 备注 = ''");
    onCard(insuranceCard, "MODI", "X1", remark);
    EXPECT_EQ(row(records, "合计金额"), "950") << "or it could never be audited";
    execute("update Car_daiban_baoxian_info_list set 合计返点 = 95"); // without its rate
    onCard(insuranceCard, "MODI", "X1", [](w_agency_card& card) {
        Desk::enter(card.dw_1, 1, "手续费", "20");
        save(card);
    });
    // The fee makes 950 + 20 = 970. The rebate of 95 has no rate to follow from, so it stays
    // instead of becoming 0.
    EXPECT_EQ(row(records, "合计返点 合计金额"), "95 970");

    // Both records share number and policy, so only the list's current row tells which one is
    // meant.
    execute("insert into Car_daiban_baoxian_info (代办编号, 保险单号, 客户名称, 是否审核) "
            "values ('DB-1', 'P1', '李四', '1'), ('DB-1', 'P1', '张三', '0')");
    DataWindow list(nullptr, "dw_car_daiban_baoxian_list", {});
    list.SetTransObject(sqlca);
    list.Retrieve();
    list.SetRow(2);
    EXPECT_EQ(list.rereadRow(2), 1);
    EXPECT_EQ(list.GetItemString(2, "客户名称").text(), "张三");
    // onCard passes no list, so the window is opened by hand here, with the list whose second row
    // the card is to change.
    Desk::inNextWindow([&](Window& window) { remark(static_cast<w_agency_card&>(window)); });
    OpenWithParm(singleCard, str_bw_open{"MODI", "DB-1", "", &list});
    EXPECT_EQ(row("Car_daiban_baoxian_info", "客户名称", "备注 = '年付'"), "张三");
}

// Other programs store it without its single premiums.
TEST_F(AgencyCards, WhatATotalHoldsBeyondItsChargesStaysUntilAPremiumIsTyped) {
    insurance("X1", 520);
    execute("update Car_daiban_baoxian_info_list set 车船税 = 20");
    // The total 520 holds 20 of tax and 500 of unexplained premium. A fee of 950 is added to it:
    // 1470. In the second round the typed premium replaces the 500: 950 + 20 + 950 = 1920. That
    // round needs the fee saved by the first.
    for (const auto& [column, total] : {std::pair("手续费", "1470"), {"强险保费", "1920"}})
        onCard(insuranceCard, "MODI", "X1", [&](w_agency_card& card) {
            Desk::enter(card.dw_1, 1, column, "950");
            EXPECT_EQ(item(card, "合计金额"), total);
            save(card);
        });
}

TEST_F(AgencyCards, RatesArePartsOfThePremium) {
    insurance("X1", 0);
    onCard(insuranceCard, "MODI", "X1", [](w_agency_card& card) {
        Desk::enter(card.dw_1, 1, "强险保费", "1000");
        Desk::clickCell(card.dw_1, 1, "强险返点");
        // A percentage is taken as a fraction: 12.5% is 0.125, and 1000 * 0.125 = 125.
        Desk::type(card, "12.5%");
        EXPECT_EQ(item(card, "合计返点"), "125") << "while it is being typed";
        Desk::answer(no);
        // A bare 15 would be 15 times the premium, so the card asks. After "no" the cursor is
        // still in the field and 15% replaces the text.
        Desk::enter(card.dw_1, 1, "商险返点", "15");
        EXPECT_TRUE(Desk::lastBox().text.startsWith("返点将是保费的 15 倍"));
        Desk::type(card, "15%");
        save(card);
    });
    // The second rate adds nothing to the rebate, as there is no premium for it.
    EXPECT_EQ(row(records, "强险返点 商险返点 合计返点"), "0.125 0.15 125");
}

// A rate from one clerk and a premium from another
TEST_F(AgencyCards, TotalsFollowFromWhatBothHaveEntered) {
    insurance("X1", 0);
    execute("update Car_daiban_baoxian_info_list set 应缴保费 = 0, 合计返点 = 0");
    onCard(insuranceCard, "MODI", "X1", [](w_agency_card& card) {
        Desk::enter(card.dw_1, 1, "强险返点", "0.05");
        // The other clerk's premium arrives after this card was read, when its own rebate is still
        // worked out from no premium.
        execute("update Car_daiban_baoxian_info_list set 强险保费 = 1000, 应缴保费 = 1000, 合计金额 = 1000");
        // The refused save brings in the stored premium and keeps the typed rate. The second save
        // then stores 1000 * 0.05 = 50.
        EXPECT_TRUE(refusal(card).ends_with("请核对最新内容后再保存。"));
        save(card);
    });
    EXPECT_EQ(row(records, "强险保费 强险返点 合计返点 合计金额"), "1000 0.05 50 1000");
}

TEST_F(AgencyCards, NumbersAreUniqueAndNeverCut) {
    // A long clerk id with a hyphen of its own: the counter has to be found behind it, and the
    // number must not lose its end.
    gs_operid = "guangzhou-07";
    const struct {
        const char *card, *table, *number, *prefix;
    } cases[] = {{insuranceCard, "Car_daiban_baoxian_info_list", "业务编号", "WXDBBX-170106-"},
                 {singleCard, "Car_daiban_baoxian_info", "代办编号", "DB-170106-"}};
    for (const auto& each : cases) {
        const auto take = [&](const char* rest) {
            execute(QString("insert into %1 (%2) values (?)").arg(each.table, each.number),
                    {QString(each.prefix) + rest});
        };
        // Each clerk has a counter of his own, so this 0077 must not influence the next number.
        take("02-0077"); // somebody else's
        take("guangzhou-07-9998");
        onCard(each.card, "NEW", "", [&](w_agency_card& card) {
            EXPECT_EQ(item(card, each.number), std::string(each.prefix) + "guangzhou-07-9999");
            pickCustomer(card);
            // The card shows 9999 but has not stored it. When it saves, the number is gone and it
            // has to move on to 10000.
            take("guangzhou-07-9999"); // by another workstation
            // This card refuses to save without a policy number.
            if (each.card == singleCard)
                card.dw_1.SetItem(1, "保险单号", "P1");
            save(card);
            // As text, 10000 sorts before 9999. Reaching 10001 shows that the counter is compared
            // as a number and may grow to five digits.
            EXPECT_EQ(item(card, each.number), std::string(each.prefix) + "guangzhou-07-10001");
            Desk::click(card.cb_exit);
        });
        EXPECT_EQ(count(QString("%1 where 客户名称 = '张三' and %2 like '%-10000'").arg(each.table, each.number)), 1);
    }
}

// Other programs store some without a number.
TEST_F(AgencyCards, TheNextNewCardHoldsNobodyElsesRecord) {
    execute("insert into Car_daiban_baoxian_info (客户名称, 保险单号) values ('李四', 'P0')");
    onCard(singleCard, "NEW", "", [](w_agency_card& card) {
        pickCustomer(card);
        Desk::enter(card.dw_1, 1, "保险单号", "P1");
        save(card);
        // The card begun after the save must hold its one new row and not also fetch the record
        // that has no number.
        EXPECT_EQ(card.dw_1.RowCount(), 1);
        Desk::click(card.cb_exit);
    });
}

TEST_F(AgencyCards, AuditedRecordsAreOnlyRead) {
    insurance("X1", 100, "1");
    insurance("X2", 100);
    onCard(insuranceCard, "MODI", "X1", [](w_agency_card& card) {
        // An audited record can be printed, but there is nothing to change it with; typing into a
        // cell has no effect either.
        EXPECT_FALSE(card.cb_save.Visible() || card.cb_select.Visible());
        EXPECT_TRUE(card.cb_print.Visible());
        Desk::clickCell(card.dw_1, 1, "品牌");
        Desk::type(card.dw_1, "x");
        EXPECT_EQ(item(card, "品牌"), "");
        Desk::click(card.cb_exit);
    });
    onCard(insuranceCard, "MODI", "X2", [](w_agency_card& card) {
        Desk::enter(card.dw_1, 1, "强险保费", "70");
        // Audited after the card was opened, so the buttons are still there and the save itself
        // has to notice.
        execute("update Car_daiban_baoxian_info_list set 是否审核 = '1' where 业务编号 = 'X2'");
        EXPECT_EQ(refusal(card), "保存数据错误!\n该单已经审核，不能再修改。");
        // Closing with unsaved input asks first. Answer 3 keeps the card open, "no" gives the
        // input up.
        Desk::answer(3);
        Desk::closeBox(card);
        EXPECT_FALSE(card.isClosed());
        Desk::answer(no);
        Desk::click(card.cb_exit);
    });
    EXPECT_EQ(row(records, "合计金额", "业务编号 = 'X2'"), "100");
}

TEST_F(AgencyCards, DatesComeFromTheCalendar) {
    insurance("X1", 100);
    onCard(insuranceCard, "MODI", "X1", [](w_agency_card& card) {
        Desk::clickCell(card.dw_1, 1, "强险起始时间");
        Desk::press(card.dw_1, Qt::Key_Down, Qt::AltModifier);
        ASSERT_TRUE(uo_comctl_month_fordw::current());
        // Return takes the day the calendar opens with, which is the current one, 2017-01-06.
        Desk::press(*uo_comctl_month_fordw::current(), Qt::Key_Return);
        EXPECT_EQ(item(card, "强险起始时间"), "2017-01-06 00:00:00");
        // The event returns 1 either way, but a protected field gets no calendar. The unprotected
        // round comes last, so that a calendar is open for the next click to close.
        for (const bool isProtected : {true, false}) {
            card.dw_1.set_edit_protect(isProtected);
            EXPECT_EQ(card.dw_1.TriggerEvent("ue_dwndropdown"), 1);
            EXPECT_EQ(uo_comctl_month_fordw::current() != nullptr, !isProtected);
        }
        Desk::clickCell(card.dw_1, 1, "保险公司");
        EXPECT_FALSE(uo_comctl_month_fordw::current());
        Desk::answer(no);
        Desk::click(card.cb_exit);
    });
}

TEST_F(AgencyCards, ASingleServiceIsEnteredAndPrinted) {
    // The print takes its heading t_1 from this field.
    execute("update fb_khzl set gs = '顺达汽修'");
    onCard(singleCard, "NEW", "", [](w_agency_card& card) {
        EXPECT_EQ(item(card, "代办编号"), "DB-170106-01-0001");
        pickCustomer(card);
        // It counts as the same plate: the engine and chassis numbers stay, and it is stored in
        // ordinary letters.
        Desk::enter(card.dw_1, 1, "车辆代码", "粤Ａ１２３４５"); // his, in full-width letters
        EXPECT_EQ(refusal(card), "保险单号不能为空,请输入保险单号!");
        Desk::type(card, "P1"); // the message left the cursor there
        Desk::answer(yes);
        // Registered before the click, because saving with "yes" opens the preview at once.
        Desk::inNextWindow([](Window& preview) { EXPECT_EQ(preview.ClassName(), "w_printtool"); });
        Desk::click(card.cb_save);
        EXPECT_TRUE(Desk::lastBox().text.contains("不记账。\n要向客户收款，请另开“财务 - 客户费用”"));
        EXPECT_EQ(card.dw_print.Describe("t_1.text").text(), "顺达汽修");
        EXPECT_EQ(card.dw_print.GetItemString(1, "客户名称").text(), "张三");
        Desk::click(card.cb_exit);
    });
    EXPECT_EQ(row("Car_daiban_baoxian_info", "代办编号 代办时间 客户名称 车辆代码 发动机号 底盘号 保险单号"),
              "DB-170106-01-0001 2017-01-06 00:00:00 张三 粤A12345 F1 C1 P1");

    // Other programs print and change it, too.
    EXPECT_EQ(answers("dw_car_daiban_baoxian_add_print", {"DB-170106-01-0001"}, "厂牌型号"), "DB-170106-01-0001");
    // The print's column names don't tell their contents: 厂牌型号 holds the record's number and 产地
    // the plate. These two checks keep it that way.
    EXPECT_EQ(answers("dw_car_daiban_baoxian_add_print", {"DB-170106-01-0001"}, "产地"), "粤A12345");
    DataStore list("dw_car_daiban_baoxian_list");
    list.SetTransObject(sqlca);
    ASSERT_EQ(list.Retrieve(), 1);
    // A record stored by the card has to remain changeable through the list as well.
    list.SetItem(1, "审核人", "李四");
    EXPECT_EQ(list.Update(), 1);
    sqlca.Commit();
    EXPECT_EQ(row("Car_daiban_baoxian_info", "审核人"), "李四");
}
} // namespace

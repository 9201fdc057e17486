/*
 * Prepares a database with one customer and gives tests short steps for entering, saving and
 * listing agency records. SetUp stores the customer, onCard opens a card and has the test's steps
 * run inside it, and the steps call pickCustomer, save or refusal, which click as a clerk would.
 * In these, the answer to a message box is set before the click that raises it.
 */
#pragma once

#include "agency/w_agency_card.h"
#include "agency/w_car_daiban_baoxian_list.h"
#include "groundwork/dialogs/w_select.h"
#include "tests/ledger/settlement/statementdesk.h"

// 张三 has a car, and the clerk 01 arranges insurances on 2017-01-06.
class AgencyDesk : public StatementDesk {
protected:
    static constexpr int yes = 1, no = 2;
    inline static const QString records = "Car_daiban_baoxian_info_list", items = "HY_qxqp_repair_jiesuan_main";

    static void business() {
        open();
        execute("insert into BA_qxqp_repair_repaircustomer_info (customer_id, mc, cx, cz, phone, fdjhm, cjhm, card_id) "
                "values ('QXKH-1', '粤A12345', '凯美瑞', '张三', '13800000000', 'F1', 'C1', '440106')");
    }
    void SetUp() override {
        Office::SetUp();
        business();
    }

    static void onCard(const char* card, const char* mode, const char* code,
                       const std::function<void(w_agency_card&)>& steps) {
        // The steps are registered first because OpenWithParm opens the window they are meant for.
        // They are captured by reference, so they have to run before onCard returns.
        Desk::inNextWindow([&](Window& window) { steps(static_cast<w_agency_card&>(window)); });
        OpenWithParm(card, str_bw_open{mode, code, "", nullptr});
    }
    static void pickCustomer(w_agency_card& card, const char* name = "张三") {
        Desk::inNextWindow([=](Window& window) {
            auto& picker = static_cast<w_select&>(window);
            Desk::type(picker.sle_1, name);
            Desk::press(picker.sle_1, Qt::Key_Return);
        });
        Desk::click(card.cb_select);
    }
    static void save(w_agency_card& card) {
        Desk::answer(no); // not printed
        Desk::click(card.cb_save);
        // Only the first line of the question is compared; what stands below it may vary.
        EXPECT_EQ(Desk::lastBox().text.section('\n', 0, 0), "数据保存成功，你确定要打印吗?");
    }
    static std::string refusal(w_agency_card& card) {
        Desk::answer(1);
        Desk::click(card.cb_save);
        return Desk::lastBox().text.toStdString();
    }
    static std::string item(const w_agency_card& card, const char* column) {
        return String(card.dw_1.at(1, column)).text().toStdString();
    }

    // Single premiums and charges stay unset, so the total stands alone in the record. An audit
    // mark of "0" leaves it open for changes, "1" makes it read-only in the card.
    static void insurance(const char* number, const Any& total, const char* audited = "0") {
        execute("insert into Car_daiban_baoxian_info_list (业务编号, 代办时间, 客户编码, 客户名称, 车牌号, 合计金额, "
                "是否审核) values (?, '2017-01-05 08:00:00', 'QXKH-1', '张三', '粤A12345', ?, ?)",
                {number, total, audited});
    }
    static w_car_daiban_baoxian_list& openList() {
        // A list that is still open is closed, so the caller gets a newly opened one.
        if (Window* const before = openWindow("w_car_daiban_baoxian_list"))
            Close(*before);
        Open("w_car_daiban_baoxian_list");
        return static_cast<w_car_daiban_baoxian_list&>(*openWindow("w_car_daiban_baoxian_list"));
    }
    static void press(w_car_daiban_baoxian_list& list, const char* caption) {
        list.dw_toolbar.button(caption)->click();
        Desk::settle();
    }
};

/*
 * Checks the order in which Tab and Return lead through windows. The helpers press a key a number
 * of times and write down where the cursor is after each press, giving one line of text to
 * compare. Dialogs are walked from a callback registered before they open, other windows directly
 * after opening.
 */
#include "catalog/items/w_category_editor.h"
#include "groundwork/dates/uo_comctl_datetime.h"
#include "ledger/settlement/w_sale_sel_4s.h"
#include "runtime/values/functions.h"
#include "tests/support/office.h"

namespace {
// Where the cursor is: a button's words, a column's name, otherwise the kind of field.
QString place(const Window& window) {
    QWidget* const focused = window.focusWidget();
    if (const auto* const button = qobject_cast<QAbstractButton*>(focused))
        return button->text();
    // The focus may be on an editor inside a DataWindow, so the parents are searched for one, and
    // its current column is the answer.
    for (QWidget* widget = focused; widget; widget = widget->parentWidget())
        if (const auto* const dw = qobject_cast<DataWindow*>(widget))
            return dw->GetColumnName();
    return focused ? focused->metaObject()->className() : "";
}

std::string way(Window& window, int key, int steps) {
    // The starting place is included, so 4 steps give 5 places.
    QStringList places{place(window)};
    while (steps-- > 0) {
        Desk::press(window, key);
        places << place(window);
    }
    return places.join(' ').toStdString();
}

std::string wayIn(const char* name, int key, int steps) {
    std::string found;
    // Writes to a local variable by reference. This works because the dialog is walked before Open
    // returns.
    const auto walk = [&](Window& window) { found = way(window, key, steps); };
    Desk::inNextWindow(walk);
    Open(name);
    return found;
}
} // namespace

class KeyboardWays : public Office {};

TEST_F(KeyboardWays, PassDatesWhereTheEyeMeetsThem) {
    EXPECT_EQ(wayIn("w_gzb_choose", Qt::Key_Tab, 4), "工资汇总表 DateField DateField xlz 确定(&O)");
    Desk::inNextWindow([](Window& chooser) {
        // Space changes the choice on the first button, and the field xlz then drops out of the
        // way.
        Desk::press(chooser, Qt::Key_Space);
        EXPECT_EQ(way(chooser, Qt::Key_Tab, 3), "工资汇总表 DateField DateField 确定(&O)");
    });
    Open("w_gzb_choose");
}

// Whoever types both days without looking gets them.
TEST_F(KeyboardWays, LeadFromTheFirstDayOfAPeriodToItsLast) {
    const auto typeDays = [](Window& window) {
        QList<uo_comctl_datetime*> days = window.findChildren<uo_comctl_datetime*>();
        // Hidden date fields would spoil the count and the order. The remaining two are sorted by
        // row and then from left to right, so days[0] is the first day.
        days.removeIf([](const uo_comctl_datetime* day) { return !day->Visible(); });
        ASSERT_EQ(days.size(), 2);
        std::ranges::sort(days, {}, [](const uo_comctl_datetime* day) { return std::pair(day->Y(), day->X()); });
        // Both keys must lead to the last day. The second round uses another month, so days left
        // over from the first can't make it pass.
        for (const auto& [key, first, last] :
             {std::tuple(Qt::Key_Tab, "2016-10-01", "2016-10-31"), {Qt::Key_Return, "2016-11-01", "2016-11-30"}}) {
            days[0]->date(Today()); // some begin with none
            days[0]->SetFocus();
            Desk::type(window, first);
            Desk::press(window, key);
            Desk::type(window, last);
            EXPECT_EQ(gf_getdate(*days[0]).text() + gf_getdate(*days[1]).text(), QString(first) + last);
        }
    };
    for (const char* const name : {"w_gzb_choose", "w_repair_psn_gzb_choose"}) {
        SCOPED_TRACE(name);
        // These two are dialogs and need the callback; the windows in the next loop stay open and
        // are used directly.
        Desk::inNextWindow(typeDays);
        Open(name);
    }
    for (const char* const name :
         {"w_car_cw_ys_detail", "w_car_cw_yf_detail", "w_car_cw_sz", "w_car_cw_bus_ys_report", "w_car_cw_bus_yf_report",
          "w_car_cw_pz_find", "w_repair_car_chezhu_huizong_search", "w_repair_car_jiesuan_case_report"}) {
        SCOPED_TRACE(name);
        Open(name);
        Desk::settle();
        typeDays(*openWindow(name));
        Close(*openWindow(name));
    }
}

TEST_F(KeyboardWays, EndOnTheButtonThatKeepsTheEntry) {
    EXPECT_EQ(wayIn("w_basic_jiesuanfangshi_setup", Qt::Key_Return, 2), "fs je 确定(&O)");
    execute("insert into BA_qxqp_receive_psn_info (jcr, tybz) values ('王芳', 0)");
    Desk::inNextWindow([](Window& window) {
        auto& chooser = static_cast<w_sale_sel_4s&>(window);
        Desk::click(chooser.cb_modify);
        chooser.dw_free.SetColumn("memo"); // near the end of the card
        EXPECT_EQ(way(chooser, Qt::Key_Return, 2), "memo 录入人 保存(&S)");
        // Beyond the button that saves, Tab goes on to 选中.
        Desk::press(chooser, Qt::Key_Tab);
        EXPECT_EQ(place(chooser), "选中");
    });
    Open("w_sale_sel_4s");

    Open("w_basic_qxqp_part_fenlei_add");
    auto& categories = *static_cast<w_category_editor*>(openWindow("w_basic_qxqp_part_fenlei_add"));
    categories.us_addxiaji();
    EXPECT_EQ(way(categories, Qt::Key_Return, 2), "spname memo 保存分类");

    Open("w_car_cw_bus_yf");
    Desk::settle();
    // bz appears twice because two fields on the way have a column of that name.
    EXPECT_EQ(way(*openWindow("w_car_cw_bus_yf"), Qt::Key_Return, 6), "gys_code gys_dz fk_date bz suppyfree bz 保存");
}

// Not to 全选, which would pay everything
TEST_F(KeyboardWays, LeadFromAStatementsHeaderToItsLines) {
    Open("w_car_cw_yfjsd");
    Desk::settle();
    // Five presses pass through the header, and the sixth place must be the column xz in the
    // lines.
    EXPECT_EQ(way(*openWindow("w_car_cw_yfjsd"), Qt::Key_Return, 5), "gys_code gys_sh ban_zh fkfs bz xz");
}

#include "catalog/items/w_category_editor.h"
#include "ledger/settlement/w_sale_sel_4s.h"
#include "tests/support/office.h"

namespace {
// Where the cursor is: a button's words, a column's name, otherwise the kind of field.
QString place(const Window& window) {
    QWidget* const focused = window.focusWidget();
    if (const auto* const button = qobject_cast<QAbstractButton*>(focused))
        return button->text();
    for (QWidget* widget = focused; widget; widget = widget->parentWidget())
        if (const auto* const dw = qobject_cast<DataWindow*>(widget))
            return dw->GetColumnName();
    return focused ? focused->metaObject()->className() : "";
}

std::string way(Window& window, int key, int steps) {
    QStringList places{place(window)};
    while (steps-- > 0) {
        Desk::press(window, key);
        places << place(window);
    }
    return places.join(' ').toStdString();
}

std::string wayIn(const char* name, int key, int steps) {
    std::string found;
    const auto walk = [&](Window& window) { found = way(window, key, steps); };
    Desk::inNextWindow(walk);
    Open(name);
    return found;
}
} // namespace

class KeyboardWays : public Office {};

TEST_F(KeyboardWays, PassDatesWhereTheEyeMeetsThem) {
    EXPECT_EQ(wayIn("w_gzb_choose", Qt::Key_Tab, 5), "工资汇总表 DateField 工资明细表 DateField xlz 确定(&O)");
}

TEST_F(KeyboardWays, EndOnTheButtonThatKeepsTheEntry) {
    EXPECT_EQ(wayIn("w_basic_jiesuanfangshi_setup", Qt::Key_Return, 2), "fs je 确定(&O)");
    Desk::inNextWindow([](Window& window) {
        auto& chooser = static_cast<w_sale_sel_4s&>(window);
        Desk::click(chooser.cb_modify);
        chooser.dw_free.SetColumn("memo"); // near the end of the card
        EXPECT_EQ(way(chooser, Qt::Key_Return, 2), "memo 录入人 保存(&S)");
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
    EXPECT_EQ(way(*openWindow("w_car_cw_bus_yf"), Qt::Key_Return, 6), "gys_code gys_dz fk_date bz suppyfree bz 保存");
}

// Not to 全选, which would pay everything
TEST_F(KeyboardWays, LeadFromAStatementsHeaderToItsLines) {
    Open("w_car_cw_yfjsd");
    Desk::settle();
    EXPECT_EQ(way(*openWindow("w_car_cw_yfjsd"), Qt::Key_Return, 5), "gys_code gys_sh ban_zh fkfs bz xz");
}

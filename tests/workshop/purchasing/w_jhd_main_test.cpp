#include "workshop/purchasing/w_jhd_main.h"

#include "common/globals.h"
#include "tests/support/books.h"
#include "tests/support/office.h"
#include "workshop/purchasing/w_pjcx.h"

#include <QElapsedTimer>

class PurchaseReceipts : public Office {
protected:
    void SetUp() override {
        Office::SetUp();
        prepare();
    }
    void TearDown() override {
        expectBooksAgree();
        Office::TearDown();
    }

    static void prepare() {
        execute("insert into BA_qxqp_repair_gonghuoshang_info (gys_type, gys_name) values ('G1', '宏达配件')");
        execute("insert into BA_qxqp_cangku_info (mc) values ('主仓库')");
        execute("insert into BA_qxqp_saleprice_xishu_info (s_je, e_je, lsbl, pflb) values (0, 50, 1.5, 1.3)");
        execute("insert into BA_qxqp_saleprice_xishu_info (s_je, e_je, lsbl, pflb) values (50, 200, 1.3, 1.15)");
        part("0001", "刹车片", "SCP", "轿车");
        part("0002", "刹车油", "SCY", "轿车");
        part("0003", "机油", "JY", "客车");
        Open("w_jhd_main");
        Desk::settle();
        window = static_cast<w_jhd_main*>(openWindow("w_jhd_main"));
    }
    static void part(const QString& code, const QString& name, const QString& initials, const QString& model) {
        execute("insert into HY_qxqp_qipei_KC_kucun_main (pjbm, pjmc, pycode, cx, cd, dw, ck, kcl, pjjj) "
                "values (?, ?, ?, ?, '原厂', '个', '主仓库', 5, 10)",
                {code, name, initials, model});
    }

    static void tell(const char* w) {
        qWarning("%s: d1 %d %s f%d | d2 r%ld/%ld %s f%d ed%d '%s' | d6 r%ld/%ld f%d", w, int(window->dw_1.GetRow()), qPrintable(window->dw_1.GetColumnName()), window->dw_1.hasFocus(), window->dw_2.GetRow(), window->dw_2.RowCount(), qPrintable(window->dw_2.GetColumnName()), window->dw_2.hasFocus(), window->dw_2.isEditing(), qPrintable(window->dw_2.GetText().text()), window->dw_6.GetRow(), window->dw_6.RowCount(), window->dw_6.hasFocus());
    }
#define PRESS(k) do { Desk::press(*window, k); tell(#k); } while (0)
#define TYPE(k) do { Desk::type(*window, k); tell(k); } while (0)
    // Insert, supplier, warehouse, on to the lines: by keyboard alone.
    static void begin() {
        PRESS(Qt::Key_Insert);
        for (int list = 0; list < 2; ++list)
            for (const int key : {Qt::Key_Space, Qt::Key_Down, Qt::Key_Return, Qt::Key_Return})
                PRESS(key);
    }
    // The part by its initials, out of the stock list, with quantity and price; ends in the next line.
    static void addLine(const char* initials, const char* quantity, const char* price) {
        TYPE(initials);
        PRESS(Qt::Key_F7);
        PRESS(Qt::Key_Return);
        TYPE(quantity);
        PRESS(Qt::Key_Return);
        TYPE(price);
        for (int cell = 0; cell < 3; ++cell)
            PRESS(Qt::Key_Return);
    }
    static void save() { Desk::press(*window, Qt::Key_F12); }
    static void receipt(const char* quantity = "10", const char* price = "12.50") {
        begin();
        addLine("scp", quantity, price);
        save();
    }

    static w_jhd_main* window;
};
w_jhd_main* PurchaseReceipts::window = nullptr;

TEST_F(PurchaseReceipts, ADeliveryIsEnteredByKeyboardAlone) {
    begin();
    addLine("scp", "10", "12.50");
    EXPECT_EQ(window->dw_2.GetRow(), 2);
    addLine("jy", "3", "50");
    save();
    EXPECT_EQ(row("qp_jhdmain", "jhd_id gys ck zt zje ismodify"), "JH2017010001 宏达配件 主仓库 未入账 162.5 0");
    EXPECT_EQ(row("qp_jhdmx", "pjmc by_1 by_2 cd dw sl dj lsj pfj je", "pjbm = '0001'"),
              "刹车片 轿车 SCP 原厂 个 10 12.5 19 16 125");
    EXPECT_EQ(row("qp_jhdmx", "lsj pfj je", "pjbm = '0003'"), "65 58 150");
    EXPECT_EQ(count("qp_jhdmx"), 2);
    EXPECT_EQ(window->dw_2.RowCount(), 2);

    receipt();
    EXPECT_EQ(count("qp_jhdmain where jhd_id = 'JH2017010002' and zje = 125"), 1);
}

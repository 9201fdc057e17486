/*
 * Drives two setup windows of the same class, one for price bands and one for the way of settling,
 * by key, mouse and wheel, and compares what the window shows with what the database holds. Each
 * test prepares rows, hands its steps to use() and reads the tables during or after them. Answers
 * to message boxes are queued before the action that raises the box, so their order must match the
 * order in which the boxes come.
 */
#include "catalog/codes/w_parameter_setup.h"
#include "runtime/testing/fingers.h"
#include "tests/support/office.h"

#include <QWheelEvent>

class ParameterSetup : public Office {
protected:
    // The steps are registered first because they are meant for the window that Open() brings up.
    // The cast is to a reference, so a window of another class throws instead of giving null.
    void use(const QString& name, std::function<void(w_parameter_setup&)> steps) {
        Desk::inNextWindow([&](Window& window) { steps(dynamic_cast<w_parameter_setup&>(window)); });
        Open(name);
    }
    // Saves by Alt+O and expects the success message as the last box. It queues one answer, so it
    // suits only a save that asks nothing else.
    static void confirm(w_parameter_setup& setup) {
        Desk::answer(1);
        Desk::press(setup, Qt::Key_O, Qt::AltModifier);
        EXPECT_EQ(Desk::lastBox().caption, "数据");
        EXPECT_EQ(Desk::lastBox().text, "数据保存成功！");
    }
    // The stored bands in order of xh as one string, so a single comparison covers number, order
    // and figures. Two bands read like "0 10 1.6 1.3, 100 999 1.4 1.2"; an empty table gives "".
    static QString bands() {
        QStringList all;
        auto cursor = sqlca.Open("select s_je, e_je, lsbl, pflb from BA_qxqp_saleprice_xishu_info order by xh");
        for (Decimal from, to, retail, wholesale; cursor.Fetch(from, to, retail, wholesale);)
            all << QStringList{from.toText(), to.toText(), retail.toText(), wholesale.toText()}.join(' ');
        return all.join(", ");
    }
};

TEST_F(ParameterSetup, ANewBandIsStoredOnceHoweverOftenItIsSaved) {
    use("w_basic_shoujiaxishu_setup", [](w_parameter_setup& setup) {
        confirm(setup); // untouched
        // Saving an untouched window reports success but must not store the empty band it shows.
        EXPECT_EQ(bands(), "");
        Desk::enter(setup.dw_1, 1, "e_je", "100");
        Desk::clickCell(setup.dw_1, 1, "lsbl");
        // Selects the field's content so that the typed text replaces it.
        Desk::press(setup.dw_1, Qt::Key_A, Qt::ControlModifier);
        Desk::type(setup.dw_1, "1.25"); // still in the field
        confirm(setup);
        // Only 100 and 1.25 were typed; the lower limit 0 and the wholesale factor 1 come from the
        // window.
        EXPECT_EQ(bands(), "0 100 1.25 1");
        Desk::answer(1);
        Desk::enter(setup.dw_1, 1, "lsbl", ""); // receipts would have no price
        EXPECT_TRUE(Desk::lastBox().text.contains("请输入一个数"));
        Desk::type(setup.dw_1, "1.25");             // the cursor is still there
        Desk::enter(setup.dw_1, 1, "pflb", "110%"); // as it is shown
        // Answer 2 turns the doubtful factor down. 125 is questioned as 125 times the price, and
        // 30% below as 0.3 times, while 125% passes as 1.25.
        Desk::answer(2);
        Desk::enter(setup.dw_1, 1, "lsbl", "125"); // no factor
        EXPECT_TRUE(Desk::lastBox().text.contains("125 倍"));
        Desk::answer(2);
        Desk::enter(setup.dw_1, 1, "lsbl", "30%"); // what is added to the price
        EXPECT_TRUE(Desk::lastBox().text.contains("0.3 倍"));
        Desk::enter(setup.dw_1, 1, "lsbl", "125%");
        confirm(setup);
        // The second save must update the band that the first one wrote, not add another.
        confirm(setup);
        EXPECT_EQ(bands(), "0 100 1.25 1.1");
        Desk::clickCell(setup.dw_1, 1, "lsbl");
        Desk::press(setup.dw_1, Qt::Key_A, Qt::ControlModifier);
        Desk::type(setup.dw_1, "15"); // still in the field
        // Escape has to raise two boxes: whether to save, answered with yes, and then the doubt
        // about 15, answered with no. That stops the closing, so the window stays open with the
        // entry.
        const qsizetype before = Desk::boxes().size();
        Desk::answer(1); // save
        Desk::answer(2); // not that
        Desk::press(setup, Qt::Key_Escape);
        EXPECT_EQ(Desk::boxes().size(), before + 2);
        EXPECT_FALSE(setup.isClosed());
        Desk::answer(2);
        Desk::press(setup, Qt::Key_Escape);
        EXPECT_TRUE(setup.isClosed());
    });
    use("w_basic_shoujiaxishu_setup", [](w_parameter_setup& setup) {
        Desk::clickCell(setup.dw_1, 1, "lsbl");
        Desk::press(setup.dw_1, Qt::Key_A, Qt::ControlModifier);
        // 125% equals the stored 1.25, so Escape must close without a question; no answer is
        // queued for one.
        Desk::type(setup.dw_1, "125%"); // as it is stored
        Desk::press(setup, Qt::Key_Escape);
        EXPECT_TRUE(setup.isClosed()) << "nothing to save";
    });
}

TEST_F(ParameterSetup, OpensOnTheLastBandAndReachesTheOthers) {
    // The bands leave a gap between 10 and 100, so the neighbour's limit shown in st_1 can be told
    // from the band's own.
    execute("insert into BA_qxqp_saleprice_xishu_info (s_je, e_je, lsbl, pflb) values (0, 10, 1.6, 1.3)");
    execute("insert into BA_qxqp_saleprice_xishu_info (s_je, e_je, lsbl, pflb) values (100, 999, 1.4, 1.2)");
    use("w_basic_shoujiaxishu_setup", [](w_parameter_setup& setup) {
        EXPECT_EQ(setup.dw_1.GetRow(), 2);
        EXPECT_EQ(setup.st_1.Text(), "第 2 档，共 2 档，用 PageUp、PageDown 翻看\n上一档到 10.00 元");
        Desk::press(setup.dw_1, Qt::Key_PageUp);
        ASSERT_EQ(setup.dw_1.GetRow(), 1);
        EXPECT_TRUE(setup.st_1.Text().text().endsWith("\n下一档从 100.00 元"));
        Desk::enter(setup.dw_1, 1, "lsbl", "1.7");
        // The failure strikes one write only: the bands stay as they were, and confirm() below
        // then saves the 1.7 that is still in the window.
        Desk::failWrite("BA_qxqp_saleprice_xishu_info");
        Desk::answer(1);
        Desk::click(setup.cb_1);
        EXPECT_EQ(Desk::lastBox().caption, "数据库错误");
        EXPECT_EQ(bands(), "0 10 1.6 1.3, 100 999 1.4 1.2");
        confirm(setup);
        Desk::enter(setup.dw_1, 1, "lsbl", "9");
        // Answer 3 keeps the window open, whereas answer 2 closes it and drops the 9.
        Desk::answer(3);
        Desk::press(setup, Qt::Key_Escape);
        EXPECT_FALSE(setup.isClosed());
        Desk::answer(2); // doesn't want it
        Desk::press(setup, Qt::Key_Escape);
        EXPECT_TRUE(setup.isClosed());
    });
    EXPECT_EQ(bands(), "0 10 1.7 1.3, 100 999 1.4 1.2");
}

// Bands have no name that a message could tell.
TEST_F(ParameterSetup, TellsOfAFigureThatSomebodyElseHasChanged) {
    // Bands 0 to 1, 1 to 2 and 2 to 3, so row 3 is the one with s_je = 2 that is changed behind
    // the window's back.
    for (int from = 0; from < 3; ++from)
        execute("insert into BA_qxqp_saleprice_xishu_info (s_je, e_je, lsbl, pflb) values (?, ?, 1.4, 1.2)",
                {from, from + 1});
    use("w_basic_shoujiaxishu_setup", [](w_parameter_setup& setup) {
        Desk::enter(setup.dw_1, 3, "lsbl", "1.5");
        execute("update BA_qxqp_saleprice_xishu_info set lsbl = 1.7 where s_je = 2");
        Desk::answer(1); // nothing was saved
        Desk::answer(1);
        Desk::click(setup.cb_1);
        EXPECT_EQ(Desk::lastBox().text, "资料已在别处修改，请核对。");
        EXPECT_EQ(setup.dw_1.GetRow(), 3);
        // The stored 1.7 has taken the place of the 1.5 typed here, and the row is current, which
        // shows the user the figure meant.
        EXPECT_EQ(setup.dw_1.GetItemDecimal(3, "lsbl"), Decimal("1.7"));
    });
}

TEST_F(ParameterSetup, TheWheelLeavesNoBandOut) {
    for (int from = 0; from < 3; ++from)
        execute("insert into BA_qxqp_saleprice_xishu_info (s_je, e_je) values (?, ?)", {from, from + 1});
    use("w_basic_shoujiaxishu_setup", [](w_parameter_setup& setup) {
        QWidget& band = *setup.dw_1.viewport();
        // The window opens on band 3, and each event is one notch of the wheel, 120 units. Two
        // notches must stop at 2 and then 1; a notch that moved two rows would fail at once.
        for (const long row : {2, 1}) {
            QWheelEvent turn({9, 9}, band.mapToGlobal(QPointF(9, 9)), {}, {0, 120}, Qt::NoButton, Qt::NoModifier,
                             Qt::NoScrollPhase, false);
            QCoreApplication::sendEvent(&band, &turn);
            Desk::settle();
            EXPECT_EQ(setup.dw_1.GetRow(), row);
        }
    });
}

TEST_F(ParameterSetup, ThePriceOfAnHourBelongsToFixedHours) {
    execute("insert into BA_qxqp_paigong_type_info (fs) values (6)"); // a switch of the print windows
    // Judges by the painted picture: a visible field has a border that differs from its inside,
    // while a hidden one leaves both points the same colour.
    const auto isPriceShown = [](w_parameter_setup& setup) {
        const QImage place = Desk::picture(setup.dw_1).copy(setup.dw_1.cellRect(1, "je"));
        return place.pixel(0, 20) != place.pixel(4, 4); // border and inside
    };
    use("w_basic_jiesuanfangshi_setup", [&](w_parameter_setup& setup) {
        EXPECT_TRUE(isPriceShown(setup));
        Desk::enter(setup.dw_1, 1, "je", "30.5");
        // Goes back to the choices and changes them by arrow key; the price must vanish without a
        // save or a click.
        Desk::press(setup.dw_1, Qt::Key_Tab, Qt::ShiftModifier);
        Desk::press(setup.dw_1, Qt::Key_Right);
        Desk::press(setup.dw_1, Qt::Key_Right);
        EXPECT_EQ(setup.dw_1.GetItemNumber(1, "fs"), 2);
        EXPECT_FALSE(isPriceShown(setup));
        const QRect choices = setup.dw_1.cellRect(1, "fs"); // one below the other
        Fingers::click(setup.dw_1, choices.topLeft() + QPoint(9, 9));
        EXPECT_TRUE(isPriceShown(setup));
        // The lowest choice is fs = 2 again. The hidden price isn't cleared, so 30.5 is stored
        // with it.
        Fingers::click(setup.dw_1, choices.bottomLeft() + QPoint(9, -9));
        confirm(setup);
    });
    // The row with fs = 6 must be neither taken for the setting nor overwritten, so the save adds
    // a second row.
    EXPECT_EQ(count("BA_qxqp_paigong_type_info"), 2);
    EXPECT_EQ(value("select je from BA_qxqp_paigong_type_info where fs = 2").toDecimal(), Decimal("30.5"));
}

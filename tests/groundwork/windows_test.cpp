/*
 * Tests parts that windows share: the filter commands of a list, the menu of a grid, the bar that
 * divides two controls, and the service that moves and stretches controls with their window. The
 * lists run in registered windows, the other two on a bare Window with plain texts. Menu choices
 * and dialog checks are arranged before the click that needs them.
 */
#include "tests/support/office.h"

#include "groundwork/grids/n_cst_tvdwspliter.h"
#include "groundwork/lists/w_base_template_basic_list.h"
#include "groundwork/n_cst_resize.h"

#include <QAbstractButton>
#include <QMouseEvent>

namespace {
// Q_OBJECT inside a .cpp file is why the generated moc file is included at the end.
class w_agency : public w_base_template_basic_list {
    Q_OBJECT

public:
    w_agency() {
        dw_main.setDataObject("ddw_basic_depart_info_ddr");
        dw_main.of_setfilter(true);
    }
    QString ran;

public slots:
    // As slots these commands can be found by name. w_plain declares none, and its 过滤 button stays
    // hidden.
    void ue_search_all_add() { ran = "all"; }
    void ue_search_check() { ran = "checked"; }
};
class w_plain : public w_base_template_basic_list {};
const WindowClass<w_agency> agency("w_agency");
const WindowClass<w_plain> plain("w_plain");
} // namespace

class GroundworkTest : public Office {};

TEST_F(GroundworkTest, AListOffersTheFiltersItHas) {
    Open("w_plain");
    EXPECT_TRUE(static_cast<w_plain*>(openWindow("w_plain"))->dw_toolbar.button("过滤")->isHidden());
    Open("w_agency");
    auto& list = static_cast<w_agency&>(*openWindow("w_agency"));
    Desk::chooseFromMenu("已审核");
    list.dw_toolbar.button("过滤")->click();
    EXPECT_EQ(list.ran, "checked");
}

TEST_F(GroundworkTest, AGridOffersItsServices) {
    execute("insert into BA_qxqp_basic_depart_info (bm_bh, bm_mc) values ('01', '维修部')");
    Open("w_agency");
    auto& list = static_cast<w_agency&>(*openWindow("w_agency"));
    Desk::chooseFromMenu("过滤");
    Desk::inNextWindow([](Window& dialog) { EXPECT_EQ(dialog.ClassName(), "w_set_dwfilter"); });
    Desk::clickCell(list.dw_main, 1, "bm_mc", Qt::RightButton);
}

TEST_F(GroundworkTest, TheBarSharesTheRoomAnew) {
    Window window;
    StaticText left(&window, "", {0, 0, 1000, 800}), right(&window, "", {1020, 0, 2000, 800});
    n_cst_tvdwspliter bar(&window, {1000, 0, 20, 800});
    bar.of_setleftright(left, right);
    // Sends the bar a mouse move with the left button held. The position counts from the bar's own
    // left edge, converted from units to pixels.
    const auto drag = [&](int units) {
        const QPointF to(Units::pixelsX(units), 10);
        QMouseEvent move(QEvent::MouseMove, to, bar.mapToGlobal(to), Qt::NoButton, Qt::LeftButton, Qt::NoModifier);
        QCoreApplication::sendEvent(&bar, &move);
    };
    drag(320);
    EXPECT_EQ(left.Width() + right.Width(), 3000);
    // 1000 + 320 less half the bar's width of 20 gives 1310; the tolerance leaves room for
    // rounding to pixels.
    EXPECT_NEAR(left.Width(), 1310, 10);
    EXPECT_EQ(right.X(), bar.X() + 20);
    drag(-5000); // never to nothing
    EXPECT_EQ(left.Width(), 400);
}

TEST_F(GroundworkTest, ControlsFollowTheirWindowWithoutDrift) {
    Window window;
    StaticText fixed(&window, "", {800, 0, 100, 100}), growing(&window, "", {0, 100, 1000, 700});
    n_cst_resize service;
    // The size that the places above belong to; growth is measured against it.
    service.of_setorigsize(1000, 800);
    service.of_register(fixed, "FixedToRight");
    service.of_register(growing, "ScaleToRight&Bottom");
    // If each step built on the last, rounding on the way through 1333 and 701 could add up. The
    // end must be the same as going straight from 1000 to 1500.
    for (const int width : {1333, 701, 1500})
        service.pfc_resize(0, width, 900);
    // The window grew by 500 in width and 100 in height: 800 + 500 = 1300 for the fixed text, 1000
    // + 500 = 1500 and 700 + 100 = 800 for the growing one.
    EXPECT_EQ(fixed.X(), 1300);
    EXPECT_EQ(fixed.Y(), 0);
    EXPECT_EQ(growing.Width(), 1500);
    EXPECT_EQ(growing.Height(), 800);
}

#include "windows_test.moc"

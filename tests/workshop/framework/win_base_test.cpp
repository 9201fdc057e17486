/*
 * Checks what the base windows offer to those derived from them: a register of data controls,
 * named values, resizing, and the placing of dialogs and help pop-ups. The first tests call the
 * methods on windows that are never opened. The later ones register small window classes by name
 * and open them, as placing and resizing take effect in a living window. Lookups report success as
 * 0 and failure as -1, and a failed lookup leaves the caller's variable alone.
 */
#include "runtime/window/script.h"
#include "tests/support/testdesk.h"
#include "workshop/framework/win_help_base.h"
#include "workshop/framework/win_respones_base.h"

namespace {
// The third control bears the first one's name in capitals, to show that names are compared
// without regard to case.
class ListWindow : public win_base {
public:
    datawin_apply dw_1{this, "", {0, 0, 400, 400}};
    datawin_apply dw_2{this, "", {400, 0, 400, 400}};
    datawin_apply copy{this, "", {400, 0, 400, 400}};

    ListWindow() {
        dw_1.name("dw_1");
        dw_2.name("dw_2");
        copy.name("DW_1");
    }
};

class WindowBase : public TestDesk {};

TEST_F(WindowBase, FindsItsControls) {
    ListWindow window;
    datawin_apply* found = nullptr;
    EXPECT_EQ(window.get_dw_main(found), -1);

    window.dw_1.dwtype = window.dw_2.dwtype = 2;
    // Four calls succeed but two controls are counted: adding dw_1 again or a control of the same
    // name is accepted without a second entry.
    for (datawin_apply* dw : {&window.dw_1, &window.dw_2, &window.dw_1, &window.copy})
        EXPECT_EQ(window.add_dw(*dw), 0);
    EXPECT_EQ(window.get_dw_num(), 2);

    EXPECT_EQ(window.get_dw(" DW_2 ", found), 0);
    EXPECT_EQ(found, &window.dw_2);
    // Both controls have type 2, and the one added first is found.
    EXPECT_EQ(window.get_dw_brow(found), 0);
    EXPECT_EQ(found, &window.dw_1);
    // Positions count from 1, so with two controls 3 is already out of range.
    EXPECT_EQ(window.get_dw(2, found), 0);
    EXPECT_EQ(found, &window.dw_2);
    EXPECT_EQ(window.get_dw(3, found), -1);
    EXPECT_EQ(window.get_dw("dw_3", found), -1);
    EXPECT_EQ(window.get_dw_main(found), -1);
    // Still the result of the last successful lookup; the failed ones did not reset it.
    EXPECT_EQ(found, &window.dw_2);
}

TEST_F(WindowBase, TellsControlsWithoutNamesApart) {
    struct : win_base {
        datawin_apply dw_1{this, "", {0, 0, 400, 400}};
        datawin_apply dw_2{this, "", {400, 0, 400, 400}};
    } window;
    datawin_apply* found = nullptr;
    // No names are set here, so the controls must be told apart by identity; comparing names would
    // take dw_2 for a repeated dw_1.
    for (datawin_apply* dw : {&window.dw_1, &window.dw_2, &window.dw_1})
        EXPECT_EQ(window.add_dw(*dw), 0);
    EXPECT_EQ(window.get_dw_num(), 2);
    EXPECT_EQ(window.get_dw(2, found), 0);
    EXPECT_EQ(found, &window.dw_2);
}

TEST_F(WindowBase, KeepsNamedValues) {
    ListWindow window;
    st_elem_value value;
    value.str = "as before";
    EXPECT_EQ(window.get_var("price", value), -1);
    EXPECT_EQ(value.str.text(), "as before");

    // Spaces around a name and its case don't matter, so both calls write the same variable. The
    // second makes it a number, while the text stays in its own field.
    window.set_var(" Price ", "twelve");
    window.set_var("PRICE", 12);
    ASSERT_EQ(window.get_var("price", value), 0);
    EXPECT_EQ(value.valuetype, 'N');
    EXPECT_TRUE(bool(value.num == 12));
    EXPECT_EQ(value.str.text(), "twelve");

    window.set_var("day", Date(2017, 1, 5));
    ASSERT_EQ(window.get_var("day", value), 0);
    EXPECT_EQ(value.valuetype, 'D');
    // A date is kept as a date with time, at midnight.
    EXPECT_EQ(value.dat.time(), QTime(0, 0));

    // Null is a value like others: the variable is still found, with a null number.
    window.set_var("price", Decimal(Null));
    ASSERT_EQ(window.get_var("price", value), 0);
    EXPECT_TRUE(value.num.isNull());
}

TEST_F(WindowBase, LetsControlsFollowItsSize) {
    class Growing : public ListWindow {
    public:
        void open() override {
            ListWindow::open();
            // Null is rejected with -1, a real change gives 1 and a repeated request 0. Resizing
            // has to be switched on before inv_resize can register a control.
            EXPECT_EQ(of_setresize(Boolean::null()), -1);
            EXPECT_EQ(of_setresize(true), 1);
            EXPECT_EQ(of_setresize(true), 0);
            inv_resize->of_register(dw_1, "ScaleToRight&Bottom");
        }
    };
    static WindowClass<Growing> registered("test_growing");
    Open("test_growing");
    auto& window = static_cast<Growing&>(*openWindow("test_growing"));
    const int width = window.dw_1.Width();
    window.Resize(window.Width() + 640, window.Height());
    // The resize reaches the controls through pending events, so the width is compared after these
    // have run.
    Desk::settle();
    EXPECT_EQ(window.dw_1.Width(), width + 640);
    EXPECT_EQ(window.of_setresize(false), 1);
    EXPECT_EQ(window.of_setresize(false), 0);
}

TEST_F(WindowBase, CentresDialogsBeforeTheirOwnWorkOnTheScreenInUse) {
    // Static because a local class can't use the automatic variables of the function around it.
    static QRect room;
    class Dialog : public win_respones_base {
    public:
        Dialog() { Resize(1001, 801); }
        void open() override {
            win_respones_base::open();
            // The base has already centred the window when its open returns, so a derived open can
            // rely on the position. Odd sizes pin the rounding: a room 3000 wide gives (3000 -
            // 1001) / 2 = 999.
            EXPECT_EQ(X(), room.x() + (room.width() - 1001) / 2);
            EXPECT_EQ(Y(), (room.height() - 801) / 2);
        }
    };
    static WindowClass<Dialog> registered("test_dialog");
    static WindowClass<ListWindow> opener("test_opener");
    Open("test_opener");
    // Lies beyond the right edge of the first screen; the opener's place decides where the dialog
    // is centred.
    const int second = 2 * Units::screenAt({}).width() + 100;
    for (const int x : {0, second}) {
        openWindow("test_opener")->Move(x, 0);
        room = Units::screenAt({x, 0});
        Desk::inNextWindow([](Window&) {});
        Open("test_dialog");
    }
    // Proves that the last pass really ran on another screen.
    EXPECT_GT(room.x(), 0);
}

// The pop-up is 300 wide and 200 high.
struct Place {
    const char* what;
    int x, top, bottom; // of the field
    int popX, popY;
};

TEST_F(WindowBase, OpensHelpAtItsField) {
    class Help : public win_help_base {
    public:
        void change_size() override { Resize(300, 200); }
    };
    static WindowClass<Help> registered("test_help");
    const int right = Units::screenAt({}).width(), bottom = Units::screenAt({}).height();
    // The pop-up goes below the field if it fits, else above, else to the top. With screen height
    // B, a field ending at B - 199 would need B + 1, so the pop-up starts at its top less 200: B -
    // 230 - 200 = B - 430. Sideways it is moved in, from right - 299 to right - 300 or from -50 to
    // 0.
    const Place places[] = {
        {"under the field", 100, 470, 500, 100, 500},
        {"just fitting", right - 300, 0, bottom - 200, right - 300, bottom - 200},
        {"above it", 100, bottom - 230, bottom - 199, 100, bottom - 430},
        {"at the screen's edge", right - 299, 470, 500, right - 300, 500},
        {"never outside", -50, 100, bottom - 50, 0, 0},
    };
    for (const Place& place : places) {
        st_position_for_help_window st;
        st.posx = place.x;
        st.hight_posy = place.top;
        st.lower_posy = place.bottom;
        OpenWithParm("test_help", st);
        Window& help = *openWindow("test_help");
        EXPECT_EQ(help.X(), place.popX) << place.what;
        EXPECT_EQ(help.Y(), place.popY) << place.what;
        Desk::press(help, Qt::Key_Return);
        EXPECT_TRUE(openWindow("test_help")) << place.what;
        Desk::press(help, Qt::Key_Escape);
        EXPECT_FALSE(openWindow("test_help")) << place.what;
    }

    OpenWithParm("test_help", st_position_for_help_window());
    EXPECT_EQ(openWindow("test_help")->X(), (right - 300) / 2);
    // The pop-up closes as soon as it is no longer the active window.
    Desk::activate(nullptr);
    EXPECT_FALSE(openWindow("test_help"));
}
} // namespace

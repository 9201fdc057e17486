/*
 * Checks two panels built on the data object d_kcdb_button: a toolbar that reports the name of the
 * button clicked, and a control whose events can be raised by name. Handlers append to a list, so
 * both the order and the number of events are compared.
 */
#include "tests/support/testdesk.h"

#include "groundwork/toolbar/datawin_toolbar.h"

class PanelTest : public TestDesk {};

TEST_F(PanelTest, TellsWhichButtonWasPressed) {
    Window window;
    datawin_toolbar bar(&window, {0, 0, 3600, 280});
    bar.setDataObject("d_kcdb_button");
    EXPECT_EQ(bar.RowCount(), 1);
    window.show();
    QStringList pressed;
    bar.toolbar_buttonpressed += [&](const String& name) { pressed << name.text(); };
    Desk::clickObject(bar, "button_save");
    bar.set_protect("button_save", true);
    Desk::clickObject(bar, "button_save");
    Desk::clickObject(bar, "button_new");
    bar.set_protect("button_save", false);
    Desk::clickObject(bar, "button_save");
    Desk::doubleClickCell(bar, 1, "button_new"); // quick clicks all count
    // Six clicks give five entries: the one on the protected button is missing, and the double
    // click counts as two.
    EXPECT_EQ(pressed, QStringList({"button_save", "button_new", "button_save", "button_new", "button_new"}));
}

TEST_F(PanelTest, ItsEventsAreKnownByName) {
    Window window;
    datawin_control panel(&window, "d_kcdb_button", {0, 0, 3600, 280});
    QStringList heard;
    panel.dwnkey += [&] { heard << "key"; };
    panel.postmodify_user += [&] { heard << "change"; };
    // The handlers run within the call, so heard is complete when it is compared.
    EXPECT_EQ(panel.TriggerEvent("dwnkey"), 1);
    EXPECT_EQ(panel.TriggerEvent("postmodify_user"), 1);
    EXPECT_EQ(heard, QStringList({"key", "change"}));
}

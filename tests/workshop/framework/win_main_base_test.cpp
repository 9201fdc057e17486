/*
 * Opens a document sheet inside a frame and checks its toolbar, its status panes and its toolbar
 * animation. The fixture opens the frame first and publishes it as w_main, then sheets are opened
 * into it. Clicks on the toolbar come back to the sheet as button names, and Esc comes back as a
 * request to close that the sheet may ignore.
 */
#include "common/globals.h"
#include "tests/support/testdesk.h"
#include "workshop/framework/win_main_base.h"

namespace {
class TestFrame : public win_mdi_base {
public:
    int closedSheets = 0;
};
WindowClass<TestFrame> frameClass("test_frame");

class TestSheet : public win_main_base {
public:
    DataWindow dw_1{this, "dw_public_date", {0, 0, 800, 600}};

    void open() override {
        win_main_base::open();
        // The quote and the ~t must come through as plain text, though both could upset an
        // expression the title is put into.
        set_toolbar("d_kcdb_button", "O'Neill~t收款单", 48);
    }
    void ue_close() override {
        // Closing is left to the sheet: with stays set, the request has no effect.
        if (!stays)
            Close(*this);
    }
    long toolbar_buttonpressed(const String& name) override {
        pressed << name.text();
        press_who(&dw_1, name);
        return 0;
    }
    datawin_toolbar& bar() { return *toolbar; }
    const st_microhelp_status& panes() const { return microhelp_status; }

    QStringList pressed;
    bool stays = false;
};
WindowClass<TestSheet> registered("test_sheet");

class DocumentSheet : public TestDesk {
protected:
    void SetUp() override {
        TestDesk::SetUp();
        Open("test_frame");
        frame = static_cast<TestFrame*>(openWindow("test_frame"));
        // The frame hears of a closed sheet through this event, which the test counts.
        frame->on("ue_menu") += [this] { ++frame->closedSheets; };
        w_main = frame;
    }
    void TearDown() override {
        // Cleared before the base class tears down, so the global doesn't go on pointing to this
        // test's frame.
        w_main = nullptr;
        TestDesk::TearDown();
    }
    TestSheet& openSheet(const char* name) {
        OpenSheet(name, *frame);
        // Lets pending layout finish, as callers compare positions and sizes at once.
        Desk::settle();
        return static_cast<TestSheet&>(*openWindow(name));
    }

    TestFrame* frame = nullptr;
};

// Sheets and status bar share the frame without a gap.
void expectLaidOut(const TestFrame& frame) {
    // In a workspace 2000 high, mdi_1 takes 1916 and the status bar starts at 1916 with its 84.
    EXPECT_EQ(frame.mdi_1.Y(), 0);
    EXPECT_EQ(frame.microhelp.Y(), frame.mdi_1.Y() + frame.mdi_1.Height());
    EXPECT_EQ(frame.microhelp.Height(), 84);
    EXPECT_EQ(frame.microhelp.Y() + 84, frame.WorkSpaceHeight());
}

TEST_F(DocumentSheet, OpensWithItsToolbarAndClosesOnEsc) {
    TestSheet& sheet = openSheet("test_sheet");
    expectLaidOut(*frame);
    const auto expectBar = [&](bool shown) {
        EXPECT_EQ(sheet.bar().isVisible(), shown);
        EXPECT_EQ(sheet.bar().window(), &sheet) << "below the tabs";
        EXPECT_EQ(sheet.bar().Height(), 192);
        EXPECT_EQ(sheet.bar().Width(), sheet.WorkSpaceWidth());
    };
    expectBar(true);
    EXPECT_EQ(sheet.bar().Describe("title_a.text").text(), "O'Neill~t收款单");

    Desk::clickObject(sheet.bar(), "button_next");
    sheet.set_toolbar_protect("button_save", true);
    // A protected button swallows the click, so the list of pressed names still holds just the
    // first.
    Desk::clickObject(sheet.bar(), "button_save");
    EXPECT_EQ(sheet.pressed, QStringList("button_next"));

    sheet.set_toolbar("", "");
    expectBar(false);
    sheet.set_toolbar("d_kcdb_button", "", 1);
    expectBar(true);

    Desk::press(sheet, Qt::Key_Return);
    EXPECT_TRUE(openWindow("test_sheet"));
    sheet.stays = true;
    Desk::press(sheet, Qt::Key_Escape);
    EXPECT_TRUE(openWindow("test_sheet"));
    sheet.stays = false;
    Desk::press(sheet, Qt::Key_Escape);
    EXPECT_FALSE(openWindow("test_sheet"));
    // The frame is told after the sheet has gone, by an event that has to be processed first.
    Desk::settle();
    EXPECT_EQ(frame->closedSheets, 1);
}

TEST_F(DocumentSheet, WritesPanes) {
    TestSheet& sheet = openSheet("test_sheet");
    // Numbers start at 0 while the fields start at 1, so 1 goes to text_2 and 5 to text_6. Pane 0
    // keeps its own text, and -1 and 6 must not spill into a neighbour.
    for (int pane : {-1, 0, 1, 5, 6})
        sheet.set_microhelp_text(pane, "text " + String(pane));
    EXPECT_EQ(sheet.panes().text_1.text(), "就绪");
    EXPECT_EQ(sheet.panes().text_2.text(), "text 1");
    EXPECT_EQ(sheet.panes().text_6.text(), "text 5");

    // Negative colours become 0. Above 32767 the 16-bit field wraps: 40000 - 65536 = -25536.
    sheet.set_microhelp_color(1, -5);
    EXPECT_EQ(sheet.panes().color_2, 0);
    sheet.set_microhelp_color(1, 40000);
    EXPECT_EQ(sheet.panes().color_2, -25536);
    sheet.set_microhelp_width(2, Null);
    EXPECT_EQ(sheet.panes().width_3, 0);
}

TEST_F(DocumentSheet, PlaysPictures) {
    TestSheet& sheet = openSheet("test_sheet");
    QStringList shown;
    for (int tick = 0; tick < 10; ++tick) {
        sheet.timer();
        shown << sheet.bar().Describe("picture.filename").text().left(2);
    }
    // The first picture is shown once; after 07 the cycle resumes at 01, not 00.
    EXPECT_EQ(shown.join(" "), "00 01 02 03 04 05 06 07 01 02");
}
} // namespace

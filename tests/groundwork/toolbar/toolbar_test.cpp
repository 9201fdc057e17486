/*
 * Tests the toolbar of a document window: which window event a button raises, how hidden and
 * disabled buttons behave, and where buttons stand when the bar is resized. The window defined
 * here records its events in ran, and the fixture keeps pointers to it and to its bar. A last test
 * goes through the program's windows and compares the pictures within each toolbar.
 */
#include "tests/support/office.h"

#include "groundwork/documents/w_public_window.h"
#include "groundwork/toolbar/glyph.h"

#include <QAbstractButton>

namespace {
class w_document : public w_public_window {
public:
    w_document() {
        Resize(2000, 1000);
        dw_button.of_add(" 新单", "ue_open", "新单");
        // Two breaks in a row. They take no number, so 新单, 保存 and 关闭 are 1, 2 and 3.
        dw_button.of_add();
        dw_button.of_add();
        dw_button.of_add("pics\\wtb_save.bmp", "保存", "ue_find", "保存");
        dw_button.of_add("关闭", "ue_close", "关闭");
    }
    void ue_open() override { ran << "open"; }
    // Records "save" because the 保存 button is the one bound to ue_find.
    void ue_find() override { ran << "save"; }
    void ue_close() override { Close(*this); }

    QStringList ran;
};
const WindowClass<w_document> registered("w_document");
} // namespace

class ToolbarTest : public TestDesk {
protected:
    void SetUp() override {
        TestDesk::SetUp();
        Open("w_document");
        window = static_cast<w_document*>(openWindow("w_document"));
        bar = &window->dw_button;
    }
    void press(const char* caption) { bar->button(caption)->click(); }

    w_document* window = nullptr;
    kvt_vo_toolbar* bar = nullptr;
};

TEST_F(ToolbarTest, RaisesEventsOfItsWindow) {
    press("新单");
    press("保存");
    // Compared before 关闭 is pressed, since window must not be used after that.
    EXPECT_EQ(window->ran, QStringList({"open", "save"}));
    press("关闭");
    EXPECT_EQ(openWindow("w_document"), nullptr);
}

// A group whose buttons are all hidden leaves no gap.
TEST_F(ToolbarTest, ItsFirstVisibleButtonBeginsTheBar) {
    // Measured before the button is hidden: 保存 has to move to this very place, without keeping
    // room for the breaks in front of it.
    const int first = bar->button("新单")->x();
    bar->of_setproperty("新单", "visible", false);
    EXPECT_EQ(bar->button("保存")->x(), first);
}

TEST_F(ToolbarTest, ADisabledButtonIsSilent) {
    bar->of_setenabled("新单", false); // added with a blank in front
    bar->of_setenabled(2, false);      // breaks have no number
    // An unknown caption and a number past the last button must change nothing, so 关闭 stays
    // enabled.
    bar->of_setenabled("没有", false);
    bar->of_setenabled(9, false);
    press("新单");
    press("保存");
    EXPECT_TRUE(window->ran.isEmpty());
    EXPECT_TRUE(bar->button("关闭")->isEnabled());
}

TEST_F(ToolbarTest, ButtonsStayInTheBarAndApart) {
    for (const int width : {2000, 900, 640}) {
        bar->of_resize(width, 192);
        // Starts anew for each width. A button may begin no further left than the one before it
        // ended, which rules out overlaps.
        int right = 0;
        for (int number = 1; number <= 3; ++number) {
            us_rect place;
            bar->of_getrect(number, place);
            EXPECT_GE(place.left, right) << width;
            EXPECT_LE(place.right, bar->width()) << width;
            EXPECT_GE(place.top, 0);
            EXPECT_LE(place.bottom, bar->height());
            right = place.right;
        }
    }
}

// All toolbars of the program: two commands side by side never look alike.
class EveryToolbar : public Office {};

TEST_F(EveryToolbar, EachCommandHasItsOwnPicture) {
    dataObjectMissing = nullptr; // windows of other tests want theirs
    int toolbars = 0;
    for (const QString& name : windowNames()) {
        const auto other = createWindow(name);
        for (const auto* each : other->findChildren<kvt_vo_toolbar*>()) {
            // One map for each toolbar: different toolbars may share a picture, buttons of the
            // same one may not.
            std::map<QString, QString> drawn;
            for (const auto* button : each->findChildren<QAbstractButton*>()) {
                // When the picture is already in the map, emplace keeps the first entry, so the
                // message can name both captions.
                const auto [known, isNew] = drawn.emplace(Glyph::of(button->text()), button->text());
                EXPECT_TRUE(isNew) << name.toStdString() << ": " << known->second.toStdString() << " and "
                                   << button->text().toStdString() << " look alike";
            }
            ++toolbars;
        }
    }
    // Without this the test would also pass if no toolbars were found.
    EXPECT_GT(toolbars, 40);
}

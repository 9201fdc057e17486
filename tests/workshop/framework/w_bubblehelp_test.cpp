/*
 * Opens the bubble window by name and checks that it stays hidden and inactive until shown, and
 * that it measures text.
 */
#include "workshop/framework/w_bubblehelp.h"

#include "runtime/window/windowlife.h"
#include "tests/support/testdesk.h"

class BubbleHelp : public TestDesk {};

TEST_F(BubbleHelp, OpensOutOfSightAndMeasures) {
    Open("w_bubblehelp");
    auto& bubble = static_cast<w_bubblehelp&>(*openWindow("w_bubblehelp"));
    EXPECT_FALSE(bubble.isVisible());
    EXPECT_NE(WindowLife::active(), &bubble);

    os_size narrow, wide;
    // The six characters count as 12 here, so 4 covers two of them: a third of the width.
    ASSERT_TRUE(bubble.gettextextentpoint32a(1, "保存当前单据", 4, narrow));
    ASSERT_TRUE(bubble.gettextextentpoint32a(1, "保存当前单据", 12, wide));
    EXPECT_EQ(wide.l_cx, 3 * narrow.l_cx);
    EXPECT_EQ(wide.l_cy, narrow.l_cy);

    bubble.Visible(true);
    EXPECT_TRUE(bubble.isVisible());
}

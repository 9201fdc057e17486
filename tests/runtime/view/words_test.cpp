/*
 * Paints a text in a box of the height it asks for and again in a far taller one, and compares the
 * pixels to show that nothing was lost. A box 18 pixels lower must then count as cut.
 */
#include "runtime/view/words.h"

#include "runtime/look/look.h"

#include <QPainter>
#include <gtest/gtest.h>

namespace {
// Words comes by value, so the height set here doesn't reach the caller's copy.
QImage painted(Words words, double height) {
    words.place.setHeight(height);
    QImage image(600, 400, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    words.paint(painter);
    return image;
}
} // namespace

TEST(Words, WrappedAreWholeInTheHeightTheyAskFor) {
    QFont font = Look::font();
    font.setPixelSize(12);
    for (const char* const text :
         {"米其林 PRIMACY 4 静音缺气保用轮胎 205/55R16 91V", "Continental ContiSportContact 205/55R16 91V",
          "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789", "一\n二\n三"})
        for (const int width : {60, 85, 110, 160, 230}) {
            Words words{text, font, QRectF(0, 0, width, 22)};
            words.isWrapped = true;
            const double height = words.height();
            const QImage whole = painted(words, 390);
            EXPECT_EQ(painted(words, height), whole) << text << width;
            words.place.setHeight(height);
            EXPECT_FALSE(words.areCut()) << text << width;
            if (height < 36)
                continue; // a single line
            words.place.setHeight(height - 18);
            EXPECT_TRUE(words.areCut()) << text << width;
            // The last line that shows ends in dots.
            const QImage cut = painted(words, height - 18);
            // Only the strip above the cut is compared, so a difference means that a line still
            // showing has changed, not just that the last one is missing.
            EXPECT_NE(cut.copy(0, 0, 600, int(height) - 18), whole.copy(0, 0, 600, int(height) - 18)) << text << width;
        }
}

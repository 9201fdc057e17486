/*
 * Sets up a hidden, disabled popup with one bordered label, and measures text in that label's font
 * so that an opener can work out the size it needs.
 */
#include "workshop/framework/w_bubblehelp.h"

#include "runtime/values/functions.h"

namespace {
WindowClass<w_bubblehelp> registered("w_bubblehelp");

constexpr QColor paper(255, 251, 240);
} // namespace

w_bubblehelp::w_bubblehelp() : Window(Popup) {
    Move(823, 360);
    Resize(2135, 1188);
    TitleBar(false);
    Visible(false);
    setEnabled(false);
    BackColor(paper);
    st_help.BackColor(paper);
    st_help.Border(true);
    st_help.Font("MS Sans Serif", 8);
}

// Answers the font selected before, so that a caller can put it back afterwards. The measuring
// below does not look at it.
unsigned long w_bubblehelp::selectobject(unsigned long, unsigned long font) { return std::exchange(selected, font); }

bool w_bubblehelp::gettextextentpoint32a(unsigned long, const String& lpstring, long ncount, os_size& size) {
    // Only the first ncount characters count for the width; the height is that of one line of the
    // font.
    const QFontMetrics metrics(st_help.font());
    size = {metrics.horizontalAdvance(Left(lpstring, ncount).text()), metrics.height()};
    return true;
}

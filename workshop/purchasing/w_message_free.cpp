/*
 * Shows the text from Message.StringParm in a strip that widens to fit and sits at the lower left
 * corner of its opener's outermost window.
 */
#include "workshop/purchasing/w_message_free.h"

#include "runtime/look/look.h"

static WindowClass<w_message_free> w_message_free_("w_message_free");

w_message_free::w_message_free() : Window(Popup) {
    TitleBar(false);
    Move(1577, 288);
    Resize(2300, 84); // a part with its prices
    BackColor(Look::heading);
    st_1.TextColor(Qt::blue);
    st_1.Font("Arial", 11);
}

void w_message_free::open() {
    st_1.Text(Message.StringParm);
    // One more than the text needs, against rounding: 2300 wanted and 2254 there make 47, by which
    // both the text and the window grow.
    const int missing = Units::x(st_1.sizeHint().width()) + 1 - st_1.Width();
    if (missing > 0) {
        st_1.Resize(st_1.Width() + missing, st_1.Height());
        Resize(Width() + missing, Height());
    }
    if (const Window* const opener = ParentWindow()) {
        const QWidget& frame = *opener->QWidget::window();
        const QPoint corner = frame.mapToGlobal(QPoint(0, frame.height()));
        Move(Units::x(corner.x()), Units::y(corner.y()) - Height());
    }
}

/*
 * Centres a strip without a title bar and shows the text from Message.StringParm.
 */
#include "groundwork/dialogs/w_message.h"

static WindowClass<w_message> w_message_("w_message");

w_message::w_message() : Window(Popup) {
    TitleBar(false);
    Resize(1600, 200);
    st_1.Align(Qt::AlignCenter);
    st_1.Border(true);
}

void w_message::open() {
    centre();
    st_1.Text(Message.StringParm);
}

#include "workshop/purchasing/w_message_free.h"

#include "runtime/look/look.h"

static WindowClass<w_message_free> w_message_free_("w_message_free");

w_message_free::w_message_free() : Window(Popup) {
    TitleBar(false);
    Move(1577, 288);
    Resize(2300, 124); // a part with its prices
    BackColor(Look::heading);
    st_1.TextColor(Qt::blue);
    st_1.Font("Arial", 11);
}

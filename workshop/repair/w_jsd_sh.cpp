/*
 * Offers three states as radio buttons and closes with the number of the chosen one. ii_choose
 * follows each click and starts at 1, which also stands when the text passed in matches no
 * caption.
 */
#include "workshop/repair/w_jsd_sh.h"

static WindowClass<w_jsd_sh> w_jsd_sh_("w_jsd_sh");

w_jsd_sh::w_jsd_sh() {
    Title("单据审核");
    Resize(1310, 840);
    rb_1.Checked(true);
    st_1.setWordWrap(true);
    cb_1.Default(true);
    cb_2.Cancel(true);
    for (int number = 1; number <= 3; ++number)
        states[number - 1]->clicked += [this, number] { ii_choose = number; };
    cb_1.clicked += [this] { CloseWithReturn(*this, ii_choose); };
    cb_2.clicked += [this] { CloseWithReturn(*this, 0); };
}

void w_jsd_sh::open() {
    const String state = Message.StringParm;
    win_respones_base::open();
    for (int number = 1; number <= 3; ++number)
        if (state == states[number - 1]->Text()) {
            states[number - 1]->Checked(true);
            ii_choose = number;
        }
    // The numbers start at 1, the array at 0.
    states[ii_choose - 1]->SetFocus();
}

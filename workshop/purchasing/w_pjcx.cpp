/*
 * Collects search terms for parts and returns them in a st_pjcx; cancelling or pressing Pause
 * closes the window without one.
 */
#include "workshop/purchasing/w_pjcx.h"

#include "runtime/window/keyboard.h"

static WindowClass<w_pjcx> w_pjcx_("w_pjcx");

w_pjcx::w_pjcx() : Window(Response) {
    Title("查询窗口");
    Resize(1271, 820);
    Move(1161, 776);
    cb_1.Default(true);
    cb_2.Cancel(true);

    // Enter walks the fields in this order and reaches cb_1 last, although that is the default
    // button.
    Control* const order[] = {&sle_1, &sle_2, &sle_3, &sle_6, &cb_1};
    for (size_t i = 0; i + 1 < std::size(order); ++i)
        order[i]->keydown += [next = order[i + 1]](long code, long) {
            if (code == Keyboard::Enter)
                next->SetFocus();
            return code == Keyboard::Enter;
        };
    cb_1.clicked += [this] {
        // zdy and ck aren't asked for here and keep their defaults.
        CloseWithReturn(
            *this, st_pjcx{.pjbm = sle_1.Text(), .cx = sle_2.Text(), .pjmc = sle_3.Text(), .pycode = sle_6.Text()});
    };
    cb_2.clicked += [this] { Close(*this); };
}

void w_pjcx::key(long code, long) {
    if (code == Keyboard::Pause)
        Close(*this);
}

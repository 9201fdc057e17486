/*
 * Logs a user in by name or code and slows down repeated tries. A refusal disables the button and
 * starts the timer, which enables it again and confirms what Enter asked for meanwhile.
 */
#include "host/login/w_login.h"

#include "common/enterprise.h"
#include "host/login/staff.h"
#include "runtime/window/keyboard.h"

static WindowClass<w_login> w_login_("w_login");

w_login::w_login() : w_account("登录", "", "", {{"用户(&U)"}, {"密码(&P)", true}}, "登录") {
    const String company = gf_gs();
    st_heading.Text(company.isEmpty() ? String("欢迎使用") : company);
    // Measured after the text is set, since the company's name may be too long for one line.
    if (st_heading.sizeHint().width() > st_heading.width()) { // two smaller lines
        st_heading.Font("黑体", 12, true);
        st_heading.Move(st_heading.X(), 28);
        st_heading.Resize(st_heading.Width(), 192);
        st_heading.setWordWrap(true);
        if (st_heading.heightForWidth(st_heading.width()) > st_heading.height())
            st_heading.setAlignment(Qt::AlignTop); // of three, the first two
    }
    cb_cancel.Text("退出");
}

void w_login::open() {
    fields[0]->Text(Message.StringParm);
    if (!fields[0]->Text().isEmpty())
        fields[1]->SetFocus();
}

QString w_login::objection() {
    const auto [code, objection] = Staff::admit(typed(0), typed(1));
    answer = code;
    return objection;
}

void w_login::refused() {
    fields[1]->Text("");
    fields[1]->SetFocus();
    cb_ok.Enabled(false);
    Timer(wait);
    // The waits are 1, 2, 4, 8, 16 and from then on 30 seconds.
    wait = std::min(wait * 2, 30);
}

void w_login::key(long code, long) {
    if (code == Keyboard::Enter && !typed(1).isEmpty())
        awaited = {typed(0), typed(1)};
}

void w_login::timer() {
    Timer(0);
    cb_ok.Enabled(true);
    // Confirms only if both fields are still as they were at Enter. The exchange forgets the
    // request either way.
    if (std::exchange(awaited, {}) == QStringList{typed(0), typed(1)})
        cb_ok.click();
}

/*
 * Builds a dialog from a list of fields, stacking them and placing message, buttons and window
 * height below the last. Confirming calls objection() of the derived class: an empty text closes
 * the dialog with answer, any other is shown and refused() puts the focus where it belongs.
 */
#include "host/login/w_account.h"

#include "runtime/look/look.h"
#include "runtime/window/keyboard.h"

w_account::w_account(const String& title, const String& heading, const String& hint, const QList<Field>& fields,
                     const String& confirm)
    : Window(Response) {
    Title(title);
    st_heading.Text(heading);
    st_heading.Font("黑体", 15, true);
    st_hint.Text(hint);
    st_hint.TextColor(Look::faint);
    st_objection.TextColor(Look::danger);

    // Without a hint the fields move up into its place. With one, four fields stand at 392, 528,
    // 664 and 800, and the message at 944.
    int y = hint.isEmpty() ? 244 : 392;
    for (const Field& field : fields) {
        labels.push_back(std::make_unique<StaticText>(this, field.label, QRect(184, y + 20, 400, 64)));
        auto edit = std::make_unique<SingleLineEdit>(this, "", QRect(600, y, 1084, 104));
        edit->Password(field.hidden);
        edit->Limit(field.limit);
        labels.back()->setBuddy(edit.get());
        this->fields.push_back(std::move(edit));
        y += 136;
    }
    // Enter moves on to the next field, except in the last, where it is left to the default
    // button. Written as i + 1 because size() - 1 would wrap around without fields.
    for (size_t i = 0; i + 1 < this->fields.size(); ++i)
        this->fields[i]->keydown += [next = this->fields[i + 1].get()](long code, long) {
            if (code == Keyboard::Enter)
                next->SetFocus();
            return code == Keyboard::Enter;
        };
    st_objection.Move(st_objection.X(), y + 8);
    y += 172;
    cb_ok.Text(confirm);
    cb_ok.Move(cb_ok.X(), y);
    cb_cancel.Move(cb_cancel.X(), y);
    cb_ok.Default(true);
    cb_cancel.Cancel(true);
    Resize(1870, y + 112 + 80 + 100);

    cb_ok.clicked += [this] { this->confirm(); };
    cb_cancel.clicked += [this] { Close(*this); };
}

void w_account::confirm() {
    SetPointer(Qt::WaitCursor);
    const QString objected = objection();
    st_objection.Text(objected);
    if (objected.isEmpty())
        CloseWithReturn(*this, answer);
    else
        refused();
}

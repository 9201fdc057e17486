/*
 * Reports an edit once, on Enter or on leaving, by comparing the text with `known`, the last one
 * reported or set by a script. Enter and then leaving without more typing thus raises one event.
 * Text set by a script skips the input rule, which acts on typing.
 */
#include "runtime/window/singlelineedit.h"

SingleLineEdit::SingleLineEdit(QWidget* parent, const String& text, const QRect& place)
    : RuledEdit(text.text(), parent), Control(this, parent, place), known(text.text()) {
    declare("modified", modified);
    setTextMargins(2, 0, 2, 0); // the text stands where forms have it
    connect(this, &QLineEdit::returnPressed, this, &SingleLineEdit::tellModified);
}

String SingleLineEdit::Text() const { return text(); }

void SingleLineEdit::Text(const String& text) {
    known = text.text();
    setText(known);
    if (!hasFocus())
        home(false); // a long one shows its beginning
}

void SingleLineEdit::Limit(int bytes) { rule.bytes = bytes; }
void SingleLineEdit::DisplayOnly(bool displayOnly) { setReadOnly(displayOnly); }
void SingleLineEdit::Password(bool hidden) { setEchoMode(hidden ? QLineEdit::Password : QLineEdit::Normal); }

void SingleLineEdit::left() { tellModified(); }

void SingleLineEdit::tellModified() {
    if (known == text())
        return;
    // Noted before the event, so that a script which takes the focus away does not raise it again.
    known = text();
    fire(modified);
}

/*
 * Raises `modified` on leaving if the text differs from the one last known, which a script's own
 * setting of the text updates, too.
 */
#include "runtime/window/multilineedit.h"

MultiLineEdit::MultiLineEdit(QWidget* parent, const String& text, const QRect& place)
    : QPlainTextEdit(text.text(), parent), Control(this, parent, place), known(toPlainText()) {
    declare("modified", modified);
    setTabChangesFocus(true);
}

String MultiLineEdit::Text() const { return toPlainText(); }

void MultiLineEdit::Text(const String& text) {
    setPlainText(text.text());
    // Read back, since the editor may change line ends.
    known = toPlainText();
}

void MultiLineEdit::DisplayOnly(bool displayOnly) { setReadOnly(displayOnly); }

void MultiLineEdit::left() {
    if (known == toPlainText())
        return;
    // Stored before the event, so that leaving again during its script doesn't raise it twice.
    known = toPlainText();
    fire(modified);
}

/*
 * Keeps a number in a line edit and writes it as the mask says, both when a script sets it and
 * when the user leaves the field. `isEntered` carries the reason for the focus from focusInEvent
 * to the release of the same click, which then selects the whole number.
 */
#include "runtime/window/editmask.h"

#include "runtime/values/functions.h"

#include <QFocusEvent>

EditMask::EditMask(QWidget* parent, const QString& mask, const QRect& place) : SingleLineEdit(parent, "", place) {
    rule = InputRule(mask);
    // Composing asks for this hint, too, and drops unfinished letters instead of typing them here.
    setInputMethodHints(Qt::ImhPreferNumbers);
    setAlignment(Qt::AlignRight | Qt::AlignVCenter);
}

void EditMask::Text(const String& number) {
    SingleLineEdit::Text(IsNumber(number) ? String(Any(Dec(number)), rule.mask) : number);
}

Decimal EditMask::Number() const { return text().isEmpty() ? Decimal(Null) : Dec(text()); }

void EditMask::left() {
    const QString typed = text();
    // An empty field stays empty, which Number gives as null.
    if (!typed.isEmpty())
        setText(String(Any(Dec(typed)), rule.mask).text());
    SingleLineEdit::left();
}

void EditMask::focusInEvent(QFocusEvent* event) {
    SingleLineEdit::focusInEvent(event);
    isEntered = event->reason() == Qt::MouseFocusReason;
}

// As in forms: the first click is for the whole number, and so is one beside its digits until something is typed.
void EditMask::mouseReleaseEvent(QMouseEvent* event) {
    SingleLineEdit::mouseReleaseEvent(event);
    const bool isFirst = std::exchange(isEntered, false), isInFront = cursorPosition() == 0;
    if (hasSelectedText())
        return;
    if (isFirst || (!isModified() && (isInFront || cursorPosition() == text().size())))
        selectAll();
    else if (isInFront)
        end(false);
}

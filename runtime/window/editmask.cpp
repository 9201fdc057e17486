#include "runtime/window/editmask.h"

#include "runtime/values/functions.h"

#include <QFocusEvent>

EditMask::EditMask(QWidget* parent, const QString& mask, const QRect& place) : SingleLineEdit(parent, "", place) {
    rule = InputRule(mask);
    setAlignment(Qt::AlignRight | Qt::AlignVCenter);
}

void EditMask::Text(const String& number) {
    SingleLineEdit::Text(IsNumber(number) ? String(Any(Dec(number)), rule.mask) : number);
}

Decimal EditMask::Number() const { return text().isEmpty() ? Decimal(Null) : Dec(text()); }

void EditMask::left() {
    const QString typed = text();
    if (!typed.isEmpty())
        setText(String(Any(Dec(typed)), rule.mask).text());
    SingleLineEdit::left();
}

void EditMask::focusInEvent(QFocusEvent* event) {
    SingleLineEdit::focusInEvent(event);
    isEntered = event->reason() == Qt::MouseFocusReason;
}

// As in forms, the first click is for the whole number.
void EditMask::mouseReleaseEvent(QMouseEvent* event) {
    SingleLineEdit::mouseReleaseEvent(event);
    if (std::exchange(isEntered, false) && !hasSelectedText())
        selectAll();
}

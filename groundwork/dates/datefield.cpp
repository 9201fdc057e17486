#include "groundwork/dates/datefield.h"

#include <QKeyEvent>

namespace {
InputRule dateRule() {
    Definition::Column column;
    column.type = Schema::Date;
    EditStyle style;
    style.mask = "yyyy-mm-dd";
    return {column, style};
}

// The user comes back to what he was typing.
bool isPause(const QFocusEvent& event) {
    return event.reason() == Qt::PopupFocusReason || event.reason() == Qt::ActiveWindowFocusReason;
}
} // namespace

DateField::DateField(QWidget* parent, const QDate& date) : QLineEdit(parent), rule(dateRule()), held(date) {
    setFrame(false);
    connect(this, &QLineEdit::textEdited, this, &DateField::shape);
    write();
}

void DateField::setDate(const QDate& date) {
    hold(date);
    write();
}

void DateField::setDisplayFormat(const QString& wanted) {
    format = wanted;
    write();
}

void DateField::hold(const QDate& date) {
    if (!date.isValid() || date.year() < 1900 || date.year() > 2999 || date == held)
        return;
    held = date;
    emit dateChanged();
}

void DateField::write() {
    chosen.reset();
    accepted = held.toString(hasFocus() ? typing : format);
    setText(accepted);
}

void DateField::shape() {
    QString now = text();
    int cursor = cursorPosition();
    if (chosen) {
        const QString typed = now.mid(chosen->before, now.size() - chosen->before - chosen->behind);
        if (typed.size() > (chosen->before == 0 ? 4 : 2)) { // than a year, a month or a day: the date begins anew
            now = typed;
            cursor = int(typed.size());
            accepted.clear();
            chosen.reset();
        }
    }
    rule.shape(accepted, now, cursor);
    accepted = now;
    if (now != text()) {
        setText(now);
        setCursorPosition(cursor);
    }
    hold(QDate::fromString(now, "yyyy-M-d"));
}

int DateField::part() const {
    const int cursor = hasSelectedText() ? selectionStart() : cursorPosition();
    return int(text().left(cursor).count('-'));
}

void DateField::selectPart(int number) {
    const QStringList parts = text().split('-');
    if (number >= parts.size())
        return;
    const int before = int(parts.mid(0, number).join('-').size()) + (number > 0 ? 1 : 0);
    setSelection(before, int(parts[number].size()));
    chosen = {before, int(text().size()) - selectionEnd()};
}

void DateField::focusInEvent(QFocusEvent* event) {
    if (!isPause(*event))
        write();
    QLineEdit::focusInEvent(event);
}

void DateField::focusOutEvent(QFocusEvent* event) {
    QLineEdit::focusOutEvent(event);
    if (!isPause(*event))
        write();
}

void DateField::keyPressEvent(QKeyEvent* event) {
    const int key = event->key();
    if (event->modifiers() & Qt::AltModifier) {
        event->ignore();
    } else if (key == Qt::Key_Up || key == Qt::Key_Down) {
        const int step = key == Qt::Key_Up ? 1 : -1, number = part();
        setDate(number == 0 ? held.addYears(step) : number == 1 ? held.addMonths(step) : held.addDays(step));
        selectPart(number);
    } else if (QStringLiteral("-/.。年月").contains(event->text()) && !event->text().isEmpty() &&
               (hasSelectedText() ? selectionEnd() : cursorPosition()) < text().size()) {
        selectPart(part() + 1); // the separator stands there already
    } else {
        QLineEdit::keyPressEvent(event);
    }
}

// A click is for one part of the date.
void DateField::mouseReleaseEvent(QMouseEvent* event) {
    QLineEdit::mouseReleaseEvent(event);
    if (!hasSelectedText())
        selectPart(part());
}

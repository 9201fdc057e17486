/*
 * Puts typed text into the shape an input rule allows, after QLineEdit has already taken it in.
 * The selection is noted when a key comes; QLineEdit then emits textEdited before textChanged, so
 * `edited` still finds the former text in `accepted`. A refused change is undone by going back to
 * that text and selection.
 */
#include "runtime/window/rulededit.h"

#include "runtime/values/gbk.h"
#include "runtime/window/messagebox.h"

#include <QInputMethodEvent>
#include <QToolTip>

void tellWhatFits(QWidget& field, const InputRule& rule, const QString& typed, const QString& taken) {
    if (rule.kind != InputRule::Text || rule.bytes == 0 || Gbk::length(typed) <= rule.bytes ||
        taken.size() >= typed.size())
        return;
    Beep(1);
    QToolTip::showText(
        field.mapToGlobal(QPoint(0, field.height())),
        QStringLiteral("这里最多能填 %1 个字母或数字，或 %2 个汉字。").arg(rule.bytes).arg(rule.bytes / 2), &field);
}

RuledEdit::RuledEdit(const QString& text, QWidget* parent) : QLineEdit(text, parent), accepted(text) {
    connect(this, &QLineEdit::textEdited, this, &RuledEdit::edited);
    // Reads the field, not the signal's argument: once `edited` has corrected the text, the outer
    // signal still carries the uncorrected one.
    connect(this, &QLineEdit::textChanged, this, [this] { accepted = QLineEdit::text(); });
}

bool RuledEdit::event(QEvent* event) {
    const bool isTyping = event->type() == QEvent::KeyPress || event->type() == QEvent::InputMethod;
    // Composing has already removed the selected text, so the selection noted before it must
    // stand.
    if (isTyping && text() == accepted)
        selected = {selectionStart(), selectionLength()};
    return QLineEdit::event(event);
}

// Letters that are still being composed are no text yet: nobody hears of them, and given up they leave what was there.
void RuledEdit::inputMethodEvent(QInputMethodEvent* event) {
    if (!event->commitString().isEmpty())
        return QLineEdit::inputMethodEvent(event);
    if (rule.kind != InputRule::Text)
        return;
    // Without signals `accepted` keeps the text from before composing.
    const QSignalBlocker quiet(this);
    QLineEdit::inputMethodEvent(event);
    if (event->preeditString().isEmpty() && text() != accepted) {
        setText(accepted);
        setSelection(selected.start, selected.length);
    }
}

void RuledEdit::edited() {
    // A copy, because setText moves `accepted` on through textChanged.
    const QString before = accepted, typed = text();
    QString shaped = typed;
    int cursor = cursorPosition();
    shape(shaped, cursor);
    if (shaped == typed)
        return;
    tellWhatFits(*this, rule, typed, shaped);
    setText(shaped);
    setModified(true);
    if (shaped == before && selected.length > 0)
        setSelection(selected.start, selected.length);
    else
        setCursorPosition(cursor);
}

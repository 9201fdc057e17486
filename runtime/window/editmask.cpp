#include "runtime/window/editmask.h"

#include "runtime/values/functions.h"

#include <QRegularExpressionValidator>

EditMask::EditMask(QWidget* parent, const QString& mask, const QRect& place)
    : SingleLineEdit(parent, "", place), mask(mask) {
    const qsizetype point = mask.indexOf('.');
    const auto digits = [](const QString& part) { return part.count('#') + part.count('0'); };
    const auto whole = digits(mask.left(point)), places = point < 0 ? 0 : digits(mask.mid(point));
    const QString fraction = places ? QStringLiteral("(\\.\\d{0,%1})?").arg(places) : QString();
    setValidator(new QRegularExpressionValidator(
        QRegularExpression(QStringLiteral("-?(,?\\d){0,%1},?%2").arg(whole).arg(fraction)), this));
    setAlignment(Qt::AlignRight | Qt::AlignVCenter);
}

void EditMask::Text(const String& number) {
    SingleLineEdit::Text(IsNumber(number) ? String(Any(Dec(number)), mask) : number);
}

Decimal EditMask::Number() const { return text().isEmpty() ? Decimal(Null) : Dec(text()); }

void EditMask::left() {
    const QString typed = text();
    if (isModified() && !typed.isEmpty())
        setText(String(Any(Dec(typed)), mask).text());
    SingleLineEdit::left();
}

#include "runtime/look/inputrule.h"

#include "runtime/values/gbk.h"
#include "runtime/values/width.h"

#include <QRegularExpression>
#include <algorithm>

namespace {

// Pages and papers bring along what nobody sees: what looks alike is to be alike.
void dropUnseen(QString& text, int& cursor) {
    static const QRegularExpression unseen(QStringLiteral("\\p{Cf}"));
    cursor = static_cast<int>(text.left(cursor).remove(unseen).size());
    text.remove(unseen).replace(QChar::Nbsp, ' ');
}

// Text from a spreadsheet ends its lines; on a single line nobody would see that in the value. Several cells make a
// text, but no number or date: then false.
bool joinLines(QString& text, int& cursor, bool isText) {
    static const QRegularExpression ends(QStringLiteral("^[\\t\\r\\n]+|[\\t\\r\\n]+$")),
        breaks(QStringLiteral("[\\t\\r\\n]+"));
    auto pasted = text.left(cursor);
    const auto rest = text.mid(cursor);
    pasted.remove(ends);
    if (!isText && pasted.contains(breaks))
        return false;
    pasted.replace(breaks, QStringLiteral(" "));
    cursor = static_cast<int>(pasted.size());
    text = pasted + rest;
    return true;
}

// Shortens what was inserted before the cursor until the whole fits.
void fit(const QString& before, QString& text, int& cursor, int bytes) {
    const int start =
        static_cast<int>(std::mismatch(before.begin(), before.end(), text.begin(), text.end()).second - text.begin());
    while (Gbk::length(text) > bytes && cursor > start) {
        const int wide = cursor - start > 1 && text[cursor - 1].isLowSurrogate() ? 2 : 1;
        text.remove(cursor - wide, wide);
        cursor -= wide;
    }
}

QString grouped(QString digits) {
    for (qsizetype at = digits.size() - 3; at > 0; at -= 3)
        digits.insert(at, ',');
    return digits;
}

} // namespace

InputRule::InputRule(const Definition::Column& column, const EditStyle& style)
    : severalLines(style.lines > 1), mask(style.mask) {
    switch (column.type) {
    case Schema::Integer:
    case Schema::Amount:
        kind = Number;
        break;
    case Schema::Date:
    case Schema::DateTime:
        kind = Date;
        break;
    default:
        bytes = column.size;
        capitals = style.upper || mask.startsWith('!');
        mask.clear();
    }
    if (column.type == Schema::Date || (!mask.isEmpty() && !mask.contains('h', Qt::CaseInsensitive)))
        parts = 3;
    if (kind == Number && !mask.isEmpty())
        readNumberMask();
}

InputRule::InputRule(const QString& numberMask) : kind(Number), mask(numberMask) {
    readNumberMask();
    const QString whole = mask.section('.', 0, 0);
    digits = static_cast<int>(whole.count('#') + whole.count('0'));
}

void InputRule::readNumberMask() {
    groups = mask.contains(',');
    const auto point = mask.indexOf('.');
    places = point < 0 ? 0 : static_cast<int>(mask.size() - point - 1);
}

void InputRule::shape(const QString& before, QString& text, int& cursor) const {
    const int end = cursor, longer = static_cast<int>(text.size() - before.size());
    if (take(before, text, cursor))
        return;
    text = before;
    cursor = std::max(0, end - longer);
}

bool InputRule::take(const QString& before, QString& text, int& cursor) const {
    dropUnseen(text, cursor);
    if (!severalLines && !joinLines(text, cursor, kind == Text))
        return false;
    if (kind != Text)
        text = halfWidth(text);
    if (capitals)
        for (auto& character : text)
            if (character >= 'a' && character <= 'z')
                character = character.toUpper();
    if (kind == Number && !mask.isEmpty())
        return takeNumber(text, cursor);
    if (kind == Date)
        return takeDate(before, text, cursor);
    if (bytes > 0 && Gbk::length(text) > bytes && Gbk::length(text) > Gbk::length(before))
        fit(before, text, cursor, bytes);
    return true;
}

bool InputRule::takeNumber(QString& text, int& cursor) const {
    // Commas and blanks are ours; everything else must make a number.
    QString plain;
    int before = 0; // characters left of the cursor that stay
    for (int at = 0; at < text.size(); ++at) {
        if (text[at] == ',' || text[at].isSpace())
            continue;
        plain += text[at];
        before += at < cursor;
    }
    const bool negative = plain.startsWith('-');
    const auto unsigned_ = plain.mid(negative);
    const auto point = unsigned_.indexOf('.');
    const auto whole = point < 0 ? unsigned_ : unsigned_.left(point);
    const auto fraction = point < 0 ? QString() : unsigned_.mid(point + 1);
    const auto areDigits = [](const QString& part) {
        return std::all_of(part.begin(), part.end(), [](QChar c) { return c >= '0' && c <= '9'; });
    };
    if (!areDigits(whole) || !areDigits(fraction) || fraction.size() > places || (point >= 0 && places == 0) ||
        whole.size() > digits)
        return false;
    text = (negative ? "-" : "") + (groups ? grouped(whole) : whole) + (point < 0 ? "" : "." + fraction);
    cursor = 0;
    while (before > 0 && cursor < text.size())
        before -= text[cursor++] != ',';
    return true;
}

// Digits typed at the end find their places; elsewhere and when deleting, the text stays as typed.
bool InputRule::takeDate(const QString& before, QString& text, int& cursor) const {
    const QString separators = QStringLiteral("-/. :年月日时分");
    const auto isDigit = [](QChar c) { return c >= '0' && c <= '9'; };
    if (!std::all_of(text.begin(), text.end(), [&](QChar c) { return isDigit(c) || separators.contains(c); }))
        return mask.isEmpty();                           // accepting a plain field will say what is wrong
    if (!before.isEmpty() && text.mid(cursor) == before) // begun anew in front of the old date
        text.truncate(cursor);
    if (cursor != text.size() || before.startsWith(text))
        return true;
    static constexpr int widths[]{4, 2, 2, 2, 2, 2};
    static constexpr char marks[]{'-', '-', ' ', ':', ':', 0};
    const bool slashes = mask.contains('/');
    QString shaped, part;
    int n = 0;
    const auto next = [&] {
        if (part.size() == 1 && n > 0)
            part.prepend('0');
        shaped += part;
        part.clear();
        if (n < parts - 1)
            shaped += n < 2 && slashes ? '/' : marks[n];
        ++n;
    };
    for (const auto character : text) {
        if (isDigit(character)) {
            if (n < parts && part.size() == widths[n])
                next();
            if (n == parts)
                return false;
            part += character;
        } else if (!part.isEmpty()) { // else it stands there already
            next();
        }
    }
    text = shaped + part;
    cursor = static_cast<int>(text.size());
    return true;
}

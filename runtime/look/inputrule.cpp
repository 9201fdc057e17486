#include "runtime/look/inputrule.h"

#include "runtime/look/characters.h"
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
    for (auto& character : text)
        character = ordinaryCharacter(character);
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

// What was inserted ends at the cursor and begins here.
int startOfInserted(const QString& before, const QString& text, int cursor) {
    const auto same = std::mismatch(before.begin(), before.end(), text.begin(), text.end()).second - text.begin();
    const auto longer = std::max<qsizetype>(0, text.size() - before.size());
    return static_cast<int>(std::min<qsizetype>(same, cursor - longer));
}

// Shortens what was inserted until the whole fits.
void fit(const QString& before, QString& text, int& cursor, int bytes) {
    const int start = startOfInserted(before, text, cursor);
    const QString inserted = text.mid(start, cursor - start);
    const int room = Gbk::length(inserted) + bytes - Gbk::length(text);
    const QString fitting = Gbk::cut(inserted, std::max(0, room));
    text.replace(start, inserted.size(), fitting);
    cursor = start + static_cast<int>(fitting.size());
}

// What stands around an amount and says nothing. A blank behind it stays, or digits typed next would join it.
void dropCurrency(QString& text, int& cursor) {
    static const QRegularExpression front(QStringLiteral("^\\s*([-+]?)\\s*[¥￥]?\\s*")),
        behind(QStringLiteral("\\s*元\\s*$"));
    const auto size = text.size();
    text.replace(front, QStringLiteral("\\1"));
    cursor = static_cast<int>(std::max<qsizetype>(0, cursor - size + text.size()));
    text.remove(behind);
    cursor = std::min(cursor, static_cast<int>(text.size()));
}

// As long as nobody has seen the keys: a comma of `before` is ours if that is a number.
InputRule::Typing guessed(const QString& before, const QString& text, int cursor) {
    const int start = startOfInserted(before, text, cursor);
    const auto inserted = QStringView(text).mid(start, cursor - start);
    return {!Decimal::isNumber(before) || inserted.contains(','), inserted.size() > 1};
}

// Behind a zero in front a comma parts nothing. It stays: the first digit may be about to be replaced.
QString grouped(QString digits) {
    for (qsizetype at = digits.startsWith('0') ? 0 : digits.size() - 3; at > 0; at -= 3)
        digits.insert(at, ',');
    return digits;
}

} // namespace

InputRule::InputRule(const Definition::Column& column, const EditStyle& style)
    : severalLines(style.lines > 1), latin(style.latin), mask(style.mask) {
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

InputRule::InputRule(const QString& numberMask) : kind(Number), mask(numberMask), isAccepted(false) {
    readNumberMask();
    const QString whole = mask.section('.', 0, 0);
    digits = static_cast<int>(whole.count('#') + whole.count('0'));
}

void InputRule::readNumberMask() {
    groups = mask.contains(',');
    const auto point = mask.indexOf('.');
    places = point < 0 ? 0 : static_cast<int>(mask.size() - point - 1);
}

void InputRule::shape(const QString& before, QString& text, int& cursor, std::optional<Typing> typing) const {
    const int end = cursor, longer = static_cast<int>(text.size() - before.size());
    if (take(before, text, cursor, typing))
        return;
    text = before;
    cursor = std::max(0, end - longer);
}

bool InputRule::take(const QString& before, QString& text, int& cursor, std::optional<Typing> typing) const {
    dropUnseen(text, cursor);
    if (!severalLines && !joinLines(text, cursor, kind == Text))
        return false;
    if (kind != Text)
        text = halfWidth(text).replace(QChar(0x3000), ' ');
    if (capitals)
        for (auto& character : text)
            if (character >= 'a' && character <= 'z')
                character = character.toUpper();
    if (kind == Number) {
        dropCurrency(text, cursor);
        return mask.isEmpty() || takeNumber(text, cursor, typing ? *typing : guessed(before, text, cursor));
    }
    if (kind == Date)
        return takeDate(before, text, cursor);
    if (bytes > 0 && Gbk::length(text) > bytes && Gbk::length(text) > Gbk::length(before))
        fit(before, text, cursor, bytes);
    return true;
}

bool InputRule::takeNumber(QString& text, int& cursor, const Typing& typing) const {
    static const QRegularExpression number(QStringLiteral("^([-+]?)(\\d*)(\\.?)(\\d*)( *)$"));
    static const QRegularExpression word(QStringLiteral("^\\p{L}+$"));
    auto left = cursor; // characters that stay
    QString plain = text;
    if (!typing.hasTypedCommas || Decimal::isNumber(text)) {
        left -= static_cast<int>(QStringView(text).left(cursor).count(','));
        plain.remove(',');
    }
    const auto parts = number.match(plain);
    if (!parts.hasMatch()) {
        if (!isAccepted || word.match(text).hasMatch())
            return false;
        text = plain;
        cursor = left;
        return true;
    }
    const QString whole = parts.captured(2), fraction = parts.captured(4);
    if (whole.size() > digits)
        return false;
    if (fraction.size() > places && typing.isPasted) {
        text = parts.captured(1) + Round(Decimal(whole + '.' + fraction), places).toText() + parts.captured(5);
        cursor = left;
        return takeNumber(text, cursor, typing);
    }
    if (fraction.size() > places || (!parts.captured(3).isEmpty() && places == 0))
        return false;
    text = parts.captured(1) + (groups ? grouped(whole) : whole) + parts.captured(3) + fraction + parts.captured(5);
    cursor = 0;
    while (left > 0 && cursor < text.size())
        left -= text[cursor++] != ',';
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
            if (n == parts) // a day has been copied with its time
                break;
        }
    }
    text = shaped + part;
    cursor = static_cast<int>(text.size());
    return true;
}

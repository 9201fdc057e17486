/*
 * Writes an amount of money in capital numerals and registers the function by name. The amount is
 * formatted to two decimals first; inWords then reads its digits and leaves the zeros to addZero,
 * and f_amount_upper puts sign and beginning in front.
 */
#include "common/f_amount_upper.h"

#include "runtime/datawindow/expression.h"

static const QString digits = "零壹贰叁肆伍陆柒捌玖";
// Indexed by place, 0 being the ones. The 13 characters also set the length that f_amount_upper
// accepts.
static const QString units = "元拾佰仟万拾佰仟亿拾佰仟万"; // of the places, from the right

namespace {
// A run of zeros is read as one 零, and as none before 万, 亿 and 元.
void addZero(QString& text, int place) {
    if (place % 4 != 0) {
        if (!text.endsWith(digits[0]))
            text += digits[0];
        return;
    }
    if (text.endsWith(digits[0]))
        text.chop(1);
    const QChar unit = units[place];
    // After 亿 an empty group says no 万: 100000000 gives 壹亿元.
    const bool isSaid = (unit == u'元' && text.endsWith(u'万')) || (unit == u'万' && text.endsWith(u'亿'));
    if (!isSaid)
        text += unit;
}

QString inWords(const QString& whole, const QString& decimals) {
    QString text;
    for (int i = 0; i < whole.size(); ++i) {
        const int place = int(whole.size()) - 1 - i;
        if (whole[i] == u'0')
            addZero(text, place);
        else
            text += QString(digits[whole[i].digitValue()]) + units[place];
    }
    if (decimals == "00")
        return text + "整";
    // A zero here stays as a gap: .05 gives 零伍分, while .50 ends at 伍角.
    text += digits[decimals[0].digitValue()];
    if (decimals[0] != u'0')
        text += "角";
    if (decimals[1] != u'0')
        text += digits[decimals[1].digitValue()] + QString("分");
    return text;
}
} // namespace

String f_amount_upper(const Decimal& amount) {
    if (amount == 0)
        return "零元整";
    const bool isNegative = bool(amount < 0);
    const Decimal size = isNegative ? -amount : amount;
    const QString number = String(size, "#0.00").text();
    const QString whole = number.chopped(std::min<qsizetype>(3, number.size()));
    if (whole.isEmpty() || whole.size() > units.size())
        throw Fault("array boundary exceeded");
    const QString words = inWords(whole, number.right(2));
    // Below 1 the whole part yields just 元, so 零 goes before it: 0.50 is 零元伍角. A negative amount
    // has the blank after 负.
    return (isNegative ? "负" : "") + ((size < 1 ? "零" : " ") + words);
}

[[maybe_unused]] static const bool registered = [] {
    GlobalFunctions::add("f_amount_upper", [](const std::vector<Any>& arguments) -> Any {
        return f_amount_upper(arguments.empty() ? Decimal(Null) : arguments.front().toDecimal());
    });
    return true;
}();

#include "runtime/values/format.h"

namespace {
bool isOneOf(QChar character, const char* latin) {
    return character.unicode() < 0x80 && character.unicode() && strchr(latin, character.toLatin1());
}

QString formatted(Decimal number, const QString& mask) {
    auto isPlace = [](QChar character) { return isOneOf(character, "0#,."); };
    const auto first = std::find_if(mask.begin(), mask.end(), isPlace);
    const auto last = std::find_if(mask.rbegin(), mask.rend(), isPlace).base();
    if (first == mask.end())
        return number.toText();

    int minimum = 0, shownPlaces = 0, places = 0;
    bool groups = false, point = false;
    for (auto at = first; at != last; ++at) {
        const bool zero = *at == u'0';
        groups |= *at == u',';
        if (*at == u'.')
            point = true;
        else if (!point)
            minimum += zero;
        else if (zero || *at == u'#')
            shownPlaces = zero ? ++places : (++places, shownPlaces);
    }
    if (mask.contains(u'%'))
        number = number * Decimal(100);

    const QString plain = Round(number, places).toText();
    const bool negative = plain.startsWith(u'-');
    const QStringList parts = plain.mid(negative).split(u'.');
    QString whole = parts[0] == QLatin1String("0") ? QString() : parts[0];
    whole = whole.rightJustified(minimum, u'0');
    if (groups) {
        for (qsizetype at = whole.size() - 3; at > 0; at -= 3)
            whole.insert(at, u',');
    }
    const QString fraction = parts.value(1).leftJustified(shownPlaces, u'0');
    QString text = whole;
    if (!fraction.isEmpty())
        text += u'.' + fraction;
    return (negative ? QStringLiteral("-") : QString()) + mask.left(first - mask.begin()) + text +
           mask.mid(last - mask.begin());
}

QString padded(int number, qsizetype width) { return QString::number(number).rightJustified(width, u'0'); }

QString formatted(const DateTime& moment, const QString& written) {
    QString mask = written.toLower();
    mask.replace(QLatin1String("[shortdate]"), QLatin1String("yyyy-mm-dd"));
    mask.replace(QLatin1String("[time]"), QLatin1String("hh:mm:ss"));

    auto isLetter = [](QChar character) { return isOneOf(character, "ymdhsf"); };
    const QDate date = moment.date();
    const QTime time = moment.time();
    QString text;
    QChar before;
    for (qsizetype at = 0; at < mask.size();) {
        const QChar letter = mask[at];
        if (!isLetter(letter)) {
            text += letter;
            ++at;
            continue;
        }
        qsizetype end = at;
        while (end < mask.size() && mask[end] == letter)
            ++end;
        const qsizetype width = end - at;
        const auto next = std::find_if(mask.cbegin() + end, mask.cend(), isLetter);
        switch (letter.toLatin1()) {
        case 'y':
            text += width > 2 ? padded(date.year(), 4) : padded(date.year() % 100, 2);
            break;
        case 'm': // minutes beside hours or seconds
            text +=
                padded(before == u'h' || (next != mask.cend() && *next == u's') ? time.minute() : date.month(), width);
            break;
        case 'd':
            text += padded(date.day(), width);
            break;
        case 'h':
            text += padded(time.hour(), width);
            break;
        case 's':
            text += padded(time.second(), width);
            break;
        case 'f':
            text += padded(time.msec(), 3).leftJustified(width, u'0').left(width);
            break;
        }
        before = letter;
        at = end;
    }
    return text;
}

// Numbers between separators: "2017-1-5" by '-' gives 2017, 1, 5.
std::optional<std::vector<int>> numbers(QStringView text, QChar separator) {
    std::vector<int> result;
    for (const QStringView part : text.split(separator)) {
        if (part.isEmpty() || part.size() > 4 ||
            !std::all_of(part.begin(), part.end(), [](QChar digit) { return digit >= u'0' && digit <= u'9'; }))
            return {};
        result.push_back(part.toInt());
    }
    return result;
}
} // namespace

QString Format::text(double value) {
    const double rounded = QByteArray::number(value, 'g', 15).toDouble();
    const QString text = QString::number(rounded, 'f', QLocale::FloatingPointShortest);
    return text == QLatin1String("-0") ? QStringLiteral("0") : text;
}

QString Format::text(QDate date) { return date.toString(Qt::ISODate); }
QString Format::text(QTime time) { return time.toString(Qt::ISODate); }

QString Format::text(const Any& value, const QString& format) {
    const bool general = format.isEmpty() || !format.compare(QLatin1String("general"), Qt::CaseInsensitive) ||
                         !format.compare(QLatin1String("[general]"), Qt::CaseInsensitive);
    switch (value.type()) {
    case Any::LongType:
    case Any::DecimalType:
    case Any::DoubleType:
        return general ? value.toString().text() : formatted(value.toDecimal(), format);
    case Any::DateType:
    case Any::TimeType:
    case Any::DateTimeType:
        return general ? value.toString().text() : formatted(value.toDateTime(), format);
    default:
        return value.toString().text();
    }
}

std::optional<QTime> Format::parseTime(QStringView text) {
    text = text.trimmed();
    const qsizetype point = text.indexOf(u'.');
    int milliseconds = 0;
    if (point >= 0) {
        const auto fraction = numbers(text.mid(point + 1).left(3), u'.');
        if (!fraction)
            return {};
        milliseconds = text.mid(point + 1).left(3).toString().leftJustified(3, u'0').toInt();
        text = text.left(point);
    }
    const auto parts = numbers(text, u':');
    if (!parts || parts->size() < 2 || parts->size() > 3 || (point >= 0 && parts->size() < 3))
        return {};
    const QTime time((*parts)[0], (*parts)[1], parts->size() > 2 ? (*parts)[2] : 0, milliseconds);
    return time.isValid() ? std::optional(time) : std::nullopt;
}

std::optional<DateTime> Format::parseDateTime(QStringView text) {
    text = text.trimmed();
    const qsizetype blank = text.indexOf(u' ');
    const QStringView day = blank < 0 ? text : text.left(blank);
    const auto parts = numbers(day, day.contains(u'/') ? u'/' : u'-');
    if (!parts || parts->size() != 3 || day.indexOf(day.contains(u'/') ? u'/' : u'-') != 4)
        return {};
    const QDate date((*parts)[0], (*parts)[1], (*parts)[2]);
    const auto time = blank < 0 ? std::optional(QTime(0, 0)) : parseTime(text.mid(blank + 1));
    if (!date.isValid() || !time)
        return {};
    return DateTime(Date(date), Time(*time));
}

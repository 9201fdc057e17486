/*
 * Turns numbers and moments into text by a mask, and reads times and dates back from text.
 * Format::text chooses by the value's type between the default text, a mask of digit places and a
 * mask of date letters. Reading goes in layers: numbers checks the digits, parseTime and
 * parseDateTime take the strict forms, parseDay adds looser ones before it falls back on
 * parseDateTime, and dayAdvice tries parseDay on several readings of what was typed. A text that
 * can't be read gives an empty optional, not a Fault.
 */
#include "runtime/values/format.h"

#include "runtime/values/clock.h"

#include <QRegularExpression>

namespace {
// Everything from the first place character to the last is replaced as one block; what stands
// before and behind it is kept. 1234.5 by "#,##0.0#" has minimum 1, places 2 and shownPlaces 1,
// and gives 1,234.5.
QString formatted(Decimal number, const QString& mask) {
    auto isPlace = [](QChar character) { return QStringView(u"0#,.").contains(character); };
    const auto first = std::find_if(mask.begin(), mask.end(), isPlace);
    const auto last = std::find_if(mask.rbegin(), mask.rend(), isPlace).base();
    if (first == mask.end())
        return number.toText();

    // The whole part is padded to minimum digits and the fraction is rounded to places;
    // shownPlaces reaches to the last 0 behind the point and keeps zeros that far.
    int minimum = 0, shownPlaces = 0, places = 0;
    bool groups = false, point = false;
    for (auto at = first; at != last; ++at) {
        const bool zero = *at == u'0';
        groups |= *at == u',';
        point |= *at == u'.';
        minimum += zero && !point;
        places += point && (zero || *at == u'#');
        if (zero && point)
            shownPlaces = places;
    }
    // Before rounding, so that the places count for the percentage: 0.1256 by "0.0%" gives 12.6%.
    if (mask.contains(u'%'))
        number = number * Decimal(100);

    const QString plain = Round(number, places).toText();
    const bool negative = plain.startsWith(u'-');
    const QStringList parts = plain.mid(negative).split(u'.');
    // A whole part of 0 counts as no digits: "#" then shows nothing for it, while "0" pads it
    // back.
    QString whole = parts[0] == QLatin1String("0") ? QString() : parts[0];
    whole = whole.rightJustified(minimum, u'0');
    if (whole.isEmpty() && shownPlaces > 0) // nothing reads 0.00, not .00
        whole = '0';
    if (groups) {
        // From the right, so that an insertion doesn't shift the positions still to come: 1234567
        // becomes 1234,567, then 1,234,567.
        for (qsizetype at = whole.size() - 3; at > 0; at -= 3)
            whole.insert(at, u',');
    }
    const QString fraction = parts.value(1).leftJustified(shownPlaces, u'0');
    QString text = whole;
    if (!fraction.isEmpty())
        text += u'.' + fraction;
    // The sign goes before the mask's own prefix: -5 by "$0.00" gives -$5.00.
    return (negative ? QStringLiteral("-") : QString()) + mask.left(first - mask.begin()) + text +
           mask.mid(last - mask.begin());
}

// Fills the buffer from its end and pads with zeros: 5 with width 2 gives 05. A longer number
// isn't cut. The cap of 10 keeps the padding within the buffer, however wide a run the mask has.
void append(QString& text, int number, qsizetype width) {
    char16_t digits[16];
    char16_t* const end = std::end(digits);
    char16_t* at = end;
    for (; number || end - at < std::min<qsizetype>(width, 10); number /= 10)
        *--at = static_cast<char16_t>(u'0' + number % 10);
    text.append(reinterpret_cast<const QChar*>(at), end - at);
}

QString formatted(const DateTime& moment, const QString& written) {
    QString mask = written;
    // The names must go first, or their own letters, such as the s, h and d of [shortdate], would
    // be read as parts of the mask.
    if (mask.contains(u'[')) {
        mask.replace(QLatin1String("[shortdate]"), QLatin1String("yyyy-mm-dd"), Qt::CaseInsensitive);
        mask.replace(QLatin1String("[time]"), QLatin1String("hh:mm:ss"), Qt::CaseInsensitive);
    }
    int year = 0, month = 0, day = 0;
    moment.date().getDate(&year, &month, &day);
    const QTime time = moment.time();

    const auto letterAt = [&mask](qsizetype at) { // 0: a character that stands for itself
        // Setting 0x20 makes a capital small. Past the end the letter is 0, so callers may look
        // ahead freely; 0 is tested apart because strchr would find it as the end of its list.
        const char letter = static_cast<char>(at < mask.size() ? mask[at].toLatin1() | 0x20 : 0);
        return letter && strchr("ymdhsf", letter) ? letter : '\0';
    };
    QString text;
    text.reserve(mask.size());
    char before = 0;
    for (qsizetype at = 0; at < mask.size();) {
        const char letter = letterAt(at);
        if (!letter) {
            text += mask[at++];
            continue;
        }
        qsizetype width = 1;
        while (letterAt(at + width) == letter)
            ++width;
        at += width;
        if (letter == 'y') {
            append(text, width > 2 ? year : year % 100, width > 2 ? 4 : 2);
        } else if (letter == 'm') { // minutes directly behind hours or before seconds
            // In "yyyy-mm-dd hh:mm" the first mm stands between y and d and is the month, the
            // second follows h. In "mm:ss" only this look ahead tells.
            qsizetype next = at;
            while (next < mask.size() && !letterAt(next))
                ++next;
            append(text, before == 'h' || letterAt(next) == 's' ? time.minute() : month, width);
        } else if (letter == 'f') {
            // Three digits first, then cut or filled on the right, never rounded: 45 ms gives 04
            // for "ff" and 0450 for "ffff".
            QString fraction;
            append(fraction, time.msec(), 3);
            text += fraction.leftJustified(width, u'0', true);
        } else {
            append(text, letter == 'd' ? day : letter == 'h' ? time.hour() : time.second(), width);
        }
        before = letter;
    }
    return text;
}

// Numbers between separators: "2017-1-5" by '-' gives 2017, 1, 5.
std::optional<std::vector<int>> numbers(QStringView text, QChar separator) {
    std::vector<int> result;
    for (const QStringView part : text.split(separator)) {
        // Four digits at most, so toInt can't overflow. One bad part, as in "2017--5", refuses the
        // whole text.
        if (part.isEmpty() || part.size() > 4 ||
            !std::all_of(part.begin(), part.end(), [](QChar digit) { return digit >= u'0' && digit <= u'9'; }))
            return {};
        result.push_back(part.toInt());
    }
    return result;
}
} // namespace

QString Format::text(QDate date) { return date.toString(Qt::ISODate); }
QString Format::text(QTime time) { return time.toString(Qt::ISODate); }

QString Format::text(const Any& value, const QString& format) {
    const bool general = format.isEmpty() || !format.compare(QLatin1String("general"), Qt::CaseInsensitive) ||
                         !format.compare(QLatin1String("[general]"), Qt::CaseInsensitive);
    switch (value.type()) {
    case Any::LongType:
    case Any::DecimalType:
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
        // Padded on the right because .5 means 500 ms, not 5.
        milliseconds = text.mid(point + 1).left(3).toString().leftJustified(3, u'0').toInt();
        text = text.left(point);
    }
    const auto parts = numbers(text, u':');
    // Seconds may be missing, but not before a fraction: 8:30 is a time, 8:30.5 isn't.
    if (!parts || parts->size() < 2 || parts->size() > 3 || (point >= 0 && parts->size() < 3))
        return {};
    const QTime time((*parts)[0], (*parts)[1], parts->size() > 2 ? (*parts)[2] : 0, milliseconds);
    return time.isValid() ? std::optional(time) : std::nullopt;
}

std::optional<DateTime> Format::parseDateTime(QStringView text) {
    text = text.trimmed();
    const qsizetype blank = text.indexOf(u' ');
    const QStringView day = blank < 0 ? text : text.left(blank);
    const QChar separator = day.contains(u'/') ? u'/' : u'-';
    const auto parts = numbers(day, separator);
    // The separator at index 4 demands a four-digit year, so 17-1-5 is refused. 2017-1/5 fails
    // earlier: split at the slash, it leaves "2017-1", which is no number.
    if (!parts || parts->size() != 3 || day.indexOf(separator) != 4)
        return {};
    const QDate date((*parts)[0], (*parts)[1], (*parts)[2]);
    const auto time = blank < 0 ? std::optional(QTime(0, 0)) : parseTime(text.mid(blank + 1));
    if (!date.isValid() || !time)
        return {};
    return DateTime(Date(date), Time(*time));
}

std::optional<Date> Format::parseDay(const QString& text) {
    const QDate today = Clock::workstation().date();
    const QString day = text.normalized(QString::NormalizationForm_KC).simplified(); // full-width digits, too
    for (const auto& [word, distance] : {std::pair("今天", 0), {"昨天", -1}, {"前天", -2}})
        if (day == QString::fromUtf8(word))
            return Date(today.addDays(distance));
    // Both patterns capture year, month and day in the same groups, so the loop below serves both.
    static const QRegularExpression written(R"(^(?:(\d{4}) ?[-/.年] ?)?(\d{1,2}) ?[-/.月] ?(\d{1,2}) ?日?$)"),
        digits(R"(^(\d{4})(\d\d)(\d\d)$)");
    for (const auto& way : {written, digits})
        if (const auto found = way.match(day); found.hasMatch()) {
            const bool hasYear = !found.captured(1).isEmpty();
            const int month = found.captured(2).toInt(), ofMonth = found.captured(3).toInt();
            int year = hasYear ? found.captured(1).toInt() : today.year();
            // Otherwise 2-29 would be refused in a common year; in 2026 it becomes 2024-02-29.
            while (!hasYear && month == 2 && ofMonth == 29 && !QDate::isLeapYear(year)) // the last one there was
                --year;
            QDate date(year, month, ofMonth);
            // On 10 January 2026, 12-28 is first 2026-12-28, which lies past 10 July, and so
            // becomes 2025-12-28.
            if (!hasYear && date > today.addMonths(6)) // in January, December is the last one
                date = date.addYears(-1);
            return date.isValid() ? std::optional(Date(date)) : std::nullopt;
        }
    const auto moment = parseDateTime(day);
    return moment ? std::optional(Date(*moment)) : std::nullopt;
}

// The first reading that gives a usual day wins: the text itself, then with 20 before it (17-1-5),
// then 20 and its digits alone (17 01 05), then four digits as month and day (0105).
QString Format::dayAdvice(const QString& typed) {
    static const QRegularExpression others("\\D"), wellWritten(R"(^\d{4}[-/]\d\d?[-/]\d)");
    const QString digits = QString(typed).remove(others);
    const QString monthAndDay = digits.size() == 4 ? digits.left(2) + '-' + digits.right(2) : QString();
    for (const QString& day : {typed, "20" + typed, "20" + digits, monthAndDay})
        if (const auto meant = parseDay(day); meant && isUsual(meant->date()))
            return "请写成 " + text(meant->date()) + "。";
    // 2017-2-30 has the right form and gets ""; a text like "abc" is shown today's date as a
    // pattern.
    return typed.contains(wellWritten) ? "" : "请写成 " + text(Clock::workstation().date()) + " 这样的日期。";
}

bool Format::isUsual(const QDate& date) { return date.isValid() && date.year() >= 1900 && date.year() <= 2999; }

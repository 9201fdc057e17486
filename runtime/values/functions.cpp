/*
 * Carries out the script functions on text, dates and profile files. Mid, Left and Right turn
 * their arguments into a byte range and leave the cutting to bytes, which walks the UTF-16 text
 * and counts each character as GBK would, without encoding it. Len and Pos count the same way
 * through Gbk::length, so their results can be passed on as positions and lengths. Dates come from
 * the workstation clock, and ProfileString reads its file anew on each call.
 */
#include "runtime/values/functions.h"

#include "runtime/values/clock.h"
#include "runtime/values/format.h"
#include "runtime/values/gbk.h"

#include <QFile>
#include <QStringDecoder>

#include <algorithm>

namespace {
// The characters that lie wholly within the bytes [from, to), counted from 0.
QString bytes(const QString& text, qint64 from, qint64 to) {
    // The size of the text stands for "not found yet". A character belongs to the result if it
    // starts at or after from and ends by to: in "a中b" the range 2 to 4 starts inside 中, so only b
    // is left.
    qsizetype begin = text.size(), end = text.size();
    qint64 at = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        // A surrogate pair is one character of two bytes and is stepped over whole, so a cut can't
        // split it.
        const qsizetype units = text[i].isHighSurrogate() && i + 1 < text.size() ? 2 : 1;
        const int width = text[i].unicode() < 0x80 ? 1 : 2;
        if (at >= from && begin == text.size())
            begin = i;
        if (at + width > to) {
            end = i;
            break;
        }
        at += width;
        i += units - 1;
    }
    return begin < end ? text.mid(begin, end - begin) : QString();
}

// Shifts only the letters from first to last; accented and full-width letters stay as they are.
template <class Change>
String latin(const String& text, char16_t first, char16_t last, Change change) {
    if (text.isNull())
        return Null;
    QString result = text.text();
    for (QChar& character : result) {
        if (character >= first && character <= last)
            character = QChar(change(character.unicode()));
    }
    return result;
}
} // namespace

Long Len(const String& text) { return text.isNull() ? Long(Null) : Long(Gbk::length(text.text())); }

String Mid(const String& text, Long from) { return Mid(text, from, Len(text)); }

String Mid(const String& text, Long from, Long length) {
    if (text.isNull() || from.isNull() || length.isNull())
        return Null;
    // Script positions start at 1, byte ranges at 0. Mid("a中b", 2, 2) becomes the range 1 to 3 and
    // gives 中.
    const qint64 size = Gbk::length(text.text()), start = from.toInt() - 1;
    if (start < 0 || start >= size)
        return "";
    // The clamp turns a negative length into an empty result and keeps a huge one from overflowing
    // the sum.
    return bytes(text.text(), start, start + std::clamp<qint64>(length.toInt(), 0, size));
}

String Left(const String& text, Long length) {
    if (text.isNull() || length.isNull())
        return Null;
    return bytes(text.text(), 0, length.toInt());
}

String Right(const String& text, Long length) {
    if (text.isNull() || length.isNull())
        return Null;
    const qint64 size = Gbk::length(text.text());
    // Right("中文", 3) starts at byte 1, in the middle of 中, and gives 文 alone. A length beyond the
    // text gives all of it.
    return bytes(text.text(), size - std::clamp<qint64>(length.toInt(), 0, size), size);
}

Long Pos(const String& text, const String& part, Long from) {
    if (text.isNull() || part.isNull() || from.isNull())
        return Null;
    if (part.isEmpty() || from.toInt() < 1)
        return 0;
    const QString& whole = text.text();
    qsizetype start = 0;
    // Turns the byte position into an index of the QString. A position inside a character moves on
    // to the next one; one past the end finds nothing and gives 0.
    for (qint64 at = 1; at < from.toInt() && start < whole.size(); ++start)
        at += Gbk::length(QStringView(whole).mid(start, 1));
    const qsizetype found = whole.indexOf(part.text(), start);
    // Back to bytes, counted from 1: in "中a" the a has index 1 and position 3.
    return found < 0 ? 0 : Gbk::length(QStringView(whole).left(found)) + 1;
}

String Trim(const String& text) {
    if (text.isNull())
        return Null;
    // Works on a view, so nothing is copied until the end. Tabs, line ends and full-width blanks
    // stay, which QString::trimmed would remove.
    QStringView rest = text.text();
    while (rest.startsWith(u' '))
        rest = rest.mid(1);
    while (rest.endsWith(u' '))
        rest.chop(1);
    return rest.toString();
}

String Upper(const String& text) {
    return latin(text, u'a', u'z', [](char16_t letter) { return letter - 32; });
}
String Lower(const String& text) {
    return latin(text, u'A', u'Z', [](char16_t letter) { return letter + 32; });
}

Boolean IsNumber(const String& text) {
    return text.isNull() ? Boolean::null() : Boolean(Decimal::isNumber(text.text()));
}
Boolean IsDate(const String& text) { return Format::parseDateTime(text.text()).has_value(); }
Decimal Dec(const String& text) { return text.isNull() ? Decimal(Null) : Decimal(text.text()); }
Long Integer(const String& text) { return Any(text).toLong(); }

Date Today() { return Clock::workstation().date(); }
Time Now() { return Clock::workstation().time(); }
Date RelativeDate(const Date& date, Long days) {
    return date.isNull() || days.isNull() ? Date(Null) : Date(date.date().addDays(days.toInt()));
}
Long Year(const Date& date) { return date.isNull() ? Long(Null) : Long(date.date().year()); }
Long Month(const Date& date) { return date.isNull() ? Long(Null) : Long(date.date().month()); }
Long Day(const Date& date) { return date.isNull() ? Long(Null) : Long(date.date().day()); }
// Qt counts Monday as 1 and Sunday as 7; the remainder makes Sunday 0, so it comes out as 1 and
// Saturday as 7.
Long DayNumber(const Date& date) { return date.isNull() ? Long(Null) : Long(date.date().dayOfWeek() % 7 + 1); }

String Escape(const String& value) {
    if (value.isNull())
        return Null;
    QString text;
    for (const QChar character : value.text()) {
        // The tilde is escaped as well, or one in the value would join with the character behind
        // it. it's becomes it~'s.
        if (character == u'~' || character == u'\'' || character == u'"')
            text += u'~';
        text += character;
    }
    return text;
}

// GBK, or UTF-8 as today's editors write it: there a Chinese character takes three bytes, which GBK texts hardly ever
// imitate throughout.
static QString decodeProfile(const QByteArray& bytes) {
    QStringDecoder decoder(QStringDecoder::Utf8);
    // The decoder works only when its result becomes a QString, so this must come before hasError.
    // Two GBK bytes can be valid UTF-8, too: C4 A3 reads as U+0123, which the range below catches.
    const QString text = decoder(bytes);
    const bool isUtf8 =
        !decoder.hasError() && std::ranges::none_of(text, [](QChar c) { return c >= u'\x80' && c < u'\x800'; });
    return isUtf8 ? text : Gbk::decode(bytes);
}

// The first match wins, and names are compared without regard to case. A missing file, section or
// key gives otherwise, but a key with nothing behind its sign gives an empty text.
String ProfileString(const String& file, const String& section, const String& key, const String& otherwise) {
    QFile profile(file.text());
    if (!profile.open(QIODevice::ReadOnly))
        return otherwise;
    bool inside = false;
    for (const QString& written : decodeProfile(profile.readAll()).split(u'\n')) {
        const QString line = written.trimmed();
        if (line.startsWith(u'[') && line.endsWith(u']')) {
            // Any other section header ends the search inside; a section that occurs twice is
            // searched in both places.
            inside = !line.mid(1, line.size() - 2).trimmed().compare(section.text(), Qt::CaseInsensitive);
        } else if (const qsizetype sign = line.indexOf(u'='); inside && sign > 0 && !line.startsWith(u';')) {
            // Split at the first sign only, so a=b=c gives b=c. Trimming the line has already
            // removed the carriage return of a Windows line end.
            if (!line.left(sign).trimmed().compare(key.text(), Qt::CaseInsensitive))
                return line.mid(sign + 1).trimmed();
        }
    }
    return otherwise;
}

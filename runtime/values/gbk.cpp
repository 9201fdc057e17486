/*
 * Converts between UTF-16 and GBK, and measures, cuts and orders text by its GBK form. Encoding,
 * decoding and ranking look characters up in one shared table, built when the first character
 * beyond ASCII needs it. Length and cut only count widths and never touch the table, so they work
 * without the C library's conversion.
 */
#include "runtime/values/gbk.h"

#include "runtime/values/fault.h"

#include <algorithm>
#include <array>
#include <iconv.h>

namespace {
// Both directions of the two-byte characters, read once from the C library.
struct Table {
    static constexpr int firstLead = 0x81, lastLead = 0xFE, firstTrail = 0x40, lastTrail = 0xFE;

    Table() {
        const iconv_t converter = iconv_open("UTF-16LE", "GBK");
        if (converter == reinterpret_cast<iconv_t>(-1))
            throw Fault(QStringLiteral("the C library's GBK conversion is not installed"));
        for (int lead = firstLead; lead <= lastLead; ++lead) {
            for (int trail = firstTrail; trail <= lastTrail; ++trail) {
                char bytes[] = {static_cast<char>(lead), static_cast<char>(trail)};
                // iconv moves the pointers and lowers the counts, so all are set anew for each
                // pair. It writes straight into the char16_t, which fits UTF-16LE on a
                // little-endian machine.
                char16_t character = 0;
                char *from = bytes, *to = reinterpret_cast<char*>(&character);
                size_t left = sizeof bytes, room = sizeof character;
                // Only a pair that gives exactly one UTF-16 unit is entered. The others stay 0,
                // which means "no such character" in both arrays.
                if (iconv(converter, &from, &left, &to, &room) == 0 && left == 0 && room == 0) {
                    const auto code = static_cast<quint16>(lead << 8 | trail);
                    characters[code] = character;
                    codes[character] = code;
                }
                // Clears what a failed pair may have left in the converter before the next one.
                iconv(converter, nullptr, nullptr, nullptr, nullptr);
            }
        }
        iconv_close(converter);
    }

    std::array<char16_t, 0x10000> characters{}; // by code
    std::array<quint16, 0x10000> codes{};       // by character
};

const Table& table() {
    // If the constructor throws, the table counts as not built, and the next call tries again.
    static const Table table;
    return table;
}

bool isSingle(QChar character) { return character.unicode() < 0x80; }

// In bytes; the second half of a surrogate pair adds none.
int widthOf(QChar character) { return isSingle(character) ? 1 : character.isLowSurrogate() ? 0 : 2; }
} // namespace

QByteArray Gbk::encode(const QString& text) {
    QByteArray bytes;
    bytes.reserve(2 * text.size());
    for (const QChar character : text) {
        if (isSingle(character)) {
            bytes += static_cast<char>(character.unicode());
        } else if (const quint16 code = table().codes[character.unicode()]) {
            bytes += static_cast<char>(code >> 8);
            bytes += static_cast<char>(code & 0xFF);
        } else if (!character.isLowSurrogate()) {
            // One mark for a whole surrogate pair, since its second half adds nothing.
            bytes += '?';
        }
    }
    return bytes;
}

QString Gbk::decode(const QByteArray& bytes) {
    QString text;
    text.reserve(bytes.size());
    for (qsizetype i = 0; i < bytes.size(); ++i) {
        const auto lead = static_cast<uchar>(bytes[i]);
        if (lead < 0x80) {
            text += QChar(lead);
            continue;
        }
        // A lead byte at the very end gets trail 0, which has no entry and so gives the
        // replacement character.
        const auto trail = i + 1 < bytes.size() ? static_cast<uchar>(bytes[i + 1]) : uchar(0);
        const char16_t character = table().characters[lead << 8 | trail];
        text += character ? QChar(character) : QChar(QChar::ReplacementCharacter);
        // Without a match only the lead is used up, and the next byte is read on its own: 81 20
        // gives a replacement character and a blank.
        i += character != 0;
    }
    return text;
}

int Gbk::length(QStringView text) {
    qsizetype bytes = 0;
    for (const QChar character : text)
        bytes += widthOf(character);
    return static_cast<int>(bytes);
}

QString Gbk::cut(const QString& text, int bytes) {
    // No unit takes more than two bytes, so such a text fits without counting.
    if (2 * text.size() <= bytes)
        return text;
    qsizetype end = 0;
    for (int used = 0; end < text.size(); ++end) {
        // The second half of a pair adds 0 and so stays with its first. Cutting "a中b" to 2 bytes
        // gives "a", as 中 would make 3.
        used += widthOf(text[end]);
        if (used > bytes)
            break;
    }
    return text.left(end);
}

uint Gbk::rank(QChar character) {
    const char16_t unit = character.unicode();
    if (unit < 0x80)
        return unit;
    const quint16 code = table().codes[unit];
    // Characters outside GBK come after all that are in it, in the order of their UTF-16 units.
    return code ? code : 0x10000u + unit;
}

int Gbk::compare(QStringView a, QStringView b) {
    const auto [inA, inB] = std::mismatch(a.begin(), a.end(), b.begin(), b.end());
    // One text has ended: the shorter comes first, and two equal ones give 0. Below, the
    // characters differ, and so do their ranks.
    if (inA == a.end() || inB == b.end())
        return static_cast<int>(inA != a.end()) - static_cast<int>(inB != b.end());
    return rank(*inA) < rank(*inB) ? -1 : 1;
}

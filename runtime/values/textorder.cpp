/*
 * Orders UTF-8 texts as their GBK bytes would, converting only the characters that decide.
 * `compare` looks up the first character that differs, while `key` packs the beginning of a text
 * into a number.
 */
#include "runtime/values/textorder.h"

#include "runtime/values/gbk.h"
#include "runtime/values/utf8.h"

#include <algorithm>

using Utf8::continues;

uint TextOrder::rank(std::string_view text, size_t& at) {
    const auto first = static_cast<unsigned char>(text[at++]);
    // The first byte gives up its length bits, later ones add six bits each: E4 B8 AD becomes 4,
    // 0x138, 0x4E2D.
    char32_t character = first < 0x80 ? first : first & (first < 0xE0 ? 0x1F : first < 0xF0 ? 0x0F : 0x07);
    while (at < text.size() && continues(text[at]))
        character = character << 6 | (text[at++] & 0x3F);
    return character < 0x10000 ? Gbk::rank(QChar(static_cast<char16_t>(character))) : 0x10000 + character;
}

int TextOrder::compare(std::string_view a, std::string_view b) {
    const size_t common = std::min(a.size(), b.size());
    size_t at = std::mismatch(a.begin(), a.begin() + common, b.begin()).first - a.begin();
    if (at == common)
        return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
    // The differing byte may lie inside a character; what precedes it is equal, so both characters
    // begin at the same place.
    while (at > 0 && continues(a[at]))
        --at;
    size_t inA = at, inB = at;
    return rank(a, inA) < rank(b, inB) ? -1 : 1;
}

// Filled from the top byte: "A中" gives 0x41D6D00000000000. Equal keys don't prove equal texts.
quint64 TextOrder::key(std::string_view text) {
    quint64 key = 0;
    int room = 64;
    const auto put = [&](uint byte) {
        if (room > 0)
            key |= quint64(byte) << (room -= 8);
    };
    for (size_t at = 0; at < text.size() && room > 0;) {
        if (static_cast<unsigned char>(text[at]) < 0x80) {
            put(static_cast<unsigned char>(text[at++]));
            continue;
        }
        const uint code = rank(text, at);
        if (code > 0xFFFF) {
            put(0xFF); // behind all of GBK; the rest is left to `compare`
            break;
        }
        put(code >> 8);
        put(code & 0xFF);
    }
    return key;
}

#include "runtime/database/collation.h"

#include "runtime/values/gbk.h"

namespace {

uchar folded(char c) { return static_cast<uchar>(c >= 'A' && c <= 'Z' ? c + ('a' - 'A') : c); }

// Place of the character that begins at `i` in the order.
uint rank(std::string_view text, size_t i) {
    const auto byte = [&](size_t n) { return i + n < text.size() ? static_cast<uchar>(text[i + n]) & 0x3Fu : 0u; };
    const auto lead = static_cast<uchar>(text[i]);
    if (lead < 0x80)
        return folded(text[i]);
    uint character;
    if (lead < 0xE0)
        character = (lead & 0x1Fu) << 6 | byte(1);
    else if (lead < 0xF0)
        character = (lead & 0x0Fu) << 12 | byte(1) << 6 | byte(2);
    else
        character = (lead & 0x07u) << 18 | byte(1) << 12 | byte(2) << 6 | byte(3);
    return character < 0x10000 ? Gbk::rank(QChar(static_cast<char16_t>(character))) : 0x10000 + character;
}

std::string_view withoutTrailingBlanks(std::string_view text) {
    while (!text.empty() && text.back() == ' ')
        text.remove_suffix(1);
    return text;
}

} // namespace

int compareTexts(std::string_view a, std::string_view b) {
    a = withoutTrailingBlanks(a);
    b = withoutTrailingBlanks(b);
    const size_t common = std::min(a.size(), b.size());
    for (size_t i = 0; i < common; ++i) {
        if (a[i] == b[i] || folded(a[i]) == folded(b[i]))
            continue;
        while (i > 0 && (a[i] & 0xC0) == 0x80 && (b[i] & 0xC0) == 0x80)
            --i; // to the beginning of the character
        return rank(a, i) < rank(b, i) ? -1 : 1;
    }
    return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}

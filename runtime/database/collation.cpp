#include "runtime/database/collation.h"

#include "runtime/values/textorder.h"
#include "runtime/values/utf8.h"

#include <algorithm>
#include <cstring>

using Utf8::continues, Utf8::folded;

namespace {

// Place of the character that begins at `i` in the order.
uint rank(std::string_view text, size_t i) {
    const bool isLatin = static_cast<unsigned char>(text[i]) < 0x80;
    return isLatin ? static_cast<uint>(folded(text[i])) : TextOrder::rank(text, i);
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
    size_t i = 0;
    while (i + 8 <= common && std::memcmp(a.data() + i, b.data() + i, 8) == 0) // numbers of documents begin alike
        i += 8;
    for (; i < common; ++i) {
        if (folded(a[i]) == folded(b[i]))
            continue;
        while (i > 0 && continues(a[i]) && continues(b[i]))
            --i; // to the beginning of the character
        return rank(a, i) < rank(b, i) ? -1 : 1;
    }
    return a.size() == b.size() ? 0 : a.size() < b.size() ? -1 : 1;
}

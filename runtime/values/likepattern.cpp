/*
 * Tests UTF-8 text against a `like` pattern on the bytes themselves. The pattern is cut at each %
 * once; `matches` then holds the first piece to the beginning, finds the middle ones from left to
 * right and holds the last to the end. The helpers return the position behind a match, which is
 * where the next piece may begin.
 */
#include "runtime/values/likepattern.h"

#include "runtime/values/utf8.h"

#include <algorithm>

using Utf8::continues, Utf8::folded;

static constexpr size_t npos = std::string_view::npos;

// "a%b_" becomes "a" and "b_", a lone "%" two empty pieces. There is at least one piece, so
// front() and back() are valid.
LikePattern::LikePattern(std::string_view pattern, bool noCase)
    : pieces(1), noCase(noCase), literal(!noCase && pattern.find('_') == npos) {
    for (const char byte : pattern) {
        if (byte == '%')
            pieces.emplace_back();
        else
            pieces.back() += noCase ? folded(byte) : byte;
    }
}

bool LikePattern::matches(std::string_view text) const {
    size_t at = endOfMatch(text, 0, pieces.front());
    if (pieces.size() == 1 || at == npos)
        return at == text.size();
    // The leftmost place is enough: it leaves the most text for the pieces that follow.
    for (size_t i = 1; i + 1 < pieces.size(); ++i) {
        at = endOfFirst(text, at, pieces[i]);
        if (at == npos)
            return false;
    }
    // The last piece ends the text; it begins as many characters before the end as it has.
    const std::string& last = pieces.back();
    size_t start = text.size();
    for (auto characters = std::count_if(last.begin(), last.end(), [](char byte) { return !continues(byte); });
         characters > 0; --characters) {
        do {
            // The last piece may not reuse what the earlier ones took: "ab%b" doesn't match "ab".
            if (start <= at)
                return false;
            --start;
        } while (continues(text[start]));
    }
    return endOfMatch(text, start, last) == text.size();
}

size_t LikePattern::endOfMatch(std::string_view text, size_t at, const std::string& piece) const {
    if (literal)
        return text.substr(at, piece.size()) == piece ? at + piece.size() : npos;
    for (const char byte : piece) {
        if (at == text.size())
            return npos;
        if (byte == '_') {
            // One _ takes a whole character, such as the three bytes of 中.
            do
                ++at;
            while (at < text.size() && continues(text[at]));
        } else if ((noCase ? folded(text[at]) : text[at]) == byte) {
            ++at;
        } else {
            return npos;
        }
    }
    return at;
}

size_t LikePattern::endOfFirst(std::string_view text, size_t from, const std::string& piece) const {
    if (literal) {
        const size_t found = text.find(piece, from);
        return found == npos ? npos : found + piece.size();
    }
    // The end of the text counts too, since an empty piece matches there.
    for (; from <= text.size(); ++from) {
        if (from < text.size() && continues(text[from]))
            continue;
        const size_t end = endOfMatch(text, from, piece);
        if (end != npos)
            return end;
    }
    return npos;
}

bool equalWithoutCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](char left, char right) { return folded(left) == folded(right); });
}

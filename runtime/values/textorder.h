#pragma once

#include <QtGlobal>
#include <string_view>

// The order of UTF-8 texts by their GBK bytes. Characters that GBK lacks come last, in the order of Unicode.
namespace TextOrder {
int compare(std::string_view a, std::string_view b);
// The first characters as a number of the same order.
quint64 key(std::string_view text);
// The place in this order of the character that begins at `at`, which moves behind it.
uint rank(std::string_view text, size_t& at);
} // namespace TextOrder

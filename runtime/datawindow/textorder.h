#pragma once

#include <string_view>

// The order of UTF-8 texts by their GBK bytes, without converting them. Characters that GBK lacks come
// last, in the order of Unicode.
namespace TextOrder {
int compare(std::string_view a, std::string_view b);
// The first characters as a number of the same order.
quint64 key(std::string_view text);
} // namespace TextOrder

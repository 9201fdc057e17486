#pragma once

#include <string_view>

// The server's way of comparing texts: trailing blanks don't count, nor does the case of Latin letters;
// the order is that of the GBK bytes, which sorts common characters by pinyin. Takes UTF-8.
int compareTexts(std::string_view a, std::string_view b);

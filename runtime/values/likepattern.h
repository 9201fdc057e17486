#pragma once

#include <string>
#include <string_view>
#include <vector>

// A pattern of `like`: % stands for any text, _ for one character, everything else for itself. UTF-8.
class LikePattern {
public:
    LikePattern(std::string_view pattern, bool noCase); // noCase: Latin letters match in any case

    bool matches(std::string_view text) const;

private:
    size_t endOfMatch(std::string_view text, size_t at, const std::string& piece) const; // npos: no match there
    size_t endOfFirst(std::string_view text, size_t from, const std::string& piece) const;

    std::vector<std::string> pieces; // between the %
    bool noCase;
    bool literal; // no _ and case counts
};

// Latin letters without case, as LikePattern does it.
bool equalWithoutCase(std::string_view a, std::string_view b);

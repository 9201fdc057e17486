#pragma once

#include <QString>
#include <optional>

// Reads the text whose opening quote stands at `at`, which moves behind the closing one; nothing when there is
// none. ~t, ~n and ~r are tab and line ends, ~ before any other character stands for that character.
std::optional<QString> readQuotedText(const QString& text, qsizetype& at);

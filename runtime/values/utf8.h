#pragma once

// Single bytes of UTF-8 texts, which are compared without converting them.
namespace Utf8 {
constexpr bool continues(char byte) { return (byte & 0xC0) == 0x80; } // the character begins earlier
constexpr char folded(char byte) { return byte >= 'A' && byte <= 'Z' ? static_cast<char>(byte + 32) : byte; }
} // namespace Utf8

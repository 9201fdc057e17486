/*
 * Translates between Qt's key numbers and the codes that scripts use, by two constant tables and a
 * few computed ranges. On the way from a key to a code the keypad is tried first, then digits and
 * letters, F1 to F12 and finally the table of pairs. The way back yields a bare key without
 * modifiers, so a keypad code comes back as the plain digit or sign. Both directions answer 0 for
 * what they don't know.
 */
#include "runtime/window/keyboard.h"

#include <QKeyEvent>
#include <span>

namespace {
struct Pair {
    int key;
    long code;
};
// The first pair of a code gives its key; the others are what the same key types with Shift.
constexpr Pair pairs[] = {
    {Qt::Key_Backspace, 8},    {Qt::Key_Tab, 9},          {Qt::Key_Backtab, 9},        {Qt::Key_Return, 13},
    {Qt::Key_Enter, 13},       {Qt::Key_Shift, 16},       {Qt::Key_Control, 17},       {Qt::Key_Alt, 18},
    {Qt::Key_Pause, 19},       {Qt::Key_CapsLock, 20},    {Qt::Key_Escape, 27},        {Qt::Key_Space, 32},
    {Qt::Key_PageUp, 33},      {Qt::Key_PageDown, 34},    {Qt::Key_End, 35},           {Qt::Key_Home, 36},
    {Qt::Key_Left, 37},        {Qt::Key_Up, 38},          {Qt::Key_Right, 39},         {Qt::Key_Down, 40},
    {Qt::Key_Insert, 45},      {Qt::Key_Delete, 46},      {Qt::Key_ParenRight, 48},    {Qt::Key_Exclam, 49},
    {Qt::Key_At, 50},          {Qt::Key_NumberSign, 51},  {Qt::Key_Dollar, 52},        {Qt::Key_Percent, 53},
    {Qt::Key_AsciiCircum, 54}, {Qt::Key_Ampersand, 55},   {Qt::Key_Asterisk, 56},      {Qt::Key_ParenLeft, 57},
    {Qt::Key_Semicolon, 186},  {Qt::Key_Colon, 186},      {Qt::Key_Equal, 187},        {Qt::Key_Plus, 187},
    {Qt::Key_Comma, 188},      {Qt::Key_Less, 188},       {Qt::Key_Minus, 189},        {Qt::Key_Underscore, 189},
    {Qt::Key_Period, 190},     {Qt::Key_Greater, 190},    {Qt::Key_Slash, 191},        {Qt::Key_Question, 191},
    {Qt::Key_QuoteLeft, 192},  {Qt::Key_AsciiTilde, 192}, {Qt::Key_BracketLeft, 219},  {Qt::Key_BraceLeft, 219},
    {Qt::Key_Backslash, 220},  {Qt::Key_Bar, 220},        {Qt::Key_BracketRight, 221}, {Qt::Key_BraceRight, 221},
    {Qt::Key_Apostrophe, 222}, {Qt::Key_QuoteDbl, 222},
};
// Signs that have a code of their own on the keypad; `code` looks here only when the keypad
// modifier is set. Point and comma share 110, and the way back gives the point.
constexpr Pair pad[] = {{Qt::Key_Asterisk, 106}, {Qt::Key_Plus, 107},  {Qt::Key_Minus, 109},
                        {Qt::Key_Period, 110},   {Qt::Key_Comma, 110}, {Qt::Key_Slash, 111}};

} // namespace

long Keyboard::code(int key, Qt::KeyboardModifiers modifiers) {
    // The keypad's 5 gives 96 + 5 = 101, the one above the letters 53. A keypad key that is
    // neither a digit nor in `pad`, such as Enter, falls through to the tests below and gets its
    // usual code, 13.
    if (modifiers & Qt::KeypadModifier) {
        if (key >= Qt::Key_0 && key <= Qt::Key_9)
            return 96 + key - Qt::Key_0;
        for (const auto& [padKey, code] : pad)
            if (padKey == key)
                return code;
    }
    // Qt numbers these keys by their ASCII code, letters as capitals, so A is 65 with or without
    // Shift.
    if ((key >= Qt::Key_0 && key <= Qt::Key_9) || (key >= Qt::Key_A && key <= Qt::Key_Z))
        return key;
    if (key >= Qt::Key_F1 && key <= Qt::Key_F12)
        return 112 + key - Qt::Key_F1;
    for (const auto& [qtKey, code] : pairs)
        if (qtKey == key)
            return code;
    return 0;
}

long Keyboard::code(const QKeyEvent& event) { return code(event.key(), event.modifiers()); }

// Alt, the keypad and other modifiers add nothing.
long Keyboard::flags(Qt::KeyboardModifiers modifiers) {
    return (modifiers & Qt::ShiftModifier ? 1 : 0) + (modifiers & Qt::ControlModifier ? 2 : 0);
}

long Keyboard::flags(const QKeyEvent& event) { return flags(event.modifiers()); }

int Keyboard::key(long code) {
    if ((code >= 48 && code <= 57) || (code >= 65 && code <= 90))
        return static_cast<int>(code);
    // 101 gives the key 5, but without the keypad modifier `code` turns that into 53.
    if (code >= 96 && code <= 105)
        return static_cast<int>(Qt::Key_0 + code - 96);
    if (code >= 112 && code <= 123)
        return static_cast<int>(Qt::Key_F1 + code - 112);
    // The first match wins, hence the order within `pairs`: 187 gives the equals sign, not the
    // plus.
    for (const auto& table : {std::span<const Pair>(pairs), std::span<const Pair>(pad)})
        for (const auto& [key, number] : table)
            if (number == code)
                return key;
    return 0;
}

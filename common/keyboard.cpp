/*
 * Translates key codes into characters and keeps one state, on or off, for the input method.
 * gf_changtochinese and gf_changtoenglish ask for the state before they send the hot key, because
 * the hot key only toggles: sent regardless, a second call would undo the first.
 */
#include "common/keyboard.h"

#include "runtime/window/keyboard.h"
#include "runtime/window/window.h"

#include <QApplication>

String gf_keyboard(Long key, Long keyflags) {
    struct Key {
        int code;
        char plain, shifted;
    };
    static constexpr Key keys[] = {
        {32, ' ', ' '},  {48, '0', ')'},  {49, '1', '!'},  {50, '2', '@'},   {51, '3', '#'},  {52, '4', '$'},
        {53, '5', '%'},  {54, '6', '^'},  {55, '7', '&'},  {56, '8', '*'},   {57, '9', '('},  {106, '*', '*'},
        {107, '+', '+'}, {109, '-', '-'}, {111, '/', '/'}, {222, '\'', '"'}, {187, '=', '+'}, {188, ',', '<'},
        {189, '-', '_'}, {190, '.', '>'}, {191, '/', '?'}, {192, '`', '~'},  {219, '[', '{'}, {220, '\\', '|'},
        {221, ']', '}'}, {186, ';', ':'},
    };
    const qint64 code = key.toInt();
    // Null flags count as Shift, too.
    const bool isShifted = keyflags.isNull() || keyflags == 1;
    // Code 65 gives "A" with Shift; without it 65 + 97 - 65 = 97, which is "a".
    if (code >= 'A' && code <= 'Z')
        return QString(QChar(char16_t(isShifted ? code : code + 'a' - 'A')));
    // 101 gives "5", whatever the flags.
    if (code >= 96 && code <= 105)
        return QString::number(code - 96);
    for (const Key& known : keys)
        if (known.code == code)
            return QString(QLatin1Char(isShifted ? known.shifted : known.plain));
    return "";
}

namespace {
constexpr unsigned long toggle = 0x70;
bool isInputMethodOn = false;
} // namespace

unsigned long GetKeyboardLayout(unsigned long) { return isInputMethodOn ? 0xE0200804 : 0x00000804; }

// The top four bits decide: 0xE0200804 >> 28 is 0xE, while 0x00000804 gives 0.
bool ImmIsIME(unsigned long layout) { return layout >> 28 == 0xE; }

void ImmSimulateHotKey(unsigned long, unsigned long hotKey) {
    if (hotKey != toggle)
        return;
    isInputMethodOn = !isInputMethodOn;
    // Qt learns of the state by a hint on each widget that exists now; Latin is preferred while
    // the input method is off.
    for (QWidget* const widget : QApplication::allWidgets())
        widget->setInputMethodHints(widget->inputMethodHints().setFlag(Qt::ImhPreferLatin, !isInputMethodOn));
}

void gf_changtochinese(const Window& name) {
    if (!ImmIsIME(GetKeyboardLayout(0)))
        ImmSimulateHotKey(Handle(name), toggle);
}

void gf_changtoenglish(const Window& name) {
    if (ImmIsIME(GetKeyboardLayout(0)))
        ImmSimulateHotKey(Handle(name), toggle);
}

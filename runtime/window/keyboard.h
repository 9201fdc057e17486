#pragma once

#include <Qt>

class QKeyEvent;
class ScriptObject;

// Keys as scripts number them: letters and digits their ASCII code, Enter 13, F1 112 …
namespace Keyboard {
enum Code : long {
    Backspace = 8,
    Tab = 9,
    Enter = 13,
    Shift = 16,
    Control = 17,
    Pause = 19,
    Esc = 27,
    Space = 32,
    PageUp = 33,
    PageDown = 34,
    End = 35,
    Home = 36,
    Left = 37,
    Up = 38,
    Right = 39,
    Down = 40,
    Insert = 45,
    Delete = 46,
    PadPoint = 110,
    F1 = 112,
    F3 = 114,
    F4 = 115,
    F5 = 116,
    F7 = 118,
    F8 = 119,
    F12 = 123,
};
long code(int key, Qt::KeyboardModifiers modifiers = Qt::NoModifier); // 0 for a key without a number
long code(const QKeyEvent& event);
long flags(Qt::KeyboardModifiers modifiers); // 1 Shift, 2 Ctrl, 3 both
long flags(const QKeyEvent& event);
int key(long code); // Qt's number for a code of scripts
} // namespace Keyboard

bool KeyDown(long code); // is the key down now

// A number for the control, never 0. Message 256 with a key code presses that key in it: at once, or after
// the running script.
long Handle(const ScriptObject& object);
long Send(long handle, long message, long code, long unused = 0);
long Post(long handle, long message, long code, long unused = 0);

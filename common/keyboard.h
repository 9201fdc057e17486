#pragma once

#include "runtime/values/values.h"

class Window;

// The character that a key types on a US keyboard, "" for a key that types none. Flags 1: with Shift.
String gf_keyboard(Long key, Long keyflags);

// Switches the input method for typing Chinese on or off.
void gf_changtochinese(const Window& name);
void gf_changtoenglish(const Window& name);

// What both of them use: one switch for the whole program.
unsigned long GetKeyboardLayout(unsigned long thread);
bool ImmIsIME(unsigned long layout);
void ImmSimulateHotKey(unsigned long window, unsigned long hotKey);

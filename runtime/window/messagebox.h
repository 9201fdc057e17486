#pragma once

#include "runtime/values/values.h"

#include <functional>

enum class Icon { None, Information, Question, StopSign, Exclamation };
enum class Buttons { OK, OKCancel, YesNo, YesNoCancel };

// Answers the number of the button pressed. A null text shows nothing and answers 0.
long MessageBox(const String& caption, const String& text, Icon icon = Icon::Information, Buttons buttons = Buttons::OK,
                int defaultButton = 1);
bool isYes(const String& caption, const String& question); // Enter refuses
// Shows none meanwhile: each counts as answered by its last button, which changes nothing.
void withoutMessages(const std::function<void()>& script);

void Beep(long times);
void SetPointer(Qt::CursorShape pointer); // ends by itself with the outermost script

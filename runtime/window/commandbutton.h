#pragma once

#include "runtime/window/control.h"

#include <QPushButton>

class CommandButton : public QPushButton, public Control {
    Q_OBJECT

public:
    CommandButton(QWidget* parent, const String& text, const QRect& place);

    String Text() const;
    void Text(const String& text);
    void Cancel(bool cancel);   // Esc clicks it
    void Default(bool isDefault); // Enter clicks it

    Event<> clicked;
};

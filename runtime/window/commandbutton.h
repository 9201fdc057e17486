#pragma once

#include "runtime/window/control.h"

#include <QPushButton>

class CommandButton : public QPushButton, public Control {
    Q_OBJECT

public:
    CommandButton(QWidget* parent, const String& text, const QRect& place);
    using Control::window;

    String Text() const;
    void Text(const String& text);
    void Cancel(bool cancel);     // Esc clicks it
    void Default(bool isDefault); // Enter clicks it
    bool isCancel() const { return cancel; }
    bool isDefault() const { return QPushButton::isDefault(); }

    Event<> clicked;

private:
    bool cancel = false;
};

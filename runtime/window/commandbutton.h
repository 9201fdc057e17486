#pragma once

#include "runtime/window/control.h"

#include <QPushButton>

// Blanks around its text, which once made room for a picture, don't show.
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
    String caption; // as written
    bool cancel = false;
};

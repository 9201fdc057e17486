/*
 * A check box that is both Qt widget and Control; its text and state are kept by QCheckBox alone.
 */
#pragma once

#include "runtime/window/control.h"

#include <QCheckBox>

class CheckBox : public QCheckBox, public Control {
    Q_OBJECT

public:
    CheckBox(QWidget* parent, const String& text, const QRect& place);
    using Control::window;

    String Text() const;
    void Text(const String& text);
    bool Checked() const;
    void Checked(bool checked); // raises no event

    Event<> clicked;
};

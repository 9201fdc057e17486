#pragma once

#include "runtime/window/control.h"

#include <QRadioButton>

// One of several, of which at most one is checked: those in the same group box, or all that stand in none.
class RadioButton : public QRadioButton, public Control {
    Q_OBJECT

public:
    RadioButton(QWidget* parent, const String& text, const QRect& place);
    using Control::window;

    String Text() const;
    void Text(const String& text);
    bool Checked() const;
    void Checked(bool checked); // raises no event

    Event<> clicked; // also on the checked one

protected:
    void nextCheckState() override;
    void keyPressEvent(QKeyEvent* event) override; // arrows choose a neighbour

private:
    QList<RadioButton*> group() const;
};

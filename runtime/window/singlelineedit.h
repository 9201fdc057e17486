#pragma once

#include "runtime/window/control.h"
#include "runtime/window/rulededit.h"

class SingleLineEdit : public RuledEdit, public Control {
    Q_OBJECT

public:
    SingleLineEdit(QWidget* parent, const String& text, const QRect& place);
    using Control::window;

    String Text() const;
    void Text(const String& text);
    void Limit(int bytes); // a Chinese character counts two; 0: none
    void DisplayOnly(bool displayOnly);
    void Password(bool hidden);

    Event<> modified; // after a change: on leaving or on Enter

protected:
    void left() override;

private:
    void tellModified();

    QString known; // when `modified` was raised last
};

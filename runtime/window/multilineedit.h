#pragma once

#include "runtime/window/control.h"

#include <QPlainTextEdit>

class MultiLineEdit : public QPlainTextEdit, public Control {
    Q_OBJECT

public:
    MultiLineEdit(QWidget* parent, const String& text, const QRect& place);
    using Control::window;

    String Text() const;
    void Text(const String& text);
    void DisplayOnly(bool displayOnly);

    Event<> modified; // on leaving after a change

protected:
    void left() override;

private:
    QString known; // when `modified` was raised last
};

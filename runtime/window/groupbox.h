#pragma once

#include "runtime/window/control.h"

#include <QGroupBox>

// A frame with a heading. Controls stand on it, not in it: it takes no clicks and lies below what was
// created before it, too.
class GroupBox : public QGroupBox, public Control {
    Q_OBJECT

public:
    GroupBox(QWidget* parent, const String& text, const QRect& place);
    using Control::window;

    String Text() const;
    void Text(const String& text);
};

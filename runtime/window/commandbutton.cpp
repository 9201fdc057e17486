#include "runtime/window/commandbutton.h"

CommandButton::CommandButton(QWidget* parent, const String& text, const QRect& place)
    : QPushButton(text.text(), parent), Control(this, parent, place) {
    setAutoDefault(false);
    declare("clicked", clicked);
    connect(this, &QPushButton::clicked, this, [this] { fire(clicked); });
}

String CommandButton::Text() const { return text(); }
void CommandButton::Text(const String& text) { setText(text.text()); }
void CommandButton::Cancel(bool cancel) { this->cancel = cancel; }
void CommandButton::Default(bool isDefault) { setDefault(isDefault); }

/*
 * A push button that shows its text trimmed but hands it back as it was given.
 */
#include "runtime/window/commandbutton.h"

CommandButton::CommandButton(QWidget* parent, const String& text, const QRect& place)
    : QPushButton(text.text().trimmed(), parent), Control(this, parent, place), caption(text) {
    // Otherwise Qt lets a focused button in a dialog take Enter from the one that Default names.
    setAutoDefault(false);
    declare("clicked", clicked);
    connect(this, &QPushButton::clicked, this, [this] { fire(clicked); });
}

String CommandButton::Text() const { return caption; }
void CommandButton::Text(const String& text) {
    caption = text;
    setText(text.text().trimmed());
}
void CommandButton::Cancel(bool cancel) {
    this->cancel = cancel;
    // Who stays after all goes on where he was.
    setFocusPolicy(cancel ? Qt::TabFocus : Qt::StrongFocus);
}
void CommandButton::Default(bool isDefault) { setDefault(isDefault); }

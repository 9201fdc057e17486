/*
 * Draws a titled frame that lets mouse events through and goes beneath its siblings as soon as it
 * is created.
 */
#include "runtime/window/groupbox.h"

GroupBox::GroupBox(QWidget* parent, const String& text, const QRect& place)
    : QGroupBox(text.text(), parent), Control(this, parent, place) {
    setAttribute(Qt::WA_TransparentForMouseEvents);
    lower();
}

String GroupBox::Text() const { return title(); }
void GroupBox::Text(const String& text) { setTitle(text.text()); }

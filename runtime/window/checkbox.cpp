/*
 * Ties a Qt check box to Control: Qt's clicked signal fires the event, and Checked(bool) doesn't,
 * since setChecked emits no clicked.
 */
#include "runtime/window/checkbox.h"

CheckBox::CheckBox(QWidget* parent, const String& text, const QRect& place)
    : QCheckBox(text.text(), parent), Control(this, parent, place) {
    declare("clicked", clicked);
    connect(this, &QCheckBox::clicked, this, [this] { fire(clicked); });
}

String CheckBox::Text() const { return text(); }
void CheckBox::Text(const String& text) { setText(text.text()); }
bool CheckBox::Checked() const { return isChecked(); }
void CheckBox::Checked(bool checked) { setChecked(checked); }

/*
 * Hands button presses on through toolbar_buttonpressed, except for names that set_protect keeps
 * in silent; names are compared in lower case.
 */
#include "groundwork/toolbar/datawin_toolbar.h"

#include "runtime/look/look.h"

datawin_toolbar::datawin_toolbar(QWidget* frame, const QRect& place) : datawin_control(frame, "", place) {
    buttonpressed += [this](const String& name) {
        if (!silent.contains(name.text().toLower()))
            toolbar_buttonpressed(name);
    };
}

void datawin_toolbar::set_protect(const String& button, bool protect) {
    const QString name = button.text().toLower();
    Layout& panel = changeLayout();
    const LayoutObject* const pressed = panel.find(name);
    // A name the panel doesn't have changes nothing.
    if (!pressed)
        return;
    if (protect)
        silent.insert(name);
    else
        silent.remove(name);
    // The caption may be an object of its own, below the one that takes the click.
    const QRect place = pressed->place;
    // The factor repeats one part for red, green and blue: 0xC0 becomes 0xC0C0C0, written as a
    // decimal number.
    const QString grey = QString::number(Look::line.red() * 0x010101);
    // A text belongs to the button when its centre lies within the button's place.
    for (LayoutObject& object : panel.objects)
        if (object.kind == LayoutObject::Text && place.contains(object.place.center()))
            object.color.value = protect ? grey : QString();
}

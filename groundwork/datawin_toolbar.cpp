/*
 * Hands button presses on to toolbar_buttonpressed unless set_protect has silenced the button;
 * names are kept and compared in lower case.
 */
#include "groundwork/datawin_toolbar.h"

#include "runtime/view/look.h"

datawin_toolbar::datawin_toolbar(QWidget* frame, const QRect& place) : datawin_control(frame, "", place) {
    buttonpressed += [this](const String& name) {
        if (!silent.contains(name.text().toLower()))
            toolbar_buttonpressed(name);
    };
}

void datawin_toolbar::set_protect(const String& button, bool protect) {
    const QString name = button.text().toLower();
    protect ? (void)silent.insert(name) : (void)silent.remove(name);
    const QColor ink = protect ? Look::faint.lighter(150) : Look::text;
    // Red is the lowest byte and blue the highest: 0, 255, 0 becomes 65280.
    Modify(name + ".color='" + QString::number(ink.red() + 256 * ink.green() + 65536 * ink.blue()) + "'");
}

#include "runtime/window/messagebox.h"

#include "runtime/window/hooks.h"
#include "runtime/window/script.h"

#include <QApplication>
#include <QMessageBox>

long MessageBox(const String& caption, const String& text, Icon icon, Buttons buttons, int defaultButton) {
    if (text.isNull())
        return 0;
    if (Hooks::messageBox)
        return Hooks::messageBox(caption.text(), text.text(), icon, buttons, defaultButton);
    QMessageBox box;
    box.setWindowTitle(caption.text());
    box.setText(text.text());
    Script::Loop loop;
    return box.exec();
}

void Beep(long times) {
    if (Hooks::beep)
        return Hooks::beep(times);
    for (long i = 0; i < times; ++i)
        QApplication::beep();
}

void SetPointer(Qt::CursorShape pointer) {
    QApplication::setOverrideCursor(pointer);
    Script::atEnd(nullptr, [] { QApplication::restoreOverrideCursor(); });
}

/*
 * Keeps a Script::Hold while an event of the application's own thread is delivered; others pass
 * straight through.
 */
#include "runtime/window/application.h"

#include "runtime/window/script.h"

bool Application::notify(QObject* receiver, QEvent* event) {
    if (receiver->thread() != thread()) // of a file dialog, say
        return QApplication::notify(receiver, event);
    const Script::Hold hold;
    return QApplication::notify(receiver, event);
}

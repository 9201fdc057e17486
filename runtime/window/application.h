#pragma once

#include <QApplication>

// An event may take away what it is meant for, as a key does that opens a dialog from a cell: editor, list or window
// live until the event has returned.
class Application : public QApplication {
public:
    using QApplication::QApplication;
    bool notify(QObject* receiver, QEvent* event) override;
};

#pragma once

#include "runtime/window/control.h"

#include <QMouseEvent>
#include <QPointer>
#include <QSet>
#include <QTimer>

// Watches the application's keys and focus, and raises the events that all controls share.
class Input : public QObject {
public:
    static void watch();
    static bool isDown(long code);

protected:
    bool eventFilter(QObject* receiver, QEvent* event) override;

private:
    explicit Input(QObject* application);
    void focusMoved(QWidget* now);
    bool isStray(QObject* window, const QMouseEvent& press); // a second click, on what the first has uncovered

    QTimer elsewhere; // runs while another application seems to be active
    QSet<long> down;
    QPointer<QWidget> focused; // the control that got `getfocus` last

    struct {
        QPointer<QWidget> target;
        bool inBox = false;
        QPoint place;
        quint64 time = 0;
    } pressed;
    bool swallows = false; // the click that is going on
};

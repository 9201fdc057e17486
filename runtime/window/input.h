#pragma once

#include "runtime/window/composing.h"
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
    static bool isPressed(const QWidget& control); // the mouse is down on it
    static bool hasCutWord();                      // the latest press, of the mouse or a key, came in its midst

    // Keys that follow each other faster than this, in milliseconds, are one text: a scanner's, or a quick hand's.
    static constexpr int atOnce = 50;
    // While a dialog appears, keys still go to the window before it, which takes none any more. Here they wait until
    // the dialog has the keyboard, and are for it.
    static void awaitKeyboard(const QWidget& dialog);
    static bool isTypedAhead(const QKeyEvent& key); // by somebody who hasn't read the dialog yet
    static bool isByHand(const QKeyEvent& key);     // not by a script

protected:
    bool eventFilter(QObject* receiver, QEvent* event) override;

private:
    explicit Input(QObject* application);
    void focusMoved(QWidget* now);
    bool isStray(QObject* window, const QMouseEvent& press); // a second click, on what the first has uncovered

    QTimer elsewhere; // runs while another application seems to be active
    QSet<long> down;
    QTimer typedAhead;                  // runs until the keys rest that a dialog has taken over
    quint64 keyTime = 0, aheadTime = 0; // of the latest key that has reached a window, and of those typed ahead
    Composing composing;
    bool wasComposed = false;  // what came last
    bool cutWord = false;      // the latest press
    QPointer<QWidget> focused; // the control that got `getfocus` last

    struct {
        QPointer<QWidget> target;
        bool inBox = false;
        QPoint place;
        quint64 time = 0;
    } pressed;
    bool swallows = false; // the click that is going on
};

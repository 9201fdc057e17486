#pragma once

#include <QTimer>
#include <functional>

class QKeyEvent;

// Letters that follow each other at once, from a scanner or a quick hand, are one text. Keys right behind them, such as
// Enter, belong to it and do nothing else.
class TypedLetters {
public:
    // `rest` is called when they seem to be complete, and `complete` when no more have followed since.
    explicit TypedLetters(
        std::function<void(const QString& text)> complete, std::function<void()> rest = [] {});

    // For those that would answer what nobody has read: they are complete after so many milliseconds without any key,
    // and whatever key follows them is part of the text. What is typed ahead is none, but a letter after it goes on a
    // word.
    void awaitRest(int milliseconds);

    bool take(const QKeyEvent& key); // true: it belongs to them
    bool isEmpty() const { return text.isEmpty(); }
    bool areResting() const { return !text.isEmpty() && haveRested; }
    void drop() { text.clear(); }

private:
    QString text;
    bool haveRested = false;
    bool areAnyKeys = false; // that follow the first letter
    quint64 lastLetter = 0;  // when it was typed
    QTimer pause;
};

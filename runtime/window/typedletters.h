#pragma once

#include <QTimer>
#include <functional>

class QKeyEvent;

// Letters that follow each other at once, from a scanner or a quick hand, are one text. Keys right behind them, such as
// Enter, belong to it and do nothing else.
class TypedLetters {
public:
    explicit TypedLetters(std::function<void(const QString& text)> complete); // called when no more follow

    bool take(const QKeyEvent& key); // true: it belongs to them
    bool isEmpty() const { return text.isEmpty(); }
    void drop() { text.clear(); }

private:
    QString text;
    QTimer pause;
};

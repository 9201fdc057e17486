#pragma once

#include <QElapsedTimer>
#include <QPointer>

class QInputMethodEvent;

// Letters that an input method shows and that are no text yet. When the user moves on, they count as typed where they
// stand. Some input methods know that, some type them a moment later, into whatever field is next, others never do: so
// the program types them itself, and drops what still comes of them.
class Composing {
public:
    bool follow(QObject* field, const QInputMethodEvent& event); // false: it has arrived, or comes late
    bool isGoingOn() const { return !letters.isEmpty() && !gone.isValid(); }
    // The user moves on; true: in the midst of a word. An input method that has heard so before, by less than so many
    // milliseconds, has taken the letters back: he hasn't given them up.
    bool end(int ahead = 0);

private:
    QString letters; // as they were last shown
    QPointer<QObject> field;
    QElapsedTimer gone; // runs since they show no more
    QString ended;      // letters that may still come, until others are shown
    // How a word was shown that is just being typed. Where it leads to another field or window, ibus types that once
    // more.
    QString arriving;
    bool isTyping = false;
};

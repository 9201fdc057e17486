#include "runtime/window/composing.h"

#include <QGuiApplication>
#include <QInputMethodEvent>

bool Composing::follow(QObject* receiver, const QInputMethodEvent& event) {
    if (std::exchange(isTyping, false))
        return true;
    const QString &shown = event.preeditString(), &typed = event.commitString();
    if (shown.isEmpty() && !typed.isEmpty() && (typed == ended || typed == arriving))
        return false;
    if (!shown.isEmpty()) {
        ended.clear();
        arriving.clear();
    }
    if (shown.isEmpty() && typed.isEmpty()) {
        if (!gone.isValid())
            gone.start();
        return true;
    }
    const QString word = std::exchange(letters, shown);
    field = receiver;
    gone.invalidate();
    if (typed.isEmpty() || word.isEmpty())
        return true;
    arriving = word;
    isTyping = true;
    const std::unique_ptr<QEvent> same(event.clone());
    QCoreApplication::sendEvent(receiver, same.get());
    arriving.clear();
    return false;
}

namespace {
// A number takes no letters that were cut short, and a list that one searches by typing would find another entry.
bool takesWords(QObject* field) {
    QInputMethodQueryEvent asked(Qt::ImHints | Qt::ImSurroundingText);
    QCoreApplication::sendEvent(field, &asked);
    return asked.value(Qt::ImSurroundingText).isValid() && !(asked.value(Qt::ImHints).toInt() & Qt::ImhPreferNumbers);
}
} // namespace

bool Composing::end(int ahead) {
    if (letters.isEmpty())
        return false;
    ended = std::exchange(letters, {}); // what they lead to may end them once more
    const bool areGivenUp = gone.isValid() && gone.elapsed() >= ahead;
    if (field && !areGivenUp) {
        QInputMethodEvent typed;
        if (takesWords(field))
            typed.setCommitString(ended);
        isTyping = true;
        QCoreApplication::sendEvent(field, &typed);
    }
    QGuiApplication::inputMethod()->reset(); // else some type also what was given up
    return !areGivenUp;
}

#include "runtime/window/typedletters.h"

#include "runtime/window/input.h"

#include <QKeyEvent>

TypedLetters::TypedLetters(std::function<void(const QString& text)> complete, std::function<void()> rest) {
    pause.setInterval(Input::atOnce / 2);
    pause.setSingleShot(true);
    // Queued: what a busy program hasn't read yet comes first.
    QObject::connect(
        &pause, &QTimer::timeout, &pause,
        [this, complete = std::move(complete), rest = std::move(rest)] {
            if (pause.isActive() || text.isEmpty())
                return;
            if (haveRested)
                return complete(std::exchange(text, {}));
            haveRested = true;
            pause.start();
            rest();
        },
        Qt::QueuedConnection);
}

void TypedLetters::awaitRest(int milliseconds) {
    pause.setInterval(milliseconds / 2);
    areAnyKeys = true;
}

bool TypedLetters::take(const QKeyEvent& key) {
    const bool isLetter = !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) && !key.text().isEmpty() &&
                          key.text().front().isPrint();
    const bool isUnread = areAnyKeys && Input::isTypedAhead(key);
    if (isUnread)
        awaitRest(450); // a slow hand types on
    if (isLetter || isUnread || (areAnyKeys && !text.isEmpty())) {
        text += isLetter && !isUnread ? key.text() : "\n";
        haveRested = false;
        pause.start();
    }
    return !text.isEmpty();
}

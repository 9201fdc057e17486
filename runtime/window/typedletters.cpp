/*
 * Collects characters that follow each other quickly into one text and hands it over when the keys
 * stop. take() restarts a single-shot timer; its first timeout calls `rest`, and a second one
 * without a key between calls `complete`.
 */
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
            // A timeout queued before a newer key restarted the timer is stale, and drop() may
            // have emptied the text.
            if (pause.isActive() || text.isEmpty())
                return;
            // Emptied before the call, so that `complete` can start a new text.
            if (haveRested)
                return complete(std::exchange(text, {}));
            haveRested = true;
            pause.start();
            rest();
        },
        Qt::QueuedConnection);
}

void TypedLetters::awaitRest(int milliseconds) {
    // Rest and completion take half each: 300 gives 150 and 150.
    pause.setInterval(milliseconds / 2);
    areAnyKeys = true;
}

bool TypedLetters::take(const QKeyEvent& key) {
    const bool isLetter = !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) && !key.text().isEmpty() &&
                          key.text().front().isPrint();
    if (areAnyKeys) {
        const bool isSlowWord = lastLetter > 0 && key.timestamp() - lastLetter < 400;
        if (isLetter)
            lastLetter = key.timestamp();
        if (Input::isTypedAhead(key))
            return true;
        if (isLetter && isSlowWord && text.isEmpty())
            text = "\n"; // so that it isn't taken for a letter alone
    }
    if (isLetter || (areAnyKeys && !text.isEmpty())) {
        text += isLetter ? key.text() : "\n";
        haveRested = false;
        pause.start();
    }
    return !text.isEmpty();
}

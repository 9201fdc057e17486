#include "runtime/window/typedletters.h"

#include "runtime/window/input.h"

#include <QKeyEvent>

TypedLetters::TypedLetters(std::function<void(const QString& text)> complete) {
    pause.setInterval(Input::atOnce);
    pause.setSingleShot(true);
    // Queued: what a busy program hasn't read yet comes first.
    QObject::connect(
        &pause, &QTimer::timeout, &pause,
        [this, complete = std::move(complete)] {
            if (!pause.isActive() && !text.isEmpty())
                complete(std::exchange(text, {}));
        },
        Qt::QueuedConnection);
}

bool TypedLetters::take(const QKeyEvent& key) {
    const bool isLetter = !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)) && !key.text().isEmpty() &&
                          key.text().front().isPrint();
    if (isLetter) {
        text += key.text();
        pause.start();
    }
    return !text.isEmpty();
}

#pragma once

#include <QString>
#include <stdexcept>

// A runtime error of a script. It ends the running script and all that called it,
// up to the place where the event entered; that place reports it.
class Fault : public std::runtime_error {
public:
    explicit Fault(const QString& text, int code = 0) : std::runtime_error(text.toStdString()), code(code) {}

    QString text() const { return QString::fromUtf8(what()); }

    int code;
};

// What the user can put right himself ends a script, too, and is said to him in these words.
class Objection : public Fault {
public:
    using Fault::Fault;
};

// What a script takes for granted; a null reference is a fault.
template <class T>
T& existing(T* object) {
    if (!object)
        throw Fault(QStringLiteral("null object reference"), 20502);
    return *object;
}

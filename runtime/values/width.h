#pragma once

#include <QStringList>

// What a Chinese keyboard makes of letters, digits and marks, and the same as they are usually written.

inline QString halfWidth(QString text) {
    for (auto& character : text) {
        const auto code = character.unicode();
        if (code >= 0xFF01 && code <= 0xFF5E)
            character = QChar(code - 0xFEE0);
        else if (code == 0x3002) // the full stop
            character = '.';
    }
    return text;
}

// What somebody looks for may be stored as he typed it, or as it is usually written.
inline QStringList eitherWidth(const QString& typed) {
    const QString usual = halfWidth(typed);
    return usual == typed ? QStringList{typed} : QStringList{typed, usual};
}

inline QString fullWidth(QString text) {
    for (auto& character : text)
        if (character > ' ' && character <= '~')
            character = QChar(character.unicode() + 0xFEE0);
    return text;
}

/*
 * Reads a quoted text in one pass and undoes its ~ escapes on the way.
 */
#include "runtime/datawindow/quotedtext.h"

std::optional<QString> readQuotedText(const QString& text, qsizetype& at) {
    const QChar quote = text[at++];
    QString value;
    for (; at < text.size() && text[at] != quote; ++at) {
        if (text[at] != u'~' || at + 1 == text.size()) {
            value += text[at];
            continue;
        }
        const QChar escaped = text[++at];
        value += escaped == u't'   ? QChar(u'\t')
                 : escaped == u'n' ? QChar(u'\n')
                 : escaped == u'r' ? QChar(u'\r')
                                   : escaped;
    }
    // Without a closing quote `at` is left at the end of the text.
    if (at == text.size())
        return {};
    ++at;
    return value;
}

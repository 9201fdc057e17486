/*
 * Finds out which rare characters the font draws with the same glyph as an ordinary one, and
 * answers that ordinary one for them.
 */
#include "runtime/look/characters.h"

#include "runtime/look/look.h"

#include <QHash>
#include <QRawFont>

namespace {
constexpr char16_t firstRadical = 0x2E80, lastRare = 0x4DBF;

QHash<QChar, QChar> ordinaryCharacters() {
    const auto font = QRawFont::fromFont(Look::font());
    const auto each = [&font](char16_t first, char16_t last, auto call) {
        QString text;
        for (char16_t c = first; c <= last; ++c)
            text += QChar(c);
        const auto glyphs = font.glyphIndexesForString(text);
        // Each character here is a single QChar, so glyph n belongs to text[n]. Glyph 0 stands for
        // one that the font lacks; without the check all of those would look alike.
        for (qsizetype n = 0; n < glyphs.size(); ++n)
            if (glyphs[n])
                call(glyphs[n], text[n]);
    };
    QHash<quint32, QChar> pictures;
    each(0x4E00, 0x9FFF, [&](quint32 glyph, QChar c) { pictures.insert(glyph, c); });
    // The first ones look different in our font.
    QHash<QChar, QChar> result{{u'⻄', u'西'}, {u'⻁', u'虎'}, {u'⾓', u'角'}, {u'⾻', u'骨'}, {u'⿐', u'鼻'}};
    each(firstRadical, lastRare, [&](quint32 glyph, QChar c) {
        if (const auto same = pictures.constFind(glyph); same != pictures.constEnd())
            result.insert(c, *same);
    });
    return result;
}
} // namespace

QChar ordinaryCharacter(QChar character) {
    if (character < firstRadical || character > lastRare)
        return character;
    // Built once, at the first character within the range, so the font has to be available by
    // then.
    static const auto characters = ordinaryCharacters();
    return characters.value(character, character);
}

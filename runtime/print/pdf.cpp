#include "runtime/print/pdf.h"

#include "runtime/look/look.h"
#include "runtime/print/exchange.h"

#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>
#include <QRawFont>

namespace {

// Radicals share their pictures with ordinary characters: 户 may be read as ⼾, which no search finds.
// Ordinary characters by the radicals that look the same.
const QHash<char16_t, char16_t>& charactersOfRadicals() {
    static const auto characters = [] {
        const auto font = QRawFont::fromFont(Look::font());
        QHash<quint32, char16_t> radicals;
        const auto each = [&font](char16_t first, char16_t last, auto call) {
            QString text;
            for (char16_t c = first; c <= last; ++c)
                text += QChar(c);
            const auto glyphs = font.glyphIndexesForString(text);
            for (qsizetype n = 0; n < glyphs.size(); ++n)
                if (glyphs[n])
                    call(glyphs[n], text[n].unicode());
        };
        QHash<char16_t, char16_t> result;
        each(0x2E80, 0x2FDF, [&](quint32 glyph, char16_t c) { radicals.insert(glyph, c); });
        each(0x4E00, 0x9FFF, [&](quint32 glyph, char16_t c) {
            if (const auto radical = radicals.constFind(glyph); radical != radicals.constEnd())
                result.insert(*radical, c);
        });
        return result;
    }();
    return characters;
}

// The tables that say which characters the pictures stand for, such as "<5BA2> <2F3E>". Lengths stay.
void correctCharacters(QByteArray& pdf) {
    qsizetype at = 0;
    while ((at = pdf.indexOf("beginbfrange", at)) >= 0) {
        const auto end = pdf.indexOf("endbfrange", at);
        for (at = pdf.indexOf("<2", at); at >= 0 && at < end; at = pdf.indexOf("<2", at + 1)) {
            const auto code = static_cast<char16_t>(pdf.mid(at + 1, 4).toUShort(nullptr, 16));
            if (const auto character = charactersOfRadicals().value(code))
                pdf.replace(at + 1, 4, QByteArray::number(character, 16).toUpper());
        }
        at = end;
    }
}

} // namespace

bool drawPages(const Pages& pages, const std::vector<int>& wanted, QPagedPaintDevice& device) {
    QPainter painter;
    if (!painter.begin(&device))
        return false;
    const double scale = device.logicalDpiX() / 96.0;
    painter.scale(scale, scale);
    for (size_t n = 0; n < wanted.size(); ++n) {
        if (n > 0 && !device.newPage())
            return false;
        pages.paint(painter, wanted[n]);
    }
    return painter.end();
}

QString writePdf(const Pages& pages, const std::vector<int>& wanted, const QString& path, const QString& title) {
    QBuffer buffer;
    buffer.open(QIODevice::WriteOnly);
    {
        QPdfWriter writer(&buffer);
        writer.setTitle(title);
        writer.setResolution(600);
        writer.setPageLayout(pages.pageLayout());
        if (!drawPages(pages, wanted, writer))
            return QStringLiteral("页面没有画完");
    }
    auto pdf = buffer.data();
    correctCharacters(pdf);
    return Exchange::write(path, pdf);
}

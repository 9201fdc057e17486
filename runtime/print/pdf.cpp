/*
 * Draws chosen pages onto a paged Qt device and builds PDF files in memory. writePdf lets
 * drawPages fill a buffer, corrects the character tables in the finished bytes, and hands them to
 * Exchange::write last, so a failure while drawing leaves the target path untouched.
 */
#include "runtime/print/pdf.h"

#include "runtime/look/characters.h"
#include "runtime/print/exchange.h"

#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>

namespace {

// The tables that say which characters the pictures stand for, such as "<5BA2> <2F3E>". Lengths stay.
void correctCharacters(QByteArray& pdf) {
    qsizetype at = 0;
    while ((at = pdf.indexOf("beginbfrange", at)) >= 0) {
        const auto end = pdf.indexOf("endbfrange", at);
        for (at = pdf.indexOf('<', at); at >= 0 && at < end; at = pdf.indexOf('<', at + 1)) {
            const QChar code(pdf.mid(at + 1, 4).toUShort(nullptr, 16));
            if (const QChar ordinary = ordinaryCharacter(code); ordinary != code)
                pdf.replace(at + 1, 4, QByteArray::number(ordinary.unicode(), 16).toUpper());
        }
        at = end;
    }
}

} // namespace

bool drawPages(const Pages& pages, const std::vector<int>& wanted, QPagedPaintDevice& device) {
    QPainter painter;
    if (!painter.begin(&device))
        return false;
    // Pages are drawn in units of 1/96 inch; at the PDF writer's 600 dots per inch the factor is
    // 6.25.
    const double scale = device.logicalDpiX() / 96.0;
    painter.scale(scale, scale);
    for (size_t n = 0; n < wanted.size(); ++n) {
        // The device begins with its first page open, so asking for one here would leave a blank
        // sheet in front.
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
    // Taken after the writer's block has ended, when nothing more can be added to the buffer.
    auto pdf = buffer.data();
    correctCharacters(pdf);
    return Exchange::write(path, pdf);
}

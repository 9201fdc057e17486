/*
 * Fits a text into its rectangle and paints it, on one line or wrapped over several. For a single
 * line, line() settles text, start and scale, and paint and areCut both go by its result, so they
 * agree on what is cut. Wrapped text must pass through breakLines before readableLines can count
 * what fits. Nothing is kept between calls.
 */
#include "runtime/view/words.h"

#include <QPainter>
#include <QTextLayout>

Words::Line Words::line() const {
    double width = text.size() * font.pixelSize(); // no character is wider than it is high
    double margin = room;
    double inside = place.width() - 2 * margin;
    Line line{text, place.left() + margin, 1, 1};
    // Only a line aligned left can skip measuring, as the others need their true width to find x.
    if (width <= inside && align & Qt::AlignLeft)
        return line;
    const QFontMetricsF metrics(font);
    width = metrics.horizontalAdvance(text);
    // Margins give way first: in a place of 100 with room 6, a text of 94 gets margins of 3 and
    // fits. The half pixel forgives rounding.
    if (width > inside + 0.5 && (tight != Cuts || align & Qt::AlignHCenter)) {
        margin = std::max(leastRoom, (place.width() - width) / 2);
        inside = place.width() - 2 * margin;
    }
    if (width > inside + 0.5 && tight >= Condenses) {
        constexpr double least = 0.7; // of the letters' width, then of their size
        // With 98 inside and a width of 196 the ratio is 0.5. Shrinks takes it, and down becomes
        // 0.5 / 0.7, about 0.71; Condenses stops at 0.7 with full height, and the rest is cut.
        line.across = std::max(tight == Shrinks ? least * least : least, inside / width);
        line.down = std::min(1.0, line.across / least);
    }
    if (width * line.across > inside + 0.5) {
        // Scaling comes after cutting, so the room is given in unscaled pixels: 98 at 0.7 holds
        // 140.
        line.text = metrics.elidedText(text, Qt::ElideRight, inside / line.across);
        width = metrics.horizontalAdvance(line.text);
    }
    line.x = place.left() + margin;
    if (align & Qt::AlignRight)
        line.x = place.right() - margin - width * line.across;
    else if (align & Qt::AlignHCenter)
        line.x = place.center().x() - width * line.across / 2;
    return line;
}

QRectF Words::inside() const { return place.adjusted(padding, 3, -padding, -3); }

// Returns the height of all lines.
double Words::breakLines(QTextLayout& lines) const {
    lines.setFont(font);
    // QTextLayout breaks lines at this separator, not at '\n'.
    lines.setText(QString(text).replace('\n', QChar::LineSeparator));
    QTextOption option(align & Qt::AlignHorizontal_Mask);
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    lines.setTextOption(option);
    double height = 0;
    lines.beginLayout();
    for (auto line = lines.createLine(); line.isValid(); line = lines.createLine()) {
        line.setLineWidth(inside().width());
        line.setPosition({0, height});
        height += line.height();
    }
    lines.endLayout();
    return height;
}

int Words::readableLines(const QTextLayout& lines) const {
    // With 34 inside and letters of 15 pixels, a line counts if its baseline is no lower than 34 +
    // 3 - 3 = 34.
    const double room = inside().height() + 3 - font.pixelSize() * 0.2; // down to the lowest baseline
    int count = 0;
    while (count < lines.lineCount() && lines.lineAt(count).y() + lines.lineAt(count).ascent() <= room)
        ++count;
    return std::max(1, count);
}

double Words::height() const {
    QTextLayout lines;
    // The 6 are the 3 above and 3 below that inside() takes off.
    return breakLines(lines) + 6;
}

bool Words::areCut() const {
    if (!isWrapped)
        return line().text != text;
    QTextLayout lines;
    breakLines(lines);
    return readableLines(lines) < lines.lineCount();
}

// Dots end the last line where others have no room.
void Words::paintWrapped(QPainter& painter) const {
    QTextLayout lines;
    const double spare = inside().height() - breakLines(lines);
    // A text higher than its place starts at the top, so that its beginning shows.
    const QPointF corner = inside().topLeft() + QPointF(0, inMiddle ? std::max(0.0, spare / 2) : 0);
    const int readable = readableLines(lines);
    for (int n = 0; n < readable; ++n) {
        const auto line = lines.lineAt(n);
        if (n + 1 < readable || readable == lines.lineCount()) {
            line.draw(&painter, corner);
            continue;
        }
        // All that is left, not just this line, goes into one line, so that the dots appear even
        // if this line alone would fit.
        const auto rest = lines.text().mid(line.textStart()).replace(QChar::LineSeparator, ' ');
        painter.drawText(corner + QPointF(0, line.y() + line.ascent()),
                         QFontMetricsF(font).elidedText(rest, Qt::ElideRight, inside().width()));
    }
}

void Words::paint(QPainter& painter) const {
    painter.setFont(font);
    if (isWrapped) {
        painter.save();
        painter.setClipRect(place, Qt::IntersectClip);
        paintWrapped(painter);
        painter.restore();
        return;
    }
    const auto [shown, x, across, down] = line();
    // Capitals and ideographs look centred above this line.
    const QPointF start(x, place.center().y() + font.pixelSize() * down * 0.37);
    if (across == 1)
        return painter.drawText(start, shown);
    painter.save();
    // Scaling works from the origin, so the origin moves to the start of the text first.
    painter.translate(start);
    painter.scale(across, down);
    painter.drawText(QPointF(), shown);
    painter.restore();
}

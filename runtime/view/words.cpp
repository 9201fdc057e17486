#include "runtime/view/words.h"

#include <QPainter>

Words::Line Words::line() const {
    double width = text.size() * font.pixelSize(); // no character is wider than it is high
    double margin = room;
    double inside = place.width() - 2 * margin;
    Line line{text, place.left() + margin, 1};
    if (width <= inside && align & Qt::AlignLeft)
        return line;
    const QFontMetricsF metrics(font);
    width = metrics.horizontalAdvance(text);
    if (width > inside + 0.5 && (tight != Cuts || align & Qt::AlignHCenter)) {
        margin = std::max(1.0, (place.width() - width) / 2);
        inside = place.width() - 2 * margin;
    }
    if (width > inside + 0.5 && tight == Condenses)
        line.scale = std::max(0.7, inside / width);
    if (width * line.scale > inside + 0.5) {
        line.text = metrics.elidedText(text, Qt::ElideRight, inside / line.scale);
        width = metrics.horizontalAdvance(line.text);
    }
    line.x = place.left() + margin;
    if (align & Qt::AlignRight)
        line.x = place.right() - margin - width * line.scale;
    else if (align & Qt::AlignHCenter)
        line.x = place.center().x() - width * line.scale / 2;
    return line;
}

QRectF Words::inside() const { return place.adjusted(padding, 3, -padding, -3); }

double Words::height() const {
    const QRectF endless(0, 0, inside().width(), 1e6);
    return QFontMetricsF(font).boundingRect(endless, Qt::TextWordWrap | Qt::TextWrapAnywhere, text).height() + 6;
}

bool Words::areCut() const { return isWrapped ? height() > place.height() + 1 : line().text != text; }

void Words::paint(QPainter& painter) const {
    painter.setFont(font);
    if (isWrapped) {
        painter.save();
        painter.setClipRect(place, Qt::IntersectClip);
        QTextOption option((align & Qt::AlignHorizontal_Mask) | Qt::AlignTop);
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        painter.drawText(inside(), text, option);
        painter.restore();
        return;
    }
    const auto [shown, x, scale] = line();
    // Capitals and ideographs look centred above this line.
    const QPointF start(x, place.center().y() + font.pixelSize() * 0.37);
    if (scale == 1)
        return painter.drawText(start, shown);
    painter.save();
    painter.translate(start);
    painter.scale(scale, 1);
    painter.drawText(QPointF(), shown);
    painter.restore();
}

/*
 * Draws a cell's check box or radio buttons and works out where the radio buttons stand. Both
 * painters compare the text stored in the row with the texts of the object's edit, take their
 * colours from Colors, and draw between save and restore, so that the words that follow get the
 * caller's pen. paintRadioButtons walks the rectangles from places in step with the codes, so the
 * two orders must stay the same.
 */
#include "runtime/view/choices.h"

#include "runtime/view/words.h"

#include <QPainter>
#include <QPainterPath>

namespace {
constexpr double size = 14; // of a box or circle

// Paper goes before `enabled`: a print looks the same for a disabled object. On screen a disabled
// mark is faint and its edge paler still.
struct Colors {
    Colors(const Painter::Context& context, bool enabled)
        : mark(context.onPaper ? Qt::black
               : enabled       ? Look::accent
                               : Look::faint),
          edge(context.onPaper ? Look::inked : Look::faint.lighter(enabled ? 115 : 160)),
          ground(context.onPaper ? QColor(Qt::transparent)
                 : enabled       ? Look::paper
                                 : Look::flat) {}

    QColor mark, edge, ground;
};

void words(QPainter& painter, const LayoutObject& object, const QString& text, const QRectF& place) {
    Words{.text = text, .font = Painter::font(object), .place = place, .room = 5}.paint(painter);
}
} // namespace

void Choices::paintCheckBox(QPainter& painter, const Painter::Context& context, const LayoutObject& object, long row,
                            const QRectF& place, bool enabled) {
    const auto& text = object.edit.text;
    // Without words the box is centred: in a place from 0 to 100 it begins at 50 - 7 = 43.
    const double x = text.isEmpty() ? place.center().x() - size / 2 : place.left() + Words::padding;
    const QRectF box(std::round(x), std::round(place.center().y() - size / 2), size, size);
    // Row 0 has no item to read and shows as off, as does any stored text other than `edit.on`.
    const bool isOn = row > 0 && context.store.item(row, object.column).toString().text() == object.edit.on;
    const Colors colors(context, enabled);
    const bool isFilled = isOn && !context.onPaper;

    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(isFilled ? colors.mark : colors.edge, 1));
    painter.setBrush(isFilled ? colors.mark : colors.ground);
    // A pen one pixel wide straddles its path; half a pixel inwards from the rounded corner it
    // fills whole pixels.
    painter.drawRoundedRect(box.adjusted(0.5, 0.5, -0.5, -0.5), 2.5, 2.5);
    if (isOn) {
        painter.setPen(QPen(context.onPaper ? Qt::black : Qt::white, 1.8, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.drawPolyline(
            QPolygonF{QPointF(3.2, 7.2), QPointF(5.8, 9.8), QPointF(10.6, 4.4)}.translated(box.topLeft()));
    }
    painter.restore();
    words(painter, object, text, place.adjusted(size + Words::padding, 0, 0, 0));
}

void Choices::paintRadioButtons(QPainter& painter, const Painter::Context& context, const LayoutObject& object,
                                long row, const QRectF& place, bool enabled) {
    const auto stored = row > 0 ? context.store.item(row, object.column).toString().text() : QString();
    const Colors colors(context, enabled);
    const auto all = places(object, place);
    for (int n = 0; n < all.size(); ++n) {
        const auto& code = object.edit.codes[static_cast<size_t>(n)];
        const QRectF circle(all[n].left() + 2, std::round(all[n].center().y() - size / 2), size, size);
        const bool isOn = code.stored == stored;
        painter.save();
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(QPen(isOn ? colors.mark : colors.edge, 1));
        painter.setBrush(colors.ground);
        painter.drawEllipse(circle.adjusted(0.5, 0.5, -0.5, -0.5));
        if (isOn) {
            painter.setPen(Qt::NoPen);
            painter.setBrush(colors.mark);
            // Four pixels off each side of 14 leave a dot 6 across.
            painter.drawEllipse(circle.adjusted(4, 4, -4, -4));
        }
        painter.restore();
        words(painter, object, code.shown, all[n].adjusted(size + 2, 0, 0, 0));
    }
}

QList<QRectF> Choices::places(const LayoutObject& object, const QRectF& place) {
    const auto count = static_cast<double>(object.edit.codes.size());
    // Stacking needs at least 15 pixels for each code: three codes stand below each other from a
    // height of 45, and at 44 side by side. In a row they neither wrap nor shrink, so the last may
    // reach beyond `place`.
    const bool isStacked = object.edit.lines > 1 && place.height() >= 15 * count;
    const double height = isStacked ? place.height() / count : place.height();
    const QFontMetricsF metrics(Painter::font(object));
    QList<QRectF> places;
    QPointF corner = place.topLeft();
    for (const auto& code : object.edit.codes) {
        const double width = isStacked ? place.width() : metrics.horizontalAdvance(code.shown) + 34;
        places.append({corner, QSizeF(width, height)});
        corner += isStacked ? QPointF(0, height) : QPointF(width, 0);
    }
    return places;
}

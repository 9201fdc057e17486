/*
 * Converts rectangles between layout units and pixels by their edges.
 */
#include "runtime/window/units.h"

#include <QGuiApplication>
#include <QScreen>
#include <algorithm>
#include <cmath>

QRect Units::toPixels(const QRect& units) {
    const int left = pixelsX(units.x()), top = pixelsY(units.y());
    // Units 4 to 10 become pixels 0 to 2, so the width is 2; converting the width 6 alone would
    // give 1.
    return {left, top, std::max(0, pixelsX(units.x() + units.width()) - left),
            std::max(0, pixelsY(units.y() + units.height()) - top)};
}

QRect Units::screenAt(const QPoint& units) {
    const QScreen* const found = QGuiApplication::screenAt({pixelsX(units.x()), pixelsY(units.y())});
    const QRect room = (found ? found : QGuiApplication::primaryScreen())->availableGeometry();
    // Pixel 1 gives 5 units, which is pixel 1 again; 4 would be pixel 0.
    const auto across = [](int pixels) { return int(std::ceil(pixels * 32 / 7.0)); }; // back to the same pixel
    const int left = across(room.x());
    return {left, y(room.y()), across(room.x() + room.width()) - left, y(room.height())};
}

#include "runtime/window/units.h"

#include <algorithm>

QRect Units::toPixels(const QRect& units) {
    const int left = pixelsX(units.x()), top = pixelsY(units.y());
    return {left, top, std::max(0, pixelsX(units.x() + units.width()) - left),
            std::max(0, pixelsY(units.y() + units.height()) - top)};
}

#pragma once

#include "runtime/view/painter.h"

// Check boxes and radio buttons inside a DataWindow. They take the colour of their words from the painter's pen.
namespace Choices {
void paintCheckBox(QPainter& painter, const Painter::Context& context, const LayoutObject& object, long row,
                   const QRectF& place, bool enabled);
void paintRadioButtons(QPainter& painter, const Painter::Context& context, const LayoutObject& object, long row,
                       const QRectF& place, bool enabled);
// Where the radio buttons stand inside `place`, in the order of their codes.
QList<QRectF> places(const LayoutObject& object, const QRectF& place);
} // namespace Choices

#pragma once

#include "runtime/look/look.h"

// One look for the fields and labels of windows and of forms.
namespace Look {
inline const QColor label = faint.darker(120);
inline const QColor fieldEdge = line.darker(108);

// What takes no input lies flat, without a border.
void field(QPainter& painter, const QRectF& place, const QColor& paper, const QColor& edge = fieldEdge);
inline void flatField(QPainter& painter, const QRectF& place) { field(painter, place, flat, flat); }
} // namespace Look

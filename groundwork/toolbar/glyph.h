#pragma once

#include <QColor>
#include <QRectF>
#include <QString>

class QPainter;

// The line drawings on toolbar buttons. They are drawn, so they are sharp at every size and follow the
// colour of the text.
namespace Glyph {
QString of(const QString& caption); // the drawing for what a button says it does
void draw(QPainter& painter, const QString& name, const QRectF& place, const QColor& color);
} // namespace Glyph

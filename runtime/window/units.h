#pragma once

#include <QPoint>
#include <QRect>
#include <QSize>

// Layout units: one pixel is 32/7 units across and 4 units down, on every screen.
namespace Units {
constexpr int x(double pixels) { return static_cast<int>(pixels * 32 / 7); }
constexpr int y(double pixels) { return static_cast<int>(pixels * 4); }
constexpr int pixelsX(int units) { return units * 7 / 32; }
constexpr int pixelsY(int units) { return units / 4; }
// Edges are converted, not sizes, so that neighbours meet. Never negative in size.
QRect toPixels(const QRect& units);
// What windows may cover of the screen at a point of the desktop, of the first one when there is none.
QRect screenAt(const QPoint& units);
} // namespace Units

#pragma once

#include <QColor>
#include <QFont>
#include <QPen>

// The look of the whole program in one place: quiet greys, one accent, room to breathe.
namespace Look {
inline constexpr QColor window{0xF4, 0xF6, 0xF8}; // behind controls
inline constexpr QColor paper{0xFF, 0xFF, 0xFF};  // fields and grids
inline constexpr QColor text{0x1F, 0x29, 0x33};
inline constexpr QColor faint{0x6B, 0x77, 0x85};  // labels, hints, disabled text
inline constexpr QColor line{0xD5, 0xDB, 0xE1};   // grid lines and borders
inline constexpr QColor flat{0xEB, 0xEE, 0xF2};   // a form's field that takes no input, a tree's item under the mouse
inline constexpr QColor inked{0x8A, 0x92, 0x9B};  // lines on paper
inline constexpr QColor accent{0x2F, 0x6F, 0xDB}; // focus, default button
inline constexpr QColor warning{0xD9, 0x8A, 0x00};
inline constexpr QColor danger{0xC9, 0x3B, 0x3B};
inline constexpr QColor heading{192, 220, 192}; // headings of grids
inline constexpr QColor selection{0xCF, 0xE0, 0xFB};
QColor faded(const QColor& ground); // of what is selected where the keys don't go

// For straight lines: on screens sharp and of the same width at any scale.
QPen hairline(const QPainter& painter, const QColor& color);

QFont font();                                             // 12 pixels, installed CJK face
QFont font(const QString& family, int points, bool bold); // names as windows give them, substituted
void apply(class QApplication& application);              // palette, style and fonts
} // namespace Look

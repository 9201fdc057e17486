#pragma once

#include <QPixmap>
#include <functional>

// Pictures by the paths that definitions and scripts name: whatever folder and letter case they write, the
// file of that name in the application's picture folder is meant.
namespace Pictures {
QPixmap find(const QString& path, int size = 16); // null when there is none; `size` is for those that are drawn

// Draws a picture that has no file, by its name without folder and ending.
inline std::function<QPixmap(const QString& name, int size)> draw;
} // namespace Pictures

#pragma once

#include <QPixmap>

// Pictures by the paths that definitions and scripts name: whatever folder and letter case they write, the
// file of that name in the application's picture folder is meant.
namespace Pictures {
QPixmap find(const QString& path); // null when there is none
}

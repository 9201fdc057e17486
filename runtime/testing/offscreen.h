#pragma once

#include <QSize>

// A screen in memory, for a machine without a display. Called before QApplication is made; does nothing when
// the environment chose another platform.
namespace Offscreen {
void prepare(const QSize& size = {1440, 900});
}

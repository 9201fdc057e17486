#pragma once

#include <QSize>

// Two screens in memory, for a machine without a display. Called before QApplication is made; does nothing when
// the environment chose another platform.
namespace Offscreen {
void prepare(const QSize& size = {1440, 900});
}

#pragma once

#include "runtime/window/window.h"

// Opens a window for something else than what it may be showing. Unsaved entries may keep it as it is.
inline void openAnew(const QString& name, const Parameter& parameter, Window* opener = nullptr) {
    if (Window* const open = openWindow(name))
        Close(*open);
    OpenWithParm(name, parameter, opener);
}

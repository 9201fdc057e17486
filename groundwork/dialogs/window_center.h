/*
 * Centres a window by calling its own centre().
 */
#pragma once

#include "runtime/window/window.h"

inline void window_center(Window& window) { window.centre(); }

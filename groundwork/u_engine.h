#pragma once

#include "runtime/window/units.h"

#include <QGuiApplication>
#include <QScreen>

// The screen that windows are centred on, in units.
struct u_engine {
    int screenwidth() const { return Units::x(QGuiApplication::primaryScreen()->availableSize().width()); }
    int screenheight() const { return Units::y(QGuiApplication::primaryScreen()->availableSize().height()); }
};

inline u_engine engine;

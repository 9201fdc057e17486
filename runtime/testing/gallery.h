#pragma once

#include "runtime/window/message.h"

#include <QStringList>
#include <functional>

// Pictures of all windows, to judge how they look. Nothing waits for a person meanwhile: questions are
// answered by their last button.
namespace Gallery {
// What a window is opened with; made anew each time.
void parameter(const QString& window, std::function<Parameter()> make);
// A DataWindow object that is drawn although no window shows it.
void object(const QString& name, std::function<std::vector<Any>()> arguments);
// The window that sheets are opened in.
void frame(const QString& window);
// Windows that can't stand alone, such as ancestors.
void leaveOut(const QStringList& windows);

// Saves a picture of each window and contact sheets of them all. Answers what went wrong, a line each.
QStringList draw(const QString& folder, const QStringList& only = {});
} // namespace Gallery

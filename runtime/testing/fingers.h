#pragma once

#include "runtime/window/treeview.h"

// Mouse and keyboard of a test: events as the window system would send them.
namespace Fingers {
void key(QWidget& widget, int key, Qt::KeyboardModifiers modifiers, const QString& text);
void text(QWidget& widget, const QString& text);
// At a point of the widget, whichever part of it lies there. Whatever covers it gets the click, which is a failure.
void click(QWidget& widget, const QPoint& point, Qt::MouseButton button = Qt::LeftButton);
void doubleClick(QWidget& widget, const QPoint& point);
void pull(QWidget& widget, const QPoint& point); // presses there and moves a little
void drop(TreeView& tree, long handle);
// A person can't reach what lies behind a modal window: a failure.
bool canReach(const QWidget& widget);
} // namespace Fingers

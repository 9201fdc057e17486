#pragma once

#include "runtime/datawindow/datastore.h"

class QPainter;

// Draws the objects of a layout: the one way that screen, preview and paper have. Units are converted by
// the painter's own transformation: callers scale it so that one logical pixel is one pixel at 96 dpi.
namespace Painter {
struct Context {
    const DataStore& store;
    const ExpressionContext& values; // pages give their own page numbers and rows of the page
    bool onPaper = false;            // no focus, no drop-down arrows, no stripes of the screen
};

// `origin`: the band's corner in pixels. Text is cut at its place, never drawn over a neighbour.
void object(QPainter& painter, const Context& context, const LayoutObject& object, long row, QPointF origin);
void band(QPainter& painter, const Context& context, Band band, int group, long row, const QRectF& place);
// Height in pixels that the object needs for its text, for rows that grow with their content.
int neededHeight(const Context& context, const LayoutObject& object, long row);
}

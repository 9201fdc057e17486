#pragma once

#include "runtime/datawindow/datastore.h"
#include "runtime/look/look.h"

class QPainter;

// Draws the objects of a layout: the one way that screen, preview and paper have. Units are converted to
// pixels of 96 dpi: callers scale the painter when theirs are others.
namespace Painter {
struct Context {
    const DataStore& store;
    const ExpressionContext& values;       // pages give their own page numbers and rows of the page
    bool onPaper = false;                  // no frames around fields, no drop-down arrows, black lines
    QColor behind = Look::paper;           // what the objects stand on: text without a colour stays readable
    const LayoutObject* pressed = nullptr; // the button that the mouse holds down
    bool selected = false;                 // the row: no background of an object covers its colour
    bool enabled = true;                   // the control takes input
    bool calendars = false;                // a form's date fields have an arrow for one
    bool faded = false;                    // the current row of a grid without the focus
};

// `origin`: the band's corner in pixels. Text is cut at its place, never drawn over a neighbour.
void object(QPainter& painter, const Context& context, const LayoutObject& object, long row, QPointF origin);
// The band's colour, its objects and, in a grid, its lines. In a row that is higher than its band, the
// objects on the last line grow with it.
void band(QPainter& painter, const Context& context, Band band, int group, long row, const QRectF& place);
// The piece of a band that a page has room for; `from` and `to` count from the top of the band.
void piece(QPainter& painter, const Context& context, Band band, int group, long row, const QRectF& place, double from,
           double to);
// What the object shows as text, "" for lines, pictures and hidden objects. Pages answer their texts with it.
QString text(const Context& context, const LayoutObject& object, long row);
// Height in pixels that the object needs for its text, for rows that grow with their content.
int neededHeight(const Context& context, const LayoutObject& object, long row);
// The whole text where only a part of it can be read, else "".
QString hiddenText(const Context& context, const LayoutObject& object, long row);
int lastLine(const Layout& layout); // units; objects that end below it grow with the row

bool isVisible(const Context& context, const LayoutObject& object, long row);
const BandLayout& bandLayout(const Layout& layout, Band band, int group = 0);
QRect place(const LayoutObject& object); // in pixels, from the band's corner
QFont font(const LayoutObject& object);

inline constexpr int arrowWidth = 20; // room of a drop-down arrow
bool hasCalendar(const Context& context, const LayoutObject& object);
void arrow(QPainter& painter, const QRectF& field, const QColor& color);
} // namespace Painter

/*
 * Shows a label and turns mouse events into script events, with places in units instead of pixels.
 * A click raises lbuttondown, lbuttonup and clicked, in this order. Qt sends a double click in
 * place of the second press, so then follow doubleclicked, lbuttonup and clicked, without another
 * lbuttondown.
 */
#include "runtime/window/statictext.h"

#include "runtime/look/field.h"

#include <QMouseEvent>

StaticText::StaticText(QWidget* parent, const String& text, const QRect& place)
    : QLabel(parent), Control(this, parent, place) {
    declare("clicked", clicked);
    declare("doubleclicked", doubleclicked);
    declare("lbuttondown", lbuttondown);
    declare("lbuttonup", lbuttonup);
    declare("mousemove", mousemove);
    // Otherwise QLabel would take a text with tags for rich text.
    setTextFormat(Qt::PlainText);
    setMouseTracking(true);
    TextColor(Look::label);
    Align(Qt::AlignLeft);
    Text(text);
}

String StaticText::Text() const { return text(); }
void StaticText::Text(const String& text) { setText(text.text()); }

// One line stands in the middle of its place, several begin at the top.
void StaticText::Align(Qt::Alignment alignment) {
    const bool oneLine = height() < 2 * fontMetrics().height();
    setWordWrap(!oneLine);
    setAlignment(alignment | (oneLine ? Qt::AlignVCenter : Qt::AlignTop));
}

void StaticText::Border(bool shown) { setFrameStyle(shown ? int(QFrame::StyledPanel) : int(QFrame::NoFrame)); }

void StaticText::pass(const Event<long, long, long>& to, const QMouseEvent& event) {
    const QPoint at = event.position().toPoint();
    // On release the left button is no longer among buttons(), so lbuttonup gets 0 if no other is
    // held.
    fire(to, static_cast<long>(event.buttons()), static_cast<long>(Units::x(at.x())),
         static_cast<long>(Units::y(at.y())));
}

void StaticText::mousePressEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton)
        pass(lbuttondown, *event);
}

void StaticText::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton)
        return;
    pass(lbuttonup, *event);
    if (rect().contains(event->position().toPoint()))
        fire(clicked);
}

void StaticText::mouseDoubleClickEvent(QMouseEvent*) { fire(doubleclicked); }
void StaticText::mouseMoveEvent(QMouseEvent* event) { pass(mousemove, *event); }

/*
 * Paints a flat button with a drawing and, depending on the text mode, its caption below or beside
 * it. The toolbar sets the mode, asks sizeHint for the room and then sets the geometry; sizeHint
 * and paintEvent must therefore agree on the same measures. Hovering needs an application-wide
 * event filter, installed when the mouse enters.
 */
#include "groundwork/toolbar/toolbarbutton.h"
#include "groundwork/toolbar/glyph.h"
#include "runtime/look/look.h"

#include <QApplication>
#include <QKeyEvent>
#include <QPainter>

namespace {
constexpr int glyphSize = 20;
constexpr int padding = 8;
constexpr int gap = 6;
} // namespace

ToolbarButton::ToolbarButton(QWidget* parent, const QString& caption, const QString& tooltip)
    : QAbstractButton(parent), glyph(Glyph::of(caption)) {
    setText(caption);
    // A tooltip that only repeats the caption is left out; event() supplies it once the caption is
    // hidden.
    if (tooltip != caption)
        setToolTip(tooltip);
    setFocusPolicy(Qt::TabFocus);
    setAttribute(Qt::WA_Hover);
}

void ToolbarButton::setTextMode(int mode) {
    textMode = mode;
    update();
}

QSize ToolbarButton::sizeHint() const {
    const int words = fontMetrics().horizontalAdvance(text());
    // A caption 50 wide takes 66 below the drawing and 92 beside it; without a caption the button
    // is 36 wide.
    switch (textMode) {
    case 0:
        return {std::max(glyphSize, words) + 2 * padding, glyphSize + fontMetrics().height() + 6};
    case 1:
        return {glyphSize + gap + words + 2 * padding, glyphSize + 2 * padding};
    default:
        return {glyphSize + 2 * padding, glyphSize + 2 * padding};
    }
}

void ToolbarButton::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const bool hovered = isEnabled() && underMouse();
    if (hovered || isDown() || hasFocus()) {
        QColor back = Look::selection;
        // With focus alone the fill is fully transparent and just the outline shows.
        back.setAlpha(isDown() ? 255 : hovered ? 150 : 0);
        painter.setPen(hasFocus() ? QPen(Look::accent) : QPen(Qt::NoPen));
        painter.setBrush(back);
        // Half a pixel inwards, the thin outline falls on whole pixels and stays sharp.
        painter.drawRoundedRect(QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5), 4, 4);
    }

    QColor ink = isEnabled() ? Look::text : Look::faint;
    if (!isEnabled())
        ink.setAlpha(130);
    QRect drawing(0, 0, glyphSize, glyphSize);
    QRect words;
    if (textMode == 0) {
        drawing.moveTopLeft({(width() - glyphSize) / 2, 2});
        words = rect().adjusted(0, glyphSize + 2, 0, 0);
    } else {
        drawing.moveTopLeft({padding, (height() - glyphSize) / 2});
        words = rect().adjusted(padding + glyphSize + gap, 0, 0, 0);
    }
    Glyph::draw(painter, glyph, drawing, isEnabled() ? Look::accent : ink);
    painter.setPen(ink);
    if (textMode != 2)
        painter.drawText(words, (textMode == 0 ? Qt::AlignHCenter : Qt::AlignLeft) | Qt::AlignVCenter, text());
}

bool ToolbarButton::event(QEvent* event) {
    // Installing the same filter again doesn't double it in Qt.
    if (event->type() == QEvent::Enter)
        qApp->installEventFilter(this);
    // Without its words a button says them in its tooltip.
    if (event->type() == QEvent::ToolTip && toolTip().isEmpty() && textMode == 2)
        setToolTip(text());
    // The tooltip is set before the base class handles the event, so it can appear at once.
    return QAbstractButton::event(event);
}

// A modal window comes between the mouse and the button, which then isn't told that the mouse leaves.
bool ToolbarButton::eventFilter(QObject*, QEvent* event) {
    const bool isTold = event->type() == QEvent::Enter || event->type() == QEvent::WindowActivate;
    // Once the mouse is found outside, the filter removes itself, clears the hover state and
    // repaints. The event goes on to its receiver either way.
    if (isTold && !rect().contains(mapFromGlobal(QCursor::pos()))) {
        qApp->removeEventFilter(this);
        setAttribute(Qt::WA_UnderMouse, false);
        update();
    }
    return false;
}

// QAbstractButton answers to the space bar by itself; Enter is added here.
void ToolbarButton::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        click();
    else
        QAbstractButton::keyPressEvent(event);
}

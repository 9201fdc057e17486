/*
 * Shows the picture found for a path, stretched to the control's size, and raises `clicked` for
 * the left button.
 */
#include "runtime/window/picture.h"

#include "runtime/look/pictures.h"

#include <QMouseEvent>

Picture::Picture(QWidget* parent, const QString& path, const QRect& place)
    : QLabel(parent), Control(this, parent, place) {
    declare("clicked", clicked);
    setAlignment(Qt::AlignCenter);
    setScaledContents(true);
    PictureName(path);
}

void Picture::PictureName(const QString& path) {
    this->path = path;
    setPixmap(Pictures::find(path));
}

void Picture::mouseReleaseEvent(QMouseEvent* event) {
    // Letting go outside the picture calls the click off.
    if (event->button() == Qt::LeftButton && rect().contains(event->position().toPoint()))
        fire(clicked);
}

void Picture::changeEvent(QEvent* event) {
    // Follows every change of state, so an enabled picture takes the mouse again.
    if (event->type() == QEvent::EnabledChange)
        setAttribute(Qt::WA_TransparentForMouseEvents, !isEnabled());
    QLabel::changeEvent(event);
}

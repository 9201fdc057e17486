#include "runtime/window/picturebutton.h"

#include "runtime/look/pictures.h"

PictureButton::PictureButton(QWidget* parent, const String& text, const QString& picture, const QRect& place)
    : CommandButton(parent, text, place) {
    PictureName(picture);
}

void PictureButton::PictureName(const QString& path) {
    this->path = path;
    const QPixmap picture = Pictures::find(path);
    setIcon(picture.isNull() ? QIcon() : QIcon(picture));
}

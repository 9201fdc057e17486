/*
 * Adds a picture to a command button and leaves it out of the drawing where text and picture don't
 * both fit.
 */
#include "runtime/window/picturebutton.h"

#include "runtime/look/pictures.h"

#include <QStyleOptionButton>

PictureButton::PictureButton(QWidget* parent, const String& text, const QString& picture, const QRect& place)
    : CommandButton(parent, text, place) {
    PictureName(picture);
}

void PictureButton::PictureName(const QString& path) {
    this->path = path;
    const QPixmap picture = Pictures::find(path);
    setIcon(picture.isNull() ? QIcon() : QIcon(picture));
}

void PictureButton::initStyleOption(QStyleOptionButton* option) const {
    CommandButton::initStyleOption(option);
    constexpr int around = 20;
    const int words = fontMetrics().horizontalAdvance(text());
    // Text of 60 and an icon of 16 need 96 pixels. Only the option loses the icon, so it returns
    // when there is room; a button without text keeps it.
    if (words > 0 && words + option->iconSize.width() + around > width())
        option->icon = QIcon();
}

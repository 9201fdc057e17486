#pragma once

#include "runtime/window/commandbutton.h"

// A button with a picture before its text; without the file it shows the text alone.
class PictureButton : public CommandButton {
    Q_OBJECT

public:
    PictureButton(QWidget* parent, const String& text, const QString& picture, const QRect& place);

    QString PictureName() const { return path; }
    void PictureName(const QString& path);

private:
    QString path;
};

#pragma once

#include "runtime/window/commandbutton.h"

// A button with a picture before its text; without the file, or the room, it shows the text alone.
class PictureButton : public CommandButton {
    Q_OBJECT

public:
    PictureButton(QWidget* parent, const String& text, const QString& picture, const QRect& place);

    QString PictureName() const { return path; }
    void PictureName(const QString& path);

protected:
    void initStyleOption(QStyleOptionButton* option) const override;

private:
    QString path;
};

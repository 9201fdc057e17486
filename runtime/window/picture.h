#pragma once

#include "runtime/window/control.h"

#include <QLabel>

// A picture by its path; a missing file shows nothing. A disabled one, laid over a button, lets clicks through.
class Picture : public QLabel, public Control {
    Q_OBJECT

public:
    Picture(QWidget* parent, const QString& path, const QRect& place);
    using Control::window;

    QString PictureName() const { return path; }
    void PictureName(const QString& path);

    Event<> clicked;

protected:
    void mouseReleaseEvent(QMouseEvent* event) override;
    void changeEvent(QEvent* event) override;

private:
    QString path;
};

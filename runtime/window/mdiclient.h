#pragma once

#include "runtime/window/control.h"

#include <QMdiArea>

// The part of a frame in which sheets are shown, one at a time, each with a tab.
class MdiClient : public QMdiArea, public Control {
    Q_OBJECT

public:
    MdiClient(QWidget* parent, const QRect& place);
    using Control::window;

private:
    friend class WindowLife;
    QMdiSubWindow* addSheet(Window& sheet);
};

#pragma once

#include "runtime/window/control.h"

#include <QTabWidget>

// Pages with tabs; controls stand on a page when they are made with it as their parent.
class Tab : public QTabWidget, public Control {
    Q_OBJECT

public:
    Tab(QWidget* parent, const QRect& place);
    using Control::window;

    QWidget* addPage(const String& text);
    void SelectTab(int number); // from 1

    Event<long, long> selectionchanged; // old, new page
};

#pragma once

#include "groundwork/grids/datawin_control.h"

#include <QSet>

// The panel that a document sheet has at the top of the frame.
class datawin_toolbar : public datawin_control {
    Q_OBJECT

public:
    explicit datawin_toolbar(QWidget* frame, const QRect& place = {0, 0, 2000, 280});

    void set_protect(const String& button, bool protect); // greyed and silent

    Event<String> toolbar_buttonpressed; // but for protected ones

private:
    QSet<QString> silent;
};

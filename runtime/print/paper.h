#pragma once

#include "runtime/datawindow/layout.h"

#include <QPageLayout>

// The sheet that a layout is printed on. Lengths are pixels at 96 dpi.
struct Paper {
    struct Size {
        int code; // as scripts set it
        const char* name;
        QSizeF millimetres;
    };
    static const std::vector<Size>& sizes();

    // Lies across by itself when the layout is wider than the upright sheet.
    static Paper of(const Layout& layout, double width);

    QSizeF size;
    QMarginsF margins;
    bool turned = false; // by the layout; paper that is fed wider than high isn't

    QRectF body() const { return QRectF(QPointF(), size).marginsRemoved(margins); }
    QPageLayout pageLayout() const; // without margins: pages are drawn with theirs
};

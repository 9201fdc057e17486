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
    static QSizeF printerSize(); // millimetres; of the default printer, A4 without one

    // Lies across by itself when the layout is wider than the upright sheet.
    static Paper of(const Layout& layout, double width);

    QSizeF size;
    QMarginsF margins;

    QRectF body() const { return QRectF(QPointF(), size).marginsRemoved(margins); }
    QPageLayout pageLayout() const; // without margins: pages are drawn with theirs
};

/*
 * Draws the program's icon, a car on a rounded square, separately for each size instead of scaling
 * one picture.
 */
#include "host/frame/programicon.h"

#include "groundwork/toolbar/glyph.h"
#include "runtime/look/look.h"

#include <QPainter>

QIcon programIcon() {
    QIcon icon;
    for (const int size : {16, 24, 32, 48, 64, 128, 256}) {
        QPixmap picture(size, size);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(Qt::NoPen);
        painter.setBrush(Look::accent);
        // Corners and margin grow with the size: at 48 pixels the radius is 9.6 and the car is
        // inset by 4.
        painter.drawRoundedRect(picture.rect(), size / 5.0, size / 5.0);
        Glyph::draw(painter, "car",
                    QRectF(picture.rect()).adjusted(size / 12.0, size / 12.0, -size / 12.0, -size / 12.0), Look::paper);
        icon.addPixmap(picture);
    }
    return icon;
}

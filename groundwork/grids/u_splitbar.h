#pragma once

#include "runtime/window/statictext.h"

// A bar between controls; dragging it shares the room anew.
class u_splitbar : public StaticText {
    Q_OBJECT

public:
    enum Side { Left = 1, Right, Above, Below };

    u_splitbar(QWidget* parent, const QRect& place);

    void of_register(Control& control, int side);
    void of_setbarcolor(long color);

protected:
    void mouseMoveEvent(QMouseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    bool isUpright() const;

    struct Neighbour {
        Control* control;
        bool isBefore; // left of the bar or above it
    };
    std::vector<Neighbour> neighbours;
    QColor color;
};

#pragma once

#include "groundwork/grids/u_splitbar.h"

// The bar between two controls side by side. It fills the gap between them, and dragging it moves their common
// border; a double-click puts it in the middle.
class u_st_vpanel : public u_splitbar {
    Q_OBJECT

public:
    u_st_vpanel(QWidget* parent, const QRect& place);

    int uf_register(Control& left, Control& right, int gap); // in pixels; -1: they stand the wrong way round
    void uf_resize();                                        // after the bar was moved
    void uf_resize(int x);
    void uf_resize(int width, int height); // of both together; the left one keeps its width

protected:
    void mouseMoveEvent(QMouseEvent* event) override;

private:
    int end() const { return right->X() + right->Width(); }
    void arrange(int x);

    Control* left = nullptr;
    Control* right = nullptr;
    int gap = 0; // in units
};

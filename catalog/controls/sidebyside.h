#pragma once

#include "runtime/window/control.h"

// Lays out a tree, a bar and what stands beside them, so that they keep their shares of the window's width.
class SideBySide {
public:
    SideBySide(Control& tree, Control& bar, Control& beside) : tree(tree), bar(bar), beside(beside) {}

    void keepShares(int width);          // in `open`, while everything has its designed size
    void arrange(int right, int bottom); // in `resize`

private:
    Control &tree, &bar, &beside;
    double treeWidth = 0, barX = 0; // of the window's width
    int gap = 0;                    // from the bar's left edge to what stands beside it
};

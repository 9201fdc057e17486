/*
 * Turns the designed widths into shares and applies them when the window is resized: a tree 250
 * wide in 1000 gets 375 in 1500. Until keepShares has run, treeWidth is 0 and arrange does
 * nothing.
 */
#include "catalog/controls/sidebyside.h"

void SideBySide::keepShares(int width) {
    treeWidth = double(tree.Width()) / width;
    barX = double(bar.X()) / width;
    gap = beside.X() - bar.X();
}

void SideBySide::arrange(int right, int bottom) {
    if (treeWidth == 0)
        return;
    const int height = bottom - tree.Y();
    tree.Resize(int(treeWidth * right), height);
    bar.Move(int(barX * right), tree.Y());
    bar.Resize(bar.Width(), height);
    beside.Move(bar.X() + gap, tree.Y());
    beside.Resize(right - beside.X(), height);
}

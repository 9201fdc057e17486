#pragma once

#include "runtime/view/datawindow.h"
#include "runtime/window/statictext.h"
#include "runtime/window/treeview.h"

// The bar between a tree and what stands to its right; dragging it shares the room anew.
class n_cst_tvdwspliter : public StaticText {
    Q_OBJECT

public:
    n_cst_tvdwspliter(QWidget* parent, const QRect& place);

    void of_setleftright(TreeView& left, DataWindow& right);

protected:
    void mouseMoveEvent(QMouseEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

private:
    TreeView* left = nullptr;
    DataWindow* right = nullptr;
};

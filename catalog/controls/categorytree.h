#pragma once

#include "runtime/datawindow/datastore.h"
#include "runtime/window/treeview.h"

// A tree of categories that their table holds flat: each row names its parent's code. The root stands for all of
// them; it isn't stored, has the code "0000" and the first handle.
class CategoryTree : public TreeView {
    Q_OBJECT

public:
    static constexpr long root = 1;

    CategoryTree(QWidget* parent, const QRect& place);

    // Builds the tree from rows in any order, siblings in theirs, and opens it. Rows without a way to the root
    // stay out.
    void fill(const String& rootLabel, const DataStore& rows, const ColumnName& code, const ColumnName& name,
              const ColumnName& parent = "fatherid");
    String code(long handle) const; // null when there is no such item
};

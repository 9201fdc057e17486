#include "catalog/controls/categorytree.h"

#include <QHash>

CategoryTree::CategoryTree(QWidget* parent, const QRect& place)
    : TreeView(parent, {".\\bmp\\module.bmp", ".\\bmp\\module.bmp", ".\\bmp\\module.bmp", ".\\bmp\\close.ico"}, place) {
    setIndentation(14);
}

void CategoryTree::fill(const String& rootLabel, const DataStore& rows, const ColumnName& code, const ColumnName& name,
                        const ColumnName& parent) {
    const QString rootCode = "0000";
    QHash<QString, QList<long>> children;
    for (long row = 1; row <= rows.RowCount(); ++row) {
        if (const String above = rows.GetItemString(row, parent); !above.isNull())
            children[above.text()] << row;
    }
    InsertItemLast(0, {rootLabel, rootCode, 4, 4});
    const auto addBelow = [&](const auto& self, long handle, const QString& above) -> void {
        for (const long row : children.take(above)) {
            const String own = rows.GetItemString(row, code);
            const bool isParent = children.contains(own.text());
            const TreeViewItem item{own + " " + rows.GetItemString(row, name), own, isParent ? 1 : 3, isParent ? 2 : 3};
            self(self, InsertItemLast(handle, item), own.text());
        }
    };
    addBelow(addBelow, root, rootCode);
    ExpandAll(root);
}

String CategoryTree::code(long handle) const {
    TreeViewItem item;
    GetItem(handle, item);
    return item.Data.toString();
}

/*
 * Shows flat category rows as a tree and filters a list by the chosen node. The handles map leads
 * from a code to its item, and fill, add and remove keep it in step with the tree. follow reads
 * the rows again, compares them with the text in followed and calls fill only when they differ.
 * The items carry their codes in Data, from where code, branch, rename and filter take them.
 */
#include "catalog/controls/categorytree.h"

#include "runtime/values/functions.h"

#include <QSignalBlocker>

static const QString rootCode = "0000";

CategoryTree::CategoryTree(QWidget* parent, const QRect& place)
    : TreeView(parent, {".\\bmp\\module.bmp", ".\\bmp\\module.bmp", ".\\bmp\\module.bmp", ".\\bmp\\close.ico"}, place) {
    setIndentation(14);
}

void CategoryTree::fill(const String& rootLabel, const DataStore& rows, const ColumnName& code, const ColumnName& name,
                        const ColumnName& parent) {
    const bool isFlat = parent.name.isEmpty();
    QSet<QString> codes;
    for (long row = 1; row <= rows.RowCount(); ++row)
        codes << rows.GetItemString(row, code).text();
    QHash<QString, QList<long>> children;
    for (long row = 1; row <= rows.RowCount(); ++row) {
        const QString above = isFlat ? rootCode : rows.GetItemString(row, parent).text();
        // A parent code that no row has, say 07, puts the row below 0000.
        children[codes.contains(above) ? above : rootCode] << row;
    }

    // The choice and the closed branches are noted by code, because the rebuild gives the items
    // new handles.
    const String chosen = this->code(current());
    QStringList closed;
    for (const auto& [code, handle] : handles.asKeyValueRange())
        if (FindItem(ChildTreeItem, handle) > 0 && !isExpanded(handle))
            closed << code;
    {
        const QSignalBlocker quiet(this);
        // The root is inserted once, into the empty tree, and stays through later rebuilds; its
        // handle has to be the constant root.
        if (handles.isEmpty())
            handles[rootCode] = InsertItemLast(0, {rootLabel, rootCode, 4, 4});
        for (long old; (old = FindItem(ChildTreeItem, root)) > 0;)
            remove(old);
        // Set before the first add, which builds its labels with it; rename uses it later.
        joint = isFlat ? "-" : " ";
        const auto addBelow = [&](const auto& self, long handle, const QString& above) -> void {
            // take() empties the entry, so where two rows share a code, the children go below the
            // first of them and aren't added twice.
            for (const long row : children.take(above)) {
                const String own = rows.GetItemString(row, code);
                self(self, add(handle, own, rows.GetItemString(row, name)), own.text());
            }
        };
        addBelow(addBelow, root, rootCode);
        ExpandAll(root);
        for (const QString& code : closed)
            CollapseItem(handles.value(code));
        setCurrentItem(nullptr); // so that choosing it again is heard
    }
    // find answers 0 for a code that is gone, and the larger of 0 and root is the root.
    SelectItem(std::max(find(chosen), root));
}

void CategoryTree::follow(DataWindow& list, const ColumnName& category, const String& rootLabel, const QString& store,
                          const ColumnName& code, const ColumnName& name, const ColumnName& parent) {
    categories.setDataObject(store);
    categories.SetTransObject(sqlca);
    // A failed read leaves a tree that is already there as it was; an empty one is still built, to
    // have its root.
    if (categories.Retrieve() < 0 && !handles.isEmpty())
        return;
    // Starting with the root's code makes the text of an empty table differ from an empty
    // followed, so the first call always builds the tree.
    QString now = rootCode; // it is always there
    for (long row = 1; row <= categories.RowCount(); ++row)
        for (const ColumnName& column : {code, name, parent})
            now += '\n' + (column.name.isEmpty() ? QString() : categories.GetItemString(row, column).text());
    if (now == followed)
        return;
    const String chosen = this->code(current());
    const auto shown = list.arrangement();
    fill(rootLabel, categories, code, name, parent);
    // Only after fill, since that removes the old items and remove clears followed.
    followed = now;
    list.refreshList(category);
    if (this->code(current()).text() == chosen.text())
        list.comeBack(*shown);
}

long CategoryTree::add(long above, const String& code, const String& name) {
    const long handle = InsertItemLast(above, {code.text() + joint + name.text(), code, 3, 3});
    handles[code.text()] = handle;
    // The item above may have been a leaf until now and then needs the parent's pictures.
    setPictures(above);
    return handle;
}

void CategoryTree::rename(long handle, const String& name) {
    TreeViewItem item;
    GetItem(handle, item);
    item.Label = item.Data.toString().text() + joint + name.text();
    SetItem(handle, item);
}

void CategoryTree::remove(long handle) {
    // The parent and the codes of the branch are asked for while the item still exists.
    const long above = FindItem(ParentTreeItem, handle);
    for (const String& code : branch(handle))
        handles.remove(code.text());
    DeleteItem(handle);
    // Makes the next follow rebuild the tree, even if the rows read the same as before.
    followed.clear();
    setPictures(above);
}

void CategoryTree::setPictures(long handle) {
    TreeViewItem item;
    // A parent shows picture 1, or 2 when selected, a leaf 3 in both cases; the root keeps the 4
    // it was inserted with.
    const bool isParent = FindItem(ChildTreeItem, handle) > 0;
    if (handle == root || GetItem(handle, item) != 1 || item.PictureIndex == (isParent ? 1 : 3))
        return;
    item.PictureIndex = isParent ? 1 : 3;
    item.SelectedPictureIndex = isParent ? 2 : 3;
    SetItem(handle, item);
}

long CategoryTree::find(const String& code) const { return handles.value(code.text()); }

String CategoryTree::code(long handle) const {
    TreeViewItem item;
    GetItem(handle, item);
    return item.Data.toString();
}

std::vector<String> CategoryTree::branch(long handle) const {
    std::vector<String> codes{code(handle)};
    for (long child = FindItem(ChildTreeItem, handle); child > 0; child = FindItem(NextTreeItem, child)) {
        for (const String& below : branch(child))
            codes.push_back(below);
    }
    return codes;
}

void CategoryTree::filter(DataWindow& list, const QString& column) const {
    // Filtering renumbers the rows, so the current one is remembered as a record and looked up
    // afterwards. Code 0102 and column lb give the filter trim(lb) = '0102'; at the root, or with
    // nothing chosen, an empty filter shows all rows.
    const Record before = list.record(list.GetRow());
    list.SetFilter(current() > root ? "trim(" + column + ") = '" + Escape(Trim(code(current()))) + "'" : String());
    list.Filter();
    if (list.rowOf(before) < 1)
        list.ScrollToRow(1);
}

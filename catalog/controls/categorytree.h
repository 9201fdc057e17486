#pragma once

#include "runtime/view/datawindow.h"
#include "runtime/window/treeview.h"

// A tree of categories that their table holds flat: each row names its parent's code. The root stands for all of
// them; it isn't stored, has the code "0000" and the first handle.
class CategoryTree : public TreeView {
    Q_OBJECT

public:
    static constexpr long root = 1;

    CategoryTree(QWidget* parent, const QRect& place);

    // Builds the tree from rows in any order, siblings in theirs, and opens it. Rows whose parent is gone stand below
    // the root. Done again, it keeps to the category that was chosen and to what was closed. Without a `parent` all are
    // below the root.
    void fill(const String& rootLabel, const DataStore& rows, const ColumnName& code, const ColumnName& name,
              const ColumnName& parent = "fatherid");
    // The same with the rows of a store, when they have changed in the database. The list beside the tree, with its
    // column of categories, stays as it is unless the chosen one is gone.
    void follow(DataWindow& list, const ColumnName& category, const String& rootLabel, const QString& store,
                const ColumnName& code, const ColumnName& name, const ColumnName& parent = "fatherid");
    const DataStore& source() const { return categories; } // those rows, as they were read last
    long add(long above, const String& code, const String& name);
    void rename(long handle, const String& name);
    void remove(long handle); // with its branch

    long current() const { return FindItem(CurrentTreeItem, 0); }
    long find(const String& code) const;           // 0: there is none
    String code(long handle) const;                // null when there is no such item
    std::vector<String> branch(long handle) const; // its code and all below it
    // Shows in the list the rows of the current category, those of all at the root. The current record stays that, or
    // they begin at their top.
    void filter(DataWindow& list, const QString& column) const;

private:
    void setPictures(long handle);

    QHash<QString, long> handles;
    QString joint = " "; // between code and name
    DataStore categories;
    QString followed; // what the tree was built from last
};

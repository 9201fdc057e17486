#pragma once

#include "runtime/window/control.h"

#include <QHash>
#include <QTreeWidget>

struct TreeViewItem {
    String Label;
    Any Data;
    int PictureIndex = 0; // from 1, 0: none
    int SelectedPictureIndex = 0;
};

// Items are known by handles: 1, 2, 3 … in the order of insertion, never reused; 0 is no item.
class TreeView : public QTreeWidget, public Control {
    Q_OBJECT

public:
    enum Which { RootTreeItem, ChildTreeItem, NextTreeItem, ParentTreeItem, CurrentTreeItem };

    TreeView(QWidget* parent, const QStringList& pictures, const QRect& place);
    ~TreeView() override;
    using Control::window;

    long InsertItemLast(long parent, const TreeViewItem& item); // a copy; parent 0: top level
    long DeleteItem(long handle);                               // with its branch
    long FindItem(Which which, long handle) const;              // -1: none
    long GetItem(long handle, TreeViewItem& item) const;        // -1: no such item, `item` keeps its values
    long SetItem(long handle, const TreeViewItem& item);
    long SelectItem(long handle); // `selectionchanged` ends before the call returns
    long ExpandItem(long handle);
    long ExpandAll(long handle);
    long CollapseItem(long handle);
    bool isExpanded(long handle) const;

    void reveal(long handle);          // scrolls and expands until it shows
    QRect itemRect(long handle) const; // in pixels of the viewport

    Event<long> clicked; // before the selection changes
    Event<long> doubleclicked;
    Event<long> rightclicked;           // or the menu key; selects nothing by itself; 0: on empty space
    Event<long, long> selectionchanged; // old, new
    Event<long> itemexpanded;
    Event<Control*, long> dragwithin; // source, item below the pointer
    Event<Control*, long> dragdrop;

protected:
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    QItemSelectionModel::SelectionFlags selectionCommand(const QModelIndex& index, const QEvent* event) const override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    QTreeWidgetItem* item(long handle) const;
    long handleOf(const QTreeWidgetItem* item) const; // 0 for none
    long handleAt(const QPoint& position) const;
    void show(QTreeWidgetItem& item, bool selected);

    QStringList pictures;
    QHash<long, QTreeWidgetItem*> items;
    QHash<long, TreeViewItem> contents;
    long last = 0;
    long hovered = 0; // while something is dragged
};

/*
 * Gives scripts a tree whose items are known by number instead of pointer. Each item carries its
 * handle as data, `items` leads back from handle to item, and `contents` keeps the label and
 * picture numbers that `show` draws from; an item must enter and leave both maps together. Handle
 * 0 stands for no item, or for the root where a parent is meant, and -1 reports failure. A change
 * of the current item runs scripts, which may delete items, so DeleteItem looks its handle up
 * again afterwards.
 */
#include "runtime/window/treeview.h"

#include "runtime/look/pictures.h"

#include <QHeaderView>
#include <QMouseEvent>

namespace {
constexpr int handleRole = Qt::UserRole;
} // namespace

TreeView::TreeView(QWidget* parent, const QStringList& pictures, const QRect& place)
    : QTreeWidget(parent), Control(this, parent, place), pictures(pictures) {
    declare("clicked", clicked);
    declare("doubleclicked", doubleclicked);
    declare("rightclicked", rightclicked);
    declare("selectionchanged", selectionchanged);
    declare("itemexpanded", itemexpanded);
    setHeaderHidden(true);
    setColumnCount(1);
    setEditTriggers(NoEditTriggers);
    setExpandsOnDoubleClick(true);
    // The column grows with its widest label, so long ones can be scrolled to; a stretched last
    // section would be held to the width of the view.
    header()->setSectionResizeMode(QHeaderView::ResizeToContents);
    header()->setStretchLastSection(false);
    setAcceptDrops(true);
    viewport()->setAttribute(Qt::WA_Hover); // the item under the mouse is marked
    connect(this, &QTreeWidget::currentItemChanged, this, [this](QTreeWidgetItem* now, QTreeWidgetItem* before) {
        if (before)
            show(*before, false);
        if (now)
            show(*now, true);
        fire(selectionchanged, handleOf(before), handleOf(now));
    });
    connect(this, &QTreeWidget::itemExpanded, this,
            [this](QTreeWidgetItem* item) { fire(itemexpanded, handleOf(item)); });
}

// The base class deletes its items after `contents` is gone, and a signal about the current one
// could then still reach `show`.
TreeView::~TreeView() { blockSignals(true); }

QTreeWidgetItem* TreeView::item(long handle) const { return items.value(handle); }

long TreeView::handleOf(const QTreeWidgetItem* item) const {
    return item ? static_cast<long>(item->data(0, handleRole).toLongLong()) : 0;
}

long TreeView::handleAt(const QPoint& position) const { return handleOf(itemAt(position)); }

void TreeView::show(QTreeWidgetItem& item, bool selected) {
    const TreeViewItem& content = contents[handleOf(&item)];
    // Pictures count from 1, and 0 as the selected picture means the usual one: with 3 and 0 a
    // selected item shows pictures[2]. A number out of range finds an empty name.
    const int picture = selected && content.SelectedPictureIndex ? content.SelectedPictureIndex : content.PictureIndex;
    item.setText(0, content.Label.text());
    item.setIcon(0, QIcon(Pictures::find(pictures.value(picture - 1))));
}

long TreeView::InsertItemLast(long parent, const TreeViewItem& content) {
    if (parent != 0 && !item(parent))
        return -1;
    auto* inserted = new QTreeWidgetItem;
    const long handle = ++last;
    // Registered and drawn before it joins the tree, so a signal raised by joining finds handle
    // and content.
    inserted->setData(0, handleRole, QVariant::fromValue<qlonglong>(handle));
    items.insert(handle, inserted);
    contents.insert(handle, content);
    show(*inserted, false);
    if (parent == 0)
        addTopLevelItem(inserted);
    else
        item(parent)->addChild(inserted);
    return handle;
}

long TreeView::DeleteItem(long handle) {
    QTreeWidgetItem* doomed = item(handle);
    if (!doomed)
        return -1;
    bool selected = false;
    // Walks up from the current item, so a highlight deep inside the branch counts too.
    for (const QTreeWidgetItem* up = currentItem(); up; up = up->parent())
        selected |= up == doomed;
    if (selected) {
        // The highlight moves while both items still have their content for the event. Of A, B and
        // C under P, deleting B selects C and deleting C selects B; an only child gives way to P,
        // and an only top item to 0, that is, to no current item.
        long next = FindItem(NextTreeItem, handle);
        if (next < 0) {
            const QTreeWidgetItem* above = doomed->parent() ? doomed->parent() : invisibleRootItem();
            const int position = above->indexOfChild(doomed);
            next = handleOf(position > 0 ? above->child(position - 1) : doomed->parent());
        }
        setCurrentItem(item(next));
    }
    if (!item(handle)) // a script was quicker
        return 1;
    // The list grows while it is walked, hence an index and no iterator. Descendants must leave
    // both maps here, because Qt deletes them along with their parent.
    QList<QTreeWidgetItem*> branch{doomed};
    for (qsizetype i = 0; i < branch.size(); ++i) {
        for (int child = 0; child < branch[i]->childCount(); ++child)
            branch.append(branch[i]->child(child));
        items.remove(handleOf(branch[i]));
        contents.remove(handleOf(branch[i]));
    }
    delete doomed;
    return 1;
}

long TreeView::FindItem(Which which, long handle) const {
    const QTreeWidgetItem* from = item(handle);
    const QTreeWidgetItem* found = nullptr;
    switch (which) {
    case RootTreeItem:
        found = topLevelItem(0);
        break;
    case ChildTreeItem:
        found = handle == 0 ? topLevelItem(0) : from ? from->child(0) : nullptr;
        break;
    case NextTreeItem:
        if (from) {
            // Items of the top level have no parent(); their siblings hang on the invisible root.
            // Past the last sibling child() gives null, and so the answer is -1.
            const QTreeWidgetItem* above = from->parent() ? from->parent() : invisibleRootItem();
            found = above->child(above->indexOfChild(const_cast<QTreeWidgetItem*>(from)) + 1);
        }
        break;
    case ParentTreeItem:
        found = from ? from->parent() : nullptr;
        break;
    case CurrentTreeItem:
        found = currentItem();
        break;
    }
    return found ? handleOf(found) : -1;
}

long TreeView::GetItem(long handle, TreeViewItem& item) const {
    const auto found = contents.find(handle);
    // An unknown handle leaves `item` as the caller filled it.
    if (found == contents.end())
        return -1;
    item = *found;
    return 1;
}

long TreeView::SetItem(long handle, const TreeViewItem& content) {
    QTreeWidgetItem* changed = item(handle);
    if (!changed)
        return -1;
    contents[handle] = content;
    show(*changed, changed == currentItem());
    return 1;
}

long TreeView::SelectItem(long handle) {
    QTreeWidgetItem* selected = item(handle);
    if (!selected)
        return -1;
    // Raises selectionchanged through Qt's signal, but not if the item is current already.
    setCurrentItem(selected);
    scrollToItem(selected);
    return 1;
}

long TreeView::ExpandItem(long handle) {
    QTreeWidgetItem* found = item(handle);
    if (!found)
        return -1;
    found->setExpanded(true);
    return 1;
}

long TreeView::ExpandAll(long handle) {
    QTreeWidgetItem* found = item(handle);
    if (!found)
        return -1;
    expandRecursively(indexFromItem(found));
    return 1;
}

long TreeView::CollapseItem(long handle) {
    QTreeWidgetItem* found = item(handle);
    if (!found)
        return -1;
    found->setExpanded(false);
    return 1;
}

bool TreeView::isExpanded(long handle) const { return item(handle) && item(handle)->isExpanded(); }

void TreeView::reveal(long handle) {
    if (item(handle))
        scrollToItem(item(handle));
}

QRect TreeView::itemRect(long handle) const { return item(handle) ? visualItemRect(item(handle)) : QRect(); }

void TreeView::resizeEvent(QResizeEvent* event) {
    QTreeWidget::resizeEvent(event);
    header()->setMinimumSectionSize(viewport()->width()); // the selection reaches across
}

void TreeView::mousePressEvent(QMouseEvent* event) {
    const long handle = handleAt(event->position().toPoint());
    if (event->button() == Qt::RightButton) {
        // This press does not reach Qt, so the highlight stays where it is. The script learns the
        // item by its handle, 0 for empty space.
        setFocus(Qt::MouseFocusReason);
        fire(rightclicked, handle);
        return;
    }
    // Raised before Qt moves the highlight: the script still finds the former current item.
    if (event->button() == Qt::LeftButton)
        fire(clicked, handle);
    QTreeWidget::mousePressEvent(event);
}

// Empty space takes the highlight from nobody.
QItemSelectionModel::SelectionFlags TreeView::selectionCommand(const QModelIndex& index, const QEvent* event) const {
    return index.isValid() ? QTreeWidget::selectionCommand(index, event) : QItemSelectionModel::NoUpdate;
}

void TreeView::mouseDoubleClickEvent(QMouseEvent* event) {
    QTreeWidget::mouseDoubleClickEvent(event);
    if (event->button() == Qt::LeftButton)
        fire(doubleclicked, handleAt(event->position().toPoint()));
}

// The mouse has raised it already.
void TreeView::contextMenuEvent(QContextMenuEvent* event) {
    if (event->reason() == QContextMenuEvent::Keyboard)
        fire(rightclicked, handleOf(currentItem()));
}

void TreeView::dragEnterEvent(QDragEnterEvent* event) {
    // Forgets the last drag, so its last item raises dragwithin again when it is the first one
    // reached now.
    hovered = 0;
    event->setAccepted(dragged() != nullptr);
}

void TreeView::dragMoveEvent(QDragMoveEvent* event) {
    const long handle = handleAt(event->position().toPoint());
    event->setAccepted(dragged() != nullptr);
    // Moves come in quick succession, the event only when the item changes: 3, 3, 5 and empty
    // space give 3, 5 and 0.
    if (dragged() && handle != hovered) {
        hovered = handle;
        fire(dragwithin, dragged(), handle);
    }
}

void TreeView::dropEvent(QDropEvent* event) {
    const long handle = handleAt(event->position().toPoint());
    // Qt's own drop handling is not called, so the tree changes only if a script does it. A drop
    // on empty space is accepted but raises nothing.
    event->accept();
    if (dragged() && handle > 0)
        fire(dragdrop, dragged(), handle);
}

/*
 * Offers a combo box to scripts with items numbered from 1, so Qt's index -1 for no selection
 * becomes 0. `known` ties the two events together: picking an item notes the shown text there
 * before `selectionchanged`, and leaving the field raises `modified` only if the text differs from
 * it. SelectItem and Text note it as well, so what a script sets doesn't pass for typing.
 */
#include "runtime/window/dropdownlistbox.h"

#include "runtime/values/gbk.h"

DropDownListBox::DropDownListBox(QWidget* parent, const QStringList& items, const QRect& place)
    : QComboBox(parent), Control(this, parent, place) {
    declare("selectionchanged", selectionchanged);
    declare("modified", modified);
    setInsertPolicy(NoInsert);
    setMaxVisibleItems(14);
    setFocusPolicy(Qt::StrongFocus); // the wheel over it is meant for the window
    for (const QString& item : items)
        AddItem(item);
    // Qt sends `activated` for the user's choice, not for setCurrentIndex, so selecting by script
    // stays silent.
    connect(this, &QComboBox::activated, this, [this](int index) {
        known = currentText();
        fire(selectionchanged, static_cast<long>(index + 1));
    });
}

long DropDownListBox::AddItem(const String& text) {
    int position = count();
    // Goes up from the end, so an equal text lands behind those already there. With A and C in a
    // sorted list, B passes C, stops behind A at position 1 and is number 2.
    while (sorted && position > 0 && Gbk::compare(text.text(), itemText(position - 1)) < 0)
        --position;
    const int selected = currentIndex();
    insertItem(position, text.text());
    // Qt selects the first item put into an empty list by itself; this takes that back.
    if (selected < 0)
        setCurrentIndex(-1);
    return position + 1;
}

void DropDownListBox::Reset() {
    clear();
    setCurrentIndex(-1);
}

long DropDownListBox::TotalItems() const { return count(); }

long DropDownListBox::FindItem(const String& text, long after) const {
    for (int i = 0; i < count(); ++i) {
        // `after` is a number from 1 and so already the index of the next item. Of three items,
        // after 2 come the indexes 2, 0, 1: the search wraps round and tries item 2 last. An empty
        // list never gets to the division.
        const int index = static_cast<int>((after + i) % count());
        if (itemText(index).startsWith(text.text(), Qt::CaseInsensitive))
            return index + 1;
    }
    return -1;
}

long DropDownListBox::SelectItem(long index) {
    if (index < 0 || index > count())
        return -1;
    setCurrentIndex(static_cast<int>(index) - 1);
    known = currentText();
    return index;
}

long DropDownListBox::SelectItem(const String& text, long after) {
    const long found = FindItem(text, after);
    return found > 0 ? SelectItem(found) : 0;
}

long DropDownListBox::Selected() const { return currentIndex() + 1; }
String DropDownListBox::Text() const { return currentText(); }

void DropDownListBox::Text(const String& text) {
    // Without an exact match this is -1 and clears the selection; an editable list shows the text
    // all the same.
    setCurrentIndex(findText(text.text(), Qt::MatchExactly | Qt::MatchCaseSensitive));
    if (isEditable())
        setEditText(text.text());
    known = currentText();
}

String DropDownListBox::Text(long index) const { return itemText(static_cast<int>(index) - 1); }

void DropDownListBox::Sorted(bool sorted) {
    this->sorted = sorted;
    if (!sorted)
        return;
    QStringList items;
    for (int i = 0; i < count(); ++i)
        items.append(itemText(i));
    // Kept as text, since sorting changes the numbers; AddItem then puts each item in its place.
    const QString selected = currentText();
    clear();
    for (const QString& item : items)
        AddItem(item);
    setCurrentIndex(findText(selected, Qt::MatchExactly | Qt::MatchCaseSensitive));
}

void DropDownListBox::AllowEdit(bool allowed) {
    const int selected = currentIndex();
    setEditable(allowed);
    setCurrentIndex(selected);
    // Qt gives an editable box a completer, which would turn typed text into an item.
    if (allowed)
        setCompleter(nullptr);
}

void DropDownListBox::wheelEvent(QWheelEvent* event) {
    if (hasFocus())
        QComboBox::wheelEvent(event);
    else
        event->ignore();
}

void DropDownListBox::left() {
    if (!isEditable() || known == currentText())
        return;
    // Noted before the script runs: if that moves the focus, the same text isn't told twice.
    known = currentText();
    fire(modified);
}

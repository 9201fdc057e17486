#pragma once

#include "runtime/window/control.h"

#include <QComboBox>

// A list to choose from. Nothing is selected at first. Items count from 1.
class DropDownListBox : public QComboBox, public Control {
    Q_OBJECT

public:
    DropDownListBox(QWidget* parent, const QStringList& items, const QRect& place);
    using Control::window;

    long AddItem(const String& text); // the item's number
    void Reset();
    long TotalItems() const;
    long FindItem(const String& text, long after = 0) const; // begins with it, any letter case; -1: none
    long SelectItem(long index);                             // 0: none; raises no event
    long SelectItem(const String& text, long after = 0);
    long Selected() const; // 0: none
    String Text() const;   // what is shown
    void Text(const String& text);
    String Text(long index) const;
    void Sorted(bool sorted);
    void AllowEdit(bool allowed); // the text may be none of the items

    Event<long> selectionchanged; // by the user only
    Event<> modified;             // typed text, on leaving

protected:
    void wheelEvent(QWheelEvent* event) override;
    void left() override;

private:
    bool sorted = false;
    QString known; // when the text was last set or told
};

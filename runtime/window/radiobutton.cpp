/*
 * Keeps one radio button checked per group, where a group is formed by the geometry of the group
 * boxes and not by parentage. Checking a button, by the user or a script, unchecks the rest of its
 * group, but only a click raises `clicked`.
 */
#include "runtime/window/radiobutton.h"

#include "runtime/window/groupbox.h"

#include <QKeyEvent>

RadioButton::RadioButton(QWidget* parent, const String& text, const QRect& place)
    : QRadioButton(text.text(), parent), Control(this, parent, place) {
    declare("clicked", clicked);
    // Qt's own exclusion would span all buttons of the parent, across the boxes.
    setAutoExclusive(false);
    connect(this, &QRadioButton::toggled, this, [this](bool checked) {
        // Unchecking the others raises this signal again with false, which ends here.
        if (checked)
            for (RadioButton* other : group())
                if (other != this)
                    other->setChecked(false);
    });
    connect(this, &QRadioButton::clicked, this, [this] { fire(clicked); });
}

String RadioButton::Text() const { return text(); }
void RadioButton::Text(const String& text) { setText(text.text()); }
bool RadioButton::Checked() const { return isChecked(); }
void RadioButton::Checked(bool checked) { setChecked(checked); }

// A click on a checked button leaves it checked.
void RadioButton::nextCheckState() { setChecked(true); }

void RadioButton::keyPressEvent(QKeyEvent* event) {
    const bool back = event->key() == Qt::Key_Up || event->key() == Qt::Key_Left;
    const bool on = event->key() == Qt::Key_Down || event->key() == Qt::Key_Right;
    auto others = group();
    erase_if(others, [](const RadioButton* other) { return !other->isVisible() || !other->isEnabled(); });
    if ((!back && !on) || others.size() < 2)
        return QRadioButton::keyPressEvent(event);
    const auto position = others.indexOf(this);
    // Adding size - 1 steps back without going negative: of three buttons, the first leads to (0 +
    // 2) % 3 = 2, the last. `click` then checks the button and raises its event.
    RadioButton* next = others[(position + (on ? 1 : others.size() - 1)) % others.size()];
    next->SetFocus();
    next->click();
}

// A button belongs to the smallest box that holds its centre; those in no box get null and form
// one group.
QList<RadioButton*> RadioButton::group() const {
    const auto boxes = parentWidget()->findChildren<GroupBox*>(Qt::FindDirectChildrenOnly);
    const auto boxOf = [&](const RadioButton* button) {
        const GroupBox* innermost = nullptr;
        for (const GroupBox* box : boxes)
            if (box->geometry().contains(button->geometry().center()) &&
                (!innermost || innermost->geometry().contains(box->geometry())))
                innermost = box;
        return innermost;
    };
    QList<RadioButton*> found;
    for (auto* button : parentWidget()->findChildren<RadioButton*>(Qt::FindDirectChildrenOnly))
        if (boxOf(button) == boxOf(this))
            found.append(button);
    return found;
}

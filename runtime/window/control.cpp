/*
 * Carries out what scripts ask of a control as calls on the one QWidget that it was built with.
 * The rectangle in layout units stays in `place`; pixels are computed from it on each change and
 * not read back, so rounding doesn't add up. WindowLife knows the control from constructor to
 * destructor, and `moveInto` signs it off and on again around the change of parent.
 */
#include "runtime/window/control.h"

#include "runtime/look/look.h"
#include "runtime/window/hooks.h"
#include "runtime/window/script.h"
#include "runtime/window/windowlife.h"

#include <QComboBox>
#include <QDrag>
#include <QLineEdit>
#include <QMimeData>

// A derived class names its Qt widget before Control among its bases, as DropDownListBox does: the
// body already calls into `self`.
Control::Control(QWidget* self, QWidget* parent, const QRect& place) : ScriptObject(self), self(self), place(place) {
    declare("getfocus", getfocus);
    declare("losefocus", losefocus);
    declare("keydown", keydown);
    self->setGeometry(Units::toPixels(place));
    WindowLife::add(*this, parent);
}

Control::~Control() { WindowLife::remove(*this); }

Window* Control::window() const { return WindowLife::windowOf(self); }

QString Control::ClassName() const {
    return memberName.isEmpty() ? QString::fromUtf8(self->metaObject()->className()) : memberName;
}

void Control::name(const QString& name) {
    memberName = name;
    self->setObjectName(name);
}

void Control::Move(int x, int y) {
    place.moveTo(x, y);
    self->setGeometry(Units::toPixels(place));
    WindowLife::tabOrderChanged(window());
}

void Control::Resize(int width, int height) {
    place.setSize({width, height});
    self->setGeometry(Units::toPixels(place));
}

bool Control::Visible() const { return !self->isHidden(); }
void Control::Visible(bool visible) { self->setVisible(visible); }

// Asks only about the control's own state: in a disabled window it still answers true unless it
// was disabled itself.
bool Control::Enabled() const { return self->isEnabledTo(self->parentWidget()); }
void Control::Enabled(bool enabled) { self->setEnabled(enabled); }

void Control::SetFocus() {
    self->setFocus(Qt::OtherFocusReason);
    auto* field = qobject_cast<QLineEdit*>(self->focusProxy() ? self->focusProxy() : self);
    // Null for a list that can't be edited, so nothing gets selected.
    if (const auto* const list = qobject_cast<QComboBox*>(self))
        field = list->lineEdit();
    if (field)
        field->selectAll();
}

void Control::TabOrder(int order) {
    tabOrder = order;
    WindowLife::tabOrderChanged(window());
}

void Control::BringToTop() { self->raise(); }

void Control::moveInto(Window& window) {
    if (self->parentWidget() == &window)
        return;
    WindowLife::remove(*this);
    self->setParent(&window);
    WindowLife::add(*this, &window);
}

void Control::TextColor(const QColor& color) {
    QPalette palette = self->palette();
    palette.setColor(self->foregroundRole(), color);
    self->setPalette(palette);
}

void Control::BackColor(const QColor& color) {
    QPalette palette = self->palette();
    palette.setColor(self->backgroundRole(), color);
    self->setPalette(palette);
    self->setAutoFillBackground(color.alpha() > 0);
}

void Control::Font(const QString& family, int points, bool bold) { self->setFont(Look::font(family, points, bold)); }

namespace {
Control* dragSource = nullptr;
} // namespace

Control* Control::dragged() { return dragSource; }

void Control::Drag() {
    if (dragSource)
        return;
    dragSource = this;
    if (Hooks::drag) {
        Hooks::drag();
    } else {
        // Blocks until the drop. The data is empty because the target asks `dragged` for the
        // control, which is why `dragSource` is cleared only afterwards.
        auto* drag = new QDrag(self);
        drag->setMimeData(new QMimeData);
        drag->exec(Qt::MoveAction);
    }
    dragSource = nullptr;
}

void Control::enter(const std::function<void()>& script) {
    // A control without a window still runs its scripts; only a closed window keeps them from
    // running.
    if (const Window* owner = window(); !owner || !owner->isClosed())
        Script::run(script);
}

Control* controlOf(QObject* widget) {
    // Starts with the widget itself, so the line edit inside a DropDownListBox leads to that list.
    for (; widget; widget = widget->parent())
        if (auto* control = dynamic_cast<Control*>(widget))
            return control;
    return nullptr;
}

/*
 * Shows a one-row DataWindow as a panel whose `button_` objects can be pressed by mouse or
 * keyboard. Clicks pass through `press` and keys through keyPressEvent; both end in
 * `buttonpressed` with the button's name. `walked` is an index into what buttons() returns at that
 * moment, so it means another button once one before it is shown or hidden. `hasLeftFields`
 * records that Tab went past the last field, and painting and key handling both ask isWalked(),
 * which joins it with the focus.
 */
#include "groundwork/grids/datawin_control.h"

#include "runtime/look/look.h"

#include <QKeyEvent>
#include <QPainter>

datawin_control::datawin_control(QWidget* parent, const QString& dataObject, const QRect& place)
    : u_dw(parent, "", place) {
    declare("buttonpressed", buttonpressed);
    declare("postmodify_user", postmodify_user);
    Border(false);
    const auto press = [this](long, long, long, const DwObject& object) {
        const bool isButton = object.name.startsWith("button_", Qt::CaseInsensitive);
        if (isButton) {
            AcceptText(); // of the panel's own fields
            buttonpressed(object.name);
        }
        return isButton;
    };
    clicked += [this, press](long x, long y, long row, const DwObject& object) {
        if (!press(x, y, row, object) && object.type == "column") // perhaps one that a script has just shown
            SetFocus();
    };
    doubleclicked += press; // quick clicks all count
    mousemove += [this] { viewport()->update(); };
    // Makes Qt repaint when the mouse enters or leaves, so the highlight also goes out when no
    // further mousemove comes.
    viewport()->setAttribute(Qt::WA_Hover);
    datawin_control::setDataObject(dataObject);
}

void datawin_control::setDataObject(const QString& name) {
    u_dw::setDataObject(name);
    changeLayout().detail.color.value = "rgb(255,255,255)";
    // Painting and lastField() ask for row 1, so the panel needs one; an object that brings its
    // own rows keeps them.
    if (definition() && RowCount() == 0)
        InsertRow(0);
    walked = 0;
    // A click on a button leaves the focus where the user works.
    const bool hasFields =
        std::ranges::any_of(std::as_const(*this).layout().objects, [](const auto& object) { return object.tab > 0; });
    setFocusPolicy(hasFields ? Qt::StrongFocus : Qt::TabFocus);
}

QStringList datawin_control::buttons() const {
    QStringList names;
    for (const LayoutObject& object : layout().objects)
        if (object.name.startsWith("button_", Qt::CaseInsensitive) && object.isShown())
            names << object.name;
    return names;
}

int datawin_control::lastField() const {
    // The highest tab order decides, not the position: of tabs 10, 30 and 20 the second is the
    // last field.
    const LayoutObject* last = nullptr;
    for (const LayoutObject& object : layout().objects)
        if (object.kind == LayoutObject::Column && object.isShown() && isEnterable(1, object.column) &&
            (!last || object.tab > last->tab))
            last = &object;
    return last ? last->column : 0;
}

bool datawin_control::isWalked() const { return hasFocus() && (hasLeftFields || lastField() == 0); }

void datawin_control::paintEvent(QPaintEvent* event) {
    u_dw::paintEvent(event);
    QPainter painter(viewport());
    painter.setPen(Look::line);
    painter.drawLine(viewport()->rect().bottomLeft(), viewport()->rect().bottomRight());
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setCompositionMode(QPainter::CompositionMode_Multiply); // the words stay as dark as they are
    const QStringList names = buttons();
    const QPoint mouse = viewport()->mapFromGlobal(QCursor::pos());
    for (const QString& name : names) {
        const QRectF place = QRectF(cellRect(1, name)).adjusted(0.5, 0.5, -0.5, -0.5);
        const bool isHovered = viewport()->underMouse() && place.contains(mouse);
        // value() gives an empty string for an index past the end, so with fewer buttons than
        // before nothing is outlined until a key clamps `walked`.
        const bool isCurrent = isWalked() && name == names.value(walked);
        painter.setPen(isCurrent ? QPen(Look::accent) : QPen(Qt::NoPen));
        painter.setBrush(isHovered ? Look::selection.lighter(106) : QBrush(Qt::NoBrush));
        if (isHovered || isCurrent)
            painter.drawRoundedRect(place, 4, 4);
    }
}

void datawin_control::focusOutEvent(QFocusEvent* event) {
    hasLeftFields = false;
    u_dw::focusOutEvent(event);
}

void datawin_control::keyPressEvent(QKeyEvent* event) {
    const QStringList names = buttons();
    const int key = event->key();
    if (!isWalked() || names.isEmpty()) {
        // Tab on the last field is kept here and starts the walk; any other key clears the flag
        // and goes on to u_dw.
        hasLeftFields = key == Qt::Key_Tab && !names.isEmpty() && GetColumn() == lastField();
        return hasLeftFields ? viewport()->update() : u_dw::keyPressEvent(event);
    }
    // Back to the fields, if Tab came from them. A panel without fields never sets the flag, so
    // there Backtab goes on to u_dw.
    if (key == Qt::Key_Backtab && std::exchange(hasLeftFields, false))
        return viewport()->update();
    const int step = key == Qt::Key_Right || key == Qt::Key_Down ? 1
                     : key == Qt::Key_Left || key == Qt::Key_Up  ? -1
                                                                 : 0;
    if (step == 0 && key != Qt::Key_Return && key != Qt::Key_Enter && key != Qt::Key_Space)
        return u_dw::keyPressEvent(event);
    // The names aren't empty here, so the range is valid: with three buttons, Right on index 2
    // gives 3 and stays at 2.
    walked = std::clamp(walked + step, 0, int(names.size()) - 1);
    viewport()->update();
    if (step == 0)
        fire(buttonpressed, String(names[walked]));
}

/*
 * Paints the controls itself where it wants them different and leaves everything else to Qt's
 * fusion style. The three draw functions pick the elements, and the small painters above them turn
 * the state bits of the option into colours from Look. A scroll bar's parts are calculated in
 * subControlRect, which its painting asks as well, so what is seen and what the mouse hits agree.
 * A case that ends with break still reaches the base class; one that returns has finished the
 * element.
 */
#include "runtime/look/style.h"

#include "runtime/look/field.h"

#include <QPainter>
#include <QStyleFactory>
#include <QStyleOption>

namespace {
// A colour between two, `part` of 255 of the second.
QColor mix(const QColor& a, const QColor& b, int part) {
    // Part 0 gives a, 255 gives b. The red of line and faint with part 60: 213 + (107 - 213) * 60
    // / 255 = 189. A part outside 0 to 255 could leave the range of a colour.
    const auto between = [part](int x, int y) { return x + (y - x) * part / 255; };
    return {between(a.red(), b.red()), between(a.green(), b.green()), between(a.blue(), b.blue())};
}

void box(QPainter& painter, const QRectF& place, const QColor& fill, const QColor& border, qreal radius) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(border);
    painter.setBrush(fill);
    // A pen of width 1 lies half on either side of its path. Without the shift by half a pixel the
    // smoothed border would spread over two rows of pixels and look blurred.
    painter.drawRoundedRect(place.adjusted(0.5, 0.5, -0.5, -0.5), radius, radius);
    painter.restore();
}

void chevronDown(QPainter& painter, const QPointF& middle, const QColor& color) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(color, 1.3, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.drawPolyline(QPolygonF{middle + QPointF(-3.5, -2), middle + QPointF(0, 1.5), middle + QPointF(3.5, -2)});
    painter.restore();
}

void button(QPainter& painter, const QStyleOption& option) {
    const auto* details = qstyleoption_cast<const QStyleOptionButton*>(&option);
    // An option that is no button option gives null here and is painted as an ordinary button.
    const bool isDefault = details && details->features & QStyleOptionButton::DefaultButton;
    const auto state = option.state;
    QColor fill = Look::paper, border = mix(Look::line, Look::faint, 60);
    if (!(state & QStyle::State_Enabled)) {
        fill = Look::window;
        border = Look::line;
    } else {
        if (isDefault)
            fill = Look::accent;
        // Pressed or checked comes before the mouse, which is usually over a pressed button, too.
        // The default button is mixed with other colours than the rest, since accent mixed into
        // its accent ground would change nothing.
        if (state & (QStyle::State_Sunken | QStyle::State_On))
            fill = mix(fill, isDefault ? Look::text : Look::accent, 60);
        else if (state & QStyle::State_MouseOver)
            fill = mix(fill, isDefault ? Look::paper : Look::accent, 20);
        if (isDefault || state & QStyle::State_HasFocus)
            border = Look::accent;
    }
    box(painter, option.rect, fill, border, 4);
    // A second ring, one pixel further in, shows the focus. On the default button it is white,
    // because the border there has the accent colour with or without focus.
    if (state & QStyle::State_Enabled && state & QStyle::State_HasFocus)
        box(painter, option.rect.adjusted(1, 1, -1, -1), Qt::transparent, isDefault ? Look::paper : Look::accent, 3);
}

// A field that takes no input is drawn flat and shows no focus, even when the option has that
// state.
void field(QPainter& painter, const QStyleOption& option, bool isReadOnly) {
    if (isReadOnly || !(option.state & QStyle::State_Enabled))
        return Look::flatField(painter, option.rect);
    Look::field(painter, option.rect, option.palette.color(QPalette::Base),
                option.state & QStyle::State_HasFocus ? Look::accent : Look::fieldEdge);
}

void checkMark(QPainter& painter, const QStyleOption& option, bool isRound) {
    const bool isOn = option.state & QStyle::State_On;
    const bool isEnabled = option.state & QStyle::State_Enabled;
    // Border and filling share this ink when the mark is set, so a disabled mark stays visible as
    // a grey one.
    const QColor ink = isEnabled ? Look::accent : mix(Look::line, Look::faint, 60);
    QColor border = isOn || option.state & QStyle::State_HasFocus ? ink : mix(Look::line, Look::faint, 120);
    const QRectF place = QRectF(option.rect).adjusted(0.5, 0.5, -0.5, -0.5);

    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(border);
    painter.setBrush(isOn ? ink : isEnabled ? Look::paper : Look::window);
    // Half the width makes the rounded square a circle: an indicator of 14 pixels leaves 13 here,
    // and a radius of 6.5.
    const qreal radius = isRound ? place.width() / 2 : 3;
    painter.drawRoundedRect(place, radius, radius);
    if (isOn && isRound) {
        painter.setPen(Qt::NoPen);
        painter.setBrush(Look::paper);
        painter.drawEllipse(place.center(), 2.5, 2.5);
    } else if (isOn) {
        // The points of the tick are fixed distances from the middle, made for the 14 pixels that
        // pixelMetric returns; another size there needs other distances here.
        const QPointF middle = place.center();
        painter.setPen(QPen(Look::paper, 1.7, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
        painter.drawPolyline(
            QPolygonF{middle + QPointF(-3.2, 0.2), middle + QPointF(-0.9, 2.6), middle + QPointF(3.4, -2.4)});
    }
    painter.restore();
}

// A document's tab: the one in front is marked by a line of the accent colour.
void tab(QPainter& painter, const QStyleOption& option) {
    const bool isFront = option.state & QStyle::State_Selected;
    painter.fillRect(option.rect, isFront ? Look::paper : Look::window);
    // right() of a QRect is its last column of pixels, so the parting line lies inside the tab. It
    // stops 6 pixels short of both ends.
    painter.fillRect(option.rect.right(), option.rect.top() + 6, 1, option.rect.height() - 12, Look::line);
    if (isFront)
        painter.fillRect(option.rect.left(), option.rect.top(), option.rect.width(), 2, Look::accent);
}

void cross(QPainter& painter, const QStyleOption& option) {
    const QPointF middle = QRectF(option.rect).center();
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(option.state & QStyle::State_MouseOver ? Look::danger : Look::faint, 1.4));
    painter.drawLine(middle + QPointF(-3.5, -3.5), middle + QPointF(3.5, 3.5));
    painter.drawLine(middle + QPointF(-3.5, 3.5), middle + QPointF(3.5, -3.5));
    painter.restore();
}
} // namespace

// Shares the box with buttons and frames, so that fields drawn elsewhere get the same corners as
// those drawn by the style.
void Look::field(QPainter& painter, const QRectF& place, const QColor& paper, const QColor& edge) {
    box(painter, place, paper, edge, 3);
}

// The proxy takes ownership of the fusion style and deletes it.
Style::Style() : QProxyStyle(QStyleFactory::create("fusion")) {}

void Style::drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                          const QWidget* widget) const {
    switch (element) {
    case PE_PanelButtonCommand:
        return button(*painter, *option);
    case PE_PanelLineEdit: {
        const auto* frame = qstyleoption_cast<const QStyleOptionFrame*>(option);
        // A line edit without a frame has the line width 0 and is left to the base class.
        if (frame && frame->lineWidth > 0)
            return field(*painter, *option, option->state & State_ReadOnly);
        break;
    }
    // Nothing to draw: the panel above has already painted the border together with the ground.
    case PE_FrameLineEdit:
        return;
    case PE_Frame:
        return box(*painter, option->rect, Qt::transparent, option->state & State_HasFocus ? Look::accent : Look::line,
                   3);
    case PE_IndicatorCheckBox:
        return checkMark(*painter, *option, false);
    case PE_IndicatorRadioButton:
        return checkMark(*painter, *option, true);
    case PE_IndicatorTabClose:
        return cross(*painter, *option);
    case PE_PanelItemViewItem:
        // Painted before the base class draws the item, so its content comes on top. A selected
        // item keeps the ground of the selection.
        if (option->state & State_MouseOver && !(option->state & State_Selected))
            painter->fillRect(option->rect, Look::flat);
        break;
    case PE_PanelScrollAreaCorner:
        return painter->fillRect(option->rect, Look::window);
    case PE_FrameFocusRect: // borders and marks take the accent colour instead
        return;
    default:
        break;
    }
    QProxyStyle::drawPrimitive(element, option, painter, widget);
}

void Style::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                        const QWidget* widget) const {
    if (element == CE_TabBarTabShape)
        return tab(*painter, *option);
    // The menu bar shows that it takes the keys, also while none of its menus is open.
    const auto* entry = qstyleoption_cast<const QStyleOptionMenuItem*>(option);
    // Fusion marks an entry of the menu bar as open when it is both selected and sunken. The
    // option is const, so a copy gets the second state.
    if (element == CE_MenuBarItem && entry && entry->state & State_Selected && widget && widget->hasFocus()) {
        QStyleOptionMenuItem marked = *entry;
        marked.state |= State_Sunken;
        return QProxyStyle::drawControl(element, &marked, painter, widget);
    }
    const auto* label = qstyleoption_cast<const QStyleOptionButton*>(option);
    // button() fills an enabled default button with the accent colour, on which the usual dark
    // text reads badly, so a copy of the option carries white. A disabled one has a light ground
    // and keeps its grey text.
    if (element == CE_PushButtonLabel && label && label->features & QStyleOptionButton::DefaultButton &&
        label->state & State_Enabled) {
        QStyleOptionButton onAccent = *label;
        onAccent.palette.setColor(QPalette::ButtonText, Look::paper);
        return QProxyStyle::drawControl(element, &onAccent, painter, widget);
    }
    QProxyStyle::drawControl(element, option, painter, widget);
}

void Style::drawComplexControl(ComplexControl control, const QStyleOptionComplex* option, QPainter* painter,
                               const QWidget* widget) const {
    if (control == CC_ComboBox) {
        // Ground and arrow only; Qt draws the text of the box as a control element of its own. The
        // place of the arrow comes from the base class, as subControlRect here answers for scroll
        // bars alone.
        field(*painter, *option, false);
        const QRect arrow = subControlRect(control, option, SC_ComboBoxArrow, widget);
        return chevronDown(*painter, QRectF(arrow).center(),
                           option->state & State_Enabled ? Look::faint : mix(Look::line, Look::faint, 60));
    }
    if (control == CC_GroupBox) { // the heading interrupts the border
        const auto* group = qstyleoption_cast<const QStyleOptionGroupBox*>(option);
        const QString heading = group ? group->text : QString();
        // The border begins at half the height of the heading and so runs behind its middle: with
        // a height of 16 it starts 8 pixels down. Without a heading it takes the whole rectangle.
        const int height = heading.isEmpty() ? 0 : option->fontMetrics.height();
        box(*painter, option->rect.adjusted(0, height / 2, 0, 0), Qt::transparent, Look::line, 5);
        if (heading.isEmpty())
            return;
        const QRect place(option->rect.x() + 10, option->rect.y(), option->fontMetrics.horizontalAdvance(heading) + 8,
                          height);
        // Has to come after the border, which it covers, and before the text. The place is 8
        // pixels wider than the heading, 4 on either side.
        painter->fillRect(place, option->palette.color(QPalette::Window));
        painter->setPen(Look::faint);
        painter->drawText(place, Qt::AlignCenter, heading);
        return;
    }
    if (control == CC_ScrollBar) {
        const auto* slider = qstyleoption_cast<const QStyleOptionSlider*>(option);
        painter->fillRect(option->rect, Look::window);
        // With nothing to scroll the bar stays an empty strip.
        if (!slider || slider->maximum <= slider->minimum)
            return;
        // Sunken alone is not enough: the thumb is dark only when it is the part being held, not
        // while the mouse is pressed beside it.
        const bool isHeld = option->activeSubControls & SC_ScrollBarSlider && option->state & State_Sunken;
        const bool isOver = option->state & State_MouseOver;
        // Two pixels of air on each side leave 8 of the 12 that pixelMetric gives the bar, so the
        // radius of 4 rounds the ends fully.
        const QRect thumb = subControlRect(control, option, SC_ScrollBarSlider, widget).adjusted(2, 2, -2, -2);
        const QColor color = mix(Look::line, Look::faint, isHeld ? 220 : isOver ? 140 : 60);
        return box(*painter, thumb, color, color, 4);
    }
    QProxyStyle::drawComplexControl(control, option, painter, widget);
}

QRect Style::subControlRect(ComplexControl control, const QStyleOptionComplex* option, SubControl part,
                            const QWidget* widget) const {
    const auto* slider = qstyleoption_cast<const QStyleOptionSlider*>(option);
    if (control != CC_ScrollBar || !slider)
        return QProxyStyle::subControlRect(control, option, part, widget);

    // No arrows: the thumb has the whole length.
    const bool isUpright = slider->orientation == Qt::Vertical;
    const int length = isUpright ? slider->rect.height() : slider->rect.width();
    // In 64 bits, since the difference of two ints may not fit into an int.
    const qint64 range = qint64(slider->maximum) - slider->minimum;
    // The thumb is to the bar as the page is to the whole content. Length 200, values 0 to 300 and
    // a page of 100 give 200 * 100 / 400 = 50. Without a range it fills the bar, which also avoids
    // dividing by zero.
    const int share = range > 0 ? int(length * qint64(slider->pageStep) / (range + slider->pageStep)) : length;
    // At least 24 pixels, to be caught with the mouse, but no longer than the bar: the outer min
    // has the last word when the bar itself is shorter than 24.
    const int thumb = std::min(length, std::max(24, share));
    // The thumb travels over what it leaves free. In the example above that is 150 pixels, and
    // position 150 of 300 starts it at 75.
    const int start = sliderPositionFromValue(slider->minimum, slider->maximum, slider->sliderPosition, length - thumb,
                                              slider->upsideDown);
    const auto along = [&](int from, int size) {
        const QRect whole = slider->rect;
        return isUpright ? QRect(whole.x(), whole.y() + from, whole.width(), size)
                         : QRect(whole.x() + from, whole.y(), size, whole.height());
    };
    // The three parts join without a gap, in the example 0 to 75, 75 to 125 and 125 to 200. The
    // arrows get an empty rectangle, so no click can hit them.
    switch (part) {
    case SC_ScrollBarSlider:
        return along(start, thumb);
    case SC_ScrollBarSubPage:
        return along(0, start);
    case SC_ScrollBarAddPage:
        return along(start + thumb, length - start - thumb);
    case SC_ScrollBarGroove:
        return slider->rect;
    default:
        return {};
    }
}

int Style::pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const {
    switch (metric) {
    case PM_ScrollBarExtent:
        return 12;
    case PM_IndicatorWidth:
    case PM_IndicatorHeight:
    case PM_ExclusiveIndicatorWidth:
    case PM_ExclusiveIndicatorHeight:
        return 14;
    // Labels stay in place while a button is pressed; its colour shows the state.
    case PM_ButtonShiftHorizontal:
    case PM_ButtonShiftVertical:
        return 0;
    default:
        return QProxyStyle::pixelMetric(metric, option, widget);
    }
}

int Style::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget, QStyleHintReturn* data) const {
    // A click beside the thumb moves by a page instead of jumping there, and the buttons of
    // dialogs have no icons.
    if (hint == SH_ScrollBar_LeftClickAbsolutePosition || hint == SH_DialogButtonBox_ButtonsHaveIcons)
        return 0;
    return QProxyStyle::styleHint(hint, option, widget, data);
}

/*
 * Lays out a row of command buttons and turns clicks into named events. of_add creates a button,
 * and arrange places the visible ones from left to right, choosing how captions are shown by the
 * width at hand. Whatever changes visibility, text mode or size has to lead to arrange again,
 * which also notes where paintEvent draws the lines between groups.
 */
#include "groundwork/toolbar/kvt_vo_toolbar.h"
#include "groundwork/toolbar/toolbarbutton.h"
#include "runtime/look/look.h"
#include "runtime/values/functions.h"
#include "runtime/window/popupmenu.h"
#include "runtime/window/window.h"

#include <QPainter>

namespace {
constexpr int margin = 6;
constexpr int groupGap = 13;
} // namespace

kvt_vo_toolbar::kvt_vo_toolbar(QWidget* parent, const QRect& place) : QWidget(parent), Control(this, parent, place) {
    TabOrder(2); // reached after the fields
}

void kvt_vo_toolbar::of_add(const String& caption, const String& event, const String& tooltip) {
    auto* const button = new ToolbarButton(this, Trim(caption).text(), tooltip.text());
    // A pending break is used up by the button that follows it.
    button->beginsGroup = std::exchange(breakNext, false);
    button->withheld = isWithheld(event);
    buttons << button;
    connect(button, &QAbstractButton::clicked, this, [this, event] {
        enter([&] {
            // The target is looked up at the click, so igo_event may be set after the buttons were
            // added.
            ScriptObject* const target = igo_event ? igo_event : window();
            if (target)
                target->TriggerEvent(event.text());
        });
    });
    button->show();
    arrange();
}

// A break before the first button is dropped.
void kvt_vo_toolbar::of_add() { breakNext = !buttons.isEmpty(); }

QAbstractButton* kvt_vo_toolbar::button(const String& caption) const {
    for (ToolbarButton* const button : buttons)
        if (button->text() == Trim(caption).text())
            return button;
    return nullptr;
}

QList<QWidget*> kvt_vo_toolbar::innerTabStops() const {
    QList<QWidget*> stops(buttons.begin(), buttons.end());
    // Brings the button named by enterAt to the front and keeps the others in order: A, B, C with
    // C first becomes C, A, B. If there is no such button, nothing moves.
    std::stable_partition(stops.begin(), stops.end(), [first = button(first)](auto* stop) { return stop == first; });
    return stops;
}

void kvt_vo_toolbar::of_setenabled(const String& caption, bool enabled) { of_setproperty(caption, "enabled", enabled); }

void kvt_vo_toolbar::of_setenabled(long number, bool enabled) {
    if (number >= 1 && number <= buttons.size())
        buttons[number - 1]->setEnabled(enabled);
}

void kvt_vo_toolbar::of_setproperty(const String& caption, const String& property, bool value) {
    if (QAbstractButton* const found = button(caption)) {
        found->setProperty(property.text().toLower().toLatin1(), value);
        arrange();
    }
}

void kvt_vo_toolbar::of_resize(int width, int height) { Resize(width, height); }

void kvt_vo_toolbar::of_settextmode(int mode) {
    hl_textmode = std::clamp(mode, 0, 2);
    arrange();
}

void kvt_vo_toolbar::of_getrect(int number, us_rect& rect) const {
    // An unknown number leaves the caller's rectangle as it was; in showBelow that means the bar's
    // top left corner.
    if (number < 1 || number > buttons.size())
        return;
    const QRect place = buttons[number - 1]->geometry();
    rect = {place.top(), place.top() + place.height(), place.left(), place.left() + place.width()};
}

void kvt_vo_toolbar::showBelow(int number, PopupMenu& menu) const {
    us_rect place;
    of_getrect(number, place);
    const QPoint at = mapTo(QWidget::window(), QPoint(place.left, place.bottom));
    menu.PopMenu(Units::x(at.x()), Units::y(at.y()));
}

// Captions give way when the bar is too narrow: beside the drawings, below them, none.
void kvt_vo_toolbar::arrange() {
    // Each trial really moves the buttons and answers the width it needs. hl_textmode itself stays
    // unchanged, so captions return when the bar grows.
    const int beside = 1, below = 0, none = 2;
    int mode = hl_textmode;
    if (mode == beside && arrange(beside) > width())
        mode = below;
    if (mode == below && arrange(below) > width())
        mode = none;
    arrange(mode);
}

int kvt_vo_toolbar::arrange(int textmode) {
    int x = margin;
    bool isNextGroup = false;
    breaks.clear();
    for (ToolbarButton* const button : buttons) {
        // A hidden button passes the start of its group on to the next visible one.
        isNextGroup |= button->beginsGroup;
        if (button->isHidden())
            continue;
        button->setTextMode(textmode);
        // The flag is cleared even where x is still at the margin, so no line stands before the
        // first visible button.
        if (std::exchange(isNextGroup, false) && x > margin) {
            // If x is 100, the line stands at 106 and the next button begins at 113.
            breaks << x + groupGap / 2;
            x += groupGap;
        }
        const QSize size = button->sizeHint();
        button->setGeometry(x, (height() - size.height()) / 2, size.width(), size.height());
        x += size.width() + 2;
    }
    update();
    return x + margin;
}

void kvt_vo_toolbar::resizeEvent(QResizeEvent*) { arrange(); }

void kvt_vo_toolbar::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.fillRect(rect(), Look::paper);
    painter.setPen(Look::line);
    painter.drawLine(rect().bottomLeft(), rect().bottomRight());
    for (const int x : breaks)
        painter.drawLine(x, 12, x, height() - 13);
}

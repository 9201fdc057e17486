/*
 * Fits a window into the given room and moves its controls beneath two scroll bars. The bars'
 * values are the only source of the position: a move of either leads to `scrollTo`, which shifts
 * the controls and notes the new corner in `shown`. Keys and changes of focus lead through
 * `follow` and `show` to new bar values, so that the focused part comes into view.
 */
#include "runtime/window/overflow.h"

#include "runtime/window/control.h"
#include "runtime/window/script.h"
#include "runtime/window/window.h"

#include <QApplication>
#include <QInputMethod>

Overflow::Overflow(Window& window, const QSize& room)
    : QObject(&window), window(window), across(Qt::Horizontal, &window), down(Qt::Vertical, &window) {
    const QSize content = window.size();
    const int thickness = down.sizeHint().width();
    const bool isTall = content.height() > room.height(), isWide = content.width() > room.width();
    // Content of 1000 x 900 in a room of 1200 x 800, with bars 16 thick, gives a window of 1016 x
    // 800. The page is then 1000 x 800, with 100 pixels hidden below.
    const QSize size = (content + QSize(isTall ? thickness : 0, isWide ? thickness : 0)).boundedTo(room);
    window.setFixedSize(size);

    const auto place = [&](QScrollBar& bar, const QRect& rectangle, int hidden, int page) {
        bar.setGeometry(rectangle);
        bar.setRange(0, hidden);
        bar.setPageStep(page);
        bar.setSingleStep(page / 10);
        bar.setVisible(hidden > 0);
        connect(&bar, &QScrollBar::valueChanged, this, [this] { scrollTo({across.value(), down.value()}); });
    };
    const QSize page = size - QSize(isTall ? thickness : 0, isWide ? thickness : 0);
    const QSize hidden = (content - page).expandedTo({0, 0});
    place(across, {0, page.height(), page.width(), thickness}, hidden.width(), page.width());
    place(down, {page.width(), 0, thickness, page.height()}, hidden.height(), page.height());
    connect(qApp, &QApplication::focusChanged, this, &Overflow::follow);
    qApp->installEventFilter(this);
}

bool Overflow::eventFilter(QObject*, QEvent* event) {
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::InputMethod)
        follow();
    // The key is only watched and goes on to its receiver.
    return false;
}

// Not under the mouse, whose second click would mean something else. After a key the editor has yet to find its place.
void Overflow::follow() {
    if (QGuiApplication::mouseButtons())
        return;
    Script::post(this, [this] {
        const QWidget* const now = QApplication::focusWidget();
        if (now && window.isAncestorOf(now))
            show(now);
    });
}

void Overflow::show(const QWidget* part) {
    // Adding `shown` turns the present position into one within the whole content, which is what
    // the bars count in.
    QRect place(part->mapTo(&window, QPoint()) + shown, part->size());
    if (place.width() > across.pageStep() && !dynamic_cast<const Control*>(part)) // a long text: where it is typed
        place = part->inputMethodQuery(Qt::ImCursorRectangle).toRect().translated(place.topLeft());
    const auto reach = [](QScrollBar& bar, int from, int to) {
        const int page = bar.pageStep();
        if (to <= page) // with the labels before it
            from = 0;
        // Moves no further than needed. With a page of 800 and the bar at 0, a part from 850 to
        // 880 sets it to 80; one already in view leaves it. A part that ends within the first page
        // brings the bar back to 0, and one larger than the page moves nothing.
        if (to - from <= page)
            bar.setValue(std::min(std::max(bar.value(), to - page), from));
    };
    reach(across, place.left(), place.right() + 1);
    reach(down, place.top(), place.bottom() + 1);
}

void Overflow::scrollTo(const QPoint& point) {
    // Controls move by the difference between old and new corner, so `shown` may change only after
    // the loop.
    for (Control* control : window.controls())
        control->widget()->move(control->widget()->pos() + shown - point);
    shown = point;
    // Else the input method would offer its characters where the cursor was.
    if (const QWidget* const now = QApplication::focusWidget(); now && window.isAncestorOf(now)) {
        const QPoint corner = now->mapTo(&window, QPoint());
        QGuiApplication::inputMethod()->setInputItemTransform(QTransform::fromTranslate(corner.x(), corner.y()));
    }
}
